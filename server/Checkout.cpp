/*
 * Serves the page on which a purchase is paid or cancelled. The path names the purchase and its
 * secret; a POST may change the state, and other methods only show it. Paying and ending each run
 * inside a change of the world, and the page is built afterwards from the purchase as it then
 * stands.
 */
#include "server/Checkout.h"

#include "engine/base/Log.h"
#include "server/Catalogue.h"
#include "server/Pages.h"
#include "server/Purchases.h"

namespace tindlewick::server {
namespace {

using wire::PurchaseStatus;

const char* stateOf(PurchaseStatus status) {
    switch (status) {
    case PurchaseStatus::Created:
    case PurchaseStatus::Started: return "open";
    case PurchaseStatus::Finished: return "paid";
    // Covers a cancelled purchase as well as a refused payment, since checkout ends both with this
    // status.
    case PurchaseStatus::PaymentFailed: return "cancelled";
    default: return "over";
    }
}

std::string titleOf(const Catalogue& catalogue, const Purchase& purchase, const std::string& language) {
    auto* titles = catalogue.shop.titles.find(purchase.product.identifier);
    auto* title = titles ? titles->find(language) : nullptr;
    // Without a title in this language the bare identifier is shown.
    auto name = title ? *title : purchase.product.identifier;
    return purchase.amount > 1 ? fmt::format("{} × {}", purchase.amount, name) : name;
}

HttpReply pageOf(const World& world, const HttpCall& call, const Purchase& purchase) {
    Page page(world, call, "checkout", stateOf(purchase.status));
    const bool isGerman = page.language() == "de";
    auto price = purchase.price;
    // "4.99" is shown as "4,99 $" in German and as "$4.99" otherwise.
    if (isGerman) std::ranges::replace(price, '.', ',');
    page.fill("{product}", titleOf(world.catalogue(), purchase, page.language()));
    page.fill("{price}", isGerman ? price + " $" : "$" + price);
    return std::move(page).reply();
}

}

HttpReply checkout(World& world, const HttpCall& call) {
    constexpr std::string_view start = "/checkout/";
    auto rest = std::string_view(call.path).substr(start.size());
    auto slash = std::min(rest.find('/'), rest.size());
    // "/checkout/ab/cd" gives "ab" and "cd"; with "/checkout/ab" the secret is empty, as both
    // positions are held within the text.
    std::string id(rest.substr(0, slash)), secret(rest.substr(std::min(slash + 1, rest.size())));
    auto found = findCheckout(world, id, secret);
    if (!found) return {404, "<!doctype html><title>Tindlewick</title><p>404", "text/html; charset=utf-8"};
    if (call.method != "POST") return pageOf(world, call, found->second);

    auto& userId = found->first;
    auto end = [&](PurchaseStatus status) { world.change([&] { endPurchase(world, userId, id, status); }); };
    try {
        if (call.body == "do=pay") world.change([&] { payPurchase(world, userId, id); });
        else if (call.body == "do=cancel") end(PurchaseStatus::PaymentFailed);
    } catch (const Refusal& refusal) {
        logWarning("A purchase couldn't be paid: {}", refusal.what());
        // Runs as a second change, after the one that was refused.
        end(PurchaseStatus::PaymentFailed);
    }
    // Looked up again, so that the page shows the new status. An unknown body changes nothing and
    // gets the page too.
    return pageOf(world, call, purchaseOf(world, userId, id));
}

}
