#pragma once

#include "engine/base/Clock.h"
#include "protocol/AssetTypes.h"
#include "protocol/ItemRecords.h"

// What a player can be given, promised and received.
namespace tindlewick::wire {

ENUM(RewardType, std::int32_t,
     None = 0, Virtual, NFT, Dust, Chest, Booster, MarketplaceTicket, VipXp, SeasonPassXp, SeasonPass, SeasonPassLevel,
     UnlockFeature, ArmorySlot, PremiumCurrency, Runestones, Energy, Consumable)
ENUM(RewardClaimState, std::int32_t, Unclaimed = 0, Claimable, Claimed)
ENUM(NFTRewardType, std::int32_t, None = 0, Pet, Item, Gem)
ENUM(BoosterType, std::int32_t, None = 0, ZELT, SeasonPassXp)

struct RewardDefinition {
    RewardType type{};
    std::int32_t amount = 0;
    std::string rewardData;    ///< JSON whose form depends on the type
    FIELDS(type, amount, rewardData)
};

struct BoosterReward {
    BoosterType boosterType{};
    std::int64_t duration = 0;
    float value = 0;
    FIELDS((boosterType, as("type", byName)), duration, value)
};

/// A booster that runs.
struct Booster {
    BoosterType type{};
    float duration = 0, value = 0;    ///< the value is a share: 0.25 means 25 % more
    std::string id;
    std::int64_t start = 0, end = 0;    ///< milliseconds since 1970
    FIELDS((type, byName), duration, value, id, start, end)
};

struct MintableItem {
    items::NftType nftType{};
    items::Level level{};
    std::int32_t quality = 0;
    FIELDS(nftType, level, quality)
};

struct Consumable {
    std::string identifier;
    assets::AssetType type{};
    std::vector<RewardDefinition> rewards;
    std::int32_t amount = 0;
    FIELDS(identifier, type, rewards, amount)
};

struct Energy {
    assets::EnergyType type{};
    std::int32_t amount = 0;
    FIELDS(type, amount)
};

/// A chest whose opening the server is still completing, or whose items the player has not all seen.
struct PendingChest {
    std::string nftId, transactionId;
    items::NftType nftType{};
    std::vector<NakamaItem> items;
    bool finished = false;
    std::int32_t estimatedItems = 0, itemsRead = 0, packageSize = 5;
    bool nonNft = false;
    FIELDS((nftId, as("NFTId")), transactionId, (nftType, as("type")), items, finished, estimatedItems, itemsRead,
           packageSize, nonNft)

    /// In how many packages the items are shown.
    int GetChests(bool onlyUnread) const;
};

/// All that a claim, a chest or a match granted; also the running sum of several.
struct ReceivedReward {
    Map<items::Rarity, std::int32_t> dust;
    std::vector<MintableItem> items;
    std::vector<BoosterReward> boosters;
    std::int32_t seasonPassXP = 0;
    bool seasonPassPremium = false;
    std::int32_t armorySlots = 0;
    std::vector<PendingChest> pendingChests;
    std::vector<NakamaItem> mintedVirtualItems;
    std::vector<std::string> transactionIds;
    std::int32_t premiumCurrency = 0, runestones = 0;
    std::vector<Consumable> consumables;
    std::vector<Energy> energies;
    FIELDS(dust, (items, as("minted")), boosters, (seasonPassXP, as("seasonpassXp")), seasonPassPremium, armorySlots,
           pendingChests, mintedVirtualItems, transactionIds, premiumCurrency, runestones, consumables,
           (energies, as("energy")))

    void Add(const ReceivedReward& other);
    void Clear() { *this = {}; }
    bool IsEmpty() const;
};
inline UtcTime EndDate(const Booster& booster) { return UtcTime(std::chrono::milliseconds(booster.end)); }

}
