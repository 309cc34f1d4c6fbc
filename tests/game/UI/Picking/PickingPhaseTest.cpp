/*
 * Drives the picking screen of a staged match with real pointer events and checks what it asks of
 * the match. The test changes the match with pick and turn, waits for the screen to catch up, and
 * presses cards, slots or the confirm button. The staged match only records the requests in
 * picked, unpicked and endedTurns, so its slots stay as they are until the test calls pick again.
 * The last two tests look at the map preview, its names and what it reads from a layout.
 */
#include "game/UI/Picking/PickingPhase.h"

#include "game/Kit/Platforms.h"
#include "game/Kit/Popovers/Popover.h"
#include "tools/pictures/StagedMatch.h"

#include "engine/base/Screen.h"

#include <gmock/gmock.h>

namespace tindlewick::picking {
namespace {

using pictures::StagedMatch;
using wire::MatchPhase, wire::Player;

struct PickingPhaseTest : testing::Test {
    Application application;
    Entered here{&application};
    StagedMatch* match = nullptr;
    PickingPhase* screen = nullptr;

    void SetUp() override {
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        application.get<Scenes>().create("Match");
        match = &StagedMatch::Begin(MatchPhase::Picking);
        screen = Instantiate<PickingPhase>(library().get("Picking/PickingPhase"));
        // The screen's own canvas is the top level, so popovers opened there are found below the
        // screen by all().
        application.get<kit::TopLevel>().canvas = screen->find<Canvas>();
        screen->Show().forget();
        wait(0.2);
        // Heroes 0 and 1 are in slots, two more slots are open, and the others are still locked.
        // Most tests start from here.
        match->pick(2, 2, 2);
        wait(0.6);
    }
    void wait(double seconds) {
        for (; seconds > 1e-6; seconds -= 0.05) application.step(0.05);
    }
    cards::HeroDisplayController& hero(std::size_t number) {
        return *screen->armory().GetHero(match->armory(Player::A)[number].id);
    }
    // Presses the middle of whatever the card covers on the screen now. Down and up each get a
    // step of their own, so they arrive as two separate events.
    void press(Component& card) {
        auto place = card.find<Rect>()->onScreen().middle();
        for (auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp}) {
            application.get<InputEvents>().add({.kind = kind, .position = place});
            wait(0.05);
        }
    }
    template <class T> std::vector<T*> all() { return screen->object().findAllBelow<T>(); }
    // The first group of slots found is that of the player's own side.
    PickingSlot& ownSlot(std::size_t number) { return *all<PickingSlots>()[0]->slots()[number]; }
};

TEST_F(PickingPhaseTest, APressPicksOnceAndOnlyWhoeverFits) {
    press(hero(0));    // is in a slot already
    press(hero(8));    // too strong for the rank, which is explained
    EXPECT_EQ(all<popovers::Popover>().size(), 1u);
    EXPECT_THAT(match->picked, testing::IsEmpty());
    press(hero(3));
    // The match has not answered yet, so the screen itself must remember that hero 3 was sent.
    // With hero 4 both open slots are spoken for, and hero 2 is refused.
    press(hero(3));
    press(hero(4));
    press(hero(2));    // there are two open slots
    EXPECT_THAT(match->picked, testing::ElementsAre(match->armory(Player::A)[3].id, match->armory(Player::A)[4].id));

    // Two slots are open again, but with false for the turn a press must send nothing.
    match->turn(MatchPhase::Picking, false);
    match->pick(2, 2, 2);
    wait(0.5);
    press(hero(2));
    EXPECT_EQ(match->picked.size(), 2u);
}

TEST_F(PickingPhaseTest, WhoeverIsGivenBackCanBePickedAgainAndWhoeverIsConfirmedLeavesTheList) {
    EXPECT_FALSE(hero(1).IsEnabled());
    // Taken while the hero is still in a slot, to prove that giving him back does not shift the
    // cards.
    const float place = hero(1).find<Rect>()->onScreen().x;
    match->pick(1, 2, 3);
    wait(0.5);
    EXPECT_EQ(hero(1).find<Rect>()->onScreen().x, place) << "the next tap is on its way";
    press(hero(1));
    EXPECT_THAT(match->picked, testing::ElementsAre(match->armory(Player::A)[1].id));

    // The fourth number confirms the two picks; only then does the card leave the list and the
    // rest close up.
    match->pick(2, 2, 2, 2);
    match->turn(MatchPhase::Picking, true);
    wait(0.3);
    EXPECT_FALSE(hero(1).isActive());
    const auto last = hero(9).find<Rect>()->onScreen();
    EXPECT_LE(last.x + last.width, float(Application::current().get<Screen>().size.x)) << "all others are seen";
}

TEST_F(PickingPhaseTest, TheListIsThereWhileSomebodyCanBeChosen) {
    auto isThere = [&](auto... picked) {
        match->pick(picked...);
        wait(0.5);
        // The list closes by its width, so the wait comes before the measuring.
        return screen->armory().width() > 0;
    };
    EXPECT_FALSE(isThere(4, 2, 0));
    EXPECT_TRUE(isThere(3, 2, 1));
    match->turn(MatchPhase::Picking, false);
    // The same picks as in the line before last, so the turn alone makes the difference.
    EXPECT_FALSE(isThere(3, 2, 1));
}

TEST_F(PickingPhaseTest, SlotsShowTheMatchAndGiveBackWhatIsNotLocked) {
    EXPECT_EQ(ownSlot(1).currentState(), SlotState::Picked);
    EXPECT_EQ(ownSlot(2).currentState(), SlotState::ToPick);
    EXPECT_EQ(ownSlot(3).currentState(), SlotState::Unlocked);
    EXPECT_EQ(ownSlot(4).currentState(), SlotState::Locked);
    press(ownSlot(1));
    // An empty slot has nothing to give back; only the press on slot 1 is recorded.
    press(ownSlot(2));
    EXPECT_THAT(match->unpicked, testing::ElementsAre(match->armory(Player::A)[1].id));

    match->pick(4, 2, 0);    // confirmed
    wait(0.3);
    press(ownSlot(1));
    EXPECT_EQ(match->unpicked.size(), 1u);
}

TEST_F(PickingPhaseTest, TheSquadIsConfirmedOnceItIsComplete) {
    auto& confirm = *all<ConfirmButton>()[0];
    confirm.Click();
    EXPECT_EQ(match->endedTurns, 0);
    match->pick(4, 2, 0);
    wait(0.2);
    confirm.Click();
    // The second click comes before any answer and must not end another turn.
    confirm.Click();
    wait(0.2);
    EXPECT_EQ(match->endedTurns, 1);
}

TEST_F(PickingPhaseTest, TheLastSquadCanStillBeConfirmedAfterALostLine) {
    auto slots = match->state().GetPickingSlots(Player::A);
    match->pick(8, 8, 0);
    auto canStart = [&](bool isConfirmed) {
        // The first four slots are confirmed in both cases, the last four only if asked for. A
        // full squad whose last four are unconfirmed must still offer the start; once all eight
        // are confirmed there is nothing left to press.
        for (std::size_t i = 0; i < 8; ++i) slots[i] = {isConfirmed || i < 4, match->armory(Player::A)[i].id};
        match->state().SetPickingSlots(Player::A, slots);
        screen->Refresh();
        wait(0.2);
        return screen->status().object(PickingState::Start).isActive();
    };
    EXPECT_TRUE(canStart(false));
    EXPECT_FALSE(canStart(true));
}

TEST_F(PickingPhaseTest, EveryFieldHasItsOwnName) {
    std::set<std::string> names;
    std::size_t fields = 0;
    for (auto& path : FolderSource(ASSETS_FOLDER).list())
        if (path.starts_with("Layouts/")) {
            // Assets are asked for without their ending, so a path such as Layouts/x.yaml becomes
            // Layouts/x.
            const auto layout = library().asset<board::EditorLayout>(path.substr(0, path.rfind('.'))).toLayout();
            all<LayoutPreview>()[0]->Init(Player::A, layout);
            wait(0.1);
            for (auto* text : all<Text>())
                if (text->object().name() == "Name" && text->object().parent()->name() == "Map")
                    names.insert(text->text());
            ++fields;
        }
    // Without this an empty folder would pass, as zero names equal zero fields. Below, a name used
    // twice or missing leaves the set smaller than the count.
    EXPECT_GT(fields, 2u);
    EXPECT_EQ(names.size(), fields);
}

TEST_F(PickingPhaseTest, TheMapShowsWhatStandsWhere) {
    board::Layout layout;
    auto stone = [](auto... kinds) {
        board::ObstacleBehaviours behaviours;
        ((behaviours.*kinds).emplace(), ...);
        return behaviours;
    };
    using Behaviours = board::ObstacleBehaviours;
    layout.obstacles = {{{}, {1, 1}, stone(&Behaviours::nonDestructible)},
                        {{}, {1, 2}, stone(&Behaviours::destructible, &Behaviours::explosive)},
                        {{}, {1, 3}, stone(&Behaviours::positive)}};
    layout.capturePoints = {{{}, {{1, 1}}}, {{}, {{1, 3}}}, {{}, {{2, 1}, {2, 2}}}};
    // This tile also holds a capture point, yet the indestructible stone wins. On {1, 3} the stone
    // is a positive one and the capture point is shown.
    EXPECT_EQ(GetEntity(layout, {1, 1}), LayoutEntity::NonDestructibleObstacle);
    EXPECT_EQ(GetEntity(layout, {1, 2}), LayoutEntity::ExplosiveObstacle);
    EXPECT_EQ(GetEntity(layout, {1, 3}), LayoutEntity::CapturePoint);
    // This capture point spans two tiles, and its tile is read as a plain one.
    EXPECT_EQ(GetEntity(layout, {2, 1}), LayoutEntity::Tile);
}

}
}
