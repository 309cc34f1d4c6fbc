/*
 * Steps an application by hand and watches figures walk from square to square through Movable,
 * measuring planted feet, distance from the path, duration and the place where they stop. SetUp
 * builds a fresh figure from the asset folder, named by the test parameter, so the WalkTest cases
 * run once per name in the list at the end. Move returns a handle that reports when the walk is
 * finished, and time passes only through step. The Corners test needs no figure and checks how a
 * path is reduced to its turning points.
 */
#include "game/Board/Entities/Animations/ApplyRootMotion.h"
#include "game/Board/Entities/Animations/Movable.h"

#include <gtest/gtest.h>

namespace tindlewick::animations {

struct WalkTest : testing::TestWithParam<const char*> {
    Application application;
    SceneObject* pawn = nullptr;
    void SetUp() override {
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        pawn = Instantiate(library().get(std::string("Figures/") + GetParam()));
    }
};

// What an eye would notice first: a foot that slides while it stands.
TEST_P(WalkTest, FeetStandWhileTheFigureWalksRoundItsCorners) {
    auto& animator = *pawn->find<Animator>();
    auto& movable = *pawn->find<Movable>();
    application.step(1 / 60.);
    auto walk = movable.Move({{0, 0, 1}, {0, 0, 2}, {0, 0, 3}, {1, 0, 3}, {2, 0, 3}});
    int feet[] = {animator.skeleton().joint("foot.L"), animator.skeleton().joint("foot.R")};
    vec3 before[2];
    // Inverting the joint's unbind matrix gives its rest pose, whose fourth column is the
    // position. The left foot's height there serves as ground level for both feet.
    float sole = glm::inverse(animator.skeleton().joints[std::size_t(feet[0])].unbind)[3].y;
    float slid = 0, strayed = 0, arrived = 0;
    // 600 frames are ten seconds, so a walk that doesn't end fails the test instead of hanging it.
    for (int frame = 0; frame < 600 && !walk.IsFinished(); ++frame) {
        application.step(1 / 60.);
        for (int i = 0; i < 2; ++i) {
            vec3 foot(animator.joints()[std::size_t(feet[i])][3]);
            float way = glm::distance(vec2(foot.x, foot.z), vec2(before[i].x, before[i].z));
            // A foot counts as standing only if it was low in the previous frame too; otherwise
            // the last bit of a swing would be taken for sliding.
            bool planted = foot.y < sole + 0.01f && before[i].y < sole + 0.01f;
            // Frame 0 has no earlier position to compare with.
            if (frame && planted) slid = std::max(slid, way);
            before[i] = foot;
        }
        auto at = pawn->transform().position();
        // The path runs along x = 0 and then along z = 3, so the nearer of these lines counts: at
        // (0.2, 0, 2.5) the figure has strayed by min(0.2, 0.5) = 0.2.
        strayed = std::max(strayed, std::min(std::abs(at.x), std::abs(at.z - 3)));
        arrived = float(frame) / 60;
    }
    EXPECT_TRUE(walk.IsFinished());
    EXPECT_LT(glm::distance(pawn->transform().position(), {2, 0, 3}), 0.05f);
    EXPECT_LT(slid, 0.02f);
    EXPECT_LT(strayed, 0.3f);
    EXPECT_LT(arrived, 5);
}

TEST_P(WalkTest, ASlowMachineTakesNoLongerAndStridesPastNoSquare) {
    application.step(1 / 60.);
    auto& movable = *pawn->find<Movable>();
    float z = 0;
    // Frame lengths alternate, beginning with the even one: the third pair steps 0.2, 0.016, 0.2
    // and so on. Each case starts where the last one ended, hence z grows by 3.
    for (auto [odd, even] : {std::pair(0.1, 0.1), {0.5, 0.5}, {0.016, 0.2}, {0.3, 0.002}}) {
        z += 3;
        auto walk = movable.Move({{0, 0, z - 2}, {0, 0, z - 1}, {0, 0, z}});
        float furthest = 0;
        double seconds = 0;
        for (int frame = 0; seconds < 5 && !walk.IsFinished(); ++frame) {
            double step = frame % 2 ? odd : even;
            application.step(step);
            seconds += step;
            furthest = std::max(furthest, pawn->transform().position().z);
        }
        EXPECT_LT(seconds, 3.5) << odd << " " << even;
        EXPECT_LT(furthest, z + 0.1f) << odd << " " << even;
        // One more second shows whether the figure drifts on after its walk has ended.
        for (int i = 0; i < 10; ++i) application.step(0.1);
        EXPECT_NEAR(pawn->transform().position().z, z, 0.05f) << odd << " " << even;
    }
}

// The agent stops within 0.06 of the goal.
TEST_P(WalkTest, WhoHaltsJustBeforeHisSquareTakesTheLastStep) {
    auto& movable = *pawn->find<Movable>();
    application.step(0.05);
    for (double frame : {0.05, 0.1, 1 / 60.})
        for (float left : {0.0601f, 0.065f, 0.08f}) {
            pawn->transform().setPosition({0, 0, -left});
            for (int i = 0; i < 40; ++i) application.step(0.05);
            auto walk = movable.Move({{0, 0, 0}});
            double seconds = 0;
            for (; seconds < 5 && !walk.IsFinished(); seconds += frame) application.step(frame);
            EXPECT_LT(seconds, 2) << frame << " " << left;
        }
}

// On a busy machine the next walk may be told before the last one has been seen.
TEST_P(WalkTest, WhoIsSentElsewhereOnTheWayStaysThere) {
    auto& movable = *pawn->find<Movable>();
    application.step(0.05);
    auto first = movable.Move({{0, 0, 1}});
    for (int i = 0; i < 4; ++i) application.step(0.05);
    // Sent 0.2 seconds after the first walk, this one replaces it, yet the first handle must
    // finish as well, or whoever waits for it would be stuck.
    auto second = movable.Move({{0, 0, 1}, {0, 0, 2}});
    for (int i = 0; i < 100; ++i) application.step(0.05);
    EXPECT_TRUE(first.IsFinished() && second.IsFinished());
    EXPECT_NEAR(pawn->transform().position().z, 2, 0.05f);
}

TEST_P(WalkTest, AWalkThatLeadsNowhereEndsOnItsLastSquare) {
    auto& movable = *pawn->find<Movable>();
    application.step(0.02);
    // At this speed five units would take 500 seconds, so the walk can end only by being cut
    // short: it still runs after 19.9 seconds and is over by 20.2.
    pawn->find<NavAgent>()->speed = 0.01f;
    std::string told;
    movable.OnStartedMoving.add(&movable, [&] {
        told += "started ";
        throw std::runtime_error("a listener's failure stops no walk");
    });
    movable.OnStoppedMoving.add(&movable, [&] { told += "stopped "; });
    movable.Move(std::vector<vec3>{}).forget();
    EXPECT_EQ(told, "");
    auto walk = movable.Move({{0, 0, 5}});
    for (int i = 0; i < 199; ++i) application.step(0.1);
    EXPECT_TRUE(movable.IsMoving());
    for (int i = 0; i < 3; ++i) application.step(0.1);
    EXPECT_TRUE(walk.IsFinished());
    EXPECT_EQ(told, "started stopped ");
    // Exact equality, since the figure is put on the square rather than walked there.
    EXPECT_EQ(pawn->transform().position(), vec3(0, 0, 5));
    for (int i = 0; i < 30; ++i) application.step(0.1);
    EXPECT_EQ(pawn->transform().position(), vec3(0, 0, 5));
}

TEST(Corners, AreWhereAPathTurns) {
    Application application;
    auto& movable = newObject("Pawn")->add<Movable>();
    // The pawn stands at the origin, and its first step counts as a direction. In the third case
    // (0,0,0) to (1,0,1) is as diagonal as the step to (2,0,2), so (1,0,1) is no corner.
    struct {
        std::vector<vec3> path, corners;
    } cases[] = {
        {{{0, 0, 1}, {0, 0, 2}, {0, 0, 3}}, {{0, 0, 3}}},
        {{{0, 0, 1}, {1, 0, 1}, {2, 0, 1}}, {{0, 0, 1}, {2, 0, 1}}},
        {{{1, 0, 1}, {2, 0, 2}, {3, 0, 2}}, {{2, 0, 2}, {3, 0, 2}}},
        {{{0, 0, 0}, {0, 0, 1}}, {{0, 0, 0}, {0, 0, 1}}},    // a step onto one's own place has a direction of its own
    };
    for (auto& one : cases) EXPECT_EQ(movable.PathToTargets(one.path), one.corners);
}

INSTANTIATE_TEST_SUITE_P(All, WalkTest, testing::Values("Knight", "Archer", "Mage", "Cleric", "Ruvor", "Zevid"));

}
