/*
 * Plays the forge, the market and the chests of one player through the same named functions and
 * JSON requests that the game sends. Most requests are only accepted at first: they hold the items
 * concerned, and the change is seen after the stepped clock has moved and the world has passed its
 * time. So the tests ask, check what holds in between, call pass and check the outcome. Items and
 * money are put straight into the world beforehand, and expected prices come from its catalogue
 * where it has them.
 */
#include "server/Items.h"
#include "engine/base/Enums.h"
#include "engine/base/Guid.h"
#include "server/Armies.h"
#include "server/Functions.h"
#include "server/Market.h"
#include "server/MatchRewards.h"
#include "server/NewPlayers.h"
#include "server/SignIn.h"

#include <gtest/gtest.h>

namespace tindlewick::server {
namespace {

using items::Level, items::NftType, items::Rarity;

// The clock moves only when a test says so. Members are built in the order in which they stand:
// settings() needs the clock and the folder, and signing in needs the world.
struct ItemsTest : testing::Test {
    std::shared_ptr<SteppedClock> clock = std::make_shared<SteppedClock>();
    std::filesystem::path folder = std::filesystem::temp_directory_path() / Guid::random().text();
    std::unique_ptr<World> world = std::make_unique<World>(settings());
    Functions functions;
    std::string ann = signIn(*world, "device", {{"id", "device-of-ann"}}, true, "").userId;

    // Gives Ann a knight to play with and enough to pay for the forge. She owns no items after
    // this, so the tests can count theirs from zero. Her dust is all Rare, which is why most tests
    // use Rare items.
    ItemsTest() {
        world->change([&] {
            equip(*world, ann, {.army = {wire::PawnType::Knight}, .bestRarity = Rarity::Uncommon});
            auto& account = world->accounts.change(ann);
            account.profile.tokenBalance = zelt(1000);
            account.dust = {{Rarity::Rare, 1000}};
        });
    }
    ~ItemsTest() override { std::filesystem::remove_all(folder); }

    WorldSettings settings() const { return {.dataFile = folder / "world.db", .clock = clock}; }
    // Amounts are in units of which 10^18 make one. 19 of these already exceed 64 bits, hence
    // BigInteger.
    static BigInteger zelt(int amount) { return BigInteger(amount) * BigInteger(1'000'000'000'000'000'000); }

    // Puts an item straight into Ann's belongings, with no transaction to wait for, and returns
    // its id. It goes to the end of the list, which some tests rely on.
    std::string have(NftType type, Level level = Level::One, int quality = 100) {
        return world->change([&] {
            auto item = newItem(*world, ann, type, level, quality);
            world->belongings.change(ann).items.push_back(item);
            return item.nft;
        });
    }
    std::vector<std::string> have(int count, NftType type, Level level = Level::One) {
        std::vector<std::string> ids;
        while (int(ids.size()) < count) ids.push_back(have(type, level));
        return ids;
    }
    const Belongings& has() const { return *world->belongings.find(ann); }
    const Account& account() const { return world->account(ann); }
    bool owns(const std::string& id) const { return findItem(has(), id); }

    template <class Request> wire::RpcResponse ask(const std::string& name, const Request& request) {
        return askAs(ann, name, request);
    }
    template <class Request>
    wire::RpcResponse askAs(const std::string& user, const std::string& name, const Request& request) {
        // Goes through JSON both ways, so the reading and writing of each request is tested along
        // with what it does.
        return fromJson<wire::RpcResponse>(functions.call(*world, name, user, toJson(request)));
    }
    // An offer names its seller by wallet, not by user id, so the wallet is what is compared. It
    // is Ann who asks, whoever the user is, and at most 1000 offers are asked for.
    std::vector<wire::Offer> offersOf(const std::string& user) {
        auto all = fromJson<wire::ReadAllOfferResponse>(ask("ReadAllOffer", wire::ReadAllRequest{1000}).data).offers;
        std::erase_if(all, [&](auto& offer) { return offer.seller != world->account(user).profile.wallet; });
        return all;
    }
    void offer(const std::string& id, const BigInteger& price) {
        // The market knows an item by collection and nonce, so both are looked up from the id. Ann
        // must own the item, as the result is used without a check.
        auto& item = *findItem(has(), id);
        EXPECT_FALSE(ask("CreateOfferUser",
                         wire::CreateOfferUserRequest{item.collection, std::to_string(item.nonce), price.text()})
                         .isError());
    }
    // Advancing the clock does nothing by itself: the world looks at it in passTime. Two seconds
    // are enough for a pending transaction to be carried out.
    void pass(double seconds = 2) {
        clock->advance(seconds);
        world->passTime();
    }
};

TEST_F(ItemsTest, ThreeItemsBecomeOneAndTheirGemsComeBack) {
    std::vector<std::string> swords{have(NftType::KnightWeaponRare1, Level::Two, 100),
                                    have(NftType::KnightWeaponRare1, Level::Two, 90),
                                    have(NftType::KnightWeaponRare1, Level::Two, 84)};
    auto gem = have(NftType::GemAttackRare);
    // The socket must be finished before a gem can go in, so there is a pass after each step.
    ask("CreateSocket", wire::CreateSocketRequest{swords[0]});
    pass();
    ask("SocketGem", wire::SocketGemRequest{swords[0], gem, 1});
    pass();
    // A gem in a socket is no longer among the items, but kept with the gems.
    EXPECT_FALSE(owns(gem));

    EXPECT_FALSE(ask("Merge", wire::MergeRequest{swords[0], swords[1], swords[2]}).isError());
    EXPECT_TRUE(ask("DustItems", wire::NftsRequest{{swords[1]}}).isError()) << "it is being merged";
    // Until time passes the sword is still there to be seen, though it can't be used for anything
    // else.
    EXPECT_TRUE(owns(swords[1]));
    pass();
    EXPECT_TRUE(owns(gem));
    // Three swords became one, and the gem lies beside it.
    ASSERT_EQ(has().items.size(), 2u);
    // Which of the two comes first isn't taken for granted.
    auto& merged = has().items.front().nft == gem ? has().items.back() : has().items.front();
    // The quality is 100, although the three have (100 + 90 + 84) / 3 = 91.3 on average.
    EXPECT_EQ(std::pair(merged.level, merged.quality), std::pair(Level::Three, 100));
    EXPECT_TRUE(has().sockets.empty() && has().gems.empty());
}

TEST_F(ItemsTest, WhatCantBecomeOneStaysAsItIs) {
    auto swords = have(2, NftType::KnightWeaponRare1);
    auto other = have(NftType::KnightWeaponRare2), better = have(NftType::KnightWeaponRare1, Level::Two);
    auto best = have(3, NftType::KnightWeaponRare1, Level::Five), gems = have(3, NftType::GemAttackRare);
    // In turn: another kind, another level, one sword twice, an id that nobody has, too few,
    // swords of the highest level, gems, and nothing at all.
    std::vector<std::vector<std::string>> wrong{{swords[0], swords[1], other},
                                                {swords[0], swords[1], better},
                                                {swords[0], swords[1], swords[0]},
                                                {swords[0], swords[1], "gear-0"},
                                                {swords[0], swords[1]},
                                                best,
                                                gems,
                                                {}};
    for (auto& ids : wrong) EXPECT_TRUE(ask("MultiMerge", wire::NftsRequest{ids}).isError()) << toJson(ids);
    pass();
    // 2 swords, 2 odd ones, 3 of the best and 3 gems: none was used up.
    EXPECT_EQ(has().items.size(), 10u);
}

// What the forge asks for is what the game shows before.
TEST_F(ItemsTest, TheForgeCostsWhatTheConfigurationSays) {
    auto& costs = world->catalogue().server.dustSettings;
    auto sword = have(NftType::KnightWeaponRare1);
    auto gems = have(6, NftType::GemAttackRare);
    // The price in zelt depends on which socket it is, the first or the second.
    auto price = [&](int socket) { return *costs.costPerSocketZELT.find(Rarity::Rare)->find(socket); };
    struct Work {
        std::string name, request;
        int dust;
        BigInteger zelt;
    };
    // Each step builds on those before it, so the order matters: two sockets are made, both are
    // filled, the second is emptied and filled with another gem. The last three gems are merged,
    // and two new ones made.
    std::vector<Work> work{
        {"CreateSocket", toJson(wire::CreateSocketRequest{sword}), costs.costPerSocket, price(1)},
        {"CreateSocket", toJson(wire::CreateSocketRequest{sword}), costs.costPerSocket, price(2)},
        {"SocketAll", toJson(wire::SocketAllRequest{sword, gems[0], gems[1]}), 2 * costs.costPerSocketing, {}},
        {"UnsocketGem", toJson(wire::UnsocketGemRequest{sword, 2}), costs.costPerUnsocketing, {}},
        {"SocketGem", toJson(wire::SocketGemRequest{sword, gems[2], 2}), costs.costPerSocketing, {}},
        {"MergeGems", toJson(wire::NftsRequest{{gems[3], gems[4], gems[5]}}), costs.costPerGemMerge, {}},
        {"MintGem",
         toJson(wire::MintGemRequest{items::GemAttribute::Critical, Rarity::Rare, 2}),
         2 * costs.costPerGemMint,
         {}}};
    for (auto& [name, request, dust, zelt] : work) {
        // Measured anew around each step, so a wrong price is reported under the name of the step
        // that took it.
        auto dustBefore = *account().dust.find(Rarity::Rare);
        auto zeltBefore = account().profile.tokenBalance;
        EXPECT_FALSE(fromJson<wire::RpcResponse>(functions.call(*world, name, ann, request)).isError()) << name;
        pass();
        EXPECT_EQ(dustBefore - *account().dust.find(Rarity::Rare), dust) << name;
        EXPECT_EQ(zeltBefore - account().profile.tokenBalance, zelt) << name;
    }
    // gems[1] was taken out of the second socket and gems[2] put in its place.
    EXPECT_EQ(*has().sockets.find(sword), (std::vector{gems[0], gems[2]}));
    EXPECT_TRUE(ask("CreateSocket", wire::CreateSocketRequest{sword}).isError()) << "two are all";
    EXPECT_EQ(has().items.size(), 5u) << "the sword, the gem taken out, one merged and two made";
}

TEST_F(ItemsTest, DustIsWorthWhatTheGameShows) {
    auto sword = have(NftType::KnightWeaponRare1, Level::Three), gem = have(NftType::GemAttackRare),
         virtualOne = have(NftType::KnightWeaponRare1);
    // The virtual sword was made last, so it is at the back.
    world->change([&] { world->belongings.change(ann).items.back().nonNft = true; });
    auto& costs = world->catalogue().server.dustSettings;
    auto dust = [&] { return *account().dust.find(Rarity::Rare) - 1000; };
    // The same id twice must not be paid twice.
    EXPECT_TRUE(ask("DustItems", wire::NftsRequest{{virtualOne, virtualOne}}).isError());
    // What isn't an NFT needs no transaction and is paid in the answer itself. The next request
    // has real ones and stays pending.
    EXPECT_EQ(ask("DustItems", wire::NftsRequest{{virtualOne}}).dataType, wire::RpcResponseCode::Ok);
    EXPECT_EQ(dust(), costs.dustPerNonNftItem) << "at once";
    EXPECT_EQ(ask("DustItems", wire::NftsRequest{{sword, gem}}).dataType, wire::RpcResponseCode::PendingTransaction);
    pass();
    // A sword of level three is made of 3 x 3 = 9 swords of level one, and is worth the dust of
    // nine.
    EXPECT_EQ(dust(), costs.dustPerNonNftItem + 9 * costs.dustPerItem + costs.dustPerGem);
    EXPECT_TRUE(has().items.empty());
}

TEST_F(ItemsTest, ATradeUpGivesOneOfWhatItShowed) {
    // Twelve swords are made but only six go in, together with six bows. The other six must be
    // left over.
    auto swords = have(12, NftType::KnightWeaponRare1), half = std::vector(swords.begin(), swords.begin() + 6);
    auto bows = have(6, NftType::ArcherWeaponLegendary1);
    half.insert(half.end(), bows.begin(), bows.end());
    auto shown = fromJson<wire::GetOutcomeItemsResponse>(ask("TradeupPreview", wire::NftsRequest{half}).data);
    Map<NftType, float> chances;
    for (auto& item : shown.items) chances.set(item.nftType, item.chance);
    ASSERT_EQ(chances.size(), 3u);
    // The swords are 6 of 12, so half the chance is theirs, shared by two epic swords: 0.5 / 2 =
    // 0.25 each. The bows keep their half undivided.
    EXPECT_FLOAT_EQ(*chances.find(NftType::KnightWeaponEpic1), 0.25f);
    EXPECT_FLOAT_EQ(*chances.find(NftType::KnightWeaponEpic2), 0.25f);
    EXPECT_FLOAT_EQ(*chances.find(NftType::ArcherWeaponLegendary1), 0.5f) << "there is nothing better";

    EXPECT_TRUE(ask("TradeUpExecute", wire::NftsRequest{bows}).isError()) << "too few";
    auto done = fromJson<wire::ExecuteTradeUpResponse>(ask("TradeUpExecute", wire::NftsRequest{half}).data);
    EXPECT_TRUE(chances.contains(done.item.nftType));
    // The preview promises a range of quality, and the item has to lie in it.
    EXPECT_TRUE(done.item.quality >= shown.minQuality && done.item.quality <= shown.maxQuality);
    pass();
    // 18 items less the 12 traded in, and one new.
    EXPECT_EQ(has().items.size(), 7u);
    EXPECT_EQ(has().items.back().type, done.item.nftType);
}

TEST_F(ItemsTest, AFailedTransactionGivesEverythingBack) {
    auto sword = have(NftType::KnightWeaponRare1);
    // Compared as JSON, so that any difference at all is noticed, not just a number of items.
    auto before = toJson(has()), dust = toJson(account().dust);
    // With a negative number both transactions below fail.
    world->transactionsToFail = -1;
    auto id = fromJson<wire::PendingTransactionResponse>(ask("CreateSocket", wire::CreateSocketRequest{sword}).data);
    EXPECT_FALSE(
        ask("BuyAndOpenChest", wire::BuyChestRequest{NftType::MiscChestSftBasic, "chest-basic", "1", 1}).isError());
    // The price is taken when the request is accepted, so there is something to give back.
    EXPECT_LT(account().profile.tokenBalance, zelt(1000));
    pass();
    EXPECT_EQ(toJson(has()), before);
    EXPECT_EQ(toJson(account().dust), dust);
    EXPECT_EQ(account().profile.tokenBalance, zelt(1000));
    EXPECT_TRUE(account().pendingChests.empty());
    EXPECT_EQ(account().transactions.at(0).status, wire::TransactionStatus::Error);
    // A failed transaction is finished as well: whoever asks for it is told so and needn't wait
    // on.
    EXPECT_EQ(ask("ProcessTransaction", id).dataType, wire::RpcResponseCode::TransactionFinished);
}

TEST_F(ItemsTest, BothSidesSeeASale) {
    auto ben = signIn(*world, "device", {{"id", "device-of-ben"}}, true, "").userId;
    // Ben has 50 and the sword costs 30, so 20 must be left.
    world->change([&] { world->accounts.change(ben).profile.tokenBalance = zelt(50); });
    auto sword = have(NftType::KnightWeaponRare1), gem = have(NftType::GemAttackRare);
    ask("CreateSocket", wire::CreateSocketRequest{sword});
    pass();
    // The sword is sold with a gem in it, to see that the gem changes hands along with it.
    ask("SocketGem", wire::SocketGemRequest{sword, gem, 1});
    pass();
    offer(sword, zelt(30));
    pass();
    // An offered item leaves its owner's belongings until it is sold or the offer is cancelled.
    EXPECT_FALSE(owns(sword));
    auto offered = offersOf(ann).at(0);
    auto before = account().profile.tokenBalance;
    // True if the server accepts the action. Whether it is carried out shows only after a pass.
    auto action = [&](const std::string& user, wire::UpdateOfferUserAction what, const BigInteger& price) {
        return !askAs(user, "UpdateOfferUser",
                      wire::UpdateOfferUserRequest{std::to_string(offered.id), what, price.text()})
                    .isError();
    };
    using enum wire::UpdateOfferUserAction;
    EXPECT_FALSE(action(ann, Buy, zelt(30))) << "her own";
    // A bid below the price is refused; it doesn't count as an offer of its own.
    EXPECT_FALSE(action(ben, Buy, zelt(29)));
    EXPECT_TRUE(action(ben, Buy, zelt(30)));
    EXPECT_FALSE(action(ann, Cancel, {})) << "it is being bought";
    pass();
    auto& bens = *world->belongings.find(ben);
    EXPECT_TRUE(findItem(bens, sword));
    // The gem must have moved in both places, the list of gems and the sockets of the sword, or
    // the sword would point to a gem that Ben doesn't have.
    EXPECT_EQ(bens.gems.at(0).nft, gem);
    EXPECT_EQ(*bens.sockets.find(sword), std::vector{gem});
    EXPECT_EQ(world->account(ben).profile.tokenBalance, zelt(20));
    // The seller gets the whole price, with nothing taken off.
    EXPECT_EQ(account().profile.tokenBalance, before + zelt(30));
    EXPECT_TRUE(offersOf(ann).empty());
    EXPECT_EQ(fromJson<wire::Notification>(account().notifications.back().content).type,
              wire::NotificationType::ItemSold);
}

TEST_F(ItemsTest, AChestIsTheirsUntilItIsOpen) {
    world->change([&] { addChests(*world, ann, "chest-uncommon", "1", 12); });
    // What the game is told about the first kind of chest, or zero when the list is empty, as it
    // is once all are opened.
    auto closed = [&] {
        auto chests = fromJson<wire::GetChestsResponse>(ask("GetChests", Nothing{}).data).chests;
        return chests.empty() ? BigInteger() : chests[0].balance;
    };
    wire::OpenChestRequest all{"chest-uncommon", "1", 12};
    EXPECT_FALSE(ask("OpenChest", all).isError());
    EXPECT_TRUE(ask("OpenChest", all).isError()) << "they are being opened";
    EXPECT_EQ(closed(), BigInteger(12)) << "the game takes them off by itself";
    std::vector<int> chests;
    for (auto& pending : account().pendingChests) chests.push_back(pending.GetChests(true));
    // Twelve chests are opened in two lots, of ten and of two.
    EXPECT_EQ(chests, (std::vector{10, 2}));
    pass();
    EXPECT_EQ(closed(), BigInteger());
    // Three items from each of the twelve.
    EXPECT_EQ(has().items.size(), 36u);
}

TEST_F(ItemsTest, AnOfferCanBeTakenBack) {
    auto sword = have(NftType::KnightWeaponRare1);
    world->change([&] { addChests(*world, ann, "chest-basic", "1", 2); });
    offer(sword, zelt(30));
    ask("CreateOfferUser", wire::CreateOfferUserRequest{"chest-basic", "1", zelt(50).text()});
    // The offered chest is taken off at once, not only when it is sold.
    EXPECT_EQ(account().chests.at(0).balance, BigInteger(1));
    pass();
    // The list is a copy, so offers may be cancelled while it is gone through.
    for (auto& offer : offersOf(ann))
        ask("UpdateOfferUser",
            wire::UpdateOfferUserRequest{std::to_string(offer.id), wire::UpdateOfferUserAction::Cancel});
    pass();
    EXPECT_TRUE(owns(sword));
    EXPECT_EQ(account().chests.at(0).balance, BigInteger(2));
}

TEST_F(ItemsTest, TheMarketLivesThoughTheServerWasOff) {
    auto& table = world->catalogue().market;
    // Gives the market time to put up its own offers first.
    pass(1);
    auto openOffers = [&] {
        int count = 0;
        world->offers.each([&](auto&, auto&) { ++count; });
        return count;
    };
    EXPECT_EQ(openOffers(), table.open);
    std::vector<std::string> cheap, dear;
    for (int i = 0; i < 30; ++i) {
        // One sword at 79 and one at 81 hundredths of the value: the limit up to which the market
        // buys lies between them.
        auto value = marketValue(*world, *findItem(has(), cheap.emplace_back(have(NftType::KnightWeaponRare1))));
        offer(cheap.back(), value * BigInteger(79) / BigInteger(100));
        offer(dear.emplace_back(have(NftType::KnightWeaponRare1)), value * BigInteger(81) / BigInteger(100));
    }
    // The offers have to be up before the days begin to count.
    pass(2);
    // Three days in one step, as when the server was off and starts again.
    pass(3 * 86400);
    auto left = int(offersOf(ann).size());
    EXPECT_LT(left, 60);
    // Sales vary by chance, so only bounds are checked. The 15 allow for days on which more than
    // the usual number is bought.
    EXPECT_GT(left, 60 - 3 * table.purchasesPerDay - 15) << "a few a day";
    pass(60 * 86400);
    EXPECT_EQ(offersOf(ann).size(), 30u) << "only what is cheap enough";
    // Ann's 30 dear ones come on top of the market's own, whose number has stayed the same.
    EXPECT_EQ(openOffers(), table.open + 30);
}

// Or everybody would open chests for a living.
TEST_F(ItemsTest, AChestIsWorthItsPriceButNotForSelling) {
    for (auto& chest : world->catalogue().chests) {
        // A free chest has no price to divide by.
        if (chest.price == "0") continue;
        BigInteger price, worth;
        BigInteger::parse(chest.price, price);
        // Enough of them for luck to even out, so that the bounds below can be narrow.
        constexpr int count = 3000;
        world->change([&] {
            for (int i = 0; i < count; ++i)
                for (auto& item : chestItems(*world, ann, chest)) worth += marketValue(*world, item);
        });
        // The average worth of one chest as a part of its price: 3000 chests with items worth 2400
        // times the price would give 0.8.
        auto share = worth.approximate() / count / price.approximate();
        EXPECT_GT(share, 0.7) << chest.collection;
        // Sold to the market at the most it pays, the content must bring back less than 95
        // hundredths of the price.
        EXPECT_LT(share * world->catalogue().market.paidAtMost, 0.95) << chest.collection;
    }
}

TEST_F(ItemsTest, WhatANewcomerFindsMakesOneOfHisHeroesStronger) {
    for (int i = 0; i < 20; ++i) {
        wire::PendingChest chest;
        world->change([&] {
            // Ann is fitted out as a newcomer again in each round, so every chest is opened from
            // the same start.
            equip(*world, ann, world->catalogue().players.fresh);
            chest = openChests(*world, ann, NftType::MiscChestSftBasic, 1);
        });
        for (auto& item : chest.items) {
            // The measure is the starter item for the same hero and the same place, and the one
            // found must be better, not merely as good.
            auto& kind = *world->catalogue().find(item.type, item.level);
            EXPECT_GT(powerOf(*world, item), powerOfStarter(*world, kind.pawnType, kind.category)) << nameOf(item.type);
        }
    }
}

TEST_F(ItemsTest, EveryOutfitHasAnArmyToPlayWith) {
    auto& tables = world->catalogue().players;
    for (auto* outfit : {&tables.fresh, &tables.week, &tables.rich}) {
        world->change([&] { equip(*world, ann, *outfit); });
        EXPECT_TRUE(faultsOf(*world, ann, wire::ArmoryType::Ranked).empty());
        EXPECT_EQ(int(has().sockets.size()), outfit->sockets);
        // Counts the items whose nonNft equals tradable, and there may be none: a tradable outfit
        // has no virtual item, and one that isn't tradable has only virtual ones.
        EXPECT_EQ(std::ranges::count(has().items, outfit->tradable, &wire::NakamaItem::nonNft), 0);
    }
}

TEST_F(ItemsTest, ANewRankLeavesItemsToClaim) {
    world->change([&] {
        // Chosen so that the win below leads to a rank higher than her best so far.
        world->accounts.change(ann).profile.rankingStars = 11;
        world->accounts.change(ann).profile.maxRank = wire::Rank::PeasantIII;
        // No match is played: its setup is written by hand, and bookMatch is given a result in
        // which A, that is Ann, has won.
        auto& setup = world->matches.change("match").setup;
        setup.mode = "ranked", setup.a.userId = ann, setup.b.isComputer = true, setup.b.userId = ann;
    });
    wire::MatchResultResponse result;
    result.winningPlayer = wire::Player::A;
    bookMatch(*world, "match", toJson(result));
    auto waiting = fromJson<wire::GetClaimableItemsResponse>(ask("GetClaimableItems", Nothing{}).data).sft;
    ASSERT_EQ(waiting.size(), 1u);
    auto claim = [&] { return ask("ClaimItems", wire::ClaimItemsRequest{waiting[0].collection, waiting[0].nonce}); };
    EXPECT_FALSE(claim().isError());
    // The second claim comes before any time has passed, so the first must have taken the items
    // off the list already.
    EXPECT_TRUE(claim().isError());
    pass();
    // What was shown as waiting is the number of items that arrive.
    EXPECT_EQ(BigInteger(account().pendingChests.back().items.size()), waiting[0].balance);
    EXPECT_TRUE(account().claimable.empty());
}

TEST_F(ItemsTest, WhatWasAnsweredIsCarriedOutAfterTheServerWasKilled) {
    auto swords = have(3, NftType::KnightWeaponRare1);
    // There is no pass after these two requests, so they are accepted but not carried out when the
    // files are copied.
    ask("Merge", wire::MergeRequest{swords[0], swords[1], swords[2]});
    ask("BuyChest", wire::BuyChestRequest{NftType::MiscChestSftBasic, "chest-basic", "1", 2});
    // Copied while the world is still open, as a kill would leave them. The log goes along because
    // the latest changes may be only there.
    for (auto* part : {"", "-wal"})    // nothing is written at the end
        std::filesystem::copy(folder / (std::string("world.db") + part), folder / (std::string("left.db") + part));
    auto left = settings();
    left.dataFile = folder / "left.db";
    // The new world is made before the old one is closed, which works because each has a file of
    // its own.
    world = std::make_unique<World>(left);
    EXPECT_TRUE(ask("DustItems", wire::NftsRequest{{swords[0]}}).isError()) << "still held";
    pass();
    ASSERT_EQ(has().items.size(), 1u);
    EXPECT_EQ(has().items[0].level, Level::Two);
    EXPECT_EQ(account().chests.at(0).balance, BigInteger(2));
    // Two chests at 40 each, paid once and not again after the start.
    EXPECT_EQ(account().profile.tokenBalance, zelt(1000 - 80));
}

}
}
