/*
 * Turns the data string of a reward into typed records, and answers questions about rarity, item
 * type and booster type from them. The record getters all go through one reader; the other three
 * first look at the reward type, to know which record the string holds or whether to read it at
 * all.
 */
#include "engine/base/Json.h"
#include "game/Core/Rewards/RewardsSubsystem.h"

namespace tindlewick::rewards {

using wire::RewardType;

// The check comes first because an empty string is no valid JSON and parsing it would fail.
template <class T> static T read(const std::string& rewardData) {
    return rewardData.empty() ? T{} : fromJson<T>(rewardData);
}

NFTRewardData RewardsSubsystem::GetNFTRewardData(const std::string& rewardData) {
    return read<NFTRewardData>(rewardData);
}
VirtualItemRewardData RewardsSubsystem::GetVirtualItemRewardData(const std::string& rewardData) {
    return read<VirtualItemRewardData>(rewardData);
}
DustRewardData RewardsSubsystem::GetDustRewardData(const std::string& rewardData) {
    return read<DustRewardData>(rewardData);
}
BoosterRewardData RewardsSubsystem::GetBoosterRewardData(const std::string& rewardData) {
    return read<BoosterRewardData>(rewardData);
}
EnergyRewardData RewardsSubsystem::GetEnergyRewardData(const std::string& rewardData) {
    return read<EnergyRewardData>(rewardData);
}
ChestRewardData RewardsSubsystem::GetChestRewardData(const std::string& rewardData) {
    return read<ChestRewardData>(rewardData);
}

// Types without a rarity of their own, such as a booster, count as Common, and their data isn't
// parsed.
items::Rarity RewardsSubsystem::GetRarity(RewardType rewardType, const std::string& rewardData) {
    std::optional<items::Rarity> rarity;
    if (rewardType == RewardType::Dust) rarity = GetDustRewardData(rewardData).rarity;
    // A virtual item's rarity is read through the NFT record too.
    if (rewardType == RewardType::NFT || rewardType == RewardType::Virtual)
        rarity = GetNFTRewardData(rewardData).rarity;
    return rarity.value_or(items::Rarity::Common);
}

wire::NFTRewardType RewardsSubsystem::GetNFTRewardType(RewardType rewardType, const std::string& rewardData) {
    // Virtual items and chests are answered without parsing, so malformed data throws here just
    // for an NFT.
    switch (rewardType) {
    case RewardType::Virtual:
    case RewardType::Chest: return wire::NFTRewardType::Item;
    case RewardType::NFT: return GetNFTRewardData(rewardData).rewardType;
    default: return wire::NFTRewardType::None;
    }
}

wire::BoosterType RewardsSubsystem::GetBoosterType(RewardType rewardType, const std::string& rewardData) {
    return rewardType == RewardType::Booster ? GetBoosterRewardData(rewardData).boosterType : wire::BoosterType::None;
}

}
