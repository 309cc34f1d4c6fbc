#include "tests/game/Start/Games.h"

#include "engine/base/Json.h"
#include "engine/scene/ContentCache.h"

#include <gmock/gmock.h>

namespace tindlewick::start {
namespace {

using scenes::Level;

constexpr auto unreachable = "Unable to connect to server", broken = "Unable to complete download",
               title = "The server couldn't be reached.", loading = "We keep trying.", hub = "";

/// What the player reads while one thing on the way from the icon to the hub goes wrong again and again. Where nothing
/// stands, the hub opens without it, unless it breaks the line for everything else.
constexpr std::pair<const char*, const char*> steps[] = {{"/content", unreachable},
                                                         {"the new bundle", broken},
                                                         {"CheckVersionV2", title},
                                                         {"CheckDeviceId", title},
                                                         {"/v2/account/authenticate", title},
                                                         {"/ws", title},
                                                         {"GetReferees", title},
                                                         {"GetRefRewards", title},
                                                         {"GetProfile", title},
                                                         {"GetClaimableItems", title},
                                                         {"GetBoosters", hub},
                                                         {"InitSession", hub},
                                                         {"Now", hub},
                                                         {"ListTransactions", hub},
                                                         {"GetServerConfiguration", hub},
                                                         {"GetGameplayConfiguration", hub},
                                                         {"GetBattleTowerConfiguration", hub},
                                                         {"GetRunningMatch", hub},
                                                         {"ReadAllPawns", hub},
                                                         {"ReadMercenarys", loading},
                                                         {"ReadNftHeroes", loading},
                                                         {"ReadHeroDefinitions", loading},
                                                         {"ReadAllQuests", loading},
                                                         {"AssetsReadAll", loading}};
constexpr const char* kinds[] = {"fail", "nonsense", "silence", "drop-before", "drop-after", "cut"};
/// It also keeps what could be done without, for a while.
bool holdsUp(const std::string& kind) { return kind == "silence" || kind == "cut" || kind.starts_with("drop"); }

struct FaultsTest : testing::Test {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / Guid::random().text();
    ContentIndex published = bakeContent(TextSource({{"Greeting/Hello.yaml", "!Node\n"}}), folder / "published");
    std::optional<server::RunningServer> server;
    std::optional<server::Player> controls;

    FaultsTest() {
        auto settings = server::RunningServer::settings({});
        settings.publishedContent = folder / "published";
        server.emplace(settings);
        controls.emplace(*server, "control-device-1");
    }
    ~FaultsTest() override { std::filesystem::remove_all(folder); }

    /// A fresh device, with the game's content still to come from the server.
    std::unique_ptr<Game> install(const std::string& device) {
        auto game = std::make_unique<Game>(Game::at(*server), folder / device);
        game->device->id = device;
        game->application.set(std::make_shared<ContentCache>(folder / device / "content",
                                                             std::make_shared<config::PublishedContent>(),
                                                             std::make_shared<FolderSource>(ASSETS_FOLDER)));
        return game;
    }
    static bool isIn(scenes::LevelController* levels, Level level) {
        return levels && levels->LoadedLevel() == level && !levels->IsLoading() && !levels->object().isActive();
    }
    /// Accepts the terms on the way. True when it is the hub.
    static bool play(Game& game, std::vector<std::string_view> untilTexts = {}) {
        bool isHub = false;
        game.stepUntil([&] {
            game.pressIfThere("Accept");
            isHub = isIn(scenes::LevelController::Instance(), Level::MainMenu);
            return isHub || std::ranges::any_of(untilTexts, [&](auto text) { return game.shows(text); });
        });
        return isHub;
    }
};

TEST_F(FaultsTest, EachTellsWhatIsWrongAndTheSameGameReachesTheHubOnceItIsMended) {
    controls->control("calls");
    auto undisturbed = install("undisturbed");
    ASSERT_TRUE(play(*undisturbed));
    for (auto& call : fromJson<std::vector<std::string>>(controls->control("calls")))
        EXPECT_TRUE(std::ranges::count(steps, call, [](auto& step) { return std::string(step.first); }))
            << call << " is a new step: what does the player read when it fails?";
    undisturbed->waitForFlows();
    undisturbed = nullptr;

    Random random(std::uint64_t(GTEST_FLAG_GET(random_seed)) + 1);    // --gtest_random_seed=7 tries other faults
    for (auto [step, text] : steps) {
        std::string kind = kinds[random.range(0, int(std::size(kinds)))];
        SCOPED_TRACE(fmt::format("{} {}", step, kind));
        const auto place = step == std::string("the new bundle") ? "/content/" + published.bundles[0].hash : step;
        auto game = install(Guid::random().text());
        controls->control("fault", fmt::format(R"({{"function":"{}","kind":"{}","times":-1}})", place, kind));
        const bool isOptional = text == std::string_view(hub);
        const bool isHub = isOptional ? play(*game, {title, loading}) : play(*game, {text});
        EXPECT_TRUE(isHub ? isOptional : !isOptional || holdsUp(kind));
        controls->control("mend");
        if (game->shows(title)) game->press("Start");
        ASSERT_TRUE(play(*game));
        game->waitForFlows();    // none is left, as after an undisturbed start
    }
}

}
}
