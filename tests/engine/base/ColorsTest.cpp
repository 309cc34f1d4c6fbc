/*
 * Checks colour arithmetic, the reading and writing of hex colours, and a matrix that is reckoned
 * cell by cell and drawn as a heat map through a gradient.
 */
#include "engine/base/Colors.h"
#include "engine/base/Matrix.h"

#include <gtest/gtest.h>

namespace tindlewick {

TEST(Colors, AreMadeFromOthers) {
    EXPECT_EQ(Darker({1, 0.5f, 0, 0.3f}, 0.5f), (Color{0.5f, 0.25f, 0, 1}));
    // An amount above 1 ends at black and one below 0 changes nothing. The result is opaque
    // whatever alpha came in.
    EXPECT_EQ(Darker({1, 0.5f, 0, 0.3f}, 2), (Color{0, 0, 0, 1}));
    EXPECT_EQ(Darker({1, 0.5f, 0, 1}, -1), (Color{1, 0.5f, 0, 1}));
    EXPECT_FLOAT_EQ(Brighten({0.8f, 0.8f, 0.8f, 0.5f}, 0.5f).g, 1.2f);
    EXPECT_FLOAT_EQ(Desaturate({1, 0, 0, 0.4f}, 1).b, 0.299f);
    EXPECT_EQ(Desaturate({1, 0, 0, 0.4f}, 1).a, 0.4f);
    // 0.5 * 255 is 127.5 and is rounded to 128, which is 80 in hex.
    EXPECT_EQ(ToHexRGB({1, 0.5f, 0, 1}), "#FF8000");
    EXPECT_EQ(ToHexRGBA({0, 0, 2, 0}), "#0000FF00");
    EXPECT_EQ(colorFrom("#FF0000", 0.5f), (Color{1, 0, 0, 0.5f}));
    EXPECT_EQ(colorFrom("reddish", 0.5f), (Color{0, 0, 0, 0.5f}));
}

TEST(Matrix, IsReckonedCellByCell) {
    Matrix a(2, 2), b(3, 1);
    a(0, 0) = 1, a(0, 1) = 2, a(1, 0) = -4, b(0, 0) = 3, b(1, 0) = 5;
    // Sizes may differ, and the sum covers what both have: 2x2 and 3x1 give 2x1.
    auto sum = a + b;
    EXPECT_EQ(sum.Rows, 2);
    EXPECT_EQ(sum.Columns, 1);
    EXPECT_EQ(sum(1, 0), 1);
    EXPECT_EQ((a * b)(0, 0), 3);
    EXPECT_EQ(a.Min(), -4);
    EXPECT_EQ(a.Max(), 2);
    EXPECT_EQ(Matrix(0, 4).Max(), std::numeric_limits<float>::lowest());
    EXPECT_THROW(a(2, 0), std::out_of_range);
    EXPECT_EQ(a - Matrix(2, 2), a);
    EXPECT_FALSE(a == b);
}

TEST(Matrix, ShowsItsExtremesInTheColoursOfTheEnds) {
    Gradient gradient;
    ASSERT_TRUE(Gradient::parse("0 000000, 1 ffffff", gradient));
    Matrix heat(2, 1);
    // All cells are equal, so there is no range to divide by, and the first colour is used.
    EXPECT_EQ(heat.colors(gradient, 2, 2)[3], (Color{0, 0, 0, 1}));
    heat(1, 0) = 7;
    // Four pixels over two rows: pixels 0 and 1 show the 0, pixels 2 and 3 the 7, with no blending
    // between.
    auto pixels = heat.colors(gradient, 4, 1);
    EXPECT_EQ(pixels[1].r, 0);
    EXPECT_EQ(pixels[2].r, 1);
}

}
