#pragma once

#include "rules/Rules.h"
#include "rules/SquadPower.h"

// What is picked and placed for a side that doesn't do it itself: the computer's, or one whose time is up.
namespace tindlewick::rules {

/// The best pawns for the open slots of a side: its core first, then the strongest that the limits leave room for.
wire::MultiPickingRequest autoPick(const MatchState& state, Player side, PowerLimits limits = {});

/// Together, each flame gets its group: knights opposite it, those who shoot behind them, and healers behind all.
enum class Formation { Spread, Together };
/// The placements that the side on turn still owes: spread over the capture points, near them, and against the class
/// that stands nearest. Who gives a whim of his own, any number but 0, stands a step or two elsewhere each time;
/// together, he leaves one of the outer flames alone.
wire::MultiPlaceGhostRequest autoPlace(const MatchState& state, PowerLimits limits = {},
                                       Formation formation = Formation::Spread, std::uint32_t whim = 0);

}
