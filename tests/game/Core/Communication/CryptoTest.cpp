/*
 * Checks the encryption of stored texts, the device id kept with it, and the RSA exchange by which
 * a recovery phrase travels. The text tests rely on a pass phrase and salt that the fixture serves
 * as an asset, since stored values can only be read again with the same pair. For the recovery
 * phrase a small backend plays the server: it takes the public key out of the request, encrypts a
 * known phrase with OpenSSL and sends it back, and the RPC class must decrypt it with the private
 * key it kept.
 */
#include "game/Core/Communication/Crypto.h"
#include "game/Core/Communication/DeviceIdUtil.h"
#include "game/Core/Communication/RPC.h"
#include "server/SeedPhrase.h"

#include <gtest/gtest.h>
#include <openssl/core_names.h>
#include <openssl/param_build.h>
#include <openssl/pem.h>
#include <openssl/rsa.h>

using namespace tindlewick;
using namespace tindlewick::communication;

namespace {

struct CryptoTest : testing::Test {
    Application application;
    Entered entered{&application};
    CryptoTest() {
        library().setSource(std::make_shared<TextSource>(std::vector<std::pair<std::string, std::string>>{
            {"Connections/CryptoSettings.yaml", "!CryptoSettings {passPhrase: a pass phrase, salt: some salt}"}}));
    }
};

TEST_F(CryptoTest, TextsComeBackAsTheyWere) {
    for (std::string text : {"", "12345678", "Grüße, 🗝 und mehr"})
        EXPECT_EQ(Crypto::Decrypt(Crypto::Encrypt(text)), text);
    EXPECT_EQ(Crypto::Encrypt("").size(), 24) << "a block of padding";
    // Base64 of 44 characters holds 32 bytes: the eight letters fill a block of 16 at two bytes
    // each, and the padding adds another.
    EXPECT_EQ(Crypto::Encrypt("12345678").size(), 44);
    // Made elsewhere with the same pass phrase and salt: what is stored must stay readable.
    EXPECT_EQ(Crypto::Encrypt("stored"), "fsJeBx0ugsHeDB4XFfr+xA==");

    // Lengthens the text until its encrypted form contains a plus, which becomes a space when a
    // text is decoded as form data. Decrypt must accept the spaces in its place.
    std::string withPlus = "a";
    while (Crypto::Encrypt(withPlus).find('+') == std::string::npos) withPlus += 'a';
    auto spaced = Crypto::Encrypt(withPlus);
    std::replace(spaced.begin(), spaced.end(), '+', ' ');
    EXPECT_EQ(Crypto::Decrypt(spaced), withPlus);
    EXPECT_THROW(Crypto::Decrypt("no Base64!"), std::runtime_error);
    // This is valid Base64 but only 3 bytes, less than one cipher block.
    EXPECT_THROW(Crypto::Decrypt("AAAA"), std::runtime_error);
}

TEST_F(CryptoTest, ADeviceKeepsItsId) {
    // The first call makes an id in the 36 characters of a UUID and stores it encrypted; the
    // second must find that one.
    auto id = GetUniqueDeviceId();
    EXPECT_EQ(id.size(), 36);
    EXPECT_EQ(GetUniqueDeviceId(), id);
    auto& prefs = application.prefs();
    EXPECT_EQ(prefs.text(DEVICE_ID_KEY).find(id), std::string::npos) << "not to be read at a glance";

    // What can't be decrypted is replaced by another id instead of being handed out.
    prefs.setText(DEVICE_ID_KEY, "damaged");
    EXPECT_NE(GetUniqueDeviceId(), "damaged");
    prefs.setText(DEVICE_ID_KEY, "plain");
    // With this key set, the stored text is taken as it stands and then written back encrypted, as
    // the check of the stored value shows.
    prefs.setText(DEVICE_ID_KEY_BYPASS_ENCRYPTION, "1");
    EXPECT_EQ(GetUniqueDeviceId(), "plain");
    EXPECT_EQ(Crypto::Decrypt(prefs.text(DEVICE_ID_KEY)), "plain");
    // An override goes before the stored id.
    prefs.setText(DEVICE_ID_OVERRIDE, "");
    EXPECT_EQ(GetUniqueDeviceId(), "");
}

// ---- the recovery phrase -----------------------------------------------------------------------------------------
using Bytes = std::vector<unsigned char>;

// Takes the integers out of a PEM key by hand, so that the test sees each field as it was written.
// It joins the Base64 lines up to the closing dashes, decodes them and walks through one DER
// sequence whose members must all be integers. The decoded bytes are fewer than the characters, so
// a buffer of the PEM's size is enough.
std::vector<Bytes> numbersOf(const std::string& pem) {
    Bytes der(pem.size());
    std::string body;
    for (std::size_t at = pem.find('\n') + 1; pem[at] != '-'; at = pem.find('\n', at) + 1) {
        auto line = pem.substr(at, pem.find('\n', at) - at);
        EXPECT_LE(line.size(), 64);
        body += line;
    }
    EVP_DecodeBlock(der.data(), reinterpret_cast<const unsigned char*>(body.data()), int(body.size()));
    auto* at = der.data();
    // Reads a DER length and moves past it. Below 0x80 the byte is the length itself; otherwise
    // its low seven bits say how many bytes follow, highest first: 82 01 00 means 256.
    auto length = [&] {
        std::size_t size = *at++;
        if (size < 0x80) return size;
        auto count = size & 0x7f;
        for (size = 0; count--;) size = size << 8 | *at++;
        return size;
    };
    EXPECT_EQ(*at++, 0x30);
    auto* end = length() + at;
    std::vector<Bytes> numbers;
    while (at < end) {
        EXPECT_EQ(*at++, 0x02);
        auto size = length();
        numbers.push_back({at, at + size});
        at += size;
    }
    return numbers;
}

// Encrypts a text as the server would for the key a client sent. The key has the nine fields of a
// PKCS#1 private key: version, modulus, public exponent and six private values. The loop checks
// that those six only repeat the public exponent.
std::string encryptFor(const std::string& pem, const std::string& text) {
    auto numbers = numbersOf(pem);
    EXPECT_EQ(numbers.size(), 9);
    EXPECT_EQ(numbers[0], Bytes{0});
    for (int i = 3; i < 9; ++i) EXPECT_EQ(numbers[i], numbers[2]) << "nothing private";

    // OpenSSL 3 builds a key from named parameters, of which a public key needs just modulus and
    // exponent. A leading zero byte in a DER integer does no harm, as BN_bin2bn reads the bytes as
    // one big number.
    auto* build = OSSL_PARAM_BLD_new();
    auto* n = BN_bin2bn(numbers[1].data(), int(numbers[1].size()), nullptr);
    auto* e = BN_bin2bn(numbers[2].data(), int(numbers[2].size()), nullptr);
    OSSL_PARAM_BLD_push_BN(build, OSSL_PKEY_PARAM_RSA_N, n);
    OSSL_PARAM_BLD_push_BN(build, OSSL_PKEY_PARAM_RSA_E, e);
    auto* parameters = OSSL_PARAM_BLD_to_param(build);
    auto* making = EVP_PKEY_CTX_new_from_name(nullptr, "RSA", nullptr);
    EVP_PKEY* key = nullptr;
    EVP_PKEY_fromdata_init(making);
    EVP_PKEY_fromdata(making, &key, EVP_PKEY_PUBLIC_KEY, parameters);
    auto* context = EVP_PKEY_CTX_new(key, nullptr);
    EVP_PKEY_encrypt_init(context);
    EVP_PKEY_CTX_set_rsa_padding(context, RSA_PKCS1_PADDING);
    // The room suffices for a key of 2048 bits: 256 bytes become 344 characters, and
    // EVP_EncodeBlock adds the zero that ends the returned string.
    Bytes secret(256), base64(400);
    std::size_t size = secret.size();
    EXPECT_EQ(EVP_PKEY_encrypt(context, secret.data(), &size, reinterpret_cast<const unsigned char*>(text.data()),
                               text.size()),
              1);
    EVP_EncodeBlock(base64.data(), secret.data(), int(size));
    EVP_PKEY_CTX_free(context);
    EVP_PKEY_CTX_free(making);
    EVP_PKEY_free(key);
    OSSL_PARAM_free(parameters);
    OSSL_PARAM_BLD_free(build);
    BN_free(n);
    BN_free(e);
    return reinterpret_cast<const char*>(base64.data());
}

struct PhraseBackend : wire::IBackend {
    Task<> SendMatchState(std::string, wire::RequestCode, wire::MatchRequest) override { co_return; }
    Task<wire::RpcResponse> SendRequest(wire::RpcCode, std::string data) override {
        // Only the public key is read from the request, so the answer can be opened by nobody but
        // the caller who holds the other half.
        auto key = fromJson<wire::ExportSeedPhraseRequest>(data).pubKey;
        co_return wire::RpcResponse{toJson(wire::ExportSeedPhraseResponse{encryptFor(key, "moss candle öl")})};
    }
};

TEST_F(CryptoTest, TheRecoveryPhraseComesForThisCallAlone) {
    auto rpc = Create<RPC>(Create<PhraseBackend>());
    auto phrase = rpc->ExportSeedPhrase();
    while (!phrase.IsFinished()) application.step(0.01);    // the key is made on a worker thread
    // Stops the test here if the call failed, as the next line reads a value that only a resolved
    // call has.
    ASSERT_EQ(phrase.outcome()->status, Outcome::Resolved);
    EXPECT_EQ(*phrase.outcome()->value, "moss candle öl");
}

TEST_F(CryptoTest, APrivateKeyIsWrittenInTheUsualForm) {
    auto text = RsaKey::Generate().ExportPrivateKey();
    auto* file = BIO_new_mem_buf(text.data(), int(text.size()));
    // OpenSSL returns null for a text it can't read as a private key.
    auto* key = PEM_read_bio_PrivateKey(file, nullptr, nullptr, nullptr);
    EXPECT_TRUE(key);
    EVP_PKEY_free(key);
    BIO_free(file);
}

TEST_F(CryptoTest, TheServersAnswerIsReadByTheKeyThatAskedForIt) {
    auto key = RsaKey::Generate();
    EXPECT_EQ(key.Decrypt(server::encryptFor(key.ExportPublicKeyToPEMFormat(), "acorn amber")), "acorn amber");
    // A PEM block with the right frame but no RSA key inside must be refused, not used.
    EXPECT_THROW(server::encryptFor("-----BEGIN PUBLIC KEY-----\nMAA=\n-----END PUBLIC KEY-----\n", "acorn"),
                 std::invalid_argument);
}

}
