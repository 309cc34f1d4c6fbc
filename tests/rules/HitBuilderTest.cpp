/*
 * Builds one attack response through the fluent builder and checks what the nested calls left in
 * it.
 */
#include "rules/HitBuilder.h"

#include <gtest/gtest.h>

using namespace tindlewick;
using namespace tindlewick::gameplay;

TEST(HitBuilder, PutsAnAttackTogetherInOneSentence) {
    Guid archer{{1}}, knight{{2}};
    // Each Return closes one level: the first two lead from an effect back to its hit, the third
    // from the hit to the attack, where Build adds stamina and inactivity. The order within an
    // effect matters too, since Attribute comes after Source and replaces its source type.
    auto response = AttackBuilder::From(archer)
                        .Hit(knight, TargetType::Pawn)
                        .Type(HitType::Hit)
                        .WithEffect(HitEffectType::Damage)
                        .Source(archer, HitEffectSourceType::Pawn)
                        .Target(knight, TargetType::Pawn)
                        .Value(7)
                        .Hitpoints(13)
                        .Return()
                        .WithEffect(HitEffectType::Heal)
                        .Source(archer, HitEffectSourceType::Pawn)
                        .Target(archer, TargetType::Pawn)
                        .Attribute(items::Attribute::Lifesteal)
                        .Return()
                        .Return()
                        .Build(3, true);
    ASSERT_EQ(response.attack.hits.size(), 1u);
    auto& hit = response.attack.hits[0];
    EXPECT_EQ(hit.Damage(knight), (wire::Change{7, 13}));
    ASSERT_EQ(hit.effects.size(), 2u);
    EXPECT_EQ(hit.effects[1].sourceType, HitEffectSourceType::Attribute) << "what is named last is the source";
    EXPECT_EQ(response.stamina, 3);
    EXPECT_TRUE(response.inactive);
}
