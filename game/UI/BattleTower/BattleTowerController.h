/*
 * Declares the tower's screen, its tab bar and the dashboard of the player's own place. The
 * controller owns the flow: it reacts to tabs and to refreshes of the store, and passes the work
 * on to one container for each tab and to the dashboard. Both classes read the same
 * BattleTowerSubsystem, so neither hands the profile to the other. Actions that wait are guarded
 * by Busy members, and redraws that can overlap go through a Latest.
 */
#pragma once

#include "game/Kit/PreviewProgressBar.h"
#include "game/Kit/TabController.h"
#include "game/UI/BattleTower/Challenges.h"
#include "game/UI/BattleTower/Lists.h"
#include "game/UI/BattleTower/SoftLaunch.h"

namespace tindlewick::battletower {

ENUM(BattleTowerTab, std::int32_t, Challenges = 0, Leaderboard, Rewards, History)

class BattleTowerTabController : public kit::TabController<BattleTowerTab> {
public:
    // The transform is moved before the change is fired, so whoever listens runs after the move
    // has been asked for.
    void ChangeTo(BattleTowerTab tab) override {
        MoveToKeyTransform(tab);
        FireChangeKey(tab);
    }
};

/// The player's own place, what it has earned, and the army that holds it.
class BattleTowerPlayerDashboard : public Component {
public:
    Task<> Init();
    // Does nothing without a profile, so the timer may call it before the first load is done.
    void UpdateClaimableRewards();
    Task<> ClaimCrystalRewards();

private:
    // Takes the player's own place, not the one below, which it works out itself.
    void ShowBelow(BattleTowerRank rank, int subRank);
    Task<> Start() override;
    // An event handler has nobody to await the task, so it is let go here.
    void InitAsync() { Init().forget(); }

    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<BattleTowerSubsystem> _battleTowerSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Ref<BattleTowerPortrait> _portrait;
    Ref<BattleTowerStats> _battleTowerStats;
    Ref<SceneObject> _ground;              // below the lowest floor of all
    Ref<BattleTowerStats> _storeyBelow;    // else the tower goes on there
    Ref<SceneObject> _notificationBadge, _armoryNotificationBadge;
    Ref<loading::Loadable> _rewardButton;
    Ref<Text> _betterThanText, _playerRewardText;
    Ref<Text> _lostText;    // as long as nothing has happened since somebody took the player's place: who has
    Ref<kit::PreviewProgressBar> _slider;
    FIELDS(_profileSubsystem, _battleTowerSubsystem, _armorySubsystem, _communicationSubsystem, _portrait,
           _battleTowerStats, _ground, _storeyBelow, _notificationBadge, _armoryNotificationBadge, _rewardButton,
           _betterThanText, _playerRewardText, _lostText, _slider)
    OPERATIONS(ClaimCrystalRewards)
    Busy _claiming;
    // Shared by all runs of Init, whoever started them.
    Latest _showing;
};

/// The battle tower: whoever has entered it attacks the armies above, and takes their places.
class BattleTowerController : public Component {
public:
    Task<> Init();
    void Close();
    void OpenInfoPopup();
    // Registers the player first if need be, and opens the army only when the profile then says
    // so.
    Task<> EditArmy();
    // Goes through the challenges' own method, so this button and any other use of it share one
    // guard against a second popup.
    void BuyAttempt() { _challengesContainer->StartAddChallengeTickets().forget(); }
    void HandleBattleTowerTabChanged(BattleTowerTab tab);
    Event<> OnFadeOut, OnFadedOut;    ///< it goes, it is gone

private:
    Task<> Start() override;
    void Enabled() override;
    Task<> AskToRegister();

    Asset<BattleTowerSubsystem> _battleTowerSubsystem;
    Ref<BattleTowerTabController> _battleTowerTabController;
    Ref<BattleTowerChallengesController> _challengesContainer;
    Ref<BattleTowerLeaderboardController> _leaderboardContainer;
    Ref<BattleTowerRewardsController> _rewardsContainer;
    Ref<BattleTowerHistoryController> _battleTowerHistoryController;
    Ref<SceneObject> _functionContainer;
    Ref<BattleTowerPlayerDashboard> _battleTowerPlayerDashboard;
    Ref<BattleTowerSoftLaunchController> _softLaunch;
    FIELDS(_battleTowerSubsystem, _battleTowerTabController, _challengesContainer, _leaderboardContainer,
           _rewardsContainer, _battleTowerHistoryController, _functionContainer, _battleTowerPlayerDashboard,
           _softLaunch)
    OPERATIONS(Close, OpenInfoPopup, EditArmy, BuyAttempt)
    Latest _opening;
    // Three guards, because these may run beside each other: the question in AskToRegister starts
    // EditArmy while it still holds its own. _editing also keeps that question from coming up.
    Busy _asking, _editing, _informing;
};

}
