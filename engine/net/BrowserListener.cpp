#include "engine/net/BrowserListener.h"

#include "engine/base/Application.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <system_error>
#include <unistd.h>

namespace tindlewick::net {

std::string percentDecoded(std::string_view text) {
    std::string out;
    auto digit = [](char c) { return c >= 'a' ? c - 'a' + 10 : c >= 'A' ? c - 'A' + 10 : c - '0'; };
    for (std::size_t i = 0; i < text.size(); ++i)
        if (text[i] == '%' && i + 2 < text.size() && std::isxdigit(text[i + 1]) && std::isxdigit(text[i + 2])) {
            out += char(digit(text[i + 1]) * 16 + digit(text[i + 2]));
            i += 2;
        } else out += text[i] == '+' ? ' ' : text[i];
    return out;
}

Query queryOf(std::string_view address) {
    Query query;
    for (auto from = std::min(address.find('?'), address.size()); from < address.size();) {
        auto end = std::min(address.find('&', from + 1), address.size());
        auto pair = address.substr(from + 1, end - from - 1);
        auto equals = std::min(pair.find('='), pair.size());
        query.emplace_back(percentDecoded(pair.substr(0, equals)),
                           equals < pair.size() ? percentDecoded(pair.substr(equals + 1)) : "");
        from = end;
    }
    return query;
}

BrowserListener::BrowserListener(Application& application, int port, std::string page, Heard heard)
    : _application(application),
      _page(std::move(page)),
      _heard(std::move(heard)),
      _listening(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    const int yes = 1;
    ::setsockopt(_listening, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in place{.sin_family = AF_INET,
                      .sin_port = htons(std::uint16_t(port)),
                      .sin_addr = {htonl(INADDR_LOOPBACK)},
                      .sin_zero = {}};
    socklen_t size = sizeof place;
    if (::bind(_listening, reinterpret_cast<sockaddr*>(&place), size) || ::listen(_listening, 8)) {
        std::system_error taken(errno, std::generic_category(), fmt::format("port {}", port));
        ::close(_listening);
        throw taken;
    }
    ::getsockname(_listening, reinterpret_cast<sockaddr*>(&place), &size);
    _port = ntohs(place.sin_port);
    _thread = std::thread([this] { serve(); });
}

BrowserListener::~BrowserListener() {
    {
        std::lock_guard lock(_mutex);
        _closing = true;
        ::shutdown(_listening, SHUT_RDWR);
        if (_open >= 0) ::shutdown(_open, SHUT_RDWR);
    }
    _thread.join();
    ::close(_listening);
}

void BrowserListener::serve() {
    for (int socket; (socket = ::accept4(_listening, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;) {
        {
            std::lock_guard lock(_mutex);
            _open = socket;
        }
        if (!_closing) answer(socket);
        std::lock_guard lock(_mutex);
        _open = -1;
        ::close(socket);
    }
}

void BrowserListener::answer(int socket) const {
    constexpr std::size_t longest = 16 * 1024;
    const timeval patience{.tv_sec = 1, .tv_usec = 0};    // browsers open connections that they don't use
    ::setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    std::string head;
    while (head.find("\r\n\r\n") == head.npos) {
        char bytes[2048];
        auto more = ::recv(socket, bytes, sizeof bytes, 0);
        if (more <= 0 || head.size() > longest) return;
        head.append(bytes, std::size_t(more));
    }
    auto reply = fmt::format("HTTP/1.1 200 OK\r\nContent-Type: text/html; charset=utf-8\r\nContent-Length: {}\r\n"
                             "Cache-Control: no-store\r\nConnection: close\r\n\r\n{}",
                             _page.size(), _page);
    for (std::string_view left = reply; !left.empty();) {
        auto sent = ::send(socket, left.data(), left.size(), MSG_NOSIGNAL);
        if (sent <= 0) break;
        left.remove_prefix(std::size_t(sent));
    }
    const std::string_view line = std::string_view(head).substr(0, head.find("\r\n"));
    if (!line.starts_with("GET ")) return;
    _application.post([heard = _heard, query = queryOf(line.substr(4, line.rfind(' ') - 4))] { heard(query); });
}

}
