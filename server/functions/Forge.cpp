/*
 * Works on items and gems: it mints and merges gems, makes, fills and empties sockets, trades
 * items up and exchanges points for ZELT. A handler checks the request against the catalogue and
 * the player's items, describes what is taken, paid and gained in a PendingEffect, and returns the
 * id from startTransaction. All checks come before that call, so a refused request starts nothing.
 * Preview and execution of a trade-up share outcomeOf, so the chances shown are those by which the
 * item is drawn.
 */
#include "server/Functions.h"
#include "server/Items.h"
#include "server/NewPlayers.h"
#include "server/Transactions.h"

namespace tindlewick::server {
namespace {

using items::Rarity, wire::ErrorCode, wire::NakamaTransactionType, wire::NotificationType;

const wire::DustSettings& settingsOf(Call& call) { return call.catalogue().server.dustSettings; }
// Types are found by type and level together. An item without an entry is refused here, so callers
// needn't test for null.
const wire::NakamaItemType& typeOf(Call& call, const wire::NakamaItem& item) {
    if (auto* type = call.catalogue().find(item.type, item.level)) return *type;
    throw Refusal(ErrorCode::InvalidItem, "There is no such item");
}

// ---- gems --------------------------------------------------------------------------------------------------------
wire::PendingTransactionResponse MintGem(Call& call, const wire::MintGemRequest& request) {
    auto& settings = settingsOf(call);
    // Gems are minted at level one; higher ones come from MergeGems. gemData is tested first
    // because other item types have none.
    auto kind = std::ranges::find_if(call.catalogue().itemTypes, [&](auto& type) {
        return type.gemData && type.gemData->attribute == request.attribute && type.rarity == request.rarity
               && type.level == items::Level::One;
    });
    if (kind == call.catalogue().itemTypes.end()) throw Refusal(ErrorCode::InvalidItem, "There is no such gem");
    // Checked before the cost is worked out, so that zero or a negative amount can't turn the
    // payment around.
    if (request.amount < 1 || request.amount > settings.maxAmountOfGemsMint)
        throw Refusal(ErrorCode::Generic, "Too many gems, or none");
    // The dust is of the gem's own rarity: 3 gems at 20 each take 60.
    PendingEffect effect{.notification = NotificationType::CreateGem,
                         .paid = {.dust = {{request.rarity, request.amount * settings.costPerGemMint}}}};
    // Each gem gets a quality of its own. The upper end counts as excluded, as in TradeUpExecute,
    // so the values run from 0 to 255.
    for (int i = 0; i < request.amount; ++i)
        effect.items.push_back(
            newItem(call.world, call.userId, kind->nftType, kind->level, call.world.random.range(0, 256)));
    return {startTransaction(call.world, call.userId, NakamaTransactionType::CreateGem, std::move(effect))};
}

wire::PendingTransactionResponse MergeGems(Call& call, const wire::NftsRequest& request) {
    auto& settings = settingsOf(call);
    auto& ids = request.nfts;
    // With a limit of 2 merges, 3 or 6 ids pass. The inner loop reads three ids at a time and
    // depends on the size being a multiple of three.
    if (ids.empty() || ids.size() % 3 || ids.size() / 3 > std::size_t(settings.maxAmountOfGemsMerge))
        throw Refusal(ErrorCode::InvalidItem, "A merge takes three gems");
    PendingEffect effect{.notification = NotificationType::MergeGems, .taken = ids};
    // The order of the ids makes the groups: the first three become one gem, the next three
    // another. Like gems must therefore stand side by side.
    for (std::size_t i = 0; i < ids.size(); i += 3) {
        auto& first = freeItem(call.world, call.userId, ids[i]);
        int quality = 0;
        for (auto id = ids.begin() + std::ptrdiff_t(i); id != ids.begin() + std::ptrdiff_t(i + 3); ++id) {
            auto& gem = freeItem(call.world, call.userId, *id);
            // The first gem is compared with itself as well, so it too is tested for being a gem
            // below level five. That limit keeps the level + 1 below within the levels.
            if (!typeOf(call, gem).gemData || gem.type != first.type || gem.level != first.level
                || gem.level >= items::Level::Five)
                throw Refusal(ErrorCode::InvalidItem, "These gems can't become one");
            quality += gem.quality;
        }
        // Paid once for each group of three, in the rarity of its gems; groups of the same rarity
        // add up in one slot.
        effect.paid.dust.slot(typeOf(call, first).rarity) += settings.costPerGemMerge;
        // The new gem has the average quality, rounded down: 100, 120 and 121 give 341 / 3 = 113.
        effect.items.push_back(
            newItem(call.world, call.userId, first.type, items::Level(int(first.level) + 1), quality / 3));
    }
    return {startTransaction(call.world, call.userId, NakamaTransactionType::MergeGems, std::move(effect))};
}

// ---- sockets -----------------------------------------------------------------------------------------------------
const wire::NakamaItem& equipmentOf(Call& call, const std::string& id) {
    auto& item = freeItem(call.world, call.userId, id);
    if (!isTradableEquipment(call.catalogue(), item)) throw Refusal(ErrorCode::InvalidItem, "This item takes no gems");
    return item;
}
// Returns a copy with one string for each socket, holding the id of its gem or nothing while it is
// free. An item without an entry has no sockets yet. Callers change the copy and send it along in
// the effect; the stored list isn't touched here.
std::vector<std::string> socketsOf(Call& call, const std::string& id) {
    auto* sockets = call.mine().sockets.find(id);
    return sockets ? *sockets : std::vector<std::string>();
}

wire::PendingTransactionResponse CreateSocket(Call& call, const wire::CreateSocketRequest& request) {
    auto& item = equipmentOf(call, request.nft);
    auto rarity = typeOf(call, item).rarity;
    auto sockets = socketsOf(call, item.nft);
    // The new socket is an empty string at the end, so gems already set keep their places.
    sockets.emplace_back();
    // The price stands under the number of sockets reached: an item with one socket looks up 2.
    // Where the table has no price for that number, the item can't get another, so the table also
    // sets the limit.
    auto* prices = settingsOf(call).costPerSocketZELT.find(rarity);
    auto* price = prices ? prices->find(std::int32_t(sockets.size())) : nullptr;
    if (!price) throw Refusal(ErrorCode::InvalidItem, "This item has all its sockets");
    return {startTransaction(call.world, call.userId, NakamaTransactionType::CreateSocket,
                             {.notification = NotificationType::CreateSocket,
                              .taken = {item.nft},
                              .sockets = {{item.nft, std::move(sockets)}},
                              .paid = {.zelt = *price, .dust = {{rarity, settingsOf(call).costPerSocket}}}})};
}

/// Gems by the index of the socket into which they go.
std::string putIn(Call& call, const std::string& nft, const std::vector<std::pair<std::size_t, std::string>>& gems,
                  NakamaTransactionType type, NotificationType notification) {
    // SocketGem and SocketAll both end here. The gems are set into a copy of the list, and a
    // single effect carries the item, the gems and the dust, so either all of them go in or none.
    auto& item = equipmentOf(call, nft);
    auto rarity = typeOf(call, item).rarity;
    auto sockets = socketsOf(call, nft);
    PendingEffect effect{.notification = notification, .taken = {nft}};
    for (auto& [socket, id] : gems) {
        auto& gem = typeOf(call, freeItem(call.world, call.userId, id));
        if (!gem.gemData || gem.rarity != rarity) throw Refusal(ErrorCode::InvalidItem, "This gem doesn't fit");
        // The index is tested before the list is read. Gems set earlier in this loop count as
        // well, so two can't share a socket.
        if (socket >= sockets.size() || !sockets[socket].empty())
            throw Refusal(ErrorCode::InvalidItem, "There is no free socket");
        sockets[socket] = id;
        // The gem is taken together with the item.
        effect.taken.push_back(id);
        // Charged for each gem, so setting two costs double.
        effect.paid.dust.slot(rarity) += settingsOf(call).costPerSocketing;
    }
    effect.sockets.set(nft, std::move(sockets));
    return startTransaction(call.world, call.userId, type, std::move(effect));
}
wire::PendingTransactionResponse SocketGem(Call& call, const wire::SocketGemRequest& request) {
    // The game counts sockets from 1. A 0 becomes -1 and, as an unsigned number, so large that the
    // size check in putIn refuses it.
    return {putIn(call, request.nft, {{std::size_t(request.socket - 1), request.gem}}, NakamaTransactionType::SocketGem,
                  NotificationType::SocketGem)};
}
wire::PendingTransactionResponse SocketAll(Call& call, const wire::SocketAllRequest& request) {
    // Meant for the first two sockets at once: both must exist and be free, or the whole request
    // is refused.
    return {putIn(call, request.nft, {{0, request.gem1}, {1, request.gem2}}, NakamaTransactionType::SocketAll,
                  NotificationType::SocketAll)};
}

wire::PendingTransactionResponse UnsocketGem(Call& call, const wire::UnsocketGemRequest& request) {
    auto& item = equipmentOf(call, request.nft);
    auto sockets = socketsOf(call, item.nft);
    auto socket = std::size_t(request.socket - 1);
    if (socket >= sockets.size() || sockets[socket].empty())
        throw Refusal(ErrorCode::InvalidItem, "There is no gem in this socket");
    // The socket is emptied, not removed; erasing it would move the gems behind it to other
    // indexes and lower the price of the next socket.
    sockets[socket].clear();
    return {startTransaction(call.world, call.userId, NakamaTransactionType::UnsocketGem,
                             {.notification = NotificationType::UnsocketGem,
                              .taken = {item.nft},
                              .sockets = {{item.nft, std::move(sockets)}},
                              .paid = {.dust = {{typeOf(call, item).rarity, settingsOf(call).costPerUnsocketing}}}})};
}

// ---- the trade-up ------------------------------------------------------------------------------------------------
// Each item stands for one like it of the next rarity: for its class and its slot.
wire::GetOutcomeItemsResponse outcomeOf(Call& call, const std::vector<std::string>& ids) {
    auto& table = call.catalogue().tradeUp;
    wire::GetOutcomeItemsResponse outcome;
    // The preview may ask with fewer items than a full trade-up. At least one is needed, for front
    // and for the division by the number of items.
    if (ids.empty() || ids.size() > std::size_t(table.items)) throw Refusal(ErrorCode::InvalidItem, "Too many items");
    auto level = freeItem(call.world, call.userId, ids.front()).level;
    int quality = 0;
    for (auto& id : ids) {
        auto& item = freeItem(call.world, call.userId, id);
        if (item.level != level || !isTradableEquipment(call.catalogue(), item))
            throw Refusal(ErrorCode::InvalidItem, "These items can't be traded together");
        auto& type = typeOf(call, item);
        // Above Legendary there is nothing, so a Legendary item stands for others of its own
        // rarity.
        auto rarity = std::min(Rarity(int(type.rarity) + 1), Rarity::Legendary);
        std::vector<items::NftType> better;
        for (auto& other : call.catalogue().itemTypes)
            if (other.level == level && other.rarity == rarity && other.category == type.category
                && other.pawnType == type.pawnType)
                better.push_back(other.nftType);
        for (auto kind : better) {
            auto known = std::ranges::find(outcome.items, kind, &wire::OutcomeItem::nftType);
            // insert returns the place of the new entry, which must be taken over because the
            // vector may have moved.
            if (known == outcome.items.end()) known = outcome.items.insert(known, {kind, 0, level});
            // Each item has an equal share, split evenly among its candidates: of 4 items, one
            // with 2 candidates gives each of them 1/8. A type reached from several items collects
            // their shares in one entry.
            known->chance += 1 / float(ids.size() * better.size());
        }
        quality += item.quality;
    }
    quality /= int(ids.size());
    // The range lies around the average quality and is cut to 0 to 255: an average of 250 with a
    // spread of 10 gives 240 to 255.
    outcome.minQuality = std::max(quality - table.qualitySpread, 0);
    outcome.maxQuality = std::min(quality + table.qualitySpread, 255);
    return outcome;
}
wire::GetOutcomeItemsResponse TradeupPreview(Call& call, const wire::NftsRequest& request) {
    return outcomeOf(call, request.nfts);
}
wire::ExecuteTradeUpResponse TradeUpExecute(Call& call, const wire::NftsRequest& request) {
    // Unlike the preview, the exchange itself needs the exact number of items.
    if (int(request.nfts.size()) != call.catalogue().tradeUp.items)
        throw Refusal(ErrorCode::InvalidItem, "Not enough items");
    auto outcome = outcomeOf(call, request.nfts);
    auto& random = call.world.random;
    auto drawn = outcome.items.begin();
    // Walks along the chances, taking each from the roll: with 0.25, 0.25 and 0.5, a roll of 0.6
    // falls to 0.35, then 0.1, and hits the third. The last entry takes whatever is left, so
    // rounding in the floats can't lead past the end.
    for (auto roll = random.value(); drawn + 1 != outcome.items.end() && roll >= drawn->chance; ++drawn)
        roll -= drawn->chance;
    // One is added so that maxQuality itself can be drawn.
    auto item = newItem(call.world, call.userId, drawn->nftType, drawn->level,
                        random.range(outcome.minQuality, outcome.maxQuality + 1));
    return {
        startTransaction(call.world, call.userId, NakamaTransactionType::TradeupExecute,
                         {.notification = NotificationType::TradeupExecute, .items = {item}, .taken = request.nfts}),
        {item.type, item.level, item.quality}};
}

// ---- collected points against ZELT -------------------------------------------------------------------------------
wire::GemConversionRateResponse GetGemConversionRate(Call& call, const Nothing&) {
    auto& rate = call.catalogue().zeltPerPoint;
    BigInteger all;
    // Goes through all accounts on each call, so its cost grows with their number.
    call.world.accounts.each([&](auto&, auto& account) { all += BigInteger(account.profile.pointBalance); });
    auto places = std::size_t(call.catalogue().server.tokenDecimalPlaces);
    auto digits = rate.text();
    // Zeros go in front until at least one digit stands before the point: "5" with 4 places
    // becomes "00005" and then "0.0005".
    digits.insert(0, std::string(places + 1 - std::min(places, digits.size()), '0'));
    digits.insert(digits.size() - places, ".");
    return {all * rate, all, BigInteger(call.me().profile.pointBalance) * rate, digits, rate.text()};
}
wire::ClaimGemsResponse ClaimGems(Call& call, const wire::ClaimGemsRequest& request) {
    auto& profile = call.me().profile;
    if (!isWallet(request.wallet) || request.wallet == profile.wallet)
        throw Refusal(ErrorCode::Generic, "Invalid wallet address");
    // Without points there would be a transaction over nothing, so it is refused before one
    // starts.
    if (profile.pointBalance <= 0) throw Refusal(ErrorCode::Generic, "There are no gems to exchange");
    // The whole balance is exchanged, never a part, and the same balance is what the effect takes:
    // 40 points at a rate of 25 give 1000.
    auto tokens = BigInteger(profile.pointBalance) * call.catalogue().zeltPerPoint;
    return {tokens, startTransaction(call.world, call.userId, NakamaTransactionType::ClaimGems,
                                     {.notification = NotificationType::ClaimGems,
                                      .zelt = tokens.text(),
                                      .wallet = request.wallet,
                                      .paid = {.points = profile.pointBalance}})};
}

}

void Functions::addForge() {
    add(Code::MintGem, MintGem);
    add(Code::MergeGems, MergeGems);
    add(Code::CreateSocket, CreateSocket);
    add(Code::SocketGem, SocketGem);
    add(Code::SocketAll, SocketAll);
    add(Code::UnsocketGem, UnsocketGem);
    add(Code::TradeupPreview, TradeupPreview);
    add(Code::TradeUpExecute, TradeUpExecute);
    add(Code::GetGemConversionRate, GetGemConversionRate);
    add(Code::ClaimGems, ClaimGems);
}

}
