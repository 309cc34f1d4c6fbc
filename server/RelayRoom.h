#pragma once

#include "server/MatchRoom.h"

namespace tindlewick::server {

/// A room that only passes on what one side sends to the other; a surrender ends it.
std::unique_ptr<MatchRoom> makeRelayRoom(MatchSetup setup, const std::string& state, MatchRoom::Send send);

}
