#pragma once

#include "engine/scene/Subsystem.h"
#include "game/Core/Audio/SoundEffect.h"

namespace tindlewick::sounds {

/// What the interface sounds like: every press, every switch, panels that come and go. No template has to say so.
class InterfaceSounds : public ScriptableObjectSubsystem {
public:
    void Setup() override;
    void Dispose() override;

private:
    void HandleClick(Ref<SceneObject> clicked);
    using Effect = Asset<audio::SoundEffect>;
    Effect _press, _refuse, _back, _tab, _toggleOn, _toggleOff, _popupOpen, _popupClose;
    FIELDS(_press, _refuse, _back, _tab, _toggleOn, _toggleOff, _popupOpen, _popupClose)
    Scope _listening;
};

}
