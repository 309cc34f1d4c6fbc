#pragma once

#include "rules/computer/AI.h"

// Who plays a side, beside the computer.
namespace tindlewick::simulation {

/// Plays a side: what it does next, one thing or several in a row.
using Choose = std::function<std::vector<gameplay::ai::Choice>(const rules::Rules&, const rules::MatchState&, Random&)>;
/// Any legal action, but first what kind of thing to do: otherwise it would hardly do anything but walk.
std::vector<gameplay::ai::Choice> chooseByChance(const rules::Rules&, const rules::MatchState&, Random& random);
/// As somebody who has just learnt how: strikes whom it can, walks up to the nearest or to the next flame, and never
/// looks back.
std::vector<gameplay::ai::Choice> chooseAsNewcomer(const rules::Rules&, const rules::MatchState&, Random& random);

}
