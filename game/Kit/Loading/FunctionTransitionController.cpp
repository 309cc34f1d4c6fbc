/*
 * Fades a cover over the hub and away again, and lights a flame when the wait outlasts _patience.
 * Show starts the flame's countdown beside the fade. Hide and Reset end that countdown through
 * _waiting and put the flame out.
 */
#include "game/Kit/Loading/FunctionTransitionController.h"

namespace tindlewick::loading {

COMPONENT(FunctionTransitionController, Component)

void FunctionTransitionController::Reset() {
    DeactivateMechanism();
    find<OpacityGroup>()->setAlpha(0);
}

Task<> FunctionTransitionController::Show() {
    co_await scope.join();
    _place->Arrive();
    // Not awaited: by default Show is done after the fade of 0.15 s, while the countdown runs on
    // for its 500 ms.
    ActivateMechanism().forget();
    co_await find<OpacityGroup>()->tweenAlpha(1, _appearDuration);
}

Task<> FunctionTransitionController::Hide(bool instant, bool destroyOnComplete) {
    co_await scope.join();
    DeactivateMechanism();
    auto& opacity = *find<OpacityGroup>();
    opacity.setTakesPointer(false);
    killTweens(&opacity);
    if (instant) opacity.setAlpha(0);
    else co_await opacity.tweenAlpha(0, _leaveDuration);
    if (destroyOnComplete) Destroy(&object());
}

Task<> FunctionTransitionController::ActivateMechanism() {
    co_await scope.join();
    co_await _waiting.newest();
    co_await Delay(_patience);
    SetActiveSafe(_flame, true);
    if (_flamePlayer) _flamePlayer->PlayLoop(true);
}
void FunctionTransitionController::DeactivateMechanism() {
    _waiting.end();
    SetActiveSafe(_flame, false);
    if (_flamePlayer) _flamePlayer->StopCurrent();
}

}
