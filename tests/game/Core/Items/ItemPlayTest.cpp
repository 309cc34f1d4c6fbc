/*
 * Plays at random against a simulated server and checks that the item store ends up where the
 * server is. Hand starts a random deed, sends the request and marks the things concerned as
 * pending under the transaction that the answer names. Meanwhile the client's faults disturb the
 * traffic. After each round the faults stop, the client runs until it is quiet, and picture() of
 * the store is compared with a second one taken after loading everything afresh.
 */
#include "game/Core/Forge/ForgeSubsystem.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Core/Items/MergeCandidates.h"
#include "tests/game/Core/ServedClient.h"

#include <gtest/gtest.h>

namespace tindlewick::items {
namespace {

/// Does with items whatever a player can, in any order. What comes of it is the store's business.
class Hand : public Object {
public:
    explicit Hand(ServedClient& client) : _client(client), _items(client.single<ItemSubsystem>()) {}

    void act() {
        // Look stands here twice and so comes up twice as often as any other deed. The tasks are
        // not waited for, so later deeds start while earlier ones still wait for their answers.
        static constexpr Task<> (Hand::* deeds[])() = {
            &Hand::Unlock, &Hand::Socket,    &Hand::SocketBoth, &Hand::Unsocket, &Hand::MergeGems, &Hand::Mint,
            &Hand::Dust,   &Hand::Merge,     &Hand::MergeMany,  &Hand::Open,     &Hand::Look,      &Hand::Look,
            &Hand::Sell,   &Hand::CancelOne, &Hand::Buy,        &Hand::TradeUp,  &Hand::Refresh};
        (this->*deeds[std::size_t(_random.range(0, int(std::size(deeds))))])().forget();
    }
    int begun = 0;    // transactions

private:
    template <class T> std::optional<T> one(const std::vector<T>& all) {
        // The upper end of range() is left out, so an empty list has no index to draw.
        if (all.empty()) return {};
        return all[std::size_t(_random.range(0, int(all.size())))];
    }
    std::vector<Item> things(bool areGems) {
        Filter filter(true);
        if (areGems) filter.UpdateCategories(Category::Gems, true);
        else
            for (auto slot : {Category::Weapon, Category::Head, Category::Chest, Category::Legs, Category::Feet})
                filter.UpdateCategories(slot, true);
        return _items.GetItemsByFilter(filter, _random.range(0, 10) == 0);
    }
    // Gives an empty id when there is nothing to choose. Unlock, Dust and TradeUp pass it on
    // unchecked, so requests for nothing are part of the play.
    std::string thing(bool isGem) {
        auto item = one(things(isGem));
        return item ? item->nftItem.id : "";
    }
    // Gems of the same rarity as the item; none if the store doesn't find the item.
    std::vector<std::string> gemsFor(const std::string& id) {
        std::vector<std::string> gems;
        auto item = _items.GetItemByNFTId(id);
        for (auto& gem : things(true))
            if (item && gem.itemType.rarity == item->itemType.rarity) gems.push_back(gem.nftItem.id);
        return gems;
    }
    communication::RPC& rpc() { return _client.nakama().rpc(); }
    // Adds one for a named transaction and nothing for a missing or empty id, so refused deeds
    // don't count towards the total checked at the end.
    void count(const ItemSubsystem::TransactionId& id) { begun += id && !id->empty(); }

    Task<> Unlock() { count(co_await _items.UnlockSocket(thing(false))); }
    Task<> Socket() {
        // Goes through copies, so the store may change during the wait. The first item that has
        // sockets and a fitting gem ends the deed, whatever the answer.
        for (auto& item : things(false))
            if (auto gem = one(gemsFor(item.nftItem.id)); gem && _items.HasSockets(item.nftItem.id))
                co_return count(co_await _items.SocketGem(item.nftItem.id, *gem));
    }
    Task<> SocketBoth() {
        auto id = thing(false);
        auto gems = gemsFor(id);
        // Hands over all the fitting gems, which may be more than the item has sockets.
        if (gems.size() > 1) count(co_await _items.SocketGems(id, gems));
    }
    Task<> Unsocket() {
        for (auto& item : things(false))
            for (auto& gem : _items.GetSocketedGems(item))
                if (gem) co_return count(co_await _items.UnsocketGem(item.nftItem.id, gem->nftItem.id));
    }
    Task<> MergeGems() {
        // Takes one of the possible merges at random and sends the ids of all its gems.
        if (auto match = one(FindAllMergeItems(things(true), true, true))) {
            std::vector<std::string> ids;
            for (auto& gem : *match) ids.push_back(gem.nftItem.id);
            count(co_await _items.MergeGems(ids));
        }
    }
    Task<> Mint() {
        auto type = one(_items.GetItemTypesByNFTTypes(ItemSubsystem::GemTypes()));
        if (auto id = co_await _items.CreateGem(*type, 2)) {
            // The mint becomes pending after the answer, since the transaction has no name before.
            count(id);
            _items.AddPendingGemMint({*id}, *type, 2);
        }
    }
    // Draws 0 or 1, so a gem is as likely as a piece of equipment.
    Task<> Dust() { count(co_await _items.DustItems({thing(_random.range(0, 2))})); }
    Task<> Merge() {
        if (auto match = one(FindAllMergeItems(things(false), true, true))) {
            // The ids come from a copy of the match, so they are still the same after the wait,
            // when they are marked as pending.
            auto id = [&](int i) { return (*match)[std::size_t(i)].nftItem.id; };
            auto transaction = co_await rpc().Merge(id(0), id(1), id(2));
            count(transaction);
            _items.AddPendingItems({id(0), id(1), id(2)}, transaction, true);
        }
    }
    Task<> MergeMany() {
        std::vector<std::array<std::string, 3>> entries;
        std::vector<std::string> ids;
        // At most three merges go into one request. The same ids are also gathered in one flat
        // list, nine for three merges, because the store wants them that way.
        for (auto& [a, b, c] : FindAllMergeItems(things(false), true, true)) {
            if (entries.size() == 3) break;
            entries.push_back({a.nftItem.id, b.nftItem.id, c.nftItem.id});
            std::ranges::copy(entries.back(), std::back_inserter(ids));
        }
        if (entries.empty()) co_return;
        auto transaction = co_await rpc().MultiMerge(entries);
        count(transaction);
        _items.AddMultiMergePendingItems(ids, transaction);
    }
    Task<> Open() {
        for (auto type : ItemSubsystem::ChestTypes())
            for (auto& closed : _items.GetNFTItemsByIdentifier({type}, false, false)) {
                // Passes over about half of the stacks, so that it is not the first one that is
                // opened every time.
                if (_random.range(0, 2)) continue;
                // A copy, since it is still read after the wait for the server.
                auto chest = *_items.GetChestData(type);
                for (auto& id : co_await rpc().OpenChest(chest.collection, chest.nonce, 1)) {
                    count(id);
                    _items.AddPendingChest(
                        {.nftId = closed.id, .transactionId = id, .nftType = type, .estimatedItems = chest.itemAmount});
                }
                co_return;
            }
    }
    Task<> Look() {
        auto chest = _items.GetNextChest();
        if (!chest) co_return;
        // Moves on by one package but not past the end: 8 read and a package of 5 out of 10 things
        // give 10.
        chest->itemsRead = std::min(chest->itemsRead + chest->packageSize, int(chest->items.size()));
        co_await _items.UpdatePendingChest(*chest);
    }
    Task<> Sell() {
        if (auto item = one(things(_random.range(0, 2)))) {
            auto& sold = item->nftItem;
            // The price travels as text because it is too large for a 64-bit integer.
            auto transaction = co_await rpc().CreateOffer(sold.collection, sold.nonce, "900000000000000000000");
            count(transaction);
            _items.AddPendingItems({sold.id}, transaction, true);
        }
    }
    Task<> CancelOne() {
        if (auto offer = one(_items.GetOwnOffers())) {
            auto transaction = co_await rpc().CancelOffer(std::to_string(offer->id));
            count(transaction);
            _items.AddPendingOffers({offer->id}, transaction);
        }
    }
    Task<> Buy() {
        auto type = one(_items.GetItemTypes());
        for (auto& offer : _items.GetOffersByIdentifier(type->identifier, false)) {
            // Own offers are passed over; the first foreign one is bought and ends the deed.
            if (_items.OfferIsOwnOffer(offer)) continue;
            auto transaction = co_await rpc().BuyOffer(std::to_string(offer.id), offer.price);
            count(transaction);
            _items.AddPendingOffers({offer.id}, transaction);
            co_return;
        }
    }
    Task<> TradeUp() {
        std::vector<std::string> ids;
        // Five separate draws, so the same id can come twice, and an empty one too.
        for (int i = 0; i < 5; ++i) ids.push_back(thing(false));
        co_await _client.single<forge::ForgeSubsystem>().GetOutcomeItems(ids, Guid::random(_random));
        auto answer = co_await rpc().ExecuteTradeUp(ids);
        count(answer.transactionId);
        _items.AddPendingItems(ids, answer.transactionId, true);
    }
    Task<> Refresh() { co_await _items.RefreshChests(true); }

    ServedClient& _client;
    ItemSubsystem& _items;
    // Seeded from the client's generator, so the hand's choices follow from the client's seed. It
    // must stay below _client, since members are initialized in the order of their declaration.
    Random _random{_client.random.next()};
};

struct ItemPlayTest : testing::Test {
    // The seed comes from gtest, so a play can be repeated from the command line. Adding one gives
    // 1 where gtest reports 0.
    ServedClient client{std::uint64_t(testing::UnitTest::GetInstance()->random_seed()) + 1};
    Entered here{&client.application};
    ItemSubsystem& items = client.single<ItemSubsystem>();

    ItemPlayTest() {
        client.world.change([&] {
            // A copy of the rich outfit, enlarged so that merges and sockets find enough to work
            // with. The server must hold it before LoadData below.
            auto outfit = client.world.catalogue().players.rich;
            outfit.items = 300, outfit.gems = 120;
            server::equip(client.world, client.userId, outfit);
        });
        client.single<config::ConfigSubsystem>().Setup();
        client.single<notifications::NotificationSubsystem>().Setup();
        client.single<profile::ProfileSubsystem>().Setup();
        items.Setup();
        client.run([&] { return client.single<profile::ProfileSubsystem>().RefreshProfile(); });
        client.run([&] { return items.LoadData(); });
    }

    /// All that the store says, in an order of its own.
    std::set<std::string> picture() {
        // A set sorts the lines, so the order in which the store keeps its things makes no
        // difference. Two equal lines become one.
        std::set<std::string> lines;
        for (auto& type : items.GetItemTypes()) {
            for (auto& thing : items.GetNFTItemsByIdentifier(type.identifier, true, true)) {
                auto line = toJson(thing);
                // Part of the line, so a thing that stays pending after its transaction is over
                // shows up as a difference.
                if (items.ItemIsPending(thing.id)) line += " pending";
                // An empty socket gives a pair of empty brackets, so the place of a gem counts
                // too.
                for (auto& gem : items.GetSocketedGems({type, thing}))
                    line += " [" + (gem ? toJson(gem->nftItem) : "") + "]";
                lines.insert(line);
            }
            // The same question with the last flag false: these lines tell which of the things
            // above the store holds back.
            for (auto& thing : items.GetNFTItemsByIdentifier(type.identifier, true, false))
                lines.insert("seen " + thing.id);
            for (auto& offer : items.GetOffersByIdentifier(type.identifier, true))
                lines.insert(fmt::format("offer {} {} of {}{}", offer.id, toJson(offer.nftItem), offer.seller,
                                         items.OfferIsPending(offer.id) ? " pending" : ""));
        }
        for (auto rarity : ToList<Rarity>())
            lines.insert(fmt::format("dust {} {}", int(rarity), items.GetAvailableDust(rarity)));
        auto& chests = items.GetChestTransactions();
        // An opening under way is known by its transaction alone; a finished one is compared with
        // its contents and how far they were read.
        for (auto& chest : chests.pendingChestTransactions) lines.insert("opens " + chest.transactionId);
        for (auto& chest : chests.finishedChestTransactions)
            lines.insert(fmt::format("open {} {} {} {}", chest.transactionId, int(chest.nftType), chest.itemsRead,
                                     toJson(chest.items)));
        return lines;
    }
};

}

// Another seed: --gtest_filter=ItemPlayTest.* --gtest_shuffle --gtest_random_seed=N; --gtest_repeat goes on from there.
TEST_F(ItemPlayTest, WheneverNothingRunsTheStoreIsWhereTheServerIs) {
    auto hand = Create<Hand>(client);
    // Stops after the first round that fails, as the later ones would start from a wrong store.
    for (int round = 0; round < 16 && !HasFailure(); ++round) {
        SCOPED_TRACE(fmt::format("round {}", round));
        // The line is cut in every fourth round only: 3, 7, 11 and 15.
        client.faults = {.refused = 3, .late = 20, .cut = round % 4 == 3 ? 2 : 0, .silent = 2, .toldTwice = 5};
        for (int i = 0; i < 100; ++i) {
            hand->act();
            client.step(0.2);
            // While the line is down there is a chance of one in five per step to come back, so
            // some deeds are tried without a connection.
            if (!client.isConnected && client.random.range(0, 5) == 0) client.reconnect();
        }
        // Faults end before the reconnection, so that catching up is not disturbed again.
        client.faults = {};
        client.reconnect();
        // At least 600 steps, and more for as long as anything is under way.
        for (int i = 0; i < 600 || !client.isQuiet(); ++i) client.step();
        if (!items.DataLoaded()) client.run([&] { return items.LoadData(); });    // as the hub does
        client.step();
        // Taken before the reload; afterwards there would be nothing left to compare.
        auto now = picture();
        client.run([&] { return items.LoadData(); });
        client.step();
        auto fresh = picture();
        // Both directions are needed: the first finds what the store kept wrongly, the second what
        // it did not hear of.
        for (auto& line : now) EXPECT_TRUE(fresh.contains(line)) << "only in the store: " << line;
        for (auto& line : fresh) EXPECT_TRUE(now.contains(line)) << "missed: " << line;
    }
    // Out of 1600 deeds. Without this the test would also pass if every request were refused.
    EXPECT_GT(hand->begun, 150) << "most deeds must make sense, or they show nothing";
}

}
