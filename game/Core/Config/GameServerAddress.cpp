#include "game/Core/Config/GameServerAddress.h"

namespace tindlewick::config {

Task<> FindGameServer() {
    auto& finder = Application::current().get<GameServerFinder>();
    if (!finder.find) co_return;
    auto address = co_await finder.find();
    finder.url = address.url;
    library().single<ProjectConfig>().UseServer(address.url, address.serverKey, address.httpKey);
}

}
