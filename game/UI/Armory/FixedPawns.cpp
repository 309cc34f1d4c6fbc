/*
 * Runs a row with a set number of places for pawns, each showing either a card or its empty look.
 * The row fills its places in order, then opens the first empty one. Selection goes through the
 * cards, and choosing an empty place deselects the card chosen before.
 */
#include "game/UI/Armory/FixedPawns.h"

namespace tindlewick::armory {

COMPONENT(ArmoryPawnCardSlotController, Component)
COMPONENT(ArmoryFixedPawnsController, ArmoryArmyController)

// ---- a place
void ArmoryPawnCardSlotController::show(bool isEmpty) {
    _isEmpty = isEmpty;
    // Ends the listening of an earlier Init, or a place filled twice would report a selection
    // twice. Init must therefore call this before it listens again.
    _listening.end();
    SetActiveSafe(&_pawnCard->object(), !isEmpty);
    SetActiveSafe(_emptyContainer, isEmpty);
}

void ArmoryPawnCardSlotController::Init(const std::optional<ArmoryPawn>& pawn) {
    show(!pawn);
    object().setActive(true);
    // The hidden card gets the empty pawn too, so it doesn't hold on to an earlier one.
    _pawnCard->Init(pawn.value_or(wire::EmptyArmoryPawn()));
    _listening.atEnd(_pawnCard->OnSelected.add(this, [this](auto& chosen, auto&) { OnCardSelected(chosen); }));
}

void ArmoryPawnCardSlotController::Clear() {
    _pawnCard->Deselect();
    show(true);
}

// ---- the row
void ArmoryFixedPawnsController::Init(const std::vector<ArmoryPawn>& fixedArmoryPawns) {
    // The shorter list decides: of five pawns for three places, the last two are not shown.
    for (std::size_t i = 0; i < std::min(fixedArmoryPawns.size(), _fixedPawnCardSlots.size()); ++i)
        _fixedPawnCardSlots[i]->Init(fixedArmoryPawns[i]);
    InitFirstEmpty();
}

void ArmoryFixedPawnsController::InitFirstEmpty() {
    if (auto* slot = GetFirstEmptySlot()) slot->Init({});
}

Task<> ArmoryFixedPawnsController::ActivateFirst() {
    co_await scope.join();
    co_await NextFrame();    // the cards have their toggles by then
    if (_fixedPawnCardSlots.empty()) co_return;
    auto& slot = *_fixedPawnCardSlots.front();
    // An empty place has no pawn to select, and neither has a card that holds the empty pawn.
    if (slot.isEmpty() || wire::IsEmptyArmoryPawn(slot.pawnCard().armoryPawn())) slot.HandleEmptySelected();
    else slot.pawnCard().Select();
}

Task<> ArmoryFixedPawnsController::ActivateCard(std::optional<ArmoryPawn> pawn) {
    co_await scope.join();
    co_await NextFrame();
    if (!pawn) co_return;
    // isEmpty is asked first because Clear hides the card but leaves its pawn in it.
    if (auto* slot = First([&](auto& slot) { return !slot.isEmpty() && slot.pawnCard().armoryPawn().id == pawn->id; }))
        slot->pawnCard().Select();
}

void ArmoryFixedPawnsController::HandleEmptySelected(const Ref<Slot>&) {
    if (auto* selected = GetSelectedSlot()) selected->pawnCard().Deselect();
}

}
