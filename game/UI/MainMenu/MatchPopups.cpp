/*
 * Runs the popups around a match: starting practice or the lessons, pointing out an army that
 * isn't ready, and giving up. Both starts first turn away a player who is already searching.
 * Practice also checks the ranked army and may hand over to InvalidArmoryPopup, whose answer
 * decides whether the training popup closes too. The surrender popup has to be given its times
 * through Init; from then on Update counts the wait down.
 */
#include "game/UI/MainMenu/MatchPopups.h"

#include "engine/base/Enums.h"
#include "game/Core/Player/Analytics.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::mainmenu {

COMPONENT(StartTrainingPopup, Component)
COMPONENT(InvalidArmoryPopup, Component)
COMPONENT(SurrenderPopupController, Component)

Task<> StartTrainingPopup::StartPracticeMatch() {
    co_await scope.join();    // the match takes the hub's place before the waiting ends
    if (_matchSubsystem->isSearching()) {
        co_await player::playerMessages().ShowPopup(player::PopupType::SearchingMatch);
        co_return;
    }
    if (_armorySubsystem->HasErrors(wire::ArmoryType::Ranked)) {
        // Has to come before the popup, because InvalidArmoryPopup::OpenArmory reads this mode to
        // choose the page it opens.
        _armorySubsystem->SetMode(wire::ArmoryType::Ranked);
        // Yes means that the player went on to the armory, so this popup makes way as well. With
        // another answer it stays open.
        if (co_await ui::UIInstancer::Instance()->ShowPopup(player::PopupType::InvalidArmory)
            == player::PopupResult::Yes)
            find<popups::Popup>()->Cancel();
        co_return;
    }
    _canvasGroup->setInteractable(false);
    _practiceLoadable->StartLoad(false);
    // Kept beyond the catch, so that success and failure share the same way out: the loading ends
    // and the buttons work again.
    std::exception_ptr failure;
    try {
        co_await _search->Begin();
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) player::playerMessages().ShowErrorMessage(failure);
    _practiceLoadable->EndLoad(false, true);
    _canvasGroup->setInteractable(true);
}

Task<> StartTrainingPopup::StartTutorialMatch() {
    co_await scope.join();
    if (_matchSubsystem->isSearching()) {
        co_await player::playerMessages().ShowPopup(player::PopupType::SearchingMatch);
        co_return;
    }
    _canvasGroup->setInteractable(false);
    _tutorialLoadable->StartLoad(false);    // until the lessons take the hub's place
    analytics::LogEvent("tutorial_started");
    // The qualifier is needed: inside this class the bare name would find the member function
    // itself.
    mainmenu::StartTutorialMatch(*_matchSubsystem);
}

void InvalidArmoryPopup::OpenArmory() {
    // This answer is what StartPracticeMatch waits for.
    find<popups::Popup>()->Yes();
    ui::UIInstancer::Instance()
        ->SpawnMainMenuFunction(MainMenuFunction::Armory, {{"mode", std::string(nameOf(_armorySubsystem->GetMode()))}})
        .forget();
}

// ---- giving up
void SurrenderPopupController::Init(UtcTime now, std::optional<UtcTime> nextSurrenderTime, bool includeWarning) {
    using ads::AdType, ads::AdLocation;
    SetActiveSafe(_surrenderWarning, includeWarning);
    SetActiveSafe(_watchAdContainer,
                  includeWarning && _adsSubsystem->CheckAdAvailable(AdType::Rewarded, AdLocation::Surrender));
    // Without a wait still ahead, the button and the body text stay as they are.
    if (!nextSurrenderTime || *nextSurrenderTime <= now) return;
    _bodyText->SetRef(_localizedSurrenderInCooldownText);
    _surrenderButton->setInteractable(false);
    // Must be kept before ShowCountdown writes over it, as it is put back at zero.
    _surrenderText = _surrenderButtonText->string();
    // Rounded up, so that 61.2 seconds start at 01:02 and even half a second still locks the
    // button for one step.
    _countdown = std::chrono::ceil<std::chrono::seconds>(*nextSurrenderTime - now);
    ShowCountdown();
}

Task<> SurrenderPopupController::Surrender() {
    if (_watchAdContainer->isActiveSelf()) {
        co_await _adsSubsystem->ShowAd(ads::AdType::Rewarded, ads::AdLocation::Surrender);
        // Lasts while a match exists and is paused; if the match is gone, the waiting ends too.
        // Only then is the popup answered.
        co_await While([this] { return _matchSubsystem->match() && _matchSubsystem->match()->paused(); });
    }
    find<popups::Popup>()->Yes();
}

void SurrenderPopupController::ShowCountdown() {
    // 95 seconds read 01:35. Minutes aren't carried into hours, so 3600 seconds read 60:00.
    if (_countdown.count() > 0)
        return _surrenderButtonText->setText(
            fmt::format("{:02}:{:02}", _countdown.count() / 60, _countdown.count() % 60));
    _surrenderButtonText->SetRef(_surrenderText);
    _surrenderButton->setInteractable(true);
}

void SurrenderPopupController::Update() {
    // Once zero is reached, Update rests here, so ShowCountdown restores the button a single time.
    if (_countdown.count() <= 0) return;
    _timer += Application::current().deltaTime();
    if (_timer < 1) return;
    _timer = 0;
    --_countdown;
    ShowCountdown();
}

}
