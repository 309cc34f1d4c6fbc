/*
 * Finds out from the server whether a match still runs, and leads the player back into it, to its
 * result, or to the main menu. Resume makes a single attempt: it looks for a result first and
 * otherwise has Ask fetch the present state, which arrives through HandleMatchResume and the
 * promise in _answer. Resynchronize goes on trying with growing pauses until an attempt succeeds
 * or IsLost gives the match up.
 */
#include "game/Core/Match/WayBack.h"

#include "game/Core/Match/MatchSubsystem.h"
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::match {

DATA_ASSET(WayBack, SingleAsset)

using communication::GrowingPause;
using scenes::Level, scenes::LevelController;

communication::RPC& WayBack::rpc() const { return _communicationSubsystem->nakama().rpc(); }

// ---- what the server knows ------------------------------------------------------------------------------------------
Task<std::string> WayBack::GetRunningMatch() {
    // A failed request and no running match both give "", so this can't tell whether a match is
    // lost; IsLost asks the server itself.
    try {
        co_return (co_await rpc().GetRunningMatch()).value_or("");
    } catch (const wire::RpcException&) { co_return ""; }
}

Task<std::optional<wire::MatchResultResponse>> WayBack::GetMatchResult(std::string matchId) {
    try {
        co_return co_await rpc().GetMatchResult(matchId);
    } catch (...) { logFailure(std::current_exception()); }
    co_return std::nullopt;
}

// Asked in this order, or a match that ends between the two questions would seem to be lost.
Task<bool> WayBack::IsLost(std::string matchId) {
    // Such a match did answer, but without a side for the player, so asking again wouldn't help.
    if (matchId == _unusable) co_return true;
    try {
        if (co_await rpc().GetRunningMatch() == matchId) co_return false;
        co_return !co_await rpc().GetMatchResult(matchId);
    } catch (const wire::RpcException&) {}    // nobody knows yet
    // A failed request isn't taken as a loss, which keeps Resynchronize trying.
    co_return false;
}

Task<wire::MatchResumeResponse> WayBack::Ask(std::string matchId) {
    if (!_answer || _answer->IsFinished()) {    // whoever asks meanwhile shares the answer
        constexpr int limit = 10'000;
        auto& answer = _answer.emplace();
        // The timer keeps this very promise and not _answer, so it can't reject one that was made
        // later.
        PlanAction([answer] { answer.Reject(std::runtime_error("the match doesn't answer")); }, limit);
    }
    // A copy of its own, since _answer may hold another promise before the waits below are over.
    auto answer = *_answer;
    co_await _matchSubsystem->Join(matchId);
    co_await _communicationSubsystem->nakama().gameplay().Resume(matchId);
    auto response = co_await answer;
    if (wire::Opponent(response.player) != Player::None) co_return response;
    // Remembered before the throw: Resynchronize catches the error, and IsLost then ends its
    // attempts.
    _unusable = matchId;
    throw std::runtime_error("the match doesn't say whose side this is");
}

void WayBack::HandleMatchResume(const wire::MatchResumeResponse& response) {
    if (auto waiting = _answer) waiting->Resolve(response);    // whoever waits may ask again at once
}

// ---- the way --------------------------------------------------------------------------------------------------------
Task<bool> WayBack::Resume(std::string matchId, bool viaReconnect) {
    // Looked up anew at each use, because the match may be replaced during the waits.
    auto match = [this] { return _matchSubsystem->match(); };
    _commandsSubsystem->Clear();
    if (match() && match()->ended()) co_return false;
    if (auto result = co_await GetMatchResult(matchId)) {
        // A match has to be there to show its end, so one without profiles is made for the result.
        if (!match()) _matchSubsystem->Run(_matchFactory->Online(matchId, {}));
        co_await Pin(match())->End(*result, true);
        co_return false;
    }

    co_await _configSubsystem->RefreshGameplayConfig();
    auto response = co_await Ask(matchId);
    auto opponentName = response.player == Player::A ? response.playerBName : response.playerAName;
    if (!match() || match()->id() != response.matchId) {
        _matchSubsystem->DisposeMatch();
        Profiles profiles{_profileSubsystem->profile(), co_await _matchSubsystem->GetProfile(response.opponentId)};
        _matchSubsystem->Run(_matchFactory->Online(response.matchId, std::move(profiles)));
        match()->setPaused(true);    // the other side went on meanwhile, and goes on until the answer is here
        response = co_await Ask(matchId);
    } else if (viaReconnect) lastActivePlayer = match()->activePlayer();
    match()->setOpponentName(opponentName);
    match()->setPaused(false);
    match()->Resume(std::move(response)).forget();
    co_return true;
}

Task<> WayBack::Resynchronize(std::string matchId, bool viaReconnect) {
    co_await _resynchronizing.newest();
    auto* flow = _gameplayStateMachine.get();
    if (flow && flow->IsInitialized()) flow->Set(GameplayStateId::Pause);
    // Noted before the first attempt, which may put another match in its place.
    const auto shown = _matchSubsystem->match() ? _matchSubsystem->match()->id() : "";
    for (GrowingPause pause;; co_await pause.next()) {
        try {
            co_await _matchSubsystem->ResumeOnlineMatch(matchId, viaReconnect);
            break;
        } catch (...) { logFailure(std::current_exception()); }
        if (co_await IsLost(matchId)) co_return co_await LeaveLost();
    }
    // What stands in the arena listens to the match that it was loaded for.
    auto* levels = LevelController::Instance();
    // A different match needs the level loaded again; for the same one it is enough to begin the
    // flow anew.
    auto* match = _matchSubsystem->match();
    if (levels && match && !shown.empty() && match->id() != shown)
        co_return levels->Load(levels->LoadedLevel().value_or(Level::Vedurev), true);
    if (flow && flow->IsInitialized()) flow->ClearAndResetTo(GameplayStateId::Start);
}

Task<> WayBack::Enter(std::string matchId) {
    auto* levels = LevelController::Instance();
    if (!levels) co_return;
    auto level = levels->LoadedLevel();
    // Only these two levels can take up the match where they are. From elsewhere the arena is
    // loaded first.
    if (level == Level::Vedurev || level == Level::TrainingGrounds) co_await Resynchronize(matchId, true);
    else levels->Load(Level::Vedurev, true);
}

Task<> WayBack::LeaveLost() {
    // A second call while the first is still leaving ends here, so the popup comes once.
    auto leaving = _leaving.take();
    if (!leaving) co_return;
    _matchSubsystem->Cleanup();
    auto* levels = LevelController::Instance();
    if (!levels) co_return;
    Promise<> arrived;
    // Added before the load begins, so the arrival can't be missed. Other levels don't count, and
    // the popup waits until the loading screen has gone.
    auto undo = levels->OnHideLoadingScreen.add(this, [arrived](std::optional<Level> level) {
        if (level == Level::MainMenu) arrived.Resolve();
    });
    levels->Load(Level::MainMenu, true);
    co_await arrived;
    undo();
    player::playerMessages().ShowPopup(player::PopupType::MatchLost);
}

}
