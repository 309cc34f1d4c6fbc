#include "server/Checkout.h"

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "server/Catalogue.h"
#include "server/Purchases.h"

namespace tindlewick::server {
namespace {

using wire::PurchaseStatus;

// The first language of the browser that we have.
std::string languageOf(const HttpCall& call) {
    auto german = call.languages.find("de"), english = call.languages.find("en");
    return german < english ? "de" : "en";
}

void fill(std::string& page, std::string_view place, std::string_view text) {
    std::string plain;
    for (char c : text)
        if (c == '<') plain += "&lt;";
        else if (c == '&') plain += "&amp;";
        else if (c == '"') plain += "&quot;";
        else plain += c;
    for (auto at = page.find(place); at != page.npos; at = page.find(place, at + plain.size()))
        page.replace(at, place.size(), plain);
}

const char* stateOf(PurchaseStatus status) {
    switch (status) {
    case PurchaseStatus::Created:
    case PurchaseStatus::Started: return "open";
    case PurchaseStatus::Finished: return "paid";
    case PurchaseStatus::PaymentFailed: return "cancelled";
    default: return "over";
    }
}

std::string titleOf(const Catalogue& catalogue, const Purchase& purchase, const std::string& language) {
    auto* titles = catalogue.shop.titles.find(purchase.product.identifier);
    auto* title = titles ? titles->find(language) : nullptr;
    auto name = title ? *title : purchase.product.identifier;
    return purchase.amount > 1 ? fmt::format("{} × {}", purchase.amount, name) : name;
}

HttpReply pageOf(const World& world, const HttpCall& call, const Purchase& purchase) {
    auto language = languageOf(call);
    auto price = purchase.price;
    if (language == "de") std::ranges::replace(price, '.', ',');
    auto page = readFile(world.settings().content / "pages" / fmt::format("checkout-{}.html", language));
    fill(page, "{state}", stateOf(purchase.status));
    fill(page, "{product}", titleOf(world.catalogue(), purchase, language));
    fill(page, "{price}", language == "de" ? price + " $" : "$" + price);
    return {200, std::move(page), "text/html; charset=utf-8"};
}

}

HttpReply checkout(World& world, const HttpCall& call) {
    constexpr std::string_view start = "/checkout/";
    auto rest = std::string_view(call.path).substr(start.size());
    auto slash = std::min(rest.find('/'), rest.size());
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
        end(PurchaseStatus::PaymentFailed);
    }
    return pageOf(world, call, purchaseOf(world, userId, id));
}

}
