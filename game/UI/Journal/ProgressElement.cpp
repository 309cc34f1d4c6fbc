/*
 * Shows one step of a row as open or completed: Init sets the state at once and stops a flame
 * still growing, while Complete fills the slider first, then swaps the sprite and lets the flame
 * grow.
 */
#include "game/UI/Journal/ProgressElement.h"

#include "engine/motion/TransformTweens.h"

namespace tindlewick::journal {

COMPONENT(ProgressElement, Component)

void ProgressElement::Init(bool completed, int index) {
    _isCompleted = completed;
    _progressSlider->SetOnlyValue(completed, true);
    _targetImage->setSprite(completed ? _claimableBackgroundSprite : _openSprite);
    if (_indexText) _indexText->setText(std::to_string(index));
    if (!_flame) return;
    killTweens(&_flame->object());
    _flame->transform().setLocalScale(vec3(completed));
}

Task<> ProgressElement::Complete() {
    co_await scope.join();
    // Set before the animation is awaited, so ShowMarkers doesn't start Complete again while it
    // runs.
    _isCompleted = true;
    co_await _progressSlider->SetOnlyValue(1);
    _targetImage->setSprite(_claimableBackgroundSprite);
    if (_flame)
        co_await tweenLocalScale(_flame->transform(), vec3(1), _fillAnimationSettings.duration)
            .ease(_fillAnimationSettings.easing);
}

}
