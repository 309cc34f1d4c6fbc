/*
 * Draws a login streak as cards and claims its rewards. LoginStreakController::Init reads the
 * rewards, makes cards as needed and passes each reward down through DailyLoginRewardController to
 * DailyLoginController, which holds the state of the claim. Claims go out through the rewards
 * subsystem, whose OnDailyLoginRewardsClaimed event reports success: the claiming methods listen
 * to it, the page redraws by it and the popup closes by it. A card's day is set from its position
 * in the list before Init, which compares it with the streak day.
 */
#include "game/UI/Journal/LoginStreak.h"

#include "game/Core/Player/Analytics.h"

namespace tindlewick::journal {

COMPONENT(DailyLoginController, Component)
COMPONENT(DailyLoginPopupController, Component)
COMPONENT(DailyLoginRewardController, Component)
COMPONENT(LoginStreakController, Component)

using wire::RewardClaimState;

// ---- the reward of a day -----------------------------------------------------------------------------------------
void DailyLoginController::Init(const DailyLoginReward& dailyLoginReward) {
    _dailyLoginReward = dailyLoginReward;
    const bool isClaimable = dailyLoginReward.state == RewardClaimState::Claimable;
    _loadingContainer->EndLoad(false, isClaimable);
    SetActiveSafe(_claimableNotificationBadge, isClaimable);
    for (auto& part : {_claimableToggle, _claimLabel}) SetActiveSafe(part, isClaimable);
    _rewardController->Init(dailyLoginReward);
    _rewardController->SetClaimState(dailyLoginReward.state);
}

Task<> DailyLoginController::ClaimReward() {
    auto claiming = _claiming.take();
    if (!claiming || _dailyLoginReward.state != RewardClaimState::Claimable) co_return;
    _loadingContainer->StartLoad(false);
    SetActiveSafe(_claimableNotificationBadge, false);
    bool isClaimed = false;
    Scope listening;
    // The handler writes to a local by reference, so listening is declared after isClaimed: locals
    // go in reverse order, and the subscription has to end first.
    listening.atEnd(
        _rewardsSubsystem->OnDailyLoginRewardsClaimed.add(_rewardsSubsystem.get(), [&isClaimed] { isClaimed = true; }));
    co_await _rewardsSubsystem->ClaimReward(false);
    if (isClaimed) analytics::LogEvent("dailylogin_claim", {{"dailylogin_day", std::to_string(_dailyLoginReward.day)}});
    co_await scope.join();
    // Without the event the reward is still open: Init ends the loading and brings the badge back.
    if (!isClaimed) Init(_dailyLoginReward);
}

Task<> DailyLoginPopupController::Start() {
    auto& popup = *find<popups::Popup>();
    _rewardsSubsystem->OnDailyLoginRewardsClaimed.add(&popup, [&popup] { popup.Yes(); });
    _rewardsSubsystem->OnClaimRewardsFailed.add(&popup, [&popup] { popup.No(); });
    auto rewards = _rewardsSubsystem->GetDailyLoginRewards();
    // The first claimable day is the one shown; with none, the card is hidden and Start ends
    // early.
    auto today = std::ranges::find(rewards, RewardClaimState::Claimable, &DailyLoginReward::state);
    SetActiveSafe(&_today->object(), today != rewards.end());
    if (today == rewards.end()) return {};
    today->day = int(today - rewards.begin()) + 1;
    _today->Init(*today, today->day);
    return {};
}

// ---- a day in the streak -----------------------------------------------------------------------------------------
void DailyLoginRewardController::Init(const DailyLoginReward& reward, int streakDay) {
    // With a streak day of 4, day 5 is ahead, while day 3 is missed if it is Unclaimed but not if
    // it is Claimable or Claimed.
    const bool isAhead = reward.day > streakDay;
    const bool isMissed = !isAhead && reward.state == RewardClaimState::Unclaimed;
    find<DailyLoginController>()->Init(reward);
    _day->SetSubstitution("{day}", std::to_string(reward.day));
    _canvasGroup->setAlpha(isAhead ? _futureAlpha : 1);
    _canvasGroup->setGrey(isMissed);
    SetActiveSafe(_missedLabel, isMissed);
}

void DailyLoginRewardController::SetLast(bool isLast) {
    SetActiveSafe(_lastPlate, isLast);
    find<Rect>()->setGrow(isLast ? 1.4f : 1);
}

void DailyLoginRewardController::SetHeight(float height) {
    constexpr float others = 72;    // the day above it, and margins
    find<Rect>()->setHeight(height);
    object().findBelow<items::RewardController>()->setCardSize(height - others);
}

// ---- the page ----------------------------------------------------------------------------------------------------
Task<> LoginStreakController::Start() {
    _rewardsSubsystem->OnDailyLoginRewardsClaimed.add(this, &LoginStreakController::Init);
    _rewardsSubsystem->OnLoaded.add(this, &LoginStreakController::Init);
    Init();
    return {};
}
void LoginStreakController::Enabled() {
    // Start makes the first Init itself; later this catches up on events that Init skipped while
    // the page was inactive.
    if (isStarted()) Init();
}

void LoginStreakController::Init() {
    if (!object().isActive()) return;
    _countdown->Init(_rewardsSubsystem->NextReset());
    auto rewards = _rewardsSubsystem->GetDailyLoginRewards();
    constexpr std::size_t week = 7;
    // Cards are kept and only added to. Ten rewards make a row at 0 and at 7 cards, and each card
    // goes into the newest row, the container's last child.
    while (_rewardControllers.size() < rewards.size()) {
        if (_rewardControllers.size() % week == 0) Instantiate(*_weekPrefab, _elementContainer.get());
        _rewardControllers.push_back(
            Instantiate<DailyLoginRewardController>(*_loginRewardPrefab, _elementContainer->children().back().get()));
    }

    // Rounded up: 10 rewards give 16 / 7 = 2 rows.
    const float weeks = float((rewards.size() + week - 1) / week);
    const float room = _elementContainer->findAbove<ScrollView>()->rect().height() - 2 * _gap;
    // With the default sizes, a view of 1000 leaves room for 968: four rows get 242 - 16 = 226
    // each, two would get 468 and are held at 300. The max avoids dividing by zero for an empty
    // list.
    const float height = std::clamp(room / std::max(weeks, 1.f) - _gap, _lowest, _highest);
    const int streakDay = _rewardsSubsystem->GetCurrentStreakDay();
    int claimed = 0;
    bool isAnyMissed = false;
    for (std::size_t i = 0; i < _rewardControllers.size(); ++i) {
        auto& card = *_rewardControllers[i];
        // Cards left over from a longer list are hidden, not destroyed.
        SetActiveSafe(&card.object(), i < rewards.size());
        if (i >= rewards.size()) continue;
        auto& reward = rewards[i];
        reward.day = int(i) + 1;
        card.SetHeight(height);
        card.Init(reward, streakDay);
        card.SetLast((i + 1) % week == 0);
        claimed += reward.state == RewardClaimState::Claimed;
        // The same rule as isMissed in the card's Init; change both together.
        isAnyMissed |= reward.day <= streakDay && reward.state == RewardClaimState::Unclaimed;
    }
    SetActiveSafe(_lateLogin, isAnyMissed);
    _lateLoginCosts->setText(culture().format(_rewardsSubsystem->LateLoginCosts(), "N0"));
    _progressText->setText(fmt::format("<b>{}</b> / {}", claimed, rewards.size()));
}

Task<> LoginStreakController::ClaimLateLogin() {
    auto claiming = _claiming.take();
    if (!claiming) co_return;
    _lateLoginButtonLoadable->StartLoad(false);
    bool isClaimed = false;
    Scope listening;
    listening.atEnd(
        _rewardsSubsystem->OnDailyLoginRewardsClaimed.add(_rewardsSubsystem.get(), [&isClaimed] { isClaimed = true; }));
    co_await _rewardsSubsystem->ClaimReward(true);
    if (isClaimed) analytics::LogEvent("dailylogin_lateclaim");
    co_await scope.join();
    // Freed after success and failure alike; whether the offer stays is up to Init.
    _lateLoginButtonLoadable->EndLoad(false, true);
}

}
