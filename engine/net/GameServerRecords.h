/*
 * Declares the plain records exchanged with the game server, as data almost without behaviour.
 * FIELDS names the members that travel, and the JSON code reaches them through that description,
 * so a member has to be listed to be carried. The initializers matter: they are what a reader sees
 * for a field that was left out. Records nest by value, with UserPresence recurring in matches,
 * channels, statuses and streams.
 */
#pragma once

#include "engine/base/Type.h"

// What travels between a client and its game server. On the wire the names are in snake case, 64-bit numbers and bytes
// are texts, and what holds its default may be missing: see GameServerJson.h.
namespace tindlewick::net {

/// Any bytes; they travel as Base64.
struct Bytes {
    std::string data;
    // Returns false for text that isn't Base64. bytes may have changed by then and must not be
    // used.
    static bool parse(std::string_view text, Bytes& bytes);
    // Appends to out and keeps what is already there.
    void print(std::string& out) const;
};

struct UserPresence {
    std::string userId, sessionId, username;
    bool persistence = false;
    std::string status;
    FIELDS(userId, sessionId, username, persistence, status)
};

// Serves as question and answer alike: CallFunction puts the function's name into id and its
// argument into payload.
struct FunctionResult {
    std::string id, payload;
    FIELDS(id, payload)
};

struct ServerNotification {
    std::string id, subject, content;    ///< content is JSON text
    std::int32_t code = 0;
    std::string senderId, createTime;    ///< ISO 8601
    bool persistent = false;
    FIELDS(id, subject, content, code, senderId, createTime, persistent)
};
struct NotificationPage {
    std::vector<ServerNotification> notifications;
    std::string cacheableCursor;
    FIELDS(notifications, cacheableCursor)
};

// score, subscore and rank have 64 bits and are written as texts such as "1200", while the two
// counts are JSON numbers.
struct LeaderboardRecord {
    std::string leaderboardId, ownerId, username;
    std::int64_t score = 0, subscore = 0;
    std::int32_t numScore = 0, maxNumScore = 0;
    std::string metadata, createTime, updateTime;
    std::int64_t rank = 0;
    // This order is the order of writing, so maxNumScore comes last although it is declared
    // earlier. Reading goes by name and doesn't depend on it.
    FIELDS(leaderboardId, ownerId, username, score, subscore, numScore, metadata, createTime, updateTime, rank,
           maxNumScore)
};
struct LeaderboardPage {
    std::vector<LeaderboardRecord> records, ownerRecords;
    std::string nextCursor, prevCursor;
    FIELDS(records, ownerRecords, nextCursor, prevCursor)
};

struct MatchInfo {
    std::string matchId;
    bool authoritative = false;
    std::string label;
    std::int32_t size = 0;
    std::vector<UserPresence> presences;    ///< the others, and who was here before finds himself too
    // Not an optional: if it is missing, it reads as a presence with empty texts.
    UserPresence self;
    FIELDS(matchId, authoritative, label, size, presences, self)
};
struct MatchData {
    std::string matchId;
    std::optional<UserPresence> presence;    ///< none when the server itself speaks
    std::int64_t opCode = 0;
    // Decoded from Base64 while reading, unlike StreamData::data, which is kept as the text that
    // arrived.
    Bytes data;
    bool reliable = false;
    FIELDS(matchId, presence, opCode, data, reliable)
};
struct MatchPresenceEvent {
    std::string matchId;
    std::vector<UserPresence> joins, leaves;
    FIELDS(matchId, joins, leaves)
};

struct MatchmakerTicket {
    std::string ticket;
    FIELDS(ticket)
};
struct MatchmakerUser {
    UserPresence presence;
    Map<std::string, std::string> stringProperties;
    Map<std::string, double> numericProperties;
    FIELDS(presence, stringProperties, numericProperties)
};
// What isn't there is an empty text here, not an empty optional, so test with empty().
struct MatchmakerMatched {
    std::string ticket, matchId, token;    ///< joined by match id or by token, whichever is there
    std::vector<MatchmakerUser> users;
    MatchmakerUser self;
    FIELDS(ticket, matchId, token, users, self)
};

// None of the values is 0, so they don't count as default and are written even where defaults are
// left out.
ENUM(ChannelType, std::int32_t, Room = 1, DirectMessage = 2, Group = 3)

struct Channel {
    std::string id;
    std::vector<UserPresence> presences;
    UserPresence self;
    std::string roomName;
    FIELDS(id, presences, self, roomName)
};
struct ChannelMessageAck {
    std::string channelId, messageId;
    std::int32_t code = 0;
    std::string username, createTime, updateTime;
    bool persistent = false;
    std::string roomName;
    FIELDS(channelId, messageId, code, username, createTime, updateTime, persistent, roomName)
};
// A code of 0 may be missing on the wire; the initializer restores it.
struct ChannelMessage {
    std::string channelId, messageId;
    std::int32_t code = 0;    ///< 0 written, 1 changed, 2 removed
    std::string senderId, username, content, createTime, updateTime;
    bool persistent = false;
    std::string roomName;
    FIELDS(channelId, messageId, code, senderId, username, content, createTime, updateTime, persistent, roomName)
};
struct ChannelPresenceEvent {
    std::string channelId;
    std::vector<UserPresence> joins, leaves;
    std::string roomName;
    FIELDS(channelId, joins, leaves, roomName)
};

struct UserStatus {
    std::vector<UserPresence> presences;
    FIELDS(presences)
};
struct StatusPresenceEvent {
    std::vector<UserPresence> joins, leaves;
    FIELDS(joins, leaves)
};

struct StreamName {
    std::int32_t mode = 0;
    std::string subject, subcontext, label;
    FIELDS(mode, subject, subcontext, label)
};
struct StreamData {
    StreamName stream;
    // Stays empty when the JSON names no sender or gives null.
    std::optional<UserPresence> sender;
    std::string data;
    FIELDS(stream, sender, data)
};
struct StreamPresenceEvent {
    StreamName stream;
    std::vector<UserPresence> joins, leaves;
    FIELDS(stream, joins, leaves)
};

}
