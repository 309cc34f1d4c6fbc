#pragma once

#include "game/Core/Appearances/RewardsConfig.h"
#include "game/Core/Communication/MessageTexts.h"
#include "game/Kit/Animations.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/PreviewProgressBar.h"
#include "game/Kit/TabController.h"
#include "game/UI/Quests/QuestPointController.h"

namespace tindlewick::quests {

/// Days and weeks, where quests are shown.
class QuestsTabController : public kit::TabController<QuestInterval> {
public:
    void ChangeTo(QuestInterval interval) override {
        MoveToKeyTransform(interval);
        FireChangeKey(interval);
    }
};

/// What a card says of a quest that wasn't claimed yet: how far it has come, or the way to its reward.
class RecurringQuestContainer : public Component {
public:
    void Init(const Quest& quest);

private:
    Ref<SceneObject> _openContainer, _claimableContainer, _claimablePlate;
    Maybe<SceneObject> _notificationBadge;
    Ref<Text> _progressText;    // rich
    Ref<kit::PreviewProgressBar> _progressSlider;
    Ref<Button> _claimableButton;
    FIELDS(_openContainer, _claimableContainer, _claimablePlate, _notificationBadge, _progressText, _progressSlider,
           _claimableButton)
};

/// One quest of a day or week as a card. It is claimed here, or exchanged for another one, once a day and once a week.
class QuestController : public Component {
public:
    /// Another quest than before comes with a turn of the card; none leaves its place empty.
    void Init(std::optional<Quest> quest, float delay = 0);
    const std::optional<Quest>& GetQuest() const { return _quest; }
    Task<> Claim();
    Task<> RerollQuest();
    void Go();    ///< to where this quest is done

private:
    void Created() override;
    Task<> Turn(bool wasShown, float delay);
    void Refresh();

    Asset<QuestSubsystem> _questSubsystem;
    Asset<config::QuestLocalizationConfig> _questLocalizationConfig;
    Asset<appearances::QuestConfig> _questConfig;
    Ref<RecurringQuestContainer> _recurringQuestContainer;
    Ref<SceneObject> _completedContainer;
    Ref<Text> _title, _description, _points;
    Ref<Image> _picture;
    Ref<OpacityGroup> _opacityGroup;
    float _completedAlpha = 0.62f;
    Ref<Button> _closeButtonContainer;    // exchanges the quest
    Ref<loading::Loadable> _claimLoadable;
    kit::AnimationSettingsFloat _showAnimation, _hideAnimation;
    FIELDS(_questSubsystem, _questLocalizationConfig, _questConfig, _recurringQuestContainer, _completedContainer,
           _title, _description, _points, _picture, _opacityGroup, _completedAlpha, _closeButtonContainer,
           _claimLoadable, _showAnimation, _hideAnimation)
    OPERATIONS(Claim, RerollQuest, Go)

    std::optional<Quest> _quest;
    Latest _turn;
    Busy _turning, _working;
};

}
