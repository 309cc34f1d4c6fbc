/*
 * Turns the answer to a purchase request into the page the player has to visit. GetData picks the
 * payload type by provider and status, and GetTargetUrl takes that payload and builds or copies
 * the address. Besides this, prices that arrive as text are read as decimals to find discounted
 * providers.
 */
#include "protocol/Purchases.h"
#include "engine/base/Json.h"

namespace tindlewick::iap {
namespace {

Decimal number(const std::string& text) {
    Decimal value;
    Decimal::parse(text, value);
    return value;
}

}

Decimal ProviderPriceData::discountAmount() const { return number(discount); }
Decimal ProviderPriceData::discountedPriceUsdValue() const { return number(discountedPriceUsd); }

// Keeps the order of priceData; a discount of zero or less leaves the provider out.
std::vector<ProviderType> ProductVariant::GetDiscountedProviders() const {
    std::vector<ProviderType> providers;
    for (auto& [provider, price] : priceData)
        if (price.discountAmount() > 0) providers.push_back(provider);
    return providers;
}

}

namespace tindlewick::wire {
namespace {

// Ordinary ids and Base64 for addresses stay as they are; nothing can break out of its place.
std::string escaped(std::string_view text) {
    // Works on bytes, so a letter such as é becomes %C3%A9. The unsigned char matters, because
    // isalnum is undefined for negative values.
    std::string result;
    for (unsigned char c : text)
        if (std::isalnum(c) || std::string_view("-_.~=").find(char(c)) != std::string_view::npos) result += char(c);
        else result += fmt::format("%{:02X}", c);
    return result;
}

}

// The status matters as well as the type: a crypto purchase that is only Created needs just its
// purchaseId, and data is not read. Combinations without a payload throw.
CreatePurchaseData CreatePurchaseResponse::GetData() const {
    bool started = status == PurchaseStatus::Started;
    switch (type) {
    case ProviderType::XMoneyFiat: return fromJson<CreatePurchaseXMoneyFiatData>(data);
    case ProviderType::XMoneyCrypto:
        if (started) return fromJson<CreatePurchaseXMoneyCryptoStartedData>(data);
        if (status == PurchaseStatus::Created) return CreatePurchaseXMoneyCryptoInitiatedData{purchaseId};
        throw std::runtime_error("Invalid status");
    case ProviderType::Stripe: return fromJson<CreatePurchaseStripeData>(data);
    case ProviderType::IAP: return fromJson<CreatePurchaseIAPData>(data);
    case ProviderType::PremiumCurrency:
        if (started) return fromJson<CreatePurchasePremiumCurrencyStartedData>(data);
        throw std::runtime_error("Invalid status");
    default: throw std::runtime_error("Invalid type");
    }
}

std::string GetTargetUrl(const CreatePurchaseData& data, const std::string& host, const std::string& environment) {
    std::string url;
    if (auto* fiat = std::get_if<CreatePurchaseXMoneyFiatData>(&data))
        url = host + "/game/xmoney/fiat-pay#?env=$" + environment + "&base64JsonRequest="
              + escaped(fiat->base64JsonRequestUrlSafe) + "&base64Checksum=" + escaped(fiat->base64ChecksumUrlSafe);
    else if (auto* crypto = std::get_if<CreatePurchaseXMoneyCryptoInitiatedData>(&data))
        url =
            host + "/game/purchase/xmoney-crypto-start#?env=$" + environment + "&state=" + escaped(crypto->purchaseId);
    else if (auto* started = std::get_if<CreatePurchaseXMoneyCryptoStartedData>(&data)) url = started->url;
    else if (auto* stripe = std::get_if<CreatePurchaseStripeData>(&data)) url = stripe->url;

    // An empty address passes: IAP and premium currency payloads have no page, so callers must
    // expect it.
    if (!url.empty() && !url.starts_with("https://") && !url.starts_with("http://"))
        throw std::runtime_error("a payment page must be a web page");
    return url;
}

}
