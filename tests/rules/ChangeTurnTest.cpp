/*
 * Follows a match from turn to turn: picking, placing ghosts, and then what the end of a turn does
 * to capture points, commanders, healing, range and stamina. Tests of the early phases set up a
 * full match with fromTheBeginning(), the others put pawns straight into the fixture's state.
 * Moves are tested here too, and so are the two layers of refusal: what the match answers to a
 * request, and the stricter question refusal() puts to requests from players.
 */
#include "tests/rules/MatchFixture.h"

#include "rules/Beginning.h"
#include "rules/LegalActions.h"

namespace tindlewick::rules {
using testing::ElementsAre;
using wire::RequestCode, wire::ResponseCode;

struct ChangeTurnTest : MatchTest {
    // Replaces the fixture's match with one at its first turn. A's zone is row 1 and B's row 13,
    // each 13 columns wide from column 0, with three capture points of one square each in row 7.
    void fromTheBeginning() {
        auto layout = board::Layout::Empty();
        for (int column = 0; column < 13; ++column) {
            layout.zones.push_back({{1, column}, Player::A});
            layout.zones.push_back({{13, column}, Player::B});
        }
        for (int column : {1, 6, 11}) layout.capturePoints.push_back({id(), {{7, column}}, Player::None});
        // Both sides get the same army of twelve, three pawns of each of four types. No ids are
        // set here, so tests take them from the match's own armory.
        Army army;
        for (int i = 0; i < 12; ++i)
            army.armory.push_back({.type = PawnType(i % 4),
                                   .range = 3,
                                   .maxRange = 3,
                                   .hitpoints = 100,
                                   .maxHitpoints = 100,
                                   .attack = 50,
                                   .defense = 25});
        army.commander = {.type = PawnType::Commander, .hitpoints = 100, .maxHitpoints = 100};
        match.Init(beginMatch(match.rules(), layout, army, army, Player::A));
    }
};

// Nobody does anything: the match must still reach its fight, each side placing and picking twice in the middle.
TEST_F(ChangeTurnTest, AMatchReachesItsFightByItself) {
    fromTheBeginning();
    std::string sides;
    std::vector<ResponseCode> codes;
    while (match.state().phase != MatchPhase::Playing) {
        // Stops the test if the phases never reach Playing; otherwise the loop would run forever.
        ASSERT_LT(sides.size(), 20u);
        sides += match.state().currentPlayer == Player::A ? 'A' : 'B';
        // Only the answers to the last turn are kept, the one that leads into the fight and brings
        // the summoned pawns.
        codes.clear();
        for (auto& response : match.Handle(RequestCode::EndTurn).responses) codes.push_back(response.code());
    }
    EXPECT_EQ(sides, "ABBAABBA");
    EXPECT_THAT(codes, ElementsAre(ResponseCode::TurnChanged, ResponseCode::SummonPawns));
    EXPECT_EQ(match.state().currentPlayer, Player::A) << "who placed last begins";
    // Each picking turn is filled up to four and each side has two of them, so 2 * 8 pawns and the
    // two commanders make 18.
    EXPECT_EQ(match.state().pawns.size(), 18u);
    EXPECT_EQ(match.state().staminaPoints, 12);
    for (int stamina : {15, 12, 12}) {    // more for the first turn of whoever comes second
        match.Handle(RequestCode::EndTurn);
        EXPECT_EQ(match.state().staminaPoints, stamina);
    }
}

TEST_F(ChangeTurnTest, ATurnOfPicksIsFilledUpAndLocked) {
    fromTheBeginning();
    // A copy, so the ids stay at hand whatever the requests do to the match.
    auto armory = *match.state().player(Player::A).armory;
    auto pick = [&](RequestCode code, Guid id) { return refused(code, wire::PickingRequest{id}); };
    EXPECT_EQ(pick(RequestCode::Pick, armory[5].id), "ok");
    EXPECT_EQ(pick(RequestCode::Pick, armory[5].id), "-1 Already picked");
    EXPECT_EQ(pick(RequestCode::Pick, id()), "-1 Invalid pick");
    EXPECT_EQ(pick(RequestCode::Pick, {}), "-1 Invalid pick");
    EXPECT_EQ(pick(RequestCode::Unpick, armory[0].id), "-1 Not picked");
    // The second id repeats the first and the whole request is dropped. Had armory[1] been kept,
    // it would come before armory[0] in the list at the end.
    EXPECT_EQ(refused(RequestCode::MultiPick, wire::MultiPickingRequest{{armory[1].id, armory[1].id}}),
              "-1 Already picked");
    EXPECT_EQ(refused(RequestCode::MultiPick, wire::MultiPickingRequest{}), "ok");

    // Ending the turn fills the open places with the first pawns of the armory not yet picked:
    // after 5 come 0, 1 and 2.
    endTurn();
    std::vector<Guid> picked;
    for (auto& slot : match.state().player(Player::A).pickingSlots) {
        EXPECT_TRUE(slot.locked);
        if (slot.id) picked.push_back(slot.id);
    }
    EXPECT_THAT(picked, ElementsAre(armory[5].id, armory[0].id, armory[1].id, armory[2].id));
}

TEST_F(ChangeTurnTest, GhostsStandOnFreeSquaresOnly) {
    fromTheBeginning();
    while (match.state().phase != MatchPhase::Placing) endTurn();
    auto side = match.state().currentPlayer;
    auto slots = match.state().player(side).pickingSlots;
    auto place = [&](Guid id, BoardCoordinates square) {
        return refused(RequestCode::PlaceGhost, wire::PlaceGhostRequest{id, square});
    };
    // Placing opens with A, whose zone is row 1, so these squares are in the right zone and only
    // the reason under test can refuse them.
    EXPECT_EQ(place(slots[0].id, {1, 3}), "ok");
    EXPECT_EQ(place(slots[1].id, {1, 3}), "-16 Placing onto a occupied tile is not allowed");
    // A ghost can't be moved by placing it again, not even onto a free square; it has to be
    // removed first.
    EXPECT_EQ(place(slots[0].id, {1, 4}), "-16 Placing a ghost that already exists");
    EXPECT_EQ(place(id(), {1, 4}), "-16 Placing a ghost that does not exist in the armory");
    // The square is free on the board, but the two placings collide with each other, so a request
    // must also be checked against itself.
    EXPECT_EQ(refused(RequestCode::MultiPlaceGhost,
                      wire::MultiPlaceGhostRequest{{{slots[1].id, {1, 5}}, {slots[2].id, {1, 5}}}}),
              "-16 Placing onto a occupied tile is not allowed");
    EXPECT_EQ(refused(RequestCode::RemoveGhost, wire::RemoveGhostRequest{slots[0].id}), "ok");
    EXPECT_EQ(refused(RequestCode::RemoveGhost, wire::RemoveGhostRequest{slots[0].id}), "-16 Ghost not found");
}

TEST_F(ChangeTurnTest, PointsHurtTheCommanderWhoHoldsFewer) {
    for (int column : {1, 6, 11}) state.capturePoints.push_back({id(), {{7, column}}, Player::None});
    // A point without squares can't be held by anyone; it must neither be captured nor upset the
    // count.
    state.capturePoints.push_back({id(), {}, Player::None});
    auto knight = add(PawnType::Knight, Player::A, {7, 6});
    add(PawnType::Knight, Player::A, {7, 11});
    add(PawnType::Knight, Player::B, {3, 3});
    auto king = state.commander(Player::B)->id;
    auto turn = endTurn();
    // The order of the actions is part of what is checked: captures come first, then the hit on
    // the commander. std::get throws if another payload stands there.
    auto& captures = std::get<wire::PointCapturePayload>(turn.actions[0].data).captures;
    ASSERT_EQ(captures.size(), 2u);
    EXPECT_EQ(captures[0].pawn, knight);
    auto& hit = std::get<wire::CommanderHitPayload>(turn.actions[1].data);
    // A holds two points and B none, so B's commander pays, falling from 100 to 75.
    EXPECT_EQ(hit.damage, 25);
    EXPECT_THAT(hit.capturePoints, ElementsAre(BoardCoordinates{7, 6}, BoardCoordinates{7, 11}));
    EXPECT_EQ(hitpoints(king), 75);
    EXPECT_TRUE(std::get<wire::PointCapturePayload>(endTurn().actions[0].data).captures.empty())
        << "it holds them already";

    // The damage table is emptied with no begin() after it, so the running match has to see the
    // change when the turn ends.
    gameplay.capturePointDamage.clear();
    EXPECT_EQ(endTurn().actions.size(), 4u) << "no measure, no hit";
}

TEST_F(ChangeTurnTest, WhoseTurnEndedHealsAndTheOtherIsFresh) {
    // Lacks 5 hitpoints with a selfHeal of 8: the amount reported is the 5 really gained, not the
    // 8 on offer.
    auto own = add({.coordinates = {5, 5},
                    .type = PawnType::Knight,
                    .player = Player::A,
                    .hitpoints = 95,
                    .maxHitpoints = 100,
                    .selfHeal = 8});
    // Has plenty to heal but belongs to the side whose turn is starting, so its hitpoints stay at
    // 50 while its range goes back from 1 to 4.
    auto foe = add({.coordinates = {9, 9},
                    .type = PawnType::Knight,
                    .player = Player::B,
                    .range = 1,
                    .maxRange = 4,
                    .hitpoints = 50,
                    .maxHitpoints = 100,
                    .selfHeal = 8});
    // The fixture's side would otherwise not count as new to the match, and the larger stamina of
    // 15 is given only for a first turn.
    state.player(Player::B).turns = 0;
    auto turn = endTurn();
    auto& healings = std::get<wire::SelfHealPayload>(turn.actions.back().data).healings;
    ASSERT_EQ(healings.size(), 1u);
    EXPECT_EQ(healings[0].heal, 5);
    EXPECT_EQ(hitpoints(own), 100);
    EXPECT_EQ(hitpoints(foe), 50);
    EXPECT_EQ(pawn(foe)->range, 4);
    EXPECT_EQ(turn.stamina, 15) << "more for a side that has had no turn yet";
}

TEST_F(ChangeTurnTest, AMoveCostsEachStep) {
    auto knight = add(PawnType::Knight, Player::A, {5, 5});
    add(PawnType::Knight, Player::B, {5, 8});
    obstacle({6, 5}, crate(1));
    auto move = [&](std::vector<BoardCoordinates> steps) {
        return refused(RequestCode::MovePawn, wire::MovePawnRequest{knight, steps});
    };
    EXPECT_EQ(move({}), "-12 Not a valid move");
    // Steps go along a row or a column; a diagonal one is no valid step.
    EXPECT_EQ(move({{6, 6}}), "-12 Not a valid move");
    // The extreme values must be refused like any other distant square, without the distance
    // calculation overflowing on the way.
    EXPECT_EQ(move({{INT32_MIN, INT32_MAX}}), "-12 Not a valid move");
    EXPECT_EQ(move({{6, 5}}), "-12 Moving onto a obstacle tile is not allowed");
    // The first two squares are free and only the last is taken, yet nothing is moved: the checks
    // that follow still start from {5, 5}.
    EXPECT_EQ(move({{5, 6}, {5, 7}, {5, 8}}), "-12 Moving onto a occupied tile is not allowed");
    EXPECT_EQ(move({{5, 6}, {5, 5}}), "-12 Moving onto a occupied tile is not allowed") << "its own square";
    EXPECT_EQ(move({{4, 5}, {3, 5}, {2, 5}, {1, 5}, {1, 4}}), "-12 Not enough range");
    auto moved =
        ask<wire::MovePawnResponse>(RequestCode::MovePawn, wire::MovePawnRequest{knight, {{5, 6}, {5, 7}, {4, 7}}});
    EXPECT_EQ(moved.from, (BoardCoordinates{5, 5}));
    EXPECT_EQ(moved.range, 1);
    EXPECT_EQ(moved.stamina, 9);
    // Two free steps within range, but only one point of stamina: the whole path has to be
    // affordable before the first step is taken.
    state.staminaPoints = 1;
    begin();
    EXPECT_EQ(move({{5, 6}, {5, 7}}), "-12 Not enough stamina");
}

// What a player may do is less than what the rules themselves refuse.
TEST_F(ChangeTurnTest, RequestsFromOutsideAreAskedMore) {
    auto knight =
        add({.coordinates = {1, 0}, .type = PawnType::Knight, .player = Player::A, .skills = {SkillType::Charge}});
    auto archer = add(PawnType::Archer, Player::A, {5, 5}), foe = add(PawnType::Mage, Player::B, {5, 7});
    // Stands between archer and foe and can't be broken, so it serves two checks: as cover for the
    // foe and as a target itself.
    auto wall = obstacle({5, 6}, {.nonDestructible = {{}}});
    auto frozen = add(PawnType::Knight, Player::A, {9, 9});
    give(frozen, StatusEffectType::Freeze, 1, false, true);
    state.pawn(knight)->skillStates[0].cooldown = 1;
    begin();

    using namespace wire;
    // Hides the fixture's ask() on purpose of this test: it only puts the question to refusal()
    // and sends nothing, so no check affects the next. An empty text means the request is allowed.
    // The state is read anew on each call, which is why it still works after fromTheBeginning().
    auto ask = [&](RequestCode code, MatchRequest message) {
        auto error = refusal(match.rules(), match.state(), code, message);
        return error ? error->message : "";
    };
    // Rows count from 1 but columns from 0, so row 0 is off the board although column 0 is on it.
    EXPECT_EQ(ask(RequestCode::MovePawn, MovePawnRequest{knight, {{0, 0}}}), "Moving off the board");
    EXPECT_EQ(ask(RequestCode::MovePawn, MovePawnRequest{frozen, {{9, 8}}}), "This pawn can't move");
    EXPECT_EQ(ask(RequestCode::AttackPawn, AttackRequest{archer, foe, wire::TargetType::Pawn}), "Out of reach")
        << "behind the wall";
    EXPECT_EQ(ask(RequestCode::AttackPawn, AttackRequest{archer, wall, wire::TargetType::Obstacle}),
              "Nothing can break this obstacle");
    EXPECT_EQ(ask(RequestCode::ExecSkill, ExecSkillRequest{knight, {4, 0}, SkillType::Charge}),
              "The skill is on cooldown");
    EXPECT_EQ(ask(RequestCode::ExecSkill, ExecSkillRequest{archer, {5, 5}, SkillType::Blink}),
              "Not a skill of this pawn");
    EXPECT_EQ(ask(RequestCode::Pick, PickingRequest{knight}), "Too late to choose");
    EXPECT_EQ(ask(RequestCode::MovePawn, MovePawnRequest{knight, {{1, 1}}}), "");

    fromTheBeginning();
    // The knight's id comes from the earlier match and means nothing in this one; the phase is
    // checked before the pawn is looked up.
    EXPECT_EQ(ask(RequestCode::MovePawn, MovePawnRequest{knight, {{1, 1}}}), "The match is not being played");
    while (match.state().phase != MatchPhase::Placing) endTurn();
    auto slots = match.state().player(match.state().currentPlayer).pickingSlots;
    EXPECT_EQ(ask(RequestCode::PlaceGhost, PlaceGhostRequest{slots[0].id, {5, 5}}), "Placing outside your zone");
    // Five placings are more than a turn allows. They also repeat one ghost on one square, but the
    // number is what gets refused.
    EXPECT_EQ(ask(RequestCode::MultiPlaceGhost,
                  MultiPlaceGhostRequest{std::vector<PlaceGhostRequest>(5, {slots[0].id, {1, 1}})}),
              "No more placings this turn");
}

}
