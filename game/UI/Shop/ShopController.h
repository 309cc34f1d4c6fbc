#pragma once

#include "game/Kit/Assets/Statusbar.h"
#include "game/Kit/TabController.h"
#include "game/UI/Shop/ShopContentController.h"

namespace tindlewick::shop {

class ShopTabController : public kit::TabController<ProductType> {
public:
    void ChangeTo(ProductType key) override {
        MoveToKeyTransform(key);
        FireChangeKey(key);
    }
};

/// A page of the shop: its name, and whether anything on it can be bought here.
class ShopTabButton : public Component {
    Task<> Start() override;
    void ValidateProviders();
    Asset<iap::PurchaseSubsystem> _purchaseSubsystem;
    Ref<Text> _text;
    ProductType _productTab = ProductType::Chests;
    FIELDS(_purchaseSubsystem, _text, _productTab)
};

/// The shop, with a page for each kind of goods. Whoever opens it may say by "tab" which one comes first.
class ShopController : public Component {
public:
    void HandleTabChanged(ProductType key);
    Task<> HandleMetaDataUpdate();
    ProductType HasTabToActivate() const;    ///< None: whichever
    void Close();
    void EnterPromoCode();

private:
    void Created() override;
    void Enabled() override;
    const ui::MetaData& metaData() const { return find<mainmenu::MainMenuFunctionController>()->metaData(); }

    Asset<iap::PurchaseSubsystem> _purchaseSubsystem;
    Ref<ShopTabController> _tabController;
    Map<ProductType, Ref<ShopContentController>> _tabContentConfig;
    Ref<SceneObject> _promoContainer;
    Ref<mainmenu::StatusbarController> _statusbar;
    FIELDS(_purchaseSubsystem, _tabController, _tabContentConfig, _promoContainer, _statusbar)
    OPERATIONS(HandleMetaDataUpdate, Close, EnterPromoCode)
    ProductType _currentTab = ProductType::Bundle;
};

}
