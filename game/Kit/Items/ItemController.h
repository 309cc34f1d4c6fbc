#pragma once

#include "engine/widgets/Text.h"
#include "engine/widgets/Toggle.h"
#include "game/Core/Appearances/ItemsConfig.h"
#include "game/Core/Audio/SoundEffect.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Core/Settings/SettingsSubsystem.h"
#include "game/Kit/Items/ItemView.h"

namespace tindlewick::items {

class EquippedItemController;

/// The card that shows an item everywhere: its picture, its level and one mark. Its class and its sockets are only
/// there for who wants all details. It follows its view; cards of lists are given one view after another. Kit/ItemCard
/// has it alone, Kit/EquipmentCard with an ItemEquipmentController.
class ItemController : public Component {
public:
    void Init(Pin<ItemView> view, vec2 scale);
    void Init(Pin<ItemView> view) { Init(std::move(view), originScale()); }
    const Pin<ItemView>& itemView() const { return _itemView; }
    vec2 originScale() const;    ///< its own, also while it grows in
    std::string GetItemName() const;
    LocalizedString GetLocalizedItemName() const;
    std::vector<std::optional<Item>> GetSocketedGems(const ItemView& view) const;

    void FireItemClicked();
    void FireActionClicked();
    void FireItemCloseClicked();
    void FireItemChecked(bool isChecked);

    void UpdateView();                       ///< its view has another item now
    void RefreshItem();                      ///< the flags of its view, and how it answers to its button
    void SetImage(Sprite sprite);            ///< instead of that of its item
    void SetDefaultRarity(Rarity rarity);    ///< the plate of another rarity
    void ResetScale();                       ///< and stops growing
    Task<> AnimateShow(float delay = 0);     ///< it grows in
    Task<> AnimateImage(Item item);          ///< its picture bursts in

private:
    void Created() override;
    void Destroyed() override;
    void UpdateItem(Ref<ItemView>) { showState(); }
    void showImage(const Item& item);
    void showState();
    void showClass();
    void showSockets();
    void showMarks();
    void showFrame();
    void makeRoom();
    void showAction();

    Asset<ItemSubsystem> _itemSubsystem;
    Asset<appearances::ItemsConfig> _itemsConfig;
    Asset<settings::SettingsSubsystem> _settingsSubsystem;
    Ref<Image> _rarityBackground, _itemImage, _borderImage;
    Maybe<EquippedItemController> _equippedItemController;
    Maybe<Image> _pawnTypeIcon, _classInFoot, _closeButton, _better;
    Maybe<Text> _itemLevel, _itemCountText, _actionText;
    Maybe<Toggle> _selectionToggle, _checkableToggle;
    Maybe<Selectable> _actionButton;
    Maybe<SceneObject> _itemDetailsContainer, _pendingContainer, _goldSparkle, _nftSparkle;
    std::vector<Ref<Image>> _disabledImageList;
    std::vector<Ref<Image>> _sockets;    // the frames; each holds the image of its gem
    float _animationDuration = 0.25f;
    Ease _animationEase = Ease::OutCubic;
    bool _closesOnlyChosen = false;    // an accident is less likely
    float _pictureSize = 168;
    float _aside = 0;    // how far its picture gives way to what is marked at the left
    FIELDS(_pictureSize, _aside, _itemSubsystem, _itemsConfig, _settingsSubsystem, _rarityBackground, _itemImage,
           _borderImage, _equippedItemController, _pawnTypeIcon, _classInFoot, _closeButton, _better, _itemLevel,
           _itemCountText, _actionText, _selectionToggle, _checkableToggle, _actionButton, _itemDetailsContainer,
           _pendingContainer, _goldSparkle, _nftSparkle, _disabledImageList, _sockets, _closesOnlyChosen,
           _animationDuration, _animationEase)
    OPERATIONS(FireItemClicked, FireActionClicked, FireItemCloseClicked, FireItemChecked)

    Pin<ItemView> _itemView;
    vec2 _originScale{1};
    std::optional<float> _middle, _top;    // of its picture, and of its sockets, as they were made
};

/// Marks an item that a pawn wears by his face, or what can't be had yet by a lock. A press shakes it, and then counts
/// as one on the card.
class EquippedItemController : public Component {
public:
    void Init(Pin<ItemView> itemView);
    Task<> HandleClick();

private:
    Asset<appearances::ItemsConfig> _itemsConfig;
    Map<EquipState, Ref<Image>> _equipStateConfig;    // the lock of each state
    Maybe<Image> _face;
    Map<EquipState, Asset<audio::SoundEffect>> _equipStateSounds;
    float _shakeDuration = 0.3f;
    vec2 _shakeStrength{2};
    FIELDS(_itemsConfig, _equipStateConfig, _face, _equipStateSounds, _shakeDuration, _shakeStrength)
    OPERATIONS(HandleClick)
    Pin<ItemView> _itemView;
};

}
