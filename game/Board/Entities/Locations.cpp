/*
 * Finds the named points of a figure's model and makes an object for each on first demand. Both
 * Get overloads build a name and share one list, so asking again gives the same object as long as
 * it lives.
 */
#include "game/Board/Entities/Locations.h"

#include "engine/base/Enums.h"
#include "engine/motion/Animator.h"

namespace tindlewick::entities {

COMPONENT(Locations, Component)

// The copy of a figure that stood on the board has its points, and what was attached to them.
void Locations::Created() {
    for (auto& child : object().children())
        if (child->name().starts_with("static.") || child->name().starts_with("rigged.")) Destroy(child);
}

SceneObject* Locations::point(const std::string& name) {
    for (auto& point : _points)
        if (point && point->name() == name) return point.get();
    auto* animator = find<Animator>();
    // A failure isn't remembered, so a later call asks the model again.
    if (!animator || !animator->model().spot(name)) return nullptr;
    auto* made = newObject(name, &object());
    made->add<Socket>().follow();
    return _points.emplace_back(made).get();
}

// The prefix keeps apart names that both enums have, such as Head and Neck.
SceneObject* Locations::Get(StaticLocation location) { return point("static." + std::string(nameOf(location))); }
SceneObject* Locations::Get(RiggedLocation location) { return point("rigged." + std::string(nameOf(location))); }

// The points themselves stay, so pointers to them from Get remain good.
void Locations::Clear() {
    for (auto& point : _points)
        if (point)
            for (auto& attached : point->children()) Destroy(attached);
}

}
