/*
 * Builds a match and its board from a context that the test fills in first. SetUp() prepares an
 * empty layout of 13 x 13, add() puts pawns into the context, and begin() hands the context to the
 * match and makes the scene from it. Pawns and obstacles therefore have to be in the context
 * before begin(), and board and match are null until it has run.
 */
#pragma once

#include "engine/base/Screen.h"
#include "engine/scene/Scenes.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Board/Spawners.h"
#include "game/Core/Communication/ConfigSubsystem.h"
#include "game/Core/Input/InputSubsystem.h"
#include "game/Core/Match/MatchFactory.h"
#include "game/Core/Match/MatchSubsystem.h"

#include <gtest/gtest.h>

namespace tindlewick::board {

/// The board and the cameras of a match in its playing phase, side A on turn. Nobody answers; time passes by steps.
struct BoardScene : testing::Test {
    Application application;
    // Declared after application, so it is made later and destroyed earlier.
    Entered here{&application};
    Board* board = nullptr;
    match::Match* match = nullptr;
    match::MatchContext context;

    void SetUp() override {
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        application.get<Screen>().size = {1280, 720};
        library().single<config::ConfigSubsystem>().Setup();
        library().single<input::InputSubsystem>().Setup();
        context.phase = wire::MatchPhase::Playing;
        context.player = context.activePlayer = Player::A;
        context.stamina = 10;
        context.layout.boardSize = {13, 13};
    }
    void TearDown() override { library().single<input::InputSubsystem>().Dispose(); }

    void add(Player player, wire::PawnType type, BoardCoordinates at) {
        wire::GameplayPawn pawn;
        pawn.id = Guid::random(application.random());
        pawn.player = player, pawn.type = type, pawn.coordinates = at;
        pawn.hitpoints = pawn.maxHitpoints = 100, pawn.range = pawn.maxRange = 4;
        context.pawns.push_back(pawn);
    }
    void begin(match::MatchType type = match::MatchType::AI) {
        auto& matches = library().single<match::MatchSubsystem>();
        matches.Run(Create<match::Match>(type, "match", match::Profiles(), library().single<match::MatchFactory>()));
        match = matches.match();
        match->Initialize(context);
        application.get<Scenes>().create("Match");
        Instantiate(library().get("Board/Cameras"));
        board = Instantiate<Board>(library().get("Board/Board"));
        // The layout comes first, as the pawns are spawned at coordinates on it.
        board->Generate(context.layout);
        for (auto& pawn : context.pawns) board->spawners().Pawns.Spawn(pawn);
        step(0.2);    // everybody has heard of the match
    }
    void step(double seconds = 0.02) {
        // Whole frames of 20 ms: 0.06 makes three, and 0.01 still makes one. The margin keeps a
        // leftover of rounding from adding another frame.
        for (; seconds > 1e-6; seconds -= 0.02) application.step(0.02);
    }
    // A pawn must stand there, for the pointer is dereferenced.
    Pawn& pawnAt(BoardCoordinates at) const { return *board->views().Pawns.At(at); }
};

}
