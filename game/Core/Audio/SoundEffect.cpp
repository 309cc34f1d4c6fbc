/*
 * Turns a sound kept as data into one play on a lent source. Apply picks a clip, writes the
 * settings to the source and returns a controller, whose Play starts the source, runs the fades
 * and stops it at the clip's end. Apply must come first, and changes to the volume belong between
 * the two. The controller notes the source's use number, and its calls do nothing once that number
 * has changed.
 */
#include "game/Core/Audio/SoundEffect.h"

#include "engine/motion/Tween.h"
#include "game/Core/Audio/AudioController.h"

namespace tindlewick::audio {

DATA_ASSET(SoundEffect, DataAsset)
DATA_ASSET(SoundEffectDefinition, SoundEffect)
DATA_ASSET(SoundRest, DataAsset)
COMPONENT(SoundEffectPlayer, Component)

SoundEffectClip& SoundEffectClip::SetFadeIn(float duration, Ease ease) {
    fadeIn = true, fadeInDuration = duration, fadeInEase = ease;
    return *this;
}
SoundEffectClip& SoundEffectClip::SetFadeOut(float duration, Ease ease) {
    fadeOut = true, fadeOutDuration = duration, fadeOutEase = ease;
    return *this;
}
// Both fades must fit before End() without overlapping. With a clip of 10 s and a cut of 2 s,
// End() is 8: a fade-in of 3 s goes with a fade-out of 5 s, but not with one of 6 s.
bool SoundEffectClip::FadeInValid() const {
    return !fadeIn || (fadeInDuration <= End() && (!fadeOut || fadeInDuration <= End() - fadeOutDuration));
}
bool SoundEffectClip::FadeOutValid() const {
    return !fadeOut || (fadeOutDuration <= End() && (!fadeIn || fadeOutDuration <= End() - fadeInDuration));
}

// ---- one play -------------------------------------------------------------------------------------------------------
Task<> SoundEffectController::Play() {
    if (!hasSource() || !_clip.IsValid()) co_return;
    // Comes before the source starts, so that the first moment isn't heard at full volume.
    FadeIn();
    _source->Play();
    // Read again once the source has started, so that hasSource() compares with this very play.
    _use = _source->use();
    FadeOut().forget();
    OnPlay();
    // The look at the time makes the cut work: the source by itself would play on to the end of
    // the whole clip.
    co_await Until([&] { return !hasSource() || !_source->isPlaying() || _source->time() >= _clip.End(); });
    Stop();
}

void SoundEffectController::Stop() {
    if (hasSource()) _source->Stop();
}
SoundEffectController& SoundEffectController::SetVolume(float value) {
    if (hasSource()) _source->volume = value;
    return *this;
}

static Tween fade(Ref<AudioSource> source, float to, float seconds, Ease ease) {
    return tweenTo([source] { return source->volume; }, [source](float volume) { source->volume = volume; }, to,
                   seconds)
        .ease(ease)
        .target(source.get());
}

void SoundEffectController::FadeIn() {
    if (!hasSource() || !_clip.fadeIn) return;
    // The volume found here is the goal of the fade, so one set between Apply and Play is
    // respected.
    float volume = std::exchange(_source->volume, 0.f);
    fade(_source, volume, _clip.fadeInDuration, _clip.fadeInEase);
}

Task<> SoundEffectController::FadeOut() {
    if (!_clip.fadeOut) co_return;
    // Counted to where the sound ends, so that a clip begun later is silent there too.
    float from = _clip.FadeOutStart();
    // For a clip of 10 s with a cut of 2 s and a fade-out of 3 s, this waits for second 5. A sound
    // stopped earlier ends the wait too, hence the second check before fading.
    co_await Until([&] { return !hasSource() || !_source->isPlaying() || _source->time() >= from; });
    if (hasSource() && _source->isPlaying()) fade(_source, 0, _clip.fadeOutDuration, _clip.fadeOutEase);
}

// Shared by the effects that name the same asset. With 1 s of rest, a call at 5.0 succeeds, one at
// 5.5 is refused without prolonging the rest, and one at 6.0 succeeds again.
bool SoundRest::take() {
    const double now = Application::current().time();
    if (now < _until) return false;
    _until = now + double(_seconds);
    return true;
}

// ---- definitions ----------------------------------------------------------------------------------------------------
const SoundEffectClip* SoundEffectDefinition::PickClip() const {
    // The first solo clip wins even if it is muted; otherwise chance decides among the unmuted
    // ones. Null means that the list is empty or all are muted. The pointer leads into _clips, so
    // it must not outlive a change of that list.
    std::vector<const SoundEffectClip*> heard;
    for (auto& clip : _clips) {
        if (clip.solo) return &clip;
        if (!clip.mute) heard.push_back(&clip);
    }
    if (heard.empty()) return nullptr;
    return heard[std::size_t(Application::current().random().range(0, int(heard.size())))];
}

void SoundEffectDefinition::OnClipsStateUpdate() {
    // The first solo clip in the list stays and the others are muted. With solo on the second and
    // fourth, the second remains. Without a solo clip nothing changes, and mutes set earlier stay.
    auto first = std::ranges::find_if(_clips, &SoundEffectClip::solo);
    if (first == _clips.end()) return;
    for (auto clip = _clips.begin(); clip != _clips.end(); ++clip)
        if (clip != first) clip->solo = false, clip->mute = true;
}

Pin<SoundEffectController> SoundEffectDefinition::Apply(AudioSource& source, bool spatialized) {
    if (!HasClip()) {
        source.clip = nullptr;
        return {};
    }
    auto* clip = _randomizeClips ? PickClip() : &_clip;
    // The rest is asked last, because take() starts a new one: a clip that can't play must not use
    // it up.
    if (!clip || !clip->IsValid() || (_rest && !_rest->take())) return {};

    auto& random = Application::current().random();
    // A source may carry settings from an earlier play, so each of these is written anew.
    source.loop = false;
    source.clip = clip->value;
    // The moment counts from start, and playback begins 0.02 s ahead of it. A start of 1 and a
    // moment of 0.5 give 1.48; a moment of 0.01 gives 1, never less than start.
    source.setTime(clip->start + (_strikes ? std::max(0.f, clip->moment - 0.02f) : 0));
    source.outputMixerGroup = _outputMixer;
    source.volume = _randomizeVolume ? _randomVolumeRange.random(random) : _volume;
    source.pitch = _randomizePitch ? _randomPitchRange.random(random) : _pitch;
    if (spatialized) {
        source.spatialize = _spatialBlend > 0;
        source.spatialBlend = _spatialBlend;
        source.minDistance = _distanceRange.min;
        source.maxDistance = _distanceRange.max;
        source.reverbZoneMix = _reverbEffect;
    }
    // The controller gets its own copy of the clip, so later edits of the asset don't reach this
    // play.
    return Create<SoundEffectController>(*clip, Ref<AudioSource>(&source));
}

void SoundEffectDefinition::Play(std::optional<vec3> location) { AudioController::PlayEffect(this, location); }
void SoundEffectDefinition::Play(SceneObject& parent) { AudioController::PlayEffect(this, parent); }
Pin<SoundEffectController> SoundEffectDefinition::GetController(std::optional<vec3> location) {
    return AudioController::ApplyEffect(this, location);
}
Pin<SoundEffectController> SoundEffectDefinition::GetController(SceneObject& parent) {
    return AudioController::ApplyEffect(this, parent);
}

// ---- the player -----------------------------------------------------------------------------------------------------
void SoundEffectPlayer::Created() {
    _source = find<AudioSource>();
    // Otherwise the source could begin by itself, past Apply and its settings.
    _source->playOnAwake = false;
}

Task<> SoundEffectPlayer::Start() {
    if (_playOnAwake) Play(_soundEffect).forget();
    co_return;
}

Task<> SoundEffectPlayer::Play(Asset<SoundEffectDefinition> effect) {
    // An effect that arrives while the source is busy is dropped, not queued.
    if (!effect || _source->isPlaying()) co_return;
    if (auto controller = effect->Apply(*_source, true)) co_await controller->Play();
}

static Task<> endOf(Ref<AudioSource> source) {
    co_await Until([source] { return !source || !source->isPlaying(); });
}
SoundEffectPreview SoundEffectPlayer::Preview(Asset<SoundEffectDefinition> effect,
                                              std::function<void(AudioSource&)> override) {
    if (!effect || _source->isPlaying()) return {Promise<>::Resolved(), nullptr};
    auto controller = effect->Apply(*_source, true);
    // Runs after Apply, which would overwrite its changes, and before Play, so that a fade-in
    // rises to the volume set here.
    if (override) override(*_source);
    if (controller) controller->Play().forget();
    return {ToPromise(endOf(_source)), _source};
}

}
