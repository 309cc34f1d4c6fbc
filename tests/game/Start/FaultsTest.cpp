/*
 * Breaks the start of the game at one step after another and checks what the player reads and
 * whether the hub still opens. A table pairs each step with the text expected for it. A publisher
 * runs a server with content to download and installs new games on it, and play() steps such a
 * game until it reaches the hub or shows one of the given texts. Faults are set through a control
 * player and last until they are mended, after which the same game has to arrive at the hub.
 */
#include "tests/game/Start/Games.h"

#include "engine/base/Json.h"
#include "engine/scene/ContentCache.h"

#include <future>
#include <gmock/gmock.h>

namespace tindlewick::start {
namespace {

using scenes::Level;

// The hub entry is no text to look for: it marks the steps that the hub can open without.
constexpr auto unreachable = "Unable to connect to server", broken = "Unable to complete download",
               title = "Can't reach the server. Please try again.", loading = "The server is taking a while.", hub = "";

// Stands in the table for a path that is known only once the content is baked; fail() puts the
// hash of the first bundle in its place.
constexpr std::string_view newBundle = "the new bundle";

/// What the player reads while one thing on the way from the icon to the hub goes wrong again and again. Where nothing
/// stands, the hub opens without it, unless it breaks the line for everything else.
constexpr std::pair<std::string_view, std::string_view> steps[] = {{"/content", unreachable},
                                                                   {newBundle, broken},
                                                                   {"CheckVersionV2", title},
                                                                   {"CheckDeviceId", title},
                                                                   {"/v2/account/authenticate", title},
                                                                   {"/ws", title},
                                                                   {"GetReferees", title},
                                                                   {"GetRefRewards", title},
                                                                   {"GetProfile", title},
                                                                   {"GetClaimableItems", title},
                                                                   {"GetBoosters", hub},
                                                                   {"SetUserValues", hub},
                                                                   {"InitSession", hub},
                                                                   {"Now", hub},
                                                                   {"ListTransactions", hub},
                                                                   {"GetServerConfiguration", hub},
                                                                   {"GetGameplayConfiguration", hub},
                                                                   {"GetBattleTowerConfiguration", hub},
                                                                   {"GetRunningMatch", hub},
                                                                   {"ReadAllItem", loading},
                                                                   {"ReadAllPawns", loading},
                                                                   {"ReadMercenarys", loading},
                                                                   {"ReadNftHeroes", loading},
                                                                   {"ReadAllQuests", loading},
                                                                   {"ReadHeroDefinitions", loading},
                                                                   {"AssetsReadAll", loading},
                                                                   {"GetBattleTowerProfile", loading},
                                                                   {"ReadBattleTowerLeaderboard", loading},
                                                                   {"GetBattleTowerHistory", loading},
                                                                   {"GetSeasonPass", loading},
                                                                   {"GetShopProducts", loading},
                                                                   {"GetPurchaseProviders", loading},
                                                                   {"GetDailyLoginRewards", loading},
                                                                   {"AdGetRewards", loading},
                                                                   {"ReadAchievements", loading},
                                                                   {"GetVipSystem", loading},
                                                                   {"GetBeginnersTrialRewards", loading},
                                                                   {"GetDust", loading},
                                                                   {"ReadAllItemType", loading},
                                                                   {"GetChests", loading},
                                                                   {"GetPendingChests", loading},
                                                                   {"ReadAllOffer", hub}};
constexpr const char* kinds[] = {"fail", "nonsense", "silence", "drop-before", "drop-after", "cut"};
/// All but a refusal may also hold up what could be done without.
bool holdsUp(const std::string& kind) { return kind != "fail"; }

/// A server whose content is still to come to its games.
struct Publisher {
    explicit Publisher(const std::filesystem::path& folder)
        : folder(folder),
          server([&] {
              auto settings = server::RunningServer::settings({});
              settings.publishedContent = folder / "published";
              return settings;
          }()),
          controls(server, "control-device-1") {}

    // Each game gets a data folder of its own, so it starts without content that another one has
    // downloaded. The assets folder comes last, as what the game falls back on when nothing is
    // published.
    std::unique_ptr<Game> install() {
        auto game = std::make_unique<Game>(Game::at(server), folder / Guid::random().text());
        game->application.set(std::make_shared<ContentCache>(game->application.settings().dataFolder / "content",
                                                             std::make_shared<config::PublishedContent>(),
                                                             std::make_shared<FolderSource>(ASSETS_FOLDER)));
        return game;
    }

    std::filesystem::path folder;
    // The control player is made from the server, so it is declared after it and goes before it.
    server::RunningServer server;
    server::Player controls;
};

/// Accepts the terms on the way. True when it is the hub.
bool play(Game& game, std::vector<std::string_view> untilTexts = {}) {
    // Steps until the hub is open or one of the texts shows, so false means that a text came
    // first. Without texts there is nothing but the hub to stop at.
    bool isHub = false;
    game.stepUntil([&] {
        game.pressIfThere("Accept");
        auto* levels = scenes::LevelController::Instance();
        // The menu being loaded isn't enough: the level controller may still be at work or cover
        // the screen. Early on there may be no controller at all.
        isHub =
            levels && levels->LoadedLevel() == Level::MainMenu && !levels->IsLoading() && !levels->object().isActive();
        return isHub || std::ranges::any_of(untilTexts, [&](auto text) { return game.shows(text); });
    });
    return isHub;
}

struct FaultsTest : testing::Test {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / Guid::random().text();
    // Baking needs the folder, so this member has to follow it. The publishers of the tests only
    // read what is baked here.
    ContentIndex published = bakeContent(TextSource({{"Greeting/Hello.yaml", "!Node\n"}}), folder / "published");
    ~FaultsTest() override { std::filesystem::remove_all(folder); }

    void fail(std::string step, const std::string& kind, std::string_view text) {
        Publisher publisher(folder);
        auto game = publisher.install();
        if (step == newBundle) step = "/content/" + published.bundles[0].hash;
        publisher.controls.control("fault", fmt::format(R"({{"function":"{}","kind":"{}","times":-1}})", step, kind));
        // Where the game waits, either the title text or the loading text will do. A step the hub
        // can do without keeps both signs, except when it is plainly refused: then the list is
        // empty and only the hub counts. For a step such as CheckVersionV2, the text from the
        // table is the only one accepted.
        std::vector<std::string_view> signs{title, loading};
        if (text == hub && !holdsUp(kind)) signs = {};
        if (text != hub && text != loading) signs = {text};
        const bool isHub = play(*game, signs);
        // Reaching the hub is right only for steps marked with it. For those, a text is accepted
        // too if the kind of fault may hold things up.
        EXPECT_TRUE(!isHub || text == hub) << step << ", " << kind;

        publisher.controls.control("mend");
        // From the title the player has to start again by hand, while a game that is still loading
        // gets on by itself once the server is mended.
        if (game->shows(title)) game->press("Start");
        play(*game);
        game->waitForFlows();    // none is left, as after an undisturbed start
    }
};

TEST_F(FaultsTest, EveryStepOfTheStartIsKnown) {
    Publisher publisher(folder);
    // Empties the list of calls, so that what is read after play() comes from this start alone.
    publisher.controls.control("calls");
    auto game = publisher.install();
    play(*game);
    for (auto& call : fromJson<std::vector<std::string>>(publisher.controls.control("calls")))
        EXPECT_TRUE(std::ranges::count(steps, call, [](auto& step) { return step.first; }))
            << call << " is a new step: what does the player read when it fails?";
    game->waitForFlows();
}

TEST_F(FaultsTest, WhereNothingIsPublishedTheGameRunsOnWhatItBroughtAlong) {
    Publisher publisher(folder);
    // With code 5 the game treats the content as absent and goes on with its own assets. The same
    // failure without a code, as in the table, leaves it at the text about the connection. Both
    // texts are given to play() so that stopping at either fails the test.
    publisher.controls.control("fault", R"({"function":"/content","kind":"fail","code":5,"times":-1})");
    auto game = publisher.install();
    EXPECT_TRUE(play(*game, {unreachable, broken}));
}

TEST_F(FaultsTest, TheHubOpensWithoutWhatThisServerLacks) {
    Publisher publisher(folder);
    // The table expects the loading text when this step fails, but with code 5 it is passed over
    // and the hub opens.
    publisher.controls.control("fault", R"({"function":"GetVipSystem","kind":"fail","code":5,"times":-1})");
    auto game = publisher.install();
    EXPECT_TRUE(play(*game));
}

TEST_F(FaultsTest, WhoSignedInElsewhereIsToldSoAndCallsTheServerNoMore) {
    Publisher publisher(folder);
    // Keeps the game trying on the loading screen, so that it would go on calling the server if it
    // weren't told to stop.
    publisher.controls.control("fault", R"({"function":"ReadAllItem","kind":"fail","times":-1})");
    auto game = publisher.install();
    play(*game, {loading});
    server::Player elsewhere(publisher.server);
    elsewhere.connect();
    game->waitFor("Back to title");
    // Empties the list, then 100 steps of 0.1 s give the game 10 s in which another attempt would
    // show up.
    publisher.controls.control("calls");
    for (int i = 0; i < 100; ++i) game->application.step(0.1);
    EXPECT_EQ(publisher.controls.control("calls"), "[]");
    // The other session must still work, so the game hasn't taken its place back.
    EXPECT_FALSE(elsewhere.call("GetDust").isError());
}

TEST_F(FaultsTest, EachTellsWhatIsWrongAndTheSameGameReachesTheHubOnceItIsMended) {
    Random random(std::uint64_t(GTEST_FLAG_GET(random_seed)) + 1);    // --gtest_random_seed=7 tries other faults
    // The futures have to be kept: one from std::async waits for its thread when it is destroyed,
    // so without the list the steps would run one after another. When the list goes at the end of
    // the test, it waits for them all.
    std::vector<std::future<void>> games;                             // side by side: most of their time they wait
    for (auto [step, text] : steps) {
        // The kind is drawn here and not in the thread, so the same seed gives each step the same
        // fault whatever order the threads run in.
        std::string kind = kinds[random.range(0, int(std::size(kinds)))];
        if (step == newBundle && kind == "silence") kind = "cut";    // only the clock on the wall ends such a download
        games.push_back(std::async(std::launch::async, [this, step, kind, text] {
            // Nobody asks the futures for their results, so an exception that got out of here
            // would be lost and the step would seem to pass.
            try {
                fail(std::string(step), kind, text);
            } catch (const std::exception& error) { ADD_FAILURE() << step << ", " << kind << ": " << error.what(); }
        }));
    }
}

}
}
