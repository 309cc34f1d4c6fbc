/*
 * Serves HTTP and web sockets on a loopback port with coroutines that run on the thread inside
 * run(). The accept loop starts a serve() for each connection, which reads requests in turn, lets
 * the Service answer and writes the reply, or hands its stream to a Client once an upgrade is
 * admitted. A Client gathers incoming messages into batches for the Service and sends queued ones
 * in order. No state here has a lock, so work from other threads has to come in through post().
 */
#include "server/Listener.h"

#include "engine/net/BrowserListener.h"

#include <boost/asio/awaitable.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>

#include <deque>

namespace tindlewick::server {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::use_awaitable;
using ErrorCode = boost::system::error_code;
using tcp = asio::ip::tcp;
using namespace std::chrono_literals;

constexpr std::size_t largestRequest = 1024 * 1024, largestMessage = 4096, longestQueue = 64;

// The equals sign belongs to it: callOf() looks for this text and serve() writes it in front of
// the value.
constexpr std::string_view cookieName = "page=";

HttpCall callOf(http::request<http::string_body>& request) {
    HttpCall call;
    call.method = request.method_string();
    std::string_view target(request.target().data(), request.target().size());
    // Without a question mark find() gives npos, and min() makes that the whole target. The path
    // is decoded after the split, so an encoded question mark stays part of it.
    auto question = std::min(target.find('?'), target.size());
    call.path = net::percentDecoded(target.substr(0, question));
    call.query = net::queryOf(target);
    call.authorization = request[http::field::authorization];
    call.languages = request[http::field::accept_language];
    const std::string_view cookies(request[http::field::cookie].data(), request[http::field::cookie].size());
    // In "page=abc; x=1" the semicolon is at 8, so the length is 8 - 0 - 5 = 3. Without a
    // semicolon the length becomes huge and substr() stops at the end of the header.
    if (auto at = cookies.find(cookieName); at != cookies.npos)
        call.cookie = cookies.substr(at + cookieName.size(), cookies.find(';', at) - at - cookieName.size());
    // The body is moved out, so a second call for the same request, as in Client::run(), can't
    // count on finding it.
    call.body = std::move(request.body());
    return call;
}

class Client : public ClientSocket, public std::enable_shared_from_this<Client> {
public:
    Client(beast::tcp_stream stream, Service& service) : _socket(std::move(stream)), _service(service) {}

    // Holding self in the coroutine keeps the client alive while it reads. A failed handshake
    // throws before opened(), so the service hears of neither opening nor closing.
    static asio::awaitable<void> run(std::shared_ptr<Client> self, http::request<http::string_body> request) {
        auto& socket = self->_socket;
        auto call = callOf(request);
        // The web socket has timeouts of its own; the one of the TCP stream beneath must not run
        // beside them.
        socket.next_layer().expires_never();
        socket.set_option(websocket::stream_base::timeout{10s, 30s, true});    // a ping every 15 s
        socket.read_message_max(largestMessage);
        co_await socket.async_accept(request, use_awaitable);
        self->_service.opened(call, self);
        try {
            while (self->_heard.size() <= longestQueue) {
                beast::flat_buffer buffer;
                co_await socket.async_read(buffer, use_awaitable);
                self->_heard.push_back(beast::buffers_to_string(buffer.data()));
                // Only the first message of a batch starts the waiting; those that follow join the
                // queue until handle() empties it.
                if (self->_heard.size() == 1)
                    asio::post(socket.get_executor(), [self] { self->handleWhenAllIsHere(); });
            }
        } catch (const boost::system::system_error&) { self->handle(); }
        // Set before closed(), so that a send() from there does nothing and a handler still
        // pending finds the client closed and delivers nothing more.
        self->_isClosed = true;
        self->_service.closed(*self);
        self->drop();
    }

    void send(std::string text, Mishap mishap) override {
        if (_isClosed) return;
        // A web socket allows one write at a time. The first message starts it, and the others go
        // out from the completion of the one before. A deque keeps references to its elements
        // valid on push_back(), so the text being written stays in place.
        _waiting.push_back({std::move(text), mishap});
        if (_waiting.size() == 1) write();
    }
    void close() override {
        _isClosing = true;
        // With messages still waiting, the last write's completion says goodbye instead.
        if (_waiting.empty()) sayGoodbye();
    }
    void drop() override {
        // Closing the socket makes the pending read fail, which ends the loop in run(); that is
        // where the service is told.
        _isClosed = true;
        ErrorCode ignored;
        _socket.next_layer().socket().close(ignored);
    }

private:
    // Whoever says more at once than the queue holds loses the connection.
    void handleWhenAllIsHere() {
        ErrorCode error;
        // Bytes that are still unread mean that more messages may follow, so the batch waits 100
        // µs for them. After 100 such pauses, at least 10 ms, it is handled anyway.
        if (_isClosed || _patience == 0 || _socket.next_layer().socket().available(error) == 0) return handle();
        --_patience;
        _pause.expires_after(100us);
        _pause.async_wait([self = shared_from_this()](ErrorCode) { self->handleWhenAllIsHere(); });
    }
    void handle() {
        _patience = longestPatience;
        // The queue is emptied before the first delivery, so the next message read starts a new
        // batch. The check stands inside the loop because received() may drop the client halfway.
        for (auto& text : std::exchange(_heard, {}))
            if (!_isClosed) _service.received(*this, std::move(text));
    }

    struct Message {
        std::string text;
        Mishap mishap;
    };
    void write() {
        auto& [text, mishap] = _waiting.front();
        // The mishap takes effect when its message comes to the front: those queued before it
        // still go out whole.
        if (mishap == Mishap::Dropped) return drop();
        // Holding self keeps the client, and with it the text being sent, alive until the write
        // has ended.
        auto next = [self = shared_from_this()](ErrorCode error, std::size_t) {
            if (error || self->_isClosed) return;
            if (self->_waiting.front().mishap == Mishap::Cut) return self->drop();
            self->_waiting.pop_front();
            if (!self->_waiting.empty()) self->write();
            else if (self->_isClosing) self->sayGoodbye();
        };
        // False marks the frame as not the last of its message: of 10 bytes 5 go out, and the peer
        // waits for a rest that the following drop() cuts off.
        if (mishap == Mishap::Cut) _socket.async_write_some(false, asio::buffer(text.data(), text.size() / 2), next);
        else _socket.async_write(asio::buffer(text), next);
    }
    void sayGoodbye() {
        if (!_isClosed) _socket.async_close(websocket::close_code::normal, [self = shared_from_this()](ErrorCode) {});
    }

    websocket::stream<beast::tcp_stream> _socket;
    Service& _service;
    static constexpr int longestPatience = 100;
    std::deque<std::string> _heard;
    int _patience = longestPatience;    // a message that comes in pieces must not hold up the others
    // Declared after _socket, whose executor it takes on construction.
    asio::steady_timer _pause{_socket.get_executor()};
    std::deque<Message> _waiting;
    bool _isClosing = false, _isClosed = false;
};

// Ends with the reply, whenever the service gives it.
asio::awaitable<HttpReply> answerOf(Service& service, const HttpCall& call) {
    return asio::async_initiate<const asio::use_awaitable_t<>&, void(HttpReply)>(
        [&service, &call](auto handler) {
            // std::function wants something copyable, but the handler can only be moved, hence the
            // shared pointer. It is moved out on use, so the service may call its answer once at
            // most.
            auto shared = std::make_shared<decltype(handler)>(std::move(handler));
            service.request(call, [shared](HttpReply reply) {
                // Posted rather than called, so that an answer given within request() doesn't
                // resume the coroutine in the middle of the service's own work.
                asio::post(asio::get_associated_executor(*shared),
                           [shared, reply = std::move(reply)]() mutable { std::move (*shared)(std::move(reply)); });
            });
        },
        use_awaitable);
}

asio::awaitable<void> serve(beast::tcp_stream stream, Service& service) {
    // Outlives the single request, since a read may already take in the start of the next one.
    beast::flat_buffer buffer;
    for (;;) {
        // Covers the wait for a request as well as its arrival, so an idle connection ends after a
        // minute. A timeout or read error throws and ends this coroutine alone.
        stream.expires_after(60s);
        http::request_parser<http::string_body> parser;
        parser.body_limit(largestRequest);
        co_await http::async_read(stream, buffer, parser, use_awaitable);
        auto request = parser.release();
        auto call = callOf(request);
        // The service may take as long as it likes to answer.
        stream.expires_never();

        HttpReply reply;
        if (websocket::is_upgrade(request)) {
            if (service.admits(call)) {
                auto client = std::make_shared<Client>(std::move(stream), service);
                co_return co_await Client::run(client, std::move(request));
            }
            reply = {401, R"({"code":16,"message":"Invalid session"})"};
        } else reply = co_await answerOf(service, call);
        if (reply.mishap == Mishap::Dropped) co_return;

        http::response<http::string_body> response(http::status(reply.status), request.version());
        response.set(http::field::date, service.date());
        response.set(http::field::content_type, reply.type);
        if (!reply.cookie.empty())
            response.set(http::field::set_cookie,
                         fmt::format("{}{}; Path=/; HttpOnly; SameSite=Lax", cookieName, reply.cookie));
        response.keep_alive(request.keep_alive());
        response.body() = std::move(reply.body);
        // Sets the length from the whole body, so it has to come before the cut below.
        response.prepare_payload();
        if (reply.mishap == Mishap::Cut) {
            response.body().resize(response.body().size() / 2);    // the head still promises all of it
            http::response_serializer<http::string_body> serializer(response);
            co_await http::async_write(stream, serializer, use_awaitable);
            co_return;
        }
        stream.expires_after(60s);
        co_await http::async_write(stream, response, use_awaitable);
        if (!request.keep_alive()) co_return;
    }
}

}

// The order of members counts: acceptor and signals are built on io and have to go before it does.
struct Listener::Running {
    asio::io_context io{1};
    tcp::acceptor acceptor{io};
    asio::signal_set signals{io};
    Service& service;

    Running(int port, Service& service) : service(service) {
        tcp::endpoint place(asio::ip::address_v4::loopback(), std::uint16_t(port));
        acceptor.open(place.protocol());
        // Lets a restarted server bind while old connections on the port are still fading out.
        acceptor.set_option(asio::socket_base::reuse_address(true));
        acceptor.bind(place);
        // From here on the system queues connections, even before run() accepts them.
        acceptor.listen();
    }
    asio::awaitable<void> accept() {
        for (;;) {
            ErrorCode error;
            auto socket = co_await acceptor.async_accept(asio::redirect_error(use_awaitable, error));
            if (error == asio::error::operation_aborted) co_return;
            // Without the pause a lasting error would come back at once and keep the thread
            // spinning.
            if (error) {    // too many open files, for instance: others will be closed
                asio::steady_timer pause(io, 100ms);
                co_await pause.async_wait(use_awaitable);
                continue;
            }
            socket.set_option(tcp::no_delay(true), error);
            asio::co_spawn(io, serve(beast::tcp_stream(std::move(socket)), service), asio::detached);
        }
    }
};

std::string HttpCall::parameter(std::string_view name) const {
    // Of several parameters with the same name the first one counts.
    for (auto& [key, value] : query)
        if (key == name) return value;
    return {};
}

Listener::Listener(int port, Service& service) : _running(std::make_shared<Running>(port, service)) {
    // This only queues the loop; it begins with run().
    asio::co_spawn(_running->io, _running->accept(), asio::detached);
}
Listener::~Listener() = default;
int Listener::port() const { return _running->acceptor.local_endpoint().port(); }
void Listener::run() { _running->io.run(); }
void Listener::stopOnSignals() {
    _running->signals.add(SIGINT);
    _running->signals.add(SIGTERM);
    // Waits for one signal and calls stop() from the loop, not from within a signal handler. It
    // holds a bare this, so the listener has to outlive run().
    _running->signals.async_wait([this](ErrorCode error, int) {
        if (!error) stop();
    });
}
// Makes run() return without waiting for open connections or timers.
void Listener::stop() { _running->io.stop(); }
void Listener::post(std::function<void()> work) { asio::post(_running->io, std::move(work)); }
void Listener::later(double seconds, std::function<void()> work) {
    auto timer =
        std::make_shared<asio::steady_timer>(_running->io, std::chrono::microseconds(std::int64_t(seconds * 1e6)));
    // The handler holds its own timer: if that went out of scope here, its destruction would
    // cancel the wait.
    timer->async_wait([timer, work = std::move(work)](ErrorCode error) {
        if (!error) work();
    });
}

}
