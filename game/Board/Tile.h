#pragma once

#include "engine/scene/Component.h"
#include "protocol/BoardRecords.h"

namespace tindlewick::match {
class MatchSubsystem;
}
namespace tindlewick::entities {
class Obstacle;
class Pawn;
}

namespace tindlewick::board {

class TileLook;

/// One square: it knows who stands on it, and shows what the square means to the one who plays.
class Tile : public Component {
public:
    void Setup(BoardCoordinates coordinates) { _coordinates = coordinates; }
    BoardCoordinates coordinates() const { return _coordinates; }
    int row() const { return _coordinates.row; }
    int column() const { return _coordinates.column; }

    // ---- who stands here, in the order of arrival
    void AddOccupant(Ref<SceneObject> occupant);    ///< the match's events tell of it
    void RemoveOccupant(Ref<SceneObject> occupant);
    template <class T> T* GetFirstOccupant() const {
        for (auto& occupant : _occupants)
            if (auto* found = occupant ? occupant->template find<T>() : nullptr) return found;
        return nullptr;
    }
    template <class T> bool HasOccupant() const { return GetFirstOccupant<T>(); }
    entities::Obstacle* obstacle() const;
    entities::Pawn* pawn() const;    ///< the last that came; a ghost is none
    std::vector<entities::Pawn*> pawns() const;
    entities::Pawn* ghost() const;
    std::vector<entities::Pawn*> ghosts() const;

    TileLook& look() const { return *_look; }

private:
    void tell(const Ref<SceneObject>& occupant, bool added);
    std::vector<entities::Pawn*> pawnsThat(bool areGhosts) const;

    Asset<match::MatchSubsystem> _matchSubsystem;
    Ref<TileLook> _look;
    FIELDS(_matchSubsystem, _look)

    BoardCoordinates _coordinates;
    std::vector<Ref<SceneObject>> _occupants;
};

}
