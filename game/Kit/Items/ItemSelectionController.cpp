/*
 * Runs a panel where one item is looked at first and then taken. Open binds a view builder; its
 * views go through Build into the grid, now and at every OnRebuild. A press leads to
 * PreSelectItem, which shows the details and frees the button, and HandleSelect then reports the
 * choice but leaves the panel open. Close lets go of the builder, the details and the choice.
 */
#include "game/Kit/Items/ItemSelectionController.h"

namespace tindlewick::items {

COMPONENT(ItemDetailsController, Component)
COMPONENT(ItemSelectionController, Component)

void ItemSelectionController::Open(Pin<ViewBuilder> viewBuilder, Ref<ItemDetailsController> itemDetailsController) {
    // Open may come while the panel is open with another builder, which must no longer cause
    // rebuilds. In that case the panel doesn't slide in again.
    if (_viewBuilder) _viewBuilder->OnRebuild.remove(this, &ItemSelectionController::HandleViewBuilderRebuild);
    _viewBuilder = std::move(viewBuilder);
    _viewBuilder->OnRebuild.add(this, &ItemSelectionController::HandleViewBuilderRebuild);
    _itemDetailsController = itemDetailsController;
    _preSelectedItemView = nullptr;
    _itemGridController->Reset();
    Build(true);
    if (!std::exchange(_isOpen, true)) _slideIn->Show();
}

void ItemSelectionController::Close() {
    if (std::exchange(_isOpen, false)) _slideIn->Hide(false, false);
    if (_viewBuilder) _viewBuilder->OnRebuild.remove(this, &ItemSelectionController::HandleViewBuilderRebuild);
    _viewBuilder = nullptr;
    _itemDetailsController = {};
    _preSelectedItemView = nullptr;
}

void ItemSelectionController::showSelection(bool hasSelection) {
    SetActiveSafe(_itemSelectedContainer, hasSelection);
    SetActiveSafe(_noItemSelectedContainer, !hasSelection);
    _selectButton->setInteractable(hasSelection);
}

void ItemSelectionController::Build(bool initial) {
    if (!_viewBuilder) return;
    auto views = _viewBuilder->Build(*_itemSubsystem, initial);
    for (auto& view : views) view->OnItemClicked.add(this, &ItemSelectionController::HandleItemClicked);

    // What was chosen before stays chosen, as long as there is such an item.
    auto before = std::exchange(_preSelectedItemView, nullptr);
    auto marked = std::ranges::find_if(views, [](auto& view) { return view->selected; });
    // The views are new after a rebuild, so the former choice is looked up by its id. It goes
    // before a mark by the builder: if "a" was chosen and the builder marks "b", "a" stays and "b"
    // loses its mark.
    auto kept = before ? std::ranges::find(views, before->item.nftItem.id,
                                           [](auto& view) -> auto& { return view->item.nftItem.id; })
                       : views.end();
    auto target = kept != views.end() ? kept : marked;
    if (marked != views.end() && marked != target) (*marked)->selected = false;
    showSelection(false);
    // Takes the same way as a press, so details and onPreSelect follow too. It comes before the
    // grid is filled, which then finds the view already marked as selected.
    if (target != views.end()) (*target)->FireItemClicked();
    if (views.empty()) SetActiveSafe(_noItemSelectedContainer, false);    // the list says why
    _itemGridController->Initialize(std::move(views));
}

void ItemSelectionController::PreSelectItem(Ref<ItemView> view, bool sendCallback) {
    view->selected = true;
    _preSelectedItemView = Pin<ItemView>(view.get());
    showSelection(true);
    if (_itemDetailsController) _itemDetailsController->Display(view->item);
    if (sendCallback) onPreSelect(view);
}

void ItemSelectionController::HandleSelect() {
    // A pending item can be looked at but not taken.
    if (_preSelectedItemView && !_preSelectedItemView->pending) onSelect(_preSelectedItemView);
}

void ItemSelectionController::HandleCancel() {
    // Closed first, so that listeners find the panel closed and may open it again.
    Close();
    onCancel();
}

}
