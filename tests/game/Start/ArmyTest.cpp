#include "tests/game/Start/Games.h"

#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Core/Heroes/HeroesSubsystem.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/UI/Spawner/UIInstancer.h"

namespace tindlewick::start {
namespace {

using armory::ArmorySubsystem, heroes::HeroesSubsystem, wire::ArmoryType;

struct ArmyTest : testing::Test {
    server::RunningServer server;
    Game game{Game::at(server)};
    ArmyTest() {
        game.press("Accept");
        game.waitFor(scenes::Level::MainMenu);
    }
    template <class T> T& the() {
        Entered here(&game.application);
        return library().single<T>();
    }
    communication::RPC& rpc() { return the<communication::CommunicationSubsystem>().nakama().rpc(); }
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

    game.press("Call the roll");
    game.stepUntil([&] { return the<match::MatchSubsystem>().isSearching(); });
    auto& armory = the<ArmorySubsystem>();
    EXPECT_EQ(std::ranges::count(armory.GetPawns(ArmoryType::Ranked), true, &wire::ArmoryPawn::isCore), 8);
    Entered here(&game.application);
    EXPECT_GT(armory.GetCurrentArmoryAp(ArmoryType::Ranked, false), 0);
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
    const int before = has();
    game.waitFor("Still 5 to buy today");
    game.press("Take it");
    game.stepUntil([&] { return has() == before + 20; });
    game.press("20");
    game.stepUntil([&] { return has() == before + 40; });
    game.waitFor("Still 4 to buy today");
    game.stepUntil([&] { return the<profile::ProfileSubsystem>().profile().premiumBalance == 30; });
    game.press("Close");
    game.press("Play");
    game.stepUntil([&] { return the<match::MatchSubsystem>().isSearching(); });
}

}
}
