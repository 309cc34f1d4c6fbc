/*
 * Plays the battle tower by its buttons against a running server and holds what the screen and the
 * client's subsystems show against what the server answers. A Climber drives one player's game;
 * the Tower fixture owns the server and one Climber, and two derived fixtures hand it other server
 * settings. Where a test wants a mishap, it sets the fault before the press that makes the call,
 * lets game time run with wait, and then asks the server by RPC what has really happened.
 */
#include "engine/base/Collections.h"
#include "engine/base/Files.h"
#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Core/BattleTower/BattleTowerSubsystem.h"
#include "game/UI/BattleTower/BattleTowerController.h"
#include "tests/online/Table.h"
#include "tests/online/Visitor.h"

namespace tindlewick::online {
namespace {

using ui::MainMenuFunction;

/// Somebody in the tower.
struct Climber : Visitor {
    using Visitor::Visitor;
    battletower::BattleTowerSubsystem& tower() { return game.single<battletower::BattleTowerSubsystem>(); }
    std::string id() const { return game.single<profile::ProfileSubsystem>().profile().userId; }

    wire::GetBattleTowerProfileResponse own() {
        return game.run([this] { return game.communication->nakama().rpc().GetBattleTowerProfile(); });
    }
    int crystals() {
        return game.run([this] { return game.communication->nakama().rpc().GetProfile(); }).premiumBalance;
    }
    bool shows(std::string_view wanted) {
        Entered here(&game.application);
        return std::ranges::any_of(all<Text>(),
                                   [&](auto* text) { return text->text().find(wanted) != std::string::npos; });
    }
    MainMenuFunction screen() {
        Entered here(&game.application);
        return ui::UIInstancer::Instance()->GetCurrentMainMenuFunction();
    }
    // Registers on the first visit and ends on the tower's screen. The way in leads through the
    // armory, so Back is pressed once that has come up.
    void enter() {
        if (screen() != MainMenuFunction::BattleTower) open(MainMenuFunction::BattleTower);
        press("Enter the tower");
        game.await([&] { return screen() == MainMenuFunction::Armory; });
        wait(2);
        press("Back");
        game.await([&] { return screen() == MainMenuFunction::BattleTower; });
        wait(2);
    }
    /// Whoever comes back is greeted, and told what came meanwhile.
    void clear() {
        Entered here(&game.application);
        auto wayOut = [this] {
            auto all = this->all<Selectable>();
            auto found = std::ranges::find_if(all, [this](auto* one) {
                return (one->object().name() == "Later" || one->object().name() == "Take") && canPress(*one);
            });
            return found == all.end() ? nullptr : *found;
        };
        // The first wait gives greetings time to appear. The button is looked up again after each
        // press, since closing one popup may bring up the next; it ends when neither Later nor
        // Take can be pressed.
        for (wait(2); auto* one = wayOut(); wait(1)) press(*one);
    }
    // An empty name takes the first card there is; otherwise a text on the card must equal the
    // name exactly. Null means no such card, which is how attack knows that it has to reroll.
    Selectable* challengeOf(std::string_view name) {
        Entered here(&game.application);
        for (auto* card : all<battletower::BattleTowerChallengeController>())
            if (name.empty() || std::ranges::any_of(card->object().findAllBelow<Text>(false), [&](auto* text) {
                    return text->text() == name;
                }))
                return card->findBelow<Button>();
        return nullptr;
    }
};

// Each test gets its own server and player. The server is declared before the visitor, who is
// built on it and must be gone before it; game is only a shorthand for the visitor's.
struct Tower : testing::Test {
    explicit Tower(server::GameServerSettings settings = Table::settings(1)) : server(std::move(settings)) {}
    server::RunningServer server;
    Climber visitor{server, "rich"};
    Game& game = visitor.game;

    auto own() { return visitor.own(); }
    void fault(std::string_view function, std::string_view kind) { game.spoil(function, kind); }
    bool shows(std::string_view wanted) { return visitor.shows(wanted); }
    MainMenuFunction screen() { return visitor.screen(); }
    void enter() { visitor.enter(); }
};

TEST_F(Tower, IsForWhoHasEnteredIt) {
    visitor.open(MainMenuFunction::BattleTower);
    visitor.press("Later");
    game.await([&] { return screen() == MainMenuFunction::None; });
    EXPECT_FALSE(own().registered);
    visitor.wait(1);

    fault("RegisterBattleTower", "fail");
    visitor.open(MainMenuFunction::BattleTower);
    visitor.press("Enter");
    game.await([&] { return screen() == MainMenuFunction::None; });
    EXPECT_FALSE(own().registered);
    visitor.wait(1);

    enter();
    EXPECT_TRUE(own().registered);
    EXPECT_FALSE(visitor.openPopup());

    // Others read the same strength as the player does.
    auto leaders = game.run([this] { return visitor.tower().GetLeaderboardEntries(); });
    auto listed = std::ranges::find(leaders, visitor.id(), &wire::BattleTowerLeaderboardEntry::userId);
    ASSERT_NE(listed, leaders.end());
    EXPECT_EQ(listed->ancientPower,
              game.single<armory::ArmorySubsystem>().GetCurrentArmoryAp(wire::ArmoryType::BattleTowerAttack, false));
}

// What it has earned and what it sells arrives once, is paid once and is seen, whatever becomes of the answer.
TEST_F(Tower, PaysAndIsPaidOnceWhateverGoesWrong) {
    enter();
    game.isServerLate = true;
    auto crystals = [&] { return visitor.crystals(); };
    for (auto* mishap : {"fail", "delay", "cut", "drop-after"}) {
        SCOPED_TRACE(mishap);
        // 25 hours, so that something has been earned in each round. The balance is read after the
        // jump, and only the claim lies between the two readings.
        game.control("advance", R"({"seconds":90000})");
        visitor.wait(2);
        const int before = crystals();
        fault("ClaimBattleTowerRewards", mishap);
        visitor.press("Claim");
        visitor.wait(8);
        // An unchanged balance means that the server has not paid, so a second claim is due. If
        // only the answer was lost, the balance has already risen and Claim isn't pressed again.
        if (crystals() == before) {    // it is still there
            visitor.press("Claim");
            visitor.wait(4);
        }
        const int claimed = crystals();
        EXPECT_GT(claimed, before);
        EXPECT_TRUE(shows("0<color=muted>/"));
        visitor.clear();

        const int attempts = int(own().attempts);
        fault("BuyBattleTowerAttempt", mishap);
        visitor.press("TowerTickets");
        visitor.press("Buy");
        visitor.wait(8);
        // With 5 attempts before, 5 now means the purchase did not happen: it must have cost
        // nothing, and Buy is pressed once more. With 6 it went through, although the answer may
        // have been lost. Either way the checks below allow one price and one attempt in all.
        if (int(own().attempts) == attempts) {
            EXPECT_EQ(crystals(), claimed);
            visitor.press("Buy");
            visitor.wait(4);
        }
        EXPECT_EQ(crystals(), claimed - own().buyAttemptPrice);
        EXPECT_EQ(int(own().attempts), attempts + 1);
        EXPECT_FALSE(visitor.openPopup());
        EXPECT_FALSE(visitor.isBusy());
        EXPECT_TRUE(shows(fmt::format("{}<color=muted>/", attempts + 1)));
        EXPECT_EQ(game.single<assets::AssetsSubsystem>().GetEnergyBalance(assets::EnergyType::BattleTowerAttempt),
                  fmt::format("{}/{}", attempts + 1, own().maxAttempts));
    }
}

// Others come once for each reroll that is gone, also when the answer comes late or never.
TEST_F(Tower, ChallengersAreExchangedWhateverGoesWrong) {
    enter();
    game.isServerLate = true;
    auto names = [&] {
        std::vector<std::string> names;
        for (auto* card : visitor.all<battletower::BattleTowerChallengeController>())
            names.push_back(card->object().findAllBelow<Text>(false).front()->text());
        return names;
    };
    for (auto* mishap : {"fail", "delay", "cut", "drop-after"}) {
        const auto before = names();
        const int rerolls = int(own().rerolls);
        fault("RerollBattleTowerChallengers", mishap);
        visitor.press("Reroll");
        visitor.wait(8);
        EXPECT_FALSE(visitor.isBusy()) << mishap;
        // Taken from the server and not from the screen: of the four mishaps only fail may leave
        // the reroll unspent. With 3 rerolls before, cut must leave 2 and other cards, fail 3 and
        // the same cards.
        const bool isDone = int(own().rerolls) < rerolls;
        EXPECT_EQ(isDone, mishap != std::string("fail")) << mishap;
        EXPECT_EQ(names() != before, isDone) << mishap;
        auto truth = game.run([this] { return game.communication->nakama().rpc().GetBattleTowerChallengableUsers(); });
        for (auto& enemy : truth) EXPECT_TRUE(shows(enemy.username)) << mishap;
    }
}

// Whatever becomes of a search, there is a way out of it, and no attempt is lost.
TEST_F(Tower, ASearchThatIsRefusedOrCutLeavesNobodyBehind) {
    enter();
    for (auto* mishap : {"fail", "cut"}) {
        visitor.press("Challenge");
        fault("MatchmakerAdd", mishap);
        game.isTimePassing = false;    // a match that is found before the server misses him would be taken up again
        visitor.press("Confirm");
        visitor.wait(1);
        game.isTimePassing = true;
        visitor.wait(14);
        EXPECT_FALSE(game.matches->isPlaying()) << mishap;
        EXPECT_FALSE(visitor.isBusy()) << mishap;
        visitor.press("Cancel");
        visitor.wait(2);
        EXPECT_FALSE(visitor.openPopup()) << mishap;
    }
    EXPECT_EQ(own().attempts, own().maxAttempts);
    // The same player searches again without a fault and must get a match, so nothing of the
    // broken searches may linger.
    visitor.press("Challenge");
    visitor.press("Confirm");
    game.await([&] { return game.matches->isPlaying(); });
}

// The server has taken the search up, then the line is lost before it has found the match.
TEST_F(Tower, ASearchEndsWithItsLine) {
    enter();
    visitor.press("Challenge");
    game.isTimePassing = false;    // the server finds nobody yet
    visitor.press("Confirm");
    // The line must be cut while time stands still; if time ran on, a match could be found first.
    game.control("disconnect", fmt::format(R"({{"user":"{}"}})", visitor.id()));
    visitor.wait(1);
    game.isTimePassing = true;
    visitor.wait(10);
    visitor.press("Cancel");
    visitor.wait(2);
    EXPECT_FALSE(visitor.openPopup());
    EXPECT_EQ(own().attempts, own().maxAttempts);
}

// From the challenge through the match and its result to the place where it is remembered.
TEST_F(Tower, AnAttackIsFoughtAndRemembered) {
    enter();
    visitor.press("Challenge");
    visitor.press("Confirm");
    game.await([&] { return game.matches->isPlaying(); });
    Hands hands(game, 1);
    auto isPlaying = [&] { return game.matches->match() && game.match().isInPlayingPhase(); };
    for (int i = 0; i < 3000 && !isPlaying(); ++i) {
        game.step(0.05);
        // Asked again after the step, so that the hands only act in the phases before the fight;
        // the fight itself is given up below. The loop ends after 3000 steps of 0.05, 150 in game
        // time.
        if (!isPlaying()) hands.play();    // the board comes a moment later
    }
    // Any state from PlayerTurn on will do, which relies on the order of the enum. Only then is
    // giveUp tried, again and again until it reports success.
    game.stepUntil([&] { return game.flow->ActiveStateId() >= GameplayStateId::PlayerTurn; }, 0.05);
    game.stepUntil([&] { return hands.giveUp(); }, 0.1);
    game.stepUntil([&] { return game.match().ended(); }, 0.05);
    hands.leave();
    visitor.wait(2);
    EXPECT_LT(own().attempts, 5);
    visitor.open(MainMenuFunction::BattleTower);
    EXPECT_EQ(game.single<assets::AssetsSubsystem>().GetEnergyBalanceNumeric(assets::EnergyType::BattleTowerAttempt),
              int(own().attempts))
        << "as the bar above has it";
    visitor.press("History");
    visitor.wait(2);
    EXPECT_TRUE(shows("Defeat"));
}

/// Only a few others, so that everybody is soon within reach.
struct SmallTower : Tower {
    // Works on a copy of the content in a folder with a random name, so the shared content stays
    // whole and fixtures don't meet in one folder.
    static server::GameServerSettings few() {
        constexpr int rivals = 6;
        auto settings = Table::settings(1);
        auto folder = std::filesystem::temp_directory_path() / Guid::random().text();
        std::filesystem::copy(settings.world.content, folder, std::filesystem::copy_options::recursive);
        auto players = readFile(folder / "players.json");
        auto end = players.find("\"rivals\"");
        // Steps from one closing brace to the next, six times, and so ends on the brace of the
        // sixth rival. This holds as long as a rival has no braces inside it. The text is cut
        // there and "]}" closes the list and the document, so rivals must be the document's last
        // entry.
        for (int i = 0; i < rivals; ++i) end = players.find('}', end + 1);
        writeFile(folder / "players.json", players.substr(0, end + 1) + "]}");
        settings.world.content = folder;
        return settings;
    }
    SmallTower() : Tower(few()) { game.control("rivals", R"({"strength":0})"); }

    /// From the card through the match back to the hub.
    void attack(Climber& who, std::string_view name = "") {
        if (who.screen() != MainMenuFunction::BattleTower) who.open(MainMenuFunction::BattleTower);
        // Up to 20 rerolls to bring the wanted name among the cards; without a name, any card ends
        // the search.
        for (int i = 0; i < 20 && !who.challengeOf(name); ++i) {
            who.press("Reroll");
            who.wait(3);
        }
        who.press(*who.challengeOf(name));
        who.press("Confirm");
        who.game.await([&] { return who.game.matches->isPlaying(); });
        Hands hands(who.game, 1);
        for (int i = 0; i < 20000 && !(who.game.matches->match() && who.game.match().ended()); ++i) {
            who.game.step(0.05);
            if (who.game.matches->match()) hands.play();
        }
        hands.leave();
        who.wait(2);
        who.clear();
    }
};

// One climbs, is paid for it, and is thrown back by somebody who comes from below.
TEST_F(SmallTower, IsClimbedAndHeldUntilSomebodyStrongerComes) {
    enter();
    const auto first = own();
    // One match may not be enough to change the rank, so up to five are fought; the rest of the
    // test needs the climb and stops without it.
    for (int i = 0; i < 5 && own().rank == first.rank; ++i) attack(visitor);
    const auto high = own();
    ASSERT_GT(high.rank, first.rank);
    EXPECT_GT(high.earnRatePerDay, first.earnRatePerDay);

    game.control("advance", R"({"seconds":86400})");
    visitor.open(MainMenuFunction::BattleTower);
    const int before = visitor.crystals();
    visitor.clear();
    visitor.press("Claim");
    visitor.clear();
    // One day has passed, so a rate of 240 must bring between 239 and 241; the 1 leaves room for
    // what the moments around it add.
    EXPECT_NEAR(visitor.crystals() - before, high.earnRatePerDay, 1);

    game.control("outfit", fmt::format(R"({{"user":"{}","kind":"fresh"}})", visitor.id()));
    Climber ben(server, "rich", "device-of-ben");    // who has far more than she has now
    ben.enter();
    const auto place = own().position;
    const auto name = game.single<profile::ProfileSubsystem>().profile().userName;
    for (int i = 0; i < 5 && ben.own().position != place; ++i) attack(ben, name);
    EXPECT_EQ(ben.own().position, place);
    // The winner takes the very place of the loser, who slips by one: from 3 she goes to 4.
    EXPECT_EQ(own().position, place + 1);
    visitor.wait(3);    // she has heard of it where she stands
    EXPECT_EQ(visitor.tower().Profile()->position, place + 1);
    visitor.press("History");
    visitor.wait(2);
    EXPECT_TRUE(shows("Place lost"));
}

// The world's own players attack as the days go by, also while one looks on.
TEST_F(Tower, ShowsWhereOneStandsAfterEachNight) {
    enter();
    for (int i = 0; i < 3; ++i) game.control("tower", fmt::format(R"({{"user":"{}"}})", visitor.id()));
    int attacks = 0;
    // Each tab stays open while a day passes, so it has to bring itself up to date; the first two
    // come again at the end with more nights behind them.
    for (auto* tab : {"Challenges", "Leaderboard", "Rewards", "History", "Challenges", "Leaderboard"}) {
        visitor.press(tab);
        game.control("advance", R"({"seconds":86400})");
        visitor.wait(3);
        const int place = own().position;
        EXPECT_EQ(visitor.tower().Profile()->position, place);
        for (auto* row : visitor.all<battletower::BattleTowerPlayer>())
            if (row->isOwn()) EXPECT_EQ(row->findBelow<Text>()->text(), std::to_string(place)) << tab;
        if (tab == std::string_view("Challenges"))
            for (auto& enemy : game.run([this] { return visitor.tower().GetChallenges(); }))
                EXPECT_TRUE(shows(enemy.username));
        auto battles = game.run([this] { return visitor.tower().GetHistory(); });
        // Counted afresh from the history each time, not added up; the check at the end sees the
        // last round's count.
        attacks =
            int(std::ranges::count(battles, wire::BattleTowerType::Defense, &wire::BattleTowerHistoryEntry::type));
    }
    EXPECT_GT(attacks, 1);
}

// Starts the server's clock five minutes before the launch, which is why the test has to move it
// on by 300 seconds.
struct BeforeItsLaunch : Tower {
    static server::GameServerSettings lastMinutes() {
        auto settings = Table::settings(1);
        constexpr std::chrono::milliseconds launch(1'767'225'600'000);
        settings.world.clock = std::make_shared<SteppedClock>(UtcTime(launch - std::chrono::minutes(5)));
        return settings;
    }
    BeforeItsLaunch() : Tower(lastMinutes()) {}
};

TEST_F(BeforeItsLaunch, APlaceIsTakenAndThenTheTowerOpens) {
    visitor.open(MainMenuFunction::BattleTower);
    EXPECT_TRUE(shows("The tower opens in"));
    EXPECT_FALSE(shows("Leaderboard"));
    enter();
    EXPECT_TRUE(own().registered);
    EXPECT_TRUE(shows("You have a place in the tower"));
    game.control("advance", R"({"seconds":300})");
    // The server has been moved to the launch already; 310 steps of 1 take the game through the
    // same five minutes with 10 to spare, so its countdown runs out as well.
    for (int i = 0; i < 310; ++i) game.step(1);
    visitor.wait(2);
    EXPECT_FALSE(shows("The tower opens in"));
    visitor.press("Leaderboard");
}

}
}
