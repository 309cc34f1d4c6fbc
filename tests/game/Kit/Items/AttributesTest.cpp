/*
 * Checks how attribute values are written, in single rows, in sentences and in a panel that
 * compares two sets. The panel is first given the worn set and may then preview another, showing
 * the other's values with their differences until the preview is reset. Attributes worth nothing
 * lose their row and are named together in a sentence, whose names can be clicked as the rows can.
 */
#include "game/Kit/Items/Attributes.h"

#include "tests/engine/widgets/Widgets.h"

namespace tindlewick::items {

struct AttributesTest : WidgetTest {
    std::string shown(std::string_view path) {    // without its marks
        std::string all;
        bool isMark = false;
        // The flag is raised before a character is added and lowered after it, so both brackets
        // drop out: "<b>12</b>" becomes "12".
        for (char c : find<Text>(path).text()) {
            if (c == '<') isMark = true;
            if (!isMark) all += c;
            if (c == '>') isMark = false;
        }
        return all;
    }
};

TEST_F(AttributesTest, NumbersReadAsTheirAttributeDoes) {
    // A difference is shown when value and base differ, as in 12 against 10, or when showZeroDiff
    // asks for it. An empty value reads "-". Percentages get two decimals only for a real
    // fraction: 12.5 reads "12.50%", while 94.00001 still reads "94%" and makes no difference to
    // 94.
    struct {
        const char* fields;
        AttributeValue value, base;
        const char* shown;
    } cases[] = {{"attribute: Attack", {1500, 1500}, {1500, 1500}, "1500"},
                 {"attribute: Attack", {}, {}, "-"},
                 {"attribute: Attack", {12, 12}, {10, 10}, "12 (+2)"},
                 {"attribute: Attack", {10, 10}, {12, 12}, "10 (-2)"},
                 {"attribute: Attack, showZeroDiff: true", {10, 10}, {10, 10}, "10 (+0)"},
                 {"attribute: Critical, isPercentage: true", {25, 25}, {25, 25}, "25%"},
                 {"attribute: Accuracy, isPercentage: true", {94, 94.00001f}, {94, 94.00001f}, "94%"},
                 {"attribute: Accuracy, isPercentage: true", {94, 94}, {94, 94.00001f}, "94%"},
                 {"attribute: Critical, isPercentage: true", {12, 12.5f}, {12, 12}, "12.50% (+0.50%)"}};
    for (auto& one : cases) {
        show(fmt::format("Row: !Kit/AttributeRow {{{}}}", one.fields));
        auto& row = find<AttributeController>("Row");
        row.SetValue(one.value);
        row.SetBaseValue(one.base);
        EXPECT_EQ(shown("Row/ValueText"), one.shown) << one.fields;
        // The row is destroyed and a step taken so that the next case finds its own Row.
        Destroy(root);
        application.step(0.01);
    }
}

TEST_F(AttributesTest, InSentencesThousandsAreGrouped) {
    EXPECT_EQ(Format(Attribute::Attack, {1234, 1234}), "1,234");
    // No percentage flag is passed here; Format knows from the attribute that Critical is one.
    EXPECT_EQ(Format(Attribute::Critical, {12, 12.5f}), "12.50%");
    EXPECT_EQ(Format(Attribute::Critical, {25, 25}), "25%");
    EXPECT_EQ(Format(Attribute::Critical, {}), "-");
}

TEST_F(AttributesTest, APreviewShowsAChangeAndGoesAgain) {
    show(R"(
Panel: !Column+ItemAttributesController
  AttributeSetup: !Column
    Attack: !Kit/AttributeRow {attribute: Attack}
    Defense: !Kit/AttributeRow {attribute: Defense}
)");
    auto& panel = find<ItemAttributesController>("Panel");
    AttributeSet worn, other;
    worn.values.attack = 100, worn.values.defense = 40;
    other.values.attack = 90, other.values.defense = 70;
    panel.InitControls(worn);
    // The second set is the one shown: 90 against 100 gives -10, and 70 against 40 gives +30.
    panel.InitPreview(worn, other);
    EXPECT_EQ(shown("Panel/AttributeSetup/Attack/ValueText"), "90 (-10)");
    EXPECT_EQ(shown("Panel/AttributeSetup/Defense/ValueText"), "70 (+30)");
    panel.ResetPreview();
    EXPECT_EQ(shown("Panel/AttributeSetup/Defense/ValueText"), "40");

    std::string clicked;
    panel.OnAttributeClicked.add(root, [&](Ref<AttributeController> row) { clicked = row->object().name(); });
    click("Panel/AttributeSetup/Defense");
    EXPECT_EQ(clicked, "Defense");
}

TEST_F(AttributesTest, WhatIsWorthNothingIsNamedUntilSomethingChangesIt) {
    show(R"(
Panel: !Column+ItemAttributesController
  nothing: Nothing
  AttributeSetup: !Column
    Attack: !Kit/AttributeRow {attribute: Attack}
    Defense: !Kit/AttributeRow {attribute: Defense}
    Lifesteal: !Kit/AttributeRow {attribute: Lifesteal}
    Selfheal: !Kit/AttributeRow {attribute: Selfheal}
  Nothing: !Kit/WorthNothing {}
)");
    auto& panel = find<ItemAttributesController>("Panel");
    auto rows = [&] {
        std::string names;
        // Rows are read in the order of the layout, and only by their own active state.
        for (auto& row : at("Panel/AttributeSetup").children())
            if (row->isActiveSelf()) names += row->name() + " ";
        return names;
    };
    AttributeSet worn, other;
    // Attack is worth something in both sets and Defense only in the other, so the Defense row
    // depends on the preview.
    worn.values.attack = other.values.attack = 100, other.values.defense = 70;
    panel.InitControls(worn);
    EXPECT_EQ(rows(), "Attack ");
    EXPECT_EQ(shown("Panel/Nothing"), "No Defence, Lifesteal or Self-heal");
    // Defense rises from 0 to 70, so it gains a row and leaves the sentence.
    panel.InitPreview(worn, other);
    EXPECT_EQ(rows(), "Attack Defense ");
    EXPECT_EQ(shown("Panel/Nothing"), "No Lifesteal or Self-heal");
    panel.ResetPreview();
    // Keep holds the Defense row open after the preview is gone, although the worn set has none.
    panel.Keep(other);
    EXPECT_EQ(rows(), "Attack Defense ") << "it is worth something elsewhere";

    std::set<Attribute> asked;
    panel.OnAttributeClicked.add(root, [&](Ref<AttributeController> row) { asked.insert(row->attribute()); });
    const auto place = find<Rect>("Panel/Nothing").onScreen();
    // Clicks run along the middle of the sentence every 4 units. The set counts a name once
    // however many clicks hit it, and the words between the names must add nothing.
    for (float x = 0; x < place.width; x += 4) {
        PointerEvent press{.position = {place.x + x, place.middle().y}};
        find<WorthNothing>("Panel/Nothing").OnPointerClick(press);
    }
    EXPECT_EQ(asked, (std::set{Attribute::Lifesteal, Attribute::Selfheal}));
}

}
