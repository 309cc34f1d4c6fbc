#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

namespace tindlewick {

using UtcTime = std::chrono::sys_time<std::chrono::milliseconds>;
using LocalTime = std::chrono::local_time<std::chrono::milliseconds>;

/// A moment as records tell it: ISO 8601, "2026-12-31T14:30:00Z". Fractions and offsets are understood.
struct DateTime {
    UtcTime time{};
    static bool parse(std::string_view text, DateTime& moment);
    void print(std::string& out) const;
    friend auto operator<=>(const DateTime&, const DateTime&) = default;
};

/// What time it is outside the game. Game time itself only moves with Application::step.
class Clock {
public:
    virtual ~Clock() = default;
    virtual double steadySeconds() const = 0;    ///< since the application began
    virtual UtcTime utcNow() const = 0;
    virtual LocalTime localNow() const = 0;
    virtual void advance(double /*seconds*/) {}    ///< with every step
};

class SystemClock : public Clock {
public:
    double steadySeconds() const override;
    UtcTime utcNow() const override;
    LocalTime localNow() const override;

private:
    std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
};

/// Moves with the steps and by hand: for tests, pictures and simulations.
class SteppedClock : public Clock {
public:
    explicit SteppedClock(UtcTime start = UtcTime{std::chrono::milliseconds{1'800'000'000'000}}, int offsetMinutes = 0)
        : _start(start), _offset(offsetMinutes) {}
    double steadySeconds() const override { return _seconds; }
    UtcTime utcNow() const override { return _start + std::chrono::milliseconds(std::int64_t(_seconds * 1000)); }
    LocalTime localNow() const override { return LocalTime{utcNow().time_since_epoch() + _offset}; }
    void advance(double seconds) override { _seconds += seconds; }

private:
    UtcTime _start;
    std::chrono::minutes _offset;
    double _seconds = 0;
};

}
