#pragma once

#include "engine/base/Promise.h"
#include "engine/scene/ContentCache.h"
#include "game/Core/Config/ProjectConfig.h"

#include <functional>

namespace tindlewick::config {

struct GameServerAddress {
    std::string url, serverKey, httpKey;
    std::string contentUrl;    ///< none: the game's server publishes it too
};

/// Where this run plays. The program sets `find`, which starts the machine's own server if need be; without it the
/// authored addresses hold.
struct GameServerFinder {
    std::function<Promise<GameServerAddress>()> find;
    std::string url, contentUrl;    ///< of the one that was found last
};

/// Fails when there is none.
Task<> FindGameServer();

/// New content, from the address that belongs to the game's server.
class PublishedContent : public ContentServer {
    Promise<std::string> fetch(std::string name, std::function<void(std::int64_t)> arrived) override;
};

/// Of a page that the game's server shows to everybody: "/ref?referrer=…".
std::string PublicAddress(std::string_view page);

/// In the browser. "/pages/terms" is published with the content, in the player's language.
void OpenPage(const std::string& address);

}
