/*
 * Plays the inventory screens against a server that each test starts for itself, by pressing cards
 * and buttons and then looking at what has become of the things. Keeper picks pieces that nothing
 * else lays claim to and brings them onto the screen, and the table of deeds strings these steps
 * together into whole actions. One fixture puts each deed through a series of faults, and once
 * more undisturbed, where the number of things is compared too. The tests after it set up armies
 * or the commander through the game's subsystems first, and then check how the screens treat what
 * is worn.
 */
#include "game/UI/Inventory/DustItems.h"
#include "game/UI/Inventory/EquipmentDetails.h"
#include "game/UI/Inventory/EquipmentTab.h"
#include "game/UI/Inventory/MultiMerge.h"
#include "game/UI/Inventory/SellItem.h"
#include "tests/online/Owner.h"
#include "tests/online/Table.h"

namespace tindlewick::online {
namespace {

using namespace inventory;
using items::ItemTypeIdentifier, items::NFTItem;

/// Somebody whose inventory is open. What he does to his things may be refused, come late or be cut off.
struct Keeper : Owner {
    explicit Keeper(server::RunningServer& server) : Owner(server) { open(ui::MainMenuFunction::Inventory); }

    // Asked anew at each use and never remembered, since what is worn, socketed or pending changes
    // while a deed runs. A thing that isn't an NFT is refused before its id is looked up anywhere.
    bool isFree(const NFTItem& thing) {
        return !thing.nonNft && !game.single<Wardrobe>().Worn().contains(thing.id) && !store().HasSocketedGems(thing.id)
               && !store().ItemIsPending(thing.id);
    }
    /// The kind and level of equipment of which there are the most free pieces.
    ItemTypeIdentifier richest(items::Level highest = items::Level::Four) {
        // Starts at zero pieces and a default identifier, which is what comes back when no kind
        // has a free piece. On a tie std::max keeps its first argument, so of the counts 2, 5 and
        // 5 the earlier 5 wins.
        std::pair<std::ptrdiff_t, ItemTypeIdentifier> most;
        // Categories are compared by their order in the enum, so those after Feet are left out,
        // and so are levels above the highest that is asked for.
        for (auto& type : store().GetItemTypes()) {
            if (type.category > items::Category::Feet || type.identifier.level > highest) continue;
            auto things = store().GetNFTItemsByIdentifier(type.identifier, false, false);
            most = std::max(
                most, {std::ranges::count_if(things, [&](auto& thing) { return isFree(thing); }), type.identifier},
                [](auto& a, auto& b) { return a.first < b.first; });
        }
        return most.second;
    }
    void showPieces(ItemTypeIdentifier identifier, std::string_view tab) {
        Entered here(&game.application);
        auto* tiles = find<InventoryEquipmentController>()->findBelow<items::ItemGridController>();
        // Compares the type without the level, because the tile of a type may stand for another
        // level than the wanted one. The level is chosen at the end, by its tab.
        auto isWanted = [&](auto& view) {
            return view.itemCount > 0 && view.item.itemType.identifier.type == identifier.type;
        };
        // The tile's distance from the first entry is the index to scroll to. The scroll is run to
        // its end before its card is looked for.
        auto place = std::ranges::find_if(tiles->entries(), [&](auto& view) { return isWanted(*view); });
        game.run([&] { return tiles->ScrollToIndex(int(place - tiles->entries().begin()), 0.1f, Ease::Linear); });
        press(*cardOf(isWanted));
        wait(0.6);
        press(tab);
        if (find<InventoryLevelTabController>()) press(nameOf(identifier.level));    // where there are several
    }
    void lookAtWorst(ItemTypeIdentifier identifier) {    // nobody gains by it
        Entered here(&game.application);
        auto* pieces = find<InventoryEquipmentDetailsController>()->findBelow<items::ItemGridController>(false);
        const items::ItemView* worst = nullptr;
        int place = 0;
        // Each match replaces the one before, so the last free piece in the order of the grid is
        // taken: of free pieces at 0, 3 and 7 it is the one at 7. The kind must have been shown
        // before and have a free piece, which is why callers pass what richest gave them.
        for (int i = 0; i < pieces->Count(); ++i)
            if (auto& view = pieces->entries()[std::size_t(i)];
                view->item.itemType.identifier == identifier && isFree(view->item.nftItem))
                worst = view.get(), place = i;
        game.run([&] { return pieces->ScrollToIndex(place, 0.1f, Ease::Linear); });
        // A piece that is selected already is left alone, since a further press does more than
        // look: the tests of the wardrobe take things off that way.
        if (!worst->selected) press(*cardOf([&](auto& view) { return &view == worst; }));
    }
    void mark(int pieces) {
        Entered here(&game.application);
        // The search begins afresh in each round. A card that was just marked is checked and so
        // drops out, which makes every round mark a different piece.
        for (; pieces > 0; --pieces)
            press(*cardOf([&](auto& view) { return view.checkable && !view.checked && isFree(view.item.nftItem); }));
    }
};

struct Deed {
    const char *name, *function;    ///< the server's, which goes wrong
    // A plain function pointer, so the lambdas in the table can capture nothing and get all they
    // need from the Keeper.
    void (*act)(Keeper&);
    int change;    ///< of the number of things, where all goes well; 0: it depends
};

const Deed deeds[] = {
    {"Merge", "Merge",
     [](Keeper& ann) {
         // Kept for both calls, so that the piece that is looked at is of the kind whose pieces
         // are shown.
         const auto kind = ann.richest();
         ann.showPieces(kind, "Overview");
         ann.lookAtWorst(kind);
         ann.press("MergeIt");
         ann.mark(2);    // the one that was looked at is marked already
         // Three pieces go in, the one looked at and the two marked, and one comes out: 1 - 3
         // gives the change of -2.
         ann.press("MergeItems");
         ann.press("Confirm");
     },
     -2},
    {"MergeAll", "MultiMerge",
     [](Keeper& ann) {
         ann.showPieces(ann.richest(), "Merge");
         ann.press("MergeAll");
         ann.press("Confirm");
     },
     0},
    {"Dust", "DustItems",
     [](Keeper& ann) {
         ann.showPieces(ann.richest(), "Destroy");
         // Nothing is marked beforehand here, so these two are all that goes, and the change is
         // -2.
         ann.mark(2);
         ann.press("DestroyItems");
         ann.press("Confirm");
     },
     -2},
    {"DustAll", "DustItems",
     [](Keeper& ann) {
         ann.press("DustWeak");
         // All and then None leaves nothing marked, so exactly the two that are marked by hand are
         // destroyed.
         ann.press("All");
         ann.press("None");
         ann.mark(2);
         // This way asks for two confirmations, where destroying pieces of one kind asks for one.
         ann.press("Confirm");
         ann.press("Confirm");
     },
     -2},
    {"Sell", "CreateOfferUser",
     [](Keeper& ann) {
         ann.showPieces(ann.richest(), "Sell");
         Entered here(&ann.game.application);
         // isFree alone would let an empty id through, so the length of the id is asked for as
         // well.
         ann.press(
             *ann.cardOf([&](auto& view) { return view.item.nftItem.id.size() > 1 && ann.isFree(view.item.nftItem); }));
         ann.press("SellItem");
         // The amount is entered only once the popup says that it is open, and is set as a whole
         // rather than typed.
         ann.game.await([&] { return ann.find<InventorySellItemController>()->find<popups::Popup>()->isOpen(); });
         ann.find<InventorySellItemController>()->findBelow<InputField>()->setText("12345");
         ann.press("Confirm");
     },
     -1},
};

struct Inventory : testing::TestWithParam<Deed> {
    // Must stay above ann, who is built with it and has to be destroyed before it.
    server::RunningServer server{Table::settings(1)};
    Keeper ann{server};
};

TEST_P(Inventory, KeepsToTheServersWordWhateverGoesWrong) {
    auto& deed = GetParam();
    ann.game.isServerLate = true;
    // All five faults strike the same inventory in turn, so each deed begins with what the last
    // one left behind. That is why the deeds ask for the richest kind anew each time.
    for (auto* fault : {"fail", "delay", "drop-after", "cut", "twice"}) {
        SCOPED_TRACE(fault);
        ann.game.spoil(deed.function, fault);
        deed.act(ann);
        // No number is checked here, since a fault may leave the deed done or undone.
        ann.expectTruth();
    }
}

TEST_P(Inventory, DoesWhatItsPlayerWants) {
    // Signed sizes, so that the difference can be negative.
    const auto before = std::ssize(ann.ids());
    GetParam().act(ann);
    ann.expectTruth();
    const auto change = std::ssize(ann.ids()) - before;
    // Without a fixed number, it is enough that at least one thing is gone.
    if (GetParam().change) EXPECT_EQ(change, GetParam().change);
    else EXPECT_LT(change, 0);
    EXPECT_THAT(ann.game.complaints, testing::IsEmpty());
}
INSTANTIATE_TEST_SUITE_P(Things, Inventory, testing::ValuesIn(deeds),
                         [](auto& info) { return std::string(info.param.name); });

/// What is worn in an army that isn't shown can't be lost by accident, and two presses take it off there.
TEST(Wardrobe, ThingsOfEveryArmyAreWornUntilTheyAreTakenOff) {
    server::RunningServer server(Table::settings(1));
    Keeper ann(server);
    Entered here(&ann.game.application);
    auto& armies = ann.game.single<armory::ArmorySubsystem>();
    const auto kind = ann.richest();
    auto things = ann.store().GetNFTItemsByIdentifier(kind, false, false);
    // A copy, taken while the thing is still free; its id is what finds it again once it is worn.
    const auto thing = *std::ranges::find_if(things, [&](auto& thing) { return ann.isFree(thing); });
    const auto type = *ann.store().GetItemTypeByIdentifier(kind);
    armies.SetMode(wire::ArmoryType::BattleTowerDefense);
    // Also a copy, so the new equipment counts for nothing until Change is given the pawn. The
    // pawn has to be of the type that the item is for.
    auto pawn = *armies.First([&](auto& pawn) { return int(pawn.type) == int(type.pawnType); }, armies.GetMode());
    pawn.equipment.set(type.category, thing.id);
    ann.game.run([&] { return armies.Change(pawn, false); });
    // Back to the other mode before the panel opens, so that the wearer isn't in the army that is
    // shown.
    armies.SetMode(wire::ArmoryType::Ranked);

    ann.showPieces(kind, "Destroy");
    // Looked up at every use rather than kept, because the views may be replaced when the
    // equipment changes.
    auto cardOfIt = [&]() -> items::ItemView& {
        return *ann.find<InventoryEquipmentDetailsController>()
                    ->findBelow<items::ItemGridController>(false)
                    ->GetItemViewControllerByNFTId(thing.id)
                    ->itemView;
    };
    EXPECT_FALSE(cardOfIt().checkable);
    // The state is checked before each press, so the thing must still be worn after the first and
    // come off only with the second.
    for (int press = 0; press < 2; ++press) {
        EXPECT_NE(cardOfIt().equipState, items::EquipState::NotEquipped);
        cardOfIt().FireItemClicked();
        ann.wait(2);
    }
    EXPECT_EQ(cardOfIt().equipState, items::EquipState::NotEquipped);
    EXPECT_TRUE(cardOfIt().checkable);
    EXPECT_TRUE(ann.isFree(thing));
}

TEST(Wardrobe, WhatIsLookedAtIsPutOnByWhoGainsFromIt) {
    server::RunningServer server(Table::settings(1));
    Keeper ann(server);
    Entered here(&ann.game.application);
    auto& armies = ann.game.single<armory::ArmorySubsystem>();
    auto weaponOf = [](const wire::ArmoryPawn& pawn) {
        auto* worn = pawn.equipment.find(items::Category::Weapon);
        return worn ? *worn : std::string();
    };
    const auto weapon = weaponOf(
        *armies.First([&](auto& pawn) { return pawn.isCore && !weaponOf(pawn).empty(); }, wire::ArmoryType::Ranked));
    // Any pawn of the ranked army will do, not just the one it was taken from, because the game
    // chooses who puts it on.
    auto isWorn = [&] {
        return armies.First([&](auto& pawn) { return weaponOf(pawn) == weapon; }, wire::ArmoryType::Ranked) != nullptr;
    };
    ann.game.run([&] { return ann.game.single<Wardrobe>().TakeOff(weapon); });
    // If it were still worn, the last check would hold without anything having been put on.
    ASSERT_FALSE(isWorn());

    ann.showPieces(ann.store().GetItemByNFTId(weapon, true)->itemType.identifier, "Overview");
    auto isIt = [&](auto& view) { return view.item.nftItem.id == weapon; };
    // A controller may have no view, so that is asked before the view is read.
    const bool isShown = std::ranges::any_of(ann.all<items::ItemController>(), [&](auto* one) {
        return one->itemView() && isIt(*one->itemView()) && one->itemView()->selected;
    });
    if (!isShown) ann.press(*ann.cardOf(isIt));    // one alone is, and has no card
    ann.press("Equip");
    ann.wait(2);
    EXPECT_TRUE(isWorn());
}

TEST(InventoryPanel, OpensAtThePieceThatItsTileTellsOf) {
    server::RunningServer server(Table::settings(1));
    Keeper ann(server);
    Entered here(&ann.game.application);
    // A copy of the list, because the walk goes on while panels open over the grid.
    const auto kinds = ann.find<InventoryEquipmentController>()->findBelow<items::ItemGridController>()->entries();
    int several = 0;
    for (auto& kind : kinds) {
        if (!kind->itemCount) continue;
        kind->FireItemClicked();
        ann.wait(0.6);
        auto* panel = ann.find<InventoryEquipmentDetailsController>();
        auto* pieces = panel->findBelow<items::ItemGridController>(false);
        if (!pieces) continue;    // it has one alone
        const auto tabs = panel->findBelow<InventoryLevelTabController>()->object().findAllBelow<Toggle>(true);
        EXPECT_EQ(std::ranges::count_if(tabs, &Toggle::isOn), 1) << "of the levels, hidden as they are";
        ++several;
        const auto equal = std::ranges::count_if(pieces->entries(), [&](auto& piece) {
            return !piece->wearer && piece->item.itemType.identifier == kind->item.itemType.identifier;
        });
        // A tile may tell of one even if all are worn: with no unworn piece the limit is max(1, 0)
        // = 1, with four it is 4.
        EXPECT_LE(kind->itemCount, std::max<std::ptrdiff_t>(1, equal)) << "of those that are worn, none can be spared";
        const auto shown = std::ranges::find_if(pieces->entries(), [](auto& piece) { return piece->selected; });
        ASSERT_NE(shown, pieces->entries().end());
        EXPECT_EQ((*shown)->item.nftItem.id, kind->item.nftItem.id);
    }
    // Keeps the test from passing because nearly every tile was skipped: at least four kinds must
    // have reached the checks.
    EXPECT_GT(several, 3);
}

/// The commander's companion can't be sold from his side.
TEST(Wardrobe, TheCommandersCompanionGoesHomeBeforeItIsSold) {
    server::RunningServer server(Table::settings(1));
    Keeper ann(server);
    Entered here(&ann.game.application);
    auto& profile = ann.game.single<profile::ProfileSubsystem>();
    // Every companion found replaces the one before, and any will do. The player must own at least
    // one, since it is read without asking.
    std::optional<NFTItem> pet;
    for (auto& type : ann.store().GetItemTypesByNFTTypes(items::ItemSubsystem::PetTypes()))
        for (auto& owned : ann.store().GetNFTItemsByIdentifier(type.identifier, false, false)) pet = owned;
    ann.game.run([&] { return profile.SetCommander(profile.profile().commanderType, pet->id); });

    ann.press("Companions");
    ann.press(*ann.cardOf([&](auto& view) { return view.item.itemType.identifier == pet->identifier; }));
    auto press = [&] {
        ann.press(*ann.cardOf([&](auto& view) { return view.item.nftItem.id == pet->id; }));
        ann.wait(2);
    };
    auto canBeSold = [&] { return ann.find<InventorySellContentController>()->findBelow<Button>()->interactable(); };
    press(), press();
    // After two presses the profile names no companion any more, yet the sale stays closed. Only
    // the third press of the same card opens it.
    EXPECT_FALSE(canBeSold());
    EXPECT_EQ(profile.profile().commanderPetItemId, "");
    press();
    EXPECT_TRUE(canBeSold());
}

}
}
