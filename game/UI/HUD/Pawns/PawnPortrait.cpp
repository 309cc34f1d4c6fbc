#include "game/UI/HUD/Pawns/PawnPortrait.h"

#include "game/Board/Entities/Pawn.h"
#include "game/Core/Match/Match.h"

namespace tindlewick::hud {

COMPONENT(PawnPortrait, MatchWidget)

// At one device whoever looks changes with the turn, and so does the side that is his.
void PawnPortrait::Follow(match::EventBus& events) {
    events.Gameplay.OnTurnChanged.add(this, [this] { Init(_pawn); });
}

void PawnPortrait::Init(Ref<entities::Pawn> pawn) {
    if (!pawn) return;
    Init(pawn->player(), pawn->type());
    _pawn = pawn;
}

void PawnPortrait::Init(wire::Player player, wire::PawnType type) {
    _pawn = nullptr;
    _background->setSprite(player == match().player() ? _playerBackground : _opponentBackground);
    if (auto* portrait = _portraits.find(type)) _portrait->setSprite(*portrait);
}

}
