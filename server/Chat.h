#pragma once

#include "engine/base/Map.h"
#include "server/Client.h"

namespace tindlewick::server {

class World;

/// Rooms and conversations of two. Nothing is kept: who isn't there hears nothing.
class Chat {
public:
    explicit Chat(World& world) : _world(world) {}
    net::Channel join(const ClientRef& client, const net::ChannelJoin& request);
    void leave(const Client& client, const std::string& channelId);
    void leaveAll(const Client& client);

    net::ChannelMessageAck send(const Client& client, const net::ChannelMessageSend& request);
    net::ChannelMessageAck update(const Client& client, const net::ChannelMessageUpdate& request);
    net::ChannelMessageAck remove(const Client& client, const net::ChannelMessageRemove& request);
    /// In a room, by somebody without a line: the computer's side of a match.
    void say(const std::string& room, const net::UserPresence& author, std::string content);

private:
    struct Channel {
        std::string room;
        Members members;
        std::vector<std::pair<std::string, std::string>> authors;    // of the latest messages, by their ids
    };
    Channel& channelOf(const Client& client, const std::string& id);
    void checkAuthor(const Client& client, const std::string& channelId, const std::string& messageId);
    net::ChannelMessageAck spread(const net::UserPresence& author, const std::string& channelId, const Channel& channel,
                                  std::string messageId, int code, std::string content);
    World& _world;
    std::map<std::string, Channel> _channels;
};

}
