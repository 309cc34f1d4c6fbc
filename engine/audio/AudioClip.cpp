/*
 * Decodes Ogg Vorbis sound from memory. The compressed file comes from the library's source as one
 * string, which `Bytes` offers to vorbisfile as if it were a file. An import opens it just long
 * enough to learn rate, channels and length. Each `Reader` opens it again with a position of its
 * own, so two readers of one clip don't disturb each other.
 */
#include "engine/audio/AudioClip.h"

#include <cstring>
#include <vorbis/vorbisfile.h>

namespace tindlewick {
namespace {

struct Bytes {
    std::string all;
    std::size_t at = 0;

    // Counts like fread: whole items, fewer near the end and 0 at it. `at` never passes the size,
    // as `seek` refuses such places, so the subtraction can't wrap around.
    static std::size_t read(void* to, std::size_t size, std::size_t count, void* from) {
        auto& bytes = *static_cast<Bytes*>(from);
        auto length = std::min(size * count, bytes.all.size() - bytes.at);
        std::memcpy(to, bytes.all.data() + bytes.at, length);
        bytes.at += length;
        return size ? length / size : 0;
    }
    // A refused seek leaves the position as it was. With 100 bytes, -10 from the end leads to 90,
    // while 101 from the start is refused.
    static int seek(void* from, ogg_int64_t offset, int whence) {
        auto& bytes = *static_cast<Bytes*>(from);
        auto start = whence == SEEK_SET   ? 0
                     : whence == SEEK_CUR ? ogg_int64_t(bytes.at)
                                          : ogg_int64_t(bytes.all.size());
        auto to = start + offset;
        if (to < 0 || to > ogg_int64_t(bytes.all.size())) return -1;
        bytes.at = std::size_t(to);
        return 0;
    }
    static long tell(void* from) { return long(static_cast<Bytes*>(from)->at); }
};

}

struct AudioClip::Reader::State {
    // vorbisfile keeps the address of this, so a State must stay where it was built.
    Bytes bytes;
    OggVorbis_File file{};
    int channels = 0;

    explicit State(const std::string& path) {
        auto all = library().source() ? library().source()->read(path) : std::nullopt;
        if (!all) throw std::runtime_error(fmt::format("there is no sound '{}'", path));
        bytes.all = std::move(*all);
        if (ov_open_callbacks(&bytes, &file, nullptr, 0, {Bytes::read, Bytes::seek, nullptr, Bytes::tell}) != 0)
            throw std::runtime_error(fmt::format("{} is no Ogg Vorbis file, or a damaged one", path));
        channels = ov_info(&file, -1)->channels;
    }
    ~State() { ov_clear(&file); }
};

AudioClip::Reader::Reader(const AudioClip& clip) {
    if (!clip._file.empty()) guarded([&] { _state = std::make_unique<State>(clip._file); });
}
AudioClip::Reader::~Reader() = default;
void AudioClip::Reader::seek(std::int64_t frame) {
    if (_state) ov_pcm_seek(&_state->file, frame);
}

std::size_t AudioClip::Reader::read(std::vector<std::int16_t>& samples, std::size_t frames, bool loop) {
    if (!_state) return 0;
    auto& state = *_state;
    // Counted in bytes, as `ov_read` does: 100 stereo frames are 200 samples and 400 bytes. One
    // call may bring far less than it has room for, hence the loop.
    std::size_t wanted = frames * std::size_t(state.channels) * 2, got = 0;
    samples.resize(wanted / 2);
    bool began = false;    // twice at the start without a sample between: there is none
    while (got < wanted) {
        int section;
        long size = ov_read(&state.file, reinterpret_cast<char*>(samples.data()) + got,
                            int(std::min(wanted - got, std::size_t(65536))), 0, 2, 1, &section);
        if (size > 0) got += std::size_t(size), began = false;
        else if (size < 0) continue;    // a hole in the file
        else if (!loop || std::exchange(began, true) || ov_pcm_seek(&state.file, 0) != 0) break;
    }
    samples.resize(got / 2);
    return samples.size() / std::size_t(state.channels);
}

// At a rate of 1000 a frame is a millisecond: 0.5 seconds become 500 frames. `_file` stays empty,
// so a Reader finds nothing to read.
Pin<AudioClip> AudioClip::silence(std::string name, float seconds) {
    auto clip = Create<AudioClip>();
    clip->_name = std::move(name);
    clip->_rate = 1000;
    clip->_channels = 1;
    clip->_frames = std::lround(seconds * 1000);
    return clip;
}

// The name is set before anything can throw, the other fields only after all checks: a failed
// import keeps its name, but has no file and no length.
Pin<Object> importAudioClip(const std::string& path) {
    auto clip = Create<AudioClip>();
    clip->_name = path.substr(path.rfind('/') + 1);
    guarded([&] {
        const auto file = path + ".ogg";
        AudioClip::Reader::State ogg(file);
        auto* info = ov_info(&ogg.file, -1);
        const auto frames = ov_pcm_total(&ogg.file, -1);
        if (frames <= 0 || info->channels > 2)
            throw std::runtime_error(fmt::format("{} holds no sound in one or two channels", file));
        clip->_file = file;
        clip->_rate = int(info->rate);
        clip->_channels = info->channels;
        clip->_frames = frames;
    });
    return clip;
}
IMPORTED_ASSET(AudioClip, importAudioClip)

}
