/*
 * Pins down the edge cases of the helpers for enums, lists, comparers and number ranges: empty
 * input, equal entries, values that are absent and bounds that are crossed. Most cases are plain
 * calls with a known answer. Where chance is involved, the test draws often and checks a property
 * that must hold for every draw. The two enums at the top serve the enum tests, one with plain
 * values and one with a negative number and a duplicate.
 */
#include "Flows.h"

#include "engine/base/Comparers.h"
#include "engine/base/Enums.h"
#include "engine/base/MinMax.h"

namespace tindlewick {
namespace {

ENUM(Light, std::int32_t, Red = 0, Green, Blue)
ENUM(Signed, std::int32_t, Ten = 10, Minus = -1, Zero = 0, Twenty = 20, AlsoTen = 10)

}

TEST(Enums, StepAroundTheEndAndOverTheIgnored) {
    struct Case {
        Light from;
        std::initializer_list<Light> ignored;
        Light next, previous;
    };
    using enum Light;
    // Ignored values are stepped over, and with all others ignored the step comes back to Red. It
    // also ends when Red itself is ignored. The unlisted 7 enters at the ends: Red going forward,
    // Blue going back.
    for (auto& [from, ignored, next, previous] : std::initializer_list<Case>{
             {Red, {}, Green, Blue},
             {Blue, {}, Red, Green},
             {Red, {Green}, Blue, Blue},
             {Red, {Blue, Green}, Red, Red},
             {Red, {Red, Green, Blue}, Red, Red},
             {Light(7), {}, Red, Blue},
         }) {
        EXPECT_EQ(Next(from, ignored), next);
        EXPECT_EQ(Previous(from, ignored), previous);
    }
}

TEST(Enums, AreListedAsUnsignedNumbers) {
    using enum Signed;
    // As an unsigned number -1 is the greatest, so Minus comes last here and IsMax agrees, while
    // Min and Max compare signed and give -1 and 20. The parentheses keep the commas in the braces
    // from splitting the macro's arguments.
    EXPECT_EQ(ToList<Signed>(), (std::vector{Zero, Ten, AlsoTen, Twenty, Minus}));
    EXPECT_EQ(Min<Signed>(), -1);
    EXPECT_EQ(Max<Signed>(), 20);
    EXPECT_TRUE(IsMax(Minus));
    EXPECT_TRUE(InBounds<Light>(1));
    EXPECT_FALSE(InBounds<Light>(3) || InBounds<Light>(-1));
    EXPECT_EQ(fromName<Light>("Blue"), Light::Blue);
    EXPECT_EQ(fromName<Light>("Pink"), std::nullopt);
    EXPECT_EQ(nameOf(Light::Green), "Green");
    EXPECT_EQ(*ToDictionary<Signed>().find("AlsoTen"), Ten);
    // Five names for four different numbers: the names are the keys, so AlsoTen has its own entry.
    EXPECT_EQ(ToDictionary<Signed>().size(), 5u);
    Random random;
    std::set<int> drawn;
    for (int i = 0; i < 100; ++i) drawn.insert(RandomOf<Light>(random));
    EXPECT_EQ(drawn, (std::set{0, 1})) << "never the greatest";
}

TEST(Collections, WhatFlooringTookAwayIsDistributed) {
    using Shares = std::vector<std::pair<float, float>>;
    auto distribute = [](std::vector<float> values, float total) {
        return DistributeValues(
            values, std::identity(), [](float from, float to) { return std::pair(from, to); }, total);
    };
    // The floors 2, 3 and 4 make 9, and the missing 1 goes to the greatest value, not to the
    // greatest fraction: 4.1 gets 5. The result is sorted downwards.
    EXPECT_EQ(distribute({2.6f, 3.3f, 4.1f}, 10), (Shares{{4.1f, 5}, {3.3f, 3}, {2.6f, 2}}));
    // The floors make 2 and 0.5 is missing, yet a whole unit is handed out, so the shares add up
    // to 3.
    EXPECT_EQ(distribute({1.5f, 1.5f}, 2.5f), (Shares{{1.5f, 2}, {1.5f, 1}}));
    Application application;
    std::string warning;
    application.log().setSink([&](auto& line) { warning = line.text; });
    // One unit at most goes to each element. The floors make 2, so 3 are missing for two elements:
    // a warning first, then the exception.
    EXPECT_THROW(distribute({1.5f, 1.5f}, 5), std::out_of_range);
    EXPECT_EQ(warning,
              "Invalid distribution got a total of 2 with 3 remaining to achieve a distribution of 5 but only 2 "
              "elements in array");
}

TEST(Collections, AreCutSearchedAndChanged) {
    std::vector numbers{5, 1, 4, 2};
    // With an even count the upper of the two middle values is taken: of 1, 2, 4, 5 it is 4.
    EXPECT_EQ(Median(numbers, std::identity()), 4);
    EXPECT_THROW(Median(std::vector<int>(), std::identity()), std::out_of_range);
    EXPECT_EQ(InPackagesOf(std::vector{1, 2, 3, 4, 5, 6, 7}, 3),
              (std::vector<std::vector<int>>{{1, 2, 3}, {4, 5, 6}, {7}}));
    EXPECT_EQ(InPackagesOf(std::vector{1, 2, 3, 4, 5, 6}, 3).size(), 2u);
    // A package size of 0 puts everything into one package.
    EXPECT_EQ(InPackagesOf(numbers, 0).at(0), numbers);
    EXPECT_EQ(Flatten<int>({{1, 2, 3}, {4, 5, 6}}), (std::vector{1, 2, 3, 4, 5, 6}));

    std::vector order{1, 2, 1};
    MoveElementToEnd(order, 1);
    // 9 is not in the list and must not be appended.
    MoveElementToEnd(order, 9);
    EXPECT_EQ(order, (std::vector{2, 1, 1}));
    EXPECT_EQ(PopFirst(order), 2);
    EXPECT_EQ(Pop(order) + Pop(order), 2);
    EXPECT_THROW(Pop(order), std::logic_error);

    // The sign leads the search: positive when the value lies to the right of the entry, zero when
    // it is found.
    auto distance = [](int entry, int value) { return value - entry; };
    EXPECT_EQ(BetterBinarySearch(std::vector{1, 3, 5, 7}, 5, distance), 2);
    EXPECT_EQ(BetterBinarySearch(std::vector{1, 3, 5, 7}, 4, distance), -1);
    EXPECT_EQ(BetterBinarySearch(std::vector<int>(), 4, distance), -1);
}

TEST(Collections, SortingKeepsEqualOnesInOrder) {
    Random random;
    std::vector<std::pair<int, int>> all;
    // A thousand entries on so few keys give many equal ones, and the second number keeps the
    // place where each was put in.
    for (int i = 0; i < 1000; ++i) all.push_back({random.range(0, 20), i});
    stableSort(all, [](auto& a, auto& b) { return a.first > b.first; });
    for (std::size_t i = 1; i < all.size(); ++i)
        ASSERT_TRUE(all[i - 1].first > all[i].first
                    || (all[i - 1].first == all[i].first && all[i - 1].second < all[i].second));
}

TEST(Comparers, OrderAndMatchByAFunction) {
    std::vector words{"pear", "fig", "plum", "apple"};
    // The lengths are cast before subtracting, because strlen is unsigned and 1 - 3 would wrap
    // around to a huge number.
    GenericComparer<const char*> shortest([](auto& a, auto& b) { return int(strlen(a)) - int(strlen(b)); });
    stableSort(words, shortest);
    EXPECT_EQ(JoinStr(words, " "), "fig pear plum apple");
    EXPECT_LT(shortest.Compare("a", "bcd"), 0);

    GenericEqualityComparer<int> sameTens([](int a, int b) { return a / 10 == b / 10; });
    EXPECT_TRUE(sameTens.Equals(12, 17));
    // The hash does not ask the given function: 12 and 17 are equal here and still hash apart.
    EXPECT_NE(sameTens.GetHashCode(12), sameTens.GetHashCode(17)) << "their own";

    EXPECT_EQ(Negate(bool2{true, false}), (bool2{false, true}));
    EXPECT_FALSE(XOr(bool2{true, true}) || And(bool2{true, false}));
    EXPECT_TRUE(Or(bool2{true, false}));
}

TEST(MinMax, IsOneNumberOrTwo) {
    MinMax range;
    ASSERT_TRUE(MinMax::parse("2 5", range));
    EXPECT_TRUE(range.IsWithin(5) && range.IsWithin(2) && !range.IsWithin(5.01f));
    EXPECT_EQ(range.Clamp(3, 4), MinMax(3, 4));
    ASSERT_TRUE(MinMax::parse("3", range));
    EXPECT_EQ(range, MinMax(3, 3));
    EXPECT_FALSE(MinMax::parse("3 4 5", range) || MinMax::parse("", range));
    Random random;
    // Fractions are cut, not rounded: 1.5 to 1.9 can only give 1, where rounding would give 2.
    for (int i = 0; i < 100; ++i) EXPECT_EQ(MinMax(1.5f, 1.9f).randomInt(random), 1);
}

}
