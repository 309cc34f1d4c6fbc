/*
 * Passes presses on a card to the view's listeners, unless the view is pending.
 */
#include "game/Kit/Items/ItemView.h"

namespace tindlewick::items {

// ReadyToUnlock goes the same way as Equipped.
void ItemView::FireItemClicked() {
    if (pending) return;
    (equipState == EquipState::NotEquipped ? OnItemClicked : OnItemEquippedClicked)(this);
}

void ItemView::FireActionClicked() {
    if (!pending) OnItemActionClicked(this);
}

}
