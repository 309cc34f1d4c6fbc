/*
 * Fills a market card from a view: the item first, then its price, then the marks for the player's
 * own offer and for the cheapest one.
 */
#include "game/Kit/Items/MarketplaceItemController.h"

namespace tindlewick::items {

COMPONENT(MarketplaceItemController, Component)
COMPONENT(MarketplaceItemElement, ItemViewElement)

void MarketplaceItemController::Init(Pin<ItemView> view, vec2 scale) {
    _universalItem->scale = scale;
    view->isClassInFoot = true;
    // The flag above is set first, so that the card already finds it in the view.
    _universalItem->Init(view);
    auto& text = _itemPriceText->TextComponent();
    if (view->price > BigInteger(0)) _itemPriceText->SetText(view->price);
    else text.setText("N/A");
    text.setColor(view->buyable ? std::nullopt : std::optional(_priceErrorColor));
    const bool isOwn = view->offer && view->closable;
    SetActiveSafe(_own, isOwn);
    auto* kind = dynamic_cast<const OfferedKind*>(view.get());
    SetActiveSafe(_cheapest, !isOwn && !kind && isCheapest(*view));
}

bool MarketplaceItemController::isCheapest(const ItemView& view) const {
    if (!view.offer) return false;
    auto offers = _itemSubsystem->GetOffersByIdentifier(view.item.itemType.identifier, true);
    // A tie still counts: of the prices 5, 5 and 7 both fives are marked, while a lone offer is
    // not.
    return offers.size() > 1
           && std::ranges::none_of(offers, [&](auto& other) { return other.price < view.offer->price; });
}

}
