#pragma once

#include "engine/base/Promise.h"
#include "protocol/BoardRecords.h"

// Ways over the board: square by square, beside each other, around what blocks. A size here is that of the whole grid,
// the rows of the commanders included.
namespace tindlewick::board {

/// The squares entered in order; where it began is not among them.
struct Path {
    BoardCoordinates origin;
    std::vector<BoardCoordinates> steps;

    std::optional<BoardCoordinates> destination() const {
        return steps.empty() ? std::nullopt : std::optional(steps.back());
    }
    Path& AddSteps(std::span<const BoardCoordinates> more) {
        steps.insert(steps.end(), more.begin(), more.end());
        return *this;
    }
};

/// A shortest way. Of several equally short ones it always takes the same, on every device.
struct AStar {
    /// From the end back to the beginning, both included; empty when there is none.
    static std::vector<BoardCoordinates> Execute(BoardCoordinates size, std::span<const BoardCoordinates> obstructions,
                                                 BoardCoordinates a, BoardCoordinates b);
    static Path Find(BoardCoordinates size, std::span<const BoardCoordinates> obstructions, BoardCoordinates a,
                     BoardCoordinates b);
};

/// The same off the main thread, for a board that is being drawn.
struct Pathfinder {
    static Promise<Path> Find(BoardCoordinates size, std::vector<BoardCoordinates> obstructions, BoardCoordinates a,
                              BoardCoordinates b);
    /// Those of the wanted squares that are at most so many steps away, in their order.
    static Promise<std::vector<BoardCoordinates>>
    FindValidDestinations(BoardCoordinates size, std::vector<BoardCoordinates> obstructions, BoardCoordinates a,
                          std::vector<BoardCoordinates> bs, int maxDistance);
};

/// The steps from one square to every other: one search answers all questions about it.
class DistanceField {
public:
    DistanceField(BoardCoordinates size, std::span<const BoardCoordinates> obstructions, BoardCoordinates origin,
                  int maxDistance = INT32_MAX);

    int steps(BoardCoordinates c) const;      ///< 0 for the origin, -1 for what cannot be reached
    Path pathTo(BoardCoordinates c) const;    ///< without steps when there is no way
    const std::vector<BoardCoordinates>& reached() const { return _reached; }    ///< nearest first, without the origin

private:
    bool inside(BoardCoordinates c) const {
        return c.row >= 0 && c.row < _size.row && c.column >= 0 && c.column < _size.column;
    }
    std::int16_t& at(BoardCoordinates c) { return _steps[std::size_t(GetIndexFromCoordinates(c, _size.column))]; }

    BoardCoordinates _size, _origin;
    std::vector<std::int16_t> _steps;
    std::vector<BoardCoordinates> _reached;
};

}
