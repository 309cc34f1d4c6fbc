#include "game/Flow/ArenaController.h"

#include "game/Core/Scenes/LevelController.h"

namespace tindlewick::scenes {

COMPONENT(ArenaController, SceneController)

using match::GameplayStateId, match::MatchType;

void ArenaController::Created() {
    _communicationSubsystem->nakama().OnDisconnect.add(this, &ArenaController::HandleDisconnect);
}

Task<> ArenaController::Load() {
    co_await scope.join();
    auto* match = _matchSubsystem->match();
    // The line may have gone between the seat in a match and the word that it begins: then nobody knows who plays.
    const bool isUntold = match && !match->GetPlayerInfo(match->player());
    if (!match || (match->type() == MatchType::Online && (match->resumed() || isUntold))) {
        constexpr int patience = 5000;    // a turn may be running
        co_await Race({LoadBelongings(), Delay(patience)});
        co_await Resume();
    }
    if (!_matchSubsystem->match()) {
        logFailure(std::make_exception_ptr(std::runtime_error("No active match found!")));
        LevelController::Instance()->Load(Level::MainMenu, true);
        co_return;
    }

    const bool isTutorial = _matchSubsystem->match()->type() == MatchType::Tutorial;
    co_await (isTutorial ? Begin(_tutorialGameplayStateMachine) : Begin(_gameplayStateMachine));
}

template <class TId> Task<> ArenaController::Begin(Asset<fsm::StateMachine<TId>> flow) {
    co_await scope.join();
    Promise<> begun(scope);
    co_await WaitFor::Frames(1);
    auto undo = flow->OnStateChanged.add(this, [begun](auto, auto current) {
        if (current == TId::Intro) begun.Resolve();
    });
    flow->ClearAndResetTo(TId::Start);
    co_await begun;
    undo();
}

// Whoever comes from the title wasn't in the hub, where all this is read. The result of the match asks for energies,
// and cards of heroes for what they have learnt.
Task<> ArenaController::LoadBelongings() {
    if (!_itemSubsystem->DataLoaded()) co_await _itemSubsystem->KeepUp();
    co_await _assetsSubsystem->KeepUp();
    co_await _heroesSubsystem->KeepUp();
}

// The match may have begun before this client was started, or been found only by the connection that came back.
Task<> ArenaController::Resume() {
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
    if (match && match->type() == MatchType::Online && !match->ended())
        _gameplayStateMachine->ClearAndResetTo(GameplayStateId::Pause);
}

}
