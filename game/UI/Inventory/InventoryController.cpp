#include "game/UI/Inventory/InventoryController.h"

#include "engine/base/Enums.h"

namespace tindlewick::inventory {

COMPONENT(shared::TabController<InventoryTab>, Component)
COMPONENT(InventoryTabController, shared::TabController<InventoryTab>)
COMPONENT(InventoryController, Component)
COMPONENT(TabContent, Component)
COMPONENT(InventoryAssetsController, TabContent)

// ---- the screen --------------------------------------------------------------------------------------------------
void InventoryController::HandleMetaDataSet() {
    auto* name = find<mainmenu::MainMenuFunctionController>()->metaData().find("tab");
    if (auto tab = name ? fromName<InventoryTab>(*name) : std::nullopt) _inventoryTabController->ChangeTo(*tab);
}

Task<> InventoryController::Start() {
    _wardrobe->Load().forget();
    _inventoryTabController->OnKeyChange.add(this, &InventoryController::HandleInventoryTabChanged);
    HandleInventoryTabChanged(_inventoryTabController->GetCurrentKey());
    return {};
}

void InventoryController::HandleInventoryTabChanged(InventoryTab tab) {
    CloseDetails();
    for (auto& [key, content] : _contents)
        if (key != tab) content->Deactivate();
    if (auto* content = _contents.find(tab)) (*content)->Activate();
}

// ---- the panel beside the list -----------------------------------------------------------------------------------
SceneObject& InventoryController::OpenDetails(const SceneObject& source) {
    auto before = _details;
    auto& panel = ui::UIInstancer::Instance()->SpawnSlider(source, &object());
    _details = &panel;
    panel.onClosed.add(this, [this, closed = Ref(&panel)] {
        if (_details == closed) _details = {};
    });
    if (before) before->Hide(true, true);
    return panel.object();
}

void InventoryController::CloseDetails() {
    if (_details) _details->Close();
}

void InventoryController::LateUpdate() {
    auto margin = _body->margin();
    margin.right = 0;
    if (auto* panel = _details ? _details->object().child("Panel") : nullptr) {
        constexpr float gap = 32;
        auto &content = *_body->above(), &screen = *find<Rect>();
        const auto inner = content.onScreen(), outer = screen.onScreen();
        const float beside = (outer.x + outer.width - inner.x - inner.width) * screen.width() / outer.width;
        margin.right = std::max(0.f, panel->find<Rect>()->width() + gap - beside);
    }
    if (margin != _body->margin()) _body->setMargin(margin);
}

Task<> KeepInSight(Ref<items::ItemGridController> kinds, items::ItemTypeIdentifier identifier) {
    co_await kinds->scope.join();
    co_await WaitFor::Frames(2);    // by then it is laid out anew
    auto found = kinds->GetItemViewControllerByItemTypeIdentifier(identifier);
    if (found && found->itemController) kinds->findBelow<ScrollView>()->show(*found->itemController->find<Rect>());
    else co_await kinds->ScrollToItemByItemTypeIdentifier(identifier, 0.2f);
}

// ---- what a tab has ----------------------------------------------------------------------------------------------
SceneObject& TabContent::openPanel(const SceneObject& source) {
    return findAbove<InventoryController>()->OpenDetails(source);
}
void TabContent::CloseDetails() { findAbove<InventoryController>()->CloseDetails(); }
bool TabContent::hasDetails() const { return findAbove<InventoryController>()->hasDetails(); }

// ---- stocks ------------------------------------------------------------------------------------------------------
void InventoryAssetsController::Enabled() {
    auto& stocks = _assetsSubsystem->GetAssets();
    for (auto& stock : stocks) _shown.on(stock->OnAssetClicked, this, &InventoryAssetsController::HandleAssetClick);
    _assetGridController->Initialize(stocks);
}

Task<> InventoryAssetsController::HandleAssetClick(Ref<assets::PlayerAsset> asset) {
    Pin<assets::PlayerAsset> clicked(asset.get());
    return assets::View(clicked, false);
}

}
