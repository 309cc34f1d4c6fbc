#pragma once

#include "engine/widgets/Text.h"
#include "game/Core/Communication/CommunicationSubsystem.h"

namespace tindlewick::standing {

/// The two greatest parts of it that count: "2d 5h", "45m", "30s".
std::string DurationText(std::chrono::milliseconds duration);

/// The time that is left until a moment, by the server's clock: "2d 5h", "45m", "30s".
class Countdown : public Component {
public:
    void Init(UtcTime endDate);
    void CountdownStart() { _started = true; }
    void End() { _started = false; }
    Event<> OnCountdownEnd;

private:
    void Enabled() override;
    void Update() override;
    void OnTick();
    UtcTime GetNow() const;

    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Ref<Text> _countdownText;
    bool _autoStartOnInit = true, _serverCountdown = true, _disableOnPastEndDate = false;
    FIELDS(OnCountdownEnd, _communicationSubsystem, _countdownText, _autoStartOnInit, _serverCountdown,
           _disableOnPastEndDate)

    std::optional<UtcTime> _endDate;
    std::chrono::milliseconds _timeToReset{0};
    float _timer = 0;
    bool _started = false;
};

/// Tells when its object has been active for a while without a break.
class Timer : public Component {
public:
    Event<> OnTimerEnd;

private:
    void Enabled() override;
    void Disabled() override { ++_run; }
    int _maximumDuration = 10'000;    // milliseconds
    FIELDS(_maximumDuration, OnTimerEnd)
    int _run = 0;
};

}
