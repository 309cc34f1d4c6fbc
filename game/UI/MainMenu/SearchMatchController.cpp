#include "game/UI/MainMenu/SearchMatchController.h"

#include "game/UI/Spawner/UIInstancer.h"

namespace tindlewick::mainmenu {

COMPONENT(SearchMatchController, Component)
COMPONENT(StartTrainingPopup, Component)
COMPONENT(SurrenderPopupController, Component)

static constexpr auto stamina = assets::EnergyType::Stamina;

void SearchMatchController::Created() {
    _matchSubsystem->OnSearchTick.add(this, &SearchMatchController::HandleSearchTick);
    // A search that somebody else begins or ends shows here too: after a reconnect, or when it can't be placed.
    _matchSubsystem->OnSearchStarted.add(this, &SearchMatchController::ShowButtons);
    _matchSubsystem->OnSearchCancelled.add(this, &SearchMatchController::ShowButtons);
}

Task<> SearchMatchController::Start() {
    _timerCanvas->setAlpha(0);
    ShowButtons();
    ShowCost();
    _assetsSubsystem->OnAssetsUpdated.add(this, &SearchMatchController::ShowCost);
    co_return;
}

void SearchMatchController::ShowCost() {
    _costText->setText(std::to_string(_assetsSubsystem->GetEnergyCost(stamina, "ranked")));
}

void SearchMatchController::ShowButtons() {
    SetActiveSafe(&_searchButton->object(), !_matchSubsystem->isSearching());
    SetActiveSafe(&_cancelSearchButton->object(), _matchSubsystem->isSearching());
    if (!_matchSubsystem->isSearching()) _timerCanvas->tweenAlpha(0, _timerFadeAnimation.duration);
}

void SearchMatchController::HandleSearchTick(float seconds) {
    _timerCanvas->setAlpha(1);
    _timer->setText(fmt::format("{:02}:{:02}", int(seconds) / 60, int(seconds) % 60));
}

Task<> SearchMatchController::StartSearch() {
    if (_assetsSubsystem->GetEnergyBalanceNumeric(stamina) < _assetsSubsystem->GetEnergyCost(stamina, "ranked")) {
        co_await ui::UIInstancer::Instance()->ShowPopup(player::PopupType::AddEnergy);
        co_return;
    }
    _searchButton->setInteractable(false);
    std::exception_ptr failure;
    try {
        co_await SearchWithValidArmy();
    } catch (const std::exception&) { failure = std::current_exception(); }
    _searchButton->setInteractable(true);
    if (failure) player::playerMessages().ShowErrorMessage(failure);
    if (_matchSubsystem->isSearching()) {
        _timer->setText("00:00");
        _timerCanvas->tweenAlpha(1, _timerFadeAnimation.duration).ease(_timerFadeAnimation.easing);
    }
    ShowButtons();
}

Task<> SearchMatchController::SearchWithValidArmy() {
    co_await _armorySubsystem->LoadData(wire::ArmoryType::Ranked);
    if (_armorySubsystem->HasErrors(wire::ArmoryType::Ranked))
        co_await ui::UIInstancer::Instance()->ShowPopup(player::PopupType::InvalidArmory);
    else co_await _matchSubsystem->StartSearch();
}

Task<> SearchMatchController::CancelSearch() {
    _cancelSearchButton->setInteractable(false);
    const bool isCancelled = co_await _matchSubsystem->CancelSearch();
    if (!isCancelled)
        co_await ui::UIInstancer::Instance()->SpawnErrorMessage(_unableToCancelSearchErrorMessage.GetValue());
    ShowButtons();
    _cancelSearchButton->setInteractable(true);
}

Task<> StartTrainingPopup::StartPracticeMatch() {
    if (_matchSubsystem->isSearching()) {
        co_await ui::UIInstancer::Instance()->ShowPopup(player::PopupType::SearchingMatch);
        co_return;
    }
    constexpr int longest = 10'000;    // until the server should have found a match
    _canvasGroup->setInteractable(false);
    _practiceLoadable->StartLoad(false);
    std::exception_ptr failure;
    try {
        co_await _matchSubsystem->StartTrainingMatch();
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) player::playerMessages().ShowErrorMessage(failure);
    else co_await Delay(longest);
    _practiceLoadable->EndLoad(false, true);
    _canvasGroup->setInteractable(true);
}

// ---- giving up
Task<> SurrenderPopupController::Start() {
    Init(_communicationSubsystem->GetServerTimeCached(), _profileSubsystem->profile().surrenderCooldown);
    co_return;
}

void SurrenderPopupController::Init(UtcTime now, std::optional<UtcTime> nextSurrenderTime) {
    if (!nextSurrenderTime || *nextSurrenderTime <= now) return;
    _bodyText->SetRef(_localizedSurrenderInCooldownText);
    _surrenderButton->setInteractable(false);
    _surrenderText = _surrenderButtonText->string();
    _countdown = std::chrono::ceil<std::chrono::seconds>(*nextSurrenderTime - now);
    ShowCountdown();
}

void SurrenderPopupController::ShowCountdown() {
    if (_countdown.count() > 0)
        return _surrenderButtonText->setText(
            fmt::format("{:02}:{:02}", _countdown.count() / 60, _countdown.count() % 60));
    _surrenderButtonText->SetRef(_surrenderText);
    _surrenderButton->setInteractable(true);
}

void SurrenderPopupController::Update() {
    if (_countdown.count() <= 0) return;
    _timer += Application::current().deltaTime();
    if (_timer < 1) return;
    _timer = 0;
    --_countdown;
    ShowCountdown();
}

}
