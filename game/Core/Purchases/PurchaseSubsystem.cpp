/*
 * Loads the shop's catalogue, answers lookups in it, and follows the one outside payment from
 * being remembered to its end. Read replaces products and providers together, and the lookups
 * search those lists or the configured looks. The pending payment lies as JSON under one key of
 * the profile's prefs, where empty text means none. Purchase updates from the server reach
 * HandlePurchaseUpdate, which fetches the purchase, reloads the catalogue and raises the events.
 * Adding, checking with the server and showing a payment first wait for the sign-in, because the
 * prefs belong to the account.
 */
#include "game/Core/Purchases/PurchaseSubsystem.h"

#include "engine/base/Enums.h"
#include "engine/base/Json.h"
#include "game/Core/Config/GameServerAddress.h"
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::iap {

DATA_ASSET(PurchaseSubsystem, communication::PlayerStore)

const appearances::ItemAppearance& ProductVariantAppearance::itemAppearance() const {
    return library().single<appearances::ItemsConfig>().GetAppearance(nftType, items::Level::None);
}

void PurchaseSubsystem::Setup() {
    PlayerStore::Setup();
    _listening.on(server().OnPurchaseUpdated, this, &PurchaseSubsystem::HandlePurchaseUpdate);
    _listening.on(server().OnDayChange, this, &PurchaseSubsystem::KeepUp);    // prices hold for a day
    // IsIAPAvailable says no until this store reports that it is ready.
    Application::current().get<services::PlatformStore>().start();
}

Task<> PurchaseSubsystem::Read() {
    // Taken before the first request, so that on return this answer can be told from a newer one.
    const int asked = _answers.ask();
    auto products = co_await rpc().GetShopProducts();
    auto providers = co_await rpc().GetPurchaseProviders();
    // Both answers wait in locals until here. If either request throws, or the answer is outdated,
    // products and providers stay as they were and still match each other.
    if (!_answers.isNews(asked)) co_return;
    _products = std::move(products);
    _paymentProviders = std::move(providers.providers);
}

void PurchaseSubsystem::CleanUp() {
    _products.clear();
    _paymentProviders.clear();
}

// ---- the catalogue -----------------------------------------------------------------------------------------------
std::vector<Product> PurchaseSubsystem::GetProductsByType(ProductType type) const {
    std::vector<Product> products;
    std::ranges::copy_if(_products, std::back_inserter(products), [&](auto& product) { return product.type == type; });
    return products;
}

std::vector<ProductVariant> PurchaseSubsystem::GetProductVariantsByProductType(ProductType type) const {
    std::vector<ProductVariant> variants;
    for (auto& product : _products)
        if (product.type == type) std::ranges::copy(product.variants, std::back_inserter(variants));
    return variants;
}

std::optional<ProductVariant>
PurchaseSubsystem::GetProductVariantByIdentifier(const ProductIdentifier& identifier) const {
    // Only the given type is searched, so the same identifier under another type isn't found.
    auto variants = GetProductVariantsByProductType(identifier.type);
    auto found = std::ranges::find(variants, identifier.identifier, &ProductVariant::identifier);
    // Moves out of the local copy; the catalogue itself is untouched.
    return found == variants.end() ? std::nullopt : std::optional(std::move(*found));
}

std::vector<ProductVariant>
PurchaseSubsystem::GetProductVariantsByUnlockIdentifier(const std::string& unlockIdentifier) const {
    // Only Vip variants are considered, whatever other types carry the same unlock identifier.
    auto variants = GetProductVariantsByProductType(ProductType::Vip);
    std::erase_if(variants, [&](auto& variant) { return variant.unlockIdentifier != unlockIdentifier; });
    return variants;
}

std::vector<ShopVariant> PurchaseSubsystem::GetShopVariantsFromProduct(const Product& product) const {
    std::vector<ShopVariant> variants;
    for (auto& variant : product.variants) {
        ProductIdentifier identifier{product.type, variant.identifier};
        // The lookup throws for a variant without a configured look, so a single gap fails the
        // whole list.
        variants.push_back({identifier, GetProductVariantAppearanceByIdentifier(identifier)});
    }
    return variants;
}

const ProductVariantAppearance&
PurchaseSubsystem::GetProductVariantAppearanceByIdentifier(const ProductIdentifier& identifier) const {
    // An unknown type and an unknown identifier within a known type end in the same exception.
    auto* ofType = _productVariantConfig.find(identifier.type);
    if (auto* appearance = ofType ? ofType->find(identifier.identifier) : nullptr) return *appearance;
    throw std::out_of_range(
        fmt::format("the shop has no look for '{}' of type {}", identifier.identifier, nameOf(identifier.type)));
}

const ProductCategory& PurchaseSubsystem::GetProductCategory(ProductType type) const {
    if (auto* category = _productCategoryConfig.find(type)) return *category;
    throw std::out_of_range(fmt::format("the shop has no category for type {}", nameOf(type)));
}

// The reference points into the loaded list, which the next Read or CleanUp replaces. Copy what
// you need before a co_await.
const wire::PurchaseProvider& PurchaseSubsystem::GetPurchaseProviderByProviderType(ProviderType type) const {
    auto found = std::ranges::find(_paymentProviders, type, &wire::PurchaseProvider::type);
    if (found != _paymentProviders.end()) return *found;
    throw std::out_of_range(fmt::format("the server offers no payment by {}", nameOf(type)));
}

// ---- the payment that is on its way ------------------------------------------------------------------------------
static const std::string PENDING_PAYMENT_IDENT = "pendingPayment";

std::optional<PendingPurchase> PurchaseSubsystem::GetPendingPayment() const {
    auto stored = _profileSubsystem->prefs().GetString(PENDING_PAYMENT_IDENT);
    if (stored.empty()) return {};
    try {
        // Text that can't be parsed counts as no payment. It stays stored until the next payment
        // or a removal overwrites it.
        return fromJson<PendingPurchase>(stored);
    } catch (const std::exception&) {
        logFailure(std::current_exception());    // it must not keep the player from ever buying again
        return {};
    }
}

// The flag changes only whether the message is shown, not the result.
bool PurchaseSubsystem::CheckPending(bool withError) const {
    if (!GetPendingPayment()) return false;
    if (withError)
        player::playerMessages().ShowErrorMessage(std::make_exception_ptr(
            wire::RpcException(_alreadyPendingMessageText.GetValue(), wire::ErrorCode::Generic)));
    return true;
}

Task<bool> PurchaseSubsystem::HasWaitingPayment() {
    co_await _signedIn.join();
    const auto pending = GetPendingPayment();
    if (!pending) co_return false;
    // This value stands when the server refuses without an inner exception. The payment then
    // counts as ended and is removed below.
    auto status = PurchaseStatus::Error;
    try {
        status = (co_await rpc().GetPurchaseStatus(pending->purchase.purchaseId)).status;
    } catch (const wire::RpcException& refusal) {
        // With an inner exception the status remains unknown, so the failure goes to the caller
        // and the stored payment is kept.
        if (refusal.inner) throw;    // the server has forgotten it otherwise
    }
    using enum PurchaseStatus;
    // CheckPending reads the prefs again, so a payment that was removed during the request gives
    // false and no message. Processing thus normally gives true, while Finished clears the entry
    // and gives false.
    if (status == Initiated || status == Created || status == Started || status == Processing)
        co_return CheckPending(true);
    co_await RemovePendingPayment();
    co_return false;
}

Task<> PurchaseSubsystem::AddPendingPayment(PendingPurchase pendingPurchase) {
    co_await _signedIn.join();
    // A second payment is dropped with a message and without an exception; the first one stays
    // stored.
    if (CheckPending(true)) co_return;
    // A failed save is held back so that the payment is still shown, and thrown afterwards so that
    // the caller learns of it.
    std::exception_ptr failure;
    try {
        co_await _profileSubsystem->prefs().SetString(PENDING_PAYMENT_IDENT, toJson(pendingPurchase));
    } catch (const std::exception&) { failure = std::current_exception(); }
    player::playerMessages().ShowPendingPayment(pendingPurchase);
    if (failure) std::rethrow_exception(failure);
}

Task<> PurchaseSubsystem::RemovePendingPayment() {
    // GetPendingPayment reads empty text as none. This doesn't wait for the sign-in itself, so
    // callers must have done so.
    return _profileSubsystem->prefs().SetString(PENDING_PAYMENT_IDENT, "");
}

Task<> PurchaseSubsystem::ShowCurrentPendingPayment() {
    co_await _signedIn.join();
    auto pending = GetPendingPayment();
    if (!pending) co_return;
    auto update = co_await rpc().GetPurchaseStatus(pending->purchase.purchaseId);
    // The payment may have been removed while the status was fetched; then nothing is shown.
    if (!GetPendingPayment()) co_return;
    pending->purchase.status = update.status;
    player::playerMessages().ShowPendingPayment(*pending);
    co_await NextFrame();    // by then the panel listens
    OnPurchaseUpdate(update);
}

Task<std::string> PurchaseSubsystem::GetPaymentPage(std::string purchaseId) {
    auto purchase = (co_await rpc().GetPurchase(purchaseId)).purchase;
    co_return wire::GetTargetUrl(purchase.GetData(), PurchaseConfig(), _projectConfig->environmentString());
}

// Whoever waits for the purchase is told also when the catalogue comes later.
Task<> PurchaseSubsystem::LoadAfterPurchase() {
    try {
        // A failure doesn't reach the caller. KeepUp goes on by itself, and the events may be
        // raised while the old catalogue still stands.
        co_await Refresh();
    } catch (const std::exception&) { KeepUp().forget(); }
}

Task<> PurchaseSubsystem::HandlePurchaseUpdate(PurchaseUpdateNotification notification) {
    co_await _signedIn.join();
    PendingPurchase purchase;
    try {
        // The notification brings the id and status; product, provider and amount come from here.
        // Without them no event is raised.
        purchase = co_await rpc().GetPurchase(notification.purchaseId);
    } catch (const std::exception&) {
        ShowFailure(std::current_exception());
        co_return;
    }
    const auto status = notification.status;
    // Premium currency skips analytics and the payment panel. Both events are raised after the
    // reload, whatever the status is.
    if (purchase.purchase.type == ProviderType::PremiumCurrency) {
        co_await LoadAfterPurchase();
        OnPurchaseUpdated(purchase, status);
        OnPurchaseUpdate(notification);
        co_return;
    }

    const bool isFinished = status == PurchaseStatus::Finished;
    // Other providers raise OnPurchaseUpdated only for these three endings, and before the reload.
    // Processing, for instance, skips this block.
    if (isFinished || status == PurchaseStatus::Timeout || status == PurchaseStatus::PaymentFailed) {
        guarded([&] {
            // SendPurchaseEvent would throw for a product outside the catalogue. Leaving here
            // skips only the report; the event below is still raised.
            if (!GetProductVariantByIdentifier(purchase.productIdentifier)) return;
            SendPurchaseEvent(isFinished ? analytics::EventPurchase : analytics::EventPurchaseFailed,
                              purchase.productIdentifier, purchase.purchase.type, purchase.purchase.purchaseId,
                              purchase.amount);
        });
        OnPurchaseUpdated(purchase, status);
    }
    co_await LoadAfterPurchase();
    // With no stored payment, only a finished purchase goes on: its panel is opened first and
    // given a frame. A timeout ends here without OnPurchaseUpdate.
    if (!CheckPending(false)) {
        if (!isFinished) co_return;
        purchase.purchase.status = status;
        player::playerMessages().ShowPendingPayment(purchase);
        co_await NextFrame();
    }
    OnPurchaseUpdate(notification);
}

}
