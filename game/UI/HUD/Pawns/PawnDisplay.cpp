#include "game/UI/HUD/Pawns/PawnDisplay.h"

#include "game/Core/Match/Match.h"
#include "game/Gameplay/Entities/Pawn.h"

namespace tindlewick::hud {

COMPONENT(PawnDisplay, Panel)

void PawnDisplay::show(const wire::GameplayPawn& pawn, const items::IAttributeHolder& attributes) {
    _id = pawn.id;
    _hero->Init(pawn, false, {.heroIsFriendly = pawn.player == match().player(), .showLevelUp = false});
    _attributes->InitControls(attributes);
}

void PawnDisplay::Init(entities::Pawn& pawn) {
    show(*pawn.ref(), pawn.attributes());
    _healthbar->Init(pawn);
    _skills->Init(&pawn);
}

void PawnDisplay::Init(const wire::GameplayPawn& pawn) {
    show(pawn, items::PawnAttributes::From(pawn));
    _healthbar->Init(match().player(), pawn.maxHitpoints, pawn.maxHitpoints);
    _skills->Init(nullptr);
}

}
