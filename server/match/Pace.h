#pragma once

#include "game/Core/Communication/Backend/Local/Match/Rules.h"

namespace tindlewick::server {

/// How long things take on a player's screen, in seconds. The computer waits for them before it goes on.
struct Pace {
    float phase = 6;    ///< from one phase of the match to the next, its beginning too
    float pick = 1.5f, place = 2;
    float turn = 1.5f;     ///< a turn's announcement
    float event = 1.5f;    ///< each thing that happens between two turns
    float move = 0.6f, step = 0.35f;
    float attack = 3, skill = 4;
    FIELDS(phase, pick, place, turn, event, move, step, attack, skill)

    float of(const rules::Response& response, wire::MatchPhase before) const;
};

}
