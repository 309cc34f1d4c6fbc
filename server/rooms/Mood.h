#pragma once

#include "protocol/Emotes.h"
#include "rules/Rules.h"

namespace tindlewick::server {

/// What the computer's side shows of its feelings, as people do: now and then, and once its opponent has seen why.
class Mood {
public:
    /// Takes in an answer that has just changed the match; it is seen after so many seconds.
    void follow(const rules::MatchState& state, const rules::Response& response, wire::Player own, float seenAfter);
    std::optional<match::Emote> pass(float seconds);    ///< what is to be shown now

private:
    void feel(match::Emote emote, float after);
    std::optional<match::Emote> _next;
    float _wait = 0;       // until it shows
    float _silence = 0;    // until the next one may come
};

}
