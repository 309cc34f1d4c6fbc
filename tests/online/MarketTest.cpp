/*
 * Drives the marketplace through its user interface against a server running inside the test, and
 * checks that the client's offers agree with the server's. Trader opens the marketplace, finds
 * cards and presses buttons; its expectTruth() compares the ids of the offers in the store with
 * those the server reports as open. The trades in the table run once with a server function
 * spoiled in five ways, and once undisturbed, with the change in owned things counted. Two further
 * tests look at the list itself: what it shows as an offer comes and goes, and whom a recommended
 * purchase fits.
 */
#include "game/Kit/Items/MarketplaceItemController.h"
#include "game/UI/Marketplace/MarketplaceController.h"
#include "game/UI/Marketplace/MarketplaceDetails.h"
#include "tests/online/Owner.h"
#include "tests/online/Table.h"

namespace tindlewick::online {
namespace {

using namespace marketplace;
using items::ItemTypeIdentifier, items::Offer;

struct Trader : Owner {
    explicit Trader(server::RunningServer& server) : Owner(server) { open(ui::MainMenuFunction::Marketplace); }

    std::vector<Offer> offers() {
        std::vector<Offer> offers;
        for (auto& type : store().GetItemTypes())
            std::ranges::copy(store().GetOffersByIdentifier(type.identifier, true), std::back_inserter(offers));
        return offers;
    }
    /// The kind of equipment that is offered most often.
    ItemTypeIdentifier favourite() {
        // The count starts at 0 and has to be exceeded, so a kind without offers is never taken
        // and the first of equals wins: with 3, 5 and 5 offers it is the second kind.
        std::pair<std::size_t, ItemTypeIdentifier> most;
        for (auto& type : store().GetItemTypes())
            if (auto count = store().GetOffersByIdentifier(type.identifier, false).size();
                count > most.first && items::ItemSubsystem::TypeIsEquipment(type.identifier.type))
                most = {count, type.identifier};
        return most.second;
    }
    void showOffers(ItemTypeIdentifier kind) {
        Entered here(&game.application);
        auto* list = find<MarketplaceController>()->findBelow<items::ItemGridController>();
        auto isWanted = [&](auto& view) {
            return dynamic_cast<const items::OfferedKind*>(&view) && view.item.itemType.identifier == kind;
        };
        auto place = std::ranges::find_if(list->entries(), [&](auto& view) { return isWanted(*view); });
        // The distance from the beginning is the index to scroll to, so the kind must be in the
        // list. Its card is looked up after the scrolling has finished.
        game.run([&] { return list->ScrollToIndex(int(place - list->entries().begin()), 0.1f, Ease::Linear); });
        press(*cardOf(isWanted));
        wait(0.6);
    }
    void mark() {
        Entered here(&game.application);
        // Cards already checked are passed over, so a call adds one to the selection instead of
        // undoing it.
        auto* card = cardOf([](auto& view) { return view.checkable && !view.checked; });
        press(*card->object().child("Check")->find<Selectable>());
    }
    /// Something of his own of which there is no other, at a price that nobody pays.
    void offerSomething() {
        Entered here(&game.application);
        const auto before = store().GetOwnOffers().size();
        for (auto& type : store().GetItemTypes())
            for (auto& thing : store().GetNFTItemsByIdentifier(type.identifier, false, false)) {
                // Passes over what is no NFT, what has an offer of its type already, categories
                // that come after Feet, and things with socketed gems. That the type has no offer
                // yet is what lets FollowsWhatIsOffered expect exactly one new entry at exactly
                // this price.
                if (thing.nonNft || !store().GetOffersByIdentifier(type.identifier, true).empty()
                    || type.category > items::Category::Feet || store().HasSocketedGems(thing.id))
                    continue;
                game.run([&] {
                    // Multiplied from two factors because the price, 10 to the power of 24,
                    // doesn't fit into a 64-bit integer.
                    return store().CreateOffer(thing, BigInteger(1'000'000'000'000) * BigInteger(1'000'000'000'000));
                });
                // Leaves both loops after the first offer, once the store lists it. If nothing
                // qualifies, nothing is offered.
                return game.await([&] { return store().GetOwnOffers().size() > before; });
            }
    }

    void expectTruth() {
        Owner::expectTruth();
        Entered here(&game.application);
        auto idsOf = [](auto& offers) {
            std::set<std::int64_t> ids;
            for (auto& offer : offers) ids.insert(offer.id);
            return ids;
        };
        std::set<std::int64_t> truth, known;
        // Compares again, up to five times, while the two sets differ or the server's is empty. If
        // the server has 1, 2, 3 and the store 1, 2, another round fetches both anew, so a trade
        // made between the two readings is no failure.
        for (int tries = 0; tries < 5 && (truth.empty() || truth != known); ++tries) {    // others trade meanwhile
            auto market = game.run([&] { return game.communication->nakama().rpc().ReadAllOffer(100); });
            std::erase_if(market.offers, [](auto& offer) { return offer.status != wire::OfferStatus::Open; });
            truth = idsOf(market.offers);
            wait(0.2);
            auto held = offers();
            known = idsOf(held);
        }
        EXPECT_EQ(known, truth);
        for (auto id : known) EXPECT_FALSE(store().OfferIsPending(id)) << id;
    }
};

struct Trade {
    const char *name, *function;    ///< the server's, which goes wrong
    // A plain function pointer, so the lambdas in the table can't capture anything.
    void (*act)(Trader&);
    int change;    ///< of the number of things
};

const Trade trades[] = {
    {"Buy", "BuyOffer",
     [](Trader& ann) {
         ann.showOffers(ann.favourite());    // the cheapest one is marked already
         ann.mark();
         ann.press("BuyOffers");
         ann.press("Confirm");
     },
     2},
    {"BuyCheapest", "BuyOffer",
     [](Trader& ann) {
         ann.showOffers(ann.favourite());
         ann.press("BuyOffers");
         ann.press("Confirm");
     },
     1},
    {"Cancel", "CancelOffer",
     [](Trader& ann) {
         // Makes its own offer first to have one to take back, so the number of things ends where
         // it began.
         ann.offerSomething();
         ann.press("Offer");
         ann.press("Close");
         ann.press("Confirm");
         ann.press("Buy");
     },
     0},
};

struct Market : testing::TestWithParam<Trade> {
    server::RunningServer server{Table::settings(1)};
    Trader ann{server};
};

TEST_P(Market, KeepsToTheServersWordWhateverGoesWrong) {
    auto& trade = GetParam();
    ann.game.isServerLate = true;
    // The faults hit one and the same trader in turn, so a round starts from what the one before
    // left behind. Agreement with the server is checked, not whether the trade went through.
    for (auto* fault : {"fail", "delay", "drop-after", "cut", "twice"}) {
        SCOPED_TRACE(fault);
        ann.game.spoil(trade.function, fault);
        trade.act(ann);
        ann.expectTruth();
    }
}

TEST_P(Market, DoesWhatItsPlayerWants) {
    // Signed sizes, so that a loss would show as a negative difference.
    const auto before = std::ssize(ann.ids());
    GetParam().act(ann);
    ann.expectTruth();
    EXPECT_EQ(std::ssize(ann.ids()) - before, GetParam().change);
    EXPECT_THAT(ann.store().GetOwnOffers(), testing::IsEmpty());
    EXPECT_THAT(ann.game.complaints, testing::IsEmpty());
}
INSTANTIATE_TEST_SUITE_P(Trades, Market, testing::ValuesIn(trades),
                         [](auto& info) { return std::string(info.param.name); });

/// One card for each kind that can be had, with its lowest price, and none for what is gone.
TEST(MarketList, FollowsWhatIsOffered) {
    server::RunningServer server(Table::settings(1));
    Trader ann(server);
    Entered here(&ann.game.application);
    auto* list = ann.find<MarketplaceController>()->findBelow<items::ItemGridController>();
    auto shown = [&] {
        std::unordered_map<ItemTypeIdentifier, std::string> prices;
        // emplace() reports false for a kind that is there already, so a second card for it fails
        // here.
        for (auto& view : list->entries())
            EXPECT_TRUE(prices.emplace(view->item.itemType.identifier, view->price.text()).second);
        return prices;
    };
    const auto before = shown();
    ASSERT_FALSE(before.empty());
    ann.offerSomething();
    // A copy, as its id and price are still needed when the store's list is empty again.
    const auto own = ann.store().GetOwnOffers().at(0);
    auto with = before;
    with.emplace(own.nftItem.identifier, own.price.text());
    EXPECT_EQ(shown(), with);
    // Goes to the server past the store, so the client has to learn from the server that the offer
    // is gone.
    ann.game.run([&] { return ann.game.communication->nakama().rpc().CancelOffer(std::to_string(own.id)); });
    ann.game.await([&] { return ann.store().GetOwnOffers().empty(); });
    EXPECT_EQ(shown(), before);
}

TEST(MarketList, WhatItRecommendsMakesSomebodyStronger) {
    server::RunningServer server(Table::settings(1));
    Trader ann(server);
    Entered here(&ann.game.application);
    auto* list = ann.find<MarketplaceController>()->findBelow<items::ItemGridController>();
    auto better = std::ranges::find_if(
        list->entries(), [](auto& view) { return static_cast<const items::OfferedKind&>(*view).isBetter; });
    ASSERT_NE(better, list->entries().end());
    const auto before = ann.ids();
    ann.showOffers((*better)->item.itemType.identifier);
    ann.press("BuyOffers");
    ann.press("Confirm");
    ann.game.await([&] { return ann.ids().size() > before.size(); });
    auto now = ann.ids();
    // Takes away what was owned before: a, b, c less a, b leaves c, the thing just bought. Nothing
    // was marked by hand, so it must be exactly one.
    std::erase_if(now, [&](auto& id) { return std::ranges::count(before, id) > 0; });
    ASSERT_EQ(now.size(), 1u);
    // The id can be known before the store has finished with the item, so both are awaited before
    // it is looked up.
    ann.game.await([&] { return !ann.store().ItemIsPending(now[0]) && ann.store().GetItemByNFTId(now[0]); });
    EXPECT_FALSE(
        ann.game.single<armory::ArmorySubsystem>().FittingsOf({*ann.store().GetItemByNFTId(now[0], true)}).empty());
}

}
}
