/*
 * Runs the shop's screen. A chosen tab comes through the tab controller's event to
 * HandleTabChanged, which puts the pages away and fills the one for that key. The key is kept, so
 * that enabling the screen again fills the same page anew. Tab buttons decide for themselves at
 * start whether they can be pressed.
 */
#include "game/UI/Shop/ShopController.h"

#include "engine/base/Enums.h"

namespace tindlewick::shop {

COMPONENT(kit::TabController<ProductType>, Component)
COMPONENT(ShopTabController, kit::TabController<ProductType>)
COMPONENT(ShopTabButton, Component)
COMPONENT(ShopController, Component)

// ---- the tabs
Task<> ShopTabButton::Start() {
    auto& category = _purchaseSubsystem->GetProductCategory(_productTab);
    _text->SetRef(category.buttonText);
    find<Toggle>()->setIsDisabled(!category.enabled);
    if (category.enabled) ValidateProviders();
    return {};
}
void ShopTabButton::ValidateProviders() {
    const bool isOpen = _productTab == ProductType::Gold ? _purchaseSubsystem->ValidateVersion()
                                                         : _purchaseSubsystem->HasProvider(_productTab);
    find<Toggle>()->setIsDisabled(!isOpen);
}

// ---- the screen
void ShopController::Created() {
    _tabController->OnKeyChange.add(this, &ShopController::HandleTabChanged);
    SetActiveSafe(_promoContainer, _purchaseSubsystem->ValidateVersion());
}

// Also when another screen over it has gone.
void ShopController::Enabled() { HandleTabChanged(_currentTab); }

void ShopController::HandleTabChanged(ProductType key) {
    _currentTab = key;
    // Dispose goes to hidden pages and to the chosen one too, so it must bear a page that was
    // never filled.
    for (auto& [type, content] : _tabContentConfig) {
        content->Dispose();
        content->ToggleEnable(type == key);
    }
    if (auto* content = _tabContentConfig.find(key)) (*content)->Init(key);
    _statusbar->HideWayTo(nameOf(key));
}

Task<> ShopController::HandleMetaDataUpdate() {
    co_await scope.join();
    co_await NextFrame();
    const auto wanted = HasTabToActivate();
    _tabController->ChangeTo(wanted == ProductType::None ? ProductType::Bundle : wanted);
}

ProductType ShopController::HasTabToActivate() const {
    auto* tab = metaData().find("tab");
    // An unknown name and a known one without a page both give None, which HandleMetaDataUpdate
    // turns into Bundle.
    const auto type = tab ? fromName<ProductType>(*tab) : std::nullopt;
    return type && _tabContentConfig.find(*type) ? *type : ProductType::None;
}
// Stages that a screen below shows too stay by themselves.
void ShopController::Close() {
    // The other pages had their Dispose at the last change of tab.
    if (auto* content = _tabContentConfig.find(_currentTab)) (*content)->Dispose();
    ui::UIInstancer::Instance()->LeaveFunction(&object());
}

void ShopController::EnterPromoCode() {
    ui::UIInstancer::Instance()->ShowPopup(player::PopupType::EnterPromoCode).forget();
}

}
