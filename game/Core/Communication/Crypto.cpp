/*
 * Turns texts into storable Base64 and back with a key derived from CryptoSettings, and makes RSA
 * key pairs whose private half opens what was encrypted to the public one. Encrypt and Decrypt
 * both run through crypt, which derives the same key and vector on each call, so the two settings
 * must be equal on both sides. The RSA exports read the key's numbers with part, and pem wraps
 * them as DER integers in a text block. Failures that are checked here leave as
 * std::runtime_error.
 */
#include "game/Core/Communication/Crypto.h"
#include "engine/net/GameServerRecords.h"

#include <openssl/core_names.h>
#include <openssl/evp.h>
#include <openssl/rsa.h>
#include <unicode/unistr.h>

namespace tindlewick::communication {

DATA_ASSET(CryptoSettings, SingleAsset)

namespace {

// The sizes are fixed by the cipher: AES-256 takes a 32-byte key, and CBC a vector of one 16-byte
// block. Another iteration count would derive another key, and stored values could no longer be
// read.
constexpr int iterations = 1000, keySize = 32, vectorSize = 16;

[[noreturn]] void fail(const char* what) { throw std::runtime_error(what); }

std::string fromBase64(const std::string& text) {
    net::Bytes bytes;
    if (!net::Bytes::parse(text, bytes)) fail("this is no Base64 text");
    return bytes.data;
}
std::string toBase64(std::string data) {
    std::string text;
    net::Bytes{std::move(data)}.print(text);
    return text;
}

std::string crypt(const std::string& data, bool encrypts) {
    auto& settings = library().single<CryptoSettings>();
    unsigned char derived[keySize + vectorSize];    // one stream: the vector follows the key
    PKCS5_PBKDF2_HMAC_SHA1(settings.passPhrase().data(), int(settings.passPhrase().size()),
                           reinterpret_cast<const unsigned char*>(settings.salt().data()), int(settings.salt().size()),
                           iterations, sizeof derived, derived);

    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // Padding adds 1 to 16 bytes, so one more block is room enough: 72 bytes of data become 80.
    std::string result(data.size() + vectorSize, '\0');
    auto* out = reinterpret_cast<unsigned char*>(result.data());
    int size = 0, rest = 0;
    // Final writes the padded last block when encrypting, and checks and strips the padding when
    // decrypting. A wrong key or a damaged text mostly shows only there.
    if (!EVP_CipherInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, derived, derived + keySize, encrypts)
        || !EVP_CipherUpdate(context.get(), out, &size, reinterpret_cast<const unsigned char*>(data.data()),
                             int(data.size()))
        || !EVP_CipherFinal_ex(context.get(), out + size, &rest))
        fail("this can't be decrypted");
    result.resize(std::size_t(size + rest));
    return result;
}

// ---- keys as text ------------------------------------------------------------------------------------------------
std::string length(std::size_t size) {
    // DER lengths: below 128 a single byte, else 0x80 plus the count of length bytes, then these
    // with the highest first. 300 gives 82 01 2C.
    if (size < 128) return {char(size)};
    std::string bytes;
    for (; size; size >>= 8) bytes.insert(bytes.begin(), char(size));
    return char(0x80 + bytes.size()) + bytes;
}

std::string number(std::string bigEndian) {
    // DER wants the shortest form, so leading zeros go; if nothing is left, one zero byte stands
    // for 0. That is how the "" in the exports becomes the leading 02 01 00. 65537 becomes 02 03
    // 01 00 01.
    bigEndian.erase(0, bigEndian.find_first_not_of('\0'));
    if (bigEndian.empty() || bigEndian[0] & 0x80) bigEndian.insert(0, 1, '\0');    // else it would be negative
    return '\x02' + length(bigEndian.size()) + bigEndian;
}

std::string part(void* key, const char* name) {
    // Given a null pointer, OpenSSL allocates the number, so it must be freed here. BN_clear_free
    // also wipes it, as it may belong to the private key.
    BIGNUM* value = nullptr;
    if (!EVP_PKEY_get_bn_param(static_cast<EVP_PKEY*>(key), name, &value)) fail("this key lacks a part");
    std::string bytes(std::size_t(BN_num_bytes(value)), '\0');
    BN_bn2bin(value, reinterpret_cast<unsigned char*>(bytes.data()));
    BN_clear_free(value);
    return bytes;
}

std::string pem(const std::string& label, const std::vector<std::string>& numbers) {
    std::string body;
    for (auto& one : numbers) body += number(one);
    // 0x30 opens a DER sequence. Its length counts the encoded numbers together with their own
    // tags and lengths, so they must be joined first.
    auto text = toBase64('\x30' + length(body.size()) + body);
    std::string result = "-----BEGIN " + label + "-----\n";
    for (std::size_t at = 0; at < text.size(); at += 64) result += text.substr(at, 64) + "\n";
    return result + "-----END " + label + "-----\n";
}

}

std::string Crypto::Encrypt(const std::string& data) {
    // What gets encrypted is UTF-16 in the machine's byte order, two bytes a unit without a
    // terminator. Decrypt relies on the same layout.
    auto text = icu::UnicodeString::fromUTF8(data);
    return toBase64(crypt({reinterpret_cast<const char*>(text.getBuffer()), std::size_t(text.length()) * 2}, true));
}

std::string Crypto::Decrypt(std::string data) {
    std::replace(data.begin(), data.end(), ' ', '+');    // it may have come through an address
    auto bytes = crypt(fromBase64(data), false);
    std::u16string units(bytes.size() / 2, u'\0');
    std::memcpy(units.data(), bytes.data(), units.size() * 2);
    std::string text;
    icu::UnicodeString(units.data(), int(units.size())).toUTF8String(text);
    return text;
}

RsaKey RsaKey::Generate() {
    RsaKey key;
    // The deleter travels with the shared pointer, so copies of an RsaKey share one key, which is
    // freed with the last of them.
    key._key = {EVP_RSA_gen(2048), [](void* made) { EVP_PKEY_free(static_cast<EVP_PKEY*>(made)); }};
    if (!key._key) fail("no key could be made");
    return key;
}

std::string RsaKey::ExportPublicKeyToPEMFormat() const {
    auto modulus = part(_key.get(), OSSL_PKEY_PARAM_RSA_N), exponent = part(_key.get(), OSSL_PKEY_PARAM_RSA_E);
    return pem("PUBLIC KEY", {"", modulus, exponent, exponent, exponent, exponent, exponent, exponent, exponent});
}

std::string RsaKey::ExportPrivateKey() const {
    std::vector<std::string> numbers{""};
    for (auto* name : {OSSL_PKEY_PARAM_RSA_N, OSSL_PKEY_PARAM_RSA_E, OSSL_PKEY_PARAM_RSA_D, OSSL_PKEY_PARAM_RSA_FACTOR1,
                       OSSL_PKEY_PARAM_RSA_FACTOR2, OSSL_PKEY_PARAM_RSA_EXPONENT1, OSSL_PKEY_PARAM_RSA_EXPONENT2,
                       OSSL_PKEY_PARAM_RSA_COEFFICIENT1})
        numbers.push_back(part(_key.get(), name));
    return pem("RSA PRIVATE KEY", numbers);
}

std::string RsaKey::Decrypt(const std::string& base64) const {
    auto data = fromBase64(base64);
    std::unique_ptr<EVP_PKEY_CTX, decltype(&EVP_PKEY_CTX_free)> context(
        EVP_PKEY_CTX_new(static_cast<EVP_PKEY*>(_key.get()), nullptr), EVP_PKEY_CTX_free);
    // 2048 bits are 256 bytes, the most that one decryption can yield. The size goes in as the
    // room available and comes out as the length of the text.
    std::string text(256, '\0');
    auto size = text.size();
    if (EVP_PKEY_decrypt_init(context.get()) <= 0 || EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_PKCS1_PADDING) <= 0
        || EVP_PKEY_decrypt(context.get(), reinterpret_cast<unsigned char*>(text.data()), &size,
                            reinterpret_cast<const unsigned char*>(data.data()), data.size())
               <= 0)
        fail("this can't be decrypted");
    text.resize(size);
    return text;
}

}
