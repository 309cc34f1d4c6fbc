/*
 * Declares the VIP system as the server describes it: a configuration with its levels, the rewards
 * and features of each, and the player's own xp and level beside it. A claim names nothing but the
 * level. For features that open a function, the lookup gives the identifier to search for in the
 * profile.
 */
#pragma once

#include "engine/base/Decimal.h"
#include "protocol/Products.h"
#include "protocol/Rewards.h"

// VIP levels, and what they open.
namespace tindlewick::wire {

ENUM(VipFeatureStatus, std::int32_t, None = 0, New, Up, Unchanged)
ENUM(VipFeatureType, std::int32_t,
     None = 0, ZELTRewardBonus, SeasonpassXPRewardBonus, WalletExport, Emojis, MultiMerge, RemoveAds,
     ReducedZELTClaimLimit, IncreasedArmorySlots, IncreasedLootChance)

/// Under which the profile lists the functions that a level unlocks; "" for a feature that is none.
std::string_view GetFeatureIdentifierFromVipFeatureType(VipFeatureType featureType);

struct VipLevelFeature {
    VipFeatureType type{};
    VipFeatureStatus status{};
    std::string id;    ///< of its text
    // Values for the feature, split by type because one map holds only one type of value.
    Map<std::string, std::string> stringMetaData;
    Map<std::string, std::int32_t> intMetaData;
    Map<std::string, float> floatMetaData;
    FIELDS(type, status, (id, as("localizationId")), (stringMetaData, as("stringMetadata")),
           (intMetaData, as("intMetadata")), (floatMetaData, as("floatMetadata")))
};
struct VipLevel {
    std::int32_t level = 0, xp = 0;
    std::vector<RewardDefinition> rewards;
    RewardClaimState state{};
    std::vector<VipLevelFeature> features;
    FIELDS(level, xp, rewards, state, features)
};
struct VipSystemConfig {
    Decimal purchaseXpModifier;
    // The key on the wire is spelt Modifier, so a renamed member must leave that string as it is.
    Map<ProviderType, Decimal> purchaseProviderXpModifer;
    std::vector<VipLevel> levels;
    std::int32_t dailyQuestCompleteXp = 0, weeklyQuestCompleteXp = 0;
    float marketplaceXpModifier = 0;
    std::int32_t vipXpPurchaseMultiple = 0;
    FIELDS(purchaseXpModifier, (purchaseProviderXpModifer, as("purchaseProviderXpModifier")), (levels, as("vipLevels")),
           dailyQuestCompleteXp, weeklyQuestCompleteXp, marketplaceXpModifier, vipXpPurchaseMultiple)
};
struct GetVipSystemResponse {
    VipSystemConfig config;
    // The player's own, in contrast to the xp in VipLevel, which belongs to a level.
    std::int32_t xp = 0, vipLevel = 0;
    FIELDS(config, xp, vipLevel)
};
struct ClaimVipLevelRewardsRequest {
    std::int32_t level = 0;
    FIELDS(level)
};

}
