/*
 * Checks what a label makes of the text it is given: cleaning, marks, line breaks, shrinking,
 * languages and links. Most tests build one label from a few template fields, change its text and
 * then read either text(), which is the cleaned string, or flow(), which holds the lines as they
 * are laid out. Names that don't exist are treated in two ways, as an exception when a template is
 * read and as a logged message when code asks.
 */
#include "engine/widgets/TextFlow.h"
#include "tests/engine/widgets/Widgets.h"

#include "engine/localization/LocalizationSettings.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"

namespace tindlewick {

struct TextTest : WidgetTest {
    // The fields are pasted between the braces of the template, so values holding commas or colons
    // need quotes.
    Text& label(std::string fields) {
        show("Label: !Text {" + fields + "}");
        return find<Text>("Label");
    }
};

TEST_F(TextTest, TypedNamesCanNotDoAnything) {
    auto& plain = label("text: ''");
    plain.setText("<size=500%><b>Bo</b>");
    auto wide = find<Rect>("Label").width();
    // As long as the first string, with x in place of the marks. Read as marks, they would leave
    // just Bo to be measured; the factor 0.8 allows for letters of different widths.
    plain.setText("xsize=500%xxbxBoxxbx");
    EXPECT_GT(wide, find<Rect>("Label").width() * 0.8f) << "every mark is shown as letters";
    EXPECT_EQ(plain.text(), "xsize=500%xxbxBoxxbx");
}

TEST_F(TextTest, WhatIsPastedOrSentIsCleaned) {
    // Only the escape byte itself goes, so the [31m after it stays as plain letters, and a tab
    // becomes a space. The bytes ff and c3 are dropped because no whole letter can be made of
    // them. The z with its loose dot becomes a single letter.
    struct {
        const char *name, *given, *shown;
    } cases[] = {
        {"control characters", "a\x01\x1b[31mb\tc", "a[31mb c"},
        {"marks that turn the direction", "abc\u202Edef\u2066g", "abcdefg"},
        {"broken letters", "ab\xff\xc3", "ab"},
        {"letters with loose accents", "z\u0307", "\u017C"},
        {"new lines stay", "a\r\nb", "a\nb"},
    };
    auto& plain = label("text: ''");
    for (auto& one : cases) {
        SCOPED_TRACE(one.name);
        plain.setText(one.given);
        EXPECT_EQ(plain.text(), one.shown);
    }
    std::string megabyte;
    while (megabyte.size() < 1'000'000) megabyte += "ä ";
    // A pair of ä and space takes 3 bytes, so 33333 pairs fill 99999. The next byte would be the
    // first half of an ä, so the text ends one short of 100,000.
    plain.setText(megabyte);
    EXPECT_EQ(plain.text().size(), 100'000 - 1) << "cut between letters";
}

TEST_F(TextTest, UnknownNamesAreErrorsInFilesAndMarksInTheGame) {
    for (auto* wrong : {"!Image {sprite: nonsense}", "!Image {sprite: Portraits/nobody}",
                        "!Text {string: HUD/Nonsense}", "!Text {style: Nonsense}", "!Text {text: A, color: nonsense}"})
        try {
            show(fmt::format("Good: !Text {{text: A}}\nBad: {}", wrong));
            // Reached when show() accepted the wrong name, which is a failure in itself.
            ADD_FAILURE() << wrong;
        } catch (const AuthoringError& error) {
            // The message has to lead an author to the file and the line.
            EXPECT_NE(std::string(error.what()).find(".yaml:3"), std::string::npos) << error.what();
        }

    std::vector<std::string> log;
    application.log().setSink([&](auto& line) { log.push_back(line.text); });
    show("Icon: !Image {}");
    // Asked for three times, each wrong name may be logged once, or a mistake would fill the log
    // frame after frame.
    for (int i = 0; i < 3; ++i) {
        find<Image>("Icon").setSprite("nonsense");
        EXPECT_EQ(localization::translated("HUD/Nonsense"), "HUD/Nonsense");
    }
    EXPECT_TRUE(find<Image>("Icon").sprite()) << "something is there to be seen";
    EXPECT_EQ(log, (std::vector<std::string>{"There is no sprite 'nonsense'", "There is no text 'HUD/Nonsense'"}));
}

TEST_F(TextTest, TooLittleRoomShrinksThenEndsInDots) {
    auto& name = label("size: 300 60, style: Button, text: Short");
    // The end of the first line, counted in the text: 5 for Short. If letters had been dropped for
    // dots, it would be smaller.
    auto letters = [&] { return name.flow().lines().at(0).last; };
    EXPECT_EQ(letters(), 5u);
    // Just what shrinking can do must not lose a letter to rounding.
    auto& rect = find<Rect>("Label");
    name.setText("Confirm");
    float wide = name.neededWidth();
    // Tries widths from 0.81 to 0.981 of what the word needs. Shrinking can make up for that, so
    // all 7 letters of Confirm must stay.
    for (int i = 0; i < 20; ++i) {
        rect.setWidth(wide * (0.81f + 0.009f * float(i)));
        EXPECT_EQ(letters(), 7u) << i;
    }
    rect.setWidth(300);
    name.setText("Ausruestungsgegenstaende zerlegen");
    // This text has 33 letters, too many even when shrunk. Some must go, but the room has to be
    // used before the dots come.
    EXPECT_LT(letters(), 25u);
    EXPECT_GT(letters(), 8u);
}

TEST_F(TextTest, NoWordStandsAloneInTheLastLine) {
    for (const char* align : {"Center", "Left"}) {
        auto& text = label(fmt::format("size: 700 200, overflow: Wrap, align: {}, text: One and two and three and four "
                                       "and five and six and seven and eight",
                                       align));
        auto width = [&](std::size_t i) { return text.flow().lines().at(i).to - text.flow().lines().at(i).from; };
        ASSERT_EQ(text.flow().lines().size(), 2u);
        // Centred lines should be nearly alike, so the second must reach 0.7 of the first. Lines
        // set to the left are allowed a shorter end, 0.3.
        EXPECT_GT(width(1), width(0) * (align == std::string_view("Left") ? 0.3f : 0.7f)) << align;
    }
}

TEST_F(TextTest, TwoLinesAreTwoSentencesWhereThatFits) {
    auto& text =
        label("size: 700 200, overflow: Wrap, align: Center, text: 'What shall we call you now? Three to fifteen "
              "letters, and no spaces.'");
    ASSERT_EQ(text.flow().lines().size(), 2u);
    // The break falls at the end of the question, even if another place would fill the first line
    // better.
    EXPECT_EQ(text.text().substr(text.flow().lines()[1].first, 5), "Three");
    text.setText("No. It is far too late for that now, and nobody will ever come back here again.");
    ASSERT_EQ(text.flow().lines().size(), 2u);
    // Breaking after the first sentence would start the second line at 4, leaving No. alone above
    // it.
    EXPECT_GT(text.flow().lines()[1].first, 20u) << "a single word is no line";
}

TEST_F(TextTest, AChangeOfLanguageTurnsEveryLabel) {
    auto& button = label("string: HUD/EndTurn");
    EXPECT_EQ(button.text(), "End turn");
    auto& languages = localization::LocalizationSettings::Instance();
    languages.setSelectedLocale(*languages.findLocale("de"));
    EXPECT_EQ(button.text(), "Zug beenden");
    // Writing a text cuts the label's tie to its key, so the change back to English must leave the
    // name alone.
    button.setText("Oswin_Kerr");
    languages.setSelectedLocale(*languages.findLocale("en"));
    EXPECT_EQ(button.text(), "Oswin_Kerr") << "what the game wrote there is no longer a text of the tables";
}

TEST_F(TextTest, FingersTapWhereAMouseClicks) {
    EXPECT_EQ(label("string: Kit/NothingChosen").text(), "Click an item to see more.");
    // The same key gives another wording on a touch screen. The label is built again after the
    // switch.
    Application::current().get<Screen>().isTouch = true;
    EXPECT_EQ(label("string: Kit/NothingChosen").text(), "Tap an item to see more.");
}

TEST_F(TextTest, LinksAreFoundUnderThePointer) {
    auto& terms = label("size: 900 60, rich: true, align: Left, text: 'Read the <link=terms>terms</link> and "
                        "<link=policy>policy</link>'");
    auto box = find<Rect>("Label").onScreen();
    auto at = [&](float x) { return terms.linkAt({box.x + x, box.y + 30}); };
    std::string found;
    // Feels along the line in steps of 4 units, halfway down its height of 60. A link is added
    // when it differs from the last one found, so the many hits within one word count once.
    for (float x = 2; x < 600; x += 4)
        if (auto link = at(x); !link.empty() && !found.ends_with(link)) found += link;
    EXPECT_EQ(found, "termspolicy");
    // Still inside the label, which is 900 wide, but to the right of the text, where no link may
    // answer.
    EXPECT_EQ(at(890), "");
}

}
