/*
 * Lets the player mark items in a filtered grid and turns the marked ones into dust, batch by
 * batch. Open spawns the popup and hands the filter to Init; filter changes then run
 * HandleFilterUpdate, which fills _views anew. The marks live in those views, and UpdateSelection
 * works out totals and buttons from them. Dust takes the marked items, asks through the confirm
 * popup, and rebuilds the list at the end.
 */
#include "game/UI/Inventory/MultiDust.h"

#include "engine/base/Culture.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::inventory {

COMPONENT(InventoryMultiDustController, Component)
COMPONENT(InventoryMultiDustConfirmPopupController, Component)

using items::ItemView, ui::UIInstancer;

Task<> InventoryMultiDustController::Open(std::shared_ptr<items::Filter> filter, FilterMode mode) {
    auto popup = co_await UIInstancer::Instance()->SpawnPopup(player::PopupType::DustAll);
    if (!popup) co_return;
    popup->find<InventoryMultiDustController>()->Init(filter, mode);
    co_await popup->Show();
}

// Worn pieces and pieces with gems in them are taken out whatever the filter says, so selecting
// all can't catch them.
std::vector<Item> Dustable(const items::Filter& filter, const items::ItemSubsystem& itemSubsystem,
                           const Wardrobe& wardrobe) {
    auto items = itemSubsystem.GetItemsByFilter(filter, false);
    const auto worn = wardrobe.Worn();
    std::erase_if(items, [&](auto& item) {
        return worn.contains(item.nftItem.id) || itemSubsystem.HasSocketedGems(item.nftItem.id);
    });
    return items;
}

// ---- the list ----------------------------------------------------------------------------------------------------
void InventoryMultiDustController::Init(std::shared_ptr<items::Filter> filter, FilterMode mode) {
    for (auto& control : _qualityControls) SetActiveSafe(control, mode == FilterMode::Quality);
    for (auto& control : _rarityControls) SetActiveSafe(control, mode == FilterMode::Rarity);
    // The filter is shared with the caller, so the changes made here show there too. Its quality
    // range starts as 1 to weak in Quality mode, otherwise as 1 to 100.
    _filter = std::move(filter);
    _filter->setIsOwned(true);
    _filter->UpdateQuality(1, mode == FilterMode::Quality ? weak : 100);
    _filterController->Init(*_filter);
    _filterController->onFilterChanged.add(this, &InventoryMultiDustController::HandleFilterUpdate);
    for (auto& [rarity, dust] : _dustControllers) dust->Init(rarity, 0);
    UpdateSelection();
    HandleFilterUpdate().forget();
}

Task<> InventoryMultiDustController::HandleFilterUpdate() {
    co_await scope.join();
    co_await _rebuild.newest();
    SetActiveSafe(&_loadingContainer->object(), true);
    killTweens(_loadingContainer.get());
    co_await _loadingContainer->tweenAlpha(1, 0.2f).ease(Ease::InOutSine);
    // Init starts this before Open calls Show, so the first list has to wait for the popup.
    co_await Until([this] { return find<popups::Popup>()->isOpen(); });

    auto items = Dustable(*_filter, *_itemSubsystem, *_wardrobe);
    std::ranges::stable_sort(items, {}, [](auto& item) {
        auto& type = item.itemType;
        // The level is negated to put high ones first: level 5 gives -5 and precedes level 2 with
        // -2, if all the fields before it are equal.
        return std::tuple(type.rarity, type.pawnType, type.category, type.identifier.type, -int(type.identifier.level));
    });
    // The old marks go with the old views, so the selection has to be worked out again below.
    _views.clear();
    for (auto& item : items) _views.push_back(ItemToView(item));
    _itemGridController->Initialize(_views);
    UpdateSelection();

    co_await _loadingContainer->tweenAlpha(0, 0.2f).ease(Ease::InOutSine);
    SetActiveSafe(&_loadingContainer->object(), false);
}

Pin<ItemView> InventoryMultiDustController::ItemToView(const Item& item) {
    auto view = Create<ItemView>(item);
    view->showItemDetails = false;
    view->checkable = true;
    view->OnItemChecked.add(this, [this](Ref<ItemView>, bool) { UpdateSelection(); });
    view->OnItemClicked.add(this, &InventoryMultiDustController::HandleItemClicked);
    return view;
}

// The whole card marks it: its small box is for those who look for one.
void InventoryMultiDustController::HandleItemClicked(Ref<ItemView> view) {
    view->checked = !view->checked;
    view->FireItemChecked(view->checked);
}

std::vector<Item> InventoryMultiDustController::checkedItems() const {
    std::vector<Item> items;
    for (auto& view : _views)
        if (view->checked) items.push_back(view->item);
    return items;
}

void InventoryMultiDustController::UpdateSelection() {
    const auto checked = checkedItems();
    const auto yield = _itemSubsystem->GetItemDustValue(checked);
    for (auto& [rarity, dust] : _dustControllers) {
        // A rarity without yield is set to 0, or it would keep the amount of an earlier selection.
        auto* amount = yield.find(rarity);
        dust->SetValue(amount ? *amount : 0);
    }
    _selectedItems->SetSubstitution("{selected}", culture().format(checked.size(), "N0"));
    _selectedItems->SetSubstitution("{total}", culture().format(_views.size(), "N0"));
    // An empty list disables both buttons: 0 < 0 is false, and nothing is checked.
    _selectAllButton->setInteractable(checked.size() < _views.size());
    _deselectAllButton->setInteractable(!checked.empty());
    // During a run the button is held by Dust, and a change of the selection must not enable it
    // again.
    if (!_startButtonLoadable->isLoading()) _startButtonLoadable->find<Selectable>()->setInteractable(!checked.empty());
}

void InventoryMultiDustController::mark(bool isChecked) {
    // Sets the flags directly instead of going through FireItemChecked, so the totals are worked
    // out once at the end and not for each item. The active cards then have to be refreshed by
    // hand.
    for (auto& view : _views) view->checked = isChecked;
    for (auto* card : _itemGridController->ActiveElements()) card->findBelow<items::ItemController>()->RefreshItem();
    UpdateSelection();
}

// ---- the run -----------------------------------------------------------------------------------------------------
Task<> InventoryMultiDustController::Dust() {
    co_await scope.join();
    // Taken before the question, so that what is confirmed is what gets dusted, even if marks
    // change meanwhile.
    const auto items = checkedItems();
    if (items.empty()) co_return;
    int sum = 0;
    for (auto& [rarity, dust] : _itemSubsystem->GetItemDustValue(items)) sum += dust;
    auto& confirm = UIInstancer::Instance()->SpawnPopup(*_confirmPopupTemplate);
    if (co_await confirm.find<InventoryMultiDustConfirmPopupController>()->Open(int(items.size()), sum)
        != PopupResult::Yes)
        co_return;

    const int most = _configSubsystem->server().dustSettings.maxAmountOfItemDust;
    std::vector<Item> gone;
    {
        auto waiting = _startButtonLoadable->Hold();
        SetActiveSafe(_dustingContainer, true);
        _progress->Begin(int(items.size()));
        try {
            // With a limit of 50 and 120 items the batches are 50, 50 and 20. A limit of 0 skips
            // the loop, which would otherwise go on with empty batches and never advance.
            while (most > 0 && gone.size() < items.size()) {
                const auto begin = items.begin() + std::ssize(gone);
                const std::vector<Item> batch(begin, begin + std::min<std::ptrdiff_t>(most, items.end() - begin));
                co_await _itemSubsystem->DustItems(idsOf(batch));
                // Added only after the call has come back, so if a later batch throws, gone holds
                // just those that went through. Its size also marks where the next batch begins.
                gone.insert(gone.end(), batch.begin(), batch.end());
                co_await _progress->Reach(int(gone.size()));
            }
        } catch (const std::exception&) { player::playerMessages().ShowErrorMessage(std::current_exception()); }
        SetActiveSafe(_dustingContainer, false);
    }
    // Batches that went through before a failure are still reported, and the list is rebuilt in
    // both cases so that it no longer offers them.
    if (!gone.empty()) reportDust(*_itemSubsystem, gone, true);
    co_await HandleFilterUpdate();
}

Promise<PopupResult> InventoryMultiDustConfirmPopupController::Open(int itemAmount, int dustAmount) {
    _explanation->SetSubstitution("{itemAmount}", culture().format(itemAmount, "N0"));
    _explanation->SetSubstitution("{dustAmount}", culture().format(dustAmount, "N0"));
    return find<popups::Popup>()->Show();
}

}
