/*
 * Asks the finder for a server and passes its address and keys on; without a search function
 * nothing changes.
 */
#include "game/Start/GameServerAddress.h"

namespace tindlewick::start {

Task<> FindGameServer() {
    auto& finder = Application::current().get<GameServerFinder>();
    if (!finder.find) co_return;
    auto address = co_await finder.find();
    finder.url = address.url;
    library().single<config::ProjectConfig>().UseServer(address.url, address.serverKey, address.httpKey);
}

}
