#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/base/MinMax.h"
#include "engine/motion/Ease.h"

namespace tindlewick::audio {

/// A clip, or a part of it, with its fades.
struct SoundEffectClip {
    Asset<AudioClip> value;
    bool mute = false, solo = false;    ///< left out when one is chosen; chosen before all others
    float start = 0, cut = 0;           ///< seconds left out at its beginning and end
    float moment = 0;                   ///< seconds until it is at its height
    bool fadeIn = false, fadeOut = false;
    Ease fadeInEase = Ease::Linear, fadeOutEase = Ease::Linear;
    float fadeInDuration = 0, fadeOutDuration = 0;
    FIELDS(value, mute, solo, start, cut, moment, fadeIn, fadeOut, fadeInEase, fadeOutEase, fadeInDuration,
           fadeOutDuration)

    static SoundEffectClip From(Asset<AudioClip> clip) { return {.value = clip}; }
    SoundEffectClip& StartAt(float position) { return start = position, *this; }
    SoundEffectClip& Cut(float time) { return cut = time, *this; }
    SoundEffectClip& SetFadeIn(float duration, Ease ease);
    SoundEffectClip& SetFadeOut(float duration, Ease ease);

    bool HasValue() const { return bool(value); }
    float End() const { return value ? value->length() - cut : 0; }
    float Length() const { return value ? value->length() - (start + cut) : 0; }
    float FadeOutStart() const { return End() - fadeOutDuration; }
    bool FadeInValid() const;
    bool FadeOutValid() const;
    bool IsValid() const { return HasValue() && FadeInValid() && FadeOutValid() && Length() > 0; }
};

/// One play of an effect on a source that somebody lent. Once the source plays for others it changes nothing there.
class SoundEffectController : public Object {
public:
    SoundEffectController(SoundEffectClip clip, Ref<AudioSource> source)
        : _clip(std::move(clip)), _source(source), _use(source->use()) {}

    Task<> Play();    ///< ends with the sound
    void Stop();
    SoundEffectController& SetVolume(float value);
    void FadeIn();
    Task<> FadeOut();

    Event<> OnPlay;
    const SoundEffectClip& Clip() const { return _clip; }

private:
    bool hasSource() const { return _source && _source->use() == _use; }

    SoundEffectClip _clip;
    Ref<AudioSource> _source;
    int _use;
};

/// A sound as data: what plays, how loud, and how it lies in the world.
class SoundEffect : public DataAsset {
public:
    /// Prepares a source for one play; none when there is nothing to play.
    virtual Pin<SoundEffectController> Apply(AudioSource& source, bool spatialized) = 0;
    virtual void Play(std::optional<vec3> location = {}) = 0;
    virtual void Play(SceneObject& parent) = 0;
    virtual Pin<SoundEffectController> GetController(std::optional<vec3> location = {}) = 0;
    virtual Pin<SoundEffectController> GetController(SceneObject& parent) = 0;
};

/// What nobody wants to hear at every tap: the sounds that name one leave this time between them.
class SoundRest : public DataAsset {
public:
    bool take();    ///< false: too early

private:
    float _seconds = 1;
    FIELDS(_seconds)
    double _until = 0;
};

class SoundEffectDefinition : public SoundEffect {
public:
    Pin<SoundEffectController> Apply(AudioSource& source, bool spatialized) override;
    void Play(std::optional<vec3> location = {}) override;
    void Play(SceneObject& parent) override;
    Pin<SoundEffectController> GetController(std::optional<vec3> location = {}) override;
    Pin<SoundEffectController> GetController(SceneObject& parent) override;

    const SoundEffectClip* PickClip() const;
    void OnClipsStateUpdate();    ///< leaves one clip in solo, at most
    bool HasClip() const { return _randomizeClips ? !_clips.empty() : _clip.HasValue(); }

private:
    bool _randomizeClips = false;
    SoundEffectClip _clip;
    std::vector<SoundEffectClip> _clips;
    Asset<AudioMixerGroup> _outputMixer;
    Asset<SoundRest> _rest;
    bool _strikes = false;    // played at the very blow: it begins at its height
    bool _randomizeVolume = false, _randomizePitch = false;
    float _volume = 1, _pitch = 1;
    MinMax _randomVolumeRange{0, 1}, _randomPitchRange{-3, 3}, _distanceRange{1, 50};
    float _spatialBlend = 0, _reverbEffect = 1;
    FIELDS(_randomizeClips, _clip, _clips, _outputMixer, _rest, _strikes, _randomizeVolume, _volume, _randomVolumeRange,
           _randomizePitch, _pitch, _randomPitchRange, _spatialBlend, _distanceRange, _reverbEffect)
};

/// How a sound that somebody tries out is doing. Without a source there was nothing to play.
struct SoundEffectPreview {
    Promise<> promise;    ///< resolves when it has stopped
    Ref<AudioSource> source;

    std::string Clip() const { return source && source->clip ? source->clip->name() : "N/A"; }
    float Volume() const { return source ? source->volume : 0; }
    float Pitch() const { return source ? source->pitch : 0; }
    float Time() const { return source ? source->time() : 0; }
    float Max() const { return source && source->clip ? source->clip->length() : 0; }
};

/// Plays one effect on the source beside it.
class SoundEffectPlayer : public Component {
public:
    Task<> Play(Asset<SoundEffectDefinition> effect);
    /// The same to try it out: `override` may change what the effect set.
    SoundEffectPreview Preview(Asset<SoundEffectDefinition> effect, std::function<void(AudioSource&)> override = {});

protected:
    void Created() override;
    Task<> Start() override;

private:
    bool _playOnAwake = false;
    Asset<SoundEffectDefinition> _soundEffect;
    FIELDS(_playOnAwake, _soundEffect)
    Ref<AudioSource> _source;
};

}
