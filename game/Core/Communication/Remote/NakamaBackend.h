#pragma once

#include "engine/net/GameServerClient.h"
#include "game/Core/Communication/Types/Backend.h"
#include "game/Core/Config/ProjectConfig.h"

namespace tindlewick::communication {

/// The connection to the game server: one client, one session, one socket. When the server closes the socket it
/// reconnects by itself, for as long as the session is good and nobody stops it.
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
    Task<wire::RpcResponse> SendRequest(wire::RpcCode code, std::string data) override;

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
    void listen();
    Task<> Open(net::SessionRef session);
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
    Scope _listening;    // to the socket
    bool _isConnected = false, _isReconnecting = false, _manualDisconnect = false;
    Guid _reconnectGuid = Guid::random();    // a new one takes back the leave to reconnect
    int _reconnects = 0;                     // only the newest one tells whether it still runs
};

}
