/*
 * Answers questions about squares, such as direction, neighbours and what lies between two of
 * them, and about the behaviours of obstacles. Squares are small values and the methods return new
 * ones instead of changing them. Obstacle behaviours can be folded into bit masks, so that a set
 * of wanted kinds and an actual obstacle can be compared with a single &.
 */
#include "protocol/BoardRecords.h"
#include "engine/base/Log.h"

namespace tindlewick::board {

const BoardCoordinates BoardCoordinates::Zero{};
// Its row is below 1, so Within refuses it for every board size.
const BoardCoordinates BoardCoordinates::Invalid{INT32_MIN, INT32_MIN};

// Row first, whereas ToInt2 puts the column first.
std::string BoardCoordinates::ToString() const { return fmt::format("({}, {})", row, column); }

Direction BoardCoordinates::DirectionTo(BoardCoordinates other) const {
    if (*this == other) return Direction::None;
    if (row == other.row) return Direction::Column;
    if (column == other.column) return Direction::Row;
    // From (2, 3) the square (4, 5) is diagonal, two away both ways; (3, 5) is one and two away
    // and gives None.
    return RowDistance(other) == ColumnDistance(other) ? Direction::Diagonal : Direction::None;
}

vec3 BoardCoordinates::DirectionVectorTo(BoardCoordinates other) const {
    // Columns run along x and rows along z. From (1, 0) to (1, 3) away is (3, 0, 0), and the
    // result points back along -x.
    vec3 away(float(other.column - column), 0, float(other.row - row));
    float length = glm::length(away);
    // The same square has length 0, and dividing by it would give NaN.
    return length > 0.00001f ? -(away / length) : vec3(0);
}

std::vector<BoardCoordinates> BoardCoordinates::Adjacent(Adjacency adjacency) const {
    // The order decides which of two equally good squares a search takes.
    static constexpr int around[][2] = {{0, 1}, {0, -1}, {1, 0}, {-1, 0}, {-1, 1}, {1, 1}, {-1, -1}, {1, -1}};
    // The first four steps are orthogonal and the last four diagonal, so each kind is one stretch
    // of the table: 0 to 4, 4 to 8, or all 8.
    int from = adjacency == Adjacency::Diagonal ? 4 : 0, to = adjacency == Adjacency::Orthogonal ? 4 : 8;
    // A number outside the enumeration gives an empty list.
    if (adjacency < Adjacency::Surround || adjacency > Adjacency::Diagonal) to = from;
    std::vector<BoardCoordinates> result;
    for (int i = from; i < to; ++i) result.push_back(*this + BoardCoordinates{around[i][0], around[i][1]});
    return result;
}

bool BoardCoordinates::IsAdjacent(BoardCoordinates other, bool diagonals) const {
    // Without diagonals the square itself does not count, its distance being 0.
    return Distance(other) == 1 || (diagonals && RowDistance(other) == ColumnDistance(other));
}

bool BoardCoordinates::IsBetween(BoardCoordinates start, BoardCoordinates end, Alignment alignment) const {
    const bool isAside = (row < start.row && row < end.row) || (row > start.row && row > end.row);
    if (isAside) return false;    // as most are
    BoardRect box(start, end);
    // The ends themselves are not between.
    if (*this == start || *this == end || !box.InBounds(*this)) return false;
    auto allows = [&](Alignment kind) { return (int(alignment) & int(kind)) != 0; };
    bool inRows = box.min.row < row && row < box.max.row;
    bool inColumns = box.min.column < column && column < box.max.column;

    if (start.row == end.row) return allows(Alignment::Orthogonal) && inColumns;
    if (start.column == end.column) return allows(Alignment::Orthogonal) && inRows;
    // The start is a corner of the box, so equal distances from it put a square on the line:
    // between (1, 1) and (4, 4) lies (2, 2) but not (2, 3).
    if (start.RowDistance(end) == start.ColumnDistance(end))
        return allows(Alignment::Diagonal) && RowDistance(start) == ColumnDistance(start) && inRows && inColumns;
    // For a slanted line everything in the box counts except its corners: from (1, 1) to (3, 4)
    // that takes in (1, 2) but not (1, 4).
    return allows(Alignment::NonOrthogonal) && (inRows || inColumns);
}

// Takes the corners in either order, unlike the constructor with four numbers, which keeps them as
// given.
BoardRect::BoardRect(BoardCoordinates corner, BoardCoordinates opposite)
    : min{std::min(corner.row, opposite.row), std::min(corner.column, opposite.column)},
      max{std::max(corner.row, opposite.row), std::max(corner.column, opposite.column)} {}

DestructibleObstacleBehaviour DestructibleObstacleBehaviour::Damage(int amount) const {
    // The inner max keeps the upper bound from falling below 0, for which std::clamp is undefined.
    // With 3 of 5 hitpoints, 4 damage leaves 0 and -4 gives 5.
    return {maxHitpoints, std::clamp(hitpoints - amount, 0, std::max(maxHitpoints, 0))};
}

bool ObstacleBehaviours::HasBehaviour(ObstacleBehaviourType type) const {
    switch (type) {
    // None has to be set like the others; an obstacle with no behaviour at all does not have it.
    case ObstacleBehaviourType::None: return none.has_value();
    case ObstacleBehaviourType::NonDestructible: return nonDestructible.has_value();
    case ObstacleBehaviourType::Destructible: return destructible.has_value();
    case ObstacleBehaviourType::Positive: return positive.has_value();
    case ObstacleBehaviourType::Negative: return negative.has_value();
    case ObstacleBehaviourType::Explosive: return explosive.has_value();
    case ObstacleBehaviourType::CapturePointCenter: return capturePointCenter.has_value();
    }
    logError("Unknown ObstacleBehaviourType {}", int(type));
    return false;
}

int ToMask(const std::vector<ObstacleBehaviourType>& types) {
    int mask = 0;
    // Destructible (2) and Explosive (5) give 4 + 32 = 36. Duplicates change nothing, and None
    // sets bit 0, so its mask is 1 and not 0.
    for (auto type : types) mask |= 1 << int(type);
    return mask;
}

int ToMask(const ObstacleBehaviours& behaviours) {
    int mask = 0;
    // Walks the declared enumerators, so a new behaviour also needs its case in HasBehaviour, or
    // it is logged there and its bit stays off.
    for (auto& one : enumeratorsOf<ObstacleBehaviourType>().declared)
        if (behaviours.HasBehaviour(ObstacleBehaviourType(one.value))) mask |= 1 << one.value;
    return mask;
}

// Only the lists are empty; the board still has rows 1 to 13 and columns 0 to 12 to play on.
Layout Layout::Empty() { return {.arena = "Vedurev", .boardSize = {13, 13}}; }

std::vector<BoardCoordinates> Layout::GetZone(Player player) const {
    std::vector<BoardCoordinates> squares;
    // Squares keep the order of zones, and one listed twice comes out twice.
    for (auto& zone : zones)
        if (zone.player == player) squares.push_back(zone.coordinates);
    return squares;
}

}
