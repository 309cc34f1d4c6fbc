/*
 * Shows a list of item views with pooled cards and finds, scrolls to or removes entries by id or
 * type. Each Initialize picks the card template, chooses between list and empty labels, lets the
 * base grid fill itself, and animates the cards if it is the first time since Reset. The base grid
 * gets and returns its elements through GetNext and Return, which ask the global pools first.
 * Where one choice is allowed, the grid remembers the selected view and unmarks it when another is
 * pressed.
 */
#include "game/Kit/Items/ItemGridController.h"

#include "game/Kit/Items/FilterController.h"

namespace tindlewick::items {

COMPONENT(ItemGridController::Grid, kit::PooledScrollRectController)
COMPONENT(ItemGridController, ItemGridController::Grid)

// ---- showing -----------------------------------------------------------------------------------------------------
void ItemGridController::Initialize(ItemViews views, const Filter& filter) {
    // Set before the list is filled, since the choice between the two empty labels reads it.
    _isFiltered = IsNarrow(filter);
    Initialize(std::move(views));
}

void ItemGridController::Initialize() {
    // An empty list takes the item template. This comes before the base fills the grid, because
    // GetNext and Return choose their pool by the current template.
    if (_itemTemplate && _equipmentTemplate)
        setElementTemplate(Count() > 0 && entries()[0]->isEquipment() ? *_equipmentTemplate : *_itemTemplate);
    SetActiveSafe(_waiting, false);
    SetActiveSafe(_scrollView, Count() > 0);
    // An empty list shows one label: with a filter it is the one for no match, but a grid without
    // that label falls back to this one.
    SetActiveSafe(_noItemsLabel, Count() == 0 && !(_isFiltered && _noMatchLabel));
    SetActiveSafe(_noMatchLabel, Count() == 0 && _isFiltered);
    // The views may all be new, so the remembered choice is read from them again. If several are
    // marked, the last one counts.
    if (!_selectMultiple) {
        _currentItem = {};
        for (auto& view : entries())
            if (view->selected) _currentItem = view;
    }
    // An update leaves its player where he was.
    auto* scroll = _alreadyInitialized ? findBelow<ScrollView>() : nullptr;
    // Read before the base fills the grid anew and put back after it. After Reset no scroll view
    // is looked up, so nothing is put back.
    const auto offset = scroll ? scroll->offset() : vec2(0);
    PooledGridController::Initialize();
    if (scroll) scroll->setOffset(offset);

    int shown = 0;
    for (auto* element : ActiveElements()) {
        auto* card = element->findBelow<ItemController>();
        if (!card) continue;
        // A reused card may still be growing from before; this stops it at its own size.
        card->ResetScale();
        // Each card starts a little later than the last: with 0.03 they begin at 0, 0.03, 0.06
        // seconds and so on. Nobody waits for them.
        if (!_alreadyInitialized) card->AnimateShow(_itemAnimationDuration * float(shown++)).forget();
    }
    _alreadyInitialized = true;
}

// Return must ask the pools in the same order as this, or a card would go back to a pool it didn't
// come from. A template that neither pool makes is left to the base.
ItemViewElement& ItemGridController::GetNext() {
    if (ItemEquipmentPool::Instance().makes(elementTemplate()))
        return *ItemEquipmentPool::Instance().Get().find<EquipmentElement>();
    if (ItemPool::Instance().makes(elementTemplate())) return *ItemPool::Instance().Get().find<ItemElement>();
    return PooledGridController::GetNext();
}

void ItemGridController::Return(ItemViewElement& element) {
    if (ItemEquipmentPool::Instance().makes(elementTemplate()))
        ItemEquipmentPool::Instance().Release(*element.find<ItemEquipmentController>());
    else if (ItemPool::Instance().makes(elementTemplate()))
        ItemPool::Instance().Release(*element.find<ItemController>());
    else PooledGridController::Return(element);
}

// ---- one choice --------------------------------------------------------------------------------------------------
void ItemGridController::HandleBound(const Pin<ItemView>& view) {
    if (_selectMultiple) return;
    // The same view can be bound more than once, so the handler is taken off first; otherwise one
    // press would be handled several times.
    view->OnItemClicked.remove(this, &ItemGridController::HandleItemClick);
    view->OnItemClicked.add(this, &ItemGridController::HandleItemClick);
}

void ItemGridController::HandleItemClick(Ref<ItemView> itemView) {
    // A second press on the current view changes nothing here. The former one is unmarked and told
    // to update, so that its card shows it.
    if (_currentItem && _currentItem != itemView) {
        _currentItem->selected = false;
        _currentItem->FireItemUpdated();
    }
    _currentItem = itemView;
}

// ---- looking up --------------------------------------------------------------------------------------------------
template <class Is> int ItemGridController::indexOf(Is is) const {
    // The first match counts; -1 means there is none.
    auto found = std::ranges::find_if(entries(), [&](auto& view) { return is(view->item); });
    return found != entries().end() ? int(found - entries().begin()) : -1;
}

template <class Is> std::optional<ItemViewController> ItemGridController::lookUp(Is is) const {
    int index = indexOf(is);
    if (index < 0) return {};
    ItemViewController found{entries()[std::size_t(index)], {}};
    // Entries without an active element are found too, but their itemController stays empty. The
    // scroll by type relies on this to tell whether a card is already there.
    for (auto* element : ActiveElements())
        if (element->data() == found.itemView) found.itemController = element->findBelow<ItemController>();
    return found;
}

static auto hasId(std::string nftId) {
    // The matcher owns its string, so it doesn't depend on how long the caller's lives.
    return [nftId = std::move(nftId)](const Item& item) { return item.nftItem.id == nftId; };
}
static auto isOf(ItemTypeIdentifier identifier) {
    return [=](const Item& item) { return item.itemType.identifier == identifier; };
}

std::optional<ItemViewController> ItemGridController::GetItemViewControllerByNFTId(const std::string& nftId) const {
    return lookUp(hasId(nftId));
}
std::optional<ItemViewController>
ItemGridController::GetItemViewControllerByItemTypeIdentifier(ItemTypeIdentifier identifier) const {
    return lookUp(isOf(identifier));
}

Task<> ItemGridController::ScrollToItemByNftId(std::string nftId, float duration, Ease ease) {
    // Unlike the scroll by type, this one also moves when the card is already active. An unknown
    // id ends it at once.
    if (int index = indexOf(hasId(std::move(nftId))); index >= 0) co_await ScrollToIndex(index, duration, ease);
}
Task<> ItemGridController::ScrollToItemByItemTypeIdentifier(ItemTypeIdentifier identifier, float duration, Ease ease) {
    auto found = lookUp(isOf(identifier));
    if (found && !found->itemController) co_await ScrollToIndex(indexOf(isOf(identifier)), duration, ease);
}

void ItemGridController::RemoveItemsByNftIds(const std::vector<std::string>& nftIds) {
    // Touches the data alone; cards on screen stay as they are until the grid is filled again.
    std::erase_if(data(), [&](auto& view) { return std::ranges::find(nftIds, view->item.nftItem.id) != nftIds.end(); });
}

std::vector<ItemEquipmentController*> ItemGridController::VisibleEquipmentControllers() const {
    std::vector<ItemEquipmentController*> cards;
    // Plain item cards are passed over, so the result can be shorter than the list of active
    // elements.
    for (auto* element : ActiveElements())
        if (auto* card = element->findBelow<ItemEquipmentController>()) cards.push_back(card);
    return cards;
}

}
