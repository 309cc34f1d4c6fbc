/*
 * Tests the small windows that explain something: where they open, how they go away and what they
 * say. Pointer and key events are fed in as a player would cause them, and the input subsystem is
 * set up in each test so that they arrive. Time is stepped between the events, because the windows
 * fade and a sign tells a short press from a long one. A Ref to the popover becomes empty when it
 * is destroyed, which is how the tests see it go.
 */
#include "engine/base/Screen.h"
#include "game/Kit/BackButton.h"
#include "game/Kit/Platforms.h"
#include "game/Kit/Popovers/ItemPopovers.h"
#include "tests/engine/widgets/Widgets.h"

#include <gmock/gmock.h>

namespace tindlewick::popovers {

struct PopoverTest : WidgetTest {
    void open(const std::string& kind) {
        show("Tip: !Popovers/" + kind + "\n");
        library().single<input::InputSubsystem>().Setup();
        tip = &at("Tip");
        tip->setActive(false);    // begins to listen anew
        tip->setActive(true);
    }
    // On this scale y grows downwards, so an area above a point has the smaller y.
    Area shown() { return tip->find<Rect>()->onScreen(); }
    std::vector<std::string> lines() {
        std::vector<std::string> lines;
        for (auto* text : tip->findAllBelow<Text>(false)) lines.push_back(text->text());
        return lines;
    }
    Ref<SceneObject> tip;
};

TEST_F(PopoverTest, ItOpensAboveThePressedPlaceStaysOnTheScreenAndGoesWithTheNextClick) {
    open("Text");
    auto& popover = *tip->find<Popover>();
    // The second place lies near the left edge and the third in the upper right corner. At y = 30
    // there is no room above, so the popover has to open below. The screen is 2400 wide, and half
    // a unit is allowed for rounding.
    struct {
        vec2 pressed;
        bool isAbove;
    } places[] = {{{1200, 700}, true}, {{20, 1340}, true}, {{2390, 30}, false}};
    for (auto [pressed, isAbove] : places) {
        SCOPED_TRACE(fmt::format("{} {}", pressed.x, pressed.y));
        // The same popover is opened again for each place, so Init must also work on one that is
        // already shown.
        popover.Init("Stamina", "A ranked match costs it.", pressed);
        run(0.3f);
        auto area = shown();
        EXPECT_EQ(isAbove, area.y + area.height < pressed.y);
        EXPECT_EQ(!isAbove, area.y > pressed.y);
        EXPECT_GE(area.x, -0.5f);
        EXPECT_LE(area.x + area.width, 2400.5f);
    }
    // A click anywhere starts the fade: the popover still exists after 0.1 s and is gone after 0.3
    // s.
    pointer(Kind::PointerDown, {1, 1});
    pointer(Kind::PointerUp, {1, 1});
    run(0.1f);
    EXPECT_TRUE(tip) << "it fades";
    run(0.2f);
    EXPECT_FALSE(tip);
}

TEST_F(PopoverTest, EscapeClosesItAndLeadsBackOnlyThen) {
    show("Tip: !Popovers/Text\nBack: !Button+BackButton {size: 400}\n");
    library().single<input::InputSubsystem>().Setup();
    tip = &at("Tip");
    tip->find<Popover>()->Init("Stamina", "A ranked match costs it.", {1200, 200});
    int left = 0;
    at("Back").find<Button>()->onClick.add(&at("Back"), [&] { ++left; });
    // steps is the number of back clicks expected after each key press. The first press is used up
    // by the popover, so the count stays 0; the second finds no popover and reaches the button.
    for (int steps : {0, 1}) {
        for (auto kind : {Kind::KeyDown, Kind::KeyUp}) {
            application.get<InputEvents>().add({.kind = kind, .key = 41});
            run(0.02f);
        }
        EXPECT_EQ(left, steps);
        run(0.4f);
        EXPECT_FALSE(tip);
    }
}

TEST_F(PopoverTest, ASignTellsWhatItDoesAndOnlyAShortPressDoesIt) {
    show("Door: !Image+SignButton {size: 80, title: Armory/LeaveArmy, text: Armory/ResignText}\n");
    library().single<input::InputSubsystem>().Setup();
    // This tree holds no Kit/TopLevel, so the canvas above the sign is entered by hand.
    application.get<kit::TopLevel>().canvas = at("Door").findAbove<Canvas>();
    int pressed = 0;
    at("Door").find<Button>()->onClick.add(&at("Door"), [&] { ++pressed; });
    const vec2 door = at("Door").find<Rect>()->onScreen().middle();
    auto told = [&] { return application.get<Overlaid>().shown.size(); };

    pointer(Kind::PointerMove, door);
    run(0.3f);
    // The delay lies between 0.3 s and 0.8 s of resting on the sign: none is shown at the first,
    // one at the second.
    EXPECT_EQ(told(), 0u) << "the pointer only passes";
    run(0.5f);
    EXPECT_EQ(told(), 1u);
    pointer(Kind::PointerMove, {1, 1});
    run(0.5f);
    EXPECT_EQ(told(), 0u);

    // A press of 0.1 s counts as a click and one of 0.8 s doesn't. The short one is repeated to
    // show that a long press leaves nothing behind that swallows the next click.
    struct {
        float seconds;
        int presses;
    } holds[] = {{0.1f, 1}, {0.8f, 0}, {0.1f, 1}};
    for (auto [seconds, presses] : holds) {
        pressed = 0;
        pointer(Kind::PointerDown, door);
        run(seconds);
        pointer(Kind::PointerUp, door);
        run(0.1f);
        EXPECT_EQ(pressed, presses) << "held for " << seconds;
    }
}

TEST_F(PopoverTest, AnItemsNumberIsTakenApart) {
    open("Attribute");
    items::ItemAttributes kind;
    kind.values.attack = 100;
    items::QualityRanges ranges{{items::Attribute::Attack, {0.5f, 1}}};
    items::AttributeStack sword(kind, 255, false, ranges);
    tip->find<AttributePopover>()->Init(items::Attribute::Attack, {1200, 700}, {}, sword);
    run(0.1f);
    auto base = sword.Base.GetAttributeValue(items::Attribute::Attack).whole,
         all = sword.GetAttributeValue(items::Attribute::Attack).whole;
    // With equal numbers there would be no surplus to show, and the "+" line below would prove
    // nothing.
    ASSERT_LT(base, all);
    // The angle brackets enclose the whole number, so that >50< isn't found inside >150<.
    EXPECT_THAT(lines(), testing::IsSupersetOf({testing::HasSubstr("ATK (Attack)"),
                                                testing::HasSubstr(fmt::format(">{}<", base)),
                                                testing::HasSubstr(fmt::format(">+{}<", all - base)),
                                                testing::HasSubstr(fmt::format(">{}<", all))}));
    EXPECT_EQ(lines().size(), 5u);
}

}
