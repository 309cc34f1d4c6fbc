/*
 * Checks where widgets end up and how much work that takes. Templates are shown and the resulting
 * boxes are compared with numbers worked out by hand, on a screen of 2400 by 1350 units unless a
 * test changes it. Some checks come after a frame, others ask in the same frame as the change,
 * because a size has to be right as soon as it is read. Boxes on the screen count y downwards from
 * the top, while the offsets in templates count it upwards.
 */
#include "tests/engine/widgets/Widgets.h"

#include "engine/widgets/Arranging.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/Theme.h"

namespace tindlewick {

struct LayoutTest : WidgetTest {
    // Gives x, y, width and height as rounded text, so a failed comparison shows the whole box at
    // once.
    std::string place(std::string_view path) {
        auto box = find<Rect>(path).onScreen();
        return fmt::format("{:.0f} {:.0f} {:.0f} {:.0f}", box.x, box.y, box.width, box.height);
    }
};

TEST_F(LayoutTest, WidgetsStandWhereTheirTemplatesSay) {
    // The corner case gives 2400 - 10 - 100 = 2290 and 1350 - 20 - 50 = 1280. Margins go left,
    // top, right, bottom, so the width is 2400 - 10 - 30 = 2360. The padded row is 5 + 40 + 10 +
    // 20 + 5 = 80 wide. In the row that shares its room, 500 - 80 - 2 * 20 = 380 are left, and C
    // gets one part of four, 95. Reversed, B takes 420 to 500 and C ends where B begins.
    struct {
        const char *name, *text, *path, *place;
    } cases[] = {
        {"in a corner", "A: !Rect {anchor: bottomRight, at: -10 20, size: 100 50}", "A", "2290 1280 100 50"},
        {"filling all but an edge", "A: !Rect {anchor: fill, margin: 10 20 30 40}", "A", "10 20 2360 1290"},
        {"as large as what lies inside",
         "A: !Row {anchor: topLeft, padding: 5, spacing: 10, B: !Rect {size: 40 30}, C: !Rect {size: 20 60}}", "A",
         "0 0 80 70"},
        {"sharing what a row leaves",
         "A: !Row {anchor: topLeft, size: 500 100, spacing: 20, B: !Rect {size: 80}, C: !Rect {grow: 1, anchor: "
         "fillDown}, D: !Rect "
         "{grow: 3, anchor: fillDown}}",
         "A/C", "100 0 95 100"},
        {"from the right",
         "A: !Row {anchor: topLeft, size: 500 100, reversed: true, B: !Rect {size: 80 100}, C: !Rect {size: 60 100}}",
         "A/C", "360 0 60 100"},
        {"switched off, it takes no room",
         "A: !Column {anchor: topLeft, spacing: 9, B: !Rect {active: false, size: 40}, C: !Rect {size: 40}}", "A/C",
         "0 0 40 40"},
        {"a group without members takes no gap either",
         "A: !Column {anchor: topLeft, spacing: 9, B: !Row {margin: 0 30 0 0}, C: !Rect {size: 40}}", "A/C",
         "0 0 40 40"},
        {"higher where there is room, but not without end",
         "A: !LooseColumn {anchor: topLeft, size: 100 300, spacing: 10, most: 2, B: !Rect {size: 100 40}, C: !Rect "
         "{size: 100 60}}",
         "A/C", "0 90 100 120"},
        {"cells of a grid",
         "A: !Grid {anchor: topLeft, size: 210 auto, columns: 2, spacing: 10, B: !Rect {}, C: !Rect {}, D: !Rect "
         "{size: 10 30}}",
         "A/D", "0 10 100 30"},
        {"around a circle", "A: !Ring {size: 0, radius: 100, B: !Rect {size: 10}, C: !Rect {size: 10}}", "A/C",
         "1195 770 10 10"},
    };
    // In the loose column 190 units are free, but most caps the growth at double: B becomes 80, C
    // 120 and starts at 80 + 10. The grid has columns of (210 - 10) / 2 = 100; its first row is
    // empty, so D lies just one gap down. On the ring, two members stand opposite each other, with
    // C's middle 100 below the centre, at 775.
    for (auto& one : cases) {
        SCOPED_TRACE(one.name);
        show(one.text);
        EXPECT_EQ(place(one.path), one.place);
        // The old tree must be gone before the next case, whose widgets have the same names.
        Destroy(root);
        application.step(0.01);
    }
}

TEST_F(LayoutTest, OnlyWhatChangedIsLaidOutAgain) {
    std::string rows = "List: !Column\n  anchor: topLeft\n  size: 600 auto\n";
    for (int i = 0; i < 300; ++i)
        rows += fmt::format("  R{}: !Row {{size: auto 40, Icon: !Image {{size: 30}}, Name: !Text {{text: Row}}, Value: "
                            "!Text {{text: '1'}}}}\n",
                            i);
    show(rows);
    auto& interface = Interface::current();
    // Returns how many widgets were laid out through one change and the frame after it, as the
    // difference of a running count.
    auto placedBy = [&](auto change) {
        auto before = interface.laidOut();
        change();
        application.step(0.01);
        return interface.laidOut() - before;
    };
    auto& name = find<Text>("List/R7/Name");
    EXPECT_EQ(placedBy([] {}), 0u);
    // Neither the same text nor another colour can change a size, so nothing may be placed again.
    EXPECT_LE(placedBy([&] { name.setText("Row"), name.setColor(Color{1, 0, 0, 1}); }), 0u);
    // Four are the row and its icon, name and value. The row's height is fixed at 40, so the list
    // and the other 299 rows have no reason to move.
    EXPECT_LE(placedBy([&] { name.setText("A much longer one"); }), 4u) << "its row, no other";
    // Makes sure the low count isn't reached by leaving the work undone: the longer name must have
    // pushed its value to the right.
    EXPECT_GT(find<Rect>("List/R7/Value").onScreen().x, find<Rect>("List/R8/Value").onScreen().x);
}

TEST_F(LayoutTest, SizesAreRightWhenTheyAreAskedFor) {
    show("Card: !Column {anchor: topLeft, Name: !Text {text: a}}");
    auto& card = find<Rect>("Card");
    auto before = card.height();
    // No frame passes between the copy and the question, so asking for the height must bring the
    // layout up to date itself.
    Instantiate(at("Card/Name"), &at("Card"));
    EXPECT_FLOAT_EQ(card.height(), before * 2) << "in the same frame";
    at("Card").setActive(false);
    find<Text>("Card/Name").setText("a wide name");
    EXPECT_GT(card.width(), 80) << "of a widget that is switched off too";
}

TEST_F(LayoutTest, EveryScreenSeesEnoughAndNothingIsCut) {
    show("Safe: !ScreenMargin {anchor: fill}");
    struct {
        glm::ivec2 size;
        bool isTouch;
        vec2 units;
    } cases[] = {{{2400, 1080}, true, {2400, 1080}},
                 {{2048, 1536}, true, {2200, 1650}},
                 {{1280, 720}, false, {2400, 1350}},
                 {{640, 360}, false, {2400, 1350}},
                 {{3440, 1440}, false, {3225, 1350}}};
    for (auto& one : cases) {
        application.get<Screen>().size = one.size;
        application.get<Screen>().isTouch = one.isTouch;
        application.step(0.01);
        // What both sides take together. At 1280 by 720 this leaves 2400 - 96 = 2304 by 1350 - 80
        // = 1270.
        auto margin = one.isTouch ? vec2(80, 56) : vec2(96, 80);
        EXPECT_NEAR(find<Rect>("Safe").width(), one.units.x - margin.x, 1);
        EXPECT_NEAR(find<Rect>("Safe").height(), one.units.y - margin.y, 1);
    }
}

TEST_F(LayoutTest, AnchorsMoveToTheCornersOfWhatStands) {
    show("Room: !Rect {size: 200 100, Card: !Rect {at: 20 10, size: 100 50}}");
    auto& card = find<Rect>("Room/Card");
    auto before = place("Room/Card");
    AnchorsToCorners(card);
    EXPECT_EQ(place("Room/Card"), before);
    // The card's middle is at 120, 60 in the room, so it spans 70 to 170 of 200 and 35 to 85 of
    // 100: from 0.35 to 0.85 both ways.
    EXPECT_EQ(card.anchor(), (Anchors{{0.35f, 0.35f}, {0.85f, 0.85f}}));
    find<Rect>("Room").setSize({400, 200});
    EXPECT_EQ(card.size(), vec2(200, 100)) << "it grows with the one above";
}

TEST_F(LayoutTest, APictureIsShownAsLargeAsItWasDrawn) {
    show("Picture: !Image {size: 40}");
    auto sprite = Sprite::named("Portraits/knight-blue-0");
    SetSpriteNativeSize(find<Image>("Picture"), sprite);
    EXPECT_EQ(find<Rect>("Picture").size(), sprite.data->size);
    // Guards the comparison above: a picture that happened to be 40 wide would pass without any
    // change.
    EXPECT_GT(sprite.data->size.x, 40);
}

}
