#pragma once

#include "game/Core/Appearances/ItemsConfig.h"
#include "game/Core/Appearances/RewardsConfig.h"
#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/PooledGridController.h"

namespace tindlewick::assets {

/// A stock of the player that is no item: picture and amount (see Kit/Asset). A press tells whoever listens to the
/// asset itself.
class AssetController : public Component {
public:
    void Init(Pin<PlayerAsset> asset);
    void Init(AssetType type);    ///< the kind, without an amount
    void Init(AssetType type, int amount);
    const Pin<PlayerAsset>& asset() const { return _asset; }
    void FireAssetClicked() { _asset->FireAssetClicked(); }

private:
    void show(Pin<PlayerAsset> asset, std::string amount);
    Asset<appearances::AssetsConfig> _assetConfig;
    Asset<appearances::ItemsConfig> _itemsConfig;
    Ref<Image> _backgroundImage, _borderImage, _icon;
    Ref<Text> _amountText;
    Maybe<Text> _nameText;
    FIELDS(_assetConfig, _itemsConfig, _backgroundImage, _borderImage, _icon, _amountText, _nameText)
    OPERATIONS(FireAssetClicked)
    Pin<PlayerAsset> _asset;
};

class AssetElement : public kit::PooledElement<Pin<PlayerAsset>> {
public:
    const Pin<PlayerAsset>& data() const override { return find<AssetController>()->asset(); }
    void setData(const Pin<PlayerAsset>& asset) override { find<AssetController>()->Init(asset); }
};

/// A list of them. What has no appearance is left out.
class AssetGridController : public kit::PooledGridController<Pin<PlayerAsset>, AssetElement> {
public:
    using PooledGridController::Initialize;
    void Initialize() override;

private:
    Asset<appearances::AssetsConfig> _assetsConfig;
    FIELDS(_assetsConfig)
};

/// What an asset is for, and the way to where it is spent or found: stands beside its Popup.
class ViewAssetPopupController : public Component {
public:
    void Init(Pin<PlayerAsset> asset, bool readOnly);
    void Init(AssetType type, bool readOnly);
    bool IsUsable(AssetType type) const { return std::ranges::find(_useTypes, type) != _useTypes.end(); }
    bool IsReceivable(AssetType type) const { return std::ranges::find(_getTypes, type) != _getTypes.end(); }
    Task<> Use();
    Task<> Get();

private:
    void show(AssetType type, bool readOnly);
    Task<> GoTo(ui::MainMenuFunction function, std::string tab = "");

    Asset<appearances::AssetsConfig> _assetsConfig;
    Ref<Text> _assetTitle, _assetDescription;
    Ref<AssetController> _assetController;
    Ref<SceneObject> _useButton, _getButton, _cancelButton;
    std::vector<AssetType> _useTypes, _getTypes;
    FIELDS(_assetsConfig, _assetTitle, _assetDescription, _assetController, _useButton, _getButton, _cancelButton,
           _useTypes, _getTypes)
    OPERATIONS(Use, Get)
    AssetType _type{};
};

/// Opens that popup and waits until it is closed.
Task<> View(Pin<PlayerAsset> asset, bool readOnly);

/// Lets a button anywhere explain a stock.
class AssetViewer : public Component {
public:
    Task<> View();

private:
    AssetType _assetType{};
    bool _readOnly = false;    // without the ways to where it is spent or found
    FIELDS(_assetType, _readOnly)
    OPERATIONS(View)
};

}
