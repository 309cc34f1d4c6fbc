#pragma once

#include "server/World.h"

namespace tindlewick::server {

/// All who are registered, from the first place on.
std::vector<std::string> towerOrder(const World& world);
wire::BattleTowerLeaderboardEntry towerEntry(const World& world, const std::string& userId);
/// The rank and its step that belong to a place.
std::pair<wire::BattleTowerRank, std::int32_t> towerRank(int position);

}
