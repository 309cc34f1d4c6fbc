/*
 * Answers the calls about items: paging through item types, listing belongings, merging three
 * items into one, turning items into dust and looking up transactions. The calls that change
 * something describe what they take and give in a PendingEffect and hand it to startTransaction.
 * Only dust made wholly from nonNft items skips that and is carried out at once. The handlers are
 * local to this unit, and addItems at the end ties them to their codes.
 */
#include "server/Items.h"
#include "server/Functions.h"
#include "server/NewPlayers.h"
#include "server/Transactions.h"
#include "server/Vip.h"
#include "server/functions/Pages.h"

namespace tindlewick::server {
namespace {

wire::ReadAllItemTypeResponse ReadAllItemType(Call& call, const wire::ReadAllRequest& request) {
    wire::ReadAllItemTypeResponse answer;
    answer.cursor = page(call.catalogue().itemTypes, request, answer.itemTypes);
    return answer;
}

// An absent or empty userId stands for the caller. Any other id lists that player's belongings.
wire::ReadAllItemResponse ReadAllItem(Call& call, const wire::ReadAllItemRequest& request) {
    auto user = request.userId.value_or("");
    if (user.empty()) user = call.userId;
    // Refuses an id that has no account. The result of find below is dereferenced unchecked, so
    // this call has to come first.
    call.world.account(user);
    auto& has = *call.world.belongings.find(user);
    // A negative offset counts as 0, and one past the end gives an empty list. With 5 items,
    // offset 3 and limit 10, start is 3 and end is 5, so two items are shown.
    auto start = std::clamp<std::size_t>(std::size_t(std::max(request.offset, 0)), 0, has.items.size());
    auto end = std::min(has.items.size(), start + std::size_t(std::clamp(request.limit, 1, longestPage)));
    wire::ReadAllItemResponse answer{.userId = user};
    for (auto i = start; i < end; ++i) {
        auto& item = has.items[i];
        answer.items.push_back(item);
        auto* sockets = has.sockets.find(item.nft);
        if (!sockets) continue;
        answer.sockets.set(item.nft, *sockets);
        // The gems are sent along only when they sit in an item of this page, so the client can
        // show the sockets without a second call.
        for (auto& gem : has.gems)
            if (std::ranges::find(*sockets, gem.nft) != sockets->end()) answer.socketedGems.push_back(gem);
    }
    return answer;
}

// The four rarities are set even where the player has no dust of them, with 0. Common is absent
// here, as DustItems refuses common items.
wire::GetDustResponse GetDust(Call& call, const Nothing&) {
    wire::GetDustResponse answer;
    for (auto rarity : {items::Rarity::Uncommon, items::Rarity::Rare, items::Rarity::Epic, items::Rarity::Legendary}) {
        auto* has = call.me().dust.find(rarity);
        BigInteger amount(has ? *has : 0);
        answer.dust.available.set(rarity, amount);
        answer.dust.extra.set(rarity, amount);
        answer.dust.used.set(rarity, {});
        answer.dust.blockchain.set(rarity, {});
    }
    return answer;
}

// ---- merging and dust ----------------------------------------------------------------------------------------------
wire::PendingTransactionResponse merge(Call& call, const std::vector<std::string>& ids,
                                       wire::NakamaTransactionType type, wire::NotificationType notification) {
    // The ids are read in groups of three, in the order given: 6 ids make two new items, while 4
    // ids or none are refused.
    if (ids.empty() || ids.size() % 3) throw Refusal(wire::ErrorCode::InvalidItem, "A merge takes three items");
    // All groups share one effect, so a multi merge starts a single transaction, not one for each
    // new item.
    PendingEffect effect{.notification = notification, .taken = ids};
    for (std::size_t i = 0; i < ids.size(); i += 3) {
        auto &first = freeItem(call.world, call.userId, ids[i]),
             &second = freeItem(call.world, call.userId, ids[i + 1]),
             &third = freeItem(call.world, call.userId, ids[i + 2]);
        // The first item is compared with itself as well, so that its level and tradability are
        // checked like those of the others. Level five is refused because the result would need a
        // level above it.
        for (auto* item : {&first, &second, &third})
            if (item->type != first.type || item->level != first.level || !isTradableEquipment(call.catalogue(), *item)
                || item->level < items::Level::One || item->level >= items::Level::Five)
                throw Refusal(wire::ErrorCode::InvalidItem, "These items can't become one");
        // Three items of level two become one of level three, of the same type. The quality is
        // worked out from all three.
        effect.items.push_back(newItem(call.world, call.userId, first.type, items::Level(int(first.level) + 1),
                                       items::MergedQuality(first.quality, second.quality, third.quality)));
    }
    return {startTransaction(call.world, call.userId, type, std::move(effect))};
}
wire::PendingTransactionResponse Merge(Call& call, const wire::MergeRequest& request) {
    return merge(call, {request.nft1, request.nft2, request.nft3}, wire::NakamaTransactionType::Merge,
                 wire::NotificationType::Merge);
}
// Unlike Merge, this needs the MultiMerge feature, which is checked before the items are looked
// at.
wire::PendingTransactionResponse MultiMerge(Call& call, const wire::NftsRequest& request) {
    requireFeature(call.world, call.me(), wire::VipFeatureType::MultiMerge);
    return merge(call, request.nfts, wire::NakamaTransactionType::MultiMerge, wire::NotificationType::MultiMerge);
}

// What never was a token needs no transaction.
wire::PendingTransactionResponse DustItems(Call& call, const wire::NftsRequest& request) {
    auto& settings = call.catalogue().server.dustSettings;
    if (request.nfts.empty() || request.nfts.size() > std::size_t(settings.maxAmountOfItemDust))
        throw Refusal(wire::ErrorCode::InvalidItem, "Too many items, or none");
    PendingEffect effect{.notification = wire::NotificationType::DustItems, .taken = request.nfts};
    // Stays true only while the items seen so far are nonNft. A single other item sends the whole
    // batch through a transaction.
    bool isVirtual = true;
    for (auto& id : request.nfts) {
        auto& item = freeItem(call.world, call.userId, id);
        auto* type = call.catalogue().find(item.type, item.level);
        if (!type || type->rarity == items::Rarity::Common)
            throw Refusal(wire::ErrorCode::InvalidItem, "This item gives no dust");
        // The dust is the base times the multiplier of the level, summed by rarity. Two rare items
        // with base 10 and multipliers 1 and 3 add 40 to Rare. A level missing from the table
        // counts as 1.
        auto* multiplier = settings.dustMultiplierPerLevel.find(item.level);
        // Gems are tested first, so a gem gives dustPerGem even if it is nonNft.
        auto base = type->category == items::Category::Gems ? settings.dustPerGem
                    : item.nonNft                           ? settings.dustPerNonNftItem
                                                            : settings.dustPerItem;
        effect.dust.slot(type->rarity) += base * (multiplier ? *multiplier : 1);
        isVirtual &= item.nonNft;
    }
    if (isVirtual) {
        // There is no startTransaction on this path, so the ids are checked here just before the
        // effect is carried out.
        checkFree(call.world, call.userId, effect.taken);
        carryOut(call.world, call.userId, effect);
        return {};
    }
    // Marks the answer as pending. The path above leaves the kind alone, since its dust has been
    // given by then.
    call.kind = wire::RpcResponseCode::PendingTransaction;
    return {startTransaction(call.world, call.userId, wire::NakamaTransactionType::DustItems, std::move(effect))};
}

// ---- transactions ------------------------------------------------------------------------------------------------

const wire::NakamaTransaction* find(Call& call, const std::string& id) {
    // Searches the caller's transactions alone, so the id of another player's transaction gives
    // nullptr. The pointer leads into that list and should be used before the list changes.
    auto& all = call.me().transactions;
    auto found = std::ranges::find(all, id, &wire::NakamaTransaction::transactionId);
    return found == all.end() ? nullptr : &*found;
}
// Ids that aren't found are left out, so the answer may be shorter than the request.
wire::TransactionListResponse ListTransactions(Call& call, const wire::TransactionListRequest& request) {
    wire::TransactionListResponse answer;
    for (auto& id : request.transactionIds)
        if (auto* transaction = find(call, id)) answer.transactions.push_back(*transaction);
    return answer;
}
// Neither starts nor finishes anything: it reads the status and changes the kind of the answer
// once that is no longer InProgress.
void ProcessTransaction(Call& call, const wire::TransactionRequest& request) {
    auto* transaction = find(call, request.transactionId);
    if (!transaction) throw Refusal(wire::ErrorCode::Generic, "There is no such transaction");
    if (transaction->status != wire::TransactionStatus::InProgress)    // the notification tells whether it failed
        call.kind = wire::RpcResponseCode::TransactionFinished;
}

}

void Functions::addItems() {
    using Kind = wire::RpcResponseCode;
    add(Code::ReadAllItemType, ReadAllItemType, Kind::ReadAllItemType);
    add(Code::ReadAllItem, ReadAllItem, Kind::ReadAllItem);
    add(Code::GetDust, GetDust);
    add(Code::Merge, Merge);
    add(Code::MultiMerge, MultiMerge);
    add(Code::DustItems, DustItems);
    add(Code::ListTransactions, ListTransactions);
    add(Code::ProcessTransaction, ProcessTransaction);
}

}
