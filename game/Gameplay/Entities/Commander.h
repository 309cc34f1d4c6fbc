#pragma once

#include "game/Gameplay/Entities/Pawn.h"

namespace tindlewick::entities {

/// The one whom each side has to protect. It stands before its side's tent and never leaves.
class Commander : public Component {
public:
    Pawn* pawn() const { return find<Pawn>(); }
    wire::CommanderType type() const { return _type; }

private:
    wire::CommanderType _type{};
    FIELDS(_type)
};

}
