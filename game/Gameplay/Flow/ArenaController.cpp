/*
 * Brings the arena scene into its match and keeps it there through lost connections. Load first
 * makes sure that there is a match, resuming one if need be, then restarts the state machine and
 * ends when the intro is reached. The connection handlers pause a running online match and show a
 * popup once reconnecting has failed often enough; a reconnect removes the popup.
 */
#include "game/Gameplay/Flow/ArenaController.h"

#include "game/Core/Scenes/LevelController.h"
#include "game/UI/Spawner/UIInstancer.h"

namespace tindlewick::scenes {

COMPONENT(ArenaController, SceneController)

using match::GameplayStateId, match::MatchType;

void ArenaController::Created() {
    auto& nakama = _communicationSubsystem->nakama();
    nakama.OnDisconnect.add(this, &ArenaController::HandleDisconnect);
    nakama.OnFailedReconnect.add(this, &ArenaController::HandleOnFailedReconnect);
    nakama.OnReconnect.add(this, &ArenaController::HandleReconnect);
}

Task<> ArenaController::Load() {
    co_await scope.join();
    auto* match = _matchSubsystem->match();
    // A match that was started here needs no resuming; a missing one, or an online one marked as
    // resumed, does.
    if (!match || (match->resumed() && match->type() == MatchType::Online)) co_await Resume();
    if (!_matchSubsystem->match()) {
        LevelController::Instance()->Load(Level::MainMenu, true);    // there is nothing to see here any more
        co_return;
    }

    Promise<> begun(scope);
    co_await WaitFor::Frames(1);
    auto& flow = *_gameplayStateMachine;
    // Added before the reset below, so that the change to Intro can't slip by unheard and leave
    // Load waiting.
    auto undo = flow.OnStateChanged.add(this, [begun](auto, auto current) {
        if (current == GameplayStateId::Intro) begun.Resolve();
    });
    flow.ClearAndResetTo(GameplayStateId::Start);
    co_await begun;
    undo();
}

// The match may have begun before this client was started, or been found only by the connection that came back.
Task<> ArenaController::Resume() {
    // Kept outside the loop, so that after a failure IsLost is asked about the last id that was
    // found. An empty id from GetRunningMatch ends the loop without a match, and Load then goes to
    // the main menu.
    std::string id;
    for (communication::GrowingPause pause;; co_await pause.next()) {
        try {
            auto* match = _matchSubsystem->match();
            id = match ? match->id() : co_await _matchSubsystem->GetRunningMatch();
            if (!id.empty()) co_await _matchSubsystem->ResumeOnlineMatch(id, false);
            co_return;
        } catch (...) { logFailure(std::current_exception()); }
        if (co_await _matchSubsystem->IsLost(id)) co_return co_await _matchSubsystem->LeaveLostMatch();
    }
}

Task<> ArenaController::Unload() {
    _matchSubsystem->Cleanup();
    co_return;
}

// ---- the connection -----------------------------------------------------------------------------------------------
Task<> ArenaController::HandleDisconnect(bool /*manualDisconnect*/) {
    co_await scope.join();
    co_await WaitFor::Frames(1);
    auto* match = _matchSubsystem->match();
    // Local matches and ended ones don't depend on the connection and play on.
    if (match && match->type() == MatchType::Online && !match->ended())
        _gameplayStateMachine->ClearAndResetTo(GameplayStateId::Pause);
}

Task<> ArenaController::HandleOnFailedReconnect(int numberOfRetries, bool isReconnecting) {
    co_await scope.join();
    // With a threshold of 3, the first two failures show nothing.
    if (numberOfRetries < _failedReconnectsBeforePopup) co_return;
    // Held while the popup spawns, so that another failure in that time doesn't spawn a second
    // one.
    auto spawning = _spawning.take();
    if (!_disconnectPopup && spawning) {
        _disconnectPopup = co_await ui::UIInstancer::Instance()->SpawnDisconnect();
        if (!_disconnectPopup) co_return;
        _disconnectPopup->OnRestartGame.add(this, [this] { _communicationSubsystem->nakama().StopReconnect(); });
    }
    if (_disconnectPopup) _disconnectPopup->SetIsReconnecting(isReconnecting);
}

void ArenaController::HandleReconnect() {
    if (_disconnectPopup) Destroy(&_disconnectPopup->object());
}

}
