/*
 * Runs the trade from choosing to result. A tap in the grid fills or empties a slot, ShowChoice
 * brings cards, counter and button in line with the slots, and OnSlotsChanged asks for a new
 * preview. StartTradeUp confirms and sends the trade, then hands copies of the cards to the
 * spiral; its OnMerged leads to HandleItemsMerged, which reveals the result. The back button,
 * hidden in between, calls EndTradeUp and so returns to an empty workbench. The slots themselves
 * are the only record of what is chosen.
 */
#include "game/UI/Forge/TradeUp.h"

#include "game/Core/Player/PlayerMessages.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Popups/Popup.h"

namespace tindlewick::forge {

COMPONENT(TradeUpController, inventory::TabContent)

using items::EquipState, items::Item, items::ItemSubsystem, items::ItemView, items::Level;
using Self = TradeUpController;

void Self::Created() {
    for (auto& slot : _slots) slot->onRemoveItem.add(this, &Self::HandleItemRemoved);
    OnSlotsChanged.add(this, &Self::HandleSlotChanged);
    _backButton->onClick.add(this, [this] { EndTradeUp().forget(); });
    _mergeSpiralEffect->OnMerged.add(this, [this] { HandleItemsMerged().forget(); });
    _itemAttributesController->OnAttributeClicked.add(
        this, [](Ref<items::AttributeController> row) { inventory::Explain(row).forget(); });
    _resultQualityAttributeController->onClick.add(this,
                                                   [this] { inventory::Explain(*_resultQualityAttributeController); });
}

void Self::Activate() {
    TabContent::Activate();
    _listening.on(_forgeSubsystem->OnOutcomeItemsRequested, this, &Self::HandlePreviewRequest);
    _listening.on(_forgeSubsystem->OnOutcomeItemsResponse, this, &Self::HandlePreviewResponse);
    _listening.on(_filterbarController->OnFilterUpdate, this, &Self::HandleFilterUpdate);
    _listening.on(_itemSubsystem->OnItemsUpdated, this, &Self::HandleItemsUpdated);
    _gridController->Reset();
    Init();
}

void Self::Deactivate() {
    _filterbarController->Close();
    TabContent::Deactivate();
}

// Empties the slots before the grid is filled, since ShowChoice reads them to mark the cards. The
// preview is set to empty directly, without a request.
void Self::Init() {
    for (auto& slot : _slots) slot->RemoveItem();
    _readyToTrade.clear();
    _tradeResultOverviewController->Init();
    SetActiveSafe(&_mergeContainer->object(), false);
    SetActiveSafe(_workbenchContainer, true);
    HandleFilterUpdate();
}

// ---- what there is to trade --------------------------------------------------------------------------------------
void Self::HandleFilterUpdate() {
    auto things = _itemSubsystem->GetItemsByFilter(_filterbarController->Filter(), false);
    std::erase_if(things, [](auto& item) {
        return item.nftItem.nonNft || !ItemSubsystem::TypeIsEquipment(item.itemType.identifier.type);
    });
    // Ascending by rarity, type and level, but the best quality first: 80 comes before 60 because
    // -80 is less than -60.
    std::ranges::stable_sort(things, {}, [](auto& item) {
        auto& [type, level] = item.itemType.identifier;
        return std::tuple(item.itemType.rarity, type, level, -item.nftItem.quality);
    });
    // Has to be fresh before ShowChoice, which takes each card's equip state from it.
    _equippedItems = _wardrobe->Worn();
    items::ItemViews views;
    for (auto& item : things) views.push_back(GetDefaultItemView(item));
    // The views are new and know nothing of the slots; ShowChoice marks the chosen ones again.
    _gridController->Initialize(std::move(views), _filterbarController->Filter());
    ShowChoice();
}

Pin<ItemView> Self::GetDefaultItemView(const Item& item) {
    auto view = Create<ItemView>(item);
    view->buyable = false;
    view->golden = item.nftItem.isGold();
    view->wearer = _wardrobe->FaceOf(item.nftItem.id);
    view->showEquipmentDetails = view->showEquipmentSocketLock = true;
    // Both taps mean the same here, whether on the card or on its mark for worn things.
    for (auto* event : {&view->OnItemClicked, &view->OnItemEquippedClicked}) event->add(this, &Self::HandleItemClicked);
    return view;
}

// Something may have been merged or sold elsewhere meanwhile.
void Self::HandleItemsUpdated() {
    // During a trade the slots are left alone. If the trade fails, StartTradeUp calls this again
    // to catch up.
    if (_trading) return;
    bool isLess = false;
    // chosen() returns copies, so slots can be emptied while the loop runs.
    for (auto& item : chosen())
        if (!_itemSubsystem->GetItemByNFTId(item.nftItem.id)) slotOf(item.nftItem.id)->RemoveItem(), isLess = true;
    HandleFilterUpdate();
    // A new preview is needed only if a slot lost its item; other changes concern the grid alone.
    if (isLess) OnSlotsChanged();
}

// ---- the slots ---------------------------------------------------------------------------------------------------
std::vector<Item> Self::chosen() const {
    std::vector<Item> items;
    for (auto& slot : _slots)
        if (!slot->IsEmpty()) items.push_back(slot->ItemController().itemView()->item);
    return items;
}
Level Self::GetCurrentLevel() const {
    const auto items = chosen();
    // The first item speaks for all, because whyNot turns away cards that ShowChoice has disabled
    // for another level.
    return items.empty() ? Level::None : items[0].itemType.identifier.level;
}
items::EquipmentSlotController* Self::slotOf(const std::string& nftId) const {
    for (auto& slot : _slots)
        if (!slot->IsEmpty() && slot->ItemController().itemView()->item.nftItem.id == nftId) return slot.get();
    return nullptr;
}

// Relies on the disabled flag from the last ShowChoice. A null result also means that at least one
// slot is free, which HandleItemClicked needs when it takes the first empty one without a check.
const char* Self::whyNot(const ItemView& card) const {
    if (_itemSubsystem->HasSocketedGems(card.item.nftItem.id)) return "Forge/HasGems";
    if (card.disabled) return "Forge/OtherLevel";
    if (chosen().size() == _slots.size()) return "Forge/AllFilled";
    return nullptr;
}

// A chosen card is taken out again before any reason against it is looked at. A worn one is only
// remembered at the first tap and goes in at the second. If another worn card that may go in is
// tapped between, that one is remembered instead and the first needs two taps again.
void Self::HandleItemClicked(Ref<ItemView> card) {
    const auto& id = card->item.nftItem.id;
    if (auto* slot = slotOf(id)) {
        slot->RemoveItem();
        if (_takeSound) _takeSound->Play();
    } else if (auto* reason = whyNot(*card)) {
        return inventory::Explain(*_gridController, card->item, reason);
    } else if (_equippedItems.contains(id) && _readyToTrade != id) {
        _readyToTrade = id;
        inventory::Explain(*_gridController, card->item, "Forge/Worn");
        // Nothing has gone into a slot yet, so no new preview is asked for.
        return ShowChoice();
    } else {
        (*std::ranges::find_if(_slots, &items::EquipmentSlotController::IsEmpty))->AddItem(card->item);
        if (_putSound) _putSound->Play();
    }
    _readyToTrade.clear();
    ShowChoice();
    OnSlotsChanged();
}

void Self::HandleItemRemoved(Ref<ItemView>) {
    if (_takeSound) _takeSound->Play();
    ShowChoice();
    OnSlotsChanged();
}

void Self::ShowChoice() {
    const auto level = GetCurrentLevel();
    const auto filled = chosen().size();
    for (auto& view : _gridController->entries()) {
        auto& id = view->item.nftItem.id;
        view->selected = slotOf(id);
        // With empty slots every level is open; the first item in fixes the level for the rest.
        view->disabled = filled && view->item.itemType.identifier.level != level;
        // A worn card looks unlocked both while it waits for its second tap and when it lies in a
        // slot.
        view->equipState = !_equippedItems.contains(id)            ? EquipState::NotEquipped
                           : view->selected || id == _readyToTrade ? EquipState::ReadyToUnlock
                                                                   : EquipState::Equipped;
        view->FireItemUpdated();
    }
    SetActiveSafe(_levelFilterContainer, !filled);
    _amount->setText(fmt::format("{}/{}", filled, _slots.size()));
    _tradeUpButton->setInteractable(filled == _slots.size());
}

// ---- what can come out -------------------------------------------------------------------------------------------
void Self::HandleSlotChanged() {
    std::vector<std::string> ids;
    for (auto& item : chosen()) ids.push_back(item.nftItem.id);
    // The new id is stored before the request goes out, so answers to earlier ones no longer
    // match, even if they come in later.
    _lastRequestGuid = Guid::random(Application::current().random());
    AskForOutcome(std::move(ids), _lastRequestGuid).forget();
}

Task<> Self::AskForOutcome(std::vector<std::string> ids, Guid requestGuid) {
    co_await scope.join();
    try {
        co_await _forgeSubsystem->GetOutcomeItems(std::move(ids), requestGuid);
    } catch (const std::exception&) {
        // The failure of an outdated request is dropped silently, as nobody waits for it any more.
        if (requestGuid == _lastRequestGuid) player::playerMessages().ShowErrorMessage(std::current_exception());
    }
}

void Self::HandlePreviewRequest() {
    // The answer waits for this promise too. A quick one is held back until the delay is over; a
    // slow one shows at once.
    _loadingPromise = Delay(500);    // long enough not to flicker
    _tradeResultOverviewController->Load();
}

Task<> Self::HandlePreviewResponse(ForgeSubsystem::Outcome response, Guid requestGuid) {
    co_await scope.join();
    co_await _loadingPromise;
    // Checked after the wait and not before, since the slots may have changed during it.
    if (requestGuid != _lastRequestGuid) co_return;
    _tradeResultOverviewController->Init(response);
}

// ---- the trade ---------------------------------------------------------------------------------------------------
Task<> Self::StartTradeUp() {
    co_await scope.join();
    const auto items = chosen();
    if (_trading || items.size() < _slots.size()) co_return;
    auto& popup = ui::UIInstancer::Instance()->SpawnPopup(*_confirmTradeUpPopup);
    if (co_await popup.find<popups::Popup>()->Show() != player::PopupResult::Yes) co_return;
    // _trading isn't taken while the popup is open, so an update may have emptied a slot
    // meanwhile.
    if (chosen().size() < _slots.size()) co_return;

    auto trading = _trading.take();
    std::vector<std::string> ids;
    items::ItemViews views;
    for (auto& item : items) {
        ids.push_back(item.nftItem.id);
        // Views of their own, apart from those in the grid, because the spiral changes flags on
        // them.
        views.push_back(Create<ItemView>(item));
    }
    {
        auto waiting = _tradeUpLoadable->Hold();
        try {
            _tradeUpResponse = co_await _forgeSubsystem->TradeUp(ids);
        } catch (const std::exception&) {
            player::playerMessages().ShowErrorMessage(std::current_exception());
            // Both are let go first: HandleItemsUpdated would return at once while _trading is
            // held.
            waiting = nullptr, trading = nullptr;
            HandleItemsUpdated();    // what was told meanwhile
            co_return;
        }
    }
    _filterbarController->Close();
    _resultFadeTransition->StartTransition(true);    // what stands there from the last time
    co_await _transitionController->FadeOut(true);
    SetActiveSafe(&_backButton->object(), false);
    SetActiveSafe(_workbenchContainer, false);
    // Made transparent before it is switched on, so that it doesn't flash up before fading in.
    _mergeContainer->setAlpha(0);
    SetActiveSafe(&_mergeContainer->object(), true);
    _mergeContainer->tweenAlpha(1, 0.5f).ease(Ease::OutQuint);
    _resultItemController->Clear();
    _mergeSpiralEffect->StartAnimation(std::move(views), resultType().rarity);
}

// Needs _tradeUpResponse, so it may be called only between a successful trade and EndTradeUp. A
// type that isn't known becomes None.
items::ItemType Self::resultType() const {
    auto& item = _tradeUpResponse->item;
    return _itemSubsystem->GetItemTypeByIdentifier({item.nftType, item.level}).value_or(items::ItemType::None());
}

Task<> Self::HandleItemsMerged() {
    co_await scope.join();
    co_await Delay(500);
    const auto type = resultType();
    // Built from the response alone, so it doesn't depend on the new item being in the inventory
    // yet.
    const Item result{
        type, {.id = "traded", .amount = 1, .identifier = type.identifier, .quality = _tradeUpResponse->item.quality}};
    auto view = Create<ItemView>(result);
    view->buyable = false;
    view->showSockets = false;
    view->showQualityInPercent = true;
    // The image stays hidden while the quality is animated, then is switched on and announced
    // through FireItemUpdated before its own animation.
    view->showItemImage = false;
    _resultItemController->Init(view);
    co_await _resultItemController->AnimateQuality();
    view->showItemImage = true;
    view->FireItemUpdated();
    if (_revealSound) _revealSound->Play();
    co_await _resultItemController->AnimateImage();

    _resultItemName->Init(type);
    if (auto stack = _itemSubsystem->GetAttributeStack(result)) {
        _itemAttributesController->InitControls(*stack);
        _resultQualityAttributeController->SetValue({stack->Quality(), stack->QualityPercent()});
    }
    // Comes back only now, so that nobody can leave by it and reset the response while the reveal
    // still runs.
    SetActiveSafe(&_backButton->object(), true);
    _resultFadeTransition->StartTransition(false);
}

// Fades out first and clears afterwards, because Init switches the merge container off at once.
Task<> Self::EndTradeUp() {
    co_await scope.join();
    co_await _mergeContainer->tweenAlpha(0, 0.5f).ease(Ease::OutQuint);
    _tradeUpResponse.reset();
    Init();
    _transitionController->FadeIn(false).forget();
}

}
