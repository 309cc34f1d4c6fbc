#pragma once

#include "game/Kit/Items/ItemGridController.h"
#include "game/Kit/Items/ItemSocketController.h"
#include "game/Kit/SlideIns/SlideIn.h"
#include "game/UI/Inventory/DetailContents.h"
#include "game/UI/Inventory/EquipOffer.h"
#include "game/UI/Inventory/KindHeader.h"
#include "game/UI/Inventory/LevelTabs.h"
#include "game/UI/Inventory/MergePreview.h"
#include "game/UI/Inventory/Wardrobe.h"

namespace tindlewick::inventory {

/// What the pieces of a kind are looked at for.
ENUM(InventoryDetailTab, std::int32_t, Merge = 0, Sell, Gift, Rent, Destroy, Overview)

class InventoryDetailTabController : public kit::TabController<InventoryDetailTab> {
public:
    void ChangeTo(InventoryDetailTab tab) override {
        MoveToKeyTransform(tab);
        FireChangeKey(tab);
    }
};

/// All pieces of one kind of equipment, the best ones first; what is done with many is done with one level at a time.
/// What a pawn wears can only be taken off here: by two presses on its mark.
class InventoryEquipmentDetailsController : public Component {
public:
    void Open(items::ItemType type, const std::string& piece);    ///< which one is looked at first, if he has any
    Task<> OpenMergeAll();                                        ///< both for this kind at this level
    Task<> OpenDustAll();

private:
    void InitItemGrid();
    items::ItemGridController& list() const;    ///< small ones below the piece, or many to be marked
    void ShowAmounts();                         // that merging or dusting all would take
    std::shared_ptr<items::Filter> shownPieces() const;
    void InitAttributes();                                                    // those of nothing
    void ShowSockets(const std::vector<std::optional<items::Item>>& gems);    // one for each socket that it has
    bool CanBeChecked(const ItemView& view) const;
    bool IsOfOtherLevel(const ItemView& view);
    void Select(Pin<ItemView> view);
    void HandleTabChanged(InventoryDetailTab tab);
    void HandleLevelTabChanged(Level level);
    void HandleItemsUpdated() { _levelTabController->Recount(_itemType.identifier.type); }
    void HandleItemClicked(Ref<ItemView> view);
    void HandleItemChecked(Ref<ItemView> view, bool isChecked);
    Task<> HandleEquippedClick(Ref<ItemView> view);
    Task<> HandleAttributeClicked(Ref<items::AttributeController> row);
    void ShowIn(InventoryDetailTab tab);    ///< the piece that was looked at, marked or chosen there
    void RemoveFromMerge(Item item);

    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<Wardrobe> _wardrobe;
    Ref<KindHeader> _header;
    Ref<items::ItemAttributesController> _attributes;
    Ref<items::ItemGridController> _itemGridController, _copies;
    Ref<SceneObject> _allCopies;    // the last, and what they are
    Ref<Text> _copiesText;
    Ref<SceneObject> _scene;    // where the piece that is looked at stands
    Ref<InventoryLevelTabController> _levelTabController;
    Ref<InventoryDetailTabController> _inventoryTabController;
    Ref<InventoryMergePreviewController> _mergePreviewController;
    Ref<InventorySellContentController> _sellContentController;
    Ref<InventoryDestroyContentController> _destroyContentController;
    Ref<SceneObject> _piece, _overview, _multiMergeContainer, _multiDustContainer;
    Ref<EquipOffer> _equipOffer;
    Ref<Text> _mergeAmount, _dustAmount;
    std::vector<Ref<items::ItemSocketController>> _socketControllers;
    Ref<items::QualityAttributeController> _qualityController;
    Ref<SceneObject> _blessedContainer;    // what only a thing backed by a token has: its quality and its sockets
    FIELDS(_itemSubsystem, _armorySubsystem, _wardrobe, _header, _attributes, _itemGridController, _copies, _allCopies,
           _copiesText, _scene, _levelTabController, _inventoryTabController, _mergePreviewController,
           _sellContentController, _destroyContentController, _piece, _overview, _multiMergeContainer,
           _multiDustContainer, _equipOffer, _mergeAmount, _dustAmount, _socketControllers, _qualityController,
           _blessedContainer)
    OPERATIONS(OpenMergeAll, OpenDustAll)

    items::ItemType _itemType;
    Pin<ItemView> _selectedItemView;
    std::string _lastShown;
    Level _level{};                  // shown
    std::size_t _mergeable = 0;      // of its pieces
    Ref<ItemView> _readyToUnlock;    // the next press on it takes it off
};

}
