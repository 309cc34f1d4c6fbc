/*
 * Finds shortest ways over a grid where a step leads to one of the four neighbouring squares and
 * costs 1. AStar searches from one square to one other and stops once that is settled, while
 * DistanceField spreads from an origin and keeps its step counts for later questions. Pathfinder
 * runs both as background work on data of its own.
 */
#include "rules/Paths.h"

#include "engine/base/Waits.h"

namespace tindlewick::board {
namespace {
// The order settles ties: changing it can change which of several equally short ways AStar and
// DistanceField return.
constexpr BoardCoordinates around[] = {{0, -1}, {0, 1}, {1, 0}, {-1, 0}};

struct Node {
    // The huge g lets the first way into a node win. A previous of -1 means that no node led here,
    // which stays true of the start.
    int g = INT32_MAX - 1, h = 0, previous = -1;
    bool walkable = true, open = false, closed = false;
};

bool within(BoardCoordinates size, BoardCoordinates c) {
    return c.row >= 0 && c.row < size.row && c.column >= 0 && c.column < size.column;
}
}

std::vector<BoardCoordinates> AStar::Execute(BoardCoordinates size, std::span<const BoardCoordinates> obstructions,
                                             BoardCoordinates a, BoardCoordinates b) {
    std::vector<BoardCoordinates> way;
    // An end off the board gives an empty way before an index is made of it, as that index could
    // miss the array.
    if (!within(size, a) || !within(size, b)) return way;
    auto index = [&](BoardCoordinates c) { return GetIndexFromCoordinates(c, size.column); };

    std::vector<Node> nodes(std::size_t(size.row) * std::size_t(size.column));
    // Only neighbours are asked whether they are walkable, so an obstruction on the start does not
    // hold the search back, but one on the end makes it unreachable.
    for (auto c : obstructions)
        if (within(size, c)) nodes[std::size_t(index(c))].walkable = false;
    nodes[std::size_t(index(a))].g = 0;

    // Which of several shortest ways is found hangs on the order of this list: taking one out moves the last into its
    // place, and of equal ones the first counts.
    std::vector<int> open{index(a)};
    while (!open.empty()) {
        auto cost = [&](int i) { return nodes[std::size_t(i)].g + nodes[std::size_t(i)].h; };
        auto best = std::ranges::min_element(open, {}, cost);
        int current = *best;
        // The search is over when b is the cheapest of the list, not when it is first seen as a
        // neighbour.
        if (current == index(b)) break;
        *best = open.back();
        open.pop_back();
        auto& node = nodes[std::size_t(current)];
        node.closed = true, node.open = false;

        for (auto offset : around) {
            auto c = GetCoordinatesFromIndex(current, size.column) + offset;
            if (!within(size, c)) continue;
            auto& next = nodes[std::size_t(index(c))];
            if (next.closed || !next.walkable || node.g + 1 >= next.g) continue;
            next.g = node.g + 1, next.h = c.Distance(b), next.previous = current;
            if (!next.open) open.push_back(index(c)), next.open = true;
        }
    }

    // True for an end that was not reached, and also for a equal to b, as the start has no
    // previous.
    if (nodes[std::size_t(index(b))].previous < 0) return way;
    for (int i = index(b); i >= 0; i = nodes[std::size_t(i)].previous)
        way.push_back(GetCoordinatesFromIndex(i, size.column));
    return way;
}

Path AStar::Find(BoardCoordinates size, std::span<const BoardCoordinates> obstructions, BoardCoordinates a,
                 BoardCoordinates b) {
    Path path{a, Execute(size, obstructions, a, b)};
    // The last entry is a itself, which the path keeps as its origin. From column 0 to column 2 of
    // a free row, Execute gives 2, 1, 0 and the steps become 1, 2.
    if (!path.steps.empty()) path.steps.pop_back();
    std::ranges::reverse(path.steps);
    return path;
}

Promise<Path> Pathfinder::Find(BoardCoordinates size, std::vector<BoardCoordinates> obstructions, BoardCoordinates a,
                               BoardCoordinates b) {
    return background([=, blocked = std::move(obstructions)] { return AStar::Find(size, blocked, a, b); });
}

Promise<std::vector<BoardCoordinates>>
Pathfinder::FindValidDestinations(BoardCoordinates size, std::vector<BoardCoordinates> obstructions, BoardCoordinates a,
                                  std::vector<BoardCoordinates> bs, int maxDistance) {
    return background([=, blocked = std::move(obstructions), wanted = std::move(bs)]() mutable {
        DistanceField field(size, blocked, a, maxDistance);
        // Below 1 are the origin with 0 and what is blocked, unreached or too far with -1.
        std::erase_if(wanted, [&](auto c) { return field.steps(c) < 1; });
        return std::move(wanted);
    });
}

DistanceField::DistanceField(BoardCoordinates size, std::span<const BoardCoordinates> obstructions,
                             BoardCoordinates origin, int maxDistance)
    : _size(size), _origin(origin), _steps(std::size_t(size.row) * std::size_t(size.column), -1) {
    if (!inside(origin)) return;
    // -2 is blocked and -1 not yet reached. The origin gets its 0 afterwards, so that an
    // obstruction on it does not count.
    for (auto c : obstructions)
        if (inside(c)) at(c) = -2;
    at(origin) = 0;

    auto spread = [&](BoardCoordinates from) {
        int next = at(from) + 1;
        if (next > maxDistance) return;
        for (auto offset : around)
            if (auto c = from + offset; inside(c) && at(c) == -1) at(c) = std::int16_t(next), _reached.push_back(c);
    };
    spread(origin);
    // The list is also the queue: spread appends to it while it is read, so it goes by index, as
    // growing may invalidate iterators.
    for (std::size_t i = 0; i < _reached.size(); ++i) spread(BoardCoordinates(_reached[i]));
}

int DistanceField::steps(BoardCoordinates c) const {
    return inside(c) ? std::max<int>(-1, _steps[std::size_t(GetIndexFromCoordinates(c, _size.column))]) : -1;
}

Path DistanceField::pathTo(BoardCoordinates c) const {
    Path path{_origin, {}};
    // Goes back from c to a neighbour one step nearer each time and stops before the origin is
    // added. With -1 steps the loop does not run.
    for (int left = steps(c); left > 0; --left) {
        path.steps.push_back(c);
        for (auto offset : around)
            if (steps(c + offset) == left - 1) {
                c = c + offset;
                break;
            }
    }
    std::ranges::reverse(path.steps);
    return path;
}

}
