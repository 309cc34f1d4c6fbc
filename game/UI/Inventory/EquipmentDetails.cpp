/*
 * Runs the panel about one kind of equipment, with its tabs for overview, merging, selling and
 * dust. A change of tab or level, new items or a changed army all lead to InitItemGrid, which
 * builds fresh views from the stores. Clicks on those views come back through HandleItemClicked
 * and end in Select, which fills the offer, attributes, quality and sockets. The last shown piece
 * is remembered by id, since the views themselves don't outlive a rebuild.
 */
#include "game/UI/Inventory/EquipmentDetails.h"

#include "game/UI/Inventory/MultiDust.h"
#include "game/UI/Inventory/MultiMerge.h"

namespace tindlewick::inventory {

COMPONENT(kit::TabController<InventoryDetailTab>, Component)
COMPONENT(InventoryDetailTabController, kit::TabController<InventoryDetailTab>)
COMPONENT(InventoryEquipmentDetailsController, Component)

using items::EquipState, items::Filter;
using enum InventoryDetailTab;

void InventoryEquipmentDetailsController::Open(items::ItemType type, const std::string& piece) {
    using Self = InventoryEquipmentDetailsController;
    _itemType = type;
    // The first build of the overview looks for this id. If no copy has it, a piece that helps
    // somebody or the best one is chosen instead.
    _lastShown = piece;
    _header->Init(type);
    // Handlers are added before the tab and level are set at the end, so that they hear of those
    // first changes too.
    _inventoryTabController->OnKeyChange.add(this, &Self::HandleTabChanged);
    _levelTabController->OnKeyChange.add(this, &Self::HandleLevelTabChanged);
    _itemSubsystem->OnItemsUpdated.add(this, &Self::HandleItemsUpdated);
    // Another army may tell only now what it wears.
    _armorySubsystem->OnValidate.add(this, [this] { HandleLevelTabChanged(_levelTabController->GetCurrentKey()); });
    _attributes->OnAttributeClicked.add(this, &Self::HandleAttributeClicked);
    _qualityController->onClick.add(this, [this] { Explain(*_qualityController); });
    _mergePreviewController->_onRemoveItemFromPreview.add(this, &Self::RemoveFromMerge);
    for (auto& socket : _socketControllers)
        socket->onClick.add(this, [](Ref<items::ItemSocketController> socket) {
            if (socket->gem()) Explain(socket->find<Rect>(), *socket->gem()).forget();
        });
    // Building the grid again renews the worn marks and the offer after a piece has changed hands.
    _equipOffer->OnPutOn.add(this, [this] { InitItemGrid(); });
    _equipOffer->OnMerge.add(this, [this] { ShowIn(Merge); });
    _equipOffer->OnSell.add(this, [this] { ShowIn(Sell); });
    _inventoryTabController->ChangeTo(Overview);
    _levelTabController->Init(type.identifier.type);
    find<slideins::SlideIn>()->Show();
}

// ---- what is shown -----------------------------------------------------------------------------------------------
void InventoryEquipmentDetailsController::HandleTabChanged(InventoryDetailTab tab) {
    SetActiveSafe(_overview, tab == Overview);
    SetActiveSafe(&_mergePreviewController->object(), tab == Merge);
    SetActiveSafe(&_sellContentController->object(), tab == Sell);
    SetActiveSafe(&_destroyContentController->object(), tab == Destroy);
    // Hidden for now; InitItemGrid brings it back in the overview if there is more than one copy.
    SetActiveSafe(_allCopies, false);
    _levelTabController->setOffered(tab != Overview);    // there the pieces tell their levels
    SetActiveSafe(&_itemGridController->object(), tab != Overview);
    list().Reset();
    InitAttributes();
    InitItemGrid();
}

// The overview has a grid of its own, while the other tabs share one. Calls meant for the visible
// grid should go through here.
items::ItemGridController& InventoryEquipmentDetailsController::list() const {
    return _inventoryTabController->GetCurrentKey() == Overview ? *_copies : *_itemGridController;
}

void InventoryEquipmentDetailsController::HandleLevelTabChanged(Level level) {
    const bool isOther = std::exchange(_level, level) != level;
    // An army update calls this with the level unchanged, and the list is then not reset. The
    // overview isn't reset either, as it holds all levels anyway.
    if (isOther && _inventoryTabController->GetCurrentKey() != Overview) list().Reset();
    if (auto kind = _itemSubsystem->GetItemTypeByIdentifier({_itemType.identifier.type, level})) _header->Init(*kind);
    InitAttributes();
    InitItemGrid();
    // The grid has new views by now, so what was gathered from the old ones must go from the
    // preview and the dust list as well.
    _mergePreviewController->Init();
    _destroyContentController->Clear();
}

void InventoryEquipmentDetailsController::InitAttributes() {
    // Dropping the selection also hides the piece and its offer, and empties the sell content.
    Select({});
    _attributes->InitControls();
    _qualityController->Clear();
    ShowSockets({});
}

void InventoryEquipmentDetailsController::ShowSockets(const std::vector<std::optional<items::Item>>& gems) {
    for (std::size_t i = 0; i < _socketControllers.size(); ++i) {
        auto& socket = *_socketControllers[i];
        // Locked first, then opened only as far as the list reaches. With three sockets and a list
        // of one gem and one empty place, the first shows the gem, the second is open but empty,
        // and the third stays locked. An empty list locks them all.
        socket.Lock(true);
        if (i < gems.size()) {
            socket.Unlock();
            gems[i] ? socket.SetGem(gems[i]) : socket.Clear();
        }
        socket.find<Button>()->setInteractable(socket.gem().has_value());    // only a gem has something to tell
    }
}

void InventoryEquipmentDetailsController::InitItemGrid() {
    _readyToUnlock = {};
    const auto tab = _inventoryTabController->GetCurrentKey();
    const auto kind = _itemType.identifier.type;
    // The overview takes the copies of all levels, the other tabs only those of the level that is
    // set.
    auto things =
        tab == Overview
            ? _itemSubsystem->GetNFTItemsByIdentifiers(allLevelsOf(kind), true, false, true)
            : _itemSubsystem->GetNFTItemsByIdentifier({kind, _levelTabController->GetCurrentKey()}, true, false);
    if (tab == Merge || tab == Sell) std::erase_if(things, &items::NFTItem::nonNft);
    // Highest level first, and the better quality first within a level: level 5 with quality 10
    // comes before level 4 with quality 90. Equal ones keep their order. The overview relies on
    // this when it falls back to the first view as the best.
    std::ranges::stable_sort(things, std::greater(),
                             [](auto& thing) { return std::pair(thing.identifier.level, thing.quality); });
    const auto pieces = _itemSubsystem->GetItemsByNFTItems(things);
    const auto worn = _wardrobe->Worn(), improving = _wardrobe->Improving(pieces);
    items::ItemViews views;
    for (auto& item : pieces) {
        auto& thing = item.nftItem;
        auto view = Create<ItemView>(item);
        view->showPawnType = false;
        view->isBetter = improving.contains(thing.id);
        view->equipState = worn.contains(thing.id) ? EquipState::Equipped : EquipState::NotEquipped;
        view->wearer = _wardrobe->FaceOf(thing.id);
        view->pending = _itemSubsystem->ItemIsPending(thing.id);
        // Has to follow the two lines that set equipState and pending, because CanBeChecked reads
        // both.
        view->checkable = CanBeChecked(*view);
        view->OnItemClicked.add(this, &InventoryEquipmentDetailsController::HandleItemClicked);
        view->OnItemEquippedClicked.add(this, &InventoryEquipmentDetailsController::HandleEquippedClick);
        view->OnItemChecked.add(this, &InventoryEquipmentDetailsController::HandleItemChecked);
        views.push_back(std::move(view));
    }
    Pin<ItemView> shown;    // what helps somebody, or the best one, until its player chooses another
    if (tab == Overview && !views.empty()) {
        auto last = std::ranges::find(views, _lastShown, [](auto& view) -> auto& { return view->item.nftItem.id; });
        if (last == views.end()) last = std::ranges::find_if(views, [](auto& view) { return view->isBetter; });
        shown = last != views.end() ? *last : views[0];
        // The level change has already built the grid again from within this call. Going on would
        // put these outdated views over the newer ones.
        if (IsOfOtherLevel(*shown)) return;
        shown->selected = true;
    }
    if (tab == Overview) {
        SetActiveSafe(_allCopies, views.size() > 1);
        _copiesText->SetSubstitution("{amount}", std::to_string(views.size()));
    }
    // Outside the overview three pieces still leave the scene visible, and a fourth hides it.
    constexpr std::size_t row = 3;
    SetActiveSafe(_scene, tab == Overview || views.size() <= row);    // many need the room
    list().Initialize(std::move(views));
    // Comes before Select, which needs the fresh _mergeable to choose between merging and selling.
    ShowAmounts();
    if (shown) Select(shown);
}

// Then it is shown anew, with the piece chosen.
bool InventoryEquipmentDetailsController::IsOfOtherLevel(const ItemView& view) {
    // More than a question: if the levels differ, this switches the level tab and so has
    // everything built anew. Callers must stop at true, as their view is no longer the one on
    // display.
    const auto level = view.item.itemType.identifier.level;
    if (level == _levelTabController->GetCurrentKey()) return false;
    // Set before the switch, because the rebuild it causes looks for this id.
    _lastShown = view.item.nftItem.id;
    _levelTabController->ChangeTo(level);
    return true;
}

bool InventoryEquipmentDetailsController::CanBeChecked(const ItemView& view) const {
    // Holds in each tab: what is pending or worn can't be marked.
    if (view.pending || view.equipState != EquipState::NotEquipped) return false;
    auto& item = view.item;
    switch (_inventoryTabController->GetCurrentKey()) {
    // Level five is the end of merging, and nonNft pieces take no part in it. For dust, a piece
    // with gems in its sockets is refused.
    case Merge: return item.itemType.identifier.level < Level::Five && !item.nftItem.nonNft;
    case Destroy: return !_itemSubsystem->HasSocketedGems(item.nftItem.id);
    default: return false;
    }
}

// ---- one piece ---------------------------------------------------------------------------------------------------
void InventoryEquipmentDetailsController::HandleItemClicked(Ref<ItemView> view) {
    // Where pieces are marked, the whole card does it.
    if (view->checkable) {
        // Changed before the event, which passes the new state on to the preview or the dust list.
        view->checked = !view->checked;
        view->FireItemChecked(view->checked);
    }
    if (_inventoryTabController->GetCurrentKey() == Merge) return;    // nothing there tells of a single piece
    // Where pieces are marked, the choice follows the mark. Elsewhere a second click on the
    // selected piece takes the choice back.
    const bool isChosen = view->checkable ? view->checked : !view->selected;
    if (isChosen && IsOfOtherLevel(*view)) return;
    view->selected = isChosen;
    if (isChosen) Select(Pin<ItemView>(view.get()));
    else InitAttributes();
}

void InventoryEquipmentDetailsController::Select(Pin<ItemView> view) {
    _selectedItemView = std::move(view);
    _sellContentController->SetItemSelected(_selectedItemView);
    SetActiveSafe(_piece, _selectedItemView && _inventoryTabController->GetCurrentKey() != Merge);
    SetActiveSafe(&_equipOffer->object(), bool(_selectedItemView));
    if (!_selectedItemView) return;
    auto& item = _selectedItemView->item;
    // Gives the values this piece would replace, if any. The attributes below then show both sets
    // instead of one.
    const auto replaced = _equipOffer->Show(item, _mergeable > 0);
    _lastShown = item.nftItem.id;
    const auto stack = _itemSubsystem->GetAttributeStack(item);
    SetActiveSafe(_blessedContainer, !item.nftItem.nonNft);
    if (!stack) return;
    replaced ? _attributes->InitControls(*replaced, *stack) : _attributes->InitControls(*stack);
    _qualityController->SetValue({stack->Quality(), stack->QualityPercent()});
    ShowSockets(_itemSubsystem->GetSocketedGems(item));
}

void InventoryEquipmentDetailsController::HandleItemChecked(Ref<ItemView> view, bool isChecked) {
    const auto tab = _inventoryTabController->GetCurrentKey();
    // Only the tab on display gathers marked pieces, so a mark never reaches both the preview and
    // the dust list.
    if (tab == Merge)
        isChecked ? _mergePreviewController->AddItem(view->item) : _mergePreviewController->RemoveItem(view->item);
    if (tab == Destroy)
        isChecked ? _destroyContentController->AddItem(view->item) : _destroyContentController->RemoveItem(view->item);
}

void InventoryEquipmentDetailsController::RemoveFromMerge(Item item) {
    // The grid may hold no controller for this piece, and then there is no mark to take off here.
    auto found = _itemGridController->GetItemViewControllerByNFTId(item.nftItem.id);
    if (!found) return;
    found->itemView->checked = false;
    // Fires the update only. FireItemChecked would ask the preview to remove a piece it is already
    // giving back.
    found->itemView->FireItemUpdated();
}

Task<> InventoryEquipmentDetailsController::HandleEquippedClick(Ref<ItemView> view) {
    co_await scope.join();
    if (!IsUnlocked(_readyToUnlock, *view, list(), "Inventory/Worn")) co_return;
    co_await _wardrobe->TakeOff(std::move(view));
    InitItemGrid();    // as the armies are now
}

Task<> InventoryEquipmentDetailsController::HandleAttributeClicked(Ref<items::AttributeController> row) {
    // Without a selected piece, or without values for it, the row is explained in general terms
    // only.
    if (!_selectedItemView) return Explain(row);
    auto& item = _selectedItemView->item;
    auto stack = _itemSubsystem->GetAttributeStack(item);
    return stack ? Explain(row, item.itemType.identifier, *stack) : Explain(row);
}

void InventoryEquipmentDetailsController::ShowIn(InventoryDetailTab tab) {
    const auto id = _lastShown;
    _inventoryTabController->ChangeTo(tab);
    // Looked up after the change of tab, in the grid built for it. The click then marks the piece
    // for merging or selects it for sale, just as a player's own click would. A piece the new tab
    // leaves out isn't found, and only the tab changes.
    const auto shown = _itemGridController->GetItemViewControllerByNFTId(id);
    if (!shown) return;
    shown->itemView->FireItemClicked();
    shown->itemView->FireItemUpdated();
}

// ---- all of them -------------------------------------------------------------------------------------------------
std::shared_ptr<items::Filter> InventoryEquipmentDetailsController::shownPieces() const {
    // Made anew at each call, so a caller may narrow its copy without touching another's.
    auto filter = std::make_shared<items::Filter>(false);
    filter->UpdateNftType(_itemType.identifier.type, true).UpdateLevels(_levelTabController->GetCurrentKey(), true);
    return filter;
}

void InventoryEquipmentDetailsController::ShowAmounts() {
    // One alone has its own tabs for that.
    auto show = [](SceneObject& button, Text& text, std::size_t amount) {
        // Hidden for 0 and 1, where a batch would have no use.
        SetActiveSafe(&button, amount > 1);
        text.setText(std::to_string(amount));
    };
    const auto pieces = shownPieces();
    // Each result stands for three pieces, so 2 of them show as 6. Select also uses this number,
    // to offer merging instead of selling.
    _mergeable = Mergeable(*pieces, *_itemSubsystem, *_wardrobe, true, true).size() * 3;
    show(*_multiMergeContainer, *_mergeAmount, _mergeable);
    // Narrows the same filter in place, so the merge count above has to be taken first.
    pieces->setIsOwned(true);
    show(*_multiDustContainer, *_dustAmount, Dustable(*pieces, *_itemSubsystem, *_wardrobe).size());
}

Task<> InventoryEquipmentDetailsController::OpenMergeAll() {
    return InventoryMultiMergeController::Open(shownPieces(), true, true);
}

Task<> InventoryEquipmentDetailsController::OpenDustAll() {
    return InventoryMultiDustController::Open(shownPieces(), InventoryMultiDustController::FilterMode::Quality);
}

}
