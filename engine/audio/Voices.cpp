/*
 * Plays through OpenAL what the game reports in each frame. `begin` unmarks all voices, `hear`
 * finds or starts the voice of a key and marks it, and `end` fades and drops those left unmarked,
 * so a sound stops by no longer being reported. Short clips are decoded once into a buffer that
 * their voices share; long ones stream through a few buffers of their own. A recording does the
 * same on a loopback device and writes what it renders to a wave file.
 */
#include "engine/audio/Voices.h"

#include <AL/al.h>
#include <AL/alc.h>
#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>
#include <cstdlib>
#include <fcntl.h>
#include <fstream>
#include <unistd.h>

namespace tindlewick {
namespace {

/// One sound on the device. Short clips lie there whole, long ones are read on while they play.
struct Voice {
    Voices::Key key{};
    Pin<const AudioClip> clip;
    ALuint source = 0;
    std::unique_ptr<AudioClip::Reader> reader;    // of a long one
    std::vector<ALuint> buffers;
    float gain = 0;
    bool loop = false, isHeard = false;
};

class OpenAl : public Voices {
public:
    OpenAl(ALCdevice* device, ALCcontext* context) : _device(device), _context(context) {
        alDistanceModel(AL_NONE);    // the game weakens them itself, by each source's own rules
    }
    // Sources go first, since OpenAL won't delete a buffer that a source still holds. The context
    // must be out of use before it is destroyed, and gone before its device closes.
    ~OpenAl() override {
        for (auto& voice : _voices) drop(voice);
        for (auto& [clip, buffer] : _buffers) alDeleteBuffers(1, &buffer);
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(_context);
        alcCloseDevice(_device);
    }

    void begin(float) override {
        for (auto& voice : _voices) voice.isHeard = false;
    }
    void hear(Key key, const AudioClip& clip, float time, const Heard& heard) override;
    void end() override;
    void pause(bool paused) override {
        for (auto& voice : _voices)
            if (int state;
                alGetSourcei(voice.source, AL_SOURCE_STATE, &state), state == (paused ? AL_PLAYING : AL_PAUSED))
                paused ? alSourcePause(voice.source) : alSourcePlay(voice.source);
    }

protected:
    ALCdevice* device() const { return _device; }

private:
    static constexpr float longest = 10;       // seconds of a clip that lies on the device whole
    static constexpr std::size_t most = 48;    // voices at once; a person tells far fewer apart
    bool start(Key key, const AudioClip& clip, float time, const Heard& heard);
    ALuint bufferOf(const AudioClip& clip);
    void load(ALuint buffer, const AudioClip& clip) const;    // with the samples that were read last
    bool fill(Voice& voice, ALuint buffer);
    void readOn(Voice& voice);
    static void set(Voice& voice, const Heard& heard);
    static bool fadesOut(Voice& voice);
    static void drop(Voice& voice);

    ALCdevice* _device;
    ALCcontext* _context;
    std::vector<Voice> _voices;
    // Keyed by address: `_clips` keeps these clips alive, so no other clip can come to lie at the
    // same address and be given the wrong samples.
    std::map<const AudioClip*, ALuint> _buffers;
    std::vector<Pin<const AudioClip>> _clips;    // whose buffers lie there
    std::vector<std::int16_t> _samples;
};

void OpenAl::load(ALuint buffer, const AudioClip& clip) const {
    alBufferData(buffer, clip.channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, _samples.data(),
                 ALsizei(_samples.size() * sizeof _samples[0]), clip.rate());
}

// The gain stays in the voice for `fadesOut` to go on from. OpenAL wants a pitch above zero, and
// its ahead is -z, so the direction's z changes sign.
void OpenAl::set(Voice& voice, const Heard& heard) {
    voice.gain = std::min(heard.gain, 1.f);
    alSourcef(voice.source, AL_GAIN, voice.gain);
    alSourcef(voice.source, AL_PITCH, std::max(heard.pitch, 0.01f));
    alSource3f(voice.source, AL_POSITION, heard.direction.x, heard.direction.y, -heard.direction.z);
}

void OpenAl::hear(Key key, const AudioClip& clip, float time, const Heard& heard) {
    auto found = std::ranges::find(_voices, key, &Voice::key);
    if (found == _voices.end()) {
        // A silent sound takes no voice. It is tried again in each frame that reports it, so it
        // enters at its current time once it can be heard.
        if (heard.gain <= 0 || !start(key, clip, time, heard)) return;
        found = _voices.end() - 1;
    }
    found->isHeard = true;
    set(*found, heard);
    if (found->reader) readOn(*found);
}

bool OpenAl::start(Key key, const AudioClip& clip, float time, const Heard& heard) {
    if (_voices.size() >= most && heard.priority > 0) return false;
    Voice voice;
    voice.key = key;
    voice.clip = Pin<const AudioClip>(&clip);
    voice.loop = heard.loop;
    // Clears an older error, so that the check below speaks of the new source alone.
    alGetError();
    alGenSources(1, &voice.source);
    if (alGetError() != AL_NO_ERROR) return false;
    // The direction is already seen from the listener, so OpenAL must not apply a listener of its
    // own.
    alSourcei(voice.source, AL_SOURCE_RELATIVE, AL_TRUE);
    if (clip.length() <= longest) {
        alSourcei(voice.source, AL_BUFFER, ALint(bufferOf(clip)));
        alSourcei(voice.source, AL_LOOPING, heard.loop);
        alSourcef(voice.source, AL_SEC_OFFSET, time);
    } else {
        voice.reader = std::make_unique<AudioClip::Reader>(clip);
        voice.reader->seek(std::int64_t(double(time) * clip.rate()));
        // Six quarter seconds: up to 1.5 seconds of sound lie ready at normal pitch, and a longer
        // frame lets the queue run dry. Near the end of a clip some buffers stay unqueued; `drop`
        // deletes them all the same.
        voice.buffers.resize(6);
        alGenBuffers(ALsizei(voice.buffers.size()), voice.buffers.data());
        for (auto buffer : voice.buffers)
            if (fill(voice, buffer)) alSourceQueueBuffers(voice.source, 1, &buffer);
    }
    set(voice, heard);
    alSourcePlay(voice.source);
    _voices.push_back(std::move(voice));
    return true;
}

ALuint OpenAl::bufferOf(const AudioClip& clip) {
    // A new entry starts at 0, which is no buffer's name and so means that the clip isn't decoded
    // yet.
    auto& buffer = _buffers[&clip];
    if (buffer) return buffer;
    AudioClip::Reader(clip).read(_samples, std::size_t(clip.frames()), false);
    alGenBuffers(1, &buffer);
    load(buffer, clip);
    _clips.push_back(Pin<const AudioClip>(&clip));
    return buffer;
}

bool OpenAl::fill(Voice& voice, ALuint buffer) {
    auto frames = voice.reader->read(_samples, std::size_t(voice.clip->rate()) / 4, voice.loop);
    if (frames) load(buffer, *voice.clip);
    return frames;
}

void OpenAl::readOn(Voice& voice) {
    int done = 0, state = 0;
    alGetSourcei(voice.source, AL_BUFFERS_PROCESSED, &done);
    while (done-- > 0) {
        ALuint buffer;
        alSourceUnqueueBuffers(voice.source, 1, &buffer);
        if (fill(voice, buffer)) alSourceQueueBuffers(voice.source, 1, &buffer);
    }
    // After a long frame it ran dry.
    alGetSourcei(voice.source, AL_SOURCE_STATE, &state);
    if (state == AL_STOPPED) alSourcePlay(voice.source);
}

void OpenAl::end() {
    std::erase_if(_voices, [](Voice& voice) {
        if (voice.isHeard || fadesOut(voice)) return false;
        // A Voice doesn't free its OpenAL names by itself, so this must come before it is erased.
        drop(voice);
        return true;
    });
}

// The device is a little behind the game: it plays the last moments of a clip to their end. Whatever was stopped before
// that goes within three frames, as a cut is heard as a click.
bool OpenAl::fadesOut(Voice& voice) {
    int state = 0;
    float at = 0;
    alGetSourcei(voice.source, AL_SOURCE_STATE, &state);
    alGetSourcef(voice.source, AL_SEC_OFFSET, &at);
    if (state != AL_PLAYING) return false;
    // With 2 seconds of clip and the device at 1.9, 0.1 is left and may play out. A streamed voice
    // is left out: its offset counts within the queue, not the clip.
    if (!voice.reader && !voice.loop && voice.clip->length() - at < 0.15f) return true;
    // From 1 the gain goes to 0.25, 0.0625 and 0.016; the next, 0.004, ends the voice.
    voice.gain *= 0.25f;
    alSourcef(voice.source, AL_GAIN, voice.gain);
    return voice.gain > 0.01f;
}

void OpenAl::drop(Voice& voice) {
    alSourceStop(voice.source);
    alDeleteSources(1, &voice.source);
    if (!voice.buffers.empty()) alDeleteBuffers(ALsizei(voice.buffers.size()), voice.buffers.data());
}

}

namespace {

/// Hears a frame when the next one begins, as it lasted until then.
class Recording : public OpenAl {
public:
    Recording(ALCdevice* device, ALCcontext* context, const std::filesystem::path& file)
        : OpenAl(device, context), _file(file, std::ios::binary) {
        writeHead();
    }
    ~Recording() override {
        _file.seekp(0);
        writeHead();
    }
    void begin(float seconds) override {
        // Carries the part of a sample frame that can't be rendered yet: 0.0165 seconds are 727.65
        // frames, so 727 are written and 0.65 is left for the next time. Without it the file would
        // fall behind the game's clock.
        _due += double(seconds) * rate;
        std::vector<float> samples(std::size_t(_due) * 2);
        _due -= double(samples.size() / 2);
        alcRenderSamplesSOFT(device(), samples.data(), ALCsizei(samples.size() / 2));
        _file.write(reinterpret_cast<const char*>(samples.data()), std::streamsize(samples.size() * 4));
        _bytes += std::uint32_t(samples.size() * 4);
        OpenAl::begin(seconds);
    }
    static constexpr std::uint32_t rate = 44'100;

private:
    // Written twice: at the start to hold the place, with a data size of 0, and at the end over it
    // with the real one. The head is 44 bytes, of which 36 follow the first size. Each number's
    // type sets how many bytes it takes.
    void writeHead() {
        auto number = [this](auto value) { _file.write(reinterpret_cast<const char*>(&value), sizeof value); };
        _file << "RIFF", number(_bytes + 36), _file << "WAVEfmt ", number(16u);
        number(std::uint16_t(3)), number(std::uint16_t(2));    // floats, both ears
        number(rate), number(rate * 8), number(std::uint16_t(8)), number(std::uint16_t(32));
        _file << "data", number(_bytes);
    }
    std::ofstream _file;
    std::uint32_t _bytes = 0;
    double _due = 0;
};

}

std::unique_ptr<Voices> Voices::record(const std::filesystem::path& file) {
    // Must agree with `writeHead`: stereo floats at `rate`. The limiter is off, so loud places are
    // recorded as they were mixed.
    const ALCint form[] = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                           ALC_FLOAT_SOFT,           ALC_FREQUENCY,   Recording::rate,
                           ALC_OUTPUT_LIMITER_SOFT,  ALC_FALSE,       0};
    auto* device = alcLoopbackOpenDeviceSOFT(nullptr);
    auto* context = device ? alcCreateContext(device, form) : nullptr;
    if (!context || !alcMakeContextCurrent(context)) throw std::runtime_error("no sound can be recorded here");
    return std::make_unique<Recording>(device, context, file);
}

// The libraries below complain on their own, in a dozen lines, when there is nothing to play on.
static ALCdevice* openQuietly() {
    setenv("ALSOFT_LOGLEVEL", "0", 0);
    // Descriptor 2 itself is pointed elsewhere during the call, which silences C libraries too;
    // the copy brings it back.
    int errors = dup(2), nowhere = ::open("/dev/null", O_WRONLY);
    if (nowhere >= 0) dup2(nowhere, 2);
    auto* device = alcOpenDevice(nullptr);
    if (errors >= 0) dup2(errors, 2), close(errors);
    if (nowhere >= 0) close(nowhere);
    return device;
}

std::unique_ptr<Voices> Voices::open() {
    auto* device = openQuietly();
    auto* context = device ? alcCreateContext(device, nullptr) : nullptr;
    if (context && alcMakeContextCurrent(context)) return std::make_unique<OpenAl>(device, context);
    if (context) alcDestroyContext(context);
    if (device) alcCloseDevice(device);
    logWarning("there is no sound device: the game runs silently");
    return nullptr;
}

}
