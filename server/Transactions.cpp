/*
 * Runs transactions in two halves. startTransaction takes the payment at once, lists the
 * transaction as in progress and queues a PendingEffect on the account; finishTransactions later
 * picks out the effects that are due and either carries them out or pays them back. The
 * transaction's id ties together the listed transaction, the queued effect, a held offer and a
 * pending chest. tellDone lists something that is already over and queues nothing.
 */
#include "server/Transactions.h"

#include "engine/base/Enums.h"
#include "engine/base/Guid.h"
#include "server/Catalogue.h"
#include "server/Items.h"
#include "server/Market.h"
#include "server/Rewards.h"
#include "server/Vip.h"

#include <algorithm>

namespace tindlewick::server {
namespace {

struct OpenedItems {
    std::vector<wire::NakamaItem> items;
    FIELDS(items)
};

// Paying and paying back differ in the sign.
void pay(World& world, const std::string& userId, const Payment& price, int sign) {
    // The sign is 1 to pay and -1 to pay back, so a price of 50 adds -50 at the start and 50 when
    // it is returned.
    BigInteger times(-sign);
    // Of locked and owed tokens too an open game hears by the balance.
    if (price.zelt != BigInteger() || price.owed != BigInteger() || !price.locked.empty())
        addZelt(world, userId, price.zelt * times);
    auto dust = price.dust;
    for (auto& [rarity, amount] : dust) amount *= -sign;
    if (!dust.empty()) addDust(world, userId, dust);

    auto& account = world.accounts.change(userId);
    auto change = [&](std::vector<wire::SftBalance>& balances, const std::vector<wire::SftBalance>& parts) {
        for (auto& part : parts) changeBalance(balances, part.collection, part.nonce, part.balance * times);
    };
    change(account.chests, price.chests);
    change(account.profile.lockedBalance, price.locked);
    change(account.claimable, price.claimable);
    account.owedZelt += price.owed * times;
    if (price.points) addPoints(world, userId, -sign * price.points);
}

// Gems go where the sockets say afterwards, or back to their owner.
Goods givenFor(const Goods& taken, const PendingEffect& effect) {
    Goods given{effect.items, effect.sockets};
    // An item with an entry in the sockets stays with its owner. One that has none and isn't a
    // socketed gem either is not given back, so it is used up, as in a merge.
    for (auto& item : taken.items)
        if (effect.sockets.contains(item.nft)) given.items.push_back(item);
    auto isSocketed = [&](const wire::NakamaItem& gem) {
        return std::ranges::any_of(
            effect.sockets, [&](auto& item) { return std::ranges::find(item.second, gem.nft) != item.second.end(); });
    };
    for (auto& item : taken.items)
        if (isSocketed(item)) given.gems.push_back(item);
    // These gems sat in the taken items already. Those that no socket names any more become loose
    // items again.
    for (auto& gem : taken.gems) (isSocketed(gem) ? given.gems : given.items).push_back(gem);
    return given;
}

void countDeeds(World& world, const std::string& userId, const PendingEffect& effect) {
    using enum wire::NotificationType;
    if (effect.notification == ClaimUser) count(world, userId, achievements::AchievementGroup::ClaimZelt);
    if (effect.notification != Merge && effect.notification != MultiMerge) return;
    countForQuests(world, userId, "MergeItems", std::int32_t(effect.items.size()));
    for (auto& item : effect.items) {
        // Level 3 and a rarity named Rare would give MergeItemLevel3Rare. A name without an
        // enumerator counts for nothing.
        auto name = fmt::format("MergeItemLevel{}{}", int(item.level), nameOf(items::GetRarity(item.type)));
        if (auto* group = enumeratorsOf<achievements::AchievementGroup>().find(name))
            count(world, userId, achievements::AchievementGroup(group->value));
    }
}

// ZELT may go to somebody else, or out of this world.
void sendZelt(World& world, const std::string& userId, const std::string& wallet, const BigInteger& amount) {
    // An empty wallet means the player himself. If no account has the wallet, the receiver stays
    // empty and the amount is added to nobody here.
    auto receiver = wallet.empty() ? userId : "";
    if (receiver.empty())
        world.accounts.each([&](auto& id, auto& account) {
            if (account.profile.wallet == wallet) receiver = id;
        });
    if (!receiver.empty()) addZelt(world, receiver, amount);
}

void trade(World& world, const std::string& userId, const PendingEffect& effect) {
    if (effect.notification != wire::NotificationType::BuyOffer) return takeBack(world, effect.offer);
    // Looked up before the sale, while the offer is still there to name its seller.
    // finishTransactions has made sure that the offer exists.
    auto* seller = world.accounts.find(findOffer(world, effect.offer)->sellerId);
    const bool isFromPlayer = seller && !seller->isRival;
    sell(world, effect.offer, userId);
    countForQuests(world, userId, "BuyItems");
    if (isFromPlayer) return;    // two could send the same coins to and fro, and earn by it
    // Counted in whole ZELT. If 40 are spent, a modifier of 0.5 gives 20 XP below.
    auto spent = std::int32_t((effect.paid.zelt / oneZelt(world)).clamped());
    count(world, userId, achievements::AchievementGroup::SpendMarketplace, spent);
    auto xp = std::lround(float(spent) * world.catalogue().rewards.vipConfig.marketplaceXpModifier);
    addVipXp(world, userId, std::int32_t(xp), wire::RewardSourceType::Purchase);
}

// The latest ones. Whoever waits for one that still runs must hear of its end.
void remember(World& world, const std::string& userId, wire::NakamaTransaction transaction,
              wire::NotificationType notification) {
    constexpr std::size_t most = 50;
    world.notify(userId, wire::NotificationCode::Notification,
                 toJson(wire::Notification{notification, transaction.transactionId}), true);
    world.notify(userId, wire::NotificationCode::TransactionUpdate, wire::TransactionUpdate{transaction});
    auto& all = world.accounts.change(userId).transactions;
    all.push_back(std::move(transaction));
    auto isOver = [](auto& one) { return one.status != wire::TransactionStatus::InProgress; };
    // Removes the oldest one that is over and leaves those in progress, so the list can grow past
    // 50 while all in it still run.
    if (auto oldest = std::ranges::find_if(all, isOver); all.size() > most && oldest != all.end()) all.erase(oldest);
}

wire::NakamaTransaction newTransaction(const World& world, wire::NakamaTransactionType type,
                                       wire::TransactionStatus status) {
    auto id = Guid::random().text();
    return {.transactionId = id,
            .type = type,
            .creationDate = world.seconds(),
            .status = status,
            .steps = {{id.substr(0, 8), 0, "", status, world.seconds()}}};
}

}

// Goes one of three ways: a price puts the goods up for sale, an offer is traded, and otherwise
// goods are exchanged and what the effect lists is added. The payment was taken at the start, so
// nothing is charged here. The taken items must still exist, which finishTransactions checks just
// before.
void carryOut(World& world, const std::string& userId, const PendingEffect& effect) {
    auto taken = goodsOf(*world.belongings.find(userId), effect.taken);
    if (effect.price != BigInteger()) {
        // The goods leave their owner before they go into the offer, so they aren't in both
        // places.
        if (!taken.items.empty()) exchange(world, userId, taken, {});
        return putUp(world, userId, std::move(taken), effect.paid.chests, effect.price);
    }
    if (effect.offer) return trade(world, userId, effect);
    if (!taken.items.empty() || !effect.items.empty()) exchange(world, userId, taken, givenFor(taken, effect));
    if (!effect.dust.empty()) addDust(world, userId, effect.dust);
    BigInteger zelt;
    BigInteger::parse(effect.zelt, zelt);
    if (zelt != BigInteger()) sendZelt(world, userId, effect.wallet, zelt);
    for (auto& chest : effect.chests) addChests(world, userId, chest.collection, chest.nonce, chest.balance);
    addVipXp(world, userId, effect.vipXp, wire::RewardSourceType::Purchase, effect.transactionId);

    auto& account = world.accounts.change(userId);
    if (effect.paid.points) account.profile.claimedGems = true;
    // A chest opened by this transaction has waited for its contents until now.
    for (auto& chest : account.pendingChests)
        if (chest.transactionId == effect.transactionId) {
            chest.items = effect.items;
            chest.finished = true;
        }
    countDeeds(world, userId, effect);
}

std::string startTransaction(World& world, const std::string& userId, wire::NakamaTransactionType type,
                             PendingEffect effect) {
    constexpr std::int64_t duration = 1000;
    checkFree(world, userId, effect.taken);
    pay(world, userId, effect.paid, 1);

    auto transaction = newTransaction(world, type, wire::TransactionStatus::InProgress);
    // Copied before the transaction is moved away; the effect, the offer and the caller need it.
    auto id = transaction.transactionId;
    remember(world, userId, std::move(transaction), effect.notification);
    effect.transactionId = id;
    effect.due = world.milliseconds() + duration;
    // Marks the offer as held by this transaction; a failure clears the mark again.
    if (effect.offer) world.offers.change(std::to_string(effect.offer)).heldBy = id;
    world.accounts.change(userId).effects.push_back(std::move(effect));
    return id;
}
void tellDone(World& world, const std::string& userId, wire::NakamaTransactionType type,
              wire::NotificationType notification) {
    remember(world, userId, newTransaction(world, type, wire::TransactionStatus::Finished), notification);
}

void finishTransactions(World& world, const std::string& userId) {
    auto& account = world.accounts.change(userId);
    auto due = [&](auto& effect) { return effect.due <= world.milliseconds(); };
    // The due effects are copied out and erased before the first one runs, so what they change in
    // the account can't disturb the loop.
    std::vector<PendingEffect> ready;
    std::ranges::copy_if(account.effects, std::back_inserter(ready), due);
    std::erase_if(account.effects, due);

    for (auto& effect : ready) {
        // What it would take may be gone: somebody was given other things in place of all.
        auto& has = *world.belongings.find(userId);
        // A count of 2 makes the next two effects fail. It is tested before it is lowered, so it
        // doesn't drop below 0.
        bool isFault = world.transactionsToFail && world.transactionsToFail--;
        // Checked for each effect in turn and not once for all, because an earlier one can have
        // used up the same item or offer.
        bool fails = isFault || (effect.offer && !findOffer(world, effect.offer))
                     || !std::ranges::all_of(effect.taken, [&](auto& id) { return findItem(has, id) != nullptr; });
        if (fails) {
            // Undoes the start: the payment goes back, the offer is released, and the chest that
            // waited for its contents is dropped.
            pay(world, userId, effect.paid, -1);
            if (findOffer(world, effect.offer)) world.offers.change(std::to_string(effect.offer)).heldBy.clear();
            std::erase_if(account.pendingChests,
                          [&](auto& chest) { return chest.transactionId == effect.transactionId; });
        } else carryOut(world, userId, effect);

        // The transaction is found by its id; remember doesn't remove one that is still in
        // progress. A failed one gets an empty list of items as its result.
        for (auto& transaction : account.transactions) {
            if (transaction.transactionId != effect.transactionId) continue;
            transaction.status = fails ? wire::TransactionStatus::Error : wire::TransactionStatus::Finished;
            transaction.steps.back().status = transaction.status;
            transaction.result = toJson(OpenedItems{fails ? std::vector<wire::NakamaItem>() : effect.items});
            world.notify(userId, wire::NotificationCode::TransactionUpdate, wire::TransactionUpdate{transaction});
        }
    }
}

}
