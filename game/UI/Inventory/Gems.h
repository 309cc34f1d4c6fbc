#pragma once

#include "game/Kit/Items/ItemGridController.h"
#include "game/Kit/SlideIns/SlideIn.h"
#include "game/UI/Inventory/DetailContents.h"
#include "game/UI/Inventory/KindHeader.h"
#include "game/UI/Inventory/LevelTabs.h"
#include "game/UI/Inventory/TabContent.h"

namespace tindlewick::inventory {

/// Every kind of gem, with how many loose ones there are; those that the player has come first.
class InventoryGemController : public TabContent {
public:
    void Activate() override;

private:
    void InitItemGrid();
    Pin<ItemView> TypeToView(const items::ItemType& type) const;
    void HandleItemClicked(Ref<ItemView> view);
    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<items::ItemGridController> _gemsGridController;
    Asset<SceneObject> _gemDetailsSliderTemplate;
    FIELDS(_itemSubsystem, _gemsGridController, _gemDetailsSliderTemplate)
    items::NftType _open{};    // the kind in the panel beside
};

ENUM(GemDetailTab, std::int32_t, Sell = 0, Destroy)

class InventoryGemDetailTabController : public kit::TabController<GemDetailTab> {};

/// All gems of one kind, a level at a time, to be sold or turned into dust.
class InventoryGemDetailsController : public Component {
public:
    void Open(items::ItemType type);
    Task<> OpenDustAll();

private:
    void InitItemGrid();
    void HandleTabChanged(GemDetailTab tab);
    void HandleLevelChanged(Level level);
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
    Level _level{};    // shown
};

}
