/*
 * Endless motions for widgets and objects in the world: fading, swelling, turning, floating.
 * ImageAlphaPulse, Pulsating, PulseAnimator and Hover hand theirs to a tween that loops there and
 * back; Rotating, Rotate and Floating work out their pose in Update from the frame time.
 * Pulsating, Floating and Hover swing about the pose they find when they are created or started,
 * so that pose has to be set by then.
 */
#include "game/Kit/Loops.h"

#include "engine/motion/TransformTweens.h"

#include <numbers>

namespace tindlewick::kit {

COMPONENT(ImageAlphaPulse, Component)
COMPONENT(Pulsating, Component)
COMPONENT(PulseAnimator, Component)
COMPONENT(Rotating, Component)
COMPONENT(Rotate, Component)
COMPONENT(Floating, Component)
COMPONENT(Hover, Component)

static constexpr int forEver = -1;

// ---- image -------------------------------------------------------------------------------------------------------
Task<> ImageAlphaPulse::Start() {
    if (_pulseOnStart) StartPulse();
    return {};
}

void ImageAlphaPulse::StartPulse(std::optional<float> target, std::optional<float> duration,
                                 std::optional<Ease> easing) {
    if (!find<Image>()) return;
    _pulsing.Kill();
    pulse(target.value_or(_targetAlpha), duration.value_or(_pulseDuration), easing.value_or(_pulseEasing)).forget();
}

Task<> ImageAlphaPulse::pulse(float target, float duration, Ease easing) {
    co_await scope.join();
    // pulse and stop share _newest, so a later call of either takes over from the one before.
    co_await _newest.newest();
    auto& image = *find<Image>();
    killTweens(&image);
    image.setAlpha(0);
    SetActiveSafe(&object(), true);
    // The loop begins only after a fade-in that reports success, and swings between full alpha and
    // the target.
    if (!co_await image.tweenAlpha(1, duration).ease(easing)) co_return;
    _pulsing = find<Image>()->tweenAlpha(target, duration).ease(easing).loops(forEver, LoopType::Yoyo);
}

void ImageAlphaPulse::StopPulse(std::optional<float> duration, std::optional<Ease> easing) {
    _pulsing.Kill(true);
    stop(duration.value_or(_pulseDuration), easing.value_or(_pulseEasing)).forget();
}

Task<> ImageAlphaPulse::stop(float duration, Ease easing) {
    co_await scope.join();
    co_await _newest.newest();
    co_await find<Image>()->tweenAlpha(0, duration).ease(easing);
    SetActiveSafe(&object(), false);
}

// ---- scale -------------------------------------------------------------------------------------------------------
Task<> Pulsating::Start() {
    auto& rect = *find<Rect>();
    auto before = rect.pivot();
    rect.setPivot({0, 0});
    // Moving the pivot alone would shift the widget: with pivot (0.5, 0.5) and size (100, 40), its
    // position goes down by (50, 20) and the picture stays where it was.
    rect.setAt(rect.at() - before * rect.size());
    _scale = transform().localScale();
    _isReady = true;
    swell();
    return {};
}

void Pulsating::swell() {
    tweenLocalScale(transform(), _scale * _pulseScale, _pulseDuration)
        .ease(Ease::InOutSine)
        .loops(forEver, LoopType::Yoyo);
}

void Pulsating::Enabled() {
    // Before Start the resting scale isn't known yet; Start then begins the first swelling itself.
    if (_isReady) swell();
}

void Pulsating::Disabled() {
    killTweens(&object());
    if (_isReady) transform().setLocalScale(_scale);
}

void PulseAnimator::Created() {
    _pulseAnimation.originalValue = transform().localScale().x;
    _animate = _startWhenCreated;
}

void PulseAnimator::Animate() {
    if (_animate) return;
    killTweens(&object(), true);
    _animate = true;
}

void PulseAnimator::Stop() {
    _animate = false;
    killTweens(&object(), true);
}

void PulseAnimator::Update() {
    // Animate only sets a flag; the loop starts here, in a frame in which nothing tweens the
    // object, and the check keeps later frames from adding another.
    if (!_animate || isTweening(&object())) return;
    transform().setLocalScale(vec3(1));
    tweenLocalScale(transform(), vec3(_pulseAnimation.targetValue), _pulseAnimation.duration)
        .ease(_pulseAnimation.easing)
        .loops(forEver, LoopType::Yoyo);
}

// ---- turns -------------------------------------------------------------------------------------------------------
void Rotating::Created() {
    if (_randomStartRotation) _angle = float(Application::current().random().range(0, 360));
    else _angle = transform().localEuler().z;
    transform().setLocalEuler({0, 0, _angle});
    _running = _startWhenCreated;
}

void Rotating::Update() {
    if (!_running) return;
    float way = float(_rotationSpeed) * Application::current().deltaTime();
    // Keeps the angle within one turn: 350 and a way of 25 give 375, which becomes 15. To the
    // right it runs below zero, towards -360.
    _angle = std::fmod(_angle + (_rotateLeft ? way : -way), 360.f);
    transform().setLocalEuler({0, 0, _angle});
}

void Rotate::Update() {
    auto turn = fromEuler(_rotation * _speed * Application::current().deltaTime());
    // Multiplied on the right, the turn is about the object's own axes, not its parent's.
    transform().setLocalRotation(transform().localRotation() * turn);
}

void Floating::Created() {
    _place = find<Rect>()->at();
    _tilt = transform().localEuler().z;
}
void Floating::Update() {
    _age += Application::current().deltaTime();
    // One full wave takes _seconds: with 6, way is a quarter turn after 1.5 s, and the widget is
    // at its highest, _height above _place.
    const float way = 2 * std::numbers::pi_v<float> * _age / _seconds;
    find<Rect>()->setAt(_place + vec2(0, _height * std::sin(way)));
    // It turns at another pace, or the eye would see how it repeats.
    transform().setLocalRotation(fromEuler({0, _turn * std::sin(way * 0.62f), 0})
                                 * fromEuler({0, 0, _tilt + _lean * std::sin(way * 0.5f)}));
}

Task<> Hover::Start() {
    _startPosition = transform().position();
    StartHover();
    return {};
}

void Hover::StartHover() {
    tweenTo([this] { return transform().position().y; },
            [this](float height) {
                // x and z are read anew at each step, so only the height belongs to this tween.
                auto place = transform().position();
                transform().setPosition({place.x, height, place.z});
            },
            _startPosition.y + _hoverDistance, _hoverDuration)
        .target(this)
        .ease(Ease::InOutSine)
        .loops(forEver, LoopType::Yoyo);
    tweenLocalRotation(transform(), transform().localRotation() * fromEuler({0, _rotationAngle, 0}), _rotationDuration)
        .ease(Ease::InOutSine)
        .loops(forEver, LoopType::Yoyo);
}

}
