/*
 * Checks how a match ends and what it is worth. Some tests call judge or MatchResultService
 * directly with a hand-made MatchCourse, others play through Match and read the result from its
 * responses, its event or its course. Both knights stand side by side from the start, and B has no
 * other, so a single deadly blow is enough to finish a match.
 */
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "tests/rules/MatchFixture.h"

namespace tindlewick::rules {
using testing::ElementsAre, testing::FloatEq;
using wire::MatchActionType, wire::MatchResultReason, wire::RequestCode;

struct MatchEndTest : MatchTest {
    // These initialisers run after the constructor of MatchTest, so the commanders are already on
    // the board and have taken the first two ids.
    Guid knightA = add(PawnType::Knight, Player::A, {5, 5}), knightB = add(PawnType::Knight, Player::B, {5, 6});
    void fell(const Guid& id) { state.remove(*state.pawn(id)); }
};

TEST_F(MatchEndTest, IsJudgedInOnePlace) {
    struct Case {
        std::string what;
        std::function<void(MatchState&, MatchCourse&)> happens;
        std::optional<MatchEnd> end;
    };
    auto falls = [](MatchState& state, std::initializer_list<const PawnState*> pawns) {
        for (auto* pawn : pawns) state.remove(*pawn);
    };
    // Ids are kept rather than pointers, because each case looks its pawns up in its own copy of
    // the state.
    auto kingA = state.commander(Player::A)->id, kingB = state.commander(Player::B)->id;
    // A winner of None stands for a draw, as when both kings fall or nobody fights for 40 turns.
    // Losing the last knight decides nothing while the phase is Placing.
    for (auto& [what, happens, end] : std::vector<Case>{
             {"nothing", [](auto&, auto&) {}, {}},
             {"a king", [&](auto& s, auto&) { falls(s, {s.pawn(kingA)}); },
              MatchEnd{Player::B, MatchResultReason::KingSlayed}},
             {"both", [&](auto& s, auto&) { falls(s, {s.pawn(kingA), s.pawn(kingB)}); },
              MatchEnd{Player::None, MatchResultReason::KingSlayed}},
             {"the last knight", [&](auto& s, auto&) { falls(s, {s.pawn(knightB)}); },
              MatchEnd{Player::A, MatchResultReason::LastKnightKilled}},
             {"while placing", [&](auto& s, auto&) { falls(s, {s.pawn(knightB)}), s.phase = MatchPhase::Placing; }, {}},
             {"a surrender out of turn", [](auto&, auto& c) { c.surrendered = Player::B; },
              MatchEnd{Player::A, MatchResultReason::Surrender}},
             {"gone", [](auto&, auto& c) { c.a.secondsAway = 1000; },
              MatchEnd{Player::B, MatchResultReason::Disconnect}},
             {"asleep", [](auto&, auto& c) { c.b.idleTurns = 3; }, MatchEnd{Player::A, MatchResultReason::IdleTurns}},
             {"peace", [](auto&, auto& c) { c.quietTurns = 40; },
              MatchEnd{Player::None, MatchResultReason::TurnsWithoutFight}}}) {
        // Working on a copy keeps the fallen pawns of one case out of the next.
        auto now = state;
        MatchCourse course;
        happens(now, course);
        EXPECT_EQ(judge(now, course), end) << what;
    }
}

TEST_F(MatchEndTest, IsToldOnceWithWhatMadeIt) {
    // A blow does 25, so 20 hitpoints make it deadly. It must be set before begin(), which hands
    // the state to the match.
    state.pawn(knightB)->hitpoints = 20;
    begin();
    auto result = match.Handle(RequestCode::AttackPawn, wire::AttackRequest{knightA, knightB, TargetType::Pawn});
    ASSERT_EQ(result.responses.size(), 2u);
    auto& end = std::get<wire::MatchResultResponse>(result.responses[1].data);
    EXPECT_EQ(end.winningPlayer, Player::A);
    EXPECT_EQ(end.reason, MatchResultReason::LastKnightKilled);
    // A kill of ancient power 7 counts twice that, the blow itself 10.
    EXPECT_EQ(end.playerAScoreFinal, 24);
    // The kill brought two responses, the attack and the result. A request after the end brings
    // one, so the result is not told again.
    EXPECT_EQ(match.Handle(RequestCode::EndTurn).responses.size(), 1u);
}

TEST_F(MatchEndTest, WhatASkillStrikesScoresButNotTheOwn) {
    auto friendly = add(PawnType::Mage, Player::A, {4, 6}), other = add(PawnType::Mage, Player::B, {6, 6});
    for (auto& id : {knightB, friendly}) state.pawn(id)->hitpoints = 1;
    // With both modifiers at 1 each struck pawn loses 25: the two with 1 hitpoint fall, the other
    // mage keeps 75.
    skill(SkillType::MightySlash).floatMetadata = {{"damageModifierPrimary", 1.f}, {"damageModifierSecondary", 1.f}};
    use(knightA, SkillType::MightySlash, {5, 6});
    ASSERT_FALSE(pawn(friendly));
    ASSERT_TRUE(pawn(other));
    std::vector<std::pair<MatchActionType, int>> scored;
    for (auto& action : match.course().a.actions) scored.push_back({action.type, action.score});
    // The 14 is the kill of knightB, 7 times 2, and the two tens are the blows on knightB and the
    // other mage. The friendly mage dies as well but adds neither a kill nor an attack.
    EXPECT_THAT(scored, ElementsAre(std::pair(MatchActionType::Kills, 14), std::pair(MatchActionType::Attack, 10),
                                    std::pair(MatchActionType::Attack, 10)));
}

// By hand, with the constants of the fixture.
TEST_F(MatchEndTest, ScoresFollowTheFormula) {
    Rules rules{gameplay, random};
    MatchCourse course{.seconds = 25};
    course.a.actions = {{MatchActionType::Attack, 50},
                        {MatchActionType::Attack, 10},
                        {MatchActionType::Heal, 99},
                        {MatchActionType::Kills, 14},
                        {MatchActionType::CommanderAttack, 13}};
    auto result = MatchResultService::Create(rules, course, {Player::A, MatchResultReason::KingSlayed});
    EXPECT_EQ(result.playerAScoreFinal, 67) << "30 + 10 + 14 + 13: one blow counts 30 at the most, a heal nothing";
    auto values = [](auto& score) {
        std::vector<float> values;
        for (auto& modifier : score.modifiers) values.push_back(modifier.modifier);
        return values;
    };
    // The first value is (67 - 10) / (110 - 10) = 0.57, the second 25 of 100 seconds = 0.25, the
    // third the winner's bonus.
    EXPECT_THAT(values(result.matchScorePlayerA), ElementsAre(FloatEq(0.57f), FloatEq(0.25f), FloatEq(1.5f)));
    // A score of 0 would give -0.1 by the same formula but is held at 0, and the loser's list has
    // no third entry.
    EXPECT_THAT(values(result.matchScorePlayerB), ElementsAre(FloatEq(0), FloatEq(0.25f)));
}

TEST_F(MatchEndTest, RewardsFollowHowLongAndHowWellOneFought) {
    Random random;
    // The shipped configuration is used here instead of the fixture's, so the cases give bounds
    // that should survive some tuning rather than exact values.
    auto real = readRecord<wire::GetGameplayConfigurationResponse>(ASSETS_FOLDER "/Configuration/Gameplay.json");
    Rules rules{real, random};
    struct Case {
        const char* what;
        float minutes;
        int points;
        MatchResultReason reason;
        // The winner has just a lower bound. Equal bounds for the loser, such as 0 and 0, demand
        // that exact value.
        float wonLeast, lostLeast, lostMost;
    };
    for (auto& [what, minutes, points, reason, wonLeast, lostLeast, lostMost] :
         {Case{"fought to its end", 6, 200, MatchResultReason::KingSlayed, 1, 1, 1},
          Case{"won quickly", 2.5f, 200, MatchResultReason::LastKnightKilled, 1, 1, 1},
          Case{"given up at once", 0.2f, 0, MatchResultReason::Surrender, 0.5f, 0, 0},
          Case{"left before it began", 0, 0, MatchResultReason::UserNotJoined, 0.5f, 0, 0},
          Case{"given up late", 6, 200, MatchResultReason::Surrender, 0.8f, 0.8f, 1}}) {
        MatchCourse course{.seconds = minutes * 60};
        // Both sides get the same points, so a difference between their rewards comes from who won
        // and why.
        for (auto* side : {&course.a, &course.b}) side->actions = {{MatchActionType::Kills, points}};
        auto result = MatchResultService::Create(rules, course, {Player::A, reason});
        EXPECT_GE(result.rewardMultiplierA, wonLeast) << what;
        EXPECT_GE(result.rewardMultiplierB, lostLeast) << what;
        EXPECT_LE(result.rewardMultiplierB, lostMost) << what;
    }
}

TEST_F(MatchEndTest, HoldingPointsScores) {
    for (int column : {5, 6}) state.capturePoints.push_back({id(), {{5, column}}, Player::A});
    // The knight would otherwise stand on {5, 6}, one of the two points that A is to hold.
    state.pawn(knightB)->coordinates = {9, 9};
    endTurn();
    ASSERT_EQ(match.course().a.actions.size(), 1u);
    // Two points give 2 * 20 / 3 = 13.3, cut to 13. Rounding each point first would give 12.
    EXPECT_EQ(match.course().a.actions[0].score, 13) << "20 / 3 for each point ahead";
}

TEST_F(MatchEndTest, ThreeTurnsAsleepLoseIt) {
    begin();
    std::vector<wire::MatchResultResponse> results;
    // The end is brought about by the clock and not by a request, so it is picked up from the
    // event.
    match.OnEvent = [&](auto& result) {
        for (auto& response : result.responses)
            if (auto* end = std::get_if<wire::MatchResultResponse>(&response.data)) results.push_back(*end);
    };
    // A ends its turns by hand while B lets all 60 seconds run out. B's third idle turn is the
    // sixth in all, so the loop is just long enough.
    for (int turn = 0; turn < 6 && results.empty(); ++turn) {
        if (match.state().currentPlayer == Player::A) endTurn();
        else
            for (int second = 0; second < 60; ++second) match.Tick(1);
    }
    ASSERT_EQ(results.size(), 1u);
    EXPECT_EQ(results[0].reason, MatchResultReason::IdleTurns);
    EXPECT_EQ(results[0].winningPlayer, Player::A);
}

TEST_F(MatchEndTest, ASavedMatchGoesOnFromThere) {
    begin();
    // One second on the clock tells a restored match, at 59, from one that merely started again at
    // 60.
    match.Tick(1);
    Match later(gameplay, random);
    // Two parts are needed: the records carry the state, and save() carries what the match keeps
    // besides.
    later.restore(MatchRecords::From(match.state()), match.save());
    EXPECT_EQ(later.save(), match.save());
    EXPECT_EQ(later.timer().timer, 59);
    EXPECT_TRUE(later.Handle(RequestCode::AttackPawn, wire::AttackRequest{knightA, knightB, TargetType::Pawn}).isOk());
}

}
