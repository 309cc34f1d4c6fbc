#pragma once

#include "rules/MatchState.h"
#include "rules/Paths.h"

// What everybody who judges a move asks about the capture points.
namespace tindlewick::simulation {

/// The ways to some of them.
struct Flames {
    std::vector<board::DistanceField> fields;

    Flames(const rules::MatchState& state, std::span<const board::BoardCoordinates> flames);
    int steps(board::BoardCoordinates from) const;    ///< to the nearest
};

/// Those that a side doesn't hold once its turn has ended, and how many more the other then has.
std::pair<std::vector<board::BoardCoordinates>, int> flamesToWin(const rules::MatchState& state, wire::Player side);
bool isOnFlame(const rules::MatchState& state, board::BoardCoordinates square);

}
