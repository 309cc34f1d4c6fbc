/*
 * Downloads one named file for a promise: the request runs as a forgotten task, and whatever it
 * throws, an unsuccessful status included, becomes the promise's rejection.
 */
#include "engine/net/WebContentServer.h"

#include "engine/net/HttpClient.h"

namespace tindlewick::net {
namespace {

// Nobody waits for this task, so a failure can reach the caller only through the promise; hence
// the catch of everything.
Task<> fetchInto(Promise<std::string> content, HttpRequest request) {
    try {
        auto answer = co_await sendHttp(std::move(request));
        if (!answer.succeeded())
            throw ConnectionFailure(fmt::format("the content server answered with status {}", answer.status));
        content.Resolve(std::move(answer.body));
    } catch (...) { content.Reject(std::current_exception()); }
}

}

Promise<std::string> WebContentServer::fetch(std::string name, std::function<void(std::int64_t)> arrived) {
    constexpr std::size_t largest = std::size_t(1) << 30;
    Promise<std::string> content;
    fetchInto(content, {.url = _address + "/" + percentEncoded(name),
                        .largestAnswer = largest,
                        .arrived = arrived ? std::move(arrived) : [](std::int64_t) {}})
        .forget();
    return content;
}

}
