/*
 * Measures ways to capture points and says who holds them. Each flame gets a distance field that
 * starts from it, so one field answers for every square; only obstacles block it, not pawns.
 */
#include "tools/simulation/Flames.h"

namespace tindlewick::simulation {
using board::BoardCoordinates;
using rules::MatchState, wire::Player;

Flames::Flames(const MatchState& state, std::span<const BoardCoordinates> flames) {
    std::vector<BoardCoordinates> blocked;
    for (auto& obstacle : state.obstacles) blocked.push_back(obstacle.coordinates);
    for (auto flame : flames) fields.emplace_back(state.layout->boardSize.AddRows(2), blocked, flame);
}

int Flames::steps(BoardCoordinates from) const {
    // Stays INT32_MAX if no flame can be reached; fields answer unreachable squares with a
    // negative number.
    int fewest = INT32_MAX;
    for (auto& field : fields)
        if (int steps = field.steps(from); steps >= 0) fewest = std::min(fewest, steps);
    return fewest;
}

std::pair<std::vector<BoardCoordinates>, int> flamesToWin(const MatchState& state, Player side) {
    std::pair<std::vector<BoardCoordinates>, int> result;
    for (auto& point : state.capturePoints)
        if (auto at = rules::square(point)) {
            auto* pawn = state.pawnAt(*at);
            // Whoever stands on a point counts before whoever captured it. Neutral points are
            // listed but leave the difference alone.
            auto holder = pawn ? pawn->player() : point.capturedBy;
            if (holder != side) result.first.push_back(*at);
            if (holder != Player::None) result.second += holder == side ? -1 : 1;
        }
    return result;
}

bool isOnFlame(const MatchState& state, BoardCoordinates square) {
    return std::ranges::any_of(state.capturePoints, [&](auto& point) { return rules::square(point) == square; });
}

}
