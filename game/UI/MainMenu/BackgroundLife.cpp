/*
 * Picks one ambient clip by the local hour when the scene starts, and apart from that raises an
 * event at random intervals.
 */
#include "game/UI/MainMenu/BackgroundLife.h"

namespace tindlewick::mainmenu {

COMPONENT(BackgroundAmbienceController, Component)
COMPONENT(BackgroundAnimator, Component)

Task<> BackgroundAmbienceController::Start() {
    auto now = Application::current().clock().localNow().time_since_epoch();
    const auto hour = std::chrono::floor<std::chrono::hours>(now).count() % 24;
    // The first span that holds the hour wins. A start above its end matches no hour, so a night
    // from 22 to 5 needs two entries, 22 to 23 and 0 to 5.
    auto found = std::ranges::find_if(_daytimeConfig, [&](auto& it) { return it.start <= hour && hour <= it.end; });
    if (found == _daytimeConfig.end() || !found->ambienceSound) co_return;
    auto& source = *find<AudioSource>();
    source.clip = found->ambienceSound;
    source.Play();
}

static float next(MinMax range) { return Application::current().random().range(range.min, range.max); }

Task<> BackgroundAnimator::Start() {
    _interval = next(_intervalRange);
    co_return;
}
void BackgroundAnimator::LateUpdate() {
    _timer += Application::current().deltaTime();
    if (_timer < _interval) return;
    onAnimate();
    _timer = 0;
    // Drawn anew after each event, so that no two waits need be alike.
    _interval = next(_intervalRange);
}

}
