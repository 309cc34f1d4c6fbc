#include "game/Kit/Loading/FunctionTransitionController.h"

namespace tindlewick::loading {

COMPONENT(FunctionTransitionController, Component)

void FunctionTransitionController::Created() {
    _leftDoorOriginX = _doorLeft->at().x;
    _rightDoorOriginX = _doorRight->at().x;
}

void FunctionTransitionController::Reset() {
    _doorLeft->setAtX(_leftDoorOriginX);
    _doorRight->setAtX(_rightDoorOriginX);
}

Task<> FunctionTransitionController::Move(float left, float right, float seconds, Ease ease) {
    co_await scope.join();
    auto move = [&](Ref<Rect> door, float to) {
        return tweenTo([door] { return door->at().x; }, [door](float x) { door->setAtX(x); }, to, seconds)
            .target(door.get())
            .ease(ease)
            .ToPromise();
    };
    co_await All({move(_doorLeft, left), move(_doorRight, right)});
}

Task<> FunctionTransitionController::Show() {
    co_await scope.join();
    co_await Move(_doorLeft->at().x + _doorLeft->width(), _doorRight->at().x - _doorRight->width(),
                  _doorCloseAnimationDuration, _doorCloseAnimationEase);
    ActivateMechanism();
}

Task<> FunctionTransitionController::Hide(bool instant, bool destroyOnComplete) {
    co_await scope.join();
    DeactivateMechanism();
    co_await Move(_leftDoorOriginX, _rightDoorOriginX, instant ? 0 : _doorOpenAnimationDuration,
                  _doorOpenAnimationEase);
    if (destroyOnComplete) Destroy(&object());
}

void FunctionTransitionController::ActivateMechanism() {
    for (auto& wheel : {_spinWheel, _cogWheel}) wheel->Activate();
    if (_metallicCogwheelPlayer) _metallicCogwheelPlayer->PlayLoop(true);
}
void FunctionTransitionController::DeactivateMechanism() {
    for (auto& wheel : {_spinWheel, _cogWheel}) wheel->Deactivate();
    if (_metallicCogwheelPlayer) _metallicCogwheelPlayer->StopCurrent();
}

}
