/*
 * Gives shape to the JSON text in RewardDefinition::rewardData, with a struct for several kinds of
 * reward. The reward's type has to be looked at first, since no struct here holds the RewardType
 * that would tell them apart. An optional member keeps a missing trait apart from an enum's zero
 * value.
 */
#pragma once

#include "protocol/Rewards.h"

// What the text rewardData of a promised reward holds, by the type of the reward.
namespace tindlewick::rewards {

struct NFTRewardData {
    wire::NFTRewardType rewardType{};
    std::optional<items::Rarity> rarity;
    std::optional<items::Category> category;
    std::optional<items::PawnType> class_;
    std::optional<items::NftType> nftType;
    std::optional<items::GemAttribute> gemAttribute;
    std::int32_t maxQuality = 0, minQuality = 0;
    // The category goes as slot and by name here, while VirtualItemRewardData sends its slot
    // without byName, so the two forms are not interchangeable.
    FIELDS((rewardType, byName), rarity, (category, as("slot", byName)), (class_, as("class", byName)), nftType,
           gemAttribute, maxQuality, minQuality)
};
/// An item that stays with its player.
struct VirtualItemRewardData {
    std::optional<items::NftType> type;
    std::optional<items::Rarity> rarity;
    std::optional<items::Category> slot;
    std::optional<items::PawnType> pawnType;
    FIELDS((type, as("nftType")), rarity, slot, (pawnType, as("class")))
};
struct ChestRewardData {
    std::string nonce;
    std::optional<items::NftType> nftType;
    bool nonNft = false;
    FIELDS(nonce, nftType, nonNft)
};
struct DustRewardData {
    std::optional<items::Rarity> rarity;
    FIELDS(rarity)
};
struct BoosterRewardData {
    wire::BoosterType boosterType{};
    std::int64_t duration = 0;    ///< milliseconds
    float value = 0;
    FIELDS((boosterType, as("type", byName)), duration, value)
};
struct EnergyRewardData {
    assets::EnergyType type{};
    FIELDS(type)
};
struct ConsumableRewardData {
    std::string identifier;
    assets::AssetType type{};
    // Each has a rewardData text of its own, to be read in turn.
    std::vector<wire::RewardDefinition> rewards;    ///< what it grants when it is used
    std::int32_t amount = 0;
    FIELDS(identifier, type, rewards, amount)
};

}
