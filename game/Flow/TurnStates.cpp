/*
 * Decides what happens as a turn starts, when somebody wants to give up, and while the other side
 * plays. Two entry states only pick a successor: placing or planning for the player, the computer
 * or mere watching for the opponent. A surrender confirmed while watching leads to the surrender
 * state, which asks, then executes or returns to the turn's start. The computer's state enters
 * through the watching one, so taps are still answered during its moves.
 */
#include "game/Flow/TurnStates.h"

#include "game/Board/Entities/Obstacle.h"
#include "game/Core/Match/LocalMatch.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/MainMenu/MatchPopups.h"

namespace tindlewick::flow {

DATA_ASSET(fsm::State<PlayerTurnStateId>, SingleAsset)
DATA_ASSET(fsm::State<OpponentTurnStateId>, SingleAsset)
DATA_ASSET(PlayerState, fsm::State<PlayerTurnStateId>)
DATA_ASSET(OpponentState, fsm::State<OpponentTurnStateId>)
DATA_ASSET(ChoosePhaseState, PlayerState)
DATA_ASSET(PlayerSurrenderState, PlayerState)
DATA_ASSET(ChooseDriverState, OpponentState)
DATA_ASSET(SelectionState, OpponentState)
DATA_ASSET(ComputeTurnState, SelectionState)
DATA_ASSET(OpponentSurrenderState, OpponentState)
DATA_ASSET(fsm::StateMachine<PlayerTurnStateId>, ScriptableObjectSubsystem)
DATA_ASSET(fsm::StateMachine<OpponentTurnStateId>, ScriptableObjectSubsystem)
DATA_ASSET(PlayerTurnStateMachine, fsm::StateMachine<PlayerTurnStateId>)
DATA_ASSET(OpponentTurnStateMachine, fsm::StateMachine<OpponentTurnStateId>)

void ChoosePhaseState::Enter(State* prev) {
    PlayerState::Enter(prev);
    Machine->Set(match()->isInPlacingPhase() ? PlayerTurnStateId::Placing : PlayerTurnStateId::Planning);
}
void ChooseDriverState::Enter(State* prev) {
    OpponentState::Enter(prev);
    Machine->Set(match()->type() == match::MatchType::AI ? OpponentTurnStateId::ComputeTurn
                                                         : OpponentTurnStateId::Selection);
}

// ---- giving up -----------------------------------------------------------------------------------------------------
template <class TId> void SurrenderState<TId>::Enter(State* prev) {
    MatchState<TId>::Enter(prev);
    auto* pawn = this->selectedPawn();
    // Not awaited: Enter returns while the question is open, so the state can be left before the
    // answer comes. Without a selected commander no question is asked.
    if (pawn && this->isCommander(*pawn)) Ask(pawn).forget();
    else this->Machine->Set(TId(1));    // where every turn begins
}

template <class TId> void SurrenderState<TId>::Leave(State* next) {
    MatchState<TId>::Leave(next);
    // Whatever was answered, listeners now hear of a plan that does nothing in place of the
    // surrender.
    if (auto* match = this->match()) match->events().Actions.OnPlanned(std::make_shared<actions::NoopAction>());
}

// Whoever wants to leave is asked soon, whether the server tells what follows or not.
template <class TId> Task<player::PopupResult> SurrenderState<TId>::AskPlayer() {
    auto popup = co_await ui::UIInstancer::Instance()->SpawnPopup(player::PopupType::Surrender);
    // Ask treats this like any answer but Yes and goes back to the turn.
    if (!popup) co_return player::PopupResult::Cancel;
    popup->object().setActive(false);    // or it would darken the board before it is there
    constexpr int patience = 1000;
    auto info = this->match()->GetMatchInfo();
    // An answer after 300 ms lets the question open then; one that takes 1500 ms is no longer
    // waited for after 1000.
    co_await Race({IPromise(info), IPromise(Delay(patience))});
    // Only a resolved request is awaited again below, so that await can't hold up the popup.
    // Otherwise no warning is given.
    const bool isKnown = info.outcome()->status == Outcome::Resolved;
    const bool isWarned = isKnown && (co_await info).surrenderResultsInPlayCooldown;
    popup->template find<mainmenu::SurrenderPopupController>()->Init(
        _communicationSubsystem->GetServerTimeCached(), _profileSubsystem->profile().surrenderCooldown, isWarned);
    co_return co_await popup->Show();
}

// The turn may pass while the question stands: a yes still counts.
template <class TId> Task<> SurrenderState<TId>::Ask(Ref<Pawn> commander) {
    commander->Deselect();
    auto surrender = std::make_shared<actions::SurrenderAction>(commander->coordinates());
    this->_actionService->Plan(surrender);
    if (co_await AskPlayer() == player::PopupResult::Yes) {
        co_await this->_actionService->Execute(surrender);
        co_return;
    }
    // A refusal that comes after the state was left must not cancel a newer plan or switch a
    // machine that has moved on.
    if (!this->Active) co_return;
    this->_actionService->Cancel();
    this->Machine->Set(TId(1));
}
// The bodies stand in this source, so each id type needs its instantiation here.
template class SurrenderState<PlayerTurnStateId>;
template class SurrenderState<OpponentTurnStateId>;

// ---- looking around ------------------------------------------------------------------------------------------------
void SelectionState::Enter(State* prev) {
    OpponentState::Enter(prev);
    inState.on(_inputSubsystem->Gameplay().OnClickOrTouch, this, &SelectionState::HandleClickOrTouch);
    inState.on(match()->events().Actions.OnConfirmed, this, &SelectionState::HandleActionConfirmed);
}

void SelectionState::HandleClickOrTouch(input::ClickOrTouchContext context) {
    if (!Active) return;
    auto result = _raycastService->Cast(context);
    if (result.clicked == Clicked::UI || !board()) return;
    // A tap that hit neither unit nor obstacle gets two more tries, first the signs, then what is
    // beside it. If neither finds a tile, the first result stays and the tap clears the selection
    // below.
    if (_clickService->IsVoid(result) || !(_clickService->IsUnit(result) || _clickService->IsObstacle(result))) {
        if (const auto sign = _raycastService->CastOnSigns(context); sign.tile) result = sign;
        else if (const auto beside = _raycastService->CastBeside(context); beside.tile) result = beside;
    }
    auto* chosen = board()->selectedObstacle.get();
    if (_clickService->IsObstacle(result)) {
        if (auto* obstacle = result.tile->obstacle(); obstacle != chosen) obstacle->Select();
    } else if (!_clickService->IsVoid(result) && _clickService->IsUnit(result)) {
        auto* pawn = result.tile->pawn();
        if (pawn == selectedPawn()) return;
        pawn->Select();
        offerSurrender(*pawn);
    } else {
        if (chosen) chosen->Deselect();
        deselectPawn();
        _actionService->Cancel();
    }
}

void SelectionState::HandleActionConfirmed(ActionPtr action) {
    // The commander has to be selected still, since SurrenderState::Enter takes it from
    // selectedPawn and otherwise goes straight back.
    if (Active && action->type == ActionType::Surrender) Machine->Set(OpponentTurnStateId::Surrender);
}

// ---- the computer --------------------------------------------------------------------------------------------------
void ComputeTurnState::Enter(State* prev) {
    SelectionState::Enter(prev);
    Play().forget();
}

// It ends with the state: a turn that is over is not the computer's to end. The time may also be up between two steps,
// a while before the state learns of it.
Task<> ComputeTurnState::Play() {
    co_await inState.join();
    auto turn = match()->turns();
    auto isExecuting = [this] { return _commandsSubsystem->IsExecuting(); };
    // Outlives the round: after a lone walk the next thing is worked out while the pawn may still
    // be walking.
    bool isWalk = false;
    // With the default values, 1000 ms pass before the first thing and 400 ms before each later
    // one, besides the waits for commands.
    for (float delay = _delay;; delay = _pause) {
        co_await While([&] { return match()->paused() || (!isWalk && isExecuting()); });
        co_await Delay(int(delay * 1000));
        auto choices = match::ComputeNext(*match());
        isWalk = choices.size() == 1 && choices[0].code == wire::RequestCode::MovePawn;    // others needn't wait for it
        // A blow after a lone walk waits here until the walk is over; a second walk doesn't.
        if (!isWalk) co_await While(isExecuting);
        for (auto& choice : choices) {
            // Checked before each choice, since the turn can pass between a move and the blow it
            // was made for.
            if (match()->turns() != turn) co_return;
            co_await match::Do(*match(), std::move(choice));
            if (!isWalk) co_await While(isExecuting);
        }
    }
}

}
