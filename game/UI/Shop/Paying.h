#pragma once

#include "game/Core/Items/ItemSubsystem.h"
#include "game/UI/Shop/Prices.h"

// How the player pays, whatever dialog asks for it.
namespace tindlewick::shop {

/// Opens the dialog that sells this variant: what costs dollars comes in from the edge, all else in a popup. With a
/// way to pay, it offers no other one.
Task<> OpenConfirm(ShopVariant variant, std::string location = "shop", std::optional<PaymentOptions> way = {});

/// Pays with crystals: the server tells the final price, the player agrees to it, then it is taken. Shows what went
/// wrong. True once it is bought.
Task<bool> PayWithPremiumCurrency(ShopVariant variant, int amount, Map<std::string, std::string> metadata);

/// Of the locked tokens first, the newest before the others; the rest comes from the liquid ones. Empty: none is
/// locked.
std::vector<wire::Transfer> GetLockedTransfers(const profile::Profile& profile, const BigInteger& price);

/// Buys chests for ZELT, and opens them unless they are to stay closed. Where the answer gets lost, it finds out
/// whether they were bought, and asks nothing more of the player before. True once they are.
Task<bool> PayChestsWithZelt(ShopVariant variant, int amount, bool keepClosed);

/// What VIP experience a price in dollars brings.
int VipXpOf(const Decimal& dollars, const ProductVariant& variant);

/// The last question before crystals are taken, or the way to more of them.
class ShopConfirmPurchasePremiumController : public Component {
public:
    void Init(const ShopVariant& shopVariant, int amount, int price);
    Task<> OpenShop();

private:
    Asset<iap::PurchaseSubsystem> _purchaseSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<Text> _productName, _finalPrice;
    Ref<SceneObject> _purchaseContainer, _notEnoughContainer, _purchaseButton, _shopButton;
    FIELDS(_purchaseSubsystem, _profileSubsystem, _productName, _finalPrice, _purchaseContainer, _notEnoughContainer,
           _purchaseButton, _shopButton)
    OPERATIONS(OpenShop)
};

}
