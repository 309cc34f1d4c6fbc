/*
 * Chooses the endpoint of the game server. Endpoints that are enabled and not past their date are
 * pinged all at once, and the first good answer wins. Select takes a sole active endpoint without
 * a ping, while GetPing measures even that one. UseOnly replaces the whole list, so it has to come
 * before either of them to have an effect.
 */
#include "game/Core/Config/ConnectionConfig.h"
#include "engine/net/HttpClient.h"
#include "game/Core/Player/Analytics.h"

namespace tindlewick::config {

DATA_ASSET(ConnectionConfig, DataAsset)

std::string Connection::url() const { return fmt::format("{}://{}:{}", protocol, host, port); }

// A disableDate that equals the present moment already counts as past.
std::vector<Connection> ConnectionConfig::activeConnections() const {
    auto now = Application::current().clock().utcNow().time_since_epoch().count();
    std::vector<Connection> active;
    for (auto& connection : _connections)
        if (connection.enabled && (connection.disableDate == 0 || connection.disableDate > now))
            active.push_back(connection);
    return active;
}

// The address holds the key: it is never logged.
Task<int> ConnectionConfig::Ping(Connection connection) {
    auto& clock = Application::current().clock();
    // Steady time, so a change of the system's clock can't distort the measurement.
    double start = clock.steadySeconds();
    bool answered = false;
    try {
        auto page = co_await net::getPage(connection.url() + "/v2/rpc/Ping?http_key=" + net::percentEncoded(_httpKey)
                                          + "&payload=" + net::percentEncoded("{}"));
        // A page that reports an error counts as no answer, just like a ConnectionFailure.
        answered = page.succeeded();
    } catch (const net::ConnectionFailure&) {}
    int milliseconds = int((clock.steadySeconds() - start) * 1000);
    logInformation("{} -> {}ms", connection.url(), milliseconds);
    co_return answered ? milliseconds : failed;
}

// A dead endpoint fails quickly: it only counts when all are dead.
Task<ConnectionConfig::Answer> ConnectionConfig::FirstToAnswer() {
    auto active = activeConnections();
    if (active.empty()) {
        logError("ConnectionConfig: no endpoint of the game server is active");
        throw std::runtime_error("no endpoint of the game server is active");
    }
    Promise<Answer> first;
    // Counts the endpoints that haven't failed yet. It is shared because the pings run on after
    // this method has returned.
    auto waiting = std::make_shared<std::size_t>(active.size());
    // The coroutine gets everything as parameters, which live in its own frame. Captures would be
    // gone with the temporary lambda at its first suspension.
    for (auto& connection : active)
        [](Pin<ConnectionConfig> self, Connection connection, Promise<Answer> first,
           std::shared_ptr<std::size_t> waiting) -> Task<> {
            int ping = co_await self->Ping(connection);
            // A success doesn't count down, so once one endpoint has answered the count can't
            // reach zero. With three dead endpoints it goes 3, 2, 1, 0, and the last to fail is
            // the answer, with the ping `failed`.
            if (ping != failed || --*waiting == 0) first.Resolve(Answer{connection, ping});
        }(Pin<ConnectionConfig>(this), connection, first, waiting)
                                                        .forget();
    co_return co_await first;
}

Task<Connection> ConnectionConfig::Select() {
    if (auto active = activeConnections(); active.size() == 1) co_return active[0];
    auto first = co_await FirstToAnswer();
    analytics::SetUserProperty("selectedConnection", first.connection.shortName);
    analytics::SetUserProperty("selectedConnectionPing", std::to_string(first.ping));
    co_return first.connection;
}

Task<int> ConnectionConfig::GetPing() { co_return (co_await FirstToAnswer()).ping; }

void ConnectionConfig::UseOnly(Connection connection, const std::string& serverKey, const std::string& httpKey) {
    // The local server keeps the authored names; any other gets names that contain its url.
    if (connection.host != "127.0.0.1") {    // what one server signed must not be shown to another
        _sessionKey = "session@" + connection.url();
        _sessionRefreshKey = "refresh@" + connection.url();
    }
    // Moved only now, since the names above are made from it.
    _connections = {std::move(connection)};
    if (!serverKey.empty()) _serverKey = serverKey;
    if (!httpKey.empty()) _httpKey = httpKey;
}

}
