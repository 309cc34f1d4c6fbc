#pragma once

#include "engine/scene/Scenes.h"

#include <chrono>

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

extern std::size_t allocations;    ///< of the whole program, so far
void openAssets();                 ///< the current application reads them

/// Seconds of one call, the best of many: others use the machine too. What tidies up behind it isn't counted.
template <class F, class G = void (*)()> double measure(F&& work, G&& tidy = [] {}) {
    using Clock = std::chrono::steady_clock;
    double best = 1e9;
    const auto end = Clock::now() + std::chrono::milliseconds(400);
    do {
        const auto start = Clock::now();
        work();
        best = std::min(best, std::chrono::duration<double>(Clock::now() - start).count());
        tidy();
    } while (Clock::now() < end);
    return best;
}
template <class F, class G> double ratio(F&& work, G&& plain) {
    const double first = measure(work), against = measure(plain);
    return std::min(first, measure(work)) / std::min(against, measure(plain));
}

}
