#pragma once

#include "engine/base/Clock.h"
#include "protocol/Products.h"

// Paying: the providers, and a purchase on its way.
namespace tindlewick::wire {

struct GetProductsResponse {
    std::vector<iap::Product> products;
    FIELDS(products)
};

struct ProviderFee {
    std::string fixed, percentage;    ///< decimal numbers
    FIELDS(fixed, percentage)
};
struct PurchaseProvider {
    ProviderType type{};
    ProviderFee fees;
    bool enabled = false;
    std::string minPrice;
    std::int32_t sortOrder = 0;
    iap::PaymentOptions paymentOption{};
    bool requireVersionCheck = false;
    FIELDS(type, fees, enabled, minPrice, sortOrder, paymentOption, requireVersionCheck)
};
struct GetProvidersResponse {
    std::vector<PurchaseProvider> providers;
    FIELDS(providers)
};

struct Country {
    std::string code, name;
    FIELDS(code, name)
};
struct GetCountriesResponse {
    std::vector<Country> countries;
    FIELDS(countries)
};
struct GetPriceResponse {
    std::string price;
    std::int64_t valid = 0;    ///< until when, milliseconds since 1970
    FIELDS(price, valid)
};

struct CreatePurchaseRequest {
    std::string type;
    iap::ProductType productType{};
    std::string goodsId;
    std::int32_t amount = 0;
    Map<std::string, std::string> metadata;
    FIELDS(type, productType, goodsId, amount, metadata)
};
struct PurchaseRequest {
    std::string purchaseId;
    FIELDS(purchaseId)
};

// What each provider adds, by provider and state.
struct CreatePurchaseXMoneyFiatData {
    std::string base64ChecksumUrlSafe, base64JsonRequestUrlSafe;
    FIELDS((base64ChecksumUrlSafe, as("base64Checksum")), (base64JsonRequestUrlSafe, as("base64JsonRequest")))
};
struct CreatePurchaseXMoneyCryptoInitiatedData {
    std::string purchaseId;
};
struct CreatePurchaseXMoneyCryptoStartedData {
    std::string url, uuid;
    FIELDS(url, uuid)
};
struct CreatePurchaseStripeData {
    std::string url;
    FIELDS(url)
};
struct CreatePurchaseIAPData {
    std::string productId, payload;
    FIELDS(productId, payload)
};
struct CreatePurchasePremiumCurrencyStartedData {
    std::int32_t price = 0;
    std::string payload;
    FIELDS(price, payload)
};
using CreatePurchaseData = std::variant<CreatePurchaseXMoneyFiatData, CreatePurchaseXMoneyCryptoInitiatedData,
                                        CreatePurchaseXMoneyCryptoStartedData, CreatePurchaseStripeData,
                                        CreatePurchaseIAPData, CreatePurchasePremiumCurrencyStartedData>;

struct CreatePurchaseResponse {
    ProviderType type{};
    PurchaseStatus status{};
    std::string purchaseId, data;
    FIELDS((type, byName), (status, byName), purchaseId, data)

    /// Throws "Invalid type" or "Invalid status" where the provider has nothing to tell.
    CreatePurchaseData GetData() const;
};

/// The page that opens the payment; empty where there is none. `host` is where the game's own payment pages are,
/// `environment` the server environment's name in lower case. Throws when it is no web page.
std::string GetTargetUrl(const CreatePurchaseData& data, const std::string& host, const std::string& environment);

struct PendingPurchase {
    CreatePurchaseResponse purchase;
    iap::ProductIdentifier productIdentifier;
    std::int32_t amount = 0;
    FIELDS((purchase, as("createPurchaseResponse")), productIdentifier, amount)
};
struct PurchaseUpdateNotification {
    std::string purchaseId;
    PurchaseStatus status{};
    std::vector<std::string> transactions;
    FIELDS(purchaseId, (status, byName), transactions)
};
inline UtcTime GetValidDateTime(const GetPriceResponse& price) {
    return UtcTime(std::chrono::milliseconds(price.valid));
}

}
