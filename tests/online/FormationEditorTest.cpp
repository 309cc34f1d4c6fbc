/*
 * Plans a formation with taps and drags and reads the result back from the board. The fixture
 * signs a player in, opens the editor and keeps the board; set() places figures, drag() sends
 * pointer events, and order() turns the plan into a short text to compare. The long test is a
 * single chain: each step starts from the squares and turns that the one before has left, so a
 * step can't be moved or dropped alone. The last test needs no board and feeds the timer by hand.
 */
#include "engine/base/Enums.h"
#include "game/UI/FormationEditor/Panels.h"
#include "game/UI/FormationEditor/SelectFormation.h"
#include "tests/online/Visitor.h"

#include <gmock/gmock.h>

namespace tindlewick::online {
namespace {

using namespace formationeditor;

struct FormationEditorTest : testing::Test {
    server::RunningServer server;
    Visitor ann{server, "rich"};
    // Entered for as long as the fixture lives, so the tests needn't do it themselves; it has to
    // come after the player who owns the application.
    Entered here{&ann.game.application};
    FormationPawnController* board = nullptr;

    FormationEditorTest() {
        ann.open(ui::MainMenuFunction::FormationEditor);
        board = ann.find<FormationPawnController>();
    }
    // The coordinates must exist on the board, as the result of the search is used at once.
    TileController& tile(int row, int column) {
        return **std::ranges::find(board->Tiles(), board::BoardCoordinates{row, column},
                                   [](auto& tile) { return tile->Coordinates(); });
    }
    void set(int row, int column, std::string_view pawn) {
        ann.press(*tile(row, column).find<Toggle>());
        ann.press(pawn);
    }
    void drag(const Component& from, const Component& to) {
        using enum InputEvent::Kind;
        auto send = [&](InputEvent::Kind kind, vec2 place) {
            ann.game.application.get<InputEvents>().add({.kind = kind, .position = place});
            ann.game.step(0.02);
        };
        // Both places are taken before the pointer moves, so that nothing that shifts during the
        // drag changes its course.
        const vec2 start = from.find<Rect>()->onScreen().middle(), end = to.find<Rect>()->onScreen().middle();
        send(PointerMove, start);
        send(PointerDown, start);
        // Five moves rather than one jump, each with a step of its own: from 100 to 200 the
        // pointer passes 120, 140, 160 and 180.
        for (int i = 1; i <= 5; ++i) send(PointerMove, start + (end - start) * float(i) / 5.f);
        send(PointerUp, end);
        ann.wait(0.5);
    }
    /// Classes and columns, who acts first is first.
    std::string order() {
        // "1K2 " is turn 1, a type beginning with K, column 2. The row isn't told, and each entry
        // ends with a space.
        std::string all;
        for (auto& tile : board->ComputeTurnOrder())
            all += fmt::format("{}{}{} ", tile->formationEntry().order, nameOf(tile->formationEntry().type)[0],
                               tile->Coordinates().column);
        return all;
    }
    // Turns count from 1, siblings from 0: turn(1) is the tile with index 0.
    TurnOrderTileController& turn(int place) {
        for (auto* one : ann.all<TurnOrderTileController>())
            if (one->object().siblingIndex() == place - 1) return *one;
        throw std::runtime_error("there is no such turn");
    }
};

TEST_F(FormationEditorTest, FiguresAndTurnsAreDraggedAndEverybodyKeepsWhatHeWears) {
    set(0, 2, "Knight");
    set(0, 4, "Mage");
    set(1, 6, "Archer");
    EXPECT_EQ(order(), "1K2 2M4 3A6 ");

    ann.press(*ann.find<PawnController>()->object().at("Pawn/Head/Weapon/Card")->find<Selectable>());
    ann.wait(0.7);
    auto& items = *ann.find<items::ItemSelectionController>()->findBelow<items::ItemGridController>();
    const auto id = items.entries().at(0)->item.nftItem.id;
    items.entries()[0]->FireItemClicked();
    ann.press("Select");
    ann.wait(0.7);
    EXPECT_EQ(tile(1, 6).formationEntry().weapon, id);
    // Without this, two empty ids would pass the comparison above.
    EXPECT_GT(id.size(), 1u);

    drag(tile(1, 6), tile(2, 9));    // to an empty square
    EXPECT_EQ(order(), "1K2 2M4 3A9 ");
    EXPECT_EQ(tile(2, 9).formationEntry().weapon, id);
    EXPECT_EQ(board->selected(), &tile(2, 9));
    drag(tile(0, 2), tile(2, 9));    // they change places
    EXPECT_EQ(order(), "1K9 2M4 3A2 ");
    EXPECT_EQ(tile(0, 2).formationEntry().weapon, id);

    // Only the two turns are exchanged, 1 with 3; the squares and the mage's turn stay.
    drag(turn(1), turn(3));
    EXPECT_EQ(order(), "1A2 2M4 3K9 ");
    // Place 7 lies beyond the three figures, so the mage becomes the last, 3, and the knight moves
    // up to 2.
    drag(turn(2), turn(7));
    EXPECT_EQ(order(), "1A2 2K9 3M4 ");
    ann.press(*turn(1).find<Selectable>());
    EXPECT_EQ(board->selected(), &tile(0, 2));
    // Takes the archer off the board, and the others close the gap: 2 becomes 1 and 3 becomes 2.
    tile(0, 2).FireTileCloseClicked();
    EXPECT_EQ(order(), "1K9 2M4 ");

    ann.press("Card");    // the commander's companion, at once
    ann.wait(0.7);
    auto& pets = *ann.find<items::ItemSelectionController>()->findBelow<items::ItemGridController>();
    ASSERT_FALSE(pets.entries().empty());
    const auto pet = pets.entries()[0]->item.nftItem.id;
    pets.entries()[0]->FireItemClicked();
    ann.press("Select");
    ann.wait(0.7);
    EXPECT_EQ(board->commander().Commander().pet, pet);
    EXPECT_TRUE(board->commander().IsSelected());

    ann.press("Back");    // a plan isn't lost by a slip
    ann.press("Keep planning");
    EXPECT_EQ(order(), "1K9 2M4 ");
    ann.press("Clear");
    EXPECT_EQ(order(), "");
    ann.press("Back");
    ann.press("Discard");
    ann.game.await([&] { return !ann.find<FormationPawnController>(); });
}

/// No match begins with formations any more.
TEST_F(FormationEditorTest, WhoHasChosenSeesHowLongTheOpponentMay) {
    auto waiting = ann.game.run([] { return SelectFormationController::Spawn(); });
    auto& communication = *ann.game.communication;
    auto times = [&] {
        std::vector<std::string> seen;
        for (auto* text : waiting->object().findAllBelow<Text>(false)) seen.push_back(text->text());
        return seen;
    };
    // 65 seconds are one minute and five, "01:05". ElementsAre also demands that there is no other
    // text.
    communication.nakama().gameplay().OnTimerUpdate({.timer = 65});
    EXPECT_THAT(times(), testing::ElementsAre("Waiting for your opponent…", "01:05"));
    // The same page listens to the local game as well as to the server, so either may set its
    // time.
    communication.local().gameplay().OnTimerUpdate({.timer = 9});
    EXPECT_THAT(times(), testing::Contains("00:09"));
}

}
}
