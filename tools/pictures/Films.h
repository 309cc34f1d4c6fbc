#pragma once

#include "game/Core/Services/AdsSubsystem.h"

namespace tindlewick::pictures {

/// A device with advertisements: each is ready, and watched to its end at once.
struct Films : services::Ads {
    bool isOffered() const override { return true; }
    bool isReady(services::AdType type) const override { return type == services::AdType::Rewarded; }
    void show(services::AdType) override {
        OnRewardedCompleted();
        OnRewardedClosed();
    }
};

inline void offerFilms() {
    Application::current().set<services::Ads>(std::make_shared<Films>());
    library().single<ads::AdsSubsystem>().Setup();
}

}
