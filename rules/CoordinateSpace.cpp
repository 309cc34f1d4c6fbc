/*
 * Answers, for each shape, which squares it reaches, whether a target is allowed and what an aim
 * at it covers. The listing of a shape tries the squares around the origin in a fixed order and
 * keeps those that the virtual check accepts, so a shape that changes the check changes its
 * listing and its aim along with it. Nothing here knows the size of the board, so callers have to
 * expect squares outside it.
 */
#include "rules/CoordinateSpace.h"

namespace tindlewick::board {
namespace {
using Found = std::vector<BoardCoordinates>;

// A square that comes from outside may lie anywhere: its differences don't fit 32 bits.
struct Way {
    std::int64_t rows, columns;
    Way(BoardCoordinates from, BoardCoordinates to)
        : rows(std::int64_t(to.row) - from.row), columns(std::int64_t(to.column) - from.column) {}
    // Counts a diagonal step as one, so squares at the same distance form a square outline.
    std::int64_t longer() const { return std::max(std::abs(rows), std::abs(columns)); }
    BoardCoordinates step() const { return {(rows > 0) - (rows < 0), (columns > 0) - (columns < 0)}; }
};

bool holds(Squares squares, BoardCoordinates c) { return std::ranges::find(squares, c) != squares.end(); }

// Cover has to stand right before the target. On the way from (0, 0) to (0, 3), an obstacle at (0,
// 2) covers it, but one at (0, 1) doesn't.
bool covered(BoardCoordinates origin, BoardCoordinates target, Squares obstacles) {
    return std::ranges::any_of(
        obstacles, [&](auto o) { return o.IsBetween(origin, target, Alignment::All) && o.IsAdjacent(target, true); });
}
}

Found CoordinateSpace::GetCoordinates(BoardCoordinates, Squares) const { return {}; }
bool CoordinateSpace::IsValid(BoardCoordinates, BoardCoordinates, Squares) const { return true; }
Found CoordinateSpace::GetTargetCoordinates(BoardCoordinates origin, BoardCoordinates target, Squares obstacles) const {
    return IsValid(origin, target, obstacles) ? Found{target} : Found{};
}

Found AreaCoordinateSpace::GetCoordinates(BoardCoordinates origin, Squares obstacles) const {
    Found found;
    // Row by row, and by column within a row. The ring uses this loop too, through its own check:
    // with offset 2 and no obstacles, the area has 24 squares and the ring 16.
    for (int i = -_offset; i <= _offset; ++i)
        for (int j = -_offset; j <= _offset; ++j)
            if (BoardCoordinates c{origin.row + i, origin.column + j}; IsValid(origin, c, obstacles))
                found.push_back(c);
    return found;
}
bool AreaCoordinateSpace::IsValid(BoardCoordinates origin, BoardCoordinates target, Squares obstacles) const {
    auto distance = Way(origin, target).longer();
    return distance > 0 && distance <= _offset && !holds(obstacles, target) && !covered(origin, target, obstacles);
}

bool RingCoordinateSpace::IsValid(BoardCoordinates origin, BoardCoordinates target, Squares obstacles) const {
    return Way(origin, target).longer() == _offset && !holds(obstacles, target)
           && !(_blockedByObstacles && covered(origin, target, obstacles));
}

Found CrossCoordinateSpace::GetCoordinates(BoardCoordinates origin, Squares obstacles) const {
    Found found;
    int reach = _originOffset + _distance;
    // At each distance the square in the column comes before the one in the row. With a reach of 1
    // that gives (-1, 0), (0, -1), (1, 0), (0, 1) from the origin. The origin turns up twice at 0
    // and is refused both times.
    for (int i = -reach; i <= reach; ++i)
        for (auto c : {BoardCoordinates{origin.row + i, origin.column}, {origin.row, origin.column + i}})
            if (IsValid(origin, c, obstacles)) found.push_back(c);
    return found;
}
bool CrossCoordinateSpace::IsValid(BoardCoordinates origin, BoardCoordinates target, Squares obstacles) const {
    Way way(origin, target);
    // This must come before the walk: off the row and column the steps might never meet the
    // target, and a far square would take very long. With an offset of 1 and a distance of 3,
    // targets 2 to 4 squares away pass.
    if ((way.rows && way.columns) || way.longer() <= _originOffset || way.longer() > _originOffset + _distance)
        return false;
    // Obstacles on the skipped squares block as well, and so does one on the target.
    for (auto c = origin; c != target;)
        if (c = c + way.step(); holds(obstacles, c)) return false;
    return true;
}
Found CrossCoordinateSpace::GetTargetCoordinates(BoardCoordinates origin, BoardCoordinates target,
                                                 Squares obstacles) const {
    Found found;
    if (!IsValid(origin, target, obstacles)) return found;
    // Starts right after the origin, so the squares that can't be aimed at themselves are covered
    // too.
    for (auto c = origin; c != target;) found.push_back(c = c + Way(origin, target).step());
    return found;
}

Found ChargeSkillCoordinateSpace::GetTargetCoordinates(BoardCoordinates origin, BoardCoordinates target,
                                                       Squares obstacles) const {
    // Goes past the line's own version on purpose: the way still has to be clear, but the target
    // alone is covered.
    return CoordinateSpace::GetTargetCoordinates(origin, target, obstacles);
}
BoardCoordinates ChargeSkillCoordinateSpace::GetDestination(BoardCoordinates origin, BoardCoordinates target) const {
    Way way(origin, target);
    // From (2, 2) at (2, 5) the charge ends on (2, 4). A target off the row and column is returned
    // as it is.
    return way.rows && way.columns ? target : target - way.step();
}

Found MightySlashCoordinateSpace::GetTargetCoordinates(BoardCoordinates origin, BoardCoordinates target,
                                                       Squares obstacles) const {
    auto found = CoordinateSpace::GetTargetCoordinates(origin, target, obstacles);
    if (found.empty()) return found;

    auto back = Way(target, origin).step();
    BoardCoordinates sides[2];
    // Beside a straight target lie the two squares across the blow; beside a diagonal one, the two
    // that touch the origin as well. From (4, 4) at (5, 5) these are (5, 4) and then (4, 5).
    if (!back.row) sides[0] = {1, 0}, sides[1] = {-1, 0};
    else if (!back.column) sides[0] = {0, 1}, sides[1] = {0, -1};
    else sides[0] = {0, back.column}, sides[1] = {back.row, 0};
    if (back == BoardCoordinates{-1, 1}) std::swap(sides[0], sides[1]);    // this one corner is swept the other way

    for (auto side : sides)
        if (auto c = target + side; c != origin && !holds(obstacles, c)) found.push_back(c);
    return found;
}

Found FrostnovaSkillCoordinateSpace::GetTargetCoordinates(BoardCoordinates origin, BoardCoordinates,
                                                          Squares obstacles) const {
    // The target isn't looked at, so even one out of reach gives the whole area.
    return GetCoordinates(origin, obstacles);
}

}
