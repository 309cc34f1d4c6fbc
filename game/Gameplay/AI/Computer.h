#pragma once

#include "game/Core/Communication/Backend/Local/Match/Rules.h"

// How the computer plays a side. It reads the state of a match and needs no board, so the server's rooms, a match on
// the device and simulations share it.
namespace tindlewick::gameplay::ai {

/// Something to ask of a match.
struct Choice {
    wire::RequestCode code{};
    wire::MatchRequest request{};
};

/// What the side on turn does next: one thing, or one and what it is done for, as a move and the blow after it.
/// It ends its turn when nothing more is worth doing. Never empty while there is a turn.
std::vector<Choice> chooseNext(const rules::Rules& rules, const rules::MatchState& state, Random& random);

}
