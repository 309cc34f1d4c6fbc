#pragma once

#include "rules/MatchState.h"
#include "tools/simulation/Simulation.h"

// A match in words, for whoever wants to see what happened.
namespace tindlewick::simulation {

/// The board as text: knights, archers, mages and clerics by their letter, side B's in capitals.
std::string draw(const rules::MatchState& state);
/// A request in words, by whom it moved or hurt.
std::string tell(const rules::MatchState& before, const rules::MatchState& after, const Request& request);

}
