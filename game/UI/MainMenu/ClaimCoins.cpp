/*
 * Shows the plate of waiting coins and runs the claim. Each profile refresh fills the plate and
 * pops it open or shut, except while a claim runs. A claim asks the server first, then sends coins
 * out one by one and hands them, each with its share of the tokens, to the receiver found on the
 * canvas. The last refresh of the profile then brings the plate up to date.
 */
#include "game/UI/MainMenu/ClaimCoins.h"

#include "engine/motion/TransformTweens.h"
#include "engine/widgets/RectTweens.h"
#include "game/Kit/Coins.h"
#include "game/Kit/Overlays/Messages.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Greetings/Unclaimed.h"

namespace tindlewick::mainmenu {

COMPONENT(ClaimCoinRewardsController, Component)

void ClaimCoinRewardsController::Created() {
    // Read before Pop first sets the scale to 0, since this is the size it grows back to.
    _originScale = transform().localScale().x;
    SetActiveSafe(&object(), false);
    _eventHub->OnProfileRefreshed.add(this, &ClaimCoinRewardsController::HandleProfileRefreshed);
    HandleProfileRefreshed();
}

// While coins fly the plate counts down by itself.
void ClaimCoinRewardsController::HandleProfileRefreshed() {
    if (_claiming) return;
    if (IsClaimable()) LoadData();
    Pop(IsClaimable());
}

BigInteger ClaimCoinRewardsController::Least() const {
    return greetings::LeastClaimableTokens(_configSubsystem->server(), *_vipSubsystem);
}

void ClaimCoinRewardsController::LoadData() {
    const auto won = _profileSubsystem->profile().claimableTokens;
    _claimableTokenText->SetText(won);
    const bool isEnough = IsEnough();
    find<Image>()->setSprite(isEnough ? "MenuTileLit" : "MenuTile");
    for (auto* part : {&*_texts, &*_claim}) part->setActive(isEnough);
    _missing->setActive(!isEnough);
    if (isEnough) return;
    auto& server = _configSubsystem->server();
    _wonText->SetSubstitution("{won}", greetings::Written(won, server));
    _wonText->SetSubstitution("{least}", greetings::Written(Least(), server));
    // With 30 won and a least of 100, {left} is 70. The subtraction stays above zero because
    // enough coins have returned already.
    _missingText->SetSubstitution("{left}", greetings::Written(Least() - won, server));
    for (auto* text : {&*_wonText, &*_missingText}) text->Translate();
}

void ClaimCoinRewardsController::Pop(bool open) {
    // A refresh that changes nothing ends here, so it doesn't start the animation again.
    if (std::exchange(_isOpen, open) == open) return;
    killTweens(&object());
    // Only a hidden plate starts from nothing. One that is still shrinking grows again from the
    // size it has.
    if (open && !object().isActiveSelf()) {
        transform().setLocalScale(vec3(0));
        object().setActive(true);
    }
    tweenLocalScale(transform(), vec3(open ? _originScale : 0), _showAndHideAnimationDuration)
        .ease(open ? _showAnimationEase : _hideAnimationEase)
        .onComplete([this, open] { object().setActive(open); });
}

// With too few coins the popup decides: the claim goes on only if it is answered with Yes.
Task<bool> ClaimCoinRewardsController::MayClaim() {
    if (IsEnough()) co_return true;
    auto& popup = ui::UIInstancer::Instance()->SpawnPopup(*_minTokenClaimNoticePopupPrefab);
    co_return co_await popup.find<greetings::MinTokenClaimNoticePopupController>()->Open() == popups::PopupResult::Yes;
}

Task<> ClaimCoinRewardsController::ClaimRewards() {
    co_await scope.join();
    // A second press gets nothing to hold while the first claim runs, and returns.
    auto claiming = _claiming.take();
    if (!claiming || !co_await MayClaim()) co_return;
    _claimButtonLoadable->StartLoad(false);
    _receiver = find<Rect>()->canvas()->findBelow<ClaimRewardReceiver>();
    _receiver->Expect();
    const auto claimable = _profileSubsystem->profile().claimableTokens;
    // The failure is kept for later because a catch block can't co_await.
    std::exception_ptr failure;
    BigInteger tokens;
    try {
        tokens = (co_await _communicationSubsystem->nakama().rpc().Claim()).tokens;
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (!failure) {
        _analyticsSubsystem->LogEarnVirtualCurrencyEvent(claimable);
        co_await Delay(1000);
    }
    _claimButtonLoadable->EndLoad(false, true);
    if (failure) {
        _receiver->Forget();
        co_await ui::ShowRefusal(failure);
    } else co_await _receiver->HandleRewardsSpawned(co_await SpawnCoins(tokens));
    // Let go before the refresh: HandleProfileRefreshed returns early while a claim is held, and
    // the plate would stay as it was.
    claiming = {};
    co_await _profileSubsystem->RefreshProfile();
}

// What doesn't divide evenly goes with the last coin.
Task<std::vector<ClaimReward>> ClaimCoinRewardsController::SpawnCoins(BigInteger tokens) {
    // At least one coin, which also keeps the division below from dividing by zero.
    const int coins = std::max(1, _tokenConfig->GetCoinAmountFromTokens(tokens));
    const auto unit = tokens / BigInteger(coins);
    std::vector<ClaimReward> rewards;
    auto left = tokens;
    for (int i = 0; i < coins; ++i) {
        // 10 tokens on 3 coins go as 3, 3 and 4, while the text counts 7, 4, 0.
        const auto carried = i + 1 < coins ? unit : left;
        left -= carried;
        _claimableTokenText->SetText(left);
        rewards.push_back({SpawnCoin(), carried});
        co_await Delay(_coinSeparateDelay);
    }
    co_await Delay(_moveAnimationDelay);
    co_return rewards;
}

Ref<Rect> ClaimCoinRewardsController::SpawnCoin() {
    if (_rewardSpawnClickable) _rewardSpawnClickable->AnimateClick();
    return &kit::SpringOut(*_rewardPrefab, _rewardSpawnCenter->object(), _rewardSpawnRadius, _spawnAnimationDuration,
                           _spawnAnimationEase);
}

}
