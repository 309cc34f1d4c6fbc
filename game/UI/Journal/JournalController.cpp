/*
 * Keeps the journal's badges and visible page up to date. Init asks all three subsystems again
 * whatever event called it, while a change of tab only switches pages.
 */
#include "game/UI/Journal/JournalController.h"

namespace tindlewick::journal {

COMPONENT(kit::TabController<JournalTab>, Component)
COMPONENT(JournalTabController, kit::TabController<JournalTab>)
COMPONENT(JournalController, Component)

void JournalController::Created() {
    _journalTabController->OnKeyChange.add(this, &JournalController::HandleKeyChanged);
    _questSubsystem->OnQuestsLoaded.add(this, &JournalController::Init);
    _achievementsSubsystem->OnAchievementsLoaded.add(this, &JournalController::Init);
    _rewardsSubsystem->OnDailyLoginRewardsClaimed.add(this, &JournalController::Init);
    _rewardsSubsystem->OnLoaded.add(this, &JournalController::Init);
}

Task<> JournalController::Start() {
    // Shows the page of the tab that is already current, without waiting for a change of key.
    HandleKeyChanged(_journalTabController->GetCurrentKey());
    Init();
    return {};
}

void JournalController::Init() {
    SetActiveSafe(_questBadge, _questSubsystem->HasClaimableQuests());
    SetActiveSafe(_achievementBadge, _achievementsSubsystem->HasClaimableAchievements());
    SetActiveSafe(_dailyLoginBadge, _rewardsSubsystem->IsUnclaimed());
}

void JournalController::HandleKeyChanged(JournalTab key) {
    // Every page is set on each change, so the one shown before is hidden in the same pass.
    for (auto& [tab, page] : _journalContentContainer) SetActiveSafe(page, tab == key);
}

}
