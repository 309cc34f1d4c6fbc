#pragma once

#include "engine/scene/Subsystem.h"
#include "game/Core/Audio/SoundEffect.h"
#include "game/Core/Profile/ProfileSubsystem.h"

namespace tindlewick::sounds {

/// What the interface sounds like: every press, every switch, panels that come and go, coins that come in. No
/// template has to say so.
class InterfaceSounds : public ScriptableObjectSubsystem {
public:
    void Setup() override;
    void Dispose() override;

private:
    void HandleClick(Ref<SceneObject> clicked);
    void HandleProfileRefreshed();
    using Effect = Asset<audio::SoundEffect>;
    Effect _press, _refuse, _back, _tab, _toggleOn, _toggleOff, _popupOpen, _popupClose, _coins;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<events::EventHub> _eventHub;
    FIELDS(_press, _refuse, _back, _tab, _toggleOn, _toggleOff, _popupOpen, _popupClose, _coins, _profileSubsystem,
           _eventHub)
    Scope _listening;
    struct {
        std::string userId;
        BigInteger tokens;
        int premium = 0, runestones = 0;
    } _purse;    // as it was heard of last
};

}
