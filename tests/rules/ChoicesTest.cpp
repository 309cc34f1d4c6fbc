/*
 * Lets autoPlace put an army of eight on the board for each side in turn and measures the result:
 * nobody alone, nobody hidden, knights in front, company for each capture point, and variety
 * between seeds. The fixture's state is filled by hand and goes straight to autoPlace, so no match
 * is started. The second side runs on the same state, with phase, placings and layout set afresh.
 */
#include "rules/Choices.h"

#include "engine/base/Json.h"
#include "tests/rules/MatchFixture.h"

#include <set>

namespace tindlewick::rules {

// On the screen a column runs away from the player: figures hide whoever stands behind them.
TEST_F(MatchTest, WhoIsPlacedForAPlayerIsSeenAndHasAWayOut) {
    for (auto side : {Player::A, Player::B}) {
        for (int column : {1, 6, 11}) state.capturePoints.push_back({.zone = {{7, column}}});
        state.currentPlayer = side;
        state.phase = MatchPhase::Placing;
        state.placings = 8;
        auto& player = state.players.slot(side);
        auto layout = board::Layout::Empty();
        // The last of the three rows is the front: A gets rows 1, 2, 3 and B gets 13, 12, 11.
        for (int row = 0; row < 3; ++row)
            for (int column = 0; column < 13; ++column)
                layout.zones.push_back(
                    {.coordinates = {side == Player::A ? 1 + row : 13 - row, column}, .player = side});
        state.layout = layout;
        std::vector<wire::GameplayPawn> army;
        // With i % 4 the army holds two pawns of each of four types. The picking slot repeats the
        // pawn's id.
        for (int i = 0; i < 8; ++i) {
            wire::GameplayPawn pawn{.type = PawnType(i % 4), .player = side, .ancientPower = 7};
            pawn.id = id();
            army.push_back(pawn);
            player.pickingSlots.push_back({.id = pawn.id});
        }
        player.armory = army;
        for (int few : {3, 4, 5}) {
            state.placings = few;
            const auto placed = autoPlace(state, {}, Formation::Together).placements;
            ASSERT_EQ(std::ssize(placed), few);
            // The count includes the pawn itself, so 2 means at least one companion within three
            // columns.
            for (auto& one : placed)
                EXPECT_GE(std::ranges::count_if(placed,
                                                [&](auto& other) {
                                                    return std::abs(other.coordinates.column - one.coordinates.column)
                                                           < 4;
                                                }),
                          2)
                    << "alone among " << few << " at " << one.coordinates.ToString();
        }
        state.placings = 8;
        const auto placed = autoPlace(state, {}, Formation::Together).placements;
        ASSERT_EQ(placed.size(), 8u);
        auto isTaken = [&](BoardCoordinates square) {
            return std::ranges::find(placed, square, &wire::PlaceGhostRequest::coordinates) != placed.end();
        };
        for (auto& one : placed) {
            // Looking to one side is enough, because every pawn has its turn: one standing to the
            // left finds this one on its right.
            for (int squares : {1, 2})
                EXPECT_FALSE(isTaken(one.coordinates + BoardCoordinates{0, squares})) << one.coordinates.ToString();
            EXPECT_FALSE(isTaken(one.coordinates + BoardCoordinates{side == Player::A ? 1 : -1, 0}))
                << one.coordinates.ToString();
            const bool isKnight = std::ranges::find(army, one.id, &wire::GameplayPawn::id)->type == PawnType::Knight;
            // The equality works both ways: knights stand on the front row and nobody else does.
            EXPECT_EQ(isKnight, one.coordinates.row == (side == Player::A ? 3 : 11)) << one.coordinates.ToString();
        }
        for (int column : {1, 6, 11})
            EXPECT_GE(
                std::ranges::count_if(placed, [&](auto& one) { return std::abs(one.coordinates.column - column) < 4; }),
                2)
                << "somebody for each flame";
        for (auto formation : {Formation::Spread, Formation::Together}) {
            // Whole placements are compared as JSON text. Of eight seeds at least five must give a
            // different one.
            std::set<std::string> formations;
            for (std::uint32_t whim = 1; whim < 9; ++whim)
                formations.insert(toJson(autoPlace(state, {}, formation, whim).placements));
            EXPECT_GT(formations.size(), 4u) << "an opponent differs from one match to the next";
        }
    }
}

}
