/*
 * Spawns a popup, tells it what can be earned, and turns the promise it gives back into a yes or
 * no.
 */
#include "game/Kit/Assets/WatchAdOffer.h"

#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::assets {

COMPONENT(WatchAdOffer, Component)

Task<bool> WatchAdOffer::Earn(AssetType assetType, int amount, ads::AdLocation location) {
    if (library().single<profile::ProfileSubsystem>().CheckFeatureUnlocked(wire::VipFeatureType::RemoveAds))
        co_return true;
    auto popup = co_await ui::UIInstancer::Instance()->SpawnPopup(player::PopupType::WatchAd);
    auto* offer = popup ? popup->find<WatchAdOffer>() : nullptr;
    if (!offer) co_return false;
    auto watched = offer->Init(assetType, amount, location);
    co_await popup->Show();
    // The popup may close with its promise still open; asking IsFinished first gives false then,
    // instead of waiting on.
    co_return watched.IsFinished() && co_await watched;
}

}
