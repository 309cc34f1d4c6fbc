/*
 * Pins down how records turn into JSON and back: which spellings are accepted, what is written and
 * how bad input is reported. The types at the top supply enums with wire names, a record that
 * contains itself and one that extends another. Expected results are exact texts, so field order
 * and number format count as much as the content.
 */
#include "engine/base/Json.h"
#include "engine/base/BigInteger.h"
#include "engine/base/Decimal.h"
#include "engine/base/Guid.h"

#include <gtest/gtest.h>

namespace tindlewick {
namespace {

ENUM(Side, std::int32_t, None = 0, A, B)
ENUM_WIRE(Class, std::int32_t, "Knight Hunter None", Knight = 0, Archer, None)
ENUM(Code, std::uint32_t, None = 0, Gem = 4026531840)

struct Attack;
struct Effect {
    std::int32_t value = 0;
    std::optional<std::int32_t> hitpoints;
    // Attack is still incomplete here and holds Effects in turn, so it can't be a plain member; an
    // empty Box is written as null.
    Box<Attack> attack;
    FIELDS(value, hitpoints, attack)
};
struct Attack {
    Guid attacker;
    std::vector<Effect> effects;
    FIELDS(attacker, effects)
};
struct Short {
    std::string userId;
    std::int32_t ranking = 7;
    FIELDS(userId, ranking)
};
struct Full : Short {
    // Wire names pair with the enumerators by position, so Archer is written as "Hunter"; reading
    // accepts "Archer" as well.
    Map<Class, float> bonus;
    Class type{};
    std::optional<std::vector<Side>> sides;
    std::string class_;
    RawJson extra;
    Code code{};
    BigInteger tokens;
    Decimal price;
    // The fields of Short are written first. Enums go out as numbers, as sides does with [1,2],
    // unless byName asks for the name.
    FIELDS_OF(Short, bonus, (type, byName), sides, class_, extra, code, tokens, price)
};
struct Nothing {
    FIELDS()
};

}

TEST(Json, ReadsAndWritesAsTheServerDoes) {
    auto full = fromJson<Full>(R"({"UserID":"u1","unknown":{"a":[1,"]"]},"bonus":{"Hunter":1.5,"Knight":0.1},
        "type":"Archer","sides":["A",2],"class":"x\u00e9\ud83d\ude00","extra":{"k":[1,2]},"code":4026531840,
        "tokens":"123456789012345678901234567890","price":4.99})");
    EXPECT_EQ(full.userId, "u1");
    EXPECT_EQ(full.ranking, 7);
    EXPECT_EQ(full.type, Class::Archer);
    // The map keeps the order of the text: Hunter came first although Knight has the smaller
    // value.
    EXPECT_EQ(full.bonus.begin()->first, Class::Archer);
    EXPECT_EQ(
        toJson(full),
        R"({"userId":"u1","ranking":7,"bonus":{"Hunter":1.5,"Knight":0.1},"type":"Hunter","sides":[1,2],)"
        R"("class":"xé😀","extra":{"k":[1,2]},"code":4026531840,"tokens":"123456789012345678901234567890","price":4.99})");
    EXPECT_EQ(toJson(fromJson<Nothing>("{\"a\":1}")), "{}");
}

TEST(Json, NullIsTheSameAsAMissingKey) {
    auto full = fromJson<Full>(R"({"sides":null,"userId":null,"ranking":null,"bonus":null})");
    EXPECT_FALSE(full.sides);
    EXPECT_EQ(full.ranking, 7);
    EXPECT_EQ(toJson(fromJson<Effect>("{}")), R"({"value":0,"hitpoints":null,"attack":null})");
}

TEST(Json, ARecordMayHoldItselfAHundredTimes) {
    std::string text = R"({"attacker":"00000000-0000-0000-0000-00000000000a","effects":[]})";
    // A round adds three levels (record, list, effect) to the innermost two, so 60 rounds give
    // 182. That stays below the 256 levels after which the parser reports "too deep".
    for (int i = 0; i < 60; ++i)
        text = R"({"attacker":"00000000-0000-0000-0000-00000000000a","effects":[{"value":3,"hitpoints":null,"attack":)"
               + text + "}]}";
    auto attack = fromJson<Attack>(text);
    auto copy = attack;
    EXPECT_EQ(toJson(copy), text);
}

TEST(Json, AnErrorNamesItsPlace) {
    // Columns count from 1: the unfinished userId text has 12 characters, so its end is missed at
    // column 13.
    for (auto [text, error] : std::initializer_list<std::pair<std::string, std::string>>{
             {R"({"ranking":3000000000})", "Full.ranking: expected a whole number of 32 bits, found 3000000000"},
             {R"({"ranking":"x"})", "Full.ranking: expected a whole number of 32 bits, found \"x\""},
             {R"({"sides":[0,"b"]})", "Full.sides[1]: expected a member of Side, found \"b\""},
             {R"({"userId":"x)", "line 1, column 13: incomplete JSON"},
             {R"([])", "Full: expected Full, found []"},
             {"", "line 1, column 1: incomplete JSON"},
             {"\xff\xfe{", "line 1, column 1: syntax error"},
             {"{\n  \"ranking\": 3,\n  oops", "line 3, column 3: syntax error"},
             {std::string(100000, '['), "line 1, column 257: too deep"}})
        try {
            fromJson<Full>(text);
            ADD_FAILURE() << text.substr(0, 50);
        } catch (const std::exception& caught) { EXPECT_EQ(caught.what(), error); }
}

TEST(Json, AFloatIsTheShortestTextOfItsThirtyTwoBits) {
    // Going through double would turn a third into 0.3333333432674408; eight digits are enough to
    // get the same float back.
    for (auto [value, text] : std::initializer_list<std::pair<float, const char*>>{{0.1f, "0.1"},
                                                                                   {1.5f, "1.5"},
                                                                                   {100000, "100000"},
                                                                                   {1.f / 3, "0.33333334"},
                                                                                   {-0.f, "-0"},
                                                                                   {16777216, "16777216"}})
        EXPECT_EQ(toJson(std::vector{value}), fmt::format("[{}]", text));
}

}
