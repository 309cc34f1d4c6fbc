/*
 * Plays sounds, music and effects through pooled audio sources that all belong to one controller
 * per application. A source is taken from the pool, set up and started, and goes back through
 * give: after it has stopped, or, for music, when its fade-out is complete. Because sources are
 * reused, a Ref to one may later lead to somebody else's sound, which is why AudioPlayer remembers
 * the use as well. While it lies in the pool a source is inactive, and it must not be given back
 * twice.
 */
#include "game/Core/Audio/AudioController.h"

#include "engine/motion/Tween.h"
#include "engine/scene/Scenes.h"
#include "game/Core/Player/Constants.h"

namespace tindlewick::audio {

COMPONENT(AudioController, Component)
COMPONENT(AudioPlayer, Component)

static constexpr std::size_t mostIdle = 100;

AudioController& AudioController::instance() {
    struct Holder {
        Ref<AudioController> controller;
    };
    auto& holder = Application::current().get<Holder>();
    // The Ref is tested on every call, so a controller that has gone is replaced by a new one with
    // an empty pool.
    if (!holder.controller) {
        auto* object = newObject("AudioController");
        Application::current().get<Scenes>().keep(*object);
        holder.controller = &object->add<AudioController>();
    }
    return *holder.controller;
}

// ---- the pool -------------------------------------------------------------------------------------------------------
AudioSource& AudioController::take() {
    // Sources may have been destroyed while they lay idle, so the empty Refs go first; otherwise
    // back() could hand out one of them.
    std::erase_if(_audioSourcePool, [](auto& source) { return !source; });
    if (_audioSourcePool.empty()) return newObject("AudioSource", &object())->add<AudioSource>();
    auto source = _audioSourcePool.back();
    _audioSourcePool.pop_back();
    source->object().setActive(true);
    return *source;
}

void AudioController::give(Ref<AudioSource> source) {
    if (!source) return;
    // A source that lay in the pool twice would be handed to two sounds at once, and each would
    // overwrite the other's clip and volume.
    if (std::ranges::find(_audioSourcePool, source) != _audioSourcePool.end())
        throw std::logic_error("an audio source was given back twice");
    // Before anything else, since a fade that is still running would go on changing the volume of
    // the next sound to use this source.
    killTweens(source.get());
    // The limit concerns idle sources, not playing ones: with 100 in the pool, the next one given
    // back is destroyed.
    if (_audioSourcePool.size() >= mostIdle) return Destroy(&source->object());
    source->object().setActive(false);
    // takeBelow may have hung it under some other object; back here it no longer depends on that
    // one.
    source->object().setParent(&object());
    source->Reset();
    source->transform().setRotation(quat(1, 0, 0, 0));
    _audioSourcePool.push_back(source);
}

Task<> AudioController::giveWhenStopped(Ref<AudioSource> source) {
    // Also ends when the source is destroyed while playing, and give then ignores the empty Ref. A
    // looping sound comes back only after somebody stops it.
    co_await Until([&] { return !source || !source->isPlaying(); });
    give(source);
}

void AudioController::ResetAudio() {
    // Only idle sources are destroyed. Those still playing aren't in the pool, and return to it
    // later.
    for (auto& source : std::exchange(instance()._audioSourcePool, {}))
        if (source) Destroy(&source->object());
}
int AudioController::idleSources() { return int(instance()._audioSourcePool.size()); }

// ---- clips and music ------------------------------------------------------------------------------------------------
Ref<AudioSource> AudioController::Play(Asset<AudioClip> clip, Asset<AudioMixerGroup> mixerGroup, float volume,
                                       bool loop) {
    auto& source = instance().take();
    source.clip = clip;
    source.outputMixerGroup = mixerGroup;
    source.loop = loop;
    source.volume = volume;
    source.bypassReverbZones = true;
    source.Play();
    // The wait has to begin after Play, or a source that isn't playing yet would be taken for a
    // finished one.
    instance().giveWhenStopped(&source).forget();
    return &source;
}
void AudioController::PlayOnce(Asset<AudioClip> clip, Asset<AudioMixerGroup> mixerGroup, float volume) {
    Play(clip, mixerGroup, volume, false);
}

static Tween fade(Ref<AudioSource> source, float to, float seconds) {
    // The source is named as the target so that killTweens can find this fade.
    return tweenTo([source] { return source->volume; }, [source](float volume) { source->volume = volume; }, to,
                   seconds)
        .target(source.get());
}

void AudioController::PlayBackground(Asset<AudioClip> clip, Asset<AudioMixerGroup> mixerGroup, float volume) {
    auto before = music();
    // A clip with as many frames as the current one goes on from the same position, so a variant
    // of equal length continues where the other was; any other clip starts at 0. This must be read
    // before FadeOutBackground, which empties the list that music() looks at.
    float at = before && before->clip && clip && before->clip->frames() == clip->frames() ? before->time() : 0;
    FadeOutBackground();

    auto& source = instance().take();
    source.clip = clip;
    source.outputMixerGroup = mixerGroup;
    source.loop = true;
    source.volume = 0;
    source.bypassReverbZones = true;
    source.setTime(at);
    source.Play();
    // The old music fades out while this fades in, so both are heard for a while. No
    // giveWhenStopped is started here: music returns to the pool through FadeOutBackground.
    fade(&source, volume, Constants::BACKGROUND_FADE_IN_DURATION);
    instance()._backgroundSources.push_back(&source);
}

Ref<AudioSource> AudioController::music() {
    auto& playing = instance()._backgroundSources;
    return playing.empty() ? nullptr : playing.back();
}

void AudioController::FadeOutBackground() {
    // The list is emptied at once, so music() gives null although the old sources are still
    // fading, and a second call doesn't fade them again.
    for (auto& source : std::exchange(instance()._backgroundSources, {})) {
        if (!source) continue;
        killTweens(source.get());    // it may still be coming
        fade(source, 0, Constants::BACKGROUND_FADE_OUT_DURATION).onComplete([source] { instance().give(source); });
    }
}

// ---- effects --------------------------------------------------------------------------------------------------------
AudioSource& AudioController::takeAt(std::optional<vec3> location) {
    auto& source = take();
    // Without a location the source keeps the position it had; the callers then ask for a sound
    // that isn't spatialized.
    if (location) source.transform().setPosition(*location);
    return source;
}
AudioSource& AudioController::takeBelow(SceneObject& parent) {
    auto& source = take();
    // As a child at the parent's origin, the source moves along with it.
    source.object().setParent(&parent);
    source.transform().setLocalPosition(vec3(0));
    source.transform().setLocalRotation(quat(1, 0, 0, 0));
    return source;
}

void AudioController::play(AudioSource& source, Asset<SoundEffect> effect, bool spatialized) {
    if (auto controller = effect->Apply(source, spatialized)) controller->Play().forget();
    // Runs whether or not Apply gave a controller, so the source isn't lost to the pool when there
    // was none.
    giveWhenStopped(&source).forget();
}
void AudioController::PlayEffect(Asset<SoundEffect> effect, std::optional<vec3> location) {
    instance().play(instance().takeAt(location), effect, location.has_value());
}
void AudioController::PlayEffect(Asset<SoundEffect> effect, SceneObject& parent) {
    instance().play(instance().takeBelow(parent), effect, true);
}

// For callers who start the effect themselves: the source stays reserved until the controller
// plays, and only then does the wait for its end begin. Waiting at once would give it back before
// it was used. Without a controller nobody could start it, so it returns immediately.
Pin<SoundEffectController> AudioController::apply(AudioSource& source, Asset<SoundEffect> effect, bool spatialized) {
    auto controller = effect->Apply(source, spatialized);
    if (controller)
        controller->OnPlay.add(this, [this, source = Ref<AudioSource>(&source)] { giveWhenStopped(source).forget(); });
    else give(&source);
    return controller;
}
Pin<SoundEffectController> AudioController::ApplyEffect(Asset<SoundEffect> effect, std::optional<vec3> location) {
    return instance().apply(instance().takeAt(location), effect, location.has_value());
}
Pin<SoundEffectController> AudioController::ApplyEffect(Asset<SoundEffect> effect, SceneObject& parent) {
    return instance().apply(instance().takeBelow(parent), effect, true);
}

// ---- the player -----------------------------------------------------------------------------------------------------
Task<> AudioPlayer::Start() {
    if (_playOnAwake) Play();
    co_return;
}
void AudioPlayer::Play() {
    if (!_background) return AudioController::PlayOnce(_audioClip, _audioMixer, _volume);
    // Clears only the idle sources, so the current music is still there for PlayBackground to fade
    // out and take its position from.
    AudioController::ResetAudio();
    AudioController::PlayBackground(_audioClip, _audioMixer, _volume);
}
void AudioPlayer::PlayLoop(bool loop) {
    _currentAudio = AudioController::Play(_audioClip, _audioMixer, _volume, loop);
    // Remembered along with the Ref, because the source may be back in the pool and playing
    // something else by the time StopCurrent is called.
    _currentUse = _currentAudio->use();
}
void AudioPlayer::StopCurrent() {
    // Stopping is enough: the wait that Play started then gives the source back. If the use has
    // changed, the sound is no longer ours and is left alone.
    if (_currentAudio && _currentAudio->use() == _currentUse) _currentAudio->Stop();
}

}
