/*
 * Runs the panel for one kind: its offers by price, the worth of the one looked at, and a basket.
 * Open binds the events and calls InitItems, which runs again when offers, items or the profile
 * change. _selectedOffer is what is looked at, _selectedItems what has been marked, and toBuy
 * makes one list of the two. The marks, the sum and the purchase all go by that list, so whatever
 * changes either one has to be followed by UpdateTotal.
 */
#include "game/UI/Marketplace/MarketplaceDetails.h"

#include "engine/motion/Tween.h"
#include "game/Core/Items/MatchItems.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Marketplace/ConfirmBuy.h"

namespace tindlewick::marketplace {

COMPONENT(MarketplaceDetailController, Component)

using items::ItemSubsystem;
using Self = MarketplaceDetailController;

void Self::Open(items::ItemType type) {
    // Set before anything is bound, as InitItems and the handlers look things up by it.
    _itemType = type;
    _header->Init(type);
    const auto kind = type.identifier.type;
    SetActiveSafe(_gemAttributesContainer, ItemSubsystem::TypeIsGem(kind));
    if (auto gem = _itemSubsystem->GetGemData(type.identifier))
        _gemAttributes->setText(
            _attributesConfig->BuildGemAttributesText(appearances::GemBoost{gem->attribute, gem->boost}));
    for (auto& socket : _socketControllers)
        socket->onClick.add(this, [](Ref<items::ItemSocketController> socket) {
            if (socket->gem()) inventory::Explain(socket->find<Rect>(), *socket->gem()).forget();
        });
    _blessedAttributesController->OnAttributeClicked.add(this, &Self::HandleAttributeClicked);
    _qualityController->onClick.add(this, [this] { inventory::Explain(*_qualityController); });
    _itemSubsystem->OnOffersLoaded.add(this, &Self::InitItems);
    _itemSubsystem->OnOffersUpdated.add(this, &Self::InitItems);
    _itemSubsystem->OnItemsUpdated.add(this, &Self::InitItems);    // a purchase may have failed
    _eventHub->OnProfileRefreshed.add(this, &Self::InitItems);     // and money come or gone
    find<slideins::SlideIn>()->Show();
    InitItems();
}

// ---- the offers --------------------------------------------------------------------------------------------------
void Self::InitItems() {
    // What is marked and looked at is settled before the views are built, since BuildView reads
    // both. The cheapest equipment is chosen only for the first list that isn't empty; later
    // refreshes leave the choice to the player.
    auto offers = _itemSubsystem->GetOffersByIdentifier(_itemType.identifier, true);
    // The sort comes first because offers[0] is taken as the cheapest below.
    std::ranges::stable_sort(offers, {}, &Offer::price);
    // What somebody else bought meanwhile, or what is being bought, is no longer to be had.
    auto find = [&](const Offer& wanted) { return std::ranges::find(offers, wanted.id, &Offer::id); };
    // Compared by id, as the offers are fetched anew in each pass.
    std::erase_if(_selectedItems, [&](auto& marked) {
        return find(marked) == offers.end() || _itemSubsystem->OfferIsPending(marked.id);
    });
    // One that is pending may still be looked at, though it can't be marked; only one that has
    // left the list is dropped.
    if (_selectedOffer && find(*_selectedOffer) == offers.end()) _selectedOffer.reset();
    // The cheapest one shows what it is worth at once.
    if (!std::exchange(_hasShownOne, _hasShownOne || !offers.empty()) && !offers.empty()
        && ItemSubsystem::TypeIsEquipment(_itemType.identifier.type))
        _selectedOffer = offers[0];
    items::ItemViews views;
    for (auto& offer : offers) views.push_back(BuildView(offer));
    for (auto& view : views) {
        view->OnItemClicked.add(this, &Self::HandleItemClicked);
        view->OnItemChecked.add(this, &Self::HandleItemChecked);
        view->OnItemCloseClicked.add(this, &Self::HandleCancelOffer);
    }
    // What there is only once shows itself large.
    const bool isAlone = views.size() == 1 && views[0]->selected && views[0]->checkable;
    SetActiveSafe(&_itemGridController->object(), !isAlone);
    SetActiveSafe(&_amountText->object(), !isAlone);
    // The views are given away here, so isAlone had to be worked out before.
    _itemGridController->Initialize(std::move(views));
    // Last, because UpdateTotal goes over the entries that the grid has just received.
    ShowAttributes();
    UpdateTotal();
}

Pin<ItemView> Self::BuildView(const Offer& offer) const {
    const bool isOwn = _itemSubsystem->OfferIsOwnOffer(offer);
    auto view = Create<ItemView>(items::Item{_itemType, offer.nftItem});
    view->offer = offer;
    view->price = offer.price;
    // An own offer costs the player nothing, so the balance doesn't matter.
    view->buyable = isOwn || _profileSubsystem->profile().tokenBalance >= offer.price;
    view->forceNftFrame = true;
    view->showItemDetails = view->showPawnType = false;
    view->pending = _itemSubsystem->OfferIsPending(offer.id);
    view->closable = isOwn;
    view->checkable = !isOwn && !view->pending;
    // Only the basket counts here. The mark of an offer that is merely looked at comes from
    // ShowMarks.
    view->checked = isMarked(offer);
    view->selected = _selectedOffer && _selectedOffer->id == offer.id;
    view->golden = ItemSubsystem::TypeIsPet(_itemType.identifier.type)
                   && _itemSubsystem->ItemTypeHasGoldenItems({_itemType.identifier}, false);
    return view;
}

// Equipment shows what it is worth. All others of a kind are alike: there a press marks them, or takes them back.
void Self::HandleItemClicked(Ref<ItemView> view) {
    if (!ItemSubsystem::TypeIsEquipment(_itemType.identifier.type)) {
        // An own offer can't go into the basket, so a press on it asks to cancel it.
        if (view->closable) return HandleCancelOffer(view);
        view->checked = !view->checked;
        return HandleItemChecked(view, view->checked);
    }
    // A second press on the same piece passes an empty view, which ends the look at it.
    Look(view->selected ? Ref<ItemView>() : view);
    UpdateTotal();
}

void Self::Look(Ref<ItemView> view) {
    _selectedOffer = view ? view->offer : std::nullopt;
    for (auto& other : _itemGridController->entries())
        if (std::exchange(other->selected, other == view) != other->selected) other->FireItemUpdated();
    ShowAttributes();
}

// With what he wears who would gain most by it, or lose least.
void Self::Compare(const items::AttributeStack& stack) {
    const auto other = _armorySubsystem->Compare(_itemType, stack);
    const auto worn = other ? _itemSubsystem->GetAttributeStack(other->worn) : std::nullopt;
    SetActiveSafe(&_verdict->object(), worn.has_value());
    // With no comparison, or no attributes for the worn piece, the offer's own attributes stand
    // alone and the verdict is hidden.
    if (!worn) return _blessedAttributesController->InitControls(stack);
    // The order counts: isAllowed is asked only once the gain is above 0, so a weaker piece that
    // isn't allowed is still called weaker.
    _verdict->Say(other->gain < 0    ? _isWeaker
                  : other->gain == 0 ? _isEven
                  : other->isAllowed ? _isStronger
                                     : _isTooStrong,
                  other->pawn.heroId, other->worn);
    _blessedAttributesController->InitControls(*worn, stack);
}

void Self::ShowAttributes() {
    SetActiveSafe(_equipmentAttributesContainer, _selectedOffer.has_value());
    // Emptied first, or the figures of the last offer would stay when none is looked at or its
    // attributes can't be found.
    _blessedAttributesController->InitControls();
    _qualityController->Clear();
    if (auto stack = _selectedOffer ? _itemSubsystem->GetAttributeStack(*_selectedOffer) : std::nullopt) {
        _qualityController->SetValue({stack->Quality(), stack->QualityPercent()});
        Compare(*stack);
    }
    for (std::size_t i = 0; i < _socketControllers.size(); ++i) {
        auto& socket = *_socketControllers[i];
        // Each starts out locked. With three controllers and an offer of two sockets, the first
        // two are unlocked and the third stays shut.
        socket.Lock(true);
        if (_selectedOffer && i < _selectedOffer->sockets.size()) {
            auto& gems = _selectedOffer->socketedGems;
            // A socket is matched with its gem by id; without a match it is open but empty.
            auto gem = std::ranges::find(gems, _selectedOffer->sockets[i], &items::NFTItem::id);
            socket.Unlock();
            gem != gems.end() ? socket.SetGem(_itemSubsystem->NFTToItem(*gem)) : socket.Clear();
        }
        socket.find<Button>()->setInteractable(socket.gem().has_value());    // only a gem has something to tell
    }
}

Task<> Self::HandleAttributeClicked(Ref<items::AttributeController> row) {
    auto stack = _selectedOffer ? _itemSubsystem->GetAttributeStack(*_selectedOffer) : std::nullopt;
    // Without attributes to go by, only the row itself is explained.
    return stack ? inventory::Explain(row, _itemType.identifier, *stack) : inventory::Explain(row);
}

void Self::HandleCancelOffer(Ref<ItemView> view) { CancelOfferController::Ask(*_cancelOfferTemplate, *view); }

// ---- the basket --------------------------------------------------------------------------------------------------
bool Self::isMarked(const Offer& offer) const { return std::ranges::count(_selectedItems, offer.id, &Offer::id); }

void Self::HandleItemChecked(Ref<ItemView> view, bool isChecked) {
    // Looking at A with an empty basket and marking B gives A and B. Without this line A would
    // lose its mark, because toBuy goes by the basket alone as soon as something is in it.
    if (_selectedItems.empty()) _selectedItems = toBuy();    // the one that is looked at has its mark already
    if (!isChecked) {
        std::erase_if(_selectedItems, [&](auto& marked) { return marked.id == view->offer->id; });
        // Were the offer still looked at, toBuy would name it again and its mark would come
        // straight back.
        if (_selectedItems.empty()) Look({});
    } else if (!isMarked(*view->offer)) {
        _selectedItems.push_back(*view->offer);
        if (ItemSubsystem::TypeIsEquipment(_itemType.identifier.type)) Look(view);
    }
    UpdateTotal();
}

void Self::ShowMarks() {
    const auto wanted = toBuy();
    for (auto& view : _itemGridController->entries()) {
        // Goes by toBuy rather than by the basket, so an offer that is only looked at shows its
        // mark too. Views whose mark stays the same aren't told.
        const bool isWanted = view->checkable && std::ranges::count(wanted, view->offer->id, &Offer::id);
        if (std::exchange(view->checked, isWanted) != isWanted) view->FireItemUpdated();
    }
}

std::vector<Offer> Self::toBuy() const {
    // The offer looked at stands in for an empty basket, unless it is the player's own or pending.
    const bool isShown = _selectedOffer && !_itemSubsystem->OfferIsOwnOffer(*_selectedOffer)
                         && !_itemSubsystem->OfferIsPending(_selectedOffer->id);
    return _selectedItems.empty() && isShown ? std::vector{*_selectedOffer} : _selectedItems;
}

void Self::UpdateTotal() {
    const auto wanted = toBuy();
    ShowMarks();
    _balanceText->SetText(_profileSubsystem->profile().tokenBalance);
    BigInteger total;
    for (auto& offer : wanted) total = total + offer.price;
    // Each may be affordable alone and the sum still not: with a balance of 100, two at 60 make
    // 120, so the price takes the error colour and the button is off.
    const bool isAffordable = total <= _profileSubsystem->profile().tokenBalance;
    _amountText->SetSubstitution("{0}", std::to_string(wanted.size()));
    _amountText->SetRef(wanted.empty() ? _nothingMarkedText : _markedText);
    SetActiveSafe(_sum, !wanted.empty());
    CountTo(total);
    _totalPriceText->TextComponent().setColor(isAffordable ? std::nullopt : std::optional(_priceErrorColor));
    _buyButton->setInteractable(!wanted.empty() && isAffordable);
}

void Self::CountTo(BigInteger total) {
    // _total holds the goal, not the figure on show: a new sum in the middle of a count starts
    // from the previous goal.
    const auto from = std::exchange(_total, total);
    // The same goal lets a running count finish. If none runs, the sum is set below without any
    // duration.
    if (from == total && isTweening(_totalPriceText.get())) return;
    killTweens(_totalPriceText.get());
    // The share is turned into whole thousandths for BigInteger. From 200 to 500, half way gives
    // 200 + 300 * 500 / 1000 = 350, and a share of 1 gives exactly the total. Multiplying comes
    // before dividing, or each step short of the end would round to nothing.
    constexpr int whole = 1000;
    tweenTo([] { return 0.f; },
            [text = _totalPriceText, from, total](float share) {
                text->SetText(from + (total - from) * BigInteger(int(share * whole)) / BigInteger(whole));
            },
            1, from == total ? 0 : 0.3f)
        .target(_totalPriceText.get());
}

void Self::OpenConfirmBuy() {
    // The popup is never opened for an empty list.
    if (auto wanted = toBuy(); !wanted.empty())
        MarketplaceConfirmBuyController::Ask(*_confirmBuyTemplate, _itemType, std::move(wanted));
}

}
