#include "engine/scene/SceneLoading.h"
#include "game/UI/Chests/ClaimChestInput.h"
#include "tests/game/UI/Items/ItemWidgets.h"

#include <gmock/gmock.h>

namespace tindlewick::chests {

using items::NftType;

/// The stage with the game's own chests, without a server.
struct ClaimChestTest : items::ItemWidgetTest {
    ClaimChestSequenceController* stage = nullptr;

    void SetUp() override {
        ItemWidgetTest::SetUp();
        library().single<input::InputSubsystem>().Setup();
        LoadScene("ClaimChest", LoadSceneMode::Additive).forget();
        run(0.1f);
        stage = application.get<Scenes>().find("ClaimChest")->roots()[0]->findBelow<ClaimChestSequenceController>();
        stage->Activate();
        stage->FillScreen();
    }

    static wire::PendingChest chest(std::vector<NftType> things, NftType kind = NftType::MiscChestRare) {
        wire::PendingChest chest{.nftType = kind, .packageSize = 5, .finished = true};
        for (auto thing : things) chest.items.push_back({.type = thing, .level = items::Level::One, .quality = 100});
        return chest;
    }
    void tap(vec2 place) {
        for (auto kind : {Kind::PointerMove, Kind::PointerDown, Kind::PointerUp}) pointer(kind, place);
    }
    void tap(const ClaimableItem& card) { tap(vec2(Camera::main()->worldToScreen(card.transform().position()))); }
    /// Seconds until the stage is in that phase.
    float runUntil(Phase phase, float limit = 15) {
        float passed = 0;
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
    tap(vec2(100));
    run(1);
    EXPECT_EQ(stage->turned(), 0) << "nothing was under the finger";
    for (auto& card : stage->Items()) tap(*card);
    run(2);
    ASSERT_TRUE(playing.IsFinished());
    std::vector<NftType> shown;
    for (auto& item : *playing.outcome()->value) shown.push_back(item.itemType.identifier.type);
    EXPECT_EQ(shown, things);
}

}
