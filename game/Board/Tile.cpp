/*
 * Keeps the list of what stands on a square and tells the match's events of arrivals and leavings.
 * Adding and removing change the list first and then call tell, so a listener that asks the tile
 * sees the new state. The queries search the list anew on each call, pass over references that
 * have gone empty, and part ghosts from other pawns by isGhost.
 */
#include "game/Board/Tile.h"

#include "game/Board/Entities/Ghost.h"
#include "game/Board/Entities/Obstacle.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Board/TileLook.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::board {

COMPONENT(Tile, Component)

void Tile::AddOccupant(Ref<SceneObject> occupant) {
    if (!occupant) return;
    // One already listed keeps its old place, so the order stays that of first arrival. The events
    // go out all the same.
    if (std::ranges::find(_occupants, occupant) == _occupants.end()) _occupants.push_back(occupant);
    tell(occupant, true);
}

void Tile::RemoveOccupant(Ref<SceneObject> occupant) {
    if (!occupant) return;
    // References that have gone empty are dropped along with the one that leaves.
    std::erase_if(_occupants, [&](auto& one) { return !one || one == occupant; });
    tell(occupant, false);
}

void Tile::tell(const Ref<SceneObject>& occupant, bool added) {
    Ref match = _matchSubsystem->match();
    if (!match) return;
    auto& tiles = match->events().Tiles;
    (added ? tiles.OnOccupantAdded : tiles.OnOccupantRemoved)(this, occupant);
    auto* pawn = occupant ? occupant->find<entities::Pawn>() : nullptr;
    // The listeners called above may have ended the match or removed the occupant, so both are
    // tested again before tiles is used further.
    if (!pawn || !match) return;
    if (pawn->isGhost()) (added ? tiles.OnGhostAdded : tiles.OnGhostRemoved)(this, pawn->find<entities::Ghost>());
    else (added ? tiles.OnPawnAdded : tiles.OnPawnRemoved)(this, pawn);
}

std::vector<entities::Pawn*> Tile::pawnsThat(bool areGhosts) const {
    std::vector<entities::Pawn*> found;
    for (auto& occupant : _occupants)
        if (auto* pawn = occupant ? occupant->find<entities::Pawn>() : nullptr; pawn && pawn->isGhost() == areGhosts)
            found.push_back(pawn);
    return found;
}

/// Asked many times a second: it makes no list.
static entities::Pawn* lastOf(const std::vector<Ref<SceneObject>>& occupants, bool isGhost) {
    for (auto& occupant : std::views::reverse(occupants))
        if (auto* pawn = occupant ? occupant->find<entities::Pawn>() : nullptr; pawn && pawn->isGhost() == isGhost)
            return pawn;
    return nullptr;
}

entities::Obstacle* Tile::obstacle() const { return GetFirstOccupant<entities::Obstacle>(); }
// Searched from the end: if A came and then B, pawn() gives B, while pawns() lists A, B.
entities::Pawn* Tile::pawn() const { return lastOf(_occupants, false); }
std::vector<entities::Pawn*> Tile::pawns() const { return pawnsThat(false); }
entities::Pawn* Tile::ghost() const { return lastOf(_occupants, true); }
std::vector<entities::Pawn*> Tile::ghosts() const { return pawnsThat(true); }

}
