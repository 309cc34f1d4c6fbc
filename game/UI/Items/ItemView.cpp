/*
 * Routes a card's click by its equip state and reads a gem's attribute from its type code.
 */
#include "game/UI/Items/ItemView.h"

namespace tindlewick::items {

void ItemView::FireItemClicked() {
    if (pending) return;
    (equipState == EquipState::NotEquipped ? OnItemClicked : OnItemEquippedClicked)(this);
}

GemAttribute ItemLookup::GetGemAttribute(const Item& gem) const {
    auto code = std::uint32_t(gem.itemType.identifier.type);
    // 0xc0000002 gives attribute 3; a code whose top hex digit isn't c gives None.
    return code >> 28 == 0xc ? GemAttribute(1 + (code & 0xf)) : GemAttribute::None;
}

}
