/*
 * Fills the grid of the market, either with one entry for each kind on offer or with the player's
 * own offers, as _currentTab tells. A new tab, a new filter and news from the item subsystem all
 * end in InitializeOffers, which builds the views anew, binds their clicks and hands them to the
 * grid. A press on a kind opens the panel beside and keeps the kind in _open, so that later
 * rebuilds can mark it again. A press on an own offer asks whether to cancel it.
 */
#include "game/UI/Marketplace/MarketplaceController.h"

#include "engine/base/Enums.h"
#include "game/Kit/Items/MarketplaceItemController.h"
#include "game/UI/Marketplace/MarketplaceDetails.h"

namespace tindlewick::marketplace {

COMPONENT(kit::TabController<MarketplaceTab>, Component)
COMPONENT(MarketplaceTabController, kit::TabController<MarketplaceTab>)
COMPONENT(MarketplaceController, inventory::DetailsScreen)

Task<> MarketplaceController::Start() {
    // With it among the choices, "none chosen" means all of them: chests are common.
    _filterbarController->Filter().UpdateRarities(items::Rarity::Common, false);
    _marketplaceTabController->OnKeyChange.add(this, &MarketplaceController::OnMarketplaceTabChanged);
    // Bound only after the change to the rarities above, so that this one doesn't reach
    // FilterItems and count as the player's.
    _filterbarController->OnFilterUpdate.add(this, &MarketplaceController::FilterItems);
    _itemSubsystem->OnOffersLoaded.add(this, &MarketplaceController::InitializeOffers);
    _itemSubsystem->OnOffersUpdated.add(this, &MarketplaceController::InitializeOffers);
    _itemSubsystem->OnItemsUpdated.add(this, &MarketplaceController::InitializeOffers);    // a purchase may have failed
    // Nobody waits for the load. Until it is done InitializeOffers returns at once, and
    // OnOffersLoaded, bound before, calls it again.
    if (!_itemSubsystem->OffersLoaded()) _itemSubsystem->LoadOffers().forget();
    InitializeOffers();
    return {};
}

// ---- the list ----------------------------------------------------------------------------------------------------
void MarketplaceController::InitializeOffers() {
    if (!_itemSubsystem->OffersLoaded()) return;
    const auto& filter = _filterbarController->Filter();
    const bool isBuying = _currentTab == MarketplaceTab::Buy;
    auto views = isBuying ? BuildItemViewsForTypes(_itemSubsystem->GetItemTypesByFilter(filter))
                          : BuildItemViewsForOffers(_filtersOwnOffers ? _itemSubsystem->GetOwnOffersByFilter(filter)
                                                                      : _itemSubsystem->GetOwnOffers());
    // The views are new in each pass, so these bindings don't pile up. For an own offer, a press
    // anywhere on it means the same as one on its close mark.
    for (auto& view : views) {
        if (isBuying) view->OnItemClicked.add(this, &MarketplaceController::OnItemClicked);
        else
            for (auto* event : {&view->OnItemClicked, &view->OnItemCloseClicked})
                event->add(this, &MarketplaceController::OnOfferCloseClicked);
    }
    if (auto* text = _noItemsTexts.find(_currentTab)) _noItemsLabel->SetRef(*text);
    // While own offers are shown unfiltered, a narrow filter hides none of them and there is
    // nothing to reset.
    SetActiveSafe(_resetFilter, items::IsNarrow(filter) && (isBuying || _filtersOwnOffers));
    _itemGridController->Initialize(std::move(views));
    if (isBuying) ChooseFirst(*_itemGridController);
}

std::optional<Offer> MarketplaceController::CheapestOf(const ItemType& type) const {
    auto offers = _itemSubsystem->GetOffersByIdentifier(type.identifier, false);
    // With offers at 5, 8 and 9, the first being the player's own, the answer is 8. If nobody else
    // sells, there is none.
    std::erase_if(offers, [&](auto& offer) { return _itemSubsystem->OfferIsOwnOffer(offer); });
    const auto cheapest = std::ranges::min_element(offers, {}, &Offer::price);
    return cheapest != offers.end() ? std::optional(*cheapest) : std::nullopt;
}

bool MarketplaceController::IsBetter(const ItemType& type) const {
    // Whatever is missing on the way means no: an offer by others, its attributes or a comparison.
    // An equal piece, with a gain of 0, isn't better either.
    if (!ItemSubsystem::TypeIsEquipment(type.identifier.type)) return false;
    const auto cheapest = CheapestOf(type);
    const auto worth = cheapest ? _itemSubsystem->GetAttributeStack(*cheapest) : std::nullopt;
    const auto comparison = worth ? _armorySubsystem->Compare(type, *worth) : std::nullopt;
    return comparison && comparison->gain > 0 && comparison->isAllowed;
}

// Equipment leads, the rarest first. Of all else, what differs only in its colour is spread over the list.
static void Spread(ItemViews& views) {
    auto figure = [](const ItemView& view) {    // a name tells the kind, the figure and then its colour
        const std::string name(nameOf(view.item.itemType.identifier.type));
        int words = 0;
        // Stops before the third capital: ChestWoodRed gives ChestWood. A name with fewer capitals
        // stays whole.
        auto colour = std::ranges::find_if(name, [&](char letter) { return std::isupper(letter) && ++words > 2; });
        return std::string(name.begin(), colour);
    };
    // All amounts must be known before the first place is worked out, hence two passes.
    std::map<std::string, int> amounts, seen;
    for (auto& view : views) ++amounts[figure(*view)];
    std::map<const ItemView*, float> places;
    for (auto& view : views) {
        // Three of one figure get the places 1/6, 1/2 and 5/6, a single one gets 1/2, so the
        // figures mingle between 0 and 1. Equipment takes its rarity negated, which puts a higher
        // one further ahead.
        const auto of = figure(*view);
        places[view.get()] =
            view->isEquipment() ? -float(view->item.itemType.rarity) : (float(seen[of]++) + 0.5f) / float(amounts[of]);
    }
    // Stable, so that equal places keep the order in which the types came.
    std::ranges::stable_sort(views, {}, [&](auto& view) { return places[view.get()]; });
}

ItemViews MarketplaceController::BuildItemViewsForTypes(const std::vector<ItemType>& itemTypes) const {
    const auto& balance = _profileSubsystem->profile().tokenBalance;
    const bool isOneClass = _filterbarController->Filter().PawnTypes().size() == 1;
    ItemViews views;
    for (auto& type : itemTypes) {
        const auto price = _itemSubsystem->GetMinimumOfferPriceByIdentifier(type.identifier);
        if (price <= BigInteger(0)) continue;
        auto view = Create<items::OfferedKind>(Item{type, {}});
        // How good it is for its price, one sees before a press.
        if (ItemSubsystem::TypeIsEquipment(type.identifier.type)) {
            const auto offers = _itemSubsystem->GetOffersByIdentifier(type.identifier, false);
            // The first offer at the lowest price stands for the kind, and its item gives the
            // entry its attributes.
            view->offer = *std::ranges::find(offers, price, &Offer::price);
            view->item.nftItem = view->offer->nftItem;
        }
        view->price = price;
        view->buyable = price <= balance;
        // The comparison is made only for what the balance can pay.
        view->isBetter = view->buyable && IsBetter(type);
        view->showPawnType = !isOneClass;
        view->showSockets = false;
        // Only equipment got an offer above; all else stands for many alike.
        view->isGroup = !view->offer;
        view->forceNftFrame = view->showLevelOnGroup = true;
        view->showItemDetails = false;    // its class would cover the level
        // _open is cleared only by a change of tab, so it may outlast the panel; hasDetails keeps
        // a mark from showing without one.
        view->selected = hasDetails() && type.identifier == _open;
        views.push_back(std::move(view));
    }
    Spread(views);
    return views;
}

ItemViews MarketplaceController::BuildItemViewsForOffers(const std::vector<Offer>& offers) const {
    ItemViews views;
    for (auto& offer : offers) {
        auto type = _itemSubsystem->GetItemTypeByIdentifier(offer.nftItem.identifier);
        // An offer whose type can't be found is left out.
        if (!type) continue;
        auto view = Create<ItemView>(Item{*type, offer.nftItem});
        view->price = offer.price;
        view->offer = offer;
        view->closable = view->forceNftFrame = true;
        views.push_back(std::move(view));
    }
    return views;
}

void MarketplaceController::OnMarketplaceTabChanged(MarketplaceTab tab) {
    if (tab == MarketplaceTab::Offer) CloseDetails();
    // All of this is set before InitializeOffers, which reads it. With _filtersOwnOffers back at
    // false, the player's offers show in full again.
    _open = {};
    _currentTab = tab;
    _filtersOwnOffers = false;
    _itemGridController->Reset();
    InitializeOffers();
}

// ---- the filter --------------------------------------------------------------------------------------------------
void MarketplaceController::FilterItems() {
    // Set on either tab, but cleared by each change of tab, so only a filter changed while own
    // offers are shown narrows them.
    _filtersOwnOffers = true;
    _itemGridController->Reset();
    InitializeOffers();
}

// ---- one of them -------------------------------------------------------------------------------------------------
void MarketplaceController::OnItemClicked(Ref<ItemView> itemView) {
    const auto type = itemView->item.itemType;
    _open = type.identifier;
    // Marks the view that is there now; _open does it for those built later.
    itemView->selected = true;
    OpenDetails(*_marketplaceDetailSlider).find<MarketplaceDetailController>()->Open(type);
    inventory::KeepInSight(_itemGridController, type.identifier).forget();
}

void MarketplaceController::OnOfferCloseClicked(Ref<ItemView> itemView) {
    // This is bound only to views from BuildItemViewsForOffers, which carry the offer that the
    // popup needs.
    CancelOfferController::Ask(*_cancelOfferTemplate, *itemView);
}

}
