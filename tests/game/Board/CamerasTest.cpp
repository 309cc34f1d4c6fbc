/*
 * Drives the match's cameras with made-up pointer and wheel events and checks the result on the
 * screen. show() starts the match, cuts to the movable camera and lets gameplay input through, so
 * it has to come before anything else that touches a camera. Each event gets a frame of its own.
 * Most checks then project a tile into pixels or ask the camera for its state.
 */
#include "engine/base/InputEvents.h"
#include "game/Board/Arena/CameraController.h"
#include "game/Board/Arena/MovableCamera.h"
#include "game/Board/Entities/Overhead/PawnOverhead.h"
#include "tests/game/Board/BoardScene.h"

namespace tindlewick::board {
namespace {

struct Cameras : BoardScene {
    using Kind = InputEvent::Kind;
    void show(Player player) {
        // Set before begin(), which hands the context to the match.
        context.player = player;
        begin();
        Ref<scenes::CameraController> controller = scene().CameraController;
        controller->CutTo(controller->MovableCam()).forget();
        library().single<input::InputSubsystem>().SetGameplayInputActive(true);
        step(0.2);
    }
    match::Gameplay scene() const { return library().single<match::MatchSubsystem>().gameplay(); }
    scenes::MovableCamera& movable() const { return *scene().Cameras.MovableCamera.as<scenes::MovableCamera>(); }
    void give(Kind kind, vec2 position, vec2 delta = vec2(0)) {
        application.get<InputEvents>().add({.kind = kind, .position = position, .delta = delta});
        step();
    }
    vec2 onScreen(BoardCoordinates at) const {
        return vec2(scene().Cameras.Camera.as<Camera>()->worldToScreen(board->GetTile(at)->transform().position()));
    }
};

TEST_F(Cameras, TheBoardStaysUnderTheHandThatDragsIt) {
    for (auto player : {Player::A, Player::B}) {
        show(player);
        movable().Zoom(1, 0.1f).forget();
        // The zoom takes 0.1 s and must be over before the starting point is measured.
        step(0.3);
        const auto from = onScreen({7, 6});
        give(Kind::PointerMove, from);
        give(Kind::PointerDown, from);
        step(0.2);    // a short press is a tap
        // Ten moves of {12, 6} carry the hand {120, 60} away, about 134 pixels, and the tile may
        // trail it by less than 50.
        for (int i = 1; i <= 10; ++i) give(Kind::PointerMove, from + vec2(12, 6) * float(i), {12, 6});
        step(0.1);
        // It sets off a little later than the hand.
        EXPECT_LT(glm::distance(onScreen({7, 6}), from + vec2(120, 60)), 50) << "side " << int(player);
        give(Kind::PointerUp, from + vec2(120, 60));
        // The second side needs a fresh match within the same test, so the first is taken down by
        // hand. Input is set up again because TearDown() disposed of it, and the framework will
        // call TearDown() once more at the end.
        TearDown();
        application.get<Scenes>().remove(application.get<Scenes>().active());
        library().single<match::MatchSubsystem>().DisposeMatch();
        library().single<input::InputSubsystem>().Setup();
    }
}

TEST_F(Cameras, AZoomEndsAtTheRimsOfItsRoom) {
    show(Player::A);
    EXPECT_FLOAT_EQ(movable().ZoomPercentage(), 0);
    // Sixty frames are 1.2 s of turning the wheel at the middle of the screen. The bounds leave
    // room for an end that is approached without being quite reached.
    for (int i = 0; i < 60; ++i) give(Kind::Wheel, {640, 360}, {0, 1});
    EXPECT_GT(movable().ZoomPercentage(), 0.8f);
    EXPECT_LE(movable().ZoomPercentage(), 1);
    for (int i = 0; i < 60; ++i) give(Kind::Wheel, {640, 360}, {0, -1});
    EXPECT_LT(movable().ZoomPercentage(), 0.2f);
}

TEST_F(Cameras, WhoeverMovesTheCameraHoldsThePlayersHand) {
    show(Player::A);
    movable().CenterOn(&board->GetTile({4, 9})->object(), 0.5f, 1.f).forget();
    // After 0.5 s the camera is still being led; after 1.1 s the player has it back and the tile
    // is within 2 pixels of the middle.
    step(0.5);
    EXPECT_FALSE(movable().CanNavigate());
    step(0.6);
    EXPECT_TRUE(movable().CanNavigate());
    EXPECT_LT(glm::distance(onScreen({4, 9}), vec2(640, 360)), 2);
}

TEST_F(Cameras, ABlendLeavesTheWayOfBlendingAsItWas) {
    show(Player::A);
    Ref<scenes::CameraController> controller = scene().CameraController;
    auto& brain = *scene().Cameras.Camera.as<Camera>()->find<CameraBrain>();
    // Read before the blend starts, to compare with what is left when it is over.
    const auto usual = brain.defaultBlend.seconds;
    auto blend = controller->BlendTo(controller->TransitionCam(), 1.f, BlendStyle::Linear);
    step(0.6);
    EXPECT_FALSE(blend.IsFinished());
    step(0.6);
    EXPECT_TRUE(blend.IsFinished());
    EXPECT_EQ(brain.active(), controller->TransitionCam());
    EXPECT_EQ(brain.defaultBlend.seconds, usual);
}

TEST_F(Cameras, WhatIsForetoldOfSomebodyHidesNobodyElsesBar) {
    add(Player::B, wire::PawnType::Knight, {7, 5});
    add(Player::B, wire::PawnType::Knight, {7, 4});
    show(Player::A);
    auto &foe = pawnAt({7, 5}), &behind = pawnAt({7, 4});
    // Without somebody behind, the last check would prove nothing.
    ASSERT_TRUE(foe.hasSomebodyBehind());
    const auto struck = foe.id();
    wire::AttackPreviewResponse preview;
    preview.attack.hits.push_back({.target = struck});
    preview.attack.hits[0].effects.push_back({.target = struck, .value = 30, .hitpoints = 50});
    match->HandleAttackPreview(preview);
    step(0.5);
    ASSERT_FALSE(foe.ui()->foretold().empty());
    const auto plate = foe.ui()->findBelow<entities::PawnForecast>()->find<Rect>()->onScreen();
    ASSERT_GT(plate.width * plate.height, 0);
    // Less than a twentieth of the plate may lie over the other's bar: for a plate of 100 x 40
    // that is under 200 of 4000. An empty plate is ruled out above.
    EXPECT_LT(behind.ui()->coveredBy(plate), 0.05f * plate.width * plate.height);
}

}
}
