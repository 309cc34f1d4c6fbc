/*
 * Sells the shop's products, from the offer to the delivery. createPurchase checks a request
 * against productsFor and stores a waiting purchase with its total price; answerOf tells the
 * client how to go on. payPurchase checks the stock again, takes premium currency if that is the
 * price, counts what was bought, delivers it and ends the purchase through endPurchase. A purchase
 * leaves the waiting states once, and everything that ends one relies on that. The checkout page
 * has no signed-in player, so findCheckout looks for its purchase by id and secret among all
 * accounts.
 */
#include "server/Purchases.h"

#include "engine/base/Guid.h"
#include "protocol/RewardData.h"
#include "server/Catalogue.h"
#include "server/Items.h"
#include "server/Rewards.h"
#include "server/Tokens.h"
#include "server/Vip.h"

namespace tindlewick::server {
namespace {

using wire::ErrorCode, wire::ProviderType, wire::PurchaseStatus;

// In milliseconds, like Purchase::created: 1'800'000, which is half an hour.
constexpr std::int64_t patience = 30 * 60'000;

// Both states are still open. Every other one is final: payPurchase and endPurchase change nothing
// in it.
bool isWaiting(const Purchase& purchase) {
    return purchase.status == PurchaseStatus::Created || purchase.status == PurchaseStatus::Started;
}

// Type and identifier must both match. The result points into the given products, so the caller
// has to keep that vector alive as long as he uses it.
const iap::ProductVariant* find(const std::vector<iap::Product>& products, const iap::ProductIdentifier& wanted) {
    for (auto& product : products)
        for (auto& variant : product.variants)
            if (product.type == wanted.type && variant.identifier == wanted.identifier) return &variant;
    return nullptr;
}
Decimal numberOf(const std::string& text) {
    Decimal number;
    Decimal::parse(text, number);
    return number;
}

struct FeatureData {
    std::string identifier;
    FIELDS(identifier)
};
// What one has already can't be bought again.
bool isOwned(const World& world, const Account& account, const iap::ProductVariant& variant) {
    // One reward that the player has already is enough to make the whole variant count as owned,
    // even if its other rewards would be new to him.
    for (auto& reward : variant.rewards) {
        if (reward.type == wire::RewardType::SeasonPass && account.seasonPremium) return true;
        if (reward.type != wire::RewardType::UnlockFeature) continue;
        auto features = unlockedFeatures(world, account);
        if (std::ranges::find(features, fromJson<FeatureData>(reward.rewardData).identifier,
                              &wire::UnlockableFeature::identifier)
            != features.end())
            return true;
    }
    return false;
}

// The price of one piece in the provider's own currency, with the discount that runs now. Nothing
// comes back if the variant can't be paid that way or would cost nothing; productsFor then leaves
// the provider out, and createPurchase refuses it.
std::optional<iap::ProviderPriceData> priceFor(const World& world, const iap::ProductVariant& variant,
                                               const wire::PurchaseProvider& provider) {
    // Payment options are bits, and a variant can carry several of them.
    if (!(int(variant.paymentOptions) & int(provider.paymentOption))) return {};
    using iap::PaymentOptions, iap::PriceType;
    auto& price = variant.price;
    iap::ProviderPriceData data{.priceType = PriceType::USD, .basePrice = price.amount, .discount = "0"};
    if (provider.paymentOption == PaymentOptions::Token)
        data.priceType = PriceType::Token, data.basePrice = price.tokenAmount;
    if (provider.paymentOption == PaymentOptions::PremiumCurrency)
        data.priceType = PriceType::Premium, data.basePrice = std::to_string(price.premiumAmount);

    data.discountedPrice = data.basePrice;
    // Without a discount the price holds until the day ends: on day 20000 that is 20001 *
    // 86'400'000 = 1'728'086'400'000 ms. A running discount sets its own end below.
    data.priceValid = data.valid = (world.day() + 1) * 86'400'000;
    if (auto* discount = variant.discounts.find(provider.type);
        discount && discount->from <= world.milliseconds() && world.milliseconds() < discount->to) {
        // The discount is a fraction. 0.25 off 9.99 leaves 7.4925, which is rounded up to 7.50 in
        // dollars; tokens and premium currency are rounded up to whole numbers.
        auto whole = numberOf(data.basePrice) * (Decimal(1) - discount->amount);
        data.discount = discount->amount.text();
        data.discountedPrice = whole.roundedUp(data.priceType == PriceType::USD ? 2 : 0).text();
        data.discountValid = data.valid = discount->to;
    }
    data.discountedPriceUsd = data.priceType == PriceType::USD ? data.discountedPrice : price.usdAmount.text();
    // This also takes a variant off sale for a provider whose amount isn't above zero, and one
    // with a discount of 1.
    if (numberOf(data.discountedPrice) <= Decimal(0)) return {};
    return data;
}

// The reference points into the account's vector of purchases. Adding or erasing one there makes
// it invalid, so nothing may do that while it is in use.
Purchase& change(World& world, const std::string& userId, const std::string& id) {
    auto& purchases = world.accounts.change(userId).purchases;
    auto purchase = std::ranges::find(purchases, id, &Purchase::id);
    if (purchase == purchases.end()) throw Refusal(ErrorCode::Generic, "There is no such purchase");
    return *purchase;
}

// Only XMoneyCrypto purchases come through here. The address merely has to contain an "@", but the
// country must be one of the shop's codes.
void checkDetails(const World& world, const wire::CreatePurchaseRequest& request) {
    auto* email = request.metadata.find("email");
    auto* country = request.metadata.find("country");
    auto& countries = world.catalogue().shop.countries;
    if (!email || email->find('@') == email->npos) throw Refusal(ErrorCode::Generic, "An e-mail address is needed");
    if (!country || std::ranges::find(countries, *country, &wire::Country::code) == countries.end())
        throw Refusal(ErrorCode::Generic, "A country is needed");
}

// Gives what the variant holds. Chests that the buyer wants to keep closed go to his chests
// unopened; everything else, opened chests included, goes through grant.
void deliver(World& world, const std::string& userId, const Purchase& purchase, const iap::ProductVariant& variant) {
    std::vector<wire::RewardDefinition> rewards;
    for (auto reward : variant.rewards) {
        // The loop works on copies, so the variant keeps its amounts. A reward of 2 chests in a
        // purchase of 3 becomes 6.
        reward.amount *= purchase.amount;
        if (reward.type != wire::RewardType::Chest || !purchase.staysClosed) {
            rewards.push_back(std::move(reward));
            continue;
        }
        for (auto& chest : world.catalogue().chests)
            if (fromJson<rewards::ChestRewardData>(reward.rewardData).nftType == chest.nftType)
                addChests(world, userId, chest.collection, chest.nonce, BigInteger(reward.amount));
    }
    if (!rewards.empty()) grant(world, userId, rewards, wire::RewardSourceType::Purchase, purchase.id);
    // What is paid in premium currency brings no VIP experience. The stored price is the total
    // already, so the amount isn't multiplied in again.
    if (purchase.provider != ProviderType::PremiumCurrency)
        addVipXp(world, userId, vipXpFor(world, numberOf(purchase.price), variant.vipXpModifier),
                 wire::RewardSourceType::Purchase, purchase.id);
}

}

// Works on a copy of the catalogue's products and fills in what depends on the player and the
// moment. createPurchase and payPurchase use it too, so that they judge by the same figures that
// the player is shown.
std::vector<iap::Product> productsFor(const World& world, const Account& account) {
    auto products = world.catalogue().shop.products;
    for (auto& product : products)
        for (auto& variant : product.variants) {
            auto* bought = account.bought.find(variant.identifier);
            // With a max of 5 and 3 bought, 2 remain. A max of 0 means no limit and also gives 0
            // here, so whoever reads remaining has to look at max first, and has to ask isOwned
            // separately.
            variant.remaining = std::max(variant.max - (bought ? *bought : 0), 0);
            if (isOwned(world, account, variant)) variant.remaining = 0;
            for (auto& provider : world.catalogue().shop.providers)
                if (auto price = priceFor(world, variant, provider)) variant.priceData.set(provider.type, *price);
        }
    return products;
}

const Purchase& createPurchase(World& world, const std::string& userId, const wire::CreatePurchaseRequest& request) {
    constexpr std::size_t most = 50;
    auto& account = world.account(userId);
    auto* type = enumeratorsOf<ProviderType>().find(request.type);
    auto& providers = world.catalogue().shop.providers;
    // An unknown name leaves type null, and then no provider fits.
    auto provider = std::ranges::find_if(
        providers, [&](auto& one) { return type && one.type == ProviderType(type->value) && one.enabled; });
    if (provider == providers.end() || provider->type == ProviderType::ZELT)
        throw Refusal(ErrorCode::Generic, "This way of paying isn't offered");

    // variant and price point into this copy, so it has to live until the end of the function.
    auto products = productsFor(world, account);
    iap::ProductIdentifier identifier{request.productType, request.goodsId};
    auto* variant = find(products, identifier);
    auto* price = variant ? variant->priceData.find(provider->type) : nullptr;
    if (!price) throw Refusal(ErrorCode::Generic, "This isn't sold that way");
    // A variant without a maximum per purchase, or with one below 1, is sold one at a time.
    if (request.amount < 1 || request.amount > std::max(variant->maxAmountPerPurchase, 1))
        throw Refusal(ErrorCode::Generic, "That many can't be bought at once");
    if (isOwned(world, account, *variant) || (variant->max && variant->remaining < request.amount))
        throw Refusal(ErrorCode::Generic, "This is sold out for you");
    if (!variant->unlockIdentifier.empty()) {
        // The number after the last "-" is the level that is needed: an ending of "-3" asks for
        // level 3. Without a dash the whole text is read, since npos + 1 is 0; text that is no
        // number gives 0.
        auto level = std::atoi(variant->unlockIdentifier.substr(variant->unlockIdentifier.rfind('-') + 1).c_str());
        if (vipLevel(world, account).level < level) throw Refusal(ErrorCode::Generic, "Your VIP level is too low");
    }
    auto total = numberOf(price->discountedPrice) * Decimal(request.amount);
    if (total < numberOf(provider->minPrice)) throw Refusal(ErrorCode::Generic, "The price is too low for this way");
    if (provider->type == ProviderType::XMoneyCrypto) checkDetails(world, request);

    auto* keepClosed = request.metadata.find("keepClosed");
    auto& purchases = world.accounts.change(userId).purchases;
    // The total is fixed here, and payPurchase charges this stored price even if the shop's price
    // has changed since. Only the exact text "True" keeps chests closed.
    purchases.push_back({Guid::random().text(), randomSecret(), provider->type,
                         provider->type == ProviderType::Stripe ? PurchaseStatus::Created : PurchaseStatus::Started,
                         identifier, request.amount, total.text(), keepClosed && *keepClosed == "True",
                         world.milliseconds()});
    if (purchases.size() > most) {
        // The oldest purchase that no longer waits makes room, and the oldest of all only if every
        // one is waiting. The new one waits and stands last, so it is never the one that goes, and
        // the reference returned below is to it.
        auto done = std::ranges::find_if_not(purchases, isWaiting);
        purchases.erase(done == purchases.end() ? purchases.begin() : done);
    }
    return purchases.back();
}

const Purchase& purchaseOf(const World& world, const std::string& userId, const std::string& id) {
    auto& purchases = world.account(userId).purchases;
    auto purchase = std::ranges::find(purchases, id, &Purchase::id);
    if (purchase == purchases.end()) throw Refusal(ErrorCode::Generic, "There is no such purchase");
    return *purchase;
}

// The address is made anew each time: a server that was started again has another port.
wire::CreatePurchaseResponse answerOf(const World& world, const Purchase& purchase) {
    auto page = fmt::format("{}/checkout/{}/{}", world.address, purchase.id, purchase.secret);
    // Premium currency is paid within the game, so its data is the price as a whole number. The
    // others get the address of their checkout page.
    std::string data;
    if (purchase.provider == ProviderType::PremiumCurrency)
        data =
            toJson(wire::CreatePurchasePremiumCurrencyStartedData{std::int32_t(numberOf(purchase.price).floor()), ""});
    else if (purchase.provider == ProviderType::Stripe) data = toJson(wire::CreatePurchaseStripeData{page});
    else data = toJson(wire::CreatePurchaseXMoneyCryptoStartedData{page, purchase.id});
    return {purchase.provider, purchase.status, purchase.id, std::move(data)};
}

// Completes a waiting purchase. For one that is finished it does nothing, so a payment that is
// reported twice delivers once; one that ended in another way is refused.
void payPurchase(World& world, const std::string& userId, const std::string& id) {
    auto& purchase = change(world, userId, id);
    if (purchase.status == PurchaseStatus::Finished) return;
    if (!isWaiting(purchase)) throw Refusal(ErrorCode::Generic, "This purchase is over");
    // Only paid purchases count as bought, so several can wait for the same last piece. The stock
    // is therefore looked at again here.
    auto products = productsFor(world, world.account(userId));
    auto* variant = find(products, purchase.product);
    if (!variant || isOwned(world, world.account(userId), *variant)
        || (variant->max && variant->remaining < purchase.amount))
        throw Refusal(ErrorCode::Generic, "This is sold out for you");
    // It comes before the counting and the delivery: if the balance is too low, payPremium throws
    // and neither has happened. For the other providers nothing is taken here, so the caller must
    // know that the money has come.
    if (purchase.provider == ProviderType::PremiumCurrency)
        payPremium(world, userId, std::int32_t(numberOf(purchase.price).floor()));
    world.accounts.change(userId).bought.slot(purchase.product.identifier) += purchase.amount;
    deliver(world, userId, purchase, *variant);
    // This comes last and still finds the purchase waiting; endPurchase would ignore it otherwise,
    // and the player wouldn't be told.
    endPurchase(world, userId, id, PurchaseStatus::Finished);
}

// The first end counts. A later call, such as a timeout after the payment, neither changes the
// status nor sends another notification.
void endPurchase(World& world, const std::string& userId, const std::string& id, PurchaseStatus status) {
    auto& purchase = change(world, userId, id);
    if (!isWaiting(purchase)) return;
    purchase.status = status;
    world.notify(userId, wire::NotificationCode::PurchaseUpdate, wire::PurchaseUpdateNotification{id, status, {}});
}

// ---- the checkout --------------------------------------------------------------------------------------------------
std::optional<std::pair<std::string, Purchase>> findCheckout(const World& world, const std::string& id,
                                                             const std::string& secret) {
    // Holds copies, so what happens to the purchase afterwards doesn't show in the result.
    // Purchases in premium currency are passed over, as they have no page.
    std::optional<std::pair<std::string, Purchase>> found;
    world.accounts.each([&](auto& userId, auto& account) {
        for (auto& purchase : account.purchases)
            if (purchase.id == id && purchase.provider != ProviderType::PremiumCurrency
                && sameSecret(purchase.secret, secret))
                found = {userId, purchase};
    });
    return found;
}

bool hasOpenCheckout(const World& world) {
    bool isOpen = false;
    world.accounts.each([&](auto&, auto& account) {
        for (auto& purchase : account.purchases)
            isOpen |= isWaiting(purchase) && purchase.provider != ProviderType::PremiumCurrency;
    });
    return isOpen;
}

void endOldPurchases(World& world) {
    // They are collected first and ended afterwards, so that no account changes while the accounts
    // are being walked through. Each one ends in a change of its own.
    std::vector<std::pair<std::string, std::string>> old;
    world.accounts.each([&](auto& userId, auto& account) {
        for (auto& purchase : account.purchases)
            if (isWaiting(purchase) && purchase.created + patience <= world.milliseconds())
                old.emplace_back(userId, purchase.id);
    });
    for (auto& [userId, id] : old) world.change([&] { endPurchase(world, userId, id, PurchaseStatus::Timeout); });
}

// Rounds up twice, to a whole number and then to the next multiple. 9.99 dollars with modifiers of
// 10 and 1 give 99.9, so 100; with a multiple of 30 that becomes (100 + 29) / 30 * 30 = 120.
std::int32_t vipXpFor(const World& world, const Decimal& dollars, const Decimal& modifier) {
    auto& vip = world.catalogue().rewards.vipConfig;
    auto xp = (dollars * vip.purchaseXpModifier * modifier).roundedUp(0).floor();
    // A multiple below 1 would divide by zero or turn the rounding round.
    auto multiple = std::max(vip.vipXpPurchaseMultiple, 1);
    return std::int32_t((xp + multiple - 1) / multiple * multiple);
}

// The first chest variant in the shop whose first reward is this chest sets the dollar price of
// one. A chest that isn't sold there brings nothing.
std::int32_t vipXpForChests(const World& world, items::NftType chest, int amount) {
    for (auto& product : world.catalogue().shop.products)
        for (auto& variant : product.variants)
            if (product.type == iap::ProductType::Chests && !variant.rewards.empty()
                && fromJson<rewards::ChestRewardData>(variant.rewards[0].rewardData).nftType == chest)
                return vipXpFor(world, variant.price.usdAmount * Decimal(amount), variant.vipXpModifier);
    return 0;
}

}
