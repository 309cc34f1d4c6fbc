/*
 * Dims and brightens a whole stage by one share of its authored light. Each change goes through
 * show, and each new tween first kills the one before, so two never pull at the light together.
 */
#include "game/UI/Chests/StageLight.h"

namespace tindlewick::chests {

COMPONENT(StageLight, Component)

void StageLight::show(float share) {
    // Noted once, before the first change, so that shares don't multiply up: 0.5 and then 1 gives
    // the full light again.
    if (!_mood) {
        _mood = *_camera->blended;
        for (auto& lamp : _lamps) _strengths.push_back(lamp->strength);
    }
    _share = share;
    auto& now = *_camera->blended;
    now.sun = _mood->sun * share;
    now.fill = _mood->fill * share;
    now.glow = _mood->glow * share;
    now.flames = _mood->flames * share;
    for (std::size_t i = 0; i < _lamps.size(); ++i) _lamps[i]->strength = _strengths[i] * share;
}

void StageLight::turnTo(float share, float seconds) {
    killTweens(this);
    tweenTo([this] { return _share; }, [this](float now) { show(now); }, share, seconds).target(this);
}

Task<> StageLight::HoldBreath() {
    co_await scope.join();
    turnTo(_heldShare, _heldDuration);
    co_await WaitFor::Seconds(_heldDuration);
}

void StageLight::Flare() {
    killTweens(this);
    show(_flareShare);
    turnTo(1, _flareDuration);
}

void StageLight::Reset() {
    killTweens(this);
    if (_mood) show(1);
}

}
