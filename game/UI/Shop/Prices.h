#pragma once

#include "engine/base/Enums.h"
#include "game/Core/Purchases/PurchaseSubsystem.h"
#include "game/Core/Rewards/RewardsSubsystem.h"
#include "game/Core/Services/AdsSubsystem.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Standing/Countdown.h"
#include "game/Kit/Standing/Ranks.h"

// What stands on the goods of the shop: prices, discounts, colours to choose from, the gift of the day.
namespace tindlewick::shop {

using iap::PaymentOptions, iap::PriceType, iap::ProductIdentifier, iap::ProductType, iap::ProductVariant;
using iap::ProviderPriceData, iap::ProviderType, iap::ShopVariant;

std::string MoneyText(const Decimal& dollars);    ///< "$4.99", wherever the player lives
Decimal NumberOf(const std::string& text);        ///< throws for what is no price, as the next one
BigInteger AmountOf(const std::string& text);
std::string TitleOf(const ShopVariant& variant);
void ShowPicture(Image& image, const ShopVariant& variant);

/// The price on a button, in the money that it is asked in.
class ShopButtonAppearance : public Component {
public:
    /// `isIAP`: the text comes from the device's own store, and is shown as it is.
    void Init(const std::string& variantPrice, PriceType priceType, int stockAmount, bool isIAP);
    void SetEnabled(bool isEnabled) { button().setInteractable(isEnabled); }
    Button& button() const { return *find<Button>(); }
    int currentStockAmount() const { return _currentStockAmount; }
    PriceType priceType() const { return _priceType; }
    const BigInteger& minTokenAmount() const { return _minTokenAmount; }    ///< what one needs; 0 for dollars
    Event<> OnInitialized;

private:
    Asset<config::ConfigSubsystem> _configSubsystem;
    Ref<Text> _dollarText, _tokenText, _premiumText;    // the last two with their icon around them
    Map<PriceType, Sprite> _plates;                     // each money has its own, wherever something is sold
    FIELDS(_configSubsystem, _dollarText, _tokenText, _premiumText, _plates)
    BigInteger _minTokenAmount;
    PriceType _priceType{};
    int _currentStockAmount = 1;
};

/// Beside it on a button that buys: what the thing cost before, and grey while there is too little ZELT. A price in
/// crystals stays pressable: what follows leads to more of them.
class ShopButtonPurchase : public loading::Loadable {
public:
    void ApplyDiscount(const ProviderPriceData& prices, const wire::ProviderFee* fees, int stockAmount);
    void RefreshButtonState();
    ShopButtonAppearance& Appearance() const { return *find<ShopButtonAppearance>(); }

private:
    void Created() override;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<events::EventHub> _eventHub;
    Ref<Text> _fullPrice;    // struck through, only while it is cheaper
    FIELDS(_profileSubsystem, _configSubsystem, _eventHub, _fullPrice)
};

/// The picture of one variant, to choose it by.
class ShopVariantButton : public Component {
public:
    void Init(ToggleGroup& toggleGroup, const ShopVariant& identifier);

private:
    Ref<Image> _buttonImage, _colour;
    FIELDS(_buttonImage, _colour)
};

/// A row of them. The first is chosen.
class ShopVariantButtonController : public Component {
public:
    void Init(std::vector<ShopVariant> variantIdentifiers);
    Event<ShopVariant> OnActiveVariantChanged;

private:
    void Created() override;
    void HandleChildChanged();
    Asset<SceneObject> _variantButton;
    FIELDS(_variantButton)
    std::vector<ShopVariant> _shopVariants;
};

/// Where a thing can be paid in several kinds of money: a button with the price in each.
class ShopVariantPaymentOptionsController : public Component {
public:
    void Init(const ShopVariant& shopVariant, const ProductVariant& variant);

private:
    void Created() override;
    Ref<ShopButtonPurchase> _usdPayment, _zeltPayment, _premiumPayment;
    FIELDS(_usdPayment, _zeltPayment, _premiumPayment)
    ShopVariant _shopVariant;
};

/// How much less a variant costs than all that is in it, bought one by one; 0 if part of it isn't sold by itself.
int SavedPercent(const iap::PurchaseSubsystem& shop, const ProductVariant& variant);

/// How much cheaper a thing is, and for how long.
class DiscountPlate : public Component {
public:
    void Init(const ProviderPriceData* discount);    ///< hidden without one

private:
    Ref<standing::Countdown> _countdown;
    Ref<Text> _percentageText;
    FIELDS(_countdown, _percentageText)
};

/// Goes while it changes, and comes back.
class ContentBlend : public Component {
public:
    Task<> FadeOut() { return fade(0); }
    Task<> FadeIn() { return fade(1); }

private:
    Task<> fade(float to);
    float _blendDuration = 0.5f;
    FIELDS(_blendDuration)
};

/// The gift of the day, for an advertisement.
class FreeAdItemController : public Component {
public:
    void Init();
    Task<> ClaimItem();

private:
    void Created() override;
    Asset<ads::AdsSubsystem> _adsSubsystem;
    Asset<rewards::RewardsSubsystem> _rewardsSubsystem;
    Asset<events::EventHub> _eventHub;
    Ref<loading::Loadable> _claimButton;
    Ref<SceneObject> _claimedButton, _highlightedContainer;
    Ref<SceneObject> _gift, _otherwise;    // the second takes its place where there is none
    Ref<standing::Countdown> _resetCountdown;
    FIELDS(_adsSubsystem, _rewardsSubsystem, _eventHub, _claimButton, _claimedButton, _highlightedContainer, _gift,
           _otherwise, _resetCountdown)
    OPERATIONS(ClaimItem)
};

/// Opens the shop over whatever is open, at the page that sells what is missing.
Task<> OpenShopAt(ProductType tab);

/// The way there from the popup that tells of too few runestones.
class NotEnoughRunestonesController : public Component {
public:
    Task<> OpenShop();

private:
    OPERATIONS(OpenShop)
};

}
