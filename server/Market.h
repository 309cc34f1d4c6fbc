#pragma once

#include "server/World.h"

// The market: what players offer belongs to nobody until it is sold or goes back. All of this belongs into a
// World::change, and every open game hears of it.
namespace tindlewick::server {

const MarketOffer* findOffer(const World& world, std::int64_t id);
wire::ReadOfferResponse asTold(const MarketOffer& offer);

/// Puts up what was taken from the seller.
void putUp(World& world, const std::string& sellerId, Goods goods, const std::vector<wire::SftBalance>& chests,
           const BigInteger& price, std::int64_t until = 0);
/// The buyer has paid: it gets the goods, and the seller the money.
void sell(World& world, std::int64_t id, const std::string& buyerId);
void takeBack(World& world, std::int64_t id);
void takeBackAll(World& world, const std::string& sellerId);    ///< for those who leave for good

BigInteger oneZelt(const World& world);
/// What a thing sells for, by the authored table.
BigInteger marketValue(const World& world, const wire::NakamaItem& item);
/// The world's own players offer things and buy some, for as long as nobody has looked.
void liveOnMarket(World& world);

}
