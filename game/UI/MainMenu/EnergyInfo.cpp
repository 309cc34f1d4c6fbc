/*
 * Shows what one energy type offers, a free gift and a purchase, and carries out both. Refresh
 * fetches the offer into _energyInfo, from which ShowGift and ShowOffer fill the widgets. Both
 * ways of taking energy go through Receive, which shows the button as loading and reports a
 * failure. Before the first answer there is no offer, and a press does nothing.
 */
#include "game/UI/MainMenu/EnergyInfo.h"

#include "engine/base/Enums.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::mainmenu {

COMPONENT(EnergyInfoController, Component)

static const wire::ClaimableEnergy* gift(const std::vector<wire::ClaimableEnergy>& entries) {
    // The result points into the vector, so it holds only until the vector changes.
    auto found = std::ranges::find(entries, wire::ClaimableEnergyType::Free, &wire::ClaimableEnergy::type);
    return found != entries.end() ? &*found : nullptr;
}
static std::string times(int amount) { return "x" + culture().format(amount, "N0"); }

Task<> EnergyInfoController::Start() {
    _assetsSubsystem->OnAssetsUpdated.add(this, &EnergyInfoController::Refresh);
    _eventHub->OnProfileRefreshed.add(this, &EnergyInfoController::Refresh);
    return Refresh();
}

Task<> EnergyInfoController::Refresh() {
    co_await scope.join();
    co_await _refresh.newest();
    _energyInfo = co_await _assetsSubsystem->GetEnergyInfo(_energyType);
    ShowGift();
    ShowOffer();
}

// Either it can be taken, or one sees when the next comes.
static void offer(loading::Loadable& button, standing::Countdown& countdown, bool isThere, std::int64_t nextReset) {
    SetActiveSafe(&button.object(), isThere);
    SetActiveSafe(&countdown.object(), !isThere);
    if (!isThere) countdown.Init(UtcTime(std::chrono::milliseconds(nextReset)));
}

void EnergyInfoController::ShowGift() {
    auto* open = gift(_energyInfo->claimableEnergy);
    // An open gift comes first. A claimed one still tells the amount and when the next is due;
    // with neither, the widgets stay as they are.
    if (auto* any = open ? open : gift(_energyInfo->claimedEnergy)) {
        _dailyEnergyReward->setText(times(any->amount));
        offer(*_dailyEnergyLoadable, *_dailyRefreshCountdown, open, any->nextReset);
    }
}

void EnergyInfoController::ShowOffer() {
    auto& price = _energyInfo->priceConfig;
    // With 5 allowed and 3 bought, 2 are left; with 6 bought the difference of -1 becomes 0. No
    // price config counts as no stock.
    const int stock =
        price ? std::max(price->maxPurchasesPerTimeframe - _energyInfo->calculatedEnergy.boughtEnergy, 0) : 0;
    _remainingPayableEnergyStocks->SetSubstitution("[AMOUNT]", std::to_string(stock));
    _energyPriceText->setText(culture().format(_energyInfo->price, "N0"));
    if (!price) return;
    _payableEnergyReward->setText(times(price->energyAmount));
    offer(*_purchaseEnergyLoadable, *_purchaseRefreshCountdown, stock > 0, price->nextReset);
    // A button whose purchase is still running is left alone.
    if (!_purchaseEnergyLoadable->isLoading())
        _purchaseEnergyLoadable->find<Button>()->setInteractable(_profileSubsystem->profile().premiumBalance
                                                                 >= _energyInfo->price);
}

// ---- taking it
Task<> EnergyInfoController::Receive(Ref<loading::Loadable> loadable, Task<> call) {
    co_await scope.join();
    loadable->StartLoad(false);
    std::exception_ptr failure;
    try {
        co_await std::move(call);
    } catch (const std::exception&) { failure = std::current_exception(); }
    loadable->EndLoad(false, true);
    if (!failure) co_return;    // the stocks have told of their change
    player::playerMessages().ShowErrorMessage(failure);
    // Asks for the offer again, which also brings back a gift that ClaimDailyEnergy took off the
    // list before the call failed.
    co_await Refresh();
}

Task<> EnergyInfoController::ClaimDailyEnergy() {
    auto* open = _energyInfo ? gift(_energyInfo->claimableEnergy) : nullptr;
    if (!open) co_return;
    // Copied first, because erasing the entry leaves the pointer without its gift.
    const auto id = open->id;
    std::erase_if(_energyInfo->claimableEnergy, [&](auto& entry) { return entry.id == id; });    // not twice
    co_await Receive(_dailyEnergyLoadable, _assetsSubsystem->AssetsClaimEnergy(_energyType, id));
}

Task<> EnergyInfoController::Purchase(int price) {
    // If buying throws, the event below isn't logged, so only purchases that went through are
    // counted.
    co_await _assetsSubsystem->AssetsBuyEnergy(_energyType, 1, price);
    analytics::LogEvent(
        "spend_virtual_currency",
        {{"virtual_currency_name", "PremiumCurrency"}, {"value", price}, {"item_name", nameOf(_energyType)}});
}

Task<> EnergyInfoController::PurchaseEnergy() {
    if (!_energyInfo) co_return;
    // The price known at the press goes along by value, so a refresh during the call can't change
    // what is sent or logged.
    co_await Receive(_purchaseEnergyLoadable, Purchase(_energyInfo->price));
}

}
