#pragma once

#include "rules/Rules.h"

namespace tindlewick::server {

/// What each side did in a match, by the names that quests and achievements count under.
struct Deeds {
    Map<std::string, std::int32_t> a, b;
    FIELDS(a, b)

    /// Takes in an answer that has just changed the match.
    void follow(const rules::MatchState& state, const rules::Response& response);
    /// The end of the match as it is booked: with what was counted.
    std::string outcome(const wire::MatchResultResponse& end) const;

private:
    void add(wire::Player side, std::string name, int amount = 1) {
        if (side != wire::Player::None) (side == wire::Player::A ? a : b).slot(name) += amount;
    }
    void countCritical(wire::Player side, bool isCritical);
    void attack(const rules::MatchState& state, const wire::Attack& attack);
};

}
