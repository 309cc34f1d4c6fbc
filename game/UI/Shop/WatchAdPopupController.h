/*
 * Answers a caller's offer with a Promise<bool> that stays open until an advertisement was watched
 * or the popup is closed.
 */
#pragma once

#include "game/Core/Purchases/PurchaseSubsystem.h"
#include "game/Core/Services/AdsSubsystem.h"
#include "game/Kit/Assets/AssetController.h"
#include "game/Kit/Assets/WatchAdOffer.h"
#include "game/UI/Shop/Prices.h"

namespace tindlewick::shop {

/// Offers a reward for an advertisement, or a game without them: stands beside its Popup.
class WatchAdPopupController : public assets::WatchAdOffer {
public:
    Promise<bool> Init(assets::AssetType assetType, int amount, wire::AdLocation location) override;
    Task<> WatchAd();
    Task<> OpenConfirm();    ///< buys the game without advertisements
    // Before the first Init this settles a promise that no caller holds.
    void HandlePopupClosed() { _watchPromise.Resolve(false); }

private:
    void Created() override;
    void HandleProfileRefreshed();

    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<events::EventHub> _eventHub;
    Asset<iap::PurchaseSubsystem> _purchaseSubsystem;
    Asset<ads::AdsSubsystem> _adsSubsystem;
    // _gift and _assetController take turns: AssetType::None shows the first, any other type the
    // second.
    Ref<SceneObject> _removeAdsContainer, _gift;
    Ref<assets::AssetController> _assetController;
    Ref<loading::Loadable> _watchAdButton;
    Ref<ShopButtonPurchase> _purchaseButton;
    FIELDS(_profileSubsystem, _eventHub, _purchaseSubsystem, _adsSubsystem, _removeAdsContainer, _gift,
           _assetController, _watchAdButton, _purchaseButton)
    OPERATIONS(WatchAd, OpenConfirm, HandlePopupClosed)

    wire::AdLocation _location{};
    // Replaced by each Init, so only the latest caller's promise is settled from here.
    Promise<bool> _watchPromise;
};

}
