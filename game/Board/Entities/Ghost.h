#pragma once

#include "game/Board/Entities/Ghostable.h"
#include "game/Board/Entities/Pawn.h"

namespace tindlewick::entities {

/// A see-through copy of a pawn: where it will stand once it is placed, or where a planned move ends. The ghost's
/// object carries this beside its Pawn.
class Ghost : public Component {
public:
    static Ghost* From(Pawn* pawn) { return pawn ? pawn->find<Ghost>() : nullptr; }    ///< none for a real one

    Pawn* pawn() const { return find<Pawn>(); }
    board::Tile* tile() const { return pawn()->tile(); }
    board::BoardCoordinates coordinates() const { return pawn()->coordinates(); }
    const Guid& id() const { return pawn()->id(); }    ///< none for that of a planned move
    wire::PawnType type() const { return pawn()->type(); }
    wire::Player player() const { return pawn()->player(); }

    void Colorize(Color color1, Color color2) { find<Ghostable>()->SetColors(color1, color2); }
    Promise<> FadeIn() { return find<Ghostable>()->FadeIn(); }
    Promise<> FadeOut() { return find<Ghostable>()->FadeOut(); }
    void Destroy() { tindlewick::Destroy(&object()); }
};

}
