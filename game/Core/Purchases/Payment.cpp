/*
 * Works out by which means a product can be paid, and reports checkouts and purchases to
 * analytics. The provider queries read the list that the last catalogue load left, so they find
 * nothing before the first load or after a clean-up. A set of payment options is split into single
 * bits, and each bit yields its own sorted group of providers. HasProvider takes that path for the
 * variants of a type and adds the version check. The reports look up price and name in the same
 * catalogue, and throw when either is missing.
 */
#include "engine/base/Collections.h"
#include "engine/base/Enums.h"
#include "game/Core/Config/GameServerAddress.h"
#include "game/Core/Purchases/PurchaseSubsystem.h"

// How things can be paid, and what is reported of it.
namespace tindlewick::iap {
namespace {

// Where the stores of devices sell nothing inside of games.
constexpr std::string_view blockedRegions[] = {
    "CU", "IR", "SD", "CN", "AF", "AD", "AI", "AQ", "BB", "BT", "BV", "IO", "BN", "BI", "CF", "CX", "CC", "CK",
    "CW", "TL", "GQ", "SZ", "ET", "FK", "TF", "GG", "GY", "HM", "IM", "JE", "KI", "XK", "LS", "MG", "MW", "MR",
    "MN", "ME", "MS", "NR", "NU", "NF", "PS", "PN", "BQ", "SH", "GS", "VC", "ST", "TK", "TV", "UM", "EH"};

// Throws instead of falling back to zero, so a malformed price stops the whole report before a
// wrong amount is logged.
Decimal price(const std::string& text) {
    Decimal value;
    if (!Decimal::parse(text, value)) throw std::invalid_argument(fmt::format("'{}' is no price", text));
    return value;
}
}

// The order comes from the list in the loop, so IAP | Token gives {Token, IAP}. Bits outside these
// four are dropped, and an empty mask gives an empty list.
std::vector<PaymentOptions> ToList(PaymentOptions options) {
    std::vector<PaymentOptions> list;
    for (auto option :
         {PaymentOptions::Token, PaymentOptions::USD, PaymentOptions::IAP, PaymentOptions::PremiumCurrency})
        if (int(options) & int(option)) list.push_back(option);
    return list;
}

// Tests the bit, so a provider whose option combines USD with others counts as well. A type that
// the server didn't list gives false.
bool PurchaseSubsystem::IsFiatProvider(ProviderType type) const {
    return std::ranges::any_of(_paymentProviders, [&](auto& provider) {
        return provider.type == type && int(provider.paymentOption) & int(PaymentOptions::USD);
    });
}

bool PurchaseSubsystem::IsIAPAvailable() const {
    // The region decides first: in a blocked one the answer is no, even where the store is ready.
    if (Contains(blockedRegions, culture().region())) return false;
    return _projectConfig->vendor() != config::Vendor::None
           && Application::current().get<services::PlatformStore>().isReady();
}

bool PurchaseSubsystem::ValidateVersion() const {
    // Only an exact match passes, so a client newer than the server's version fails just as an
    // older one does.
    return config::ProjectConfig::Version() == _configSubsystem->server().version;
}
bool PurchaseSubsystem::ProviderFitsVersion(ProviderType type) const {
    // The lookup throws for a type that the server didn't list, so ask only about listed ones.
    return !GetPurchaseProviderByProviderType(type).requireVersionCheck || ValidateVersion();
}

std::vector<PaymentProviderState> PurchaseSubsystem::GetProviderStateForProviderType(
    PaymentOptions option, const std::vector<ProviderType>& discountedProviders, bool includeDisabled) const {
    std::vector<wire::PurchaseProvider> offered;
    for (auto& provider : _paymentProviders)
        if (provider.paymentOption == option && (provider.enabled || includeDisabled)
            && Contains(_providerConfig, provider.type))
            offered.push_back(provider);
    // Lower numbers come first: A, B and C with 2, 1 and 1 become B, C, A.
    stableSort(offered, [](auto& a, auto& b) { return a.sortOrder < b.sortOrder; });

    std::vector<PaymentProviderState> states;
    for (auto& provider : offered) states.push_back({provider.type, Contains(discountedProviders, provider.type)});
    return states;
}

std::vector<PaymentProviderState> PurchaseSubsystem::GetPaymentProviderStatesByPaymentOptions(
    PaymentOptions options, const std::vector<ProviderType>& discountedProviders, bool includeDisabled) const {
    std::vector<PaymentProviderState> states;
    // sortOrder counts only within one option: a Token provider with 9 still comes before a USD
    // provider with 0. IAP is left out where the store can't be used, even when disabled providers
    // are wanted.
    for (auto option : ToList(options))
        if (option != PaymentOptions::IAP || IsIAPAvailable())
            std::ranges::copy(GetProviderStateForProviderType(option, discountedProviders, includeDisabled),
                              std::back_inserter(states));
    return states;
}

bool PurchaseSubsystem::HasProvider(ProductType type) const {
    // Disabled providers don't count here. The states come from the server's list, so the version
    // check finds each of their providers.
    return std::ranges::any_of(GetProductVariantsByProductType(type), [&](auto& variant) {
        return std::ranges::any_of(GetPaymentProviderStatesByPaymentOptions(variant.paymentOptions, {}, false),
                                   [&](auto& state) { return ProviderFitsVersion(state.provider); });
    });
}

std::string PurchaseSubsystem::PurchaseConfig() const {
    // Only a missing entry falls back to the game server's address; an empty one is returned as it
    // is.
    auto* address = _purchaseURLConfigurations.find(_projectConfig->environment());
    return address ? *address : Application::current().get<config::GameServerFinder>().url;
}

void PurchaseSubsystem::SendCheckoutEvent(const ShopVariant& shopVariant, ProviderType providerType,
                                          const std::string& purchaseId, int amount) {
    guarded([&] {
        SendPurchaseEvent(analytics::EventBeginCheckout, shopVariant.productIdentifier, providerType, purchaseId,
                          amount);
    });
}

void PurchaseSubsystem::SendPurchaseEvent(const char* event, const ProductIdentifier& product, ProviderType provider,
                                          const std::string& purchaseId, int amount) {
    auto variant = GetProductVariantByIdentifier(product);
    // Points into the local copy of the variant, which must live until the event is logged.
    auto* paid = variant ? variant->priceData.find(provider) : nullptr;
    if (!paid)
        throw std::invalid_argument(fmt::format("'{}' has no price for {}", product.identifier, nameOf(provider)));
    auto& name = GetProductVariantAppearanceByIdentifier(product).name;
    const auto base = price(paid->basePrice), discounted = price(paid->discountedPrice);
    using namespace analytics;
    // The value is the discounted total, while price and discount are for one piece. Three pieces
    // at 10, reduced to 8, give value 24, price 10 and discount 2.
    LogEvent(event, {{ParameterTransactionId, purchaseId},
                     {ParameterCurrency, nameOf(paid->priceType)},
                     {ParameterValue, (Decimal(amount) * discounted).approximate()},
                     {ParameterProvider, nameOf(provider)},
                     {ParameterItemId, product.identifier},
                     {ParameterItemName, name.IsEmpty() ? "" : name.GetValue(_analyticsSubsystem->locale())},
                     {ParameterItemCategory, nameOf(product.type)},
                     {ParameterPrice, base.approximate()},
                     {ParameterQuantity, amount},
                     {ParameterDiscount, (base - discounted).approximate()}});
}

}
