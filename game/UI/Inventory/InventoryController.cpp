/*
 * Switches the inventory between its tabs and gives their contents a way to the details panel of
 * the screen around them. Tab changes, including those asked for by meta data, go through the tab
 * controller to HandleInventoryTabChanged, which turns the other contents off before it turns the
 * new one on.
 */
#include "game/UI/Inventory/InventoryController.h"

#include "engine/base/Enums.h"

namespace tindlewick::inventory {

COMPONENT(kit::TabController<InventoryTab>, Component)
COMPONENT(InventoryTabController, kit::TabController<InventoryTab>)
COMPONENT(InventoryController, DetailsScreen)
COMPONENT(TabContent, Component)
COMPONENT(InventoryAssetsController, TabContent)

// ---- the screen --------------------------------------------------------------------------------------------------
void InventoryController::HandleMetaDataSet() {
    auto* name = find<mainmenu::MainMenuFunctionController>()->metaData().find("tab");
    // A missing or unknown name leaves the tab as it is.
    if (auto tab = name ? fromName<InventoryTab>(*name) : std::nullopt) _inventoryTabController->ChangeTo(*tab);
}

Task<> InventoryController::Start() {
    // Not waited for, so the first tab comes up while the wardrobe may still be loading.
    _wardrobe->Load().forget();
    _inventoryTabController->OnKeyChange.add(this, &InventoryController::HandleInventoryTabChanged);
    // Called by hand once, for the tab that is current already.
    HandleInventoryTabChanged(_inventoryTabController->GetCurrentKey());
    return {};
}

void InventoryController::HandleInventoryTabChanged(InventoryTab tab) {
    if (tab == InventoryTab::Booster) CloseDetails();
    for (auto& [key, content] : _contents)
        if (key != tab) content->Deactivate();
    // A tab without an entry in _contents leaves all contents inactive.
    if (auto* content = _contents.find(tab)) (*content)->Activate();
}

// ---- what a tab has ----------------------------------------------------------------------------------------------
SceneObject& TabContent::openPanel(const SceneObject& source) {
    // Works only below a DetailsScreen, and so do the two methods after it.
    return findAbove<DetailsScreen>()->OpenDetails(source);
}
void TabContent::ChooseFirst(const items::ItemGridController& list) { findAbove<DetailsScreen>()->ChooseFirst(list); }
bool TabContent::hasDetails() const { return findAbove<DetailsScreen>()->hasDetails(); }

// ---- stocks ------------------------------------------------------------------------------------------------------
void InventoryAssetsController::Enabled() {
    auto& stocks = _assetsSubsystem->GetAssets();
    // Disabled ends _shown, so that enabling again doesn't add the handler twice.
    for (auto& stock : stocks) _shown.on(stock->OnAssetClicked, this, &InventoryAssetsController::HandleAssetClick);
    _assetGridController->Initialize(stocks);
}

Task<> InventoryAssetsController::HandleAssetClick(Ref<assets::PlayerAsset> asset) {
    Pin<assets::PlayerAsset> clicked(asset.get());
    return assets::View(clicked, false);
}

}
