#pragma once

#include "game/Board/Board.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::pictures {

/// A match in its middle, side A on turn, in the scene of its arena: for pictures of all that shows a match. It hears
/// no server.
match::Match& sampleMatch(const std::string& layout = "Meadow", wire::Player player = wire::Player::A);
board::Board& sampleBoard();
void pass(double seconds);    ///< the game runs on before the picture is taken

}
