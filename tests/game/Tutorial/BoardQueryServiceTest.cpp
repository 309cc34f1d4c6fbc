/*
 * Plays a small board scene and asks the query service for capture points, near pawns, free
 * squares and paths, then lets it wait for clicks. Obstacles, capture points and pawns are set up
 * before begin(), while clicks come after it because they need the board's tiles. The clicks are
 * raised directly on the gameplay input event, so they do not pass through the widgets on their
 * way.
 */
#include "game/Tutorial/BoardQueryService.h"

#include "engine/graphics/Camera.h"
#include "engine/widgets/Canvas.h"
#include "game/Kit/Tutorial/TutorialClickBlocker.h"
#include "rules/Reach.h"
#include "tests/game/Board/BoardScene.h"

namespace tindlewick::tutorial {

using wire::PawnType;

struct BoardQueryServiceTest : board::BoardScene {
    BoardQueryService& query() { return library().single<BoardQueryService>(); }
    void obstacle(BoardCoordinates at) {
        board::Obstacle rock{.id = Guid::random(application.random()), .coordinates = at};
        rock.behaviours.nonDestructible.emplace();
        context.layout.obstacles.push_back(rock);
    }
    void capturePoint(BoardCoordinates at) {
        context.layout.capturePoints.push_back({.id = Guid::random(application.random()), .zone = {at}});
    }
    // The main camera projects the tile's position to the screen, so the place fits whatever view
    // the scene has.
    void click(BoardCoordinates at) {
        const auto place = Camera::main()->worldToScreen(board->GetTile(at)->transform().position());
        library().single<input::InputSubsystem>().Gameplay().OnClickOrTouch(
            input::ClickOrTouchContext::Click(vec2(place)));
    }
};

TEST_F(BoardQueryServiceTest, ItNamesCapturePointsByTheirPlace) {
    // The points share their first coordinate, so the second decides the name: 1 is Top, 6 Center
    // and 11 Bottom.
    for (int column : {1, 6, 11}) capturePoint({7, column});
    begin();
    using enum CapturePointLocation;
    EXPECT_EQ(query().FindCapturePointCoordinates(Top), BoardCoordinates(7, 1));
    EXPECT_EQ(query().FindCapturePointCoordinates(Center), BoardCoordinates(7, 6));
    EXPECT_EQ(query().FindCapturePointCoordinates(Bottom), BoardCoordinates(7, 11));
}

TEST_F(BoardQueryServiceTest, ItFindsWhoAndWhatIsNearestOnFoot) {
    add(Player::A, PawnType::Archer, {2, 2});
    add(Player::A, PawnType::Archer, {5, 6});
    add(Player::A, PawnType::Archer, {13, 0});    // walled in
    add(Player::A, PawnType::Knight, {6, 6});
    add(Player::B, PawnType::Knight, {7, 6});
    obstacle({12, 0});
    obstacle({13, 1});
    begin();
    auto archers = query().FindClosestPawnsTo({7, 6}, Player::A, PawnType::Archer);
    // Three archers belong to A, but nobody gets on foot from {13, 0} to {7, 6}, so that one is
    // left out instead of coming last.
    ASSERT_EQ(archers.size(), 2u);
    EXPECT_EQ(archers[0].get(), &pawnAt({5, 6}));
    EXPECT_TRUE(query().FindClosestPawnsTo({7, 6}, Player::B, PawnType::Mage).empty());

    // An archer stands on {5, 6} and the third argument rules out {4, 6}, so {3, 6} is the nearest
    // that remains, ahead of {1, 1} and {0, 3}.
    EXPECT_EQ(query().FindClosestUnoccupiedCoordinates({{0, 3}, {5, 6}, {1, 1}, {4, 6}, {3, 6}}, {8, 6}, {{4, 6}}),
              BoardCoordinates(3, 6));
    // With its single candidate occupied the search throws; callers get no empty answer to check.
    EXPECT_THROW(query().FindClosestUnoccupiedCoordinates({{5, 6}}, {8, 6}), std::logic_error);

    auto& knight = pawnAt({6, 6});
    const BoardCoordinates enemy{7, 6};
    auto path = query().FindPathTo(ActionType::Attack, knight, enemy);
    ASSERT_TRUE(path.destination());
    EXPECT_EQ(path.origin, knight.coordinates());
    EXPECT_TRUE(board::attackSpace(PawnType::Knight).IsValid(*path.destination(), enemy));
    // The filter refuses the first destination, so the search has to go on to another square.
    auto other = query().FindPathTo(ActionType::Attack, knight, enemy,
                                    [&](auto& way) { return way.destination() != path.destination(); });
    EXPECT_NE(other.destination(), path.destination());
    // An attack ends beside its target, but a move would have to end on the enemy's own square.
    EXPECT_FALSE(query().FindPathTo(ActionType::Move, knight, enemy).destination());
}

TEST_F(BoardQueryServiceTest, AStepWaitsForASquareBelowItsBlockerAndEndsWithTheLesson) {
    add(Player::A, PawnType::Archer, {5, 6});
    begin();
    auto* canvas = newObject("Canvas");
    canvas->add<Canvas>();
    auto& blocker = newObject("Blocker", canvas)->add<TutorialClickBlocker>();
    // Anchors from 0 to 1 stretch the blocker over the whole canvas, and so over both squares.
    blocker.rect().setAnchor({vec2(0), vec2(1)});
    step();
    Scope lesson;
    auto square = query().WaitForCoordinateClick({6, 6}, lesson);
    auto pawn = query().WaitForPawnClick(&pawnAt({5, 6}), lesson);
    click({6, 6});
    EXPECT_TRUE(square.IsFinished());
    EXPECT_FALSE(pawn.IsFinished());
    click({5, 6});
    EXPECT_TRUE(pawn.IsFinished());

    auto& clicks = library().single<input::InputSubsystem>().Gameplay().OnClickOrTouch;
    // Counted after both waits are over, so the one listener more belongs to the abandoned wait.
    const auto before = clicks.size();
    auto abandoned = query().WaitForCoordinateClick({6, 6}, lesson);
    EXPECT_EQ(clicks.size(), before + 1);
    lesson.end();
    EXPECT_EQ(clicks.size(), before) << "the next match has nothing to do with it";
}

}
