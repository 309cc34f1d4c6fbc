/*
 * Walks a player through claiming the beginner's trial rewards, with a refused call and a lost
 * answer on the way. Each claim goes through the buttons on the screen, while the count of claimed
 * rewards is asked from the server by RPC, so that the two sides are checked apart. The chest tab
 * has to stay shut until four rewards are claimed.
 */
#include "engine/base/Collections.h"
#include "game/Core/BeginnersTrial/BeginnersTrialSubsystem.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "tests/online/Table.h"
#include "tests/online/Visitor.h"

namespace tindlewick::online {
namespace {

/// Somebody with a week's matches behind him, who never looked at what they bring.
struct Trial : testing::Test {
    server::RunningServer server{Table::settings(1)};
    Visitor visitor{server, "week"};
    Game& game = visitor.game;
    trial::BeginnersTrialSubsystem& trial = game.single<trial::BeginnersTrialSubsystem>();

    int won() {
        return game.run([this] { return count(&game.communication->nakama().rpc()); });
    }
    // Takes the reference by value, so that the coroutine holds its own while it is suspended.
    static Task<int> count(Ref<communication::RPC> rpc) {
        co_return int((co_await rpc->GetBeginnersTrialRewards()).claimed.size());
    }
    /// Whatever lies over the screen: a greeting, or what was received.
    void clear() {
        Entered here(&game.application);
        auto isWayOut = [&](Selectable* one) {
            return Contains(std::array<std::string_view, 2>{"Take", "Later"}, one->object().name())
                   && visitor.canPress(*one);
        };
        // Looks everything up again after each press, as a press may remove the objects that the
        // old pointers lead to.
        for (auto all = visitor.all<Selectable>(); std::ranges::any_of(all, isWayOut);
             all = visitor.all<Selectable>()) {
            visitor.press(**std::ranges::find_if(all, isWayOut));
            visitor.wait(1);
        }
    }
    void claim() {
        visitor.press("Claim");
        visitor.wait(3);
        clear();
    }
    void fault(std::string_view kind) {
        // Doubled braces are how fmt writes single ones.
        game.control("fault", fmt::format(R"({{"function":"ClaimBeginnersTrialReward","kind":"{}","times":1}})", kind));
    }
};

TEST_F(Trial, OpensSlotAfterSlotWhateverGoesWrong) {
    game.run([this] { return trial.Refresh(); });
    visitor.wait(2);
    clear();
    visitor.press("Trial");    // the tile in the hub
    visitor.wait(2);
    auto canOpenArmour = [&] {
        return std::ranges::any_of(visitor.all<Toggle>(), [&](auto* tab) {
            return tab->object().name() == "Chest" && visitor.canPress(*tab);
        });
    };
    EXPECT_FALSE(canOpenArmour());

    fault("fail");
    claim();
    EXPECT_EQ(won(), 0);
    fault("drop-after");    // it is done, but the answer is lost
    claim();
    // Leaves the client time to learn that the claim went through after all; then both sides must
    // count 1.
    visitor.wait(5);
    EXPECT_EQ(won(), 1);
    EXPECT_EQ(trial.Claimed().size(), 1u);
    // The tab is tried before each claim, so it is still shut with three rewards and first found
    // open with four.
    for (int claimed = 2; claimed <= 4; ++claimed) {
        EXPECT_FALSE(canOpenArmour());
        claim();
        EXPECT_EQ(won(), claimed);
    }
    EXPECT_FALSE(visitor.isBusy());

    ASSERT_TRUE(canOpenArmour());
    auto& items = game.single<items::ItemSubsystem>();
    EXPECT_EQ(items.GetBrokenItems(items::PawnType::Mage, items::Category::Weapon, true).size(), 2u);
    EXPECT_EQ(items.GetBrokenItems(items::PawnType::Mage, items::Category::Chest, true).size(), 1u);
    visitor.press("Chest");
    claim();
    EXPECT_EQ(won(), 5);
}

}
}
