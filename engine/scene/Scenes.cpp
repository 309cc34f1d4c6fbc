/*
 * Drives components through their life in the passes of the application: starts, the three kinds
 * of update, then the destruction of what was marked. enter puts an activated component into the
 * start queue and its step lists, where runStep skips it until runStarts has begun its start.
 * Destroy marks for the end of the frame, while remove takes a whole scene down at once; both end
 * in destroyNow. Scenes pin their roots, but queues and lists hold handles that read as none once
 * their object is retired.
 */
#include "engine/scene/Scenes.h"

namespace tindlewick {

DATA_ASSET(Scene, Object)

Scenes::Scenes(Application& application) : _application(application), _kept(Create<Scene>()) {
    // This scene isn't in _scenes, so replacing the loaded scenes leaves its objects alone.
    _kept->_name = "Kept";
    application.addPass(Moment::Start, [this] { runStarts(); });
    application.addPass(Moment::FixedUpdate, [this] { runStep(_fixedUpdates, &Component::FixedUpdate); });
    application.addPass(Moment::Update, [this] { runStep(_updates, &Component::Update); });
    application.addPass(Moment::LateUpdate, [this] { runStep(_lateUpdates, &Component::LateUpdate); });
    application.addPass(Moment::Destruction, [this] { destroyMarked(); });
    application.atShutDown([this] {
        while (!_scenes.empty()) remove(*_scenes.back());
        while (!_kept->_roots.empty()) destroyNow(_kept->_roots);
        // Callbacks during the loops above may have marked more, and no later pass would take it.
        destroyMarked();
    });
}

// ---- scenes --------------------------------------------------------------------------------------------------------
Scene& Scenes::create(std::string name) {
    auto& scene = *_scenes.emplace_back(Create<Scene>());
    scene._name = std::move(name);
    if (!_active) _active = &scene;
    return scene;
}

void Scenes::fill(Scene& scene, SceneObject& tree) {
    // Taken out as a list of its own, which stays whole while callbacks change the scene's roots.
    // One refresh after the loop lets Created find every new root in place.
    auto fresh = std::exchange(tree._children, {});
    for (auto& root : fresh) {
        root->_parent = nullptr;
        root->_scene = &scene;
        scene._roots.push_back(root);
    }
    SceneObject::refreshActivity(fresh);
}

Scene* Scenes::find(std::string_view name) const {
    for (auto& scene : _scenes)
        if (scene->_name == name) return scene.get();
    return nullptr;
}

Scene& Scenes::active() {
    // The handle may read as none after its scene was removed. The first loaded scene stands in,
    // or a new one, so callers always get a scene.
    if (!_active) _active = _scenes.empty() ? &create("Untitled") : _scenes.front().get();
    return *_active;
}

void Scenes::remove(Scene& scene) {
    // The erase may drop the last other pin, and the scene is still used after it. The loop goes
    // on until roots added by callbacks are gone too.
    Pin<Scene> keep(&scene);
    while (!scene._roots.empty()) destroyNow(scene._roots);
    std::erase_if(_scenes, [&](auto& one) { return one.get() == &scene; });
    scene.retire();
    // If this was the active scene, retire has made the handle read as none.
    if (!_active && !_scenes.empty()) _active = _scenes.front().get();
}

void Scenes::merge(Scene& from, Scene& into) {
    for (auto& root : from._roots) {
        // No refresh is needed: the activity of a root depends on having a scene, not on which.
        root->_scene = &into;
        into._roots.push_back(root);
    }
    // Must come before remove, which would destroy the roots just moved.
    from._roots.clear();
    remove(from);
}

void Scenes::keep(SceneObject& object) {
    // A child below a kept root goes on, to become a root itself.
    if (object.scene() == _kept.get() && !object._parent) return;
    bool wasActive = object._active;
    auto self = object.detach();
    object._scene = _kept.get();
    _kept->_roots.push_back(self);
    object._transform.touch();
    // An active object stays active as a root. An inactive one may wake, because its old parent no
    // longer holds it back.
    if (!wasActive) object.refreshActivity();
}

SceneObject* Scene::root(std::string_view name) const {
    for (auto& root : _roots)
        if (root->name() == name) return root.get();
    return nullptr;
}

// ---- steps ---------------------------------------------------------------------------------------------------------
void Scenes::enter(Component& component) {
    auto steps = component.info().described->overrides;
    auto takesPart = [&](Step step) { return (steps & std::uint32_t(step)) != 0; };
    // Listed once for its whole life: a disabled component keeps its entries and is skipped by
    // runStep.
    if (!component._started && !std::exchange(component._queued, true)) {
        if (takesPart(Step::FixedUpdate)) _fixedUpdates.push_back(&component);
        if (takesPart(Step::Update)) _updates.push_back(&component);
        if (takesPart(Step::LateUpdate)) _lateUpdates.push_back(&component);
    }
    // Queued at each activation until started, since runStarts drops an entry that is inactive at
    // its turn. Of several entries, _started lets one through.
    if (!component._started) _starting.push_back(&component);
}

void Scenes::runStarts() {
    constexpr int most = 100;    // a start that adds components which add components …
    // Each round takes the queue out, as Start may add to it. What is left after 100 rounds waits
    // for the next pass.
    for (int round = 0; !_starting.empty() && round < most; ++round)
        for (auto& component : std::exchange(_starting, {})) {
            if (!component || !component->_active || std::exchange(component->_started, true)) continue;
            // The task isn't awaited: _started means begun, and updates may run before Start has
            // finished.
            guarded([&] { component->Start().forget(); });
        }
    // Emptied first, so a promise asked for while these resolve waits for the next pass.
    for (auto& promise : std::exchange(_afterStarts, {})) promise.Resolve();
}

Promise<> Scenes::afterStarts() { return _afterStarts.emplace_back(); }

void Scenes::runStep(List& list, void (Component::*step)()) {
    bool holes = false;
    // Goes by index up to the old size, because a step may append to the list; what it appends has
    // its turn in the next run. Holes are swept only afterwards, so that no index shifts.
    for (std::size_t i = 0, size = list.size(); i < size; ++i) {
        auto* component = list[i].get();
        if (!component) {
            holes = true;
            continue;
        }
        if (!component->_active || !component->_started) continue;
        // A step may destroy its own component; the memory has to last until it returns.
        Pin<Component> keep(component);
        guarded([&] { (component->*step)(); });
    }
    if (holes) sweep(list);
}

void Scenes::sweep(List& list) {
    std::erase_if(list, [](auto& component) { return !component; });
}

// ---- destruction ---------------------------------------------------------------------------------------------------
void Destroy(Ref<SceneObject> object, float seconds) {
    if (!object) return;
    // Captures a handle, so the delayed call does nothing if the object is gone by then. Half a
    // second becomes 500.
    if (seconds > 0) PlanAction(object.get(), [object] { Destroy(object); }, int(seconds * 1000));
    else Application::current().get<Scenes>().destroyLater(*object);
}

void Destroy(Ref<Component> component, float seconds) {
    if (!component) return;
    if (seconds > 0) PlanAction(component.get(), [component] { Destroy(component); }, int(seconds * 1000));
    else Application::current().get<Scenes>().destroyLater(*component);
}

void Scenes::destroyLater(SceneObject& object) {
    // The flag keeps a second Destroy from listing it twice.
    if (!std::exchange(object._doomed, true)) _doomedObjects.push_back(&object);
}
void Scenes::destroyLater(Component& component) {
    if (!std::exchange(component._doomed, true)) _doomedComponents.push_back(&component);
}

void Scenes::destroyMarked() {
    // Callbacks may mark more, which still goes in this pass. An object below one already
    // destroyed here reads as none at its turn.
    while (!_doomedObjects.empty() || !_doomedComponents.empty()) {
        for (auto& component : std::exchange(_doomedComponents, {}))
            if (component) destroyNow(*component);
        for (auto& object : std::exchange(_doomedObjects, {}))
            if (object) destroyNow(*object);
    }
}

void Scenes::destroyNow(Component& component) {
    // Both pins outlast the callbacks and the erase. The object is looked up now, before the
    // component is retired.
    Pin<Component> keep(&component);
    Pin<SceneObject> object(&*component._object);
    if (std::exchange(component._active, false)) guarded([&] { component.Disabled(); });
    if (component._created) guarded([&] { component.Destroyed(); });
    component.retire();
    component.scope.close();
    std::erase_if(object->_components, [&](auto& one) { return one.get() == &component; });
}

void Scenes::destroyNow(SceneObject& object) { destroyNow(std::vector{Pin<SceneObject>(&object)}); }

// Every component hears of it while all handles still read; then they read as none; then the scopes end.
void Scenes::destroyNow(std::vector<Pin<SceneObject>> roots) {
    // The pins hold everything until the scopes are closed, whatever callbacks do to the tree. The
    // roots came by value, as detach erases from the list they were copied from.
    std::vector<Pin<SceneObject>> objects;
    std::vector<Pin<Component>> components;
    auto collect = [&](auto& self, SceneObject& one) -> void {
        objects.push_back(Pin<SceneObject>(&one));
        for (auto& component : one._components) components.push_back(component);
        for (auto& child : one._children) self(self, *child);
    };
    // Parents come before what is below them, and callbacks follow that order.
    for (auto& root : roots) collect(collect, *root);
    // Nothing of it wakes up again in its last moment: it would never be switched off.
    for (auto& one : objects) one->_active = false, one->_inert = true;
    // Every Disabled comes before the first Destroyed; clearing the flag first keeps it to one
    // call.
    for (auto& component : components)
        if (std::exchange(component->_active, false)) guarded([&] { component->Disabled(); });
    for (auto& component : components)
        if (component->_created) guarded([&] { component->Destroyed(); });
    // Only the roots leave their place; what is below stays joined to them and goes when the last
    // pins do.
    for (auto& root : roots) root->detach();
    for (auto& component : components) component->retire();
    for (auto& one : objects) one->retire();
    for (auto& component : components) component->scope.close();
}

}
