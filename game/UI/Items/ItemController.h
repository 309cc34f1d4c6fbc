#pragma once

#include "engine/widgets/Text.h"
#include "engine/widgets/Toggle.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/UI/Config/ItemsConfig.h"
#include "game/UI/Items/ItemView.h"
#include "game/UI/Shared/Stars.h"

namespace tindlewick::items {

/// How well an item is made, in up to five stars and halves of them.
class QualityContainer : public Component {
public:
    void Init(float qualityValue);    ///< per cent

private:
    Ref<shared::Stars> _stars;
    FIELDS(_stars)
};

/// The card that shows an item everywhere. It follows its view; cards of lists are given one view after another.
class ItemController : public Component {
public:
    void Init(Pin<ItemView> view);
    const Pin<ItemView>& itemView() const { return _itemView; }
    std::string GetItemName() const;
    LocalizedString GetLocalizedItemName() const;

    void FireItemClicked();
    void FireItemCloseClicked();
    void FireItemChecked(bool isChecked);
    Task<> AnimateShow(float delay = 0);

private:
    void UpdateItem(Ref<ItemView>) { InitViewState().forget(); }
    Task<> InitViewState();
    void showRarity();
    void showSockets();
    void showFrame();

    Asset<ItemSubsystem> _itemSubsystem;
    Asset<appearances::ItemsConfig> _itemsConfig;
    Ref<Image> _rarityBackground, _itemImage, _borderImage;
    Maybe<Image> _rarityLevelBanner, _pawnTypeIcon;
    Maybe<Text> _itemLevel, _itemCountText;
    Maybe<Toggle> _selectionToggle, _checkableToggle;
    Maybe<QualityContainer> _quality;
    Maybe<SceneObject> _itemDetailsContainer, _pendingContainer, _closeButton, _goldSparkle;
    std::vector<Ref<Image>> _disabledImageList;
    std::vector<Ref<Image>> _sockets;    // the frames; each holds the image of its gem
    float _animationDuration = 0.25f;
    Ease _animationEase = Ease::OutCubic;
    FIELDS(_itemSubsystem, _itemsConfig, _rarityBackground, _itemImage, _borderImage, _rarityLevelBanner, _pawnTypeIcon,
           _itemLevel, _itemCountText, _selectionToggle, _checkableToggle, _quality, _itemDetailsContainer,
           _pendingContainer, _closeButton, _goldSparkle, _disabledImageList, _sockets, _animationDuration,
           _animationEase)
    OPERATIONS(FireItemClicked, FireItemCloseClicked, FireItemChecked)

    Pin<ItemView> _itemView;
};

}
