#pragma once

#include "game/Core/VIP/VIPSubsystem.h"
#include "game/Kit/Items/RewardController.h"
#include "game/Kit/Standing/Countdown.h"
#include "game/UI/Journal/ProgressElement.h"
#include "game/UI/Quests/QuestController.h"

namespace tindlewick::journal {

using quests::Quest, quests::QuestInterval;

/// The quests of an interval as they are listed: a few of them, and the one that counts them.
struct ListedQuests {
    std::vector<Quest> quests;
    std::optional<Quest> topLevelQuest;
    int completed() const { return int(std::ranges::count_if(quests, &Quest::completed)); }
};

/// Below the cards: how many of the quests are completed, a candle for each, and what all of them together bring.
class RecurringQuestsProgressController : public Component {
public:
    void Init(ListedQuests listed, QuestInterval interval);
    Task<> Claim();

private:
    void Show();
    void ShowMarkers(bool isAnother);

    Asset<vip::VIPSubsystem> _vipSubsystem;
    Asset<quests::QuestSubsystem> _questSubsystem;
    Asset<config::QuestLocalizationConfig> _questLocalizationConfig;
    Ref<Text> _title, _description, _progressText;
    Ref<loading::Loadable> _claimButton;
    std::vector<Ref<ProgressElement>> _progressElements;
    Maybe<SceneObject> _notificationBadge;
    Ref<SceneObject> _checkIcon, _claimableToggle;    // the second is there while all of it can be claimed
    Ref<items::RewardBox> _rewardBox;
    FIELDS(_vipSubsystem, _questSubsystem, _questLocalizationConfig, _title, _description, _progressText, _claimButton,
           _progressElements, _notificationBadge, _checkIcon, _claimableToggle, _rewardBox)
    OPERATIONS(Claim)

    QuestInterval _interval{};
    ListedQuests _listed;
    Busy _claiming;
};

/// The quests of today or of this week.
class RecurringQuestsController : public Component {
private:
    Task<> Start() override;
    void Enabled() override;
    void HandleQuestLoaded();
    ListedQuests Listed() const;

    Asset<quests::QuestSubsystem> _questSubsystem;
    Ref<quests::QuestsTabController> _tabController;
    std::vector<Ref<quests::QuestController>> _questControllers;
    Ref<RecurringQuestsProgressController> _progressController;
    Map<QuestInterval, Ref<SceneObject>> _notificationBadges;
    Ref<standing::Countdown> _refreshCountdown;
    Ref<SceneObject> _refresh, _noQuests;
    float _cardDelay = 0.03f;    // seconds between two
    FIELDS(_questSubsystem, _tabController, _questControllers, _progressController, _notificationBadges,
           _refreshCountdown, _refresh, _noQuests, _cardDelay)
};

}
