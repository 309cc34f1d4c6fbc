/*
 * Fills the ranked screen from the profile, the server configuration and the army, and takes it
 * down again. Start awaits Init before fading in, so the player sees finished values. EditArmy
 * leaves a mark in _editingArmory, which makes Enabled run Init once more on the return. Leave
 * fades out and destroys the object.
 */
#include "game/UI/MainMenu/RankedMode.h"

#include "engine/base/Percent.h"

#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::mainmenu {

COMPONENT(RankedModeController, ModeScreen)

void RankedModeController::Created() {
    _fadeInTransition->PrepareTransition();
    // Keeps the badge right when the army is validated after Init has run.
    _armorySubsystem->OnValidate.add(this, [this] {
        SetActiveSafe(_notificationBadge, !_armorySubsystem->GetMessages(wire::ArmoryType::Ranked).empty());
    });
}

// A failed load is told by the store, and the army that was there stays: nobody is left before an empty screen.
Task<> RankedModeController::Start() {
    co_await scope.join();
    co_await Init();
    co_await _fadeInTransition->StartTransition(false);
}

void RankedModeController::Enabled() {
    // The exchange clears the mark, so one edit causes one refill. On the first enabling it is
    // false, and the filling is left to Start.
    if (std::exchange(_editingArmory, false)) Init().forget();
}

Task<> RankedModeController::Init() {
    co_await scope.join();
    _armorySubsystem->SetMode(wire::ArmoryType::Ranked);
    co_await _armorySubsystem->LoadData(wire::ArmoryType::Ranked);
    auto& profile = _profileSubsystem->profile();
    if (auto commander = _commanderConfig->GetAppearance(profile.commanderType)) {
        _commanderImage->setSprite(commander->portraitSquare);
        _commanderBackgroundImage->setColor(commander->backgroundColor);
    }
    auto& ranks = _configSubsystem->server().rankInformation;
    auto *base = ranks.find(wire::Rank::PeasantI), *own = ranks.find(profile.currentRank);
    // Gold is told relative to the lowest rank looked up here, PeasantI: 10 there and 20 for the
    // player's rank give 2, written as 200 percent. If either entry is missing or the base is
    // zero, it stays at 1, which also avoids a division by zero.
    const float multiplier =
        base && own && base->tokenPercentage > 0 ? own->tokenPercentage / base->tokenPercentage : 1;
    _rankGoldMultiplier->setText(percent(culture().format(std::round(multiplier * 100), "N0")));
    if (auto appearance = _ranksConfig->GetAppearance(profile.currentRank)) _rankText->SetRef(appearance->name);
    _rankIcon->Init(profile.currentRank);
    _rankStarController->Init(profile.currentRank);
    _armoryArmyController->Refresh();
    SetActiveSafe(_notificationBadge, !_armorySubsystem->GetMessages(wire::ArmoryType::Ranked).empty());
    co_await WaitFor::Frames(1);
}

Task<> RankedModeController::EditArmy() {
    if (_editArmyLoadable) _editArmyLoadable->StartLoad(false);
    // Set before the armory opens, because Enabled reads it when this screen comes back.
    _editingArmory = true;
    co_await ui::UIInstancer::Instance()->SpawnMainMenuFunction(MainMenuFunction::Armory);
    if (_editArmyLoadable) _editArmyLoadable->EndLoad(false, true);
}

void RankedModeController::OpenShop() {
    ui::UIInstancer::Instance()->SpawnMainMenuFunction(MainMenuFunction::Shop).forget();
}

void RankedModeController::OpenSeasonRewards() {
    ui::UIInstancer::Instance()->ShowPopup(player::PopupType::SeasonRewards).forget();
}

Task<> RankedModeController::Leave() {
    co_await scope.join();
    auto leaving = _leaving.take();
    // A second call while the first still fades ends here, so the events and the destruction
    // happen once.
    if (!leaving) co_return;
    OnFadeOut();
    co_await _fadeOutTransition->StartTransition(true);
    OnFadedOut();
    Destroy(&object());
}

}
