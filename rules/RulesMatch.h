#pragma once

#include "rules/MatchEnd.h"

namespace tindlewick::rules {

/// Counts the seconds of a turn, one a frame at the most. They stay aligned to the start of the match.
struct TurnTimer {
    bool ticking = false;
    std::int32_t timeout = 0, timer = 0;    ///< of a turn, and left of this one
    float ticks = 0;                        ///< since the start
    std::int32_t nextUpdateTime = 1;
    FIELDS(ticking, timeout, timer, ticks, nextUpdateTime)

    void Start(int seconds) { *this = {true, seconds, seconds, 0, 1}; }
    void Stop() { ticking = false, Reset(); }
    void Reset() { timer = timeout; }
};

struct RunningMatch {
    MatchState state;
    MatchCourse course;
    TurnTimer timer;
    bool ended = false;    ///< and has said so
    FIELDS(state, course, timer, ended)
};

/// A running match: answers every request as the game server would, keeps the time of the turns and says when it is
/// over. A configuration and a random source are all it needs; both must outlive it.
///
/// It knows no senders: each request counts for the side on turn, so whoever has several asks who sent it.
class Match {
public:
    Match(const wire::GetGameplayConfigurationResponse& gameplay, Random& random) : _rules{gameplay, random} {}

    void Init(MatchState state);
    void Pause();
    void Resume();
    void End();
    void Tick(float seconds);
    FuncResult Handle(wire::RequestCode code, const wire::MatchRequest& message = {});

    /// What happens without a request: the seconds of a turn, the change when they are up, an end by the clock.
    std::function<void(const FuncResult&)> OnEvent;

    bool isRunning() const { return _running.has_value(); }
    const MatchState& state() const { return _running->state; }    ///< until the next request
    MatchCourse& course() { return _running->course; }
    const TurnTimer& timer() const { return _running->timer; }
    Rules& rules() { return _rules; }

    /// Whether it reports its end. The tutorial judges its own.
    bool isJudged = true;

    /// JSON to go on from elsewhere. It holds what answers change; the records are for the caller to keep.
    std::string save() const;
    void restore(const MatchRecords& records, std::string_view saved);

private:
    FuncResult run(FuncResult (*function)(const Rules&, MatchState&, const wire::MatchRequest&),
                   const wire::MatchRequest& message, bool byRequest);
    void reportEnd(FuncResult& result);
    void raise(const FuncResult& result) const;

    Rules _rules;
    std::optional<RunningMatch> _running;
    bool _paused = false;
};

}
