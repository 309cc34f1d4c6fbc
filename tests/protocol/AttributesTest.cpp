/*
 * Checks the numbers that items, pawns and heroes fight with, and the formulas for damage and
 * healing. Items are summed into a copy of a pawn, and the formulas take pawns together with a set
 * of constants. Random factors are fixed at 1, so that the results can be worked out by hand.
 * Whole numbers are cut, not rounded, in the cases here.
 */
#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "protocol/PawnAttributes.h"

#include <gtest/gtest.h>

using namespace tindlewick;
using namespace tindlewick::items;
using wire::DamageConstants;
using wire::GameplayPawn;

namespace {

AttributeSet holder(AttributeNumbers values) {
    AttributeSet set;
    set.values = values;
    return set;
}

TEST(Attributes, ComeAsWholeAndFineNumbers) {
    auto sword = holder({.attack = 7, .critical = 0.125f});
    // Fractions become percent, with a whole part beside the fine one: 0.125 gives 12 and 12.5.
    EXPECT_EQ(sword.GetAttributeValue(Attribute::Critical), (AttributeValue{12, 12.5f}));
    EXPECT_EQ(sword.GetAttributeValue(Attribute::Attack), (AttributeValue{7, 7}));
    EXPECT_EQ((AttributeValue{5, 5} * 0.5f), (AttributeValue{2, 2.5f}));
    EXPECT_TRUE((AttributeValue{3, 0.5f} > AttributeValue{2, 0.25f}));
    // Both parts have to agree. With 3 over 2 but 0.1 under 0.25 neither value is greater, so a
    // failed comparison one way doesn't prove the other.
    EXPECT_FALSE((AttributeValue{3, 0.1f} > AttributeValue{2, 0.25f}));
    EXPECT_FALSE((AttributeValue{3, 0.1f} < AttributeValue{2, 0.25f}));
}

TEST(Attributes, OfItemsBackedByTokensCountMore) {
    // 55 and a tenth of it for each of two tokens make 66.
    auto sum = ApplyBlessedBonus(holder({.attack = 55, .nftCount = 2}), {.nftBonusAttributesAttack = 0.1f});
    EXPECT_EQ(sum.values.attack, 66);
}

struct PawnAttributesTest : testing::Test {
    Random random;
    // The modifier table knows only distance 1; the test with distance 9 relies on that.
    DamageConstants constants{
        .base = 5, .multiplier = 10, .crit = 1.5f, .random = {1, 1}, .mageDistanceModifier = {{1, 1.f}}};

    static PawnAttributes pawn(GameplayPawn values) { return PawnAttributes::From(values); }
};

TEST_F(PawnAttributesTest, ChangeOnlyInCopies) {
    auto knight = pawn({.hitpoints = 80, .maxHitpoints = 100});
    std::vector<std::pair<int, int>> told;
    // The subscription is tied to this object, so it has to live as long as the changes are
    // watched.
    auto owner = Create<Object>();
    knight.OnHitpointsUpdated.add(owner.get(), [&](int old, int now) { told.push_back({old, now}); });
    // 150 is cut to the maximum of 100, and the listener hears the value that was really set.
    knight.setHitpoints(150);
    EXPECT_EQ(told, (std::vector<std::pair<int, int>>{{80, 100}}));

    auto authored = fromJson<PawnAttributes>(R"({"maxHitpoints": 100, "hitpoints": 60})");
    // Attributes read from data ignore the change without an error; only their clone accepts it.
    authored.setHitpoints(10);
    EXPECT_EQ(authored.hitpoints(), 60);
    auto copy = authored.Clone();
    copy.setHitpoints(10);
    EXPECT_EQ(copy.hitpoints(), 10);
}

TEST_F(PawnAttributesTest, GrowWithTheirItems) {
    auto ring = holder({.hitpoints = 20, .lifeSteal = 0.6f});
    // The second entry is the archer's. Modifiers multiply, so two rings give 1.5 · 1.5 = 2.25.
    ring.modifiers = {1, 1.5f, 0, 0};
    auto template_ = pawn({.hitpoints = 100, .maxHitpoints = 100});
    auto equipped = template_.With({&ring, &ring});
    EXPECT_EQ(equipped.maxHitpoints(), 140);
    // Two shares of 0.6 would make 1.2, but life steal stops at 1.
    EXPECT_FLOAT_EQ(equipped.numbers().lifeSteal, 1);
    EXPECT_FLOAT_EQ(equipped.GetTypeModifier(PawnType::Archer), 2.25f);
    EXPECT_FLOAT_EQ(template_.GetTypeModifier(PawnType::Archer), 1) << "what the copy learns stays with the copy";
}

TEST_F(PawnAttributesTest, FightByTheFormulas) {
    auto attacker = pawn({.attack = 50, .lifesteal = 0.1f}), target = pawn({.defense = 25});
    // The numbers fit 5 + 10 · 50 / 25 = 25. A tenth of it is 2.5, and life steal keeps 2.
    auto hit = ComputeDamage(attacker, target, PawnType::Mage, constants, 1, random);
    EXPECT_EQ(hit.damage, 25);
    EXPECT_EQ(hit.lifeSteal, 2);
    EXPECT_EQ(ComputeEstimatedDamage(attacker, target, PawnType::Mage, constants, 1).damage, 25);
    EXPECT_EQ(ComputeDamage(attacker, target, PawnType::Mage, constants, 9, random).damage, 0) << "out of the table";

    // With a critical of 2 the blow is sure to be critical: 25 · 1.5 = 37.5, cut to 37.
    auto lucky = pawn({.attack = 50, .critical = 2});
    EXPECT_EQ(ComputeDamage(lucky, target, PawnType::Mage, constants, 1, random).damage, 37);

    random.reseed(7);
    // A second generator with the same seed tells the first draw beforehand. If the blow took one,
    // the two would no longer agree.
    auto next = Random(7).next();
    EXPECT_EQ(ComputeDamage(attacker, target, PawnType::Commander, constants, 1, random).damage, 400);
    EXPECT_EQ(random.next(), next) << "a commander costs no draw";
}

TEST_F(PawnAttributesTest, HealByTheFormulas) {
    wire::HealConstants constants{.base = 12, .multiplier = 10, .crit = 1.5f, .random = {1, 1}};
    // The results follow 12 + 10 · ln(attack + 1): an attack of 1 gives 18.93, cut to 18.
    for (auto [attack, critical, heal] : {std::tuple(0, 0.f, 12),    // ln 1 is 0
                                          {1, 0.f, 18},              // 12 + 6.93
                                          {20, 0.f, 42},             // 12 + 30.44
                                          {99, 0.f, 58},             // 12 + 46.05
                                          {20, 2.f, 63}})            // 42.44, and half of it
        EXPECT_EQ(ComputeHeal(pawn({.attack = attack, .critical = critical}), constants, random).heal, heal) << attack;
    auto hurt = pawn({.hitpoints = 95, .maxHitpoints = 100});
    // The heal would be 42, but only 5 hitpoints are missing.
    EXPECT_EQ(ComputeEstimatedHeal(pawn({.attack = 20}), hurt, constants).heal, 5);
}

TEST(HeroAttributes, GrowBetweenMilestones) {
    auto low = fromJson<HeroAttributes>(R"({"attack": 10, "lifesteal": 0.1})");
    auto high = fromJson<HeroAttributes>(R"({"attack": 15, "lifesteal": 0.3})");
    // Halfway between 10 and 15 lies 12.5, cut to 12.
    EXPECT_EQ(HeroAttributes::Lerp(low, high, 0.5f).numbers().attack, 12);
    // Beyond the upper milestone nothing grows: 1.5 would lead to 0.4, but the result stays at
    // 0.3.
    EXPECT_FLOAT_EQ(HeroAttributes::Lerp(low, high, 1.5f).numbers().lifeSteal, 0.3f);
}

}
