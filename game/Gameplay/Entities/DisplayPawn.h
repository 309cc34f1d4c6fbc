#pragma once

#include "game/Core/Communication/Types/Match.h"
#include "game/Gameplay/Entities/Animations/AnimationController.h"

namespace tindlewick::entities {

/// A pawn as it is shown without a match: on the stage behind the hub, and in the previews of its screens.
class DisplayPawn : public Component {
public:
    wire::PawnType type() const { return _type; }
    animations::AnimationController& animations() const { return *find<animations::AnimationController>(); }
    void Equip(items::NftType weapon);    ///< shows its skin

private:
    wire::PawnType _type = wire::PawnType::None;
    FIELDS(_type)
};

}
