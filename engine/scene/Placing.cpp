/*
 * Free helpers on the public interface of transforms and scene objects: they set places that need
 * a calculation, and they list or destroy children.
 */
#include "engine/scene/Placing.h"

namespace tindlewick {

void Reset(Transform& transform) {
    transform.setLocalPosition(vec3(0));
    transform.setLocalRotation(quat(1, 0, 0, 0));
    transform.setLocalScale(vec3(1));
}

void SetWorldScale(Transform& transform, vec3 scale) {
    // With its own scale at one, scale() yields what the parents contribute: below a parent of
    // scale 2, asking for 6 stores 3.
    transform.setLocalScale(vec3(1));
    transform.setLocalScale(scale / transform.scale());
}

vec3 Offset(const Transform& transform, vec3 offset) { return transform.position() + transform.rotation() * offset; }

void Set(Transform& transform, const Transform& other) { TransformSnapshot::World(other).Apply(transform); }

std::vector<SceneObject*> GetChildren(const SceneObject& parent, bool recursively) {
    std::vector<SceneObject*> all;
    for (auto& child : parent.children()) all.push_back(child.get());
    if (!recursively) return all;
    for (auto& child : parent.children()) {
        auto below = GetChildren(*child, true);
        all.insert(all.end(), below.begin(), below.end());
    }
    return all;
}

void Clear(const SceneObject& parent, bool recursively) {
    // Destroy only marks, so nothing leaves the tree during the loop.
    for (auto* child : GetChildren(parent, recursively)) Destroy(child);
}

}
