#pragma once

#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Core/Services/AdsSubsystem.h"

namespace tindlewick::mainmenu {

/// Shows its widget only while a rewarded advertisement can be watched there.
class WatchAdContainer : public Component {
public:
    void Init() { SetActiveSafe(&object(), _adsSubsystem->CheckAdAvailable(ads::AdType::Rewarded, _adLocation)); }

private:
    void Created() override;
    Asset<events::EventHub> _eventHub;
    Asset<ads::AdsSubsystem> _adsSubsystem;
    ads::AdLocation _adLocation{};
    FIELDS(_eventHub, _adsSubsystem, _adLocation)
};

}
