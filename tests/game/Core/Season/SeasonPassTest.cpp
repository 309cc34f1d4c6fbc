/*
 * Checks which level of a season pass is current, unlockable and claimable as experience grows,
 * and how claims are recorded for the free and the premium slots.
 */
#include "game/Core/Season/SeasonPass.h"

#include <gtest/gtest.h>

namespace tindlewick::seasons {
namespace {

SeasonPassLevel level(int number, int xp) {
    SeasonPassLevel level;
    level.level = level.freeSlot.level = level.premiumSlot.level = number;
    level.xp = xp;
    level.premiumSlot.premium = true;
    level.freeSlot.type = level.premiumSlot.type = wire::RewardType::Runestones;
    return level;
}

TEST(SeasonPass, ALevelIsReachedWithItsExperience) {
    struct Case {
        int xp, current, unlockable, claimable;    // 0: none
        bool isCompleted;
    };
    // The xp of a level is a total, reached at equality: 200 passes levels 1 and 2, so 3 is
    // current, while 1 remains claimable as the first with an unclaimed reward. At 300 the current
    // level stays 3, the last.
    const Case cases[] = {{0, 1, 1, 0, false}, {150, 2, 2, 1, false}, {200, 3, 3, 1, false}, {300, 3, 3, 1, true}};
    for (auto& it : cases) {
        SCOPED_TRACE(it.xp);
        SeasonPass pass{{level(1, 100), level(2, 200), level(3, 300)}};
        pass.AddXP(it.xp);
        EXPECT_EQ(pass.GetCurrentLevel()->level, it.current);
        EXPECT_EQ(pass.GetUnlockableLevel(), it.unlockable);
        EXPECT_EQ(pass.GetClaimableLevel() ? pass.GetClaimableLevel()->level : 0, it.claimable);
        EXPECT_EQ(pass.Completed(), it.isCompleted);
    }
    EXPECT_EQ(SeasonPass{}.GetUnlockableLevel(), -1);
    EXPECT_FALSE(SeasonPass{}.GetCurrentLevel());
}

TEST(SeasonPass, WhoHasBoughtItClaimsThoseRewardsFirst) {
    SeasonPass pass{{level(1, 100), level(2, 200), level(3, 300)}};
    pass.levels[1].freeSlot.type = wire::RewardType::None;
    pass.AddXP(200);
    pass.ClaimSlotReward(pass.levels[0].freeSlot);
    EXPECT_FALSE(pass.HasUnclaimedRewards()) << "an empty place is no reward";

    pass.premium = true;
    auto copy = pass;
    // The slot comes from a copy, so the claim finds the pass's own slot by what it says and not
    // by its address. Further experience leaves it claimed, and a level the pass lacks throws.
    pass.ClaimSlotReward(copy.levels[0].premiumSlot);
    EXPECT_EQ(pass.GetClaimableLevel()->level, 2);
    pass.AddXP(1);
    EXPECT_EQ(pass.levels[0].premiumSlot.state, SlotState::Claimed);
    EXPECT_THROW(pass.ClaimSlotReward(level(9, 0).freeSlot), std::out_of_range);
}

}
}
