#pragma once

#include "game/Core/Audio/AudioController.h"
#include "game/Kit/Place.h"

namespace tindlewick::loading {

/// The place of one of the hub's screens. It comes over the hub before the screen itself, and is the last that leaves.
/// What has to load is waited for there; a flame burns when that takes long.
class FunctionTransitionController : public Component {
public:
    Task<> Show();    ///< until the hub is covered
    Task<> Hide(bool instant, bool destroyOnComplete);
    void Reset();                                                     ///< clear, at once
    int MinimumLoadingTime() const { return _minimumLoadingTime; }    ///< milliseconds that the place is seen alone
    kit::PlaceView& place() const { return *_place; }

private:
    Task<> ActivateMechanism();
    void DeactivateMechanism();

    Ref<kit::PlaceView> _place;
    Ref<SceneObject> _flame;
    Maybe<audio::AudioPlayer> _flamePlayer;
    float _appearDuration = 0.15f, _leaveDuration = 0.25f;
    int _minimumLoadingTime = 100, _patience = 500;    // milliseconds; after the second the flame is lit
    FIELDS(_place, _flame, _flamePlayer, _appearDuration, _leaveDuration, _minimumLoadingTime, _patience)

    Latest _waiting;
};

}
