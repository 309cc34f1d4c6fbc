#pragma once

#include "rules/Rules.h"

namespace tindlewick::server {

/// How long things take on a player's screen, in seconds. The computer waits for them before it goes on.
struct Pace {
    float phase = 0;    ///< from one phase of the match to the next, its beginning too
    float pick = 0, place = 0;
    float turn = 0;     ///< a turn's announcement
    float event = 0;    ///< if somebody is wounded between two turns
    float move = 0, step = 0;
    float attack = 0, skill = 0;
    float kill = 0;        ///< if somebody falls
    float together = 0;    ///< after a walk or a blow begins, until somebody else sets out
    FIELDS(phase, pick, place, turn, event, move, step, attack, skill, kill, together)

    float of(const rules::Response& response, wire::MatchPhase before) const;
};

/// What players have yet to see. It is all shown at once, but whoever has part in one thing comes to the next one
/// later.
class Backlog {
public:
    float add(const rules::Response& response, float seconds);    ///< until it has been seen
    void pass(float seconds) { _now += double(seconds); }

private:
    double _now = 0;
    Map<Guid, double> _busy;    // until when
};

}
