/*
 * Checks addresses and turns HTTP requests into promises that are settled through the application.
 * A request gets a number in _requests before it goes to the transport; its outcome comes back on
 * the transport's thread and is posted to the application, where the number is exchanged for the
 * promise. Whichever takes the number first, outcome or deadline, settles the call, and the other
 * finds nothing.
 */
#include "engine/net/HttpClient.h"

#include "engine/net/Network.h"

#include <charconv>

namespace tindlewick::net {

Endpoint Endpoint::parse(std::string_view address) {
    Endpoint endpoint;
    auto fail = [&] { throw std::invalid_argument("an address looks like https://name:port"); };
    auto scheme = address.find("://");
    if (scheme == address.npos) fail();
    endpoint.scheme = address.substr(0, scheme);
    if (endpoint.scheme != "http" && endpoint.scheme != "https") fail();
    endpoint.port = endpoint.scheme == "https" ? 443 : 80;

    auto host = address.substr(scheme + 3);
    if (host.ends_with('/')) host.remove_suffix(1);
    // The last colon starts the port, unless the host ends in a bracket: the colons of [::1]
    // belong to the address. name:8080 gives 8080, name:80x fails because the number stops before
    // the end, and name:70000 fails at the range check below.
    if (auto colon = host.rfind(':'); colon != host.npos && !host.ends_with(']')) {
        auto port = host.substr(colon + 1);
        auto end = port.data() + port.size();
        if (port.empty() || std::from_chars(port.data(), end, endpoint.port).ptr != end) fail();
        host = host.substr(0, colon);
    }
    if (host.empty() || host.find_first_of("/?#@ \r\n") != host.npos || endpoint.port < 1 || endpoint.port > 65535)
        fail();
    endpoint.host = host;
    return endpoint;
}
std::string Endpoint::url() const { return fmt::format("{}://{}:{}", scheme, host, port); }

std::string percentEncoded(std::string_view text) {
    std::string out;
    // Unsigned, because isalnum must not get a negative value. It goes byte by byte: a space
    // becomes %20, a two-byte UTF-8 letter becomes two escapes.
    for (unsigned char c : text)
        if (std::isalnum(c) || c == '-' || c == '_' || c == '.' || c == '~') out += char(c);
        else fmt::format_to(std::back_inserter(out), "%{:02X}", c);
    return out;
}

Task<HttpAnswer> sendHttp(HttpRequest request) {
    co_return co_await Application::current().get<Network>().request(std::move(request));
}

Network::Network(Application& application) : _application(application) {
    application.addPass(Moment::Subsystems, [this] { expire(); });
}
Network::~Network() {
    for (auto& connection : _lasting)
        if (auto living = connection.lock()) living->drop();
}

Promise<HttpAnswer> Network::request(HttpRequest request) {
    Promise<HttpAnswer> promise;
    bool isDownload = bool(request.arrived);
    // A download has no deadline here; the transport restarts its own timer whenever a piece
    // arrives.
    auto number =
        _requests.add(promise, isDownload ? std::numeric_limits<double>::infinity() : now() + request.timeout);
    if (isDownload)
        request.arrived = [this, tell = std::move(request.arrived)](std::int64_t bytes) {
            _application.post([tell, bytes] { tell(bytes); });
        };
    _transport.request(std::move(request), [this, number](Transport::Outcome outcome) {
        _application.post([calls = &_requests, number, outcome = std::move(outcome)]() mutable {
            auto call = calls->take(number);
            if (!call) return;
            if (outcome.fault.empty()) call->Resolve(std::move(outcome.answer));
            else call->Reject(ConnectionFailure("no answer from the server: " + outcome.fault));
        });
    });
    return promise;
}

bool Network::isWaiting() const {
    return !_requests.empty() || std::ranges::any_of(_lasting, [](auto& connection) {
        auto living = connection.lock();
        return living && living->isWaiting();
    });
}

void Network::expire() {
    auto time = now();
    if (time < _nextCheck) return;
    constexpr double interval = 0.05;
    _nextCheck = time + interval;
    _requests.expire(time);
    std::erase_if(_lasting, [](auto& connection) { return connection.expired(); });
    // Loops over a copy, so that a keep() called during expire() can't invalidate the iteration.
    for (auto& connection : std::vector(_lasting))
        if (auto living = connection.lock()) living->expire(time);
}

}
