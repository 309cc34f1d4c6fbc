/*
 * Runs the screen on which a game mode is chosen, the cards of the single modes, and the search
 * for a practice match. The selection screen changes the place behind the cards and opens or
 * leaves modes, with _leaving held so that only one such change runs at a time. The cards fill
 * themselves from the profile and the subsystems when they start. PracticeSearch tells its
 * searches apart by a running number, so that an answer that comes too late is cancelled and not
 * kept.
 */
#include "game/UI/MainMenu/GameModes.h"

#include "game/Core/Player/Analytics.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::mainmenu {

COMPONENT(LessonsTaken, Component)
COMPONENT(ModeScreen, Component)
COMPONENT(GameModeSelectionController, Component)
COMPONENT(ModeOverview, Component)
COMPONENT(RankedOverviewController, ModeOverview)
COMPONENT(BattleTowerOverviewController, ModeOverview)
COMPONENT(PracticeMatchOverviewController, ModeOverview)
COMPONENT(TutorialOverviewController, ModeOverview)

bool KnowsHowToPlay(const profile::Profile& profile) {
    // One finished match is enough, even if the tutorial's completion was never claimed.
    return profile.claimedTutorialCompletion || profile.matchesPlayed > 0;
}

void StartTutorialMatch(match::MatchSubsystem& matches) {
    auto& prefs = library().single<profile::ProfileSubsystem>().prefs();
    // Neither write is waited for, so the match starts without regard to when they are done.
    prefs.SetBool(profile::TUTORIAL_OPENED_PREFS_KEY, true).forget();
    prefs.SetBool(profile::TUTORIAL_DECLINED_PREFS_KEY, false).forget();
    matches.NewTutorialMatch();
    scenes::LevelController::Instance()->Load(scenes::Level::TrainingGrounds, true);
}

// ---- practice
Task<> PracticeSearch::Begin() {
    constexpr int longest = 10'000;
    // An earlier search must be gone first. If it can't be ended because its match begins, no new
    // one starts.
    if (!co_await End()) co_return;
    const int search = ++_searches;
    auto ticket = co_await matches().StartTrainingMatch();
    // End raises the number too. If this search is 2 and End runs while the ticket is on its way,
    // the number is 3, and the ticket is cancelled here because End had none to cancel.
    if (search != _searches) {    // ended meanwhile
        co_await matches().CancelSearch(ticket);
        co_return;
    }
    _ticket = ticket;
    auto& server = library().single<communication::CommunicationSubsystem>().nakama();
    _waiting.atEnd(
        server.OnDisconnect.add(this, [this](bool) { _ticket.clear(); }));    // with the line it is forgotten
    // Keeps the caller waiting for 10 seconds at most. The ticket isn't cancelled afterwards; it
    // stays for a later End.
    co_await Delay(longest);
}

// True means that no search stands in the way any more, false that a match has been found or the
// cancelling came too late.
Task<bool> PracticeSearch::End() {
    ++_searches;
    _waiting.end();
    // Emptied before the call below, so that a second End during the wait doesn't cancel the same
    // ticket again.
    auto ticket = std::exchange(_ticket, {});
    if (ticket.empty()) co_return true;
    if (matches().match()) co_return false;
    if (co_await matches().CancelSearch(ticket)) co_return true;
    player::playerMessages().ShowToast(localization::translated("MainMenu/MatchBegins"));
    co_return false;
}

// ---- the cards
void GameModeSelectionController::Created() { ui::UIInstancer::Instance()->RegisterView(&object()); }
void GameModeSelectionController::Destroyed() { ui::UIInstancer::Instance()->UnregisterView(&object()); }

Task<> GameModeSelectionController::Start() {
    if (_profileSubsystem->profile().claimedTutorialCompletion) _tutorialCard->setSiblingIndex(100);
    // The counterpart of OpenNoblesRoad, which changes the place when that function opens.
    ui::UIInstancer::Instance()->OnMainMenuFunctionLeft.add(this, [this](MainMenuFunction function) {
        if (function == MainMenuFunction::BattleTower) ShowDefaultPlace();
    });
    _place->setPlace(_defaultBackground);
    _place->Arrive();
    _background->setAlpha(0);
    _background->tweenAlpha(1, 0.15f);
    _fadeInTransition->PrepareTransition();
    OnChoosing(true);
    co_await _fadeOutTransition->StartTransition(false);
}

void GameModeSelectionController::ShowPlaceOf(wire::GameMode mode) {
    // A mode without a background of its own leaves the place as it is.
    if (auto* place = _gameModeBackgrounds.find(mode)) _place->ChangeTo(*place, 0.2f, 0.8f);
}
void GameModeSelectionController::ShowDefaultPlace() { _place->ChangeTo(_defaultBackground, 0, 1); }

void GameModeSelectionController::OpenRanked() { ShowRanked().forget(); }

Task<> GameModeSelectionController::ShowRanked() {
    co_await scope.join();
    // Shared with Leave: while the ranked screen is being opened, closing does nothing, and the
    // other way round.
    auto leaving = _leaving.take();
    if (!leaving) co_return;
    ShowPlaceOf(wire::GameMode::Ranked);
    co_await _fadeOutTransition->StartTransition(true);
    OnChoosing(false);
    auto screen = co_await Instantiate(_rankedModePrefab, &object());
    if (screen) {
        screen->OnFadeOut.add(this, &GameModeSelectionController::ShowDefaultPlace);
        screen->OnFadedOut.add(this, &GameModeSelectionController::HandleRankedModeFadedOut);
    } else {
        ShowDefaultPlace();
        HandleRankedModeFadedOut();
    }
}
void GameModeSelectionController::HandleRankedModeFadedOut() {
    OnChoosing(true);
    _fadeInTransition->StartTransition(false);
}

void GameModeSelectionController::OpenNoblesRoad() {
    ShowPlaceOf(wire::GameMode::BattleTower);
    ui::UIInstancer::Instance()->SpawnMainMenuFunction(MainMenuFunction::BattleTower).forget();
}

void GameModeSelectionController::Close() { Leave().forget(); }
Task<> GameModeSelectionController::Leave() {
    co_await scope.join();
    auto leaving = _leaving.take();
    if (!leaving) co_return;
    OnClosed();
    _fadeOutTransition->StartTransition(true);
    _background->tweenAlpha(0, 0.15f);
    // As long as the background's fade of 0.15 seconds, so change both together. Destroying the
    // object earlier would cut the fade short.
    co_await Delay(150);
    Destroy(&object());
}

// ---- one of them
void ModeOverview::Created() {
    // Decided once, at creation: a mode that is switched on or off later doesn't change its card.
    SetActiveSafe(_container, IsEnabled());
    SetActiveSafe(_disabledContainer, !IsEnabled());
    if (_picture && !IsEnabled()) _picture->Activate();
}

Task<> RankedOverviewController::Start() {
    auto& profile = _profileSubsystem->profile();
    _rankIcon->Init(profile.currentRank);
    _rankStarController->Init(profile.currentRank);
    if (auto appearance = _ranksConfig->GetAppearance(profile.currentRank)) _rankName->SetRef(appearance->name);
    _eventHub->OnProfileRefreshed.add(this, &RankedOverviewController::HandleProfileRefreshed);
    // Only the balances follow later refreshes. The rank above is set once and stays until the
    // card is made again.
    HandleProfileRefreshed();
    co_return;
}
void RankedOverviewController::HandleProfileRefreshed() {
    _cashGameBalance->setText(_assetsSubsystem->GetEnergyBalance(assets::EnergyType::CashGames));
    _energyBalance->setText(_assetsSubsystem->GetEnergyBalance(assets::EnergyType::Stamina));
}

Task<> BattleTowerOverviewController::Start() {
    // There may be no tower profile yet; the rank then keeps the look it has in the scene.
    if (auto& tower = _battleTowerSubsystem->Profile()) _rankController->Init(tower->rank, tower->subRank, true);
    _ticketBalance->setText(_assetsSubsystem->GetEnergyBalance(assets::EnergyType::BattleTowerAttempt));
    co_return;
}

Task<> PracticeMatchOverviewController::StartPracticeMatch() {
    co_await scope.join();    // the match takes the hub's place before the waiting ends
    // Checked before the search, so that pressing again during one's own practice search does
    // nothing instead of opening the popup.
    if (_buttonLoadable->isLoading()) co_return;
    if (_matchSubsystem->isSearching()) {
        co_await player::playerMessages().ShowPopup(player::PopupType::SearchingMatch);
        co_return;
    }
    if (_armorySubsystem->HasErrors(wire::ArmoryType::Ranked)) {
        _armorySubsystem->SetMode(wire::ArmoryType::Ranked);    // that the popup leads to
        co_await ui::UIInstancer::Instance()->ShowPopup(player::PopupType::InvalidArmory);
        co_return;
    }
    _buttonLoadable->StartLoad(false);
    std::exception_ptr failure;
    try {
        // The button stays loading as long as Begin runs, and is freed after a failure as well.
        co_await _search->Begin();
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) player::playerMessages().ShowErrorMessage(failure);
    _buttonLoadable->EndLoad(false, true);
}

Task<> TutorialOverviewController::Start() {
    const bool isCompleted = _profileSubsystem->profile().claimedTutorialCompletion;
    SetActiveSafe(_checkImage, isCompleted);
    if (isCompleted) _rewardGrayScaleApplier->Activate();
    co_return;
}
Task<> TutorialOverviewController::StartTutorial() {
    co_await scope.join();
    if (_matchSubsystem->isSearching()) {
        co_await player::playerMessages().ShowPopup(player::PopupType::SearchingMatch);
        co_return;
    }
    if (_buttonLoadable->isLoading()) co_return;
    // No EndLoad follows, since StartTutorialMatch goes on to load another level. Until then the
    // loading state turns away a second press.
    _buttonLoadable->StartLoad(false);
    analytics::LogEvent("tutorial_started");
    StartTutorialMatch(*_matchSubsystem);
}

}
