/*
 * Owns the current match and steers it from search to disposal. The search brings a matched event,
 * which creates the online match and joins it; the server's start message then fills it and loads
 * the arena. Local, computer and tutorial matches skip the search and are made directly from
 * settings or profiles. Pauses, reconnects and refused requests lead to a resynchronization
 * through the way back, or to a renewed ticket if a search was under way. Making a match first
 * disposes of the one before, so at most one is held.
 */
#include "game/Core/Match/MatchSubsystem.h"
#include "engine/base/Enums.h"
#include "engine/localization/LocalizationSettings.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Match/TutorialMatch.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::match {

DATA_ASSET(GameplayFlow, ScriptableObjectSubsystem)
DATA_ASSET(TutorialFlow, ScriptableObjectSubsystem)
DATA_ASSET(MatchSubsystem, ScriptableObjectSubsystem)

using communication::GrowingPause;
using scenes::Level, scenes::LevelController;

// ---- its life -----------------------------------------------------------------------------------------------------
void MatchSubsystem::Setup() {
    ScriptableObjectSubsystem::Setup();
    _match = nullptr;
    _isPlaying = matchWon = didRankUp = false;
    _search->Reset();

    // Ending the old subscriptions first keeps a repeated Setup from having its handlers called
    // twice for one event.
    _listening.end();
    auto& channel = nakama().gameplay();
    _listening.on(channel.OnMatchResume, _wayBack.get(), &WayBack::HandleMatchResume);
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
    _search->Tick();
}

void MatchSubsystem::Dispose() {
    ScriptableObjectSubsystem::Dispose();
    // Only the HUD and the feedbacks are carried over; everything else in the scene goes back to
    // its default.
    _scene = {.HUD = _scene.HUD, .Feedbacks = _scene.Feedbacks};
    Cleanup();
    _listening.end();
}

void MatchSubsystem::Cleanup() {
    // matchWon and didRankUp are left as they are, so the result outlasts the match. Setup clears
    // them.
    _isPlaying = _wasSearchingBeforePause = false;
    _wayBack->lastActivePlayer = Player::None;
    DisposeMatch();
    _search->Reset();
}

Gameplay MatchSubsystem::gameplay() const {
    // The match is filled into a copy, so the stored scene never holds on to one that has been
    // disposed of.
    auto scene = _scene;
    scene.Match = match();
    return scene;
}

bool MatchSubsystem::DidReconnect() const {
    return nakama().HadReconnectSinceLessThan(std::chrono::milliseconds(_msToCheckForReconnect));
}

// ---- the application and the line come and go ----------------------------------------------------------------------
void MatchSubsystem::OnApplicationStateChanged(bool paused) {
    ScriptableObjectSubsystem::OnApplicationStateChanged(paused);
    if (Running()) HandleApplicationPause(paused).forget();
}

Task<> MatchSubsystem::HandleApplicationPause(bool paused) {
    // The order of the branches matters: a search is handled before a running match. The flag is
    // taken back only on return, because the exchange isn't evaluated while paused is true, and a
    // second return doesn't continue the search again.
    if (paused && isSearching()) {
        _wasSearchingBeforePause = true;
        co_await _search->Pause();
    } else if (!paused && std::exchange(_wasSearchingBeforePause, false)) co_await _search->Continue();
    else if (_isPlaying && paused && _gameplayStateMachine) _gameplayStateMachine->Set(GameplayStateId::Pause);
    else if (_isPlaying && match()) co_await _wayBack->Resynchronize(match()->id(), false);
}

Task<> MatchSubsystem::HandleReconnect() {
    if (_isPlaying) {
        // Only an online match has a state on the server to catch up with; the other kinds go on
        // as they were.
        if (!match() || match()->type() != MatchType::Online) co_return;
        // Noted before the resynchronization, which may put another side on turn.
        _wayBack->lastActivePlayer = match()->activePlayer();
        co_return co_await _wayBack->Resynchronize(match()->id(), true);
    }
    // Asked before the wait and again after it: the search is renewed only if it was on at the
    // reconnect and nobody has cancelled it since.
    const bool wasSearching = isSearching();
    auto running = co_await GetRunningMatch();
    if (!running.empty()) co_return co_await _wayBack->Enter(running);
    if (!wasSearching || !isSearching()) co_return;
    // Clears the stale ticket. Otherwise Continue would find one in place and not ask for another.
    _search->HandleConnectionLost();
    co_await _search->Continue();
}

Task<> MatchSubsystem::HandleError(wire::ErrorCode code, std::string message) {
    if (code == wire::ErrorCode::AlreadySelectedFormation) co_return;    // it changes nothing
    // A match that is paused or not online isn't resynchronized over an error. This also filters
    // the inconsistent-state errors that Run passes on.
    if (!match() || match()->paused() || match()->type() != MatchType::Online) co_return;
    logWarning("The match refused a request ({}): {}", int(code), message);
    co_await _wayBack->Resynchronize(match()->id(), false);
}

Task<> MatchSubsystem::ResumeOnlineMatch(std::string matchId, bool viaReconnect) {
    // The flag is raised only when the resume succeeded; after a failure it keeps its value.
    if (co_await _wayBack->Resume(std::move(matchId), viaReconnect)) _isPlaying = true;
}

// ---- an online match ------------------------------------------------------------------------------------------------
Task<> MatchSubsystem::HandleMatchFound(net::MatchmakerMatched matched) {
    _search->HandleMatchFound();
    // Kept for later because the search has to be logged whether or not this worked, and C++
    // allows no co_await inside a catch block.
    std::exception_ptr failure;
    try {
        // The match has to exist before joining, as the start message may follow at once and
        // HandleMatchStart turns it away when there is no match.
        co_await NewOnlineMatch(matched);
        co_await Join(matched.matchId);
    } catch (const std::exception&) { failure = std::current_exception(); }
    _search->LogFound(matched);
    if (!failure) co_return;
    player::playerMessages().ShowErrorMessage(failure);
    DisposeMatch();
    // NewOnlineMatch has already ended the search without telling anybody, so the listeners learn
    // of it here.
    if (!isSearching()) OnSearchCancelled();
    // Who still belongs to it could look for no other one.
    if (auto running = co_await GetRunningMatch(); !running.empty()) co_await _wayBack->Enter(running);
}

Task<> MatchSubsystem::NewOnlineMatch(net::MatchmakerMatched matched) {
    // Comes before the first wait, so that the search no longer counts as running while the
    // configuration and the opponent's profile are fetched.
    _search->HandleMatchMade();
    DisposeMatch();
    co_await _configSubsystem->RefreshGameplayConfig();
    _commandsSubsystem->Clear();
    Profiles profiles{_profileSubsystem->profile()};
    // The opponent is the first user with another id than the player's own. If there is none, the
    // opponent's profile stays at its default.
    for (auto& user : matched.users)
        if (user.presence.userId != profiles.player.userId) {
            profiles.opponent = co_await GetProfile(user.presence.userId);
            break;
        }
    Run(_matchFactory->Online(matched.matchId, std::move(profiles)));
}

// Who was refused is asked again a few times, or whoever deletes his account would keep the other one waiting for ever.
// The match itself tells his name.
Task<profile::Profile> MatchSubsystem::GetProfile(std::string userId) {
    int refusals = 0;
    // Network problems are retried without limit and don't count as refusals. A refusal, a network
    // problem and two more refusals make four attempts, and the last one ends the loop. Exceptions
    // of other types go on to the caller.
    for (GrowingPause pause;; co_await pause.next()) {
        try {
            co_return co_await _profileSubsystem->GetProfile(userId);
        } catch (const wire::RpcException& failure) {
            logFailure(std::current_exception());
            if (failure.code != wire::ErrorCode::NetworkProblem && ++refusals == 3) break;
        }
    }
    profile::Profile unknown;
    unknown.userId = userId;
    co_return unknown;
}

Task<> MatchSubsystem::Join(std::string matchId) {
    // Emptied before the wait, so that presence events arriving during the join aren't measured
    // against the session of an earlier one; HandleMatchPresence ignores them while this is empty.
    _ownSession.clear();
    _ownSession = (co_await nakama().match().Join(std::move(matchId))).self.sessionId;
}

// The server notices a lost line late: then it tells of the old connection while the player has long come back.
void MatchSubsystem::HandleMatchPresence(const net::MatchPresenceEvent& event) {
    if (!match() || event.matchId != match()->id() || _ownSession.empty()) return;
    // Compares sessions and not users: the player's old connection has the same user id but
    // another session, and its leaving must not end the match.
    if (std::ranges::count(event.leaves, _ownSession, &net::UserPresence::sessionId)) DisposeMatch();
}

void MatchSubsystem::HandleMatchStart(const wire::MatchStartResponse& response) {
    auto* match = this->match();
    if (!match) return logError("{}: There is not match present to start", LogAssistant::Prefix(*this));
    // A side without an opponent is neither A nor B, and the names and the context below couldn't
    // be assigned to it.
    if (wire::Opponent(response.player) == Player::None) {
        logError("{}: The match doesn't say whose side this is", LogAssistant::Prefix(*this));
        return LeaveLostMatch().forget();
    }
    match->setOpponentName(response.player == Player::A ? response.playerBName : response.playerAName);
    match->Initialize(MatchContext::From(response));
    analytics::LogEvent(fmt::format("{}_match_start", nameOf(match->mode())), {{"match_id", match->id()}});
    _isPlaying = true;
    // An arena name that matches no level falls back to Vedurev, so the match still gets a scene.
    auto arena = fromName<Level>(response.layout.arena).value_or(Level::Vedurev);
    if (auto* levels = LevelController::Instance()) levels->Load(arena, true);
}

// ---- any match ------------------------------------------------------------------------------------------------------
void MatchSubsystem::Run(Pin<Match> match) {
    _match = std::move(match);
    _matchEvents.on(_match->events().Gameplay.OnPreEnd, this, &MatchSubsystem::HandleMatchPreEnd);
    // The match finding its own state inconsistent is treated like a refusal by the server:
    // HandleError fetches the state again.
    _matchEvents.atEnd(_match->events().Errors.OnInconsistentStateError.add(
        this, [this] { HandleError(wire::ErrorCode::Generic, "Inconsistent local state").forget(); }));
}

void MatchSubsystem::DisposeMatch() {
    // The subscriptions end first, so that disposing of the match can't call back into these
    // handlers.
    _matchEvents.end();
    // The member is empty before Dispose runs, so code called from there finds no current match,
    // and a second call does nothing.
    if (auto match = std::exchange(_match, nullptr)) match->Dispose();
}

// Takes the factory method as a parameter so that each offline kind goes through the same steps.
// The reference returned is good only as long as this match is the current one.
Match& MatchSubsystem::begin(Pin<Match> (MatchFactory::*make)(Profiles), Profiles profiles) {
    DisposeMatch();
    _commandsSubsystem->Clear();
    _match = ((*_matchFactory).*make)(std::move(profiles));
    return *_match;
}

Profiles MatchSubsystem::namedProfiles(std::string player, std::string opponent) const {
    // Both sides start as copies of the player's own profile, so the opponent has the same rank
    // and user id and differs only in name.
    Profiles profiles{_profileSubsystem->profile(), _profileSubsystem->profile()};
    profiles.player.userName = std::move(player);
    profiles.opponent.userName = std::move(opponent);
    return profiles;
}

// The match comes back without a context; NewMatch, or whoever else calls this, has to initialize
// it.
Match& MatchSubsystem::NewLocalMatch(std::optional<Profiles> profiles) {
    return begin(&MatchFactory::Local, profiles ? std::move(*profiles) : namedProfiles("Player", "Opponent"));
}
Match& MatchSubsystem::NewAIMatch(std::optional<Profiles> profiles) {
    return begin(&MatchFactory::AI, profiles ? std::move(*profiles) : namedProfiles("Player", "AI"));
}

Match& MatchSubsystem::NewTutorialMatch(std::optional<Profiles> profiles) {
    return beginTutorial(*_tutorialMatchSettings, std::move(profiles));
}
// Whoever learns with them is to know them when they stand in his army.
static void callOwnHeroes(std::vector<wire::GameplayPawn>& army) {
    auto& heroes = library().single<heroes::HeroesSubsystem>();
    // Works on a list of its own, from which heroes are struck off below without touching the
    // armory.
    auto own = library().single<armory::ArmorySubsystem>().GetPawns(wire::ArmoryType::Ranked);
    for (auto& pawn : army) {
        auto next = std::ranges::find(own, pawn.type, &wire::ArmoryPawn::type);
        if (next == own.end()) continue;
        if (auto hero = heroes.GetHeroById(next->heroId))
            pawn.heroId = hero->id, pawn.name = heroes.GetHeroName(*hero), pawn.level = hero->level;
        // Each own pawn is used once. With two pawns of a type in the lesson and one in the
        // player's army, the first gets the hero's name and level and the second keeps what the
        // settings gave it.
        own.erase(next);
    }
}

Match& MatchSubsystem::beginTutorial(const LocalMatchSettings& settings, std::optional<Profiles> profiles) {
    // Profiles passed in come first, then those of the settings, and last a made-up pair that both
    // start at the lowest named rank here, PeasantI.
    if (!profiles) profiles = settings.CustomProfiles();
    if (!profiles) {
        profiles = namedProfiles(localization::translated("HUD/You"), localization::translated("HUD/Opponent"));
        profiles->player.currentRank = profiles->opponent.currentRank = wire::Rank::PeasantI;
    }
    auto& match = begin(&MatchFactory::Tutorial, std::move(*profiles));
    auto context = MatchContext::From(settings);
    // Replaces whatever commander the settings name for side A with the player's own, without a
    // pet. It has to happen before Initialize, which takes the context as it stands.
    context.commanders.set(Player::A, {_profileSubsystem->profile().commanderType, items::NftType::None});
    callOwnHeroes(context.armories.slot(Player::A));
    match.Initialize(context);
    // The cast holds because MatchFactory::Tutorial creates a TutorialMatch and nothing else.
    static_cast<TutorialMatch&>(match).StaminaOfTurns = settings.StaminaOfTurns();
    return match;
}

Match* MatchSubsystem::NewMatch(const LocalMatchSettings& settings) {
    auto profiles = settings.CustomProfiles();
    Match* match = nullptr;
    switch (settings.Type()) {
    case MatchType::Local: match = &NewLocalMatch(std::move(profiles)); break;
    case MatchType::AI: match = &NewAIMatch(std::move(profiles)); break;
    // Returns directly, since beginTutorial has already initialized the match with its adjusted
    // context; the call below would overwrite that.
    case MatchType::Tutorial: return &beginTutorial(settings, std::move(profiles));
    // Other types, online among them, can't be made from local settings. The caller gets null and
    // the current match stays untouched.
    default: return nullptr;
    }
    match->Initialize(MatchContext::From(settings));
    return match;
}

}
