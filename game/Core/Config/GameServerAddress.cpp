/*
 * Keeps the address of the server that this run plays on in the application's GameServerFinder,
 * and builds the addresses of content and pages from it. Where `find` is set, FindGameServer must
 * have finished before the others are used, since they read what it stores.
 */
#include "game/Core/Config/GameServerAddress.h"

#include "engine/net/WebContentServer.h"
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::config {

Task<> FindGameServer() {
    auto& finder = Application::current().get<GameServerFinder>();
    // Without `find` neither the finder's addresses nor the project's endpoints are touched.
    if (!finder.find) co_return;
    auto address = co_await finder.find();
    finder.url = address.url;
    finder.contentUrl = address.contentUrl.empty() ? address.url + "/content" : address.contentUrl;
    library().single<ProjectConfig>().UseServer(address.url, address.serverKey, address.httpKey);
}

Promise<std::string> PublishedContent::fetch(std::string name, std::function<void(std::int64_t)> arrived) {
    // Read at every fetch, so a server that is found later serves the next one.
    const auto& url = Application::current().get<GameServerFinder>().contentUrl;
    return net::WebContentServer(url).fetch(std::move(name), std::move(arrived));
}

std::string PublicAddress(std::string_view page) {
    return fmt::format("{}{}", Application::current().get<GameServerFinder>().url, page);
}

void OpenPage(const std::string& address) {
    auto& application = Application::current();
    // With the culture "de-DE", "/pages/terms" becomes the content address followed by
    // "/pages/terms-de". Anything without the leading slash is taken as it is.
    const bool isOurs = address.starts_with('/');
    const auto page = isOurs ? fmt::format("{}{}-{}", application.get<GameServerFinder>().contentUrl, address,
                                           application.culture().name().substr(0, 2))
                             : address;
    // Whatever a server names: no file, no program, no other app.
    if (!page.starts_with("https://") && !page.starts_with("http://"))
        return logError("An address that is no web page isn't opened");
    // Without a browser here, the player can open it elsewhere.
    if (!application.platform().openPage(page)) player::playerMessages().ShowToast(page, false);
}

}
