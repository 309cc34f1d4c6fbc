#include "engine/base/Clock.h"

#include <ctime>

namespace tindlewick {

double SystemClock::steadySeconds() const {
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - _start).count();
}
UtcTime SystemClock::utcNow() const {
    return std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now());
}
LocalTime SystemClock::localNow() const {
    auto now = utcNow();
    auto seconds = std::chrono::system_clock::to_time_t(now);
    std::tm local{};
    localtime_r(&seconds, &local);
    return LocalTime{now.time_since_epoch() + std::chrono::seconds(local.tm_gmtoff)};
}

}
