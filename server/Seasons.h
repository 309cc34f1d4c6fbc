#pragma once

#include "server/World.h"

namespace tindlewick::server {

/// Ends the season for all who took part: their rank's rewards wait for them, what their pass had still to give comes
/// by itself, it begins anew, and they fall back by one rank with all its steps.
void endSeason(World& world);
std::string slotName(int level, bool premium);    ///< under which a reward of the pass is claimed
/// The rank that belongs to so many stars.
wire::Rank rankOf(const World& world, std::int32_t stars);

}
