#pragma once

#include "engine/motion/Timeline.h"
#include "protocol/NftType.h"
#include "protocol/Protocol.h"

namespace tindlewick::entities {
class DisplayPawn;
}

namespace tindlewick::scenes {

/// A short film of one class: its pawn alone, armed, and striking as the timeline beside this says.
class PawnCinematic : public Component {
public:
    Task<> Play(wire::PawnType type);    ///< nothing while one plays, or where nobody stands for the class
    void ToActionStance();
    void ToIdleStance();
    void Attack();
    void DisablePawns();
    bool isPlaying() const { return _isPlaying; }

private:
    Task<> Start() override;
    entities::DisplayPawn* staged() const;    ///< who follows the film: no commander

    Map<wire::PawnType, Ref<entities::DisplayPawn>> _pawns;
    Map<wire::PawnType, items::NftType> _weaponTypes;
    Map<wire::PawnType, Ref<SceneObject>> _targets;
    FIELDS(_pawns, _weaponTypes, _targets)
    OPERATIONS(ToActionStance, ToIdleStance, Attack, DisablePawns)
    Ref<entities::DisplayPawn> _pawn;
    bool _isPlaying = false;
};

}
