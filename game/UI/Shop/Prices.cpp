/*
 * Turns price data into what stands on the shop's buttons and plates, and leads to the shop when
 * something is missing. Dollar prices are parsed as decimals and tokens or crystals as whole
 * numbers, and text that is neither throws. ShopButtonAppearance shows the price and then raises
 * OnInitialized, on which ShopButtonPurchase compares a token price with the balance. Variant
 * buttons and payment options pass the choice on, while the daily gift rebuilds itself from its
 * subsystems whenever one of them reports a change.
 */
#include "game/UI/Shop/Prices.h"

#include "engine/base/Json.h"
#include "engine/base/Numbers.h"
#include "engine/widgets/Toggle.h"
#include "game/Kit/Assets/WatchAdOffer.h"
#include "game/UI/Shop/Paying.h"

namespace tindlewick::shop {

COMPONENT(ShopButtonAppearance, Component)
COMPONENT(ShopButtonPurchase, loading::Loadable)
COMPONENT(ShopVariantButton, Component)
COMPONENT(ShopVariantButtonController, Component)
COMPONENT(ShopVariantPaymentOptionsController, Component)
COMPONENT(DiscountPlate, Component)
COMPONENT(ContentBlend, Component)
COMPONENT(FreeAdItemController, Component)
COMPONENT(NotEnoughRunestonesController, Component)

std::string MoneyText(const Decimal& dollars) { return Culture::of("en-US")->format(dollars, "C"); }
Decimal NumberOf(const std::string& text) {
    Decimal number;
    if (!Decimal::parse(text, number)) throw std::invalid_argument(fmt::format("'{}' is no price", text));
    return number;
}
BigInteger AmountOf(const std::string& text) {
    BigInteger amount;
    if (!BigInteger::parse(text, amount)) throw std::invalid_argument(fmt::format("'{}' is no price", text));
    return amount;
}

std::string TitleOf(const ShopVariant& variant) {
    auto& appearance = variant.appearance;
    auto title = (appearance.shopTitle.IsEmpty() ? appearance.name : appearance.shopTitle).GetValue();
    // What a booster brings is the server's to say.
    constexpr std::string_view share = "[PERCENT]";
    // Titles without the placeholder return here, so the purchase subsystem is asked just for
    // those that have it.
    const auto at = title.find(share);
    if (at == title.npos) return title;
    const auto product =
        library().single<iap::PurchaseSubsystem>().GetProductVariantByIdentifier(variant.productIdentifier);
    // Reads the first reward alone. An unknown product, or one without rewards, puts 0 in the
    // title.
    const float value =
        product && !product->rewards.empty() ? fromJson<wire::BoosterReward>(product->rewards[0].rewardData).value : 0;
    // The value is a share: 0.125 becomes "12.5" and 0.25 becomes "25". The format adds no percent
    // sign, so the title has to bring its own.
    return title.replace(at, share.size(), culture().format(value * 100, "0.#"));
}
void ShowPicture(Image& image, const ShopVariant& variant) {
    auto& appearance = variant.appearance;
    const bool isItem = appearance.nftType != items::NftType::None;
    image.setSprite(isItem ? appearance.itemAppearance().image : appearance.nonNftProductImage);
    // The colour is passed in both cases, with none for what isn't an item, so that one Image can
    // show either kind in turn.
    image.setColor(isItem ? appearance.itemAppearance().color : std::nullopt);
}

// ---- a price
void ShopButtonAppearance::Init(const std::string& variantPrice, PriceType priceType, int stockAmount, bool isIAP) {
    _priceType = priceType;
    _currentStockAmount = stockAmount;
    // A money without a plate of its own keeps the sprite that is there.
    if (auto* plate = _plates.find(priceType)) find<Image>()->setSprite(*plate);
    SetActiveSafe(&_dollarText->object(), priceType == PriceType::USD);
    SetActiveSafe(_tokenText->object().parent(), priceType == PriceType::Token);
    SetActiveSafe(_premiumText->object().parent(), priceType == PriceType::Premium);

    if (priceType == PriceType::USD) {
        _minTokenAmount = {};
        // Text from the device's store isn't parsed, so stockAmount doesn't change it. Otherwise
        // "4.99" for 3 pieces becomes "$14.97".
        _dollarText->setText(isIAP ? variantPrice : MoneyText(NumberOf(variantPrice) * Decimal(stockAmount)));
    } else {
        // The text has to be a whole number: "1500" for 2 pieces makes 3000. This product is what
        // gets compared with the balance; the decimal places matter for the display alone.
        _minTokenAmount = AmountOf(variantPrice) * BigInteger(stockAmount);
        const bool isToken = priceType == PriceType::Token;
        (isToken ? _tokenText : _premiumText)
            ->setText(ToFixed(_minTokenAmount, isToken ? _configSubsystem->server().tokenDecimalPlaces : 0, 0));
    }
    // Raised last, since the listener reads the price type and amount set above.
    OnInitialized();
}

void ShopButtonPurchase::Created() {
    Loadable::Created();
    // Two things can change the answer, a new price and a new balance, so both lead to the same
    // check.
    Appearance().OnInitialized.add(this, &ShopButtonPurchase::RefreshButtonState);
    _eventHub->OnProfileRefreshed.add(this, &ShopButtonPurchase::RefreshButtonState);
}

void ShopButtonPurchase::RefreshButtonState() {
    // While loading, or for another money, the button is left as it is.
    if (isLoading() || Appearance().priceType() != PriceType::Token) return;
    // A balance equal to the price is enough.
    Appearance().SetEnabled(_profileSubsystem->profile().totalTokenBalance() >= Appearance().minTokenAmount());
}

void ShopButtonPurchase::ApplyDiscount(const ProviderPriceData& prices, const wire::ProviderFee* fees,
                                       int stockAmount) {
    // Without a discount the old price is hidden and its text isn't touched, so the prices aren't
    // parsed at all.
    const bool isCheaper = prices.discountAmount() > Decimal(0);
    SetActiveSafe(&_fullPrice->object(), isCheaper);
    if (!isCheaper) return;
    if (prices.priceType == PriceType::USD) {
        auto full = NumberOf(prices.basePrice) * Decimal(stockAmount);
        // The fixed fee is added once, not for each piece: "10.00" for 2 pieces with a fee of
        // "0.50" gives "$20.50". Callers that show no fee pass null.
        if (fees) full = full + NumberOf(fees->fixed);
        _fullPrice->setText(MoneyText(full));
    } else {
        const auto places = prices.priceType == PriceType::Token ? _configSubsystem->server().tokenDecimalPlaces : 0;
        _fullPrice->setText(ToFixed(AmountOf(prices.basePrice) * BigInteger(stockAmount), places, 0));
    }
}

// ---- variants
void ShopVariantButton::Init(ToggleGroup& toggleGroup, const ShopVariant& identifier) {
    ShowPicture(*_buttonImage, identifier);
    _colour->setColor(identifier.appearance.variantButtonColor.withAlpha(0.35f));
    auto& toggle = *find<Toggle>();
    toggle.setToggleGroup(&toggleGroup);
}

void ShopVariantButtonController::Created() {
    find<ToggleGroup>()->OnChildChanged.add(this, &ShopVariantButtonController::HandleChildChanged);
}
void ShopVariantButtonController::Init(std::vector<ShopVariant> variantIdentifiers) {
    auto& group = *find<ToggleGroup>();
    for (auto* button : object().findAllBelow<ShopVariantButton>()) Destroy(&button->object());
    // Stored before any new toggle exists, because HandleChildChanged looks the chosen index up in
    // this list.
    _shopVariants = std::move(variantIdentifiers);
    // A single variant leaves nothing to choose, so the row hides itself.
    SetActiveSafe(&object(), _shopVariants.size() > 1);
    group.ClearToggles();    // those that go are still there until the end of the frame
    for (auto& variant : _shopVariants)
        Instantiate(*_variantButton, &object())->find<ShopVariantButton>()->Init(group, variant);
    group.Reset();
}
void ShopVariantButtonController::HandleChildChanged() {
    const auto index = std::size_t(find<ToggleGroup>()->GetFirstOnIndex());
    // The check covers an empty list, and a negative index too, which the cast turns into a huge
    // number.
    if (index < _shopVariants.size()) OnActiveVariantChanged(_shopVariants[index]);
}

// ---- marks
void ShopVariantPaymentOptionsController::Created() {
    // The handler reads _shopVariant when pressed, so a later Init changes what is bought without
    // listening again.
    auto listen = [this](ShopButtonPurchase& payment, PaymentOptions way) {
        payment.Appearance().button().onClick.add(this,
                                                  [this, way] { OpenConfirm(_shopVariant, "shop", way).forget(); });
    };
    listen(*_usdPayment, PaymentOptions::USD);
    listen(*_zeltPayment, PaymentOptions::Token);
    listen(*_premiumPayment, PaymentOptions::PremiumCurrency);
}

void ShopVariantPaymentOptionsController::Init(const ShopVariant& shopVariant, const ProductVariant& variant) {
    _shopVariant = shopVariant;
    const bool isChoice = iap::ToList(variant.paymentOptions).size() > 1;    // one way alone has the offer's own button
    SetActiveSafe(&object(), isChoice);
    if (!isChoice) return;
    auto show = [&](ShopButtonPurchase& button, PaymentOptions way, ProviderType provider, const std::string& price,
                    PriceType type) {
        // The payment options are bit flags; a way is offered if its bit is set.
        const bool isOffered = (int(variant.paymentOptions) & int(way)) != 0;
        SetActiveSafe(&button.object(), isOffered);
        if (!isOffered) return;
        auto* known = variant.priceData.find(provider);
        // The provider's own price comes first, and the variant's general price stands in where
        // the provider has none.
        button.Appearance().Init(known ? known->discountedPrice : price, type, 1, false);
        if (known) button.ApplyDiscount(*known, nullptr, 1);
    };
    auto& price = variant.price;
    show(*_usdPayment, PaymentOptions::USD, ProviderType::Stripe, price.usdAmount.text(), PriceType::USD);
    show(*_zeltPayment, PaymentOptions::Token, ProviderType::ZELT, price.tokenAmount, PriceType::Token);
    show(*_premiumPayment, PaymentOptions::PremiumCurrency, ProviderType::PremiumCurrency,
         std::to_string(price.premiumAmount), PriceType::Premium);
}

// Puts a dollar worth on each reward by finding a product that sells it alone, adds these up, and
// compares the sum with the variant's own price.
int SavedPercent(const iap::PurchaseSubsystem& shop, const ProductVariant& variant) {
    using enum ProductType;
    double dollarsPerCrystal = 0;
    auto dollars = [&](const ProductVariant& sold) {
        // A crystal price above 0 wins over the dollar price. It is converted by a rate that is
        // still 0 until worthOf has run for crystals.
        return sold.price.premiumAmount > 0 ? sold.price.premiumAmount * dollarsPerCrystal
                                            : sold.price.usdAmount.approximate();
    };
    auto worthOf = [&](const wire::RewardDefinition& wanted) {
        for (auto type : {PremiumCurrency, Chests, Runestones, BattlePass, BattlePassXp})
            for (auto& sold : shop.GetProductVariantsByProductType(type)) {
                // Only products with exactly one reward can tell its price. The check for an
                // amount below 1 also keeps the division from meeting zero.
                if (sold.rewards.size() != 1 || sold.rewards[0].amount < 1) continue;
                auto& reward = sold.rewards[0];
                // The first match decides, in the order of the types above, even if a later one is
                // cheaper. 100 pieces for $5 make 20 pieces worth $1.
                if (reward.type == wanted.type && reward.rewardData == wanted.rewardData)
                    return dollars(sold) * wanted.amount / reward.amount;
            }
        return 0.;
    };
    // Has to run before the rewards are valued. If 500 crystals cost $5, one is worth 0.01, and a
    // thing for 200 crystals counts as $2.
    dollarsPerCrystal = worthOf({.type = wire::RewardType::PremiumCurrency, .amount = 1});
    double apart = 0;
    for (auto& reward : variant.rewards) {
        const double worth = worthOf(reward);
        // One reward without a known worth makes the whole sum meaningless, so no saving is told.
        if (worth <= 0) return 0;
        apart += worth;
    }
    // Parts worth $12 and $8 against a price of $15 give 25. Fractions are cut off, and a variant
    // dearer than its parts gives 0, not a negative number.
    return apart > 0 ? std::max(int(100 * (1 - dollars(variant) / apart)), 0) : 0;
}

void DiscountPlate::Init(const ProviderPriceData* discount) {
    const bool isCheaper = discount && discount->discountAmount() > Decimal(0);
    SetActiveSafe(&object(), isCheaper);
    if (!isCheaper) return;
    // The end is given in milliseconds since the epoch. The return above has already dealt with a
    // null discount.
    _countdown->Init(UtcTime(std::chrono::milliseconds(discount->discountValid)));
    // The discount is a share of the price: 0.15 shows as "-15%".
    _percentageText->setText(fmt::format("-{}%", (discount->discountAmount() * Decimal(100)).rounded(0).text()));
}

Task<> ContentBlend::fade(float to) {
    co_await scope.join();
    auto* group = find<OpacityGroup>();
    // A fade still running is stopped first, or two would pull at the same alpha.
    killTweens(group);
    Promise<> done;
    group->tweenAlpha(to, _blendDuration).onComplete([done] { done.Resolve(); });
    co_await done;
}

// ---- the gift of the day
void FreeAdItemController::Created() {
    // Shows what is known already; the events below run the same Init, which sets every part anew.
    Init();
    _rewardsSubsystem->OnLoaded.add(this, &FreeAdItemController::Init);
    _rewardsSubsystem->OnAdRewardsClaimed.add(this, &FreeAdItemController::Init);
    _eventHub->OnProfileRefreshed.add(this, &FreeAdItemController::Init);
}

void FreeAdItemController::Init() {
    const auto reward = _rewardsSubsystem->GetAdRewardByType(rewards::AdClaimRewardType::ShopSoulbound);
    const bool isClaimed = reward && reward->claimable == wire::RewardClaimState::Claimed;
    const bool isClaimable = reward && reward->claimable == wire::RewardClaimState::Claimable;
    // A claimed gift stays in view with its countdown, whether or not an advertisement is to be
    // had. One that can be claimed needs an advertisement that can still be earned. Without
    // either, _otherwise takes the place.
    const bool isThere = isClaimed || (isClaimable && _adsSubsystem->CanEarn(wire::AdLocation::ShopFree));
    SetActiveSafe(_gift, isThere);
    SetActiveSafe(_otherwise, !isThere);
    SetActiveSafe(_claimedButton, isClaimed);
    SetActiveSafe(&_claimButton->object(), isClaimable);
    SetActiveSafe(_highlightedContainer, isClaimable);
    if (isClaimed) _resetCountdown->Init(UtcTime(std::chrono::milliseconds(reward->nextReset)));
}

Task<> FreeAdItemController::ClaimItem() {
    co_await scope.join();
    // Nothing waits between this check and StartLoad, so a second press can't slip in and start
    // another claim.
    if (_claimButton->isLoading()) co_return;
    _claimButton->StartLoad(false);
    try {
        // The claim is sent only once Earn has returned true; a refused or unfinished offer
        // changes nothing.
        if (co_await assets::WatchAdOffer::Earn(assets::AssetType::None, 1, wire::AdLocation::ShopFree))
            co_await _rewardsSubsystem->ClaimAdRewards(rewards::AdClaimRewardType::ShopSoulbound);
    } catch (const std::exception&) { player::playerMessages().ShowErrorMessage(std::current_exception()); }
    // Stands after the catch, so that loading ends after an error too. Init then shows the state
    // as it is now.
    _claimButton->EndLoad(false, true);
    Init();
}

// ---- to more of it
Task<> OpenShopAt(ProductType tab) {
    auto& instancer = *ui::UIInstancer::Instance();
    // What was asked before lies over every screen, and would lie over this one too.
    for (auto* popup : instancer.TopLevelCanvas()->object().findAllBelow<popups::Popup>(false)) popup->No();
    // Gives the popups just answered a frame to go before the shop is spawned.
    co_await NextFrame();
    co_await instancer.SpawnMainMenuFunction(
        ui::MainMenuFunction::Shop,
        {{"tab", std::string(nameOf(tab))},
         {"originalFunction", std::string(nameOf(instancer.GetCurrentMainMenuFunction()))}});
}

Task<> NotEnoughRunestonesController::OpenShop() {
    // Answered with Yes first, since OpenShopAt says No to the popups it finds. The task it
    // returns uses nothing of this component.
    find<popups::Popup>()->Yes();
    return OpenShopAt(ProductType::Runestones);
}

}
