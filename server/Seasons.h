#pragma once

#include "server/World.h"

namespace tindlewick::server {

/// Ends the season for all who took part: their rank's rewards wait for them, the pass begins anew, and they fall back
/// by one rank with all its steps.
void endSeason(World& world);
/// The rank that belongs to so many stars.
wire::Rank rankOf(const World& world, std::int32_t stars);

}
