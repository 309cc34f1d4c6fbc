/*
 * Answers how rewards, quests, tower ranks and flying coins look, from tables that the config
 * assets hold. A look that isn't in its table comes back as null, save for quests and
 * achievements, which fall back on a default picture. The pointers lead into the assets' own
 * tables, so they last no longer than those.
 */
#include "game/Core/Appearances/RewardsConfig.h"

#include "engine/base/Enums.h"

namespace tindlewick::appearances {

DATA_ASSET(RewardsConfig, SingleAsset)
DATA_ASSET(AssetsConfig, SingleAsset)
DATA_ASSET(QuestConfig, SingleAsset)
DATA_ASSET(BattleTowerRanksConfig, SingleAsset)
DATA_ASSET(TokenConfig, SingleAsset)

const RewardAppearance* RewardsConfig::GetAppearance(wire::RewardType rewardType, wire::BoosterType boosterType,
                                                     assets::EnergyType energyType) const {
    if (rewardType == wire::RewardType::Energy) return _energyAppearances.find(energyType);
    if (rewardType == wire::RewardType::Booster) return _boosterAppearances.find(boosterType);
    return _rewardAppearances.find(rewardType);
}

bool RewardsConfig::TypeIsCurrency(wire::RewardType type) const {
    return std::ranges::find(_currencyTypes, type) != _currencyTypes.end();
}

Sprite QuestConfig::GetAppearance(wire::QuestGroup group) const {
    if (auto* picture = _quests.find(group)) return *picture;
    std::string_view name = nameOf(group);
    // A group with a picture of its own never gets here. A name XDaily is asked for again as X,
    // and since each round shortens the name, this ends.
    for (std::string_view interval : {"Daily", "Weekly"})
        if (name.ends_with(interval))
            if (auto* any = enumeratorsOf<wire::QuestGroup>().find(name.substr(0, name.size() - interval.size())))
                return GetAppearance(wire::QuestGroup(any->value));
    return _defaultQuest;
}

Sprite QuestConfig::GetAppearance(achievements::AchievementGroup group) const {
    auto* picture = _achievements.find(group);
    return picture ? *picture : _defaultAchievement;
}

const BattleTowerRankAppearance* BattleTowerRanksConfig::GetSubRankAppearance(wire::BattleTowerRank rank,
                                                                              int subRank) const {
    auto* places = _polePositions.find(rank);
    // subRank 1 is index 0; 0, or 4 where there are 3 places, gives null.
    return places && subRank > 0 && subRank <= int(places->size()) ? &(*places)[std::size_t(subRank - 1)] : nullptr;
}

int TokenConfig::GetCoinAmountFromTokens(const BigInteger& tokens) const {
    int amount = _minClaimCoinAmount;
    // The packs are tried in stored order, so their limits must rise: with limits 10 and 100, 50
    // tokens take the first pack's amount and 5 tokens the minimum.
    for (auto& pack : _tokenPackSizes)
        if (pack.limit <= tokens) amount = pack.amount;
    return amount;
}

}
