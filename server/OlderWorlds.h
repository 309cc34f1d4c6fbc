#pragma once

#include "server/World.h"

namespace tindlewick::server {

/// What stands in the file that older builds kept beside this one, "world.data"; nothing if there is none. It stays.
Documents readOlderFile(const std::filesystem::path& dataFile);

inline constexpr std::int32_t worldVersion = 6;

/// Gives the records of an older build the meaning that they have now; nobody loses anything. Belongs into a change.
void carryOver(World& world, std::int32_t version);

}
