#pragma once

#include "server/World.h"

// Buying for money or premium currency. A purchase is one purchase: it is paid once and delivered once, however often
// it is asked for.
namespace tindlewick::server {

/// The shop as this player sees it now: prices of every provider, and what remains for him.
std::vector<iap::Product> productsFor(const World& world, const Account& account);

/// Refuses what isn't offered at a price in that way, to that player, that often.
const Purchase& createPurchase(World& world, const std::string& userId, const wire::CreatePurchaseRequest& request);
const Purchase& purchaseOf(const World& world, const std::string& userId, const std::string& id);
wire::CreatePurchaseResponse answerOf(const World& world, const Purchase& purchase);

/// Takes the premium currency that it costs, if that is its price, and delivers. Told again what is done already.
void payPurchase(World& world, const std::string& userId, const std::string& id);
void endPurchase(World& world, const std::string& userId, const std::string& id, wire::PurchaseStatus status);

/// The one whose page this is, with its owner; none when the secret is wrong.
std::optional<std::pair<std::string, Purchase>> findCheckout(const World& world, const std::string& id,
                                                             const std::string& secret);
bool hasOpenCheckout(const World& world);
/// Who has paid nothing in half an hour won't.
void endOldPurchases(World& world);

/// What VIP experience belongs to a price in dollars, and to chests that are bought for ZELT.
std::int32_t vipXpFor(const World& world, const Decimal& dollars, const Decimal& modifier);
std::int32_t vipXpForChests(const World& world, items::NftType chest, int amount);

}
