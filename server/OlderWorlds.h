#pragma once

#include "server/World.h"

namespace tindlewick::server {

inline constexpr std::int32_t worldVersion = 4;

/// Gives the records of an older build the meaning that they have now; nobody loses anything. Belongs into a change.
void carryOver(World& world, std::int32_t version);

}
