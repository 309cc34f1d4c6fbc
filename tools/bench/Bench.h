#pragma once

#include "engine/scene/Scenes.h"

#include <chrono>
#include <ctime>

namespace tindlewick::bench {

/// One line of ./bench: a ratio against plain code in the same run, and what it may be at most.
///
///     BENCH("an event with 10 handlers", 1.3) { return ratio([&] { event(1); }, [&] { for (auto& f : functions) f(1);
///     }); }
struct Bench {
    Bench(std::string_view name, double most, double (*run)());
};
#define BENCH(name, most)                                                                                              \
    static double TW_CAT(bench_, __LINE__)();                                                                          \
    static const ::tindlewick::bench::Bench TW_CAT(benchEntry_, __LINE__)(name, most, TW_CAT(bench_, __LINE__));       \
    static double TW_CAT(bench_, __LINE__)()

extern std::size_t allocations;                 ///< of the whole program, so far
extern std::vector<std::size_t>* blockSizes;    ///< where the size of each is written down, for a while
void openAssets();                              ///< the current application reads them

/// For whatever else has to answer: what never comes is told by its name.
template <class F, class G> void waitFor(std::string_view what, F isDone, G goOn) {
    const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (!isDone()) {
        goOn();
        if (std::chrono::steady_clock::now() > limit) throw std::runtime_error(fmt::format("waited for {}", what));
    }
}

/// The time that this thread, or the whole process, had a processor for itself: others use the machine too.
template <clockid_t whose = CLOCK_THREAD_CPUTIME_ID> struct WorkClock {
    using duration = std::chrono::nanoseconds;
    using rep = duration::rep;
    using period = duration::period;
    using time_point = std::chrono::time_point<WorkClock>;
    static time_point now() {
        timespec worked;
        clock_gettime(whose, &worked);
        return time_point(std::chrono::seconds(worked.tv_sec) + duration(worked.tv_nsec));
    }
};

/// Seconds of one call, the best of many. What tidies up behind it isn't counted.
template <class Clock = WorkClock<>, class F, class G = void (*)()>
double measure(F&& work, G&& tidy = [] {}, std::chrono::milliseconds time = std::chrono::milliseconds(400)) {
    double best = 1e9;
    const auto end = Clock::now() + time;
    do {
        const auto start = Clock::now();
        work();
        best = std::min(best, std::chrono::duration<double>(Clock::now() - start).count());
        tidy();
    } while (Clock::now() < end);
    return best;
}
/// By turns, so that both meet the same neighbours on the processor.
template <class Clock = WorkClock<>, class F, class G, class T = void (*)()>
double ratio(F&& work, G&& plain, T&& tidy = [] {}) {
    double first = 1e9, against = 1e9;
    for (int turn = 0; turn < 60; ++turn) {
        first = std::min(first, measure<Clock>(work, tidy, std::chrono::milliseconds(15)));
        against = std::min(against, measure<Clock>(plain, tidy, std::chrono::milliseconds(15)));
    }
    return first / against;
}
/// For works of some microseconds, to which the system counts the time of a thread too roughly: the quickest of
/// thousands was not disturbed.
using WallClock = std::chrono::steady_clock;

}
