/*
 * Shows a stock of the player as picture and amount, and explains in a popup what it is for. The
 * popup offers ways to where the stock is spent or found: the two lists of types set on the
 * component decide which buttons appear, and the switches here decide where they lead. The free
 * functions at the end spawn that popup, fill it and only then show it.
 */
#include "game/Kit/Assets/AssetController.h"

#include "engine/base/Culture.h"
#include "engine/base/Enums.h"
#include "game/Kit/Assets/EnergyInfo.h"

namespace tindlewick::assets {

COMPONENT(AssetController, Component)
COMPONENT(kit::PooledElement<Pin<PlayerAsset>>, Component)
COMPONENT(AssetElement, kit::PooledElement<Pin<PlayerAsset>>)
COMPONENT(AssetGridController::Grid, kit::PooledScrollRectController)
COMPONENT(AssetGridController, AssetGridController::Grid)
COMPONENT(ViewAssetPopupController, Component)
COMPONENT(AssetViewer, Component)

using ui::MainMenuFunction;

// ---- one ---------------------------------------------------------------------------------------------------------
void AssetController::show(Pin<PlayerAsset> asset, std::string amount) {
    _asset = std::move(asset);
    // An empty amount means that none is to be seen: the text is switched off, and the lone "x"
    // written next stays hidden.
    SetActiveSafe(&_amountText->object(), !amount.empty());
    _amountText->setText("x" + amount);
    auto* appearance = _assetConfig->GetAppearance(_asset->data.type);
    // Without an appearance only the amount is up to date; picture, frame and name are left as
    // they were. The grid drops such assets before it builds its elements.
    if (!appearance) return;
    auto& rarity = _itemsConfig->GetRarityAppearance(appearance->rarity);
    _backgroundImage->setSprite(rarity.backgroundImage);
    _borderImage->setColor(rarity.color);
    appearances::showOnCard(*_icon, appearance->icon);
    if (_nameText) _nameText->SetRef(appearance->title);
}

void AssetController::Init(Pin<PlayerAsset> asset) {
    // Must be read before the asset is moved into show.
    auto amount = AssetsSubsystem::GetAssetAmount(asset->data);
    show(std::move(asset), std::move(amount));
}
void AssetController::Init(AssetType type) { show(Create<PlayerAsset>(NakamaAsset{.type = type}), ""); }
// The text is made from the int, not from the float in the asset, which holds whole numbers
// exactly only up to 16,777,216. With commas for grouping, 1500 becomes "x1,500".
void AssetController::Init(AssetType type, int amount) {
    show(Create<PlayerAsset>(NakamaAsset{.type = type, .amount = float(amount)}), culture().format(amount, "N0"));
}

// ---- all ---------------------------------------------------------------------------------------------------------
void AssetGridController::Initialize() {
    // Has to happen before the base builds the elements, since it works on the same list. It
    // changes that list itself, so the dropped assets are gone from data() too.
    std::erase_if(data(), [this](auto& asset) { return !_assetsConfig->GetAppearance(asset->data.type); });
    PooledGridController::Initialize();
}

// ---- what it is for ----------------------------------------------------------------------------------------------
void ViewAssetPopupController::Init(Pin<PlayerAsset> asset, bool readOnly) {
    // The type is read first, because the next line gives the asset away.
    show(asset->data.type, readOnly);
    _assetController->Init(std::move(asset));
}
void ViewAssetPopupController::Init(AssetType type, bool readOnly) {
    show(type, readOnly);
    _assetController->Init(type);
}

// Where a stock is spent. None means that there is no such place, and Use then does nothing.
static MainMenuFunction placeOfUse(AssetType type) {
    switch (type) {
    case AssetType::Runestones: return MainMenuFunction::Heroes;
    case AssetType::DustUncommon:
    case AssetType::DustRare:
    case AssetType::DustEpic:
    case AssetType::DustLegendary: return MainMenuFunction::Forge;
    case AssetType::BattleTowerAttempts:
    case AssetType::BattleTowerRerolls: return MainMenuFunction::BattleTower;
    case AssetType::ZELT:
    case AssetType::PremiumCurrency: return MainMenuFunction::Shop;
    default: return MainMenuFunction::None;
    }
}

void ViewAssetPopupController::show(AssetType type, bool readOnly) {
    _type = type;
    if (auto* appearance = _assetsConfig->GetAppearance(type)) {
        _assetTitle->SetRef(appearance->title);
        _assetDescription->SetRef(appearance->description);
    }
    // A use needs three things: the popup isn't read-only, the type is listed as usable, and the
    // menu has the page. Finding it needs no page check. Cancel appears only when both other
    // buttons are hidden, so a read-only popup shows Cancel alone.
    const bool isUsable = !readOnly && IsUsable(type) && ui::UIInstancer::HasMainMenuFunction(placeOfUse(type)),
               isReceivable = !readOnly && IsReceivable(type);
    SetActiveSafe(_useButton, isUsable);
    SetActiveSafe(_getButton, isReceivable);
    SetActiveSafe(_cancelButton, !isUsable && !isReceivable);
}

Task<> ViewAssetPopupController::GoTo(MainMenuFunction function, std::string tab) {
    co_await scope.join();
    auto& instancer = *ui::UIInstancer::Instance();
    ui::MetaData metaData;
    if (!tab.empty()) {
        // The page that is open now is noted before the new one is spawned, while it is still the
        // current one. Without a tab neither entry is sent.
        metaData.set("tab", tab);
        metaData.set("originalFunction", std::string(nameOf(instancer.GetCurrentMainMenuFunction())));
    }
    co_await instancer.SpawnMainMenuFunction(function, metaData);
    // Answered only after the page has been spawned, so a failure thrown on the way leaves the
    // popup as it is.
    find<popups::Popup>()->No();
}

// ZELT is spent on the "Chests" tab of the shop, while Get leads to its "Gold" tab; the other
// types open their page without a tab.
Task<> ViewAssetPopupController::Use() {
    const auto place = placeOfUse(_type);
    return place == MainMenuFunction::None ? Task<>{} : GoTo(place, _type == AssetType::ZELT ? "Chests" : "");
}

Task<> ViewAssetPopupController::Get() {
    switch (_type) {
    case AssetType::Runestones:
    case AssetType::ZELTBooster:
    case AssetType::XPBooster:
    case AssetType::DustUncommon: return GoTo(MainMenuFunction::Shop);
    case AssetType::DustRare:
    case AssetType::DustEpic:
    case AssetType::DustLegendary: return GoTo(MainMenuFunction::Inventory);
    case AssetType::BattleTowerAttempts:
    case AssetType::BattleTowerRerolls: return GoTo(MainMenuFunction::BattleTower);
    case AssetType::ZELT: return GoTo(MainMenuFunction::Shop, "Gold");
    case AssetType::PremiumCurrency: return GoTo(MainMenuFunction::Shop, "PremiumCurrency");
    case AssetType::Stamina: return EnergyInfoController::Open(EnergyType::Stamina);
    case AssetType::Cashgames: return EnergyInfoController::Open(EnergyType::CashGames);
    default: return {};
    }
}

// ---- from anywhere -----------------------------------------------------------------------------------------------
template <class Stock> static Task<> open(Stock stock, bool readOnly) {
    // Stock is either an asset with its amount or a bare type, and picks the matching Init. If no
    // popup comes, the call ends quietly.
    auto popup = co_await ui::UIInstancer::Instance()->SpawnPopup(player::PopupType::ViewAsset);
    if (!popup) co_return;
    popup->template find<ViewAssetPopupController>()->Init(std::move(stock), readOnly);
    co_await popup->Show();
}

Task<> View(Pin<PlayerAsset> asset, bool readOnly) { return open(std::move(asset), readOnly); }
Task<> AssetViewer::View() { return open(_assetType, _readOnly); }

}
