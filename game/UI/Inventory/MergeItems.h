#pragma once

#include "game/Core/Items/MergeCandidates.h"
#include "game/Kit/Items/ItemAttributes.h"
#include "game/Kit/Items/ItemEquipmentController.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Popups/Popup.h"
#include "game/UI/Inventory/MergeFlight.h"

namespace tindlewick::inventory {

using items::Item, items::ItemView;

/// Asks before three pieces become one: what it will be worth beside the best of them, and which gems are in them. Once
/// the server has taken them, they fly together.
class InventoryMergeItemsPopupController : public Component {
public:
    Promise<player::PopupResult> Open(const items::MergeMatch& input, const Item& output);
    Task<> Confirm();

private:
    void Created() override;
    void ShowGems();
    Asset<items::ItemSubsystem> _itemSubsystem;
    std::vector<Ref<items::ItemEquipmentController>> _inputItems;
    Ref<items::ItemEquipmentController> _outputItem;
    Ref<items::ItemAttributesController> _outputAttributes;
    Ref<items::QualityAttributeController> _qualityAttribute;
    Ref<Text> _title, _itemName;
    Ref<SceneObject> _gems, _outputGemTemplate;
    Ref<loading::Loadable> _confirmLoadable;
    Ref<MergeFlight> _flight;
    FIELDS(_itemSubsystem, _inputItems, _outputItem, _outputAttributes, _qualityAttribute, _title, _itemName, _gems,
           _outputGemTemplate, _confirmLoadable, _flight)
    OPERATIONS(Confirm)

    items::MergeMatch _input;
    std::optional<items::AttributeStack> _toAttributes;
};

}
