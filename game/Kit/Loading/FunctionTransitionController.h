#pragma once

#include "engine/widgets/Image.h"
#include "game/Core/Audio/AudioController.h"
#include "game/Kit/Loops.h"

namespace tindlewick::loading {

/// Doors that close over the hub while one of its screens is made ready, and open again in front of it.
class FunctionTransitionController : public Component {
public:
    Task<> Show();    ///< until they are closed
    Task<> Hide(bool instant, bool destroyOnComplete);
    void Reset();                                                     ///< open, at once
    int MinimumLoadingTime() const { return _minimumLoadingTime; }    ///< milliseconds that they stay closed

private:
    void Created() override;
    void ActivateMechanism();
    void DeactivateMechanism();
    Task<> Move(float left, float right, float seconds, Ease ease);

    Ref<Rect> _doorLeft, _doorRight;
    Maybe<audio::AudioPlayer> _metallicCogwheelPlayer;
    Ref<kit::Rotating> _spinWheel, _cogWheel;
    float _doorCloseAnimationDuration = 1, _doorOpenAnimationDuration = 1;
    Ease _doorCloseAnimationEase = Ease::InExpo, _doorOpenAnimationEase = Ease::OutExpo;
    int _minimumLoadingTime = 1500;
    FIELDS(_doorLeft, _doorRight, _metallicCogwheelPlayer, _spinWheel, _cogWheel, _doorCloseAnimationDuration,
           _doorOpenAnimationDuration, _doorCloseAnimationEase, _doorOpenAnimationEase, _minimumLoadingTime)

    float _leftDoorOriginX = 0, _rightDoorOriginX = 0;
};

}
