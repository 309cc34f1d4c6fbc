#pragma once

#include "engine/audio/AudioClip.h"

#include <filesystem>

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
    static std::unique_ptr<Voices> open();                                       ///< none without a device
    static std::unique_ptr<Voices> record(const std::filesystem::path& file);    ///< a wave file, by the game's clock
    virtual ~Voices() = default;
    virtual void begin(float seconds) = 0;    ///< since the frame before
    virtual void hear(Key key, const AudioClip& clip, float time, const Heard& heard) = 0;
    virtual void end() = 0;
    virtual void pause(bool paused) = 0;
};

}
