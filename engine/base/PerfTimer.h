#pragma once

#include "engine/base/Log.h"

namespace tindlewick {

/// Measures from its making to its end, and tells it once: auto timer = PerfTimer::WithLog("Loading assets took");
/// One in a flow that is thrown away tells nothing.
class PerfTimer {
public:
    using Callback = std::function<void(std::int64_t elapsedMilliseconds)>;
    static PerfTimer WithLog(std::string prefix, LogLevel level = LogLevel::Log);
    static PerfTimer WithCallback(Callback callback) { return PerfTimer(std::move(callback)); }
    PerfTimer(PerfTimer&& other) noexcept : _start(other._start), _callback(std::exchange(other._callback, nullptr)) {}
    ~PerfTimer() { Dispose(); }
    void Dispose();

private:
    explicit PerfTimer(Callback callback);
    double _start;
    Callback _callback;
};

}
