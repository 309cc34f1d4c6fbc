#pragma once

#include "server/World.h"

namespace tindlewick::server {

using TextMap = Map<std::string, std::string>;

/// The key under which an identity is kept: it doesn't tell the device or the address.
std::string identityKey(const std::string& kind, const std::string& identity);
std::string emailKey(std::string address);    ///< however its letters are written
constexpr std::size_t shortestPassword = 8;

/// Others see it in one line of their lists. Whoever chooses his name in the game needs three letters.
bool isUsername(std::string_view name, std::size_t fewest = 3);
std::vector<std::string> refereesOf(const World& world, const std::string& username);    ///< whom he has brought
void rename(World& world, const std::string& userId, const std::string& name);           ///< belongs into a change

// The failures are net::ApiFailure with the codes of the protocol. A social token stands for the account that it names:
// there is nobody whom this server could ask.
struct SignedIn {
    std::string userId;
    bool created = false;
};
SignedIn signIn(World& world, const std::string& kind, const TextMap& credential, bool create, std::string username);
void link(World& world, const std::string& userId, const std::string& kind, const TextMap& credential);
void unlink(World& world, const std::string& userId, const std::string& kind, const TextMap& credential);

}
