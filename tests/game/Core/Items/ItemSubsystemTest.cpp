/*
 * Checks the item store from two sides. Some tests hand messages directly to the handlers in
 * server, with give() for received things and end() for the state of a transaction; others equip a
 * player in the simulated world and let real requests run. In both cases the store is then asked
 * what it shows, and updates counts how often it told its listeners. Messages stands in for the
 * screens and keeps the errors and rewards it is given.
 */
#include "game/Core/Items/ItemSubsystem.h"

#include "game/Core/Items/NotificationRewards.h"
#include "tests/game/Core/ServedClient.h"

#include <gtest/gtest.h>

namespace tindlewick::items {
namespace {

using wire::UpdateType;

struct Messages : player::PlayerMessages {
    std::vector<rewards::NotificationRewards> shown;
    int errors = 0;
    void ShowErrorMessage(std::exception_ptr) override { ++errors; }
    Promise<> ShowRewards(const rewards::NotificationRewards& rewards) override {
        shown.push_back(rewards);
        // Already resolved, so whoever waits for the rewards to be looked at goes on at once.
        return Promise<>::Resolved();
    }
};

struct ItemSubsystemTest : testing::Test {
    ServedClient client;
    Entered here{&client.application};
    std::shared_ptr<Messages> messages = std::make_shared<Messages>();
    ItemSubsystem& items = client.single<ItemSubsystem>();
    communication::Notifications& server = client.nakama().notifications();
    // Held as a member, so that the listener exists as long as the fixture does.
    Pin<Object> listener = Create<Object>();
    int updates = 0;

    ItemSubsystemTest() {
        client.application.set<player::PlayerMessages>(messages);
        client.single<config::ConfigSubsystem>().Setup();
        client.single<notifications::NotificationSubsystem>().Setup();
        items.Setup();
        items.OnItemsUpdated.add(listener.get(), [this] { ++updates; });
    }
    // The defaults give every thing the same type and level, so things that differ in id alone
    // fall under one identifier.
    static wire::NakamaItem thing(std::string id, NftType type = NftType::KnightWeaponRare1, Level level = Level::One) {
        return {.nft = std::move(id), .type = type, .level = level, .quality = 100};
    }
    void give(std::vector<wire::NakamaItem> things) {
        // All things go into one message, which is why a give() counts as one update however many
        // it brings.
        wire::ItemsNotification update;
        for (auto& one : things) update.items.push_back({UpdateType::Received, one});
        server.OnItemsUpdated(update);
    }
    void end(const std::string& transaction, wire::TransactionStatus status = wire::TransactionStatus::Finished) {
        server.OnTransactionUpdate({{.transactionId = transaction, .status = status}});
        // The step lets the client work off what the message has set going.
        client.step();
    }
};

TEST_F(ItemSubsystemTest, LoadsAllThatThePlayerHas) {
    client.world.change([&] {
        auto outfit = client.world.catalogue().players.rich;
        server::equip(client.world, client.userId, outfit);
    });
    EXPECT_FALSE(items.DataLoaded());
    client.run([&] { return items.LoadData(); });
    EXPECT_TRUE(items.DataLoaded());
    EXPECT_EQ(updates, 1) << "open screens show it";
    // Read from the server past the store, so that the store is compared with something it did not
    // supply.
    auto owned = client.read<wire::ReadAllItemResponse>(wire::RpcCode::ReadAllItem, R"({"limit":1000})").items;
    ASSERT_FALSE(owned.empty());
    for (auto& item : owned) EXPECT_TRUE(items.GetItemByNFTId(item.nft)) << item.nft;
    EXPECT_GT(items.GetAvailableDust(Rarity::Rare), 0);
    auto chests = client.read<wire::GetChestsResponse>(wire::RpcCode::GetChests).chests;
    ASSERT_FALSE(chests.empty());
    for (auto& chest : chests) {
        auto item = items.GetItemByNFTId(chest.token);
        ASSERT_TRUE(item);
        // Chests are stacks: one entry whose amount is the balance on the server.
        EXPECT_EQ(item->nftItem.amount, chest.balance.clamped());
        EXPECT_EQ(items.GetChestData(item->itemType.identifier.type)->collection, chest.collection);
    }

    // Logging out must empty things and dust alike, not just clear the loaded flag.
    client.single<events::EventHub>().FireUserLoggedOut();
    EXPECT_FALSE(items.DataLoaded());
    EXPECT_FALSE(items.GetItemByNFTId(owned[0].nft)) << "the next player sees nothing of it";
    EXPECT_EQ(items.GetAvailableDust(Rarity::Rare), 0);
}

TEST_F(ItemSubsystemTest, AThingIsInOnePlaceOnly) {
    auto sword = thing("sword"), ruby = thing("ruby", NftType::GemAttackRare),
         pearl = thing("pearl", NftType::GemQualityRare);
    give({sword, ruby, pearl, sword});
    EXPECT_EQ(items.GetNFTItemsByIdentifier({sword.type, sword.level}, false, false).size(), 1u) << "told twice";
    EXPECT_EQ(updates, 1);

    // Asks from within the update. The next message takes the sword away and gives it back, and a
    // listener must not be called in between, when the sword has no sockets.
    items.OnItemsUpdated.add(listener.get(), [&] { EXPECT_TRUE(items.HasSockets("sword") || updates > 3); });
    // The second list gives the sockets in order, an empty one and then the ruby; the third
    // describes the gems. The ruby leaves the loose things and is found in the sword alone.
    server.OnItemsUpdated({{{UpdateType::Lost, sword}, {UpdateType::Lost, ruby}, {UpdateType::Received, sword}},
                           {{"sword", {"", "ruby"}}},
                           {ruby}});
    auto item = *items.GetItemByNFTId("sword");
    auto gems = items.GetSocketedGems(item);
    ASSERT_EQ(gems.size(), 2u);
    EXPECT_FALSE(gems[0]);
    EXPECT_EQ(gems[1]->nftItem.id, "ruby");
    EXPECT_FALSE(items.GetItemByNFTId("ruby"));
    // WithQuality leaves the gems out, so the difference is what the ruby adds.
    EXPECT_GT(items.GetAttributeStack(item)->numbers().attack,
              items.GetAttributeStack(item)->WithQuality.numbers().attack);

    // The gem comes out again.
    server.OnItemLost({ruby, {}, {ruby}});
    // Two empty ids mean that the sockets remain and hold nothing.
    server.OnItemsUpdated({{{UpdateType::Lost, sword}, {UpdateType::Received, sword}, {UpdateType::Received, ruby}},
                           {{"sword", {"", ""}}}});
    EXPECT_TRUE(items.GetItemByNFTId("ruby"));
    EXPECT_FALSE(items.GetSocketedGem("ruby"));
    EXPECT_FALSE(items.HasSocketedGems("sword"));

    // A thing can arrive with its gems in it, and when it is lost its gem goes too.
    server.OnItemReceived({thing("shield"), {"opal"}, {thing("opal", NftType::GemDefenseEpic)}});
    EXPECT_TRUE(items.HasSocketedGems("shield"));
    server.OnItemLost({thing("shield")});
    EXPECT_FALSE(items.HasSockets("shield"));
    EXPECT_FALSE(items.GetSocketedGem("opal"));
}

TEST_F(ItemSubsystemTest, WhatWaitsForTheServerIsLeftOut) {
    const ItemTypeIdentifier kind{NftType::KnightWeaponRare1, Level::One};
    auto count = [&](bool includePending) {
        return items.GetItemAndGoldCountsByIdentifier({kind}, includePending, false, true).items;
    };
    give({thing("a"), thing("b"), thing("c")});
    items.AddPendingItems({"a", "b"}, "one", true);
    // The same thing waits for two transactions and is counted twice. With the give() and the two
    // calls here that makes three updates.
    items.AddPendingItems({"a"}, "two", true);
    EXPECT_EQ(updates, 3);
    EXPECT_EQ(items.GetItemAmountPending("a"), 2);
    EXPECT_FALSE(items.GetItemByNFTId("a"));
    EXPECT_TRUE(items.GetItemByNFTId("a", true));
    // Only c is free; with the pending ones there are three.
    EXPECT_EQ(count(false), 1);
    EXPECT_EQ(count(true), 3);
    EXPECT_EQ(items.GetItemsByFilter(Filter(false)).size(), 1u);

    // A transaction still in progress releases nothing.
    end("one", wire::TransactionStatus::InProgress);
    EXPECT_TRUE(items.ItemIsPending("b"));
    // Frees b, while a stays pending because of the other transaction.
    end("one");
    EXPECT_FALSE(items.ItemIsPending("b"));
    EXPECT_TRUE(items.ItemIsPending("a"));
    // A message about the thing itself ends its waiting, although the second transaction was not
    // reported as finished.
    give({thing("a")});
    EXPECT_FALSE(items.ItemIsPending("a")) << "what the server has told about waits no longer";

    // This transaction ended above. An end that came first must be remembered, or c would wait for
    // good.
    items.AddPendingItems({"c"}, "one", true);
    EXPECT_FALSE(items.ItemIsPending("c")) << "the end came before the answer that names the transaction";
}

TEST_F(ItemSubsystemTest, ThingsThatMergeTogetherAreToldOnce) {
    give({thing("a"), thing("b"), thing("c"), thing("d")});
    // From here on the store holds its updates back until the server has told about a, b and c.
    // Even the pending d, which would otherwise count as an update, stays silent.
    items.AddMultiMergePendingItems({"a", "b", "c"}, "merge");
    updates = 0;
    items.AddPendingItems({"d"}, "dust", true);
    server.OnItemsUpdated({{{UpdateType::Lost, thing("a")}, {UpdateType::Received, thing("e")}}});
    EXPECT_EQ(updates, 0);
    // With b and c the merge is complete, and everything held back is told in one update.
    server.OnItemsUpdated({{{UpdateType::Lost, thing("b")}, {UpdateType::Lost, thing("c")}}});
    EXPECT_EQ(updates, 1);
}

TEST_F(ItemSubsystemTest, AChestIsShownPackageByPackage) {
    client.world.change([&] { server::equip(client.world, client.userId, client.world.catalogue().players.rich); });
    client.run([&] { return items.LoadData(); });
    auto& chest = *items.GetChestData(NftType::MiscChestSftBasic);
    // A copy from before the opening, since its amount is compared with the later one.
    auto closed = items.GetNFTItemsByIdentifier({chest.type}, false, false).at(0);
    auto& rpc = client.nakama().rpc();
    auto ids = client.run([&] { return rpc.OpenChest(chest.collection, chest.nonce, 2); });
    // One transaction opens two chests. The ten things expected stand for both, so two of the
    // stack are pending.
    items.AddPendingChest(
        {.nftId = closed.id, .transactionId = ids.at(0), .nftType = chest.type, .estimatedItems = 10});
    EXPECT_EQ(items.GetItemAmountPending(closed.id), 2);
    // An opening under way is not offered for looking into.
    EXPECT_FALSE(items.GetNextChest());

    client.step(2), client.step(), client.step();
    EXPECT_EQ(items.GetItemAmountPending(closed.id), 0);
    EXPECT_EQ(items.GetItemByNFTId(closed.id)->nftItem.amount, closed.amount - 2);
    auto next = items.GetNextChest();
    ASSERT_TRUE(next);
    EXPECT_EQ(next->items.size(), 10u);
    EXPECT_EQ(next->nftType, chest.type);
    // Hidden means that the chest holds the thing while the ordinary list leaves it out, so that
    // the contents are not given away early.
    auto isHidden = [&](int i) {
        auto& item = next->items[std::size_t(i)];
        auto shown = items.GetNFTItemsByIdentifier({item.type, item.level}, false, false);
        return std::ranges::find(shown, item.nft, &NFTItem::id) == shown.end();
    };
    EXPECT_TRUE(isHidden(0));
    // Five of ten are read: index 4 is the last one shown and index 5 the first one hidden.
    next->itemsRead = 5;
    // The server refuses to note the progress. The error is shown once, but the store keeps the 5.
    client.faults.refused = 100;
    client.run([&] { return items.UpdatePendingChest(*next); });
    EXPECT_EQ(messages->errors, 1);
    EXPECT_EQ(items.GetNextChest()->itemsRead, 5) << "the player goes on";
    EXPECT_FALSE(isHidden(4));
    EXPECT_TRUE(isHidden(5));
    client.faults = {};
    // With all ten read the chest disappears from the store and from the server's list.
    next->itemsRead = 10;
    client.run([&] { return items.UpdatePendingChest(*next); });
    EXPECT_FALSE(items.GetNextChest());
    EXPECT_TRUE(client.read<wire::GetPendingChestsResponse>(wire::RpcCode::GetPendingChests).pendingChests.empty());

    // Repeats the message of a finished opening, which must not bring the chest back.
    server.OnTransactionUpdate({*client.single<notifications::NotificationSubsystem>().GetTransaction(ids[0])});
    EXPECT_FALSE(items.GetNextChest()) << "told twice, and opened once";
}

/// Closed, opening or waiting to be looked into: however late, often or never something is told of it.
TEST_F(ItemSubsystemTest, AChestThatIsOpenedIsThereOnceAtAnyMoment) {
    client.world.change([&] { server::equip(client.world, client.userId, client.world.catalogue().players.rich); });
    client.run([&] { return items.LoadData(); });
    auto closed = [&] {
        std::vector<NFTItem> stacks;
        for (auto kind : ItemSubsystem::ChestTypes())
            std::ranges::move(items.GetNFTItemsByIdentifier({kind}, false, false), std::back_inserter(stacks));
        return stacks;
    };
    // Adds up the chests in closed stacks, in openings under way and in finished ones not yet
    // looked through. An opening moves chests from one of these to the next, so the sum may not
    // change at any step, not even for a moment.
    auto count = [&] {
        std::int64_t sum = 0;
        for (auto& stack : closed()) sum += stack.amount;
        auto& openings = items.GetChestTransactions();
        // Pointers, because an initializer list of the vectors themselves would copy them.
        for (auto* chests : {&openings.pendingChestTransactions, &openings.finishedChestTransactions})
            for (auto& chest : *chests) sum += chest.GetChests(true);
        return sum;
    };
    const auto all = count();
    ASSERT_GT(all, 5);
    for (int second = 0; second < 400 && !HasFailure(); ++second) {
        // The line may be cut in seconds 39, 79 and so on. These also leave 7 when divided by 8,
        // so the reconnection below follows at their end.
        client.faults = {.refused = 5, .late = 50, .cut = second % 40 == 39 ? 30 : 0, .silent = 3, .toldTwice = 20};
        // A new opening every eighth second, at most 50 in all. It is not waited for, so its steps
        // overlap with the faults and with later openings.
        if (auto stacks = closed(); second % 8 == 0 && !stacks.empty()) items.OpenChests(stacks.back(), 1).forget();
        for (int i = 0; i < 10; ++i) {
            client.step();
            // Checked after every step and not just at the end, because a chest counted twice or
            // not at all for one frame would be seen.
            EXPECT_EQ(count(), all) << fmt::format("second {}.{}", second, i);
        }
        if (second % 8 == 7) client.reconnect();
    }
    EXPECT_TRUE(closed().empty()) << "they were opened";
}

TEST_F(ItemSubsystemTest, FollowsTheMarket) {
    // All offers are of one kind. Two gems are described but only the ruby is named as socketed,
    // so an offer must end up with one gem.
    auto offer = [](std::int64_t id, const char* price, wire::OfferStatus status = wire::OfferStatus::Open) {
        return wire::ReadOfferResponse{{.id = id,
                                        .nftIdentifier = "item",
                                        .nonce = id,
                                        .type = NftType::KnightWeaponRare1,
                                        .level = Level::One,
                                        .price = price,
                                        .seller = "erd1",
                                        .status = status},
                                       {"ruby"},
                                       {thing("ruby", NftType::GemAttackRare), thing("other", NftType::GemAttackRare)}};
    };
    const ItemTypeIdentifier kind{NftType::KnightWeaponRare1, Level::One};
    server.OnOfferCreated(offer(1, "300"));
    // Thirty digits, beyond any 64-bit integer, so prices have to be compared as big numbers.
    server.OnOfferCreated(offer(2, "100000000000000000000000000000"));
    // Replaces the first offer: there are still two, and the lowest price falls from 300 to 200.
    server.OnOfferUpdated(offer(1, "200"));
    auto offers = items.GetOffersByIdentifier(kind, false);
    ASSERT_EQ(offers.size(), 2u);
    EXPECT_EQ(offers[1].socketedGems.size(), 1u);
    EXPECT_EQ(items.GetMinimumOfferPriceByIdentifier(kind), BigInteger(200));
    // A pending offer no longer counts for the lowest price, which leaves the other one.
    items.AddPendingOffers({1}, "buy");
    EXPECT_EQ(items.GetMinimumOfferPriceByIdentifier(kind).text(), "100000000000000000000000000000");
    // A finished offer is removed together with its pending mark.
    server.OnOfferUpdated(offer(1, "200", wire::OfferStatus::Finished));
    EXPECT_FALSE(items.OfferIsPending(1));
    EXPECT_EQ(items.GetOffersByIdentifier(kind, true).size(), 1u);
    EXPECT_TRUE(items.GetOwnOffers().empty()) << "without a wallet nothing is one's own";
}

TEST_F(ItemSubsystemTest, AsksTheServerOnlyForWhatCanBeDone) {
    auto sword = thing("sword"), ruby = thing("ruby", NftType::GemAttackRare), full = thing("full");
    give({sword, ruby, full});
    // Both sockets are taken, though only the opal is described.
    server.OnItemReceived({full, {"opal", "jade"}, {thing("opal", NftType::GemAttackRare)}});
    // Emptied after the preparations, so that any request found later comes from the operation
    // under test.
    client.asked.clear();
    // Refused means two things: the operation gives no result, and the server was not asked at
    // all.
    auto refused = [&](auto operation) { return !client.run(operation) && client.asked.empty(); };
    EXPECT_TRUE(refused([&] { return items.UnlockSocket("ruby"); }));
    EXPECT_TRUE(refused([&] { return items.UnlockSocket("full"); }));
    EXPECT_TRUE(refused([&] { return items.SocketGem("sword", "ruby"); })) << "no socket";
    EXPECT_TRUE(refused([&] { return items.SocketGem("full", "ruby"); })) << "none free";
    // Both exist, but a sword is no gem.
    EXPECT_TRUE(refused([&] { return items.SocketGem("full", "sword"); }));
    EXPECT_TRUE(refused([&] { return items.UnsocketGem("full", "ruby"); }));

    auto& costs = client.single<config::ConfigSubsystem>().server().dustSettings;
    // Dust for exactly two gems, so two can be forged and a third is refused.
    server.OnDustUpdate({{Rarity::Rare, BigInteger(2 * costs.costPerGemMint)}});
    auto gem = items.GetItemByNFTId("ruby")->itemType;
    EXPECT_EQ(items.GetForgeableGemsAmount(gem), 2);
    EXPECT_TRUE(refused([&] { return items.CreateGem(gem, 3); }));
    // The amount fits an int, but multiplied by a cost of 2 or more it does not. The check must
    // not let such a product wrap around and look affordable.
    EXPECT_TRUE(refused([&] { return items.CreateGem(GemAttribute::Attack, Rarity::Rare, 2'000'000'000); }));
    // Pending under some other transaction is enough to block the sword.
    items.AddPendingItems({"sword"}, "other", false);
    EXPECT_TRUE(refused([&] { return items.UnlockSocket("sword"); })) << "busy";
}

TEST_F(ItemSubsystemTest, WhatEverybodyWearsComesFromTheCatalogue) {
    auto starter = items.GetDefaultBrokenItem(PawnType::Mage, Category::Legs);
    EXPECT_EQ(starter.itemType.identifier.type, NftType::MageLegsBroken1);
    EXPECT_EQ(starter.nftItem.id, "");
    // The plus sign as id tells this item from the starter, whose id is empty.
    EXPECT_EQ(items.GetBrokenItemPlus(PawnType::Mage, Category::Legs).nftItem.id, "+");
    EXPECT_EQ(items.GetDefaultBrokenItem(PawnType::Commander, Category::Legs).nftItem.quality, -1);
    EXPECT_EQ(items.GetBrokenItems(PawnType::Mage, Category::Legs, true).size(), 1u) << "the better one is locked";
    EXPECT_EQ(items.GetBrokenItemsBySlot(Category::Legs).size(), 8u);
    EXPECT_TRUE(items.GetAttributeStack(starter));
    EXPECT_TRUE(ItemSubsystem::TypeIsEquipment(NftType::MageLegsBroken1));
    // With true broken equipment does not count.
    EXPECT_FALSE(ItemSubsystem::TypeIsEquipment(NftType::MageLegsBroken1, true));
    EXPECT_EQ(ItemSubsystem::GemTypes().size(), 28u);
}

TEST_F(ItemSubsystemTest, SimulatedThingsStandBesideTheOthers) {
    give({thing("one"), thing("two"), thing("three")});
    // Level 77 is not in the catalogue, so nothing can be simulated for it.
    const ItemTypeIdentifier sword{NftType::KnightWeaponRare1, Level::One},
        unknown{NftType::KnightWeaponRare1, Level{77}};
    EXPECT_FALSE(items.SimulateItem(unknown));
    // Three things are there already, so the new one gets number 4.
    EXPECT_EQ(items.SimulateItem(sword)->nftItem.id, "KnightWeaponRare1-4");
    // The swords become 5 and 6, the unknown kind uses up no number, and the head becomes 7: the
    // count runs across all types. The 255 makes the head gold.
    items.SimulateItems({{sword, 2}, {unknown, 3}, {{NftType::MageHeadRare1, Level::One}, 1, 255}});
    EXPECT_TRUE(items.GetItemByNFTId("KnightWeaponRare1-6"));
    EXPECT_TRUE(items.GetItemByNFTId("MageHeadRare1-7")->nftItem.isGold());
    EXPECT_FALSE(items.GetItemByNFTId("KnightWeaponRare1-8"));
}

TEST_F(ItemSubsystemTest, WhoWaitsForATransactionHearsOfItsEndAlsoWhenNobodyHasToldIt) {
    client.world.change([&] {
        auto outfit = client.world.catalogue().players.rich;
        server::equip(client.world, client.userId, outfit);
    });
    auto chest = client.read<wire::GetChestsResponse>(wire::RpcCode::GetChests).chests.at(0);
    // Sent past the store, so nothing in the client has noted this transaction.
    auto opening = client.read<wire::PendingTransactionsResponse>(
        wire::RpcCode::OpenChest, toJson(wire::OpenChestRequest{chest.collection, chest.nonce, 1}));
    // Clock and world are moved on by hand and the client is not stepped, so the opening ends on
    // the server before the client can take in any news of it.
    client.clock->advance(5);
    client.world.passTime();
    // The cut loses the message about the end, and the flag hides the cut. WaitForTx therefore
    // can't rely on being told and has to find out the state itself.
    client.cut();
    client.isConnected = true;    // back before anybody has noticed
    auto& notifications = client.single<notifications::NotificationSubsystem>();
    EXPECT_EQ(client.run([&] { return notifications.WaitForTx(opening.transactionIds.at(0)); }),
              wire::TransactionStatus::Finished);
}

}
}
