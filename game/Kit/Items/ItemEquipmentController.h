#pragma once

#include "game/Core/Settings/SettingsSubsystem.h"
#include "game/Kit/Items/ItemAttributes.h"
#include "game/Kit/Items/ItemController.h"

namespace tindlewick::items {

/// What the card of a piece of equipment has beside the item: its ancient power, a mark if there are gems in it, and
/// how well it is made, for who wants all details or where that decides. It stands on the card, and its Init is the one
/// to call (see Kit/EquipmentCard).
class ItemEquipmentController : public Component {
public:
    void Init(Pin<ItemView> view, vec2 scale);
    void Init(Pin<ItemView> view) { Init(std::move(view), _itemController->originScale()); }
    void Clear();    ///< an empty card
    const Pin<ItemView>& itemView() const { return _itemView; }
    std::string ItemName() const { return _itemController->GetItemName(); }

    void UpdateView();    ///< its view has another item, or is greyed out
    void ResetView() { _itemController->ResetScale(); }
    void SetRarity(Rarity rarity) { _itemController->SetDefaultRarity(rarity); }
    void HandleQuality();
    Task<> AnimateQuality();    ///< it bursts in
    Task<> AnimateImage() { return _itemController->AnimateImage(_itemView->item); }

private:
    void Created() override;
    void showEquipment();

    Asset<ItemSubsystem> _itemSubsystem;
    Asset<settings::SettingsSubsystem> _settingsSubsystem;
    Ref<ItemController> _itemController;
    Maybe<AttributeContainer> _attributeContainer;
    Maybe<Text> _quality;
    Maybe<SceneObject> _socketLock, _limited;    // the second where a match counts less of it
    FIELDS(_itemSubsystem, _settingsSubsystem, _itemController, _attributeContainer, _quality, _socketLock, _limited)
    Pin<ItemView> _itemView;
};

/// A place for one item. A press on the item takes it out; what may lie in it, its screen decides.
class EquipmentSlotController : public Component {
public:
    bool IsEmpty() const { return !_item; }
    ItemEquipmentController& ItemController() const { return *_itemController; }
    void AddItem(Item item);
    void RemoveItem();
    void FireEmptyClicked() { onEmptyClicked(); }
    Event<Ref<ItemView>> onRemoveItem;    ///< only when its player took it out
    Event<> onEmptyClicked;

private:
    void Created() override { RemoveItem(); }
    void HandleItemRemove(Ref<ItemView> view);
    Ref<ItemEquipmentController> _itemController;
    Ref<SceneObject> _emptyContainer;
    FIELDS(onRemoveItem, onEmptyClicked, _itemController, _emptyContainer)
    OPERATIONS(FireEmptyClicked)
    Pin<ItemView> _item;
};

/// One slot of a pawn as its editor keeps it: the card, what lies on it, and what may.
class ItemSlot {
public:
    ItemSlot(ItemEquipmentController& itemController, Category category)
        : _itemController(&itemController), _category(category) {}

    void AddItem(Pin<ItemView> itemView) { _itemView = std::move(itemView); }
    void SwitchItem(Item item);    ///< the card shows it at the next change
    void Select() { select(true); }
    void Deselect() { select(false); }
    void ToggleSelect() { select(_itemView && !_itemView->selected); }

    ItemEquipmentController& itemController() const { return *_itemController; }
    const Pin<ItemView>& itemView() const { return _itemView; }
    Category category() const { return _category; }

private:
    void select(bool isSelected);
    Ref<ItemEquipmentController> _itemController;
    Pin<ItemView> _itemView;
    Category _category;
};

}
