#pragma once

#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Core/Communication/CommunicationSubsystem.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::results {

/// Beside the way through all pages of a ranked result, the short one: it takes the coins and leads home, where what
/// was found is shown. After a defeat it leads into the revenge, where that waits.
class WayHome : public hud::MatchWidget {
public:
    void Init(const wire::MatchResultResponse& response);
    Task<> Go();
    Task<> GoForRevenge();

private:
    Task<> Start() override { return {}; }
    Task<> OfferRevenge();
    Asset<assets::AssetsSubsystem> _assetsSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<SceneObject> _home, _revenge;
    Ref<Rect> _next;     // the long way, which makes room
    float _aside = 0;    // by so much
    FIELDS(_assetsSubsystem, _communicationSubsystem, _profileSubsystem, _home, _revenge, _next, _aside)
    OPERATIONS(Go, GoForRevenge)
    wire::MatchResultResponse _response;
    Busy _going;
};

}
