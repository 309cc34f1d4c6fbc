/*
 * Counts the packages of a chest and sums what several claims granted.
 */
#include "protocol/Rewards.h"

namespace tindlewick::wire {

int PendingChest::GetChests(bool onlyUnread) const {
    // Until the chest is finished, the estimate stands in for its items. With 12 estimated, 5 read
    // and packages of 5, all make 3 packages and the unread 7 make 2.
    int count = (finished ? int(items.size()) : estimatedItems) - (onlyUnread ? itemsRead : 0);
    // Avoids dividing by zero: without a package size, whatever is left is one package.
    if (packageSize < 1) return count > 0;
    return count / packageSize + (count % packageSize != 0);
}

void ReceivedReward::Add(const ReceivedReward& other) {
    // `other` must be another object, since a vector may not insert a range of its own.
    auto append = [](auto& to, const auto& from) { to.insert(to.end(), from.begin(), from.end()); };
    for (auto& [rarity, amount] : other.dust) dust.slot(rarity) += amount;
    append(items, other.items);
    append(boosters, other.boosters);
    seasonPassXP += other.seasonPassXP;
    armorySlots += other.armorySlots;
    seasonPassPremium |= other.seasonPassPremium;
    append(pendingChests, other.pendingChests);
    append(mintedVirtualItems, other.mintedVirtualItems);
    append(transactionIds, other.transactionIds);
    premiumCurrency += other.premiumCurrency;
    runestones += other.runestones;
    append(consumables, other.consumables);
    append(energies, other.energies);
}

bool ReceivedReward::IsEmpty() const {
    // A member added to the struct belongs both here and in Add.
    return dust.empty() && items.empty() && boosters.empty() && pendingChests.empty() && mintedVirtualItems.empty()
           && transactionIds.empty() && consumables.empty() && energies.empty() && !seasonPassXP && !armorySlots
           && !premiumCurrency && !runestones && !seasonPassPremium;
}

}
