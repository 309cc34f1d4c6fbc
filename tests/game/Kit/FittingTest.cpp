/*
 * Checks how widgets adapt to the screen and to presses: the area kept clear of notches,
 * rectangles limited to a share of the screen, long clicks, the order in which Escape is handled,
 * and the drawn cursor. The tests build small scenes from text, send input or change the screen,
 * and step the application before they read the result. Positions are in screen units on a screen
 * of 2400 by 1350.
 */
#include "game/Kit/CustomCursor.h"
#include "game/Kit/Presses.h"
#include "game/Kit/RectScaler.h"
#include "game/Kit/SafeArea.h"

#include "tests/engine/widgets/Widgets.h"

namespace tindlewick::kit {

struct FittingTest : WidgetTest {};

TEST_F(FittingTest, ContentKeepsClearOfWhatCoversTheScreen) {
    show("Safe: !SafeArea {anchor: fill, simulate: true, placeOverlaysInNonSafeAreas: true, LeftOverlay: !Image {}, "
         "TopOverlay: !Image {}}");
    auto area = [&] {
        // The step comes before the reading so that a changed notch has been taken into account.
        application.step(0.01);
        auto box = find<Rect>("Safe").onScreen();
        return fmt::format("{:.0f} {:.0f} {:.0f} {:.0f}", box.x, box.y, box.width, box.height);
    };
    auto& screen = application.get<Screen>();
    EXPECT_EQ(area(), "0 0 2400 1350");
    EXPECT_FALSE(at("Safe/LeftOverlay").isActive());
    screen.notch = {.left = 100, .bottom = 50};
    // The left notch moves x to 100 and leaves 2400 - 100 = 2300 in width; the bottom one takes 50
    // from the height and leaves y at 0.
    EXPECT_EQ(area(), "100 0 2300 1300");
    EXPECT_TRUE(at("Safe/LeftOverlay").isActive());
    EXPECT_NEAR(find<Rect>("Safe/LeftOverlay").width(), 100, 1);
    EXPECT_FALSE(at("Safe/TopOverlay").isActive());
    // Assigning the whole notch also clears left and bottom, so the full height of 1350 is back.
    screen.notch = {.right = 100};
    EXPECT_EQ(area(), "0 0 2300 1350") << "turned round";
}

TEST_F(FittingTest, ARectangleStaysWithinItsShareOfTheScreen) {
    // A width of 2400 fills the screen, so a share of at most 0.5 gives scale 0.5. A height of 135
    // is a tenth of 1350, so a share of at least 0.2 gives scale 2. Uniform scaling carries the
    // factor to the other axis, but when both axes are limited they keep their own.
    struct {
        const char* fields;
        vec2 scale;
    } cases[] = {
        {"scaleX: true, maxScaleX: 0.5, size: 2400 100", {0.5f, 0.5f}},
        {"scaleX: true, maxScaleX: 0.5, scaleUniform: false, size: 2400 100", {0.5f, 1}},
        {"scaleY: true, minScaleY: 0.2, maxScaleY: 1, size: 100 135", {2, 2}},
        {"scaleX: true, maxScaleX: 0.5, scaleY: true, minScaleY: 0.2, maxScaleY: 1, size: 2400 135", {0.5f, 2}}};
    for (auto& one : cases) {
        SCOPED_TRACE(one.fields);
        // Doubled braces print as single ones, so the fields end up inside a literal pair.
        show(fmt::format("Box: !RectScaler {{{}}}", one.fields));
        auto& scaler = find<RectScaler>("Box");
        scaler.Rescale();
        scaler.Rescale();    // its own scale does not count
        auto scale = at("Box").transform().localScale();
        EXPECT_NEAR(scale.x, one.scale.x, 1e-3f);
        EXPECT_NEAR(scale.y, one.scale.y, 1e-3f);
        Destroy(root);
        application.step(0.01);
    }
}

TEST_F(FittingTest, AHeldPressIsNoTap) {
    struct {
        float seconds;
        const char* told;
    } cases[] = {{0.1f, "tap "}, {0.5f, "tap "}, {1, "held "}};
    for (auto& one : cases) {
        show("Card: !LongClickHandler {size: 200}");
        std::string told;
        float progress = 0;
        auto& card = find<LongClickHandler>("Card");
        card.onClicked.add(root, [&] { told += "tap "; });
        card.onLongClicked.add(root, [&] { told += "held "; });
        card.onLongClickUpdate.add(root, [&](float share) { progress = share; });
        pointer(Kind::PointerDown, {1200, 675});
        run(one.seconds);
        pointer(Kind::PointerUp, {1200, 675});
        EXPECT_EQ(told, one.told) << one.seconds;
        // Progress begins after 0.2 s and fills in 0.5 s: a press of 0.1 s gives 0, 0.5 s gives
        // 0.6, and 1 s is clamped to 1.
        EXPECT_NEAR(progress, std::clamp((one.seconds - 0.2f) / 0.5f, 0.f, 1.f), 0.05f);
        Destroy(root);
        application.step(0.01);
    }
}

TEST_F(FittingTest, EscapeClosesAnOpenListBeforeItLeadsBack) {
    show("Back: !Button+BackButton {size: 400}\n"
         "Fruit: !Kit/Dropdown {anchor: top, size: 300 80, options: [Apple, Pear]}");
    int steps = 0;
    find<Button>("Back").onClick.add(root, [&] { ++steps; });
    auto escape = [&] {
        // Press and release go into separate steps, as a real key would send them.
        for (auto kind : {Kind::KeyDown, Kind::KeyUp}) {
            application.get<InputEvents>().add({.kind = kind, .key = 41});
            application.step(0.01);
        }
    };
    click("Fruit");
    ASSERT_TRUE(at("Fruit/List").isActive());
    escape();
    EXPECT_FALSE(at("Fruit/List").isActive());
    EXPECT_EQ(steps, 0);
    escape();
    EXPECT_EQ(steps, 1);
}

TEST_F(FittingTest, ThePointerOfTheGameStandsWhereTheMouseIsAndLetsClicksThrough) {
    show("Below: !Image {sprite: Swatch, size: 900}\n"
         "Cursor: !Image+CustomCursor {sprite: arrow-cursor, size: 64, pivot: 0 1, takesPointer: false, at: -9000 0}");
    EXPECT_LT(find<Rect>("Cursor").toScreen().x, 0) << "the mouse has never moved";
    for (vec2 place : {vec2(1000, 500), vec2(1400, 900)}) {
        pointer(Kind::PointerMove, place);
        EXPECT_LT(glm::distance(find<Rect>("Cursor").toScreen(), place), 1);
        // The point five units on lies under the cursor's own picture, so finding Below shows that
        // the cursor takes no hits.
        EXPECT_EQ(Interface::current().hit(place + vec2(5))->object().name(), "Below");
    }
}

}
