/*
 * Applies what the server says the player was given. Once the player is signed in, chests go to
 * the item store, the rest may be shown as a message, and the stores whose contents changed are
 * loaded again. The source decides about the message alone: chests and reloads are handled for
 * every source.
 */
#include "game/Core/Player/PlayerMessages.h"
#include "game/Core/Rewards/RewardsSubsystem.h"

namespace tindlewick::rewards {

using wire::RewardSourceType;

// These have screens of their own.
static bool isShownElsewhere(RewardSourceType source) {
    return source == RewardSourceType::WatchedAdLootdrop || source == RewardSourceType::TutorialCompletion
           || source == RewardSourceType::Lootdrop;
}

Task<> RewardsSubsystem::HandleRewardsReceived(wire::RewardReceivedNotification notification) {
    co_await _signedIn.join();
    // A reference into the parameter, which the coroutine keeps by value, so it stays valid across
    // the awaits.
    auto& rewards = notification.rewards;
    for (auto& chest : rewards.pendingChests)
        guarded([&] {
            if (chest.finished) _itemSubsystem->AddFinishedChests({chest});
            else _itemSubsystem->AddPendingChest(chest);
        });

    if (auto shown = NotificationRewards::From(rewards, *_itemSubsystem);
        shown && !shown->isEmpty() && !isShownElsewhere(notification.sourceType))
        player::playerMessages().ShowRewards(*shown);

    if (rewards.seasonPassXP > 0 || rewards.seasonPassPremium) _seasonSubsystem->KeepUp().forget();
    const bool hasAssets = !rewards.consumables.empty() || !rewards.energies.empty();
    if (hasAssets) _assetSubsystem->LoadData(true).forget();
    // Runestones alone refresh the profile but load no assets; a consumable does both.
    if (hasAssets || !rewards.boosters.empty() || rewards.premiumCurrency > 0 || rewards.runestones > 0)
        co_await _profileSubsystem->RefreshProfile();
}

}
