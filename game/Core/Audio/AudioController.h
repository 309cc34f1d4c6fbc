#pragma once

#include "game/Core/Audio/SoundEffect.h"

namespace tindlewick::audio {

/// Plays every sound of the game on sources from one pool; a source goes back by itself soon after it has stopped.
/// There is one for the whole run: it comes with the first sound and survives all scenes.
class AudioController : public Component {
public:
    static Ref<AudioSource> Play(Asset<AudioClip> clip, Asset<AudioMixerGroup> mixerGroup, float volume, bool loop);
    static void PlayOnce(Asset<AudioClip> clip, Asset<AudioMixerGroup> mixerGroup, float volume);

    /// Takes the place of the music that plays. A piece as long as that one goes on at the same bar.
    static void PlayBackground(Asset<AudioClip> clip, Asset<AudioMixerGroup> mixerGroup, float volume);
    static void FadeOutBackground();
    static Ref<AudioSource> music();    ///< none while there is silence

    static void PlayEffect(Asset<SoundEffect> effect, std::optional<vec3> location = {});
    static void PlayEffect(Asset<SoundEffect> effect, SceneObject& parent);    ///< ends with its parent
    /// Ready to be played once by the caller; none when there is nothing to play.
    static Pin<SoundEffectController> ApplyEffect(Asset<SoundEffect> effect, std::optional<vec3> location = {});
    static Pin<SoundEffectController> ApplyEffect(Asset<SoundEffect> effect, SceneObject& parent);

    static void ResetAudio();    ///< empties the pool
    static int idleSources();

private:
    static AudioController& instance();
    AudioSource& take();
    void give(Ref<AudioSource> source);
    Task<> giveWhenStopped(Ref<AudioSource> source);
    AudioSource& takeAt(std::optional<vec3> location);
    AudioSource& takeBelow(SceneObject& parent);
    void play(AudioSource& source, Asset<SoundEffect> effect, bool spatialized);
    Pin<SoundEffectController> apply(AudioSource& source, Asset<SoundEffect> effect, bool spatialized);

    std::vector<Ref<AudioSource>> _audioSourcePool, _backgroundSources;
};

/// Plays one clip: for widgets, arenas and screens.
class AudioPlayer : public Component {
public:
    void Play();
    void PlayLoop(bool loop);
    void StopCurrent();
    void OverrideClip(Asset<AudioClip> newClip) { _audioClip = newClip; }

protected:
    Task<> Start() override;

private:
    Asset<AudioClip> _audioClip;
    Asset<AudioMixerGroup> _audioMixer;
    float _volume = 1;
    bool _background = false, _playOnAwake = false;
    FIELDS(_audioClip, _audioMixer, _volume, _background, _playOnAwake)
    OPERATIONS(Play, PlayLoop, StopCurrent)
    Ref<AudioSource> _currentAudio;
    int _currentUse = 0;
};

}
