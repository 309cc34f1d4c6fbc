/*
 * Asks before an offer of the player's is withdrawn, then has the server do it. Ask spawns the
 * popup and Open fills it, keeping the offer in _offer until ConfirmCancel sends its id. On
 * success the offer is noted as pending and the popup answers Yes; after a failure it stays open.
 */
#include "game/UI/Marketplace/CancelOffer.h"

#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::marketplace {

COMPONENT(CancelOfferController, Component)

void ShowFailure(items::ItemSubsystem& store, std::exception_ptr failure) {
    player::playerMessages().ShowErrorMessage(failure);
    store.KeepUp().forget();
}

void CancelOfferController::Ask(const SceneObject& source, const ItemView& offerToCancel) {
    auto& popup = ui::UIInstancer::Instance()->SpawnPopup(source);
    popup.find<CancelOfferController>()->Open(offerToCancel);
}

Promise<player::PopupResult> CancelOfferController::Open(const ItemView& offerToCancel) {
    // The view must carry an offer: it is read without a check.
    _offer = *offerToCancel.offer;
    auto view = Create<ItemView>(offerToCancel.item);
    view->offer = _offer;
    view->forceNftFrame = true;
    _item->Init(view);
    _priceText->SetText(_offer.price);
    return find<popups::Popup>()->Show();
}

Task<> CancelOfferController::ConfirmCancel() {
    co_await scope.join();
    {
        // Held by this block alone, so it is let go before Yes, and on the early return too.
        auto waiting = _cancelLoadable->Hold();
        try {
            auto transaction = co_await _communicationSubsystem->nakama().rpc().CancelOffer(std::to_string(_offer.id));
            _itemSubsystem->AddPendingOffers({_offer.id}, transaction);
        } catch (const std::exception&) {
            ShowFailure(*_itemSubsystem, std::current_exception());
            co_return;    // to try again, or to leave it there
        }
    }
    find<popups::Popup>()->Yes();
}

}
