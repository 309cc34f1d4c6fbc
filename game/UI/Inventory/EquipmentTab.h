#pragma once

#include "game/Kit/Items/FilterController.h"
#include "game/Kit/Items/ItemGridController.h"
#include "game/UI/Inventory/TabContent.h"
#include "game/UI/Inventory/Wardrobe.h"

namespace tindlewick::inventory {

using items::Filter, items::ItemSubsystem, items::ItemType, items::ItemView, items::ItemViews;

/// Every kind of equipment that the filter lets through, as the piece that helps most, or the best one, and how many
/// like it are free; those the player has come first.
class InventoryEquipmentController : public TabContent {
public:
    void Activate() override;
    void OpenFilter() { _filterbarController->Open(); }
    void ResetFilter() { _filterbarController->Reset(); }
    Task<> OpenMergeAll();    ///< both for all that is owned, loose and in the filter
    Task<> OpenDustAll();

private:
    ItemViews BuildItemViews(const std::vector<ItemType>& itemTypes) const;
    using Ids = std::unordered_set<std::string>;
    Pin<ItemView> KindToView(const ItemType& type, const Ids& improving, const Ids& worn) const;
    void FilterItems();
    void HandleItemClicked(Ref<ItemView> itemView);
    std::shared_ptr<Filter> ownedInFilter() const;
    std::shared_ptr<Filter> mergeableInFilter() const;
    void ShowAmounts();    // that merging or dusting would take

    Asset<ItemSubsystem> _itemSubsystem;
    Ref<items::FilterbarController> _filterbarController;
    Ref<items::ItemGridController> _equipmentGridController;
    Asset<SceneObject> _equipmentDetailSliderTemplate;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<Wardrobe> _wardrobe;
    Ref<Selectable> _mergeAll, _dustAll;
    FIELDS(_itemSubsystem, _filterbarController, _equipmentGridController, _equipmentDetailSliderTemplate,
           _armorySubsystem, _wardrobe, _mergeAll, _dustAll)
    OPERATIONS(OpenFilter, ResetFilter, OpenMergeAll, OpenDustAll)

    items::NftType _open{};    // the kind in the panel beside
};

}
