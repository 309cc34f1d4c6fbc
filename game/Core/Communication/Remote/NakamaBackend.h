#pragma once

#include "engine/net/GameServerClient.h"
#include "game/Core/Config/ProjectConfig.h"
#include "protocol/Backend.h"

namespace tindlewick::communication {

/// The connection to the game server: one client, one session, one socket. When the server closes the socket it
/// reconnects by itself, for as long as the session is good and nobody stops it. The session is renewed whenever that
/// is needed; the player is signed out only when the server doesn't renew it, or when he signs in elsewhere.
///
/// Initialize (chooses the endpoint) → Connect (with a session) → … → Disconnect, and Connect again.
class NakamaBackend : public wire::IBackend {
public:
    explicit NakamaBackend(Ref<config::ProjectConfig> config) : _config(config) {}

    Task<> Initialize();
    Task<> Connect(net::SessionRef session);
    Task<> Disconnect();
    void ClearSession();    ///< forgets the session and disconnects, without waiting
    void Dispose();
    Task<> Reconnect();
    void StopReconnect();

    net::GameServerClient& client() const;    ///< fails before Initialize
    net::GameServerSocket& socket() const;
    const net::SessionRef& session() const { return _session; }
    config::ConnectionConfig& connectionConfig() const;
    bool isConnected() const { return _isConnected; }

    bool isReconnecting() const override { return _isReconnecting; }
    Task<> SendMatchState(std::string matchId, wire::RequestCode code, wire::MatchRequest state = {}) override;
    /// By the socket if it is open and the message isn't too long for it, else by HTTP.
    Task<wire::RpcResponse> SendRequest(wire::RpcCode code, std::string data) override;

    /// Runs a call that needs the session: call(session). One that was refused because the session has ended did
    /// nothing; it runs once more with a new one.
    template <class F> std::invoke_result_t<F&, net::SessionRef> WithSession(F call) {
        auto session = co_await FreshSession();
        try {
            co_return co_await call(session);
        } catch (const net::ApiFailure& failure) {
            if (failure.statusCode != signedOut) throw;
        }
        session = co_await Renew(session);
        co_return co_await call(session);
    }

    /// The server can't tell a device without a connection that the player goes on elsewhere. So each sign-in leaves
    /// its name there (UserValues::lastSignIn), and a lost connection is taken up again only while no other one stands
    /// there.
    const std::string& signIn() const { return _signIn; }    ///< none before the first
    void HandleSignInKept(const std::string& name) { _isSignInKept |= name == _signIn; }

    /// The server wants to begin each connection with a call of its own: until Begun, all others wait.
    void HoldCalls() {
        if (_begun.IsFinished()) _begun = {};
    }
    void Begun() { _begun.Resolve(); }

    Event<net::SessionRef, net::SessionRef> OnSessionRenewed;    ///< the old one and the new one
    Event<> OnConnect, OnReconnect;
    Event<bool> OnDisconnect;              ///< whether the client itself closed the connection
    Event<int, bool> OnFailedReconnect;    ///< attempts so far (1000: there is no session), and whether it goes on
    Event<std::string> OnError;
    Event<net::MatchmakerMatched> OnMatchMakerMatched;
    Event<net::MatchData> OnMatchState;
    Event<net::ServerNotification> OnNotification;
    Event<net::ChannelMessage> OnChannelMessage;
    Event<net::ChannelPresenceEvent> OnChannelPresence;
    Event<net::StatusPresenceEvent> OnStatusPresence;
    Event<net::StreamPresenceEvent> OnStreamPresence;
    Event<net::StreamData> OnStreamState;
    Event<net::MatchPresenceEvent> OnMatchPresence;

private:
    static constexpr int signedOut = 16;    // as a status code

    void listen();
    Task<> Open(net::SessionRef session);
    void use(net::SessionRef session);
    void RenewLater(net::SessionRef session);
    Task<> KeepSession(net::SessionRef session);
    Task<net::SessionRef> FreshSession();
    net::SessionRef successorOf(const net::Session& ended) const;
    Task<net::SessionRef> Renew(net::SessionRef ended);    ///< once for all who ask
    Task<net::SessionRef> AskForSession(net::SessionRef ended);
    Task<std::optional<bool>> AskIfSignedInElsewhere();    ///< none: no answer
    Task<bool> IsSignedInElsewhere();
    void HandleSignedOut();
    void HandleNotification(const net::ServerNotification& notification);
    void HandleConnected();
    void HandleError(std::string message);
    Task<> HandleClosed();
    Task<> HandleReceivedMatchState(net::MatchData state);
    template <class T> Task<> RaiseNextFrame(Event<T>* event, T message);

    Ref<config::ProjectConfig> _config;
    config::Connection _connection;
    Pin<net::GameServerClient> _client;
    Pin<net::GameServerSocket> _socket;
    net::SessionRef _session;
    net::SessionRef _ended;    // the one that is being renewed
    Task<net::SessionRef> _renewing;
    std::string _signIn;
    bool _isSignInKept = false;    // by the server: until then an older one may stand there
    bool _isThrownOut = false;     // of the last connection, by another device
    double _connectedAt = 0;
    Promise<> _begun = Promise<>::Resolved();
    Scope _listening;    // to the socket
    bool _isConnected = false, _isReconnecting = false, _manualDisconnect = false;
    Guid _reconnectGuid = Guid::random();    // a new one takes back the leave to reconnect
    int _reconnects = 0;                     // only the newest one tells whether it still runs
};

}
