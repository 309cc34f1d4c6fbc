#include "engine/base/Files.h"
#include "engine/net/WebContentServer.h"
#include "server/WebPages.h"
#include "tests/server/Players.h"

namespace tindlewick::server {
namespace {

TEST(Content, WhatTheServerPublishesTakesThePlaceOfTheShippedFiles) {
    auto folder = std::filesystem::temp_directory_path() / Guid::random().text();
    writeFile(folder / "assets/Texts/Greeting.txt", "Hail!");
    auto settings = RunningServer::settings({});
    settings.publishedContent = folder / "published";
    bakeContent(FolderSource(folder / "assets"), settings.publishedContent);
    RunningServer server(std::move(settings));

    Application application;
    Entered here(&application);
    auto address = fmt::format("http://127.0.0.1:{}/content", server->port());
    auto web = std::make_shared<net::WebContentServer>(address);
    auto cache = std::make_shared<ContentCache>(folder / "cache", web, std::make_shared<FolderSource>(folder / "none"));
    auto task = [](std::shared_ptr<ContentCache> cache) -> Task<> {
        co_await cache->updateIndex();
        co_await cache->download();
    }(cache);
    while (!task.IsFinished()) application.step(0);
    EXPECT_EQ(cache->read("Texts/Greeting.txt"), "Hail!");
    EXPECT_EQ(cache->progress().downloaded, cache->progress().total);
    std::filesystem::remove_all(folder);
}

TEST(Content, PublishedElsewhereHoldsThePagesThatTheServerShows) {
    auto folder = std::filesystem::temp_directory_path() / Guid::random().text();
    publishPages("server/data/pages", ASSETS_FOLDER, folder);
    RunningServer server;
    Player ann(server);
    for (auto* name : {"terms", "privacy", "test"})
        for (auto* language : {"en", "de"}) {
            auto page = fmt::format("pages/{}-{}", name, language);
            auto url = fmt::format("http://127.0.0.1:{}/content/{}", server->port(), page);
            EXPECT_EQ(readFile(folder / page), ann.run([&] { return net::sendHttp({.url = url}); }).body) << page;
        }
    std::filesystem::remove_all(folder);
}

}
}
