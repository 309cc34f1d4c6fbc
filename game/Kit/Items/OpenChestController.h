#pragma once

#include "game/Kit/Items/AddItemsController.h"

namespace tindlewick::items {

/// The picture of a chest: it sways while it waits, and opens after a tap.
class HandleChestController : public Component {
public:
    void Init(Sprite closed);
    Task<> AnimateTap();
    Event<> OnChestOpened;    ///< a moment after its lid

private:
    void StartIdle();
    Task<> OpenChest();

    Ref<Image> _closeChestImage, _openChestImage;
    Ref<Text> _tapToOpenText;
    float _idleAnimationDuration = 0.3f, _idleAnimationDelay = 2, _idleAnimationRotationOffset = 5;
    float _tapAnimationDuration = 1.5f, _tapAnimationDelay = 0.1f, _tapWiggleIntensity = 3, _tapWiggleSpeed = 0.21f,
          _tapAnticipationScale = 0.7f;
    Event<> _onChestOpening, _onChestOpenImpact;
    FIELDS(OnChestOpened, _closeChestImage, _openChestImage, _tapToOpenText, _idleAnimationDuration,
           _idleAnimationDelay, _idleAnimationRotationOffset, _tapAnimationDuration, _tapAnimationDelay,
           _tapWiggleIntensity, _tapWiggleSpeed, _tapAnticipationScale, _onChestOpening, _onChestOpenImpact)
    OPERATIONS(AnimateTap)
    Tween _idleTween;
    bool _isTapped = false;
};

/// A chest that is opened by a tap, and then what was in it. Where there is a stage, its own scene does it better.
class OpenChestController : public Component {
public:
    void Init(NftType chestType, std::vector<NFTItem> itemsObtained);
    void Close();
    Event<> OnClose;

private:
    void Created() override;
    void SpawnAddItems();
    Asset<ItemSubsystem> _itemSubsystem;
    Asset<appearances::ItemsConfig> _itemsConfig;
    Ref<HandleChestController> _chest;
    Asset<SceneObject> _addItemsTemplate;
    FIELDS(OnClose, _itemSubsystem, _itemsConfig, _chest, _addItemsTemplate)
    OPERATIONS(Close)
    std::vector<NFTItem> _itemsObtained;
};

}
