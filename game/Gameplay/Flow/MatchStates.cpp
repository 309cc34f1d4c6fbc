/*
 * Leads a match through its stages: the board is built, both sides are introduced, pawns are
 * picked, and then turns are played until the end. Each state does its work in Enter, mostly by
 * starting a coroutine, and names its successor through Machine->Set. The coroutines of the intro
 * and picking join inState, which also holds their event handlers. The end doesn't depend on the
 * current state: the state machine listens to the match's OnEnded and goes to End from wherever it
 * is.
 */
#include "game/Gameplay/Flow/MatchStates.h"

#include "game/Core/Communication/Backend/Local/Match/Choices.h"
#include "game/Core/Match/LocalMatch.h"
#include "game/Core/Match/SquadPower.h"
#include "game/Gameplay/Arena/CameraController.h"
#include "game/Gameplay/Board/Spawners.h"
#include "game/Gameplay/Entities/Ghost.h"
#include "game/UI/HUD/HeadUpDisplay.h"

namespace tindlewick::flow {

DATA_ASSET(fsm::State<GameplayStateId>, SingleAsset)
DATA_ASSET(GameplayState, fsm::State<GameplayStateId>)
DATA_ASSET(StartState, GameplayState)
DATA_ASSET(IntroState, GameplayState)
DATA_ASSET(PickingState, GameplayState)
DATA_ASSET(ChoosePlayerState, GameplayState)
DATA_ASSET(TurnState<PlayerTurnStateId>, fsm::State<GameplayStateId>)
DATA_ASSET(TurnState<OpponentTurnStateId>, fsm::State<GameplayStateId>)
DATA_ASSET(PlayerTurnState, TurnState<PlayerTurnStateId>)
DATA_ASSET(OpponentTurnState, TurnState<OpponentTurnStateId>)
DATA_ASSET(PauseState, GameplayState)
DATA_ASSET(EndState, GameplayState)
DATA_ASSET(GameplayStateMachine, match::GameplayFlow)

using scenes::LevelController;

// ---- the board grows -----------------------------------------------------------------------------------------------
void StartState::Enter(State* prev) {
    GameplayState::Enter(prev);
    // Not awaited: the intro begins at once, while the board is still being built.
    Generate().forget();
    Machine->Set(GameplayStateId::Intro);
}

Task<> StartState::Generate() {
    co_await _generating.newest();
    co_await match()->course.join();    // the match may begin anew meanwhile
    // The scene's board may not be there yet, and the spawners are reached through it.
    co_await Until([this] { return board(); });
    auto spawners = board()->spawners();
    spawners.Commanders.Clear();
    spawners.Ghosts.Clear();
    spawners.Pawns.Clear();
    co_await WaitFor::Frames(1);
    board()->Generate(match()->layout());
    co_await WaitFor::Frames(1);

    // The match goes on while the board grows, so what stands on it is read now.
    std::vector<wire::GameplayPawn> pawns, ghosts;
    // Commanders are spawned one by one, since each needs its player's info, and one without that
    // info is left out. The others are gathered and spawned in a single call.
    for (auto& pawn : match()->state().Pawns()) {
        auto* info = match()->GetPlayerInfo(pawn->player);
        if (pawn->type != wire::PawnType::Commander) pawns.push_back(match::recordOf(*pawn));
        else if (info) spawners.Commanders.Spawn(match::recordOf(*pawn), info->commander);
    }
    for (auto& ghost : match()->state().Ghosts())
        if (ghost->type != wire::PawnType::Commander) ghosts.push_back(match::recordOf(*ghost));
    spawners.Pawns.Spawn(pawns);
    spawners.Ghosts.Spawn(ghosts);
}

// ---- both sides meet -----------------------------------------------------------------------------------------------
void IntroState::Enter(State* prev) {
    GameplayState::Enter(prev);
    // Raising the event again takes a match that is already over straight to End, as the state
    // machine listens for it.
    if (match()->ended()) match()->events().Gameplay.OnEnded(*match()->result());
    else Play().forget();
}

Task<> IntroState::Play() {
    co_await inState.join();
    // Two separate moments of the loading screen: when its fade starts, the camera may move, and
    // when it is gone, the introduction may begin. Without a loading screen both are resolved at
    // once, so the waits below pass straight through.
    Promise<> hiding(inState), hidden(inState);
    if (auto* levels = LevelController::Instance(); levels && levels->IsLoading()) {
        inState.atEnd(levels->OnLoadingScreenHideFadeStarted.add(this, [hiding] { hiding.Resolve(); }));
        inState.atEnd(levels->OnHideLoadingScreen.add(this, [hidden](auto&) { hidden.Resolve(); }));
    } else hiding.Resolve(), hidden.Resolve();

    auto cameras = _matchSubsystem->gameplay().CameraController;
    // Whoever comes back after the preparation phase gets the movable camera at once, without the
    // camera blend, the ready signal or the introduction.
    const bool isRejoined = match()->resumed() && !match()->isInPreparationPhase();
    if (cameras && isRejoined) co_await cameras->CutTo(cameras->MovableCam());
    else {
        if (cameras) co_await cameras->CutTo(cameras->TransitionCam());
        co_await hiding;
        // The blend is awaited only at the end of this branch, so the ready signal and the
        // introduction don't wait for the camera.
        auto arriving = cameras ? cameras->BlendTo(cameras->MovableCam(), _cameraTransitionBlendDuration,
                                                   _cameraTransitionBlendStyle)
                                : Task<>();
        co_await hidden;
        if (match()->isInPreparationPhase()) co_await match()->SignalReady();
        if (auto display = _matchSubsystem->gameplay().HUD) co_await display->Introduce();
        // The match itself is tested too, since it can go away during the wait.
        co_await While([this] { return match() && match()->isInPreparationPhase(); }, 0);
        co_await All({arriving});
    }
    co_await WaitFor::Frames(1);
    match()->Start();
    co_await WaitFor::Frames(1);
    Machine->Set(GameplayStateId::Picking);
}

// ---- picking -------------------------------------------------------------------------------------------------------
void PickingState::Enter(State* prev) {
    GameplayState::Enter(prev);
    Pick().forget();
}

Task<> PickingState::Pick() {
    co_await inState.join();
    // A match that is resumed in a later phase, for example, passes through here without a
    // countdown.
    if (match()->ended() || !match()->isInPickingPhase()) co_return co_await End(0);
    _autoPicking = {};
    auto& events = match()->events();
    inState.on(events.Gameplay.OnPhaseChanged, this, &PickingState::HandlePhaseChanged);
    inState.on(events.Picking.OnAutoPickingClicked, this, &PickingState::HandleAutoPickingClicked);
    if (auto display = _matchSubsystem->gameplay().HUD) co_await display->BeginPicking();
}

Task<> PickingState::HandlePhaseChanged(wire::MatchPhase phase) {
    if (phase != wire::MatchPhase::Picking) co_await End(_countdownToBattle);
}

Task<> PickingState::End(int countdown) {
    // Both Pick and HandlePhaseChanged end here. The countdown is awaited before the next state is
    // set, and ended() is read only afterwards, because the match can end while it runs.
    co_await inState.join();
    if (auto display = _matchSubsystem->gameplay().HUD) co_await display->EndPicking(countdown);
    if (match()->ended()) match()->events().Gameplay.OnEnded(*match()->result());
    else Machine->Set(GameplayStateId::ChoosePlayer);
}

Task<> PickingState::HandleAutoPickingClicked() {
    co_await inState.join();
    // Held until this coroutine ends, so further clicks do nothing while a pick is under way.
    auto picking = _autoPicking.take();
    if (!picking) co_return;
    auto picks = rules::autoPick(match::ruledStateOf(*match()), match()->player(),
                                 match::GetPowerLimits(*match(), match()->player()));
    // Taken before the pick is sent, so that an update which arrives while Pick is still awaited
    // counts too.
    auto updated = match()->events().Picking.WaitForUpdate();
    co_await match()->Pick(std::move(picks.ids));
    // Waits for the update, but for no more than two seconds, after which the button works again.
    co_await Race({updated, Delay(2000)});
}

// ---- the turns -----------------------------------------------------------------------------------------------------
void ChoosePlayerState::Enter(State* prev) {
    GameplayState::Enter(prev);
    // PauseState switches this input off and doesn't switch it on when it is left. The way back
    // into a turn leads through this state, which does.
    if (!_inputSubsystem->IsGameplayInputActive()) _inputSubsystem->SetGameplayInputActive(true);
    Machine->Set(match()->isPlayerTurn() ? GameplayStateId::PlayerTurn : GameplayStateId::OpponentTurn);
}

template <class TTurnId> void TurnState<TTurnId>::Enter(State* prev) {
    fsm::NestedStateMachineState<GameplayStateId, TTurnId>::Enter(prev);
    // The nested machine may have led out of this state during its own Enter. Subscribing then
    // would leave a handler on a state that is no longer active.
    if (!this->Active) return;
    this->inState.on(_matchSubsystem->match()->events().Gameplay.OnTurnChanged, this, &TurnState::HandleTurnChanged);
}
// Enter is a template defined in this source file, so both versions have to be instantiated here
// for other files to link against them.
template class TurnState<PlayerTurnStateId>;
template class TurnState<OpponentTurnStateId>;

void PauseState::Enter(State* prev) {
    GameplayState::Enter(prev);
    if (!match()) return;
    // Input stops even if the match hasn't started; the pause flag and the event are for a started
    // match only.
    _inputSubsystem->SetGameplayInputActive(false);
    if (!match()->started()) return;    // while the arena loads, the other side may be ready already
    match()->setPaused(true);
    match()->events().Gameplay.OnPaused();
}
void PauseState::Leave(State* next) {
    GameplayState::Leave(next);
    if (match()) match()->setPaused(false);
}

void EndState::Enter(State* prev) {
    GameplayState::Enter(prev);
    _inputSubsystem->SetGameplayInputActive(false);
}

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
    // Checked before the base class updates, so the states run with the end of the current match
    // already being listened for.
    if (auto* match = _matchSubsystem->match(); match != _followed.get()) follow(match);
    match::GameplayFlow::Update();
}

void GameplayStateMachine::Dispose() {
    match::GameplayFlow::Dispose();
    follow(nullptr);
}

void GameplayStateMachine::follow(match::Match* match) {
    // Drops the handler on the former match first, so that its end can't send this machine to End.
    // A null match leaves nothing followed, which is how Dispose lets go.
    _matchEvents.end();
    _followed = match;
    if (!match) return;
    _matchEvents.atEnd(match->events().Gameplay.OnEnded.add(this, [this](auto&) { Set(GameplayStateId::End); }));
}

}
