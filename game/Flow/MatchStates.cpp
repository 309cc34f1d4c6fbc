/*
 * Takes a match on the screen from the growing board to its end, as states that a machine enters
 * one after the other. StartState leaves its building running and goes straight on to the intro,
 * so the board grows beside the states that follow. From picking on, ChoosePlayerState is the hub:
 * each turn state returns there when the turn changes, and it sends the machine to the side whose
 * turn it is. The end arrives through the match's OnEnded event, which GameplayStateMachine
 * follows for the current match; the intro and picking raise it again when they find a match that
 * is over already.
 */
#include "game/Flow/MatchStates.h"

#include "game/Board/Arena/CameraController.h"
#include "game/Board/Entities/Ghost.h"
#include "game/Board/Spawners.h"
#include "game/Core/Match/LocalMatch.h"
#include "game/Core/Match/SquadPower.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Tutorial/Tutorial.h"
#include "game/UI/HUD/HeadUpDisplay.h"
#include "rules/Choices.h"

namespace tindlewick::flow {

// Each line names a class and then its parent, and a parent listed here stands ahead of its
// children. The turn states name fsm::State directly, although NestedStateMachineState lies
// between.
DATA_ASSET(fsm::State<GameplayStateId>, SingleAsset)
DATA_ASSET(GameplayState, fsm::State<GameplayStateId>)
DATA_ASSET(fsm::State<TutorialStateId>, SingleAsset)
DATA_ASSET(MatchState<TutorialStateId>, fsm::State<TutorialStateId>)
DATA_ASSET(StartState<TutorialStateId>, MatchState<TutorialStateId>)
DATA_ASSET(IntroState<TutorialStateId>, MatchState<TutorialStateId>)
DATA_ASSET(PauseState<TutorialStateId>, MatchState<TutorialStateId>)
DATA_ASSET(EndState<TutorialStateId>, MatchState<TutorialStateId>)
DATA_ASSET(StartState<GameplayStateId>, GameplayState)
DATA_ASSET(IntroState<GameplayStateId>, GameplayState)
DATA_ASSET(PickingState, GameplayState)
DATA_ASSET(ChoosePlayerState, GameplayState)
DATA_ASSET(TurnState<PlayerTurnStateId>, fsm::State<GameplayStateId>)
DATA_ASSET(TurnState<OpponentTurnStateId>, fsm::State<GameplayStateId>)
DATA_ASSET(PlayerTurnState, TurnState<PlayerTurnStateId>)
DATA_ASSET(OpponentTurnState, TurnState<OpponentTurnStateId>)
DATA_ASSET(PauseState<GameplayStateId>, GameplayState)
DATA_ASSET(EndState<GameplayStateId>, GameplayState)
DATA_ASSET(GameplayStateMachine, match::GameplayFlow)

using scenes::LevelController;

// ---- the board grows -----------------------------------------------------------------------------------------------
template <class TId> void StartState<TId>::Enter(State* prev) {
    MatchState<TId>::Enter(prev);
    // An older match of this scene may have ended in the middle of a lesson.
    auto* instancer = ui::UIInstancer::Instance();
    if (instancer && instancer->Tutorial()) instancer->Tutorial()->Deactivate(true).forget();
    Generate().forget();
    this->Machine->Set(TId::Intro);
}

template <class TId> Task<> StartState<TId>::Generate() {
    co_await _generating.newest();
    const Ref<match::Match> match = this->match();    // another one has a start of its own
    // Grow gives up when the match begins anew, and is then tried again for the same match. If
    // beginnings() goes from 1 to 2 during a wait, the first run returns false and the second
    // clears the spawners and builds from the new state. Once another match is current, the loop
    // ends.
    while (match && this->match() == match && !co_await Grow()) {}
}

template <class TId> Task<bool> StartState<TId>::Grow() {
    const Ref<match::Match> match = this->match();
    const int beginnings = match->beginnings();
    // Holds copies of the match and of its count of beginnings, to be asked again after a wait:
    // what was true before a co_await may belong to an older beginning after it.
    auto isOver = [=, this] { return !match || this->match() != match || match->beginnings() != beginnings; };
    co_await Until([this, isOver] { return isOver() || this->board(); });
    if (isOver()) co_return false;
    auto spawners = this->board()->spawners();
    spawners.Commanders.Clear();
    spawners.Ghosts.Clear();
    spawners.Pawns.Clear();
    co_await WaitFor::Frames(1);
    if (isOver()) co_return false;
    this->board()->Generate(match->layout());
    co_await WaitFor::Frames(1);

    // The match goes on while the board grows. What it told meanwhile shows nothing, and is part of what is read now.
    constexpr int patience = 60;    // frames
    auto& commands = library().single<commands::CommandsSubsystem>();
    // The counter is the lambda's own: 60 tests may find commands running, the 61st ends the wait
    // regardless. A long chain of commands thus can't keep the board empty.
    co_await While([&commands, left = patience]() mutable { return left-- > 0 && commands.IsExecuting(); }, 0);
    if (isOver() || !this->board()) co_return false;
    auto& state = match->state();
    // The layout may hold obstacles that are gone from the state by now. The loop runs over a copy
    // of the list, so that a change to the board's own list can't upset it.
    for (auto& obstacle : std::vector(this->board()->obstacles()))
        if (obstacle && !state.GetObstacle(obstacle->id())) Destroy(&obstacle->object());
    // Commanders spawn one by one, as each needs the commander from its player's info, and one
    // without info is left out. The others are gathered for a single Spawn. Ghosts of commanders
    // are skipped.
    std::vector<wire::GameplayPawn> pawns, ghosts;
    for (auto& pawn : state.Pawns()) {
        auto* info = this->match()->GetPlayerInfo(pawn->player);
        if (pawn->type != wire::PawnType::Commander) pawns.push_back(match::recordOf(*pawn));
        else if (info) spawners.Commanders.Spawn(match::recordOf(*pawn), info->commander);
    }
    for (auto& ghost : state.Ghosts())
        if (ghost->type != wire::PawnType::Commander) ghosts.push_back(match::recordOf(*ghost));
    spawners.Pawns.Spawn(pawns);
    spawners.Ghosts.Spawn(ghosts);
    co_return true;
}

// ---- both sides meet -----------------------------------------------------------------------------------------------
template <class TId> void IntroState<TId>::Enter(State* prev) {
    MatchState<TId>::Enter(prev);
    // Raising the event again leads to End through the handler set in follow; Play must not start
    // then.
    if (this->match()->ended()) this->match()->events().Gameplay.OnEnded(*this->match()->result());
    else Play().forget();
}

template <class TId> Task<> IntroState<TId>::Play() {
    co_await this->inState.join();
    // Both are subscribed to before the first camera cut is awaited, so that neither event slips
    // by meanwhile. With no level loading they resolve at once, since the events may never come.
    Promise<> hiding(this->inState), hidden(this->inState);
    if (auto* levels = LevelController::Instance(); levels && levels->IsLoading()) {
        this->inState.atEnd(levels->OnLoadingScreenHideFadeStarted.add(this, [hiding] { hiding.Resolve(); }));
        this->inState.atEnd(levels->OnHideLoadingScreen.add(this, [hidden](auto&) { hidden.Resolve(); }));
    } else hiding.Resolve(), hidden.Resolve();

    Ref<scenes::CameraController> cameras = this->_matchSubsystem->gameplay().CameraController;
    // Only a match resumed after its preparation cuts straight to the movable camera. One resumed
    // during preparation still has to signal that it is ready, so it takes the long way.
    const bool isRejoined = this->match()->resumed() && !this->match()->isInPreparationPhase();
    if (cameras && isRejoined) co_await cameras->CutTo(cameras->MovableCam());
    else {
        if (cameras) co_await cameras->CutTo(cameras->TransitionCam());
        co_await hiding;
        // Kept and awaited only at the end of this branch, so that the ready signal and the
        // display's introduction don't wait for the blend to finish.
        auto arriving = cameras ? cameras->BlendTo(cameras->MovableCam(), _cameraTransitionBlendDuration,
                                                   _cameraTransitionBlendStyle)
                                : Task<>();
        co_await hidden;
        if (this->match()->isInPreparationPhase()) co_await this->match()->SignalReady();
        if (Ref<hud::HeadUpDisplay> display = this->_matchSubsystem->gameplay().HUD) co_await display->Introduce();
        co_await While([this] { return this->match() && this->match()->isInPreparationPhase(); }, 0);
        co_await All({arriving});
    }
    co_await WaitFor::Frames(1);
    // PauseState pauses only a match that has started, so from here on a pause reaches the match
    // itself.
    this->match()->Start();
    co_await WaitFor::Frames(1);
    this->Machine->Set(TId::Picking);
}

// The template members are defined in this source file, so other sources can link only to those
// instantiated here.
template class StartState<GameplayStateId>;
template class IntroState<GameplayStateId>;
// Written out in full: the lessons' library finds them by their names, which are as they stand here.
template class StartState<tindlewick::match::TutorialStateId>;
template class IntroState<tindlewick::match::TutorialStateId>;

// ---- picking -------------------------------------------------------------------------------------------------------
void PickingState::Enter(State* prev) {
    GameplayState::Enter(prev);
    Pick().forget();
}

Task<> PickingState::Pick() {
    co_await inState.join();
    // Without a picking phase, as after rejoining a battle, there is nothing to subscribe to and
    // no countdown to show.
    if (match()->ended() || !match()->isInPickingPhase()) co_return co_await End(0);
    _autoPicking = {};
    auto& events = match()->events();
    // Subscribed before BeginPicking is awaited, or a phase that changes while the display opens
    // would go unnoticed.
    inState.on(events.Gameplay.OnPhaseChanged, this, &PickingState::HandlePhaseChanged);
    inState.on(events.Picking.OnAutoPickingClicked, this, &PickingState::HandleAutoPickingClicked);
    if (Ref<hud::HeadUpDisplay> display = _matchSubsystem->gameplay().HUD) co_await display->BeginPicking();
}

Task<> PickingState::HandlePhaseChanged(wire::MatchPhase phase) {
    if (phase != wire::MatchPhase::Picking) co_await End(_countdownToBattle);
}

Task<> PickingState::End(int countdown) {
    co_await inState.join();
    if (Ref<hud::HeadUpDisplay> display = _matchSubsystem->gameplay().HUD) co_await display->EndPicking(countdown);
    // Asked only after the display is done, because the match may end during the countdown.
    if (match()->ended()) match()->events().Gameplay.OnEnded(*match()->result());
    else Machine->Set(GameplayStateId::ChoosePlayer);
}

Task<> PickingState::HandleAutoPickingClicked() {
    co_await inState.join();
    // Held until this coroutine returns, so further clicks are dropped while the picks are sent
    // and their update is awaited.
    auto picking = _autoPicking.take();
    if (!picking) co_return;
    auto picks = rules::autoPick(match::ruledStateOf(*match()), match()->player(),
                                 match::GetPowerLimits(*match(), match()->player()));
    // Taken before Pick is sent, so that an update arriving during the call still counts. The
    // delay below bounds the wait if none comes.
    auto updated = match()->events().Picking.WaitForUpdate();
    co_await match()->Pick(std::move(picks.ids));
    co_await Race({updated, Delay(2000)});
}

// ---- the turns -----------------------------------------------------------------------------------------------------
void ChoosePlayerState::Enter(State* prev) {
    GameplayState::Enter(prev);
    // PauseState turns the input off and doesn't turn it on again when left; that happens here.
    if (!_inputSubsystem->IsGameplayInputActive()) _inputSubsystem->SetGameplayInputActive(true);
    Machine->Set(match()->isPlayerTurn() ? GameplayStateId::PlayerTurn : GameplayStateId::OpponentTurn);
}

template <class TTurnId> void TurnState<TTurnId>::Enter(State* prev) {
    fsm::NestedStateMachineState<GameplayStateId, TTurnId>::Enter(prev);
    // Entering the nested machine may already have led out of this state. A subscription made
    // after that would outlast the turn and could send the machine to ChoosePlayer at the wrong
    // time.
    if (!this->Active) return;
    this->inState.on(_matchSubsystem->match()->events().Gameplay.OnTurnChanged, this, &TurnState::HandleTurnChanged);
}
template class TurnState<PlayerTurnStateId>;
template class TurnState<OpponentTurnStateId>;

template <class TId> void PauseState<TId>::Enter(State* prev) {
    MatchState<TId>::Enter(prev);
    if (!this->match()) return;
    this->_inputSubsystem->SetGameplayInputActive(false);
    if (!this->match()->started()) return;    // while the arena loads, the other side may be ready already
    // Set before the event is raised, so that listeners find the match paused.
    this->match()->setPaused(true);
    this->match()->events().Gameplay.OnPaused();
}
template <class TId> void PauseState<TId>::Leave(State* next) {
    MatchState<TId>::Leave(next);
    if (this->match()) this->match()->setPaused(false);
}

template <class TId> void EndState<TId>::Enter(State* prev) {
    MatchState<TId>::Enter(prev);
    this->_inputSubsystem->SetGameplayInputActive(false);
}

template class PauseState<GameplayStateId>;
template class EndState<GameplayStateId>;
template class PauseState<tindlewick::match::TutorialStateId>;
template class EndState<tindlewick::match::TutorialStateId>;

// ---- the machine ---------------------------------------------------------------------------------------------------
std::vector<GameplayStateMachine::State*> GameplayStateMachine::GetStates() {
    return {&*_start, &*_intro, &*_picking, &*_choosePlayer, &*_playerTurn, &*_opponentTurn, &*_pause, &*_end};
}

void GameplayStateMachine::Setup() {
    match::GameplayFlow::Setup();
    follow(_matchSubsystem->match());
}

// A resume may put another match in place of the one that the scene began with.
void GameplayStateMachine::Update() {
    // Done ahead of the base's update, so that an end told during it is heard from the new match.
    if (auto* match = _matchSubsystem->match(); match != _followed.get()) follow(match);
    match::GameplayFlow::Update();
}

void GameplayStateMachine::Dispose() {
    match::GameplayFlow::Dispose();
    follow(nullptr);
}

void GameplayStateMachine::follow(match::Match* match) {
    // The old subscription goes first: the end of a replaced match must not end the one shown now.
    // With null, as from Dispose, nothing is followed afterwards.
    _matchEvents.end();
    _followed = match;
    if (!match) return;
    _matchEvents.atEnd(match->events().Gameplay.OnEnded.add(this, [this](auto&) { Set(GameplayStateId::End); }));
}

}
