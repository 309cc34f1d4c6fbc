#pragma once

#include "engine/widgets/Image.h"
#include "game/Kit/Sides/MatchWidget.h"
#include "protocol/Protocol.h"

namespace tindlewick::entities {
class Pawn;
}

namespace tindlewick::hud {

/// The picture of a pawn's class on a plate in the colour of its side, wherever somebody puts one.
class PawnPortrait : public MatchWidget {
public:
    void Init(Ref<entities::Pawn> pawn);
    void Init(wire::Player player, wire::PawnType type);    ///< one that isn't on the board

private:
    void Follow(match::EventBus& events) override;

    Ref<Image> _background, _portrait;
    Map<wire::PawnType, Sprite> _portraits;
    Sprite _playerBackground, _opponentBackground;
    FIELDS(_background, _portrait, _portraits, _playerBackground, _opponentBackground)

    Ref<entities::Pawn> _pawn;
};

}
