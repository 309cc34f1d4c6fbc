/*
 * Checks that a LocalServer finds the server that a Presence announces in the same folder, and
 * that ServerAddress::named reads another server's keys from a JSON file.
 */
#include "server/local/LocalServer.h"
#include "engine/base/Files.h"
#include "engine/base/Guid.h"

#include <gtest/gtest.h>

namespace tindlewick::server {
namespace {

struct LaunchTest : testing::Test {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / Guid::random().text();
    // gtest builds a fixture for each test, so no two share a folder. remove_all accepts a path
    // that doesn't exist.
    ~LaunchTest() override { std::filesystem::remove_all(folder); }
};

TEST_F(LaunchTest, GamesShareAServerThatIsNeededUntilTheLastOneEnds) {
    auto server = std::make_unique<Presence>(folder);
    EXPECT_FALSE(server->isAnybodyPlaying());
    EXPECT_THROW(Presence{folder}, std::runtime_error) << "two would write into one file";
    server->tell(4711, "key");

    const std::filesystem::path none = "/no/program";    // the one that runs is found
    std::optional<LocalServer> first(std::in_place, folder, none), second(std::in_place, folder, none);
    EXPECT_EQ(first->address().url, "http://127.0.0.1:4711");
    EXPECT_EQ(second->controlKey(), "key");
    first.reset();
    EXPECT_TRUE(server->isAnybodyPlaying());
    EXPECT_TRUE(second->isRunning());
    // The server ends while second lives on, so isRunning() must look anew and not remember what
    // the constructor found.
    server.reset();
    EXPECT_FALSE(second->isRunning()) << "its end is seen, however it came";
    EXPECT_THROW(LocalServer(folder, none), std::runtime_error);
}

TEST_F(LaunchTest, AnotherServersKeysStandInAFile) {
    auto file = folder / "keys.json";
    // Nothing has written the file yet, which gives empty keys. Once it exists, an address it
    // doesn't list throws instead.
    EXPECT_EQ(ServerAddress::named("https://a.example", file).serverKey, "");
    writeFile(file, R"({"https://a.example": {"serverKey": "s", "httpKey": "h", "contentUrl": "https://c.example"}})");
    EXPECT_EQ(ServerAddress::named("https://a.example", file).httpKey, "h");
    EXPECT_EQ(ServerAddress::named("https://a.example", file).contentUrl, "https://c.example");
    EXPECT_THROW(ServerAddress::named("https://b.example", file), std::runtime_error) << "nobody else gets them";
}

}
}
