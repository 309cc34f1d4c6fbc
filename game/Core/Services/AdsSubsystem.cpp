/*
 * Decides whether an advertisement may be shown at a place, shows it, and reports what it earned.
 * Setup stores the ad service only when it is offered, and without it no ad is available. ShowAd
 * checks availability for every type; a rewarded ad then gets handlers in the _rewarded scope,
 * which live until its first outcome, while a banner has a scope of its own that lasts until it is
 * hidden or replaced.
 */
#include "game/Core/Services/AdsSubsystem.h"

#include "engine/base/Enums.h"
#include "engine/services/AnalyticsClient.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "game/Core/Services/InitializationSubsystem.h"

namespace tindlewick::ads {

DATA_ASSET(AdsSubsystem, ScriptableObjectSubsystem)

using services::PriceAccuracy;

void AdsSubsystem::Setup() {
    ScriptableObjectSubsystem::Setup();
    auto& ads = Application::current().get<services::Ads>();
    // A repeated Setup must not start the service again.
    if (_manager || !ads.isOffered()) return;
    ads.start();
    _manager = &ads;
}

bool AdsSubsystem::IsAdEnabled(AdLocation location) const {
    // Both must hold: the player hasn't unlocked the removal of ads, and the configuration hasn't
    // disabled this place.
    return !_profileSubsystem->CheckFeatureUnlocked(wire::VipFeatureType::RemoveAds)
           && !_configSubsystem->server().IsDisabled(location);
}

bool AdsSubsystem::CheckAdAvailable(AdType type, AdLocation location) const {
    // The pointer is tested before it is used, as it stays null where no ads are offered.
    return IsAdEnabled(location) && _manager && _manager->isReady(type);
}

bool AdsSubsystem::CanEarn(AdLocation location) const {
    // Who has ads removed can earn without one. ShowAd still answers false for them, so a caller
    // has to tell the two cases apart.
    return _profileSubsystem->CheckFeatureUnlocked(wire::VipFeatureType::RemoveAds)
           || CheckAdAvailable(AdType::Rewarded, location);
}

Promise<bool> AdsSubsystem::ShowAd(AdType type, AdLocation location) {
    if (!CheckAdAvailable(type, location)) return Promise<bool>::Resolved(false);
    if (type == AdType::Rewarded) return ShowRewarded(location);
    // For these types true means that the ad was requested, not that it was watched: the promise
    // is resolved at once. A type that is neither of them nor rewarded gives false and shows
    // nothing.
    bool coversTheScreen = type == AdType::Interstitial || type == AdType::AppOpen;
    if (coversTheScreen) _manager->show(type);
    return Promise<bool>::Resolved(coversTheScreen);
}

Promise<bool> AdsSubsystem::ShowRewarded(AdLocation location) {
    // The outcomes don't say whose they are: a second request would be rewarded for the first one.
    if (std::exchange(_showsRewarded, true)) return Promise<bool>::Resolved(false);
    Promise<bool> earned;
    // Whichever outcome comes first settles the promise and removes the handlers of the others.
    // When the ad is completed and then closed, the first gives true and the closing no longer
    // finds a handler.
    auto ends = [&](Event<>& outcome, bool isEarned) {
        _rewarded.atEnd(outcome.add(this, [this, earned, isEarned]() mutable {
            auto result = earned;    // ending the scope ends this handler
            _rewarded.end();
            // Cleared before the promise is resolved, so whoever waits for it can ask for the next
            // ad right away.
            _showsRewarded = false;
            result.Resolve(isEarned);
        }));
    };
    ends(_manager->OnRewardedCompleted, true);
    ends(_manager->OnRewardedClosed, false);
    ends(_manager->OnRewardedFailedToLoad, false);
    ends(_manager->OnRewardedFailedToShow, false);
    _rewarded.atEnd(
        _manager->OnRewardedImpression.add(this, [this, location](const services::AdImpression& impression) {
            HandleRewardedImpression(impression, location);
        }));
    // Comes after all handlers are in place, so an outcome raised during the call isn't missed.
    _manager->show(AdType::Rewarded);
    return earned;
}

void AdsSubsystem::ShowBanner(AdLocation location) {
    if (!_manager || !IsAdEnabled(location) || !_manager->showBanner()) return;
    // Ends the handler of the previous banner, or the next impression would be reported twice,
    // once with the old location. When the banner can't be shown, the previous handler stays.
    _banner.end();
    _banner.atEnd(_manager->OnBannerImpression.add(
        this, [location](const services::AdImpression& impression) { ReportPaid(impression, location); }));
}
void AdsSubsystem::HideBanner() {
    _banner.end();
    if (_manager) _manager->hideBanner();
}

void AdsSubsystem::ReportPaid(const services::AdImpression& impression, AdLocation location) {
    analytics::LogEvent(analytics::EventAdPaid,
                        {{"type", "Interstitial"},
                         {analytics::ParameterValue, impression.revenue},
                         {analytics::ParameterCurrency, "USD"},
                         {"precision", nameOf(impression.accuracy)},
                         {"location", nameOf(location)},
                         {"eCPM", impression.costPerThousand},
                         {"creative_id", impression.creativeId.empty() ? "n/a" : impression.creativeId},
                         {"impression_depth", impression.depth},
                         {"ltv", impression.lifetimeRevenue},
                         {"network", impression.network}});
}

void AdsSubsystem::HandleRewardedImpression(const services::AdImpression& impression, AdLocation location) {
    ReportPaid(impression, location);
    // The game's own event is logged in any case; Firebase gets the impression only when its price
    // is disclosed and Firebase is available.
    if (impression.accuracy == PriceAccuracy::Undisclosed || !subsystem::InitializationSubsystem::IsFirebaseAvailable())
        return;
    guarded([&] {
        Application::current().get<services::FirebaseAnalytics>().logEvent(
            "ad_impression", {{"ad_platform", _adPlatform},
                              {"ad_source", impression.network},
                              {"ad_unit_name", impression.unitId},
                              {"ad_format", std::string(nameOf(impression.type))},
                              {"currency", "USD"},
                              {"value", impression.revenue}});
    });
}

}
