/*
 * Adds to an item card what equipment has beside it, and keeps such cards in two kinds of slot.
 * The card's controller and its inner ItemController share one view: Init and UpdateView let the
 * inner card go first, then showEquipment sets power, limit mark, socket lock and quality from
 * that view. EquipmentSlotController makes a new view for each item and swaps between card and
 * empty place. ItemSlot holds a view that others gave it and shows changes by a new Init of the
 * card.
 */
#include "game/Kit/Items/ItemEquipmentController.h"

#include "engine/motion/TransformTweens.h"

namespace tindlewick::items {

COMPONENT(ItemEquipmentController, Component)
COMPONENT(EquipmentSlotController, Component)

// ---- the card ----------------------------------------------------------------------------------------------------
void ItemEquipmentController::Created() {
    // The choice to show quality in percent can change while the card is on screen, so the card
    // follows it without a new Init.
    _settingsSubsystem->OnSettingsChanged.add(this, &ItemEquipmentController::HandleQuality);
}

void ItemEquipmentController::Init(Pin<ItemView> view, vec2 scale) {
    _itemView = std::move(view);
    // These flags are written into the view itself, not into a copy, so whoever else holds this
    // view sees them too. They are set before the inner Init so that it already finds them.
    _itemView->isGroup = _itemView->showItemDetails = false;
    _itemView->showEquipmentDetails = true;
    _itemController->Init(_itemView, scale);
    showEquipment();
}

void ItemEquipmentController::Clear() {
    auto empty = Create<ItemView>(Item{ItemType::None(), {}});
    empty->buyable = empty->showItemImage = false;
    empty->forceNftFrame = true;
    Init(empty);
}

void ItemEquipmentController::UpdateView() {
    if (!_itemView) return;
    _itemController->UpdateView();
    showEquipment();
}

void ItemEquipmentController::showEquipment() {
    HandleQuality();
    if (_attributeContainer) {
        _attributeContainer->Init(*_itemView, Attribute::AncientPower);
        // Power needs all three: the view wants details, the item is owned, and a stack is found
        // for it.
        SetActiveSafe(&_attributeContainer->object(),
                      _itemView->showEquipmentDetails && _itemView->isOwned() && stackOf(*_itemView, *_itemSubsystem));
    }
    SetActiveSafe(_limited, _itemView->countedLevel.has_value());
    SetActiveSafe(_socketLock, _itemView->showEquipmentSocketLock
                                   && std::ranges::any_of(_itemController->GetSocketedGems(*_itemView),
                                                          [](auto& gem) { return gem.has_value(); }));
}

void ItemEquipmentController::HandleQuality() {
    // A change of settings can call this before the first Init, when there is no view yet.
    if (!_itemView || !_quality) return;
    const bool hasQuality = _itemView->isOwned() && _itemView->isEquipment() && !_itemView->showItemCount;
    const bool isWanted = _itemView->showQualityInPercent || _settingsSubsystem->settings().ShowQualityInPercent();
    SetActiveSafe(&_quality->object(), hasQuality && isWanted);
    if (!hasQuality || !isWanted) return;
    const auto stack = stackOf(*_itemView, *_itemSubsystem);
    // A stack that can't be found leaves the text empty rather than keeping that of the item
    // before.
    _quality->setText(stack ? stack->QualityFormatted() : "");
}

// Needs a view and a quality text. HandleQuality comes first so that the text is right before it
// is seen. The fade isn't awaited: it runs beside the shrinking from double size, and both take
// half a second.
Task<> ItemEquipmentController::AnimateQuality() {
    co_await scope.join();
    HandleQuality();
    auto& quality = *_quality;
    quality.setAlpha(0);
    quality.transform().setLocalScale(vec3(2));
    quality.tweenAlpha(1, 0.5f).ease(Ease::OutQuint);
    co_await tweenLocalScale(quality.transform(), vec3(1), 0.5f).ease(Ease::OutQuint);
}

// ---- a place for one ---------------------------------------------------------------------------------------------
void EquipmentSlotController::AddItem(Item item) {
    SetActiveSafe(_emptyContainer, false);
    SetActiveSafe(&_itemController->object(), true);
    // A new view each time, so the two handlers below can't pile up on one that was used before.
    _item = Create<ItemView>(std::move(item));
    _item->closable = true;
    _item->OnItemCloseClicked.add(this, &EquipmentSlotController::HandleItemRemove);
    _item->OnItemClicked.add(this, &EquipmentSlotController::HandleItemRemove);
    _itemController->Init(_item);
}

void EquipmentSlotController::RemoveItem() {
    SetActiveSafe(_emptyContainer, true);
    SetActiveSafe(&_itemController->object(), false);
    _item = nullptr;
}

// Serves both the press and the close mark. RemoveItem alone raises no event, so code that empties
// the slot stays silent; listeners hear of it from here, when the slot is already empty.
void EquipmentSlotController::HandleItemRemove(Ref<ItemView> view) {
    Pin<ItemView> removed(view.get());    // listeners still read it
    RemoveItem();
    onRemoveItem(removed);
}

// ---- a pawn's slot -----------------------------------------------------------------------------------------------
void ItemSlot::SwitchItem(Item item) {
    if (_itemView) _itemView->item = std::move(item);
}

void ItemSlot::select(bool isSelected) {
    if (!_itemView) return;
    _itemView->selected = isSelected;
    // A full Init, so the card also takes up what SwitchItem has put into the view since.
    _itemController->Init(_itemView);
}

}
