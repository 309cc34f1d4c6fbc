#pragma once

#include "game/UI/Quests/QuestController.h"

namespace tindlewick::quests {

/// A quest as a row of the list: how far it has come, its reward to claim, or that it is done. The one that counts all
/// others has a larger row, which also says how long there is time.
class QuestRowController : public Component {
public:
    void Init(const Quest& quest);
    Promise<> Show(bool isAnimated);
    Promise<> Hide();
    Task<> Claim();
    void ToggleEnable(bool value);    ///< while another one is claimed
    Event<> OnQuestClaim, OnQuestClaimed;

private:
    void Created() override { transform().setLocalScale(vec3(0)); }
    void Update() override;
    std::string GetTimeLimitText() const;    // "19h 5m", "2d 3h 4m"
    Promise<> scaleTo(float scale, float seconds);

    Asset<QuestSubsystem> _questSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<config::QuestLocalizationConfig> _questLocalization;
    Asset<appearances::QuestConfig> _questConfig;
    Ref<Text> _questNameText, _questDescriptionText, _rewardsText, _progressText;
    Maybe<Text> _resetText;
    Ref<Image> _questIcon;
    Ref<kit::PreviewProgressBar> _questProgress;
    Ref<SceneObject> _isRunningControls, _isClaimableControls, _isCompletedControls;
    Ref<loading::Loadable> _claimButton;
    Ref<OpacityGroup> _canvasGroup;
    float _closedOpacity = 0.4f, _animationDurationGrow = 0.3f, _animationDurationShrink = 0.5f;
    Ease _animationEase = Ease::Linear;
    FIELDS(_questSubsystem, _communicationSubsystem, _resetText, _questLocalization, _questConfig, _questNameText,
           _questDescriptionText, _rewardsText, _progressText, _questIcon, _questProgress, _isRunningControls,
           _isClaimableControls, _isCompletedControls, _claimButton, _canvasGroup, _closedOpacity,
           _animationDurationGrow, _animationDurationShrink, _animationEase)
    OPERATIONS(Claim)
    Quest _quest;
    std::chrono::minutes _left{-1};
    Busy _claiming;
};

/// All quests of a day, a week, or for ever, each as a row.
class QuestListController : public Component {
private:
    Task<> Start() override;
    Task<> Init(bool animateListItems);
    void ToggleAllClaimableQuests(bool active);
    QuestRowController& Add(const Quest& quest, const SceneObject& source, SceneObject& container);

    Asset<QuestSubsystem> _questSubsystem;
    Ref<QuestsTabController> _tabController;
    Map<QuestInterval, Ref<SceneObject>> _notificationBadges;
    Ref<SceneObject> _questListContainer, _topLevelContainer, _noQuests;
    Ref<SceneObject> _lastingTab;    // only while there are such quests
    Asset<SceneObject> _questPrefab, _topLevelPrefab;
    int _itemSpawnDelay = 35;    // milliseconds
    FIELDS(_questSubsystem, _tabController, _notificationBadges, _questListContainer, _topLevelContainer, _noQuests,
           _lastingTab, _questPrefab, _topLevelPrefab, _itemSpawnDelay)
    std::vector<Ref<QuestRowController>> _rows;
    Latest _building;
    bool _isClaiming = false;
};

}
