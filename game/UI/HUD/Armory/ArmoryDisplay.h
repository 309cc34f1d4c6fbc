#pragma once

#include "game/Core/Input/InputSubsystem.h"
#include "game/Kit/Presses.h"
#include "game/UI/HUD/Armory/ArmoryPawnList.h"

namespace tindlewick::hud {

class PawnDisplay;

/// From where the player places pawns: a list that tells the match which one was chosen. While the pointer is over it,
/// the board below hears nothing.
class ArmoryDisplay : public Panel, public PointerEnterHandler, public PointerExitHandler, public PointerMoveHandler {
public:
    ArmoryPawnList& list() const { return *_pawnList; }
    kit::ButtonController& autoPlaceButton() const { return *_autoPlace; }

    void OnPointerEnter(PointerEvent&) override { holdBoard(true); }
    void OnPointerMove(PointerEvent&) override { holdBoard(true); }
    void OnPointerExit(PointerEvent&) override { holdBoard(false); }

private:
    void Created() override;
    void Follow(match::EventBus& events) override;
    vec2 away() const override { return {-rect().width(), 0}; }
    void holdBoard(bool held);
    void HandlePoint(vec2 place);
    Task<> HandleTurnChanged();
    void HandlePawnSelected(const wire::GameplayPawn& pawn);
    Task<> HandlePawnDeselected(wire::GameplayPawn pawn);

    Asset<input::InputSubsystem> _inputSubsystem;
    Ref<PawnDisplay> _rightPawnDisplay;
    Ref<ArmoryPawnList> _pawnList;
    Ref<kit::ButtonController> _autoPlace;
    FIELDS(_inputSubsystem, _rightPawnDisplay, _pawnList, _autoPlace)

    std::optional<Guid> _selected;
    bool _holdsBoard = false;
};

/// Asks the match to place all that is left.
class AutoPlaceButton : public MatchWidget {
public:
    void Click();

private:
    void Follow(match::EventBus& events) override;
    kit::ButtonController& button() const { return *find<kit::ButtonController>(); }
    OPERATIONS(Click)
};

}
