/*
 * Feeds made-up mouse, touch and key events into the input subsystem and checks the clicks, pans
 * and zooms that come out. A test calls begin() first, since that builds the application, the
 * camera and the listener for clicks. Then give() adds an event, and run() steps the application
 * frame by frame and keeps the camera's values in last. Clicks on the board arrive through the
 * listener in clicks and click. TearDown disposes of the input while the application still exists.
 */
#include "game/Core/Input/InputSubsystem.h"

#include "engine/base/Screen.h"
#include "engine/scene/SceneObject.h"

#include <gtest/gtest.h>

namespace tindlewick::input {

struct Phone : Platform {
    Kind kind() const override { return Kind::Android; }
};

struct InputSubsystemTest : testing::Test {
    using Kind = InputEvent::Kind;
    std::unique_ptr<Application> application;
    InputSubsystem* input = nullptr;
    Transform* camera = nullptr;
    CameraInput last;
    int clicks = 0;
    ClickOrTouchContext click;

    // With true the platform is an Android phone, as the tests with fingers need; otherwise it is
    // the plain Platform.
    void begin(bool phone = false) {
        application = std::make_unique<Application>(
            ApplicationSettings{.platform = phone ? std::make_shared<Phone>() : std::make_shared<Platform>()});
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        // Screen and line of sight are fixed, because the drag test expects an exact distance on
        // the board.
        application->get<Screen>().size = {1000, 500};
        application->get<BoardSight>().look = [] {
            // The root of one half makes the direction a unit vector that points down at 45
            // degrees: 0.5 + 0.5 = 1.
            float side = std::sqrt(0.5f);
            return std::optional<BoardSight::Sight>({1, {0, 11, 0}, {0, -side, side}, 60, 2});
        };
        input = &library().single<InputSubsystem>();
        input->Setup();
        input->Gameplay().OnClickOrTouch.add(input, [this](ClickOrTouchContext context) { click = context, ++clicks; });
        camera = &newObject("Camera")->transform();
    }
    void TearDown() override {
        // Null if the test ended before begin().
        if (input) input->Dispose();
    }
    void give(Kind kind, vec2 position = vec2(0), int pointer = InputEvent::mouse) {
        // The delta is the way from the mouse position known at this moment, for finger events
        // too.
        auto before = inputDevices().mousePosition;
        application->get<InputEvents>().add(
            {.kind = kind, .pointer = pointer, .position = position, .delta = position - before});
    }
    /// As the movable camera does, once a frame.
    void run(float seconds = 0.01f) {
        // Each frame lasts 0.01 s, so 0.15 gives 15 frames and the default one. Rounding keeps a
        // product just below a whole number from losing a frame. Each frame overwrites last, so a
        // movement must be checked right after the frame that handled it.
        for (int i = 0; i < int(std::lround(seconds * 100)); ++i) {
            application->step(0.01);
            last = input->Camera().GetValues(*camera);
        }
    }
};

TEST_F(InputSubsystemTest, TheBoardHearsClicksOnlyWhenItIsSwitchedOn) {
    begin();
    int everywhere = 0;
    input->UI().OnClickOrTap.add(input, [&] { ++everywhere; });
    // Hides the fixture's member of the same name: in this test click is the whole gesture, a
    // press of five frames and a release.
    auto click = [&] {
        give(Kind::PointerDown, {5, 5});
        run(0.05f);
        give(Kind::PointerUp, {5, 5});
        run();
    };
    click();
    EXPECT_EQ(clicks, 0);
    EXPECT_EQ(everywhere, 1);
    input->SetGameplayInputActive(true);
    click();
    EXPECT_EQ(clicks, 1);
    input->SetGameplayInputActive(false);
    click();
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(everywhere, 3);

    input->Setup();    // a new scene: still one event a click
    click();
    EXPECT_EQ(everywhere, 4);
}

TEST_F(InputSubsystemTest, ADragMovesTheBoardUnderThePointerAndIsNoClick) {
    begin();
    input->SetGameplayInputActive(true);
    // Brings the mouse to the starting point first, so that the press itself carries no movement.
    give(Kind::PointerMove, {100, 100});
    run();
    give(Kind::PointerDown, {100, 100});
    run(0.15f);
    give(Kind::PointerMove, {120, 100});
    run();
    EXPECT_FALSE(last.Pan.IsValid());    // twenty pixels may be a shaky hand
    // Now 30 pixels from the press, of which the last 10 belong to this frame.
    give(Kind::PointerMove, {130, 100});
    run();
    EXPECT_EQ(last.Pan.Mode, PanMode::Mouse);
    EXPECT_NEAR(last.Pan.Direction.z, 0.3266f, 1e-4f);
    EXPECT_EQ(last.Pan.Direction.y, 0);
    give(Kind::PointerMove, {130, 90});
    run();
    EXPECT_LT(last.Pan.Direction.x, 0);    // up the screen
    run();
    give(Kind::PointerUp, {130, 90});
    run();
    EXPECT_EQ(clicks, 0);
}

// Each row follows on the one before, with the key for "up" pressed all the time.
TEST_F(InputSubsystemTest, AHeldButtonPansByTheMouseAloneUntilItIsLetGo) {
    begin();
    input->SetGameplayInputActive(true);
    camera->setLocalEuler({45, -90, 0});
    application->get<InputEvents>().add({.kind = Kind::KeyDown, .key = 26});
    // The press is at x = 100. At 120 the drag has not begun, at 121 it has, and back at 101 it
    // goes on, so the limit counts for the beginning alone. While the button is held the key pans
    // nothing, even before the drag begins; after the release it pans again.
    struct {
        Kind kind;
        float x, seconds;
        PanMode pan;
    } steps[] = {{Kind::PointerMove, 100, 0.01f, PanMode::Keyboard},
                 {Kind::PointerDown, 100, 0.05f, PanMode::Keyboard},    // too short to hold
                 {Kind::PointerUp, 100, 0.01f, PanMode::Keyboard},
                 {Kind::PointerDown, 100, 0.15f, PanMode::None},
                 {Kind::PointerMove, 120, 0.01f, PanMode::None},
                 {Kind::PointerMove, 121, 0.01f, PanMode::Mouse},
                 {Kind::PointerMove, 101, 0.01f, PanMode::Mouse},    // near where it began, and still a drag
                 {Kind::PointerUp, 101, 0.01f, PanMode::Keyboard}};
    for (auto& step : steps) {
        give(step.kind, {step.x, 100});
        run(step.seconds);
        EXPECT_EQ(last.Pan.Mode, step.pan) << "step " << &step - steps;
    }
    EXPECT_EQ(clicks, 0);    // the keys moved the camera under each of them
    // The key is still down, yet a disposed camera input reports nothing. TearDown disposes of the
    // whole input after this.
    input->Camera().Dispose();
    run();
    EXPECT_EQ(last.Pan.Mode, PanMode::None);
    EXPECT_EQ(last.Zoom.Mode, ZoomMode::None);
}

TEST_F(InputSubsystemTest, AClickTellsItsPlaceUnlessTheWheelTurns) {
    begin();
    input->SetGameplayInputActive(true);
    // The second round turns the wheel between press and release and adds no click, so the count
    // stays at 1 and the place checked below is from the first round.
    for (bool zooms : {false, true}) {
        give(Kind::PointerDown, {5, 7});
        run(0.05f);
        if (zooms) application->get<InputEvents>().add({.kind = Kind::Wheel, .delta = {0, 1}});
        run();
        give(Kind::PointerUp, {5, 7});
        run();
        EXPECT_EQ(clicks, 1);
    }
    EXPECT_EQ(click.Position, vec2(5, 7));
    EXPECT_FALSE(click.IsTouch);
    EXPECT_EQ(click.FingerId, ClickOrTouchContext::INVALID_FINGER_ID);
}

TEST_F(InputSubsystemTest, WheelAndKeysZoomAndPan) {
    begin();
    input->SetGameplayInputActive(true);
    auto& events = application->get<InputEvents>();
    events.add({.kind = Kind::KeyDown, .key = 20});
    events.add({.kind = Kind::KeyDown, .key = 26});
    run();
    EXPECT_EQ(last.Zoom.Mode, ZoomMode::Keyboard);
    EXPECT_EQ(last.Zoom.Value, -1);
    EXPECT_EQ(last.Pan.Mode, PanMode::Keyboard);
    // The wheel turns by 3 but the value is 1, and it goes before the zoom key that is still held.
    events.add({.kind = Kind::Wheel, .delta = {0, 3}});
    run();
    EXPECT_EQ(last.Zoom.Mode, ZoomMode::Mouse);
    EXPECT_EQ(last.Zoom.Value, 1);
    // Both keys are still down: switching off silences the camera as well as the clicks.
    input->SetGameplayInputActive(false);
    run();
    EXPECT_FALSE(last.Pan.IsValid() || last.Zoom.IsValid());
}

TEST_F(InputSubsystemTest, ATapIsStill) {
    begin(true);
    input->SetGameplayInputActive(true);
    // The way decides, not the time: 0.8 s with 6 pixels is a tap, 0.1 s with 20 pixels is none.
    struct {
        float seconds, way;
        int clicks;
    } cases[] = {{0.15f, 0, 1}, {0.8f, 0, 1}, {0.8f, 6, 1}, {0.1f, 10, 1}, {0.1f, 20, 0}};
    for (auto& one : cases) {
        clicks = 0;
        give(Kind::PointerDown, {50, 50}, 3);
        // One frame less, because the run() after the move makes up the full time.
        run(one.seconds - 0.01f);
        if (one.way) give(Kind::PointerMove, {50 + one.way, 50}, 3);
        run();
        give(Kind::PointerUp, {50 + one.way, 50}, 3);
        run();
        EXPECT_EQ(clicks, one.clicks) << one.seconds << " " << one.way;
        run();
    }
}

TEST_F(InputSubsystemTest, TwoFingersZoom) {
    begin(true);
    input->SetGameplayInputActive(true);
    give(Kind::PointerDown, {100, 100}, 0);
    give(Kind::PointerDown, {200, 100}, 1);
    run();
    EXPECT_FALSE(last.Zoom.IsValid());
    // The fingers go from 100 to 110 pixels apart, which gives a zoom of 10.
    give(Kind::PointerMove, {95, 100}, 0);
    give(Kind::PointerMove, {205, 100}, 1);
    run();
    EXPECT_EQ(last.Zoom.Value, 10);
    EXPECT_FALSE(last.Pan.IsValid());
    // Now 105 apart, 5 from the distance at the start, so nothing is reported although the last
    // frame had 110.
    give(Kind::PointerMove, {100, 100}, 0);
    run();
    EXPECT_EQ(last.Zoom.Value, 0);    // near where they came down: not yet a pinch
    // Now 85 apart. The value counts from the frame before: 85 - 105 = -20.
    give(Kind::PointerMove, {120, 100}, 0);
    run();
    EXPECT_EQ(last.Zoom.Value, -20);
}

TEST_F(InputSubsystemTest, WhoWaitsForAClickGetsTheNextOne) {
    begin();
    auto& ui = input->UI();
    auto first = ui.ClickOrTap(), second = ui.ClickOrTap();
    std::optional<Promise<>> later;
    // Asks again while the first click is being told. That click must not fulfil the new promise
    // as well, or one click would pass through two steps of a dialogue.
    first.OnResolve().add(input, [&] { later = ui.ClickOrTap(); });
    give(Kind::PointerDown);
    run();
    EXPECT_FALSE(first.IsFinished());
    give(Kind::PointerUp);
    run();
    EXPECT_TRUE(first.IsFinished() && second.IsFinished());
    EXPECT_FALSE(later->IsFinished());
    // Press and release within one frame still make a click.
    give(Kind::PointerDown);
    give(Kind::PointerUp);
    run();
    EXPECT_TRUE(later->IsFinished());
}

}
