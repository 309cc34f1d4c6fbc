/*
 * Small boards are set up by hand, the computer player is asked for its next choices, and the
 * requests it returns are compared with what a tuned parameter should bring about. Many tests ask
 * first without the parameter, then raise it and ask again, so that the difference is due to it.
 * The tests don't carry out what was chosen: they change pawns, points and constants themselves,
 * and the following question sees those changes. The heatmap, the mix of strengths and the threat
 * estimate are also asked directly, without a whole decision around them.
 */
#include "rules/computer/AI.h"

#include "rules/Combat.h"
#include "rules/computer/Threats.h"
#include "tests/rules/MatchFixture.h"

#include <set>

namespace tindlewick::gameplay::ai {
namespace {

using board::BoardCoordinates;
using wire::Player, wire::RequestCode;

TEST(HeatmapTest, LayersFadeWithTheDistanceAndAddUp) {
    Heatmap map(15, 13);
    Guid one{{1}}, two{{2}};
    const BoardCoordinates near[] = {{5, 5}, {5, 8}}, far[] = {{5, 5}}, nowhere[] = {{0, 3}, {20, 1}};
    // A layer gives its value at a source and half as much with each further square, counted from
    // the nearest source. {5, 7} is one from {5, 8} and two from {5, 5}, so the first layer gives
    // 0.5 there and the second, which has just {5, 5}, gives 0.25. The third has its sources in
    // rows 0 and 20, and the exact 2 at {5, 5} shows that it adds nothing.
    map.AddLayer(one, near, 1, 0.5f).AddLayer(two, far, 1, 0.5f).AddLayer(Guid{{3}}, nowhere, 1, 0.5f);
    EXPECT_FLOAT_EQ(map.Sample({5, 5}), 2);
    EXPECT_FLOAT_EQ(map.Sample({5, 7}), 0.5f + 0.25f) << "the nearer source counts";
    EXPECT_FLOAT_EQ(map.Sample({5, 5}, one), 1);
    EXPECT_FLOAT_EQ(map.Sample({0, 5}), 0);
    // Column 13 is one past the last of 13 columns, 0 to 12; like row 0 above, it reads as 0
    // instead of failing.
    EXPECT_FLOAT_EQ(map.Sample({5, 13}), 0);
    // Added a second time, the layer would bring the sum to 1 + 1 - 1 = 1; put in place of the
    // earlier one, it gives 1 - 1 = 0.
    EXPECT_FLOAT_EQ(map.AddLayer(two, far, -1, 0.5f).Sample({5, 5}), 0) << "it takes the earlier one's place";
}

struct AITest : rules::MatchTest {
    // What isn't named here keeps the default of its struct, so a test also relies on those
    // defaults. The six multipliers at zero keep push, danger and the target's distance and
    // strength out of the decision until a test brings them in.
    Parameters parameters{.selection = {1000, {0, 0}, {1, 1}},
                          .thresholds = {1, 0},
                          .multipliers = {.push = 0,
                                          .pushBonus = 3,
                                          .dangerAwareness = 0,
                                          .targetCommanderDistance = 0,
                                          .targetHpStrength = 0,
                                          .targetAtkStrength = 0,
                                          .targetDefStrength = 0},
                          .rewards = {.captureNeutralCapturePoint = 4}};

    // Each call decides anew from the present state, so two requests in a row come from two
    // decisions and not from one list.
    std::vector<Choice> next() { return chooseNext({gameplay, random}, state, parameters, random); }
    // Takes the i-th choice of a new decision, counted from 0. Too short a list throws, and so
    // does std::get if the choice holds another kind of request; either way the test fails, so
    // callers need no check of their own.
    template <class R> R request(std::size_t i = 0) {
        auto choices = next();
        if (i >= choices.size()) throw std::runtime_error("it does less");
        return std::get<R>(choices[i].request);
    }
    // Hides the base's method of the same name. maxHitpoints stays 100 whatever hitpoints is, so a
    // smaller number makes a wounded pawn.
    Guid add(wire::PawnType type, Player player, BoardCoordinates square, int hitpoints = 100) {
        return MatchTest::add({.coordinates = square,
                               .type = type,
                               .player = player,
                               .hitpoints = hitpoints,
                               .maxHitpoints = 100,
                               .accuracy = 1});
    }
    // No owner is given, so the point starts out neutral; tests set capturedBy afterwards to hand
    // it to a side.
    void point(BoardCoordinates square) { state.capturePoints.push_back({id(), {square}}); }
};

// Two knights stand beside one; a reward brings him to strike the second instead of the first.
struct Preference {
    const char* name;
    int first, second;    ///< hit points
    bool isOnPoint;       ///< the second
    // Has to make the first the better target while the reward is still unset: 1.6 favours 100 hit
    // points over 10 or 60, -0.5 favours 60 over 100.
    float targetHpStrength;
    // A pointer to a member: each case names the one reward that the test raises, so a single test
    // body serves them all.
    float RewardGroup::* reward;
    float value;
};
struct PreferenceTest : AITest, testing::WithParamInterface<Preference> {};

TEST_P(PreferenceTest, DecidesWhomItStrikes) {
    // Bound by position, so the names have to follow the order of the fields in Preference.
    auto& [name, firstLeft, secondLeft, isOnPoint, targetHpStrength, reward, value] = GetParam();
    add(wire::PawnType::Knight, Player::A, {5, 5});
    auto first = add(wire::PawnType::Knight, Player::B, {5, 4}, firstLeft);
    auto second = add(wire::PawnType::Knight, Player::B, {5, 6}, secondLeft);
    if (isOnPoint) point({5, 6});
    parameters.multipliers.targetHpStrength = targetHpStrength;
    // Without this check the last one would also hold if the second knight had been preferred from
    // the start.
    EXPECT_EQ(request<wire::AttackRequest>().target, first);
    parameters.rewards.*reward = value;
    EXPECT_EQ(request<wire::AttackRequest>().target, second);
}
INSTANTIATE_TEST_SUITE_P(AITest, PreferenceTest,
                         testing::Values(Preference{"Weak", 100, 10, false, 1.6f, &RewardGroup::felling, 300},
                                         Preference{"Hurt", 100, 60, false, 1.6f, &RewardGroup::pursuit, 60},
                                         Preference{"OnAPoint", 60, 100, true, -0.5f, &RewardGroup::siege, 20}),
                         [](auto& info) { return info.param.name; });

TEST(Strengths, BetweenTwoSomeTurnsArePlayedAsTheOne) {
    std::vector<Parameters> strengths(3);
    // The reward carries the index, so each digit of the string tells which strength was used on
    // that turn.
    for (std::size_t i = 0; i < 3; ++i) strengths[i].rewards.kill = float(i);
    auto turnsOf = [&](float strength) {
        std::string turns;
        for (int turn = 0; turn < 4; ++turn)
            turns += fmt::format("{}", parametersOf(strengths, strength, turn).rewards.kill);
        return turns;
    };
    // The fraction is the share of turns that go to the next strength: 0.25 plays one turn in four
    // as 1 and the others as 0, while 1.5 alternates between 1 and 2. A whole 2 is the last index
    // of three and stays there.
    for (auto [strength, turns] : {std::pair(0.f, "0000"), {0.25f, "0001"}, {1.5f, "1212"}, {2.f, "2222"}})
        EXPECT_EQ(turnsOf(strength), turns) << strength;
}

TEST_F(AITest, FinishesOffWhoeverWouldFall) {
    auto knight = add(wire::PawnType::Knight, Player::A, {5, 5});
    add(wire::PawnType::Knight, Player::B, {5, 4});
    // Both opponents stand one square away and differ in hit points alone, 100 against 10, so the
    // distance can't decide.
    auto weak = add(wire::PawnType::Knight, Player::B, {5, 6}, 10);
    EXPECT_EQ(request<wire::AttackRequest>().attacker, knight);
    EXPECT_EQ(request<wire::AttackRequest>().target, weak);
}

TEST_F(AITest, TakesADeadlyPointOnlyInCompany) {
    auto knight = add(wire::PawnType::Knight, Player::A, {4, 5}, 20);
    std::vector<Guid> friends;
    for (int column : {0, 12}) {
        friends.push_back(add(wire::PawnType::Knight, Player::A, {1, column}));
        // With range 0 the friends can't walk to the point themselves, nor come to help; the test
        // moves them by hand later.
        state.pawn(friends.back())->range = 0;
    }
    for (int column : {4, 6}) add(wire::PawnType::Knight, Player::B, {11, column});
    point({7, 5});
    auto takesIt = [&] {
        auto choices = next();
        // If nothing is worth doing, the first choice is EndTurn, so there is an element to read;
        // get_if then gives null and the answer is no.
        auto* move = std::get_if<wire::MovePawnRequest>(&choices[0].request);
        return move && move->mover == knight && move->steps.back() == BoardCoordinates{7, 5};
    };
    parameters.rewards.captureNeutralCapturePoint = 400;
    EXPECT_TRUE(takesIt());
    // 500 against the 400 for the point: falling there now costs more than the capture brings.
    parameters.punishments.sacrifice = 500;
    EXPECT_FALSE(takesIt());
    state.pawn(knight)->hitpoints = 100;
    EXPECT_TRUE(takesIt()) << "he would stand it";
    state.pawn(knight)->hitpoints = 20;
    // The friends come to {5, 4} and {5, 6}, two rows behind the point. The knight is as weak as
    // when he refused, so their company alone changes the answer.
    for (int i : {0, 1}) state.pawn(friends[std::size_t(i)])->coordinates = {5, 4 + 2 * i};
    EXPECT_TRUE(takesIt());
}

TEST_F(AITest, LeavesTheFrontToKnights) {
    const auto cleric = add(wire::PawnType::Cleric, Player::A, {4, 5});
    // Both stand four steps from the point, three rows and one column, so the way there favours
    // neither of them.
    const auto knight = add(wire::PawnType::Knight, Player::A, {4, 7});
    add(wire::PawnType::Knight, Player::B, {12, 6});
    point({7, 6});
    auto mover = [&] { return request<wire::MovePawnRequest>().mover; };
    parameters.rewards.captureNeutralCapturePoint = 400;
    parameters.multipliers.push = 2;
    EXPECT_EQ(mover(), cleric);
    parameters.punishments.vanguard = 150;
    EXPECT_EQ(mover(), knight);
}

TEST_F(AITest, WalksBeforeACrowdOnlyTogether) {
    const auto knight = add(wire::PawnType::Knight, Player::A, {6, 6});
    std::vector<Guid> friends;
    for (int column : {0, 12}) {
        friends.push_back(add(wire::PawnType::Knight, Player::A, {1, column}));
        state.pawn(friends.back())->range = 0;
    }
    const auto target = add(wire::PawnType::Knight, Player::B, {9, 6});
    for (int column : {4, 8}) add(wire::PawnType::Knight, Player::B, {10, column});
    parameters.rewards.attack = 20;
    auto strikes = [&] {
        auto choices = next();
        // The blow is the last choice because a walk has to come before it: the target is three
        // rows away.
        auto* blow = std::get_if<wire::AttackRequest>(&choices.back().request);
        return blow && blow->attacker == knight && blow->target == target;
    };
    EXPECT_TRUE(strikes());
    parameters.punishments.exposure = 60;
    EXPECT_FALSE(strikes());
    // The friends now stand at {7, 5} and {7, 7}, a row ahead of where the knight starts, so he no
    // longer goes out in front alone.
    for (int i : {0, 1}) state.pawn(friends[std::size_t(i)])->coordinates = {7, 5 + 2 * i};
    EXPECT_TRUE(strikes());
}

// Two knights can fell the stronger of two together, if nobody strikes the weaker one.
TEST_F(AITest, SeveralFellWhomNoneCouldAlone) {
    for (int column : {4, 6}) add(wire::PawnType::Knight, Player::A, {5, column});
    auto strong = add(wire::PawnType::Knight, Player::B, {5, 5}, 50);
    add(wire::PawnType::Archer, Player::B, {5, 3}, 60);
    // While teamwork counts for nothing, this small reward is enough to turn the first blow away
    // from the strong one, who needs both knights to fall.
    parameters.rewards.attackTarget.set(wire::PawnType::Archer, 5);
    EXPECT_NE(request<wire::AttackRequest>().target, strong);
    parameters.rewards.teamwork = 20;
    EXPECT_EQ(request<wire::AttackRequest>().target, strong);
}

TEST_F(AITest, TwoNeverStandInAMagesLine) {
    const auto knight = add(wire::PawnType::Knight, Player::A, {4, 5});
    // He can't walk and so stays at {6, 6}; a knight on the point at {6, 5} would share row 6 with
    // him.
    state.pawn(add(wire::PawnType::Knight, Player::A, {6, 6}))->range = 0;
    auto mage = add(wire::PawnType::Mage, Player::B, {11, 6});
    point({6, 5});
    auto takesIt = [&] {
        auto choices = next();
        auto* move = std::get_if<wire::MovePawnRequest>(&choices[0].request);
        return move && move->mover == knight && move->steps.back() == BoardCoordinates{6, 5};
    };
    parameters.rewards.captureNeutralCapturePoint = 400;
    parameters.punishments.alignment = 500;
    EXPECT_TRUE(takesIt()) << "he comes to no place beside them";
    state.pawn(mage)->coordinates = {8, 8};
    EXPECT_FALSE(takesIt());
    // The rocks fill {6, 7} and {6, 4}, the squares at either end of the pair, so the mage finds
    // no place beside them in their row.
    state.obstacles.push_back({.id = id(), .coordinates = {6, 7}});
    state.obstacles.push_back({.id = id(), .coordinates = {6, 4}});
    EXPECT_TRUE(takesIt()) << "rocks stand on both sides";
}

TEST_F(AITest, SkillsAreForOpponentsAndNeverLureAnybodyFromAPoint) {
    // The skill is worth less than nothing by itself, and -1 still lies above the badAction of -10
    // set below. What decides is therefore whom it would hit.
    parameters.rewards.skills.set(wire::SkillType::Charge, -1);
    const auto knight = add(wire::PawnType::Knight, Player::A, {7, 5});
    state.pawn(knight)->skillStates.push_back({wire::SkillType::Charge});
    state.pawn(knight)->range = 0;
    obstacle({7, 8}, crate(10));
    parameters.thresholds.badAction = -10;
    EXPECT_EQ(next()[0].code, RequestCode::EndTurn) << "a crate";
    // He is three rows away, as the crate is three columns away: the distance is the same and the
    // kind of target differs.
    const auto foe = add(wire::PawnType::Archer, Player::B, {10, 5});
    EXPECT_EQ(request<wire::ExecSkillRequest>().target, state.pawn(foe)->coordinates);
    point({7, 5});
    // The knight now stands on a point of his own side, and the 100 for leaving it weighs against
    // a skill as well as against a walk.
    state.capturePoints[0].capturedBy = Player::A;
    parameters.punishments.leavePlayerCapturePoint = 100;
    EXPECT_EQ(next()[0].code, RequestCode::EndTurn);
}

TEST_F(AITest, ArchersShootFromWhereNoKnightStandsBesideThem) {
    add(wire::PawnType::Archer, Player::A, {5, 5});
    const BoardCoordinates knight{9, 5};
    add(wire::PawnType::Knight, Player::B, knight);
    add(wire::PawnType::Mage, Player::B, {9, 7}, 10);
    auto comesBeside = [&] {
        auto at = request<wire::MovePawnRequest>(0).steps.back();
        // If the larger of the two distances is below 2, he ends on one of the squares around the
        // knight, diagonals included.
        return std::max(at.RowDistance(knight), at.ColumnDistance(knight)) < 2;
    };
    parameters.rewards.attackTarget.set(wire::PawnType::Mage, 20);
    parameters.heatmap.dangerZoneBaseValue = -1;    // somebody who likes to be near
    parameters.multipliers.dangerAwareness = 8;
    EXPECT_TRUE(comesBeside());
    parameters.punishments.helplessness = 50;
    EXPECT_FALSE(comesBeside());
    EXPECT_EQ(next().size(), 2u) << "and shoots all the same";
}

TEST_F(AITest, AsksEverybodyWithinThreeTurns) {
    std::set<Guid> pawns, asked;
    for (int i = 0; i < 3; ++i) {
        pawns.insert(add(wire::PawnType::Knight, Player::A, {3, 3 * i}));
        state.player(Player::A).pickingSlots.push_back({.id = state.pawns.back()->id});
    }
    add(wire::PawnType::Knight, Player::B, {12, 0});
    parameters.rewards.rotation = 50;
    for (int turn = 0; turn < 3; ++turn) {
        // The requests aren't carried out, so the turn count is what makes the choice move on to
        // another pawn.
        state.player(Player::A).turns = turn;
        asked.insert(request<wire::MovePawnRequest>().mover);
    }
    // Three answers that fill a set of three different pawns: each of them was asked exactly once.
    EXPECT_EQ(asked, pawns);
}

TEST_F(AITest, WalksUpToStrikeInOneGo) {
    add(wire::PawnType::Knight, Player::A, {5, 5});
    auto foe = add(wire::PawnType::Archer, Player::B, {8, 5});
    // Two steps lead from row 5 to row 7, next to the archer in row 8; the blow follows as the
    // second choice of the same decision.
    EXPECT_EQ(request<wire::MovePawnRequest>(0).steps.size(), 2u);
    EXPECT_EQ(request<wire::AttackRequest>(1).target, foe);
}

TEST_F(AITest, AsksForNothingThatItsStaminaCantPay) {
    add(wire::PawnType::Knight, Player::A, {5, 5});
    add(wire::PawnType::Knight, Player::B, {5, 6});
    // The opponent stands on the next square, so stamina is what holds the blow back. The loop
    // ends before attackCost, where it could be paid.
    for (state.staminaPoints = 0; state.staminaPoints < gameplay.staminaConstants.attackCost; ++state.staminaPoints)
        for (auto& choice : next()) EXPECT_NE(choice.code, RequestCode::AttackPawn) << state.staminaPoints;
}

TEST_F(AITest, TakesAFreePointAndStaysUntilItHoldsIt) {
    auto knight = add(wire::PawnType::Knight, Player::A, {5, 5});
    point({7, 5});
    point({7, 11});
    parameters.multipliers.push = 2;
    // The nearer point is two steps away, the other eight. The parentheses around the braces are
    // needed, or the macro would split its arguments at the comma.
    EXPECT_EQ(request<wire::MovePawnRequest>().steps.back(), (BoardCoordinates{7, 5}));
    state.pawn(knight)->coordinates = {7, 5};
    // He was put there by hand and the point is still neutral, so it's the punishment for leaving
    // a neutral point that has to hold him.
    parameters.punishments.leaveNeutralCapturePoint = 20;
    EXPECT_EQ(next()[0].code, RequestCode::EndTurn);
}

TEST_F(AITest, LeavesItsPointOnlyWhereNobodyComesAndTheOthersHoldMore) {
    add(wire::PawnType::Knight, Player::A, {7, 1});
    auto near = add(wire::PawnType::Knight, Player::B, {7, 4});
    for (int column : {1, 6, 11}) {
        point({7, column});
        // A holds one point and B two; being behind is one of the two conditions for leaving, the
        // other is that no opponent is near.
        state.capturePoints.back().capturedBy = column == 1 ? Player::A : Player::B;
    }
    parameters.multipliers.push = 2;
    parameters.punishments.desertion = 200;
    EXPECT_EQ(next()[0].code, RequestCode::EndTurn);
    // From three columns away the opponent goes to five rows and five columns away, too far to
    // come for the point.
    state.pawn(near)->coordinates = {12, 6};
    EXPECT_EQ(next()[0].code, RequestCode::MovePawn);
    // A now holds two points against one, so it stays although the opponent is as far away as
    // before.
    state.capturePoints[1].capturedBy = Player::A;
    EXPECT_EQ(next()[0].code, RequestCode::EndTurn);
}

TEST_F(AITest, WaitsForABetterMomentUnlessFlamesBurnItsCommander) {
    auto knight = add(wire::PawnType::Knight, Player::A, {3, 5});
    add(wire::PawnType::Archer, Player::B, {10, 5});
    point({7, 5});
    parameters.multipliers.push = 2;
    parameters.multipliers.dangerAwareness = 50;
    // The point is four rows away, so two squares a turn mean that he would have to stop on the
    // way, in danger.
    state.pawn(knight)->range = 2;
    EXPECT_EQ(next()[0].code, RequestCode::EndTurn);
    state.capturePoints[0].capturedBy = Player::B;
    // Row 5 is 3 + 2: once the point belongs to the opponent, he goes as far as his range allows
    // in spite of the same danger.
    EXPECT_EQ(request<wire::MovePawnRequest>().steps.back().row, 5);
}

TEST_F(AITest, BehindItSendsTheNearestWhoHasNobodyToStrikeToAFreePoint) {
    add(wire::PawnType::Knight, Player::A, {4, 5});
    // He is ten steps from the point and the other knight nine, but the other has an opponent
    // beside him. Having nobody to strike counts before the shorter way.
    const auto idle = add(wire::PawnType::Knight, Player::A, {3, 7});
    add(wire::PawnType::Knight, Player::B, {4, 4});
    point({12, 6});
    parameters.rewards.reclaim = 100;
    EXPECT_EQ(next()[0].code, RequestCode::AttackPawn);
    state.capturePoints[0].capturedBy = Player::B;
    EXPECT_EQ(request<wire::MovePawnRequest>().mover, idle);
}

TEST_F(AITest, TheLastOneLeavesHisPointForABlow) {
    add(wire::PawnType::Knight, Player::A, {7, 5});
    add(wire::PawnType::Mage, Player::B, {7, 8});
    point({7, 5});
    state.capturePoints[0].capturedBy = Player::A;
    parameters.punishments.leavePlayerCapturePoint = 700;
    EXPECT_EQ(next()[0].code, RequestCode::EndTurn);
    // 1000 for the last one's blow against the 700 for leaving his point.
    parameters.rewards.lastStand = 1000;
    EXPECT_EQ(next().size(), 2u) << "a step and a blow";
    // A second knight ends the exception, even one who is far away and can't walk.
    state.pawn(add(wire::PawnType::Knight, Player::A, {1, 0}))->range = 0;
    EXPECT_EQ(next()[0].code, RequestCode::EndTurn);
}

TEST_F(AITest, TheWoundedShunDanger) {
    auto knight = add(wire::PawnType::Knight, Player::A, {3, 5});
    add(wire::PawnType::Archer, Player::B, {10, 5});
    point({11, 5});
    parameters.multipliers.push = 2;
    parameters.multipliers.dangerAwareness = 2;
    parameters.multipliers.wounds = 10;
    EXPECT_GT(request<wire::MovePawnRequest>().steps.back().row, 3);
    // Nothing else on the board changes; his wounds make the same danger weigh more than the push
    // towards the point.
    state.pawn(knight)->hitpoints = 10;
    EXPECT_EQ(next()[0].code, RequestCode::EndTurn);
}

TEST_F(AITest, ClericsHealRatherThanStrikeIfThatSavesSomebody) {
    add(wire::PawnType::Cleric, Player::A, {5, 5});
    const auto archer = add(wire::PawnType::Archer, Player::A, {5, 6});
    const auto foe = add(wire::PawnType::Knight, Player::B, {5, 4});
    // Measured while the archer is unhurt, then set as his hit points: the knight's next blow
    // would fell him exactly, and a little healing would save him.
    const int blow = estimatedDamage({gameplay, random}, *state.pawn(foe), *state.pawn(archer)).amount;
    state.pawn(archer)->hitpoints = blow;
    // Ordinary healing is worth nothing here, so the 50 for an attack wins until rescue counts.
    parameters.multipliers.heal = 0;
    parameters.rewards.attack = 50;
    EXPECT_EQ(request<wire::AttackRequest>().target, foe);
    parameters.rewards.rescue = 500;
    // A cleric heals a friend through the same request with which he strikes an opponent, so the
    // target tells which of the two was chosen.
    EXPECT_EQ(request<wire::AttackRequest>().target, archer);
    // With 1 left, healing doesn't lift him above the blow; with blow + 1 he survives without it.
    // Neither is a rescue, so the cleric strikes.
    for (int left : {1, blow + 1}) {
        state.pawn(archer)->hitpoints = left;
        EXPECT_EQ(request<wire::AttackRequest>().target, foe) << "he falls all the same, or not at all";
    }
}

TEST_F(AITest, HealsTheWoundedAndSparesItsFriends) {
    add(wire::PawnType::Cleric, Player::A, {5, 5});
    auto wounded = add(wire::PawnType::Knight, Player::A, {5, 6}, 20);
    EXPECT_EQ(request<wire::AttackRequest>().target, wounded);

    // A mage's blow to the far one would go through the friend between them.
    state.pawns.clear();
    // Clearing the pawns took the commanders along, so both sides get one again for the new scene.
    for (auto side : {Player::A, Player::B}) commander(side);
    add(wire::PawnType::Mage, Player::A, {5, 5});
    add(wire::PawnType::Knight, Player::A, {5, 6});
    add(wire::PawnType::Knight, Player::B, {5, 7});
    auto free = add(wire::PawnType::Knight, Player::B, {8, 5});
    parameters.punishments.friendlyFire = 5;
    EXPECT_EQ(request<wire::AttackRequest>().target, free);
}

TEST_F(AITest, WeighsWholeTurnsByWhatTheOpponentAnswers) {
    const auto cleric = add(wire::PawnType::Cleric, Player::A, {5, 5});
    point({7, 5});
    for (int column : {4, 5, 6}) add(wire::PawnType::Knight, Player::B, {11, column});
    parameters.rewards.captureNeutralCapturePoint = 50;
    EXPECT_EQ(request<wire::MovePawnRequest>().steps.back(), (BoardCoordinates{7, 5}));
    parameters.foresight = {.turns = 4, .variety = 1, .hero = 1, .flame = 0.4f, .walk = 0.05f};
    // With one hit point left a single blow is enough, and the opponents stand four rows beyond
    // the point.
    state.pawn(cleric)->hitpoints = 1;
    EXPECT_EQ(next()[0].code, RequestCode::EndTurn) << "he would fall there at once";
    // Row 13 is six rows from the point instead of four. The commander keeps his square.
    for (auto& pawn : state.pawns)
        if (pawn->player() == Player::B && !pawn->isCommander()) (*pawn).coordinates.row = 13;
    EXPECT_EQ(next()[0].code, RequestCode::MovePawn) << "nobody comes that far";
}

TEST_F(AITest, NobodyTakesAFlameAloneWhereTwoWouldFellHim) {
    const auto archer = add(wire::PawnType::Archer, Player::A, {4, 6}, 40);
    std::vector<Guid> friends;
    for (int column : {0, 6, 12}) {
        friends.push_back(add(wire::PawnType::Knight, Player::A, {1, column}));
        state.pawn(friends.back())->range = 0;
    }
    for (int column : {5, 7}) add(wire::PawnType::Knight, Player::B, {11, column});
    point({7, 6});
    parameters.rewards.captureNeutralCapturePoint = 50;
    parameters.foresight = {.turns = 3, .variety = 1, .hero = 0.5f, .flame = 3, .distance = 0.1f};
    auto takesIt = [&] {
        // The walk may stand anywhere among the choices, so the whole list is searched and not
        // just its beginning.
        return std::ranges::any_of(next(), [&](auto& choice) {
            auto* walk = std::get_if<wire::MovePawnRequest>(&choice.request);
            return walk && walk->mover == archer && walk->steps.back() == BoardCoordinates{7, 6};
        });
    };
    EXPECT_TRUE(takesIt());
    // The same walk is now refused: with 40 hit points the two knights would fell him together,
    // with the 100 below they wouldn't.
    parameters.foresight.caution = 2;
    EXPECT_FALSE(takesIt());
    state.pawn(archer)->hitpoints = 100;
    EXPECT_TRUE(takesIt()) << "he would stand it";
}

TEST_F(AITest, WhoStandsInTheWayOfAStrikerMakesRoomForHim) {
    add(wire::PawnType::Knight, Player::A, {5, 6}, 40);
    for (int row : {7, 9}) add(wire::PawnType::Knight, Player::B, {row, 6});
    // Rocks close row 7 except for column 6, where the first opponent stands. The second can come
    // to the knight only through that square.
    for (int column = 0; column < 13; ++column)
        if (column != 6) state.obstacles.push_back({.id = id(), .coordinates = {7, column}});
    // Built anew on each call, so the change to pointsPerTurn below is taken into account.
    auto danger = [&] { return Threats({gameplay, random}, state, Player::A).dangerOf(0); };
    EXPECT_GT(danger(), 0);
    gameplay.staminaConstants.pointsPerTurn = 6;
    // One blow alone doesn't fell a knight with 40 hit points, so no danger is left once the
    // second opponent can't arrive.
    EXPECT_EQ(danger(), 0) << "the second has too far to go";
}

TEST_F(AITest, WhoCanDoNothingComesNearerUnlessHeWouldFall) {
    parameters.foresight = {.turns = 2, .hero = 1, .walk = 0.05f};
    const auto knight = add(wire::PawnType::Knight, Player::A, {2, 5});
    const auto farthest = add(wire::PawnType::Knight, Player::A, {1, 6});
    const auto opponent = add(wire::PawnType::Knight, Player::B, {12, 5});
    // Gathers the movers in a set, since it matters who walks and not in which order.
    auto walkers = [&] {
        std::set<Guid> all;
        for (auto& choice : next())
            if (auto* walk = std::get_if<wire::MovePawnRequest>(&choice.request)) all.insert(walk->mover);
        return all;
    };
    EXPECT_EQ(walkers(), (std::set{knight, farthest}));
    // The opponent is now five rows from the knight instead of ten, and one hit point makes coming
    // nearer deadly for him.
    state.pawn(opponent)->coordinates = {7, 5};
    state.pawn(knight)->hitpoints = 1;
    EXPECT_EQ(walkers(), std::set{farthest});
}

TEST_F(AITest, PutsOutTheFlameThatWouldFellItsCommanderRatherThanFellSomebody) {
    const auto knight = add(wire::PawnType::Knight, Player::A, {7, 5});
    // Two columns to one side waits an easy kill worth 50, two columns to the other the point
    // worth 30. By these rewards the kill would win; the commander's last hit point turns the
    // choice round.
    add(wire::PawnType::Knight, Player::B, {7, 3}, 1);
    add(wire::PawnType::Knight, Player::B, {13, 9});
    point({7, 7});
    state.capturePoints.back().capturedBy = Player::B;
    state.commander(Player::A)->hitpoints = 1;
    parameters.rewards.kill = 50, parameters.rewards.captureOpponentCapturePoint = 30;
    parameters.foresight = {.turns = 3, .hero = 1, .commander = 1, .flame = 0.1f};
    const auto walk = request<wire::MovePawnRequest>();
    EXPECT_EQ(walk.mover, knight);
    // The mover alone proves little, since a walk towards the weak knight would have the same one;
    // the last step tells where he went.
    EXPECT_EQ(walk.steps.back(), (BoardCoordinates{7, 7}));
}

}
}
