/*
 * Fills the rows of a merge list and collects the chosen ones. The grid shows either its list or a
 * label for the empty case, and each row shows the items that go in, the result and the mark.
 */
#include "game/Kit/Items/MergeItemController.h"

namespace tindlewick::items {

COMPONENT(MergeItemController, Component)
COMPONENT(kit::PooledElement<Pin<MergeItemView>>, Component)
COMPONENT(MergeItemElement, kit::PooledElement<Pin<MergeItemView>>)
COMPONENT(MergeItemGridController::Grid, kit::PooledScrollRectController)
COMPONENT(MergeItemGridController, MergeItemGridController::Grid)

void MergeItemController::Init(Pin<MergeItemView> mergeItemView) {
    _mergeItemView = std::move(mergeItemView);
    // The shorter list ends the loop: with three pictures and two items, the third picture keeps
    // what it showed before.
    for (std::size_t i = 0; i < std::min(_itemsToMerge.size(), _mergeItemView->mergeItems.size()); ++i)
        InitItemToMerge(_mergeItemView->mergeItems[i], *_itemsToMerge[i]);
    InitItemToMerge(_mergeItemView->resultItem, *_resultItem);
    // Without a notification, so that filling a reused row doesn't pass for a press on its toggle.
    _selectedToggle->SetIsOnWithoutNotify(_mergeItemView->selected);
}

void MergeItemController::InitItemToMerge(const Item& item, ItemEquipmentController& controller) {
    auto view = Create<ItemView>(item);
    view->showQualityInPercent = true;    // a merge is about the last per cent
    controller.Init(view);
}

void MergeItemGridController::Initialize() {
    SetActiveSafe(_noItemsLabel, Count() == 0);
    SetActiveSafe(_scrollView, Count() > 0);
    PooledGridController::Initialize();
}

std::vector<Pin<MergeItemView>> MergeItemGridController::GetSelectedMergeItemViews() const {
    std::vector<Pin<MergeItemView>> selected;
    std::ranges::copy_if(entries(), std::back_inserter(selected), [](auto& view) { return view->selected; });
    return selected;
}

}
