/*
 * Builds tweens that read and write a transform through its getters and setters. The plain ones
 * share one template, while the shakes hand their own pair of functions to the shake tween. They
 * hold the transform by reference and name its object as target, which ends them when the object
 * is gone.
 */
#include "engine/motion/TransformTweens.h"

namespace tindlewick {
namespace {

// The transform lives as long as its object, and the tween ends with that.
template <auto get, auto set, class T> Tween tween(Transform& transform, T to, float seconds) {
    // The getter and setter are fixed at compile time; T(...) makes the function return a value of
    // the tween's own type.
    return tweenTo([&transform] { return T((transform.*get)()); }, [&transform](T value) { (transform.*set)(value); },
                   to, seconds)
        .target(&transform.object());
}

}

Tween tweenPosition(Transform& transform, vec3 to, float seconds) {
    return tween<&Transform::position, &Transform::setPosition>(transform, to, seconds);
}
Tween tweenLocalPosition(Transform& transform, vec3 to, float seconds) {
    return tween<&Transform::localPosition, &Transform::setLocalPosition>(transform, to, seconds);
}
Tween tweenRotation(Transform& transform, quat to, float seconds) {
    return tween<&Transform::rotation, &Transform::setRotation>(transform, to, seconds);
}
Tween tweenLocalRotation(Transform& transform, quat to, float seconds) {
    return tween<&Transform::localRotation, &Transform::setLocalRotation>(transform, to, seconds);
}
Tween tweenLocalScale(Transform& transform, vec3 to, float seconds) {
    return tween<&Transform::localScale, &Transform::setLocalScale>(transform, to, seconds);
}
Tween shakePosition(Transform& transform, float seconds, const Shake& shake) {
    return tweenShake([&transform] { return transform.localPosition(); },
                      [&transform](vec3 place) { transform.setLocalPosition(place); }, seconds, shake)
        .target(&transform.object());
}
Tween shakeRotation(Transform& transform, float seconds, const Shake& degrees) {
    // Works on Euler angles rather than the quaternion, so that the swings add up as degrees on
    // each axis.
    return tweenShake([&transform] { return transform.localEuler(); },
                      [&transform](vec3 euler) { transform.setLocalEuler(euler); }, seconds, degrees)
        .target(&transform.object());
}

}
