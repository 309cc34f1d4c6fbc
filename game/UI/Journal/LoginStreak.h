#pragma once

#include "game/Core/Rewards/RewardsSubsystem.h"
#include "game/Kit/Items/RewardController.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Popups/Popup.h"
#include "game/Kit/Standing/Countdown.h"

namespace tindlewick::journal {

using wire::DailyLoginReward;

/// The reward of one day, claimed by a press once its day has come.
class DailyLoginController : public Component {
public:
    void Init(const DailyLoginReward& dailyLoginReward);
    Task<> ClaimReward();

private:
    Asset<rewards::RewardsSubsystem> _rewardsSubsystem;
    Ref<items::RewardController> _rewardController;
    Maybe<SceneObject> _claimableNotificationBadge;
    Ref<loading::Loadable> _loadingContainer;
    Ref<SceneObject> _claimableToggle, _claimLabel;    // the glow of what can be claimed, and the word
    FIELDS(_rewardsSubsystem, _rewardController, _claimableNotificationBadge, _loadingContainer, _claimableToggle,
           _claimLabel)
    OPERATIONS(ClaimReward)

    DailyLoginReward _dailyLoginReward;
    Busy _claiming;
};

/// A day of the streak: still to come, there to claim, claimed, or missed.
class DailyLoginRewardController : public Component {
public:
    void Init(const DailyLoginReward& reward, int streakDay);
    void SetLast(bool isLast);    ///< what the whole streak leads to: wider
    void SetHeight(float height);

private:
    Ref<SceneObject> _missedLabel, _lastPlate;
    Ref<Text> _day;
    Ref<OpacityGroup> _canvasGroup;
    float _futureAlpha = 0.92f;
    FIELDS(_missedLabel, _lastPlate, _day, _canvasGroup, _futureAlpha)
};

/// Beside the popup of the day's reward: a claim answers it, however it ends.
class DailyLoginPopupController : public Component {
    Task<> Start() override;
    Asset<rewards::RewardsSubsystem> _rewardsSubsystem;
    Ref<DailyLoginRewardController> _today;
    FIELDS(_rewardsSubsystem, _today)
};

/// All days of the streak, and the way to catch up on a missed one.
class LoginStreakController : public Component {
public:
    void Init();
    Task<> ClaimLateLogin();

private:
    Task<> Start() override;
    void Enabled() override;
    Asset<rewards::RewardsSubsystem> _rewardsSubsystem;
    Ref<loading::Loadable> _lateLoginButtonLoadable;
    Ref<SceneObject> _lateLogin;
    Ref<Text> _lateLoginCosts, _progressText;
    Ref<SceneObject> _elementContainer;
    Asset<SceneObject> _loginRewardPrefab, _weekPrefab;
    Ref<standing::Countdown> _countdown;
    float _lowest = 160, _highest = 300, _gap = 16;    // of a day: higher screens have larger rewards
    FIELDS(_rewardsSubsystem, _lateLoginButtonLoadable, _lateLogin, _lateLoginCosts, _progressText, _elementContainer,
           _loginRewardPrefab, _weekPrefab, _countdown, _lowest, _highest, _gap)
    OPERATIONS(ClaimLateLogin)

    std::vector<Ref<DailyLoginRewardController>> _rewardControllers;
    Busy _claiming;
};

}
