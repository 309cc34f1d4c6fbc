#pragma once

#include "engine/services/PlatformStore.h"
#include "game/Core/Communication/ConfigSubsystem.h"
#include "game/Core/Communication/PlayerStore.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Core/Purchases/ProductVariantAppearance.h"
#include "game/Core/Services/AnalyticsSubsystem.h"

namespace tindlewick::iap {

using wire::PendingPurchase, wire::PurchaseStatus, wire::PurchaseUpdateNotification;

std::vector<PaymentOptions> ToList(PaymentOptions options);    ///< the single bits, ascending

/// All that the shop sells, how it looks and can be paid, and the one payment that is on its way outside the game. That
/// one is kept with the account, so it outlives the game's window.
class PurchaseSubsystem : public communication::PlayerStore {
public:
    Task<> LoadData() { return Refresh(); }    ///< the old catalogue stays when it fails

    // ---- the catalogue, in the server's order
    std::vector<Product> GetProductsByType(ProductType type) const;
    std::vector<ProductVariant> GetProductVariantsByProductType(ProductType type) const;
    std::optional<ProductVariant> GetProductVariantByIdentifier(const ProductIdentifier& identifier) const;
    std::vector<ProductVariant> GetProductVariantsByUnlockIdentifier(const std::string& unlockIdentifier) const;
    std::vector<ShopVariant> GetShopVariantsFromProduct(const Product& product) const;
    // These three throw for what isn't configured or offered.
    const ProductVariantAppearance& GetProductVariantAppearanceByIdentifier(const ProductIdentifier& identifier) const;
    const ProductCategory& GetProductCategory(ProductType type) const;
    const wire::PurchaseProvider& GetPurchaseProviderByProviderType(ProviderType type) const;

    // ---- how it can be paid
    bool IsFiatProvider(ProviderType type) const;
    static bool IsIAPProvider(ProviderType type) { return type == ProviderType::IAP; }
    bool IsIAPAvailable() const;     ///< through the device's own store
    bool ValidateVersion() const;    ///< this client is the one that the server names
    bool ProviderFitsVersion(ProviderType type) const;
    bool HasProvider(ProductType type) const;    ///< anything of that type can be paid
    std::vector<PaymentProviderState> GetPaymentProviderStatesByPaymentOptions(
        PaymentOptions options, const std::vector<ProviderType>& discountedProviders, bool includeDisabled) const;
    std::vector<PaymentProviderState>
    GetProviderStateForProviderType(PaymentOptions option, const std::vector<ProviderType>& discountedProviders,
                                    bool includeDisabled) const;
    std::string PurchaseConfig() const;    ///< where the payment pages of this environment lie; "" for none
    void SendCheckoutEvent(const ShopVariant& shopVariant, ProviderType providerType, const std::string& purchaseId,
                           int amount);

    // ---- the payment that is on its way
    bool CheckPending(bool withError) const;    ///< there is one; with the error the player is told so
    /// Before the next one begins: whether one still waits, which the player is told. One that has ended makes room.
    Task<bool> HasWaitingPayment();
    std::optional<PendingPurchase> GetPendingPayment() const;
    /// Remembers it, then shows it. Call it, and wait, before the page of the payment opens.
    Task<> AddPendingPayment(PendingPurchase pendingPurchase);
    Task<> RemovePendingPayment();
    Task<> ShowCurrentPendingPayment();
    /// Asked for anew, since addresses grow old; "" where there is none to open.
    Task<std::string> GetPaymentPage(std::string purchaseId);

    Event<PurchaseUpdateNotification> OnPurchaseUpdate;
    Event<PendingPurchase, PurchaseStatus> OnPurchaseUpdated;

    void Setup() override;

private:
    Task<> Read() override;
    void CleanUp() override;
    Task<> LoadAfterPurchase();
    Task<> HandlePurchaseUpdate(PurchaseUpdateNotification notification);
    void SendPurchaseEvent(const char* event, const ProductIdentifier& product, ProviderType provider,
                           const std::string& purchaseId, int amount);

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<config::ProjectConfig> _projectConfig;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<analytics::AnalyticsSubsystem> _analyticsSubsystem;
    Map<ProductType, ProductCategory> _productCategoryConfig;
    Map<ProductType, Map<std::string, ProductVariantAppearance>> _productVariantConfig;
    Map<config::Environment, std::string> _purchaseURLConfigurations;
    std::vector<ProviderType> _providerConfig;    // for which the shop has a button
    LocalizedString _alreadyPendingMessageText;
    FIELDS(_configSubsystem, _projectConfig, _profileSubsystem, _analyticsSubsystem, _productCategoryConfig,
           _productVariantConfig, _purchaseURLConfigurations, _providerConfig, _alreadyPendingMessageText)

    std::vector<Product> _products;
    std::vector<wire::PurchaseProvider> _paymentProviders;
};

}
