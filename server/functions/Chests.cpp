/*
 * Answers the calls about chests: listing, opening and buying them, and claiming items that wait.
 * Opening draws the items at once and puts them with their price into a PendingEffect;
 * beginOpening hands that to startTransaction and notes a pending chest under the id it gets back.
 * The game reads the pending chests page by page and reports how many items it has shown, until a
 * finished one is dropped from the list. A plain purchase skips the drawing and has the chests
 * themselves as its gain. Refusals are thrown as Refusal, and addChests ties the handlers to their
 * codes.
 */
#include "server/Functions.h"
#include "server/Items.h"
#include "server/NewPlayers.h"
#include "server/Purchases.h"
#include "server/Transactions.h"
#include "server/functions/Pages.h"

namespace tindlewick::server {
namespace {

using wire::ErrorCode, wire::NakamaTransactionType, wire::NotificationType;

// The game takes off by itself those that are just being opened or put up for sale.
wire::GetChestsResponse GetChests(Call& call, const Nothing&) {
    // A copy, since the balances changed below are for this answer alone and must not reach the
    // account.
    auto chests = call.me().chests;
    // What effects under way have paid in chests is counted back in, because the game subtracts it
    // once more on its side.
    for (auto& effect : call.me().effects)
        for (auto& chest : effect.paid.chests) changeBalance(chests, chest.collection, chest.nonce, chest.balance);
    return {chests};
}

// ---- those that are being opened ---------------------------------------------------------------------------------
wire::GetPendingChestsResponse GetPendingChests(Call& call, const wire::ReadAllRequest& request) {
    wire::GetPendingChestsResponse answer;
    answer.cursor = page(call.me().pendingChests, request, answer.pendingChests);
    return answer;
}
// The player has seen some of the items. What is in the chest, only the server says.
void UpdatePendingChest(Call& call, const wire::UpdatePendingChestRequest& request) {
    auto& chests = call.changeMe().pendingChests;
    auto found = std::ranges::find(chests, request.chest.transactionId, &wire::PendingChest::transactionId);
    // An unknown id is passed over in silence, so a report repeated after the chest has left the
    // list does no harm.
    if (found == chests.end()) return;
    // The count can grow but never fall, and stops at the estimate: with 4 of 10 read, a report of
    // 2 leaves 4 and one of 25 gives 10.
    found->itemsRead = std::clamp(request.chest.itemsRead, found->itemsRead, found->estimatedItems);
    // Both conditions are needed: a chest read to its end stays listed while its transaction isn't
    // finished. The erase ends the use of found, which is invalid afterwards.
    if (found->finished && found->itemsRead == found->estimatedItems) chests.erase(found);
}

// Bounds the chests of one request and also the items of one claim. The text in checkAmount
// repeats the number, so the two change together.
constexpr int mostAtOnce = 50;

// Starts the transaction and lists the chest as pending under its id, by which UpdatePendingChest
// finds it again. The size of the items and the kind of payment are read first, because the effect
// is moved away into startTransaction.
std::string beginOpening(Call& call, NakamaTransactionType type, const AuthoredChest& chest, PendingEffect effect) {
    auto estimated = std::int32_t(effect.items.size());
    bool wasOwned = !effect.paid.chests.empty();
    auto id = startTransaction(call.world, call.userId, type, std::move(effect));
    // A chest paid with itself names the one it came from, as collection-nonce; for those bought
    // or claimed nftId stays empty.
    call.changeMe().pendingChests.push_back({.nftId = wasOwned ? chest.collection + "-" + chest.nonce : "",
                                             .transactionId = id,
                                             .nftType = chest.nftType,
                                             .estimatedItems = estimated,
                                             .packageSize = chest.itemAmount});
    return id;
}

// The reference points into the catalogue, and the callers keep it for the whole call, also inside
// the lambdas that set a price.
const AuthoredChest& chestOf(Call& call, const std::string& collection, const std::string& nonce) {
    for (auto& chest : call.catalogue().chests)
        if (chest.collection == collection && chest.nonce == nonce) return chest;
    throw Refusal(ErrorCode::InvalidItem, "There is no such chest");
}
void checkAmount(int amount) {
    if (amount < 1 || amount > mostAtOnce) throw Refusal(ErrorCode::Generic, "1 to 50 chests at once");
}

/// The game knows that a transaction opens so many; each part is paid apart, and counts for the VIP level once it is
/// through.
wire::PendingTransactionsResponse open(Call& call, NakamaTransactionType type, NotificationType notification,
                                       const AuthoredChest& chest, int amount, int atOnce,
                                       const std::function<Payment(int amount)>& price) {
    // For OpenChest this is the one check of the amount. The loop needs it too: with nothing to
    // open there would be no transaction id to return.
    checkAmount(amount);
    wire::PendingTransactionsResponse answer;
    // Splits the amount into parts: 25 chests at 10 each make transactions of 10, 10 and 5. atOnce
    // must be above zero, or the loop wouldn't end.
    for (int left = amount; left > 0; left -= atOnce) {
        int now = std::min(left, atOnce);
        PendingEffect effect{.notification = notification, .paid = price(now)};
        // An empty chest payment means that this part is bought here. Owned chests bring no VIP
        // points on opening, since buy gives them with the purchase.
        if (effect.paid.chests.empty()) effect.vipXp = vipXpForChests(call.world, chest.nftType, now);
        // The items are drawn before the transaction starts, so its result is already fixed while
        // it runs.
        for (int i = 0; i < now; ++i)
            std::ranges::move(chestItems(call.world, call.userId, chest), std::back_inserter(effect.items));
        answer.transactionIds.push_back(beginOpening(call, type, chest, std::move(effect)));
    }
    // Counted once for the whole amount, after the last part has started and not when it is
    // through.
    count(call.world, call.userId, achievements::AchievementGroup::OpenChests, amount);
    countForQuests(call.world, call.userId, "OpenChest", amount);
    return answer;
}
// With 50 chests at most in a request, this makes no more than five transactions.
constexpr int chestsATransaction = 10;

wire::PendingTransactionsResponse OpenChest(Call& call, const wire::OpenChestRequest& request) {
    auto& chest = chestOf(call, request.collection, request.nonce);
    return open(call, NakamaTransactionType::OpenChest, NotificationType::OpenChest, chest, request.amount,
                chestsATransaction,
                [&](int amount) { return Payment{.chests = {{chest.collection, chest.nonce, "", amount}}}; });
}

// ---- buying for ZELT ---------------------------------------------------------------------------------------------
const AuthoredChest& soldChest(Call& call, const wire::BuyChestRequest& request) {
    auto& chest = chestOf(call, request.collection, request.nonce);
    checkAmount(request.amount);
    if (chest.nftType != request.chest || chest.price == "0")
        throw Refusal(ErrorCode::InvalidItem, "This chest isn't for sale");
    return chest;
}
// The catalogue keeps prices as text; "250" for 4 chests gives 1000.
BigInteger priceOf(const AuthoredChest& chest, int amount) {
    BigInteger price;
    BigInteger::parse(chest.price, price);
    return price * BigInteger(amount);
}
// Locked tokens pay first; the transfer of "ZELT" is the rest.
Payment lockedPrice(const AuthoredChest& chest, const wire::BuyChestLockedRequest& request) {
    Payment payment;
    BigInteger sum;
    for (auto& transfer : request.transfers) {
        // Looked at one by one, before the sum: parts of 150 and -50 would otherwise pass for 100.
        if (transfer.balance <= BigInteger() || !fitsAPurse(transfer.balance))
            throw Refusal(ErrorCode::Generic, "Invalid transfer");
        sum += transfer.balance;
        // Several ZELT transfers add up to one amount, while locked tokens stay apart by
        // identifier and nonce.
        if (transfer.tokenIdentifier == "ZELT") payment.zelt += transfer.balance;
        else payment.locked.push_back({transfer.tokenIdentifier, std::to_string(transfer.nonce), "", transfer.balance});
    }
    // The sum must match exactly, so too much is refused like too little. For 3 chests at 100, 200
    // locked and 100 ZELT will do.
    if (sum != priceOf(chest, request.amount)) throw Refusal(ErrorCode::Generic, "The price has changed");
    return payment;
}

// Buys without opening: the chests are the gain, nothing is drawn, and no pending chest is listed.
wire::PendingTransactionResponse buy(Call& call, NakamaTransactionType type, const AuthoredChest& chest, int amount,
                                     Payment price) {
    return {startTransaction(call.world, call.userId, type,
                             {.notification = NotificationType::BuyChest,
                              .chests = {{chest.collection, chest.nonce, "", amount}},
                              .paid = std::move(price),
                              .vipXp = vipXpForChests(call.world, chest.nftType, amount)})};
}
wire::PendingTransactionResponse BuyChest(Call& call, const wire::BuyChestRequest& request) {
    auto& chest = soldChest(call, request);
    return buy(call, NakamaTransactionType::BuyChest, chest, request.amount, {.zelt = priceOf(chest, request.amount)});
}
wire::PendingTransactionResponse BuyChestLocked(Call& call, const wire::BuyChestLockedRequest& request) {
    auto& chest = soldChest(call, request);
    return buy(call, NakamaTransactionType::BuyChestLocked, chest, request.amount, lockedPrice(chest, request));
}
wire::PendingTransactionsResponse BuyAndOpenChest(Call& call, const wire::BuyChestRequest& request) {
    auto& chest = soldChest(call, request);
    return open(call, NakamaTransactionType::BuyAndOpenChest, NotificationType::BuyAndOpenChest, chest, request.amount,
                chestsATransaction, [&](int amount) { return Payment{.zelt = priceOf(chest, amount)}; });
}
// The game expects a single transaction, however many they are.
wire::PendingTransactionResponse BuyAndOpenChestLocked(Call& call, const wire::BuyChestLockedRequest& request) {
    auto& chest = soldChest(call, request);
    auto price = lockedPrice(chest, request);
    // The whole amount goes in as one part, so the loop in open runs once. That is why the lambda
    // may ignore its argument and return the full price, and why front is the only id.
    return {open(call, NakamaTransactionType::BuyAndOpenChestLocked, NotificationType::BuyAndOpenChest, chest,
                 request.amount, request.amount, [&](int) { return price; })
                .transactionIds.front()};
}

// ---- items that wait for a claim ---------------------------------------------------------------------------------
wire::GetClaimableItemsResponse GetClaimableItems(Call& call, const wire::GetClaimableItemsRequest&) {
    return {0, call.me().claimable};
}
wire::PendingTransactionResponse ClaimItems(Call& call, const wire::ClaimItemsRequest& request) {
    auto& chest = chestOf(call, request.collection, request.nonce);
    auto& waiting = call.me().claimable;
    auto found = std::ranges::find_if(
        waiting, [&](auto& one) { return one.collection == request.collection && one.nonce == request.nonce; });
    if (found == waiting.end()) throw Refusal(ErrorCode::InvalidItem, "Nothing waits for you there");
    // At most 50 go in one claim: of 70 waiting, 50 are taken now and 20 are left. The smaller
    // value is chosen before the conversion, so it fits an int.
    int amount = int(std::min(found->balance, BigInteger(mostAtOnce)).clamped());
    PendingEffect effect{.notification = NotificationType::ClaimItems,
                         .paid = {.claimable = {{chest.collection, chest.nonce, "", amount}}}};
    // Here the amount counts items, not chests. Chests are drawn until there are enough and the
    // surplus is cut off: for 7 items at 3 a chest, three draws give 9, and 2 are dropped.
    while (int(effect.items.size()) < amount)
        std::ranges::move(chestItems(call.world, call.userId, chest), std::back_inserter(effect.items));
    effect.items.resize(std::size_t(amount));
    return {beginOpening(call, NakamaTransactionType::ClaimItems, chest, std::move(effect))};
}

}

// The handlers live in the unnamed namespace, so this table is the way to reach them; a new one
// must be entered here.
void Functions::addChests() {
    add(Code::GetChests, GetChests);
    add(Code::GetPendingChests, GetPendingChests);
    add(Code::UpdatePendingChest, UpdatePendingChest);
    add(Code::OpenChest, OpenChest);
    add(Code::BuyChest, BuyChest);
    add(Code::BuyChestLocked, BuyChestLocked);
    add(Code::BuyAndOpenChest, BuyAndOpenChest);
    add(Code::BuyAndOpenChestLocked, BuyAndOpenChestLocked);
    add(Code::GetClaimableItems, GetClaimableItems);
    add(Code::ClaimItems, ClaimItems);
}

}
