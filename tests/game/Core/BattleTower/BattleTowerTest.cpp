/*
 * Computes the crystals a battle tower has produced from a saved amount, a daily rate, a limit and
 * two start times. Times are given as spans before a fixed moment, so results don't depend on the
 * real clock.
 */
#include "game/Core/BattleTower/BattleTowerSubsystem.h"

#include <gtest/gtest.h>

namespace tindlewick::battletower {

using namespace std::chrono_literals;

TEST(BattleTower, CrystalsGrowUpToTheirLimitAndWhatWasSavedStays) {
    const UtcTime now{1'800'000'000'000ms};
    auto before = [&](std::chrono::milliseconds span) { return (now - span).time_since_epoch().count(); };
    struct Case {
        const char* what;
        float saved;
        std::int64_t earnStart, rewardStart;
        int produced;
    };
    // A rate of 24 a day is one an hour: 10 + 12 = 22. The later of the two starts counts, so 6 h
    // give 16, and a start still ahead adds nothing.
    const Case cases[] = {{"half a day", 10, before(12h), 0, 22},
                          {"more than there is room for", 10, before(72h), 0, 50},
                          {"saved above the limit", 60, before(12h), 0, 60},
                          {"rewards began later", 10, before(72h), before(6h), 16},
                          {"not begun", 10, before(-1h), 0, 10}};
    for (auto& it : cases) {
        wire::GetBattleTowerProfileResponse profile;
        profile.earnRatePerDay = 24, profile.earnLimit = 50;
        profile.earnStart = it.earnStart, profile.savedEarnings = it.saved;
        EXPECT_EQ(BattleTowerSubsystem::CalculateProducedRewards(profile, it.rewardStart, now), it.produced) << it.what;
    }
}

}
