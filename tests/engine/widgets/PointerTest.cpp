/*
 * Plays presses, moves and releases on three squares and compares the calls they receive, in
 * order, with an expected string. The squares are widgets made for this purpose, whose handlers
 * add their object's name and the event to one static string. Because they share it, the order
 * between different widgets is checked too. The string outlives a single test, so it has to be
 * emptied whenever the widgets are set up.
 */
#include "tests/engine/widgets/Widgets.h"

namespace tindlewick {

/// Writes down what the pointer does to it.
class Listener : public Widget,
                 public PointerEnterHandler,
                 public PointerExitHandler,
                 public PointerDownHandler,
                 public PointerUpHandler,
                 public PointerClickHandler {
public:
    static std::string told;
    void tell(const char* what) { told += object().name() + " " + what + ", "; }
    void OnPointerEnter(PointerEvent&) override { tell("enter"); }
    void OnPointerExit(PointerEvent&) override { tell("exit"); }
    void OnPointerDown(PointerEvent&) override { tell("down"); }
    void OnPointerUp(PointerEvent&) override { tell("up"); }
    void OnPointerClick(PointerEvent&) override { tell("click"); }
    // Lets the pointer stop at this widget although it draws nothing.
    bool takesPointer() const override { return true; }
};
std::string Listener::told;
COMPONENT(Listener, Widget)

class Dragged : public Listener,
                public BeginDragHandler,
                public DragHandler,
                public EndDragHandler,
                public DropHandler {
public:
    // These four come on top of the five of the base class. C is a plain Listener, so a press that
    // leaves it brings no drag.
    void OnBeginDrag(PointerEvent&) override { tell("begin"); }
    void OnDrag(PointerEvent&) override { tell("drag"); }
    void OnEndDrag(PointerEvent&) override { tell("end"); }
    void OnDrop(PointerEvent&) override { tell("drop"); }
};
COMPONENT(Dragged, Listener)

struct PointerTest : WidgetTest {
    // The middles of the squares: A begins at 100 and is 200 wide, and the row's middle is 1350 -
    // 100 = 1250. The last point lies over none of them.
    static constexpr vec2 a{200, 1250}, b{500, 1250}, c{800, 1250}, nothing{1200, 300};
    void SetUp() override {
        show(R"(
A: !Dragged {anchor: bottomLeft, at: 100 0, size: 200, Group: !OpacityGroup {anchor: fill}}
B: !Dragged {anchor: bottomLeft, at: 400 0, size: 200}
C: !Listener {anchor: bottomLeft, at: 700 0, size: 200}
)");
        // Whatever the widgets hear while they are being shown doesn't belong to the test.
        Listener::told.clear();
    }
    void down(vec2 at) { pointer(Kind::PointerDown, at); }
    void move(vec2 to) { pointer(Kind::PointerMove, to); }
    void up(vec2 at) { pointer(Kind::PointerUp, at); }
};

TEST_F(PointerTest, EveryWayToReleaseHasItsOrder) {
    // A move of 5, 3 is too short for a drag, one of 50 begins it, and begin and the first drag
    // come with the same move. A release tells up, click, drop and end in that order, leaving out
    // what doesn't apply. A click needs the release over the widget that was pressed, so coming
    // back counts. A widget that is hidden or moved to another parent in mid-drag still gets its
    // up and end. A destroyed one hears of the next move, but nothing of the release.
    struct {
        const char* name;
        void (*play)(PointerTest&);
        const char* told;
    } cases[] = {
        {"a click", [](auto& t) { t.down(a), t.up(a); }, "A enter, A down, A up, A click, "},
        {"a trembling finger still clicks", [](auto& t) { t.down(a), t.move(a + vec2(5, 3)), t.up(a); },
         "A enter, A down, A up, A click, "},
        {"dragged out and released: no click", [](auto& t) { t.down(c), t.move(nothing), t.up(nothing); },
         "C enter, C down, C exit, C up, "},
        {"dragged out and back: a click", [](auto& t) { t.down(c), t.move(nothing), t.move(c), t.up(c); },
         "C enter, C down, C exit, C enter, C up, C click, "},
        {"hidden while it is pressed", [](auto& t) { t.down(c), t.at("C").setActive(false), t.move(nothing), t.up(c); },
         "C enter, C down, C exit, C up, "},
        {"dropped on another", [](auto& t) { t.down(a), t.move(b), t.up(b); },
         "A enter, A down, A exit, B enter, A begin, A drag, A up, B drop, A end, "},
        {"dropped on itself", [](auto& t) { t.down(a), t.move(a + vec2(50, 0)), t.up(a); },
         "A enter, A down, A begin, A drag, A up, A click, A drop, A end, "},
        {"hidden while it is dragged",
         [](auto& t) { t.down(a), t.move(b), t.at("A").setActive(false), t.move(nothing), t.up(nothing); },
         "A enter, A down, A exit, B enter, A begin, A drag, B exit, A drag, A up, A end, "},
        {"put elsewhere while it is dragged",
         [](auto& t) { t.down(a), t.move(b), t.at("A").setParent(&t.at("B")), t.move(nothing), t.up(nothing); },
         "A enter, A down, A exit, B enter, A begin, A drag, B exit, A drag, A up, A end, "},
        {"destroyed while it is pressed", [](auto& t) { t.down(a), Destroy(&t.at("A")), t.move(b), t.up(a); },
         "A enter, A down, A exit, B enter, A begin, A drag, B exit, "},
    };
    for (auto& one : cases) {
        SCOPED_TRACE(one.name);
        // The pointer may still rest where the last case left it. Moving it away first and then
        // emptying the string makes each case begin with an enter.
        move(nothing);
        Listener::told.clear();
        one.play(*this);
        EXPECT_EQ(Listener::told, one.told);
        // Ends a press that a case may have left open, before its widgets go.
        up(nothing);
        Destroy(root);
        application.step(0.01);
        // Builds the squares anew, since cases hide, move or destroy them.
        SetUp();
    }
}

TEST_F(PointerTest, TheWorldLearnsWhetherAWidgetHasThePointer) {
    auto& interface = Interface::current();
    EXPECT_FALSE(interface.isPointerOver());
    down(a);
    EXPECT_TRUE(interface.isPointerOver());
    move(nothing);
    // A held press keeps the pointer with the interface, so a drag that leaves a widget doesn't
    // suddenly act on the world.
    EXPECT_TRUE(interface.isPointerOver()) << "it was pressed there and is still held";
    up(nothing);
    EXPECT_FALSE(interface.isPointerOver());

    // A quick tap comes down and up within one frame, before any widget heard of it.
    bool isOver = false;
    // Both events enter the queue with no frame between them, so by the time a frame begins the
    // finger has already gone.
    auto watch = [&](InputEvent::Kind) {
        application.get<InputEvents>().add({.kind = Kind::PointerDown, .pointer = 0, .position = b});
        application.get<InputEvents>().add({.kind = Kind::PointerUp, .pointer = 0, .position = b});
    };
    // Asks in the input pass, as the world would. The results are gathered with |=, because the
    // answer may be gone again by the end of the frame.
    application.addPass(Moment::Input, [&] { isOver |= interface.isPointerOver(0); });
    watch(Kind::PointerDown);
    application.step(0.01);
    EXPECT_TRUE(isOver);
}

TEST_F(PointerTest, AnOpacityGroupLetsThePointerThrough) {
    move(a);
    at("A").add<OpacityGroup>().setTakesPointer(false);
    // The pointer doesn't move here. The exit must come from the frame looking again at what lies
    // under it.
    application.step(0.01);
    EXPECT_EQ(Listener::told, "A enter, A exit, ") << "a pointer that rests leaves too";
}

}
