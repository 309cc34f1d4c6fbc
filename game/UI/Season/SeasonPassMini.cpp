/*
 * Shows how far the player is in the season pass and counts down to the season's end. Init redraws
 * the panel from the pass, while points travel through MoveTo, whose tween calls ShowXP at each
 * step; both paths share the bounds _from and _to and the pair _xp and _target. The timer ticks
 * about once a second in Update until the end comes, then leaves the label to OnSeasonReset, which
 * holds _resetting until a profile with a later end has arrived.
 */
#include "game/UI/Season/SeasonPassMini.h"

#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::seasons {

COMPONENT(SeasonPassMiniController, mainmenu::SeasonPassMini)
COMPONENT(SeasonResetTimer, Component)

using namespace std::chrono_literals;

// ---- the small panel ---------------------------------------------------------------------------------------------
void SeasonPassMiniController::Created() { find<OpacityGroup>()->setAlpha(0); }

Task<> SeasonPassMiniController::Start() {
    find<OpacityGroup>()->tweenAlpha(1, 1).ease(Ease::OutQuint);
    Init();
    _seasonSubsystem->OnSeasonPassXpUpdated.add(this, &SeasonPassMiniController::HandleXpUpdated);
    _seasonSubsystem->OnSeasonPassSlotClaimed.add(this, [this](auto&) { Init(); });
    _seasonSubsystem->OnSeasonPassUpdated.add(this, &SeasonPassMiniController::Init);
    return {};
}

void SeasonPassMiniController::Init() {
    auto& pass = _seasonSubsystem->seasonPass();
    const bool isWaiting = pass.HasUnclaimedRewards();
    // Exactly one of the three containers is on: a waiting reward outranks both a finished pass
    // and one in progress.
    SetActiveSafe(_defaultContainer, !pass.Completed() && !isWaiting);
    SetActiveSafe(_maxContainer, pass.Completed() && !isWaiting);
    SetActiveSafe(_claimableContainer, isWaiting);
    SetActiveSafe(_claimableToggle, isWaiting);
    SetActiveSafe(_notificationBadge, isWaiting);

    auto current = pass.GetCurrentLevel();
    if (_currentLevel) SetActiveSafe(&_currentLevel->object(), isWaiting && current && !pass.Completed());
    // Without a current level the reward, the bounds and the bar keep what they last showed.
    if (!current) return;
    if (_currentLevel) {
        _currentLevel->SetSubstitution("{level}", std::to_string(current->level));
        _currentLevel->Translate();
    }
    // What is ready is shown, not what comes after it.
    const auto shown = pass.GetClaimableLevel().value_or(*current);
    // The premium slot is shown only when something waits and the free slot isn't what can be
    // claimed.
    const bool isPremium = isWaiting && shown.freeSlot.state != SlotState::Claimable;
    _nextReward->Init(isPremium ? shown.premiumSlot : shown.freeSlot);
    if (_rewardLevel) {
        _rewardLevel->SetSubstitution("{level}", std::to_string(shown.level));
        _rewardLevel->Translate();
    }
    // The bar covers only the stretch since the level before: with 100 and 250 as their points,
    // 180 reads as 80/150. Where no level comes before, it starts at 0.
    auto before = pass.GetLevel(current->level - 1);
    _from = before ? before->xp : 0;
    _to = current->xp;
    if (!isTweening(this)) ShowXP(float(pass.currentXP));
}

void SeasonPassMiniController::ShowXP(float xp) {
    _xp = xp;
    // The steps of a tween must leave _target alone, or AddXP would count from a point halfway.
    if (!isTweening(this)) _target = xp;
    // A size of at least 1 keeps the division below from meeting zero.
    const int size = std::max(_to - _from, 1), reached = std::clamp(int(xp) - _from, 0, size);
    _progressSlider->setValue(float(reached) / float(size));
    _progressText->setText(fmt::format("{}/{}", culture().format(reached, "N0"), culture().format(size, "N0")));
}

Tween SeasonPassMiniController::MoveTo(float xp) {
    killTweens(this);
    _target = xp;
    return tweenTo([this] { return _xp; }, [this](float now) { ShowXP(now); }, xp, _sliderAnimationSetting.duration)
        .ease(_sliderAnimationSetting.easing)
        .target(this);
}

// Counts from the goal, not from what is shown: at 120 on the way to 150, 20 more points lead to
// 170.
void SeasonPassMiniController::AddXP(float xp) { MoveTo(_target + xp); }

Task<> SeasonPassMiniController::HandleXpUpdated() {
    co_await scope.join();
    co_await _moving.newest();
    // Init waits for the tween, so a level that is passed can fill up under its old bounds before
    // the next one appears.
    co_await MoveTo(float(_seasonSubsystem->seasonPass().currentXP));
    Init();
}

Task<> SeasonPassMiniController::Hide() {
    co_await scope.join();
    co_await find<OpacityGroup>()->tweenAlpha(0, 1).ease(Ease::OutQuint);
    Destroy(&object());
}

void SeasonPassMiniController::Open() {
    ui::UIInstancer::Instance()->SpawnMainMenuFunction(mainmenu::MainMenuFunction::SeasonPass).forget();
}

// ---- the end of the season ---------------------------------------------------------------------------------------
UtcTime SeasonResetTimer::Now() const { return _communicationSubsystem->GetServerTimeCached(); }

bool SeasonResetTimer::IsInGracePeriod() const {
    auto& profile = _profileSubsystem->profile();
    const auto grace = std::chrono::milliseconds(int(_seasonResetGracePeriod * 60'000));
    // Both ends are tested, because a refreshed profile may already name the next end while the
    // grace after the last one still runs.
    return std::ranges::any_of(std::array{profile.lastSeasonReset, profile.seasonReset},
                               [&, now = Now()](UtcTime end) { return now >= end && now <= end + grace; });
}

Task<> SeasonResetTimer::Start() {
    OnTick();
    return OnSeasonReset();
}

// A profile that doesn't come, or still tells the old season, is asked for again.
Task<> SeasonResetTimer::OnSeasonReset() {
    co_await scope.join();
    auto resetting = _resetting.take();
    if (!resetting) co_return;
    // Before the season's end the body is skipped, so the call from Start merely draws the
    // countdown.
    for (communication::GrowingPause pause; IsInGracePeriod() || Now() >= _profileSubsystem->profile().seasonReset;
         co_await pause.next()) {
        if (IsInGracePeriod()) _countdownText->setText(_seasonResetGracePeriodText.GetValue());
        while (IsInGracePeriod()) co_await Delay(100);
        try {
            co_await _profileSubsystem->RefreshProfile();
        } catch (const std::exception&) {}
    }
    resetting = nullptr;
    OnTick();
}

void SeasonResetTimer::Update() {
    // While a reset is being waited for, the label belongs to OnSeasonReset.
    if (_resetting) return;
    _timer += Application::current().deltaTime();
    if (_timer < 1) return;
    _timer = 0;
    if (Now() >= _profileSubsystem->profile().seasonReset || IsInGracePeriod()) OnSeasonReset().forget();
    else OnTick();
}

void SeasonResetTimer::OnTick() {
    const auto left =
        std::chrono::duration_cast<std::chrono::seconds>(_profileSubsystem->profile().seasonReset - Now());
    const auto seconds = std::max<std::int64_t>(left.count(), 0);
    const auto d = seconds / 86'400, h = seconds / 3600 % 24, m = seconds / 60 % 60, s = seconds % 60;
    std::string text;
    if (d > 0) text += fmt::format("{}d ", d);
    if (d > 0 || h > 0) text += fmt::format("{}h ", h);
    if (d > 0 || h > 0 || m > 0) text += fmt::format("{}m ", m);
    // From a day upwards seconds are left out: 90,061 of them give "1d 1h 1m", while 3,605 give
    // "1h 0m 5s".
    if (d == 0) text += fmt::format("{}s", s);
    if (text.ends_with(' ')) text.pop_back();
    _countdownText->setText(text);
}

}
