#pragma once

#include "engine/localization/LocalizedReference.h"
#include "engine/scene/Library.h"
#include "engine/widgets/Sprite.h"
#include "game/Core/Player/Constants.h"
#include "protocol/Achievements.h"
#include "protocol/Configuration.h"
#include "protocol/Quests.h"
#include "protocol/Rewards.h"

// How all that looks which a player can get and is no item.
namespace tindlewick::appearances {

/// The rarity gives its card plate and edge.
struct RewardAppearance {
    LocalizedString name;
    Sprite icon;
    items::Rarity rarity{};
    FIELDS(name, icon, rarity)
};

class RewardsConfig : public SingleAsset {
public:
    /// Energies and boosters look by their own kind; the other two arguments don't matter then.
    const RewardAppearance* GetAppearance(wire::RewardType rewardType, wire::BoosterType boosterType,
                                          assets::EnergyType energyType) const;
    bool TypeIsCurrency(wire::RewardType type) const;    ///< "250", not "x250"
    const LocalizedString* GetName(wire::NFTRewardType type) const { return _itemNames.find(type); }

private:
    Map<wire::RewardType, RewardAppearance> _rewardAppearances;
    Map<wire::BoosterType, RewardAppearance> _boosterAppearances;
    Map<assets::EnergyType, RewardAppearance> _energyAppearances;
    Map<wire::NFTRewardType, LocalizedString> _itemNames;    // of one that isn't known yet
    std::vector<wire::RewardType> _currencyTypes;
    FIELDS(_rewardAppearances, _boosterAppearances, _energyAppearances, _itemNames, _currencyTypes)
};

struct AssetAppearance {
    Sprite icon;
    items::Rarity rarity{};
    LocalizedString title, description;
    FIELDS(icon, rarity, title, description)
};

class AssetsConfig : public SingleAsset {
public:
    const AssetAppearance* GetAppearance(assets::AssetType assetType) const {
        return _assetAppearances.find(assetType);
    }

private:
    Map<assets::AssetType, AssetAppearance> _assetAppearances;
    FIELDS(_assetAppearances)
};

/// The deeds that quests and achievements ask for.
class QuestConfig : public SingleAsset {
public:
    /// Daily and weekly quests look like the others of their kind.
    Sprite GetAppearance(wire::QuestGroup group) const;
    Sprite GetAppearance(achievements::AchievementGroup group) const;

private:
    Sprite _defaultQuest, _defaultAchievement;
    Map<wire::QuestGroup, Sprite> _quests;
    Map<achievements::AchievementGroup, Sprite> _achievements;
    FIELDS(_defaultQuest, _defaultAchievement, _quests, _achievements)
};

struct BattleTowerRankAppearance {
    LocalizedString name;
    Sprite image, floor;    // the whole tower, and one of its floors from near by
    FIELDS(name, image, floor)
};

class BattleTowerRanksConfig : public SingleAsset {
public:
    const BattleTowerRankAppearance* GetAppearance(wire::BattleTowerRank rank) const { return _appearances.find(rank); }
    /// Its place within the rank, from 1.
    const BattleTowerRankAppearance* GetSubRankAppearance(wire::BattleTowerRank rank, int subRank) const;

private:
    Map<wire::BattleTowerRank, BattleTowerRankAppearance> _appearances;
    Map<wire::BattleTowerRank, std::vector<BattleTowerRankAppearance>> _polePositions;
    FIELDS(_appearances, _polePositions)
};

/// How many coins fly for an amount of the token.
class TokenConfig : public SingleAsset {
public:
    int GetCoinAmountFromTokens(const BigInteger& tokens) const;

private:
    struct PackSize {
        int amount = 0;
        BigInteger limit;    // in the token's smallest unit
        FIELDS(amount, limit)
    };
    int _minClaimCoinAmount = Constants::MIN_CLAIM_COIN_AMOUNT;
    std::vector<PackSize> _tokenPackSizes;    // the last one that fits counts
    FIELDS(_minClaimCoinAmount, _tokenPackSizes)
};

}
