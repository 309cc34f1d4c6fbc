/*
 * Keeps the time of all playing sources and reports them to the sound device. `Play` enters a
 * source in `Audio`, whose `step` runs in LateUpdate: it moves each source on, drops those that
 * ended, and tells `Voices` of the rest between `begin` and `end`. With no `Voices` open, time and
 * endings go on just the same. `_started` is part of a voice's key, so raising it makes the device
 * begin anew.
 */
#include "engine/audio/AudioSource.h"

#include "engine/audio/Voices.h"

namespace tindlewick {

COMPONENT(AudioSource, Component)
COMPONENT(AudioListener, Component)

/// What plays in an application, and who hears it.
class Audio {
public:
    explicit Audio(Application& application) : _application(application), _owner(Create<Owner>()) {
        application.addPass(Moment::LateUpdate, [this] { step(); });
        application.OnPaused.add(_owner.get(), [this](bool paused) {
            if (_voices) _voices->pause(paused);
        });
    }
    // `Play` may come again while a source is listed; a second entry would move its time on twice
    // a frame.
    void play(AudioSource& source) {
        if (std::ranges::find(_playing, &source) == _playing.end()) _playing.push_back(&source);
    }
    void open(std::unique_ptr<Voices> voices) { _voices = std::move(voices); }
    Ref<AudioListener> listener;

private:
    struct Owner : Object {};
    void step();
    Heard heard(const AudioSource& source, const glm::mat4& toListener) const;

    Application& _application;
    Pin<Owner> _owner;
    std::vector<Ref<AudioSource>> _playing;
    std::unique_ptr<Voices> _voices;
};

void openSoundDevice() { Application::current().get<Audio>().open(Voices::open()); }
void recordSound(const std::filesystem::path& file) { Application::current().get<Audio>().open(Voices::record(file)); }

void Audio::step() {
    for (std::size_t i = 0, size = _playing.size(); i < size; ++i)
        if (auto* source = _playing[i].get()) source->advance(_application.deltaTime());
    std::erase_if(_playing, [](auto& source) { return !source || !source->isPlaying(); });
    if (!_voices) return;

    // With no listener, the world's origin does the hearing.
    auto toListener = listener ? glm::inverse(listener->transform().matrix()) : glm::mat4(1);
    _voices->begin(_application.deltaTime());
    for (auto& source : _playing)
        _voices->hear({source.get(), source->_started}, *source->clip, source->time(), heard(*source, toListener));
    _voices->end();
}

Heard Audio::heard(const AudioSource& source, const glm::mat4& toListener) const {
    Heard heard;
    heard.gain = source.mute ? 0 : source.volume * library().single<AudioMixer>().gain(source.outputMixerGroup.get());
    heard.pitch = source.pitch;
    heard.loop = source.loop;
    heard.priority = source.priority;
    heard.direction = vec3(source.stereoPan, 0, 1 - std::abs(source.stereoPan));
    if (source.spatialBlend > 0) {
        vec3 from(toListener * vec4(source.transform().position(), 1));
        float distance = glm::length(from);
        // `near` must be above zero to divide by it, and `far` no less than `near` for the clamp.
        // With near 1, a distance of 4 gives a fading of 0.25, and at a blend of 0.5 the gain is
        // multiplied by 0.625. Beyond `far` it falls no further.
        float near = std::max(source.minDistance, 1e-3f), far = std::max(source.maxDistance, near);
        float fading = near / std::clamp(distance, near, far);
        heard.gain *= 1 + (fading - 1) * source.spatialBlend;
        // What is right at one's ear comes from everywhere.
        if (distance > 1e-3f)
            heard.direction =
                glm::mix(heard.direction, from / distance, source.spatialBlend * std::min(1.f, distance / near));
    }
    return heard;
}

// ---- components -----------------------------------------------------------------------------------------------------
void AudioSource::Play() {
    if (!clip || clip->length() <= 0 || !isActive()) return;
    // `_isFresh` makes the first `advance` pass without effect, so that a sound is first reported
    // at the time it was started from.
    _isPlaying = _isFresh = true;
    ++_started, ++_use;
    Application::current().get<Audio>().play(*this);
}
void AudioSource::Stop() {
    _isPlaying = false;
    _time = 0;
}
// Raises `_started` but not `_use`: the device has to jump, yet the source still plays for the
// same one.
void AudioSource::setTime(float seconds) {
    _time = seconds;
    ++_started;
}

void AudioSource::advance(float seconds) {
    if (!_isPlaying || std::exchange(_isFresh, false)) return;
    if (!clip) return Stop();
    _time += double(seconds) * double(pitch);
    double length = clip->length();
    if (_time >= 0 && _time < length) return;
    // Brings the time back from either end: with a length of 2, 5.5 becomes 1.5, and so does -0.5
    // under a negative pitch.
    if (loop) _time -= std::floor(_time / length) * length;
    else Stop();
}

void AudioSource::Reset() {
    Stop();
    clip = nullptr;
    outputMixerGroup = nullptr;
    mute = loop = playOnAwake = bypassEffects = bypassListenerEffects = bypassReverbZones = spatialize = false;
    priority = 128;
    volume = pitch = 1;
    stereoPan = spatialBlend = spread = 0;
    reverbZoneMix = dopplerLevel = 1;
    minDistance = 1, maxDistance = 500;
    transform().setPosition(vec3(0));
    ++_use;
}

Task<> AudioSource::Start() {
    if (playOnAwake) Play();
    co_return;
}

void AudioListener::Enabled() { Application::current().get<Audio>().listener = this; }

}
