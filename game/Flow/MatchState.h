#pragma once

#include "engine/scene/StateMachine.h"
#include "game/Core/Input/InputSubsystem.h"
#include "game/Flow/ActionService.h"
#include "game/Flow/Clicks.h"

namespace tindlewick::flow {

using match::GameplayStateId, match::TutorialStateId;

/// What the player can do in the own turn.
ENUM(PlayerTurnStateId, std::int32_t, None = 0, ChoosePhase, Placing, Planning, Surrender, ExecSkill)
/// What happens in the other side's.
ENUM(OpponentTurnStateId, std::int32_t, None = 0, ChooseDriver, Selection, ComputeTurn, Surrender)

/// What all states of a match work with. What they subscribe to in `inState` is the match that ran when they were
/// entered, and ends when they are left.
template <class TId> class MatchState : public fsm::State<TId> {
public:
    using State = fsm::State<TId>;

protected:
    match::Match* match() const { return _matchSubsystem->match(); }
    board::Board* board() const { return _matchSubsystem->gameplay().Board.as<board::Board>().get(); }
    Pawn* selectedPawn() const { return board() ? board()->selectedPawn.get() : nullptr; }
    void deselectPawn() const {
        if (auto* pawn = selectedPawn()) pawn->Deselect();
    }
    bool isCommander(const Pawn& pawn) const { return pawn.type() == wire::PawnType::Commander; }
    /// The own commander offers to give up, where that is known to anyone.
    void offerSurrender(const Pawn& pawn) const {
        if (pawn.isPlayerOwned() && isCommander(pawn) && match()->type() == match::MatchType::Online)
            _actionService->Plan(std::make_shared<actions::SurrenderAction>(pawn.coordinates()));
    }

    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<input::InputSubsystem> _inputSubsystem;
    Asset<ActionService> _actionService;
    Asset<RaycastService> _raycastService;
    Asset<ClickService> _clickService;
    FIELDS(_matchSubsystem, _inputSubsystem, _actionService, _raycastService, _clickService)
};

}
