#pragma once

#include "engine/scene/SceneObject.h"

namespace tindlewick {

/// One loaded scene: the objects without a parent, in order.
class Scene : public Object {
public:
    const std::string& name() const { return _name; }
    std::span<const Pin<SceneObject>> roots() const { return _roots; }
    SceneObject* root(std::string_view name) const;
    template <class T> T* find(bool inactive = true) const {
        for (auto& root : _roots)
            if (auto* found = root->findBelow<T>(inactive)) return found;
        return nullptr;
    }

private:
    friend class Scenes;
    friend class SceneObject;
    friend class SceneLoading;
    std::string _name;
    std::vector<Pin<SceneObject>> _roots;
};

/// The scenes of an application, and the steps of its components. Loading by key is in SceneLoading.h.
class Scenes {
public:
    explicit Scenes(Application& application);

    Scene& create(std::string name);               ///< an empty one; the first becomes the active one
    void fill(Scene& scene, SceneObject& tree);    ///< its children move into the scene and come to life together
    Scene* find(std::string_view name) const;
    std::span<const Pin<Scene>> loaded() const { return _scenes; }
    Scene& active();    ///< where objects without a parent go, and whose light is used
    void setActive(Scene& scene) { _active = &scene; }
    void remove(Scene& scene);                 ///< destroys it completely, now
    void merge(Scene& from, Scene& into);      ///< moves its objects and drops it
    void destroyLater(SceneObject& object);    ///< at the end of the frame
    void destroyLater(Component& component);
    Promise<> afterStarts();           ///< resolves once the first updates of what is new have run
    void keep(SceneObject& object);    ///< across scene changes: moves it, as a root, into a scene of its own

private:
    friend class Component;
    friend class SceneObject;
    using List = std::vector<Ref<Component>>;

    void enter(Component& component);    // it became active: it takes part in its steps
    void runStarts();
    void runStep(List& list, void (Component::*step)());
    void destroyMarked();
    static void destroyNow(SceneObject& object);
    static void destroyNow(std::vector<Pin<SceneObject>> roots);
    static void destroyNow(Component& component);
    static void sweep(List& list);

    Application& _application;
    std::vector<Pin<Scene>> _scenes;
    Pin<Scene> _kept;
    Ref<Scene> _active;
    List _starting, _fixedUpdates, _updates, _lateUpdates;
    std::vector<Promise<>> _afterStarts;
    std::vector<Ref<SceneObject>> _doomedObjects;
    std::vector<Ref<Component>> _doomedComponents;
};

}
