/*
 * Opens the right purchase dialog for a variant and carries out payments with crystals and ZELT.
 * Both payments have an inner coroutine that throws and a public one that turns the exception into
 * a message and false. Crystals go in two steps, a purchase created on the server and then
 * confirmed by its id, while chests for ZELT are bought in one call. A lost answer is therefore
 * handled differently: the confirmation is repeated, but the chest purchase is checked by
 * comparing the player's chests before and after.
 */
#include "game/UI/Shop/Paying.h"

#include "engine/base/Collections.h"
#include "engine/base/Numbers.h"
#include "game/Core/VIP/VIPSubsystem.h"
#include "game/UI/Shop/ConfirmDialogs.h"

namespace tindlewick::shop {

COMPONENT(ShopConfirmPurchasePremiumController, Component)

static communication::RPC& rpc() { return library().single<communication::CommunicationSubsystem>().nakama().rpc(); }
// The connection broke, and the server may have done it all the same.
static bool isInDoubt(std::exception_ptr failure) {
    // Rethrown to learn its type. Only an RpcException with an inner failure leaves doubt; one
    // without it is a refusal, and other exceptions count as certain failures too.
    try {
        std::rethrow_exception(failure);
    } catch (const wire::RpcException& refusal) { return bool(refusal.inner); } catch (...) {
        return false;
    }
}

int VipXpOf(const Decimal& dollars, const ProductVariant& variant) {
    auto& vip = library().single<vip::VIPSubsystem>().Config();
    // Both modifiers apply before rounding: 4.99 dollars times 10 times 2 is 99.8, which becomes
    // 100 before it is fitted to the config's multiple. The max keeps that multiple from being 0.
    return RoundToNearestMultiplier((dollars * vip.purchaseXpModifier * variant.vipXpModifier).roundedUp(0),
                                    std::max(vip.vipXpPurchaseMultiple, 1));
}

// ---- the dialogs
static ui::SliderType sliderFor(ProductType type) {
    if (type == ProductType::PremiumCurrency) return ui::SliderType::ConfirmBuyFiat;
    // Whatever is neither crystals nor a season's pass gets the bundle dialog.
    return type == ProductType::BattlePass ? ui::SliderType::ConfirmBuySeasonPass : ui::SliderType::ConfirmBuyBundles;
}

// Takes the variant by value, as the coroutine still needs it after its awaits. An unknown product
// opens nothing.
static Task<> openDialog(ShopVariant variant, std::optional<PaymentOptions> way) {
    auto& instancer = *ui::UIInstancer::Instance();
    const auto product =
        library().single<iap::PurchaseSubsystem>().GetProductVariantByIdentifier(variant.productIdentifier);
    if (!product) co_return;
    if (product->price.type == PriceType::USD) {
        auto slider = co_await instancer.SpawnSlider(sliderFor(variant.productIdentifier.type));
        if (!slider) co_return;
        // Found by its base class; the virtual Init then runs that of the dialog actually in the
        // slider. The way to pay plays no part for prices in dollars.
        slider->find<ShopConfirmBuyController>()->Init(variant);
        slider->Show();
    } else {
        auto popup = co_await instancer.SpawnPopup(player::PopupType::ConfirmBuyToken);
        if (!popup) co_return;
        auto* dialog = popup->find<ShopConfirmTokenController>();
        // Has to precede Init, which already decides by it which buttons are shown.
        dialog->SetWay(way);
        dialog->Init(variant);
        popup->Show();
    }
}

Task<> OpenConfirm(ShopVariant variant, std::string location, std::optional<PaymentOptions> way) {
    // Returns once the dialog is shown, not when it is answered, so the event below records a view
    // and not a purchase. It is also logged when no dialog came up.
    co_await openDialog(variant, way);
    using namespace analytics;
    auto& name = variant.appearance.name;
    LogEvent(EventViewItem,
             {{ParameterItemId, variant.productIdentifier.identifier},
              {ParameterItemName, name.IsEmpty() ? "" : name.GetValue(library().single<AnalyticsSubsystem>().locale())},
              {ParameterItemCategory, std::string(nameOf(variant.productIdentifier.type))},
              {"location", location}});
}

// ---- crystals
// The same purchase is taken once, however often it is confirmed: a lost answer is asked for again.
static Task<> confirmPurchase(std::string purchaseId) {
    // Counts 5, 4, 3, 2, 1: at most five tries, and the fifth failure is thrown on. A refusal is
    // thrown at once, because asking again wouldn't change it.
    for (int attempts = 5;; --attempts) {
        try {
            co_await rpc().ConfirmPurchasePremiumCurrency(purchaseId);
            co_return;
        } catch (const std::exception&) {
            if (attempts <= 1 || !isInDoubt(std::current_exception())) throw;
        }
        // Stands outside the handler because C++ allows no co_await inside a catch block.
        co_await Delay(1000);
    }
}

// What was paid is bought, also when the new balance comes later.
static Task<> showNewBalance() {
    auto& profile = library().single<profile::ProfileSubsystem>();
    try {
        // A failure here must not reach the caller, which would report a finished purchase as
        // failed. KeepUp is started instead, without waiting for it.
        co_await profile.RefreshProfileFast();
    } catch (const std::exception&) { profile.KeepUp().forget(); }
}

static Task<bool> payWithPremiumCurrency(ShopVariant variant, int amount, Map<std::string, std::string> metadata) {
    auto& identifier = variant.productIdentifier;
    const auto made = co_await rpc().CreatePurchase(std::string(nameOf(ProviderType::PremiumCurrency)), identifier.type,
                                                    identifier.identifier, amount, metadata);
    // Kept in a variable because started points into it and is read until the end.
    const auto data = made.GetData();
    auto* started = std::get_if<wire::CreatePurchasePremiumCurrencyStartedData>(&data);
    if (!started) throw std::runtime_error("Invalid status");

    auto popup = co_await ui::UIInstancer::Instance()->SpawnPopup(player::PopupType::ConfirmPurchasePremium);
    if (!popup) co_return false;
    popup->find<ShopConfirmPurchasePremiumController>()->Init(variant, amount, started->price);
    // Declining leaves the created purchase unconfirmed.
    if (co_await popup->Show() != player::PopupResult::Yes) co_return false;

    co_await confirmPurchase(made.purchaseId);
    // The crystals are spent by now. An exception escaping from here would make the public
    // function show an error and return false for something that was bought.
    guarded([&] {
        auto& analytics = library().single<analytics::AnalyticsSubsystem>();
        auto& name = variant.appearance.name;
        analytics.LogSpendVirtualCurrencyEvent(started->price, name.IsEmpty() ? identifier.identifier
                                                                              : name.GetValue(analytics.locale()));
    });
    co_await showNewBalance();
    co_return true;
}

Task<bool> PayWithPremiumCurrency(ShopVariant variant, int amount, Map<std::string, std::string> metadata) {
    try {
        co_return co_await payWithPremiumCurrency(variant, amount, std::move(metadata));
    } catch (const std::exception&) { player::playerMessages().ShowErrorMessage(std::current_exception()); }
    co_return false;
}

void ShopConfirmPurchasePremiumController::Init(const ShopVariant& shopVariant, int amount, int price) {
    // A balance equal to the price is enough. The purchase button has a further condition, the
    // version check, so it can be hidden while its container is shown.
    const bool isEnough = _profileSubsystem->profile().premiumBalance >= price;
    SetActiveSafe(_purchaseContainer, isEnough);
    SetActiveSafe(_notEnoughContainer, !isEnough);
    SetActiveSafe(_purchaseButton, isEnough && _purchaseSubsystem->ValidateVersion());
    SetActiveSafe(_shopButton, !isEnough);
    _productName->SetSubstitution("[NAME]", TitleOf(shopVariant));
    _productName->SetSubstitution("[AMOUNT]", fmt::format("{}x", amount));
    _finalPrice->setText(culture().format(price, "N0"));
}

Task<> ShopConfirmPurchasePremiumController::OpenShop() { return OpenShopAt(ProductType::PremiumCurrency); }

// ---- ZELT
std::vector<wire::Transfer> GetLockedTransfers(const profile::Profile& profile, const BigInteger& price) {
    std::vector<wire::Transfer> transfers;
    auto remaining = price;
    // Goes from the back of the list, where the newest are. With 30 locked first and 50 after it,
    // a price of 70 takes 50 and then 20 of the 30; a price of 100 takes 50 and 30 and leaves 20
    // over.
    for (auto& locked : profile.lockedTokenBalance | std::views::reverse) {
        if (remaining == BigInteger()) break;
        // An empty balance would otherwise add a transfer of nothing.
        if (locked.balance == BigInteger()) continue;
        auto taken = std::min(locked.balance, remaining);
        transfers.push_back({locked.collection, std::atoll(locked.nonce.c_str()), taken});
        remaining -= taken;
    }
    // The 20 left over above become a ZELT transfer with nonce 0. If nothing was taken from locked
    // tokens, the list stays empty instead of naming the full price.
    if (!transfers.empty() && remaining != BigInteger()) transfers.push_back({"ZELT", 0, remaining});
    return transfers;
}

namespace {

constexpr int chestsAtOnce = 10;    // one transaction opens no more

// How many chests of that kind the player has, closed ones and those that open.
struct Chests {
    std::vector<std::string> openings;
    BigInteger closed;
    // Compares both members, so a purchase shows whether the chests stayed closed or went straight
    // to opening.
    friend bool operator==(const Chests&, const Chests&) = default;
};
// Adds up the balances of one collection and nonce, as the same chest may be listed more than
// once. The openings are not filtered by kind.
Task<Chests> askForChests(std::string collection, std::string nonce) {
    Chests chests;
    for (auto& balance : co_await rpc().GetChests())
        if (balance.collection == collection && balance.nonce == nonce) chests.closed += balance.balance;
    for (auto& opening : co_await rpc().GetPendingChests(100)) chests.openings.push_back(opening.transactionId);
    co_return chests;
}
Task<Chests> insistOnChests(std::string collection, std::string nonce) {
    // Has no limit on tries, since the player can't be told the outcome before it is known. Only
    // being signed out ends it with the exception.
    for (;;) {
        try {
            co_return co_await askForChests(collection, nonce);
        } catch (const std::exception&) {
            if (!library().single<communication::CommunicationSubsystem>().nakama().isSignedIn()) throw;
        }
        co_await Delay(1000);
    }
}

}

static Task<bool> payChestsWithZelt(ShopVariant variant, int amount, bool keepClosed) {
    auto& items = library().single<items::ItemSubsystem>();
    auto& profiles = library().single<profile::ProfileSubsystem>();
    const auto type = variant.appearance.nftType;
    auto* data = items.GetChestData(type);
    if (!data) throw std::runtime_error(fmt::format("'{}' is no chest", nameOf(type)));
    // A copy, because data points to what the subsystem holds and several awaits follow.
    const items::ChestAttributes chest = *data;
    BigInteger price;
    if (!BigInteger::parse(chest.price, price)) throw std::runtime_error("the chest has no price");
    price = price * BigInteger(amount);

    const auto transfers = GetLockedTransfers(profiles.profile(), price);
    // Has to be asked before buying: it is what a lost answer is measured against. If this request
    // fails, nothing has been bought yet.
    const auto before = co_await askForChests(chest.collection, chest.nonce);
    std::vector<std::string> transactions;
    std::exception_ptr failure;
    try {
        if (keepClosed) co_await rpc().BuyChest(type, chest.collection, chest.nonce, amount, transfers);
        else transactions = co_await rpc().BuyAndOpenChest(type, chest.collection, chest.nonce, amount, transfers);
    } catch (const std::exception&) { failure = std::current_exception(); }
    // A refusal ends here. The failure was carried out of the handler because finding out more
    // needs a co_await.
    if (failure && !isInDoubt(failure)) std::rethrow_exception(failure);
    if (failure) {
        const auto now = co_await insistOnChests(chest.collection, chest.nonce);
        // Nothing has changed, so the chests count as not bought and the first failure is what the
        // player sees.
        if (now == before) std::rethrow_exception(failure);
        // Openings that weren't there before stand in for the transaction ids of the lost answer.
        for (auto& opening : now.openings)
            if (!Contains(before.openings, opening)) transactions.push_back(opening);
    }

    // Spreads the amount over the transactions: 25 chests in three make 10, 10 and 5, the last
    // taking what is left. At 3 items a chest, the first is noted with 30 estimated items. Without
    // transactions, as when chests are kept closed and the answer arrived, the loop does nothing.
    for (int left = amount; auto& transaction : transactions) {
        const bool isLast = &transaction == &transactions.back();
        const int opened = isLast ? left : std::min(left, chestsAtOnce);
        left -= opened;
        items.AddPendingChest({.transactionId = transaction,
                               .nftType = type,
                               .estimatedItems = opened * chest.itemAmount,
                               .packageSize = chest.itemAmount});
    }
    guarded([&] {
        library().single<analytics::AnalyticsSubsystem>().LogSpendVirtualCurrencyEvent(
            price, {type, variant.appearance.name}, {{"location", "shop"}});
    });
    // The purchase stands whatever becomes of this refresh, so true follows either way.
    co_await showNewBalance();
    co_return true;
}

Task<bool> PayChestsWithZelt(ShopVariant variant, int amount, bool keepClosed) {
    try {
        co_return co_await payChestsWithZelt(variant, amount, keepClosed);
    } catch (const std::exception&) { player::playerMessages().ShowErrorMessage(std::current_exception()); }
    co_return false;
}

}
