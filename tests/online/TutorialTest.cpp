/*
 * Plays the tutorial match from the hub and back with a simulated pupil, who taps where the lesson
 * points. The fixture starts the match, measures on each step that the pupil takes, and leaves
 * through the result screen. The tests vary the screen, the pupil's haste and choices, the frame
 * rate and what goes wrong in between. Nearly all enter the application first and then call
 * begin(), since the match, its HUD and the lesson's layer are there only after it.
 */
#include "engine/graphics/Camera.h"
#include "engine/localization/LocalizationSettings.h"
#include "engine/widgets/Interface.h"
#include "game/Core/Armory/HeroesSubsystem.h"
#include "game/Tutorial/TutorialStates.h"
#include "game/UI/MainMenu/GameModes.h"
#include "game/UI/MatchResult/MatchSummaryController.h"
#include "tests/online/Table.h"
#include "tests/online/Visitor.h"
#include "tools/pictures/Pupil.h"

#include <gmock/gmock.h>

// The tutorial, as somebody plays it who knows nothing but what it says.
namespace tindlewick::online {
namespace {

struct TutorialTest : testing::Test {
    server::RunningServer server{Table::settings(1)};
    Visitor ann{server};
    std::optional<double> freeSince;    ///< when nobody showed him anything any more
    int leastStamina = 0;
    double shownToNobody = 0;    ///< seconds for which the hand wants a tap in the rival's turn
    // The pupil moves time only through this callback, so each of his steps is measured here. It
    // uses ann and the counters above, which therefore have to be declared before him.
    pictures::Pupil pupil{[this](double seconds) {
        ann.game.step(seconds);
        // Starts from 0 and takes the minimum, so it leaves 0 only if stamina is ever negative.
        if (auto* match = ann.game.matches->match()) leastStamina = std::min(leastStamina, match->stamina());
        auto* layer = ui::UIInstancer::Instance()->Tutorial().get();
        if (auto* match = ann.game.matches->match(); match && match->phase() == wire::MatchPhase::Playing
                                                     && !match->isPlayerTurn() && layer && layer->Guide().IsVisible
                                                     && layer->Guide().CurrentType() == tutorial::GuideType::Click)
            shownToNobody += seconds;
        // Keeps the first moment only; later free moments don't move it.
        if (!freeSince && pupil.isFree()) freeSince = ann.game.application.time();
    }};

    // Returns once the HUD exists, as what follows reads the running match and its screen.
    void begin() {
        mainmenu::StartTutorialMatch(*ann.game.matches);
        ann.game.await([this] { return bool(ann.game.matches->gameplay().HUD); });
    }
    const profile::Profile& profile() { return ann.game.single<profile::ProfileSubsystem>().profile(); }
    /// Through the result, back to the hub.
    void leave() {
        ann.game.await([this] { return ann.find<results::MatchSummaryController>(); });
        auto* levels = scenes::LevelController::Instance();
        // Result screens come one after another, so it taps a corner and presses Return wherever
        // that can be pressed, for 100 rounds at most. If the hub isn't reached by then, the await
        // below has to fail the test.
        for (int i = 0; i < 100 && levels->LoadedLevel() != scenes::Level::MainMenu; ++i) {
            pupil.tap({3, 3});
            for (auto* button : ann.all<Button>())
                if (button->object().name() == "Return" && ann.canPress(*button)) ann.press(*button);
            ann.wait(0.5);
        }
        // The level counts as loaded before the loading screen is gone, so both are waited for.
        ann.game.await(
            [&] { return levels->LoadedLevel() == scenes::Level::MainMenu && !levels->object().isActive(); });
    }
};

// Runs the same lesson once for each screen size given below.
struct Shapes : TutorialTest, testing::WithParamInterface<glm::ivec2> {};

TEST_P(Shapes, WhoOnlyFollowsTheHandWinsInLessThanFiveMinutes) {
    Entered here(&ann.game.application);
    // Set before the match begins, so that its screens are laid out for this size from the start.
    ann.game.application.get<Screen>().size = GetParam();
    begin();
    auto& match = ann.game.match();
    // The names in the match are written apart from the hero list, so each core pawn is compared
    // with the hero of its id.
    for (auto& pawn : match.GetPlayerInfo(match.player())->armory)
        if (pawn.isCore) {
            auto hero = ann.game.single<heroes::HeroesSubsystem>().GetHeroById(pawn.heroId);
            EXPECT_TRUE(hero && hero->name == pawn.name) << pawn.name << " is a stranger";
        }
    pupil.next();    // the first pick can be made
    // Taken after the first hint has come up, so that loading doesn't count towards the 300
    // seconds.
    const double before = ann.game.application.time();
    while (pupil.play()) {}
    ASSERT_TRUE(freeSince);
    EXPECT_LT(*freeSince - before, 300) << pupil.taps << " taps, " << pupil.texts.size() << " texts";
    EXPECT_THAT(ann.game.complaints, testing::IsEmpty()) << "every step went as the script wants it";
    EXPECT_EQ(leastStamina, 0) << "nobody does what he can't pay";
    leave();
    EXPECT_TRUE(profile().claimedTutorialCompletion);
    EXPECT_FALSE(ui::UIInstancer::Instance()->Tutorial()->object().isActive()) << "the hub has one of its own";
}
INSTANTIATE_TEST_SUITE_P(Screens, Shapes,
                         testing::Values(glm::ivec2(2400, 1080), glm::ivec2(1280, 720), glm::ivec2(1600, 1200),
                                         glm::ivec2(2560, 1080)));

// A hasty pupil may be ahead of the script, but the hand must not ask for a tap in the rival's
// turn for 1.5 seconds or more in all.
TEST_F(TutorialTest, WhoIsQuickerThanTheWordsIsntHeldUp) {
    Entered here(&ann.game.application);
    begin();
    pupil.isHasty = true;
    while (pupil.play()) {}
    EXPECT_EQ(ann.game.match().result()->winningPlayer, ann.game.match().player());
    EXPECT_LT(shownToNobody, 1.5);
}

struct Wills : TutorialTest, testing::WithParamInterface<int> {};

TEST_P(Wills, WhoPrefersOtherHeroesAndSquaresLearnsTheSameAndWins) {
    Entered here(&ann.game.application);
    begin();
    // Seeded by the test's parameter, so a failing choice of heroes and squares can be played
    // again. The pupil gets only its address and must not play on after this test's body.
    Random will{std::uint64_t(GetParam())};
    pupil.will = &will;
    pupil.reading = 0.2;
    while (pupil.play()) {}
    EXPECT_THAT(ann.game.complaints, testing::IsEmpty()) << "whatever may be chosen leads on";
    EXPECT_EQ(leastStamina, 0);
    EXPECT_EQ(ann.game.match().result()->winningPlayer, ann.game.match().player());
}
INSTANTIATE_TEST_SUITE_P(Seeds, Wills, seeds(1, 3));

// Steps of 0.2 seconds stand for a slow device. The hole in the dark overlay must still end up
// over the rival's commander, though everything moves in big jumps.
TEST_F(TutorialTest, TheHoleIsWhereTheCommanderIsAlsoOnASlowDevice) {
    Entered here(&ann.game.application);
    begin();
    auto* cutout = ui::UIInstancer::Instance()->Tutorial()->Overlay().findBelow<Cutout>();
    ann.game.await([&] {
        // Each look at the condition costs four steps, 0.8 seconds of the game, so the width is
        // judged only after some movement.
        for (int i = 0; i < 4; ++i) ann.game.step(0.2);
        return cutout->rect().width() > 100;
    });
    // Two more seconds let the hole and the camera come to rest before they are compared.
    for (int i = 0; i < 10; ++i) ann.game.step(0.2);
    auto* commander = ann.game.board()->views().Pawns.Commander(ann.game.match().opponent());
    const auto middle = cutout->rect().onScreen().middle();
    // Only the horizontal distance counts, with 20 as the tolerance.
    EXPECT_LT(std::abs(middle.x - Camera::main()->worldToScreen(commander->transform().position()).x), 20);
}

TEST_F(TutorialTest, WhatGoesWrongEndsTheLessonsAndLeavesNoDarkness) {
    Entered here(&ann.game.application);
    begin();
    pupil.reading = 0.5;
    // Without stamina nobody gets where the script wants him, and the server refuses.
    static_cast<match::TutorialMatch&>(ann.game.match()).StaminaOfTurns.set(wire::Player::A, {0, 0});
    // The claim of the reward fails too, and leave() must reach the hub all the same.
    ann.game.spoil("ClaimTutorialCompletion", "fail");
    while (pupil.play()) {}
    EXPECT_FALSE(ui::UIInstancer::Instance()->Tutorial()->object().isActive());
    leave();
}

TEST_F(TutorialTest, WhoSkipsIsAskedOnceAndGoesWithoutAReward) {
    Entered here(&ann.game.application);
    pupil.reading = 0.2;
    // Each round starts a match of its own and skips it at another place. For step 3 the pupil
    // plays two steps, waits for the third hint and then presses Skip.
    for (int step : steps(40)) {
        SCOPED_TRACE(fmt::format("at step {}", step));
        begin();
        for (int i = 1; i < step; ++i) pupil.play();
        pupil.next();
        ann.press("Skip");
        // Staying must lead back into the lesson, from where Skip can be pressed a second time.
        ann.press("Stay");
        ann.wait(1);
        ann.press("Skip");
        ann.wait(1);
        auto* popup = ann.openPopup();
        ASSERT_TRUE(popup);
        // Searches below the popup only, because the lesson's own button is called Skip as well.
        for (auto* button : popup->object().findAllBelow<Button>(false))
            if (button->object().name() == "Skip") ann.press(*button);
        ann.game.await([this] { return ann.game.match().ended(); });
        EXPECT_FALSE(ui::UIInstancer::Instance()->Tutorial()->object().isActive());
        // No loot may be left from the match, while the profile still counts the tutorial as done.
        EXPECT_FALSE(ann.game.matches->lastLootDrops());
        leave();
        EXPECT_TRUE(profile().claimedTutorialCompletion) << "everything is open to him";
    }
}

TEST_F(TutorialTest, TheSettingsPutTheLessonAsideForAWhile) {
    Entered here(&ann.game.application);
    begin();
    pupil.next();
    // The reference is taken before the settings open and watched while they come and go.
    auto& layer = ui::UIInstancer::Instance()->Tutorial()->object();
    ann.press("Cog");
    ann.wait(1);
    EXPECT_FALSE(layer.isActive());
    ann.press("Close");
    ann.wait(1);
    EXPECT_TRUE(layer.isActive());
    // Three more taps show that the lesson really goes on and isn't merely visible again.
    const int before = pupil.taps;
    while (pupil.taps < before + 3) pupil.play();
}

// Follows the lesson until he is free, and from then on only ends his turns.
TEST_F(TutorialTest, WhoeverOnlyEndsHisOwnTurnsWinsAllTheSame) {
    Entered here(&ann.game.application);
    begin();
    pupil.reading = 0.2;
    while (!pupil.isFree()) pupil.play();
    pupil.play();    // what is said before his turn
    ann.wait(1);
    auto& match = ann.game.match();
    ASSERT_TRUE(match.isPlayerTurn() && !match.paused());
    // Opening and closing the settings must not bring back a lesson that has nothing more to show.
    for (auto* button : {"Cog", "Close"}) ann.press(button), ann.wait(1);
    EXPECT_FALSE(ui::UIInstancer::Instance()->Tutorial()->object().isActive()) << "nobody points at anything";
    while (pupil.play()) {}
    EXPECT_EQ(match.result()->winningPlayer, match.player());
    leave();
    EXPECT_TRUE(profile().claimedTutorialCompletion);
}

TEST_F(TutorialTest, TheFreeMatchIsPlayedToItsEndAgainstTheComputer) {
    Entered here(&ann.game.application);
    begin();
    pupil.reading = 0.5;
    while (!ann.game.match().isInPlayingPhase()) pupil.play();
    // Sets the count of turns back and jumps straight to the last state, so that the match is
    // played freely from here.
    ann.game.single<tutorial::MatchState>().playerTurns = 0;
    ann.game.single<tutorial::TutorialGameplayStateMachine>().Set(match::TutorialStateId::Match);
    // The bound of 100,000 steps of 0.05 seconds, 5,000 seconds of the game, keeps a match that
    // doesn't end from hanging the test.
    for (int i = 0; i < 100'000 && !ann.game.match().ended(); ++i) {
        ann.game.step(0.05);
        auto& match = ann.game.match();
        if (ui::UIInstancer::Instance()->Tutorial()->object().isActive()) pupil.play();    // he is told that he has won
        // Moves are computed only when the board is at rest; while commands still run, the choice
        // would rest on a state that is about to change.
        if (!match.isPlayerTurn() || match.paused() || ann.game.commands->IsExecuting()) continue;
        for (auto& choice : match::ComputeNext(match)) ann.game.run([&] { return match::Do(match, choice); });
    }
    ASSERT_TRUE(ann.game.match().ended());
    // A surrender would also end the match, but wouldn't show that it can be played out.
    EXPECT_NE(ann.game.match().result()->reason, wire::MatchResultReason::Surrender);
    leave();
}

// Between seeing a hint and following it, one mishap happens at each step, and a whole match is
// played for each kind.
TEST_F(TutorialTest, WhateverComesBetweenTwoStepsTheLessonGoesOn) {
    Entered here(&ann.game.application);
    pupil.reading = 0.2;
    pupil.endsTurn = false;    // a tap elsewhere takes the first of its two presses back
    // Comes from the seed of the test run, so the same seed gives the same taps.
    Random chance{std::uint64_t(testing::UnitTest::GetInstance()->random_seed()) + 7};
    auto& screen = ann.game.application.get<Screen>();
    auto& languages = localization::LocalizationSettings::Instance();
    auto isButton = [](vec2 place) {
        auto* hit = Interface::current().hit(place);
        return hit && hit->findAbove<Button>();
    };
    // Stands before the mishaps, which hold it by reference and read whether the step is even or
    // odd.
    int step = 0;
    const struct {
        const char* name;
        std::function<void()> happen;
    } mishaps[] = {
        {"taps elsewhere",
         [&] {
             if (step % 2) return;    // else the first of two presses would be taken back for ever
             for (int i = 0; i < 3; ++i) {
                 vec2 place;
                 // Draws again until the place isn't on a button.
                 do place = {float(chance.range(0, screen.size.x)), float(chance.range(0, screen.size.y))};
                 while (isButton(place));    // settings and skipping ask something themselves
                 pupil.tap(place);
             }
         }},
        {"another language", [&] { languages.setSelectedLocale(*languages.findLocale(step % 2 ? "de" : "en")); }},
        {"another window", [&] { screen.size = step % 2 ? glm::ivec2(1600, 1200) : glm::ivec2(2400, 1080); }},
        {"a lost line", [&] { ann.game.control("disconnect", fmt::format(R"({{"user":"{}"}})", profile().userId)); }},
    };
    for (auto& mishap : mishaps) {
        SCOPED_TRACE(mishap.name);
        begin();
        for (step = 0; pupil.next(); ++step) {
            mishap.happen();
            ann.wait(0.3);
            // Asks for the place again, since the mishap may have moved it or ended the hint.
            if (const auto place = pupil.next()) pupil.tap(*place);
        }
        // Guards against a loop that stops early and would have tried the mishap hardly at all.
        EXPECT_GT(step, 30);
        EXPECT_EQ(ann.game.match().result()->winningPlayer, ann.game.match().player());
        leave();
    }
}

}
}
