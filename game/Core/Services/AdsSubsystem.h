#pragma once

#include "engine/services/Ads.h"
#include "game/Core/Profile/ProfileSubsystem.h"

namespace tindlewick::ads {

using services::AdType, wire::AdLocation;

/// Whether an advertisement may be shown at a place, and what came of showing it.
class AdsSubsystem : public ScriptableObjectSubsystem {
public:
    bool IsAdEnabled(AdLocation location) const;
    bool CheckAdAvailable(AdType type, AdLocation location) const;    ///< its button is hidden otherwise
    /// What it brings there can be had: by watching, or without, for who has paid for a game without any.
    bool CanEarn(AdLocation location) const;
    /// Of a rewarded one, whether the player has earned the reward.
    Promise<bool> ShowAd(AdType type, AdLocation location);
    void ShowBanner(AdLocation location);    ///< if there may be one
    void HideBanner();

    void Setup() override;

private:
    Promise<bool> ShowRewarded(AdLocation location);
    void HandleRewardedImpression(const services::AdImpression& impression, AdLocation location);
    static void ReportPaid(const services::AdImpression& impression, AdLocation location);

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    std::string _adPlatform = "mediation";    ///< the service's name in the reports
    FIELDS(_configSubsystem, _profileSubsystem, _adPlatform)

    services::Ads* _manager = nullptr;
    bool _showsRewarded = false;
    Scope _rewarded, _banner;
};

}
