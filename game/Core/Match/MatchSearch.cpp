/*
 * Runs the ranked search on two pieces of state, a running flag and the ticket held. Starting
 * places a ticket, the tick of each frame counts the time, and at random intervals the ticket is
 * given back and a broader one asked for. A search can end while a request is still under way, so
 * the flag and the ticket are checked again when a new ticket arrives. Challenge and training
 * tickets are handed to the caller and don't enter this state.
 */
#include "game/Core/Match/MatchSearch.h"

#include "engine/base/Enums.h"
#include "engine/localization/LocalizationSettings.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::match {

DATA_ASSET(MatchSearch, SingleAsset)

std::string MatchSearch::rank() const { return std::string(nameOf(_profileSubsystem->profile().currentRank)); }
float MatchSearch::nextInterval() const {
    return _matchmakingBroadeningInterval.random(Application::current().random());
}

// A ticket that the matchmaker still holds would bring a match that nobody waits for.
void MatchSearch::Reset() {
    // The member is emptied before the request goes out, and nobody waits for the answer. An idle
    // search has no ticket and sends nothing.
    if (!_ticket.empty()) GiveBack(std::exchange(_ticket, {})).forget();
    _seconds = _sinceStep = _sinceTick = 0;
    _untilStep = nextInterval();
    if (std::exchange(_isRunning, false)) _matchSubsystem->OnSearchCancelled();
}

// ---- the ranked search ----------------------------------------------------------------------------------------------
Task<> MatchSearch::Start() {
    if (_isRunning) co_return;
    _broadening = 0;
    _seconds = _sinceStep = _sinceTick = 0;
    _untilStep = nextInterval();
    // Set before the ticket is asked for: PlaceTicket keeps a ticket only while this is true, and
    // a second Start during the wait returns at once.
    _isRunning = true;
    try {
        co_await PlaceTicket();
    } catch (...) {
        _isRunning = false;    // or nothing could start or end a search any more
        logFailure(std::current_exception());
        _matchSubsystem->OnSearchCancelled();
        co_return;
    }
    // The search was ended during the wait, so no start may be announced after its end.
    if (!_isRunning) co_return;
    _matchSubsystem->OnSearchStarted();
    analytics::LogEvent(analytics::EventStartMatchSearch, {{analytics::ParameterRank, rank()}, {"ticket", _ticket}});
}

Task<> MatchSearch::PlaceTicket() {
    auto ticket = co_await matchmaker().Search(_broadening);
    // Kept only while the search runs and holds no other ticket. After a quick cancel and restart
    // two requests may overlap: the first ticket to arrive is kept and the second given back.
    if (_isRunning && _ticket.empty()) _ticket = ticket;
    else co_await matchmaker().CancelSearch(ticket);    // cancelled meanwhile
}

// The clock stands still while there is no ticket.
void MatchSearch::Tick() {
    if (!_isRunning || _ticket.empty()) return;
    const float seconds = Application::current().deltaTime();
    for (float* timer : {&_seconds, &_sinceStep, &_sinceTick}) *timer += seconds;
    const bool isBroadening = _sinceStep >= _untilStep;
    if (_sinceTick >= 1) {
        // Starts again from zero without carrying the rest over. With frames of 0.4 seconds the
        // tick comes after 1.2, while _seconds still has the full sum to report.
        _sinceTick = 0;
        _matchSubsystem->OnSearchTick(_seconds);
    }
    if (!isBroadening) return;
    _sinceStep = 0;
    _untilStep = nextInterval();
    Broaden().forget();
}

Task<> MatchSearch::Broaden() {
    // Counting starts at 0, so a limit of 5 allows five steps; after that the ticket stays where
    // it is.
    if (_matchSubsystem->match() || _broadening == _maxMatchmakingBroadening) co_return;
    co_await Pause();
    // Raised between giving back and asking again, because PlaceTicket sends the level it finds at
    // that moment.
    ++_broadening;
    _matchSubsystem->OnSearchBroadening();
    co_await Continue();
}

Task<> MatchSearch::Pause() {
    if (!_isRunning || _ticket.empty()) co_return;
    co_await GiveBack(std::exchange(_ticket, {}));
    _matchSubsystem->OnSearchPaused();
}

Task<> MatchSearch::Continue() {
    communication::GrowingPause pause;
    // Does nothing while a ticket is held, so whoever wants a new one has to give back or clear
    // the old one first.
    while (_isRunning && _ticket.empty()) {
        try {
            co_await PlaceTicket();
            if (_isRunning) _matchSubsystem->OnSearchContinued();
            co_return;
        } catch (const net::ApiFailure& refusal) {
            // Asking again with the same army would bring the same refusal, so this one ends the
            // loop. Other failures are logged and tried again after a pause.
            if (wire::NakamaErrors(refusal.statusCode) == wire::NakamaErrors::InvalidArgument) break;
            logFailure(std::current_exception());
        } catch (...) { logFailure(std::current_exception()); }
        co_await pause.next();    // a search without a ticket would last for ever
    }
    if (!_isRunning || !_ticket.empty()) co_return;
    // He may have changed his army meanwhile, and what is left of it can't fight.
    co_await Cancel();
    player::playerMessages().ShowToast(localization::translated("MainMenu/SearchRefused"), false);
}

Task<bool> MatchSearch::GiveBack(std::string ticket) {
    // Failures caught here come out as false and don't reach the caller. A lost connection isn't
    // even logged.
    try {
        co_await matchmaker().CancelSearch(std::move(ticket));
        co_return true;
    } catch (const net::ConnectionFailure&) {    // with the connection the server has dropped its tickets
    } catch (...) { logFailure(std::current_exception()); }
    co_return false;
}

Task<bool> MatchSearch::Cancel() {
    if (!_isRunning) co_return true;
    auto ticket = std::exchange(_ticket, {});
    _isRunning = false;    // a ticket that is still on its way is given back when it comes
    // Without a ticket the result is true and the server isn't asked. GiveBack gets a copy, as the
    // ticket is logged further down.
    const bool isGivenBack = ticket.empty() || co_await GiveBack(ticket);
    _broadening = 0;
    _sinceStep = _sinceTick = 0;
    _matchSubsystem->OnSearchCancelled();
    analytics::LogEvent(analytics::EventEndMatchSearch, {{analytics::ParameterRank, rank()},
                                                         {analytics::ParameterReason, "cancelled"},
                                                         {analytics::ParameterDuration, std::exchange(_seconds, 0.f)},
                                                         {"ticket", ticket}});
    co_return isGivenBack;
}

void MatchSearch::HandleMatchFound() {
    // The search still counts as running until HandleMatchMade. With no ticket the clock stops, so
    // _seconds keeps the duration that LogFound reports.
    _ticket.clear();
    _broadening = 0;
}

// Reads the ticket from the event, since HandleMatchFound has already cleared the member.
void MatchSearch::LogFound(const net::MatchmakerMatched& matched) const {
    analytics::LogEvent(analytics::EventEndMatchSearch, {{analytics::ParameterRank, rank()},
                                                         {analytics::ParameterReason, "match_found"},
                                                         {analytics::ParameterDuration, _seconds},
                                                         {"ticket", matched.ticket},
                                                         {"match_id", matched.matchId}});
}

// ---- other searches -------------------------------------------------------------------------------------------------
Task<std::string> MatchSearch::StartChallenge(std::string opponentId) {
    if (_isRunning) co_return "";
    auto ticket = co_await matchmaker().StartChallenge(std::move(opponentId));
    analytics::LogEvent("start_match_battle_tower_search", {{analytics::ParameterRank, rank()}, {"ticket", ticket}});
    co_return ticket;
}

Task<std::string> MatchSearch::StartTraining() {
    if (_isRunning) co_return "";
    auto ticket = co_await matchmaker().StartTraining();
    analytics::LogEvent("start_match_training_search", {{analytics::ParameterRank, rank()}, {"ticket", ticket}});
    co_return ticket;
}

Task<bool> MatchSearch::Cancel(std::string ticket) {
    // An empty ticket is what StartChallenge and StartTraining return during a ranked search, so
    // there is nothing to give back.
    if (ticket.empty()) co_return true;
    const bool isGivenBack = co_await GiveBack(ticket);
    analytics::LogEvent(
        "end_match_search_battle_tower",
        {{analytics::ParameterRank, rank()}, {analytics::ParameterReason, "cancelled"}, {"ticket", ticket}});
    co_return isGivenBack;
}

}
