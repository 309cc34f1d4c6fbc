/*
 * Runs lessons on the display of a staged match and presses its widgets as a player would. SetUp
 * builds the display and the layer for lessons, makes the match a tutorial, starts it and
 * activates the layer. A test then starts a lesson, sends pointer events and steps frames until
 * the lesson's task is finished.
 */
#include "game/Tutorial/GuideService.h"

#include "engine/base/InputEvents.h"
#include "engine/base/Screen.h"
#include "engine/scene/Scenes.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/HUD/HeadUpDisplay.h"
#include "tools/pictures/StagedMatch.h"

#include <gtest/gtest.h>

namespace tindlewick::tutorial {

/// The display of a match with the layer for lessons, without a board.
struct GuideServiceTest : testing::Test {
    Application application;
    // Declared after the application, so it is destroyed first, while the application still
    // exists.
    Entered here{&application};
    pictures::StagedMatch* match = nullptr;
    hud::HeadUpDisplay* display = nullptr;
    Tutorial* layer = nullptr;

    void SetUp() override {
        // The source has to be set before the display and the layer are fetched from the library
        // below.
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        application.get<Screen>().size = {2400, 1350};
        application.get<Scenes>().create("Match");
        library().single<ui::UIInstancer>().Setup();
        match = &pictures::StagedMatch::Begin(wire::MatchPhase::Playing);
        display = Instantiate<hud::HeadUpDisplay>(library().get("HUD/HeadUpDisplay"));
        layer = Instantiate<Tutorial>(library().get("Tutorial/Layer"));
        wait(0.2);
        match->setType(match::MatchType::Tutorial);
        match->Start();
        wait(1);
        layer->Activate();
    }
    void wait(double seconds) {
        // The small bound absorbs rounding, so 0.2 seconds are ten frames and not eleven.
        for (; seconds > 1e-6; seconds -= 0.02) application.step(0.02);
    }
    void click(const Component& widget) {
        const auto place = widget.find<Rect>()->onScreen().middle();
        // Move, down and up get a frame apiece, so the widget is hovered before it is pressed.
        for (auto kind : {InputEvent::Kind::PointerMove, InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp}) {
            application.get<InputEvents>().add({.kind = kind, .position = place});
            application.step(0.02);
        }
        wait(0.3);
    }
    GuideService& guides() { return library().single<GuideService>(); }
};

TEST_F(GuideServiceTest, ItLeadsThroughBothPressesThatEndTheTurn) {
    auto& button = display->turn().button();
    auto lesson = guides().ClickEndTurn({.content = "End your turn", .position = Position::TopLeft}, true);
    wait(2);
    // The lesson lets no press through to the player's portrait, and such a press does not arm the
    // button either.
    click(display->player());
    EXPECT_FALSE(button.isArmed());
    click(button);
    EXPECT_TRUE(button.isArmed());
    // The first press merely arms the button, so the lesson has to outlast it and lead to the
    // second.
    EXPECT_FALSE(lesson.IsFinished());
    EXPECT_EQ(match->endedTurns, 0);
    click(button);
    wait(0.5);
    EXPECT_EQ(match->endedTurns, 1);
    EXPECT_TRUE(lesson.IsFinished());
    EXPECT_FALSE(layer->Overlay().IsVisible());
    // The blocker has to forget the button too, or it would stay open to presses after the lesson.
    EXPECT_FALSE(layer->ClickBlocker().IsValid(&button.object()));
}

TEST_F(GuideServiceTest, ItExplainsTheTurnUntilThatWasRead) {
    auto lesson = guides().ShowTurn(display->turn().stamina().find<Rect>(), {.content = "Stamina"}, vec2(0), false);
    wait(2);
    EXPECT_FALSE(lesson.IsFinished());
    // The lesson was given the stamina's rectangle, yet the hole is centred on the whole turn
    // widget, to within one pixel.
    const auto hole = layer->Overlay().findBelow<Cutout>()->rect().onScreen().middle();
    EXPECT_LT(glm::distance(hole, display->turn().find<Rect>()->onScreen().middle()), 1);
    click(*layer->Guide().findBelow<Button>());
    wait(0.5);
    EXPECT_TRUE(lesson.IsFinished());
    EXPECT_FALSE(layer->Guide().IsVisible);
    // The guide goes once it was read, but the overlay stays, ready for a lesson that follows.
    EXPECT_TRUE(layer->Overlay().IsVisible());
}

}
