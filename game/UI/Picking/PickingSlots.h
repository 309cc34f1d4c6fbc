#pragma once

#include "game/Kit/Heroes/HeroDisplayController.h"
#include "game/Kit/Loops.h"
#include "game/Kit/Presses.h"
#include "game/Kit/Sides/MatchWidget.h"
#include "protocol/MatchRecords.h"

namespace tindlewick::picking {

ENUM(SlotState, std::int32_t, Locked = 0, Unlocked, ToPick, Picked)

/// One place in a squad: closed, open, next, or taken by a pawn.
class PickingSlot : public hud::MatchWidget {
public:
    void SetNumber(int number) {
        _number->setText(std::to_string(number));
    }    ///< in the order in which they are filled
    void Lock() { show(SlotState::Locked, {}); }
    void Unlock() { show(SlotState::Unlocked, {}); }
    void ToPick() { show(SlotState::ToPick, {}); }
    void Picked(const wire::GameplayPawn& pawn);
    void setOpen(bool isOpen);    ///< an own pawn can still be taken back, and a sign says so
    SlotState currentState() const { return _state; }
    const std::optional<wire::GameplayPawn>& pawn() const { return _pawn; }
    void Select();    ///< its pawn is shown in detail
    void Deselect();
    Event<Ref<PickingSlot>> OnClick, OnLongClick;    ///< a taken one was pressed, or held

private:
    void Created() override;
    Task<> Start() override { return {}; }
    void show(SlotState state, std::optional<wire::GameplayPawn> pawn);

    Ref<kit::ImageAlphaPulse> _glow;
    Ref<Image> _progress;    // of a long press
    Ref<kit::LongClickHandler> _press;
    Ref<cards::HeroDisplayController> _hero;
    Ref<Text> _number;
    Ref<SceneObject> _open;
    Map<SlotState, Ref<SceneObject>> _stateObjects;
    FIELDS(_glow, _progress, _press, _hero, _number, _open, _stateObjects)

    SlotState _state = SlotState::Locked;
    std::optional<wire::GameplayPawn> _pawn;
};

/// The squad of one side. It shows what the match says, whoever picked it.
class PickingSlots : public Component {
public:
    void Set(const std::vector<wire::PickingSlot>& state, const std::vector<wire::GameplayPawn>& armory);
    void Lock();
    const std::vector<Ref<PickingSlot>>& slots() const { return _slots; }
    Event<Ref<PickingSlot>> OnClick, OnLongClick;

private:
    void Created() override;
    std::vector<Ref<PickingSlot>> _slots;
    FIELDS(_slots)
};

}
