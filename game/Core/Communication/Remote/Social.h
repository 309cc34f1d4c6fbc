/*
 * Hands presence and chat calls straight to the backend's socket and returns its tasks unchanged,
 * so a caller awaits the socket itself. Rankings take another way: they go through the backend's
 * client with a session, in two requests.
 */
#pragma once

#include "game/Core/Communication/Remote/NakamaFeature.h"

namespace tindlewick::communication {

struct LeaderboardResult {
    // The lists come from separate requests, so a player who ranks high can be in both.
    std::vector<net::LeaderboardRecord> top20, user20;    ///< the best, and those around the player
    FIELDS(top20, user20)
};

/// Presence, chat and rankings.
class Social : public NakamaFeature {
public:
    using NakamaFeature::NakamaFeature;

    Task<> UpdateStatus(std::string status) { return socket().UpdateStatus(std::move(status)); }
    Task<net::UserStatus> FollowUsers(std::vector<std::string> userIds) {
        return socket().FollowUsers(std::move(userIds));
    }
    Task<> UnfollowUsers(std::vector<std::string> userIds) { return socket().UnfollowUsers(std::move(userIds)); }

    Task<net::Channel> JoinChat(std::string target, net::ChannelType type, bool persistence, bool hidden) {
        return socket().JoinChat(std::move(target), type, persistence, hidden);
    }
    Task<> LeaveChat(std::string channelId) { return socket().LeaveChat(std::move(channelId)); }
    /// The content is a JSON object.
    Task<net::ChannelMessageAck> WriteChatMessage(std::string channelId, std::string content) {
        return socket().WriteChatMessage(std::move(channelId), std::move(content));
    }
    Task<net::ChannelMessageAck> UpdateChatMessage(std::string channelId, std::string messageId, std::string content) {
        return socket().UpdateChatMessage(std::move(channelId), std::move(messageId), std::move(content));
    }
    Task<net::ChannelMessageAck> RemoveChatMessage(std::string channelId, std::string messageId) {
        return socket().RemoveChatMessage(std::move(channelId), std::move(messageId));
    }

    // Each list holds at most a page of 20. The second request starts only when the first has been
    // answered.
    Task<LeaderboardResult> GetLeaderboard(wire::Leaderboard leaderboard);

private:
    // Asked of the backend on every call, so no reference to a socket is kept here.
    net::GameServerSocket& socket() const { return backend().socket(); }
};

}
