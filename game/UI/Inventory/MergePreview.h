#pragma once

#include "engine/widgets/Button.h"
#include "game/Kit/Items/ItemEquipmentController.h"

namespace tindlewick::inventory {

using items::Item, items::ItemView;

/// Three places for pieces that shall be merged, and what would come of them.
class InventoryMergePreviewController : public Component {
public:
    void Init();    ///< empties them
    void AddItem(const Item& item);
    void RemoveItem(const Item& item);
    Task<> OpenMergeItems();
    Event<Item> _onRemoveItemFromPreview;    ///< taken out here, or another one took its place

private:
    void Created() override;
    void Enabled() override { Init(); }
    void UpdatePreviewItem();
    const Item& itemIn(std::size_t slot) const { return _mergeItemSlots[slot]->ItemController().itemView()->item; }
    int indexOf(const Item& item) const;    // -1: in none

    std::vector<Ref<items::EquipmentSlotController>> _mergeItemSlots;
    Ref<items::ItemEquipmentController> _finalSlot;
    Ref<Text> _mergeButtonText;
    Ref<Selectable> _mergeButton;
    Asset<SceneObject> _mergeItemsPopupTemplate;
    FIELDS(_mergeItemSlots, _finalSlot, _mergeButtonText, _mergeButton, _mergeItemsPopupTemplate)
    OPERATIONS(OpenMergeItems)
};

}
