/*
 * Keeps the channels in which clients talk and passes each message on to the members present.
 * Joining creates a channel when needed, and the last member to leave takes it away. Sending,
 * updating and removing all require membership and end in spread, which checks the content, tells
 * the members and builds the acknowledgement. Message texts aren't stored; only the ids of recent
 * messages and their authors are, to decide who may change them.
 */
#include "server/Chat.h"

#include "engine/base/Guid.h"
#include "engine/base/Json.h"
#include "server/World.h"

namespace tindlewick::server {

static std::string roomId(const std::string& room) { return "2..." + room; }

net::Channel Chat::join(const ClientRef& client, const net::ChannelJoin& request) {
    if (request.target.empty() || request.target.size() > 64) throw SocketFailure{3, "Invalid channel target"};
    std::string id;
    switch (request.type) {
    case net::ChannelType::Room: id = roomId(request.target); break;
    case net::ChannelType::DirectMessage: {
        if (!_world.accounts.find(request.target)) throw SocketFailure{3, "User ID not found"};
        // Sorted, so that both sides reach the same channel: whether u1 asks for u2 or u2 for u1,
        // the id is "4.u1.u2.".
        auto [first, second] = std::minmax(client->userId(), request.target);
        id = "4." + first + "." + second + ".";
        break;
    }
    default: throw SocketFailure{3, "Invalid channel type"};
    }
    // Creates the channel for the first who joins; the checks above come first so that a refused
    // request leaves none behind.
    auto& channel = _channels[id];
    if (request.type == net::ChannelType::Room) channel.room = request.target;
    // Joining again is harmless: the others aren't told twice, and the answer is the same kind as
    // before. The newcomer is added after the event, so he doesn't hear of himself.
    if (!channel.members.has(*client)) {
        channel.members.tell(net::ChannelPresenceEvent{id, {client->presence}, {}, channel.room});
        channel.members.add(client);
    }
    return {id, channel.members.othersThan(*client), client->presence, channel.room};
}

Chat::Channel& Chat::channelOf(const Client& client, const std::string& id) {
    auto channel = _channels.find(id);
    // An unknown channel and one the client hasn't joined get the same answer.
    if (channel == _channels.end() || !channel->second.members.has(client))
        throw SocketFailure{3, "Must join channel before sending messages"};
    return channel->second;
}

void Chat::leave(const Client& client, const std::string& channelId) {
    auto& channel = channelOf(client, channelId);
    // Removed before the others are told, so the one who leaves gets no event.
    channel.members.remove(client);
    channel.members.tell(net::ChannelPresenceEvent{channelId, {}, {client.presence}, channel.room});
    // The remembered authors go too, so messages from before can't be changed by those who join
    // later. The reference to the channel is dead from here on.
    if (channel.members.empty()) _channels.erase(channelId);
}
void Chat::leaveAll(const Client& client) {
    // The ids are gathered first because leave may erase the very channel the loop stands on.
    std::vector<std::string> joined;
    for (auto& [id, channel] : _channels)
        if (channel.members.has(client)) joined.push_back(id);
    for (auto& id : joined) leave(client, id);
}

net::ChannelMessageAck Chat::send(const Client& client, const net::ChannelMessageSend& request) {
    constexpr std::size_t remembered = 200;
    auto& channel = channelOf(client, request.channelId);
    // Throws on bad content, and then no author is remembered for a message nobody got.
    auto ack = spread(client.presence, request.channelId, channel, Guid::random().text(), 0, request.content);
    auto& authors = channel.authors;
    authors.emplace_back(ack.messageId, client.userId());
    // The 201st message pushes out the oldest, which from then on can be neither updated nor
    // removed.
    if (authors.size() > remembered) authors.erase(authors.begin());
    return ack;
}
void Chat::checkAuthor(const Client& client, const std::string& channelId, const std::string& messageId) {
    auto& authors = channelOf(client, channelId).authors;
    // Id and user must match together, so another member's message looks the same as one that is
    // unknown or forgotten.
    if (std::ranges::find(authors, std::pair(messageId, client.userId())) == authors.end())
        throw SocketFailure{3, "Could not find message to update in channel history"};
}
net::ChannelMessageAck Chat::update(const Client& client, const net::ChannelMessageUpdate& request) {
    checkAuthor(client, request.channelId, request.messageId);
    return spread(client.presence, request.channelId, channelOf(client, request.channelId), request.messageId, 1,
                  request.content);
}
net::ChannelMessageAck Chat::remove(const Client& client, const net::ChannelMessageRemove& request) {
    checkAuthor(client, request.channelId, request.messageId);
    // Code 2 marks a removal, as 0 does a new message and 1 an update. The content is an empty
    // object because spread refuses anything else.
    return spread(client.presence, request.channelId, channelOf(client, request.channelId), request.messageId, 2, "{}");
}
void Chat::say(const std::string& room, const net::UserPresence& author, std::string content) {
    const auto id = roomId(room);
    // Without members there is no channel, and the words are dropped rather than a room created.
    // No author is remembered, so such a message can't be changed later.
    if (auto channel = _channels.find(id); channel != _channels.end())
        spread(author, id, channel->second, Guid::random().text(), 0, std::move(content));
}

// The sender hears it too, before he is told that it went out.
net::ChannelMessageAck Chat::spread(const net::UserPresence& author, const std::string& channelId,
                                    const Channel& channel, std::string messageId, int code, std::string content) {
    constexpr std::size_t longest = 64 * 1024;
    try {
        // The first character must be the brace itself: arrays, plain values and leading blanks
        // are refused before parsing. The empty error only leads to the common answer below.
        if (content.size() > longest || !content.starts_with('{')) throw JsonError("");
        (void)fromJson<RawJson>(content);
    } catch (const JsonError&) { throw SocketFailure{3, "Message content must be a valid JSON object"}; }
    auto time = isoTime(_world.now());
    // The id is copied here, as the acknowledgement still needs it; the content can be moved,
    // since that doesn't carry it.
    channel.members.tell(net::ChannelMessage{.channelId = channelId,
                                             .messageId = messageId,
                                             .code = code,
                                             .senderId = author.userId,
                                             .username = author.username,
                                             .content = std::move(content),
                                             .createTime = time,
                                             .updateTime = time,
                                             .roomName = channel.room});
    return {.channelId = channelId,
            .messageId = std::move(messageId),
            .code = code,
            .username = author.username,
            .createTime = time,
            .updateTime = time,
            .roomName = channel.room};
}

}
