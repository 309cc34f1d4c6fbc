/*
 * Turns a reward as the server reports it into lists that screens can show, and joins two such
 * sets of lists. From starts with an empty value and fills it list by list: the pending chests
 * fold into one entry, items are looked up through the item subsystem, and plain amounts enter
 * when above zero. Add merges another value into this one, summing chests, dusts and misc rewards
 * of the same kind and appending the rest. Nothing is remembered between calls.
 */
#include "game/Core/Items/NotificationRewards.h"

#include "game/Core/Items/ItemSubsystem.h"

namespace tindlewick::rewards {
namespace {

// All chests of one reward are of one kind, and are shown together.
std::optional<ChestReward> chestsOf(const std::vector<wire::PendingChest>& pendingChests) {
    int amount = 0;
    for (auto& chest : pendingChests) amount += chest.GetChests(true);
    // An empty list leaves the sum at 0 and returns here, which front() below relies on. Counts of
    // 2 and 3 give one entry of 5, with its type and nonNft taken from the first chest.
    if (amount <= 0) return {};
    auto& first = pendingChests.front();
    return ChestReward{{{first.nftType, items::Level::One}, items::Rarity::Common, items::Category::Miscellaneous, {}},
                       amount,
                       first.nonNft};
}

}

void NotificationRewards::Add(const NotificationRewards& more) {
    // An entry of 5 that meets 3 of the same kind becomes 8. Entries appended here are searched as
    // well, so duplicates within the other list are folded together too.
    auto add = [](auto& own, auto& others, auto isSame) {
        for (auto& other : others) {
            auto known = std::ranges::find_if(own, [&](auto& one) { return isSame(one, other); });
            if (known == own.end()) own.push_back(other);
            else known->amount += other.amount;
        }
    };
    add(chests, more.chests,
        [](auto& a, auto& b) { return a.itemType.identifier == b.itemType.identifier && a.nonNft == b.nonNft; });
    add(dusts, more.dusts, [](auto& a, auto& b) { return a.rarity == b.rarity; });
    add(miscRewards, more.miscRewards, [](auto& a, auto& b) {
        return a.rewardType == b.rewardType && a.boosterType == b.boosterType && a.energyType == b.energyType;
    });
    // Items and boosters are appended as they are, so equal ones stay separate entries.
    items.insert(items.end(), more.items.begin(), more.items.end());
    boosters.insert(boosters.end(), more.boosters.begin(), more.boosters.end());
}

std::optional<NotificationRewards> NotificationRewards::From(const wire::ReceivedReward& reward,
                                                             const items::ItemSubsystem& itemSubsystem) {
    if (reward.IsEmpty()) return {};
    NotificationRewards shown;
    if (auto chests = chestsOf(reward.pendingChests)) shown.chests.push_back(*chests);

    // These entries share the same placeholder strings, so identifier and quality alone tell them
    // apart.
    for (auto& minted : reward.items) {
        auto identifier = items::ItemTypeIdentifier::From(minted);
        if (auto type = itemSubsystem.GetItemTypeByIdentifier(identifier))
            shown.items.push_back(
                {*type, {"DUMMYNFTID", "DUMMYCOLLECTION", "DUMMYNONCE", 1, identifier, minted.quality}});
    }
    for (auto& minted : reward.mintedVirtualItems)
        if (auto item = itemSubsystem.NFTToItem(items::NFTItem::From(minted))) shown.items.push_back(*item);

    for (auto& [rarity, amount] : reward.dust)
        if (amount > 0) shown.dusts.push_back({rarity, amount});
    shown.boosters = reward.boosters;

    // The booster type keeps its default, as boosters have a list of their own. Two energy records
    // of one type make two entries here; Add would sum them.
    auto add = [&](wire::RewardType type, int amount, assets::EnergyType energy = {}) {
        if (amount > 0) shown.miscRewards.push_back({type, {}, energy, amount});
    };
    add(wire::RewardType::SeasonPassXp, reward.seasonPassXP);
    add(wire::RewardType::PremiumCurrency, reward.premiumCurrency);
    add(wire::RewardType::Runestones, reward.runestones);
    for (auto& energy : reward.energies) add(wire::RewardType::Energy, energy.amount, energy.type);
    return shown;
}

}
