#pragma once

#include "game/Kit/Assets/AssetController.h"
#include "game/Kit/TabController.h"
#include "game/UI/Inventory/DetailsScreen.h"
#include "game/UI/Inventory/TabContent.h"
#include "game/UI/Inventory/Wardrobe.h"

namespace tindlewick::inventory {

ENUM(InventoryTab, std::int32_t, Equipment = 0, Chests, Pets, Gems, Booster)

class InventoryTabController : public kit::TabController<InventoryTab> {
public:
    void ChangeTo(InventoryTab tab) override {
        MoveToKeyTransform(tab);
        FireChangeKey(tab);
    }
};

/// All that the player has, in five tabs. One of their contents is active at a time.
class InventoryController : public DetailsScreen {
public:
    void HandleMetaDataSet();    ///< "tab" opens it there

private:
    Task<> Start() override;
    void HandleInventoryTabChanged(InventoryTab tab);

    Asset<Wardrobe> _wardrobe;
    Ref<InventoryTabController> _inventoryTabController;
    Map<InventoryTab, Ref<TabContent>> _contents;
    FIELDS(_wardrobe, _inventoryTabController, _contents)
    OPERATIONS(HandleMetaDataSet)
};

/// Stocks that are no items: boosters, dust, energy and currencies.
class InventoryAssetsController : public TabContent {
public:
    Task<> HandleAssetClick(Ref<assets::PlayerAsset> asset);

private:
    void Enabled() override;
    void Disabled() override { _shown.end(); }
    Asset<assets::AssetsSubsystem> _assetsSubsystem;
    Ref<assets::AssetGridController> _assetGridController;
    FIELDS(_assetsSubsystem, _assetGridController)
    Scope _shown{scope};
};

}
