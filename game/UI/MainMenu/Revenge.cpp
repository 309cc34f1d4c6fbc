/*
 * Shows the rival on whom the player may take revenge, and starts the search for him. Init decides
 * whether the tile is there and what it says; it runs again whenever the profile is refreshed or a
 * search starts or is cancelled. Seek leaves the search itself to the hub's SearchMatchController.
 */
#include "game/UI/MainMenu/Revenge.h"

#include "game/Core/Match/LastRival.h"
#include "game/UI/MainMenu/Hub.h"
#include "game/UI/MainMenu/SearchMatchController.h"

namespace tindlewick::mainmenu {

COMPONENT(RevengeController, Component)

void RevengeController::Created() {
    _eventHub->OnProfileRefreshed.add(this, &RevengeController::Init);
    _matchSubsystem->OnSearchStarted.add(this, &RevengeController::Init);
    _matchSubsystem->OnSearchCancelled.add(this, &RevengeController::Init);
    if (auto* levels = scenes::LevelController::Instance())
        levels->OnHideLoadingScreen.add(this, [this](std::optional<scenes::Level> level) {
            // The wish is cleared whichever level appears, so an old one can't start a search on a
            // later visit to the main menu.
            const bool isSought = std::exchange(Application::current().get<match::SoughtRevenge>().isSought, false);
            if (isSought && level == scenes::Level::MainMenu && _profileSubsystem->profile().revenge) Seek();
        });
    Init();
}

void RevengeController::Init() {
    auto& profile = _profileSubsystem->profile();
    SetActiveSafe(&object(), profile.revenge && !profile.surrenderCooldown && !_matchSubsystem->isSearching());
    if (!profile.revenge) return;
    const auto last = match::LastRival::Of(profile.userId);
    // The remembered match counts only if its rival bears the same name; otherwise the closeness
    // of another match would be told of this one.
    const bool isClose = last && last->name == profile.revenge->rival && last->wasClose;
    _outcome->SetSubstitution("{rival}", profile.revenge->rival);
    _outcome->SetRef(isClose ? _hardlyWon : _won);
    _terms->SetRef(profile.revenge->isFree ? _forNothing : _asBefore);
    if (auto look = _commanderConfig->GetAppearance(profile.revenge->commander))
        _face->setSprite(look->GetRandomBattlePreviewImage(standing::Location::Bottom));
}

void RevengeController::Seek() {
    if (auto* hub = findAbove<MainMenuController>()) hub->findBelow<SearchMatchController>()->StartSearch().forget();
}

}
