#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/base/MinMax.h"

// What keeps the scene behind the hub alive.
namespace tindlewick::mainmenu {

/// The sounds of the player's hour, beside the music, on the source beside it. They don't change while he stays.
class BackgroundAmbienceController : public Component {
public:
    struct DaytimeConfig {
        int start = 0, end = 0;    // hours, both included
        Asset<AudioClip> ambienceSound;
        FIELDS(start, end, ambienceSound)
    };

private:
    Task<> Start() override;
    std::vector<DaytimeConfig> _daytimeConfig;
    FIELDS(_daytimeConfig)
};

/// Raises its event now and then, at moments that nobody can foresee.
class BackgroundAnimator : public Component {
public:
    Event<> onAnimate;

private:
    Task<> Start() override;
    void LateUpdate() override;
    MinMax _intervalRange{0, 1};    // seconds
    FIELDS(onAnimate, _intervalRange)
    float _timer = 0, _interval = 0;
};

}
