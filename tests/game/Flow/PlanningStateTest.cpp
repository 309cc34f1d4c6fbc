/*
 * Taps on a board as the camera shows it and checks what they plan, choose or confirm. The helper
 * tap projects a point of the world onto the screen and sends a click there; planned and target
 * then read the plan from ActionService, while listeners on the match's events catch what is
 * confirmed. Pawns, obstacles and hitpoints are set before the match begins, then a pawn is chosen
 * and tapped for. Some tests skip the planning state and ask ClickService directly why something
 * can't be done.
 */
#include "engine/graphics/Camera.h"
#include "game/Board/Entities/Animations/Movable.h"
#include "game/Board/Entities/Lean.h"
#include "game/Board/Entities/Overhead/ActionText.h"
#include "game/Flow/TurnStates.h"
#include "tests/game/Board/BoardScene.h"

namespace tindlewick::flow {

using actions::ActionType, wire::PawnType, wire::Player;

struct PlanningStateTest : board::BoardScene {
    /// The match runs, and taps plan what the player's pawns do.
    void plan() {
        begin();
        library().single<PlanningState>().Enter(nullptr);
        _plans = true;
    }
    void TearDown() override {
        // Only what plan has entered is left, since some tests call begin alone, and it is left
        // while the scene still stands.
        if (_plans) library().single<PlanningState>().Leave(nullptr);
        BoardScene::TearDown();
    }
    void choose(BoardCoordinates pawn) {
        pawnAt(pawn).Select();
        step(0.5);    // at once it would be a second tap on him
    }
    /// What the last taps planned; None: nothing.
    ActionType planned() {
        auto action = library().single<ActionService>().planned();
        return action ? action->type : ActionType::None;
    }
    // Reads through the plan without looking whether there is one, so planned() has to be checked
    // first.
    std::optional<BoardCoordinates> target() { return library().single<ActionService>().planned()->target; }
    /// From its middle to where no figure hides it.
    vec3 seenOf(BoardCoordinates square) {
        // The click at this point must meet the square itself first: a figure in front or a
        // neighbouring square rules it out.
        auto isSeen = [&](vec3 at) {
            const auto place = Camera::main()->worldToScreen(board->GetTile(square)->transform().position() + at);
            const auto front =
                library().single<RaycastService>().CastOnBoard(input::ClickOrTouchContext::Click(vec2(place)));
            return !front.isFigure && front.tile && front.tile->coordinates() == square;
        };
        // Tries x from 0 to -0.4 and, for each, z from -0.4 to 0.4, and takes the first point that
        // is also free 0.08 to both sides. A lone free point could be covered by the time of the
        // tap.
        for (float x = 0; x > -0.45f; x -= 0.1f)    // figures stir: a hand's breadth beside them
            for (float z = -0.4f; z < 0.41f; z += 0.05f)
                if (isSeen({x, 0, z}) && isSeen({x, 0, z - 0.08f}) && isSeen({x, 0, z + 0.08f})) return {x, 0, z};
        // Where no point is free the middle has to do, and a tap there may meet the figure that
        // hides it.
        return vec3(0);
    }
    /// On a point above a square, as it is seen.
    void tap(BoardCoordinates at, vec3 above = vec3(0)) {
        const auto place = Camera::main()->worldToScreen(board->GetTile(at)->transform().position() + above);
        // Goes straight to the handler of clicks, so the same projected point passes through the
        // same choice of figure or square as a player's tap.
        library().single<input::InputSubsystem>().Gameplay().OnClickOrTouch(
            input::ClickOrTouchContext::Click(vec2(place)));
        step(0.1);
    }

private:
    bool _plans = false;
};

constexpr vec3 overHat{0, 1.05f, 0};    // what is seen of a square behind somebody

TEST_F(PlanningStateTest, ATapMeansWhatLiesUnderTheFinger) {
    // The second number is the column, and one column less lies behind as the camera sees it: {4,
    // 5} is hidden by the barrel at {4, 6}, {6, 5} by the friend and {7, 4} by the distant enemy.
    // The enemy at {5, 7} stands in front of the knight.
    const BoardCoordinates knight{5, 6}, barrel{4, 6}, friendly{6, 6}, enemy{5, 7}, distant{7, 5}, far{12, 12};
    add(Player::A, PawnType::Knight, knight);
    add(Player::A, PawnType::Archer, friendly);
    add(Player::B, PawnType::Archer, enemy);
    add(Player::B, PawnType::Archer, distant);
    board::Obstacle obstacle{.id = Guid::random(application.random()), .coordinates = barrel};
    // Makes the barrel something that can be struck; a tap on it is expected to plan an attack.
    obstacle.behaviours.destructible.emplace().hitpoints = 10;
    context.layout.obstacles.push_back(obstacle);
    plan();

    struct Case {
        const char* what;
        BoardCoordinates at;
        vec3 above;
        ActionType planned;
        BoardCoordinates target;
    };
    // The barrel's square is tapped at two heights. Two units above it the screen shows {4, 5}, so
    // a walk there is meant; at the foot the barrel itself is.
    const Case cases[] = {
        {"the lit square behind a barrel", barrel, {0, 2, 0}, ActionType::Move, {4, 5}},
        {"the barrel", barrel, {0, 0, 0}, ActionType::Attack, barrel},
        {"what is seen of the lit square behind a friend", {6, 5}, seenOf({6, 5}), ActionType::Move, {6, 5}},
        {"and behind an enemy who is out of reach", {7, 4}, {-0.3f, 0, -0.42f}, ActionType::Move, {7, 4}},
        {"an enemy's head", enemy, {0, 1.2f, 0}, ActionType::Attack, enemy},
    };
    for (auto& one : cases) {
        // Chosen anew for each case, because the previous one ended with a plan taken back.
        pawnAt(knight).Select();
        step(0.2);
        tap(one.at, one.above);
        ASSERT_EQ(planned(), one.planned) << one.what;
        EXPECT_EQ(target(), one.target) << one.what;
        tap(far);    // takes it back
        EXPECT_TRUE(pawnAt(knight).selected()) << one.what;
    }

    for (float height : {0.f, 0.5f, 1.2f, 1.6f}) {    // feet, knees, chest, face
        choose(knight);
        tap({3, 5});
        ASSERT_EQ(planned(), ActionType::Move);
        // The knight has a walk planned here. Choosing the friend must drop both that plan and the
        // ghost that showed it, at whatever height he is touched.
        tap(friendly, {0, height, 0});
        EXPECT_TRUE(pawnAt(friendly).selected()) << height;
        EXPECT_FALSE(pawnAt(knight).selected() || pawnAt(knight).plannedAction()) << height;
        EXPECT_TRUE(board->views().Ghosts.All().empty()) << height;
    }

    step(1);
    tap(knight, {0, 1.7f, 0});    // his face: the enemy stands before the rest
    EXPECT_TRUE(pawnAt(knight).selected() && !pawnAt(knight).plannedAction()) << "he means himself, not what he hides";
    step(0.5);    // at once it would be a second tap on himself
    // The column behind the knight's own, tapped just over his hat.
    tap({5, 5}, overHat);
    EXPECT_TRUE(pawnAt(knight).plannedAction()) << "the lit square behind himself";

    // The first tap finds the walk to {5, 5} still planned, the second finds no plan. After both
    // the knight is still chosen, and a text stands at the far square.
    tap(far), tap(far);
    EXPECT_TRUE(pawnAt(knight).selected()) << "who can't go so far stays chosen";
    EXPECT_FALSE(board->GetTile(far)->object().findAllBelow<entities::ActionText>().empty());
    // Four units past {12, 12} both ways there is no square left, and a tap on nothing gives up
    // the choice.
    tap(far, {4, 0, 4});
    EXPECT_FALSE(board->selectedPawn) << "beside the board";
}

TEST_F(PlanningStateTest, ASquareBehindAFriendIsSeenOverHisHat) {
    const BoardCoordinates knight{5, 6}, friendly{6, 6}, hidden{6, 5}, enemy{4, 6}, behindEnemy{4, 5};
    add(Player::A, PawnType::Knight, knight);
    add(Player::A, PawnType::Archer, friendly);
    add(Player::B, PawnType::Archer, enemy);
    plan();
    // Empty until a plan is confirmed, which tells a plan that is merely shown from one that is
    // carried out.
    std::optional<BoardCoordinates> confirmed;
    match->events().Actions.OnConfirmed.add(match,
                                            [&](const actions::ActionPtr& action) { confirmed = action->target; });
    choose(knight);
    // Aimed at the middle of {4, 5}, but the enemy at {4, 6} covers it. Unlike a friend, he takes
    // the tap for himself.
    tap(behindEnemy);
    EXPECT_EQ(planned(), ActionType::Attack) << "all of an enemy is himself";
    tap({12, 12});    // takes it back
    step(0.5);
    tap(hidden, overHat);
    ASSERT_EQ(planned(), ActionType::Move);
    EXPECT_EQ(target(), hidden);
    // Half a second passes between the two taps, so confirming doesn't depend on a quick double
    // tap.
    step(0.5);
    tap(hidden, overHat);
    EXPECT_EQ(confirmed, hidden);
    choose(knight);
    tap(friendly, {0, 1.5f, 0});
    EXPECT_TRUE(pawnAt(friendly).selected()) << "his hat is himself";
}

TEST_F(PlanningStateTest, AFigureCountsBeforeGroundThatIsNotMeant) {
    const BoardCoordinates archer{5, 6}, enemy{7, 5}, friendly{12, 12};
    add(Player::A, PawnType::Archer, archer);
    add(Player::A, PawnType::Knight, friendly);
    add(Player::B, PawnType::Knight, enemy);
    plan();
    pawnAt(archer).Select();
    step(0.2);
    // Goes 0.32 to the side as the camera sees it and 1.12 up along his own leaning axis, so the
    // point stays on the brim however he is tilted.
    tap(friendly, Camera::main()->transform().right() * 0.32f
                      + pawnAt(friendly).find<entities::Lean>()->tilt() * vec3(0, 1.12f, 0));
    EXPECT_TRUE(pawnAt(friendly).selected()) << "the brim of his hat";

    choose(archer);
    // Tells the match that the skill was picked, as nothing in the scene is tapped for it. From
    // here on the tap looks for somebody to shoot.
    match->events().Pawns.OnSkillSelected(&pawnAt(archer), wire::SkillType::ShootThrough);
    step(0.2);
    // Without the skill this square would take a walk, but the enemy at {7, 5} covers it. He
    // becomes the target, and nothing is planned yet.
    tap({7, 4});
    EXPECT_TRUE(pawnAt(enemy).targeted()) << "his body, over a square to which the archer could go";
    EXPECT_TRUE(pawnAt(archer).selected() && !pawnAt(archer).plannedAction());
}

TEST_F(PlanningStateTest, ASkillIsAimedAnewAtWhomABlowWasMeantFor) {
    const BoardCoordinates knight{5, 6}, enemy{5, 7};
    add(Player::A, PawnType::Knight, knight);
    add(Player::B, PawnType::Archer, enemy);
    plan();
    int confirmed = 0;
    match->events().Actions.OnConfirmed.add(&pawnAt(knight), [&](const auto&) { ++confirmed; });
    // The numbers are the rounds still to rest and the longest rest, so 0 of 2 is ready for use.
    pawnAt(knight).skills().Set({{wire::SkillType::MightySlash, 0, 2}});
    choose(knight);
    tap(enemy, {0, 0.8f, 0});
    ASSERT_EQ(planned(), ActionType::Attack);
    // The enemy already has a plain blow planned against him. Picking the skill must make the next
    // tap on him a new plan, not the confirmation of the old one.
    match->events().Pawns.OnSkillSelected(&pawnAt(knight), wire::SkillType::MightySlash);
    step(0.2);
    tap(enemy, {0, 0.8f, 0});
    ASSERT_EQ(planned(), ActionType::Skill);
    EXPECT_EQ(confirmed, 0) << "the first tap shows what it would do";
    tap(enemy, {0, 0.8f, 0});
    EXPECT_EQ(confirmed, 1);
}

TEST_F(PlanningStateTest, WhoIsOutOfReachIsWalkedToOrLookedAt) {
    const BoardCoordinates knight{5, 6}, near{5, 8}, distant{12, 12};
    add(Player::A, PawnType::Knight, knight);
    for (auto enemy : {near, distant}) add(Player::B, PawnType::Archer, enemy);
    plan();
    choose(knight);
    // Asked before the tap as the expected answer; it is null when there is no square to strike
    // from.
    auto* stand = library().single<ClickService>().FindStand(pawnAt(knight), *board->GetTile(near));
    ASSERT_TRUE(stand);
    tap(near, {0, 0.8f, 0});
    ASSERT_EQ(planned(), ActionType::Move);
    EXPECT_EQ(target(), stand->coordinates());
    // The walk planned for the near enemy must not outlive this tap: the distant one is only
    // marked, and the knight stays chosen.
    tap(distant, {0, 0.8f, 0});
    EXPECT_TRUE(pawnAt(distant).targeted() && pawnAt(knight).selected());
    EXPECT_EQ(planned(), ActionType::None);
}

TEST_F(PlanningStateTest, AnEnemyOutOfReachIsWalkedToAndStruckByASecondTap) {
    const BoardCoordinates knight{5, 6}, enemy{5, 8}, distant{12, 12};
    add(Player::A, PawnType::Knight, knight);
    for (auto one : {enemy, distant}) add(Player::B, PawnType::Archer, one);
    plan();
    actions::ActionPtr confirmed;
    match->events().Actions.OnConfirmed.add(match, [&](const actions::ActionPtr& action) { confirmed = action; });
    choose(knight);
    // The square the knight goes to when the player names none; the first and the last round both
    // expect it.
    const auto nearest =
        library().single<ClickService>().FindStand(pawnAt(knight), *board->GetTile(enemy))->coordinates();
    // To the square from which he would be struck, to another such one, and to one that is of no use for it.
    for (auto [walk, then] : {std::pair(nearest, nearest), std::pair(BoardCoordinates{6, 8}, BoardCoordinates{6, 8}),
                              std::pair(BoardCoordinates{3, 5}, nearest)}) {
        // The same checks run for three walks, so a failure has to name its own.
        SCOPED_TRACE(walk.ToString());
        if (!pawnAt(knight).selected()) choose(knight);
        tap(walk, seenOf(walk));
        ASSERT_EQ(planned(), ActionType::Move);
        ASSERT_EQ(target(), walk);
        // The plan remains a walk, but now carries the blow. {6, 8} touches the enemy's square and
        // is kept, while {3, 5} doesn't and gives way to the nearest one.
        tap(enemy, {0, 0.8f, 0});
        ASSERT_EQ(planned(), ActionType::Move);
        EXPECT_EQ(target(), then);
        EXPECT_TRUE(pawnAt(enemy).targeted());
        EXPECT_FALSE(confirmed);
        // Somebody quite out of reach clears the plan, so the next round starts without one.
        tap(distant, {0, 0.8f, 0});
        EXPECT_EQ(planned(), ActionType::None);
    }
    // The first tap plans the walk together with the blow, the second confirms both.
    tap(enemy, {0, 0.8f, 0});
    tap(enemy, {0, 0.8f, 0});
    ASSERT_TRUE(confirmed);
    // The confirmed action itself is the walk and targets the square; the enemy is found only
    // through aimOf.
    EXPECT_EQ(confirmed->target, nearest);
    EXPECT_EQ(aimOf(confirmed)->type, ActionType::Attack);
    EXPECT_EQ(aimOf(confirmed)->target, enemy);
}

TEST_F(PlanningStateTest, ATapOnTheGhostMeansOnlyTheWalk) {
    const BoardCoordinates knight{5, 6}, enemy{8, 4};
    add(Player::A, PawnType::Knight, knight);
    add(Player::B, PawnType::Archer, enemy);
    plan();
    actions::ActionPtr confirmed;
    match->events().Actions.OnConfirmed.add(match, [&](const actions::ActionPtr& action) { confirmed = action; });
    for (vec3 place : {vec3(0), vec3(0, 1.4f, 0)}) {    // its square, and its head
        confirmed = nullptr;
        // The first round ends with a confirmed plan, and the knight has to be free of it before
        // he is chosen again.
        pawnAt(knight).Deselect();
        choose(knight);
        tap(enemy, {0, 0.8f, 0});
        // The enemy is too far for a plain blow, so the plan is a walk with something to follow.
        // Otherwise the ghost would have nothing to lose.
        ASSERT_NE(aimOf(pawnAt(knight).plannedAction())->type, ActionType::Move);
        const auto stand = *target();
        // The first tap on the ghost takes the blow away and confirms nothing, although this very
        // square was already the goal of the walk.
        tap(stand, place);
        ASSERT_FALSE(confirmed);
        const auto walk = pawnAt(knight).plannedAction();
        // For an action that nothing follows, aimOf gives back the action itself.
        EXPECT_EQ(aimOf(walk), walk) << "the blow has left the plan";
        EXPECT_EQ(walk->target, stand);
        EXPECT_FALSE(pawnAt(enemy).targeted());
        // The same place again confirms what is left, the bare walk.
        tap(stand, place);
        ASSERT_TRUE(confirmed);
        EXPECT_EQ(aimOf(confirmed)->target, stand);
    }
}

TEST_F(PlanningStateTest, ASkillIsCarriedToWhomItDoesntReach) {
    // The archer is five columns from the enemy, and the square to which he is sent only two.
    const BoardCoordinates archer{5, 3}, enemy{5, 8}, stand{5, 6};
    add(Player::A, PawnType::Archer, archer);
    add(Player::B, PawnType::Knight, enemy);
    plan();
    actions::ActionPtr confirmed;
    match->events().Actions.OnConfirmed.add(match, [&](const actions::ActionPtr& action) { confirmed = action; });
    pawnAt(archer).skills().Set({{wire::SkillType::StunShot, 0, 2}});
    for (bool isSent : {false, true}) {    // by himself, or to a square of the player's choice
        choose(archer);
        // A walk planned before the skill is picked must survive it and become the place from
        // which he shoots.
        if (isSent) tap(stand, seenOf(stand));
        match->events().Pawns.OnSkillSelected(&pawnAt(archer), wire::SkillType::StunShot);
        step(0.2);
        tap(enemy, {0, 0.8f, 0});
        const auto plan = library().single<ActionService>().planned();
        ASSERT_EQ(planned(), ActionType::Move) << isSent;
        // Only a square of the player's choice is fixed here; by himself the archer may shoot from
        // another.
        if (isSent) EXPECT_EQ(plan->target, stand);
        ASSERT_EQ(aimOf(plan)->type, ActionType::Skill);
        EXPECT_EQ(aimOf(plan)->target, enemy);
        EXPECT_FALSE(confirmed);
        // Nothing was confirmed, so the plan has to go with the choice before the second round.
        pawnAt(archer).Deselect();
        step(0.5);
    }
}

// The tip of a hat hides most of what lies behind it.
TEST_F(PlanningStateTest, AHatDoesntKeepTheSquareBehindIt) {
    const BoardCoordinates knight{5, 6}, friendly{7, 6}, enemy{3, 6};
    add(Player::A, PawnType::Knight, knight);
    add(Player::A, PawnType::Archer, friendly);
    add(Player::B, PawnType::Archer, enemy);
    plan();
    // Once the knight's own hat is in the way and once a friend's: the squares behind them are {5,
    // 5} and {7, 5}.
    for (auto before : {knight, friendly}) {
        const auto behind = before.AddColumns(-1);
        choose(knight);
        // Aims at the ground in the middle of the square, not over the hat as the other tests do.
        tap(behind);
        ASSERT_EQ(planned(), ActionType::Move) << before.ToString();
        EXPECT_EQ(target(), behind);
        tap({12, 12});    // takes it back
        step(0.5);
        // On a friend the tap chooses him in the knight's place; on the knight himself it leaves
        // him chosen without a plan.
        tap(before, {0, 1.4f, 0});
        EXPECT_EQ(planned(), ActionType::None) << "a face is himself";
        EXPECT_TRUE(pawnAt(before).selected());
        pawnAt(before).Deselect();
    }
    choose(knight);
    // The same kind of tap as in the loop, this time behind an enemy, who becomes the target
    // instead of leaving the square to a walk.
    tap(enemy.AddColumns(-1));
    EXPECT_TRUE(pawnAt(enemy).targeted()) << "all of an enemy is himself";
}

/// Somebody who stands before a wall, with little stamina left, can't strike an archer.
struct Refused {
    const char* what;
    PawnType who;
    BoardCoordinates archer;
    Refusal why;
    wire::SkillState skill{};
    bool isAimed = false;    // the skill, in place of a plain blow
    // GoogleTest finds this by its name and prints the words of the case where it would otherwise
    // show raw bytes.
    friend void PrintTo(const Refused& one, std::ostream* out) { *out << one.what; }
};
struct RefusalTest : PlanningStateTest, testing::WithParamInterface<Refused> {};

TEST_P(RefusalTest, SaysWhy) {
    const BoardCoordinates pawn{5, 6};
    auto& one = GetParam();
    // Has to be set before begin, like the pawns and the wall; with so little left, the way alone
    // can use up what a blow needs.
    context.stamina = 5;
    add(Player::A, one.who, pawn);
    add(Player::B, PawnType::Archer, one.archer);
    // Fills columns 3 to 9 of row 6, between the pawn in row 5 and an archer in row 7. The wall
    // can be passed only around its ends, which costs too many steps.
    for (int column = 3; column < 10; ++column)
        context.layout.obstacles.push_back({.id = Guid::random(application.random()), .coordinates = {6, column}});
    begin();
    // A longest rest of zero marks a case without a skill, and the pawn keeps what he has.
    if (one.skill.maxCooldown) pawnAt(pawn).skills().Set({one.skill});
    // Having a skill and aiming it are different: the charges are merely owned while a plain blow
    // is asked about, the fireballs are picked first.
    if (one.isAimed) {
        choose(pawn);
        match->events().Pawns.OnSkillSelected(&pawnAt(pawn), one.skill.type);
    }
    // Asks for the reason without any tap, which is why begin is enough and the planning state
    // isn't entered.
    EXPECT_EQ(library().single<ClickService>().WhyNoAttack(pawnAt(pawn), pawnAt(one.archer)), one.why);
}

using PawnType::Knight, PawnType::Mage, wire::SkillType::Charge, wire::SkillType::Fireball;
// The charges show when resting is the reason. At {5, 9} a charge with 2 of 3 rounds to rest would
// have helped, so Resting is said; when it is ready, or when the archer at {12, 12} is beyond it
// anyway, the answer is Far. A fireball is refused both on the neighbouring square and across the
// board.
INSTANTIATE_TEST_SUITE_P(
    All, RefusalTest,
    testing::Values(Refused{"the way leaves no stamina for a blow", Knight, {1, 5}, Refusal::FarTired},
                    Refused{"the wall is in the way", Knight, {7, 6}, Refusal::Blocked},
                    Refused{"no walk is long enough", Knight, {12, 12}, Refusal::Far},
                    Refused{"a charge would reach him, but rests", Knight, {5, 9}, Refusal::Resting, {Charge, 2, 3}},
                    Refused{"a charge would reach him", Knight, {5, 9}, Refusal::Far, {Charge, 0, 3}},
                    Refused{"a charge rests, and wouldn't help", Knight, {12, 12}, Refusal::Far, {Charge, 2, 3}},
                    Refused{"a fireball needs some way", Mage, {5, 7}, Refusal::SkillNear, {Fireball, 0, 3}, true},
                    Refused{"no fireball flies so far", Mage, {12, 12}, Refusal::Skill, {Fireball, 0, 3}, true}));

TEST_F(PlanningStateTest, AMageIsWarnedOfAFriendInHisLine) {
    const BoardCoordinates mage{5, 3}, friendly{5, 6}, enemy{5, 7};
    add(Player::A, PawnType::Mage, mage);
    add(Player::A, PawnType::Knight, friendly);
    add(Player::B, PawnType::Archer, enemy);
    begin();
    auto& clicks = library().single<ClickService>();
    // Judges the shot from a square the mage hasn't reached yet. From {5, 5} the line to {5, 7}
    // runs through the friend at {5, 6}; {4, 7} is right beside the enemy, with nobody between.
    for (auto& [stand, said] :
         {std::pair(BoardCoordinates{5, 5}, Refusal::ApproachHarm), std::pair(BoardCoordinates{4, 7}, Refusal::None)})
        EXPECT_EQ(clicks.HowFrom(pawnAt(mage), pawnAt(enemy), *board->GetTile(stand)), said) << stand.ToString();
}

TEST_F(PlanningStateTest, AFriendAndAKegOutOfReachAreWalkedTo) {
    const BoardCoordinates cleric{5, 6}, hurt{9, 6}, keg{5, 10};
    add(Player::A, PawnType::Cleric, cleric);
    add(Player::A, PawnType::Knight, hurt);
    // The pawns lie in the order in which they were added, so 1 is the knight. He must be hurt
    // before plan begins the match, or there would be nothing to heal.
    context.pawns[1].hitpoints = 40;
    board::Obstacle obstacle{.id = Guid::random(application.random()), .coordinates = keg};
    obstacle.behaviours.destructible.emplace().hitpoints = 10;
    context.layout.obstacles.push_back(obstacle);
    plan();
    actions::ActionPtr confirmed;
    match->events().Actions.OnConfirmed.add(match, [&](const actions::ActionPtr& action) { confirmed = action; });
    // The keg comes first and the friend last, because the tap after the loop confirms the plan
    // that the last round leaves.
    for (auto [at, deed] : {std::pair(keg, ActionType::Attack), std::pair(hurt, ActionType::Heal)}) {
        choose(cleric);
        tap(at, {0, 0.3f, 0});
        const auto plan = pawnAt(cleric).plannedAction();
        ASSERT_TRUE(plan) << at.ToString();
        // Both are too far for the deed itself, so the plan is a walk, and aimOf tells what is
        // done at its end.
        EXPECT_EQ(plan->type, ActionType::Move);
        EXPECT_EQ(aimOf(plan)->type, deed);
        EXPECT_EQ(aimOf(plan)->target, at);
        EXPECT_FALSE(confirmed);
    }
    tap(hurt, {0, 0.3f, 0});
    ASSERT_TRUE(confirmed);
    EXPECT_EQ(aimOf(confirmed)->type, ActionType::Heal);
}

TEST_F(PlanningStateTest, AFriendInNeedIsChosenWhereAHealerDoesntReachHim) {
    const BoardCoordinates cleric{5, 6}, hurt{12, 6};
    add(Player::A, PawnType::Cleric, cleric);
    add(Player::A, PawnType::Knight, hurt);
    context.pawns[1].hitpoints = 40;
    plan();
    choose(cleric);
    // Seven rows are too many even with a walk before the healing.
    EXPECT_EQ(library().single<ClickService>().WhyNoHeal(pawnAt(cleric), pawnAt(hurt)), Refusal::HealFar);
    // Since no healing can be planned, the tap falls back to what it means on any friend: he is
    // chosen in the cleric's place.
    tap(hurt, {0, 0.8f, 0});
    EXPECT_TRUE(pawnAt(hurt).selected());
    EXPECT_EQ(planned(), ActionType::None);
}

TEST_F(PlanningStateTest, ASecondTapConfirms) {
    const BoardCoordinates cleric{5, 6}, enemy{5, 7}, hurt{4, 6}, whole{6, 6};
    add(Player::A, PawnType::Cleric, cleric);
    add(Player::B, PawnType::Archer, enemy);
    for (auto one : {hurt, whole}) add(Player::A, PawnType::Knight, one);
    // Cleric, enemy, hurt and whole were added in this order, which makes 2 the hurt one.
    context.pawns[2].hitpoints = 40;
    plan();
    std::optional<ActionType> confirmed;
    match->events().Actions.OnConfirmed.add(match, [&](const actions::ActionPtr& action) { confirmed = action->type; });
    struct Case {
        const char* what;
        BoardCoordinates at;
        vec3 first, second;
        ActionType type;
    };
    // The two taps of a case may differ in height: they have to mean the same goal, not the same
    // point. In the second case the first lands on the ground of {7, 6} and the other 1.4 above
    // it, where the ghost's head now is.
    const Case cases[] = {{"the square", {5, 5}, overHat, overHat, ActionType::Move},
                          {"the head of the one who shall go there", {7, 6}, {0, 0, 0}, {0, 1.4f, 0}, ActionType::Move},
                          {"the enemy", enemy, {0, 0.8f, 0}, {0, 1, 0}, ActionType::Attack},
                          {"a friend in need", hurt, {0, 0.8f, 0}, {0, 0.4f, 0}, ActionType::Heal}};
    for (auto& one : cases) {
        // Cleared for each case, or the confirmation of the previous one would pass for an early
        // one here.
        confirmed.reset();
        pawnAt(cleric).Deselect();    // nobody answers here
        choose(cleric);
        tap(one.at, one.first);
        EXPECT_FALSE(confirmed) << one.what;
        tap(one.at, one.second);
        EXPECT_EQ(confirmed, one.type) << one.what;
    }
    choose(cleric);
    // Stands just as near as the hurt one but has lost nothing, so the tap chooses him.
    tap(whole, {0, 0.8f, 0});
    EXPECT_TRUE(pawnAt(whole).selected()) << "a friend who needs nothing";
}

TEST_F(PlanningStateTest, WhatIsTappedWhileAPawnWalksFollowsWhenItStands) {
    const BoardCoordinates knight{5, 6}, enemy{5, 7};
    add(Player::A, PawnType::Knight, knight);
    add(Player::B, PawnType::Archer, enemy);
    plan();
    auto& pawn = pawnAt(knight);
    pawn.Select();
    step(0.2);
    const auto place = pawn.transform().position();
    // Sets the figure in motion directly, without an action, so the walk changes nothing about
    // whose turn it is or what is planned.
    pawn.find<animations::Movable>()->Move(std::vector{place, place + vec3(0, 0, 0.8f)}).forget();
    // Short enough that he is still on his way when the tap comes.
    step(0.04);
    ASSERT_TRUE(pawn.isMoving());
    tap(enemy, {0, 0.8f, 0});
    EXPECT_TRUE(pawn.selected());
    // Lets the walk end. The attack has to appear without another tap, from the one that was made
    // on the way.
    step(3);
    ASSERT_FALSE(pawn.isMoving());
    EXPECT_EQ(planned(), ActionType::Attack);
}

TEST_F(PlanningStateTest, WhoIsNotHealedCanBeChosen) {
    const BoardCoordinates cleric{5, 6}, hurt{4, 6}, far{12, 12};
    add(Player::A, PawnType::Cleric, cleric);
    add(Player::A, PawnType::Knight, hurt);
    context.pawns[1].hitpoints = 40;
    plan();
    choose(cleric);
    tap(hurt, {0, 0.8f, 0});
    ASSERT_EQ(planned(), ActionType::Heal);
    tap(far);    // takes it back
    // A healing that was just taken back isn't offered again at once; the same tap now chooses the
    // friend.
    tap(hurt, {0, 0.8f, 0});
    EXPECT_TRUE(pawnAt(hurt).selected());

    choose(cleric);
    tap(hurt, {0, 0.8f, 0});
    ASSERT_EQ(planned(), ActionType::Heal);
    // Chosen without a tap on the board, he must still end the healing that the cleric had planned
    // for him.
    pawnAt(hurt).Select();    // by his card
    EXPECT_EQ(planned(), ActionType::None);
}

TEST_F(PlanningStateTest, WhoeverGoesToStrikeLeavesTheNextTapToTheOthers) {
    const BoardCoordinates cleric{5, 6}, enemy{10, 6}, hurt{4, 6};
    add(Player::A, PawnType::Cleric, cleric);
    add(Player::A, PawnType::Knight, hurt);
    // Reaches the knight as the last one added so far, so it has to stand before the enemy is
    // added.
    context.pawns.back().hitpoints = 40;
    add(Player::B, PawnType::Knight, enemy);
    plan();
    choose(cleric);
    // The first tap plans the walk to the enemy, the second confirms it, and after that no plan is
    // left.
    for (auto wanted : {ActionType::Move, ActionType::None}) {
        tap(enemy, {0, 0.8f, 0});
        ASSERT_EQ(planned(), wanted);
    }
    // The hurt knight stands next to the cleric and would be healed by this tap if the cleric were
    // still to act.
    tap(hurt, {0, 0.8f, 0});
    EXPECT_TRUE(pawnAt(hurt).selected()) << "rather than healed by somebody who can't any more";
}

}
