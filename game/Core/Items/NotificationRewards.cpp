#include "game/Core/Items/NotificationRewards.h"

#include "game/Core/Items/ItemSubsystem.h"

namespace tindlewick::rewards {
namespace {

// All chests of one reward are of one kind, and are shown together.
std::optional<ChestReward> chestsOf(const std::vector<wire::PendingChest>& pendingChests) {
    int amount = 0;
    for (auto& chest : pendingChests) amount += chest.GetChests(true);
    if (amount <= 0) return {};
    auto& first = pendingChests.front();
    return ChestReward{{{first.nftType, items::Level::One}, items::Rarity::Common, items::Category::Miscellaneous, {}},
                       amount,
                       first.nonNft};
}

}

std::optional<NotificationRewards> NotificationRewards::From(const wire::ReceivedReward& reward,
                                                             const items::ItemSubsystem& itemSubsystem) {
    if (reward.IsEmpty()) return {};
    NotificationRewards shown;
    if (auto chests = chestsOf(reward.pendingChests)) shown.chests.push_back(*chests);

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
