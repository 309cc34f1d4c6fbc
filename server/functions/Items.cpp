#include "server/Items.h"
#include "server/Functions.h"
#include "server/NewPlayers.h"
#include "server/Transactions.h"

#include <charconv>

namespace tindlewick::server {
namespace {

constexpr int longestPage = 1000;

// One page of a list, whose cursor is the place of the next entry.
template <class T>
std::optional<std::string> page(const std::vector<T>& all, const wire::ReadAllRequest& request, std::vector<T>& shown) {
    std::size_t start = 0;
    if (auto cursor = request.cursor.value_or(""); !cursor.empty())
        if (std::from_chars(cursor.data(), cursor.data() + cursor.size(), start).ptr != cursor.data() + cursor.size())
            throw Refusal(wire::ErrorCode::Generic, "Invalid cursor");
    start = std::min(start, all.size());
    auto end = std::min(all.size(), start + std::size_t(std::clamp(request.amount, 1, longestPage)));
    shown.assign(all.begin() + std::ptrdiff_t(start), all.begin() + std::ptrdiff_t(end));
    if (end == all.size()) return {};
    return std::to_string(end);
}

wire::ReadAllItemTypeResponse ReadAllItemType(Call& call, const wire::ReadAllRequest& request) {
    wire::ReadAllItemTypeResponse answer;
    answer.cursor = page(call.catalogue().itemTypes, request, answer.itemTypes);
    return answer;
}

wire::ReadAllItemResponse ReadAllItem(Call& call, const wire::ReadAllItemRequest& request) {
    auto user = request.userId.value_or("");
    if (user.empty()) user = call.userId;
    call.world.account(user);
    auto& has = *call.world.belongings.find(user);
    auto start = std::clamp<std::size_t>(std::size_t(std::max(request.offset, 0)), 0, has.items.size());
    auto end = std::min(has.items.size(), start + std::size_t(std::clamp(request.limit, 1, longestPage)));
    wire::ReadAllItemResponse answer{.userId = user};
    for (auto i = start; i < end; ++i) {
        auto& item = has.items[i];
        answer.items.push_back(item);
        auto* sockets = has.sockets.find(item.nft);
        if (!sockets) continue;
        answer.sockets.set(item.nft, *sockets);
        for (auto& gem : has.gems)
            if (std::ranges::find(*sockets, gem.nft) != sockets->end()) answer.socketedGems.push_back(gem);
    }
    return answer;
}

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

wire::GetChestsResponse GetChests(Call& call, const Nothing&) { return {call.me().chests}; }
wire::GetPendingChestsResponse GetPendingChests(Call& call, const wire::ReadAllRequest& request) {
    wire::GetPendingChestsResponse answer;
    answer.cursor = page(call.me().pendingChests, request, answer.pendingChests);
    return answer;
}
// The player has seen some of the items. What is in the chest, only the server says.
void UpdatePendingChest(Call& call, const wire::UpdatePendingChestRequest& request) {
    auto& chests = call.changeMe().pendingChests;
    auto found = std::ranges::find(chests, request.chest.transactionId, &wire::PendingChest::transactionId);
    if (found == chests.end()) return;
    found->itemsRead = std::clamp(request.chest.itemsRead, found->itemsRead, found->estimatedItems);
    if (found->finished && found->itemsRead == found->estimatedItems) chests.erase(found);
}

const AuthoredChest& chestOf(Call& call, const std::string& collection, const std::string& nonce) {
    for (auto& chest : call.catalogue().chests)
        if (chest.collection == collection && chest.nonce == nonce) return chest;
    throw Refusal(wire::ErrorCode::InvalidItem, "There is no such chest");
}

// The game knows that a transaction opens up to ten, and shows their items by fives.
constexpr int chestsAtOnce = 10, mostChests = 50, packageSize = 5;

/// One transaction for each ten chests; what they cost is divided among them.
wire::PendingTransactionsResponse openChests(Call& call, const AuthoredChest& chest, int amount,
                                             wire::NakamaTransactionType type, wire::NotificationType notification,
                                             const std::function<Payment(int amount)>& price) {
    if (amount < 1 || amount > mostChests)
        throw Refusal(wire::ErrorCode::Generic, "You can open 1 to 50 chests at once");
    wire::PendingTransactionsResponse answer;
    for (int left = amount; left > 0; left -= chestsAtOnce) {
        int count = std::min(left, chestsAtOnce);
        PendingEffect effect{.notification = notification, .paid = price(count)};
        for (int i = 0; i < count; ++i)
            std::ranges::move(chestItems(call.world, call.userId, chest), std::back_inserter(effect.items));
        auto estimated = std::int32_t(effect.items.size());
        auto id = startTransaction(call.world, call.userId, type, std::move(effect));
        call.changeMe().pendingChests.push_back({.nftId = chest.collection + "-" + chest.nonce,
                                                 .transactionId = id,
                                                 .nftType = chest.nftType,
                                                 .estimatedItems = estimated,
                                                 .packageSize = packageSize});
        answer.transactionIds.push_back(id);
    }
    count(call.world, call.userId, achievements::AchievementGroup::OpenChests, amount);
    countForQuests(call.world, call.userId, "OpenChest", amount);
    return answer;
}

wire::PendingTransactionsResponse OpenChest(Call& call, const wire::OpenChestRequest& request) {
    auto& chest = chestOf(call, request.collection, request.nonce);
    auto price = [&](int amount) {
        return Payment{.chests = {{chest.collection, chest.nonce, "", BigInteger(amount)}}};
    };
    return openChests(call, chest, request.amount, wire::NakamaTransactionType::OpenChest,
                      wire::NotificationType::OpenChest, price);
}

wire::GetClaimableItemsResponse GetClaimableItems(Call&, const wire::GetClaimableItemsRequest&) { return {}; }
wire::ReadAllOfferResponse ReadAllOffer(Call&, const wire::ReadAllRequest&) { return {}; }    // nobody sells yet

const wire::NakamaTransaction* find(Call& call, const std::string& id) {
    auto& all = call.me().transactions;
    auto found = std::ranges::find(all, id, &wire::NakamaTransaction::transactionId);
    return found == all.end() ? nullptr : &*found;
}
wire::TransactionListResponse ListTransactions(Call& call, const wire::TransactionListRequest& request) {
    wire::TransactionListResponse answer;
    for (auto& id : request.transactionIds)
        if (auto* transaction = find(call, id)) answer.transactions.push_back(*transaction);
    return answer;
}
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
    add(Code::GetChests, GetChests);
    add(Code::GetPendingChests, GetPendingChests);
    add(Code::UpdatePendingChest, UpdatePendingChest);
    add(Code::OpenChest, OpenChest);
    add(Code::GetClaimableItems, GetClaimableItems);
    add(Code::ReadAllOffer, ReadAllOffer, Kind::ReadAllOffer);
    add(Code::ListTransactions, ListTransactions);
    add(Code::ProcessTransaction, ProcessTransaction);
}

}
