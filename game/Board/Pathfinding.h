#pragma once

#include "game/Core/Match/Match.h"
#include "rules/Paths.h"

namespace tindlewick::board {

/// Ways between any two squares of a match, around all that stands there now. Whoever stands where a way begins, and
/// what stands on an ignored square, is in nobody's way.
class Pathfinding {
public:
    using Squares = std::vector<BoardCoordinates>;
    explicit Pathfinding(match::Match& match) : _match(match) {}

    board::Path Path(BoardCoordinates a, BoardCoordinates b, const Squares& ignore = {}) const;
    /// To each of them that can be reached, in their order.
    std::vector<board::Path> Paths(BoardCoordinates a, const Squares& bs, const Squares& ignore = {}) const;
    int Distance(BoardCoordinates a, BoardCoordinates b) const;    ///< 0 also where there is no way

private:
    Squares Obstructions(BoardCoordinates origin, const Squares& ignore) const;
    BoardCoordinates size() const { return _match.layout().boardSize.AddRows(2); }
    match::Match& _match;
};

}
