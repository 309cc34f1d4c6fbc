/*
 * Adds each frame's time to two counters: one is shown as minutes and seconds, the other raises
 * OnIntervalReached and starts over; both stand still until Begin.
 */
#include "engine/widgets/Timer.h"

namespace tindlewick {

COMPONENT(Timer, Component)

Task<> Timer::Start() {
    if (_beginTimerOnStart) Begin();
    return {};
}

void Timer::Update() {
    if (!_isRunning) return;
    const float seconds = Application::current().deltaTime();
    _currentTime += seconds;
    _interval += seconds;
    // 125.7 seconds show as 02:05.
    if (_textComponent)
        _textComponent->setText(fmt::format("{:02}:{:02}", int(_currentTime) / 60, int(_currentTime) % 60));
    if (_interval < float(_intervalSeconds)) return;
    _interval = 0;
    OnIntervalReached();
}

}
