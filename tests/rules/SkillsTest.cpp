/*
 * Plays single skills through a whole match and checks whom they strike, what they cost and why
 * they are refused. Each test sets the skill's numbers in the gameplay configuration, adds its
 * pawns and then sends a request through the fixture. Unless a test says otherwise a blow is 25 on
 * pawns with 100 hitpoints, so expected values can be worked out by hand.
 */
#include "tests/rules/MatchFixture.h"

namespace tindlewick::rules {
using enum SkillType;
using testing::ElementsAre;

struct SkillsTest : MatchTest {
    // Keeps the order of the hits, which the tests compare as well. The response must carry an
    // attack.
    std::vector<Guid> hitBy(const wire::ExecSkillResponse& response) {
        std::vector<Guid> ids;
        for (auto& hit : response.attack->hits) ids.push_back(hit.target);
        return ids;
    }
    std::string refusedSkill(Guid executor, SkillType skill, BoardCoordinates target) {
        return refused(wire::RequestCode::ExecSkill, wire::ExecSkillRequest{executor, target, skill});
    }
};

TEST_F(SkillsTest, ChargeEndsBeforeItsTarget) {
    auto knight = add(PawnType::Knight, Player::A, {5, 5}), foe = add(PawnType::Mage, Player::B, {8, 5});
    skill(Charge).staminaCost = 4;
    skill(Charge).floatMetadata = {{"damageModifier", 1.5f}};
    skill(Charge).statusEffects = {{StatusEffectType::Burn, 2}};
    auto response = use(knight, Charge, {8, 5});
    EXPECT_EQ(*response.destinations.find(knight), (BoardCoordinates{7, 5}));
    EXPECT_EQ(pawn(knight)->coordinates, (BoardCoordinates{7, 5}));
    // 25 * 1.5 = 37.5 counts as 37, which leaves 63.
    EXPECT_EQ(hitpoints(foe), 63) << "one and a half times 25, rounded down";
    EXPECT_THAT(effects(foe), ElementsAre(StatusEffectType::Burn));
    // The turn starts with 12 points and the charge costs 4.
    EXPECT_EQ(response.stamina, 8);
    EXPECT_TRUE(response.inactive);
}

TEST_F(SkillsTest, MightySlashSweepsFriendsAlong) {
    auto knight = add(PawnType::Knight, Player::A, {5, 5}), foe = add(PawnType::Mage, Player::B, {4, 5});
    auto own = add(PawnType::Mage, Player::A, {4, 4}), other = add(PawnType::Mage, Player::B, {4, 6});
    skill(MightySlash).floatMetadata = {{"damageModifierPrimary", 2.f}, {"damageModifierSecondary", 0.5f}};
    // The aim is struck first, then its neighbours in the order that the skill's space lists them.
    EXPECT_THAT(hitBy(use(knight, MightySlash, {4, 5})), ElementsAre(foe, other, own));
    EXPECT_EQ(hitpoints(foe), 50);
    // Half a blow is 12.5 and counts as 12, for friend and foe alike.
    EXPECT_EQ(hitpoints(own), 88);
}

TEST_F(SkillsTest, ShootThroughWeakensWithEveryTarget) {
    auto archer = add(PawnType::Archer, Player::A, {5, 5}), own = add(PawnType::Knight, Player::A, {5, 6});
    // The new variable already hides the fixture's function of the same name within its own
    // initialiser, hence this->.
    auto crate = obstacle({5, 7}, this->crate(2));
    auto foe = add(PawnType::Knight, Player::B, {5, 9});
    // The number in the key is the place in the row of targets. The crate takes the second place,
    // so the foe comes third and loses 0.4 * 25 = 10.
    skill(ShootThrough).floatMetadata = {{"damageModifier1", 1.f}, {"damageModifier3", 0.4f}};
    EXPECT_THAT(hitBy(use(archer, ShootThrough, {5, 9})), ElementsAre(own, crate, foe));
    EXPECT_EQ(hitpoints(own), 75);
    EXPECT_EQ(hitpoints(foe), 90);
}

TEST_F(SkillsTest, HealingNovaHealsFriendsAndKillsFoes) {
    auto cleric = add(PawnType::Cleric, Player::A, {5, 5});
    auto hurt =
        add({.coordinates = {4, 4}, .type = PawnType::Mage, .player = Player::A, .hitpoints = 50, .maxHitpoints = 100});
    // Stands within the nova but has nothing to heal, so it is missing from the hits.
    auto well = add(PawnType::Mage, Player::A, {4, 5});
    auto foe =
        add({.coordinates = {6, 6}, .type = PawnType::Mage, .player = Player::B, .hitpoints = 20, .maxHitpoints = 100});
    auto other = add(PawnType::Mage, Player::B, {9, 9});
    auto response = use(cleric, HealingNova, {5, 5});
    EXPECT_THAT(hitBy(response), ElementsAre(hurt, foe));
    // Healing is a flat 12 here, because the fixture sets its multiplier to 0.
    EXPECT_EQ(hitpoints(hurt), 62);
    EXPECT_EQ(hitpoints(well), 100);
    EXPECT_FALSE(pawn(foe)) << "told as killed, so it must be gone";
    EXPECT_TRUE(pawn(other));
    EXPECT_EQ(match.state().player(Player::A).kills, 1);
}

TEST_F(SkillsTest, CleanseLeavesStunAndDefiance) {
    // The two stand almost at opposite corners, so distance does not limit this skill.
    auto cleric = add(PawnType::Cleric, Player::A, {1, 1}), far = add(PawnType::Mage, Player::A, {13, 12});
    for (auto type :
         {StatusEffectType::Burn, StatusEffectType::Stun, StatusEffectType::Curse, StatusEffectType::Defiance})
        give(far, type);
    // Burn and Curse go, and the two that stay keep their order.
    use(cleric, Cleanse, {13, 12});
    EXPECT_THAT(effects(far), ElementsAre(StatusEffectType::Stun, StatusEffectType::Defiance));
}

TEST_F(SkillsTest, AMageMayStillActAfterBlinkAndFrostnova) {
    auto mage = add(PawnType::Mage, Player::A, {5, 5}), own = add(PawnType::Knight, Player::A, {7, 8});
    auto foe = add(PawnType::Knight, Player::B, {7, 7});
    obstacle({6, 5}, crate(1));
    skill(Frostnova).statusEffects = {{StatusEffectType::Freeze, 1}};
    EXPECT_EQ(refusedSkill(mage, Blink, {6, 5}), "-10 Invalid target coordinates") << "an obstacle";
    EXPECT_EQ(refusedSkill(mage, Blink, {5, -1}), "-10 Invalid target coordinates") << "no square of the board";
    // Held by the own knight. It is also five steps away, but the occupied square is reported
    // before the range.
    EXPECT_EQ(refusedSkill(mage, Blink, {7, 8}), "-10 Invalid target coordinates");
    EXPECT_EQ(refusedSkill(mage, Blink, {9, 6}), "-15 Not enough range");

    auto blinked = use(mage, Blink, {6, 7});
    // One row and two columns use up 3 of the 4 steps. {9, 6} above would have needed 5.
    EXPECT_EQ(blinked.range, 1);
    EXPECT_FALSE(blinked.inactive);
    auto frozen = use(mage, Frostnova, {6, 7});
    EXPECT_FALSE(frozen.inactive);
    // One entry for the own knight and one for the foe, both next to the mage's new square.
    EXPECT_EQ(frozen.statusEffects.size(), 2u);
    EXPECT_THAT(effects(own), ElementsAre(StatusEffectType::Freeze)) << "friends freeze too";
    // Needs no expectation: the helper throws if the mage may no longer act.
    attack(mage, foe);
}

TEST_F(SkillsTest, ACommanderIsAimedAtForNothing) {
    auto archer = add(PawnType::Archer, Player::A, {12, 6});
    auto king = state.commander(Player::B)->id;
    // The shot is accepted and uses up the archer's action, yet it hits nobody.
    auto response = use(archer, StunShot, {14, 6});
    EXPECT_TRUE(response.attack->hits.empty());
    EXPECT_TRUE(response.inactive);
    EXPECT_EQ(hitpoints(king), 100);
}

// The turn of the use counts too: told as it will be then, stored one higher.
TEST_F(SkillsTest, ACooldownRunsOutAfterItsTurns) {
    auto knight = add(
        {.coordinates = {5, 5}, .type = PawnType::Knight, .player = Player::A, .skills = {ProtectingShield, Charge}});
    skill(ProtectingShield).cooldown = 2;
    // A copy, since the response it comes from is gone at the end of the line.
    auto told = use(knight, ProtectingShield, {5, 5}).skillStates.find(knight)->at(0);
    EXPECT_EQ(told.cooldown, 2);
    std::vector<int> atOwnTurns;
    for (int turn = 0; turn < 6; ++turn) {
        endTurn();
        // After every second change it is the knight's turn again. Stored as 3, the cooldown has
        // fallen to 2, 1 and 0 by those turns, one for each full round.
        if (turn % 2) atOwnTurns.push_back(pawn(knight)->skillStates[0].cooldown);
    }
    EXPECT_THAT(atOwnTurns, ElementsAre(2, 1, 0));
    // Charge was not used, so its own cooldown stays untouched.
    EXPECT_EQ(pawn(knight)->skillStates[1].cooldown, 0);
}

TEST_F(SkillsTest, AreRefusedForTheFirstReason) {
    // One match serves all the lines below, because a refusal leaves it as it was. The one request
    // that succeeds therefore comes last.
    auto knight = add(PawnType::Knight, Player::A, {5, 5}), own = add(PawnType::Archer, Player::A, {5, 8});
    auto foe = add(PawnType::Mage, Player::B, {8, 5}), cleric = add(PawnType::Cleric, Player::A, {9, 5});
    skill(HighShot).staminaCost = 13;
    EXPECT_EQ(refusedSkill(id(), Charge, {8, 5}), "-10 Executor not found");
    // This king belongs to the opponent as well, so the check for kings comes before the one for
    // ownership.
    EXPECT_EQ(refusedSkill(state.commander(Player::B)->id, Charge, {8, 5}), "-10 Can't attack with the king");
    EXPECT_EQ(refusedSkill(foe, Fireball, {5, 5}), "-11 Not your pawn");
    // The cost of 13 is one more than the 12 points of the turn.
    EXPECT_EQ(refusedSkill(own, HighShot, {8, 5}), "-1 Not enough stamina");
    EXPECT_EQ(refusedSkill(knight, SkillType(77), {8, 5}), "-1 Invalid skill");
    // One square is too near for a charge. The next line is within reach, but nobody stands there.
    EXPECT_EQ(refusedSkill(knight, Charge, {6, 5}), "-1 Invalid target coordinates");
    EXPECT_EQ(refusedSkill(knight, Charge, {7, 5}), "-10 Invalid target");
    EXPECT_EQ(refusedSkill(knight, Charge, {5, 8}), "-1 Can't charge own pawn");
    EXPECT_EQ(refusedSkill(cleric, Cleanse, {8, 5}), "-1 Can't cleanse opponent pawn");
    // The nova is aimed at the cleric's own square, {9, 5}, and not at a neighbour.
    EXPECT_EQ(refusedSkill(cleric, HealingNova, {9, 6}), "-1 Invalid target coordinates");
    EXPECT_EQ(refusedSkill(cleric, SkillType::Curse, {8, 5}), "ok");
}

}
