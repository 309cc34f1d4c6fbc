#include "game/UI/Items/ItemView.h"

#include "engine/base/Culture.h"

namespace tindlewick::items {

void ItemView::FireItemClicked() {
    if (pending) return;
    (equipState == EquipState::NotEquipped ? OnItemClicked : OnItemEquippedClicked)(this);
}

float AttributeStack::QualityPercent() const { return 1 + 99 * std::clamp(float(quality) / 255, 0.f, 1.f); }
std::string AttributeStack::QualityFormatted() const { return FormatWholePercentage(QualityPercent()); }

GemAttribute ItemLookup::GetGemAttribute(const Item& gem) const {
    auto code = std::uint32_t(gem.itemType.identifier.type);
    return code >> 28 == 0xc ? GemAttribute(1 + (code & 0xf)) : GemAttribute::None;
}

std::string FormatWholePercentage(float percentage) { return culture().format(percentage, "0.#") + "%"; }

}
