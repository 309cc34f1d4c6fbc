/*
 * Lets the player lay a piece of equipment on the anvil, open its sockets, and have gems set or
 * taken out. Taps change the chosen item, socket or gems; Refresh then reads the item again from
 * the store and draws the screen from that, as it does when the store reports a change. Requests
 * to the server go through Work, and while one is pending isPending turns new ones away. Refresh
 * can drop the item while a popup is open, so handlers check for it again after the answer.
 */
#include "game/UI/Forge/ForgeItem.h"

#include "engine/localization/LocalizationSettings.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Forge/ForgeLists.h"
#include "game/UI/Forge/SocketPopups.h"
#include "game/UI/Inventory/LevelTabs.h"

namespace tindlewick::forge {

COMPONENT(ForgeItemController, inventory::TabContent)

using items::Item, items::ItemSocketController, items::ItemView;
using Self = ForgeItemController;

// The order at the end matters: SelectEquipment sizes _chosen and clears what an earlier visit
// left, StartEquipmentSelection makes the filter, and likely needs that filter.
void Self::Activate() {
    TabContent::Activate();
    _listening.on(_itemSubsystem->OnItemsUpdated, this, &Self::Refresh);
    _listening.on(_itemSubsystem->OnDustUpdated, this, &Self::Refresh);
    _listening.on(_equipmentSelection->onPreSelect, this, &Self::HandleEquipmentPreSelected);
    _listening.on(_equipmentSelection->onSelect, this, [this](auto) { CloseEquipmentSelection(); });
    _listening.on(_gemSelection->onPreSelect, this, &Self::HandleGemPreSelected);
    _listening.on(_gemSelection->onSelect, this, &Self::HandleGemSelected);
    _listening.on(_filterButton->onClick, this, [this] { _filterController->Open(_filter.get()); });
    // Giving up the socket lets Refresh bring the equipment list back, unless chosen gems keep the
    // gem panel in its place.
    _listening.on(_gemSelection->onCancel, this, [this] {
        _selectedSocket.reset();
        Refresh();
    });
    for (auto& socket : _socketControllers) {
        for (auto* event : {&socket->onClick, &socket->onSelectClick, &socket->onUnlockClick})
            _listening.on(*event, this, &Self::HandleSocketClicked);
        _listening.on(socket->onClearClick, this, &Self::HandleSocketClearClicked);
    }
    ShowPrices();
    SelectEquipment({});
    StartEquipmentSelection();
    if (const auto thing = likely()) Lay(*thing);
}

void Self::Deactivate() {
    CloseEquipmentSelection();
    _gemSelection->Close();
    TabContent::Deactivate();
}

// ---- the item ----------------------------------------------------------------------------------------------------
void Self::StartEquipmentSelection() {
    if (isPending()) return;
    _filter = std::make_shared<items::Filter>(false);
    const auto worn = _itemSubsystem->GetItemsByNFTIds(_itemSubsystem->GetEquippedItems());
    // Worn things that are nonNft don't count: the list leaves them out, so a filter for worn
    // things would show nothing if they were the only ones.
    _filter->setIsEquipped(std::ranges::any_of(worn, [](auto& item) { return !item.nftItem.nonNft; }));
    _filter->OnUpdate.add(this, &Self::ShowWhatIsLeftOut);
    _filterController->Init(*_filter);
    ShowWhatIsLeftOut();
    _equipmentSelection->Open(Create<ForgeEquipmentViewBuilder>(_filter, _selectedEquipment));
    Refresh();
}

// The strongest that has a free socket, or else room for one.
std::optional<Item> Self::likely() const {
    // The builder gives the strongest first, so the first match wins. With four socket controllers
    // and, in order, items with 4 of 4 sockets filled, 2 of 2 filled, and 3 with one empty, the
    // second is only remembered and the third returned.
    std::optional<Item> likely;
    for (auto& view : Create<ForgeEquipmentViewBuilder>(_filter, std::nullopt)->Build(*_itemSubsystem, false)) {
        if (std::ranges::any_of(view->gems, [](auto& gem) { return !gem; })) return view->item;
        if (!likely && view->gems.size() < _socketControllers.size()) likely = view->item;
    }
    return likely;
}

void Self::LayLikely() {
    const auto thing = _filter ? likely() : std::nullopt;
    if (!thing || isPending()) return StartEquipmentSelection();
    Lay(*thing);
    _anvil->Strike(_anvil->thing());
}

// The builder notes the marked item's id when it is made, so SelectEquipment comes first and the
// list gets a new builder.
void Self::Lay(const Item& thing) {
    SelectEquipment(thing);
    _equipmentSelection->Open(Create<ForgeEquipmentViewBuilder>(_filter, _selectedEquipment));    // it is marked there
}

void Self::CloseEquipmentSelection() {
    _filterController->Close();
    _equipmentSelection->Close();
}

// It lies on the anvil at once, and the list stays: another tap lays something else there.
void Self::HandleEquipmentPreSelected(Ref<ItemView> view) {
    // A second tap on the same item is ignored, as SelectEquipment would throw away the gems
    // chosen for it.
    if (isPending() || (_selectedEquipment && _selectedEquipment->nftItem.id == view->item.nftItem.id)) return;
    SelectEquipment(view->item);
    _anvil->Strike(_anvil->thing());
}

// Counts with a filter of its own, not the player's. With 5 pieces of which 2 are nonNft, 5 > 2
// means that an empty list is the filter's doing; with 2 of 2 there is nothing to work on.
void Self::ShowWhatIsLeftOut() {
    auto things = _itemSubsystem->GetItemsByFilter(items::Filter(true), false);
    std::erase_if(things, [](auto& item) { return !ItemSubsystem::TypeIsEquipment(item.itemType.identifier.type); });
    const auto gifts = std::ranges::count_if(things, [](auto& item) { return item.nftItem.nonNft; });
    const bool isThereMore = std::ssize(things) > gifts, onlyWorn = isThereMore && _filter->IsEquipped();
    _noEquipment->setText(localization::translated(isThereMore ? "Forge/Filtered" : "Forge/NoEquipment"));
    _filterText->setText(localization::translated(onlyWorn ? "Kit/Equipped" : "Kit/Filter"));
    SetActiveSafe(&_giftsStay->object(), isThereMore && gifts > 0 && !onlyWorn);
}

// _chosen gets one empty place for each socket controller, so their indexes are valid in it from
// here on. With _known cleared, StrikeNew takes the new item's sockets as its starting point. Both
// must happen before Refresh.
void Self::SelectEquipment(const std::optional<Item>& item) {
    _selectedEquipment = item;
    _selectedSocket.reset();
    _chosen.assign(_socketControllers.size(), {});
    _known.reset();
    Refresh();
}

// ---- its sockets -------------------------------------------------------------------------------------------------
std::size_t Self::indexOf(const ItemSocketController& socket) const {
    return std::size_t(std::ranges::find(_socketControllers, &socket, &Ref<ItemSocketController>::get)
                       - _socketControllers.begin());
}

Task<> Self::HandleSocketClicked(Ref<ItemSocketController> socket) {
    co_await scope.join();
    if (!_selectedEquipment || isPending()) co_return;
    const auto index = indexOf(*socket);
    if (!socket->IsLocked()) {
        CloseEquipmentSelection();
        // StartGemSelection reads _selectedSocket without a check, so it is set first. A socket
        // with a gem is only selected, and Refresh shows that gem in the panel.
        _selectedSocket = index;
        if (!socket->gem()) StartGemSelection();
        Refresh();
        co_return;
    }
    if (!socket->IsUnlockable()) co_return;
    auto& popup = ui::UIInstancer::Instance()->SpawnPopup(*_unlockSocketPopup);
    auto answer =
        popup.find<ForgeUnlockSocketPopupController>()->Open(_selectedEquipment->itemType.rarity, int(index) + 1);
    if (co_await answer != PopupResult::Yes || !_selectedEquipment) co_return;
    co_await Work(_itemSubsystem->UnlockSocket(_selectedEquipment->nftItem.id));
    _profileSubsystem->KeepUp().forget();    // it costs money too
}

Task<> Self::HandleSocketClearClicked(Ref<ItemSocketController> socket) { return TakeOut(indexOf(*socket)); }
// With no socket selected the index is one past the last, which TakeOut turns away.
Task<> Self::RemoveGem() { return TakeOut(_selectedSocket.value_or(_socketControllers.size())); }

// A gem that was only chosen is dropped at once; one already set needs a yes and a request. Should
// that request fail, the socket is still deselected, and Refresh shows what the store reports.
Task<> Self::TakeOut(std::size_t socket) {
    co_await scope.join();
    if (!_selectedEquipment || isPending() || socket >= _socketControllers.size()) co_return;
    const auto gem = _socketControllers[socket]->gem();
    if (!gem) co_return;
    if (!_chosen[socket]) {
        auto& popup = ui::UIInstancer::Instance()->SpawnPopup(*_unsocketGemPopup);
        if (co_await popup.find<ForgeUnsocketGemPopupController>()->Open(*gem) != PopupResult::Yes) co_return;
        if (!_selectedEquipment) co_return;
        co_await Work(_itemSubsystem->UnsocketGem(_selectedEquipment->nftItem.id, gem->nftItem.id));
    }
    _chosen[socket].reset();
    _selectedSocket.reset();
    Refresh();
}

// ---- choosing gems -----------------------------------------------------------------------------------------------
std::vector<Item> Self::chosenGems(std::optional<std::size_t> except) const {
    std::vector<Item> gems;
    // An empty `except` equals no index, so without an argument no chosen gem is left out.
    for (std::size_t i = 0; i < _chosen.size(); ++i)
        if (_chosen[i] && i != except) gems.push_back(*_chosen[i]);
    return gems;
}
std::vector<std::string> Self::chosenIds(std::size_t except) const {
    std::vector<std::string> ids;
    for (auto& gem : chosenGems(except)) ids.push_back(gem.nftItem.id);
    return ids;
}

// Needs an item and a selected socket. Gems chosen for other sockets are excluded by id, so that
// one gem isn't chosen twice.
void Self::StartGemSelection() {
    std::optional<items::ItemTypeIdentifier> current;
    if (auto& gem = _chosen[*_selectedSocket]) current = gem->itemType.identifier;
    _gemSelection->Open(
        Create<ForgeGemViewBuilder>(_selectedEquipment->itemType.rarity, chosenIds(*_selectedSocket), current),
        Ref<items::ItemDetailsController>(_selectionGemDetailsController.get()));
}

// A preview only: the tapped gem replaces this socket's earlier choice in the numbers, while
// _chosen stays as it is.
void Self::HandleGemPreSelected(Ref<ItemView> view) {
    if (!_selectedEquipment || !_selectedSocket) return;
    auto gems = chosenGems(_selectedSocket);
    gems.push_back(view->item);
    _selectedEquipmentDetailsController->Display(*_selectedEquipment, gems);
}

// The list shows kinds; any loose one of them will do.
Task<> Self::HandleGemSelected(Ref<ItemView> view) {
    co_await scope.join();
    if (!_selectedEquipment || !_selectedSocket) co_return;
    const auto kind = view->item.itemType.identifier;
    // Gems chosen for other sockets are left out: of three with one chosen elsewhere, two remain
    // and the first is taken. If none remains, the earlier choice stands.
    auto gems = FreeGems(*_itemSubsystem, kind, chosenIds(*_selectedSocket));
    if (!gems.empty()) _chosen[*_selectedSocket] = _itemSubsystem->NFTToItem(gems[0]);
    auto card = _gemSelection->findBelow<items::ItemGridController>()->GetItemViewControllerByItemTypeIdentifier(kind);
    if (card && card->itemController) {
        auto flight =
            _anvil->Bring(card->itemController->find<Rect>(), _socketControllers[*_selectedSocket]->find<Rect>());
        _gemSelection->Close();
        co_await flight;
    } else _gemSelection->Close();
    Refresh();
}

Task<> Self::Forge() {
    co_await scope.join();
    // Copied before the popup, so what the player agrees to is what is sent, even if Refresh drops
    // a choice meanwhile.
    const auto gems = chosenGems();
    if (!_selectedEquipment || isPending() || gems.empty()) co_return;
    auto& popup = ui::UIInstancer::Instance()->SpawnPopup(*_socketGemsPopup);
    if (co_await popup.find<ForgeSocketGemsPopupController>()->Open(gems) != PopupResult::Yes) co_return;
    if (!_selectedEquipment) co_return;
    const auto id = _selectedEquipment->nftItem.id;
    std::vector<std::string> ids;
    for (auto& gem : gems) ids.push_back(gem.nftItem.id);
    // On failure the choices stay for another try. On success ShowSockets drops each one once the
    // store shows its socket filled.
    if (!co_await Work(ids.size() == 1 ? _itemSubsystem->SocketGem(id, ids[0]) : _itemSubsystem->SocketGems(id, ids)))
        co_return;
    _selectedSocket.reset();
    Refresh();
}

// ---- what is shown -----------------------------------------------------------------------------------------------
Task<bool> Self::Work(Task<items::ItemSubsystem::TransactionId> request) {
    co_await scope.join();
    // The flag is set before the first Refresh, which then shows the work, and cleared before the
    // second, or the screen would stay locked. A std::exception ends in a message and, like an
    // empty answer, in false.
    _isAsking = true;
    Refresh();
    bool isBegun = false;
    try {
        isBegun = (co_await request).has_value();
    } catch (const std::exception&) { player::playerMessages().ShowErrorMessage(std::current_exception()); }
    _isAsking = false;
    Refresh();
    co_return isBegun;
}

bool Self::isPending() const {
    return _isAsking || (_selectedEquipment && _itemSubsystem->ItemIsPending(_selectedEquipment->nftItem.id));
}

// Without an item it shows a suggestion and stops. With one, the order of the steps counts:
// ShowSockets drops choices that no longer hold, and only then may chosenGems feed the numbers and
// buttons.
void Self::Refresh() {
    // It may have been sold or merged elsewhere meanwhile.
    if (_selectedEquipment) _selectedEquipment = _itemSubsystem->GetItemByNFTId(_selectedEquipment->nftItem.id, true);
    const bool hasItem = _selectedEquipment.has_value();
    for (auto& shown : {_emptySlot, _steps}) SetActiveSafe(shown, !hasItem);
    SetActiveSafe(_slot, hasItem);
    SetActiveSafe(_selectedItemContainer, hasItem);
    SetActiveSafe(_gemPanel, false);
    if (hasItem) _anvil->Lay(_selectedEquipment);
    else {
        const auto suggested = _filter ? likely() : std::nullopt;
        for (auto& shown : {_emptySlot, _layIt}) SetActiveSafe(shown, suggested.has_value());
        _anvil->Suggest(suggested);
    }
    _anvil->SetWorking(isPending());
    SetActiveSafe(_balance, hasItem);
    if (!hasItem) return;

    _takeAway->setInteractable(!isPending());
    const auto socketed = _itemSubsystem->GetSocketedGems(*_selectedEquipment);
    ShowSockets(socketed);
    StrikeNew(socketed);
    _selectedEquipmentDetailsController->Display(*_selectedEquipment, chosenGems());
    ShowButtons();
    ShowNextStep();
    // Once gems no longer take its place, the list is back.
    if (!_equipmentSelection->IsOpen() && !_gemSelection->IsOpen() && !_gemPanel->isActiveSelf())
        _equipmentSelection->Open(Create<ForgeEquipmentViewBuilder>(_filter, _selectedEquipment));
}

// The item is let go first, since isPending also asks about it and could stop
// StartEquipmentSelection.
void Self::TakeAway() {
    SelectEquipment({});
    StartEquipmentSelection();
}

void Self::ShowSockets(const std::vector<std::optional<Item>>& socketed) {
    // An entry in `socketed` is an open socket, with or without a gem. With 2 entries and 4
    // controllers, 0 and 1 are unlocked, 2 stays locked but can be tapped, and 3 gets Lock(false)
    // and can't.
    for (std::size_t i = 0; i < _socketControllers.size(); ++i) {
        auto& socket = *_socketControllers[i];
        const bool isOpen = i < socketed.size();
        // A chosen gem stays so until it is set, or gone.
        if (_chosen[i] && (!isOpen || socketed[i] || !_itemSubsystem->GetItemByNFTId(_chosen[i]->nftItem.id, true)))
            _chosen[i].reset();
        socket.Lock(i <= socketed.size());
        if (isOpen) {
            socket.Unlock();
            socket.SetGem(socketed[i] ? socketed[i] : _chosen[i]);
        }
        socket.setPending(isPending());
        i == _selectedSocket ? socket.Select() : socket.Deselect();
        socket.find<Button>()->setInteractable(isOpen || i == socketed.size());
    }
}

// Where there was nothing when it was last looked at, the server has just opened a socket or set a gem.
void Self::StrikeNew(const std::vector<std::optional<Item>>& socketed) {
    std::vector<bool> now;
    for (auto& gem : socketed) now.push_back(gem.has_value());
    bool isBetter = false;
    // On the first look _known is empty and nothing is struck. From {gem, none} to {gem, gem,
    // none}, the first is unchanged, the second is struck for its gem and the third for being new.
    // A gem taken out goes from true to false and is passed over.
    for (std::size_t i = 0; _known && i < now.size(); ++i) {
        if (i < _known->size() && now[i] <= (*_known)[i]) continue;
        _anvil->Strike(*_socketControllers.at(i)->find<Rect>());
        isBetter = true;
    }
    if (isBetter) _anvil->Celebrate();
    _known = std::move(now);
}

void Self::ShowButtons() {
    const auto chosen = chosenGems();
    const auto* socket = _selectedSocket ? _socketControllers[*_selectedSocket].get() : nullptr;
    const bool hasGem = socket && socket->gem();
    if (hasGem) _selectedGemDetailsController->Display(*socket->gem());
    // Chosen gems keep the panel open even with no socket selected, so that they can still be
    // forged.
    SetActiveSafe(_gemPanel, !isPending() && (hasGem || !chosen.empty()));
    SetActiveSafe(_selectedGemContainer, hasGem);
    SetActiveSafe(&_removeGemButton->object(), hasGem);
    SetActiveSafe(&_forgeButton->object(), !chosen.empty());
    // If setting one gem costs 50, two make 100: with 90 dust of the item's rarity the button is
    // off and the price coloured, while exactly 100 is enough.
    const int cost = int(chosen.size()) * _configSubsystem->server().dustSettings.costPerSocketing;
    const auto rarity = _selectedEquipment->itemType.rarity;
    const bool isEnough = _itemSubsystem->GetAvailableDust(rarity) >= cost;
    _forgeButtonDustController->Init(rarity, cost, isEnough ? std::nullopt : std::optional(_insufficientDustColor));
    _forgeButton->setInteractable(isEnough);
}

// Goes by the state ShowSockets gave the controllers, so it must run after that. A chosen gem
// counts as filling its socket; null means there is nothing left to fill or open.
ItemSocketController* Self::nextSocket() const {
    const auto first = [this](auto is) {
        auto found = std::ranges::find_if(_socketControllers, is);
        return found == _socketControllers.end() ? nullptr : found->get();
    };
    if (auto* empty = first([](auto& socket) { return !socket->IsLocked() && !socket->gem(); })) return empty;
    return first([](auto& socket) { return socket->IsLocked() && socket->IsUnlockable(); });
}

void Self::ShowNextStep() {
    const auto* socket = _selectedSocket || !chosenGems().empty() ? nullptr : nextSocket();    // one thing at a time
    const bool opens = socket && socket->IsLocked();
    _nextStepText->SetRef(opens ? _openSocket : _setGem);
    SetActiveSafe(_nextStepCosts, opens);
    SetActiveSafe(_balance, opens);
    SetActiveSafe(_nextStep->parent(), socket != nullptr);    // the numbers get its room
    if (socket) ShowGain();
    if (!opens) return;
    auto& costs = _configSubsystem->server().dustSettings;
    const auto rarity = _selectedEquipment->itemType.rarity;
    auto ifMissing = [this](bool isMissing) { return isMissing ? std::optional(_missingColor) : std::nullopt; };
    _nextStepDust->Init(rarity, costs.costPerSocket,
                        ifMissing(_itemSubsystem->GetAvailableDust(rarity) < costs.costPerSocket));
    auto* prices = costs.costPerSocketZELT.find(rarity);
    // Prices go by rarity, then by the socket's number from one, so index 0 looks up 1. A missing
    // rarity, a missing number or a price of zero hides both token amounts.
    auto* price = prices ? prices->find(int(indexOf(*socket)) + 1) : nullptr;
    const bool takesTokens = price && *price != BigInteger();
    for (auto& tokens : {_nextStepTokens, _tokenBalance}) SetActiveSafe(tokens->object().parent(), takesTokens);
    _dustBalance->Init(rarity, _itemSubsystem->GetAvailableDust(rarity));
    _tokenBalance->SetText(_profileSubsystem->profile().tokenBalance);
    if (price) _nextStepTokens->SetText(*price);
    _nextStepTokens->TextComponent().setColor(ifMissing(price && _profileSubsystem->profile().tokenBalance < *price));
}

void Self::ShowPrices() {
    auto& costs = _configSubsystem->server().dustSettings;
    _openingDust->Init(items::Rarity::Uncommon, costs.costPerSocket);
    _settingDust->Init(items::Rarity::Uncommon, costs.costPerSocketing);
    // Seeks the lowest price of a first socket, leaving out Common: of 30, 20 and 50 it shows 20.
    // Without any price the tokens are hidden.
    std::optional<BigInteger> least;
    for (auto& [rarity, prices] : costs.costPerSocketZELT)
        if (auto* first = prices.find(1); first && rarity != items::Rarity::Common && (!least || *first < *least))
            least = *first;
    SetActiveSafe(_openingTokens->object().parent(), least.has_value());
    if (least) _openingTokens->SetText(*least);
}

// Of the gems that fit, the strongest.
void Self::ShowGain() {
    // Goes through kinds of gem, not the player's own. A best boost of 0.125 becomes 12.5, which
    // lround makes 13; if no kind fits, 0 is shown.
    float most = 0;
    for (auto type : items::ItemSubsystem::GemTypes())
        for (auto level : inventory::levels) {
            const auto kind = _itemSubsystem->GetItemTypeByIdentifier({type, level});
            const auto gem = _itemSubsystem->GetGemData({type, level});
            if (kind && gem && kind->rarity == _selectedEquipment->itemType.rarity) most = std::max(most, gem->boost);
        }
    _gain->SetSubstitution("{most}", std::to_string(std::lround(most * 100)));
    _gain->SetRef(_gemGains);
}

// Goes the same way as a tap on that socket, so opening one still asks first.
void Self::TakeNextStep() {
    if (auto* socket = nextSocket()) HandleSocketClicked(socket).forget();
}

}
