/*
 * Finds ways by A* around the squares that the match's state, not the drawn board, counts as
 * taken. The blocked squares are gathered anew for each call, so an answer holds only until
 * something moves.
 */
#include "game/Board/Pathfinding.h"

namespace tindlewick::board {

Path Pathfinding::Path(BoardCoordinates a, BoardCoordinates b, const Squares& ignore) const {
    return AStar::Find(size(), Obstructions(a, ignore), a, b);
}

std::vector<Path> Pathfinding::Paths(BoardCoordinates a, const Squares& bs, const Squares& ignore) const {
    // What blocks depends on the start and not on the goal, so one list serves them all.
    const auto blocked = Obstructions(a, ignore);
    std::vector<board::Path> paths;
    for (auto b : bs)
        if (auto path = AStar::Find(size(), blocked, a, b); path.destination()) paths.push_back(std::move(path));
    return paths;
}

int Pathfinding::Distance(BoardCoordinates a, BoardCoordinates b) const { return int(Path(a, b).steps.size()); }

Pathfinding::Squares Pathfinding::Obstructions(BoardCoordinates origin, const Squares& ignore) const {
    Squares blocked;
    for (auto& pawn : _match.state().Pawns())
        if (pawn->coordinates != origin) blocked.push_back(pawn->coordinates);
    for (auto& obstacle : _match.state().Obstacles()) blocked.push_back(obstacle.coordinates);
    for (int column = 0; column < size().column; ++column)    // the commanders' rows
        blocked.insert(blocked.end(), {{0, column}, {size().row - 1, column}});
    // Comes last, so that an ignored square is free even in a commander's row.
    std::erase_if(blocked, [&](auto square) { return std::ranges::find(ignore, square) != ignore.end(); });
    return blocked;
}

}
