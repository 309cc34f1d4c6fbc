/*
 * Lists the chest types of the inventory and shows one of them in detail, to be opened or sold.
 * InitItemGrid builds the tiles anew from the item subsystem whenever items, openings or the tab
 * change, and sets the selection that both buttons act on. OpenSelected asks in a popup and passes
 * the openings known before it to ShowOpened, which waits for a new one to finish and plays its
 * claim screen. As tiles are replaced at any update, whatever is needed after a wait is held in
 * locals.
 */
#include "game/UI/Chests/ChestsTab.h"

#include "engine/base/Percent.h"

#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Chests/ClaimChestScreen.h"
#include "game/UI/Chests/OpenChests.h"
#include "game/UI/Inventory/SellItem.h"

namespace tindlewick::chests {

COMPONENT(InventoryChestController, inventory::KindsTab)
COMPONENT(kit::TabController<ChestDetailTab>, Component)
COMPONENT(InventoryChestDetailTabController, kit::TabController<ChestDetailTab>)
COMPONENT(InventoryChestDetailsController, inventory::KindDetails)

using items::Item, items::ItemSubsystem, items::ItemViews, player::PopupResult, ui::UIInstancer;

// ---- the kinds ----------------------------------------------------------------------------------------------------
std::vector<items::ItemType> InventoryChestController::Kinds() const {
    return _itemSubsystem->GetItemTypesByNFTTypes(ItemSubsystem::ChestTypes());
}

Pin<ItemView> InventoryChestController::TypeToView(const items::ItemType& type) const {
    auto view = Create<ItemView>(Item{type, {}});
    // The count takes in chests being opened and those waiting to be claimed, besides the ones
    // still in stacks: openings of 2 and 1 with stacks of 3 and 4 show 10.
    const auto openings = _itemSubsystem->GetChestTransactions(type.identifier.type);
    for (auto* chests : {&openings.pendingChestTransactions, &openings.finishedChestTransactions})
        for (auto& chest : *chests) view->itemCount += chest.GetChests(true);
    for (auto& stack : _itemSubsystem->GetNFTItemsByIdentifier(type.identifier, false, true))
        view->itemCount += int(stack.amount);
    view->showItemCount = view->itemCount > 0;
    return view;
}

// ---- one of them --------------------------------------------------------------------------------------------------
void InventoryChestDetailsController::Enabled() {
    if (_itemGridController->isStarted()) InitItemGrid();    // somebody else's screen lay over it meanwhile
}

void InventoryChestDetailsController::Open(items::ItemType type) {
    _itemType = type;
    _header->Init(type);
    // Without data for the type, the amount and the chances are left as they were.
    if (auto* data = _itemSubsystem->GetChestData(type.identifier.type)) {
        _itemAmount->SetSubstitution("{amount}", std::to_string(data->itemAmount));
        for (auto& [rarity, text] : _chances) {
            auto* known = data->rarities.find(rarity);
            // A rarity the data doesn't name is shown with a chance of 0, not skipped, so no text
            // keeps an old value.
            const float chance = known ? *known : 0;
            text->setText(percent(culture().format(chance, "0.##")));
            // Chances are in percent and the fill is a share: 12.5 becomes 0.125.
            if (auto* share = _shares.find(rarity)) (*share)->setFillAmount(chance / 100);
        }
    }
    _itemSubsystem->OnItemsUpdated.add(this, &InventoryChestDetailsController::InitItemGrid);
    _itemSubsystem->OnChestTransactionUpdated.add(this, &InventoryChestDetailsController::InitItemGrid);
    _chestTabController->OnKeyChange.add(this, [this](ChestDetailTab) { InitItemGrid(); });
    InitItemGrid();
    find<slideins::SlideIn>()->Show();
}

void InventoryChestDetailsController::InitItemGrid() {
    // Updates may arrive while the panel is hidden. They are dropped here, and Enabled() fills the
    // grid when it is shown again.
    if (!object().isActive()) return;
    auto views = isToOpen() ? viewsToOpen() : viewsToSell();
    // Who has no choice needn't choose.
    const bool isOnly = views.size() == 1 && !views[0]->pending && !views[0]->action;
    if (isOnly) views[0]->selected = true;
    // Called with null as well, since an earlier selection belongs to tiles that are about to be
    // replaced. It must come before the views are moved away.
    SelectItem(isOnly ? views[0] : nullptr);
    _itemGridController->Initialize(std::move(views));
}

Pin<ItemView> InventoryChestDetailsController::viewOf(const wire::PendingChest& chest) const {
    auto view = Create<ItemView>(Item{_itemType, {}});
    view->showItemDetails = false;
    view->forceNftFrame = !chest.nonNft;
    return view;
}

// Opened ones first: somebody waits to see what was in them.
ItemViews InventoryChestDetailsController::viewsToOpen() {
    ItemViews views;
    const auto openings = _itemSubsystem->GetChestTransactions(_itemType.identifier.type);
    // One tile for each chest, so an opening of 3 gives three, each of which leads to the claim of
    // that same opening.
    for (auto& chest : openings.finishedChestTransactions)
        for (int i = 0; i < chest.GetChests(true); ++i) {
            auto view = viewOf(chest);
            view->action = items::ItemAction{.actionName = _itemViewActionString};
            // The tile and its action button do the same. The opening is captured by copy, because
            // the list it comes from is gone by the time of the click.
            for (auto* event : {&view->OnItemClicked, &view->OnItemActionClicked})
                event->add(this, [this, chest](Ref<ItemView>) { ClaimChest(chest).forget(); });
            views.push_back(std::move(view));
        }
    for (auto& chest : openings.pendingChestTransactions)
        for (int i = 0; i < chest.GetChests(true); ++i) {
            auto view = viewOf(chest);
            // No click handler is added to a pending tile, so it can't become the selection.
            view->pending = true;
            views.push_back(std::move(view));
        }
    std::ranges::move(stacks(false), std::back_inserter(views));
    return views;
}

ItemViews InventoryChestDetailsController::viewsToSell() {
    ItemViews views;
    // Finished openings have no place among what can be sold, and pending ones are shown only if
    // they are not marked nonNft.
    for (auto& chest : _itemSubsystem->GetChestTransactions(_itemType.identifier.type).pendingChestTransactions)
        if (!chest.nonNft) {
            views.push_back(viewOf(chest));
            views.back()->pending = true;
        }
    std::ranges::move(stacks(true), std::back_inserter(views));
    return views;
}

ItemViews InventoryChestDetailsController::stacks(bool onlyTokens) {
    ItemViews views;
    for (auto& stack : _itemSubsystem->GetNFTItemsByIdentifier(_itemType.identifier, false, false)) {
        // Empty stacks get no tile, and on the selling side neither do those marked nonNft.
        if (stack.amount < 1 || (onlyTokens && stack.nonNft)) continue;
        auto view = Create<ItemView>(Item{_itemType, stack});
        view->itemCount = int(stack.amount);
        view->showItemCount = stack.amount > 1;
        view->showItemDetails = false;
        view->forceNftFrame = !stack.nonNft;
        view->OnItemClicked.add(this, &InventoryChestDetailsController::HandleItemClicked);
        views.push_back(std::move(view));
    }
    return views;
}

// ---- selection ----------------------------------------------------------------------------------------------------
void InventoryChestDetailsController::HandleItemClicked(Ref<ItemView> view) {
    // A click toggles the tile, except when it is the only one: that stays selected, so the
    // buttons stay usable.
    view->selected = !view->selected || _itemGridController->Count() == 1;
    SelectItem(view->selected ? Pin<ItemView>(view.get()) : nullptr);
}

void InventoryChestDetailsController::SelectItem(Pin<ItemView> view) {
    _currentElement = std::move(view);
    // The tab decides which of the two buttons is seen, the selection whether it can be pressed.
    SetActiveSafe(&_openButton->object(), isToOpen());
    SetActiveSafe(&_sellButton->object(), !isToOpen());
    _openButton->setInteractable(bool(_currentElement));
    _sellButton->setInteractable(bool(_currentElement));
}

Task<> InventoryChestDetailsController::OpenSelected() {
    co_await scope.join();
    if (!_currentElement) co_return;
    // Held in a local, because an update while the popup is open rebuilds the grid and replaces
    // _currentElement.
    const auto chosen = _currentElement;
    auto& popup = UIInstancer::Instance()->SpawnPopup(*_confirmOpenTemplate);
    auto& question = *popup.find<InventoryConfirmOpenChestController>();
    // Noted before the question is asked: once it is answered the new opening may already be
    // listed, and would then pass for a known one and not be shown.
    auto before = openings();
    if (co_await question.Open(chosen->item, chosen->itemCount) != PopupResult::Yes) co_return;
    InitItemGrid();
    co_await ShowOpened(std::move(before));
}

Task<> InventoryChestDetailsController::SellSelected() {
    co_await scope.join();
    if (!_currentElement) co_return;
    auto& popup = UIInstancer::Instance()->SpawnPopup(*_sellItemTemplate);
    auto& offer = *popup.find<inventory::InventorySellItemController>();
    if (co_await offer.Open(*_currentElement) == PopupResult::Yes) InitItemGrid();
}

std::vector<std::string> InventoryChestDetailsController::openings() const {
    std::vector<std::string> ids;
    const auto openings = _itemSubsystem->GetChestTransactions(_itemType.identifier.type);
    // Both lists are read, so an opening that was pending before and finishes later doesn't count
    // as new.
    for (auto* chests : {&openings.pendingChestTransactions, &openings.finishedChestTransactions})
        for (auto& chest : *chests) ids.push_back(chest.transactionId);
    return ids;
}

// Whoever opens a chest wants to see what is in it, and not to ask for that again.
Task<> InventoryChestDetailsController::ShowOpened(std::vector<std::string> knownOpenings) {
    co_await scope.join();
    co_await _awaiting.newest();
    // Refers to the parameter, which is taken by value so that it lives in the coroutine through
    // the waits.
    auto isNew = [&](const std::string& id) { return std::ranges::find(knownOpenings, id) == knownOpenings.end(); };
    std::optional<wire::PendingChest> opened;
    // Ends when a new opening is among the finished, or when no new one is listed at all. With "a"
    // known, a pending "b" keeps it waiting and a finished "b" is taken. The new opening therefore
    // has to be listed before this starts, or the wait is over at once.
    co_await Until([&] {
        for (auto& chest : _itemSubsystem->GetChestTransactions(_itemType.identifier.type).finishedChestTransactions)
            if (isNew(chest.transactionId)) opened = chest;
        return opened || std::ranges::none_of(openings(), isNew);    // it failed
    });
    // The player may have moved on during the wait. With the other tab chosen, the panel hidden or
    // a popup open, nothing is played, and the chest stays in the grid to be claimed by a click.
    const bool isBusy = UIInstancer::Instance()->TopLevelCanvas()->object().findBelow<popups::Popup>(false);
    if (opened && isToOpen() && object().isActive() && !isBusy) co_await ClaimChest(*opened);
}

// ---- what was in them ---------------------------------------------------------------------------------------------
Task<> InventoryChestDetailsController::ClaimChest(wire::PendingChest chest) {
    co_await scope.join();
    // Keeps a second click, or a click just as ShowOpened gets here, from bringing up another
    // claim screen while one is under way.
    auto claiming = _claiming.take();
    if (!claiming) co_return;
    auto screen = co_await UIInstancer::Instance()->SpawnClaimChest();
    // Null if there is no screen or it is of another type; then nothing is played.
    if (auto* stage = dynamic_cast<ClaimChestController*>(screen.get())) co_await stage->AnimateChest(chest);
}

}
