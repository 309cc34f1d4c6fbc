#pragma once

#include "engine/base/Guid.h"
#include "engine/base/Values.h"
#include "protocol/Protocol.h"

// The squares of the board and what stands on it from the start. The playing area of a board covers the rows 1 to its
// size and the columns from 0; rows 0 and size + 1 belong to the commanders.
namespace tindlewick::board {

using wire::Player;

ENUM(Direction, std::int32_t, None = 0, Row, Column, Diagonal)
ENUM(Adjacency, std::int32_t, Surround = 0, Orthogonal, Diagonal)
ENUM(Alignment, std::int32_t, None = 0, Orthogonal = 1, Diagonal = 2, NonOrthogonal = 4, All = 7)

struct BoardCoordinates {
    std::int32_t row = 0, column = 0;
    FIELDS(row, column)

    static const BoardCoordinates Zero, Invalid;    ///< the second stands for no square
    static BoardCoordinates From(glm::ivec2 v) { return {v.y, v.x}; }
    glm::ivec2 ToInt2() const { return {column, row}; }
    std::string ToString() const;

    template <class F> BoardCoordinates Map(F&& mapping) const {
        auto first = mapping(row);
        return {first, mapping(column)};
    }
    template <class F> BoardCoordinates MapRow(F&& mapping) const { return {mapping(row), column}; }
    template <class F> BoardCoordinates MapColumn(F&& mapping) const { return {row, mapping(column)}; }
    BoardCoordinates AddRows(int amount) const { return {row + amount, column}; }
    BoardCoordinates RemoveRows(int amount) const { return {row - amount, column}; }
    BoardCoordinates AddColumns(int amount) const { return {row, column + amount}; }
    BoardCoordinates RemoveColumns(int amount) const { return {row, column - amount}; }

    int Distance(BoardCoordinates other) const { return RowDistance(other) + ColumnDistance(other); }
    BoardCoordinates DiscreteDistance(BoardCoordinates other) const {
        return {RowDistance(other), ColumnDistance(other)};
    }
    int RowDistance(BoardCoordinates other) const { return distance(row, other.row); }
    int ColumnDistance(BoardCoordinates other) const { return distance(column, other.column); }
    BoardCoordinates DisplacementTo(BoardCoordinates target) const { return *this - target; }
    int RowsTo(BoardCoordinates target) const { return (*this - target).row; }
    int ColumnsTo(BoardCoordinates target) const { return (*this - target).column; }

    /// Which index changes on the way there: along a row it is the column.
    Direction DirectionTo(BoardCoordinates other) const;
    /// Points from the other square back to this one, in the plane of the board.
    vec3 DirectionVectorTo(BoardCoordinates other) const;

    std::vector<BoardCoordinates> Adjacent(Adjacency adjacency) const;    ///< also squares outside the board
    /// With diagonals any square on a diagonal through this one counts, this one too.
    bool IsAdjacent(BoardCoordinates other, bool diagonals) const;
    bool Within(BoardCoordinates boardSize) const {
        return row >= 1 && row <= boardSize.row && column >= 0 && column < boardSize.column;
    }
    bool IsBetween(BoardCoordinates start, BoardCoordinates end, Alignment alignment) const;

    friend bool operator==(const BoardCoordinates&, const BoardCoordinates&) = default;
    friend BoardCoordinates operator+(BoardCoordinates a, BoardCoordinates b) {
        return {wrapped(std::int64_t(a.row) + b.row), wrapped(std::int64_t(a.column) + b.column)};
    }
    friend BoardCoordinates operator-(BoardCoordinates a, BoardCoordinates b) {
        return {wrapped(std::int64_t(a.row) - b.row), wrapped(std::int64_t(a.column) - b.column)};
    }
    friend BoardCoordinates operator*(BoardCoordinates a, int factor) { return {a.row * factor, a.column * factor}; }
    friend BoardCoordinates operator/(BoardCoordinates a, int divisor) { return {a.row / divisor, a.column / divisor}; }

private:
    // A pawn without a tile, and a message from outside, can name any numbers.
    static std::int32_t wrapped(std::int64_t value) { return std::int32_t(std::uint32_t(value)); }
    static int distance(std::int64_t a, std::int64_t b) {
        return int(std::min<std::int64_t>(std::abs(a - b), INT32_MAX / 2));    // two of them can be added
    }
};

struct BoardRect {
    BoardCoordinates min, max;    ///< both inside
    BoardRect(int minRow, int maxRow, int minColumn, int maxColumn) : min{minRow, minColumn}, max{maxRow, maxColumn} {}
    BoardRect(BoardCoordinates corner, BoardCoordinates opposite);
    bool InBounds(BoardCoordinates c) const {
        return c.row >= min.row && c.row <= max.row && c.column >= min.column && c.column <= max.column;
    }
};

// Squares numbered row by row; size is the number of columns.
inline BoardCoordinates GetCoordinatesFromIndex(int index, int size) { return {index / size, index % size}; }
inline int GetIndexFromCoordinates(BoardCoordinates c, int size) { return c.column + size * c.row; }

// ---- the layout of a match ---------------------------------------------------------------------------------------
struct Zone {
    BoardCoordinates coordinates;
    Player player{};
    FIELDS(coordinates, player)
};

struct CapturePoint {
    Guid id;
    std::vector<BoardCoordinates> zone;
    Player capturedBy{};
    FIELDS(id, (zone, as("coordinates")), capturedBy)

    std::optional<BoardCoordinates> coordinates() const {
        return zone.size() == 1 ? std::optional(zone[0]) : std::nullopt;
    }
    bool isMulti() const { return zone.size() > 1; }
};

ENUM(ObstacleBehaviourType, std::int32_t,
     None = 0, NonDestructible, Destructible, Positive, Negative, Explosive, CapturePointCenter)
ENUM(ObstacleExplosiveType, std::int32_t, None = 0, X, Cross, Circle)

struct EmptyObstacleBehaviour {
    FIELDS()
};
struct DestructibleObstacleBehaviour {
    std::int32_t maxHitpoints = 0, hitpoints = 0;
    FIELDS(maxHitpoints, hitpoints)
    bool destroyed() const { return hitpoints < 1; }
    DestructibleObstacleBehaviour Damage(int amount) const;    ///< a negative amount heals
};
struct ExplosiveObstacleBehaviour {
    ObstacleExplosiveType type{};
    FIELDS(type)
};
struct CapturePointCenterObstacleBehaviour {
    Guid capturePointId;
    FIELDS(capturePointId)
};

/// What an obstacle does, in any combination.
struct ObstacleBehaviours {
    std::optional<EmptyObstacleBehaviour> none;
    std::optional<DestructibleObstacleBehaviour> destructible;
    std::optional<ExplosiveObstacleBehaviour> explosive;
    std::optional<CapturePointCenterObstacleBehaviour> capturePointCenter;
    std::optional<EmptyObstacleBehaviour> negative, positive, nonDestructible;
    FIELDS((none, as("None")), (destructible, as("Destructible")), (explosive, as("Explosive")),
           (capturePointCenter, as("CapturePointCenter")), (negative, as("Negative")), (positive, as("Positive")),
           (nonDestructible, as("NonDestructible")))
    bool HasBehaviour(ObstacleBehaviourType type) const;
};

struct Obstacle {
    Guid id;
    BoardCoordinates coordinates;
    ObstacleBehaviours behaviours;
    FIELDS(id, coordinates, behaviours)
    bool HasBehaviour(ObstacleBehaviourType type) const { return behaviours.HasBehaviour(type); }
    friend bool operator==(const Obstacle& a, const Obstacle& b) { return a.id == b.id; }
};

/// A bit for each behaviour, by its number.
int ToMask(const std::vector<ObstacleBehaviourType>& types);
int ToMask(const ObstacleBehaviours& behaviours);

struct Layout {
    std::string arena;    ///< the name of a level
    BoardCoordinates boardSize;
    std::vector<Zone> zones;
    std::vector<Obstacle> obstacles;
    std::vector<CapturePoint> capturePoints;
    FIELDS(arena, boardSize, zones, obstacles, capturePoints)

    static Layout Empty();
    std::vector<BoardCoordinates> GetZone(Player player) const;
};

}

template <> struct std::hash<tindlewick::board::BoardCoordinates> {
    std::size_t operator()(tindlewick::board::BoardCoordinates c) const noexcept {
        return std::size_t(std::uint32_t(c.column) ^ std::uint32_t(c.row) * 397u);
    }
};
template <> struct std::hash<tindlewick::board::Obstacle> {
    std::size_t operator()(const tindlewick::board::Obstacle& o) const noexcept {
        return std::hash<tindlewick::Guid>{}(o.id);
    }
};
