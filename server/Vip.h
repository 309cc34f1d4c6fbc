#pragma once

#include "server/Catalogue.h"
#include "server/World.h"

// What a VIP level gives for as long as it is held.
namespace tindlewick::server {

const AuthoredVipLevel& vipLevel(const World& world, const Account& account);
/// The number that the level promises for a feature: percent, or slots. 0 without the feature.
std::int32_t vipBonus(const World& world, const Account& account, wire::VipFeatureType feature);
inline float withVipBonus(const World& world, const Account& account, wire::VipFeatureType feature) {
    return 1 + float(vipBonus(world, account, feature)) / 100;
}
/// The functions that the level or a reward has unlocked.
std::vector<wire::UnlockableFeature> unlockedFeatures(const World& world, const Account& account);

/// Refuses for whom it is still locked.
void requireFeature(const World& world, const Account& account, wire::VipFeatureType feature);

void addVipXp(World& world, const std::string& userId, std::int32_t amount, wire::RewardSourceType source,
              const std::string& sourceId = {});

}
