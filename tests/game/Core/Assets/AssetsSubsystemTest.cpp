/*
 * Works out from a stored amount and its start time how many units of a refilling resource there
 * are now, and how long until the next one.
 */
#include "game/Core/Assets/AssetsSubsystem.h"

#include <gtest/gtest.h>

namespace tindlewick::assets {

using namespace std::chrono_literals;

TEST(Energy, GrowsByItselfUpToItsLimit) {
    struct Case {
        float before;
        std::chrono::seconds passed;
        int now;
        std::chrono::seconds untilNext;
    };
    // At 60 s a unit, 150 s add 2 to the 3 and leave 30 s. Amounts above the limit stay, and
    // negative time adds nothing.
    constexpr Case cases[] = {{3, 150s, 5, 30s}, {3, 2h, 10, 60s}, {12, 2h, 12, 60s}, {3.5f, -10s, 3, 30s}};
    const UtcTime then{1'800'000'000'000ms};
    for (auto& it : cases) {
        SCOPED_TRACE(it.passed.count());
        auto start = then.time_since_epoch().count();
        EXPECT_EQ(AssetsSubsystem::CalculateLimitedResource(it.before, 10, start, 60'000, then + it.passed), it.now);
        EXPECT_EQ(AssetsSubsystem::CalculateRefreshTime(it.before, 10, start, 60'000, then + it.passed), it.untilNext);
    }
}

}
