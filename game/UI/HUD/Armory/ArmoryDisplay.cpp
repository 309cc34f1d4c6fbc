#include "game/UI/HUD/Armory/ArmoryDisplay.h"

#include "engine/base/Screen.h"
#include "engine/widgets/Interface.h"
#include "game/Core/Match/Command.h"
#include "game/Kit/Sides/Sides.h"
#include "game/UI/HUD/Pawns/PawnDisplay.h"

namespace tindlewick::hud {

COMPONENT(ArmoryDisplay, Panel)
COMPONENT(AutoPlaceButton, MatchWidget)

void ArmoryDisplay::Created() {
    Panel::Created();
    _pawnList->OnPawnSelected.add(this, &ArmoryDisplay::HandlePawnSelected);
    _pawnList->OnPawnDeselected.add(this, &ArmoryDisplay::HandlePawnDeselected);
    _inputSubsystem->UI().OnPoint.add(this, &ArmoryDisplay::HandlePoint);
}

void ArmoryDisplay::Follow(match::EventBus& events) {
    events.Gameplay.OnTurnChanged.add(this, &ArmoryDisplay::HandleTurnChanged);
    // Those placed last may be summoned a moment after the turn has changed.
    events.Commands.OnCommandPlanned.add(this, [this](const Ref<commands::ICommand>& command) {
        if (dynamic_cast<const commands::Command<wire::SummonResponse>*>(command.get())) HandleTurnChanged().forget();
    });
    HandleTurnChanged().forget();
}

// What a finger began in the list doesn't move the board once it leaves it.
void ArmoryDisplay::holdBoard(bool held) {
    const bool isTouch = Application::current().get<Screen>().isTouch;
    if (!held && Interface::current().isPressOnWidget(isTouch ? 0 : InputEvent::mouse)) return;
    _holdsBoard = held;
    if (_inputSubsystem->IsGameplayInputActive() == held) _inputSubsystem->SetGameplayInputActive(!held);
}

// Widgets hear of a frame's events after the board: a tap in the same long frame in which the pointer left would be
// lost.
void ArmoryDisplay::HandlePoint(vec2 place) {
    if (_holdsBoard && !rect().isUnder(place)) holdBoard(false);
}

Task<> ArmoryDisplay::HandleTurnChanged() {
    co_await scope.join();
    co_await WaitFor::Frames(1);
    if (match().isOpponentTurn() || !match().isInPlacingPhase()) co_return;
    if (_rightPawnDisplay->isVisible()) _rightPawnDisplay->Hide(false).forget();

    auto player = match().player();
    auto* info = match().GetPlayerInfo(player);
    auto slots = match().state().GetPickingSlots(player);
    std::vector<wire::GameplayPawn> pawns;
    for (auto& pawn : info->armory)
        if (std::ranges::find(slots, pawn.id, &wire::PickingSlot::id) != slots.end()
            && !match().state().GetPawn(pawn.id))
            pawns.push_back(pawn);
    _pawnList->Init(std::move(pawns));
}

void ArmoryDisplay::HandlePawnSelected(const wire::GameplayPawn& pawn) {
    _selected = pawn.id;
    match().events().Placing.FirePawnSelected(pawn);
    _rightPawnDisplay->Init(pawn);
    if (!_rightPawnDisplay->isVisible()) _rightPawnDisplay->Show(false).forget();
}

// From one card to the next both come in the same frame: the panel stays for the new one.
Task<> ArmoryDisplay::HandlePawnDeselected(wire::GameplayPawn pawn) {
    co_await scope.join();
    if (!_selected) co_return;
    match().events().Placing.OnPawnDeselected(pawn);
    if (_selected != pawn.id) co_return;
    _selected.reset();
    co_await WaitFor::Frames(1);
    if (_rightPawnDisplay->isVisible() && _rightPawnDisplay->id() == pawn.id) co_await _rightPawnDisplay->Hide(false);
}

void AutoPlaceButton::Follow(match::EventBus& events) {
    auto refresh = [this] {
        button().SetEnabled(int(ghostsOf(match(), match().player()).size()) != match().placements());
    };
    events.Gameplay.OnTurnChanged.add(this, refresh);
    followGhosts(events, this, refresh);
}

void AutoPlaceButton::Click() {
    if (!button().isEnabled()) return;
    match().events().Placing.OnAutoPlaceClicked();
    button().SetEnabled(false);
}

}
