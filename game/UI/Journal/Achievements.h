#pragma once

#include "engine/scene/Catalog.h"
#include "engine/widgets/ScrollView.h"
#include "game/Core/Achievements/AchievementsSubsystem.h"
#include "game/Kit/Items/RewardController.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Popups/Popup.h"
#include "game/Kit/PreviewProgressBar.h"
#include "game/Kit/TabController.h"

namespace tindlewick::journal {

using achievements::Achievement, achievements::AchievementCategory, achievements::AchievementProgressNotification;

std::string FormatProgress(int progress);    ///< "999", "1.5K", "2M"

/// One achievement: its words, its reward, and how far it has come. Where it is a button, a press claims it, or shows
/// all steps of its kind.
class AchievementController : public Component {
public:
    void Init(const Achievement& achievement, const AchievementProgressNotification* notification = nullptr);
    const Achievement& achievement() const { return _achievement; }
    Task<> AddProgress(int oldScore, int newScore);
    Task<> OpenPopup();

private:
    void ShowTexts(bool isHidden);
    void ShowState(bool isClaimable, bool isCompleted);
    void ShowProgress(float progress);

    Asset<achievements::AchievementsSubsystem> _achievementsSubsystem;
    Asset<appearances::QuestConfig> _questConfig;
    Ref<Image> _picture;
    Ref<Text> _title, _description, _stepsText;
    Maybe<loading::Loadable> _button;
    Ref<items::RewardController> _rewardController;
    Ref<SceneObject> _claimableContainer, _completedContainer, _openContainer;
    Ref<kit::PreviewProgressBar> _progressSlider;
    Ref<Text> _progressText;
    Maybe<Text> _achievedText, _achievedPercentageText;
    Ref<SceneObject> _backgroundToggle;                // the plate of what can be claimed
    Maybe<OpacityGroup> _completedToggleBackground;    // flashes when it is reached
    FIELDS(_achievementsSubsystem, _questConfig, _picture, _title, _description, _stepsText, _button, _rewardController,
           _claimableContainer, _completedContainer, _openContainer, _progressSlider, _progressText, _achievedText,
           _achievedPercentageText, _backgroundToggle, _completedToggleBackground)
    OPERATIONS(OpenPopup)

    Achievement _achievement;
    Busy _working;
};

/// How much of a category is claimed.
class AchievementCategoryController : public Component {
public:
    void Init(AchievementCategory category);

private:
    Asset<achievements::AchievementsSubsystem> _achievementsSubsystem;
    Ref<Text> _categoryNameText, _completionPercentageText;
    Ref<kit::PreviewProgressBar> _progressionSlider;
    FIELDS(_achievementsSubsystem, _categoryNameText, _completionPercentageText, _progressionSlider)
};

class AchievementTabsController : public kit::TabController<AchievementCategory> {
public:
    void ChangeTo(AchievementCategory category) override {
        MoveToKeyTransform(category);
        FireChangeKey(category);
    }
};

/// The page: the achievements of one category, of each kind the step that comes next.
class AchievementsController : public Component {
private:
    Task<> Start() override;
    void Enabled() override;
    void Init();
    std::vector<Achievement> NextSteps();
    Task<> ClaimAll();

    Asset<achievements::AchievementsSubsystem> _achievementsSubsystem;
    Ref<AchievementTabsController> _tabsController;
    Map<AchievementCategory, Ref<AchievementCategoryController>> _categories;
    Map<AchievementCategory, Ref<SceneObject>> _achievementNotifs;
    Asset<SceneObject> _achievementPrefab;
    Ref<SceneObject> _achievementsContainer;
    Ref<ScrollView> _list;
    Ref<SceneObject> _claimAll;    // where there is more than one
    FIELDS(_achievementsSubsystem, _tabsController, _categories, _achievementNotifs, _achievementPrefab,
           _achievementsContainer, _list, _claimAll)
    OPERATIONS(ClaimAll)

    std::vector<Ref<AchievementController>> _rows;
    std::vector<achievements::AchievementGroup> _kinds;    // in the order in which they stand
    std::optional<AchievementCategory> _shown;
    Busy _claiming;
};

/// All steps of one kind, one after the other.
class AchievementPopupController : public Component {
public:
    void Init(const Achievement& achievement, std::vector<Achievement> groupAchievements);
    void Next() { Show(_currentIndex + 1); }
    void Previous() { Show(_currentIndex - 1); }

private:
    void Show(int index);
    Ref<AchievementController> _achievementController;
    Ref<Button> _leftButton, _rightButton;
    FIELDS(_achievementController, _leftButton, _rightButton)
    OPERATIONS(Next, Previous)

    std::vector<Achievement> _achievements;
    int _currentIndex = 0;
};

/// A toast about progress: it slides in, its bar runs, and it fades.
class AchievementNotification : public Component {
public:
    Task<> Run(Achievement achievement, AchievementProgressNotification notification);

private:
    Ref<AchievementController> _achievementController;
    Ref<Rect> _rectTransform;
    Ref<OpacityGroup> _canvasGroup;
    FIELDS(_achievementController, _rectTransform, _canvasGroup)
};

/// Shows progress above whatever screen is open, few toasts at a time, one below the other.
class AchievementDisplay : public Component {
private:
    void Created() override;
    Task<> HandleAchievementProgress(Achievement achievement, AchievementProgressNotification notification);
    Task<> ShowWaiting();

    Asset<achievements::AchievementsSubsystem> _achievementsSubsystem;
    Asset<SceneObject> _column;    // on which they stand
    AssetReference<AchievementNotification> _achievementPrefab;
    int _mostAtOnce = 3;
    FIELDS(_achievementsSubsystem, _column, _achievementPrefab, _mostAtOnce)

    struct Waiting {
        Achievement achievement;
        AchievementProgressNotification notification;
    };
    std::vector<Waiting> _waiting;
    Ref<SceneObject> _toasts;
    int _shown = 0;
};

}
