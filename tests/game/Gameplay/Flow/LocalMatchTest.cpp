/*
 * Plays a whole two-player match on one device without a scene. The fixture sets up the
 * communication, config and match subsystems and hooks the first of them into the application's
 * steps. The test then loops: it works out the legal actions from the match's present state, asks
 * for one, and steps the application so that the answer can take effect before the next round.
 */
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "game/Core/Communication/Backend/Local/Match/Beginning.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Gameplay/Board/Layout/EditorLayout.h"
#include "tools/simulation/Asking.h"

#include <gtest/gtest.h>

namespace tindlewick::match {
namespace {

using wire::RequestCode;

/// A client without a scene and without a server.
struct LocalMatchTest : testing::Test {
    Application application;
    // Declared after application, so it is constructed later and destroyed first.
    Entered here{&application};
    Random chance{4};

    LocalMatchTest() {
        application.log().setSink([](const LogLine&) {});
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        single<communication::CommunicationSubsystem>().Setup();
        single<config::ConfigSubsystem>().Setup();
        single<MatchSubsystem>().Setup();
        // The pass ties Update to application.step; the test itself never calls it.
        application.addPass(Moment::Subsystems, [this] { single<communication::CommunicationSubsystem>().Update(); });
    }
    template <class T> T& single() { return library().single<T>(); }

    rules::Army army() {
        rules::Army army{.commander = fromJson<wire::GameplayPawn>(readFile(ASSETS_FOLDER "/Match/Commander.json"))};
        for (int i = 0; i < 12; ++i) {
            // Twelve pawns over i % 4 give three of each of the four types.
            wire::GameplayPawn pawn{.isCore = true, .type = wire::PawnType(i % 4), .ancientPower = 10};
            // Current and maximum values are set alike, so pawns begin unhurt.
            pawn.range = pawn.maxRange = 4;
            pawn.hitpoints = pawn.maxHitpoints = 300;
            pawn.attack = 80, pawn.defense = 50, pawn.accuracy = 1;
            army.armory.push_back(pawn);
        }
        return army;
    }
};

TEST_F(LocalMatchTest, TwoPlayersAtOneDevicePlayToTheEnd) {
    rules::Rules rules{single<config::ConfigSubsystem>().gameplay(), chance};
    auto layout = library().asset<board::EditorLayout>("Layouts/Meadow").toLayout();
    auto& match = single<MatchSubsystem>().NewLocalMatch();
    match.Initialize(contextOf(beginMatch(rules, layout, army(), army(), Player::A), rules.gameplay.timePerTurn));
    match.Start();

    int turns = 0, sides = 0;
    // The bound of 5000 keeps a match that never ends from hanging the test; the assertion after
    // the loop then reports it.
    for (int i = 0; i < 5000 && !match.ended(); ++i) {
        auto legal = legalActions(rules, ruledStateOf(match));
        auto fight = std::ranges::find_if(legal, [](auto& action) {
            return action.code == RequestCode::AttackPawn || action.code == RequestCode::ExecSkill;
        });
        // An attack or skill goes first when one is legal, otherwise an action is drawn by index.
        simulation::ask(match, fight != legal.end() ? *fight : legal[std::size_t(chance.range(0, int(legal.size())))])
            .forget();
        for (int frame = 0; frame < 4; ++frame) application.step(0.01);
        ASSERT_TRUE(match.isPlayerTurn()) << "who sits at the device is on turn";
        if (std::exchange(turns, match.turns()) != turns) sides |= int(match.player());
    }
    ASSERT_TRUE(match.ended());
    EXPECT_GT(turns, 10);
    EXPECT_EQ(sides, int(Player::A) | int(Player::B));
}

}
}
