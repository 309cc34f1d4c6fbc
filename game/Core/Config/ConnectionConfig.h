#pragma once

#include "engine/scene/Library.h"
#include "game/Core/Config/Environment.h"

namespace tindlewick::config {

/// One endpoint of the game server.
struct Connection {
    std::string shortName, protocol, host;
    std::int32_t port = 0;
    bool enabled = true;
    std::int64_t disableDate = 0;    ///< milliseconds since 1970; 0: never
    FIELDS(shortName, protocol, host, port, enabled, disableDate)
    std::string url() const;
};

/// How the game server of one environment is reached, and the names under which its session is stored.
class ConnectionConfig : public DataAsset {
public:
    /// The one active endpoint, or the first of several that answers. Fails when none is active.
    Task<Connection> Select();
    Task<int> GetPing();    ///< milliseconds of the first that answers

    const std::string& serverKey() const { return _serverKey; }
    const std::string& httpKey() const { return _httpKey; }
    const std::string& sessionKey() const { return _sessionKey; }
    const std::string& sessionRefreshKey() const { return _sessionRefreshKey; }
    int keepAliveInterval() const { return _keepAliveInterval; }
    int sendTimeout() const { return _sendTimeout; }

    /// For a server that was named at the start of the game. Empty keys leave the authored ones.
    void UseOnly(Connection connection, const std::string& serverKey = {}, const std::string& httpKey = {});

    static constexpr int failed = INT32_MAX;    ///< the ping of an endpoint that doesn't answer

private:
    struct Answer {
        Connection connection;
        int ping = failed;
    };
    std::vector<Connection> activeConnections() const;
    Task<int> Ping(Connection connection);
    Task<Answer> FirstToAnswer();

    std::vector<Connection> _connections;
    std::string _serverKey, _httpKey, _sessionKey, _sessionRefreshKey;
    std::int32_t _keepAliveInterval = 15, _sendTimeout = 10;    // seconds
    FIELDS(_connections, _serverKey, _httpKey, _sessionKey, _sessionRefreshKey, _keepAliveInterval, _sendTimeout)
};

}
