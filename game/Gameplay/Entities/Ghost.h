#pragma once

#include "engine/scene/Component.h"
#include "game/Core/Communication/Types/Match.h"

namespace tindlewick::board {
class Tile;
}

namespace tindlewick::entities {

class Attributes;
class Pawn;

/// A see-through copy of a pawn: where it will stand once it is placed, or where a planned move ends. The ghost's
/// object carries this beside its Pawn.
class Ghost : public Component {
public:
    Pawn* pawn() const;
    board::Tile* tile() const;
    board::BoardCoordinates coordinates() const;
    Guid id() const;
    wire::PawnType type() const;
    wire::Player player() const;

    void Colorize(Color color1, Color color2);
    Promise<> FadeIn();
    Promise<> FadeOut();
    void Destroy();
};

}
