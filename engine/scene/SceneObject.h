#pragma once

#include "engine/scene/Component.h"

namespace tindlewick {

class Scene;

/// A node of the scene: name, place, components, children in order. Its parent or its scene keeps it.
class SceneObject final : public Object {
public:
    SceneObject() : _transform(*this) {}
    ~SceneObject() override;

    const std::string& name() const { return _name; }
    void setName(std::string name) { _name = std::move(name); }
    Transform& transform() { return _transform; }
    const Transform& transform() const { return _transform; }
    int layer = 0;    ///< cameras, lights and rays pick by it

    // ---- activity: its own flag, and whether it takes part
    bool isActiveSelf() const { return _activeSelf; }
    bool isActive() const { return _active; }
    void setActive(bool active);

    // ---- the tree
    SceneObject* parent() const { return _parent; }
    Scene* scene() const;
    std::span<const Pin<SceneObject>> children() const { return _children; }
    SceneObject* child(std::string_view name) const;
    SceneObject* at(std::string_view path) const;    ///< "Buttons/Yes"
    void setParent(SceneObject* parent,
                   bool keepWorldPlace = false);    ///< as its last child; none: into the active scene
    int siblingIndex() const;
    void setSiblingIndex(int index);
    bool isBelow(const SceneObject& other) const;    ///< or the same

    // ---- components
    std::span<const Pin<Component>> components() const { return _components; }
    Component* find(const ObjectInfo& type) const;
    Component& add(const ObjectInfo& type);
    template <class T> T& add() { return static_cast<T&>(add(infoOf<T>())); }
    template <class T> T* find() const;
    template <class T> T* findBelow(bool inactive = true) const;
    template <class T> std::vector<T*> findAllBelow(bool inactive = true) const;
    template <class T> T* findAbove() const;

private:
    friend class Component;
    friend class Scene;
    friend class Scenes;
    friend class Copier;
    friend class TemplateLoader;
    friend class Transform;
    template <class T> void collect(std::vector<T*>& found, bool inactive, bool first) const;
    void attach(Pin<SceneObject> child);
    Pin<SceneObject> detach();
    void refreshActivity() {
        Pin<SceneObject> self(this);
        refreshActivity({&self, 1});
    }
    static void refreshActivity(std::span<const Pin<SceneObject>> objects);
    void tellMoved();

    std::string _name;
    Transform _transform;
    SceneObject* _parent = nullptr;
    Scene* _scene = nullptr;    // of a root
    bool _activeSelf = true, _active = false, _doomed = false, _inert = false;
    std::vector<Pin<Component>> _components;
    std::vector<Pin<SceneObject>> _children;
};

/// A deep copy of the authored fields as they are now, from a template or a live object. References inside the tree
/// point into the copy. Named after the source, with "(Clone)", and appended as the last child.
SceneObject* Instantiate(const SceneObject& source, SceneObject* parent = nullptr);
SceneObject* Instantiate(const SceneObject& source, vec3 position, quat rotation, SceneObject* parent = nullptr);
template <class T> T* Instantiate(const SceneObject& source, SceneObject* parent = nullptr) {
    return Instantiate(source, parent)->template findBelow<T>();
}
template <std::derived_from<Component> T> T* Instantiate(const T& source, SceneObject* parent = nullptr) {
    return Instantiate(source.object(), parent)->template find<T>();
}
SceneObject* newObject(std::string name, SceneObject* parent = nullptr);    ///< an empty one

/// At the end of the frame, or after a delay; until then it is there as before. A dead object is no error.
void Destroy(Ref<SceneObject> object, float seconds = 0);
void Destroy(Ref<Component> component, float seconds = 0);

/// Does nothing for a missing object or an unchanged flag.
void SetActiveSafe(Ref<SceneObject> object, bool active);
void SetLayerRecursively(SceneObject& object, int layer);
template <class T> bool HasComponent(Ref<SceneObject> object) { return object && object->template find<T>(); }

// ---------------------------------------------------------------------------------------------------------------------
template <class T> T* SceneObject::find() const {
    if constexpr (std::derived_from<T, Component>) return static_cast<T*>(find(infoOf<T>()));
    else {
        for (auto& component : _components)
            if (auto* found = dynamic_cast<T*>(component.get())) return found;
        return nullptr;
    }
}
template <class T> void SceneObject::collect(std::vector<T*>& found, bool inactive, bool first) const {
    if (!inactive && !_active) return;
    if (auto* here = find<T>()) found.push_back(here);
    for (auto& child : _children) {
        if (first && !found.empty()) return;
        child->collect(found, inactive, first);
    }
}
template <class T> T* SceneObject::findBelow(bool inactive) const {
    std::vector<T*> found;
    collect(found, inactive, true);
    return found.empty() ? nullptr : found[0];
}
template <class T> std::vector<T*> SceneObject::findAllBelow(bool inactive) const {
    std::vector<T*> found;
    collect(found, inactive, false);
    return found;
}
template <class T> T* SceneObject::findAbove() const {
    for (auto* at = this; at; at = at->_parent)
        if (auto* found = at->find<T>()) return found;
    return nullptr;
}
template <class T> T* Component::find() const { return _object->find<T>(); }
template <class T> T* Component::findBelow(bool inactive) const { return _object->findBelow<T>(inactive); }
template <class T> T* Component::findAbove() const { return _object->findAbove<T>(); }
inline Transform& Component::transform() const { return _object->transform(); }

}
