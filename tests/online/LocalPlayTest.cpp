#include "engine/scene/SceneLoading.h"
#include "game/Core/Match/LocalMatch.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Gameplay/Flow/MatchStates.h"

#include <gtest/gtest.h>

namespace tindlewick::online {

// The whole game, but no server: the computer sits at the same device.
TEST(LocalPlay, TheComputerPlaysItsTurns) {
    Application application;
    Entered here(&application);
    application.log().setSink([](const LogLine&) {});
    library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
    application.get<Scenes>().create("Start");
    for (auto* service : {"Start/Levels", "Start/Project"})
        application.get<Scenes>().keep(*Instantiate(library().get(service)));
    auto& match = *library().single<match::MatchSubsystem>().NewMatch(
        library().asset<match::LocalMatchSettings>("Match/Computer"));
    scenes::LevelController::Instance()->Load(scenes::Level::Vedurev, true);

    int thoughts = 0, looks = 0;
    auto& turns = library().single<match::ComputerTurns>();
    turns.OnComputed.add(&match, [&](auto) { ++thoughts; });
    turns.OnHeatmapGenerated.add(&match, [&](auto&) { ++looks; });

    // The player only passes. After eight turns of preparing, the computer has had two of its own.
    auto& commands = library().single<commands::CommandsSubsystem>();
    for (int i = 0, passed = -1; i < 20'000 && match.turns() < 12; ++i) {
        application.step(0.05);
        if (!match.started() || !match.isPlayerTurn() || commands.IsExecuting()) continue;
        if (std::exchange(passed, match.turns()) != match.turns()) match.EndTurn().forget();
    }
    EXPECT_EQ(match.turns(), 12);
    int advanced = 0;
    for (auto& pawn : match.state().Pawns()) advanced += pawn->player == wire::Player::B && pawn->coordinates.row < 11;
    EXPECT_GT(advanced, 0);
    EXPECT_GT(looks, 2);
    EXPECT_GT(thoughts, looks);    // it also picks and places
}

}
