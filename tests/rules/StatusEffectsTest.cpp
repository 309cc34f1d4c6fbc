/*
 * Checks how status effects combine, when they run out and how they change blows, sleep and
 * burning. Most tests place effects directly with give and then let attacks and turn changes work
 * on them. The first one calls StatusEffectsService on the prepared state, since it is about the
 * rules that give passes by.
 */
#include "tests/rules/MatchFixture.h"

#include "rules/StatusEffects.h"

namespace tindlewick::rules {
using enum StatusEffectType;
using testing::ElementsAre;

struct StatusEffectsTest : MatchTest {
    // Returns a reference into the configuration, so assigning to it sets the number the rules
    // will read.
    float& value(StatusEffectType type, const char* key) {
        return gameplay.statusEffectConstants.definitions.slot(type).floatMetadata.slot(key);
    }
};

TEST_F(StatusEffectsTest, ReplaceAndRefuseEachOther) {
    struct Case {
        std::vector<StatusEffectType> before;
        StatusEffectType applied;
        std::vector<StatusEffectType> after;
    };
    Rules rules{gameplay, random};
    // Sleep and Stun replace each other, Defiance keeps both out, fires add up, and a new Curse
    // takes the old one's place at the end of the list.
    for (auto& [before, applied, after] : std::vector<Case>{{{Sleep, Burn}, Stun, {Burn, Stun}},
                                                            {{Stun}, Sleep, {Sleep}},
                                                            {{Defiance}, Stun, {Defiance}},
                                                            {{Defiance}, Sleep, {Defiance}},
                                                            {{Defiance}, Defiance, {Defiance}},
                                                            {{Defiance}, Freeze, {Defiance, Freeze}},
                                                            {{Burn}, Burn, {Burn, Burn}},
                                                            {{Freeze}, Freeze, {Freeze}},
                                                            {{Curse, Stun}, Curse, {Stun, Curse}}}) {
        auto id = add(PawnType::Knight, Player::A, {5, 5});
        for (auto type : before) give(id, type);
        bool refused = !StatusEffectsService{rules}.Apply(applied, 3, *state.pawn(id));
        // effects() reads from the match, so the changed state has to be handed over first.
        begin();
        EXPECT_EQ(effects(id), after) << int(applied);
        // An unchanged list means the effect was refused, except for Freeze: a second one is
        // accepted though still one is listed.
        EXPECT_EQ(refused, before == after && applied != Freeze) << int(applied);
        // Clears the square for the next case.
        state.pawns.pop_back();
    }
}

TEST_F(StatusEffectsTest, AStunnedPawnMissesItsOwnTurnAndNoOther) {
    auto archer =
        add({.coordinates = {5, 5}, .type = PawnType::Archer, .player = Player::A, .skills = {SkillType::StunShot}});
    auto foe = add(PawnType::Knight, Player::B, {5, 7});
    skill(SkillType::StunShot).statusEffects = {{Stun, 1}};
    use(archer, SkillType::StunShot, {5, 7});
    // Already inactive during the archer's turn, before its own has come.
    EXPECT_TRUE(pawn(foe)->inactive());
    endTurn();
    EXPECT_TRUE(pawn(foe)->inactive()) << "its turn has begun";
    // Ends the knight's own turn, and with it the stun of one turn.
    endTurn();
    EXPECT_THAT(effects(foe), ElementsAre());
    EXPECT_FALSE(pawn(foe)->inactive());
}

TEST_F(StatusEffectsTest, EveryFireBurnsByItself) {
    value(Burn, "damage") = 0.25f;
    auto foe = add(PawnType::Knight, Player::B, {5, 5}), other = add(PawnType::Mage, Player::B, {9, 9});
    give(foe, Burn, 2);
    give(foe, Burn, 1);
    auto turn = endTurn();
    // Each fire takes a quarter of the full 100, so two of them lead from 100 over 75 to 50.
    EXPECT_EQ(hitpoints(foe), 50);
    auto& hits = std::get<wire::PassiveHitPayload>(turn.actions[2].data).hits;
    ASSERT_EQ(hits.size(), 2u);
    // The second hit tells what is left after both.
    EXPECT_EQ(hits[1].effects[0].hitpoints, 50);
    EXPECT_EQ(hits[1].effects[0].statusEffect, Burn);
    endTurn();
    endTurn();
    // Just the longer fire is still alight on the next turn. It takes 25 again and not a quarter
    // of the remaining 50.
    EXPECT_EQ(hitpoints(foe), 25);
    EXPECT_THAT(effects(foe), ElementsAre());
    EXPECT_EQ(hitpoints(other), 100);
}

TEST_F(StatusEffectsTest, AFireWithoutAMeasureBurnsAll) {
    auto foe = add(PawnType::Knight, Player::B, {5, 5});
    // No "damage" is set for Burn here, and the full 100 hitpoints are lost at once.
    give(foe, Burn);
    endTurn();
    EXPECT_FALSE(pawn(foe));
}

TEST_F(StatusEffectsTest, ACurseTurnsOnWhoStrikes) {
    value(Curse, "damageMultiplier") = 0.5f;
    auto knight = add(PawnType::Knight, Player::A, {5, 5}), foe = add(PawnType::Archer, Player::B, {5, 6});
    give(knight, Curse);
    auto hit = attack(knight, foe).attack.hits[0];
    EXPECT_EQ(hitpoints(knight), 88) << "half of 25";
    // The first effect is the blow on the archer, the second what the curse gives back to the
    // striker.
    EXPECT_EQ(hit.effects[1].sourceType, wire::HitEffectSourceType::StatusEffect);

    state.pawn(knight)->hitpoints = 12;
    // Starts again from `state`, where the archer is unhurt and the knight has exactly the 12
    // hitpoints that the curse takes.
    begin();
    attack(knight, foe);
    EXPECT_FALSE(pawn(knight));
    EXPECT_EQ(match.state().player(Player::A).kills, 0) << "nobody is credited with an own pawn";
}

TEST_F(StatusEffectsTest, WhoDefiesTakesLess) {
    value(Defiance, "damageMultiplier") = 0.5f;
    auto knight = add(PawnType::Knight, Player::A, {5, 5}), foe = add(PawnType::Archer, Player::B, {5, 6});
    give(foe, Defiance);
    auto effect = attack(knight, foe).attack.hits[0].effects[0];
    // The response tells the reduced blow, 12.5 cut to 12, and not the full 25.
    EXPECT_EQ(effect.value, 12);
    EXPECT_EQ(effect.hitpoints, 88);
    EXPECT_EQ(hitpoints(foe), 88);
}

TEST_F(StatusEffectsTest, ASleeperThatWakesStillHasItsOtherEffects) {
    // At 0 the sleeper is sure to wake, despite the key's name; the test on turn changes shows
    // that 1 keeps it asleep.
    value(Sleep, "wakeChanceOnAttack") = 0;
    value(Defiance, "damageMultiplier") = 0.5f;
    auto knight = add(PawnType::Knight, Player::A, {5, 5}), foe = add(PawnType::Archer, Player::B, {5, 6});
    // Sleep goes in before Defiance, so it is removed while another effect is still waiting to be
    // applied.
    give(foe, Sleep, 3, false, false);
    give(foe, Defiance);
    attack(knight, foe);
    EXPECT_THAT(effects(foe), ElementsAre(Defiance));
    EXPECT_EQ(hitpoints(foe), 88) << "what comes after the sleep has its say too";
}

TEST_F(StatusEffectsTest, ASleepLastsItsFirstTurnAndThenMayEnd) {
    for (auto [threshold, left] : {std::pair{1.f, 1}, {0.f, 0}}) {
        value(Sleep, "wakeChanceOnTurnChange") = threshold;
        auto foe = add(PawnType::Knight, Player::B, {5, 5});
        give(foe, Sleep, 3, false, false);
        state.currentPlayer = Player::B;
        begin();
        // Two changes bring the turn back to B, and the sleep must still hold for either
        // threshold. The next change ends that turn, and there the threshold decides.
        endTurn(), endTurn();
        EXPECT_EQ(effects(foe).size(), 1u);
        endTurn();
        EXPECT_EQ(effects(foe).size(), std::size_t(left)) << threshold;
        state.pawns.pop_back();
    }
}

}
