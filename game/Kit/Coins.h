#pragma once

#include "engine/motion/Ease.h"
#include "engine/widgets/Rect.h"

namespace tindlewick::kit {

/// A new coin springs out of the middle of its parent, and comes to rest somewhere around it.
Rect& SpringOut(const SceneObject& prefab, SceneObject& parent, float radius, float seconds, Ease ease);

}
