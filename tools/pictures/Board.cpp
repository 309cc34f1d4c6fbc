/*
 * Stages still moments of a match on the board: a pawn chosen, a move or an attack planned,
 * obstacles struck, the camera in flight. sampleMatch comes first in each picture, because the
 * board, the pawns and the cameras used afterwards are those of its match. Between the steps pass
 * lets time go by, so that what one step began is visible before the next.
 */
#include "game/Board/Arena/CameraController.h"
#include "game/Board/Arena/MovableCamera.h"
#include "game/Board/Entities/Destructible.h"
#include "game/Board/Entities/Pawn.h"
#include "tools/pictures/MatchScene.h"
#include "tools/pictures/Picture.h"

namespace tindlewick::pictures {

using wire::Player;

static void choose(board::BoardCoordinates at) { sampleBoard().views().Pawns.At(at)->Select(); }

// Only raises the event of a planned action; nothing here asks the match to carry it out.
static void plan(actions::ActionPtr action) {
    auto* match = library().single<match::MatchSubsystem>().match();
    match->events().Actions.OnPlanned(action);
}

PICTURE(board) {
    sampleMatch();
    choose({5, 7});
    pass(0.4);
}

static const Picture red("board-red", [] { sampleMatch("Meadow", Player::B); });

static const Picture selectable("board-selectable", [] { sampleMatch("Ruins"); });

// The path starts at {5, 7}, where the chosen pawn stands, and each step is one tile on from the
// last.
static const Picture move("board-move", [] {
    sampleMatch();
    choose({5, 7});
    pass(0.4);
    plan(std::make_shared<actions::MoveAction>(board::Path{{5, 7}, {{6, 7}, {6, 8}, {6, 9}}}));
    pass(0.4);
});

/// Every second obstacle has been struck.
static const Picture struck("board-struck", [] {
    sampleMatch("Palisades");
    bool isHit = false;
    // The flag flips only for obstacles that can break, since && stops before it for others: the
    // first breakable one is hit, the second spared, the third hit.
    for (auto* obstacle : sampleBoard().views().Obstacles.All())
        if (auto* breakable = obstacle->destructible(); breakable && (isHit = !isHit)) {
            obstacle->find<entities::Damageable>()->Damage(1, 1);
            breakable->Hit().forget();
        }
    pass(1);
});

/// The flight with which a match begins, for --seconds 0,0.5,1,1.5,2,2.5
static const Picture intro("board-intro", [] {
    sampleMatch();
    Ref<scenes::CameraController> cameras = library().single<match::MatchSubsystem>().gameplay().CameraController;
    // The cut needs its moment before the blend starts from there. No time passes after the blend
    // begins, so the seconds asked for cover its two.
    cameras->CutTo(cameras->TransitionCam()).forget();
    pass(0.2);
    cameras->BlendTo(cameras->MovableCam(), 2.f, BlendStyle::EaseInOut).forget();
});

static const Picture near("board-near", [] {
    sampleMatch();
    choose({5, 7});
    Ref<scenes::MovableCamera> camera = library().single<match::MatchSubsystem>().gameplay().Cameras.MovableCamera;
    camera->CenterOn(&sampleBoard().GetTile({6, 8})->object(), 1, 0.1f).forget();
    pass(0.4);
    plan(std::make_shared<actions::MoveAction>(board::Path{{5, 7}, {{5, 8}, {6, 8}, {6, 9}}}));
    pass(0.4);
});

static const Picture attack("board-attack", [] {
    sampleMatch();
    choose({5, 7});
    pass(0.4);
    plan(std::make_shared<actions::AttackAction>(board::BoardCoordinates{5, 7}, board::BoardCoordinates{7, 9},
                                                 wire::TargetType::Pawn));
    pass(0.4);
});

}
