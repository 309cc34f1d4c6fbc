/*
 * Runs HTTP exchanges and web sockets as coroutines on one worker thread, which owns the sockets,
 * the kept connections and the TLS context, so these need no lock. Other threads reach it by
 * posting to its io_context or spawning a coroutine there. An exchange takes a kept stream or
 * connects a new one, and gives it back after a whole answer. A web socket reads in a loop while
 * its writes follow one another from a locked queue. Results and events are delivered on the
 * worker thread, and it is up to the receiver to move them elsewhere.
 */
#include "engine/net/Transport.h"

#include "engine/base/Log.h"

#include <boost/asio/awaitable.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>

#include <deque>
#include <mutex>
#include <thread>

namespace tindlewick::net {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::use_awaitable;
using ErrorCode = boost::system::error_code;
using Resolver = asio::ip::tcp::resolver;

std::chrono::nanoseconds seconds(double amount) { return std::chrono::nanoseconds(std::int64_t(amount * 1e9)); }

/// Whom TLS connections believe. Made by the first that needs it, on the worker thread: reading the system's
/// authorities takes its time.
class Trust {
public:
    // Has no lock: connect() and the handler posted by Transport::trust() both run on the worker
    // thread.
    asio::ssl::context& context() {
        if (_context) return *_context;
        _context.emplace(asio::ssl::context::tls_client);
        ErrorCode ignored;    // without authorities no certificate is good, and each connection says so
        _context->set_default_verify_paths(ignored);
        SSL_CTX_set_min_proto_version(_context->native_handle(), TLS1_2_VERSION);
        return *_context;
    }

private:
    std::optional<asio::ssl::context> _context;
};

/// A connection with or without TLS behind one type: the templates of HTTP and web sockets are compiled once.
class Stream {
public:
    using executor_type = beast::tcp_stream::executor_type;
    Stream(asio::io_context& io, Trust& trust) : tcp(io), _trust(trust) {}
    executor_type get_executor() { return tcp.get_executor(); }

    // Fills just the first buffer that has room. A short read is allowed, and the caller asks
    // again for the rest.
    template <class B, class H> auto async_read_some(const B& buffers, H&& handler) {
        return asio::async_initiate<H, void(ErrorCode, std::size_t)>(
            [this](auto done, const B& buffers) {
                asio::mutable_buffer room;
                for (auto at = asio::buffer_sequence_begin(buffers), end = asio::buffer_sequence_end(buffers);
                     at != end && !room.size(); ++at)
                    room = *at;
                read(room, untyped(std::move(done)));
            },
            handler, buffers);
    }
    // Appends all the caller's pieces to _gathered, so that header and body leave as one block.
    // With 3000 bytes gathered and 500 new ones, start is 3000 and the string grows to 3500.
    template <class B, class H> auto async_write_some(const B& buffers, H&& handler) {
        return asio::async_initiate<H, void(ErrorCode, std::size_t)>(
            [this](auto done, const B& buffers) {
                auto size = asio::buffer_size(buffers), start = _gathered.size();
                _gathered.resize(start + size);
                asio::buffer_copy(asio::buffer(&_gathered[start], size), buffers);
                write(size, untyped(std::move(done)));
            },
            handler, buffers);
    }
    bool gathers = false;    ///< more is about to be written: all of it goes out together
    std::size_t gathered() const { return _gathered.size(); }

    asio::awaitable<void> connect(const Endpoint& endpoint) {
        Resolver resolver(tcp.get_executor());
        auto places = co_await resolver.async_resolve(endpoint.host, std::to_string(endpoint.port), use_awaitable);
        co_await tcp.async_connect(places, use_awaitable);
        // Small messages go out at once instead of waiting for earlier ones to be acknowledged.
        tcp.socket().set_option(asio::ip::tcp::no_delay(true));
        if (endpoint.scheme != "https") co_return;
        _tls.emplace(tcp, _trust.context());
        // Name and verification have to be set before the handshake: the server may choose its
        // certificate by the name, and the check happens during the handshake.
        if (!SSL_set_tlsext_host_name(_tls->native_handle(), endpoint.host.c_str()))
            throw std::runtime_error("the host name can't be sent");
        _tls->set_verify_mode(asio::ssl::verify_peer);
        _tls->set_verify_callback(asio::ssl::host_name_verification(endpoint.host));
        co_await _tls->async_handshake(asio::ssl::stream_base::client, use_awaitable);
    }
    /// Kept connections are closed by the other side at any time: a request must not be lost on one.
    bool isUsable() {
        char byte;
        // Looks without taking anything. 0 means the other side has closed, and 1 means bytes
        // nobody asked for; only "nothing there yet" marks an open, quiet connection.
        return ::recv(tcp.socket().native_handle(), &byte, 1, MSG_PEEK | MSG_DONTWAIT) < 0
               && (errno == EAGAIN || errno == EWOULDBLOCK);
    }

    friend void beast_close_socket(Stream& stream) { stream.tcp.close(); }
    friend void teardown(beast::role_type, Stream& stream, ErrorCode& error) {
        stream.tcp.socket().shutdown(asio::socket_base::shutdown_both, error);
        stream.tcp.close();
    }
    template <class H> friend void async_teardown(beast::role_type role, Stream& stream, H&& handler) {
        ErrorCode error;
        teardown(role, stream, error);
        // Posted, since a completion handler must not run inside the call that started the
        // operation.
        asio::post(stream.get_executor(), [handler = std::forward<H>(handler), error]() mutable { handler(error); });
    }

    beast::tcp_stream tcp;

private:
    // Whoever waits has a type as long as the way it came. Here it is forgotten, or sockets and TLS would be compiled
    // for each.
    using Done = std::function<void(ErrorCode, std::size_t)>;
    // std::function needs something it can copy, and these handlers may be movable only, hence the
    // shared pointer around them.
    template <class D> static Done untyped(D done) {
        return [done = std::make_shared<D>(std::move(done))](ErrorCode error, std::size_t size) {
            std::move (*done)(error, size);
        };
    }
    void read(asio::mutable_buffer room, Done done) {
        if (_tls) _tls->async_read_some(room, std::move(done));
        else tcp.async_read_some(room, std::move(done));
    }
    void write(std::size_t size, Done done) {
        // Reports success although the bytes still lie in _gathered. They leave with the next
        // write that finds gathers false, and a failure then shows up at that write.
        if (gathers) return asio::post(get_executor(), [done = std::move(done), size] { done(ErrorCode(), size); });
        // _gathered must stay untouched until the write is over, so it is cleared here. The size
        // reported is the caller's own share: 500 in the example above, even though 3500 bytes
        // went out.
        auto written = [this, done = std::move(done), size](ErrorCode error, std::size_t) {
            _gathered.clear();
            done(error, size);
        };
        if (_tls) asio::async_write(*_tls, asio::buffer(_gathered), std::move(written));
        else asio::async_write(tcp, asio::buffer(_gathered), std::move(written));
    }

    Trust& _trust;
    // Set for https only, and its presence decides the way of read() and write(). It refers to
    // tcp, so it is declared after it and destroyed before it.
    std::optional<asio::ssl::stream<beast::tcp_stream&>> _tls;
    std::string _gathered;
};

}

struct Transport::Worker {
    asio::io_context io{1};
    // Without this, run() would return, and the thread end, as soon as there was nothing to do.
    asio::executor_work_guard<asio::io_context::executor_type> work = asio::make_work_guard(io);
    // The key is Endpoint::url(), scheme and port included, so http and https to one host don't
    // share connections.
    std::map<std::string, std::vector<std::unique_ptr<Stream>>> idle;    // by address
    Trust trust;
    std::thread thread;
    asio::awaitable<HttpAnswer> exchange(HttpRequest request);
};

namespace {

struct Address {
    Endpoint endpoint;
    std::string target;
    explicit Address(std::string_view url) {
        auto host = url.find("://");
        auto path = std::min(url.find_first_of("/?", host == url.npos ? 0 : host + 3), url.size());
        endpoint = Endpoint::parse(url.substr(0, path));
        target = url.substr(path);
        if (target.empty() || target[0] == '?') target.insert(0, "/");
    }
};

// Says what happened, never the address: queries hold keys and tokens.
std::string reason(std::exception_ptr error) {
    try {
        std::rethrow_exception(error);
    } catch (const boost::system::system_error& failure) { return failure.code().message(); } catch (...) {
        return describe(std::current_exception());
    }
}

// One web socket, from connecting to its end. run() reads, while write() and closeNow() are
// started by posted handlers or by run() itself, all on the worker thread. Writing continues from
// one completed text to the next until the queue is empty.
class WebSocketClient : public WebSocket, public std::enable_shared_from_this<WebSocketClient> {
public:
    using Socket = beast::websocket::stream<Stream>;
    WebSocketClient(asio::io_context& io, Trust& trust, WebSocketSettings settings,
                    std::shared_ptr<WebSocketEvents> events)
        : _io(io), _socket(io, trust), _limit(io), _settings(std::move(settings)), _events(std::move(events)) {}

    // Holding self by value keeps the client alive until reading ends, even if nobody else holds
    // it. The events hear either refused, or opened and later closed.
    static asio::awaitable<void> run(std::shared_ptr<WebSocketClient> self) {
        auto& socket = self->_socket;
        auto& settings = self->_settings;
        beast::websocket::response_type answer;
        try {
            socket.next_layer().tcp.expires_after(seconds(settings.connectTimeout));
            co_await socket.next_layer().connect(settings.endpoint);
            // The idle limit is twice keepAlive because a ping goes out at half of it: with
            // keepAlive 10, a ping after 10 silent seconds and the end after 20.
            beast::websocket::stream_base::timeout limits{seconds(settings.connectTimeout),
                                                          seconds(settings.keepAlive * 2), true};
            // From here the web socket's own limits apply, so the timer used for connecting is
            // switched off.
            socket.next_layer().tcp.expires_never();
            socket.set_option(limits);
            socket.read_message_max(settings.largestMessage);
            auto host = fmt::format("{}:{}", settings.endpoint.host, settings.endpoint.port);
            co_await socket.async_handshake(answer, host, settings.target, use_awaitable);
        } catch (...) {
            // When the server declines the upgrade, its status, such as 401, is in the answer. A
            // close asked for here gives 0.
            self->_events->refused(self->_closing ? 0 : int(answer.result_int()));
            co_return;
        }
        self->_isOpen = true;
        self->_events->opened();
        // Texts sent before the opening left _scheduled set without being written. Without this
        // call they would stay, and later sends would post nothing either.
        self->write();
        // A close during name resolution had no open socket to shut, so connecting went on; it
        // takes effect now.
        if (self->_closing) self->closeNow();
        try {
            for (;;) {
                beast::flat_buffer buffer;
                co_await socket.async_read(buffer, use_awaitable);
                self->_events->received(beast::buffers_to_string(buffer.data()));
            }
        } catch (...) {
            // An empty reason tells the receiver that the end was orderly: asked for here, or a
            // normal close by the other side.
            bool orderly = self->_closing || socket.reason().code == beast::websocket::close_code::normal;
            self->_events->closed(orderly ? std::string() : reason(std::current_exception()));
        }
        self->_isOpen = false;
        beast_close_socket(socket.next_layer());
    }

    // The two that other threads call.
    void send(std::string text) override {
        {
            std::lock_guard lock(_mutex);
            _waiting.push_back(std::move(text));
            // While _scheduled is set, a writing pass is due or under way and will find this text.
            // Three quick sends therefore post once.
            if (std::exchange(_scheduled, true)) return;
        }
        asio::post(_io, [self = shared_from_this()] {
            if (self->_isOpen) self->write();
        });
    }
    void close() override {
        asio::post(_io, [self = shared_from_this()] { self->closeNow(); });
    }

private:
    void closeNow() {
        _closing = true;
        // Closing the socket makes a pending connect or handshake fail, which ends run().
        if (!_isOpen) return beast_close_socket(_socket.next_layer());
        // During a write this only leaves _closing set; write() comes back here once the queue is
        // empty, so texts sent before the close still go out.
        if (_writing || _sentClose) return;
        _sentClose = true;
        _limit.expires_after(seconds(2));    // who doesn't answer the farewell is left without it
        _limit.async_wait([self = shared_from_this()](ErrorCode error) {
            if (!error) beast_close_socket(self->_socket.next_layer());
        });
        _socket.async_close(beast::websocket::close_code::normal,
                            [self = shared_from_this()](ErrorCode) { self->_limit.cancel(); });
    }
    void write() {
        // A web socket allows one write at a time, and none after the close frame.
        if (_writing || _sentClose) return;
        constexpr std::size_t most = 64 * 1024;
        auto& stream = _socket.next_layer();
        {
            std::lock_guard lock(_mutex);
            if (_waiting.empty()) {
                // Cleared under the same lock that send() takes, so a text added right afterwards
                // posts a new pass and isn't left behind.
                _scheduled = false;
                if (_closing) asio::post(_io, [self = shared_from_this()] { self->closeNow(); });
                return;
            }
            _current = std::move(_waiting.front());
            _waiting.pop_front();
            // Gathers while more texts wait and the total stays under 65536 bytes. With 60000
            // gathered, a text of 5000 is held back too, but one of 6000 sends everything. The
            // last waiting text always sends.
            stream.gathers = !_waiting.empty() && stream.gathered() + _current.size() < most;
        }
        _writing = true;
        // A gathered text doesn't touch the network and needs no limit. closeNow() uses the same
        // timer, but not during a write.
        if (!stream.gathers) {
            _limit.expires_after(seconds(_settings.sendTimeout));
            _limit.async_wait([self = shared_from_this()](ErrorCode error) {
                if (!error) beast_close_socket(self->_socket.next_layer());
            });
        }
        // _current has to stay unchanged until the handler runs, which is why the next text is
        // taken only from there. After an error the chain stops.
        _socket.async_write(asio::buffer(_current), [self = shared_from_this()](ErrorCode error, std::size_t) {
            self->_writing = false;
            if (!self->_socket.next_layer().gathers) self->_limit.cancel();
            if (!error) self->write();
        });
    }

    asio::io_context& _io;
    Socket _socket;
    asio::steady_timer _limit;
    WebSocketSettings _settings;
    std::shared_ptr<WebSocketEvents> _events;
    // Used on the worker thread only; the mutex below guards just _waiting and _scheduled.
    bool _isOpen = false, _closing = false, _writing = false, _sentClose = false;
    std::string _current;

    std::mutex _mutex;
    std::deque<std::string> _waiting;
    bool _scheduled = false;
};

}

asio::awaitable<HttpAnswer> Transport::Worker::exchange(HttpRequest request) {
    Address address(request.url);
    auto place = address.endpoint.url();
    std::unique_ptr<Stream> stream;
    // Starts with the connection kept last. Unusable ones are destroyed by pop_back, which also
    // removes the emptied slot once one has been taken.
    for (auto& kept = idle[place]; !kept.empty() && !stream; kept.pop_back())
        if (kept.back()->isUsable()) stream = std::move(kept.back());
    bool isNew = !stream;
    if (isNew) stream = std::make_unique<Stream>(io, trust);
    // Without arrived, this one limit spans connecting, sending and the whole answer. If anything
    // throws, the stream is destroyed and doesn't return to idle.
    stream->tcp.expires_after(seconds(request.timeout));
    if (isNew) co_await stream->connect(address.endpoint);

    http::request<http::string_body> message;
    message.method_string(request.method);
    message.target(address.target);
    message.set(http::field::host, fmt::format("{}:{}", address.endpoint.host, address.endpoint.port));
    // Set after the host field, so a header of the same name from the caller replaces it.
    for (auto& [name, value] : request.headers) message.set(name, value);
    message.body() = std::move(request.body);
    message.prepare_payload();
    co_await http::async_write(*stream, message, use_awaitable);

    beast::flat_buffer buffer;
    http::response_parser<http::string_body> parser;
    parser.body_limit(request.largestAnswer);
    while (!parser.is_done()) {
        // The growth of the body is what arrived hears: from 1000 to 5000 bytes it is told 4000. A
        // read that brings only headers reports nothing.
        auto before = parser.get().body().size();
        co_await http::async_read_some(*stream, buffer, parser, use_awaitable);
        if (!request.arrived) continue;
        stream->tcp.expires_after(seconds(request.timeout));
        if (auto more = parser.get().body().size() - before) request.arrived(std::int64_t(more));
    }
    auto answer = parser.release();
    if (answer.keep_alive()) {
        // A kept connection must not run into the limit of the request it has just served.
        stream->tcp.expires_never();
        idle[place].push_back(std::move(stream));
    }
    co_return HttpAnswer{int(answer.result_int()), std::move(answer.body()), std::string(answer[http::field::date])};
}

Transport::Transport() : _worker(std::make_shared<Worker>()) {
    // A plain pointer is enough, since the destructor joins the thread before it lets go of the
    // worker.
    _worker->thread = std::thread([worker = _worker.get()] { worker->io.run(); });
}
Transport::~Transport() {
    // run() returns after the handler in progress, and requests still under way don't call done
    // any more. Only after the join may this thread touch idle.
    _worker->io.stop();
    _worker->thread.join();
    _worker->idle.clear();
}

void Transport::trust(std::string certificate) {
    // Posted because the context belongs to the worker thread; connections made after this has run
    // believe the certificate too.
    asio::post(_worker->io, [worker = _worker, certificate] {
        ErrorCode ignored;
        worker->trust.context().add_certificate_authority(asio::buffer(certificate), ignored);
    });
}

void Transport::request(HttpRequest request, std::function<void(Outcome)> done) {
    // The exchange starts on the worker thread, so even a malformed address arrives as a fault in
    // done and isn't thrown at the caller. An empty fault stands for success.
    asio::co_spawn(_worker->io, _worker->exchange(std::move(request)),
                   [done = std::move(done)](std::exception_ptr error, HttpAnswer answer) {
                       done(error ? Outcome{{}, reason(error)} : Outcome{std::move(answer), {}});
                   });
}

std::shared_ptr<WebSocket> Transport::open(WebSocketSettings settings, std::shared_ptr<WebSocketEvents> events) {
    auto socket =
        std::make_shared<WebSocketClient>(_worker->io, _worker->trust, std::move(settings), std::move(events));
    // The socket is returned before it is connected; texts sent until then wait in its queue.
    asio::co_spawn(_worker->io, WebSocketClient::run(socket), asio::detached);
    return socket;
}

}
