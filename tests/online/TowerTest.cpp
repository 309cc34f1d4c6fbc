#include "engine/base/Collections.h"
#include "game/Core/BattleTower/BattleTowerSubsystem.h"
#include "game/UI/BattleTower/BattleTowerController.h"
#include "tests/online/Table.h"
#include "tests/online/Visitor.h"

namespace tindlewick::online {
namespace {

using ui::MainMenuFunction;

struct Tower : testing::Test {
    explicit Tower(server::GameServerSettings settings = Table::settings(1)) : server(std::move(settings)) {}
    server::RunningServer server;
    Visitor visitor{server, "rich"};
    Game& game = visitor.game;
    battletower::BattleTowerSubsystem& tower = game.single<battletower::BattleTowerSubsystem>();

    wire::GetBattleTowerProfileResponse own() {
        return game.run([this] { return game.communication->nakama().rpc().GetBattleTowerProfile(); });
    }
    void fault(std::string_view function, std::string_view kind) { game.spoil(function, kind); }
    bool shows(std::string_view wanted) {
        Entered here(&game.application);
        return std::ranges::any_of(visitor.all<Text>(),
                                   [&](auto* text) { return text->text().find(wanted) != std::string::npos; });
    }
    MainMenuFunction screen() {
        Entered here(&game.application);
        return ui::UIInstancer::Instance()->GetCurrentMainMenuFunction();
    }
    void enter() {
        if (screen() != MainMenuFunction::BattleTower) visitor.open(MainMenuFunction::BattleTower);
        visitor.press("Enter the tower");
        game.await([&] { return screen() == MainMenuFunction::Armory; });
        visitor.wait(2);
        visitor.press("Back");
        game.await([&] { return screen() == MainMenuFunction::BattleTower; });
        visitor.wait(2);
    }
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
}

TEST_F(Tower, EarnsCrystalsSellsTicketsAndFindsOthers) {
    enter();
    game.control("advance", R"({"seconds":90000})");
    visitor.wait(2);
    auto crystals = [&] {
        return game.run([this] { return game.communication->nakama().rpc().GetProfile(); }).premiumBalance;
    };
    const int before = crystals();
    fault("ClaimBattleTowerRewards", "fail");
    visitor.press("Claim");
    visitor.wait(3);
    EXPECT_EQ(crystals(), before);
    fault("ClaimBattleTowerRewards", "drop-after");    // it is done, but the answer is lost
    visitor.press("Claim");
    visitor.wait(8);
    const int after = crystals();
    EXPECT_GT(after, before);
    EXPECT_TRUE(shows("0/"));
    EXPECT_FALSE(visitor.isBusy());

    visitor.press("Add");
    fault("BuyBattleTowerAttempt", "fail");
    visitor.press("Buy");
    visitor.wait(3);
    EXPECT_EQ(crystals(), after);
    visitor.press("Buy");    // it is still there
    visitor.wait(4);
    EXPECT_EQ(crystals(), after - own().buyAttemptPrice);
    EXPECT_FALSE(visitor.openPopup());

    const auto rerolls = own().rerolls;
    visitor.press("Reroll");
    visitor.wait(4);
    EXPECT_LT(own().rerolls, rerolls);
    EXPECT_FALSE(visitor.isBusy());
}

// From the challenge through the match and its result to the place where it is remembered.
TEST_F(Tower, AnAttackIsFoughtAndRemembered) {
    enter();
    visitor.press("Challenge");
    visitor.press("Confirm");
    game.await([&] { return game.matches->isPlaying(); });
    Hands hands(game, 1);
    for (int i = 0; i < 3000 && !(game.matches->match() && game.match().isInPlayingPhase()); ++i) {
        game.step(0.05);
        hands.play();
    }
    game.stepUntil([&] { return game.flow->ActiveStateId() >= GameplayStateId::PlayerTurn; }, 0.05);
    game.stepUntil([&] { return hands.giveUp(); }, 0.1);
    game.stepUntil([&] { return game.match().ended(); }, 0.05);
    hands.leave();
    visitor.wait(2);
    EXPECT_LT(own().attempts, 5);
    visitor.open(MainMenuFunction::BattleTower);
    visitor.press("History");
    visitor.wait(2);
    EXPECT_TRUE(shows("You lost"));
}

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
    for (int i = 0; i < 310; ++i) game.step(1);
    visitor.wait(2);
    EXPECT_FALSE(shows("The tower opens in"));
    visitor.press("Leaderboard");
}

}
}
