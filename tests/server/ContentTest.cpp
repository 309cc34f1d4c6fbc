/*
 * Content is baked or published into a temporary folder, fetched from a running server over HTTP
 * and compared byte for byte or by its hash. The first test goes through the content cache, the
 * others ask the address directly. Each test makes a folder with a random name and deletes it in
 * its last line, so the checks use EXPECT: ASSERT would return before that.
 */
#include "engine/base/Files.h"
#include "engine/base/Hash.h"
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
    // The last source is a folder that nobody creates, so the greeting can only have come from the
    // server.
    auto cache = std::make_shared<ContentCache>(folder / "cache", web, std::make_shared<FolderSource>(folder / "none"));
    // The lambda is gone when this statement ends, while the coroutine runs on. The cache is
    // therefore a parameter, which is kept in the coroutine's frame; a capture would dangle.
    auto task = [](std::shared_ptr<ContentCache> cache) -> Task<> {
        co_await cache->updateIndex();
        co_await cache->download();
    }(cache);
    while (!task.IsFinished()) application.step(0);
    EXPECT_EQ(cache->read("Texts/Greeting.txt"), "Hail!");
    EXPECT_EQ(cache->progress().downloaded, cache->progress().total);
    std::filesystem::remove_all(folder);
}

TEST(Content, WhatIsDamagedIsMadeAnew) {
    auto folder = std::filesystem::temp_directory_path() / Guid::random().text();
    auto settings = RunningServer::settings({});
    settings.publishedContent = folder / "published";
    const auto index = folder / "published/index.json";
    bakeContent(FolderSource(settings.world.assets), settings.publishedContent);
    const auto whole = readFile(index);
    const auto bundle = fromJson<ContentIndex>(whole).bundles.front().hash;
    RunningServer server(std::move(settings));
    Player ann(server);
    auto get = [&](const std::string& name) {
        return ann
            .run([&] {
                return net::sendHttp({.url = fmt::format("http://127.0.0.1:{}/content/{}", server->port(), name)});
            })
            .body;
    };
    // The server is already running when half of the index is cut off. Expecting the old text back
    // also means that baking the same assets again gives the same bytes.
    writeFile(index, whole.substr(0, whole.size() / 2));
    EXPECT_EQ(get("index.json"), whole);
    auto damaged = readFile(folder / "published" / bundle);
    // One flipped bit leaves the length as it was, so only a look at the content can notice it.
    // The bundle is named by its hash, which the check below computes again.
    damaged.back() ^= 1;
    writeFile(folder / "published" / bundle, damaged);
    EXPECT_EQ(sha256(get(bundle)), bundle);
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
