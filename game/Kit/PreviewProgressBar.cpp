/*
 * Moves a bar and an optional paler preview bar to their values, at once or by a tween. The public
 * setters choose the value, image and timing and leave the rest to run(), which writes the member
 * through a pointer and calls show() to turn both values into fill amounts.
 */
#include "game/Kit/PreviewProgressBar.h"

#include "engine/base/Numbers.h"

namespace tindlewick::kit {

COMPONENT(PreviewProgressBar, Component)

void PreviewProgressBar::show() {
    // The lower bound keeps the division valid when both limits are equal. With limits 0 and 200,
    // a value of 50 fills 0.25.
    const float range = std::max(1e-9f, _maxValue - _minValue);
    _slider->setFillAmount((_value - _minValue) / range);
    if (_previewSlider) _previewSlider->setFillAmount((_previewValue - _minValue) / range);
}

Promise<> PreviewProgressBar::run(float PreviewProgressBar::* bar, const Ref<Image>& image, float value, bool animated,
                                  float duration, Ease ease) {
    // Without an image the stored value stays as it was, and the caller gets a settled promise.
    if (!image) return Promise<>::Resolved();
    killTweens(image.get(), true);
    // The tolerance grows with the target: for 1000 a difference below 0.001 counts as arrived.
    if (!animated || std::abs(this->*bar - value) < 1e-6f * std::max(1.f, std::abs(value))) {
        this->*bar = value;
        show();
        return Promise<>::Resolved();
    }
    Promise<> arrived;
    // The promise is resolved on a kill as well as on completion, so a caller who waits for this
    // run is let go when a later one replaces it.
    tweenTo([this, bar] { return this->*bar; },
            [this, bar](float now) {
                this->*bar = now;
                show();
            },
            value, duration)
        .target(image.get())
        .ease(ease)
        .onComplete([arrived] { arrived.Resolve(); })
        .onKill([arrived] { arrived.Resolve(); });
    return arrived;
}

Promise<> PreviewProgressBar::SetValue(float value, bool instant) {
    bool animated = _animateSlider && !instant;
    // The preview takes the timing of the main bar here, so that both travel together.
    auto preview =
        run(&PreviewProgressBar::_previewValue, _previewSlider, value, animated, _animationDuration, _animationEase);
    return All({SetOnlyValue(value, instant), preview});
}
Promise<> PreviewProgressBar::SetOnlyValue(float value, bool instant) {
    return run(&PreviewProgressBar::_value, _slider, value, _animateSlider && !instant, _animationDuration,
               _animationEase);
}
Promise<> PreviewProgressBar::SetPreviewValue(float value, bool instant) {
    return run(&PreviewProgressBar::_previewValue, _previewSlider, value, _animatePreviewSlider && !instant,
               _previewAnimationDuration, _previewAnimationEase);
}

void PreviewProgressBar::SetMinValue(float value) {
    _minValue = value;
    show();
}
void PreviewProgressBar::SetMaxValue(float value) {
    _maxValue = value;
    show();
}

}
