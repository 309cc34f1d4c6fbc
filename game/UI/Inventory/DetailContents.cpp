/*
 * Gathers what is chosen in a panel and hands it to a confirming popup, one component for dust and
 * one for the market. The dust side keeps a list of items, the market side a single view, and both
 * refresh their button and the hint for an empty choice at each change. Becoming enabled empties
 * either choice, and so does a popup answered with Yes.
 */
#include "game/UI/Inventory/DetailContents.h"

#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Inventory/DustItems.h"
#include "game/UI/Inventory/SellItem.h"

namespace tindlewick::inventory {

COMPONENT(InventoryDestroyContentController, Component)
COMPONENT(InventorySellContentController, Component)

using player::PopupResult, ui::UIInstancer;

// ---- dust --------------------------------------------------------------------------------------------------------
void InventoryDestroyContentController::AddItem(Item item) {
    _items.push_back(std::move(item));
    UpdateDestroyButton();
}
void InventoryDestroyContentController::RemoveItem(const Item& item) {
    // Matches by id, so an item that was never added changes nothing.
    std::erase_if(_items, [&](auto& checked) { return checked.nftItem.id == item.nftItem.id; });
    UpdateDestroyButton();
}
void InventoryDestroyContentController::Clear() {
    _items.clear();
    UpdateDestroyButton();
}

void InventoryDestroyContentController::UpdateDestroyButton() {
    _destroyButtonText->SetSubstitution("{0}", std::to_string(_items.size()));
    _destroyButton->setInteractable(!_items.empty());
    if (_whileEmpty) SetActiveSafe(_whileEmpty, _items.empty());
}

Task<> InventoryDestroyContentController::OpenDestroyItems() {
    co_await scope.join();
    if (_items.empty()) co_return;
    auto& popup = UIInstancer::Instance()->SpawnPopup(*_dustItemsTemplate);
    // Any other answer keeps the choice, so the player can go on from there.
    if (co_await popup.find<InventoryDustItemsController>()->Open(_items) == PopupResult::Yes) Clear();
}

// ---- the market --------------------------------------------------------------------------------------------------
void InventorySellContentController::SetItemSelected(Pin<ItemView> selectedItemView) {
    _selectedItemView = std::move(selectedItemView);
    // With the default of 1 needed, this reads "0 / 1" or "1 / 1". The button itself looks only at
    // whether a view is set.
    _sellButtonText->setText(fmt::format("{} / {}", _selectedItemView ? 1 : 0, _itemsNeeded));
    _sellButton->setInteractable(bool(_selectedItemView));
    if (_whileEmpty) SetActiveSafe(_whileEmpty, !_selectedItemView);
}

Task<> InventorySellContentController::OpenSellItem() {
    co_await scope.join();
    if (!_selectedItemView) co_return;
    auto& popup = UIInstancer::Instance()->SpawnPopup(*_sellItemTemplate);
    if (co_await popup.find<InventorySellItemController>()->Open(*_selectedItemView) != PopupResult::Yes) co_return;
    // Checked again after the wait: the choice may have been emptied or changed while the popup
    // was open. The local copy also outlasts whatever the update below sets off.
    if (auto offered = _selectedItemView) {    // its list may not have been built anew
        offered->selected = false;
        offered->FireItemUpdated();
    }
    SetItemSelected({});
}

}
