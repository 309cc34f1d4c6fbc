/*
 * Answers questions about who and what stands on the board by walking its tiles, obstacles and
 * capture points anew each time. Most lists are made by the helper some, which keeps the order of
 * its source and drops null answers; narrower questions filter the wider lists, and single answers
 * are often the first of such a list. The IsValid checks of pawns and obstacles leave out the
 * killed and the destroyed, but not every method goes through them. The pointers belong to the
 * board, so they should be asked for again rather than kept.
 */
#include "game/Board/Views.h"

#include "game/Board/Board.h"
#include "game/Board/Entities/CapturePoint.h"
#include "game/Board/Entities/Commander.h"
#include "game/Board/Entities/Destructible.h"
#include "game/Board/Entities/Ghost.h"
#include "game/Board/Entities/Obstacle.h"
#include "game/Board/Entities/Pawn.h"

namespace tindlewick::board {

namespace {

/// What there is of the answers, in their order.
template <class From, class F> auto some(const From& from, F get) {
    // The getter must return a pointer, since null is what marks an element to leave out. The
    // source may be a temporary list, because only the pointers are copied out of it.
    std::vector<std::invoke_result_t<F, decltype(*from.begin())>> found;
    for (auto& one : from)
        if (auto* got = get(one)) found.push_back(got);
    return found;
}
template <class T> T* first(const std::vector<T*>& all) { return all.empty() ? nullptr : all.front(); }
bool isAmong(const Coordinates& all, BoardCoordinates one) { return std::ranges::find(all, one) != all.end(); }

}

// ---- pawns ----------------------------------------------------------------------------------------------------------
bool PawnView::IsValid(const Pawn* pawn) { return pawn && !pawn->attributes().killed(); }

// Asks each tile for its one pawn(), so the order is that of the board's tiles.
std::vector<Pawn*> PawnView::All() const {
    return some(board.tiles(), [](auto& tile) {
        auto* pawn = tile ? tile->pawn() : nullptr;
        return IsValid(pawn) ? pawn : nullptr;
    });
}
// Searches all pawns() of a tile, not just the one that pawn() gives, so it can find somebody whom
// All doesn't list. A killed pawn with that id is passed over and the search goes on.
Pawn* PawnView::Get(const Guid& id) const {
    for (auto& tile : board.tiles())
        if (tile)
            for (auto* pawn : tile->pawns())
                if (IsValid(pawn) && pawn->id() == id) return pawn;
    return nullptr;
}
Pawn* PawnView::At(BoardCoordinates coordinates) const {
    auto* tile = board.GetTile(coordinates);
    auto* pawn = tile ? tile->pawn() : nullptr;
    return IsValid(pawn) ? pawn : nullptr;
}
// Answers follow the order of the squares asked for, not that of the board, and a square given
// twice yields its pawn twice. Empty squares leave no gap, so indices of the two lists needn't
// match.
std::vector<Pawn*> PawnView::At(const Coordinates& coordinates) const {
    return some(coordinates, [this](auto& one) { return At(one); });
}
std::vector<Pawn*> PawnView::For(Player player) const {
    return some(All(), [&](Pawn* pawn) { return pawn->player() == player ? pawn : nullptr; });
}
std::vector<Pawn*> PawnView::Where(Player player, wire::PawnType type) const {
    return some(For(player), [&](Pawn* pawn) { return pawn->type() == type ? pawn : nullptr; });
}
// Where several pawns match, the one on the earliest tile wins.
Pawn* PawnView::First(Player player, wire::PawnType type) const { return first(Where(player, type)); }
// The search ends at the player's first commander even if he is killed, and then gives null.
// CommanderView::For returns him in that case.
Pawn* PawnView::Commander(Player player) const {
    for (auto& tile : board.tiles())
        if (auto* pawn = tile ? tile->pawn() : nullptr; pawn && pawn->commander() && pawn->player() == player)
            return IsValid(pawn) ? pawn : nullptr;
    return nullptr;
}
// The board's own choice is passed on as it is, null included, without the IsValid check.
Pawn* PawnView::Selected() const { return board.selectedPawn.get(); }
Pawn* PawnView::Targeted() const { return board.targetedPawn.get(); }

// ---- ghosts ---------------------------------------------------------------------------------------------------------
std::vector<entities::Ghost*> GhostView::All() const {
    // A tile holds the ghost as a more general object, so its Ghost component has to be looked up;
    // one without it is left out.
    return some(board.tiles(), [](auto& tile) {
        auto* ghost = tile ? tile->ghost() : nullptr;
        return ghost ? ghost->template find<entities::Ghost>() : nullptr;
    });
}
entities::Ghost* GhostView::Get(const Guid& id) const {
    return first(some(All(), [&](entities::Ghost* ghost) { return ghost->id() == id ? ghost : nullptr; }));
}
entities::Ghost* GhostView::At(BoardCoordinates coordinates) const {
    auto* tile = board.GetTile(coordinates);
    auto* ghost = tile ? tile->ghost() : nullptr;
    return ghost ? ghost->find<entities::Ghost>() : nullptr;
}
std::vector<entities::Ghost*> GhostView::Where(Player player) const {
    return some(All(), [&](entities::Ghost* ghost) { return ghost->player() == player ? ghost : nullptr; });
}

// ---- commanders -----------------------------------------------------------------------------------------------------
std::vector<entities::Commander*> CommanderView::All() const {
    // Built on PawnView::All, so killed commanders are missing here, while For and At below read
    // the tiles directly and do return them.
    return some(PawnView{board}.All(), [](Pawn* pawn) { return pawn->commander(); });
}
entities::Commander* CommanderView::For(Player player) const {
    for (auto& tile : board.tiles())
        if (auto* pawn = tile ? tile->pawn() : nullptr; pawn && pawn->commander() && pawn->player() == player)
            return pawn->commander();
    return nullptr;
}
// Null for a missing tile, an empty one, or a pawn that is no commander.
entities::Commander* CommanderView::At(BoardCoordinates coordinates) const {
    auto* tile = board.GetTile(coordinates);
    auto* pawn = tile ? tile->pawn() : nullptr;
    return pawn ? pawn->commander() : nullptr;
}

// ---- obstacles ------------------------------------------------------------------------------------------------------
bool ObstacleView::IsValid(const entities::Obstacle* obstacle) {
    // An obstacle without a Destructible part is always valid; one that has it counts until it is
    // destroyed.
    return obstacle && !(obstacle->destructible() && obstacle->destructible()->destroyed());
}

// Reads the board's own list of obstacles, whereas Get goes through the tiles.
std::vector<entities::Obstacle*> ObstacleView::All() const {
    return some(board.obstacles(), [](auto& obstacle) { return IsValid(obstacle.get()) ? obstacle.get() : nullptr; });
}
entities::Obstacle* ObstacleView::Get(const Guid& id) const {
    for (auto& tile : board.tiles())
        if (auto* obstacle = tile ? tile->obstacle() : nullptr; IsValid(obstacle) && obstacle->id() == id)
            return obstacle;
    return nullptr;
}
// The braces make a list of one square, which picks the overload below.
entities::Obstacle* ObstacleView::At(BoardCoordinates coordinates) const { return first(At(Coordinates{coordinates})); }
// Filters the obstacles by their squares, so the result has the board's order, and a square given
// twice doesn't double its obstacle. PawnView::At for a list behaves differently in both.
std::vector<entities::Obstacle*> ObstacleView::At(const Coordinates& coordinates) const {
    return some(All(), [&](entities::Obstacle* obstacle) {
        return isAmong(coordinates, obstacle->coordinates()) ? obstacle : nullptr;
    });
}
entities::Obstacle* ObstacleView::Selected() const { return board.selectedObstacle.get(); }
entities::Obstacle* ObstacleView::Targeted() const { return board.targetedObstacle.get(); }

// ---- capture points -------------------------------------------------------------------------------------------------
std::vector<entities::CapturePoint*> CapturePointView::All() const {
    return some(board.capturePoints(), [](auto& point) { return point.get(); });
}
entities::CapturePoint* CapturePointView::At(BoardCoordinates coordinates) const {
    return first(some(All(), [&](auto* point) { return point->coordinates() == coordinates ? point : nullptr; }));
}
std::vector<entities::CapturePoint*> CapturePointView::CapturedBy(Player player) const {
    // Compares the holder only, so the order is that of the board's capture points.
    return some(All(), [&](auto* point) { return point->capturedBy() == player ? point : nullptr; });
}

// ---- tiles ----------------------------------------------------------------------------------------------------------
std::vector<Tile*> TileView::All() const {
    return some(board.tiles(), [](auto& tile) { return tile.get(); });
}
Tile* TileView::At(BoardCoordinates coordinates) const { return board.GetTile(coordinates); }
// Keeps the order and the duplicates of the squares asked for.
std::vector<Tile*> TileView::At(const Coordinates& coordinates) const {
    return some(coordinates, [this](auto& one) { return board.GetTile(one); });
}

}
