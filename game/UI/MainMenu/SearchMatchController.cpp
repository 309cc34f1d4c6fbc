/*
 * Starts and cancels the ranked search and keeps the button, timer, cost and cooldown in step with
 * the subsystems. StartSearch turns the button before it has an answer; ShowButtons then sets it
 * by isSearching, whatever the outcome. Two guards divide the work: _asking spans all of
 * StartSearch with its popups, while _starting spans only the loading of the army and the request,
 * which is what CancelSearch waits for.
 */
#include "game/UI/MainMenu/SearchMatchController.h"

#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/MainMenu/GameModes.h"
#include "game/UI/MainMenu/Hub.h"

namespace tindlewick::mainmenu {

COMPONENT(SearchMatchController, Component)
COMPONENT(SearchClock, Component)

static constexpr auto stamina = assets::EnergyType::Stamina;

void SearchMatchController::Created() {
    _matchSubsystem->OnSearchTick.add(this, &SearchMatchController::HandleSearchTick);
    // A search that somebody else begins or ends shows here too: after a reconnect, or when it can't be placed.
    _matchSubsystem->OnSearchStarted.add(this, &SearchMatchController::ShowButtons);
    _matchSubsystem->OnSearchCancelled.add(this, &SearchMatchController::ShowButtons);
}

Task<> SearchMatchController::Start() {
    // The timer stays hidden until the first tick makes it opaque.
    _timerCanvas->setAlpha(0);
    // A search that is already running is shown at once, without the turn that ShowButtons would
    // play.
    _playButton->Init(_matchSubsystem->isSearching());
    ShowCooldown();
    _eventHub->OnProfileRefreshed.add(this, &SearchMatchController::ShowCooldown);
    ShowCost();
    _energyCountdown->OnCountdownEnd.add(this, [this] {    // it may end a second too early
        PlanAction(this, [this] { ShowCost(); }, 1000);
    });
    _assetsSubsystem->OnAssetsUpdated.add(this, &SearchMatchController::ShowCost);
    _eventHub->OnProfileRefreshed.add(this, &SearchMatchController::ShowCost);
    co_return;
}

bool SearchMatchController::isFree() const {
    auto& revenge = _profileSubsystem->profile().revenge;
    return revenge && revenge->isFree;
}

void SearchMatchController::ShowCost() {
    _costText->setText(std::to_string(_assetsSubsystem->GetEnergyCost(stamina, "ranked")));
    // Empty means that the match can be paid for now, or is free; otherwise it holds the time for
    // the countdown.
    const auto enough = isFree() ? std::nullopt : _assetsSubsystem->EnoughEnergyAt(stamina, "ranked");
    // With _costFrom at 1, a player without any match sees no cost; from the first match on he
    // does.
    const bool isPaid = !enough && !isFree() && _profileSubsystem->profile().matchesPlayed >= _costFrom;
    SetActiveSafe(&_costText->findAbove<Image>()->object(), isPaid);
    TellOfEnergy(isPaid);
    SetActiveSafe(_rested, !enough);
    SetActiveSafe(_tired, enough.has_value());
    if (enough) _energyCountdown->Init(*enough);
}

static constexpr auto energyTold = "ENERGY_TOLD";
void SearchMatchController::TellOfEnergy(bool isPaid) {
    auto& profile = _profileSubsystem->profile();
    // With the defaults this can show from 1 to 7 matches played, and not again once the
    // preference is set.
    const bool isNews = isPaid && profile.matchesPlayed < _toldUntil && !profile.revenge    // that stands there
                        && !_matchSubsystem->isSearching() && !_profileSubsystem->prefs().GetBool(energyTold);
    SetActiveSafe(&_energyText->findAbove<Image>()->object(), isNews);
    if (!isNews) return;
    _energyText->SetSubstitution("{cost}", std::to_string(_assetsSubsystem->GetEnergyCost(stamina, "ranked")));
    _energyText->SetSubstitution("{amount}", std::to_string(_assetsSubsystem->GetEnergyBalanceNumeric(stamina)));
    _energyText->Translate();
}

void SearchMatchController::ShowButtons() {
    _playButton->Turn(_matchSubsystem->isSearching()).forget();
    // There is no fade-in here, as HandleSearchTick makes the timer visible.
    if (!_matchSubsystem->isSearching()) _timerCanvas->tweenAlpha(0, _timerFadeAnimation.duration);
}

void SearchMatchController::ShowCooldown() {
    auto cooldown = _profileSubsystem->profile().surrenderCooldown;
    // Compared with the server's time, so a device clock that is wrong doesn't lengthen or shorten
    // the wait.
    const bool isRunning = cooldown && *cooldown > _communicationSubsystem->GetServerTimeCached();
    SetActiveSafe(&_playButton->object(), !isRunning);
    SetActiveSafe(&_disabledPlayButton->object(), isRunning);
    if (isRunning) _disabledPlayButton->Init(*cooldown);
}

void SearchMatchController::HandleSurrenderCoolDownDone() {
    SetActiveSafe(&_playButton->object(), true);
    SetActiveSafe(&_disabledPlayButton->object(), false);
}

// Fractions are cut off and minutes don't roll over into hours: 125.9 gives 02:05, and 3600 gives
// 60:00.
static std::string written(float seconds) { return fmt::format("{:02}:{:02}", int(seconds) / 60, int(seconds) % 60); }
void SearchMatchController::HandleSearchTick(float seconds) {
    _timerCanvas->setAlpha(1);
    _timer->setText(written(seconds));
}
void SearchClock::Created() {
    _matchSubsystem->OnSearchTick.add(this, [this](float seconds) { find<Text>()->setText(written(seconds)); });
}

Task<> SearchMatchController::StartSearch() {
    auto asking = _asking.take();    // also while a popup says why there is no search
    if (!asking) co_return;
    if (auto* hub = findAbove<MainMenuController>(); hub && !KnowsHowToPlay(_profileSubsystem->profile()))
        co_return co_await hub->OpenTutorial();    // a lesson costs nothing, and searches for nobody
    if (!isFree()
        && _assetsSubsystem->GetEnergyBalanceNumeric(stamina) < _assetsSubsystem->GetEnergyCost(stamina, "ranked")) {
        co_await ui::UIInstancer::Instance()->ShowPopup(player::PopupType::AddEnergy);
        co_return;
    }
    // Taken only after the checks above, so CancelSearch never waits for the tutorial or the
    // energy popup.
    auto starting = _starting.take();
    if (!starting) co_return;
    // Whoever presses while the hint is visible has had his chance to read it: it is marked as
    // told and hidden.
    if (_energyText->findAbove<Image>()->object().isActive()) {
        _profileSubsystem->prefs().SetBool(energyTold, true).forget();
        TellOfEnergy(false);
    }
    // Otherwise the time of the last search would stand there until the first tick.
    _timer->setText("00:00");
    _playButton->Turn(true).forget();    // at once; should there be no search, it turns back
    std::exception_ptr failure;
    bool isArmyValid = true;
    try {
        // The army is loaded first, so that HasErrors judges its present state. An army with
        // errors never reaches the match subsystem.
        co_await _armorySubsystem->LoadData(wire::ArmoryType::Ranked);
        isArmyValid = !_armorySubsystem->HasErrors(wire::ArmoryType::Ranked);
        if (isArmyValid) co_await _matchSubsystem->StartSearch();
    } catch (const std::exception&) { failure = std::current_exception(); }
    // Let go before the popup below, which may stay open for long; a waiting CancelSearch can go
    // on.
    starting = nullptr;
    ShowButtons();
    if (failure) player::playerMessages().ShowErrorMessage(failure);
    // After an exception from the load or the request this is still true, so the player sees one
    // message, not the popup for an invalid army as well.
    if (isArmyValid) co_return;
    _armorySubsystem->SetMode(wire::ArmoryType::Ranked);    // that the popup leads to
    co_await ui::UIInstancer::Instance()->ShowPopup(player::PopupType::InvalidArmory);
}

Task<> SearchMatchController::CancelSearch() {
    // Off until the end, so a second press can't send a second cancellation.
    _cancelSearchButton->setInteractable(false);
    // A press may come while the search is still being requested. Only when that has ended does
    // isSearching tell whether there is anything to cancel; if there isn't, this counts as
    // cancelled without a call.
    co_await While([this] { return bool(_starting); }, 0);
    const bool isCancelled = !_matchSubsystem->isSearching() || co_await _matchSubsystem->CancelSearch();
    if (!isCancelled)
        co_await ui::UIInstancer::Instance()->SpawnErrorMessage(_unableToCancelSearchErrorMessage.GetValue());
    ShowButtons();
    _cancelSearchButton->setInteractable(true);
}

}
