/*
 * Checks how downloaded content takes the place of what was shipped, folder by folder, and
 * survives a restart. The fixture bakes a few files into a folder that plays the server, and the
 * cache keeps its bundles in another folder beside it. Fetches are answered before they return, so
 * no steps of the application are needed. Tests publish, download and read, and at times damage a
 * bundle on its way or on the disk.
 */
#include "engine/scene/ContentCache.h"

#include "engine/base/Application.h"
#include "engine/base/Files.h"

#include <gtest/gtest.h>

namespace tindlewick {

struct FolderServer : ContentServer {
    std::filesystem::path folder;
    // The damage counts down and strikes the fetch that finds it at 1. With 2 the first fetch is
    // whole, the second has a bit of its last byte flipped, and later ones are whole again.
    int asked = 0, damaged = 0;
    Promise<std::string> fetch(std::string name, std::function<void(std::int64_t)> arrived) override {
        ++asked;
        auto content = readFile(folder / name);
        if (damaged && damaged-- == 1) content.back() ^= 1;
        arrived(std::int64_t(content.size()));
        return Promise<std::string>::Resolved(content);
    }
};

struct ContentCacheTest : testing::Test {
    Application application;
    // Process and test name are both part of the path, so tests that run at the same time don't
    // share a folder.
    std::filesystem::path folder =
        std::filesystem::temp_directory_path()
        / fmt::format("content-{}-{}", getpid(), testing::UnitTest::GetInstance()->current_test_info()->name());
    std::shared_ptr<FolderServer> server = std::make_shared<FolderServer>();
    using Files = std::vector<std::pair<std::string, std::string>>;
    // What a reader gets until a folder has been downloaded. Gone exists only here, so it shows
    // whether a download replaces or merely adds.
    std::shared_ptr<ContentSource> shipped =
        std::make_shared<TextSource>(Files{{"Cards/A.yaml", "old"}, {"Cards/Gone.yaml", "old"}, {"HUD/T.yaml", "old"}});
    void SetUp() override {
        server->folder = folder / "server";
        publish({{"Cards/A.yaml", "new"}, {"Cards/B.yaml", "newer"}, {"HUD/T.yaml", ""}, {"theme.yaml", "x"}});
    }
    void TearDown() override { std::filesystem::remove_all(folder); }
    void publish(Files files) { bakeContent(TextSource(std::move(files)), server->folder); }
    // A new cache over the same folder, as after a restart. It also fetches the index, which
    // counts as a request to the server.
    std::shared_ptr<ContentCache> open() {
        auto cache = std::make_shared<ContentCache>(folder / "cache", server, shipped);
        cache->updateIndex().forget();
        return cache;
    }
};

TEST_F(ContentCacheTest, ADownloadReplacesItsFolderWholeAndStays) {
    auto cache = open();
    EXPECT_EQ(cache->read("Cards/A.yaml"), "old");
    EXPECT_GT(cache->downloadSize("Cards"), 0);
    EXPECT_TRUE(cache->download("Cards").IsFinished());
    EXPECT_EQ(cache->progress().fraction(), 1);
    // The same checks for the cache that downloaded and for one that knows the content only from
    // the disk.
    for (auto& now : {cache, open()}) {
        EXPECT_EQ(now->downloadSize("Cards"), 0);
        EXPECT_EQ(now->read("Cards/B.yaml"), "newer");
        EXPECT_EQ(now->read("Cards/Gone.yaml"), std::nullopt);
        // Gone is hidden now, HUD/T still comes from the shipped files, and theme.yaml is missing
        // as only Cards was downloaded.
        EXPECT_EQ(now->list(), (std::vector<std::string>{"Cards/A.yaml", "Cards/B.yaml", "HUD/T.yaml"}));
    }
    cache->clear("Cards");
    EXPECT_EQ(cache->read("Cards/Gone.yaml"), "old");
}

TEST_F(ContentCacheTest, OnlyWhatChangedIsFetched) {
    auto cache = open();
    cache->download().forget();
    publish({{"Cards/A.yaml", "newest"}, {"HUD/T.yaml", ""}, {"theme.yaml", "x"}});
    cache->updateIndex().forget();
    // Set back after the index was fetched, so that only bundles are counted. Of the three, Cards
    // alone has changed.
    server->asked = 0;
    cache->download().forget();
    EXPECT_EQ(server->asked, 1);
    EXPECT_EQ(cache->read("Cards/A.yaml"), "newest");
    EXPECT_EQ(cache->read("theme.yaml"), "x");
}

TEST_F(ContentCacheTest, ADamagedBundleIsNeverUsedAndFetchedAgain) {
    auto cache = open();
    server->damaged = 2;
    auto download = cache->download();
    // The second bundle arrives damaged, which fails the download as a whole, but the first one is
    // kept and needn't be fetched again.
    EXPECT_EQ(download.outcome()->status, Outcome::Rejected);
    EXPECT_EQ(cache->read("Cards/A.yaml"), "old");
    server->asked = 0;
    cache->download().forget();
    EXPECT_EQ(server->asked, 2);    // the first one had arrived

    // The bundle of Cards is known by its end, "new" from A followed by "newer" from B. One more
    // character makes it differ from what the index says.
    for (auto& entry : std::filesystem::directory_iterator(folder / "cache"))
        if (auto text = readFile(entry); text.ends_with("newnewer")) writeFile(entry, text + "!");
    cache = open();
    // The reopened cache drops the changed bundle, falls back to the shipped file and asks for
    // Cards again, while HUD stays valid.
    EXPECT_EQ(cache->read("Cards/A.yaml"), "old");
    EXPECT_GT(cache->downloadSize("Cards"), 0);
    EXPECT_EQ(cache->downloadSize("HUD"), 0);
}

}
