#pragma once

#include "engine/scene/SceneObject.h"

// Places of scene objects that take more than one number, and whole families of them.
namespace tindlewick {

void Reset(Transform& transform);    ///< where its parent is, as it is turned, at its own size
void SetWorldScale(Transform& transform, vec3 scale);
/// The point that lies that far along its own axes. Its size doesn't stretch the way.
vec3 Offset(const Transform& transform, vec3 offset);
void Set(Transform& transform, const Transform& other);    ///< there in the world, with the same size below its parent

/// Its children, or all below it: those of one parent stand together, before what is below them.
std::vector<SceneObject*> GetChildren(const SceneObject& parent, bool recursively = false);
void Clear(const SceneObject& parent, bool recursively = false);    ///< destroys them

}
