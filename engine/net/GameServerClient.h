#pragma once

#include "engine/base/Application.h"
#include "engine/net/GameServerRecords.h"
#include "engine/net/HttpClient.h"

namespace tindlewick::net {

struct ClientMessage;
using TextMap = Map<std::string, std::string>;

/// A signed-in player: two tokens and what the first one says about him.
struct Session {
    std::string authToken, refreshToken;
    bool created = false;    ///< the account is new
    std::string userId, username;
    TextMap variables;
    std::int64_t expireTime = 0, refreshExpireTime = 0;    ///< Unix seconds; the second is 0 when nobody knows

    /// Reads the claims, offline. Throws when the first text is no session token; the second may be empty.
    static std::shared_ptr<const Session> Restore(std::string authToken, std::string refreshToken);
};
using SessionRef = std::shared_ptr<const Session>;

struct GameCenterIdentity {
    std::string bundleId, playerId, publicKeyUrl, salt, signature, timestamp;
};
/// What a player signs in with; the names of the kinds are those of the server's addresses.
struct Credential {
    std::string kind;
    TextMap fields;
    static Credential Device(std::string id);
    static Credential Email(std::string email, std::string password);
    static Credential Google(std::string token);
    static Credential Facebook(std::string token);
    static Credential Apple(std::string token);
    static Credential GameCenter(GameCenterIdentity identity);
};

class GameServerSocket;

/// The HTTP side of a game server. Each call is sent once and fails as HttpClient.h tells.
class GameServerClient : public Object {
public:
    GameServerClient(Endpoint endpoint, std::string serverKey);
    const Endpoint& endpoint() const { return _endpoint; }
    const std::string& serverKey() const { return _serverKey; }

    Task<SessionRef> Authenticate(Credential credential, bool create, TextMap variables, std::string username = {});
    Task<SessionRef> RefreshSession(SessionRef session, TextMap variables = {});
    Task<> Link(SessionRef session, Credential credential);
    Task<> Unlink(SessionRef session, Credential credential);
    /// What isn't given stays as it is.
    struct AccountChange {
        std::optional<std::string> username, displayName, avatarUrl, langTag, location, timezone;
    };
    Task<> UpdateAccount(SessionRef session, AccountChange change);

    Task<FunctionResult> CallFunction(SessionRef session, std::string name, std::string payload);
    Task<FunctionResult> CallFunctionByKey(std::string httpKey, std::string name, std::string payload);

    Task<NotificationPage> ListNotifications(SessionRef session, int limit, std::string cacheableCursor = {});
    Task<> DeleteNotifications(SessionRef session, std::vector<std::string> ids);
    Task<LeaderboardPage> ListLeaderboardRecords(SessionRef session, std::string leaderboardId,
                                                 std::vector<std::string> ownerIds, int limit, std::string cursor = {});
    Task<LeaderboardPage> ListLeaderboardRecordsAroundOwner(SessionRef session, std::string leaderboardId,
                                                            std::string ownerId, int limit);

    /// By the server's time, as far as its answers told it: a device's clock may be wrong. With a margin, also what
    /// ends within so many seconds.
    bool HasExpired(const Session& session, int margin = 0) const;
    UtcTime serverTime() const;

private:
    HttpRequest request(std::string method, std::string path, std::string authorization) const;
    Task<std::string> Send(HttpRequest request);

    Endpoint _endpoint;
    std::string _serverKey;
    double _serverAhead = 0;    // seconds
};

struct SocketSettings {
    double keepAliveInterval = 15, sendTimeout = 10;    ///< seconds
    double answerTimeout = 30;                          ///< from sending to the answer
    std::size_t maxMessageReadSize = 20 * 1024 * 1024;
    // Beyond these the server closes the connection.
    std::size_t maxMessageSendSize = 4096;
    std::size_t maxCallsAtOnce = 32;    ///< all others wait in line
};

/// The lasting connection to a game server. Its notices come on the application's thread, in the order in which the
/// server sent them, at the start of a frame. Operations on a closed socket fail with ConnectionFailure.
class GameServerSocket : public Object {
public:
    GameServerSocket(Ref<GameServerClient> client, SocketSettings settings = {});
    ~GameServerSocket() override;

    /// Ends when the socket is open; a refused session is an ApiFailure 16.
    Task<> Connect(SessionRef session, bool appearOnline = false, double timeout = 30, std::string language = "en");
    Task<> Close();
    bool IsConnected() const;

    Task<FunctionResult> CallFunction(std::string name, std::string payload);
    /// Whether the call fits into a message. HTTP takes longer ones.
    bool CanCall(const std::string& name, const std::string& payload) const;

    Task<MatchmakerTicket> AddMatchmaker(std::string query, int minCount, int maxCount, TextMap stringProperties,
                                         Map<std::string, double> numericProperties);
    Task<> RemoveMatchmaker(std::string ticket);

    Task<MatchInfo> CreateMatch();
    Task<MatchInfo> JoinMatch(std::string matchId, TextMap metadata = {});
    Task<> LeaveMatch(std::string matchId);
    /// Ends when it is on its way: there is no answer.
    Task<> SendMatchState(std::string matchId, std::int64_t opCode, std::string state,
                          std::vector<UserPresence> presences = {});

    Task<> UpdateStatus(std::optional<std::string> status);    ///< none: appear offline
    Task<UserStatus> FollowUsers(std::vector<std::string> userIds);
    Task<> UnfollowUsers(std::vector<std::string> userIds);

    Task<Channel> JoinChat(std::string target, ChannelType type, bool persistence, bool hidden);
    Task<> LeaveChat(std::string channelId);
    Task<ChannelMessageAck> WriteChatMessage(std::string channelId, std::string content);
    Task<ChannelMessageAck> UpdateChatMessage(std::string channelId, std::string messageId, std::string content);
    Task<ChannelMessageAck> RemoveChatMessage(std::string channelId, std::string messageId);

    Event<> OnConnected, OnClosed;
    Event<std::string> OnError;
    Event<MatchData> OnMatchState;
    Event<MatchmakerMatched> OnMatchmakerMatched;
    Event<ServerNotification> OnNotification;
    Event<ChannelMessage> OnChannelMessage;
    Event<ChannelPresenceEvent> OnChannelPresence;
    Event<StatusPresenceEvent> OnStatusPresence;
    Event<StreamPresenceEvent> OnStreamPresence;
    Event<StreamData> OnStreamState;
    Event<MatchPresenceEvent> OnMatchPresence;

private:
    class Connection;
    template <class T> Task<T> Call(ClientMessage message);
    Task<> Tell(ClientMessage message);

    Ref<GameServerClient> _client;
    SocketSettings _settings;
    std::shared_ptr<Connection> _connection;
};

}
