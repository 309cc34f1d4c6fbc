#pragma once

#include "game/Core/Appearances/RewardsConfig.h"
#include "game/Core/Audio/AudioController.h"
#include "game/Kit/Presses.h"
#include "game/Kit/Standing/Ranks.h"

// Coins that spring out of what was won and fly to the balance.
namespace tindlewick::results {

/// The balance. It is seen from the first claim on, and counts up as each coin lands.
class CoinRewardReceiver : public Component {
public:
    void HandleStartCoinClaim(const BigInteger& tokenAmount);
    void HandleRewardReceived(const BigInteger& tokenAmount);

private:
    void Created() override { _canvasGroup->setAlpha(0); }
    Ref<standing::TokenText> _tokenText;
    Ref<OpacityGroup> _canvasGroup;
    FIELDS(_tokenText, _canvasGroup)
    BigInteger _tokenAmount;
};

class CoinRewardHandler : public Component {
public:
    Task<> StartCoinClaim(BigInteger claimedTokens);    ///< ends when the last one has landed
    Event<BigInteger> onRewardReceived;

private:
    Ref<Rect> SpawnCoin();
    Task<> Land(Ref<Rect> coin, BigInteger amount);

    Asset<appearances::TokenConfig> _tokenConfig;
    Asset<SceneObject> _rewardPrefab;
    Ref<Rect> _rewardTarget;
    Maybe<kit::Clickable> _rewardClickable;
    Maybe<audio::AudioPlayer> _rewardAudioPlayer;
    int _coinSeparateDelay = 25, _rewardMoveDelay = 25;    // milliseconds between two
    float _rewardSpawnRadius = 75, _spawnAnimationDuration = 0.5f, _moveDuration = 0.7f, _moveFadeDelay = 0.2f;
    Ease _spawnAnimationEase = Ease::OutBack, _moveEase = Ease::InBack;
    FIELDS(onRewardReceived, _tokenConfig, _rewardPrefab, _rewardTarget, _rewardClickable, _rewardAudioPlayer,
           _coinSeparateDelay, _rewardMoveDelay, _rewardSpawnRadius, _spawnAnimationDuration, _moveDuration,
           _moveFadeDelay, _spawnAnimationEase, _moveEase)
};

}
