#include "game/Core/Match/MatchSubsystem.h"
#include "engine/base/Enums.h"
#include "engine/localization/LocalizationSettings.h"
#include "game/Core/Match/LocalMatch.h"
#include "game/Core/Match/TutorialMatch.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::match {

DATA_ASSET(GameplayFlow, ScriptableObjectSubsystem)
DATA_ASSET(TutorialFlow, ScriptableObjectSubsystem)
DATA_ASSET(MatchFactory, SingleAsset)
DATA_ASSET(MatchSubsystem, ScriptableObjectSubsystem)

using communication::GrowingPause;
using scenes::Level, scenes::LevelController;

Pin<Match> MatchFactory::Online(std::string id, Profiles profiles) {
    auto match = Create<OnlineMatch>(std::move(id), std::move(profiles), *this);
    match->SetCommunicator(communication->nakama());
    return match;
}

Pin<Match> MatchFactory::Local(Profiles profiles) {
    auto match = Create<LocalMatch>(std::move(profiles), *this);
    match->SetCommunicator(communication->local());
    return match;
}

Pin<Match> MatchFactory::AI(Profiles profiles) {
    auto match = Create<AIMatch>(std::move(profiles), *this);
    match->SetCommunicator(communication->local());
    return match;
}

Pin<Match> MatchFactory::Tutorial(Profiles profiles) {
    auto match = Create<TutorialMatch>(std::move(profiles), *this);
    match->RelayCommands();
    return match;
}

// ---- its life -----------------------------------------------------------------------------------------------------
void MatchSubsystem::Setup() {
    ScriptableObjectSubsystem::Setup();
    _match = nullptr;
    _matchMakingToken.clear();
    _isSearching = _isPlaying = matchWon = didRankUp = false;
    _matchmakingTimer = _intervalTimer = _tickTimer = 0;
    _nextInterval = _matchmakingBroadeningInterval.random(Application::current().random());

    _listening.end();
    auto& channel = nakama().gameplay();
    _listening.on(channel.OnMatchResume, this, &MatchSubsystem::HandleMatchResume);
    _listening.on(channel.OnRefused, this, &MatchSubsystem::HandleError);
    _listening.on(nakama().OnReconnect, this, &MatchSubsystem::HandleReconnect);
    _listening.on(nakama().OnMatchMakerMatched, this, &MatchSubsystem::HandleMatchFound);
    _listening.on(nakama().OnMatchPresence, this, &MatchSubsystem::HandleMatchPresence);
    _listening.on(channel.OnMatchStart, this, &MatchSubsystem::HandleMatchStart);
}

void MatchSubsystem::Update() {
    if (match()) _match->Update();
}

void MatchSubsystem::LateUpdate() {
    ScriptableObjectSubsystem::LateUpdate();
    TickMatchmakingTimer().forget();
}

void MatchSubsystem::Dispose() {
    ScriptableObjectSubsystem::Dispose();
    _scene = {.HUD = _scene.HUD, .Feedbacks = _scene.Feedbacks};
    Cleanup();
    _listening.end();
}

// A ticket that the matchmaker still holds would bring a match that nobody waits for.
void MatchSubsystem::Cleanup() {
    if (!_matchMakingToken.empty()) GiveBack(std::exchange(_matchMakingToken, {})).forget();
    const bool wasSearching = std::exchange(_isSearching, false);
    _isPlaying = _wasSearchingBeforePause = false;
    _lastActivePlayerBeforeReconnect = Player::None;
    _intervalTimer = _matchmakingTimer = _tickTimer = 0;
    DisposeMatch();
    if (wasSearching) OnSearchCancelled();
}

Gameplay MatchSubsystem::gameplay() const {
    auto scene = _scene;
    scene.Match = match();
    return scene;
}

bool MatchSubsystem::DidReconnect() const {
    return nakama().HadReconnectSinceLessThan(std::chrono::milliseconds(_msToCheckForReconnect));
}

std::string MatchSubsystem::rank() const { return std::string(nameOf(_profileSubsystem->profile().currentRank)); }

// ---- searching ----------------------------------------------------------------------------------------------------
Task<> MatchSubsystem::PlaceTicket() {
    auto ticket = co_await nakama().match().Search(_matchmakingBroadening);
    if (_isSearching && _matchMakingToken.empty()) _matchMakingToken = ticket;
    else co_await nakama().match().CancelSearch(ticket);    // cancelled meanwhile
}

Task<> MatchSubsystem::StartSearch() {
    if (_isSearching) co_return;
    _matchmakingBroadening = 0;
    _matchmakingTimer = _intervalTimer = _tickTimer = 0;
    _nextInterval = _matchmakingBroadeningInterval.random(Application::current().random());
    _isSearching = true;
    try {
        co_await PlaceTicket();
    } catch (...) {
        _isSearching = false;    // or nothing could start or end a search any more
        logFailure(std::current_exception());
        OnSearchCancelled();
        co_return;
    }
    if (!_isSearching) co_return;
    OnSearchStarted();
    analytics::LogEvent(analytics::EventStartMatchSearch,
                        {{analytics::ParameterRank, rank()}, {"ticket", _matchMakingToken}});
}

Task<> MatchSubsystem::TickMatchmakingTimer() {
    if (!_isSearching || _matchMakingToken.empty()) co_return;
    float seconds = Application::current().deltaTime();
    _matchmakingTimer += seconds;
    _intervalTimer += seconds;
    _tickTimer += seconds;
    bool isBroadening = _intervalTimer >= _nextInterval;
    if (_tickTimer >= 1) {
        _tickTimer = 0;
        OnSearchTick(_matchmakingTimer);
    }
    if (!isBroadening) co_return;
    _intervalTimer = 0;
    _nextInterval = _matchmakingBroadeningInterval.random(Application::current().random());
    co_await BroadenSearch();
}

Task<> MatchSubsystem::BroadenSearch() {
    if (match() || _matchmakingBroadening == _maxMatchmakingBroadening) co_return;
    co_await PauseSearch();
    ++_matchmakingBroadening;
    OnSearchBroadening();
    co_await ContinueSearch();
}

Task<> MatchSubsystem::PauseSearch() {
    if (!_isSearching || _matchMakingToken.empty()) co_return;
    co_await GiveBack(std::exchange(_matchMakingToken, {}));
    OnSearchPaused();
}

Task<> MatchSubsystem::ContinueSearch() {
    GrowingPause pause;
    while (_isSearching && _matchMakingToken.empty()) {
        try {
            co_await PlaceTicket();
            if (_isSearching) OnSearchContinued();
            co_return;
        } catch (...) { logFailure(std::current_exception()); }
        co_await pause.next();    // a search without a ticket would last for ever
    }
}

Task<bool> MatchSubsystem::GiveBack(std::string ticket) {
    try {
        co_await nakama().match().CancelSearch(std::move(ticket));
        co_return true;
    } catch (const net::ConnectionFailure&) {    // with the connection the server has dropped its tickets
    } catch (...) { logFailure(std::current_exception()); }
    co_return false;
}

Task<bool> MatchSubsystem::CancelSearch() {
    if (!_isSearching) co_return true;
    auto ticket = std::exchange(_matchMakingToken, {});
    _isSearching = false;    // a ticket that is still on its way is given back when it comes
    bool isGivenBack = ticket.empty() || co_await GiveBack(ticket);
    _matchmakingBroadening = 0;
    _intervalTimer = _tickTimer = 0;
    OnSearchCancelled();
    analytics::LogEvent(analytics::EventEndMatchSearch,
                        {{analytics::ParameterRank, rank()},
                         {analytics::ParameterReason, "cancelled"},
                         {analytics::ParameterDuration, std::exchange(_matchmakingTimer, 0.f)},
                         {"ticket", ticket}});
    co_return isGivenBack;
}

Task<bool> MatchSubsystem::CancelSearch(std::string matchMakingToken) {
    if (matchMakingToken.empty()) co_return true;
    bool isGivenBack = co_await GiveBack(matchMakingToken);
    analytics::LogEvent(
        "end_match_search_battle_tower",
        {{analytics::ParameterRank, rank()}, {analytics::ParameterReason, "cancelled"}, {"ticket", matchMakingToken}});
    co_return isGivenBack;
}

Task<std::string> MatchSubsystem::StartBattleTowerChallenge(std::string opponentId) {
    if (_isSearching) co_return "";
    auto ticket = co_await nakama().match().StartChallenge(std::move(opponentId));
    analytics::LogEvent("start_match_battle_tower_search", {{analytics::ParameterRank, rank()}, {"ticket", ticket}});
    co_return ticket;
}

Task<std::string> MatchSubsystem::StartTrainingMatch() {
    if (_isSearching) co_return "";
    auto ticket = co_await nakama().match().StartTraining();
    analytics::LogEvent("start_match_training_search", {{analytics::ParameterRank, rank()}, {"ticket", ticket}});
    co_return ticket;
}

Task<> MatchSubsystem::HandleMatchFound(net::MatchmakerMatched matched) {
    _matchId = matched.matchId;
    _matchMakingToken.clear();    // it is used up, whatever comes of the match
    _matchmakingBroadening = 0;
    auto duration = _matchmakingTimer;
    std::exception_ptr failure;
    try {
        co_await NewOnlineMatch(matched);
        co_await nakama().match().Join(matched.matchId);
    } catch (const std::exception&) { failure = std::current_exception(); }
    analytics::LogEvent(analytics::EventEndMatchSearch, {{analytics::ParameterRank, rank()},
                                                         {analytics::ParameterReason, "match_found"},
                                                         {analytics::ParameterDuration, duration},
                                                         {"ticket", matched.ticket},
                                                         {"match_id", matched.matchId}});
    if (!failure) co_return;
    player::playerMessages().ShowErrorMessage(failure);
    DisposeMatch();
    _matchId.clear();
    if (!_isSearching) OnSearchCancelled();
    // Who still belongs to it could look for no other one.
    if (auto running = co_await GetRunningMatch(); !running.empty()) co_await EnterRunningMatch(running);
}

void MatchSubsystem::OnApplicationStateChanged(bool paused) {
    ScriptableObjectSubsystem::OnApplicationStateChanged(paused);
    if (Running()) HandleApplicationPause(paused).forget();
}

Task<> MatchSubsystem::HandleApplicationPause(bool paused) {
    if (paused && _isSearching) {
        _wasSearchingBeforePause = true;
        co_await PauseSearch();
    } else if (!paused && std::exchange(_wasSearchingBeforePause, false)) co_await ContinueSearch();
    else if (_isPlaying && paused && _gameplayStateMachine) _gameplayStateMachine->Set(GameplayStateId::Pause);
    else if (_isPlaying) co_await Resynchronize(_matchId, false);
}

// ---- the match ----------------------------------------------------------------------------------------------------
void MatchSubsystem::Run(Pin<Match> match) {
    _match = std::move(match);
    _matchEvents.on(_match->events().Gameplay.OnPreEnd, this, &MatchSubsystem::HandleMatchPreEnd);
    _matchEvents.atEnd(_match->events().Errors.OnInconsistentStateError.add(
        this, [this] { HandleError(wire::ErrorCode::Generic, "Inconsistent local state").forget(); }));
}

void MatchSubsystem::DisposeMatch() {
    _matchEvents.end();
    if (auto match = std::exchange(_match, nullptr)) match->Dispose();
}

Task<profile::Profile> MatchSubsystem::GetProfile(std::string userId) {
    for (GrowingPause pause;; co_await pause.next()) {
        try {
            co_return co_await _profileSubsystem->GetProfile(userId);
        } catch (const wire::RpcException&) { logFailure(std::current_exception()); }
    }
}

Task<> MatchSubsystem::NewOnlineMatch(net::MatchmakerMatched matched) {
    _isSearching = false;
    DisposeMatch();
    co_await _configSubsystem->RefreshGameplayConfig();
    _commandsSubsystem->Clear();
    Profiles profiles{_profileSubsystem->profile()};
    for (auto& user : matched.users)
        if (user.presence.userId != profiles.player.userId) {
            profiles.opponent = co_await GetProfile(user.presence.userId);
            break;
        }
    Run(_matchFactory->Online(matched.matchId, std::move(profiles)));
}

Match& MatchSubsystem::begin(Pin<Match> (MatchFactory::*make)(Profiles), Profiles profiles) {
    DisposeMatch();
    _commandsSubsystem->Clear();
    _match = ((*_matchFactory).*make)(std::move(profiles));
    return *_match;
}

Profiles MatchSubsystem::namedProfiles(std::string player, std::string opponent) const {
    Profiles profiles{_profileSubsystem->profile(), _profileSubsystem->profile()};
    profiles.player.userName = std::move(player);
    profiles.opponent.userName = std::move(opponent);
    return profiles;
}

Match& MatchSubsystem::NewLocalMatch(std::optional<Profiles> profiles) {
    return begin(&MatchFactory::Local, profiles ? std::move(*profiles) : namedProfiles("Player", "Opponent"));
}
Match& MatchSubsystem::NewAIMatch(std::optional<Profiles> profiles) {
    return begin(&MatchFactory::AI, profiles ? std::move(*profiles) : namedProfiles("Player", "AI"));
}

Match& MatchSubsystem::NewTutorialMatch(std::optional<Profiles> profiles) {
    return beginTutorial(*_tutorialMatchSettings, std::move(profiles));
}
Match& MatchSubsystem::beginTutorial(const LocalMatchSettings& settings, std::optional<Profiles> profiles) {
    if (!profiles) profiles = settings.CustomProfiles();
    if (!profiles) {
        profiles = namedProfiles(localization::translated("HUD/You"), localization::translated("HUD/Opponent"));
        profiles->player.currentRank = profiles->opponent.currentRank = wire::Rank::PeasantI;
    }
    auto& match = begin(&MatchFactory::Tutorial, std::move(*profiles));
    auto context = MatchContext::From(settings);
    context.commanders.set(Player::A, {_profileSubsystem->profile().commanderType, items::NftType::None});
    match.Initialize(context);
    static_cast<TutorialMatch&>(match).StaminaOfTurns = settings.StaminaOfTurns();
    return match;
}

Match* MatchSubsystem::NewMatch(const LocalMatchSettings& settings) {
    auto profiles = settings.CustomProfiles();
    Match* match = nullptr;
    switch (settings.Type()) {
    case MatchType::Local: match = &NewLocalMatch(std::move(profiles)); break;
    case MatchType::AI: match = &NewAIMatch(std::move(profiles)); break;
    case MatchType::Tutorial: return &beginTutorial(settings, std::move(profiles));
    default: return nullptr;
    }
    match->Initialize(MatchContext::From(settings));
    return match;
}

void MatchSubsystem::HandleMatchStart(const wire::MatchStartResponse& response) {
    auto* match = this->match();
    if (!match) return logError("{}: There is not match present to start", LogAssistant::Prefix(*this));
    match->setOpponentName(response.player == Player::A ? response.playerBName : response.playerAName);
    match->Initialize(MatchContext::From(response));
    analytics::LogEvent(fmt::format("{}_match_start", nameOf(match->mode())), {{"match_id", match->id()}});
    _isPlaying = true;
    auto arena = fromName<Level>(response.layout.arena).value_or(Level::Vedurev);
    if (auto* levels = LevelController::Instance()) levels->Load(arena, true);
}

Task<std::string> MatchSubsystem::GetRunningMatch() {
    try {
        co_return (co_await nakama().rpc().GetRunningMatch()).value_or("");
    } catch (const wire::RpcException&) { co_return ""; }
}

Task<std::optional<wire::MatchResultResponse>> MatchSubsystem::GetMatchResult(std::string matchId) {
    try {
        co_return co_await nakama().rpc().GetMatchResult(matchId);
    } catch (...) { logFailure(std::current_exception()); }
    co_return std::nullopt;
}

Task<> MatchSubsystem::ResumeOnlineMatch(std::string matchId, bool viaReconnect) {
    _commandsSubsystem->Clear();
    if (match() && match()->ended()) co_return;
    if (auto result = co_await GetMatchResult(matchId)) {
        if (!match()) _match = _matchFactory->Online(matchId, {});
        co_await _match->End(*result, true);
        co_return;
    }

    co_await _configSubsystem->RefreshGameplayConfig();
    auto response = co_await AskForResume(matchId);
    _matchId = response.matchId;
    auto opponentName = response.player == Player::A ? response.playerBName : response.playerAName;
    if (!match() || match()->id() != response.matchId) {
        DisposeMatch();
        Profiles profiles{_profileSubsystem->profile(), co_await GetProfile(response.opponentId)};
        Run(_matchFactory->Online(response.matchId, std::move(profiles)));
        match()->setPaused(true);    // the other side went on meanwhile, and goes on until the answer is here
        response = co_await AskForResume(matchId);
    } else if (viaReconnect) _lastActivePlayerBeforeReconnect = match()->activePlayer();
    _isPlaying = true;
    match()->setOpponentName(opponentName);
    match()->setPaused(false);
    match()->Resume(std::move(response)).forget();
}

Task<wire::MatchResumeResponse> MatchSubsystem::AskForResume(std::string matchId) {
    if (!_resume || _resume->IsFinished()) {    // whoever asks meanwhile shares the answer
        constexpr int limit = 10'000;
        auto& answer = _resume.emplace();
        PlanAction([answer] { answer.Reject(std::runtime_error("the match doesn't answer")); }, limit);
    }
    auto answer = *_resume;
    co_await nakama().match().Join(matchId);
    co_await nakama().gameplay().Resume(matchId);
    co_return co_await answer;
}

void MatchSubsystem::HandleMatchResume(const wire::MatchResumeResponse& response) {
    if (auto waiting = _resume) waiting->Resolve(response);    // whoever waits may ask again at once
}

// Asked in this order, or a match that ends between the two questions would seem to be lost.
Task<bool> MatchSubsystem::IsLost(std::string matchId) {
    try {
        if (co_await nakama().rpc().GetRunningMatch() == matchId) co_return false;
        co_return !co_await nakama().rpc().GetMatchResult(matchId);
    } catch (const wire::RpcException&) {}    // nobody knows yet
    co_return false;
}

Task<> MatchSubsystem::LeaveLostMatch() {
    auto leaving = _leaving.take();
    if (!leaving) co_return;
    Cleanup();
    _matchId.clear();
    auto* levels = LevelController::Instance();
    if (!levels) co_return;
    Promise<> arrived;
    auto undo = levels->OnHideLoadingScreen.add(this, [arrived](std::optional<Level> level) {
        if (level == Level::MainMenu) arrived.Resolve();
    });
    levels->Load(Level::MainMenu, true);
    co_await arrived;
    undo();
    player::playerMessages().ShowPopup(player::PopupType::MatchLost);
}

// The newest wins; it tries until the server answers, and the match flow begins anew from what the server says.
Task<> MatchSubsystem::Resynchronize(std::string matchId, bool viaReconnect) {
    co_await _resynchronizing.newest();
    auto* flow = _gameplayStateMachine.get();
    if (flow && flow->IsInitialized()) flow->Set(GameplayStateId::Pause);
    const auto shown = match() ? match()->id() : "";
    for (GrowingPause pause;; co_await pause.next()) {
        try {
            co_await ResumeOnlineMatch(matchId, viaReconnect);
            break;
        } catch (...) { logFailure(std::current_exception()); }
        if (co_await IsLost(matchId)) co_return co_await LeaveLostMatch();
    }
    // What stands in the arena listens to the match that it was loaded for.
    auto* levels = LevelController::Instance();
    if (levels && match() && !shown.empty() && match()->id() != shown)
        co_return levels->Load(levels->LoadedLevel().value_or(Level::Vedurev), true);
    if (flow && flow->IsInitialized()) flow->ClearAndResetTo(GameplayStateId::Start);
}

Task<> MatchSubsystem::HandleReconnect() {
    if (_isPlaying) {
        if (!match() || match()->type() != MatchType::Online) co_return;
        _lastActivePlayerBeforeReconnect = match()->activePlayer();
        co_await Resynchronize(_matchId, true);
        co_return;
    }
    bool wasSearching = _isSearching;
    auto running = co_await GetRunningMatch();
    if (running.empty()) {
        if (!wasSearching || !_isSearching) co_return;
        _matchMakingToken.clear();    // the server forgot it with the connection
        co_await ContinueSearch();
        co_return;
    }
    co_await EnterRunningMatch(running);
}

Task<> MatchSubsystem::EnterRunningMatch(std::string matchId) {
    auto* levels = LevelController::Instance();
    if (!levels) co_return;
    auto level = levels->LoadedLevel();
    if (level == Level::Vedurev || level == Level::TrainingGrounds) co_await Resynchronize(matchId, true);
    else levels->Load(Level::Vedurev, true);
}

void MatchSubsystem::HandleMatchPresence(const net::MatchPresenceEvent& event) {
    if (event.matchId != _matchId) return;
    auto& own = _profileSubsystem->profile().userId;
    if (std::ranges::none_of(event.leaves, [&](auto& user) { return user.userId == own; })) return;
    _matchId.clear();
    DisposeMatch();
}

void MatchSubsystem::AddLootDrop(const wire::ReceivedReward& lootDrop) {
    if (!_lastLootDrops) _lastLootDrops.emplace();
    _lastLootDrops->Add(lootDrop);
}

Task<> MatchSubsystem::HandleError(wire::ErrorCode code, std::string message) {
    if (code == wire::ErrorCode::AlreadySelectedFormation) co_return;    // it changes nothing
    if (!match() || match()->paused() || match()->type() != MatchType::Online) co_return;
    logWarning("The match refused a request ({}): {}", int(code), message);
    co_await Resynchronize(match()->id(), false);
}

}
