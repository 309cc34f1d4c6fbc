/*
 * Fixes the rules of the board's coordinates: directions, neighbours, limits and what lies between
 * two squares, and also how obstacles take damage. The first index is the row and the second the
 * column, and they don't count alike: rows on the board start at 1, columns at 0. Most cases stand
 * in tables, where a new one needs only a line.
 */
#include "protocol/BoardRecords.h"

#include <gtest/gtest.h>

using namespace tindlewick;
using namespace tindlewick::board;

namespace {

// A direction needs a straight line or equal steps both ways: from 2,2 to 3,4 there is none, just
// as from a square to itself.
TEST(BoardCoordinates, TellTheDirectionByTheIndexThatChanges) {
    struct Case {
        BoardCoordinates from, to;
        Direction direction;
    } cases[] = {{{2, 2}, {2, 2}, Direction::None},
                 {{2, 2}, {2, 9}, Direction::Column},
                 {{2, 2}, {9, 2}, Direction::Row},
                 {{2, 2}, {5, 5}, Direction::Diagonal},
                 {{2, 2}, {3, 4}, Direction::None}};
    for (auto& c : cases) EXPECT_EQ(c.from.DirectionTo(c.to), c.direction) << c.to.ToString();
    // The vector has length 1 however far the target is, and a growing column points towards
    // negative x.
    EXPECT_EQ((BoardCoordinates{4, 4}.DirectionVectorTo({4, 6})), vec3(-1, 0, 0));
    EXPECT_EQ((BoardCoordinates{4, 4}.DirectionVectorTo({4, 4})), vec3(0));
}

TEST(BoardCoordinates, KnowTheirNeighbours) {
    BoardCoordinates square{0, 0};
    // The order matters, since the lists are compared one by one: first the four straight
    // neighbours, then the four diagonal ones. Squares below zero are listed too, because the size
    // of the board isn't asked here.
    std::vector<BoardCoordinates> around{{0, 1}, {0, -1}, {1, 0}, {-1, 0}, {-1, 1}, {1, 1}, {-1, -1}, {1, -1}};
    EXPECT_EQ(square.Adjacent(Adjacency::Surround), around);
    EXPECT_EQ(square.Adjacent(Adjacency::Diagonal), std::vector(around.begin() + 4, around.end()));
    EXPECT_EQ(square.Adjacent(Adjacency::Orthogonal), std::vector(around.begin(), around.begin() + 4));
    // With true, a square three steps away on the diagonal counts as well, so this call alone
    // doesn't show that two squares touch.
    EXPECT_TRUE((BoardCoordinates{4, 4}.IsAdjacent({1, 7}, true)));
    EXPECT_FALSE((BoardCoordinates{4, 4}.IsAdjacent({5, 5}, false)));
}

TEST(BoardCoordinates, AreFarApartWhateverNumbersComeFromOutside) {
    // The plain difference doesn't fit into 32 bits, and an overflow could make the far square
    // look near.
    EXPECT_GT((BoardCoordinates{5, 5}.Distance({INT32_MIN, INT32_MAX})), 1000);
}

TEST(BoardCoordinates, LeaveTheCommanderRowsOutsideTheBoard) {
    // Rows 1 to 13 and columns 0 to 12 are inside; rows 0 and 14 are the commanders'.
    BoardCoordinates size{13, 13};
    EXPECT_FALSE((BoardCoordinates{0, 6}.Within(size)));
    EXPECT_FALSE((BoardCoordinates{14, 6}.Within(size)));
    EXPECT_FALSE((BoardCoordinates{5, 13}.Within(size)));
    EXPECT_TRUE((BoardCoordinates{1, 0}.Within(size)));
    EXPECT_TRUE((BoardCoordinates{13, 12}.Within(size)));
}

// The ends themselves don't count, and the start may lie after the end. Off the straight and
// diagonal lines it is enough to lie within the rectangle of the two: 1,3 is between 1,1 and 3,6,
// while 4,3 is a row too far.
TEST(BoardCoordinates, LieBetweenTwoOthersOnlyOnAnAllowedLine) {
    struct Case {
        BoardCoordinates square, start, end;
        Alignment alignment;
        bool between;
    } cases[] = {{{1, 3}, {1, 1}, {1, 5}, Alignment::Orthogonal, true},
                 {{1, 3}, {1, 1}, {1, 5}, Alignment::Diagonal, false},
                 {{3, 1}, {5, 1}, {1, 1}, Alignment::All, true},
                 {{2, 2}, {1, 1}, {4, 4}, Alignment::Diagonal, true},
                 {{2, 3}, {1, 1}, {4, 4}, Alignment::Diagonal, false},
                 {{1, 3}, {1, 1}, {3, 6}, Alignment::NonOrthogonal, true},
                 {{3, 6}, {1, 1}, {3, 6}, Alignment::NonOrthogonal, false},
                 {{4, 3}, {1, 1}, {3, 6}, Alignment::All, false}};
    for (auto& c : cases) EXPECT_EQ(c.square.IsBetween(c.start, c.end, c.alignment), c.between) << c.square.ToString();
}

TEST(Layout, ObstaclesTakeDamageWithinTheirLimits) {
    // Has 3 hitpoints: a damage of 5 stops at 0, and a negative one can't lift them above 3.
    DestructibleObstacleBehaviour crate{3, 2};
    EXPECT_TRUE(crate.Damage(5).destroyed());
    EXPECT_EQ(crate.Damage(5).hitpoints, 0);
    EXPECT_EQ(crate.Damage(-4).hitpoints, 3);
}

}
