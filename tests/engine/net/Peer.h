/*
 * Runs a small HTTP, HTTPS or web socket server on the loopback interface, inside the test's own
 * process. A thread accepts one client at a time and hands it to a function given by the test,
 * which reads requests and writes whatever bytes it likes. Certificates are made on the spot, so a
 * test can choose who signed one, for which names and for how long. Meanwhile the test's own
 * thread steps the application until the flow under test has finished. The server's address is
 * known as soon as its constructor returns.
 */
#pragma once

#include "engine/base/Application.h"
#include "engine/net/GameServerRecords.h"

#include <arpa/inet.h>
#include <functional>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <openssl/evp.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace tindlewick::net {

/// A certificate with its key. The one that signs itself is an authority.
struct Identity {
    std::shared_ptr<EVP_PKEY> key{EVP_EC_gen("P-256"), EVP_PKEY_free};
    std::shared_ptr<X509> certificate{X509_new(), X509_free};

    Identity(const char* names, int days, const Identity* signer) {
        auto* made = certificate.get();
        // The count starts at zero, so 2 means version 3, the one that may carry extensions.
        X509_set_version(made, 2);
        // The low 24 bits of the object's address serve as the serial number, so no counter has to
        // be shared.
        ASN1_INTEGER_set(X509_get_serialNumber(made), reinterpret_cast<std::intptr_t>(this) & 0xFFFFFF);
        // The start lies ten days back, so a negative count of days still gives a valid span: with
        // -1 the certificate ran for nine days and ended yesterday.
        X509_gmtime_adj(X509_getm_notBefore(made), -10 * 86400);
        X509_gmtime_adj(X509_getm_notAfter(made), days * 86400L);
        X509_set_pubkey(made, key.get());
        X509_NAME_add_entry_by_txt(X509_get_subject_name(made), "CN", MBSTRING_ASC,
                                   reinterpret_cast<const unsigned char*>(signer ? "Peer" : "Authority"), -1, -1, 0);
        // An authority is its own issuer and copies its own subject here, so the subject must be
        // set before this line.
        X509_set_issuer_name(made, X509_get_subject_name(signer ? signer->certificate.get() : made));
        add(NID_subject_alt_name, names);
        if (!signer) add(NID_basic_constraints, "critical,CA:TRUE");
        // The signature covers all that was set above, so this has to stay the last step.
        X509_sign(made, (signer ? signer->key : key).get(), EVP_sha256());
    }
    std::string pem() const {
        std::unique_ptr<BIO, decltype(&BIO_free)> out(BIO_new(BIO_s_mem()), BIO_free);
        PEM_write_bio_X509(out.get(), certificate.get());
        char* text = nullptr;
        // The text still belongs to the BIO, so it is copied into the result before the BIO is
        // freed.
        auto size = BIO_get_mem_data(out.get(), &text);
        return {text, std::size_t(size)};
    }

private:
    // The certificate takes a copy of the extension, which is why the one made here is freed
    // again.
    void add(int kind, const char* value) const {
        auto* extension = X509V3_EXT_conf_nid(nullptr, nullptr, kind, value);
        X509_add_ext(certificate.get(), extension, -1);
        X509_EXTENSION_free(extension);
    }
};

/// A server of a few lines, which can do what a real one never should.
class Peer {
public:
    class Connection {
    public:
        // With TLS the handshake is done here, so whoever gets a connection can read and write at
        // once. A client that refuses the certificate ends in an exception, which the accepting
        // loop swallows before it turns to the next client.
        Connection(int socket, SSL_CTX* tls) : _socket(socket) {
            if (!tls) return;
            _tls.reset(SSL_new(tls));
            SSL_set_fd(_tls.get(), socket);
            if (SSL_accept(_tls.get()) != 1) throw std::runtime_error("the client doesn't trust this server");
        }
        // SSL_set_fd leaves the socket to its owner, so freeing the SSL afterwards doesn't close
        // it a second time.
        ~Connection() { ::close(_socket); }
        Connection(const Connection&) = delete;

        // Blocks until exactly this many bytes are there, as one call may bring fewer. An end or
        // an error before that throws, which also ends the serve function unless it catches it.
        std::string read(std::size_t size) {
            std::string bytes(size, '\0');
            for (std::size_t have = 0; have < size;) {
                auto more = _tls ? SSL_read(_tls.get(), &bytes[have], int(size - have))
                                 : int(::recv(_socket, &bytes[have], size - have, 0));
                if (more <= 0) throw std::runtime_error("the client has gone");
                have += std::size_t(more);
            }
            return bytes;
        }
        // Without MSG_NOSIGNAL, a plain client that has already gone would end the whole test
        // process with SIGPIPE.
        void write(const std::string& bytes) {
            if (_tls) SSL_write(_tls.get(), bytes.data(), int(bytes.size()));
            else [[maybe_unused]] auto sent = ::send(_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        }
        std::string readHead() {
            // One byte at a time, so that whatever follows the empty line, a body or the first web
            // socket frame, is left for the next read.
            std::string head;
            while (!head.ends_with("\r\n\r\n")) head += read(1);
            return head;
        }
        /// Whatever is asked, the answer is this; or the connection becomes a web socket.
        bool answer(const std::string& body, const std::string& date = "") {
            auto head = readHead();
            constexpr std::string_view mark = "Sec-WebSocket-Key: ";
            auto key = head.find(mark);
            if (key == head.npos) {
                // The length tells the client where the body ends, so it needn't wait for the
                // connection to close.
                write(fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n{}\r\n{}", body.size(),
                                  date.empty() ? "" : "Date: " + date + "\r\n", body));
                return false;
            }
            // A key is 16 bytes in Base64, hence 24 characters. The web socket protocol has the
            // server join this fixed text to it and send back the SHA-1 digest, 20 bytes long, as
            // proof that it understood the request.
            auto text = head.substr(key + mark.size(), 24) + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
            std::string digest(20, '\0'), accept;
            EVP_Digest(text.data(), text.size(), reinterpret_cast<unsigned char*>(digest.data()), nullptr, EVP_sha1(),
                       nullptr);
            Bytes{digest}.print(accept);
            write("HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
                  "Sec-WebSocket-Accept: "
                  + accept + "\r\n\r\n");
            return true;
        }
        /// The next message of a client, whose bytes are masked.
        std::string hear() {
            // The first byte, with the kind of the frame, isn't looked at. The top bit of the
            // second one says that the bytes are masked and is cut off the size.
            auto head = read(2);
            std::size_t size = head[1] & 127;
            // 126 announces a size in two more bytes, the high one first: 1 and 44 give 256 + 44 =
            // 300. The casts keep bytes above 127 from turning negative.
            if (size == 126) {
                auto more = read(2);
                size = std::size_t(std::uint8_t(more[0])) << 8 | std::uint8_t(more[1]);
            }
            // The mask comes before the text on the wire, and the declarators are evaluated in
            // that order.
            auto mask = read(4), text = read(size);
            for (std::size_t i = 0; i < size; ++i) text[i] ^= mask[i % 4];
            return text;
        }
        void say(const std::string& text) { write(frame(text.size()) + text); }
        // The head of an unmasked, final text frame. It is apart from the text, so a test can also
        // send it alone. 5 bytes need only the size 5, while 300 becomes 126, 1, 44; two bytes
        // reach up to 65535.
        static std::string frame(std::size_t size) {
            if (size < 126) return {'\x81', char(size)};
            return {'\x81', 126, char(size >> 8), char(size)};
        }

    private:
        int _socket;
        std::unique_ptr<SSL, decltype(&SSL_free)> _tls{nullptr, SSL_free};
    };

    // Without an identity it speaks plain HTTP. The TLS context keeps its own references to the
    // certificate and the key, so the identity may go once this returns.
    explicit Peer(std::function<void(Connection&)> serve, const Identity* identity = nullptr)
        : _serve(std::move(serve)) {
        if (identity) {
            _tls.reset(SSL_CTX_new(TLS_server_method()));
            SSL_CTX_use_certificate(_tls.get(), identity->certificate.get());
            SSL_CTX_use_PrivateKey(_tls.get(), identity->key.get());
        }
        // Port 0 lets the system pick a free one, which getsockname then writes back into this
        // address for the endpoint.
        sockaddr_in place{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        socklen_t size = sizeof place;
        ::bind(_listening, reinterpret_cast<sockaddr*>(&place), size);
        ::listen(_listening, 16);
        ::getsockname(_listening, reinterpret_cast<sockaddr*>(&place), &size);
        endpoint = {identity ? "https" : "http", "127.0.0.1", ntohs(place.sin_port)};
        // Started last, because the thread uses the listening socket, the TLS context and the
        // serve function from its first moment.
        _thread = std::thread([this] {
            // The next client waits in the queue until the function has returned for this one. A
            // negative result, as after the shutdown in the destructor, ends the loop.
            for (int socket; (socket = ::accept(_listening, nullptr, nullptr)) >= 0;) try {
                    Connection connection(socket, _tls.get());
                    // A runtime_error just ends this connection; an exception of another type
                    // would leave the thread and terminate the process.
                    _serve(connection);
                } catch (const std::runtime_error&) {}
        });
    }
    // The shutdown wakes the thread from its accept, and the socket is closed only after the join,
    // so its number can't be reused while the thread still listens on it. A serve function that is
    // still busy is waited for.
    ~Peer() {
        ::shutdown(_listening, SHUT_RDWR);
        _thread.join();
        ::close(_listening);
    }

    Endpoint endpoint;

private:
    std::function<void(Connection&)> _serve;
    std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> _tls{nullptr, SSL_CTX_free};
    int _listening = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    std::thread _thread;
};

/// What the flow gives, or throws.
template <class T> T resultOf(Application& application, const Task<T>& task) {
    // Steps of no length let flows go on without game time passing, and the yield gives way to
    // threads such as the server's. There is no time limit: a task that never finishes keeps this
    // going for ever.
    while (!task.IsFinished()) {
        application.step(0);
        std::this_thread::yield();
    }
    if (task.outcome()->status != Outcome::Resolved) task.outcome()->raise();
    if constexpr (!std::is_void_v<T>) return *task.outcome()->value;
}

}
