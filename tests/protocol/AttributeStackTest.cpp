/*
 * Checks how quality and gems change an item's numbers, layer by layer. The fixture sets up
 * ranges, constants and a base item with round values, so that each expected number can be worked
 * out by hand. Quality is applied first and gems go on top of its result. Quality runs from 0 to
 * 255, and -1 stands for an item without one.
 */
#include "protocol/AttributeStack.h"

#include "engine/base/Application.h"

#include <gtest/gtest.h>

namespace tindlewick::items {
namespace {

struct AttributeStackTest : testing::Test {
    Application application;
    // Must follow application, since members are made in this order and undone in reverse.
    Entered here{&application};
    QualityRanges ranges;
    wire::ItemCalculationConstants constants;
    ItemAttributes base;

    AttributeStackTest() {
        // Only these two get a range, so hitpoints and critical must come through any quality
        // unchanged.
        for (auto attribute : {Attribute::Attack, Attribute::AncientPower}) ranges.set(attribute, {0.8f, 1.2f});
        base.values = {.ancientPower = 10, .attack = 100, .hitpoints = 250, .critical = 0.2f};
        constants.rarityApDistribution.set(Rarity::Rare, 2);
        constants.attackCategoryDistribution.set(Category::Weapon, 100);
        for (auto* categories : {&constants.defenseCategoryDistribution, &constants.hitpointsCategoryDistribution})
            categories->set(Category::Weapon, 0);
        for (auto gem : {GemAttribute::Attack, GemAttribute::Defense, GemAttribute::Hitpoints})
            constants.attributeGemApDistribution.set(gem, 0.5f);
        for (auto* levels : {&constants.levelAttackDistribution, &constants.levelDefenseDistribution,
                             &constants.levelHitpointDistribution})
            levels->set(Level::Two, 1.5f);
    }
    ItemAttributesWithBoost with(std::vector<GemAttributes> gems, int quality) {
        return base.ApplyQuality(quality, false, ranges)
            .ApplyGemBoost(std::move(gems), Rarity::Rare, Category::Weapon, Level::Two, constants);
    }
};

TEST_F(AttributeStackTest, QualityMovesWhatHasARange) {
    // 100 moves between 80 and 120: 128 gives 0.8 + 0.4 · 128 / 255, just over 1, and so 100.
    // Without a quality the value stays as it is.
    for (auto [quality, attack] : {std::pair(0, 80), {128, 100}, {255, 120}, {-1, 100}}) {
        auto layer = base.ApplyQuality(quality, false, ranges);
        EXPECT_EQ(layer.numbers().attack, attack) << quality;
        EXPECT_EQ(layer.numbers().hitpoints, 250) << quality;
    }
    EXPECT_EQ(base.ApplyQuality(0, true, ranges).numbers().nftCount, 0);

    AttributeStack stack(base, 255, false, ranges);
    // Base shows the lower end of the range even at the best quality; the difference to 120
    // belongs to the quality.
    EXPECT_EQ(stack.Base.numbers().attack, 80);
    EXPECT_EQ(stack.numbers().attack, 120);
    EXPECT_TRUE(stack.Boosts().empty());
}

TEST_F(AttributeStackTest, GemsRaiseWhatAnItemHas) {
    // The two shares add up to 0.15, and 287.5 is cut to 287. Applied one after the other they
    // would give 288.
    auto hitpoints = with({{{}, GemAttribute::Hitpoints, 0.05f}, {{}, GemAttribute::Hitpoints, 0.1f}}, 128);
    EXPECT_EQ(hitpoints.numbers().hitpoints, 287);
    EXPECT_FLOAT_EQ(with({{{}, GemAttribute::Critical, 0.5f}}, 128).numbers().critical, 0.3f);
    // A gem raises a share of what is there, so without any defense it adds nothing.
    EXPECT_EQ(with({{{}, GemAttribute::Defense, 0.5f}}, 128).numbers().defense, 0);

    // Here the share is of the whole scale: 200 + 25.5 is rounded to 226, 250 stops at 255, and no
    // quality stays none.
    for (auto [quality, raised] : {std::pair(200, 226), {250, 255}, {-1, -1}})
        EXPECT_EQ(with({{{}, GemAttribute::Quality, 0.1f}}, quality).Quality(), raised);

    // 0.1 · (2 · 100) · 0.5 · 1.5 = 15, at the upper end of the range 18; the item's own 10 become 12.
    EXPECT_EQ(with({{{}, GemAttribute::Attack, 0.1f}}, 255).numbers().ancientPower, 12 + 18);
}

TEST_F(AttributeStackTest, PlayersReadPercent) {
    // The percentage starts at 1, not at 0: 128 gives 1 + 99 · 128 / 255 = 50.7.
    for (auto [points, text] : {std::pair(0, "1%"), {128, "50.7%"}, {255, "100%"}, {-1, "1%"}})
        EXPECT_EQ(base.ApplyQuality(points, false, ranges).QualityFormatted(), text);
    // 1 percent of 255 is 2.55, cut to 2.
    EXPECT_EQ(QualityStatics::WholePercentageToPoints(1), 2);

    ChestAttributes chest(NftType::MiscChestRare, {.itemAmount = 3, .rarities = {0.6f, 0.3f, 0.1f}});
    // The chest takes fractions and keeps percent, and its first one belongs to Uncommon.
    EXPECT_FLOAT_EQ(*chest.rarities.find(Rarity::Uncommon), 60);
    EXPECT_FALSE(chest.rarities.contains(Rarity::Legendary));
}

}
}
