#include "game/UI/MainMenu/MainMenuController.h"

#include "game/Core/Player/MatchEntry.h"
#include "game/UI/Spawner/UIInstancer.h"

namespace tindlewick::mainmenu {

COMPONENT(MainMenuProfilePlate, Component)
COMPONENT(StatusbarController, Component)
COMPONENT(MainMenuController, Component)
COMPONENT(SearchMatchController, Component)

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
    Refresh();
}
void StatusbarController::Refresh() {
    auto& profile = _profileSubsystem->profile();
    _tokenBalance->SetText(profile.tokenBalance);
    _premiumBalance->SetText(profile.premiumBalance);
    _runestoneBalance->SetText(profile.runestoneBalance);
}
void StatusbarController::OpenSettings() {
    Instantiate(*_settingsTemplate, &ui::UIInstancer::Instance()->TopLevelCanvas()->object());
}

// ---- the hub
void MainMenuController::Created() {
    _eventHub->OnProfileRefreshed.add(this, &MainMenuController::HandleProfileRefreshed);
}
void MainMenuController::HandleProfileRefreshed() { _profilePlate->Init(); }

// ---- the search
Task<> SearchMatchController::Start() {
    ShowState();
    co_return;
}

void SearchMatchController::StartSearch() { player::matchEntry().StartSearch(); }
void SearchMatchController::CancelSearch() { player::matchEntry().CancelSearch(); }
void SearchMatchController::StartTraining() { player::matchEntry().StartTraining(); }

void SearchMatchController::Update() {
    if (player::matchEntry().isSearching() != _isSearching) ShowState();
    if (int seconds = int(player::matchEntry().searchSeconds()); _isSearching && seconds != _shownSeconds) {
        _shownSeconds = seconds;
        _timer->setText(fmt::format("{:02}:{:02}", seconds / 60, seconds % 60));
    }
}

void SearchMatchController::ShowState() {
    _isSearching = player::matchEntry().isSearching();
    SetActiveSafe(_searchButton, !_isSearching);
    SetActiveSafe(_cancelSearchButton, _isSearching);
    SetActiveSafe(_searchPlate, _isSearching);
}

}
