/*
 * Describes what the shop offers: a Product groups variants, and each variant carries its price,
 * its limits, its rewards and the prices and discounts per provider. ProductIdentifier names a
 * product by type and text and can serve as a key in hashed containers through the std::hash at
 * the end.
 */
#pragma once

#include "engine/base/Decimal.h"
#include "protocol/Rewards.h"

// What the shop sells, for what, and through whom.
namespace tindlewick::wire {

ENUM(ProviderType, std::int32_t, ZELT = 0, XMoneyFiat, XMoneyCrypto, Stripe, IAP, PremiumCurrency)
ENUM(PurchaseStatus, std::int32_t,
     Initiated = 0, Created, CreationError, Error, Started, Timeout, Finished, Processing, PaymentFailed)

}

namespace tindlewick::iap {

using wire::ProviderType;

ENUM(ProductType, std::int32_t,
     None = 0, Chests, Pets, BattlePass, NobleHouses, Gold, BattlePassXp, Other, Booster, Bundle, Vip, PremiumCurrency,
     Runestones)
ENUM(PriceType, std::int32_t, Token = 0, USD, Premium)
ENUM(PaymentOptions, std::int32_t, Token = 1, USD = 2, IAP = 4, PremiumCurrency = 8)    // bits

struct ProductIdentifier {
    ProductType type{};
    std::string identifier;
    FIELDS(type, identifier)
    friend bool operator==(const ProductIdentifier&, const ProductIdentifier&) = default;
};

struct ProductVariantPrice {
    PriceType type{};
    std::string amount;
    Decimal usdAmount;
    std::int32_t premiumAmount = 0;
    std::string tokenAmount;
    // byName sends the type as its name, such as USD, whereas ProviderPriceData lists its
    // priceType without that.
    FIELDS((type, byName), amount, usdAmount, premiumAmount, tokenAmount)
};
struct ProductVariantDiscount {
    std::int64_t from = 0, to = 0;
    Decimal amount;
    FIELDS(from, to, amount)
};
/// Prices are texts in the form of their type; times are milliseconds since 1970.
struct ProviderPriceData {
    PriceType priceType{};
    std::string basePrice, discount, discountedPrice;    ///< the discount is a share: "0.25"
    std::int64_t priceValid = 0, discountValid = 0, valid = 0;
    std::string discountedPriceUsd;
    FIELDS(priceType, basePrice, discount, discountedPrice, priceValid, discountValid, valid, discountedPriceUsd)

    Decimal discountAmount() const;
    // The price arrives as text, so this gives it as a Decimal for calculating.
    Decimal discountedPriceUsdValue() const;
};

struct ProductVariant {
    std::string identifier;
    ProductVariantPrice price;
    // A set of bits rather than one choice: 5 means Token and IAP together, so test it with a mask
    // and not with ==.
    PaymentOptions paymentOptions{};
    Map<ProviderType, ProductVariantDiscount> discounts;
    // Travels as "providerPrices", one entry for each provider.
    Map<ProviderType, ProviderPriceData> priceData;
    std::string iapProductIdentifier;
    std::int32_t remaining = 0, max = 0, maxAmountPerPurchase = 0;    ///< max 0: as often as one likes
    std::vector<wire::RewardDefinition> rewards;
    std::string unlockIdentifier;
    Decimal vipXpModifier;
    FIELDS(identifier, price, paymentOptions, discounts, (priceData, as("providerPrices")), iapProductIdentifier,
           remaining, max, maxAmountPerPurchase, rewards, unlockIdentifier, vipXpModifier)

    std::vector<ProviderType> GetDiscountedProviders() const;
};
struct Product {
    ProductType type{};
    std::vector<ProductVariant> variants;
    FIELDS(type, variants)
};

}

template <> struct std::hash<tindlewick::iap::ProductIdentifier> {
    std::size_t operator()(const tindlewick::iap::ProductIdentifier& id) const noexcept {
        // Mixes in both members that == compares, so equal identifiers hash alike. The same text
        // under Chests and under Pets gives hashes that differ by 1.
        return std::hash<std::string>{}(id.identifier) * 31 + std::size_t(id.type);
    }
};
