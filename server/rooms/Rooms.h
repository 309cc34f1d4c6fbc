#pragma once

#include "server/rooms/MatchRoom.h"

#include <filesystem>

namespace tindlewick::server {

/// The rooms in which the rules of the game hold. What they share is read from the assets once.
MakeMatchRoom matchRooms(const std::filesystem::path& assets);

}
