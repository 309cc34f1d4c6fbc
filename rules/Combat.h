#pragma once

#include "rules/Rules.h"

// What one pawn does to another, as a hit that nobody has taken yet.
namespace tindlewick::rules {

struct Blow {
    int amount = 0, lifeSteal = 0;
    bool critical = false;
};

Blow rolledDamage(const Rules& rules, const PawnState& attacker, const PawnState& target, int distance);
/// Without dice: for skills and previews.
Blow estimatedDamage(const Rules& rules, const PawnState& attacker, const PawnState& target, int distance = 0);
Blow rolledHeal(const Rules& rules, const PawnState& healer);
int estimatedHeal(const Rules& rules, const PawnState& healer, const PawnState& target);

/// Also heals the attacker by what it stole, unless it is unhurt.
wire::Hit damageHit(const PawnState& attacker, const PawnState& target, Blow blow);
wire::Hit healHit(const PawnState& healer, const PawnState& target, Blow heal);

/// What stands from the square after the origin up to the target's, nearest first.
std::vector<Target> lineTo(MatchState& state, BoardCoordinates origin, BoardCoordinates target);

}
