/*
 * Checks when Backlog says an added response will be over, counted from now.
 */
#include "server/rooms/Pace.h"

#include "rules/HitBuilder.h"

#include <gtest/gtest.h>

namespace tindlewick::server {

TEST(Backlog, HeroesAreSeenAtOnceButEachDoesOneThingAfterTheOther) {
    Random random(3);
    const auto knight = Guid::random(random), mage = Guid::random(random), foe = Guid::random(random);
    auto walk = [](Guid mover) { return rules::Response{wire::MovePawnResponse{.mover = mover}}; };
    auto blow = [&](Guid attacker) {
        return rules::Response{
            gameplay::AttackBuilder::From(attacker).Hit(foe, wire::TargetType::Pawn).Return().Build(3, true)};
    };
    Backlog backlog;
    EXPECT_FLOAT_EQ(backlog.add(walk(knight), 2), 2);
    EXPECT_FLOAT_EQ(backlog.add(walk(mage), 1), 1) << "beside him";
    EXPECT_FLOAT_EQ(backlog.add(blow(knight), 1.5f), 3.5f) << "when he has arrived";
    // The mage is free at 1, but the foe is busy with the knight's blow until 3.5, so 3.5 + 1.5 =
    // 5.
    EXPECT_FLOAT_EQ(backlog.add(blow(mage), 1.5f), 5) << "at the same one";
    backlog.pass(4);
    // The knight was done at 3.5 and 4 have passed, so nothing is left to wait for.
    EXPECT_FLOAT_EQ(backlog.add(walk(knight), 1), 1);
}

}
