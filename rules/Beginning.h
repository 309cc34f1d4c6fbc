#pragma once

#include "rules/Rules.h"

namespace tindlewick::rules {

struct Army {
    wire::Rank rank{};
    std::vector<wire::GameplayPawn> armory;    ///< those without an id get one
    wire::GameplayPawn commander;
};

/// A new match: both commanders on their squares, and the side that begins with its first picks open.
MatchState beginMatch(const Rules& rules, board::Layout layout, Army a, Army b, Player first);

}
