/*
 * Declares the gem tab, which offers one card per kind, and the panel behind a card, where the
 * gems of that kind are sold or destroyed. The panel keeps its kind and the shown level, while the
 * tab controllers hold the keys from which its grid is filled.
 */
#pragma once

#include "game/Kit/Items/ItemGridController.h"
#include "game/Kit/SlideIns/SlideIn.h"
#include "game/UI/Inventory/DetailContents.h"
#include "game/UI/Inventory/KindHeader.h"
#include "game/UI/Inventory/KindsTab.h"
#include "game/UI/Inventory/LevelTabs.h"

namespace tindlewick::inventory {

class InventoryGemController : public KindsTab {
    std::vector<items::ItemType> Kinds() const override { return FirstOfEach(items::ItemSubsystem::GemTypes()); }
    Pin<ItemView> TypeToView(const items::ItemType& type) const override;    ///< with how many loose ones there are
};

ENUM(GemDetailTab, std::int32_t, Sell = 0, Destroy)

class InventoryGemDetailTabController : public kit::TabController<GemDetailTab> {};

/// All gems of one kind, a level at a time, to be sold or turned into dust.
class InventoryGemDetailsController : public KindDetails {
public:
    void Open(items::ItemType type) override;
    Task<> OpenDustAll();

private:
    // Reads the kind, the level tab and the content tab, so _itemType has to be set before it
    // runs.
    void InitItemGrid();
    void HandleTabChanged(GemDetailTab tab);
    void HandleLevelChanged(Level level);
    // Only the level tabs are recounted here; the grid is filled by the handlers of tab and level
    // changes.
    void HandleItemsUpdated() { _levelTabController->Recount(_itemType.identifier.type); }
    void HandleItemClicked(Ref<ItemView> view);
    void HandleItemChecked(Ref<ItemView> view, bool isChecked);

    Asset<appearances::ItemsConfig> _itemsConfig;
    Asset<appearances::AttributesConfig> _attributesConfig;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<KindHeader> _header;
    Ref<InventoryGemDetailTabController> _tabController;
    Ref<InventoryLevelTabController> _levelTabController;
    Ref<items::ItemGridController> _itemGridController;
    Ref<InventorySellContentController> _sellContentController;
    Ref<InventoryDestroyContentController> _destroyContentController;
    Ref<Text> _attributes, _levelItemName;
    FIELDS(_itemsConfig, _attributesConfig, _itemSubsystem, _header, _tabController, _levelTabController,
           _itemGridController, _sellContentController, _destroyContentController, _attributes, _levelItemName)
    OPERATIONS(OpenDustAll)
    items::ItemType _itemType;
    // Compared with the incoming level, so that only a real change resets the grid.
    Level _level{};    // shown
};

}
