/*
 * Builds small widget trees from template text, plays pointer, key and text input into them, and
 * checks what the controls report back. Callbacks write into a string that the fixture holds, and
 * a test reads it with std::exchange where the next step must start from an empty one. Expected
 * strings therefore check the order of calls as well as their number. Positions are in the units
 * of a 2400 by 1350 interface with y growing downwards, and time passes through run(), so that
 * movements, timers and springs can be stopped halfway. The typing tests have a fixture of their
 * own that starts with a focused field.
 */
#include "tests/engine/widgets/Widgets.h"

#include "engine/scene/Scenes.h"
#include "engine/widgets/Arranging.h"
#include "engine/widgets/Dropdown.h"
#include "engine/widgets/ImTextRenderer.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Timer.h"
#include "engine/widgets/Toggle.h"

namespace tindlewick {

struct ControlsTest : WidgetTest {
    std::string told;
};

// ---- toggles -----------------------------------------------------------------------------------------------------
TEST_F(ControlsTest, AGroupSwitchesTheOldToggleOffFirst) {
    show("Group: !Row+ToggleGroup {A: !Toggle {size: 96, isOn: true}, B: !Toggle {size: 96}, C: !Toggle {size: 96, "
         "isDisabled: true}}");
    // The name is captured by value because the callbacks run long after the loop has moved on.
    for (auto* name : {"A", "B", "C"})
        find<Toggle>(std::string("Group/") + name).onValueChanged.add(root, [this, name](bool on) {
            told += std::string(name) + (on ? " on, " : " off, ");
        });
    find<ToggleGroup>("Group").OnChildChanged.add(root, [this] { told += "changed, "; });
    click("Group/B");
    // The toggle that goes off speaks first, then the group, then the new one, so a listener of
    // the group hears of the change before B says it is on.
    EXPECT_EQ(std::exchange(told, ""), "A off, changed, B on, ");
    click("Group/B");
    click("Group/C");
    EXPECT_EQ(told, "") << "the last one stays on, a disabled one can't be pressed";
    // A disabled toggle refuses a press but not a call from code, and the group still switches B
    // off for it.
    find<Toggle>("Group/C").setIsOn(true);
    EXPECT_EQ(std::exchange(told, ""), "B off, changed, C on, ");
    // Nobody is told, yet the group has to follow: its first toggle that is on is A again, at
    // index 0.
    find<Toggle>("Group/A").SetIsOnWithoutNotify(true);
    EXPECT_EQ(told, "");
    EXPECT_EQ(find<ToggleGroup>("Group").GetFirstOnIndex(), 0);
}

// ---- buttons -----------------------------------------------------------------------------------------------------
TEST_F(ControlsTest, AButtonIsPressedOnlyWhereItMayBe) {
    show(R"(
Group: !OpacityGroup
  Button: !Button {size: 100}
)");
    int clicks = 0;
    auto& button = find<Button>("Group/Button");
    button.onClick.add(root, [&] { ++clicks; });
    click("Group/Button");
    EXPECT_EQ(clicks, 1);
    // The button's own flag is untouched here, so it is the group above it that stops the press.
    find<OpacityGroup>("Group").setInteractable(false);
    click("Group/Button");
    // The group is opened again before the button is closed, so the next click is stopped by the
    // button's own flag and nothing else.
    find<OpacityGroup>("Group").setInteractable(true);
    button.setInteractable(false);
    click("Group/Button");
    EXPECT_EQ(clicks, 1);
}

TEST_F(ControlsTest, AButtonIsWaitedForOnce) {
    show("Button: !Button {size: 100}");
    auto& button = find<Button>("Button");
    // Two promises wait on one button. The second has no listener, but it too must take its
    // callback off the button once it is resolved.
    auto clicked = ToPromise(button), abandoned = ToPromise(button);
    clicked.OnResolve().add(root, [&](Ref<Button>) { told += "clicked "; });
    click("Button");
    // A promise resolves once, so this second click must not add another word.
    click("Button");
    EXPECT_EQ(told, "clicked ");
    EXPECT_EQ(clicked.Result(), &button);
    // An entry left here would mean that a resolved promise still hangs on the button.
    EXPECT_EQ(button.onClick.size(), 0u);
}

// ---- sliders -----------------------------------------------------------------------------------------------------
TEST_F(ControlsTest, ASliderTellsRealChangesOnly) {
    show(
        "Slider: !Slider {size: 560 60, most: 10, step: 1, Filling: !Image {}, Knob: !Image {size: 60, anchor: left}}");
    auto& slider = find<Slider>("Slider");
    slider.onValueChanged.add(root, [&](float value) { told += fmt::format("{} ", value); });
    // With a step of 1, 3.2 is rounded to 3 and reported; 2.9 then rounds to the same 3 and stays
    // silent.
    slider.setValue(3.2f);
    slider.setValue(2.9f);
    auto box = find<Rect>("Slider").onScreen();
    // The middle of the 60 wide knob travels 560 - 60 = 500 units, beginning 30 from the left
    // edge. So 350 of 500 is 7 of 10, and 352 gives 7.04, which rounds to 7 again and isn't told.
    pointer(Kind::PointerDown, {box.x + 30 + 350, box.y + 30});
    pointer(Kind::PointerMove, {box.x + 30 + 352, box.y + 30});
    // A held slider follows the pointer far outside its box, and the value stops at most, which is
    // 10.
    pointer(Kind::PointerMove, {box.x + 9000, box.y - 300});
    pointer(Kind::PointerUp, {box.x + 9000, box.y - 300});
    EXPECT_EQ(told, "3 7 10 ");
}

// ---- lists that scroll -------------------------------------------------------------------------------------------
TEST_F(ControlsTest, AListFollowsTheFingerRunsOnAndSpringsBack) {
    show("List: !ScrollView {size: 400 300, Content: !Column {anchor: fillTop, Card: !Button {size: auto 1000}}}");
    auto& list = find<ScrollView>("List");
    int clicks = 0;
    find<Button>("List/Content/Card").onClick.add(root, [&] { ++clicks; });
    // The finger starts in the middle, 150 below the upper edge, and is drawn up by 200. It ends
    // outside the list, which has to go on following it.
    vec2 start = find<Rect>("List").onScreen().middle();
    pointer(Kind::PointerDown, start, 0);
    // Ten moves of 20 units in frames of their own give the list a speed that it can keep after
    // the release.
    for (int i = 1; i <= 10; ++i) pointer(Kind::PointerMove, start - vec2(0, 20 * float(i)), 0);
    EXPECT_NEAR(list.offset().y, 200, 1);
    pointer(Kind::PointerUp, start - vec2(0, 200), 0);
    EXPECT_EQ(clicks, 0) << "what is dragged isn't pressed";
    run(0.2f);
    // The finger left it at 200, so whatever goes beyond that comes from the run after the
    // release.
    EXPECT_GT(list.offset().y, 300);
    run(5);
    // The content is 1000 high and the view 300, so 700 is the furthest offset at which the list
    // may rest.
    EXPECT_LE(list.offset().y, 700);

    // Vertical positions count from the bottom: 0 is the end of the list, 1 its beginning.
    list.setVerticalPosition(0);
    EXPECT_NEAR(list.offset().y, 700, 1);
    pointer(Kind::PointerDown, start, 0);
    for (int i = 1; i <= 10; ++i) pointer(Kind::PointerMove, start - vec2(0, 20 * float(i)), 0);
    // Pulled 200 past the end, the list yields by more than 40 but has to return to 700 after the
    // release.
    EXPECT_GT(list.offset().y, 740) << "the end gives a little";
    pointer(Kind::PointerUp, start - vec2(0, 200), 0);
    run(2);
    EXPECT_NEAR(list.offset().y, 700, 1);
}

TEST_F(ControlsTest, AnEntryIsScrolledToTheMiddle) {
    // B's middle lies at 700 + 50 = 750, which needs an offset of 750 - 150 = 600. The content is
    // 1400 high and allows up to 1100, so neither end keeps B from the middle.
    show("List: !ScrollView {size: 400 300, Content: !Column {anchor: fillTop, A: !Rect {size: 100 700}, B: !Rect "
         "{size: 100}, C: !Rect {size: 100 600}}}");
    auto& list = find<ScrollView>("List");
    auto& entry = find<Rect>("List/Content/B");
    auto distance = [&] { return entry.onScreen().middle().y - list.rect().onScreen().middle().y; };
    CenterVerticallyOn(list, entry);
    EXPECT_NEAR(distance(), 0, 1);
    // Back at the top, B is 600 below the middle, far enough for the movement to be caught on its
    // way.
    list.setVerticalPosition(1);
    auto way = DOCenterVerticallyOn(list, entry, 0.5f);
    run(0.2f);
    // After 0.2 of 0.5 seconds it must still be under way; a jump would fail here.
    EXPECT_GT(distance(), 10);
    run(0.4f);
    EXPECT_NEAR(distance(), 0, 1);
    EXPECT_FALSE(way.isActive());
}

// ---- choices -----------------------------------------------------------------------------------------------------
TEST_F(ControlsTest, ADropdownClosesWithAChoiceOrBesideIt) {
    // Anchored to the bottom, the field begins at 1350 - 80 = 1270, which leaves no room for a
    // list below it.
    show("Fruit: !Kit/Dropdown {anchor: bottom, size: 300 80, options: [Apple, Pear, Plum]}");
    auto& fruit = find<Dropdown>("Fruit");
    fruit.onValueChanged.add(root, [&](int index) { told += std::to_string(index); });
    auto options = [&] { return at("Fruit/List/Scroll/Content").children(); };
    click("Fruit");
    ASSERT_TRUE(at("Fruit/List").isActive());
    // The entries start at the second child, so child 2 is Pear, the option with index 1.
    auto pear = options()[2]->find<Rect>()->onScreen().middle();
    EXPECT_LT(pear.y, 1270) << "it opens upwards where the screen ends";
    pointer(Kind::PointerDown, pear);
    pointer(Kind::PointerUp, pear);
    EXPECT_EQ(told, "1");
    EXPECT_EQ(find<Text>("Fruit/Label").text(), "Pear");
    EXPECT_FALSE(at("Fruit/List").isActive());

    click("Fruit");
    // A press beside the list closes it without a choice, so the text written by the callback
    // stays as it was.
    pointer(Kind::PointerDown, {10, 10});
    pointer(Kind::PointerUp, {10, 10});
    EXPECT_FALSE(at("Fruit/List").isActive());
    EXPECT_EQ(told, "1");
}

TEST_F(ControlsTest, AComboBoxOffersWhatHoldsTheTypedText) {
    show("Country: !Kit/ComboBox {size: 400 80, options: [Österreich - AT, Germany - DE, Norway - NO]}");
    auto& country = find<ComboBox>("Country");
    // The text is replaced rather than added to, so a check sees just the latest report. The flag
    // says whether the text is one of the options.
    country.onSelectionChanged.add(root, [&](std::string text, bool valid) { told = text + (valid ? " yes" : " no"); });
    click("Country/Field");
    // The small ö has to find the capital Ö, so comparing without regard to case must reach beyond
    // ASCII.
    type("öster");
    EXPECT_EQ(told, "öster no");
    auto& list = at("Country/List/Scroll/Content");
    // One option matches, and as in the dropdown a child stands before it. The assertion guards
    // the access to child 1 below.
    ASSERT_EQ(list.children().size(), 2u);
    auto first = list.children()[1]->find<Rect>()->onScreen().middle();
    pointer(Kind::PointerDown, first);
    pointer(Kind::PointerUp, first);
    EXPECT_EQ(told, "Österreich - AT yes");
}

// ---- typing ------------------------------------------------------------------------------------------------------
struct TypingTest : WidgetTest {
    static constexpr int A = 4, C = 6, V = 25, X = 27, Enter = 40, Backspace = 42, Home = 74, Left = 80;
    InputField& field(std::string fields = "") {
        // The given fields are pasted in front of the label and so must end with a comma. The
        // second button gives tests a place to click outside the field.
        show("Field: !InputField {size: 400 80, " + fields
             + " Label: !Text {anchor: fill}}\nOther: !Button {anchor: topLeft, size: 100}");
        // The click gives the field the keyboard; without it typed text would not arrive.
        click("Field");
        return find<InputField>("Field");
    }
};

TEST_F(TypingTest, WordsAreSelectedCutAndPasted) {
    auto& name = field();
    type("Mirabel Thörne");
    // With both modifiers held, Left selects back to the start of the word. The space before it is
    // not part of the selection, which is why it remains after the cut.
    key(Left, true, true);
    EXPECT_EQ(name.selection(), "Thörne");
    key(X, true);
    key(Home);
    key(V, true);
    EXPECT_EQ(name.text(), "ThörneMirabel ");
    // The caret stands behind what was pasted, so the e of Thörne goes and not the M.
    key(Backspace);
    EXPECT_EQ(name.text(), "ThörnMirabel ");
    key(A, true);
    type("Wynn");
    EXPECT_EQ(name.text(), "Wynn");
}

TEST_F(TypingTest, WhoTapsAFieldWithAProposalReplacesIt) {
    auto& name = field();
    name.Propose("WildMarten");
    // Tapping the field again selects the proposal, so the first letter typed replaces it. The
    // same tap further down must not do so with text that was typed.
    click("Field");
    type("Wynn");
    EXPECT_EQ(name.text(), "Wynn");
    name.Leave();
    click("Field");
    type("e");
    EXPECT_NE(name.text(), "e") << "what somebody typed himself stays";
}

TEST_F(TypingTest, WhatIsComposedStandsInTheFieldBeforeItIsPartOfIt) {
    auto& name = field();
    auto compose = [&](std::string text) {
        // Composed text is put into the queue as an event of its own kind and takes one frame to
        // reach the label.
        application.get<InputEvents>().add({.kind = Kind::Composition, .text = std::move(text)});
        application.step(0.01);
        return find<Text>("Field/Label").text();
    };
    type("Wynn");
    key(Home);
    // The accent appears at the caret, in front of Wynn, while text() doesn't know of it yet.
    EXPECT_EQ(compose("\u00B4"), "\u00B4Wynn");
    EXPECT_EQ(name.text(), "Wynn");
    // The finished letter takes the place of the accent instead of standing beside it.
    type("\u00C9");
    EXPECT_EQ(name.text(), "\u00C9Wynn");
    compose("\u00B4");
    click("Other");
    EXPECT_EQ(find<Text>("Field/Label").text(), "\u00C9Wynn") << "who leaves gives it up";
}

TEST_F(TypingTest, WhatIsTooMuchIsCutBetweenLetters) {
    auto& name = field("characterLimit: 5,");
    application.platform().setClipboard(std::string(1'000'000, 'x'));
    // The limit counts letters, not bytes: äöü are 3 letters in 6 bytes, so 2 of the million x
    // still fit. Likewise 8 ß are cut to 5, which are 10 bytes.
    type("äöü");
    key(V, true);
    EXPECT_EQ(name.text(), "äöüxx");
    name.setText("ßßßßßßßß");
    EXPECT_EQ(name.text(), "ßßßßß");
}

TEST_F(TypingTest, APasswordIsNeitherShownNorCopied) {
    auto& secret = field("contentType: Password,");
    application.platform().setClipboard("before");
    type("hunter");
    // Everything is selected before the copy, so an unchanged clipboard comes from the kind of
    // field and not from an empty selection.
    key(A, true);
    key(C, true);
    EXPECT_EQ(application.platform().clipboard(), "before");
    EXPECT_EQ(find<Text>("Field/Label").text(), "••••••");
    EXPECT_EQ(secret.text(), "hunter");
}

TEST_F(TypingTest, APressElsewhereEndsIt) {
    auto& name = field();
    std::string ended;
    name.onEndEdit.add(root, [&](std::string text) { ended = text; });
    type("Wynn");
    click("Other");
    EXPECT_EQ(ended, "Wynn");
    // The click has taken the keyboard away from the field, so this letter must not reach it.
    type("!");
    EXPECT_EQ(name.text(), "Wynn");
}

TEST_F(TypingTest, TheKeyboardOnTheScreenNeverHidesTheField) {
    show("Field: !InputField {anchor: bottom, size: 400 80, Label: !Text {anchor: fill}}");
    click("Field");
    application.get<Screen>().keyboard = 600;
    run(0.1f);
    auto box = find<Rect>("Field").onScreen();
    // With 600 units covered, the lower edge may be at 750 at most, though the anchor would put it
    // at 1350.
    EXPECT_LE(box.y + box.height, 1350 - 600);
    // The keyboard's height stays at 600 here, so the field goes back because it was left and not
    // because the room returned.
    find<InputField>("Field").Leave();
    run(0.1f);
    EXPECT_NEAR(find<Rect>("Field").onScreen().y, 1270, 1);
}

// ---- small ones --------------------------------------------------------------------------------------------------
TEST_F(ControlsTest, ATimerCountsAndTellsItsIntervals) {
    show("Search: !Timer {intervalSeconds: 2, beginTimerOnStart: true, textComponent: Time, Time: !Text {}}");
    auto& timer = find<Timer>("Search");
    int intervals = 0;
    timer.OnIntervalReached.add(root, [&] { ++intervals; });
    // 65.5 seconds hold 32 whole intervals of 2 seconds, and the display cuts the half second off.
    run(65.5f);
    EXPECT_EQ(find<Text>("Search/Time").text(), "01:05");
    EXPECT_EQ(intervals, 32);
    // Reset sets the time back without stopping it. The 1.5 seconds that follow are too short for
    // another interval, so the count stays at 32.
    timer.Reset();
    run(1.5f);
    EXPECT_EQ(find<Text>("Search/Time").text(), "00:01") << "it runs on";
    timer.Stop();
    run(5);
    EXPECT_EQ(intervals, 32);
    EXPECT_FALSE(timer.IsRunning());
}

TEST_F(ControlsTest, TheFrameRateShowsWhereItIsWanted) {
    // The line is looked up in a root of its own in the active scene, not below the widget that
    // asks for it. It is asked for anew each time because it comes and goes.
    auto shown = [this] { return application.get<Scenes>().active().root("Developers"); };
    show("Rate: !FPS {display: None}");
    EXPECT_FALSE(shown());
    show("Rate: !FPS {display: [ProductionBuild], screenX: 0.9, screenY: 0.1}");
    run(1);
    auto* line = shown()->findBelow<Text>();
    // Frames of 10 ms make 1000 / 10 = 100 in a second.
    EXPECT_EQ(line->text(), "100 FPS (10.0 ms)");
    EXPECT_EQ(line->color(), (Color{0, 1, 1}));
    EXPECT_NEAR(line->rect().onScreen().x, 0.9f * 2400, 1);
    EXPECT_NEAR(line->rect().onScreen().y, 0.1f * 1350, 1);
    // The root in the scene must vanish together with the widget that wanted it, which may take a
    // frame or two.
    Destroy(root);
    run(0.02f);
    EXPECT_FALSE(shown());
}

}
