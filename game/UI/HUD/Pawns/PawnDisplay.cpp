#include "game/UI/HUD/Pawns/PawnDisplay.h"

#include "game/Core/Match/Match.h"
#include "game/Gameplay/Entities/Pawn.h"
#include "game/UI/Match/Amounts.h"

namespace tindlewick::hud {

COMPONENT(PawnAttributes, Component)
COMPONENT(PawnDisplay, Panel)

void PawnAttributes::InitControls(const items::IAttributeHolder& holder) {
    for (auto& [attribute, label] : _values) {
        auto value = holder.GetAttributeValue(attribute);
        bool isShare = items::GetAttributeType(attribute) == items::AttributeType::Percentage;
        label->setText(isShare ? culture().format(value.fine, "0.#") + "%" : grouped(value.whole));
    }
}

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
