/*
 * Answers the token request of a sign-in: the token is given only if the code, the grant type and
 * the SHA-256 digest of the verifier fit what stands in code and challenge.
 */
#pragma once

#include "engine/net/BrowserListener.h"
#include "engine/net/HttpClient.h"
#include "tests/engine/net/Peer.h"

#include <map>

namespace tindlewick::oauth {

using Parameters = std::map<std::string, std::string>;

inline Parameters read(const std::string& query) {
    auto all = net::queryOf("?" + query);
    return {all.begin(), all.end()};
}

/// A provider: its page has been opened, and its token is for who can tell what the question was made of.
struct Authority {
    std::string code = "the-code", challenge;
    // The handler holds this, so an Authority has to stay where it was made; code and challenge
    // are declared first and so outlive the peer.
    net::Peer peer{[this](net::Peer::Connection& client) {
        auto head = client.readHead();
        constexpr std::string_view mark = "Content-Length: ";
        auto asked = read(client.read(std::size_t(std::stoi(head.substr(head.find(mark) + mark.size())))));
        std::string digest(32, '\0'), told;
        EVP_Digest(asked["code_verifier"].data(), asked["code_verifier"].size(),
                   reinterpret_cast<unsigned char*>(digest.data()), nullptr, EVP_sha256(), nullptr);
        net::Bytes{digest}.print(told);
        // Base64 of 32 bytes has 44 characters, the last a '='. Without it, and with '-' and '_',
        // this is the form of a PKCE challenge.
        told.pop_back();
        std::ranges::replace(told, '+', '-');
        std::ranges::replace(told, '/', '_');
        bool isRight = asked["code"] == code && told == challenge && asked["grant_type"] == "authorization_code";
        auto body = isRight ? R"({"id_token":"the-token"})" : R"({"error":"invalid_grant"})";
        client.write(fmt::format("HTTP/1.1 {}\r\nContent-Length: {}\r\n\r\n{}", isRight ? "200 OK" : "400 Bad Request",
                                 std::strlen(body), body));
    }};
};

}
