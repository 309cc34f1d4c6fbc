/*
 * Looks once, at creation, whether the library has a .yaml template of a given name: OnlyWith
 * hides its object without one, Slot fills itself from it or hides.
 */
#include "game/Kit/OnlyWith.h"

#include "engine/scene/Library.h"

namespace tindlewick::kit {

COMPONENT(OnlyWith, Component)
COMPONENT(Slot, Component)

static bool isThere(const std::string& name) { return library().source()->read(name + ".yaml").has_value(); }

bool OnlyWith::isMet() const { return _screen.empty() || isThere(_screen); }

void OnlyWith::Created() {
    if (!isMet()) SetActiveSafe(&object(), false);
}

void Slot::Created() {
    if (isThere(_content)) Instantiate(library().get(_content), &object());
    else SetActiveSafe(&object(), false);
}

}
