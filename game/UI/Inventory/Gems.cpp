/*
 * Shows gems as one card per kind and, for a chosen kind, a panel that sells or destroys them one
 * level at a time. Open stores the kind first, since the grid is filled from it together with the
 * current level and tab. Changes of tab or level refill the grid with new views, whose presses go
 * to the sell content or, through their marks, to the destroy content.
 */
#include "game/UI/Inventory/Gems.h"

#include "game/UI/Inventory/InventoryController.h"
#include "game/UI/Inventory/MultiDust.h"

namespace tindlewick::inventory {

COMPONENT(InventoryGemController, KindsTab)
COMPONENT(kit::TabController<GemDetailTab>, Component)
COMPONENT(InventoryGemDetailTabController, kit::TabController<GemDetailTab>)
COMPONENT(InventoryGemDetailsController, KindDetails)

using items::ItemSubsystem, items::ItemType;

Pin<ItemView> InventoryGemController::TypeToView(const ItemType& type) const {
    auto kind = type;
    // Level None makes the card stand for the kind as a whole; the count runs over all levels, so
    // 3 gems of one level and 2 of another show 5.
    kind.identifier.level = Level::None;
    auto view = Create<ItemView>(Item{kind, {}});
    view->itemCount =
        int(_itemSubsystem->GetNFTItemsByIdentifiers(allLevelsOf(type.identifier.type), false, false, false).size());
    view->showItemCount = view->isGroup = true;
    return view;
}

// ---- one of them -------------------------------------------------------------------------------------------------
void InventoryGemDetailsController::Open(ItemType type) {
    _itemType = type;
    _header->Init(type);
    // The handlers are added before the level tabs are set up, so that a level change fired by
    // Init would be heard.
    _tabController->OnKeyChange.add(this, &InventoryGemDetailsController::HandleTabChanged);
    _levelTabController->OnKeyChange.add(this, &InventoryGemDetailsController::HandleLevelChanged);
    _itemSubsystem->OnItemsUpdated.add(this, &InventoryGemDetailsController::HandleItemsUpdated);
    HandleTabChanged(GemDetailTab::Sell);
    _levelTabController->Init(type.identifier.type);
    find<slideins::SlideIn>()->Show();
}

void InventoryGemDetailsController::HandleTabChanged(GemDetailTab tab) {
    SetActiveSafe(&_sellContentController->object(), tab == GemDetailTab::Sell);
    SetActiveSafe(&_destroyContentController->object(), tab == GemDetailTab::Destroy);
    _itemGridController->Reset();
    InitItemGrid();
}

void InventoryGemDetailsController::HandleLevelChanged(Level level) {
    // The same level can come again, and then the grid is refilled without being reset.
    if (std::exchange(_level, level) != level) _itemGridController->Reset();
    const items::ItemTypeIdentifier identifier{_itemType.identifier.type, level};
    _levelItemName->SetRef(_itemsConfig->GetAppearance(identifier.type, level).name);
    std::optional<appearances::GemBoost> boost;
    if (auto gem = _itemSubsystem->GetGemData(identifier)) boost = {gem->attribute, gem->boost};
    _attributes->setText(_attributesConfig->BuildGemAttributesText(boost));
    InitItemGrid();
    // The old views are gone from the grid, so what was chosen or marked among them is dropped
    // too.
    _sellContentController->SetItemSelected({});
    _destroyContentController->Clear();
}

void InventoryGemDetailsController::InitItemGrid() {
    auto gems = _itemSubsystem->GetNFTItemsByIdentifier(
        {_itemType.identifier.type, _levelTabController->GetCurrentKey()}, true, false);
    std::ranges::stable_sort(gems, std::greater(), &items::NFTItem::quality);
    items::ItemViews views;
    for (auto& gem : gems) {
        auto item = _itemSubsystem->NFTToItem(gem);
        if (!item) continue;
        auto view = Create<ItemView>(std::move(*item));
        view->showItemDetails = false;
        view->pending = _itemSubsystem->ItemIsPending(gem.id);
        // A pending gem can't be marked for destruction.
        view->checkable = _tabController->GetCurrentKey() == GemDetailTab::Destroy && !view->pending;
        view->OnItemClicked.add(this, &InventoryGemDetailsController::HandleItemClicked);
        view->OnItemChecked.add(this, &InventoryGemDetailsController::HandleItemChecked);
        views.push_back(std::move(view));
    }
    _itemGridController->Initialize(std::move(views));
}

void InventoryGemDetailsController::HandleItemClicked(Ref<ItemView> view) {
    if (view->checkable) {    // the whole card marks it
        view->checked = !view->checked;
        // This reaches HandleItemChecked, which passes the item on; changing checked alone
        // wouldn't tell the destroy content.
        return view->FireItemChecked(view->checked);
    }
    view->selected = !view->selected;
    // A second press on the chosen gem takes the choice back.
    _sellContentController->SetItemSelected(view->selected ? Pin<ItemView>(view.get()) : nullptr);
}

void InventoryGemDetailsController::HandleItemChecked(Ref<ItemView> view, bool isChecked) {
    isChecked ? _destroyContentController->AddItem(view->item) : _destroyContentController->RemoveItem(view->item);
}

Task<> InventoryGemDetailsController::OpenDustAll() {
    auto filter = std::make_shared<items::Filter>(false);
    // Kind and level narrow it to what the grid is about at the time of the press.
    filter->UpdateNftType(_itemType.identifier.type, true).UpdateLevels(_levelTabController->GetCurrentKey(), true);
    return InventoryMultiDustController::Open(filter, InventoryMultiDustController::FilterMode::None);
}

}
