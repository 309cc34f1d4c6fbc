/*
 * Asks in a popup whether three pieces shall be merged, and carries it out. Open keeps the pieces
 * in _pieces for ConfirmMerge, which answers Yes only after the merge has succeeded; Close cancels
 * instead.
 */
#include "game/UI/Inventory/MergeQuestion.h"

#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::inventory {

COMPONENT(InventoryMergeItemsController, Component)

using player::PopupResult;

static Pin<items::ItemView> viewOf(items::Item item) {
    auto view = Create<items::ItemView>(std::move(item));
    view->showItemDetails = false;
    return view;
}

Promise<PopupResult> InventoryMergeItemsController::Open(std::vector<items::Item> oldItems,
                                                         const items::Item& finalItem) {
    if (oldItems.size() < 3) throw std::invalid_argument("Only three pieces can be merged");
    _pieces = std::move(oldItems);
    // Only the first three count: given five, the last two are neither considered for the best nor
    // merged.
    _pieces.resize(3);
    auto& best = *std::ranges::max_element(_pieces, {}, [](auto& piece) { return piece.nftItem.quality; });
    // All the tiles show the piece of the highest quality, not one piece each.
    for (auto& tile : _oldItems) tile->Init(viewOf(best));
    _newItem->Init(viewOf(finalItem));
    if (_attributesController) {
        const auto identifier = finalItem.itemType.identifier;
        const auto from = _itemSubsystem->GetAttributeStack(best),
                   to = _itemSubsystem->GetAttributeStack(identifier, finalItem.nftItem.quality,
                                                          finalItem.nftItem.nonNft, {}, identifier.level);
        if (from && to) _attributesController->InitControls(from->WithQuality, to->WithQuality);
    }
    // Without a popup there is no one to ask, so the answer is No at once.
    return _mergeItemPopup ? _mergeItemPopup->Show() : Promise<PopupResult>::Resolved(PopupResult::No);
}

Task<> InventoryMergeItemsController::ConfirmMerge() {
    co_await scope.join();
    // A second press during a merge must not send the same ids again.
    if (_mergeLoadable->isLoading()) co_return;
    LockElements();
    _mergeLoadable->StartLoad(false);
    // The exception is kept until EndLoad has run, so that loading ends after a failure as well as
    // after a success, and the message comes afterwards.
    std::exception_ptr failure;
    try {
        co_await _itemSubsystem->Merge(_pieces[0].nftItem.id, _pieces[1].nftItem.id, _pieces[2].nftItem.id);
    } catch (const std::exception&) { failure = std::current_exception(); }
    _mergeLoadable->EndLoad(true, true);
    if (failure) player::playerMessages().ShowErrorMessage(failure);
    else if (_mergeItemPopup) _mergeItemPopup->Yes();
}

void InventoryMergeItemsController::Close() {
    if (_mergeItemPopup) _mergeItemPopup->Cancel();
}

}
