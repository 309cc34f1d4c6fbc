#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"

/// Tweens of a place in the scene. Their target is its scene object.
namespace tindlewick {

Tween tweenPosition(Transform& transform, vec3 to, float seconds);    ///< in the world
Tween tweenLocalPosition(Transform& transform, vec3 to, float seconds);
Tween tweenRotation(Transform& transform, quat to, float seconds);
Tween tweenLocalRotation(Transform& transform, quat to, float seconds);
Tween tweenLocalScale(Transform& transform, vec3 to, float seconds);
Tween shakePosition(Transform& transform, float seconds, const Shake& shake);
Tween shakeRotation(Transform& transform, float seconds, const Shake& degrees);

}
