/*
 * Checks how a hero's level, experience and skills are read from its definition. The hero itself
 * carries only its own state; milestones, steps and costs come from the shared definition, which
 * the fixture attaches by hand.
 */
#include "protocol/Heroes.h"
#include "engine/base/Json.h"

#include <gtest/gtest.h>

using namespace tindlewick;
using namespace tindlewick::heroes;

namespace {

struct HeroTest : testing::Test {
    Hero hero = fromJson<Hero>(R"({"id": "h", "level": 1, "exp": 100, "type": 2, "heroType": 3})");
    HeroTest() {
        // The keys for skills and costs are out of order on purpose, as the next one has to be
        // found by number.
        hero.definition = std::make_shared<HeroDefinition>(fromJson<HeroDefinition>(
            R"({"heroType": 3, "class": 2, "rarity": 1, "mileStones": {"1": {"attack": 10}, "11": {"attack": 20}},
                "levelExperienceSteps": [0, 100, 250], "skill": {"5": 201, "1": 200, "10": 202},
                "levelUpCost": {"20": {"runestones": 7}, "10": {"zelt": "5", "dust": {"Rare": 2}}}})"));
    }
};

TEST_F(HeroTest, GrowsBetweenItsMilestones) {
    // Level 6 is halfway from 1 to 11, so attack is halfway from 10 to 20.
    EXPECT_EQ(hero.GetAttributes(6).numbers().attack, 15);
    EXPECT_EQ(hero.GetAttributes(2).numbers().attack, 11);
    EXPECT_EQ(hero.GetAttributes(11).numbers().attack, 20);
}

TEST_F(HeroTest, FillsALevelWithExperience) {
    EXPECT_TRUE(hero.CurrentLevelFull());
    hero.exp = 99;
    EXPECT_FALSE(hero.CurrentLevelFull());
    // The three steps end at index 2, so level 3 has none and counts as full with any experience.
    hero.level = 3;
    EXPECT_TRUE(hero.CurrentLevelFull());
}

TEST_F(HeroTest, KnowsWhatComesNext) {
    EXPECT_EQ(hero.GetNextSkill()->first, 5);
    EXPECT_EQ(hero.GetNextBreakthrough()->first, 10);
    EXPECT_EQ(hero.GetSkillState(SkillType::Frostnova), std::pair(SkillState::Locked, 5));
    // A skill that the hero doesn't have gives -1 for its level.
    EXPECT_EQ(hero.GetSkillState(SkillType::Charge), std::pair(SkillState::None, -1));
    hero.level = 10;
    // Next means above the present level, so the skill of level 10 no longer counts at 10.
    EXPECT_FALSE(hero.GetNextSkill());
    EXPECT_EQ(hero.GetNextBreakthrough()->second.runestones, 7);
    EXPECT_EQ(hero.GetSkillState(SkillType::Frostnova), std::pair(SkillState::Unlocked, 5));
}

TEST_F(HeroTest, KeepsItsDefinitionWhenTheServerAnswers) {
    // The answer carries no definition, and its empty pointer must not replace the one in place.
    hero.ApplyChanges({.id = "h", .level = 2});
    EXPECT_EQ(hero.level, 2);
    EXPECT_TRUE(hero.definition);
}

}
