#pragma once

#include "engine/scene/SceneObject.h"

namespace tindlewick {

class Camera;

/// What a camera shows of an object at a place of the screen.
struct Sighting {
    float aside = 0;       ///< how many pixels beside it that place is; 0 on it
    float distance = 0;    ///< of what is seen there, before the camera
};

/// Of an object and all that it wears and holds, in the pose of this moment. What lies flat on the ground doesn't
/// count. None when it is farther aside than that many pixels.
std::optional<Sighting> sightingAt(const SceneObject& object, const Camera& camera, vec2 place, float aside = 0);

}
