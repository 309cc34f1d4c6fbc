#pragma once

#include "engine/base/Flow.h"
#include "engine/base/Map.h"

#include <functional>
#include <stdexcept>
#include <string>

// Three kinds of failure reach a caller: the other side answered with a refusal (ApiFailure), there was no whole answer
// (ConnectionFailure), or the call was given up here (Cancelled).
namespace tindlewick::net {

struct ApiFailure : std::runtime_error {
    ApiFailure(int statusCode, const std::string& message) : std::runtime_error(message), statusCode(statusCode) {}
    int statusCode;    ///< of gRPC, 0 to 16
};
struct ConnectionFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Where a server listens.
struct Endpoint {
    std::string scheme = "http", host;    ///< http or https
    int port = 7350;
    static Endpoint parse(std::string_view address);    ///< throws std::invalid_argument; without a path
    std::string url() const;
};

struct HttpRequest {
    std::string method = "GET", url;
    Map<std::string, std::string> headers;
    std::string body;
    double timeout = 30;                             ///< seconds of real time for the whole answer
    std::size_t largestAnswer = 64 * 1024 * 1024;    ///< bytes
    /// Hears how many more bytes have come. The time limit then holds for each pause, not for the whole.
    std::function<void(std::int64_t)> arrived;
};
struct HttpAnswer {
    int status = 0;
    std::string body, date;
    bool succeeded() const { return status >= 200 && status < 300; }
};

/// Any status is an answer; fails with ConnectionFailure when there is none. Connections are kept and used again, and
/// a request is sent once, whatever happens. Of https, certificate and host name are checked.
Task<HttpAnswer> sendHttp(HttpRequest request);
inline Task<HttpAnswer> getPage(std::string url) { return sendHttp({.url = std::move(url)}); }

std::string percentEncoded(std::string_view text);

}
