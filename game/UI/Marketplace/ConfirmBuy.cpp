/*
 * Shows what a purchase holds and what it costs, then buys it. Open keeps the kind and the offers,
 * and ConfirmBuy sends one request for each, noting every success as pending. The profile is
 * refreshed once at the end, and the popup answers Yes whatever came of the requests.
 */
#include "game/UI/Marketplace/ConfirmBuy.h"

#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::marketplace {

COMPONENT(MarketplaceConfirmBuyController, Component)

void MarketplaceConfirmBuyController::Ask(const SceneObject& source, const items::ItemType& itemType,
                                          std::vector<Offer> offersToBuy) {
    auto& popup = ui::UIInstancer::Instance()->SpawnPopup(source);
    popup.find<MarketplaceConfirmBuyController>()->Open(itemType, std::move(offersToBuy));
}

Promise<player::PopupResult> MarketplaceConfirmBuyController::Open(const items::ItemType& itemType,
                                                                   std::vector<Offer> offersToBuy) {
    _itemType = itemType;
    _offerList = std::move(offersToBuy);
    // Only a single offer has an item of its own to show. Several get an empty NFTItem and a
    // count, such as x3.
    const bool isOne = _offerList.size() == 1;
    auto view = Create<ItemView>(items::Item{itemType, isOne ? _offerList[0].nftItem : items::NFTItem{}});
    if (isOne) view->offer = _offerList[0];
    view->forceNftFrame = true;
    _item->Init(view);
    _name->SetRef(_itemsConfig->GetAppearance(itemType).name);
    // Offers of 10, 10 and 15 show 35.
    BigInteger total;
    for (auto& offer : _offerList) total = total + offer.price;
    _priceText->SetText(total);
    SetActiveSafe(&_itemAmountText->object(), !isOne);
    _itemAmountText->setText(fmt::format("x{}", _offerList.size()));
    return find<popups::Popup>()->Show();
}

Task<> MarketplaceConfirmBuyController::ConfirmBuy() {
    co_await scope.join();
    {
        auto waiting = _buyLoadable->Hold();
        const auto name = _itemsConfig->GetAppearance(_itemType).name;
        // The try stands inside the loop: if the second of three fails, its error is shown and the
        // third is still sent.
        for (auto& offer : _offerList) try {
                auto transaction =
                    co_await _communicationSubsystem->nakama().rpc().BuyOffer(std::to_string(offer.id), offer.price);
                _itemSubsystem->AddPendingOffers({offer.id}, transaction);
                _analyticsSubsystem->LogSpendVirtualCurrencyEvent(offer.price, {offer.nftItem.identifier.type, name},
                                                                  {{"location", "marketplace"}});
            } catch (const std::exception&) { ShowFailure(*_itemSubsystem, std::current_exception()); }
        // What was bought stays bought if this fails, so there is no message, only a KeepUp that
        // nobody waits for.
        try {
            co_await _profileSubsystem->RefreshProfile();
        } catch (const std::exception&) { _profileSubsystem->KeepUp().forget(); }
    }
    find<popups::Popup>()->Yes();    // what wasn't bought is still marked
}

}
