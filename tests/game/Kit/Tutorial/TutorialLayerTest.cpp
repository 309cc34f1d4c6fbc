/*
 * Sets up three buttons and a tutorial layer, then checks what the buttons hear and where the
 * layer's parts stand. The blocker decides who hears a click, the overlay cuts a hole around what
 * is explained, and the guide points and speaks. They depend on the layer, so a test activates it
 * before it turns to them. Showing, moving and waiting give back tasks, and the tests run the
 * clock for chosen times to catch these halfway or finished.
 */
#include "engine/base/Screen.h"
#include "engine/widgets/Button.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Tutorial/Tutorial.h"
#include "tests/engine/widgets/Widgets.h"

#include <gmock/gmock.h>

namespace tindlewick::tutorial {

// Places count from the middle of a stage 2400 wide and 1350 high, so Card at -600 has its middle
// at (600, 675) and Other at (1800, 675). Inner covers 720 to 780 across, so a click on Card's
// middle meets Icon but not Inner.
struct TutorialLayerTest : WidgetTest {
    Tutorial* layer = nullptr;
    std::string pressed;

    TutorialLayerTest() {
        show(R"(
Card: !Image+Button
  size: 400 200
  at: -600 0
  Icon: !Image {size: 100}
  Inner: !Image+Button {size: 60, at: 150 0}
Other: !Image+Button {size: 400 200, at: 600 0}
Layer: !Tutorial/Layer
)");
        layer = &find<Tutorial>("Layer");
        for (auto* path : {"Card", "Card/Inner", "Other"})
            find<Button>(path).onClick.add(root, [this, path] { pressed += std::string(path) + " "; });
        run(0.02f);
    }
    TutorialClickBlocker& blocker() { return layer->ClickBlocker(); }
    // The record is cleared first, so the answer holds this click alone, with the buttons in the
    // order they heard it.
    std::string afterClickOn(std::string_view path) {
        pressed.clear();
        click(path);
        return pressed;
    }
    // Activating the layer blocks nothing by itself. With the blocker on and nothing allowed yet,
    // a click reaches no button.
    void begin() {
        layer->Activate();
        blocker().SetActive(true);
    }
    vec2 holeMiddle() { return find<Rect>("Layer/Overlay/Cutout").onScreen().middle(); }
    vec2 holeSize() { return find<Rect>("Layer/Overlay/Cutout").size(); }
};

TEST_F(TutorialLayerTest, ItBeginsHiddenAndEndsWithNothingInTheWay) {
    EXPECT_FALSE(layer->object().isActive());
    EXPECT_EQ(afterClickOn("Other"), "Other ");
    layer->Activate();
    EXPECT_EQ(afterClickOn("Other"), "Other ") << "no step blocks yet";
    blocker().SetActive(true);
    blocker().Allow({&at("Card")});
    layer->Overlay().Show().forget();
    layer->Guide().Show().forget();
    run(0.1f);
    auto ending = layer->Deactivate(false);
    run(0.4f);
    EXPECT_TRUE(ending.IsFinished());
    EXPECT_FALSE(layer->object().isActive());
    // Leaving also forgets who was allowed, so the next lesson doesn't inherit Card.
    EXPECT_FALSE(blocker().IsValid(&at("Card")));
    EXPECT_EQ(afterClickOn("Other"), "Other ");
}

TEST_F(TutorialLayerTest, ALessonThatBeginsWhileTheOldOneFadesKeepsTheLayer) {
    begin();
    layer->Overlay().Show(true).forget();
    run(0.02f);
    layer->Deactivate(false).forget();
    run(0.1f);
    begin();
    blocker().Allow({&at("Card")});
    layer->Overlay().Show().forget();
    layer->Guide().Show().forget();
    // This is well past the end of the old fade. Had that gone on, it would have switched the
    // layer off by now, left the overlay faint or forgotten that Card is allowed.
    run(1);
    EXPECT_TRUE(layer->object().isActive());
    EXPECT_TRUE(at("Layer/Overlay").isActive());
    EXPECT_FLOAT_EQ(find<OpacityGroup>("Layer/Overlay").alpha(), 1);
    EXPECT_TRUE(blocker().IsValid(&at("Card")));
}

TEST_F(TutorialLayerTest, OnlyAllowedElementsHearOfClicksEachOnce) {
    begin();
    EXPECT_EQ(afterClickOn("Card"), "");
    blocker().Allow({&at("Card")});
    EXPECT_EQ(afterClickOn("Other"), "");
    EXPECT_EQ(afterClickOn("Card"), "Card ") << "its icon lies there too";
    // Allowing Card covers the button inside it as well. The outer one hears first, which is why
    // ClickThrough::First then leaves only Card.
    EXPECT_EQ(afterClickOn("Card/Inner"), "Card Card/Inner ");
    blocker().ClickThroughMode = ClickThrough::First;
    EXPECT_EQ(afterClickOn("Card/Inner"), "Card ");
    blocker().ClickThroughMode = ClickThrough::None;
    EXPECT_EQ(afterClickOn("Card"), "");
    blocker().ClickThroughMode = ClickThrough::All;
    at("Card").setActive(false);
    EXPECT_EQ(afterClickOn("Card"), "");
    at("Card").setActive(true);
    blocker().Disallow({&at("Other")});
    EXPECT_EQ(afterClickOn("Card"), "Card ") << "another one was taken away";
    SceneObject nowhere;
    EXPECT_THROW(blocker().Allow({&nowhere}), std::invalid_argument);
}

TEST_F(TutorialLayerTest, WhoeverClicksElsewhereIsCalledToWhereItGoesOn) {
    begin();
    blocker().Allow({&at("Card")});
    layer->Guide().Show(true).forget();
    run(0.1f);
    auto isCalledAfterClickOn = [&](std::string_view path) {
        click(path);
        run(0.2f);
        const bool isCalled = at("Layer/Guide/Call").isActive();
        // The call must be over before the next click, or it could be taken for the answer to that
        // one.
        run(3);
        EXPECT_FALSE(at("Layer/Guide/Call").isActive());
        return isCalled;
    };
    EXPECT_FALSE(isCalledAfterClickOn("Card"));
    EXPECT_TRUE(isCalledAfterClickOn("Other"));
    layer->Guide().HasAnswer = [] { return true; };
    EXPECT_FALSE(isCalledAfterClickOn("Other")) << "it was a square of the board that is seen there";
}

TEST_F(TutorialLayerTest, AStepWaitsForItsClickWhichStillCountsAsItWasMade) {
    begin();
    // A click that can't get through would never end the wait, so the task is finished from the
    // start.
    EXPECT_TRUE(blocker().WaitForClickOn({&at("Card")}).IsFinished()) << "it isn't allowed";
    blocker().ClickThroughMode = ClickThrough::None;
    blocker().Allow({&at("Other")});
    // While it waits, the step allows Card as well and replaces None with First; afterwards it
    // takes both back. Card has to hear the click before that, since None would swallow it.
    auto step = blocker().AllowAndWaitForClickOn({&at("Card")}, ClickThrough::First);
    click("Other");
    EXPECT_FALSE(step.IsFinished());
    EXPECT_EQ(afterClickOn("Card"), "Card ");
    EXPECT_TRUE(step.IsFinished());
    EXPECT_EQ(blocker().ClickThroughMode, ClickThrough::None);
    EXPECT_FALSE(blocker().IsValid(&at("Card")));
    EXPECT_TRUE(blocker().IsValid(&at("Other")));
}

TEST_F(TutorialLayerTest, TheHoleFramesWhatIsExplained) {
    layer->Activate();
    auto& overlay = layer->Overlay();
    // Padding is a share of the framed size. In the second case 0.1 on two sides adds 2 * 0.1 *
    // 100 = 20 to the height, and 0.05 adds 2 * 0.05 * 200 = 20 to the width. In the third one
    // side alone grows by 20, so the middle moves by half of that, to 290. In the last, -2 would
    // take 200 from a height of 100: it stops at 0, on the far edge at 300 + 50 = 350.
    struct {
        Padding padding;
        vec2 size, middle;
    } cases[] = {{{}, {200, 100}, {500, 300}},
                 {{0.1f, 0.05f, 0.1f, 0.05f}, {220, 120}, {500, 300}},
                 {{0.2f, 0, 0, 0}, {200, 120}, {500, 290}},
                 {{-2, 0, 0, 0}, {200, 0}, {500, 350}}};
    for (auto& [padding, size, middle] : cases) {
        overlay.ShowCutout({{500, 300}, {200, 100}}, {.padding = padding, .duration = 0.f}).forget();
        run(0.02f);
        EXPECT_LT(glm::distance(holeSize(), size), 0.1f) << holeSize().x << " " << holeSize().y;
        EXPECT_LT(glm::distance(holeMiddle(), middle), 0.1f) << holeMiddle().x << " " << holeMiddle().y;
        // ShowCutout does nothing while a hole is there, so each case has to take its own away.
        overlay.HideCutout(0.f).forget();
        run(0.02f);
        EXPECT_FALSE(overlay.IsCutoutVisible());
    }
    overlay.ShowCutout(find<Rect>("Card"), {.duration = 0.1f}).forget();
    overlay.ShowCutout(find<Rect>("Other")).forget();
    run(0.15f);
    EXPECT_LT(glm::distance(holeMiddle(), {600, 675}), 0.1f) << "there is one already";
    // The hole shuts at Card and opens again at Other, and each half takes the duration. After
    // 0.11 s it is still narrow; after 0.26 s both halves are over.
    auto moving = overlay.TeleportCutout(find<Rect>("Other"), {.duration = 0.1f, .easing = Ease::Linear});
    run(0.11f);
    EXPECT_LT(holeSize().x, 100);
    EXPECT_FALSE(moving.IsFinished());
    run(0.15f);
    EXPECT_TRUE(moving.IsFinished());
    EXPECT_LT(glm::distance(holeMiddle(), {1800, 675}), 0.1f);
    EXPECT_EQ(holeSize(), vec2(400, 200));

    overlay.MoveCutout(find<Rect>("Card")).forget();
    overlay.Hide(true).forget();    // a lesson that is skipped
    run(0.5f);
    EXPECT_FALSE(overlay.IsCutoutVisible());
    EXPECT_EQ(holeSize(), vec2(0));
}

TEST_F(TutorialLayerTest, ThePointerGoesWhereItIsSentOneWayAtATime) {
    layer->Activate();
    auto& guide = layer->Guide();
    guide.Show(true).forget();
    // The offset is a share of the target's size, so the pointer ends at 600 + 0.25 * 400 = 700.
    auto first = guide.MoveTo(&find<Rect>("Card"), {0.25f, 0});
    // A move asked for during another is dropped, not queued: its task is finished at once and the
    // pointer still arrives at Card.
    auto second = guide.MoveTo(&find<Rect>("Other"));
    EXPECT_TRUE(second.IsFinished());
    run(0.3f);
    EXPECT_TRUE(guide.IsMoving());
    run(0.2f);
    EXPECT_TRUE(first.IsFinished());
    EXPECT_FALSE(guide.IsMoving());
    EXPECT_LT(glm::distance(guide.find<Rect>()->onScreen().middle(), {700, 675}), 0.1f);

    guide.ChangeType(GuideType::Show).forget();
    run(0.6f);
    EXPECT_TRUE(at("Layer/Guide/Eye").isActive());
    EXPECT_FALSE(at("Layer/Guide/Hand").isActive());
    EXPECT_FLOAT_EQ(find<OpacityGroup>("Layer/Guide").alpha(), 1);
}

TEST_F(TutorialLayerTest, TheHandLiesBesideWhatIsToBePressed) {
    layer->Activate();
    auto& guide = layer->Guide();
    guide.Show(true).forget();
    auto& card = find<Rect>("Card");
    // In the last case the card's middle is at 1200 - 1080 = 120 and it reaches from -80 to 320,
    // so a hand on its left would be off the screen.
    struct {
        float x;
        Position speech;
        bool isHandLeft;
    } cases[] = {{-600, Position::TopCenter, true},       // the usual side
                 {-600, Position::MiddleRight, false},    // what is said follows there
                 {-1080, Position::TopCenter, false}};    // no room at the edge of the screen
    for (auto& [x, speech, isHandLeft] : cases) {
        SCOPED_TRACE(x);
        card.setAtX(x);
        guide.PointAt(&card, speech, 0.f).forget();
        run(0.2f);
        const auto area = card.onScreen();
        const auto spot = guide.find<Rect>()->onScreen().middle(),
                   hand = find<Rect>("Layer/Guide/Hand/Side/Disc").onScreen().middle();
        EXPECT_TRUE(card.isUnder(spot)) << "a press there means it";
        EXPECT_EQ(hand.x < area.x, isHandLeft);
        EXPECT_EQ(hand.x > area.x + area.width, !isHandLeft);
    }
}

TEST_F(TutorialLayerTest, HoleAndPointerStayAtWhatTheyShowWhenTheWindowChangesItsShape) {
    layer->Activate();
    auto& card = find<Rect>("Card");
    auto& guide = layer->Guide();
    layer->Overlay().Show(true).forget();
    layer->Overlay().ShowCutout(card, {.padding = Padding::all(0.1f)}).forget();
    guide.Show(true).forget();
    guide.MoveTo(&card, {0.25f, 0}, 0.f).forget();
    run(0.5f);
    const auto before = card.onScreen().middle();
    application.get<Screen>().size = {1600, 1200};
    run(0.2f);
    const auto area = card.onScreen();
    // Unless the new shape really moves the card, hole and pointer would pass by standing still.
    ASSERT_GT(glm::distance(before, area.middle()), 10);
    EXPECT_LT(glm::distance(holeMiddle(), area.middle()), 1);
    EXPECT_LT(glm::distance(guide.find<Rect>()->onScreen().middle(), area.middle() + vec2(area.width / 4, 0)), 1);
}

TEST_F(TutorialLayerTest, HoleAndPointerFollowWhatStillComesIn) {
    layer->Activate();
    auto& card = find<Rect>("Card");
    auto& guide = layer->Guide();
    layer->Overlay().Show(true).forget();
    guide.Show(true).forget();
    layer->Overlay().ShowCutout(card).forget();
    guide.MoveTo(&card, vec2(0), 0.f).forget();
    // The card moves twice by 200, from -600 to -200, so hole and pointer must end at 1200 - 200 =
    // 1000 without being sent there again.
    for (float moment : {0.2f, 1.f}) {    // while the hole grows, and when it stands
        run(moment);
        card.setAt(card.at() + vec2(200, 0));
    }
    run(0.1f);
    EXPECT_LT(glm::distance(holeMiddle(), card.onScreen().middle()), 1);
    EXPECT_LT(glm::distance(guide.find<Rect>()->onScreen().middle(), card.onScreen().middle()), 1);
}

TEST_F(TutorialLayerTest, WhatIsSaidStaysOnTheScreenAndWaitsUntilItIsRead) {
    begin();
    blocker().Allow({&at("Card")});
    auto& guide = layer->Guide();
    auto& popover = *guide.findBelow<TutorialPopover>();
    auto text = [&] { return popover.findBelow<Text>()->text(); };
    guide.ShowPopover({.content = "unseen"}).forget();
    EXPECT_FALSE(popover.IsVisible()) << "nobody points";

    guide.Show(true).forget();
    guide.MoveTo(&find<Rect>("Card"), vec2(0), 0.f).forget();
    run(0.1f);
    auto said = guide.ShowPopover(
        {.content = "{amount} of {max}{none}", .substitutions = {{"{amount}", "3"}, {"{max}", "8"}, {"{none}", ""}}});
    run(0.4f);
    EXPECT_EQ(text(), "3 of 8{none}");
    EXPECT_TRUE(said.IsFinished()) << "a hand waits for nothing";
    EXPECT_EQ(afterClickOn("Card"), "Card ");

    // An eye asks for no press on what it shows, so from here on the task waits for a click on the
    // popover's own button.
    guide.ChangeType(GuideType::Show, true).forget();
    run(0.1f);
    for (auto position : {Position::TopLeft, Position::BottomCenter, Position::MiddleLeft, Position::MiddleRight}) {
        auto read = guide.ShowPopover({.content = "Look", .position = position});
        run(0.6f);
        EXPECT_FALSE(read.IsFinished());
        const auto area = popover.find<Rect>()->onScreen();
        EXPECT_GE(area.x, 39);
        EXPECT_LE(area.x + area.width, 2361);
        pressed.clear();
        auto middle = popover.findBelow<Button>()->find<Rect>()->onScreen().middle();
        // Card is allowed, yet it must not hear this press, which belongs to the popover alone.
        pointer(Kind::PointerDown, middle);
        pointer(Kind::PointerUp, middle);
        EXPECT_TRUE(read.IsFinished());
        EXPECT_EQ(pressed, "");
    }
    // Nobody clicks this one away, so leaving the lesson has to finish the task, or whoever awaits
    // it would hang.
    auto read = guide.ShowPopover({.content = "Look"});
    run(0.1f);
    layer->Deactivate().forget();
    run(0.1f);
    EXPECT_TRUE(read.IsFinished());
    EXPECT_FALSE(layer->object().isActive());
}

}
