#pragma once

#include "engine/widgets/Image.h"
#include "game/Kit/Animations.h"

namespace tindlewick::kit {

/// An image that appears and then breathes, to draw the eye.
class ImageAlphaPulse : public Component {
public:
    void StartPulse(std::optional<float> target = {}, std::optional<float> duration = {},
                    std::optional<Ease> easing = {});
    void StopPulse(std::optional<float> duration = {}, std::optional<Ease> easing = {});

private:
    Task<> Start() override;
    void Destroyed() override { _pulsing.Kill(true); }
    Task<> pulse(float target, float duration, Ease easing);
    Task<> stop(float duration, Ease easing);

    float _targetAlpha = 0.5f, _pulseDuration = 0.25f;
    Ease _pulseEasing = Ease::Linear;
    bool _pulseOnStart = true;
    FIELDS(_targetAlpha, _pulseDuration, _pulseEasing, _pulseOnStart)
    Tween _pulsing;
    Latest _newest;
};

/// Swells and shrinks about its lower left corner, while it is active.
class Pulsating : public Component {
    Task<> Start() override;
    void Enabled() override;
    void Disabled() override;
    void swell();
    float _pulseScale = 1.2f, _pulseDuration = 0.8f;
    FIELDS(_pulseScale, _pulseDuration)
    vec3 _scale{1};
    bool _isReady = false;
};

/// Swells and shrinks when it is told to.
class PulseAnimator : public Component {
public:
    void Animate();
    void Stop();

private:
    void Created() override;
    void Update() override;
    AnimationSettingsFloat _pulseAnimation;
    bool _startWhenCreated = false;
    FIELDS(_pulseAnimation, _startWhenCreated)
    bool _animate = false;
};

/// Turns, a number of degrees a second.
class Rotating : public Component {
public:
    void Activate() { _running = true; }
    void Deactivate() { _running = false; }

private:
    void Created() override;
    void Update() override;
    bool _rotateLeft = true;
    int _rotationSpeed = 250;
    bool _randomStartRotation = true, _startWhenCreated = true;
    FIELDS(_rotateLeft, _rotationSpeed, _randomStartRotation, _startWhenCreated)
    bool _running = false;
    float _angle = 0;
};

/// Turns about all its own axes.
class Rotate : public Component {
    void Update() override;
    vec3 _rotation{0};
    float _speed = 1;
    FIELDS(_rotation, _speed)
};

/// A widget that floats up and down in its place, and slowly turns to one side and the other.
class Floating : public Component {
    void Created() override;
    void Update() override;
    float _height = 10, _turn = 34, _lean = 3, _seconds = 6;    // units, degrees about the upright, and aslant
    FIELDS(_height, _turn, _lean, _seconds)
    vec2 _place{0};
    float _tilt = 0, _age = 0;
};

/// Something in the world that floats up and down and sways.
class Hover : public Component {
public:
    void StartHover();

private:
    Task<> Start() override;
    float _hoverDistance = 0.5f, _hoverDuration = 1, _rotationAngle = 15, _rotationDuration = 1;
    FIELDS(_hoverDistance, _hoverDuration, _rotationAngle, _rotationDuration)
    vec3 _startPosition{0};
};

}
