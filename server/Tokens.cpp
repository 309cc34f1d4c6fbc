/*
 * Signs session tokens and reads them back, and hashes passwords for storage. A token is header,
 * body and signature joined by dots, with the signature made over the first two parts as text.
 * encode gives the URL form of Base64 that tokens, salts and password keys share, and sameSecret
 * does the comparing for both uses.
 */
#include "server/Tokens.h"

#include "engine/base/Json.h"
#include "engine/net/GameServerRecords.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

namespace tindlewick::server {
namespace {

// signToken fills this by position, so the order of the fields has to match the list there.
struct TokenBody {
    std::string uid, usn;
    Map<std::string, std::string> vrs;
    std::int64_t iat = 0, exp = 0;
    bool refresh = false;
    FIELDS(uid, usn, vrs, iat, exp, refresh)
};

std::string encode(const std::string& bytes) {
    std::string text;
    net::Bytes{bytes}.print(text);
    while (text.ends_with('=')) text.pop_back();
    std::ranges::replace(text, '+', '-');
    std::ranges::replace(text, '/', '_');
    return text;
}
std::optional<std::string> decode(std::string text) {
    std::ranges::replace(text, '-', '+');
    std::ranges::replace(text, '_', '/');
    // Puts back the padding that encode strips: 43 characters give (43 + 3) / 4 * 4 = 44, so one
    // '=' is added.
    text.resize((text.size() + 3) / 4 * 4, '=');
    net::Bytes bytes;
    if (!net::Bytes::parse(text, bytes)) return {};
    return std::move(bytes.data);
}
std::string signatureOf(const std::string& text, const std::string& secret) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    HMAC(EVP_sha256(), secret.data(), int(secret.size()), reinterpret_cast<const unsigned char*>(text.data()),
         text.size(), digest, &size);
    return encode({reinterpret_cast<char*>(digest), size});
}

}

std::string signToken(const Claims& claims, const std::string& secret) {
    TokenBody body{claims.userId, claims.username, claims.variables, claims.issued, claims.expires, claims.refreshes};
    auto text = encode(R"({"alg":"HS256","typ":"JWT"})") + "." + encode(toJson(body));
    return text + "." + signatureOf(text, secret);
}

// The signature is checked before the body is decoded, so only text signed with this secret is
// parsed. The expiry is handed on in the claims, not compared here.
std::optional<Claims> readToken(const std::string& token, const std::string& secret) {
    auto start = token.find('.'), end = token.rfind('.');
    if (start == token.npos || start == end) return {};
    if (!sameSecret(signatureOf(token.substr(0, end), secret), token.substr(end + 1))) return {};
    auto text = decode(token.substr(start + 1, end - start - 1));
    if (!text) return {};
    auto body = fromJson<TokenBody>(*text);
    return Claims{body.uid, body.usn, body.vrs, body.iat, body.exp, body.refresh};
}

std::string randomSecret() {
    std::string bytes(32, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), int(bytes.size())) != 1)
        throw std::runtime_error("there is no source of random numbers");
    return encode(bytes);
}

// The salt goes in as its text, not decoded, and stands before the colon. The number of rounds and
// the key's length aren't kept with it, so a change to either makes stored hashes stop matching.
std::string hashPassword(const std::string& password, const std::string& givenSalt) {
    auto salt = givenSalt.empty() ? randomSecret() : givenSalt;
    std::string key(32, '\0');
    PKCS5_PBKDF2_HMAC(password.data(), int(password.size()), reinterpret_cast<const unsigned char*>(salt.data()),
                      int(salt.size()), 100'000, EVP_sha256(), int(key.size()),
                      reinterpret_cast<unsigned char*>(key.data()));
    return salt + ":" + encode(key);
}
// encode yields no colon, so the first one ends the salt.
bool isPassword(const std::string& password, const std::string& hash) {
    return sameSecret(hashPassword(password, hash.substr(0, hash.find(':'))), hash);
}
bool sameSecret(const std::string& a, const std::string& b) {
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

}
