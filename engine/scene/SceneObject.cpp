/*
 * Keeps the tree of scene objects and works out what in it takes part. An object is active if its
 * own flag is set, its parent is active and it isn't being destroyed; a root needs a scene instead
 * of a parent. setActive and setParent lead to refreshActivity, which carries the result down and
 * calls Created, Enabled and Disabled on the components. What becomes active is handed to
 * Scenes::enter, which lists it for its steps.
 */
#include "engine/scene/SceneObject.h"

#include "engine/scene/Copier.h"
#include "engine/scene/Scenes.h"

namespace tindlewick {

COMPONENT(Component, Object)
DATA_ASSET(SceneObject, Object)

SceneObject::~SceneObject() {
    for (auto& child : _children) child->_parent = nullptr;    // somebody may still keep its memory
}

// ---- activity ------------------------------------------------------------------------------------------------------
void SceneObject::setActive(bool active) {
    if (std::exchange(_activeSelf, active) != active) refreshActivity();
}

// Everything below is created before anything is enabled, and it is switched on or off only where something changed.
void SceneObject::refreshActivity(std::span<const Pin<SceneObject>> objects) {
    // Handles, not pins: a callback may end a component further on in the list, and the loops
    // below test each one before use.
    std::vector<Ref<Component>> changed;
    auto refresh = [&](auto& self, SceneObject& object, bool aboveActive) -> void {
        bool active = aboveActive && object._activeSelf && !object._inert;
        // An unchanged object ends the descent. A child whose own flag is off stays inactive when
        // its parent wakes, so nothing below it is visited.
        if (std::exchange(object._active, active) == active) return;
        for (auto& component : object._components) changed.push_back(component.get());
        for (auto& child : object._children) self(self, *child, active);
    };
    for (auto& object : objects)
        refresh(refresh, *object, !object->_parent ? object->_scene != nullptr : object->_parent->_active);

    // The object's activity is read again, since an earlier Created may have switched it off;
    // Created then waits for the next activation.
    for (auto& component : changed)
        if (component && component->_object->_active && !std::exchange(component->_created, true))
            guarded([&] { component->Created(); });
    for (auto& component : changed) {
        if (!component) continue;
        bool active = component->_object->_active && component->_enabled;
        // A callback may have changed the activity itself, and that inner call has already told
        // this component. The exchange keeps it from hearing twice.
        if (std::exchange(component->_active, active) == active) continue;
        if (active) Application::current().get<Scenes>().enter(*component);
        guarded([&] { active ? component->Enabled() : component->Disabled(); });
    }
}

void Component::setEnabled(bool enabled) {
    // Before Created only the flag is kept; refreshActivity reads it at the first activation.
    if (std::exchange(_enabled, enabled) == enabled || !_created) return;
    bool active = enabled && _object->_active;
    if (std::exchange(_active, active) == active) return;
    if (active) Application::current().get<Scenes>().enter(*this);
    guarded([&] { active ? Enabled() : Disabled(); });
}

// ---- the tree ------------------------------------------------------------------------------------------------------
Scene* SceneObject::scene() const {
    auto* root = this;
    while (root->_parent) root = root->_parent;
    return root->_scene;
}

SceneObject* SceneObject::child(std::string_view name) const {
    for (auto& child : _children)
        if (child->_name == name) return child.get();
    return nullptr;
}

SceneObject* SceneObject::at(std::string_view path) const {
    auto* found = this;
    // "Buttons/Yes" gives "Buttons" and drops 8 characters with the slash; "Yes" then drops min(3,
    // 4) and leaves nothing. An empty path finds the object itself, a missing name ends the walk
    // with none.
    while (found && !path.empty()) {
        auto name = path.substr(0, path.find('/'));
        path.remove_prefix(std::min(path.size(), name.size() + 1));
        found = found->child(name);
    }
    return const_cast<SceneObject*>(found);
}

void SceneObject::attach(Pin<SceneObject> child) {
    child->_parent = this;
    _children.push_back(std::move(child));
}

// Needs a parent or a scene. The pin is taken before the erase, which may drop the last other one,
// and goes to the caller to hang in elsewhere. Activity is left as it was.
Pin<SceneObject> SceneObject::detach() {
    Pin<SceneObject> self(this);
    auto& siblings = _parent ? _parent->_children : _scene->_roots;
    std::erase_if(siblings, [&](auto& sibling) { return sibling.get() == this; });
    _parent = nullptr;
    _scene = nullptr;
    return self;
}

void SceneObject::setParent(SceneObject* parent, bool keepWorldPlace) {
    // No parent before and after is a move only for an object that has no scene yet, such as a new
    // one. A root stays in the scene it has.
    if (parent == _parent && (parent || _scene)) return;
    if (parent && parent->isBelow(*this)) throw std::logic_error(fmt::format("'{}' can't stand below itself", _name));
    // Read before the detach, while the old parents still count.
    auto position = _transform.position();
    auto rotation = _transform.rotation();
    auto scale = _transform.scale();
    auto self = _parent || _scene ? detach() : Pin<SceneObject>(this);
    if (parent) parent->attach(self);
    else {
        auto& scene = Application::current().get<Scenes>().active();
        _scene = &scene;
        scene._roots.push_back(self);
    }
    _transform.touch();
    if (keepWorldPlace) {
        _transform.setPosition(position);
        _transform.setRotation(rotation);
        // Divided by the new parent's scale: 3 in the world below a parent of 2 is stored as 1.5.
        _transform.setLocalScale(parent ? scale / parent->transform().scale() : scale);
    }
    // Only what was active before the move hears Moved; what wakes up here has been told by the
    // refresh.
    bool wasActive = _active;
    refreshActivity();
    if (wasActive) tellMoved();
}

// Tells the object's own components, not those below it.
void SceneObject::tellMoved() {
    auto components = _components;    // one of them may add another
    for (auto& component : components)
        if (component->_created) guarded([&] { component->Moved(); });
}

int SceneObject::siblingIndex() const {
    std::span<const Pin<SceneObject>> siblings = _parent ? _parent->children() : _scene->roots();
    return int(std::ranges::find(siblings, this, &Pin<SceneObject>::get) - siblings.begin());
}

void SceneObject::setSiblingIndex(int index) {
    auto& siblings = _parent ? _parent->_children : _scene->_roots;
    auto from = siblings.begin() + siblingIndex();
    // An index below zero means the first place, one past the end the last.
    auto to = siblings.begin() + std::clamp(index, 0, int(siblings.size()) - 1);
    // The others keep their order. In A B C D, A moved to 2 gives B C A D, and D moved to 1 gives
    // A D B C.
    if (from < to) std::rotate(from, from + 1, to + 1);
    else std::rotate(to, from, from + 1);
    if (_active) tellMoved();
}

bool SceneObject::isBelow(const SceneObject& other) const {
    for (auto* at = this; at; at = at->_parent)
        if (at == &other) return true;
    return false;
}

// ---- components ----------------------------------------------------------------------------------------------------
Component* SceneObject::find(const ObjectInfo& type) const {
    for (auto& component : _components)
        if (component->info().is(type)) return component.get();
    return nullptr;
}

Component& SceneObject::add(const ObjectInfo& type) {
    // The companion goes in first, so that it is there when Created of this one runs. A type that
    // names itself must not recurse.
    if (type.companion && type.companion != &type && !find(*type.companion)) add(*type.companion);
    auto& component = Copier::addComponent(*this, type);
    // On an inactive object the callbacks wait for refreshActivity.
    if (!_active) return component;
    // Set before the call, so that a change of activity from inside Created doesn't call it again.
    component._created = true;
    guarded([&] { component.Created(); });
    component._active = component._enabled;
    if (component._active) {
        Application::current().get<Scenes>().enter(component);
        guarded([&] { component.Enabled(); });
    }
    return component;
}

void SetActiveSafe(Ref<SceneObject> object, bool active) {
    if (object) object->setActive(active);
}

void SetLayerRecursively(SceneObject& object, int layer) {
    object.layer = layer;
    for (auto& child : object.children()) SetLayerRecursively(*child, layer);
}

SceneObject* newObject(std::string name, SceneObject* parent) {
    auto object = Create<SceneObject>();
    object->setName(std::move(name));
    // From here the parent or the active scene keeps the object; the pin above ends with this
    // function.
    object->setParent(parent);
    return object.get();
}

}
