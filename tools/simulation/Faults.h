#pragma once

#include "rules/RulesMatch.h"

// Broken rules.
namespace tindlewick::simulation {

/// A state that no match can come to, in words; empty when all is well.
std::string faultOf(const rules::MatchState& state);
/// Asks for what nobody may: it must be refused and leave no trace. In words what it did; empty when all is well.
std::string tryNonsense(rules::Match& match, Random& random);

}
