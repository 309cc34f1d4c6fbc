/*
 * Turns Escape into a click on this object's own button, as long as nothing lies over it.
 */
#include "game/Kit/BackButton.h"

#include "engine/widgets/Interface.h"

namespace tindlewick {

COMPONENT(BackButton, Component)

void BackButton::Enabled() {
    auto& escape = _controls->UI.Escape;
    escape.setEnabled(true);
    _listening.atEnd(escape.performed.add(this, [this](const InputContext&) { HandleEscape(); }));
}

void BackButton::HandleEscape() {
    const auto isShown = [](auto& one) { return one && one->isActive(); };
    if (std::ranges::any_of(Application::current().get<Overlaid>().shown, isShown)) return;
    // Whatever covers the button is hit in its place, and then the press is dropped.
    auto* top = Interface::current().hit(find<Rect>()->onScreen().middle());
    if (top && top->object().isBelow(object())) find<Button>()->Click();
}

}
