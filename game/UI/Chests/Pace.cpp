/*
 * Lets stage animations wait and move by counting time frame by frame, each frame's time
 * multiplied by the speed of that moment, so a tap half way shortens only what is left.
 */
#include "game/UI/Chests/Pace.h"

namespace tindlewick::chests {

COMPONENT(Pace, Component)

Task<> Pace::Wait(float seconds) {
    co_await scope.join();
    for (float passed = 0; passed < seconds; passed += Application::current().deltaTime() * _now)
        co_await WaitFor::Frames(1);
}

Task<> Pace::Move(Ref<SceneObject> moved, float seconds, Ease ease, std::function<void(float)> show) {
    co_await scope.join();
    for (float passed = 0; moved; passed += Application::current().deltaTime() * _now) {
        const float share = seconds > 0 ? std::min(passed / seconds, 1.f) : 1;
        show(eased(ease, share));
        // At or past the end std::min gives exactly 1, so the end is shown before this stops.
        if (share == 1) co_return;
        co_await WaitFor::Frames(1);
    }
}

}
