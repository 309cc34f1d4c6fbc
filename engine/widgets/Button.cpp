#include "engine/widgets/Button.h"

namespace tindlewick {

COMPONENT(Selectable, Widget)
COMPONENT(Button, Selectable)

bool Selectable::isInteractable() const {
    if (!_interactable) return false;
    for (auto* at = &object(); at; at = at->parent())
        if (auto* group = at->find<OpacityGroup>(); group && group->isEnabled()) {
            if (!group->interactable()) return false;
            if (group->ignoresParents()) break;
        }
    return true;
}

float Selectable::reach() const {
    constexpr float finger = 96;
    auto size = rect().size();
    return std::max(0.f, (finger - std::min(size.x, size.y)) / 2);
}

void Selectable::Disabled() { _isHeld = _isPressed = _isHovered = false; }

// Drawn out, it springs back; drawn in again, it is pressed again.
void Selectable::OnPointerEnter(PointerEvent&) {
    _isHovered = true;
    _isPressed = _isHeld;
}
void Selectable::OnPointerExit(PointerEvent&) { _isHovered = _isPressed = false; }
void Selectable::OnPointerDown(PointerEvent&) { _isHeld = _isPressed = true; }
void Selectable::OnPointerUp(PointerEvent&) { _isHeld = _isPressed = false; }

void Button::Click() {
    if (isActive() && isInteractable()) onClick();
}
void Button::OnPointerClick(PointerEvent&) { Click(); }

}
