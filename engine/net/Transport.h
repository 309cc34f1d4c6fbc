#pragma once

#include "engine/net/HttpClient.h"

#include <functional>
#include <memory>

namespace tindlewick::net {

/// What a lasting connection tells, in order; everything on the worker thread.
class WebSocketEvents {
public:
    virtual ~WebSocketEvents() = default;
    virtual void opened() = 0;
    virtual void refused(int httpStatus) = 0;    ///< 0: nobody answered
    virtual void received(std::string text) = 0;
    virtual void closed(std::string reason) = 0;    ///< after opened() only; the reason is empty for an orderly end
};

/// Usable from any thread. It closes when the last one lets go of it.
class WebSocket {
public:
    virtual ~WebSocket() = default;
    virtual void send(std::string text) = 0;
    virtual void close() = 0;
};
struct WebSocketSettings {
    Endpoint endpoint;
    std::string target;    ///< path and query: secret, it holds the session
    double keepAlive = 15, sendTimeout = 10, connectTimeout = 30;
    std::size_t largestMessage = 20 * 1024 * 1024;
};

/// The thread that does an application's networking, and the connections that it keeps for the next request.
class Transport {
public:
    Transport();
    ~Transport();
    /// PEM text of one more authority beside the system's, for connections made from here on.
    void trust(std::string certificate);

    struct Outcome {
        HttpAnswer answer;
        std::string fault;    ///< empty when there is a whole answer
    };
    void request(HttpRequest request, std::function<void(Outcome)> done);
    std::shared_ptr<WebSocket> open(WebSocketSettings settings, std::shared_ptr<WebSocketEvents> events);

private:
    struct Worker;
    std::shared_ptr<Worker> _worker;
};

}
