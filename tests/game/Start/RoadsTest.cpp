/*
 * Compares what the game logs on its way through the start with fixed texts, one per road. A test
 * leads the game to a level, then story() takes the log, empties it and reduces it to the lines
 * that count, so consecutive calls give consecutive stretches. Events are kept without exception,
 * while log lines are kept only if some road names them. A new event therefore breaks a test, but
 * a new unrelated log line doesn't.
 */
#include "tests/game/Start/Games.h"

#include "game/Core/Profile/ProfileSubsystem.h"

namespace tindlewick::start {
namespace {

using scenes::Level;

// What the main roads through the start tell, in its order: what the log says, without its milliseconds, and indented
// the events for the statistics. Whoever reads logs or draws funnels relies on both.

const std::string intoTheHub = R"(MainMenuLoader started
  MainMenu_level_start
MainmenuLoader ProfileSubsystem took
MainmenuLoader ArmorySubsystem took
MainmenuLoader BattleTowerSubsystem took
MainmenuLoader HeroSubsystem took
MainmenuLoader QuestSubsystem took
MainmenuLoader SeasonSubsystem took
MainmenuLoader PurchaseSubsystem took
MainmenuLoader RewardsSubsystem took
MainmenuLoader AchievementSubsystem took
MainmenuLoader AssetsSubsystem took
MainmenuLoader VipSubsystem took
MainmenuLoader BeginnersTrialSubsystem took
MainMenuLoader finished
)";

// Begins with a line break, as story() does, while intoTheHub has none because it is appended to
// another road.
const std::string firstStart = R"(
Loading assets took
  AutoLoginStarted
Intializing communication subsystem in
  ShowInitialPolicies
  open_AcceptTermsAndPolicies_popup
  close_popup
  policies_accepted
CheckVersionV2: Proceed -
Checking version in
Restoring session in
  SessionEmptyOrExpired
  CheckingDevice
{"hasUnlinkedAccount":false,"hasLinkedAccounts":false,"accountTypes":[]}
  NewDeviceLogin
Login with new device account
  AutoLoginSuccess
Handling user login took
Trying device
)";

// The session kept in the data folder spares the player both the terms and the sign-in by device.
const std::string laterStart = R"(
Loading assets took
  AutoLoginStarted
Intializing communication subsystem in
CheckVersionV2: Proceed -
Checking version in
Restoring session in
  SessionRestored
  AutoLoginSuccess
Handling user login took
)";

const std::string failedSignIn = R"(
Loading assets took
  AutoLoginStarted
Intializing communication subsystem in
  ShowInitialPolicies
  open_AcceptTermsAndPolicies_popup
  close_popup
  policies_accepted
CheckVersionV2: Proceed -
Checking version in
Restoring session in
  SessionEmptyOrExpired
  CheckingDevice
  connection_failed
Trying device
  load_initial_title
  Title_level_start
)";

// The terms were accepted earlier in the same run, so no popup comes up again.
const std::string startAfterwards = R"(
  click_start
CheckVersionV2: Proceed -
Checking Device
{"hasUnlinkedAccount":false,"hasLinkedAccounts":false,"accountTypes":[]}
  Title_level_end
)";

const std::string signedInElsewhere = R"(
  disconnect
  MainMenu_level_end
  Title_level_start
)";

const std::string backFromTitle = R"(
  click_start
CheckVersionV2: Proceed -
  Title_level_end
  connected
)";

// intoTheHub gets a line break in front so that its first line can be found as well: story()
// searches for a line together with the break before it.
const std::string roads[] = {"\n" + intoTheHub, firstStart,        laterStart,   failedSignIn,
                             startAfterwards,   signedInElsewhere, backFromTitle};

struct RoadsTest : testing::Test {
    static std::string withoutTime(std::string line) {
        // "Loading assets took 12ms" is cut after the last character before the digits, which
        // leaves "Loading assets took " and loses its space below. The digits must stand directly
        // before the "ms".
        if (line.ends_with("ms")) line.resize(line.find_last_not_of("0123456789", line.size() - 3) + 1);
        line.resize(line.find_last_not_of(' ') + 1);
        return line;
    }
    /// What the game has told since it was last asked, without the lines that no road names.
    static std::string story(Game& game) {
        // Lines that come late still belong to this stretch; without the wait they would turn up
        // in the next one.
        game.waitForFlows();
        std::string story = "\n";
        for (auto& line : std::exchange(game.log, {})) {
            auto told = withoutTime(line) + "\n";
            // With a break on both sides only a whole line matches, not the beginning of a longer
            // one.
            auto names = [&](const std::string& road) { return road.find("\n" + told) != road.npos; };
            if (told.starts_with("  ") || std::ranges::any_of(roads, names)) story += told;
        }
        return story;
    }

    std::filesystem::path folder = std::filesystem::temp_directory_path() / Guid::random().text();
    ~RoadsTest() override { std::filesystem::remove_all(folder); }
    server::RunningServer server;
    server::Player controls{server, "control-device-1"};
};

TEST_F(RoadsTest, FirstAndLaterStart) {
    // Both rounds share the folder, and the first Game is gone before the second begins. Only the
    // first is asked to accept the terms.
    for (auto& road : {firstStart, laterStart}) {
        Game game(Game::at(server), folder);
        if (road == firstStart) game.press("Accept");
        game.waitFor(Level::MainMenu);
        EXPECT_EQ(story(game), road + intoTheHub);
    }
}

TEST_F(RoadsTest, AFailedSignInAndTheNext) {
    // Set before the game exists, so that its very first sign-in meets the fault.
    controls.control("fault", R"({"function":"CheckDeviceId","kind":"fail"})");
    Game game(Game::at(server));
    game.press("Accept");
    game.waitFor(Level::Title);
    EXPECT_EQ(story(game), failedSignIn);
    game.press("Start");
    game.waitFor(Level::MainMenu);
    EXPECT_EQ(story(game), startAfterwards + intoTheHub);
}

TEST_F(RoadsTest, ToTheTitleAndBack) {
    Game game(Game::at(server));
    game.press("Accept");
    game.waitFor(Level::MainMenu);
    for (int i = 0; i < 11; ++i) game.application.step(1);    // or the newest sign-in would be looked for first
    // The result is dropped: this only empties the log, so that the next story begins with the
    // notification.
    story(game);
    auto user = [&] {
        Entered here(&game.application);
        return library().single<profile::ProfileSubsystem>().profile().userId;
    }();
    controls.control("notify", fmt::format(R"({{"user":"{}","code":-7,"content":{{}}}})", user));
    game.press("Back to title");
    game.waitFor(Level::Title);
    EXPECT_EQ(story(game), signedInElsewhere);
    game.press("Start");
    game.waitFor(Level::MainMenu);
    EXPECT_EQ(story(game), backFromTitle + intoTheHub);
}

}
}
