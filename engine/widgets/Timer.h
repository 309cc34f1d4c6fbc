#pragma once

#include "engine/widgets/Text.h"

namespace tindlewick {

/// A stopwatch: shows minutes and seconds, and tells whenever another interval has passed.
class Timer : public Component {
public:
    bool IsRunning() const { return _isRunning; }
    void Begin() { _isRunning = true; }
    void Stop() { _isRunning = false; }
    void Reset() { _currentTime = _interval = 0; }    ///< runs on if it ran
    void OverrideIntervalDuration(int newDuration) { _intervalSeconds = newDuration; }
    Event<> OnIntervalReached;

private:
    Task<> Start() override;
    void Update() override;

    int _intervalSeconds = 0;    // 0: every frame
    Maybe<Text> _textComponent;
    bool _beginTimerOnStart = false;
    FIELDS(OnIntervalReached, _intervalSeconds, _textComponent, _beginTimerOnStart)
    OPERATIONS(Begin, Stop, Reset)

    float _currentTime = 0, _interval = 0;
    bool _isRunning = false;
};

}
