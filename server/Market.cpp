/*
 * Runs the market: puts offers up, sells them, takes them back and lets the world's own players
 * trade for the hours gone by. An offer holds the goods from putUp() until sell() or takeBack()
 * hands them over; close() then announces the end and removes it. The field until divides the
 * offers: liveOnMarket() takes those with an end time for the world's own and buys from those
 * where it is zero.
 */
#include "server/Market.h"

#include "server/Catalogue.h"
#include "server/Items.h"
#include "server/NewPlayers.h"
#include "server/Rewards.h"
#include "server/Transactions.h"

#include <algorithm>

namespace tindlewick::server {
namespace {

using items::Category, wire::OfferStatus;

constexpr std::int64_t hour = 3600;

// Takes the offer by value, since the stored one is removed at the end. The games are told the
// final status, but no closed offer is kept.
void close(World& world, MarketOffer offer, OfferStatus status, const std::optional<std::string>& buyer = {}) {
    offer.offer.status = status;
    offer.offer.buyer = buyer;
    world.tellAll(wire::StreamDataCode::OfferUpdated, toJson(asTold(offer)));
    world.offers.remove(std::to_string(offer.offer.id));
}

void handOver(World& world, const std::string& userId, const MarketOffer& offer) {
    if (!offer.goods.items.empty()) exchange(world, userId, {}, offer.goods);
    for (auto& chest : offer.chests) addChests(world, userId, chest.collection, chest.nonce, chest.balance);
}

/// Of a thing that costs less than what players see of an amount, that much.
BigInteger asPrice(const World& world, double zelt) {
    // Rounds to hundredths first and multiplies before dividing, so that the rest is exact integer
    // arithmetic. With 6 decimal places 1.5 becomes 150 * 1000000 / 100 = 1500000.
    const auto exact = BigInteger(std::llround(zelt * 100)) * oneZelt(world) / BigInteger(100);
    return std::max(asSeen(world, exact), world.catalogue().server.minOfferPrice);
}

BigInteger priceOf(const MarketOffer& offer) {
    BigInteger price;
    BigInteger::parse(offer.offer.price, price);
    return price;
}
// An offer with items is valued by its first one, else by the authored price of its first chest.
// Zero means that no value is known, and buySomething() passes such offers over.
BigInteger valueOf(const World& world, const MarketOffer& offer) {
    if (!offer.goods.items.empty()) return marketValue(world, offer.goods.items.front());
    for (auto& chest : world.catalogue().chests)
        if (!offer.chests.empty() && chest.collection == offer.chests.front().collection) {
            BigInteger price;
            BigInteger::parse(chest.price, price);
            return price;
        }
    return {};
}

// ---- the world's own players -------------------------------------------------------------------------------------
const std::string& oneOf(World& world, const std::vector<std::string>& ids) {
    // The list must not be empty, and the upper bound of range() has to be exclusive for this to
    // stay within it.
    return ids[std::size_t(world.random.range(0, int(ids.size())))];
}

wire::NakamaItem somethingToSell(World& world, const std::string& rival) {
    auto& shares = world.catalogue().market.shares;
    // The shares are laid end to end. With 0.5 and 0.3 a roll of 0.7 leaves 0.2 after the first
    // and hits the second; 0.85 passes both and ends in foundItem().
    auto roll = world.random.value();
    for (auto& [category, share] : shares) {
        if (roll < share) {
            std::vector<const wire::NakamaItemType*> kinds;
            // A category with a share needs at least one type of this level, as one is picked
            // without a check.
            for (auto& type : world.catalogue().itemTypes)
                if (type.category == category && type.level <= items::Level::One) kinds.push_back(&type);
            auto& kind = *kinds[std::size_t(world.random.range(0, int(kinds.size())))];
            return newItem(world, rival, kind.nftType, kind.level, world.random.range(0, 256));
        }
        roll -= share;
    }
    return foundItem(world, rival, rivalOutfit(world, world.account(rival).profile.maxRank));
}

void offerSomething(World& world, const std::vector<std::string>& sellers) {
    auto& table = world.catalogue().market;
    auto& seller = oneOf(world, sellers);
    auto item = somethingToSell(world, seller);
    // Spreads evenly from the first to the last entry: 0.8 to 1.2 with a roll of 0.5 gives 1.0. A
    // single entry is a fixed value.
    auto between = [&](const std::vector<float>& range) {
        return range.front() + (range.back() - range.front()) * world.random.value();
    };
    auto value = marketValue(world, item).approximate() / oneZelt(world).approximate();
    auto price = asPrice(world, value * between(table.asked));
    // The end time marks the offer as one of the world's own; 6.5 hours become 23400 seconds.
    putUp(world, seller, {{item}}, {}, price, world.seconds() + std::int64_t(between(table.hoursOpen) * hour));
}

// Whoever asks for little sells first.
void buySomething(World& world, const std::vector<std::string>& buyers, const std::string& sellerId) {
    auto& table = world.catalogue().market;
    const MarketOffer* best = nullptr;
    double bestShare = table.paidAtMost;
    // Looks for the lowest ratio of price to value, up to paidAtMost. At a limit of 1.1 an offer
    // of 120 for a value of 100 is left alone and one of 90 is taken. Values of zero are sorted
    // out before the division.
    world.offers.each([&](auto&, auto& offer) {
        auto value = valueOf(world, offer).approximate();
        if (offer.sellerId != sellerId || !offer.heldBy.empty() || value <= 0) return;
        if (auto share = priceOf(offer).approximate() / value; share <= bestShare) best = &offer, bestShare = share;
    });
    if (!best) return;
    auto& buyer = oneOf(world, buyers);
    const auto price = priceOf(*best);
    auto& purse = world.account(buyer).profile.tokenBalance;
    // Tops the purse up to the price: with 30 in it and a price of 100 it gets 70, and the payment
    // leaves 0. sell() doesn't charge the buyer, so this has to happen first.
    if (purse < price) addZelt(world, buyer, price - purse);    // won in matches that nobody saw
    addZelt(world, buyer, BigInteger() - price);
    sell(world, best->offer.id, buyer);
}

}

const MarketOffer* findOffer(const World& world, std::int64_t id) { return world.offers.find(std::to_string(id)); }

wire::ReadOfferResponse asTold(const MarketOffer& offer) {
    wire::ReadOfferResponse told{.offer = offer.offer, .socketedGems = offer.goods.gems};
    // The offer shows the sockets of one item, the first in the map.
    if (!offer.goods.sockets.empty()) told.sockets = offer.goods.sockets.begin()->second;
    return told;
}

// Needs at least one item or one chest: without items the first chest is read unchecked. An until
// of 0 means that the offer doesn't run out.
void putUp(World& world, const std::string& sellerId, Goods goods, const std::vector<wire::SftBalance>& chests,
           const BigInteger& price, std::int64_t until) {
    auto id = world.nextOfferNumber();
    auto& offer = world.offers.change(std::to_string(id));
    offer.sellerId = sellerId;
    offer.goods = std::move(goods);
    offer.chests = chests;
    offer.until = until;
    offer.offer = {.id = id,
                   .payIdentifier = "ZELT",
                   .price = price.text(),
                   .seller = world.account(sellerId).profile.wallet,
                   .status = OfferStatus::Open};
    // The offer describes its first item; whatever else is in the goods is handed over without
    // being listed.
    if (!offer.goods.items.empty()) {
        auto& item = offer.goods.items.front();
        offer.offer.nftIdentifier = item.collection;
        offer.offer.nonce = item.nonce;
        offer.offer.type = item.type;
        offer.offer.level = item.level;
        offer.offer.quality = item.quality;
    } else {
        auto& kinds = world.catalogue().chests;
        offer.offer.nftIdentifier = chests.front().collection;
        offer.offer.nonce = std::strtoll(chests.front().nonce.c_str(), nullptr, 10);
        // The chest's collection has to be in the catalogue, as the result of the search is used
        // directly.
        offer.offer.type = std::ranges::find(kinds, chests.front().collection, &AuthoredChest::collection)->nftType;
    }
    world.tellAll(wire::StreamDataCode::OfferCreated, toJson(asTold(offer)));
}

void sell(World& world, std::int64_t id, const std::string& buyerId) {
    // A copy, because close() removes the stored offer while its data is still needed. The id has
    // to belong to an open offer.
    auto offer = *findOffer(world, id);
    const auto price = priceOf(offer);
    handOver(world, buyerId, offer);
    // A seller whose account is gone gets nothing, but the buyer still receives the goods.
    if (world.accounts.find(offer.sellerId)) {
        addZelt(world, offer.sellerId, price);
        // The world's own players are paid like others but have no use for notices, achievements
        // and quests.
        if (!world.account(offer.sellerId).isRival) {
            tellDone(world, offer.sellerId, wire::NakamaTransactionType::BuyOffer, wire::NotificationType::ItemSold);
            // Whole zelt, without the fraction: 2.7 counts as 2.
            auto whole = std::int32_t((price / oneZelt(world)).clamped());
            count(world, offer.sellerId, achievements::AchievementGroup::SellItems);
            if (world.account(buyerId).isRival)    // two players could send the same coins to and fro
                count(world, offer.sellerId, achievements::AchievementGroup::SellItemRevenue, whole);
            countForQuests(world, offer.sellerId, "SellItems");
        }
    }
    close(world, std::move(offer), OfferStatus::Finished, world.account(buyerId).profile.wallet);
}

void takeBack(World& world, std::int64_t id) {
    auto offer = *findOffer(world, id);
    handOver(world, offer.sellerId, offer);
    close(world, std::move(offer), OfferStatus::Cancel);
}
void takeBackAll(World& world, const std::string& sellerId) {
    auto isFree = [&](auto&, auto& offer) { return offer.sellerId == sellerId && offer.heldBy.empty(); };
    // The ids are collected first, since takeBack() removes offers from the map that would
    // otherwise still be walked through. Offers that are held stay.
    for (auto& id : world.offers.ids(isFree)) takeBack(world, world.offers.find(id)->offer.id);
}

BigInteger oneZelt(const World& world) {
    // A one followed by as many zeros as there are decimal places: 3 places give 1000.
    BigInteger one;
    BigInteger::parse("1" + std::string(std::size_t(world.catalogue().server.tokenDecimalPlaces), '0'), one);
    return one;
}
BigInteger marketValue(const World& world, const wire::NakamaItem& item) {
    auto& table = world.catalogue().market;
    auto* type = world.catalogue().find(item.type, item.level);
    if (!type) return {};
    auto& prices = type->category == Category::Gems   ? table.gems
                   : type->category == Category::Pets ? table.pets
                                                      : table.equipment;
    auto *ofRarity = prices.find(type->rarity), *ofLevel = table.levels.find(item.level);
    // Quality 0 to 255 moves the factor from the first to the last entry; with 1 and 2, quality 51
    // gives 1.2.
    double quality = table.qualities.front()
                     + (table.qualities.back() - table.qualities.front()) * float(std::max(item.quality, 0)) / 255;
    // A rarity without a price makes the item worthless, while a level without a factor counts as
    // 1. A price of 10, a level factor of 2 and a quality factor of 1.2 give 24.
    const double price = (ofRarity ? *ofRarity : 0) * (ofLevel ? *ofLevel : 1) * quality;
    // Zero must not go through asPrice(), which would raise it to the lowest offer price.
    return price > 0 ? asPrice(world, price) : BigInteger();
}

void liveOnMarket(World& world) {
    constexpr std::int64_t longest = 14 * 24 * hour;
    auto& table = world.catalogue().market;
    auto since = world.marketTime();
    if (world.seconds() < since + hour) return;
    const auto traders = world.accounts.ids([](auto&, auto& account) { return account.isRival; });
    // Set before the check for traders, so the time moves on even in a world without any.
    world.setMarketTime(world.seconds());
    if (traders.empty()) return;

    auto now = world.seconds();
    // Full hours count: 150 minutes make 2 rounds. After a long absence it stops at 14 days, which
    // are 336 rounds.
    auto hours = int(std::min(now - since, longest) / hour);
    for (int i = 0; i < hours; ++i) {
        // Players sell a few things a day, whoever else does.
        std::vector<std::string> sellers;
        // Gathered anew for each hour, as a sale may have taken a player's last offer. Each seller
        // appears once, however many offers he has.
        world.offers.each([&](auto&, auto& offer) {
            if (!offer.until && std::ranges::find(sellers, offer.sellerId) == sellers.end())
                sellers.push_back(offer.sellerId);
        });
        // The daily number becomes a chance per hour: 6 purchases a day mean 0.25 for each seller.
        for (auto& seller : sellers)
            if (world.random.value() < float(table.purchasesPerDay) / 24) buySomething(world, traders, seller);
    }

    // Those of the world's own players go to each other after a while.
    std::vector<std::int64_t> over;
    int open = 0;
    // Sorts the world's own offers into those that have run out and those that still count as
    // open; a held one stays open past its time.
    world.offers.each([&](auto&, auto& offer) {
        if (!offer.until) return;
        if (offer.until <= now && offer.heldBy.empty()) over.push_back(offer.offer.id);
        else ++open;
    });
    // No goods or money change hands here: the offer ends as sold, with a trader picked at random
    // as its buyer.
    for (auto id : over)
        close(world, *findOffer(world, id), OfferStatus::Finished, world.account(oneOf(world, traders)).profile.wallet);
    for (; open < table.open; ++open) offerSomething(world, traders);
}

}
