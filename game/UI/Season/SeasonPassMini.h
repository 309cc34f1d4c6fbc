#pragma once

#include "engine/widgets/Bar.h"
#include "engine/widgets/Text.h"
#include "game/Core/Season/SeasonSubsystem.h"
#include "game/Kit/Animations.h"
#include "game/Kit/Items/RewardController.h"
#include "game/Kit/Overlays/MainMenuFunctions.h"

namespace tindlewick::seasons {

/// The small panel of the season pass: the level on which the player works, and whether a reward waits. On the hub it
/// is the way into the pass; over a screen it comes for the points that fly into it.
class SeasonPassMiniController : public mainmenu::SeasonPassMini {
public:
    void Init();
    void AddXP(float xp) override;
    Task<> Hide() override;
    void Open();    ///< the season pass itself

private:
    void Created() override;
    Task<> Start() override;
    Task<> HandleXpUpdated();
    void ShowXP(float xp);
    Tween MoveTo(float xp);

    Asset<SeasonSubsystem> _seasonSubsystem;
    Ref<SceneObject> _claimableToggle;    // the plate of a pass in which something waits
    Ref<Bar> _progressSlider;
    Ref<SceneObject> _notificationBadge, _defaultContainer, _claimableContainer, _maxContainer;
    Maybe<Text> _currentLevel;    // names its {level}
    Ref<Text> _progressText;
    Ref<items::RewardController> _nextReward;    // of the level on which the player works
    Maybe<Text> _rewardLevel;                    // names the {level} that brings it
    kit::AnimationSettings _sliderAnimationSetting;
    FIELDS(_seasonSubsystem, _claimableToggle, _progressSlider, _notificationBadge, _defaultContainer,
           _claimableContainer, _maxContainer, _currentLevel, _progressText, _nextReward, _rewardLevel,
           _sliderAnimationSetting)
    OPERATIONS(Open)

    float _xp = 0, _target = 0;    // as it is shown, and where that is going
    int _from = 0, _to = 1;        // of the level
    Latest _moving;
};

/// The time until this season ends, by the server's clock. Around the end there is a while in which nothing is counted.
class SeasonResetTimer : public Component {
public:
    Task<> OnSeasonReset();
    void OnTick();
    bool IsInGracePeriod() const;

private:
    Task<> Start() override;
    void Update() override;
    UtcTime Now() const;

    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Ref<Text> _countdownText;
    float _seasonResetGracePeriod = 5;    // minutes
    LocalizedString _seasonResetGracePeriodText;
    FIELDS(_profileSubsystem, _communicationSubsystem, _countdownText, _seasonResetGracePeriod,
           _seasonResetGracePeriodText)

    float _timer = 0;
    Busy _resetting;
};

}
