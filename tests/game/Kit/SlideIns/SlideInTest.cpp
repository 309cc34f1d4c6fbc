/*
 * Checks a panel that slides in from an edge, mainly what happens when one way overtakes another.
 * Show and Hide return tasks that end with the movement, and onOpen and onClosed are gathered in
 * told. A panel closed with Close is destroyed at the end of its way, while Hide with false as its
 * second argument leaves it in place.
 */
#include "game/Kit/SlideIns/SlideIn.h"

#include "tests/engine/widgets/Widgets.h"

namespace tindlewick::slideins {

struct SlideInTest : WidgetTest {
    SlideIn* panel = nullptr;
    std::string told;
    void open(std::string fields) {
        show("Side: !SlideIn {size: 300 600, " + fields + "}");
        panel = &find<SlideIn>("Side");
        panel->onOpen.add(root, [this] { told += "open "; });
        panel->onClosed.add(root, [this] { told += "closed "; });
    }
};

TEST_F(SlideInTest, EachComesFromItsEdgeAndGoesBackThere) {
    // The place in the file is where the panel rests out of sight. An offset of 40 stops it 40
    // short of its edge, and the other axis keeps its value, as the 5 shows. With scale 2 the
    // width of 300 covers 600, hence the resting place at 600.
    struct {
        const char* fields;
        vec2 rest, shown;
    } cases[] = {{"slideInDirection: FromBottom, slideOffset: 40, anchor: bottom, at: 0 -600", {0, -600}, {0, -40}},
                 {"slideInDirection: FromTop, anchor: top, at: 0 600", {0, 600}, {0, 0}},
                 {"slideInDirection: FromLeft, anchor: left, at: -300 5", {-300, 5}, {0, 5}},
                 {"slideInDirection: FromRight, scale: 2, anchor: right, at: 600 5", {600, 5}, {0, 5}}};
    for (auto& one : cases) {
        SCOPED_TRACE(one.fields);
        open(one.fields);
        panel->Show();
        run(0.6f);
        EXPECT_EQ(find<Rect>("Side").at(), one.shown);
        // With true the panel jumps: it is back after 0.02 s, while the way in was given 0.6 s.
        panel->Hide(true, false);
        run(0.02f);
        EXPECT_EQ(find<Rect>("Side").at(), one.rest);
        Destroy(root);
        application.step(0.01);
    }
}

TEST_F(SlideInTest, ShownAgainWhileItLeavesItStays) {
    open("slideInDirection: FromRight, anchor: right, at: 300 0");
    panel->Show();
    run(0.6f);
    panel->Close();
    run(0.1f);
    Ref<SlideIn> watched = panel;
    panel->Show();
    run(1);
    ASSERT_TRUE(watched) << "the end of the old way must not take it along";
    EXPECT_EQ(find<Rect>("Side").at(), vec2(0, 0));
    // The closing was told when Close was called, and the return adds no second "open ".
    EXPECT_EQ(told, "open closed ");
    panel->Close();
    run(0.6f);
    EXPECT_FALSE(watched);
}

TEST_F(SlideInTest, WhoeverWaitsForAWayThatIsOvertakenGoesOn) {
    open("slideInDirection: FromRight, anchor: right, at: 300 0");
    auto shown = panel->Show();
    run(0.1f);
    auto hidden = panel->Hide(false, false);
    // No time has passed since Hide, so the overtaken task ends inside that call. Otherwise its
    // waiter would hang on a movement that no longer runs.
    EXPECT_TRUE(shown.IsFinished());
    run(0.1f);
    auto again = panel->Hide(false, false);
    EXPECT_TRUE(hidden.IsFinished());
    EXPECT_FALSE(again.IsFinished());
    run(0.6f);
    EXPECT_TRUE(again.IsFinished());
    EXPECT_EQ(find<Rect>("Side").at(), vec2(300, 0));
}

}
