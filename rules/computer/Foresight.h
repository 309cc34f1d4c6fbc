#pragma once

#include "rules/computer/AI.h"

// Whole turns, weighed against each other. The weighing of single deeds makes a handful of them with a little chance;
// each is played on a copy of the match, and answered as an opponent would. What is left then tells how good it was:
// a hero too far in front has fallen, a flame that can't be kept is lost.
namespace tindlewick::gameplay::ai {

/// The best turn as far as it is certain: up to the first blow whose dice may change what comes next.
std::vector<Choice> bestTurn(const rules::Rules& rules, const rules::MatchState& state, const Parameters& parameters,
                             Random& random);

}
