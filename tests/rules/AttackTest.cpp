/*
 * Plays attacks through a match and checks both the answer sent back and the board afterwards. The
 * tests put pawns and obstacles into the fixture's state, then send requests; match.state() shows
 * what those have changed. After a later edit of state, begin() starts the match again from it,
 * which also undoes what earlier requests did. Covered are the damage formula, healing, blows
 * through a line, refusals, chained blasts, kills and previews.
 */
#include "tests/rules/MatchFixture.h"

namespace tindlewick::rules {
using testing::ElementsAre;
using wire::HitType, wire::RequestCode;

struct AttackTest : MatchTest {};

// By hand: (10 * attack / defense + 5) * class * distance, a critical one twice that, rounded down at the end.
TEST_F(AttackTest, DamageFollowsTheFormula) {
    // The last row in full: 10 * 30 / 100 + 5 = 8, doubled to 16, and a lifesteal of one half
    // gives back 8. Critical is either 0 or 2 in the table, with no value between, so the outcome
    // is fixed.
    struct Case {
        int attack, defense;
        float classBonus, critical, lifesteal;
        int damage, stolen;
    };
    for (auto& [attack, defense, classBonus, critical, lifesteal, damage, stolen] : std::vector<Case>{
             {50, 25, 1, 0, 0, 25, 0},        // 20 + 5
             {47, 31, 1, 0, 0, 20, 0},        // 15.16 + 5
             {50, 25, 1.25f, 0, 0, 31, 0},    // 31.25
             {50, 25, 1.25f, 2, 0, 62, 0},    // 62.5
             {50, 25, 1, 0, 0.1f, 25, 2},     // a tenth of 25
             {50, 25, 1, 0, 0.03f, 25, 0},    // less than one point
             {30, 100, 1, 2, 0.5f, 16, 8},    // 8 twice
         }) {
        // The knight starts at 50 of 100 so that stolen hitpoints have room and a cap can't hide
        // them.
        auto knight = add({.coordinates = {5, 5},
                           .type = PawnType::Knight,
                           .player = Player::A,
                           .hitpoints = 50,
                           .maxHitpoints = 100,
                           .attack = attack,
                           .lifesteal = lifesteal,
                           .critical = critical,
                           .typeBonus = {{PawnType::Archer, classBonus}}});
        auto archer = add({.coordinates = {5, 6}, .type = PawnType::Archer, .player = Player::B, .defense = defense});
        begin();
        // Needs this->, because the structured binding named attack hides the fixture's method.
        auto response = this->attack(knight, archer);
        EXPECT_EQ(response.attack.hits[0].effects[0].value, damage) << attack << " against " << defense;
        EXPECT_EQ(response.attack.hits[0].critical, critical > 1);
        EXPECT_EQ(hitpoints(archer), 100 - damage);
        EXPECT_EQ(hitpoints(knight), 50 + stolen);
        // Cuts the list back to two pawns, removing this round's knight and archer, so that the
        // next round finds their squares free.
        state.pawns.resize(2);
    }
}

TEST_F(AttackTest, AClericHealsFriendsForLess) {
    auto cleric = add(PawnType::Cleric, Player::A, {5, 5}), foe = add(PawnType::Knight, Player::B, {5, 6});
    auto friend_ =
        add({.coordinates = {5, 7}, .type = PawnType::Mage, .player = Player::A, .hitpoints = 95, .maxHitpoints = 100});
    auto response = attack(cleric, friend_);
    EXPECT_EQ(response.stamina, 10);
    EXPECT_EQ(response.attack.hits[0].type, HitType::Heal);
    EXPECT_EQ(response.attack.hits[0].effects[0].value, 12) << "what the cleric gives, not what the other lacked";
    EXPECT_EQ(hitpoints(friend_), 100);
    // Starting again from state lets the cleric act once more with the stamina restored. The 9
    // left now against 10 before shows that healing costs one point less than attacking.
    begin();
    EXPECT_EQ(attack(cleric, foe).stamina, 9);
}

TEST_F(AttackTest, AMagesBlowGoesThroughTheWholeLine) {
    auto mage = add(PawnType::Mage, Player::A, {5, 5}), own = add(PawnType::Knight, Player::A, {5, 6});
    // Inside its own initialiser the new variable already hides the fixture's crate(), hence
    // this->.
    auto crate = obstacle({5, 7}, this->crate(2));
    auto foe = add(PawnType::Knight, Player::B, {5, 8});
    auto hits = attack(mage, foe).attack.hits;
    std::vector<Guid> hit;
    for (auto& one : hits) hit.push_back(one.target);
    // The order matters as well: hits are listed from the mage outwards, and neither its own
    // knight nor the crate stops the blow.
    EXPECT_THAT(hit, ElementsAre(own, crate, foe));
    EXPECT_EQ(hitpoints(own), 95) << "two squares from the target: a fifth of 25";
    EXPECT_EQ(hitpoints(foe), 75);
}

TEST_F(AttackTest, AreRefusedForTheFirstReason) {
    auto knight = add(PawnType::Knight, Player::A, {5, 5}), own = add(PawnType::Archer, Player::A, {5, 6});
    auto cleric = add(PawnType::Cleric, Player::A, {1, 6}), foe = add(PawnType::Mage, Player::B, {6, 6});
    auto far = add(PawnType::Mage, Player::B, {7, 5}), sleeper = add(PawnType::Knight, Player::A, {6, 5});
    give(sleeper, StatusEffectType::Sleep, 2, false, false);
    auto kingA = state.commander(Player::A)->id;

    // Gives "ok" or the code and text of the refusal. An accepted attack is really carried out, so
    // the order of the checks below matters.
    auto refusedAttack = [&](Guid attacker, Guid target, TargetType type = TargetType::Pawn) {
        return refused(RequestCode::AttackPawn, wire::AttackRequest{attacker, target, type});
    };
    EXPECT_EQ(refused(RequestCode::AttackPawn), "-1 Invalid payload");
    EXPECT_EQ(refusedAttack(id(), foe), "-10 Attacker not found");
    EXPECT_EQ(refusedAttack(kingA, foe), "-10 Commander can't attack");
    EXPECT_EQ(refusedAttack(foe, knight), "-11 Not your pawn");
    EXPECT_EQ(refusedAttack(sleeper, foe), "-1 Inactive pawn");
    // The target type decides where the id is looked up; a pawn's id is not found among the
    // obstacles.
    EXPECT_EQ(refusedAttack(knight, foe, TargetType::Obstacle), "-10 Target not found");
    EXPECT_EQ(refusedAttack(knight, far), "-15 Opponent pawn not in attack range");
    EXPECT_EQ(refusedAttack(knight, own), "-11 Can't attack your own pawn");
    EXPECT_EQ(refusedAttack(cleric, kingA), "-11 Can't heal your king");
    EXPECT_EQ(refusedAttack(knight, foe), "ok");
    // The same request once more: the accepted attack has used up the knight for this turn.
    EXPECT_EQ(refusedAttack(knight, foe), "-1 Inactive pawn");
    state.staminaPoints = 2;
    begin();
    // The same pair was refused above for being on one side. With 2 points left the stamina is
    // named instead, so that check comes first.
    EXPECT_EQ(refusedAttack(knight, own), "-1 Not enough stamina");
}

TEST_F(AttackTest, ABlastRunsOnThroughBarrelsAndEnds) {
    // A ring: each reaches the next, and the last the first.
    auto first = obstacle({5, 6}, barrel(board::ObstacleExplosiveType::Circle));
    obstacle({5, 7}, barrel(board::ObstacleExplosiveType::Circle));
    obstacle({6, 6}, barrel(board::ObstacleExplosiveType::Circle));
    auto wall = obstacle({4, 7}, crate(3));
    auto knight = add(PawnType::Knight, Player::A, {5, 5}), foe = add(PawnType::Mage, Player::B, {6, 7});
    auto response = attack(knight, first, TargetType::Obstacle);

    // All three barrels are gone and only the wall is left. It stands next to the barrels at {5,
    // 6} and {5, 7} but two rows from the one at {6, 6}, so it drops from 3 to 1.
    EXPECT_EQ(match.state().obstacles.size(), 1u);
    EXPECT_EQ(match.state().obstacle(wall)->behaviours.destructible->hitpoints, 1) << "two of the three reach it";
    EXPECT_EQ(hitpoints(foe), 10) << "a third of the most it can have, from each";
    // The three blasts are nested in the effects of the first hit, and the sum has to collect them
    // all: 100 - 90 = 10.
    EXPECT_EQ(response.attack.Damage(foe), (wire::Change{90, 10}));
    EXPECT_EQ(match.state().player(Player::A).kills, 0);
}

TEST_F(AttackTest, KillsCountForTheSideOnTurn) {
    auto knight = add(PawnType::Knight, Player::A, {5, 5});
    // The foe has exactly the 25 hitpoints that a plain blow takes, so reaching zero counts as a
    // kill.
    auto foe =
        add({.coordinates = {5, 6}, .type = PawnType::Mage, .player = Player::B, .hitpoints = 25, .maxHitpoints = 100});
    auto other = add(PawnType::Mage, Player::B, {9, 9});
    EXPECT_EQ(attack(knight, foe).attack.hits[0].type, HitType::Kill);
    EXPECT_FALSE(pawn(foe));
    EXPECT_TRUE(pawn(other));
    EXPECT_EQ(match.state().player(Player::A).kills, 1);
}

TEST_F(AttackTest, APreviewTellsAndChangesNothing) {
    auto archer = add(
        {.coordinates = {5, 5}, .type = PawnType::Archer, .player = Player::A, .skills = {SkillType::ShootThrough}});
    auto foe = add(PawnType::Mage, Player::B, {5, 7});
    begin();
    auto before = match.save();
    auto preview = [&](BoardCoordinates target, SkillType skill) {
        return ask<wire::AttackPreviewResponse>(RequestCode::PreviewAttack,
                                                wire::ExecSkillRequest{archer, target, skill})
            .attack;
    };
    // The two previews give the same numbers. Had the first one really struck, the second would
    // start from 75.
    EXPECT_EQ(preview({5, 7}, SkillType::None).Damage(foe), (wire::Change{25, 75}));
    EXPECT_EQ(preview({5, 7}, SkillType::ShootThrough).Damage(foe), (wire::Change{25, 75}));
    // An empty square is answered with an attack without hits, not with a refusal.
    EXPECT_TRUE(preview({2, 2}, SkillType::None).hits.empty());
    state.pawn(foe)->coordinates = {6, 9};
    begin();
    EXPECT_TRUE(preview({6, 9}, SkillType::ShootThrough).hits.empty()) << "on no line from the archer";
    // Goes back to its old square, since the move itself would otherwise make the saves differ.
    state.pawn(foe)->coordinates = {5, 7};
    begin();
    EXPECT_EQ(match.save(), before);
}

}
