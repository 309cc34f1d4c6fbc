/*
 * Opens chests the way a player would, by button presses and taps, while chosen server calls are
 * spoiled. `Opener` brings a game to the details of a chest, starts an opening and follows the
 * reveal, noting the ids of the cards in `seen`. The parameterised test does so for two chests
 * under one fault at a time and then holds `seen` against the item store. A second test leaves the
 * claim screen for the shop and comes back to the hub.
 */
#include "game/UI/Chests/ChestsTab.h"
#include "game/UI/Chests/ClaimChestScreen.h"
#include "game/UI/Chests/OpenChests.h"
#include "tests/online/Table.h"
#include "tests/online/Visitor.h"

namespace tindlewick::online {
namespace {

using namespace chests;

/// Somebody with a dozen chests, who opens them by pointer events.
struct Opener : Visitor {
    explicit Opener(server::RunningServer& server) : Visitor(server, "rich") {
        open(ui::MainMenuFunction::Inventory, {{"tab", "Chests"}});
        pressCard([](auto& view) { return view.itemCount > 0; });
        wait(0.6);
    }
    items::ItemSubsystem& store() { return game.single<items::ItemSubsystem>(); }

    template <class F> void pressCard(F is) {
        // The search runs anew until a card qualifies. The loop doesn't stop at the first hit, so
        // of several fitting cards the last one is pressed.
        Entered here(&game.application);
        Selectable* wanted = nullptr;
        game.await([&] {
            for (auto* card : all<items::ItemController>())
                if (card->itemView() && !card->itemView()->pending && is(*card->itemView())
                    && canPress(*card->find<Selectable>()))
                    wanted = card->find<Selectable>();
            return bool(wanted);
        });
        press(*wanted);
    }
    /// As the tab counts them: closed ones, those that open, and those that nobody has looked into yet.
    int counted() {
        int sum = 0;
        for (auto& tile : find<InventoryChestController>()->findBelow<items::ItemGridController>()->entries())
            sum += tile->itemCount;
        return sum;
    }
    std::size_t unseen() { return store().GetChestTransactions().finishedChestTransactions.size(); }

    void beginOpening(int chests) {
        pressCard([](auto& view) { return view.item.nftItem.amount > 0; });
        press("OpenChests");
        Entered here(&game.application);
        // The loop can lower the amount but not raise it, so `chests` must not exceed what the
        // slider starts with.
        for (auto* amount = find<InventoryOpenChestItemSliderController>(); amount->Amount() > chests;) press("Less");
        press("Confirm");
        game.await([&] { return !isBusy() && !openPopup(); });
    }

    void tap(vec2 share) {
        using enum InputEvent::Kind;
        for (auto kind : {PointerMove, PointerDown, PointerUp}) {
            // Shares become points on a screen of 2400 by 1080: {0.5, 0.6} is (1200, 648). The
            // step after each event lets the game meet move, press and release one by one.
            game.application.get<InputEvents>().add({.kind = kind, .position = share * vec2(2400, 1080)});
            game.step(0.02);
        }
    }
    /// Opens the chest that is on its stage and turns all cards; what was on them is in `seen`.
    void watch() {
        Entered here(&game.application);
        game.await([&] { return find<ClaimChestSequenceController>(); });
        auto& stage = *find<ClaimChestSequenceController>();
        game.await([&] { return stage.phase() == Phase::Opening; });
        tap({0.5f, 0.6f});
        game.await([&] { return stage.phase() == Phase::Turning; });
        // The ids are noted on reaching Turning, before the next taps move the stage on.
        for (auto& card : stage.Items()) seen.push_back(card->item().nftItem.id);
        tap({0.5f, 0.97f}), tap({0.5f, 0.97f});
        game.await([&] { return stage.phase() == Phase::Watching; });
    }
    std::vector<std::string> seen;
};

struct Chests : testing::TestWithParam<const char*> {
    // Declared first because `ann` is built from it; at the end `ann` goes first, while the server
    // still runs.
    server::RunningServer server{Table::settings(1)};
    Opener ann{server};
};

TEST_P(Chests, ShowEachThingOnceAndLeaveItInTheInventory) {
    Entered here(&ann.game.application);
    const std::string_view fault = GetParam();
    ann.game.isServerLate = true;
    auto strike = [&](const char* function) {
        if (!fault.empty()) ann.game.spoil(function, fault);
    };
    const int all = ann.counted();
    strike("OpenChest");
    ann.beginOpening(2);
    // A failed opening must leave nothing pending. It is then begun once more, so this run, too,
    // has two chests to show.
    if (fault == "fail") {
        EXPECT_TRUE(ann.store().GetChestTransactions().pendingChestTransactions.empty());
        ann.wait(6);    // the banner has gone
        ann.beginOpening(2);
    }
    // The tab's total is compared at each poll while the tab exists: a chest that is just being
    // opened must still be counted, so the sum stays at `all`.
    ann.game.await([&] {
        if (ann.find<InventoryChestController>()) EXPECT_EQ(ann.counted(), all);
        return ann.unseen() == 1;
    });
    ann.wait(3);
    EXPECT_TRUE(ann.find<ClaimChestController>()) << "an opened chest shows at once what is in it";
    strike("UpdatePendingChest");
    ann.watch();
    ann.press("OpenNext");
    ann.watch();
    ann.wait(8);
    EXPECT_EQ(ann.unseen(), 0u);
    ann.press("Back");
    ann.wait(1);
    EXPECT_FALSE(ann.isBusy());
    EXPECT_TRUE(ann.find<InventoryChestDetailsController>()) << "one is back where one came from";

    // Two rounds of `watch` bring ten ids together. The set drops repeats, so a size of 10 there
    // as well means that no id came twice.
    EXPECT_EQ(ann.seen.size(), 10u);
    EXPECT_EQ(std::set(ann.seen.begin(), ann.seen.end()).size(), 10u) << "something was shown twice";
    for (auto& id : ann.seen) {
        // The ASSERT leaves the test before a missing item is dereferenced. The two lookups after
        // it differ in their last argument alone, and equal sizes mean that it holds nothing back.
        auto thing = ann.store().GetItemByNFTId(id);
        ASSERT_TRUE(thing) << id;
        EXPECT_EQ(ann.store().GetNFTItemsByIdentifier(thing->itemType.identifier, false, true).size(),
                  ann.store().GetNFTItemsByIdentifier(thing->itemType.identifier, false, false).size())
            << "it is still hidden";
    }
    if (fault.empty()) EXPECT_THAT(ann.game.complaints, testing::IsEmpty());
}
INSTANTIATE_TEST_SUITE_P(Opened, Chests, testing::Values("", "fail", "delay", "drop-after", "cut", "twice"),
                         [](auto& info) {
                             // GoogleTest takes neither an empty name nor a hyphen, so the empty
                             // parameter becomes `calmly` and `drop-after` becomes `dropafter`.
                             std::string name = *info.param ? info.param : "calmly";
                             std::erase(name, '-');
                             return name;
                         });

TEST(ChestScreen, WhoHasNoneLeftGoesToTheShop) {
    server::RunningServer server(Table::settings(1));
    Visitor ann(server);
    Entered here(&ann.game.application);
    auto* spawner = ui::UIInstancer::Instance();
    // The flow isn't awaited, so the test is free to press a button while the screen is up.
    spawner->SpawnClaimChest().forget();
    ann.press("BuyChests");
    ann.game.await([&] { return spawner->GetCurrentMainMenuFunction() == ui::MainMenuFunction::Shop; });
    ann.wait(2);
    EXPECT_FALSE(ann.find<ClaimChestController>());
    ann.press("Back");
    ann.wait(1);
    EXPECT_EQ(spawner->GetCurrentMainMenuFunction(), ui::MainMenuFunction::None);
    ann.open(ui::MainMenuFunction::Inventory);    // the hub is whole again, and so is what it opens
    EXPECT_THAT(ann.game.complaints, testing::IsEmpty());
}

}
}
