#pragma once

#include "engine/scene/SceneObject.h"

namespace tindlewick {

/// Copies trees by the descriptions of their types: only listed fields, the rest starts fresh.
class Copier {
public:
    /// Into an empty object that keeps its own name and parent; nothing is created or enabled yet.
    static void copyInto(const SceneObject& source, SceneObject& copy);
    /// Likewise, but only of the components that are wanted.
    using Filter = bool (*)(const Component& component);
    static void copyInto(const SceneObject& source, SceneObject& copy, Filter isWanted);
    static Component& addComponent(SceneObject& object, const ObjectInfo& type);
    /// A data asset of one's own, with the authored fields of another.
    static Pin<Object> copyAsset(const Object& source);

private:
    static void copyTree(const SceneObject& source, SceneObject& copy, Filter isWanted);
    static void redirectTree(SceneObject& copy);
    static void forget(const SceneObject& source);
    static void redirect(Handle& handle);
    static void redirect(const Type& type, void* value);
};

template <class T> Pin<T> copyOf(const T& asset) {
    auto copy = Copier::copyAsset(asset);
    return Pin<T>(static_cast<T*>(copy.get()));
}

}
