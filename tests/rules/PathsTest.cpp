/*
 * Checks the three ways of measuring walks on a board against known routes and against each other.
 * AStar gives the steps to one square, DistanceField the distances from one square to all, and
 * Pathfinder sorts out which wishes lie within reach.
 */
#include "rules/Paths.h"

#include "engine/base/Application.h"

#include <gmock/gmock.h>

using namespace tindlewick;
using namespace tindlewick::board;

namespace {
using Squares = std::vector<BoardCoordinates>;
constexpr BoardCoordinates size{15, 13};

TEST(Paths, TakeTheShortestWay) {
    // The steps leave out the start and include the target.
    EXPECT_EQ(AStar::Find(size, {}, {1, 0}, {1, 3}).steps, (Squares{{1, 1}, {1, 2}, {1, 3}}));
    EXPECT_TRUE(AStar::Find(size, {}, {1, 0}, {1, 0}).steps.empty());

    Squares wall{{1, 1}, {2, 1}, {3, 1}};
    auto around = AStar::Find(size, wall, {2, 0}, {2, 2});
    // Two up, two across and two down; the way round the lower end is just as long.
    EXPECT_EQ(around.steps.size(), 6u);
    EXPECT_EQ(around.destination(), (BoardCoordinates{2, 2}));
    EXPECT_TRUE(AStar::Find(size, wall, {2, 0}, {2, 1}).steps.empty()) << "into the wall";
    EXPECT_TRUE(AStar::Find(size, {}, {2, 0}, {40, -3}).steps.empty());
}

// The arrows on the board, the pawn's walk and the tutorial count on the same one of several.
TEST(Paths, OfEquallyShortWaysAlwaysTakeTheSame) {
    // The columns are walked first, then the rows.
    EXPECT_EQ(AStar::Find(size, {}, {5, 5}, {7, 7}).steps, (Squares{{5, 6}, {5, 7}, {6, 7}, {7, 7}}));
}

TEST(DistanceField, AgreesWithThePathsForEverySquare) {
    // The fixed seed gives the same obstacles on each run, so a failure can be repeated.
    Random random(3);
    Squares blocked;
    for (int i = 0; i < 60; ++i) blocked.push_back({random.range(0, 15), random.range(0, 13)});
    DistanceField field(size, blocked, {7, 6});
    for (int row = 0; row < 15; ++row)
        for (int column = 0; column < 13; ++column) {
            BoardCoordinates c{row, column};
            auto path = AStar::Find(size, blocked, {7, 6}, c);
            // A negative count is raised to 0 to match the empty path of a square that cannot be
            // reached.
            ASSERT_EQ(std::max(0, field.steps(c)), int(path.steps.size())) << c.ToString();
            ASSERT_EQ(field.pathTo(c).steps.size(), path.steps.size()) << c.ToString();
        }
}

TEST(Pathfinder, FindsWhatLiesWithinReach) {
    Application application;
    Entered entered(&application);
    Squares wall{{2, 2}};
    // The square {2, 3} takes exactly 4 steps around the wall and {2, 4} would take 5. The start
    // and the wall drop out too, and the rest keep the order asked for. The search runs as a task,
    // so the application is stepped until it has finished.
    auto found = Pathfinder::FindValidDestinations(size, wall, {2, 1}, {{2, 4}, {2, 1}, {2, 2}, {4, 1}, {2, 3}}, 4);
    while (!found.IsFinished()) application.step(0);
    EXPECT_EQ(found.Result(), (Squares{{4, 1}, {2, 3}}));
}

}
