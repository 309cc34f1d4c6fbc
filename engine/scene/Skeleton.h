#pragma once

#include "engine/scene/Component.h"

namespace tindlewick {

/// The template that a component asks for: its fields with their defaults, and a node for each of its references.
std::string skeletonOf(const ObjectInfo& component);

}
