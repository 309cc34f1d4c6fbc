/*
 * Offers a reward for an advertisement and answers through one promise. Init hands the promise
 * out, WatchAd resolves it with true, and HandlePopupClosed with false. Init must come before
 * WatchAd, which asks for an advertisement at the location kept there. Beside this stands the
 * purchase that removes advertisements, hidden when the profile has it or it isn't sold.
 */
#include "game/UI/Shop/WatchAdPopupController.h"

#include "game/UI/Shop/Paying.h"

namespace tindlewick::shop {

COMPONENT(WatchAdPopupController, assets::WatchAdOffer)

static const ProductIdentifier removeAds{ProductType::Other, "remove-ads"};

void WatchAdPopupController::Created() {
    _eventHub->OnProfileRefreshed.add(this, &WatchAdPopupController::HandleProfileRefreshed);
    HandleProfileRefreshed();
}

Promise<bool> WatchAdPopupController::Init(assets::AssetType assetType, int amount, wire::AdLocation location) {
    // A gift of chance has no picture of its own.
    SetActiveSafe(_gift, assetType == assets::AssetType::None);
    SetActiveSafe(&_assetController->object(), assetType != assets::AssetType::None);
    if (assetType != assets::AssetType::None) _assetController->Init(assetType, amount);
    if (auto variant = _purchaseSubsystem->GetProductVariantByIdentifier(removeAds))
        _purchaseButton->Appearance().Init(variant->price.amount, variant->price.type, 1, false);
    _location = location;
    _watchAdButton->find<Button>()->setInteractable(_adsSubsystem->CheckAdAvailable(ads::AdType::Rewarded, location));
    // A new promise each time, so that an earlier answer doesn't count for this offer.
    return _watchPromise = Promise<bool>();
}

void WatchAdPopupController::HandleProfileRefreshed() {
    SetActiveSafe(_removeAdsContainer, !_profileSubsystem->CheckFeatureUnlocked(wire::VipFeatureType::RemoveAds)
                                           && _purchaseSubsystem->GetProductVariantByIdentifier(removeAds));
}

// An attempt that came to nothing can be made again: only closing the popup says no.
Task<> WatchAdPopupController::WatchAd() {
    co_await scope.join();
    // The loading state keeps a second press out while the first still waits.
    if (_watchAdButton->isLoading()) co_return;
    _watchAdButton->StartLoad(false);
    // Asked again, because the advertisement on hand at Init may be gone by now.
    const bool isWatched = _adsSubsystem->CheckAdAvailable(ads::AdType::Rewarded, _location)
                           && co_await _adsSubsystem->ShowAd(ads::AdType::Rewarded, _location);
    _watchAdButton->EndLoad(false, _adsSubsystem->CheckAdAvailable(ads::AdType::Rewarded, _location));
    if (!isWatched) co_return;
    // True goes in before Yes, ahead of any false that the closing popup may bring.
    _watchPromise.Resolve(true);
    find<popups::Popup>()->Yes();
}

Task<> WatchAdPopupController::OpenConfirm() {
    co_await scope.join();
    if (_purchaseButton->isLoading()) co_return;
    _purchaseButton->StartLoad(false);
    const ShopVariant variant{removeAds, _purchaseSubsystem->GetProductVariantAppearanceByIdentifier(removeAds)};
    const bool isBought = co_await PayWithPremiumCurrency(variant, 1, {});
    _purchaseButton->EndLoad(false, true);
    // Without a purchase the popup stays, and the button can be pressed again.
    if (isBought) find<popups::Popup>()->Yes();
}

}
