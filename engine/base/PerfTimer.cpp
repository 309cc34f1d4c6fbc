#include "engine/base/PerfTimer.h"

#include "engine/base/Application.h"

namespace tindlewick {

PerfTimer::PerfTimer(Callback callback)
    : _start(Application::current().clock().steadySeconds()), _callback(std::move(callback)) {}

PerfTimer PerfTimer::WithLog(std::string prefix, LogLevel level) {
    return PerfTimer([prefix = std::move(prefix), level](std::int64_t elapsed) {
        if (level == LogLevel::Assert) return;
        writeLog(level, fmt::format("{} {}ms", prefix, elapsed));
    });
}

void PerfTimer::Dispose() {
    auto callback = std::exchange(_callback, nullptr);
    if (!callback || Flow::dropping) return;
    auto seconds = Application::current().clock().steadySeconds() - _start;
    guarded([&] { callback(std::int64_t(seconds * 1000)); });
}

}
