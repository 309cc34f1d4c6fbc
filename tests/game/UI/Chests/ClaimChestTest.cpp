/*
 * Plays the opening of chests on the loaded stage and follows it through its phases. A chest falls
 * until Opening, a tap bursts it, its cards lie ready from Turning on, and Watching comes once
 * they are turned. The tests step time with runUntil and tap either a card or an empty corner. The
 * task from Animate finishes with the things that were shown.
 */
#include "engine/scene/SceneLoading.h"
#include "game/UI/Chests/ClaimChestInput.h"
#include "tests/game/Kit/Items/ItemWidgets.h"

#include <gmock/gmock.h>

namespace tindlewick::chests {

using items::NftType;

/// The stage with the game's own chests, without a server.
struct ClaimChestTest : items::ItemWidgetTest {
    ClaimChestSequenceController* stage = nullptr;

    void SetUp() override {
        ItemWidgetTest::SetUp();
        library().single<input::InputSubsystem>().Setup();
        // The load is not awaited; the frames run after it let the scene arrive before its root is
        // looked up.
        LoadScene("ClaimChest", LoadSceneMode::Additive).forget();
        run(0.1f);
        stage = application.get<Scenes>().find("ClaimChest")->roots()[0]->findBelow<ClaimChestSequenceController>();
        stage->Activate();
        stage->FillScreen();
    }

    // Items get level One and quality 100, so a test that needs a golden one raises the quality
    // itself.
    static wire::PendingChest chest(std::vector<NftType> things, NftType kind = NftType::MiscChestRare) {
        wire::PendingChest chest{.nftType = kind, .finished = true, .packageSize = 5};
        for (auto thing : things) chest.items.push_back({.type = thing, .level = items::Level::One, .quality = 100});
        return chest;
    }
    void tap(vec2 place) {
        for (auto kind : {Kind::PointerMove, Kind::PointerDown, Kind::PointerUp}) pointer(kind, place);
    }
    // Cards stand in the world and not on a canvas, so the camera has to tell where they are on
    // the screen.
    void tap(const ClaimableItem& card) { tap(vec2(Camera::main()->worldToScreen(card.transform().position()))); }
    /// Seconds until the stage is in that phase.
    float runUntil(Phase phase, float limit = 15) {
        float passed = 0;
        // A phase that does not come ends the loop at the limit, and the returned 15 seconds then
        // break the upper bounds in the tests.
        for (; stage->phase() != phase && passed < limit; passed += 0.01f) application.step(0.01);
        return passed;
    }
};

TEST_F(ClaimChestTest, ItFallsWaitsBurstsAndShowsEachThingOnce) {
    const std::vector things{NftType::KnightHeadUncommon1, NftType::ArcherWeaponEpic1, NftType::MageWeaponLegendary1};
    auto playing = stage->Animate(chest(things));
    EXPECT_THAT(runUntil(Phase::Opening), testing::AllOf(testing::Gt(0.5f), testing::Lt(2)));
    run(4);
    EXPECT_EQ(stage->phase(), Phase::Opening) << "it waits for the player, however long";
    tap(vec2(100));
    EXPECT_THAT(runUntil(Phase::Turning), testing::AllOf(testing::Gt(1), testing::Lt(4)));
    ASSERT_EQ(stage->Items().size(), 3u);
    // The same corner that burst the chest a moment ago now hits no card, and a single tap there
    // turns nothing.
    tap(vec2(100));
    run(1);
    EXPECT_EQ(stage->turned(), 0) << "nothing was under the finger";
    for (auto& card : stage->Items()) tap(*card);
    run(2);
    // Asserted, since the outcome is read right below and exists only for a finished task.
    ASSERT_TRUE(playing.IsFinished());
    std::vector<NftType> shown;
    for (auto& item : *playing.outcome()->value) shown.push_back(item.itemType.identifier.type);
    EXPECT_EQ(shown, things);
}

TEST_F(ClaimChestTest, TheBestThingComesLast) {
    auto mixed = chest({NftType::MageWeaponLegendary1, NftType::KnightHeadUncommon1, NftType::ArcherWeaponEpic1});
    // Golden quality outranks rarity: the uncommon head moves behind the legendary weapon, and the
    // epic one comes first.
    mixed.items[1].quality = 255;    // golden
    stage->Animate(mixed).forget();
    runUntil(Phase::Opening);
    tap(vec2(100));
    runUntil(Phase::Turning);
    std::vector<NftType> order;
    for (auto& card : stage->Items()) order.push_back(card->item().itemType.identifier.type);
    EXPECT_EQ(order,
              (std::vector{NftType::ArcherWeaponEpic1, NftType::MageWeaponLegendary1, NftType::KnightHeadUncommon1}));
}

TEST_F(ClaimChestTest, ATapHurriesWhatMovesAndADoubleTapTurnsAll) {
    const std::vector things{NftType::KnightHeadUncommon1, NftType::ArcherWeaponEpic1, NftType::MageWeaponLegendary1};
    // The time is taken from the tap that bursts the chest, so the fall before it does not count
    // in the comparison.
    auto open = [&](bool isHurried) {
        stage->Animate(chest(things)).forget();
        runUntil(Phase::Opening);
        tap(vec2(100));
        if (isHurried) tap(vec2(100));
        return runUntil(Phase::Turning);
    };
    const float calm = open(false);
    // Both taps hit the empty corner half a second apart, so it is the double tap that turns the
    // cards and not a hit on one.
    tap(vec2(100)), run(0.5f), tap(vec2(100));
    run(0.3f);
    EXPECT_TRUE(stage->Items()[0]->IsRevealed());
    // After 0.3 seconds the first card is open and the third still waits for its turn.
    EXPECT_FALSE(stage->Items()[2]->IsRevealed()) << "one after the other";
    runUntil(Phase::Watching, 3);
    EXPECT_EQ(stage->turned(), 3);
    // The same stage plays a second chest here, so Animate has to work again after Watching.
    EXPECT_LT(open(true), calm / 2);
}

TEST_F(ClaimChestTest, TheNextPartOfAnOpeningShowsWhatIsLeft) {
    auto big = chest({NftType::KnightHeadUncommon1, NftType::ArcherWeaponEpic1, NftType::MageWeaponLegendary1});
    big.packageSize = 2;
    // Two of three things were shown before, so this part starts at index 2; the package would
    // hold two, but one is left.
    big.itemsRead = 2;
    auto playing = stage->Animate(big);
    runUntil(Phase::Opening);
    tap(vec2(100));
    runUntil(Phase::Turning);
    ASSERT_EQ(stage->Items().size(), 1u);
    EXPECT_EQ(stage->Items()[0]->item().itemType.identifier.type, NftType::MageWeaponLegendary1);
}

TEST_F(ClaimChestTest, OneToLookAtFallsAndGivesWayToTheNext) {
    stage->Preview(NftType::MiscChestRare);
    run(0.3f);
    // The second preview comes while the first chest is still on its way, and has to remove it
    // instead of standing beside it.
    stage->Preview(NftType::MiscChestEpic);
    run(2);
    auto chests = stage->object().findAllBelow<BasicClaimableChest>();
    ASSERT_EQ(chests.size(), 1u);
    EXPECT_FALSE(chests[0]->soundEnabled);
    EXPECT_TRUE(chests[0]->find<ClaimableChestAnimationController>()->IsActive(ClaimableChestAnimation::Idle));
    stage->Deactivate();
    // Some frames pass before the look, so the chest may be removed a little after Deactivate.
    run(0.1f);
    EXPECT_TRUE(stage->object().findAllBelow<BasicClaimableChest>().empty());
    // A stage that is not active must finish the task at once, or whoever awaits it would wait for
    // taps that cannot come.
    EXPECT_TRUE(stage->Animate(chest({NftType::KnightHeadUncommon1})).IsFinished()) << "nobody looks";
}

TEST_F(ClaimChestTest, TheMouseLiftsACardAndOnlyThenTellsItsRarity) {
    stage->Animate(chest({NftType::ArcherWeaponEpic1})).forget();
    runUntil(Phase::Opening);
    tap(vec2(100));
    runUntil(Phase::Turning);
    auto& card = *stage->Items()[0];
    // Taken before the pointer comes near, as the place from which the lift and the return are
    // measured.
    const auto at = card.transform().position();
    pointer(Kind::PointerMove, vec2(Camera::main()->worldToScreen(at)));
    run(0.3f);
    EXPECT_TRUE(card.IsHovering());
    EXPECT_GT(glm::length(card.transform().position() - at), 0.03f);
    pointer(Kind::PointerMove, vec2(100));
    run(0.3f);
    EXPECT_FALSE(card.IsHovering());
    // The card has to return exactly; a small rest would add up with repeated hovering.
    EXPECT_NEAR(glm::length(card.transform().position() - at), 0, 1e-4f) << "it is back where it was";
    EXPECT_FALSE(card.IsRevealed());
}

}
