#pragma once

#include "engine/scene/SceneObject.h"

namespace tindlewick::tools {

vec3 middleOf(SceneObject& target);               ///< a figure's chest, the middle of anything else
vec3 hitPoint(SceneObject& target, vec3 from);    ///< where a blow from there meets its surface

}
