/*
 * Runs one match: requests and the turn clock both go through `run`, which works on a copy of the
 * state and takes it over when the function succeeds. The course then follows what happened, and
 * the match is judged by it. Answers to requests are returned, while what the clock causes goes
 * out through OnEvent, whose receiver may end the match in the middle of a tick.
 */
#include "rules/RulesMatch.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "rules/Functions.h"

namespace tindlewick::rules {
using enum wire::ErrorCode;

void Match::Init(MatchState state) {
    // An undefined effect is only warned of, and the match starts all the same.
    for (auto& [skill, definition] : _rules.gameplay.skillConstants.definitions)
        for (auto& [effect, duration] : definition.statusEffects)
            if (!_rules.gameplay.statusEffectConstants.definitions.contains(effect))
                logWarning("{} brings {}, which the configuration doesn't define",
                           enumeratorsOf<SkillType>().name(int(skill)),
                           enumeratorsOf<StatusEffectType>().name(int(effect)));
    _paused = false;
    _running.emplace().state = std::move(state);
    _running->timer.Start(_rules.gameplay.timePerTurn);
}

void Match::Pause() {
    _paused = true;
    if (_running) _running->timer.ticking = false;
}
void Match::Resume() {
    _paused = false;
    if (_running) _running->timer.ticking = true;
}
void Match::End() { _running.reset(); }

FuncResult Match::Handle(wire::RequestCode code, const wire::MatchRequest& message) {
    if (_paused) return Err(Generic, "Match is paused");
    if (!_running) return Err(Generic, "Uninitialized match");
    auto function = functionFor(code);
    if (!function) return Err(Generic, "Unknown match request code, unable to handle request");
    // A preview works on a copy that is then dropped, so the running state stays as it was.
    if (code == wire::RequestCode::PreviewAttack) {
        auto copy = _running->state;
        return function(_rules, copy, message);
    }
    return run(function, message, true);
}

FuncResult Match::run(FuncResult (*function)(const Rules&, MatchState&, const wire::MatchRequest&),
                      const wire::MatchRequest& message, bool byRequest) {
    // A function that fails halfway has changed only this copy.
    auto next = _running->state;
    auto result = function(_rules, next, message);
    if (!result.isOk()) return result;

    // The player is taken from the old state: after the end of a turn the new one may already name
    // the other side.
    auto player = std::exchange(_running->state, std::move(next)).currentPlayer;
    for (auto& response : result.responses) {
        if (response.code() == wire::ResponseCode::TurnChanged) _running->timer.Reset();
        if (response.code() == wire::ResponseCode::MatchResult) _running->ended = true;
    }
    // The course must be brought up to date before reportEnd, which judges by it.
    _running->course.follow(_rules, _running->state, player, result, byRequest);
    reportEnd(result);
    return result;
}

void Match::reportEnd(FuncResult& result) {
    if (!isJudged || _running->ended) return;
    auto end = judge(_running->state, _running->course);
    if (!end) return;
    _running->ended = true;
    result.responses.push_back({MatchResultService::Create(_rules, _running->course, *end)});
}

void Match::raise(const FuncResult& result) const {
    if (OnEvent && !result.responses.empty()) OnEvent(result);
}

void Match::Tick(float seconds) {
    if (!_running || !_running->timer.ticking) return;
    _running->course.seconds += seconds;
    auto& timer = _running->timer;
    timer.ticks += seconds;
    // One update a tick at the most, so a long frame is made up for in the following ones. With a
    // timeout of 30, reaching 1 second leaves 29 and sets the next update to 2.
    if (timer.ticks >= float(timer.nextUpdateTime)) {
        --timer.timer, ++timer.nextUpdateTime;
        raise(Ok(wire::TimerUpdateResponse{int(timer.ticks), timer.timer, _running->state.currentPlayer}));
    }
    // Whoever was told may have ended the match.
    if (_running && _running->timer.timer <= 0) {
        // Reset whatever EndTurn answers: if it failed with the timer still at 0, it would be
        // called again on the next tick.
        _running->timer.Reset();
        raise(run(EndTurn, {}, false));
    }
    if (!_running) return;
    // Starts empty, and raise stays silent unless reportEnd has added a result.
    FuncResult end;
    reportEnd(end);
    raise(end);
}

// Needs a running match, as do the accessors of the state, the course and the timer.
std::string Match::save() const { return toJson(*_running); }
void Match::restore(const MatchRecords& records, std::string_view saved) {
    auto running = fromJson<RunningMatch>(saved);
    records.giveTo(running.state);
    _running = std::move(running);
}

}
