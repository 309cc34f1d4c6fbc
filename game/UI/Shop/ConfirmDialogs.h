#pragma once

#include "engine/widgets/Slider.h"
#include "game/Kit/Items/RewardController.h"
#include "game/UI/Shop/ChestChances.h"
#include "game/UI/Shop/Paying.h"
#include "game/UI/Shop/PaymentProvider.h"

// Where a purchase is decided: what one gets, and a button for each way to pay that there is.
namespace tindlewick::shop {

/// The frame of them all. Kinds of money that a dialog doesn't take have no button in it.
class ShopConfirmBuyController : public Component {
public:
    virtual void Init(const ShopVariant& shopVariant);
    void HandlePurchase(const wire::PurchaseUpdateNotification&) { OnPendingPaymentAdded(); }
    Event<> OnPendingPaymentAdded;    ///< a payment has come further: the dialog may go

protected:
    Task<> Start() override;
    std::optional<ProductVariant> variant() const {
        return _purchaseSubsystem->GetProductVariantByIdentifier(_shopVariant.productIdentifier);
    }
    virtual int amount() const { return 1; }
    virtual Map<std::string, std::string> metadata() const { return {}; }
    virtual Task<bool> PayWithZelt(int) { throw std::logic_error("this dialog takes no ZELT"); }
    void ShowRewards(const ProductVariant& variant, int amount, bool withVipXp);

    Asset<iap::PurchaseSubsystem> _purchaseSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Ref<Text> _nameText, _descriptionText;
    Ref<Image> _picture;
    Ref<items::RewardBox> _rewardBox;
    Maybe<ChestChances> _chances;
    Maybe<SceneObject> _providerContainer;
    Asset<SceneObject> _providerButton, _otherProviderButton;    // the first way to pay stands out
    Map<ProviderType, Asset<SceneObject>> _providerInfoPopupConfig;
    FIELDS(OnPendingPaymentAdded, _purchaseSubsystem, _profileSubsystem, _communicationSubsystem, _nameText,
           _descriptionText, _picture, _rewardBox, _chances, _providerContainer, _providerButton, _otherProviderButton,
           _providerInfoPopupConfig)

    ShopVariant _shopVariant;
    std::vector<Ref<PaymentProvider>> _paymentProviders;

private:
    void ShowProviders(const ProductVariant& variant);
    Task<> HandleStartPayment(ProviderType providerType);
    Task<> InitiatePurchaseWithFiat(ProviderType providerType);
    Task<> InitiatePurchaseWithIAP();
    Task<std::optional<Map<std::string, std::string>>> GetProviderMetaData(ProviderType provider);
    Busy _paying;
};

/// Whatever costs money: crystals, the season's pass, bundles.
class ShopConfirmFiatController : public ShopConfirmBuyController {
public:
    void Init(const ShopVariant& shopVariant) override;
};

/// As many of it as the player wants.
class ShopConfirmAmountController : public ShopConfirmBuyController {
public:
    void Increase() { _slider->setValue(_slider->value() + 1); }
    void Decrease() { _slider->setValue(_slider->value() - 1); }
    virtual void SetAmount(float value);

protected:
    void StartWithOne(int most);
    int amount() const override { return int(_slider->value()); }
    Map<std::string, std::string> metadata() const override;
    /// Asks first. True once they are bought.
    Task<bool> PayWithZelt(int units) override;

    Ref<Slider> _slider;
    Ref<Button> _less, _more;
    Ref<Toggle> _keepClosedToggle;
    Ref<Text> _amountText;
    LocalizedString _confirmBuyZELTText;
    Asset<SceneObject> _confirmZELTPurchasePopup;
    FIELDS(_slider, _less, _more, _keepClosedToggle, _amountText, _confirmBuyZELTText, _confirmZELTPurchasePopup)
    OPERATIONS(Increase, Decrease, SetAmount)
};

/// Chests, in every way that a server may sell them for: each has its button, with the price of so many.
class ShopConfirmBuyChestController : public ShopConfirmAmountController {
public:
    void Init(const ShopVariant& shopVariant) override;
    void SetAmount(float value) override;

private:
    int _sliderMaxValue = 50;
    FIELDS(_sliderMaxValue)
};

/// Whatever costs ZELT or crystals: stands beside its Popup.
class ShopConfirmTokenController : public ShopConfirmAmountController {
public:
    void SetWay(std::optional<PaymentOptions> way) { _way = way; }    ///< the only one, before Init
    void Init(const ShopVariant& shopVariant) override;
    void SetAmount(float value) override;
    Task<> InitiatePurchaseWithZELT();
    Task<> InitiatePurchaseWithPremiumCurrency();

private:
    void ShowFor(const ProductVariant& variant, int amount);

    Ref<SceneObject> _sliderContainer;
    Ref<Text> _vipXpText;
    Ref<ShopButtonPurchase> _zeltButton, _premiumButton;
    FIELDS(_sliderContainer, _vipXpText, _zeltButton, _premiumButton)
    OPERATIONS(InitiatePurchaseWithZELT, InitiatePurchaseWithPremiumCurrency)
    std::optional<PaymentOptions> _way;
    Busy _buying;
};

}
