#pragma once

#include "game/Board/Tile.h"

namespace tindlewick::entities {
class CapturePoint;
class Commander;
class Ghost;
}

// What stands where on the board. Nothing is kept: every question reads the board as it is now. What isn't there is
// none, and left out of lists. The fallen don't count, although they still lie there.
namespace tindlewick::board {

class Board;
using entities::Pawn;
using Coordinates = std::vector<BoardCoordinates>;

struct PawnView {
    const Board& board;
    std::vector<Pawn*> All() const;
    Pawn* Get(const Guid& id) const;
    Pawn* At(BoardCoordinates coordinates) const;
    std::vector<Pawn*> At(const Coordinates& coordinates) const;
    std::vector<Pawn*> For(Player player) const;
    std::vector<Pawn*> Where(Player player, wire::PawnType type) const;
    Pawn* First(Player player, wire::PawnType type) const;
    Pawn* Commander(Player player) const;
    Pawn* Selected() const;
    Pawn* Targeted() const;
    static bool IsValid(const Pawn* pawn);
};

struct GhostView {
    const Board& board;
    std::vector<entities::Ghost*> All() const;
    entities::Ghost* Get(const Guid& id) const;
    entities::Ghost* At(BoardCoordinates coordinates) const;
    std::vector<entities::Ghost*> Where(Player player) const;
};

struct CommanderView {
    const Board& board;
    std::vector<entities::Commander*> All() const;
    entities::Commander* For(Player player) const;    ///< also a fallen one
    entities::Commander* At(BoardCoordinates coordinates) const;
};

struct ObstacleView {
    const Board& board;
    std::vector<entities::Obstacle*> All() const;
    entities::Obstacle* Get(const Guid& id) const;    ///< those that stand on a tile
    entities::Obstacle* At(BoardCoordinates coordinates) const;
    std::vector<entities::Obstacle*> At(const Coordinates& coordinates) const;
    entities::Obstacle* Selected() const;
    entities::Obstacle* Targeted() const;
    static bool IsValid(const entities::Obstacle* obstacle);
};

struct CapturePointView {
    const Board& board;
    std::vector<entities::CapturePoint*> All() const;
    entities::CapturePoint* At(BoardCoordinates coordinates) const;
    std::vector<entities::CapturePoint*> CapturedBy(Player player) const;
};

struct TileView {
    const Board& board;
    std::vector<Tile*> All() const;
    Tile* At(BoardCoordinates coordinates) const;
    std::vector<Tile*> At(const Coordinates& coordinates) const;    ///< squares without a tile are left out
};

}
