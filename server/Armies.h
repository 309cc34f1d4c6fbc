#pragma once

#include "protocol/MatchRecords.h"
#include "server/World.h"

namespace tindlewick::server {

constexpr std::size_t coreSize = 8;    ///< pawns that every army has, beside its reserve

/// What is wrong with an army, in the protocol's own terms.
std::vector<wire::ArmoryMessage> faultsOf(const World& world, const std::string& userId, wire::ArmoryType type);

std::int32_t powerOf(const World& world, const std::string& userId, wire::ArmoryType type);    ///< of its core
/// What a thing adds to whoever wears it, and what everybody begins with there.
std::int32_t powerOf(const World& world, const wire::NakamaItem& item);
std::int32_t powerOfStarter(const World& world, wire::PawnType class_, items::Category slot);
/// Whether a victory with the ranked army brings a star: each rank asks for some ancient power.
bool isWorthAStar(const World& world, const std::string& userId);
/// Support pawns beyond the usual, from rewards and the VIP level.
std::int32_t extraSupport(const World& world, const Account& account);

/// An army as it goes into a match: every attribute of hero, items and gems resolved.
std::vector<wire::GameplayPawn> armyOf(const World& world, const std::string& userId, wire::ArmoryType type);

}
