/*
 * Counts down to a moment and writes what is left as text. Init sets the end, Update ticks about
 * once a second, and each tick measures against the clock again instead of subtracting. Enabled
 * does so at once, as no time was counted while the object was off.
 */
#include "game/Kit/Standing/Countdown.h"

namespace tindlewick::standing {

COMPONENT(Countdown, Component)
COMPONENT(Timer, Component)

using namespace std::chrono_literals;

UtcTime Countdown::GetNow() const {
    return _serverCountdown ? _communicationSubsystem->GetServerTimeCached() : Application::current().clock().utcNow();
}

void Countdown::Init(UtcTime endDate) {
    _started = false;
    const auto now = GetNow();
    if (_disableOnPastEndDate && now > endDate) return SetActiveSafe(&object(), false);
    _endDate = endDate;
    _timeToReset = endDate - now;
    _timer = 0;
    // Set before OnTick, which clears it again when less than a second is left.
    _started = _autoStartOnInit;
    OnTick();
}

void Countdown::Enabled() {
    if (!_endDate) return;
    const auto now = GetNow();
    if (_disableOnPastEndDate && now > *_endDate) {
        SetActiveSafe(&object(), false);
        return OnCountdownEnd();
    }
    _timeToReset = *_endDate - now;
    OnTick();
}

void Countdown::Update() {
    if (!_started || !_endDate) return;
    _timer += Application::current().deltaTime();
    if (_timer < 1) return;
    _timer = 0;
    _timeToReset = *_endDate - GetNow();    // frames don't end with the second, and the device may have slept
    OnTick();
}

std::string DurationText(std::chrono::milliseconds duration) {
    const auto seconds = std::chrono::duration_cast<std::chrono::seconds>(duration).count();
    const auto d = seconds / 86400, h = seconds / 3600 % 24, m = seconds / 60 % 60, s = seconds % 60;
    std::string text;
    if (d > 0) text += fmt::format("{}d ", d);
    if (d > 0 || h >= 1) text += fmt::format("{}h ", h);
    if (d <= 0 && (h > 0 || m > 0)) text += fmt::format("{}m ", m);
    // At 60 seconds both parts show, "1m 0s"; at 61 only "1m". A negative duration gives "0s".
    if (seconds <= 60) text += fmt::format("{}s", std::max<std::int64_t>(s, 0));
    while (text.ends_with(' ')) text.pop_back();
    return text;
}

void Countdown::OnTick() {
    if (_timeToReset < 1s) {
        // Cleared before the event, so a listener may call Init and the new countdown keeps
        // running.
        _started = false;    // once is enough
        OnCountdownEnd();
    }
    _countdownText->setText(DurationText(_timeToReset));
}

void Timer::Enabled() {
    // Each run has its number. Off and on again takes _run from 1 to 3, so the first plan finds
    // itself outdated and stays silent.
    PlanAction(
        this,
        [this, run = ++_run] {
            if (run == _run) OnTimerEnd();
        },
        _maximumDuration);
}

}
