/*
 * Collects pieces in slots and, as soon as all are filled, shows the merged item and enables the
 * merge button. Changes to the slots are followed by UpdatePreviewItem, which derives text, button
 * and result anew from them. Listeners of _onRemoveItemFromPreview hear of a piece only after
 * that, when the preview is already up to date.
 */
#include "game/UI/Inventory/MergePreview.h"

#include "game/Core/Items/MergeCandidates.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Inventory/MergeItems.h"

namespace tindlewick::inventory {

COMPONENT(InventoryMergePreviewController, Component)

void InventoryMergePreviewController::Created() {
    for (auto& slot : _mergeItemSlots)
        slot->onRemoveItem.add(this, [this](Ref<ItemView> view) {
            UpdatePreviewItem();
            _onRemoveItemFromPreview(view->item);
        });
}

void InventoryMergePreviewController::Init() {
    for (auto& slot : _mergeItemSlots) slot->RemoveItem();
    UpdatePreviewItem();
}

int InventoryMergePreviewController::indexOf(const Item& item) const {
    // itemIn reads the view in a slot, so IsEmpty has to be asked first. Pieces are the same if
    // their ids match, which makes AddItem ignore one that is already in.
    for (std::size_t i = 0; i < _mergeItemSlots.size(); ++i)
        if (!_mergeItemSlots[i]->IsEmpty() && itemIn(i).nftItem.id == item.nftItem.id) return int(i);
    return -1;
}

void InventoryMergePreviewController::AddItem(const Item& item) {
    if (indexOf(item) >= 0) return;
    auto slot = std::ranges::find_if(_mergeItemSlots, [](auto& slot) { return slot->IsEmpty(); });
    std::optional<Item> replaced;
    // With all slots full the last one gives way: adding D to A, B, C leaves A, B, D and reports
    // C. C is copied before AddItem overwrites its slot.
    if (slot == _mergeItemSlots.end()) replaced = (*--slot)->ItemController().itemView()->item;
    (*slot)->AddItem(item);
    UpdatePreviewItem();
    if (replaced) _onRemoveItemFromPreview(*replaced);
}

void InventoryMergePreviewController::RemoveItem(const Item& item) {
    const int index = indexOf(item);
    if (index < 0) return;
    _mergeItemSlots[std::size_t(index)]->RemoveItem();
    UpdatePreviewItem();
}

void InventoryMergePreviewController::UpdatePreviewItem() {
    const auto needed = _mergeItemSlots.size();
    const auto filled =
        std::size_t(std::ranges::count_if(_mergeItemSlots, [](auto& slot) { return !slot->IsEmpty(); }));
    _mergeButtonText->setText(fmt::format("{} / {}", filled, needed));
    _mergeButton->setInteractable(filled == needed);
    SetActiveSafe(&_finalSlot->object(), filled == needed);
    if (filled < needed) return;
    auto view = Create<ItemView>(items::GetMergeResultItem(itemIn(0), itemIn(1), itemIn(2)));
    view->showQualityInPercent = true;
    view->showSockets = false;
    _finalSlot->Init(view);
}

Task<> InventoryMergePreviewController::OpenMergeItems() {
    co_await scope.join();
    // Copies, as the slots may change while the popup is open.
    const items::MergeMatch pieces{itemIn(0), itemIn(1), itemIn(2)};
    auto& popup = ui::UIInstancer::Instance()->SpawnPopup(*_mergeItemsPopupTemplate);
    const auto answer =
        co_await popup.find<InventoryMergeItemsPopupController>()->Open(pieces, _finalSlot->itemView()->item);
    // After another answer the pieces stay in their slots.
    if (answer == player::PopupResult::Yes) Init();
}

}
