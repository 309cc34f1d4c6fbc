#pragma once

#include "engine/base/Event.h"
#include "engine/base/Type.h"

namespace tindlewick::services {

ENUM(AdType, std::int32_t, Banner = 0, Interstitial, Rewarded, AppOpen, Native, None)
ENUM(PriceAccuracy, std::int32_t, Undisclosed = 0, Floor, Bid)

/// What showing an advertisement once has earned.
struct AdImpression {
    AdType type{};
    double revenue = 0, costPerThousand = 0, lifetimeRevenue = 0;    ///< in dollars
    PriceAccuracy accuracy{};
    int depth = 0;
    std::string creativeId, network, unitId;
};

/// Loads and shows advertisements. This one is a device without them.
class Ads {
public:
    virtual ~Ads() = default;
    virtual bool isOffered() const { return false; }
    virtual void start() {}
    virtual bool isReady(AdType) const { return false; }
    virtual void show(AdType) {}

    /// A strip at the top of the screen, over everything. False when there is none.
    virtual bool showBanner() { return false; }
    virtual void hideBanner() {}
    Event<AdImpression> OnBannerImpression;

    // Of the rewarded one that is shown. Closed comes after Completed, or alone when the player didn't watch it all.
    Event<> OnRewardedCompleted, OnRewardedClosed, OnRewardedFailedToLoad, OnRewardedFailedToShow;
    Event<AdImpression> OnRewardedImpression;
};

}
