#pragma once

#include "game/Core/Appearances/RewardsConfig.h"
#include "game/Core/Audio/AudioController.h"
#include "game/Core/Services/AnalyticsSubsystem.h"
#include "game/Core/VIP/VIPSubsystem.h"
#include "game/Kit/Assets/Statusbar.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Presses.h"
#include "game/Kit/Standing/Ranks.h"

// Coins that were won wait on the server until the player takes them; then they fly to his balance.
namespace tindlewick::mainmenu {

/// The plate that pops up while coins wait. It is lit once there are enough of them to claim; until then it says how
/// many are missing.
class ClaimCoinRewardsController : public Component {
public:
    Task<> ClaimRewards();
    bool IsClaimable() const { return _profileSubsystem->profile().claimableTokens > BigInteger(); }
    bool IsEnough() const { return _profileSubsystem->profile().claimableTokens >= Least(); }

private:
    void Created() override;
    void HandleProfileRefreshed();
    void LoadData();
    BigInteger Least() const;
    void Pop(bool open);
    Task<bool> MayClaim();
    Task<std::vector<ClaimReward>> SpawnCoins(BigInteger tokens);
    Ref<Rect> SpawnCoin();

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<analytics::AnalyticsSubsystem> _analyticsSubsystem;
    Asset<vip::VIPSubsystem> _vipSubsystem;
    Asset<events::EventHub> _eventHub;
    Asset<appearances::TokenConfig> _tokenConfig;
    Ref<standing::TokenText> _claimableTokenText;
    Ref<loading::Loadable> _claimButtonLoadable;
    Ref<SceneObject> _texts, _claim, _missing;    // the last in place of the others
    Ref<Text> _wonText, _missingText;             // name {won} and {least}, and how many are {left}
    Asset<SceneObject> _minTokenClaimNoticePopupPrefab, _rewardPrefab;
    Maybe<kit::Clickable> _rewardSpawnClickable;
    Ref<Rect> _rewardSpawnCenter;
    float _showAndHideAnimationDuration = 0.25f;
    Ease _showAnimationEase = Ease::OutCubic, _hideAnimationEase = Ease::InCubic;
    int _coinSeparateDelay = 25, _moveAnimationDelay = 500;    // milliseconds
    float _rewardSpawnRadius = 75, _spawnAnimationDuration = 1;
    Ease _spawnAnimationEase = Ease::OutBack;
    FIELDS(_configSubsystem, _profileSubsystem, _communicationSubsystem, _analyticsSubsystem, _vipSubsystem, _eventHub,
           _tokenConfig, _claimableTokenText, _claimButtonLoadable, _texts, _claim, _missing, _wonText, _missingText,
           _minTokenClaimNoticePopupPrefab, _rewardPrefab, _rewardSpawnClickable, _rewardSpawnCenter,
           _showAndHideAnimationDuration, _showAnimationEase, _hideAnimationEase, _coinSeparateDelay,
           _moveAnimationDelay, _rewardSpawnRadius, _spawnAnimationDuration, _spawnAnimationEase)
    OPERATIONS(ClaimRewards)
    Ref<ClaimRewardReceiver> _receiver;
    Busy _claiming;
    bool _isOpen = false;
    float _originScale = 1;
};

}
