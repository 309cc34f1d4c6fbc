#include "game/UI/MainMenu/MainMenuController.h"

#include "game/Core/Services/PushNotificationSubsystem.h"

namespace tindlewick::mainmenu {

COMPONENT(MainMenuProfilePlate, Component)
COMPONENT(StatusbarController, Component)
COMPONENT(CommanderPreview, Component)
COMPONENT(MainMenuController, Component)

void MainMenuProfilePlate::Init() {
    auto& profile = _profileSubsystem->profile();
    if (_userNameText) _userNameText->setText(profile.userName);
    if (auto appearance = _ranksConfig->GetAppearance(profile.currentRank); appearance && _rankText)
        _rankText->setText(appearance->name);
    _rankIcon->Init(profile.currentRank);
    _starController->Init(profile.currentRank);
}

// ---- the balances
void StatusbarController::Created() {
    _eventHub->OnProfileRefreshed.add(this, &StatusbarController::Refresh);
    _assetsSubsystem->OnAssetsUpdated.add(this, &StatusbarController::Refresh);
    localization::LocalizationSettings::Instance().OnLocaleChanged.add(
        this, [this](Ref<localization::Locale>) { Refresh(); });    // numbers are written otherwise there
    _staminaCountdown->OnCountdownEnd.add(this, &StatusbarController::HandleCountdownEnd);
    Refresh();
}
void StatusbarController::Refresh() {
    auto& profile = _profileSubsystem->profile();
    _tokenBalance->SetText(profile.tokenBalance);
    _premiumBalance->SetText(profile.premiumBalance);
    _runestoneBalance->SetText(profile.runestoneBalance);

    using assets::EnergyType;
    _energyBalance->setText(_assetsSubsystem->GetEnergyBalance(EnergyType::Stamina));
    auto next = _assetsSubsystem->NextEnergy(EnergyType::Stamina);
    SetActiveSafe(&_staminaCountdown->object(), next.has_value());
    if (next) _staminaCountdown->Init(*next);
}
Task<> StatusbarController::HandleCountdownEnd() {
    co_await _assetsSubsystem->LoadData(false);
    co_await _profileSubsystem->RefreshProfile();
}
void StatusbarController::OpenSettings() {
    Instantiate(*_settingsTemplate, &ui::UIInstancer::Instance()->TopLevelCanvas()->object());
}

// ---- the commander
namespace {
struct ThePreview {
    Ref<CommanderPreview> instance;
};
}
CommanderPreview* CommanderPreview::Instance() { return Application::current().get<ThePreview>().instance.get(); }

void CommanderPreview::Created() {
    Application::current().get<ThePreview>().instance = this;
    _eventHub->OnProfileRefreshed.add(this, &CommanderPreview::Refresh);
    Refresh();
}
void CommanderPreview::SetCommander(wire::CommanderType type) {
    if (!_commanders.contains(type)) type = _defaultCommanderType;
    for (auto& [each, commander] : _commanders) SetActiveSafe(commander, each == type);
}

// ---- the hub
void MainMenuController::Created() {
    _eventHub->OnProfileRefreshed.add(this, &MainMenuController::HandleProfileRefreshed);
    if (auto* levels = scenes::LevelController::Instance())
        levels->OnHideLoadingScreen.add(this, &MainMenuController::HandleHideLoadingScreen);
}
void MainMenuController::HandleProfileRefreshed() { _profilePlate->Init(); }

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
