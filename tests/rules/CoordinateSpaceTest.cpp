/*
 * Pins down the geometry behind attacks and skills from one fixed origin: which squares a space
 * lists and in what order, what an obstacle blocks, how far each reach goes and which squares an
 * aim covers. The spaces are asked directly, without a match or a board, so a square is judged by
 * its distance, its direction and the obstacles handed in.
 */
#include "rules/Reach.h"

#include <gmock/gmock.h>

using namespace tindlewick;
using namespace tindlewick::board;
using wire::PawnType, wire::SkillType;

namespace {
using Found = std::vector<BoardCoordinates>;
constexpr BoardCoordinates origin{5, 5};

TEST(CoordinateSpaces, ListTheirSquaresInTheOrderThatEffectsFollow) {
    EXPECT_EQ(AreaCoordinateSpace(1).GetCoordinates(origin),
              (Found{{4, 4}, {4, 5}, {4, 6}, {5, 4}, {5, 6}, {6, 4}, {6, 5}, {6, 6}}));
    // The order runs by offset, -4, -3, -2 and then 2, 3, 4, with the row's square before the
    // column's. Offset 1 is missing because a charge needs a run-up.
    EXPECT_EQ(ChargeSkillCoordinateSpace().GetCoordinates(origin),
              (Found{{1, 5}, {5, 1}, {2, 5}, {5, 2}, {3, 5}, {5, 3}, {7, 5}, {5, 7}, {8, 5}, {5, 8}, {9, 5}, {5, 9}}));
    // The rim of a 5 by 5 block: 25 squares less the inner 9.
    EXPECT_EQ(RingCoordinateSpace(2).GetCoordinates(origin).size(), 16u);
}

TEST(CoordinateSpaces, StopAtWhatBlocks) {
    struct Case {
        // A reference, so the spaces below have to be named locals that outlive the table.
        const CoordinateSpace& space;
        BoardCoordinates target, obstacle;
        bool valid;
    };
    const AreaCoordinateSpace area1(1), area2(2);
    const RingCoordinateSpace ring(2);
    const HighShotSkillCoordinateSpace over(2);
    const CrossCoordinateSpace cross(3);
    // The line from {5, 5} to {7, 6} crosses row 6 at column 5.5, and {6, 6} counts as in its way.
    // The ring's {3, 4} behind {4, 4} is the same case on the other side.
    for (auto& [space, target, obstacle, valid] : std::vector<Case>{
             {area1, {4, 5}, {4, 5}, false},
             {area1, {4, 4}, {4, 5}, true},     // nothing lies between a square and its neighbour
             {area2, {7, 6}, {6, 6}, false},    // before the target …
             {area2, {7, 6}, {5, 8}, true},     // … and out of the way
             {ring, {3, 5}, {4, 5}, false},
             {ring, {3, 4}, {4, 4}, false},
             {over, {3, 5}, {4, 5}, true},     // it flies over the obstacle …
             {over, {3, 5}, {3, 5}, false},    // … but not into it
             {cross, {5, 6}, {5, 7}, true},
             {cross, {5, 7}, {5, 7}, false},
             {cross, {5, 8}, {5, 7}, false},
             {chargeSpace, {5, 8}, {5, 6}, false},
         })
        EXPECT_EQ(space.IsValid(origin, target, {&obstacle, 1}), valid)
            << target.ToString() << " with an obstacle on " << obstacle.ToString();
}

TEST(CoordinateSpaces, EndAtTheirReach) {
    auto distances = [](const CoordinateSpace& space) {
        std::vector<int> valid;
        // Starting at 0 also shows that none of these spaces accepts its own origin.
        for (int i = 0; i < 7; ++i)
            if (space.IsValid(origin, {5 + i, 5})) valid.push_back(i);
        return valid;
    };
    EXPECT_THAT(distances(attackSpace(PawnType::Knight)), testing::ElementsAre(1));
    EXPECT_THAT(distances(attackSpace(PawnType::Archer)), testing::ElementsAre(2));
    EXPECT_THAT(distances(attackSpace(PawnType::Mage)), testing::ElementsAre(1, 2, 3));
    EXPECT_THAT(distances(attackSpace(PawnType::Cleric)), testing::ElementsAre(1, 2));
    EXPECT_THAT(distances(chargeSpace), testing::ElementsAre(2, 3, 4));
    // A mage reaches three squares straight ahead but not the nearest diagonal, while an archer's
    // ring includes squares off the axis.
    EXPECT_FALSE(attackSpace(PawnType::Mage).IsValid(origin, {6, 6}));
    EXPECT_TRUE(attackSpace(PawnType::Archer).IsValid(origin, {7, 6}));
    EXPECT_TRUE(healSpace(PawnType::Knight).GetCoordinates(origin).empty());
    for (auto type : {SkillType::Charge, SkillType::Fireball, SkillType::Curse})
        EXPECT_FALSE(skillSpace(type).IsValid(origin, BoardCoordinates::Invalid)) << "who asks may ask for anything";
}

TEST(CoordinateSpaces, TellWhatAnAimCovers) {
    auto slash = [](BoardCoordinates target) {
        return skillSpace(SkillType::MightySlash).GetTargetCoordinates(origin, target);
    };
    // The aim comes first, then its two neighbours on the ring of eight around the origin. For a
    // corner such as {4, 6} they lie round the bend, at {4, 5} and {5, 6}.
    EXPECT_EQ(slash({4, 5}), (Found{{4, 5}, {4, 6}, {4, 4}}));
    EXPECT_EQ(slash({5, 6}), (Found{{5, 6}, {6, 6}, {4, 6}}));
    EXPECT_EQ(slash({4, 6}), (Found{{4, 6}, {4, 5}, {5, 6}}));
    EXPECT_EQ(slash({6, 4}), (Found{{6, 4}, {5, 4}, {6, 5}}));
    EXPECT_TRUE(slash({5, 7}).empty());

    // The shot covers each square on the way, nearest first, but an aim right beside the shooter
    // covers nothing.
    EXPECT_EQ(skillSpace(SkillType::ShootThrough).GetTargetCoordinates(origin, {5, 8}),
              (Found{{5, 6}, {5, 7}, {5, 8}}));
    EXPECT_TRUE(skillSpace(SkillType::ShootThrough).GetTargetCoordinates(origin, {5, 6}).empty());
    EXPECT_EQ(skillSpace(SkillType::Frostnova).GetTargetCoordinates(origin, origin).size(), 8u);
}

TEST(ChargeSpace, EndsBeforeTheTarget) {
    // Along a row or column the charge stops one square short. A diagonal target and the origin
    // itself come back unchanged.
    for (auto [target, end] : std::vector<std::pair<BoardCoordinates, BoardCoordinates>>{
             {{2, 5}, {3, 5}}, {{5, 8}, {5, 7}}, {{7, 7}, {7, 7}}, {{5, 5}, {5, 5}}})
        EXPECT_EQ(chargeSpace.GetDestination(origin, target), end) << target.ToString();
}

}
