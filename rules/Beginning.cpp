/*
 * Sets up a match in the picking phase from a board layout and two armies.
 */
#include "rules/Beginning.h"

namespace tindlewick::rules {

MatchState beginMatch(const Rules& rules, board::Layout layout, Army a, Army b, Player first) {
    MatchState state{.currentPlayer = first, .phase = MatchPhase::Picking};
    state.obstacles = layout.obstacles;
    state.capturePoints = layout.capturePoints;
    state.placings = rules.gameplay.maxPawnsInFormation / 2;
    auto size = layout.boardSize;
    // Moved only now, after the lines above have read from it.
    state.layout = std::move(layout);

    auto join = [&](Player side, Army& army, BoardCoordinates home) {
        auto enlist = [&](wire::GameplayPawn& pawn) {
            pawn.player = side;
            if (!pawn.id) pawn.id = Guid::random(rules.random);
        };
        for (auto& pawn : army.armory) {
            enlist(pawn);
            // An armory pawn stands on no square until it is placed.
            pawn.coordinates = BoardCoordinates::Invalid;
        }
        enlist(army.commander);
        army.commander.coordinates = home;
        state.pawns.emplace_back(PawnState::From(std::move(army.commander)));

        PlayerState player{.rank = army.rank};
        player.armory = std::move(army.armory);
        player.pickingSlots.assign(8, wire::PickingSlot::AsLocked());
        // Four of the eight slots open for the side that begins; PickingTurnChange unlocks others
        // later.
        if (side == first) std::fill_n(player.pickingSlots.begin(), 4, wire::PickingSlot::AsEmpty());
        state.players.set(side, std::move(player));
    };
    // The commanders stand just outside rows 1 to size.row: 8 rows and 7 columns give {0, 3} and
    // {9, 3}.
    join(Player::A, a, {0, size.column / 2});
    join(Player::B, b, {size.row + 1, size.column / 2});
    return state;
}

}
