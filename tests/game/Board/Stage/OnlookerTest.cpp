/*
 * Puts a small stage with a camera and two figures under simulated pointer input, and checks what
 * clicks and drags do to it. The stage is described in the text below and read like an ordinary
 * asset. give() adds one pointer event and plays a few frames; drag() is made of such events and
 * returns where the held spot ends up on the screen. The same drag is repeated with a finger on a
 * platform that calls itself a phone.
 */
#include "engine/base/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/input/InputActions.h"
#include "engine/scene/Scenes.h"
#include "game/Board/Stage/Figure.h"

#include <gtest/gtest.h>

namespace tindlewick::stage {

constexpr auto two = R"(
!Node+Onlooker+ScriptableObjectSubsystemContext
subsystems: [InputSubsystem]
room: {center: 35 33 7, extents: 15 9 6}
panSpeeds: {Mouse: -1, Touch: -1}
Camera: !Camera {position: 44 42 7, rotation: 47.675 -90 0}
Mage: !Figure {kind: mage, position: 4 0 9}
Knight: !Figure {kind: knight, position: 7 0 9}
)";

struct OnlookerTest : testing::Test {
    // Takes the settings so that a derived test can bring another platform, which must be known
    // when the application is made.
    explicit OnlookerTest(ApplicationSettings settings = {}) : application(std::move(settings)) {}
    Application application;
    Entered here{&application};
    SceneObject* scene = nullptr;
    Camera* camera = nullptr;

    void SetUp() override {
        std::vector<std::pair<std::string, std::string>> files = {{"Two.yaml", two}};
        // The text answers for Two, and the assets folder stands behind it for whatever else the
        // stage needs.
        library().setSource(std::make_shared<TextSource>(files, std::make_shared<FolderSource>(ASSETS_FOLDER)));
        application.get<Screen>().size = {1280, 720};
        application.get<Scenes>().create("Stage");
        scene = Instantiate(library().get("Two"));
        camera = scene->findBelow<Camera>();
        run(0.1f);
    }
    void run(float seconds) {
        for (; seconds > 0; seconds -= 0.01f) application.step(0.01);
    }
    void give(InputEvent::Kind kind, vec2 at) {
        // The delta is measured from where the mouse is before this event, so it must be worked
        // out before the event is played.
        application.get<InputEvents>().add(
            {.kind = kind, .pointer = pointer, .position = at, .delta = at - inputDevices().mousePosition});
        run(0.02f);
    }
    /// Where the square ends on the screen that was held in its middle.
    float drag(float way) {
        const auto held = camera->screenToRay({640, 360});
        // Where the ray from the camera meets the ground at height 0. From a height of 42, looking
        // down with a slope of -0.7, that is 60 along the ray.
        const auto square = held.at(-held.origin.y / held.direction.y);
        give(InputEvent::Kind::PointerDown, {640, 360});
        run(0.2f);
        give(InputEvent::Kind::PointerMove, {640 + way, 360});
        // Measured while the pointer is still down, so nothing that letting go may set off can
        // shift the result.
        const float seen = camera->worldToScreen(square).x;
        give(InputEvent::Kind::PointerUp, {640 + way, 360});
        return seen;
    }
    int pointer = InputEvent::mouse;
};

struct Phone : Platform {
    Kind kind() const override { return Kind::Android; }
};
struct PhoneOnlookerTest : OnlookerTest {
    // Finger 0 takes the place of the mouse in give().
    PhoneOnlookerTest() : OnlookerTest({.platform = std::make_shared<Phone>()}) { pointer = 0; }
};

TEST_F(OnlookerTest, WhoIsClickedShowsHisNextClip) {
    auto* mage = scene->child("Mage")->find<Figure>();
    // Aimed 0.8 above his feet, at the body and not at the ground he stands on.
    const vec2 at = camera->worldToScreen(mage->transform().position() + vec3(0, 0.8f, 0));
    give(InputEvent::Kind::PointerMove, at);
    give(InputEvent::Kind::PointerDown, at);
    give(InputEvent::Kind::PointerUp, at);
    int moving = 0;
    // Counts everybody who isn't idle, so a click that also reached the knight would make it 2.
    for (auto* figure : scene->findAllBelow<Figure>()) moving += figure->clip() != "Idle";
    EXPECT_NE(mage->clip(), "Idle");
    EXPECT_EQ(moving, 1);
}

TEST_F(OnlookerTest, AClickCountsHoweverLongAFrameLasts) {
    auto* mage = scene->child("Mage")->find<Figure>();
    const vec2 at = camera->worldToScreen(mage->transform().position() + vec3(0, 0.8f, 0));
    give(InputEvent::Kind::PointerMove, at);
    // Both events are added before a frame is played, so pressing and letting go fall into the
    // same one.
    for (auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp})
        application.get<InputEvents>().add({.kind = kind, .pointer = InputEvent::mouse, .position = at});
    run(0.02f);
    EXPECT_NE(mage->clip(), "Idle");
}

TEST_F(OnlookerTest, TheBoardStaysUnderTheHandThatDragsIt) {
    give(InputEvent::Kind::PointerMove, {640, 360});
    // The hand goes 50 pixels to the right of 640, and the spot it held must be at 690, give or
    // take 6.
    EXPECT_NEAR(drag(50), 690, 6);
    for (auto* figure : scene->findAllBelow<Figure>()) EXPECT_EQ(figure->clip(), "Idle");    // that was no click
}
TEST_F(PhoneOnlookerTest, AndUnderAFinger) { EXPECT_NEAR(drag(50), 690, 6); }

}
