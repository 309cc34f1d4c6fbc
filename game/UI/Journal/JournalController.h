/*
 * Declares the journal's tabs and the controller that joins them to pages and badges. ChangeTo
 * moves to the tab and fires the change of key, on which JournalController shows the matching
 * page. The badges come from the subsystems and don't depend on the open tab.
 */
#pragma once

#include "game/Core/Achievements/AchievementsSubsystem.h"
#include "game/Core/Rewards/RewardsSubsystem.h"
#include "game/Kit/TabController.h"

namespace tindlewick::journal {

ENUM(JournalTab, std::int32_t, Quests = 0, Achievements, LoginStreaks)

class JournalTabController : public kit::TabController<JournalTab> {
public:
    void ChangeTo(JournalTab tab) override {
        MoveToKeyTransform(tab);
        FireChangeKey(tab);
    }
};

/// Three pages of what can be done for a reward, each with a badge where one waits.
class JournalController : public Component {
private:
    void Created() override;
    Task<> Start() override;
    void Init();
    void HandleKeyChanged(JournalTab key);

    Asset<quests::QuestSubsystem> _questSubsystem;
    Asset<achievements::AchievementsSubsystem> _achievementsSubsystem;
    Asset<rewards::RewardsSubsystem> _rewardsSubsystem;
    Ref<JournalTabController> _journalTabController;
    Ref<SceneObject> _questBadge, _achievementBadge, _dailyLoginBadge;
    // A tab with no entry here leaves all pages hidden when it is chosen.
    Map<JournalTab, Ref<SceneObject>> _journalContentContainer;
    FIELDS(_questSubsystem, _achievementsSubsystem, _rewardsSubsystem, _journalTabController, _questBadge,
           _achievementBadge, _dailyLoginBadge, _journalContentContainer)
};

}
