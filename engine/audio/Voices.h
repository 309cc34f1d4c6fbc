#pragma once

#include "engine/audio/AudioClip.h"

namespace tindlewick {

/// How a sound reaches the ear: already weakened by distance and group.
struct Heard {
    float gain = 1, pitch = 1;
    bool loop = false;
    int priority = 128;
    vec3 direction{0, 0, 1};    ///< right, up, ahead; shorter: from everywhere
};

/// The sound device. It is told in every frame what plays; it begins, follows and ends its voices by that.
class Voices {
public:
    struct Key {    // a source, and which of its plays
        const void* source;
        int play;
        bool operator==(const Key&) const = default;
    };
    static std::unique_ptr<Voices> open();    ///< none without a device
    virtual ~Voices() = default;
    virtual void begin() = 0;
    virtual void hear(Key key, const AudioClip& clip, float time, const Heard& heard) = 0;
    virtual void end() = 0;
    virtual void pause(bool paused) = 0;
};

}
