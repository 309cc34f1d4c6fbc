/*
 * Plays the forge through its own buttons against a running server and checks what becomes of
 * sockets, gems and traded items. Smith opens the forge and prepares an item straight through the
 * store, so that only the step under test goes through the page; Trader goes one page further. The
 * rows of works feed two tests, one that spoils the server's function and one that counts the
 * outcome. Where a fault is tried, the order is the same: prepare, spoil, press, expectTruth().
 */
#include "game/Kit/BackButton.h"
#include "game/Kit/Items/AddItemsController.h"
#include "game/UI/Forge/ForgeGems.h"
#include "game/UI/Forge/ForgeItem.h"
#include "game/UI/Forge/TradeUp.h"
#include "tests/online/Owner.h"
#include "tests/online/Table.h"

namespace tindlewick::online {
namespace {

using items::Item;

struct Smith : Owner {
    explicit Smith(server::RunningServer& server) : Owner(server) { open(ui::MainMenuFunction::Forge); }

    std::vector<std::optional<Item>> socketsOf(const Item& item) { return store().GetSocketedGems(item); }
    std::optional<Item> gemFor(const Item& item) {
        // Only the rarity has to match. A type of which there is no gem is passed over, and the
        // first gem found ends the search; an empty result means that no type of this rarity has
        // one.
        for (auto& type : store().GetItemTypesByNFTTypes(items::ItemSubsystem::GemTypes()))
            if (type.rarity == item.itemType.rarity)
                for (auto& gem : store().GetNFTItemsByIdentifier(type.identifier, false, false))
                    return store().NFTToItem(gem);
        return {};
    }
    /// Something without sockets that there are gems for lies on the anvil, with as many of them open and filled.
    Item choose(int sockets, int gems) {
        Entered here(&game.application);
        // When a test calls this again, the details of the last item may still be open. They are
        // closed first, so that the empty slot can be pressed.
        if (find<forge::ForgeSelectedEquipmentDetailsController>()) press("Close");
        press("EmptySlot");
        auto* list = all<items::ItemSelectionController>().front()->findBelow<items::ItemGridController>();
        // A copy, so that the filter below leaves the list's own entries alone; the index for
        // scrolling is sought in those.
        auto entries = list->entries();
        std::erase_if(entries, [&](auto& view) { return !socketsOf(view->item).empty() || !gemFor(view->item); });
        if (entries.empty()) throw std::runtime_error("there is nothing to work on");
        // Of what is left, the item whose rarity has the most dust at hand is taken, and the first
        // one among equals. It is copied, because it is used and returned after the list has been
        // closed.
        const Item item = (*std::ranges::max_element(entries, {}, [&](auto& view) {
                              return store().GetAvailableDust(view->item.itemType.rarity);
                          }))->item;
        // A finished call isn't enough: the item may still be pending in the store. Each unlocking
        // and each gem waits for that to end before the next begins.
        auto settle = [&] { game.await([&] { return !store().ItemIsPending(item.nftItem.id); }); };
        // Sockets come before gems, which need an open one. With 1 and 1 this unlocks, settles,
        // sets a gem and settles again.
        for (; sockets > 0; --sockets) game.run([&] { return store().UnlockSocket(item.nftItem.id); }), settle();
        for (; gems > 0; --gems)
            game.run([&] { return store().SocketGem(item.nftItem.id, gemFor(item)->nftItem.id); }), settle();
        wait(12);    // what this achieves is told above the list
        // The place is looked up by id in the whole list, since ScrollToIndex counts there and not
        // in the filtered copy.
        auto place = std::ranges::find(list->entries(), item.nftItem.id,
                                       [](auto& view) -> auto& { return view->item.nftItem.id; });
        game.run([&] { return list->ScrollToIndex(int(place - list->entries().begin()), 0.1f, Ease::Linear); });
        press(*cardOf([&](auto& view) { return view.item.nftItem.id == item.nftItem.id; }));
        press(*all<items::ItemSelectionController>().front()->findBelow<BackButton>()->find<Selectable>());
        wait(1);
        return item;
    }
};

// One thing to do at the anvil: the state choose() has to bring about, the buttons to press and
// the counts to find afterwards.
struct Work {
    const char *name, *function;    ///< the server's, which goes wrong
    // Never more gems than sockets, as choose() puts each gem into a socket that it has opened
    // itself.
    int sockets, gems;              ///< before
    // A plain function pointer, so the lambdas in the table can't capture anything and reach the
    // game through their argument alone.
    void (*act)(Smith&);
    int socketsAfter, gemsAfter;
};

const Work works[] = {
    {"OpenSocket", "CreateSocket", 0, 0, [](Smith& ann) { ann.press("Unlock"), ann.press("Confirm"); }, 1, 0},
    {"SetGem", "SocketGem", 1, 0,
     [](Smith& ann) {
         ann.press("Select");
         ann.press(*ann.cardOf([](auto& view) { return view.isGroup; }));
         ann.press("Choose");
         ann.press("SetGems");
         ann.press("Confirm");
     },
     1, 1},
    {"SetBothGems", "SocketAll", 2, 0,
     [](Smith& ann) {
         // Both gems are picked before "SetGems" is pressed once, so that they go to the server
         // together; the row above does the same with one gem.
         for (int gem = 0; gem < 2; ++gem) {
             ann.press("Select");
             ann.press(*ann.cardOf([](auto& view) { return view.isGroup; }));
             ann.press("Choose"), ann.wait(1);
         }
         ann.press("SetGems");
         ann.press("Confirm");
     },
     2, 2},
    {"TakeOut", "UnsocketGem", 1, 1, [](Smith& ann) { ann.press("First"), ann.press("TakeOut"), ann.press("Confirm"); },
     1, 0},
};

struct Forge : testing::TestWithParam<Work> {
    // Declared before the player, who needs a running server to sign in. Members go in reverse
    // order, so the player leaves before the server stops.
    server::RunningServer server{Table::settings(1)};
    Smith ann{server};
};

TEST_P(Forge, KeepsToTheServersWordWhateverGoesWrong) {
    auto& work = GetParam();
    // Lets the server's clock go on while an answer is owed, half a second for every 500 polls.
    // The three seconds that spoil() asks for are thus reached after six such pushes.
    ann.game.isServerLate = true;
    // "twice" has to stay last: the other faults hit one call, but this one lasts from then on and
    // would mix with whatever came after it.
    for (auto* fault : {"fail", "delay", "drop-after", "cut", "twice"}) {
        SCOPED_TRACE(fault);
        ann.choose(work.sockets, work.gems);
        // Only after choose(), which calls the server as well and could use up a fault meant for
        // the next call of the function.
        ann.game.spoil(work.function, fault);
        work.act(ann);
        // The row's counts aren't checked here, because it depends on the fault whether the change
        // has taken place.
        ann.expectTruth();
    }
}

TEST_P(Forge, ChangesTheSocketsOfAnItem) {
    auto& work = GetParam();
    const auto item = ann.choose(work.sockets, work.gems);
    work.act(ann);
    ann.expectTruth();
    // There is one entry for each open socket, empty or not. The size therefore counts sockets and
    // has_value() counts gems: after "TakeOut" one empty entry is left, which gives 1 and 0.
    auto sockets = ann.socketsOf(item);
    EXPECT_EQ(std::ssize(sockets), work.socketsAfter);
    EXPECT_EQ(std::ranges::count_if(sockets, [](auto& gem) { return gem.has_value(); }), work.gemsAfter);
    EXPECT_THAT(ann.game.complaints, testing::IsEmpty());
}
// The row's name becomes the end of the test's name, so it must be unique and consist of letters
// and digits.
INSTANTIATE_TEST_SUITE_P(Works, Forge, testing::ValuesIn(works),
                         [](auto& info) { return std::string(info.param.name); });

TEST(ForgeAnvil, TakesWhatIsTappedAndSaysWhyThereIsNothing) {
    server::RunningServer server(Table::settings(1));
    Smith ann(server);
    {
        // The block ends before the newcomer's application is entered, so that the two don't
        // overlap.
        Entered here(&ann.game.application);
        ann.press(*ann.cardOf([&](auto& view) { return ann.socketsOf(view.item).empty(); }));
        ann.press("Unlock");    // beside the list, which is still open
        // "Confirm" isn't pressed, so the popup is all that is tested here.
        EXPECT_TRUE(ann.openPopup());
    }
    Visitor newcomer(server, "fresh", "device-of-ben");
    newcomer.open(ui::MainMenuFunction::Forge);
    newcomer.wait(1);
    Entered here(&newcomer.game.application);
    EXPECT_TRUE(std::ranges::any_of(newcomer.all<Text>(),
                                    [](auto* text) { return text->text().starts_with("Nothing to forge yet."); }));
}

/// New ones out of dust, and better ones out of three; whatever goes wrong.
TEST(ForgeGems, AreMadeAndMerged) {
    server::RunningServer server(Table::settings(1));
    Smith ann(server);
    Entered here(&ann.game.application);
    const auto type = *ann.store().GetItemTypeByIdentifier({items::NftType::GemQualityUncommon, items::Level::One});
    ann.press("ForgeGems");
    ann.game.isServerLate = true;
    // Which row of the page, which function of the server, and by how much the number of ids
    // changes: minting adds 1, merging takes 3 and gives 1, which makes -2.
    const std::tuple<std::size_t, const char*, int> ways[] = {{0, "MintGem", 1}, {1, "MergeGems", -2}};
    for (auto& [row, function, change] : ways)
        for (std::string fault : {"", "fail", "delay", "drop-after", "cut", "twice"}) {
            SCOPED_TRACE(function + fault);
            // Merging uses gems up, so each round makes new ones. This happens before the count,
            // or they would show up in the change.
            if (row) ann.game.run([&] { return ann.store().CreateGem(type, 3); }), ann.wait(8);
            const auto before = std::ssize(ann.ids());
            if (!fault.empty()) ann.game.spoil(function, fault);
            auto* button = ann.all<forge::ForgeGemLevel>().at(row)->findBelow<loading::Loadable>()->find<Selectable>();
            // The button may not be ready yet after the round before, and is pressed only once it
            // can be.
            ann.game.await([&] { return ann.canPress(*button); });
            ann.press(*button);
            ann.press("Confirm");
            ann.expectTruth();
            if (fault.empty()) EXPECT_EQ(std::ssize(ann.ids()) - before, change);
            for (auto* received : ann.all<items::AddItemsController>()) received->Close();
            ann.wait(1);
        }
}

TEST(ForgeGems, AreCoveredByTheListOfDustOnlyUntilTheNextTap) {
    server::RunningServer server(Table::settings(1));
    Smith ann(server);
    Entered here(&ann.game.application);
    ann.press("ForgeGems");
    auto isOpen = [&] {
        // There may be other lists of dust on the page; only the one directly below "Kinds" is
        // meant.
        return std::ranges::any_of(ann.all<items::DustController>(),
                                   [](auto* dust) { return dust->object().parent()->name() == "Kinds"; });
    };
    // The button that opens the list closes it as well, and so does going on. Each round has to
    // leave it closed, or the first press of the next would close it.
    for (auto* tap : {"Dust", "Next"}) {
        ann.press("Dust");
        EXPECT_TRUE(isOpen());
        ann.press(tap);
        EXPECT_FALSE(isOpen()) << tap;
    }
}

// ---- trading up --------------------------------------------------------------------------------------------------
struct Trader : Smith {
    explicit Trader(server::RunningServer& server) : Smith(server) { press("TradeUp"); }

    items::ItemGridController& list() {
        return *find<forge::TradeUpController>()->object().findBelow<items::ItemGridController>();
    }
    std::vector<Item> chosen() {
        std::vector<Item> items;
        for (auto* slot : all<items::EquipmentSlotController>())
            if (!slot->IsEmpty()) items.push_back(slot->ItemController().itemView()->item);
        return items;
    }
    // The id has to be in the list. The state is compared too, so that another card of the same
    // item in a different state isn't pressed.
    void tap(const std::string& id) {
        auto& entries = list().entries();
        auto place = std::ranges::find(entries, id, [](auto& view) -> auto& { return view->item.nftItem.id; });
        game.run([&] { return list().ScrollToIndex(int(place - entries.begin()), 0.05f, Ease::Linear); });
        press(*cardOf(
            [&](auto& view) { return view.item.nftItem.id == id && view.equipState == place->get()->equipState; }));
    }
    /// All of the level of which there are most, without what somebody wears and what has gems in it.
    std::vector<std::string> tradable() {
        std::map<items::Level, std::vector<std::string>> levels;
        for (auto& view : list().entries())
            if (view->equipState == items::EquipState::NotEquipped && !store().HasSocketedGems(view->item.nftItem.id))
                levels[view->item.itemType.identifier.level].push_back(view->item.nftItem.id);
        // A trade takes a single level, hence the largest group. With 14 of one level and 9 of
        // another, the 14 ids are returned.
        return std::ranges::max_element(levels, {}, [](auto& level) { return level.second.size(); })->second;
    }
};

TEST(TradeUp, MakesOneOutOfTwelveWhateverGoesWrong) {
    server::RunningServer server(Table::settings(1));
    Trader ann(server);
    Entered here(&ann.game.application);
    ann.game.isServerLate = true;
    for (std::string fault : {"", "fail", "delay", "drop-after", "cut", "twice"}) {
        SCOPED_TRACE(fault);
        // Leaving the page and coming back begins every round with a fresh choice.
        ann.press("ForgeGems");
        ann.press("TradeUp");
        auto things = ann.tradable();
        ASSERT_GE(things.size(), 12u);
        for (auto& id : things)    // what has just come may still be on its way
            if (ann.chosen().size() < 12) ann.tap(id);
        ASSERT_EQ(ann.chosen().size(), 12u);
        // From here on these are the items that really lie in the slots, not all that were tried.
        things.clear();
        for (auto& item : ann.chosen()) things.push_back(item.nftItem.id);
        const auto before = std::ssize(ann.ids());
        if (!fault.empty()) ann.game.spoil("TradeUpExecute", fault);
        ann.press("Trade");
        ann.press("Confirm");
        ann.wait(1);
        // After "fail" the items stay, and waiting for them to go would end in an exception. After
        // all other faults the trade is expected to go through.
        ann.game.await([&] {    // none of them is offered any more
            return fault == "fail"
                   || std::ranges::none_of(things, [&](auto& id) { return bool(ann.store().GetItemByNFTId(id)); });
        });
        ann.expectTruth();
        const auto change = std::ssize(ann.ids()) - before;
        // Twelve go and one comes: 1 - 12 = -11.
        if (fault.empty()) EXPECT_EQ(change, -11);
        if (fault == "fail") EXPECT_EQ(change, 0);
        if (change && fault != "drop-after" && fault != "cut") ann.press("Back");
    }
}

TEST(TradeUp, TakesNothingByAccident) {
    server::RunningServer server(Table::settings(1));
    Trader ann(server);
    Entered here(&ann.game.application);
    auto first = [&](auto is) {
        auto& all = ann.list().entries();
        auto found = std::ranges::find_if(all, [&](auto& view) { return is(*view); });
        // A throw may stand in for one side of the conditional, so the lambda still returns an
        // Item, by value.
        return found == all.end() ? throw std::runtime_error("there is no such thing") : (*found)->item;
    };
    auto hasGems = [&](auto& view) { return ann.store().HasSocketedGems(view.item.nftItem.id); };
    ann.tap(first(hasGems).nftItem.id);
    EXPECT_TRUE(ann.chosen().empty()) << "its gems would be lost";

    // It must be without gems, or the refusal below could have the other reason.
    const auto worn =
        first([&](auto& view) { return view.equipState == items::EquipState::Equipped && !hasGems(view); });
    ann.tap(worn.nftItem.id);
    EXPECT_TRUE(ann.chosen().empty()) << "somebody wears it";
    // The first tap only warned; the second one on the same item takes it.
    ann.tap(worn.nftItem.id);
    ASSERT_EQ(ann.chosen().size(), 1u);

    ann.tap(first([&](auto& view) {
                return view.item.itemType.identifier.level != worn.itemType.identifier.level && !hasGems(view);
            }).nftItem.id);
    EXPECT_EQ(ann.chosen().size(), 1u) << "its level is another";
    // What is already chosen is given back by a single tap.
    ann.tap(worn.nftItem.id);
    EXPECT_TRUE(ann.chosen().empty());
}

}
}
