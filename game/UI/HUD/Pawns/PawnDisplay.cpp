/*
 * Fills the panel of one pawn and handles the presses on it. Both Init methods go through show,
 * which sets the parts they have in common; the one for a pawn on the board ties the bar, effects
 * and skills to it, the other shows plain data. _id tells which pawn the panel stands for, and a
 * change of it closes the equipment. OpenEquipment and CloseEquipment lock each other out while
 * the cards move.
 */
#include "game/UI/HUD/Pawns/PawnDisplay.h"

#include "game/Board/Board.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Core/Match/Match.h"

namespace tindlewick::hud {

COMPONENT(PawnDisplay, Panel)

void PawnDisplay::Created() {
    Panel::Created();
    _hero->OnHeroClicked.add(this, [this](auto&) {
        if (auto* friendly = offered()) friendly->Select();
        else OpenEquipment().forget();
    });
    _inputSubsystem->UI().OnClickOrTap.add(this, &PawnDisplay::CloseEquipment);
    _attributes->OnAttributeClicked.add(this, [](const Ref<items::AttributeController>& row) {
        const auto area = row->rect().onScreen();
        cards::Explain(row->attribute(), {area.middle().x, area.y});
    });
    _statusEffects->OnClicked.add(this, [this](wire::StatusEffectType type, vec2 position) {
        // The chip without a type of its own gets its title and text from this panel's fields.
        if (type != wire::StatusEffectType::None) cards::Explain(type, position);
        else cards::Explain(_struckTitle.GetValue(), _struckText.GetValue(), position);
    });
}

/// One of his own whom the player aims at, as with a healing: he may want to play him instead.
entities::Pawn* PawnDisplay::offered() const {
    auto* pawn = board() ? board()->views().Pawns.Get(_id) : nullptr;
    const bool isFree =
        match().isInPlayingPhase() && match().isPlayerTurn() && match().type() != match::MatchType::Tutorial;
    return isFree && pawn && pawn->isPlayerOwned() && pawn->targeted() && !pawn->selected() ? pawn : nullptr;
}

// A press that comes while the cards still move turns nothing around.
Task<> PawnDisplay::OpenEquipment() {
    co_await scope.join();
    // The press on the card that opens the equipment can also arrive as a click anywhere, which
    // calls CloseEquipment. The token taken below makes that call return.
    if (_closingEquipment || _equipment->isVisible()) co_return;
    auto opening = _openingEquipment.take();
    co_await _equipment->Show(false);
}
Task<> PawnDisplay::CloseEquipment() {
    co_await scope.join();
    if (_openingEquipment || !_equipment->isVisible()) co_return;
    auto closing = _closingEquipment.take();
    co_await _equipment->Hide(false);
}

void PawnDisplay::show(const wire::GameplayPawn& pawn, const items::IAttributeHolder& attributes) {
    // exchange stores the new id and compares the old one: showing the same pawn again leaves its
    // equipment open, another pawn closes it.
    if (std::exchange(_id, pawn.id) != pawn.id && _equipment->isVisible()) _equipment->Hide(true).forget();
    // Moves a pawn from one edge to the other, as when one that was aimed at is chosen next.
    if (_other && _other->id() == pawn.id) _other->Hide(true).forget();
    _hero->Init(pawn, false, {.heroIsFriendly = pawn.player == match().player(), .showLevelUp = false});
    _attributes->InitControls(attributes);
    _allAttributes->InitControls(attributes);
    _equipment->Init(pawn);
}

void PawnDisplay::Fold(bool folded) {
    // A panel without a brief form ignores folding, so isFolded stays false for it.
    if (!_brief) return;
    _isFolded = folded;
    _brief->setActive(folded);
    for (auto& detail : _details) detail->setActive(!folded);
}

void PawnDisplay::Init(entities::Pawn& pawn) {
    // Only a new pawn or a reopened panel gets the default, folded for an opponent. A refresh of
    // the visible one keeps what the player chose by Turn.
    if (_id != pawn.id() || !isVisible()) Fold(pawn.isOpponentOwned());
    show(*pawn.ref(), pawn.attributes());
    _healthbar->Init(pawn);
    if (_briefHealthbar) _briefHealthbar->Init(pawn);
    _statusEffects->Init(pawn);
    _statusEffects->Show(true);
    _statusEffects->find<OpacityGroup>()->setTakesPointer(
        true);    // here, unlike over the board, its chips are pressed
    _skills->Init(&pawn);
}

void PawnDisplay::Init(const wire::GameplayPawn& pawn) {
    Fold(false);
    show(pawn, items::PawnAttributes::From(pawn));
    // Not on the board yet, so it counts as unhurt: with a maximum of 30 the bar is full and reads
    // 30 of 30.
    _healthbar->Init(match().player(), pawn.maxHitpoints, pawn.maxHitpoints);
    _statusEffects->Clear();
    _skills->Init(pawn);
}

}
