#include "game/UI/MainMenu/MainMenuController.h"

#include "engine/base/Numbers.h"
#include "game/Core/Services/PushNotificationSubsystem.h"

namespace tindlewick::mainmenu {

COMPONENT(MainMenuProfilePlate, Component)
COMPONENT(StatusbarController, Component)
COMPONENT(MainMenuController, Component)

void MainMenuProfilePlate::Init() {
    auto& profile = _profileSubsystem->profile();
    if (_userNameText) _userNameText->setText(profile.userName);
    if (auto appearance = _ranksConfig->GetAppearance(profile.currentRank); appearance && _rankText)
        _rankText->setText(appearance->name);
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
    for (auto& countdown : {_staminaCountdown, _cashGameCountdown, _towerTicketCountdown})
        if (countdown) countdown->OnCountdownEnd.add(this, &StatusbarController::HandleCountdownEnd);
    Refresh();
}

void StatusbarController::Refresh() {
    auto& profile = _profileSubsystem->profile();
    _tokenBalance->SetText(profile.tokenBalance);
    _premiumBalance->SetText(profile.premiumBalance);
    _runestoneBalance->SetText(profile.runestoneBalance);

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

void StatusbarController::ShowEnergy(assets::EnergyType type, Text* balance, standing::Countdown* countdown) {
    if (balance) balance->setText(_assetsSubsystem->GetEnergyBalance(type));
    if (!countdown) return;
    auto next = _assetsSubsystem->NextEnergy(type);
    SetActiveSafe(&countdown->object(), next.has_value());
    if (next) countdown->Init(*next);
}

// A countdown tells of its end every second, until the new balance is there.
Task<> StatusbarController::HandleCountdownEnd() {
    auto reloading = _reloading.take();
    if (!reloading) co_return;
    co_await _assetsSubsystem->LoadData(false);
    co_await _profileSubsystem->RefreshProfile();
}
void StatusbarController::OpenSettings() {
    Instantiate(*_settingsTemplate, &ui::UIInstancer::Instance()->TopLevelCanvas()->object());
}

// ---- the hub
void MainMenuController::Created() {
    _eventHub->OnProfileRefreshed.add(this, &MainMenuController::HandleProfileRefreshed);
    if (auto* levels = scenes::LevelController::Instance())
        levels->OnHideLoadingScreen.add(this, &MainMenuController::HandleHideLoadingScreen);
}
Task<> MainMenuController::HandleProfileRefreshed() {
    _profilePlate->Init();
    co_await _armorySubsystem->LoadData(wire::ArmoryType::Ranked);    // another rank allows another army
}

// One question after the other, so that the player meets at most one at a time.
Task<> MainMenuController::HandleHideLoadingScreen(std::optional<scenes::Level> level) {
    if (level != scenes::Level::MainMenu) co_return;
    co_await RequestReviewAfterRankUp();
    co_await notifications::PushNotificationSubsystem::RequestPermission();
}

Task<> MainMenuController::RequestReviewAfterRankUp() {
    bool hasWon = std::exchange(_matchSubsystem->matchWon, false);
    if (hasWon && _profileSubsystem->profile().rankingStars > 2) co_await _storesSubsystem->RequestReview();
}

}
