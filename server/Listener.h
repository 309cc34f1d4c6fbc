#pragma once

#include "engine/base/Map.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace tindlewick::server {

struct HttpCall {
    std::string method, path;
    std::vector<std::pair<std::string, std::string>> query;
    std::string authorization, body;
    std::string languages;                                 ///< that the browser asks for
    std::string cookie;                                    ///< what it kept of an earlier answer
    std::string parameter(std::string_view name) const;    ///< "" when absent
};

/// How an answer is kept from arriving whole; tests ask for it.
enum class Mishap { None, Dropped, Cut };

struct HttpReply {
    int status = 200;
    std::string body = "{}", type = "application/json";
    std::string cookie;    ///< for the browser to keep until it closes
    Mishap mishap = Mishap::None;
};

/// A client's lasting connection. On the listener's thread only.
class ClientSocket {
public:
    virtual ~ClientSocket() = default;
    virtual void send(std::string text, Mishap mishap = Mishap::None) = 0;
    virtual void close() = 0;    ///< in good order, after what was sent
    virtual void drop() = 0;     ///< without a word
};

/// What the listener serves: everything comes on its one thread, one after another.
class Service {
public:
    virtual ~Service() = default;
    virtual void request(const HttpCall& call, std::function<void(HttpReply)> answer) = 0;
    /// Whether the upgrade to a web socket is allowed.
    virtual bool admits(const HttpCall& call) = 0;
    virtual void opened(const HttpCall& call, std::shared_ptr<ClientSocket> client) = 0;
    virtual void received(ClientSocket& client, std::string text) = 0;
    virtual void closed(ClientSocket& client) = 0;
    virtual std::string date() = 0;    ///< for the head of every answer
};

/// HTTP and web sockets on one port of loopback; nobody outside this machine reaches it.
class Listener {
public:
    Listener(int port, Service& service);    ///< port 0 takes a free one; throws when the port is taken
    ~Listener();
    int port() const;

    void run();    ///< until stop()
    void stopOnSignals();
    void stop();    ///< from any thread
    void post(std::function<void()> work);
    void later(double seconds, std::function<void()> work);

private:
    struct Running;
    std::shared_ptr<Running> _running;
};

}
