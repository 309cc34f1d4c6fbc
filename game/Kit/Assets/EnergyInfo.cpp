/*
 * Fills the popup that offers more of one energy and carries out the three ways to get it: gift,
 * advertisement and purchase. Each refresh fetches the whole offer into _energyInfo, and three
 * methods then show one part each. The claims read that same answer and do nothing before the
 * first one has come. They run through Receive, which handles the loading state and errors.
 */
#include "game/Kit/Assets/EnergyInfo.h"

#include "engine/base/Enums.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "game/Kit/Assets/WatchAdOffer.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::assets {

COMPONENT(EnergyInfoController, Component)

using wire::ClaimableEnergyType;
static constexpr auto place = wire::AdLocation::AdEnergy;

// The pointer leads into the given vector, so it is valid only until that vector changes or
// _energyInfo is replaced.
static const wire::ClaimableEnergy* first(const std::vector<wire::ClaimableEnergy>& entries, ClaimableEnergyType type) {
    auto found = std::ranges::find(entries, type, &wire::ClaimableEnergy::type);
    return found != entries.end() ? &*found : nullptr;
}
static std::string times(int amount) { return "x" + culture().format(amount, "N0"); }

Task<> EnergyInfoController::Open(EnergyType energyType) {
    auto popup = co_await ui::UIInstancer::Instance()->SpawnPopup(player::PopupType::AddEnergy);
    if (!popup) co_return;
    popup->find<EnergyInfoController>()->Init(energyType);
    co_await popup->Show();
}

void EnergyInfoController::Created() {
    const std::string unknown = "…";    // until the server tells
    for (auto& text : {_dailyEnergyReward, _payableEnergyReward, _energyPriceText}) text->setText(unknown);
    _remainingPayableEnergyStocks->SetSubstitution("[AMOUNT]", unknown);
}
Task<> EnergyInfoController::Start() {
    _assetsSubsystem->OnAssetsUpdated.add(this, &EnergyInfoController::Refresh);
    _eventHub->OnProfileRefreshed.add(this, &EnergyInfoController::Refresh);
    return Refresh();
}

// Sets the type before asking, so the request is for the right energy. Init can't wait for the
// answer and lets the refresh run on its own.
void EnergyInfoController::Init(EnergyType energyType) {
    _energyType = energyType;
    if (auto* appearance = _appearances.find(energyType)) {
        _title->SetRef(appearance->title);
        _description->SetRef(appearance->text);
        for (auto& icon : _icons) icon->setSprite(appearance->icon);
    }
    Refresh().forget();
}

Task<> EnergyInfoController::Refresh() {
    co_await scope.join();
    co_await _refresh.newest();
    // Replaces the former answer as a whole, including entries that a claim has already taken out.
    _energyInfo = co_await _assetsSubsystem->GetEnergyInfo(_energyType);
    ShowGift();
    ShowAdvertised();
    ShowOffer();
}

// Either it can be taken, or one sees when the next comes.
static void offer(loading::Loadable& button, standing::Countdown& countdown, bool isThere, std::int64_t nextReset) {
    // Button and countdown share one place: exactly one of them is switched on. nextReset is in
    // milliseconds.
    SetActiveSafe(&button.object(), isThere);
    SetActiveSafe(&countdown.object(), !isThere);
    if (!isThere) countdown.Init(UtcTime(std::chrono::milliseconds(nextReset)));
}

void EnergyInfoController::ShowGift() {
    auto* open = first(_energyInfo->claimableEnergy, ClaimableEnergyType::Free);
    // An open gift comes first, else a claimed one supplies the amount and the next reset. Only
    // the open one shows the button; with neither, the texts stay as they are.
    if (auto* any = open ? open : first(_energyInfo->claimedEnergy, ClaimableEnergyType::Free)) {
        _dailyEnergyReward->setText(times(any->amount));
        offer(*_dailyEnergyLoadable, *_dailyRefreshCountdown, open, any->nextReset);
    }
}

// Who has paid for a game without advertisements gets it for nothing.
void EnergyInfoController::ShowAdvertised() {
    auto* open = first(_energyInfo->claimableEnergy, ClaimableEnergyType::Ad);
    auto* any = open ? open : first(_energyInfo->claimedEnergy, ClaimableEnergyType::Ad);
    // Shown only if there is an entry, open or claimed, and either the feature RemoveAds is
    // unlocked or a rewarded advertisement is available.
    SetActiveSafe(_advertised, any
                                   && (_profileSubsystem->CheckFeatureUnlocked(wire::VipFeatureType::RemoveAds)
                                       || _adsSubsystem->CheckAdAvailable(ads::AdType::Rewarded, place)));
    if (!any) return;
    // Counts the open entries only: with two open and one claimed, "2" is shown.
    auto stock =
        std::ranges::count(_energyInfo->claimableEnergy, ClaimableEnergyType::Ad, &wire::ClaimableEnergy::type);
    _remainingAdEnergyStocks->SetSubstitution("[AMOUNT]", std::to_string(stock));
    _adEnergyReward->setText(times(any->amount));
    offer(*_adEnergyLoadable, *_adRefreshCountdown, open, any->nextReset);
}

void EnergyInfoController::ShowOffer() {
    auto& price = _energyInfo->priceConfig;
    // With 5 allowed and 2 bought, 3 remain; with 6 bought the difference is -1 and becomes 0.
    // Without a price configuration the stock is 0 too.
    const int stock =
        price ? std::max(price->maxPurchasesPerTimeframe - _energyInfo->calculatedEnergy.boughtEnergy, 0) : 0;
    _remainingPayableEnergyStocks->SetSubstitution("[AMOUNT]", std::to_string(stock));
    _energyPriceText->setText(culture().format(_energyInfo->price, "N0"));
    if (!price) return;
    _payableEnergyReward->setText(times(price->energyAmount));
    offer(*_purchaseEnergyLoadable, *_purchaseRefreshCountdown, stock > 0, price->nextReset);
    // A refresh may arrive while a purchase is running, so a loading button is left alone. A
    // balance equal to the price is enough.
    if (!_purchaseEnergyLoadable->isLoading())
        _purchaseEnergyLoadable->find<Button>()->setInteractable(_profileSubsystem->profile().premiumBalance
                                                                 >= _energyInfo->price);
}

// ---- taking it
Task<> EnergyInfoController::Receive(Ref<loading::Loadable> loadable, Task<> call) {
    co_await scope.join();
    loadable->StartLoad(false);
    // The exception is kept for later because C++ allows no co_await inside a catch block. The
    // loading state thus ends on success and failure alike, before the message appears.
    std::exception_ptr failure;
    try {
        co_await std::move(call);
    } catch (const std::exception&) { failure = std::current_exception(); }
    loadable->EndLoad(false, true);
    if (!failure) co_return;    // the stocks have told of their change
    player::playerMessages().ShowErrorMessage(failure);
    // Fetches the offer again, which also brings back a gift that was taken out of the list before
    // its claim failed.
    co_await Refresh();
}

Task<> EnergyInfoController::ClaimDailyEnergy() {
    auto* open = _energyInfo ? first(_energyInfo->claimableEnergy, ClaimableEnergyType::Free) : nullptr;
    if (!open) co_return;
    // Copied first, since erasing destroys the entry that open points to.
    const auto id = open->id;
    std::erase_if(_energyInfo->claimableEnergy, [&](auto& entry) { return entry.id == id; });    // not twice
    co_await Receive(_dailyEnergyLoadable, _assetsSubsystem->AssetsClaimEnergy(_energyType, id));
}

// The id is taken by value because a refresh may replace _energyInfo while the advertisement runs.
// If nothing was earned, no claim is sent, and Receive ends without a message as after a success.
Task<> EnergyInfoController::WatchAndClaim(std::string id, int amount) {
    if (co_await WatchAdOffer::Earn(AssetsSubsystem::GetAssetTypeByEnergyType(_energyType), amount, place))
        co_await _assetsSubsystem->AssetsClaimEnergy(_energyType, id);
}
Task<> EnergyInfoController::ClaimAdEnergy() {
    auto* open = _energyInfo ? first(_energyInfo->claimableEnergy, ClaimableEnergyType::Ad) : nullptr;
    if (open) co_await Receive(_adEnergyLoadable, WatchAndClaim(open->id, open->amount));
}

// The event is logged only once the purchase has gone through: an exception from it skips the rest
// and reaches Receive.
Task<> EnergyInfoController::Purchase(int price) {
    co_await _assetsSubsystem->AssetsBuyEnergy(_energyType, 1, price);
    analytics::LogEvent(analytics::EventSpendVirtualCurrency,
                        {{analytics::ParameterVirtualCurrencyName, "PremiumCurrency"},
                         {analytics::ParameterValue, price},
                         {analytics::ParameterItemName, nameOf(_energyType)}});
}

Task<> EnergyInfoController::PurchaseEnergy() {
    if (!_energyInfo) co_return;
    // Passes on the price from the latest answer, the same one the popup displays.
    co_await Receive(_purchaseEnergyLoadable, Purchase(_energyInfo->price));
}

}
