/*
 * Keeps the hub current and leads the player through what waits there after loading. Profile and
 * asset events make the status bar and the profile plate redraw from the subsystems. Claimable
 * items are only stored when their event arrives. Once the loading screen hides on the main menu,
 * HandleHideLoadingScreen awaits the popups one by one, and the first of them reads those stored
 * items.
 */
#include "game/UI/MainMenu/MainMenuController.h"

#include "engine/base/Enums.h"
#include "engine/base/Numbers.h"
#include "game/Core/Rewards/NotificationRewards.h"
#include "game/Core/Services/PushNotificationSubsystem.h"

namespace tindlewick::mainmenu {

COMPONENT(MainMenuProfilePlate, Component)
COMPONENT(StatusbarController, Component)
COMPONENT(MainMenuController, Component)

void MainMenuProfilePlate::Init() {
    auto& profile = _profileSubsystem->profile();
    if (_userNameText) _userNameText->setText(profile.userName);
    if (auto appearance = _ranksConfig->GetAppearance(profile.currentRank); appearance && _rankText)
        _rankText->SetRef(appearance->name);
    // Prestige is written on each call but visible only at Grandmaster.
    if (_prestigeText) {
        SetActiveSafe(&_prestigeText->object(), profile.currentRank == wire::Rank::Grandmaster);
        _prestigeText->setText(culture().format(profile.currentPrestige, "N0"));
    }
    _rankIcon->Init(profile.currentRank);
    _starController->Init(profile.currentRank);
}

// ---- the balances
void StatusbarController::Created() {
    _eventHub->OnProfileRefreshed.add(this, &StatusbarController::Refresh);
    _assetsSubsystem->OnAssetsUpdated.add(this, &StatusbarController::Refresh);
    localization::LocalizationSettings::Instance().OnLocaleChanged.add(
        this, [this](Ref<localization::Locale>) { Refresh(); });    // numbers are written otherwise there
    // All three share one handler, because a single reload brings every energy balance up to date.
    for (auto& countdown : {_staminaCountdown, _cashGameCountdown, _towerTicketCountdown})
        if (countdown) countdown->OnCountdownEnd.add(this, &StatusbarController::HandleCountdownEnd);
    SetActiveSafe(_notifications, bool(_notificationsTemplate));
    for (auto& button : _shopButtons)
        SetActiveSafe(button, ui::UIInstancer::HasMainMenuFunction(MainMenuFunction::Shop));
    Refresh();
}

void StatusbarController::Refresh() {
    auto& profile = _profileSubsystem->profile();
    _tokenBalance->SetText(profile.tokenBalance);
    _premiumBalance->SetText(profile.premiumBalance);
    _runestoneBalance->SetText(profile.runestoneBalance);

    // Production shows locked tokens here, other environments points. The text that results is
    // then searched for a digit from 1 to 9, so "0.00" hides the place and "0.05" keeps it.
    if (_projectConfig->environment() == config::Environment::Production)
        _lockedTokenBalance->SetText(profile.totalLockedTokenBalance());
    else _lockedTokenBalance->TextComponent().setText(ToFixed(profile.pointBalance, 0, 0));
    // What is too little to be written isn't worth a place.
    SetActiveSafe(_pointsOrLockedTokenBalance,
                  _lockedTokenBalance->TextComponent().text().find_first_of("123456789") != std::string::npos);

    using enum assets::EnergyType;
    ShowEnergy(CashGames, _cashGameBalance.get(), _cashGameCountdown.get());
    ShowEnergy(Stamina, _energyBalance.get(), _staminaCountdown.get());
    ShowEnergy(BattleTowerAttempt, _towerTicketBalance.get(), _towerTicketCountdown.get());
}

// Both pointers may be null, as not every label has to exist. Without a next energy the countdown
// is hidden and not started.
void StatusbarController::ShowEnergy(assets::EnergyType type, Text* balance, standing::Countdown* countdown) {
    if (balance) balance->setText(_assetsSubsystem->GetEnergyBalance(type));
    if (!countdown) return;
    auto next = _assetsSubsystem->NextEnergy(type);
    SetActiveSafe(&countdown->object(), next.has_value());
    if (next) countdown->Init(*next);
}

// A countdown tells of its end every second, until the new balance is there.
Task<> StatusbarController::HandleCountdownEnd() {
    // Held until both loads are done, so the repeated end signals of any countdown return here and
    // don't start more requests.
    auto reloading = _reloading.take();
    if (!reloading) co_return;
    co_await _assetsSubsystem->LoadData(false);
    co_await _profileSubsystem->RefreshProfile();
}
Task<> StatusbarController::OpenShopAt(std::string tab) {
    auto& instancer = *ui::UIInstancer::Instance();
    // The function that is open now travels along by name as "originalFunction"; it is read before
    // the shop is spawned.
    return instancer.SpawnMainMenuFunction(
        MainMenuFunction::Shop,
        {{"tab", tab}, {"originalFunction", std::string(nameOf(instancer.GetCurrentMainMenuFunction()))}});
}
void StatusbarController::OpenSettings() {
    Instantiate(*_settingsTemplate, &ui::UIInstancer::Instance()->TopLevelCanvas()->object());
}
void StatusbarController::OpenNotifications() {
    // Needs the template to be set; Created hides the _notifications object as long as it isn't.
    Instantiate(*_notificationsTemplate, &ui::UIInstancer::Instance()->TopLevelCanvas()->object());
}

// ---- the hub
void MainMenuController::Created() {
    _eventHub->OnProfileRefreshed.add(this, &MainMenuController::HandleProfileRefreshed);
    // Storing is all that happens here. No popup opens until OpenUnclaimedItems has its turn.
    _eventHub->OnClaimableItems.add(this, [this](const auto& items) { _claimableItems = items; });
    if (auto* levels = scenes::LevelController::Instance())
        levels->OnHideLoadingScreen.add(this, &MainMenuController::HandleHideLoadingScreen);
}
Task<> MainMenuController::HandleProfileRefreshed() {
    // The plate needs only the profile, so it is drawn before the wait for the army data.
    _profilePlate->Init();
    co_await _armorySubsystem->LoadData(wire::ArmoryType::Ranked);    // another rank allows another army
}

// One after the other, so that the player meets at most one at a time.
Task<> MainMenuController::HandleHideLoadingScreen(std::optional<scenes::Level> level) {
    co_await scope.join();
    // An empty level differs from MainMenu too, so it also ends here.
    if (level != scenes::Level::MainMenu) co_return;
    // The comma saves first, so that the fault asked for is the one left by this very attempt.
    if (auto& prefs = Application::current().prefs(); prefs.save(), !prefs.fault().empty())
        ui::UIInstancer::Instance()->SpawnErrorMessage(localization::translated("Notices/NotKept")).forget();
    // Not awaited, unlike the steps below: a pending payment doesn't hold up the popups.
    _purchaseSubsystem->ShowCurrentPendingPayment().forget();
    co_await OpenUnclaimedItems();
    co_await OpenClaimSeasonRewards();
    co_await ShowLootDrop();
    co_await RequestReviewAfterRankUp();
    co_await notifications::PushNotificationSubsystem::RequestPermission();
    _achievementsSubsystem->CloseNotificationQueue(true);
}

// What can't be shown yet waits.
Task<> MainMenuController::Offer(player::PopupType type) {
    // Without a popup this returns at once, and the sequence goes on with its next step.
    if (auto popup = co_await ui::UIInstancer::Instance()->SpawnImplodePopup(type)) co_await popup->Show();
}

Task<> MainMenuController::OpenUnclaimedItems() {
    BigInteger waiting;
    // The chest version decides which part of the response counts: either the one nft number, or
    // the sum of all sft balances, so 2 and 3 make 5.
    if (_configSubsystem->server().chestVersion == wire::ChestVersion::NFT) waiting = _claimableItems.nft;
    else
        for (auto& balance : _claimableItems.sft) waiting += balance.balance;
    if (waiting > BigInteger()) co_await Offer(player::PopupType::UnclaimedItems);
}

Task<> MainMenuController::OpenClaimSeasonRewards() {
    auto& rewards = _profileSubsystem->profile().unclaimedSeasonRewards;
    if (rewards.gems > 0 || !rewards.chests.empty()) co_await Offer(player::PopupType::UnclaimedSeasonRewards);
}

Task<> MainMenuController::ShowLootDrop() {
    // Taken by value, because the subsystem's own is emptied before the rewards are shown.
    // Emptying it ahead of the awaiting means that another run in the meantime finds nothing.
    const auto drops = _matchSubsystem->lastLootDrops();
    if (!drops) co_return;
    _matchSubsystem->SetLootDrop({});    // it is never shown twice
    if (auto found = rewards::NotificationRewards::From(*drops, *_itemSubsystem))
        co_await player::playerMessages().ShowRewards(*found);
}

Task<> MainMenuController::RequestReviewAfterRankUp() {
    // The flag is cleared whatever the stars say, so each win is weighed once. A win with two
    // stars asks for nothing, one with three does.
    bool hasWon = std::exchange(_matchSubsystem->matchWon, false);
    if (hasWon && _profileSubsystem->profile().rankingStars > 2) co_await _storesSubsystem->RequestReview();
}

}
