/*
 * Keeps whether something is selected or targeted and tells the listeners; the flags can refuse a
 * choice, but not its end.
 */
#include "game/Board/Entities/Parts.h"

namespace tindlewick::entities {

COMPONENT(Selectable, Component)
COMPONENT(Targetable, Component)
COMPONENT(Damageable, Component)
COMPONENT(Healable, Component)
COMPONENT(Killable, Component)
COMPONENT(Attacker, Component)
COMPONENT(Healer, Component)
COMPONENT(Exclude, Component)

void Selectable::Select() {
    if (!isSelectable) return;
    _selected = true;
    OnSelected();
}

// Raises its event even if nothing was selected, so listeners have to bear repeats.
void Selectable::Deselect() {
    _selected = false;
    OnDeselected();
}

void Targetable::Target() {
    if (!isTargetable) return;
    _targeted = true;
    OnTargeted();
}

void Targetable::Untarget() {
    _targeted = false;
    OnUntargeted();
}

}
