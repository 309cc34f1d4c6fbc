#pragma once

#include "game/Core/Communication/Types/Match.h"
#include "server/World.h"

namespace tindlewick::server {

/// What is wrong with an army, in the protocol's own terms.
std::vector<wire::ArmoryMessage> faultsOf(const World& world, const std::string& userId, wire::ArmoryType type);

/// An army as it goes into a match: every attribute of hero, items and gems resolved.
std::vector<wire::GameplayPawn> armyOf(const World& world, const std::string& userId, wire::ArmoryType type);

}
