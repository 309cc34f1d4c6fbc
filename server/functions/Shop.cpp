/*
 * Lets a player see the shop and carry a purchase through: products, providers and countries are
 * listed, a purchase is created, and its state is then asked for by its id. The handlers are thin
 * and leave the work to the purchase functions, handing them call.userId along with the id. Only a
 * purchase in premium currency is paid from here, by ConfirmPurchasePremiumCurrency.
 */
#include "server/Functions.h"
#include "server/Purchases.h"

namespace tindlewick::server {
namespace {

wire::GetProductsResponse GetShopProducts(Call& call, const Nothing&) { return {productsFor(call.world, call.me())}; }
wire::GetProvidersResponse GetPurchaseProviders(Call& call, const Nothing&) {
    return {call.catalogue().shop.providers};
}
wire::GetCountriesResponse GetCountries(Call& call, const Nothing&) { return {call.catalogue().shop.countries}; }

wire::CreatePurchaseResponse CreatePurchase(Call& call, const wire::CreatePurchaseRequest& request) {
    return answerOf(call.world, createPurchase(call.world, call.userId, request));
}
wire::PurchaseUpdateNotification GetPurchaseStatus(Call& call, const wire::PurchaseRequest& request) {
    return {request.purchaseId, purchaseOf(call.world, call.userId, request.purchaseId).status, {}};
}
wire::PendingPurchase GetPurchase(Call& call, const wire::PurchaseRequest& request) {
    auto& purchase = purchaseOf(call.world, call.userId, request.purchaseId);
    return {answerOf(call.world, purchase), purchase.product, purchase.amount};
}
wire::CreatePurchaseResponse ConfirmPurchasePremiumCurrency(Call& call, const wire::PurchaseRequest& request) {
    // Must come before the payment: without it, a purchase meant for another provider would be
    // settled here.
    if (purchaseOf(call.world, call.userId, request.purchaseId).provider != wire::ProviderType::PremiumCurrency)
        throw Refusal(wire::ErrorCode::Generic, "This purchase is paid on its page");
    payPurchase(call.world, call.userId, request.purchaseId);
    // Looks the purchase up again, so that the answer is made from what the payment left behind.
    return answerOf(call.world, purchaseOf(call.world, call.userId, request.purchaseId));
}

}

void Functions::addShop() {
    add(Code::GetShopProducts, GetShopProducts);
    add(Code::GetPurchaseProviders, GetPurchaseProviders);
    add(Code::GetCountries, GetCountries);
    add(Code::CreatePurchase, CreatePurchase);
    add(Code::GetPurchaseStatus, GetPurchaseStatus);
    add(Code::GetPurchase, GetPurchase);
    add(Code::ConfirmPurchasePremiumCurrency, ConfirmPurchasePremiumCurrency);
}

}
