/*
 * Plays whole matches inside one process and checks what a player meets in them: the computer's
 * moves, the hints during a turn, and giving up. The fixture starts the application with its
 * services, begin() makes a match from named settings and loads a level, and passUntil() steps the
 * clock and ends the player's turns until a condition holds. The tests then read match, board and
 * HUD directly, and step the application by hand when something needs time to show.
 */
#include "engine/scene/SceneLoading.h"
#include "game/Board/Board.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Core/Match/LocalMatch.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Flow/MatchStates.h"
#include "game/Kit/Popups/Popup.h"
#include "game/UI/HUD/HeadUpDisplay.h"
#include "game/UI/HUD/Turn/TurnHint.h"

#include <gtest/gtest.h>

namespace tindlewick::online {

// The whole game, but no server: who else plays sits at the same device.
class LocalPlay : public ::testing::Test {
protected:
    LocalPlay() {
        application.log().setSink([](const LogLine&) {});
        // Has to be set before the loop below, which gets the services it instantiates from the
        // library. Members are built before this body runs, so `here` has entered the application
        // by now.
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        application.get<Scenes>().create("Start");
        for (auto* service : {"Start/Levels", "Start/Project"})
            application.get<Scenes>().keep(*Instantiate(library().get(service)));
    }
    match::Match& begin(const std::string& settings) {
        auto* match = library().single<match::MatchSubsystem>().NewMatch(
            library().asset<match::LocalMatchSettings>("Match/" + settings));
        scenes::LevelController::Instance()->Load(scenes::Level::Vedurev, true);
        return *match;
    }
    /// The player only passes.
    void passUntil(match::Match& match, std::function<bool()> isReached) {
        auto& commands = library().single<commands::CommandsSubsystem>();
        // At most 20,000 steps of 0.05, which is 1,000 in the application's time, so a match that
        // never gets there fails below instead of hanging. Starting `passed` at -1 makes turn 0
        // count as new.
        for (int i = 0, passed = -1; i < 20'000 && !isReached(); ++i) {
            application.step(0.05);
            if (!match.started() || !match.isPlayerTurn() || commands.IsExecuting() || isReached()) continue;
            // Ends a turn once, however many steps it lasts: on turn 4 the exchange gives an older
            // number the first time and 4 from then on, which equals turns() and does nothing.
            if (std::exchange(passed, match.turns()) != match.turns()) match.EndTurn().forget();
        }
        ASSERT_TRUE(isReached());
    }

    Application application;
    // Declared after the application it points to, so it is destroyed first.
    Entered here{&application};
};

TEST_F(LocalPlay, TheComputerPlaysItsTurns) {
    auto& match = begin("Computer");
    int thoughts = 0, looks = 0;
    auto& turns = library().single<match::ComputerTurns>();
    turns.OnComputed.add(&match, [&](auto) { ++thoughts; });
    turns.OnHeatmapGenerated.add(&match, [&](auto&) { ++looks; });

    // After eight turns of preparing, the computer has had two of its own.
    passUntil(match, [&] { return match.turns() >= 12; });
    int advanced = 0;
    // A pawn of B counts if its row is 10 or less; one on row 11 adds nothing.
    for (auto& pawn : match.state().Pawns()) advanced += pawn->player == wire::Player::B && pawn->coordinates.row < 11;
    EXPECT_GT(advanced, 0);
    EXPECT_GE(looks, 2);           // one for each of its turns
    EXPECT_GT(thoughts, looks);    // it also picks and places
}

TEST_F(LocalPlay, ARuleIsToldWhereItFirstMattersAndOnlyOnce) {
    auto& match = begin("Local");
    passUntil(match, [&] { return match.phase() == wire::MatchPhase::Playing && match.turns() == 9; });
    for (int i = 0; i < 100; ++i) application.step(0.05);
    auto gameplay = library().single<match::MatchSubsystem>().gameplay();
    auto* hint = gameplay.HUD.as<hud::HeadUpDisplay>()->findBelow<hud::TurnHint>();
    ASSERT_TRUE(hint);
    auto told = [&](wire::PawnType type) {
        for (auto* pawn : gameplay.Board.as<board::Board>()->views().Pawns.For(match.player()))
            if (pawn->type() == type && !pawn->commander()) {
                pawn->Select();
                break;
            }
        std::vector<hud::TurnStep> steps;
        for (int i = 0; i < 500; ++i) {
            application.step(0.05);
            // Notes a step when it differs from the last one noted, so A, A, B, B, A becomes A, B,
            // A. Counting a value then tells how often the hint came to it, not how many of the
            // 500 samples showed it.
            if (steps.empty() || steps.back() != hint->step()) steps.push_back(hint->step());
        }
        return steps;
    };
    using enum hud::TurnStep;
    // The order matters: the second knight expects 0 because the first call has told the rule
    // already, while the cleric between them has a rule of his own.
    EXPECT_EQ(std::ranges::count(told(wire::PawnType::Knight), KnightReach), 1);
    EXPECT_EQ(std::ranges::count(told(wire::PawnType::Cleric), ClericReach), 1);
    EXPECT_EQ(std::ranges::count(told(wire::PawnType::Knight), KnightReach), 0);
}

TEST_F(LocalPlay, WhatTheRivalsTurnCostIsSaidUntilItWasRead) {
    auto& match = begin("Local");
    passUntil(match, [&] { return match.phase() == wire::MatchPhase::Playing && match.turns() == 9; });
    for (int i = 0; i < 100; ++i) application.step(0.05);
    auto gameplay = library().single<match::MatchSubsystem>().gameplay();
    auto* board = gameplay.Board.as<board::Board>().get();
    auto* hint = gameplay.HUD.as<hud::HeadUpDisplay>()->findBelow<hud::TurnHint>();
    auto firstOf = [&](wire::Player side) {
        auto pawns = board->views().Pawns.For(side);
        return *std::ranges::find_if(pawns, [](auto* pawn) { return !pawn->commander(); });
    };
    auto *striker = firstOf(match.player()), *struck = firstOf(match.opponent());
    // Integer halving leaves the struck pawn alive: 25 hitpoints give 12 damage and 13 left.
    const int all = struck->attributes().maxHitpoints(), damage = all / 2;
    wire::Hit hit{.target = struck->id()};
    hit.effects.push_back({.source = striker->id(), .target = hit.target, .value = damage, .hitpoints = all - damage});
    match.HandleAttack({.attack = {striker->id(), {hit}}, .stamina = 5});
    for (int i = 0; i < 100; ++i) application.step(0.05);
    // The struck pawn belongs to the opponent, so the turn must pass before its side can be told
    // of the loss.
    match.EndTurn().forget();
    for (int i = 0; i < 160; ++i) application.step(0.05);
    EXPECT_EQ(hint->step(), hud::TurnStep::Hurt) << "nobody was chosen yet";
    struck->Select();
    for (int i = 0; i < 20; ++i) application.step(0.05);
    EXPECT_NE(hint->step(), hud::TurnStep::Hurt);
}

TEST_F(LocalPlay, EitherOfTwoCanGiveUp) {
    auto& match = begin("Local");
    passUntil(match, [&] { return match.phase() == wire::MatchPhase::Playing && match.turns() == 9; });
    for (int i = 0; i < 100; ++i) application.step(0.05);
    const auto loser = match.player();
    library().single<match::MatchSubsystem>().gameplay().HUD.as<hud::HeadUpDisplay>()->Surrender();
    // Says yes to the open popups in the loaded scenes until the match has ended, for at most 400
    // steps, or 20 in time.
    for (int i = 0; i < 400 && !match.ended(); ++i) {
        application.step(0.05);
        for (auto& scene : application.get<Scenes>().loaded())
            for (auto& root : scene->roots())
                for (auto* question : root->findAllBelow<popups::Popup>())
                    if (question->isOpen()) question->Yes();
    }
    ASSERT_TRUE(match.ended());
    EXPECT_EQ(match.result()->winningPlayer, wire::Opponent(loser));
}

}
