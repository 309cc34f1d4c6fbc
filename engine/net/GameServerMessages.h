/*
 * Declares the envelopes of the socket, the messages they carry and the functions that turn them
 * into JSON text and back. A message sits in the Body variant of ClientMessage or ServerMessage,
 * and the index of its alternative picks the wire name from names. FIELDS tells the writer and the
 * reader which members travel, so a new member has to be added there too. The record functions do
 * the same for a single struct without an envelope.
 */
#pragma once

#include "engine/net/GameServerRecords.h"

#include <stdexcept>
#include <variant>

// One JSON envelope is one frame of the socket: {"cid":"7","rpc":{…}}. An answer repeats the request's cid; what the
// server says by itself has none.
namespace tindlewick::net {

// Thrown for text that is no JSON and for JSON that doesn't fit the types. GameServerSocket also
// uses it for an answer of the wrong type.
struct FormatError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// The server leaves out every field that holds its default, a client writes them all: a missing false may mean yes.
enum class Defaults { Written, LeftOut };
// record must point at an object of the type described, since its fields are reached by offset.
std::string writeRecord(const Type& type, const void* record, Defaults defaults);
template <class T> std::string writeRecord(const T& record, Defaults defaults) {
    return writeRecord(typeOf<T>, &record, defaults);
}

/// Over HTTP unknown fields are ignored, on the socket the server takes them for an attack.
enum class Unknown { Ignored, Refused };
void readRecord(std::string_view json, const Type& type, void* record, Unknown unknown);
// T{} comes first, so fields the text leaves out come back with the initializers of the struct.
template <class T> T readRecord(std::string_view json, Unknown unknown = Unknown::Ignored) {
    T record{};
    readRecord(json, typeOf<T>, &record, unknown);
    return record;
}

// ---- what a client says -----------------------------------------------------------------------------------------
struct MatchmakerAdd {
    std::string query;
    std::int32_t minCount = 0, maxCount = 0;
    Map<std::string, std::string> stringProperties;
    Map<std::string, double> numericProperties;
    FIELDS(query, minCount, maxCount, stringProperties, numericProperties)
};
struct MatchmakerRemove {
    std::string ticket;
    FIELDS(ticket)
};
// Without fields the body is {}; its name in the envelope carries the whole meaning.
struct MatchCreate {
    FIELDS()
};
// An empty optional isn't written, so a join by match id carries no token at all rather than an
// empty one.
struct MatchJoin {
    std::optional<std::string> matchId, token;
    Map<std::string, std::string> metadata;
    FIELDS(matchId, token, metadata)
};
struct MatchLeave {
    std::string matchId;
    FIELDS(matchId)
};
// opCode goes out in quotes and data as Base64. Four raw bytes take eight characters, which count
// towards the socket's size limit.
struct MatchDataSend {
    std::string matchId;
    std::int64_t opCode = 0;
    Bytes data;
    std::vector<UserPresence> presences;
    FIELDS(matchId, opCode, data, presences)
};
struct ChannelJoin {
    std::string target;
    ChannelType type = ChannelType::Room;
    // An optional tells false from not given: only the second is left out.
    std::optional<bool> persistence, hidden;
    FIELDS(target, type, persistence, hidden)
};
struct ChannelLeave {
    std::string channelId;
    FIELDS(channelId)
};
struct ChannelMessageSend {
    std::string channelId, content;
    FIELDS(channelId, content)
};
struct ChannelMessageUpdate {
    std::string channelId, messageId, content;
    FIELDS(channelId, messageId, content)
};
struct ChannelMessageRemove {
    std::string channelId, messageId;
    FIELDS(channelId, messageId)
};
// No status and an empty one differ on the wire: the first gives {}, the second {"status":""}.
struct StatusUpdate {
    std::optional<std::string> status;
    FIELDS(status)
};
struct StatusFollow {
    std::vector<std::string> userIds, usernames;
    FIELDS(userIds, usernames)
};
struct StatusUnfollow {
    std::vector<std::string> userIds;
    FIELDS(userIds)
};
struct Ping {
    FIELDS()
};

// ---- what the server says -----------------------------------------------------------------------------------------
struct SocketError {
    std::int32_t code = 0;
    std::string message;
    Map<std::string, std::string> context;
    FIELDS(code, message, context)
};
struct NotificationList {
    std::vector<ServerNotification> notifications;
    FIELDS(notifications)
};
struct Pong {
    FIELDS()
};

// A new message holds monostate, which means no body. Each type can stand in Body only once, since
// emplace and get_if look it up by type.
struct ClientMessage {
    using Body =
        std::variant<std::monostate, FunctionResult, MatchmakerAdd, MatchmakerRemove, MatchCreate, MatchJoin,
                     MatchLeave, MatchDataSend, ChannelJoin, ChannelLeave, ChannelMessageSend, ChannelMessageUpdate,
                     ChannelMessageRemove, StatusUpdate, StatusFollow, StatusUnfollow, Ping>;
    // names[i] is the wire name of alternative i of Body, so both lists need the same order and
    // length. A type put in the middle needs its name at the same place, or later messages travel
    // under the wrong names.
    static constexpr std::string_view names[] = {"",
                                                 "rpc",
                                                 "matchmaker_add",
                                                 "matchmaker_remove",
                                                 "match_create",
                                                 "match_join",
                                                 "match_leave",
                                                 "match_data_send",
                                                 "channel_join",
                                                 "channel_leave",
                                                 "channel_message_send",
                                                 "channel_message_update",
                                                 "channel_message_remove",
                                                 "status_update",
                                                 "status_follow",
                                                 "status_unfollow",
                                                 "ping"};
    std::string cid;
    Body body;
};
// If the server sends a name that isn't listed, body stays monostate but the cid is kept, so the
// waiting call is still settled.
struct ServerMessage {
    using Body = std::variant<std::monostate, SocketError, FunctionResult, MatchmakerTicket, MatchInfo, Channel,
                              ChannelMessageAck, UserStatus, Pong, MatchData, MatchPresenceEvent, MatchmakerMatched,
                              NotificationList, ChannelMessage, ChannelPresenceEvent, StatusPresenceEvent, StreamData,
                              StreamPresenceEvent>;
    // Bound to Body by position, as in ClientMessage. The names needn't follow the types:
    // MatchInfo is match, UserStatus is status, and FunctionResult is rpc in both directions.
    static constexpr std::string_view names[] = {"",
                                                 "error",
                                                 "rpc",
                                                 "matchmaker_ticket",
                                                 "match",
                                                 "channel",
                                                 "channel_message_ack",
                                                 "status",
                                                 "pong",
                                                 "match_data",
                                                 "match_presence_event",
                                                 "matchmaker_matched",
                                                 "notifications",
                                                 "channel_message",
                                                 "channel_presence_event",
                                                 "status_presence_event",
                                                 "stream_data",
                                                 "stream_presence_event"};
    std::string cid;
    Body body;
};

std::string writeMessage(const ClientMessage& message);
std::string writeMessage(const ServerMessage& message);
/// Fails with FormatError. The cid is filled in as far as it could be read, so that a broken answer fails its call.
void readMessage(std::string_view json, ClientMessage& message);
// Skips unknown fields and bodies, where the ClientMessage overload throws for them.
void readMessage(std::string_view json, ServerMessage& message);

}
