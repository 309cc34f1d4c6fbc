#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioMixer.h"
#include "engine/scene/SceneObject.h"

#include <filesystem>

namespace tindlewick {

/// Plays one clip where its object is. Position and end follow the game's clock, with a sound device or without.
class AudioSource : public Component {
public:
    void Play();    ///< from `time`, which a finished or stopped sound has at 0
    void Stop();
    bool isPlaying() const { return _isPlaying; }
    float time() const { return float(_time); }    ///< seconds into the clip
    void setTime(float seconds);
    void Reset();    ///< clean, for the next one who takes it from a pool
    /// Another number after every Reset and Play: whoever kept it knows that the source now plays for somebody else.
    int use() const { return _use; }

    Asset<AudioClip> clip;
    Asset<AudioMixerGroup> outputMixerGroup;
    bool mute = false, loop = false, playOnAwake = false;
    bool bypassEffects = false, bypassListenerEffects = false, bypassReverbZones = false;
    int priority = 128;    ///< 0 is heard before all others
    float volume = 1, pitch = 1, stereoPan = 0;
    bool spatialize = false;
    float spatialBlend = 0;    ///< 0 is flat, 1 comes from its place
    float minDistance = 1, maxDistance = 500;
    float reverbZoneMix = 1, dopplerLevel = 1, spread = 0;

protected:
    Task<> Start() override;
    void Disabled() override { Stop(); }

private:
    friend class Audio;
    void advance(float seconds);
    FIELDS(clip, outputMixerGroup, mute, loop, playOnAwake, bypassEffects, bypassListenerEffects, bypassReverbZones,
           priority, volume, pitch, stereoPan, spatialize, spatialBlend, minDistance, maxDistance, reverbZoneMix,
           dopplerLevel, spread)

    double _time = 0;
    int _use = 0, _started = 0;
    bool _isPlaying = false, _isFresh = false;
};

/// Where the world is heard from: stands beside a camera. The last one that became active counts.
class AudioListener : public Component {
protected:
    void Enabled() override;
};

/// Lets people hear it. Without a device the game says so once and runs on.
void openSoundDevice();
/// What people would hear, as a file: to weigh the mix of a whole match.
void recordSound(const std::filesystem::path& file);

}
