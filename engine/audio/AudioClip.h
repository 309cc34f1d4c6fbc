#pragma once

#include "engine/scene/Library.h"

namespace tindlewick {

/// What is known of a sound: "Sounds/Clips/press-1" names an Ogg Vorbis file. The file itself is read where it is
/// heard, and only music and its like stay in memory meanwhile. A damaged file is told of once and gives a clip without
/// a length.
class AudioClip : public Object {
public:
    static Pin<AudioClip> silence(std::string name, float seconds);    ///< for tests, and for what has no sound yet
    const std::string& name() const { return _name; }
    float length() const { return _rate ? float(double(_frames) / _rate) : 0; }    ///< seconds
    int rate() const { return _rate; }
    int channels() const { return _channels; }
    std::int64_t frames() const { return _frames; }

    /// Reads a clip from its start, piece by piece, over and over.
    class Reader {
    public:
        explicit Reader(const AudioClip& clip);
        ~Reader();
        void seek(std::int64_t frame);
        /// Fills with whole frames; less than asked only at the end of a clip that does not loop.
        std::size_t read(std::vector<std::int16_t>& samples, std::size_t frames, bool loop);

    private:
        friend Pin<Object> importAudioClip(const std::string& path);
        struct State;
        std::unique_ptr<State> _state;    // none: there is nothing to hear
    };

private:
    friend Pin<Object> importAudioClip(const std::string& path);
    std::string _name, _file;
    int _rate = 0, _channels = 0;
    std::int64_t _frames = 0;
};

}
