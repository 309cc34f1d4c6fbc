/*
 * On a desktop, hides the system's pointer and moves a widget with the mouse instead; elsewhere
 * the widget switches itself off.
 */
#include "game/Kit/CustomCursor.h"

#include "engine/input/InputActions.h"

namespace tindlewick::kit {

COMPONENT(CustomCursor, Component)

Task<> CustomCursor::Start() {
    auto& platform = Application::current().platform();
    if (platform.kind() == Platform::Kind::Desktop) platform.hideCursor(true);
    else SetActiveSafe(&object(), false);
    return {};
}

void CustomCursor::LateUpdate() {
    auto& rect = *find<Rect>();
    // Screen coordinates have to be turned into those of the parent, in which the widget is
    // placed.
    if (auto mouse = inputDevices().mousePosition; mouse != _shownAt) rect.setAt(rect.above()->fromScreen(mouse));
    _shownAt = inputDevices().mousePosition;
}

void CustomCursor::Destroyed() { Application::current().platform().hideCursor(false); }

}
