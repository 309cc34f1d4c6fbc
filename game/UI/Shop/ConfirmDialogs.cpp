/*
 * Runs the purchase dialogs: a common frame fills in picture, texts, chances and payment buttons,
 * and its subclasses add rewards, an amount slider and buttons for ZELT and crystals. Init has to
 * come first, because it stores the variant by which the product is looked up later. A provider's
 * button leads through HandleStartPayment to one of four ways to pay, while the token dialog's own
 * two buttons bypass it and close their popup themselves. StartWithOne goes through the virtual
 * SetAmount, where the subclasses bring prices and rewards in line with the amount.
 */
#include "game/UI/Shop/ConfirmDialogs.h"

#include "engine/base/Collections.h"
#include "engine/base/Replace.h"
#include "game/Core/Config/GameServerAddress.h"

namespace tindlewick::shop {

COMPONENT(ShopConfirmBuyController, Component)
COMPONENT(ShopConfirmFiatController, ShopConfirmBuyController)
COMPONENT(ShopConfirmAmountController, ShopConfirmBuyController)
COMPONENT(ShopConfirmBuyChestController, ShopConfirmAmountController)
COMPONENT(ShopConfirmTokenController, ShopConfirmAmountController)

// ---- the frame
Task<> ShopConfirmBuyController::Start() {
    // HandlePurchase passes an update on as OnPendingPaymentAdded without reading it. This is how
    // a payment finished outside the dialog, on a page or through the device, can let it go.
    _purchaseSubsystem->OnPurchaseUpdate.add(this, &ShopConfirmBuyController::HandlePurchase);
    return {};
}

void ShopConfirmBuyController::Init(const ShopVariant& shopVariant) {
    // Stored before anything else, since variant() below looks the product up by it.
    _shopVariant = shopVariant;
    ShowPicture(*_picture, shopVariant);
    if (_chances) _chances->Show(shopVariant);
    _nameText->setText(TitleOf(shopVariant));
    auto& description = shopVariant.appearance.shopDescriptionText;
    SetActiveSafe(&_descriptionText->object(), !description.IsEmpty());
    if (!description.IsEmpty()) _descriptionText->SetRef(description);
    if (auto product = variant(); product && _providerContainer) ShowProviders(*product);
}

void ShopConfirmBuyController::ShowProviders(const ProductVariant& variant) {
    // The list is emptied before the new buttons are made, so a second Init leaves no doubles and
    // the first provider gets the prominent look again.
    for (auto& button : std::exchange(_paymentProviders, {})) Destroy(&button->object());
    for (auto& [provider, _] : _purchaseSubsystem->GetPaymentProviderStatesByPaymentOptions(
             variant.paymentOptions, variant.GetDiscountedProviders(), false)) {
        // Skipped before the look is chosen: if the first provider doesn't fit, the next one that
        // does gets _providerButton.
        if (!_purchaseSubsystem->ProviderFitsVersion(provider)) continue;
        auto& look = _paymentProviders.empty() ? _providerButton : _otherProviderButton;
        auto* button = Instantiate(*look, _providerContainer.get())->find<PaymentProvider>();
        button->Init(provider, variant);
        button->OnStartPayment.add(this, &ShopConfirmBuyController::HandleStartPayment);
        _paymentProviders.push_back(button);
    }
}

void ShopConfirmBuyController::ShowRewards(const ProductVariant& variant, int amount, bool withVipXp) {
    static constexpr std::string_view describedByText[] = {"starterpack-nonnft", "remove-ads"};
    std::vector<wire::RewardDefinition> rewards;
    // For the two identifiers above the reward tiles are left out, but VIP experience can still be
    // added.
    if (!Contains(describedByText, variant.identifier)) rewards = variant.rewards;
    // Works on the copy, so the variant keeps its amounts for one unit: 3 times a reward of 100
    // shows 300. The VIP experience below is for a single unit whatever the amount; the one caller
    // that asks for it passes 1.
    for (auto& reward : rewards) reward.amount *= amount;
    if (withVipXp)
        rewards.push_back({.type = wire::RewardType::VipXp, .amount = VipXpOf(variant.price.usdAmount, variant)});
    _rewardBox->Init(rewards);
}

// ---- paying on a page, or through the device
Task<> ShopConfirmBuyController::HandleStartPayment(ProviderType providerType) {
    co_await scope.join();
    // Held until the coroutine ends, so a second press during a payment stops at the next line.
    auto paying = _paying.take();
    if (!paying) co_return;
    Ref<ShopButtonPurchase> button;
    for (auto& provider : _paymentProviders)
        if (provider->Type() == providerType) button = &provider->PurchaseButton();
    if (button) button->StartLoad(false);
    try {
        // Crystals and ZELT raise OnPendingPaymentAdded here, and only if they were bought. The
        // fiat way raises it itself once its payment is noted, and the IAP way leaves it to
        // HandlePurchase. Neither of these two starts while another payment is waiting.
        if (providerType == ProviderType::PremiumCurrency) {
            if (co_await PayWithPremiumCurrency(_shopVariant, amount(), metadata())) OnPendingPaymentAdded();
        } else if (providerType == ProviderType::ZELT) {
            if (co_await PayWithZelt(amount())) OnPendingPaymentAdded();
        } else if (!co_await _purchaseSubsystem->HasWaitingPayment()) {
            if (iap::PurchaseSubsystem::IsIAPProvider(providerType)) co_await InitiatePurchaseWithIAP();
            else co_await InitiatePurchaseWithFiat(providerType);
        }
    } catch (const std::exception&) { player::playerMessages().ShowErrorMessage(std::current_exception()); }
    if (button) button->EndLoad(false, true);
}

Task<> ShopConfirmBuyController::InitiatePurchaseWithFiat(ProviderType providerType) {
    Map<std::string, std::string> details;
    // Only providers with a popup in the config ask for details. Declining ends here, before a
    // purchase is created on the server.
    if (_providerInfoPopupConfig.find(providerType)) {
        auto given = co_await GetProviderMetaData(providerType);
        if (!given) co_return;
        details = *given;
    }
    for (auto& [key, value] : metadata()) details.set(key, value);
    // Read once after the popup, so that the purchase, the checkout event and the pending payment
    // agree on the number even if the slider moves during the awaits.
    const int units = amount();
    auto& product = _shopVariant.productIdentifier;
    const auto made = co_await _communicationSubsystem->nakama().rpc().CreatePurchase(
        std::string(nameOf(providerType)), product.type, product.identifier, units, details);
    _purchaseSubsystem->SendCheckoutEvent(_shopVariant, providerType, made.purchaseId, units);
    // Remembered before its page opens: it may be paid although the game is gone by then.
    co_await _purchaseSubsystem->AddPendingPayment({made, product, units});
    // Without a page to open, the payment is pending all the same and the event below is still
    // raised.
    if (auto page = co_await _purchaseSubsystem->GetPaymentPage(made.purchaseId); !page.empty()) config::OpenPage(page);
    OnPendingPaymentAdded();
}

Task<> ShopConfirmBuyController::InitiatePurchaseWithIAP() {
    // A copy of the product, which stays valid across the await below. This way buys one unit:
    // amount() isn't asked, and the event says 1.
    const auto product = variant();
    if (!product) co_return;
    _purchaseSubsystem->SendCheckoutEvent(_shopVariant, ProviderType::IAP, "", 1);
    co_await Application::current().get<services::PlatformStore>().buy(product->iapProductIdentifier, "");
}

Task<std::optional<Map<std::string, std::string>>>
ShopConfirmBuyController::GetProviderMetaData(ProviderType provider) {
    // The provider must have an entry in the config, since the result of find is dereferenced
    // unchecked; InitiatePurchaseWithFiat looks before it calls.
    auto& popup = ui::UIInstancer::Instance()->SpawnPopup(**_providerInfoPopupConfig.find(provider));
    Ref<ProviderInformationProcessor> processor = popup.find<ProviderInformationProcessor>();
    processor->Init(provider);
    // Read while it is still there: the popup goes with its answer, and the dialog below it may be closed meanwhile.
    auto data = std::make_shared<Map<std::string, std::string>>();
    // The lambda shares ownership of the map, so the answer outlives both the popup and the
    // processor it was read from.
    popup.onYes.add(processor.get(), [data, processor] { *data = processor->GetData(); });
    if (co_await popup.Show() != player::PopupResult::Yes) co_return std::nullopt;
    co_return *data;
}

// ---- for money
void ShopConfirmFiatController::Init(const ShopVariant& shopVariant) {
    ShopConfirmBuyController::Init(shopVariant);
    // Comes after the frame's Init, which has stored the variant that variant() needs. The amount
    // is 1, as these dialogs have no slider.
    if (auto product = variant()) ShowRewards(*product, 1, true);
}

// ---- as many as one wants
void ShopConfirmAmountController::StartWithOne(int most) {
    _slider->setRange(1, float(most));
    _slider->setValue(1);
    // Called directly rather than left to the slider to report. Being virtual, it reaches the
    // subclass, which sets its prices for one unit.
    SetAmount(1);
}

void ShopConfirmAmountController::SetAmount(float value) {
    _amountText->setText(fmt::format("x{}", int(value)));
    // The buttons stop at the ends of the range. With a range of 1 to 1 both are off.
    _less->setInteractable(value > _slider->least());
    _more->setInteractable(value < _slider->most());
}

Map<std::string, std::string> ShopConfirmAmountController::metadata() const {
    // Only chests can be kept closed; for other products the server gets no such entry.
    if (_shopVariant.productIdentifier.type != ProductType::Chests) return {};
    return {{"keepClosed", _keepClosedToggle->isOn() ? "True" : "False"}};
}

Task<bool> ShopConfirmAmountController::PayWithZelt(int units) {
    // The question names amount and product, so 3 units put "3" in place of {AMOUNT}. Anything but
    // Yes gives false before the server is asked.
    const auto question = filled(_confirmBuyZELTText.GetValue(),
                                 {{"{AMOUNT}", std::to_string(units)}, {"{PRODUCT}", TitleOf(_shopVariant)}});
    if (co_await ui::UIInstancer::Instance()->SpawnImplodePopup(*_confirmZELTPurchasePopup, nullptr, question)
        != player::PopupResult::Yes)
        co_return false;
    // Pays by the chest route, which shows its own errors and gives false on failure.
    co_return co_await PayChestsWithZelt(_shopVariant, units, _keepClosedToggle->isOn());
}

// ---- chests
void ShopConfirmBuyChestController::Init(const ShopVariant& shopVariant) {
    ShopConfirmAmountController::Init(shopVariant);
    // With a slider maximum of 50, a product limit of 200 becomes 50 and a limit of 0 becomes 1.
    // _sliderMaxValue has to be at least 1, or the clamp has no valid range. The frame's Init has
    // made the provider buttons by now, so SetAmount finds them.
    if (auto product = variant())
        StartWithOne(std::clamp(product->maxAmountPerPurchase, 1, _sliderMaxValue));    // more would be refused
}

void ShopConfirmBuyChestController::SetAmount(float value) {
    ShopConfirmAmountController::SetAmount(value);
    // Passes the new amount to each provider's button, so that its price is for as many as the
    // slider says.
    for (auto& provider : _paymentProviders) provider->InitWithStockAmount(value);
}

// ---- for ZELT or crystals
void ShopConfirmTokenController::Init(const ShopVariant& shopVariant) {
    ShopConfirmAmountController::Init(shopVariant);
    const auto product = variant();
    if (!product) return;
    // A limit of 0 still allows one. With just one to buy, the slider is hidden but keeps its
    // value of 1, which amount() reads.
    const int most = std::max(product->maxAmountPerPurchase, 1);
    SetActiveSafe(_sliderContainer, most > 1);
    StartWithOne(most);
}

void ShopConfirmTokenController::SetAmount(float value) {
    ShopConfirmAmountController::SetAmount(value);
    // Looks the product up again on each change, so prices reloaded in the meantime show up here.
    if (auto product = variant()) ShowFor(*product, int(value));
}

void ShopConfirmTokenController::ShowFor(const ProductVariant& variant, int amount) {
    // paymentOptions is a set of bits, and _way narrows it to one. Without a way, value_or gives
    // the option itself back and the bit alone decides; with Token set, crystals are refused even
    // if their bit is there.
    auto offers = [&](PaymentOptions option) {
        return (int(variant.paymentOptions) & int(option)) != 0 && _way.value_or(option) == option;
    };
    const bool isForZelt = offers(PaymentOptions::Token), isForCrystals = offers(PaymentOptions::PremiumCurrency);
    SetActiveSafe(&_zeltButton->object(), isForZelt);
    SetActiveSafe(&_vipXpText->object(), isForZelt);
    SetActiveSafe(&_premiumButton->object(), isForCrystals);
    if (isForZelt) {
        _zeltButton->Appearance().Init(variant.price.tokenAmount, PriceType::Token, amount, false);
        // Experience is worked out from the price of the whole amount, so rounding happens once
        // and not per unit.
        _vipXpText->SetSubstitution("[AMOUNT]",
                                    std::to_string(VipXpOf(variant.price.usdAmount * Decimal(amount), variant)));
    }
    if (isForCrystals) {
        // A price entry for crystals takes precedence over the plain premiumAmount, and only such
        // an entry brings a discount to show.
        auto* price = variant.priceData.find(ProviderType::PremiumCurrency);
        _premiumButton->Appearance().Init(price ? price->discountedPrice : std::to_string(variant.price.premiumAmount),
                                          PriceType::Premium, amount, false);
        if (price) _premiumButton->ApplyDiscount(*price, nullptr, amount);
    }
    ShowRewards(variant, amount, false);
    // One thing alone is in the picture already; only of a booster its tile says how long it lasts.
    SetActiveSafe(&_rewardBox->object(),
                  variant.rewards.size() > 1 || variant.rewards.front().type == wire::RewardType::Booster);
}

Task<> ShopConfirmTokenController::InitiatePurchaseWithZELT() {
    co_await scope.join();
    auto buying = _buying.take();
    if (!buying) co_return;
    _zeltButton->StartLoad(false);
    const int units = amount();
    bool isBought = false;
    try {
        // The price the player saw is kept, the data reloaded, and SetAmount redraws the button
        // from it. Only if both prices are equal does the payment go on. If 500 has become 600,
        // nothing is bought: the button now shows 600 and has to be pressed again.
        const auto shown = _zeltButton->Appearance().minTokenAmount();
        co_await _purchaseSubsystem->LoadData();    // what is asked for is what will be taken
        SetAmount(float(units));
        if (shown == _zeltButton->Appearance().minTokenAmount()) isBought = co_await PayWithZelt(units);
    } catch (const std::exception&) { player::playerMessages().ShowErrorMessage(std::current_exception()); }
    _zeltButton->EndLoad(false, true);
    _zeltButton->RefreshButtonState();
    // Comes last, after the button is back to normal, because Yes answers the popup this dialog
    // belongs to.
    if (isBought) find<popups::Popup>()->Yes();
}

Task<> ShopConfirmTokenController::InitiatePurchaseWithPremiumCurrency() {
    co_await scope.join();
    auto buying = _buying.take();
    if (!buying) co_return;
    _premiumButton->StartLoad(false);
    // Needs no try here: failures are shown inside and come back as false. Nor is the price
    // reloaded first, since the server's own price is put to the player in a further popup.
    const bool isBought = co_await PayWithPremiumCurrency(_shopVariant, amount(), metadata());
    _premiumButton->EndLoad(false, true);
    if (isBought) find<popups::Popup>()->Yes();
}

}
