/*
 * Splits a claimed amount into coins that spring out and fly to a target, and raises a displayed
 * balance as they land. StartCoinClaim spawns the coins one by one, sends them off one by one and
 * waits for them all; Land reports each share through onRewardReceived. On the receiver,
 * HandleStartCoinClaim has to run before the first coin lands, as it sets the balance to which the
 * shares are added.
 */
#include "game/UI/MatchResult/CoinReward.h"

#include "engine/motion/TransformTweens.h"
#include "engine/widgets/RectTweens.h"
#include "game/Kit/Coins.h"
#include "game/UI/MatchResult/PlayerRankController.h"

namespace tindlewick::results {

COMPONENT(CoinRewardReceiver, Component)
COMPONENT(CoinRewardHandler, Component)

void CoinRewardReceiver::HandleStartCoinClaim(const BigInteger& tokenAmount) {
    _tokenAmount = tokenAmount;
    _tokenText->SetText(_tokenAmount);
    _canvasGroup->tweenAlpha(1, 0.3f).ease(Ease::OutQuint);
}
void CoinRewardReceiver::HandleRewardReceived(const BigInteger& tokenAmount) {
    _tokenAmount += tokenAmount;
    _tokenText->SetText(_tokenAmount);
}

// What doesn't divide evenly goes with the last coin.
Task<> CoinRewardHandler::StartCoinClaim(BigInteger claimedTokens) {
    co_await scope.join();
    // At least one coin, or the division below would have a zero divisor.
    const int amount = std::max(1, _tokenConfig->GetCoinAmountFromTokens(claimedTokens));
    const auto share = claimedTokens / BigInteger(amount);
    std::vector<Ref<Rect>> coins;
    for (int i = 0; i < amount; ++i) {
        coins.push_back(SpawnCoin());
        co_await Pause(_coinSeparateDelay);
    }
    std::vector<IPromise> flying;
    for (auto& coin : coins) {
        const bool isLast = flying.size() + 1 == coins.size();
        // 100 tokens in 3 coins make a share of 33, and the last coin brings 100 - 33 * 2 = 34.
        flying.push_back(Land(coin, isLast ? claimedTokens - share * BigInteger(amount - 1) : share));
        co_await Pause(_rewardMoveDelay);
    }
    co_await All(std::move(flying));
}

Ref<Rect> CoinRewardHandler::SpawnCoin() {
    return &kit::SpringOut(*_rewardPrefab, object(), _rewardSpawnRadius, _spawnAnimationDuration, _spawnAnimationEase);
}

Task<> CoinRewardHandler::Land(Ref<Rect> coin, BigInteger amount) {
    co_await scope.join();
    killTweens(coin.get());    // it may still be springing out
    // The target may have another parent, so its middle is taken through screen space into the
    // space in which the coin moves.
    const auto target = coin->above()->fromScreen(_rewardTarget->onScreen().middle());
    tweenLocalScale(coin->transform(), vec3(0), _moveDuration).ease(_moveEase).delay(_moveFadeDelay);
    co_await moveTo(*coin, target, _moveDuration).ease(_moveEase);
    if (_rewardClickable) _rewardClickable->AnimateClick();
    if (_rewardAudioPlayer) _rewardAudioPlayer->Play();
    onRewardReceived(amount);
    Destroy(&coin->object());
}

}
