#pragma once

#include "rules/Rules.h"

namespace tindlewick::server {

/// How long things take on a player's screen, in seconds. The computer waits for them before it goes on.
struct Pace {
    float phase = 0;    ///< from one phase of the match to the next, its beginning too
    float pick = 0, place = 0;
    float turn = 0;     ///< a turn's announcement
    float event = 0;    ///< each wound that somebody takes between two turns
    float move = 0, step = 0;
    float attack = 0, skill = 0;
    FIELDS(phase, pick, place, turn, event, move, step, attack, skill)

    float of(const rules::Response& response, wire::MatchPhase before) const;
};

}
