/*
 * Shows what precedes the opening of the tower: its phases, a countdown, a link to copy, and
 * whether the player has registered. Init draws the state of one moment and has to run again to
 * show a newer one; once the tower is launched it hides this object and shows the tabs instead.
 */
#include "game/UI/BattleTower/SoftLaunch.h"

#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::battletower {

COMPONENT(BattleTowerSoftLaunchPhaseController, Component)
COMPONENT(BattleTowerSoftLaunchController, Component)

static UtcTime At(std::int64_t milliseconds) { return UtcTime(std::chrono::milliseconds(milliseconds)); }

BattleTowerSoftLaunchPhaseState BattleTowerSoftLaunchPhaseController::GetState(UtcTime now, UtcTime start,
                                                                               UtcTime end) {
    using enum BattleTowerSoftLaunchPhaseState;
    // Both ends belong to the phase. As one phase starts at the moment the previous one ends, both
    // are Running at exactly that millisecond.
    return now < start ? Upcoming : now <= end ? Running : Completed;
}

void BattleTowerSoftLaunchPhaseController::Init(UtcTime now) {
    auto& config = _configSubsystem->battleTower();
    const auto launch = At(config.launchStartDate), softEnd = At(config.softLaunchEndDate);
    switch (_phase) {
    case BattleTowerSoftLaunchPhase::Register: _state = GetState(now, At(config.softLaunchStartDate), softEnd); break;
    case BattleTowerSoftLaunchPhase::Preparation: _state = GetState(now, softEnd, launch); break;
    // The config gives no end for this phase, so it counts as Completed after thirty days.
    case BattleTowerSoftLaunchPhase::Live: _state = GetState(now, launch, launch + std::chrono::days(30)); break;
    }
    for (auto& [state, container] : _phaseContainers) SetActiveSafe(container, state == _state);
}

// Subscribes here and not in Init, which runs repeatedly and would add another handler, and so
// another load, each time.
void BattleTowerSoftLaunchController::Created() {
    // The tower opens while somebody waits for it. A countdown ends up to a second early, and begins anew with each
    // answer until the time has come.
    _countdown->OnCountdownEnd.add(
        this, [this] { PlanAction(this, [this] { _battleTowerSubsystem->LoadData(true).forget(); }, 1000); });
}

void BattleTowerSoftLaunchController::Init() {
    const bool isLaunched = _battleTowerSubsystem->IsLaunched();
    SetActiveSafe(&object(), !isLaunched);
    SetActiveSafe(_tabs, isLaunched);
    _armoryButtonText->SetRef(isLaunched ? _armoryButtonOpenText : _armoryButtonLaunchText);
    // Everything above is needed in both states; what follows is on the object just hidden.
    if (isLaunched) return;
    auto& own = _battleTowerSubsystem->Profile();
    _refLink->setText(_profileSubsystem->profile().GetReflink());
    for (auto& phase : _phases) phase->Init(_communicationSubsystem->GetServerTimeCached());
    _countdown->Init(At(_configSubsystem->battleTower().launchStartDate));
    SetActiveSafe(_registeredContainer, own && own->registered);
    // The exact opposite of the line above, so one of the two is shown; without a profile the
    // player counts as unregistered.
    SetActiveSafe(_unregisteredContainer, !own || !own->registered);
}

void BattleTowerSoftLaunchController::CopyReflink() {
    // Copies what the label shows, so Init must have filled it before.
    Application::current().platform().setClipboard(_refLink->text());
    player::playerMessages().ShowToast(_copyReflinkAddressToastText.GetValue());
}

}
