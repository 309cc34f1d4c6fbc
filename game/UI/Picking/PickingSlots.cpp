/*
 * Turns the match's account of a squad into slot widgets, and presses on them into events. Set
 * walks the account and the widgets side by side and gives each slot its state; a slot changes
 * state and pawn together in show. Presses go the other way, from the press handler through the
 * slot's own event to that of its row.
 */
#include "game/UI/Picking/PickingSlots.h"

#include "game/Core/Match/Match.h"

namespace tindlewick::picking {

COMPONENT(PickingSlot, hud::MatchWidget)
COMPONENT(PickingSlots, Component)

void PickingSlot::Created() {
    auto raise = [this](Event<Ref<PickingSlot>>& event) {
        _progress->setFillAmount(0);
        // A press on a place without a pawn clears the progress and goes no further.
        if (_state == SlotState::Picked) event(this);
    };
    _press->onClicked.add(this, [this, raise] { raise(OnClick); });
    _press->onLongClicked.add(this, [this, raise] { raise(OnLongClick); });
    _press->onLongClickUpdate.add(this, [this](float share) {
        if (share < 1) _progress->setFillAmount(share);
    });
}

void PickingSlot::Select() {
    if (_pawn) _hero->Select(false);
}
void PickingSlot::Deselect() {
    if (_pawn) _hero->Deselect();
}

void PickingSlot::show(SlotState state, std::optional<wire::GameplayPawn> pawn) {
    // Read before _state is overwritten: the pulse starts on entering ToPick, and a repeated
    // ToPick doesn't start it anew.
    bool wasToPick = _state == SlotState::ToPick;
    _state = state;
    _pawn = std::move(pawn);
    _progress->setFillAmount(0);
    for (auto& [key, object] : _stateObjects) object->setActive(key == state);
    if (state == SlotState::ToPick && !wasToPick) _glow->StartPulse();
    if (state != SlotState::ToPick) _glow->StopPulse(0);
}

void PickingSlot::Picked(const wire::GameplayPawn& pawn) {
    show(SlotState::Picked, pawn);
    _hero->Init(pawn, false, {.heroIsFriendly = pawn.player == match().player(), .showLevelUp = false});
}

// Depends on _pawn, so it has to follow Picked; an opponent's pawn doesn't get the sign.
void PickingSlot::setOpen(bool isOpen) { _open->setActive(isOpen && _pawn && _pawn->player == match().player()); }

void PickingSlots::Created() {
    for (int number = 0; auto& slot : _slots) {
        slot->SetNumber(++number);
        slot->OnClick.add(this, [this](auto& clicked) { OnClick(clicked); });
        slot->OnLongClick.add(this, [this](auto& held) { OnLongClick(held); });
    }
}

void PickingSlots::Lock() {
    for (auto& slot : _slots) slot->Lock();
}

void PickingSlots::Set(const std::vector<wire::PickingSlot>& state, const std::vector<wire::GameplayPawn>& armory) {
    bool hasNext = false;
    for (std::size_t i = 0; i < std::min(state.size(), _slots.size()); ++i) {
        auto& slot = *_slots[i];
        if (state[i].id) {
            auto pawn = std::ranges::find(armory, state[i].id, &wire::GameplayPawn::id);
            // A slot that already shows this pawn isn't set up again; an id the armory lacks
            // leaves the slot's pawn and state as they were.
            if (pawn != armory.end() && (!slot.pawn() || slot.pawn()->id != pawn->id)) slot.Picked(*pawn);
            slot.setOpen(!state[i].locked);
        } else if (state[i].locked) slot.Lock();
        else if (std::exchange(hasNext, true)) slot.Unlock();
        else slot.ToPick();
    }
}

}
