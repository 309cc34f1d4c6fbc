/*
 * Plays a whole game against a running server and checks that armies, stamina and the search for a
 * match agree on both sides. The tests press what a player would press, or call the server
 * directly, and then step the game until the result arrives. A second player on the control device
 * moves the server's clock and causes trouble there. Code that reaches into the game from outside
 * first enters its application, which the helpers of the fixture do for the tests.
 */
#include "tests/game/Start/Games.h"

#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Armory/HeroesSubsystem.h"
#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Core/Communication/DeviceIdUtil.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Kit/Heroes/HeroDisplayController.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::start {
namespace {

using armory::ArmorySubsystem, heroes::HeroesSubsystem, wire::ArmoryType;

struct ArmyTest : testing::Test {
    server::RunningServer server;
    // The game is built from the server, so the server must be declared before it; it is then also
    // the last of the two to go.
    Game game{Game::at(server)};
    ArmyTest() {
        game.press("Accept");
        game.waitFor(scenes::Level::MainMenu);
    }
    // The application is entered for the lookup alone. The reference stays usable afterwards, but
    // calls that need the current application must enter it again.
    template <class T> T& the() {
        Entered here(&game.application);
        return library().single<T>();
    }
    communication::RPC& rpc() { return the<communication::CommunicationSubsystem>().nakama().rpc(); }
    // Begins the task inside the application, then steps the game until it is finished, as it
    // wouldn't get on by itself. A failed task throws its error here, so a refused call can't pass
    // for a success. A task with a value returns a copy of it, others return nothing.
    template <class F> auto run(F begin) {
        Entered here(&game.application);
        auto task = begin();
        game.stepUntil([&] { return task.IsFinished(); });
        if (task.outcome()->error) std::rethrow_exception(task.outcome()->error);
        if constexpr (requires { task.outcome()->value; }) return *task.outcome()->value;
    }
};

TEST_F(ArmyTest, TheHubKnowsWhoLeadsEveryPawn) {
    auto& heroes = the<HeroesSubsystem>();
    auto& armory = the<ArmorySubsystem>();
    for (auto type : {ArmoryType::Ranked, ArmoryType::BattleTowerAttack}) {
        EXPECT_GE(armory.GetPawns(type).size(), 8u);
        for (auto& pawn : armory.GetPawns(type)) {
            auto hero = heroes.GetHeroById(pawn.heroId);
            ASSERT_TRUE(hero && hero->definition);
            EXPECT_EQ(hero->definition->class_, pawn.type);
        }
    }

    // A load changes heroes in place, and forgets those who are gone.
    auto leader = heroes.GetHeroById(armory.pawns()[0].heroId);
    auto known = heroes.GetHeroes().size();
    run([&] { return rpc().RenameHero(leader->id, "Brunhild"); });
    auto hired = run([&] { return rpc().RecruitMercenary(heroes::HeroType::MercenaryMage); });
    // The calls above went straight to the server, so the subsystem learns of the new name and the
    // hired hero by loading. The leader is held across the load to show that the same object is
    // changed: one more hero is known, and no old one is replaced.
    run([&] { return heroes.LoadData(); });
    EXPECT_EQ(leader->name, "Brunhild");
    EXPECT_TRUE(leader->definition);
    EXPECT_EQ(heroes.GetHeroes().size(), known + 1);
    run([&] { return rpc().DismissMercenary(hired.id); });
    run([&] { return heroes.LoadData(); });
    EXPECT_FALSE(heroes.GetHeroById(hired.id));
    EXPECT_EQ(heroes.GetHeroById(leader->id), leader);
}

TEST_F(ArmyTest, OnlyAnArmyThatIsAllowedLooksForAMatch) {
    auto pawn = the<ArmorySubsystem>().GetPawns(ArmoryType::Ranked)[0];
    run([&] { return rpc().DeleteArmoryPawn(pawn, ArmoryType::Ranked); });
    game.press("Play");
    game.waitFor("Your army isn't ready");
    EXPECT_FALSE(the<match::MatchSubsystem>().isSearching());

    // The popup leads to where it can be mended: somebody of the reserve steps up.
    game.press("Go to army");
    game.waitFor("The main army needs 1 more");
    game.turnTo("Reserve");
    // The cards may take a few steps to appear, so the search is repeated. It selects the first
    // one whose pawn has a hero and isn't core, and then stops.
    game.stepUntil([&] {
        Entered here(&game.application);
        for (auto* card : game.all<cards::HeroDisplayController>())
            if (auto& pawn = card->heroDisplay().armoryPawn; pawn && pawn->heroId != "" && !pawn->isCore)
                return card->Select(true), true;
        return false;
    });
    game.press("To main army");
    game.stepUntil([&] { return !the<ArmorySubsystem>().HasErrors(ArmoryType::Ranked); });
    game.pressNode("Back");
    game.stepUntil([&] {    // the popup that led away closes behind him, and until then there is no other search
        game.pressIfThere("Play");
        return the<match::MatchSubsystem>().isSearching();
    });
}

// A new player has one gift a day, and premium currency for two purchases.
TEST_F(ArmyTest, WhoLacksStaminaGetsSomeAndPlaysOn) {
    auto& stocks = the<assets::AssetsSubsystem>();
    auto has = [&] {
        Entered here(&game.application);
        return stocks.GetEnergyBalanceNumeric(assets::EnergyType::Stamina);
    };
    {
        Entered here(&game.application);
        ui::UIInstancer::Instance()->ShowPopup(player::PopupType::AddEnergy).forget();
    }
    // Read before anything is taken: the gift brings it to before + 20 and the purchase to before
    // + 40. Only one of the two counts against the 5 left today, hence 4 afterwards.
    const int before = has();
    game.waitFor("5 left today");
    game.pressNode("Take");
    game.stepUntil([&] { return has() == before + 20; });
    game.pressNode("Buy");
    game.stepUntil([&] { return has() == before + 40; });
    game.waitFor("4 left today");
    game.stepUntil([&] { return the<profile::ProfileSubsystem>().profile().premiumBalance == 30; });
    game.press("Close");
    game.press("Play");
    game.stepUntil([&] { return the<match::MatchSubsystem>().isSearching(); });
}

TEST_F(ArmyTest, TheNextPlayerFindsNothingOfTheOneBefore) {
    // These references are used again after the next player has signed in. The subsystems stay the
    // same objects, so they have to drop what they hold of the player before.
    auto& matches = the<match::MatchSubsystem>();
    auto& items = the<items::ItemSubsystem>();
    auto& armory = the<ArmorySubsystem>();
    const auto worn = armory.GetEquippedItems();
    ASSERT_TRUE(!worn.empty() && items.GetItemByNFTId(worn[0]));

    for (int i = 0; i < 11; ++i) game.application.step(1);    // or the newest sign-in would be looked for first
    game.press("Play");
    game.stepUntil([&] { return matches.isSearching(); });
    server::Player controls(server, "control-device-1");
    controls.control("notify", fmt::format(R"({{"user":"{}","code":-7,"content":{{}}}})",
                                           the<profile::ProfileSubsystem>().profile().userId));
    game.press("Back to title");
    game.waitFor(scenes::Level::Title);
    EXPECT_FALSE(matches.isSearching());
    game.press("Sign out");
    // The device decides who signs in, so this has to be set before Start is pressed.
    game.application.prefs().setText(communication::DEVICE_ID_OVERRIDE, "test-device-0002");
    game.press("Start");
    game.waitFor(scenes::Level::MainMenu);
    EXPECT_FALSE(matches.isSearching());
    Entered here(&game.application);
    EXPECT_FALSE(items.GetItemByNFTId(worn[0]));
    EXPECT_TRUE(items.GetItemByNFTId(armory.GetEquippedItems().at(0)));
}

TEST_F(ArmyTest, WhoCantEnterTheFoundMatchLooksForAnother) {
    auto& matches = the<match::MatchSubsystem>();
    server::Player controls(server, "control-device-1");
    auto waitForRival = [&] {
        game.press("Play");
        game.stepUntil([&] { return matches.isSearching(); });
        // Reading the calls also empties the list, so a GetGameplayConfiguration from before the
        // search isn't taken for the sign that a rival was found. After that the server's clock
        // moves on by a second at a time until the call shows up.
        controls.control("calls");
        game.stepUntil([&] {
            controls.control("advance", R"({"seconds":1})");
            return controls.control("calls").find("GetGameplayConfiguration") != std::string::npos;
        });
    };
    // The answer is held back for 3 s of the server's time, which leaves a gap between finding the
    // match and entering it. The match is lost in that gap, and advancing by 4 s then lets the
    // answer through.
    controls.control("fault", R"({"function":"GetGameplayConfiguration","kind":"delay","seconds":3})");
    waitForRival();
    controls.control("lose", fmt::format(R"({{"user":"{}"}})", the<profile::ProfileSubsystem>().profile().userId));
    controls.control("advance", R"({"seconds":4})");
    // The failed entry must end the search exactly once, and only then is Play pressed again.
    game.stepUntil([&] { return std::ranges::count(game.events->names, "end_match_search") == 1; });
    EXPECT_FALSE(matches.match());
    waitForRival();
    game.stepUntil([&] { return matches.match(); });
}

}
}
