/*
 * Shows what the player's invited friends have earned, lets him claim the chests and lets him name
 * who invited him. Start fills in what stays the same and then runs HandleProfileRefreshed, which
 * later refreshes run again. That method sets the buttons first and then animates the bar and the
 * chest count, one after the other. ClaimRewards and SetReferrer each keep a second press out
 * while the first is under way.
 */
#include "game/UI/Greetings/Referrals.h"

#include "engine/base/Numbers.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Greetings/Unclaimed.h"

namespace tindlewick::greetings {

COMPONENT(ReferralsPopupController, Component)

BigInteger ReferralsPopupController::points() const {
    auto& rewards = _profileSubsystem->profile().refRewards;
    // A profile without rewards counts as zero points, and below as zero chests.
    return rewards ? rewards->points : BigInteger();
}
int ReferralsPopupController::amount() const {
    auto& rewards = _profileSubsystem->profile().refRewards;
    return rewards ? rewards->amount : 0;
}

Task<> ReferralsPopupController::Start() {
    auto& profile = _profileSubsystem->profile();
    auto& server = _configSubsystem->server();
    // Stays off until HandleProfileRefreshed has found something to claim.
    _claimRewardsButton->setInteractable(false);
    _rankIcon->Init(profile.currentRank);
    _usernameText->setText(profile.userName);
    _localizedDescText->SetSubstitution("{percentage}",
                                        culture().format(std::round(server.refPointsPercentage * 100), "N0"));
    _localizedDescText->Translate();
    _localizedRefRewardText->SetSubstitution("{amount}",
                                             ToFixed(server.refPointsForSettingReferrer, server.tokenDecimalPlaces, 0));
    _localizedRefRewardText->Translate();
    _refLink->setText(profile.GetReflink());
    for (auto& text : _unclaimedRewardsTexts) text->setText("x0");
    _eventHub->OnProfileRefreshed.add(this, &ReferralsPopupController::HandleProfileRefreshed);
    // Subscribed first and then run once by hand, so the popup doesn't wait for the next refresh
    // to be filled.
    return HandleProfileRefreshed();
}

Task<> ReferralsPopupController::HandleProfileRefreshed() {
    auto& profile = _profileSubsystem->profile();
    // The input and the name exclude each other: whoever has a referrer can't enter another.
    SetActiveSafe(_referrerInputActions, profile.referrer.empty());
    SetActiveSafe(&_referrerText->object(), !profile.referrer.empty());
    _referrerText->setText(profile.referrer);
    HandleReferrerChanged();
    _referralsAmount->setText(culture().format(int(profile.referees.size()), "N0"));
    SetActiveSafe(_friendsButton, !profile.referees.empty());
    // An ad is offered only if there are chests to claim and one is available.
    SetActiveSafe(_watchAdContainer,
                  amount() > 0
                      && _adsSubsystem->CheckAdAvailable(ads::AdType::Rewarded, ads::AdLocation::ClaimRefRewards));
    _claimRewardsButton->setInteractable(amount() > 0);
    co_await SetProgress(points());
    co_await SetUnclaimedRewards(amount());
}

// ---- what the friends have earned
void ReferralsPopupController::ShowPoints(float share) {
    auto& server = _configSubsystem->server();
    // Remembered as the place where the next fill begins, and as the sign by which SetProgress
    // notices a completed chest.
    _shown = share;
    _progress->setValue(share);
    _progressText->setText(
        fmt::format("{} / {}", ToFixed(MultiplyFloat(server.refPointsPerChest, share), server.tokenDecimalPlaces, 0),
                    ToFixed(server.refPointsPerChest, server.tokenDecimalPlaces, 0)));
}

Task<> ReferralsPopupController::FillTo(float share) {
    // Two fills at once would both write _shown, so the earlier one goes first.
    killTweens(_progress.get());
    co_await tweenTo([this] { return _shown; }, [this](float value) { ShowPoints(value); }, share,
                     _progressFillDuration)
        .target(_progress.get());
}

// A chest that was completed meanwhile fills the bar first.
Task<> ReferralsPopupController::SetProgress(BigInteger points) {
    co_await scope.join();
    co_await _filling.newest();
    auto& server = _configSubsystem->server();
    // At the limit the bar is full whatever the points say, and a text takes the place of the
    // numbers.
    if (amount() >= server.refMaxChests) {
        _shown = 1;
        _progress->setValue(1);
        _progressText->SetRef(_maximumReachedText);
        co_return;
    }
    const float share = DivideToFloat(points, server.refPointsPerChest);
    // Points start again with each chest, so a smaller share means that one was completed. From
    // 0.8 to 0.3 the bar fills to 1, rests for half a second, empties and fills to 0.3.
    if (share < _shown) {
        co_await FillTo(1);
        co_await Delay(500);
        ShowPoints(0);
    }
    co_await FillTo(share);
}

Task<> ReferralsPopupController::SetUnclaimedRewards(int amount) {
    // The new amount is noted before the counting starts, so a later call counts on from it even
    // if this one is still running.
    const int from = std::exchange(_shownAmount, amount);
    std::vector<IPromise> counting;
    for (auto& text : _unclaimedRewardsTexts)
        counting.push_back(text->tweenNumber(from, amount, _unclaimedRewardsFillDuration,
                                             [](double value) { return "x" + culture().format(int(value), "N0"); })
                               .ToPromise());
    // The texts count side by side, and the method ends when the last one is done.
    if (!counting.empty()) co_await All(counting);
}

Task<> ReferralsPopupController::ClaimRewards() {
    co_await scope.join();
    auto claiming = _claiming.take();
    // Also ends when there is nothing to claim, before an ad or a request.
    if (!claiming || !amount()) co_return;
    if (co_await Attempt(_claimRewardsButtonLoadable, Claim())) {
        // Counts down right after the claim, without waiting for the refreshed profile.
        co_await SetUnclaimedRewards(0);
        // A Ref and not a bare pointer, because the effect may be gone by the time the particles
        // have arrived; the check before Destroy relies on it.
        Ref<ui::PopupImplodeController> effect =
            Instantiate<ui::PopupImplodeController>(*_implodePrefab, &_claimRewardsButton->object());
        if (auto target = ui::UIInstancer::Instance()->GetLastParticleTarget()) co_await effect->SpawnParticles(target);
        if (effect) Destroy(&effect->object());
    }
    // Runs after a failed claim too, so that the popup again shows what the server has.
    co_await _profileSubsystem->RefreshProfile();
}

// The chests are kept at once: nothing that comes after the answer may lose them.
Task<> ReferralsPopupController::Claim() {
    // The visible offer decides whether an ad comes first. If showing it throws, the claim isn't
    // sent.
    if (_watchAdContainer->isActiveSelf())
        co_await _adsSubsystem->ShowAd(ads::AdType::Rewarded, ads::AdLocation::ClaimRefRewards);
    SetActiveSafe(_watchAdContainer, false);
    auto answer = co_await _communicationSubsystem->nakama().rpc().ClaimRefRewards();
    for (auto& chest : answer.pendingChests) _itemSubsystem->AddPendingChest(chest);
}

// ---- who invited the player, and whom he invites
Task<> ReferralsPopupController::SetReferrer() {
    co_await scope.join();
    auto setting = _setting.take();
    // Three reasons to stop: a request is under way, there is a referrer already, or nothing was
    // typed.
    if (!setting || !_profileSubsystem->profile().referrer.empty() || _referrerInput->text().empty()) co_return;
    if (co_await Attempt(_referrerLoadable, _profileSubsystem->SetReferrer(_referrerInput->text())))
        player::playerMessages().ShowToast(_referrerSetToastMessage.GetValue());
}

void ReferralsPopupController::HandleReferrerChanged() {
    // While the request runs, the button is left alone; typing would otherwise switch it on again
    // in the middle.
    if (!_referrerLoadable->isLoading())
        _referrerLoadable->find<Selectable>()->setInteractable(!_referrerInput->text().empty());
}
void ReferralsPopupController::OpenFriends() { ui::UIInstancer::Instance()->SpawnSlider(*_friendsTemplate).Show(); }

void ReferralsPopupController::CopyReflink() {
    // Copies the text on display, which Start took from the profile.
    Application::current().platform().setClipboard(_refLink->text());
    player::playerMessages().ShowToast(_copyReflinkAddressToastText.GetValue());
}

}
