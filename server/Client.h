/*
 * Holds a player's connection with its presence, and keeps lists of such connections whose members
 * are found by address, not by user id, and can all be told something at once.
 */
#pragma once

#include "engine/net/GameServerMessages.h"
#include "server/Listener.h"

#include <set>

namespace tindlewick::server {

/// A player's open socket.
struct Client {
    std::shared_ptr<ClientSocket> socket;
    net::UserPresence presence;
    bool appearsOnline = false;
    std::set<std::string> followed;    ///< user ids

    const std::string& userId() const { return presence.userId; }
    void send(const net::ServerMessage& message) const { socket->send(net::writeMessage(message)); }
    template <class T> void tell(T body) const { send({{}, std::move(body)}); }
};
using ClientRef = std::shared_ptr<Client>;

/// A refusal in the socket's own codes.
struct SocketFailure {
    int code = 0;
    std::string message;
};

/// Who is in a match or a channel.
class Members {
public:
    // Doesn't look whether the client is in already; remove takes out every entry of it.
    void add(ClientRef client) { _clients.push_back(std::move(client)); }
    bool remove(const Client& client) {
        return std::erase_if(_clients, [&](auto& other) { return other.get() == &client; });
    }
    bool has(const Client& client) const {
        return std::ranges::any_of(_clients, [&](auto& other) { return other.get() == &client; });
    }
    bool empty() const { return _clients.empty(); }
    const std::vector<ClientRef>& all() const { return _clients; }
    std::vector<net::UserPresence> othersThan(const Client& client) const {
        std::vector<net::UserPresence> others;
        for (auto& other : _clients)
            if (other.get() != &client) others.push_back(other->presence);
        return others;
    }
    template <class T> void tell(const T& body) const {
        // Goes through a copy, so that a client added or removed during a send can't invalidate
        // the loop; the copied references also keep each client alive until the loop is done.
        for (auto& client : std::vector(_clients)) client->tell(body);
    }

private:
    std::vector<ClientRef> _clients;
};

}
