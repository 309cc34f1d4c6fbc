/*
 * Checks how numbers, dates, percentages and token amounts are written for different cultures, and
 * how numbers are scaled and rounded. The main cases are tables of input and expected text, so a
 * new culture or pattern is one more row. Formatted numbers round halves away from zero, while
 * token amounts are cut, so that nobody is shown more than there is.
 */
#include "Flows.h"

#include "engine/base/Numbers.h"
#include "engine/base/Percent.h"

namespace tindlewick {

TEST(Culture, WritesNumbersAsPeopleThereDo) {
    struct Case {
        // The value is text, so that the Decimal holds it exactly. 2.675 as a double lies just
        // below the half and would round to 2.67.
        const char *culture, *pattern, *value, *text;
    };
    // Rounding may open a new group, as 999.5 does, and -0.004 loses its sign once it rounds to 0.
    // Hindi groups by three digits and then by two. French uses a narrow no-break space, and the
    // escape takes just four digits, so 345 is text.
    for (auto [name, pattern, value, text] : std::initializer_list<Case>{
             {"en-US", "N0", "1234567", "1,234,567"},
             {"en-US", "N0", "999.5", "1,000"},
             {"en-US", "N2", "-1234.5", "-1,234.50"},
             {"en-US", "N2", "2.675", "2.68"},
             {"en-US", "0.##", "1234.5", "1234.5"},
             {"en-US", "0.##", "0.004", "0"},
             {"en-US", "0.##", "-0.004", "0"},
             {"en-US", "C", "1234.5", "$1,234.50"},
             {"de-DE", "N2", "1234567.891", "1.234.567,89"},
             {"de-DE", "0.##", "0.25", "0,25"},
             {"hi-IN", "N0", "12345678", "1,23,45,678"},
             {"fr-FR", "N0", "12345", "12\u202f345"},
         }) {
        Decimal number;
        ASSERT_TRUE(Decimal::parse(value, number));
        EXPECT_EQ(Culture::of(name)->format(number, pattern), text) << name << " " << pattern;
    }
    EXPECT_EQ(Culture::of("en-US")->format(0.1f, "0.##"), "0.1");
    // Too large for a 64-bit integer, and still written digit by digit.
    EXPECT_EQ(Culture::of("en-US")->format(1e20, "N0"), "100,000,000,000,000,000,000");
    EXPECT_EQ(Culture::of("en-US")->shortDate(LocalTime(std::chrono::days(20818))), "12/31/2026");
    EXPECT_EQ(Culture::of("de-DE")->shortDate(LocalTime(std::chrono::days(20818))), "31.12.2026");
    EXPECT_EQ(Culture::of("en-US")->date(LocalTime(std::chrono::days(20818))), "Dec 31, 2026");
    EXPECT_EQ(Culture::of("de-DE")->date(LocalTime(std::chrono::days(20818))), "31. Dez. 2026");
    EXPECT_EQ(percent("62", *Culture::of("en-US")), "62%");
    EXPECT_EQ(percent("2,5", *Culture::of("de-DE")), "2,5\u00a0%");
    EXPECT_EQ(percent("62", Culture::technical()), "62%");
}

TEST(Culture, TokensAreCutAndNeverRounded) {
    struct Case {
        std::int64_t value;
        int places, shown;
        const char *english, *german;
    };
    // The value counts smallest units, and places says how many digits lie behind the point:
    // 123456789 with 6 places is 123.456789, shown as 123.45 where rounding would give 123.46.
    for (auto [value, places, shown, english, german] : std::initializer_list<Case>{
             {1234567000000, 6, 2, "1,234,567.00", "1.234.567,00"},
             {123456789, 6, 2, "123.45", "123,45"},
             {50000, 6, 2, "0.05", "0,05"},
             {5, 6, 2, "0.00", "0,00"},
             {123456789, 6, 0, "123", "123"},
             {1500, 0, 0, "1,500", "1.500"},
         }) {
        EXPECT_EQ(ToFixed(value, places, shown, *Culture::of("en-US")), english);
        EXPECT_EQ(ToFixed(value, places, shown, *Culture::of("de-DE")), german);
    }
    EXPECT_EQ(ToFixed(1234567890, 6, 2, Culture::technical()), "1234.56");
    // More digits cannot be shown than the value has places.
    EXPECT_THROW(ToFixed(1, 2, 3, Culture::technical()), std::out_of_range);
}

TEST(Numbers, AreScaledAndRoundedUp) {
    EXPECT_EQ(MultiplyFloat(1000, 0.5f), 500);
    EXPECT_EQ(MultiplyFloat(7, 0.333f), 2);
    EXPECT_EQ(DivideToFloat(1, 3), 0.33333f);
    EXPECT_THROW(DivideToFloat(1, 0), std::domain_error);
    // Up means towards the greater number also below zero: -7 becomes -5, not -10. Multiples stay
    // as they are.
    for (auto [value, next] : std::initializer_list<std::pair<int, int>>{{7, 10}, {10, 10}, {0, 0}, {-7, -5}})
        EXPECT_EQ(RoundToNearestMultiplier(value, 5), next);
    EXPECT_EQ(RoundToNearestMultiplier(Decimal::of(12.01), 5), 15);
    // 7.2 lies nearer to 5, but this one goes up as well.
    EXPECT_EQ(RoundToNearestMultiple(7.2f, 5), 10);
    EXPECT_EQ(ToMilliseconds(1.5f), 1500);
    EXPECT_EQ(ToMilliseconds(-0.0015f), -2);
    EXPECT_FALSE(HasFraction(2));
    EXPECT_TRUE(HasFraction(-0.5f));
}

}
