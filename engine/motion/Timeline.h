#pragma once

#include "engine/scene/Library.h"

namespace tindlewick {

/// A scene that plays by itself: objects on their ways, and signals that call operations.
class Timeline : public DataAsset {
public:
    struct Signal {
        float at = 0;
        std::string call;    ///< an operation of a component beside the director
        FIELDS(at, call)
    };
    struct Key {
        float at = 0;
        vec3 position{0}, rotation{0};    ///< below its parent; degrees
        FIELDS(at, position, rotation)
    };
    struct Track {
        std::string object;    ///< a path below the director; "": its own object
        std::vector<Key> keys;
        FIELDS(object, keys)
    };
    float duration = 0;
    std::vector<Signal> signals;
    std::vector<Track> tracks;
    FIELDS(duration, signals, tracks)
};

/// Plays a timeline. Its end and a stop both raise OnStopped, once.
class TimelineDirector : public Component {
public:
    Asset<Timeline> timeline;
    void Play();    ///< from `time`
    void Stop();
    void Rewind() { setTime(0); }
    float time() const { return _time; }
    void setTime(float seconds);
    bool isPlaying() const { return _isPlaying; }
    Event<> OnStopped;

private:
    void Update() override;
    void show();
    void call(std::string_view operation);
    FIELDS(timeline, OnStopped)
    OPERATIONS(Play, Stop, Rewind)
    float _time = 0;
    bool _isPlaying = false;
};

}
