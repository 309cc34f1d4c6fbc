/*
 * Drives the head-up display of a staged match through its turns, panels, notices and lists.
 * begin() loads the assets, stages a match in the wanted phase, builds the display and starts the
 * match; the tests then change the match or raise its events and let frames pass. Input comes
 * either as pointer events, which go through hit testing, or as direct calls on a widget. Where a
 * test uses fixed places on the screen it mostly sets the size before begin(), so that the layout
 * fits them. The waits matter, because presses, notices and panels behave differently while they
 * are still moving.
 */
#include "game/UI/HUD/HeadUpDisplay.h"

#include "engine/base/Screen.h"
#include "engine/widgets/Interface.h"
#include "game/Core/Match/SquadPower.h"
#include "game/Core/Match/TurnLosses.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Tutorial/Tutorial.h"
#include "game/UI/HUD/BattlePreview.h"
#include "game/UI/HUD/ChooseUnit.h"
#include "game/UI/HUD/VersusScreen.h"
#include "game/UI/Settings/SettingsController.h"
#include "tools/pictures/StagedMatch.h"

#include <gmock/gmock.h>

namespace tindlewick::hud {
namespace {

using pictures::StagedMatch;
using wire::MatchPhase, wire::Player;

/// The display with a match, without a board.
struct HeadUpDisplayTest : testing::Test {
    Application application;
    // Declared after the application, so it is destroyed first, while the application still
    // exists.
    Entered here{&application};
    StagedMatch* match = nullptr;
    HeadUpDisplay* display = nullptr;

    // Returns right after Start without stepping a frame, so a test that needs the display settled
    // has to wait itself.
    void begin(MatchPhase phase) {
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        application.get<Scenes>().create("Match");
        match = &StagedMatch::Begin(phase);
        display = Instantiate<HeadUpDisplay>(library().get("HUD/HeadUpDisplay"));
        wait(0.2);
        match->Start();
    }
    void wait(double seconds) {
        // Frames last 0.05 seconds, so wait(0.05) is exactly one; the small bound keeps rounding
        // from adding another.
        for (; seconds > 1e-6; seconds -= 0.05) application.step(0.05);
    }
    // Gives the first text of that name. A missing one yields "none", so a comparison fails with a
    // readable value instead of a crash.
    std::string textOf(const Component& below, std::string_view name) {
        for (auto* text : below.object().findAllBelow<Text>())
            if (text->object().name() == name) return text->text();
        return "none";
    }
    TurnButton& button() { return display->turn().button(); }
};

TEST_F(HeadUpDisplayTest, TwoPressesEndTheTurnOnce) {
    begin(MatchPhase::Playing);
    wait(0.3);
    // The presses come at 0, 0.2 and so on to 1.0 seconds. The last is a full second after the
    // first and still ends nothing, so the pause is judged from the latest press.
    for (int i = 0; i < 6; ++i) {    // who taps on and on meant something else
        button().Press();
        wait(0.2);
    }
    EXPECT_TRUE(button().isArmed());
    EXPECT_EQ(match->endedTurns, 0);
    // Together with the 0.2 seconds after the last press this makes a pause of 0.6, long enough
    // for the next press to count.
    wait(0.4);
    // The first of the four ends the turn; the other three come in the same frame and must not end
    // another.
    for (int i = 0; i < 4; ++i) button().Press();    // an impatient finger
    wait(0.5);
    EXPECT_EQ(match->endedTurns, 1);

    // In the rival's turn even two presses leave the count as it was.
    match->turn(MatchPhase::Playing, false);
    wait(0.3);
    button().Press(), button().Press();
    wait(0.3);
    EXPECT_EQ(match->endedTurns, 1);
}

TEST_F(HeadUpDisplayTest, WhatTheRivalsTurnCostIsKnownWithItsCauses) {
    begin(MatchPhase::Playing);
    match->summon(4);
    auto id = [&](Player side, int number) { return match->armory(side)[std::size_t(number)].id; };
    // One hit of pawn number who of one side on pawn number whom of the other; left is what the
    // target has after the damage.
    auto strike = [&](Player by, int who, int whom, int damage, int left) {
        wire::Hit hit{.target = id(wire::Opponent(by), whom)};
        hit.effects.push_back({.source = id(by, who), .target = hit.target, .value = damage, .hitpoints = left});
        match->HandleAttack({.attack = {id(by, who), {hit}}});
    };
    // Puts the losses into one line, so that their order, their causes and the amounts are
    // compared together.
    auto told = [&](Player side) {
        std::string text;
        for (auto& loss : application.get<match::TurnLosses>().Heaviest(*match, side)) {
            text += loss.name + (loss.hasFallen ? " fell:" : " was hit:");
            for (auto& cause : loss.causes) text += fmt::format(" {} {}", cause.name, cause.amount);
            text += ";";
        }
        return text;
    };
    auto begins = [&](Player player) {
        match->HandleTurnChanged({.player = player, .phase = MatchPhase::Playing});
        wait(0.2);
    };
    begins(Player::B);
    // The target goes from 684 to 584, which is too little to be told.
    strike(Player::B, 0, 0, 100, 584);
    EXPECT_EQ(told(Player::A), "") << "a scratch";
    strike(Player::B, 0, 0, 200, 384);
    // Both hits came from the same pawn, so they are added up to one cause: 100 and 200 make 300.
    EXPECT_EQ(told(Player::A), "Shimmer was hit: Brandt 300;");
    strike(Player::B, 1, 1, 100, 100);
    // Only 100 were left when this hit lands, but the cause is told with its full 400.
    strike(Player::B, 2, 1, 400, 0);
    begins(Player::A);
    // The loss of a pawn displaces the lesser one of Shimmer. The heavier cause stands first,
    // though it came second, and the change of turn keeps it all for A to read.
    EXPECT_EQ(told(Player::A), "Dawn fell: Sable 400 Osric 100;");
    strike(Player::A, 0, 0, 600, 44);
    begins(Player::B);
    // B's new turn clears what his last one cost A, while what A has just done to B remains to be
    // told.
    EXPECT_EQ(told(Player::A), "") << "another turn begins";
    EXPECT_EQ(told(Player::B), "Brandt was hit: Shimmer 600;");
}

TEST_F(HeadUpDisplayTest, OnePressIsEnoughWhenNothingIsLeftButNotRightAfterADeed) {
    begin(MatchPhase::Playing);
    wait(0.3);
    // Says that nothing is left to do, in which case a single press should be enough.
    button().isAsking = [] { return false; };
    const auto press = button().find<Rect>()->onScreen().middle();
    // The number is also the expected count of ended turns. At 0 the pointer rests on the button
    // while the action is confirmed, so the press just arms it; at 1 the pointer is elsewhere and
    // one press ends the turn.
    for (int ended : {0, 1}) {
        application.get<InputEvents>().add(
            {.kind = InputEvent::Kind::PointerMove, .position = ended ? vec2(600, 400) : press});
        wait(0.1);
        match->events().Actions.OnConfirmed(std::make_shared<actions::NoopAction>());
        wait(1);
        button().Press();
        wait(0.3);
        EXPECT_EQ(button().isArmed(), !ended);
        EXPECT_EQ(match->endedTurns, ended) << "a deed that was set going at the same place asks once more";
        // Makes the button ready for the next pass, whatever the press did to it.
        button().SetEnabled(true);
    }
}

TEST_F(HeadUpDisplayTest, ThePreviewShowsBothAndGoes) {
    begin(MatchPhase::Playing);
    // The Ref becomes empty once the preview is destroyed, which is how its end is noticed below;
    // a plain pointer would dangle.
    Ref<BattlePreviewController> preview = Instantiate<BattlePreviewController>(library().get("HUD/BattlePreview"));
    wait(1.5);
    std::vector<std::string> names;
    for (auto* portrait : preview->object().findAllBelow<PlayerPortraitController>())
        names.push_back(textOf(*portrait, "PlayerText"));
    // The order counts too: the player's own portrait comes before the opponent's.
    EXPECT_THAT(names, testing::ElementsAre(match->profiles().player.userName, match->profiles().opponent.userName));
    wait(5);
    EXPECT_FALSE(preview);
}

TEST_F(HeadUpDisplayTest, BothSidesAreIntroducedWithWhatIsKnownOfThem) {
    begin(MatchPhase::Preparation);
    // The same match is shown twice, first as an ordinary one and then as a tutorial, with new
    // widgets for both passes.
    for (bool isTutorial : {false, true}) {
        SCOPED_TRACE(isTutorial);
        if (isTutorial) match->setType(match::MatchType::Tutorial);
        auto* plate = Instantiate<VersusPlate>(library().get("HUD/VersusPlate"));
        plate->Init(match->opponent(), "Zevid");
        EXPECT_EQ(textOf(*plate, "Name"), "Duskmantle");
        // A tutorial has neither a rank nor a prize to show; the name, the power and the verdict
        // stay the same.
        EXPECT_EQ(plate->object().at("Standing/Rank")->isActive(), !isTutorial);
        auto* stakes = Instantiate<VersusStakes>(library().get("HUD/VersusStakes"));
        stakes->Init();
        EXPECT_EQ(textOf(*stakes, "FoesPower"), "633") << "of all who stand in his army";
        EXPECT_EQ(textOf(*stakes, "Verdict"), "Evenly matched");
        EXPECT_EQ(stakes->object().at("Prize")->isActive(), !isTutorial);
    }
}

TEST_F(HeadUpDisplayTest, TheFirstClassPressedOnTheWheelIsTheAnswer) {
    begin(MatchPhase::Playing);
    auto& wheel = *Instantiate<ChooseUnitController>(library().get("HUD/ChooseUnit"));
    wait(0.2);
    auto buttons = wheel.object().findAllBelow<Button>(false);
    ASSERT_EQ(buttons.size(), 4u);
    buttons[2]->Click();    // still fading in
    // A click during the fade is dropped and not remembered, so a hasty tap cannot choose a class.
    EXPECT_FALSE(wheel.Choice().IsFinished());
    wait(1);
    // The second click comes when the answer is already given and must not replace it.
    for (int i : {1, 0}) buttons[std::size_t(i)]->Click();
    EXPECT_EQ(wheel.Choice().Result(), wire::PawnType::Archer);

    // Angles in tenths of a degree, rounded to whole numbers so that they can be compared exactly.
    auto angles = [](int amount) {
        std::vector<int> all;
        for (auto place : ChooseUnitController::ComputePositions(1, amount))
            all.push_back(int(std::lround(glm::degrees(std::atan2(place.y, place.x)) * 10)));
        return all;
    };
    EXPECT_THAT(angles(1), testing::ElementsAre(900));
    EXPECT_THAT(angles(3), testing::ElementsAre(1533, 900, 267));
    // Four places stand 65 degrees apart around the top at 90: 187.5, 122.5, 57.5 and -7.5. The
    // first appears as -172.5, because atan2 ends at 180.
    EXPECT_THAT(angles(4), testing::ElementsAre(-1725, 1225, 575, -75));
}

TEST_F(HeadUpDisplayTest, TheStaminaShowsWhatAPlanWouldLeave) {
    begin(MatchPhase::Playing);
    wait(0.3);
    auto& stamina = display->turn().stamina();
    auto whole = textOf(stamina, "Value");
    // The origin is not a step, so this path has three.
    board::Path path{{5, 7}, {{5, 8}, {6, 8}, {7, 8}}};
    auto action = std::make_shared<actions::MoveAction>(path);
    match->events().Actions.OnPlanned(action);
    // The number stands between tags, and searching with them keeps 17 or 70 from passing for 7.
    EXPECT_THAT(textOf(stamina, "Value"), testing::HasSubstr(">7<"));
    match->events().Actions.OnCanceled(action);
    EXPECT_EQ(textOf(stamina, "Value"), whole);
}

TEST_F(HeadUpDisplayTest, WhatIsPlannedTakesThePlaceOfTheTurnsEnd) {
    begin(MatchPhase::Playing);
    wait(3);
    auto& plan = display->turn().plan();
    auto& actions = match->events().Actions;
    // Measured before anything is planned, since this is the place where the thumb rests.
    const auto endTurn = display->turn().button().find<Rect>()->onScreen().middle();
    // Asks the interface what a press there would really hit, so a button that is covered or lies
    // elsewhere does not count.
    auto isUnderTheThumb = [&](const Component& button) {
        auto* hit = Interface::current().hit(endTurn);
        return hit && hit->object().isBelow(button.object());
    };
    EXPECT_FALSE(isUnderTheThumb(plan));
    auto move = std::make_shared<actions::MoveAction>(board::Path{{5, 5}, {{6, 5}}});
    actions.OnPlanned(move);
    wait(0.1);
    EXPECT_EQ(plan.action(), move);
    EXPECT_TRUE(isUnderTheThumb(plan.button()));
    actions::ActionPtr confirmed;
    actions.OnConfirmed.add(match, [&](const actions::ActionPtr& action) { confirmed = action; });
    // Calls the handler directly; that the button can be hit was checked above.
    plan.button().onClick();
    EXPECT_EQ(confirmed, move);
    wait(0.1);
    EXPECT_FALSE(plan.action());
    // The button for the turn's end is back at its place but does not react yet. Otherwise the
    // second press of a double tap would go on to it.
    EXPECT_FALSE(display->turn().button().find<OpacityGroup>()->interactable()) << "a second press";
    wait(0.9);
    EXPECT_TRUE(display->turn().button().find<OpacityGroup>()->interactable());
}

TEST_F(HeadUpDisplayTest, ThePlacingListGoesWithTheBoard) {
    begin(MatchPhase::Placing);
    match->pick(8, 8, 0);
    match->turn(MatchPhase::Placing, true, 2);
    wait(0.5);
    auto& list = display->armory().list();
    // Two pawns have to be placed in this turn and none is, so the turn cannot be ended.
    EXPECT_FALSE(button().isEnabled());
    ASSERT_EQ(list.GetPlacables().size(), 8u);
    EXPECT_EQ(list.GetPlacables()[0]->gameplayPawn()->name, "Shimmer");

    match->place(1, true);
    wait(0.3);
    EXPECT_EQ(list.GetPlacables().size(), 7u);
    // Takes back the pawn placed before, so that the next call starts from an empty board.
    match->state().ClearGhosts(wire::Player::A);
    match->place(2, true);
    wait(0.3);
    // Six pawns are still unplaced, but the two of this turn stand, so the list offers nobody.
    EXPECT_TRUE(list.GetPlacables().empty());
    EXPECT_TRUE(button().isEnabled());
    EXPECT_THAT(textOf(display->turn().summonings(), "Value"), testing::StartsWith("2<"));

    // The same turn arrives once more. The pawns that were placed have to survive it, or the
    // button would be disabled again.
    match->turn(MatchPhase::Placing, true, 2);    // fetched anew from the server
    wait(0.3);
    EXPECT_TRUE(button().isEnabled());
}

TEST_F(HeadUpDisplayTest, AHandComesToWhoDoesNothingWhilePlacing) {
    application.get<Screen>().size = {1920, 1080};
    library().single<ui::UIInstancer>().Setup();
    begin(MatchPhase::Placing);
    auto* layer = Instantiate<tutorial::Tutorial>(library().get("Tutorial/Layer"));
    // Starts a placing turn and taps its notice away, so that the time until the hand appears is
    // counted from about the same moment.
    auto takeTurn = [&] {
        match->turn(MatchPhase::Placing, true, 2);
        wait(1);
        for (auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp})
            application.get<InputEvents>().add({.kind = kind, .position = {960, 540}});    // ends the notice sooner
        wait(1);
    };
    match->pick(8, 8, 0);
    takeTurn();
    wait(8);
    // Eight seconds are more than the hand needs in the online match below, so its absence here
    // comes from the type of match.
    EXPECT_FALSE(layer->Guide().IsVisible) << "only against others";

    match->setType(match::MatchType::Online);
    takeTurn();
    EXPECT_FALSE(layer->Guide().IsVisible);
    wait(7);
    ASSERT_TRUE(layer->Guide().IsVisible);
    auto* card = display->armory().list().GetPlacables()[0];
    // The hand has to point at the first card of the list, not just be visible.
    EXPECT_TRUE(card->find<Rect>()->isUnder(layer->Guide().find<Rect>()->toScreen()));
    // Doing something sends the hand away and starts the waiting anew, so after seven more seconds
    // it shows up again.
    card->Select(true);
    wait(1);
    EXPECT_FALSE(layer->object().isActive());
    wait(7);
    EXPECT_TRUE(layer->Guide().IsVisible) << "he still has to put it somewhere";
    match->place(2, true);
    wait(8);
    // Both pawns of this turn are placed, so there is nothing left to point at.
    EXPECT_FALSE(layer->object().isActive());

    match->state().ClearGhosts(wire::Player::A);
    match->turn(MatchPhase::Placing, true, 2);
    // Here nobody taps the notice away, so the wait is longer: the notice has to end by itself
    // before the hand can come.
    wait(13);
    EXPECT_TRUE(layer->Guide().IsVisible) << "the notice waits for nobody";
}

TEST_F(HeadUpDisplayTest, WhoIsSummonedLateLeavesThePlacingList) {
    begin(MatchPhase::Placing);
    match->RelayCommands();
    match->pick(8, 8, 0);
    match->place(4, true);
    match->turn(MatchPhase::Placing, true, 4);
    wait(0.5);
    ASSERT_TRUE(button().isEnabled());
    // The summoning takes four of the eight pawns off the list for good, unlike placing, which can
    // be taken back.
    match->HandleSummon({pictures::staged::lineUp(match->armory(wire::Player::A), 4)});
    wait(0.3);
    EXPECT_EQ(display->armory().list().GetPlacables().size(), 4u);
    EXPECT_FALSE(button().isEnabled()) << "four more are missing";
    // The counter starts anew, since the pawns just summoned no longer count as placed.
    EXPECT_THAT(textOf(display->turn().summonings(), "Value"), testing::StartsWith("0<"));
    EXPECT_TRUE(display->armory().autoPlaceButton().isEnabled());
}

// While the pointer is over the list the board hears nothing, but a frame may last long enough for a tap elsewhere.
TEST_F(HeadUpDisplayTest, ATapBesideTheListCountsInTheFrameThatLeavesIt) {
    application.get<Screen>().size = {1920, 1080};
    begin(MatchPhase::Placing);
    match->pick(8, 8, 0);
    match->turn(MatchPhase::Placing, true, 2);
    auto& input = library().single<input::InputSubsystem>();
    // Puts the events into the queue without stepping, so those of one call are handled in the
    // same frame.
    auto act = [&](std::initializer_list<InputEvent::Kind> kinds, vec2 place) {
        for (auto kind : kinds) application.get<InputEvents>().add({.kind = kind, .position = place});
    };
    using enum InputEvent::Kind;
    wait(1);
    act({PointerDown, PointerUp}, {960, 540});    // the notice waits for it
    wait(1);
    ASSERT_TRUE(display->armory().isVisible());
    int taps = 0;
    input.Gameplay().OnClickOrTouch.add(&input, [&](auto) { ++taps; });
    act({PointerMove}, display->armory().list().GetPlacables()[0]->find<Rect>()->onScreen().middle());
    wait(0.1);
    EXPECT_FALSE(input.IsGameplayInputActive());
    // The pointer leaves the list and taps within one frame. Were the board's input switched on a
    // frame later, the tap would be lost.
    act({PointerMove, PointerDown, PointerUp}, {960, 540});
    wait(0.05);
    EXPECT_EQ(taps, 1);
}

// Whoever leaves the list takes the hero along, within it he moves the list; neither moves the board below.
TEST_F(HeadUpDisplayTest, AHeroIsPulledOutOfTheListOntoTheBoard) {
    application.get<Screen>().size = {1920, 1080};
    begin(MatchPhase::Placing);
    match->pick(8, 8, 0);
    match->turn(MatchPhase::Placing, true, 2);
    using enum InputEvent::Kind;
    // Steps a frame after each event, so a drag is seen as a movement and not as one jump.
    auto act = [&](InputEvent::Kind kind, vec2 place) {
        application.get<InputEvents>().add({.kind = kind, .position = place});
        wait(0.05);
    };
    wait(1);
    act(PointerDown, {960, 540}), act(PointerUp, {960, 540});    // the notice waits for it
    wait(1);
    std::optional<vec2> dropped;
    match->events().Placing.OnDropped.add(match, [&](vec2 place) { dropped = place; });
    auto* card = display->armory().list().GetPlacables()[2];
    const auto from = card->find<Rect>()->onScreen().middle();
    struct Case {
        vec2 by, to;
        bool isPulled;
    };
    // The first case moves 40 and then 60 along the list and stays in it, so the list scrolls. The
    // second starts the same way but leaves it, the third goes sideways at once; both pull the
    // hero out.
    for (auto& [by, to, isPulled] :
         {Case{{0, 40}, from + vec2(0, 60), false}, Case{{0, 40}, {900, 540}, true}, Case{{40, 5}, {900, 540}, true}}) {
        // Forgets the last drop, so a case without one cannot pass with the place of the case
        // before.
        dropped.reset();
        act(PointerMove, from), act(PointerDown, from);
        act(PointerMove, from + by), act(PointerMove, to);
        // Even with the finger far over the board its input stays off until the release, or the
        // drag would move the board too.
        EXPECT_FALSE(library().single<input::InputSubsystem>().IsGameplayInputActive());
        act(PointerUp, to);
        EXPECT_EQ(card->isSelected(), isPulled);
        // The event carries the place on the screen where the finger was lifted.
        EXPECT_EQ(dropped, isPulled ? std::optional(to) : std::nullopt);
    }
}

TEST_F(HeadUpDisplayTest, ATapWhileTheNoticeComesCountsOnceItIsThere) {
    begin(MatchPhase::Placing);
    match->pick(8, 8, 0);
    int closed = 0;
    display->OnTurnNoticeHidden.add(match, [&] { ++closed; });
    match->turn(MatchPhase::Placing, true, 2);
    wait(0.45);
    // The tap falls into the notice's arrival. It must not close the notice at once, but it must
    // not be lost either.
    for (auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp})
        application.get<InputEvents>().add({.kind = kind, .position = {640, 450}});
    wait(0.05);
    EXPECT_EQ(closed, 0);
    wait(1.2);
    // Closed once and without another tap.
    EXPECT_EQ(closed, 1);
}

// Who places twice in a row has the list before him while the second notice waits.
TEST_F(HeadUpDisplayTest, ATapOnAButtonBesideTheNoticeClosesItAndCounts) {
    application.get<Screen>().size = {1920, 1080};
    begin(MatchPhase::Placing);
    match->pick(8, 8, 0);
    int asked = 0, closed = 0;
    match->events().Placing.OnAutoPlaceClicked.add(match, [&] { ++asked; });
    display->OnTurnNoticeHidden.add(match, [&] { ++closed; });
    auto& place = *display->armory().autoPlaceButton().find<Rect>();
    // The negative place stands for the button, whose position is looked up after the wait, when
    // it is where the player sees it.
    for (vec2 at : {vec2(960, 540), vec2(-1)}) {
        match->turn(MatchPhase::Placing, true, 4);
        wait(1.5);
        if (at.x < 0) at = place.onScreen().middle();
        for (auto kind : {InputEvent::Kind::PointerMove, InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp})
            application.get<InputEvents>().add({.kind = kind, .position = at});
        wait(1.5);
    }
    EXPECT_EQ(closed, 2);
    // Both taps closed a notice, but the one in the middle of the screen pressed nothing.
    EXPECT_EQ(asked, 1);
}

TEST_F(HeadUpDisplayTest, APressOnAPawnsCardShowsWhatItWearsUntilTheNextPress) {
    application.get<Screen>().size = {1920, 1080};
    begin(MatchPhase::Playing);
    auto& panel = display->selectedPawn();
    panel.Init(match->armory(wire::Player::A)[0]);
    panel.Show(true).forget();
    // Lets the panel come to rest, because the card's place is measured once below and then used
    // for each press.
    wait(3);
    auto press = [&](vec2 place) {
        for (auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp})
            application.get<InputEvents>().add({.kind = kind, .position = place});
        wait(1);
    };
    auto wears = [&] { return !panel.object().findAllBelow<items::ItemController>(false).empty(); };
    const auto card = panel.hero().find<Rect>()->onScreen().middle();
    // The second press closes the items wherever it lands, beside the panel or on the card that
    // opened them. The check at the start of the next pass sees the first closing, the one after
    // the loop the second.
    for (auto next : {vec2(960, 300), card}) {
        EXPECT_FALSE(wears());
        press(card);
        EXPECT_TRUE(wears());
        press(next);
    }
    EXPECT_FALSE(wears());
}

TEST_F(HeadUpDisplayTest, NobodyIsShownByBothPanels) {
    begin(MatchPhase::Playing);
    auto &left = display->selectedPawn(), &right = display->targetedPawn();
    // Runs in both orders, so neither panel has a precedence of its own.
    for (auto [first, second] : {std::pair(&left, &right), std::pair(&right, &left)}) {
        for (auto* panel : {first, second}) {
            panel->Init(match->armory(wire::Player::B)[0]);
            panel->Show(false).forget();
        }
        wait(0.05);
        // Both were given the same pawn, and the panel that was shown last keeps it.
        EXPECT_FALSE(first->object().isActive());
        second->Init(match->armory(wire::Player::B)[1]);
        first->Show(true).forget();
        // Now they hold different pawns, so showing one leaves the other alone.
        EXPECT_TRUE(second->isVisible());
    }
}

// Its details would cover the board whenever somebody is aimed at.
TEST_F(HeadUpDisplayTest, TheTargetsPanelTellsMoreOncePressed) {
    application.get<Screen>().size = {1920, 1080};
    begin(MatchPhase::Playing);
    auto& panel = display->targetedPawn();
    panel.Init(match->armory(wire::Player::B)[0]);
    panel.Fold(true);
    panel.Show(true).forget();
    wait(1);
    auto* skills = panel.findBelow<PawnSkills>();
    // Each pass checks the state and then presses to toggle it, so the last press has nothing
    // after it to check.
    for (bool isFolded : {true, false, true}) {
        EXPECT_EQ(panel.isFolded(), isFolded);
        EXPECT_EQ(skills->object().isActive(), !isFolded);
        // Measured in each pass, since folding changes what the panel holds and may change its
        // size.
        const auto area = panel.find<Rect>()->onScreen();
        for (auto kind : {InputEvent::Kind::PointerMove, InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp})
            application.get<InputEvents>().add(
                {.kind = kind, .position = {area.x + 8, area.y + area.height - 8}});    // beside all that it holds
        wait(0.5);
    }
}

TEST_F(HeadUpDisplayTest, TheHeadingOfPlacingSaysWhatComesNext) {
    application.get<Screen>().size = {1920, 1080};
    begin(MatchPhase::Placing);
    match->pick(8, 8, 0);
    match->turn(MatchPhase::Placing, true, 2);
    wait(1);
    for (auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp})
        application.get<InputEvents>().add({.kind = kind, .position = {960, 540}});    // ends the notice sooner
    wait(1);
    auto heading = [&] { return textOf(display->notice(), "SummonText"); };
    // Compared with the heading after Deselect, so the test does not depend on the wording.
    const auto before = heading();
    auto* card = display->armory().list().GetPlacables()[1];
    card->Select(true);
    wait(0.2);
    EXPECT_THAT(heading(), testing::HasSubstr(card->gameplayPawn()->name));
    card->Deselect();
    wait(0.2);
    EXPECT_EQ(heading(), before);
}

TEST_F(HeadUpDisplayTest, SettingsThatCloseAfterTheMatchLeaveItsBoardAlone) {
    begin(MatchPhase::Playing);
    auto& input = library().single<input::InputSubsystem>();
    // In the first pass closing the settings gives the input back to the board. In the second the
    // match ended while they were open, and closing must leave it off.
    for (bool isOver : {false, true}) {
        input.SetGameplayInputActive(true);
        display->OpenSettings();
        if (isOver) match->End({.winningPlayer = wire::Player::A}, true).forget();
        // The panel is found through the scene's roots, as OpenSettings hands back nothing that is
        // used here.
        for (auto& root : application.get<Scenes>().active().roots())
            for (auto* panel : root->findAllBelow<settings::SettingsController>()) panel->OnClose();
        EXPECT_EQ(input.IsGameplayInputActive(), !isOver);
    }
}

TEST_F(HeadUpDisplayTest, APanelObeysTheLastWord) {
    begin(MatchPhase::Playing);
    wait(1);
    auto& panel = display->selectedPawn();
    panel.Show(false).forget();
    wait(0.5);
    panel.Hide(false).forget();
    wait(0.1);
    // The panel is still on its way out after 0.1 seconds. The end of that hiding must not switch
    // off what was shown again meanwhile.
    panel.Show(false).forget();
    wait(1);
    EXPECT_TRUE(panel.object().isActive());
    // Being active is not enough: a panel left halfway would be there and not react to presses.
    EXPECT_TRUE(panel.find<OpacityGroup>()->interactable());
}

TEST_F(HeadUpDisplayTest, ATurnThatChangesDuringItsNoticeLeavesNobodyWaiting) {
    begin(MatchPhase::Playing);
    wait(0.2);
    // Starts to wait for the notice of a turn that is replaced right after.
    auto waiting = display->WaitForTurnNotice();
    match->turn(MatchPhase::Playing, false);
    wait(0.2);
    // The new turn brings a notice of its own, and the wait goes on through it.
    EXPECT_FALSE(waiting.IsFinished());
    wait(3);
    EXPECT_TRUE(waiting.IsFinished());
}

TEST_F(HeadUpDisplayTest, TheFlamesTellWhatTheNextChangeOfTurnCosts) {
    begin(MatchPhase::Playing);
    wait(0.3);
    auto& flames = *display->object().findBelow<FlameBalance>();
    auto points = match->state().CapturePoints();
    // Nobody holds a flame yet, so the outlook equals an empty one.
    EXPECT_EQ(flames.outlook(), FlameBalance::Outlook());
    match->state().CapturePoint(*points[0].coordinates(), wire::Player::B);
    const auto behind = flames.outlook();
    EXPECT_EQ(behind.opponents, 1);
    EXPECT_GT(behind.damage, 0);
    // Who stands on a flame takes it only if he stays.
    auto pawn = match->armory(wire::Player::A)[0].WithCoordinates(*points[0].coordinates());
    match->state().AddPawns({pawn});
    // The pawn stands on the flame but has not taken it, so the damage is still the same as before
    // he came.
    EXPECT_EQ(flames.outlook(), (FlameBalance::Outlook{1, 0, behind.damage, false}));
}

TEST_F(HeadUpDisplayTest, APawnShowsTheSkillsThatItWillLearnToo) {
    begin(MatchPhase::Playing);
    auto& panel = display->selectedPawn();
    auto pawn = match->armory(wire::Player::A)[0];
    pawn.heroType = {};    // then those of its class
    // One skill is learnt; the panel fills up to three from the class and shows the other two
    // locked.
    pawn.skills.resize(1);
    panel.Init(pawn);
    auto skills = panel.object().findAllBelow<PawnSkill>();
    ASSERT_EQ(skills.size(), 3u);
    EXPECT_FALSE(skills[0]->isLocked());
    EXPECT_TRUE(skills[1]->isLocked() && skills[2]->isLocked());
}

TEST_F(HeadUpDisplayTest, AnotherMatchHasAnotherDisplay) {
    begin(MatchPhase::Playing);
    wait(0.5);
    auto& matches = library().single<match::MatchSubsystem>();
    // From here on the old display is used for its address alone and no longer accessed.
    matches.DisposeMatch();
    wait(0.5);
    match = &StagedMatch::Begin(MatchPhase::Playing);
    wait(0.5);
    // Nobody instantiates a display here; the one of the new match comes from the subsystem.
    Ref<HeadUpDisplay> next = matches.gameplay().HUD;
    ASSERT_NE(next.get(), display);
    match->Start();
    wait(1);
    // The new display has to be connected to the new match, not merely exist.
    EXPECT_TRUE(next->turn().button().isEnabled());
}

TEST_F(HeadUpDisplayTest, ASquadIsFilledUpWithTheRestToJudgeAPawn) {
    begin(MatchPhase::Picking);
    // The number becomes part of the id. The judged pawn has 1 and the rest 2 to 13, so it is not
    // among those that fill up the squad.
    auto pawn = [](int number, int power) {
        wire::GameplayPawn pawn;
        pawn.id.bytes[0] = std::uint8_t(number);
        pawn.ancientPower = power;
        return pawn;
    };
    // KnightII: 175 to 700 for eight pawns.
    struct Case {
        int used, rest, power;
        bool isTooStrong, isTooWeak;
    };
    // With nothing used, seven of the rest join the judged pawn: 71 + 7 * 90 = 701 is too strong
    // and 70 gives 700, which still fits. Likewise 27 + 7 * 21 = 174 is too weak and 28 gives 175.
    // With one pawn of 500 used, six join: 500 + 200 + 6 * 30 = 880.
    for (auto& [used, rest, power, isTooStrong, isTooWeak] : std::initializer_list<Case>{{0, 80, 100, false, false},
                                                                                         {0, 90, 71, true, false},
                                                                                         {0, 90, 70, false, false},
                                                                                         {0, 21, 27, false, true},
                                                                                         {0, 21, 28, false, false},
                                                                                         {500, 30, 200, true, false}}) {
        match::SquadPower squad(*match, wire::Player::A);
        if (used) squad.Add(used);
        // Twelve are offered, more than there is room for. Counting them all would lift the weak
        // case from 174 to 279 and hide it.
        for (int i = 0; i < 12; ++i) squad.AddRest(pawn(i + 2, rest));
        EXPECT_EQ(squad.IsOverpowered(pawn(1, power)), isTooStrong) << used << " " << rest << " " << power;
        EXPECT_EQ(squad.IsUnderpowered(pawn(1, power)), isTooWeak) << used << " " << rest << " " << power;
    }
}

}
}
