/*
 * Derives a wallet's words from a keyed hash, and encrypts text with an RSA key that arrives as
 * PEM. Neither function keeps anything: the same words, wallet and secret lead to the same phrase,
 * so a change to the list's order or length changes phrases already given out. encryptFor unwraps
 * the PEM to DER, reads the key, encrypts and wraps the result in Base64.
 */
#include "server/SeedPhrase.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rsa.h>

#include <memory>
#include <stdexcept>

namespace tindlewick::server {

std::string seedPhrase(const std::vector<std::string>& words, const std::string& wallet, const std::string& secret) {
    constexpr int length = 24;
    unsigned char digest[EVP_MAX_MD_SIZE];
    auto text = "seed phrase " + wallet;
    HMAC(EVP_sha256(), secret.data(), int(secret.size()), reinterpret_cast<const unsigned char*>(text.data()),
         text.size(), digest, nullptr);
    std::string phrase;
    // The digest has 32 bytes, enough for 24 words at a byte each. Byte 200 with a list of 150
    // takes word 50; the list must not be empty, as its size is the divisor.
    for (int i = 0; i < length; ++i) (phrase += i ? " " : "") += words.at(digest[i] % words.size());
    return phrase;
}

// The game writes a private key's nine numbers, with the exponent in the places of all that is private.
std::string encryptFor(const std::string& publicKeyPem, const std::string& text) {
    std::string body;
    for (std::size_t at = 0; at < publicKeyPem.size();) {
        // Without a last line break find gives npos, and the minimum makes the rest of the text
        // the last line.
        auto end = std::min(publicKeyPem.find('\n', at), publicKeyPem.size());
        if (publicKeyPem[at] != '-') body += publicKeyPem.substr(at, end - at);
        at = end + 1;
    }
    std::string der(body.size(), '\0');
    // Padding is counted as zero bytes in the size. That does no harm, since DER carries its own
    // length and the parser stops there.
    auto size = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(der.data()),
                                reinterpret_cast<const unsigned char*>(body.data()), int(body.size()));
    auto* start = reinterpret_cast<const unsigned char*>(der.data());
    std::unique_ptr<RSA, decltype(&RSA_free)> key(size > 0 ? d2i_RSAPrivateKey(nullptr, &start, size) : nullptr,
                                                  RSA_free);
    if (!key || RSA_bits(key.get()) < 2048) throw std::invalid_argument("this is no key");

    std::string encrypted(std::size_t(RSA_size(key.get())), '\0');
    // This padding takes 11 bytes, so a 2048-bit key holds at most 245 bytes of text; longer text
    // ends in the exception.
    if (RSA_public_encrypt(int(text.size()), reinterpret_cast<const unsigned char*>(text.data()),
                           reinterpret_cast<unsigned char*>(encrypted.data()), key.get(), RSA_PKCS1_PADDING)
        < 0)
        throw std::invalid_argument("this key can't encrypt");
    // EVP_EncodeBlock also writes a closing zero, hence the one more: 256 bytes need 345 here, and
    // 344 remain after the resize.
    std::string base64(4 * ((encrypted.size() + 2) / 3) + 1, '\0');
    auto written = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(base64.data()),
                                   reinterpret_cast<const unsigned char*>(encrypted.data()), int(encrypted.size()));
    base64.resize(std::size_t(written));
    return base64;
}

}
