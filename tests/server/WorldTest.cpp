/*
 * Plays the server's world in-process, without a network, and checks that its rules hold. The
 * fixture signs in four players on a world with a stepped clock and a data file of its own; calls
 * go through the function table as JSON, and notifications come back through the deliver hook.
 * Much of what a call starts is settled only when the clock has moved and passTime has run, so
 * many tests advance, pass time and then look. One long random test checks balances, ownership,
 * notifications and the file after calls of many kinds; the others each follow one rule with
 * chosen numbers.
 */
#include "protocol/Faces.h"
#include "protocol/RecurringRewards.h"
#include "protocol/SeasonPass.h"
#include "tests/server/Requests.h"

#include "engine/base/Enums.h"
#include "engine/base/Log.h"
#include "server/Armies.h"
#include "server/Functions.h"
#include "server/Items.h"
#include "server/Market.h"
#include "server/MatchRewards.h"
#include "server/NewPlayers.h"
#include "server/OlderWorlds.h"
#include "server/Rewards.h"
#include "server/Rivals.h"
#include "server/Seasons.h"
#include "server/SignIn.h"

#include <gmock/gmock.h>

namespace tindlewick::server {
namespace {

// One reward notification and who got it. The deliver hook collects these, and checkRewards
// compares them with what the player then really has.
struct Told {
    std::string user;
    wire::ReceivedReward rewards;
};

/// What a player's game knows, as it was read once and told since.
struct Known {
    // Items and gems are kept as JSON text, so that comparing two of these notices a change in any
    // field that is written, not only in which ids exist.
    std::map<std::string, std::string> items, socketed;    // by id, as JSON
    std::map<std::string, std::vector<std::string>> sockets;
    std::map<items::Rarity, BigInteger> dust;
    bool operator==(const Known&) const = default;

    // Starts from nothing, so whatever was known before is forgotten. Amounts of zero are left out
    // here and in hear; otherwise a rarity used up and one never owned would count as different.
    void read(const wire::ReadAllItemResponse& all, const wire::GetDustResponse& has) {
        *this = {};
        for (auto& item : all.items) items[item.nft] = toJson(item);
        for (auto& gem : all.socketedGems) socketed[gem.nft] = toJson(gem);
        for (auto& [id, gems] : all.sockets) sockets[id] = gems;
        for (auto& [rarity, amount] : has.dust.available)
            if (amount != BigInteger()) dust[rarity] = amount;
    }
    // Applies one notification as a game would. Codes that are not handled here change nothing, so
    // a change the server tells in no handled way shows up as a difference from inWorld.
    void hear(wire::NotificationCode code, const std::string& content) {
        if (code == wire::NotificationCode::DustUpdate) {
            // The notification carries the whole purse and not a difference, so the old amounts go
            // first; a rarity it doesn't name is then gone.
            dust.clear();
            for (auto& [rarity, amount] : fromJson<wire::DustUpdateNotification>(content).dust)
                if (amount != BigInteger()) dust[rarity] = amount;
        } else if (code == wire::NotificationCode::ItemLost) {
            auto lost = fromJson<wire::ItemNotification>(content);
            items.erase(lost.item.nft);
            for (auto& gem : lost.socketedGems) socketed.erase(gem.nft);
        } else if (code == wire::NotificationCode::ItemUpdates) {
            auto update = fromJson<wire::ItemsNotification>(content);
            // The losses of an update are applied before its gains, in whatever order they are
            // listed. An item that changed comes as both: taken the other way round, the new state
            // would be reported as a duplicate and then erased, and the item would be missing.
            for (auto type : {wire::UpdateType::Lost, wire::UpdateType::Received})
                for (auto& [kind, item] : update.items) {
                    if (kind != type) continue;
                    bool isReceived = type == wire::UpdateType::Received;
                    if (isReceived) EXPECT_FALSE(items.contains(item.nft)) << item.nft << " came twice";
                    if (isReceived) items[item.nft] = toJson(item);
                    else items.erase(item.nft), sockets.erase(item.nft);
                    // The same socket list serves both passes: it says which gems leave with the
                    // old state and which come with the new one. An item without an entry here has
                    // no gems to move.
                    auto* in = update.sockets.find(item.nft);
                    if (!in) continue;
                    if (isReceived) sockets[item.nft] = *in;
                    for (auto& gem : update.socketedGems) {
                        // The gems of all items in the update lie in one list, so those that sit
                        // in other items are passed over.
                        if (std::ranges::find(*in, gem.nft) == in->end()) continue;
                        if (isReceived) socketed[gem.nft] = toJson(gem);
                        else socketed.erase(gem.nft);
                    }
                }
        }
    }
};

// The order of the members matters: the clock and the folder must exist before the world that is
// made from them. The folder has a random name, so tests running side by side don't share a data
// file.
struct WorldTest : testing::Test {
    std::shared_ptr<SteppedClock> clock = std::make_shared<SteppedClock>();
    std::filesystem::path folder = std::filesystem::temp_directory_path() / Guid::random().text();
    World world{{.dataFile = folder / "world.db", .clock = clock}};
    Functions functions;
    std::vector<std::string> players;
    std::vector<Told> told;
    std::vector<wire::NotificationCode> codes;    // of all notifications but those of achievements
    std::map<std::string, Known> known;

    WorldTest() {
        for (auto* device : {"device-of-ann", "device-of-ben", "device-of-cleo", "device-of-dan"}) {
            players.push_back(signIn(world, "device", {{"id", device}}, true, "").userId);
            // A copy, so the catalogue itself stays as it is while the numbers for these tests are
            // set.
            auto outfit = world.catalogue().players.rich;
            outfit.items = 30, outfit.gems = 84, outfit.sockets = 10;
            // The player was added just above, so the count runs from 1 to 4: the first and the
            // third (ann and cleo) are equipped, while ben and dan stay beginners. Several tests
            // rely on that difference.
            if (players.size() % 2 == 0) continue;
            world.change([&] {
                equip(world, players.back(), outfit);
                auto& account = world.accounts.change(players.back());
                account.claimable = {{"chest-basic", "1", "", 120}};
                account.profile.lockedBalance = {{"LOCKED", "1", "", BigInteger(9'000'000'000'000'000'000)}};
                addPoints(world, players.back(), 300);
            });
        }
        // The news of the setup goes out before the hook below is in place, so told, codes and
        // known begin empty.
        world.tellNews();
        // Looks at the first notification of a list. Other messages, such as stream data, have no
        // list and are passed over. A test may put its own hook here, and then nothing is recorded
        // in told, codes or known any more.
        world.deliver = [this](const std::string& user, const net::ServerMessage& message) {
            auto* list = std::get_if<net::NotificationList>(&message.body);
            auto code = list ? wire::NotificationCode(list->notifications[0].code) : wire::NotificationCode::None;
            if (list && code != wire::NotificationCode::AchievementProgress) codes.push_back(code);
            if (list) known[user].hear(code, list->notifications[0].content);
            if (code == wire::NotificationCode::RewardReceived)
                told.push_back(
                    {user, fromJson<wire::RewardReceivedNotification>(list->notifications[0].content).rewards});
        };
    }

    // Drops the error code and hands out the data alone. Tests that expect a refusal compare this
    // with an empty string; those that need the reason read the whole RpcResponse themselves.
    std::string data(const std::string& name, const std::string& user, const std::string& payload = whole) {
        return fromJson<wire::RpcResponse>(functions.call(world, name, user, payload)).data;
    }
    template <class T> T read(const char* name, const std::string& user) { return fromJson<T>(data(name, user)); }
    Reads readAll(const std::string& user) {
        Reads reads;
        for (auto* name : everyRead) reads.set(name, data(name, user));
        reads.set("ReadAllOffer", data("ReadAllOffer", user));
        return reads;
    }

    ~WorldTest() override { std::filesystem::remove_all(folder); }

    // A server that is killed now leaves this; nothing is written at its end.
    void checkFile() {
        // Copies the database while the world still has it open, together with SQLite's
        // write-ahead log, where the latest commits may still be. The main file alone could lack
        // them. Copies of an earlier check are overwritten.
        auto left = folder / "left.db";
        for (auto* part : {"", "-wal"})
            std::filesystem::copy_file(folder / (std::string("world.db") + part), left.string() + part,
                                       std::filesystem::copy_options::overwrite_existing);
        // A second world reads the copy with the same clock, so that no difference in time can
        // change what it loads.
        World after({.dataFile = left, .clock = clock});
        auto compare = [](auto& table, auto& other) {
            table.each([&](auto& id, auto& entry) {
                auto* kept = other.find(id);
                ASSERT_TRUE(kept) << id;
                ASSERT_EQ(toJson(entry), toJson(*kept));
            });
            // The other direction: an entry deleted in the running world must not be found in the
            // file. The loop above can't see that, as it walks only through what still exists.
            other.each([&](auto& id, auto&) { ASSERT_TRUE(table.find(id)) << id << " came back"; });
        };
        compare(world.accounts, after.accounts);
        compare(world.belongings, after.belongings);
        compare(world.offers, after.offers);
        compare(world.matches, after.matches);
        // The counter of items has to survive too, since checkBalances tells items apart by these
        // numbers.
        ASSERT_EQ(world.itemNumber(), after.itemNumber());
    }

    // What a game would know if it read everything anew; the random test holds it against what was
    // pieced together from notifications.
    Known inWorld(const std::string& user) {
        Known known;
        known.read(read<wire::ReadAllItemResponse>("ReadAllItem", user), read<wire::GetDustResponse>("GetDust", user));
        return known;
    }

    // Checks what must hold after any call: nothing is negative, each balance equals what was
    // booked in less what was booked out, each item has one owner, and sockets and armies name
    // only things the player has.
    void checkBalances() {
        // One flag for each number up to the highest given out, hence the one more. Goods on offer
        // are marked first, so an item that is for sale and still lies with a player is found as
        // having two owners.
        std::vector<bool> owned(std::size_t(world.itemNumber() + 1));
        world.offers.each([&](auto&, auto& offer) {
            for (auto* things : {&offer.goods.items, &offer.goods.gems})
                for (auto& item : *things) owned[std::size_t(item.nonce)] = true;
        });
        for (auto& id : players) {
            auto& account = world.account(id);
            auto& profile = account.profile;
            ASSERT_GE(profile.premiumBalance, 0);
            ASSERT_GE(profile.runestoneBalance, 0);
            ASSERT_GE(profile.tokenBalance, BigInteger());
            for (auto& chest : account.chests) ASSERT_GE(chest.balance, BigInteger());
            // Goes through the declared currencies and not through the turnover, so a currency
            // without a booking entry fails here instead of being skipped.
            for (auto& currency : enumeratorsOf<Currency>().declared) {
                auto* booked = account.turnover.find(Currency(currency.value));
                ASSERT_TRUE(booked);
                ASSERT_EQ(balanceOf(account, Currency(currency.value)), booked->received - booked->spent)
                    << currency.name;
            }
            for (auto& [rarity, dust] : account.dust) ASSERT_GE(dust, 0);
            for (auto& [type, energy] : account.energies) ASSERT_GE(energy.amount, 0);
            auto& has = *world.belongings.find(id);
            for (auto* things : {&has.items, &has.gems})
                for (auto& item : *things) {
                    ASSERT_EQ(item.owner, id);
                    ASSERT_FALSE(owned[std::size_t(item.nonce)]) << item.nft << " has two owners";
                    owned[std::size_t(item.nonce)] = true;
                }
            for (auto& [item, sockets] : has.sockets) {
                ASSERT_TRUE(findItem(has, item));
                for (auto& gem : sockets)
                    ASSERT_TRUE(gem.empty()
                                || std::ranges::find(has.gems, gem, &wire::NakamaItem::nft) != has.gems.end());
            }
            for (auto& [type, army] : has.armories)
                for (auto& pawn : army)
                    for (auto& [slot, item] : pawn.equipment)
                        ASSERT_TRUE(item.empty() || item == "+" || findItem(has, item));
        }
    }
    // Holds each reward that was told against what the player can read afterwards. It must run
    // after tellNews, which fills told, and before is the caller's account as copied ahead of the
    // call.
    void checkRewards(const Account& before) {
        for (auto& [user, rewards] : told) {
            auto items = read<wire::ReadAllItemResponse>("ReadAllItem", user).items;
            for (auto& item : rewards.mintedVirtualItems)
                EXPECT_NE(std::ranges::find(items, item.nft, &wire::NakamaItem::nft), items.end()) << item.nft;
            auto chests = read<wire::GetPendingChestsResponse>("GetPendingChests", user).pendingChests;
            for (auto& chest : rewards.pendingChests)
                EXPECT_NE(std::ranges::find(chests, chest.transactionId, &wire::PendingChest::transactionId),
                          chests.end());
            auto dust = read<wire::GetDustResponse>("GetDust", user).dust.available;
            // Only a lower bound, because the player may have had dust before.
            for (auto& [rarity, amount] : rewards.dust) EXPECT_GE(*dust.find(rarity), BigInteger(amount));
            auto boosters = read<wire::GetBoostersResponse>("GetBoosters", user).boosters;
            for (auto& booster : rewards.boosters) EXPECT_TRUE(boosters.contains(booster.boosterType));
            // The exact sums below need the state before the call, and that was kept for the
            // caller alone.
            if (user != before.profile.userId) continue;
            auto received = [&](const Account& account, Currency currency) {
                return account.turnover.find(currency)->received;
            };
            auto& after = world.account(user);
            // Compares what was ever received and not the balance, as the same call may also have
            // spent some: whoever pays 50 and wins 20 has received 20 more, though the balance
            // fell by 30.
            EXPECT_EQ(received(after, Currency::Runestones),
                      received(before, Currency::Runestones) + rewards.runestones);
            EXPECT_EQ(received(after, Currency::PremiumCurrency),
                      received(before, Currency::PremiumCurrency) + rewards.premiumCurrency);
        }
        told.clear();
    }
};

// Another seed: --gtest_filter=WorldTest.* --gtest_shuffle --gtest_random_seed=N; --gtest_repeat goes on from there.
TEST_F(WorldTest, NothingIsLostOrDoubledInTenThousandCalls) {
    // GoogleTest reports 0 as its seed unless tests are shuffled, so a plain run starts from 1 and
    // draws the same numbers each time.
    Random random(std::uint64_t(testing::UnitTest::GetInstance()->random_seed()) + 1);
    auto names = functions.names();
    // The checks after each call look up all four accounts, so none may disappear on the way.
    std::erase(names, "DeleteAccount");
    std::vector<Requests> requests;
    for (auto& id : players) {
        requests.emplace_back(readAll(id));
        known[id] = inWorld(id);
    }
    std::map<std::string, int> done;
    // Whoever trades up needs twelve things alike, which not every ten thousand calls leave together.
    for (int i = 0; (i < 10'000 || (i < 40'000 && !done["TradeUpExecute"])) && !HasFailure(); ++i) {
        auto who = std::size_t(random.range(0, 4));
        // The upper end of range is not included: nine times in ten the caller uses what he has
        // read himself, otherwise what a random player has, who may also be himself. Such requests
        // name things of others, which the server must not hand out.
        auto whose = random.range(0, 10) ? who : std::size_t(random.range(0, 4));    // now and then what others have
        auto name = names[std::size_t(random.range(0, int(names.size())))];
        bool isPaying = !requests[who].purchaseId.empty() && !random.range(0, 4);    // before it is too old
        if (isPaying) name = "ConfirmPurchasePremiumCurrency";
        else if (i >= 10'000 && random.range(0, 2)) name = "TradeUpExecute";
        SCOPED_TRACE(name);
        // Only the rewards of this one call may be in the list, or the sums in checkRewards would
        // not add up.
        told.clear();
        auto before = world.account(players[who]);
        // Each request gets a generator of its own, seeded by a single draw. How many numbers a
        // request uses thus doesn't shift the choices that follow it.
        auto request = requests[whose].make(name, Random(random.next()));
        auto answer = fromJson<wire::RpcResponse>(functions.call(world, name, players[who], request));
        // Counts successes, and also makes an entry of 0 for a function that was refused.
        done[name] += !answer.isError();
        // Half the time the id is kept after the confirmation, so the same purchase is confirmed
        // again later; were it credited twice without being booked, checkBalances would show it.
        if (isPaying && random.range(0, 2)) requests[who].purchaseId.clear();
        if (name == "CreatePurchase" && !answer.isError())
            if (auto purchase = fromJson<wire::CreatePurchaseResponse>(answer.data);
                purchase.type == wire::ProviderType::PremiumCurrency)
                requests[who].purchaseId = purchase.purchaseId;
        // Sends out what the call left to tell; only then do told and known hold it for the checks
        // below.
        world.tellNews();
        checkBalances();
        checkRewards(before);
        // Requests are built from what was read up to some time ago, as in a game that runs for a
        // while, and are renewed now and then for the caller. A new Requests knows of no purchase,
        // so the open one is carried over.
        if (i % 50 == 0) {
            auto purchase = requests[who].purchaseId;
            requests[who] = Requests(readAll(players[who]));
            requests[who].purchaseId = purchase;
        }
        if (i % 50 == 0) {
            // From one second to a little over eight hours, so payouts, refills and changes of day
            // fall in between. About once in ten times the transactions due are set to fail, which
            // has to leave the balances right as well.
            clock->advance(random.range(1, 30'000));
            world.transactionsToFail = random.range(0, 10) == 0;
            world.passTime();
            for (auto& id : players) ASSERT_EQ(known[id], inWorld(id)) << "something wasn't told";
        }
        if (i % 1000 == 0) checkFile();
    }
    int sum = 0;
    for (auto& [name, count] : done) sum += count;
    // Random requests could all be refused and every check would still pass. So each of these must
    // have succeeded at least once, and more than 5000 calls altogether.
    for (auto* name : {"Merge",       "MultiMerge",      "DustItems",       "MintGem",
                       "MergeGems",   "CreateSocket",    "SocketGem",       "SocketAll",
                       "UnsocketGem", "TradeUpExecute",  "ClaimGems",       "OpenChest",
                       "BuyChest",    "BuyAndOpenChest", "BuyChestLocked",  "BuyAndOpenChestLocked",
                       "ClaimItems",  "CreateOfferUser", "UpdateOfferUser", "ConfirmPurchasePremiumCurrency",
                       "LevelUpHero", "ApplyRunestones", "ResetHero"})
        EXPECT_GT(done[name], 0) << name << " never got a request that makes sense";
    EXPECT_GT(sum, 5000);
}

// Tries to reach into somebody else's things in several ways: read a private field, wear another's
// weapon, dismiss another's hero. The last call spends more than a beginner has and must leave his
// balance untouched.
TEST_F(WorldTest, WhatBelongsToOthersStaysTheirs) {
    auto &ann = players[0], &ben = players[1], &cleo = players[2];
    auto codeOf = [&](const std::string& name, const std::string& user, const std::string& payload) {
        return int(fromJson<wire::RpcResponse>(functions.call(world, name, user, payload)).errorCode);
    };
    world.change([&] { world.accounts.change(ben).profile.email = "ben@example.com"; });
    auto asked = data("GetProfile", ann, fmt::format(R"({{"userId":"{}"}})", ben));
    EXPECT_EQ(fromJson<wire::GetProfileResponse>(asked).email, "");

    auto army = read<wire::ReadAllPawnsResponse>("ReadAllPawns", ann).pawns;
    army[0].equipment.set(items::Category::Weapon, world.belongings.find(cleo)->items[0].nft);
    EXPECT_EQ(codeOf("SavePawns", ann, toJson(wire::SaveArmoryPawnsRequest{army})), int(wire::ErrorCode::InvalidItem));
    auto hero = world.belongings.find(cleo)->heroes.back().id;
    EXPECT_NE(codeOf("DismissMercenary", ann, toJson(wire::HeroRequest{hero})), 0);
    EXPECT_NE(codeOf("AssetsBuyEnergy", ben, R"({"type":"CashGames","amount":5,"price":250})"), 0) << "too dear";
    EXPECT_EQ(world.account(ben).profile.premiumBalance, world.catalogue().players.fresh.premium);
}

// The flag says whether a missed day is claimed or today's. After the first day is claimed and two
// days pass, it is day 3: day 1 is claimed, day 2 was missed, day 3 is open and day 4 not yet. The
// late claim works once, for day 2, and today's can still follow.
TEST_F(WorldTest, AMissedDayOfAStreakCostsPremiumOnce) {
    auto& ann = players[0];
    auto claim = [&](bool late) {
        auto payload = toJson(wire::ClaimDailyLoginRewardRequest{late});
        return !fromJson<wire::RpcResponse>(functions.call(world, "ClaimDailyLoginReward", ann, payload)).isError();
    };
    EXPECT_FALSE(claim(true)) << "nothing was missed";
    EXPECT_TRUE(claim(false));
    EXPECT_FALSE(claim(false));
    clock->advance(2 * 86400);
    auto streak = read<wire::GetDailyLoginRewardsResponse>("GetDailyLoginRewards", ann);
    EXPECT_EQ(streak.currentDay, 3);
    std::vector<wire::RewardClaimState> states;
    for (auto& reward : streak.dailyLoginRewards) states.push_back(reward.state);
    using enum wire::RewardClaimState;
    // Only the first four days matter here; those after them are cut off before comparing.
    states.resize(4);
    EXPECT_EQ(states, (std::vector{Claimed, Unclaimed, Claimable, Unclaimed}));
    EXPECT_TRUE(claim(true));
    EXPECT_FALSE(claim(true));
    EXPECT_TRUE(claim(false));
}

// Two matches with 1000 each wait to be claimed. The first claim takes one ticket, and a second
// for the same match is refused. Then the tickets are set to nothing, and the refused claim must
// leave the coins of the other match where they are.
TEST_F(WorldTest, TheCoinsOfAMatchCostATicketAndAreTakenOnce) {
    auto& ann = players[0];
    constexpr auto tickets = assets::EnergyType::CashGames;
    auto left = [&] { return energyNow(world, world.account(ann), tickets); };
    auto claim = [&](const std::string& match) {
        return !fromJson<wire::RpcResponse>(
                    functions.call(world, "ClaimMatchZelt", ann, toJson(wire::MatchIdRequest{match})))
                    .isError();
    };
    for (auto* id : {"one", "two"})
        world.change([&] { world.accounts.change(ann).unclaimedZelt.set(id, BigInteger(1000)); });
    const float before = left();
    EXPECT_TRUE(claim("one"));
    EXPECT_FALSE(claim("one"));
    // Energy is a float worked out for the present moment, so it is compared with a little room.
    EXPECT_NEAR(left(), before - 1, 0.01f);
    world.change([&] { changeEnergy(world, ann, tickets, -left()); });
    EXPECT_FALSE(claim("two"));
    EXPECT_TRUE(world.account(ann).unclaimedZelt.contains("two")) << "it waits for a ticket";
}

TEST_F(WorldTest, CoinsWhosePayoutFailsWaitForAnotherClaim) {
    auto& ann = players[0];
    auto& account = world.account(ann);
    const auto before = account.profile.tokenBalance;
    // One claim from call to settlement: the coins stop being claimable as soon as the call is
    // answered, so they can't be claimed twice while under way. Whether the payout fails is set
    // before the time passes in which it settles.
    auto claim = [&](const char* name, const std::string& payload, bool fails) {
        EXPECT_NE(data(name, ann, payload), "");
        EXPECT_EQ(claimableZelt(world, account), BigInteger()) << "it is on its way";
        world.transactionsToFail = fails;
        clock->advance(2);
        world.passTime();
    };
    const auto one = toJson(wire::MatchIdRequest{"one"}), two = toJson(wire::MatchIdRequest{"two"});
    auto win = [&](const char* id) {
        world.change([&] { world.accounts.change(ann).unclaimedZelt.set(id, BigInteger(1000)); });
    };
    win("one");
    claim("ClaimMatchZelt", one, true);
    EXPECT_EQ(claimableZelt(world, account), BigInteger(1000)) << "all of it";
    claim("Claim", whole, true);
    EXPECT_EQ(claimableZelt(world, account), BigInteger(1000));
    win("two");
    // One claim is still under way when the next is made: 1000 go with this match and Claim takes
    // the 1000 that came back twice. Both settle together and give 2000, neither lost nor paid
    // double.
    data("ClaimMatchZelt", ann, two);
    claim("Claim", whole, false);
    EXPECT_EQ(account.profile.tokenBalance, before + BigInteger(2000));
    EXPECT_EQ(claimableZelt(world, account), BigInteger());
}

TEST_F(WorldTest, ANewRankBringsZELTThatBuysChestsAlone) {
    auto& ben = players[1];
    auto& profile = world.account(ben).profile;
    world.change([&] {
        auto& setup = world.matches.change("one").setup;
        setup.mode = "ranked", setup.a.userId = ben, setup.b.isComputer = true;
        // Stops one star short of the new rank, so that the single win booked below is enough to
        // reach it, whatever number of stars the catalogue asks for.
        auto& stars = world.accounts.change(ben).profile.rankingStars;
        while (rankOf(world, stars + 1) < wire::Rank::SquireI) ++stars;
    });
    wire::MatchResultResponse won;
    won.winningPlayer = wire::Player::A, won.rewardMultiplierA = 1;
    bookMatch(world, "one", toJson(won));
    EXPECT_EQ(profile.currentRank, wire::Rank::SquireI);
    // The present goes to the locked balance, while the free one stays at zero: it can't be taken
    // out as coins.
    EXPECT_EQ(profile.lockedBalance.at(0).balance, world.catalogue().promotionZelt);
    EXPECT_EQ(profile.tokenBalance, BigInteger());
}

TEST_F(WorldTest, OnlyWhoFoughtLearnsFromIt) {
    auto& ann = players[0];
    const auto fighter = world.belongings.find(ann)->heroes[1].id;
    world.change([&] {
        auto& setup = world.matches.change("one").setup;
        setup.a.userId = ann, setup.b.isComputer = true;
    });
    wire::MatchResultResponse told;
    told.winningPlayer = wire::Player::A, told.rewardMultiplierA = 1;
    // The result names one hero, with no experience. The booked result must list the others as
    // well, marked as unused, and the experience is worked out by the server: above zero for the
    // fighter and not for the rest.
    told.playerResults = {{.player = wire::Player::A, .heroXPChange = {{fighter, 0, true}}}};
    auto changes = bookMatch(world, "one", toJson(told)).playerResults.at(0).heroXPChange;
    EXPECT_GT(changes.size(), 1u);
    for (auto& change : changes) {
        EXPECT_EQ(change.used, change.heroId == fighter);
        EXPECT_EQ(change.xp > 0, change.heroId == fighter);
    }
}

TEST_F(WorldTest, ExperienceFillsALevelAndThePlayerRaisesIt) {
    auto& ann = players[0];
    // Returns a copy made at each call, so every use below sees the hero as he is at that moment.
    auto hero = [&] { return world.belongings.find(ann)->heroes[0]; };
    auto& definition = world.catalogue().hero(hero().heroType);
    auto asked = [&](const char* name, const std::string& payload) {
        return !fromJson<wire::RpcResponse>(functions.call(world, name, ann, payload)).isError();
    };
    auto levelUp = [&] { return asked("LevelUpHero", toJson(wire::HeroRequest{hero().id})); };
    world.change(
        [&] { world.belongings.change(ann).heroes[0].level = 1, world.belongings.change(ann).heroes[0].exp = 0; });
    wire::MatchResultResponse result;
    result.winningPlayer = wire::Player::A, result.rewardMultiplierA = 2;
    EXPECT_FALSE(levelUp());
    for (auto* id : {"one", "two"}) {
        world.change([&] {
            auto& setup = world.matches.change(id).setup;
            setup.a.userId = ann, setup.b.isComputer = true;
        });
        bookMatch(world, id, toJson(result));
        // Both rounds expect the same number: the first match fills the level, and the second must
        // not push the experience beyond it, since only the player's own call raises the level.
        EXPECT_EQ(hero().exp, float(definition.levelExperienceSteps[1])) << "a full level takes no more";
    }
    EXPECT_TRUE(levelUp());
    EXPECT_EQ(hero().level, 2);

    // Some levels have their price, and runestones stop at what is missing.
    auto& [priced, cost] = *definition.levelUpCost.begin();
    auto feed = [&] { return asked("ApplyRunestones", toJson(wire::ApplyRunestonesRequest{hero().id, 100})); };
    while (hero().level < priced - 1) EXPECT_TRUE(feed() && levelUp());
    EXPECT_TRUE(feed());
    // The experience is full now, so a second helping is refused, and the balance read next
    // changes only by the price of the level.
    EXPECT_FALSE(feed());
    auto& profile = world.account(ann).profile;
    auto runestones = profile.runestoneBalance;
    auto zelt = profile.tokenBalance;
    EXPECT_TRUE(levelUp());
    EXPECT_EQ(profile.runestoneBalance, runestones - cost.runestones);
    EXPECT_EQ(profile.tokenBalance, zelt - cost.zelt);

    // Sent this way the call only tells what a reset would give back, and the hero keeps his
    // level. The same function with a plain HeroRequest carries it out, and the balance must then
    // have grown by just the amount told before.
    auto reset = data("ResetHero", ann, toJson(wire::ResetHeroRequest{hero().id}));
    EXPECT_EQ(hero().level, priced) << "only asked";
    EXPECT_TRUE(asked("ResetHero", toJson(wire::HeroRequest{hero().id})));
    EXPECT_EQ(hero().level, 1);
    EXPECT_EQ(profile.runestoneBalance,
              runestones - cost.runestones + fromJson<wire::ResetHeroResponse>(reset).rewards.at(0).amount);
    EXPECT_TRUE(asked("DismissMercenary", toJson(wire::HeroRequest{hero().id})));
    // The dismissed hero may have stood in an army; each army must still have its ten places.
    for (auto& [type, army] : world.belongings.find(ann)->armories) EXPECT_EQ(army.size(), 10u);
}

// For each kind, every step up to level 30 must add hitpoints and also raise the sum of attack,
// defense and self-healing. Comparing the sum leaves open which of the three grows at a given
// level.
TEST_F(WorldTest, EveryLevelMakesAHeroTougherAndRaisesOneMoreNumber) {
    for (auto& kind : world.catalogue().heroes)
        for (int level = 2; level <= 30; ++level) {
            const auto before = kind.GetAttributes(level - 1).numbers(), now = kind.GetAttributes(level).numbers();
            EXPECT_GT(now.hitpoints, before.hitpoints) << nameOf(kind.heroType) << level;
            EXPECT_GT(now.attack + now.defense + now.selfHeal, before.attack + before.defense + before.selfHeal)
                << nameOf(kind.heroType) << level;
        }
}

TEST_F(WorldTest, RivalsAreAsStrongAsThePlayerIsDoing) {
    auto& ann = players[0];
    int played = 0;
    // Books one match under a new id and returns the challenge that follows from it. How close it
    // was is read from the pawns the player lost, so the tests below vary winner, losses, mode and
    // whether the other side is a computer.
    auto after = [&](wire::Player winner, int lost, const char* mode = "ranked", bool isRival = true) {
        const auto id = fmt::format("match{}", ++played);
        world.change([&] {
            auto& setup = world.matches.change(id).setup;
            setup.mode = mode, setup.a.userId = ann, setup.b.userId = players[1], setup.b.isComputer = isRival;
        });
        wire::MatchResultResponse result;
        result.winningPlayer = winner;
        auto told = toJson(result);
        // The counts are added as text: the closing brace is taken off and the rest appended, so
        // that {...} becomes {...,"countsA":{"PawnsLost":8},"countsB":{}}. That works only while
        // the result is written as an object that isn't empty.
        told.pop_back();
        bookMatch(world, id, fmt::format(R"({},"countsA":{{"PawnsLost":{}}},"countsB":{{}}}})", told, lost));
        return world.account(ann).challenge;
    };
    using enum wire::Player;
    EXPECT_EQ(after(B, 8), 1) << "the first one comes only once";
    EXPECT_EQ(world.account(ann).victor, players[1]) << "he comes again";
    EXPECT_TRUE(world.account(ann).isRevengeFree);
    after(B, 8);
    EXPECT_FALSE(world.account(ann).isRevengeFree) << "only once";
    // A win with seven pawns lost leaves the challenge at 2, one with a single pawn lost lifts it
    // from 2 to 6. Training and matches against people leave it alone, and a defeat brings it back
    // to 1.
    EXPECT_EQ(after(A, 7), 2) << "nearly lost";
    EXPECT_EQ(world.account(ann).victor, "") << "and has been beaten";
    EXPECT_EQ(after(A, 1), 6) << "too easy";
    EXPECT_EQ(after(A, 1, "training"), 6);
    EXPECT_EQ(after(A, 1, "ranked", false), 6) << "people are as they are";
    EXPECT_EQ(after(B, 8), 1);
    for (int level = 1; level < 20; ++level) {
        // A higher challenge never means a weaker rival, and none is stronger than 1.08 times the
        // player.
        EXPECT_GE(Challenge{level}.share(), Challenge{level - 1}.share()) << level;
        EXPECT_LE(Challenge{level}.share(), 1.08f) << level;
    }
}

TEST_F(WorldTest, WhoIsMetAgainHasGrownLessThanThePlayer) {
    const Meeting last{.own = 200, .rival = 180};
    EXPECT_NEAR(last.share(0.9f, 200, false) * 200, 180, 1);
    // The player grew by 20, so the rival gets 10 more: 190. At 300 half the growth would give
    // only 230, less than the 255 expected next, so there a lower bound of 0.85 takes over.
    EXPECT_NEAR(last.share(0.9f, 220, false) * 220, 190, 1) << "half as much";
    EXPECT_NEAR(last.share(0.9f, 300, false) * 300, 255, 1) << "but he stays a match";
    EXPECT_NEAR(last.share(0.7f, 300, false) * 300, 210, 1) << "whom he can't beat comes with less";
    EXPECT_NEAR(last.share(0.7f, 300, true) * 300, 180, 1) << "a revenge is fought with what she had";
    EXPECT_NEAR(last.share(0.5f, 300, true) * 300, 165, 1) << "or a little less";
    // Without an earlier meeting there is nothing to hold to, and the share asked for comes back
    // unchanged.
    EXPECT_EQ(Meeting().share(0.9f, 300, false), 0.9f);
}

TEST_F(WorldTest, ARivalsArmyComesNearThePlayersAsFarAsItsThingsAllow) {
    auto armyWith = [](int power) {
        return std::vector<wire::GameplayPawn>(8, {.isCore = true, .ancientPower = power, .hitpoints = 10 * power});
    };
    // Matches eight rivals of 21 each, 168 in all, to eight players' pawns and adds up what became
    // of them. The limit of 1000 is out of reach, so the hitpoints are checked only where no limit
    // interferes.
    auto powerAgainst = [&](int players, float share, int most = 1000) {
        auto army = armyWith(21);
        matchTo(army, armyWith(players), share, most);
        int power = 0;
        for (auto& pawn : army) power += pawn.ancientPower;
        if (most == 1000) EXPECT_NEAR(army[0].hitpoints, 10 * power / 8.f, 5);
        return power;
    };
    // The target is 8 * 20 * 0.96 = 153.6, and the sum must be 154. Rounding each pawn by itself
    // would turn 19.2 into 19 or 20 and give 152 or 160.
    EXPECT_EQ(powerAgainst(20, 0.96f), 154) << "rounding adds nothing up";
    EXPECT_EQ(powerAgainst(20, 1), 160);
    // 480 would be wanted, but each may grow from 21 to 31.5 at most, and eight times that is 252.
    // In the last case 176 is wanted and the limit of 165 decides.
    EXPECT_EQ(powerAgainst(60, 1), 252) << "no hero is more than half as strong again as he is";
    EXPECT_EQ(powerAgainst(20, 1.1f, 165), 165) << "what the rank allows";
}

TEST_F(WorldTest, HeroesOfOnePlayerAreDifferentPeople) {
    // A reference into the running world: the checks below see each change without fetching the
    // heroes again.
    auto& owned = world.belongings.find(players[0])->heroes;
    auto expectNames = [&] {
        std::set<std::string> names;
        for (auto& hero : owned) EXPECT_TRUE(!hero.name.empty() && names.insert(hero.name).second) << hero.name;
    };
    expectNames();
    auto expectFaces = [&] {
        std::map<wire::PawnType, std::multiset<int>> faces;
        for (auto& hero : owned) faces[hero.type].insert(heroes::faceOf(hero.id));
        // There are only so many faces for a type. With fewer heroes than that each has his own;
        // with more, all faces must be in use before one is shown twice.
        for (auto& [type, shown] : faces)
            EXPECT_EQ(std::set<int>(shown.begin(), shown.end()).size(),
                      std::min(shown.size(), std::size_t(heroes::faces)))
                << nameOf(type);
    };
    expectFaces();
    world.accounts.each([&](auto& id, auto& account) {
        if (!account.isRival) return;
        for (auto& hero : world.belongings.find(id)->heroes)
            EXPECT_EQ(std::ranges::count(owned, hero.name, &heroes::Hero::name), 0) << "whose is " << hero.name;
    });

    world.change([&] {
        for (auto& hero : world.belongings.change(players[0]).heroes) hero.name.clear();
        world.belongings.change(players[0]).heroes[3].name = "Granny";
        // Heroes from an older world had no names. The step fills in those that are empty and
        // leaves a name that is there, which is why one is set by hand.
        carryOver(world, 3);
    });
    expectNames();
    EXPECT_EQ(owned[3].name, "Granny");

    world.change([&] {    // an army of twins, as there were when faces were fewer
        auto& has = world.belongings.change(players[0]);
        for (std::size_t i = 0; i < has.heroes.size(); ++i) {
            std::string id;
            // Tries ids until one gives face 0, so that all heroes look alike. The ranked army is
            // changed along with them, as its pawns name their heroes by id.
            for (int tried = 0; id.empty() || heroes::faceOf(id) != 0; ++tried) id = fmt::format("{}-{}", i, tried);
            for (auto& pawn : *has.armories.find(wire::ArmoryType::Ranked))
                if (pawn.heroId == has.heroes[i].id) pawn.heroId = id;
            has.heroes[i].id = id;
        }
        carryOver(world, 4);
    });
    expectFaces();
    EXPECT_EQ(owned[0].id.substr(0, 2), "0-") << "the eldest keeps his face";
    // The step gives twins new ids; a pawn still holding an old one would find no hero, so each
    // must match exactly one.
    for (auto& pawn : *world.belongings.find(players[0])->armories.find(wire::ArmoryType::Ranked))
        EXPECT_EQ(std::ranges::count(owned, pawn.heroId, &heroes::Hero::id), 1);
}

// What no catalogue has, no player sees.
TEST_F(WorldTest, WhateverIsSoldOrGivenIsInTheCatalogue) {
    auto& has = world.belongings.find(players[1])->items;
    // Names what the player owns that the catalogue doesn't know by type and level together. It
    // looks at all his items, those of earlier rewards included.
    auto unknown = [&] {
        std::vector<std::string> found;
        for (auto& item : has)
            if (!world.catalogue().find(item.type, item.level)) found.emplace_back(nameOf(item.type));
        return found;
    };
    for (auto& [name, contents] : world.catalogue().shop.contents)
        for (auto& reward : contents) {
            world.change([&] { grant(world, players[1], {reward.definition()}, wire::RewardSourceType::Purchase); });
            EXPECT_THAT(unknown(), testing::IsEmpty()) << name;
        }
    world.change([&] {
        // Puts the pets back to the level they had in older worlds, which the step then has to
        // mend.
        for (auto& item : world.belongings.change(players[1]).items)
            if (items::IsPet(item.type)) item.level = items::Level::One;
        carryOver(world, 5);
    });
    EXPECT_THAT(unknown(), testing::IsEmpty()) << "they came so before";
}

TEST_F(WorldTest, RewardsOfEveryTypeAreGiven) {
    auto& ben = players[1];
    auto& account = world.account(ben);
    auto& has = world.belongings.find(ben)->items;
    auto items = has.size();
    // Gives one reward to a beginner and returns what he is told of it, so the told reward and the
    // account can both be checked.
    auto give = [&](wire::RewardType type, int amount, std::string data = {}) {
        return world.change(
            [&] { return grant(world, ben, {{type, amount, data}}, wire::RewardSourceType::Purchase); });
    };
    using enum wire::RewardType;
    auto pet = give(NFT, 1, R"({"rewardType":"Pet","rarity":"Epic"})").items.at(0);
    EXPECT_TRUE(items::IsPet(pet.nftType));
    auto gem = give(NFT, 1, R"({"rewardType":"Gem","gemAttribute":"Attack","rarity":3,"minQuality":7,"maxQuality":7})");
    EXPECT_EQ(gem.items.at(0).nftType, items::NftType::GemAttackEpic);
    // The lowest and highest quality asked for are the same, which leaves chance no room.
    EXPECT_EQ(gem.items.at(0).quality, 7);
    EXPECT_FALSE(has.back().nonNft);
    auto helmet = give(Virtual, 1, R"({"class":"Mage","slot":"Head","rarity":"Rare"})").mintedVirtualItems.at(0);
    EXPECT_EQ(helmet.type, items::NftType::MageHeadRare1);
    EXPECT_TRUE(has.back().nonNft);
    EXPECT_EQ(has.size(), items + 3);

    EXPECT_EQ(give(SeasonPassLevel, 2).seasonPassXP, world.catalogue().rewards.season[1].xp);
    EXPECT_EQ(give(ArmorySlot, 2).armorySlots, account.extraSupport);
    give(MarketplaceTicket, 3);
    EXPECT_EQ(account.marketTickets, 3);
    give(UnlockFeature, 1, R"({"identifier":"RemoveAds"})");
    auto unlocked = read<wire::GetProfileResponse>("GetProfile", ben).unlockedFeatures;
    EXPECT_EQ(unlocked.at(0).identifier, wire::UNLOCKABLE_FEATURE_REMOVEADS);
    give(Dust, 5, R"({"rarity":"Epic"})");
    EXPECT_EQ(*account.dust.find(items::Rarity::Epic), 5);

    give(Consumable, 2, R"({"identifier":"oil","type":"XPBooster","amount":1,"rewards":[{"type":14,"amount":4}]})");
    auto runestones = account.profile.runestoneBalance;
    auto use = [&](const char* amount) {
        auto payload = toJson(wire::AssetsUseConsumableRequest{"oil", amount});
        return !fromJson<wire::RpcResponse>(functions.call(world, "AssetsUseConsumable", ben, payload)).isError();
    };
    // He has two, so three are refused and not cut down to two. Using both gives 2 * 4 = 8
    // runestones, and after that there is none left to use.
    EXPECT_FALSE(use("3"));
    EXPECT_TRUE(use("2"));
    EXPECT_FALSE(use("1"));
    EXPECT_EQ(account.profile.runestoneBalance, runestones + 8);

    // A second booster of the same kind makes the first one longer.
    for (int i = 0; i < 2; ++i) give(Booster, 1, R"({"type":"ZELT","duration":3600000,"value":0.5})");
    // Each lasts 3,600,000 milliseconds, an hour. After 5400 seconds the first alone would be
    // over, but the bonus is still there, and at 0.5 it wasn't added up. After 7200 seconds both
    // hours are used.
    clock->advance(5400);
    EXPECT_EQ(boosterBonus(world, account, wire::BoosterType::ZELT), 0.5f);
    clock->advance(1800);
    EXPECT_EQ(boosterBonus(world, account, wire::BoosterType::ZELT), 0);
}

TEST_F(WorldTest, WhatWasBoughtCountsForTheVipLevelOnceItIsThere) {
    auto& ann = players[0];
    auto& account = world.account(ann);
    world.change([&] { addZelt(world, ann, BigInteger(1'000'000) * oneZelt(world)); });
    // Four ways to buy, each once with a failing transaction and once with a good one. The same
    // request serves them all, paying twice the price for two chests.
    for (auto* name : {"BuyChest", "BuyAndOpenChest", "BuyChestLocked", "BuyAndOpenChestLocked"})
        for (bool fails : {true, false}) {
            SCOPED_TRACE(fmt::format("{} {}", name, fails));
            auto xp = account.vipXp;
            auto& chest = world.catalogue().chests.back();
            wire::BuyChestLockedRequest request;
            request.chest = chest.nftType, request.amount = 2;
            request.collection = chest.collection, request.nonce = chest.nonce;
            BigInteger price;
            BigInteger::parse(chest.price, price);
            request.transfers = {{"ZELT", 0, price * BigInteger(2)}};
            auto answer = fromJson<wire::RpcResponse>(functions.call(world, name, ann, toJson(request)));
            EXPECT_FALSE(answer.isError()) << answer.statusText;
            EXPECT_EQ(account.vipXp, xp) << "it may still fail";
            world.transactionsToFail = fails;
            clock->advance(2);
            world.passTime();
            // The points come with the settled transaction and not with the answer, so a purchase
            // that fails earns none.
            EXPECT_EQ(account.vipXp > xp, !fails);
        }
}

TEST_F(WorldTest, TheGameKeepsItsValuesButUnlocksNothingWithThem) {
    auto& ann = players[0];
    // Sends a set holding just this one value and returns whether the account has it afterwards. A
    // value that gives something away isn't taken from the game; one the server has set stays,
    // even when the game sends a set without it.
    auto unlock = [&](const char* what) {
        wire::UserValues values;
        values.bools.set(what, true);
        data("SetUserValues", ann, toJson(values));
        return world.account(ann).profile.userValues.bools.contains(what);
    };
    EXPECT_TRUE(unlock("SeenTheTower"));
    EXPECT_FALSE(unlock("KnightWeaponBroken2Claimed"));
    world.change([&] { world.accounts.change(ann).profile.userValues.bools.set("KnightWeaponBroken2Claimed", true); });
    unlock("SeenTheTower");
    EXPECT_TRUE(world.account(ann).profile.userValues.bools.contains("KnightWeaponBroken2Claimed"));
}

TEST_F(WorldTest, WhoBeginsIsNotTheFirstWhoAchievesSomething) {
    std::map<achievements::AchievementGroup, std::vector<float>> shares;
    for (auto& one : read<wire::ReadAchievementsResponse>("ReadAchievements", players[1]).achievements)
        shares[one.type].push_back(one.completionPercentage);
    // The lists keep the order in which they were read. For a beginner the first step must already
    // be reached by more than half, the last by less than a third.
    for (auto type : {achievements::AchievementGroup::MatchesPlayed, achievements::AchievementGroup::PawnsKilled}) {
        EXPECT_GT(shares[type].front(), 0.5f);
        EXPECT_LT(shares[type].back(), 0.3f) << "something is left to be proud of";
    }
}

TEST_F(WorldTest, ASeasonEndsWithTheRewardOfItsRank) {
    auto &ann = players[0], &ben = players[1];
    auto& profile = world.account(ann).profile;
    auto rank = profile.currentRank;
    auto& promised = world.catalogue().server.rankInformation.find(rank)->seasonRewards;
    EXPECT_FALSE(data("ClaimSeasonPassRewards", ann, R"({"level":1})").empty());
    // Counted after level 1 was claimed and before the season ends, so it is what the end of the
    // season has to pay out by itself.
    int left = 0;    // runestones that she could still claim
    for (auto& level : read<seasons::BackendSeasonPass>("GetSeasonPass", ann).levels)
        for (auto* slot : {&level.freeSlot, &level.premiumSlot})
            if (slot->state == seasons::SlotState::Claimable && slot->type == wire::RewardType::Runestones)
                left += slot->amount;
    ASSERT_GT(left, 0);
    const int runestones = profile.runestoneBalance;
    std::vector<wire::StreamDataCode> stream;
    // Replaces the fixture's hook, since only stream data matters from here on.
    world.deliver = [&](auto&, const net::ServerMessage& message) {
        if (auto* data = std::get_if<net::StreamData>(&message.body))
            stream.push_back(fromJson<wire::StreamData>(data->data).code);
    };
    clock->advance(86400);
    world.passTime();
    clock->advance(30 * 86400);
    world.passTime();
    // Run a second time without moving the clock, this must tell nothing. The thirty days that
    // were skipped also count as one change of day, so the list has three entries.
    world.passTime();
    using enum wire::StreamDataCode;
    std::erase_if(stream, [](auto code) { return code != DayChange && code != SeasonChange; });
    EXPECT_EQ(stream, (std::vector{DayChange, DayChange, SeasonChange}));

    EXPECT_EQ(profile.runestoneBalance, runestones + left) << "what she forgot has come by itself";
    EXPECT_EQ(profile.lastSeasonRank, rank);
    // The new season begins three ranks lower, while the old rank is kept in lastSeasonRank for
    // the reward.
    EXPECT_EQ(int(profile.currentRank), int(rank) - 3);
    EXPECT_EQ(read<seasons::BackendSeasonPass>("GetSeasonPass", ann).levels[0].freeSlot.state,
              seasons::SlotState::Default);
    EXPECT_EQ(world.account(ben).profile.unclaimedSeasonRewards.chests.size(), 0u) << "he took no part";
    auto gems = [&] {
        // Gems given as NFTs lie among the items and are told apart by the order of the
        // enumeration, where they come from this value on.
        return std::ranges::count_if(world.belongings.find(ann)->items,
                                     [](auto& item) { return item.type >= items::NftType::GemQualityUncommon; });
    };
    auto before = gems();
    auto claimed = read<wire::GetPendingChestsResponse>("ClaimSeasonRewards", ann);
    EXPECT_EQ(claimed.pendingChests.at(0).GetChests(true), promised.chests[0].amount);
    EXPECT_EQ(gems(), before + promised.gems);
    EXPECT_EQ(data("ClaimSeasonRewards", ann), "") << "once";
}

TEST_F(WorldTest, AWonAttackTakesAPlaceInTheTowerAndWhatItEarns) {
    auto& ann = players[0];
    auto tower = [&] { return read<wire::GetBattleTowerProfileResponse>("GetBattleTowerProfile", ann); };
    auto challengers = [&] {
        return read<wire::BattleTowerChallengersResponse>("GetBattleTowerChallengableUsers", ann).enemies;
    };
    data("RegisterBattleTower", ann);
    auto last = tower().position;
    auto first = challengers();
    ASSERT_EQ(first.size(), 4u);
    for (auto& enemy : first) EXPECT_LT(enemy.position, last);
    // Asking again must bring the same opponents, or a player could ask until an easy one came;
    // only the reroll changes them.
    EXPECT_EQ(challengers()[3].userId, first[3].userId) << "they stay";
    data("RerollBattleTowerChallengers", ann);
    EXPECT_NE(challengers()[3].userId, first[3].userId);

    clock->advance(86400);
    auto slow = tower().earnRatePerDay;
    EXPECT_EQ(int(tower().claimable), slow);
    auto target = challengers()[3];
    world.change([&] {
        auto& setup = world.matches.change("attack").setup;
        setup.mode = "battle-tower";
        setup.a.userId = ann, setup.b.userId = target.userId, setup.b.isComputer = true;
    });
    wire::MatchResultResponse won;
    won.winningPlayer = wire::Player::A, won.rewardMultiplierA = 1;
    bookMatch(world, "attack", toJson(won));
    EXPECT_EQ(tower().position, target.position);
    // The winner takes the place of the beaten one, who moves down by one, so no two share a
    // place.
    EXPECT_EQ(world.account(target.userId).tower.position, target.position + 1);
    auto history = data("GetBattleTowerHistory", ann, R"({"limit":20})");
    EXPECT_NE(fromJson<wire::BattleTowerHistoryResponse>(history).entries.at(0).tokenRewards, "0");

    clock->advance(86400);
    EXPECT_GT(tower().earnRatePerDay, slow);
    // Each day is paid at the rate that held then: the first at the old one, the second at the new
    // one. The clock didn't move between the first day and the match, so the sum comes out
    // exactly.
    EXPECT_EQ(int(tower().claimable), slow + tower().earnRatePerDay);
    auto crystals = world.account(ann).profile.premiumBalance;
    data("ClaimBattleTowerRewards", ann);
    EXPECT_EQ(world.account(ann).profile.premiumBalance, crystals + slow + tower().earnRatePerDay);
    // Only whole crystals are paid, so a fraction may remain, but no more.
    EXPECT_LT(tower().claimable, 1);
}

TEST_F(WorldTest, AMatchAgainstSomebodyWhoLeavesTheGameEndsAllTheSame) {
    auto &ann = players[0], &ben = players[1];
    for (auto& id : {ann, ben}) data("RegisterBattleTower", id);
    world.change([&] {
        auto& setup = world.matches.change("attack").setup;
        setup.mode = "battle-tower";
        setup.a.userId = ann, setup.b.userId = ben, setup.b.isComputer = true;
        world.accounts.change(ann).runningMatch = "attack";
    });
    // He leaves while a match against him is running. Booking it must still give a result for both
    // sides and free the winner's opponent from the match, without making a new account under the
    // old id.
    data("DeleteAccount", ben);
    ASSERT_FALSE(world.accounts.find(ben));
    wire::MatchResultResponse lost;
    lost.winningPlayer = wire::Player::B, lost.rewardMultiplierA = 1;
    EXPECT_EQ(bookMatch(world, "attack", toJson(lost)).playerResults.size(), 2u);
    EXPECT_EQ(world.account(ann).runningMatch, "");
    EXPECT_FALSE(world.accounts.find(ben)) << "he came back";
}

TEST_F(WorldTest, AClockThatIsSetBackTakesNothingAway) {
    auto& ann = players[0];
    auto claim = [&] { return data("ClaimDailyLoginReward", ann, "{}"); };
    auto setClock = [&](int days) {
        world.moveClock(days * 86400.);
        world.passTime();
    };
    // A whole season forward first, so that the clock can be set back later without going before
    // the beginning.
    setClock(World::seasonDays);
    world.change([&] { world.accounts.change(ann).seasonXp = 500, world.accounts.change(ann).seasonPremium = true; });
    EXPECT_NE(claim(), "");
    for (int days : {-5, 5}) {
        setClock(days);
        // Five days back, the streak would begin in the future, so it starts anew and can be
        // claimed; back on the old date the claim is refused.
        EXPECT_EQ(claim() != "", days < 0) << "a streak that begins in the future begins today";
        EXPECT_GE(read<wire::GetDailyLoginRewardsResponse>("GetDailyLoginRewards", ann).currentDay, 1);
        EXPECT_GE(world.account(ann).seasonXp, 500);
        EXPECT_TRUE(world.account(ann).seasonPremium);
    }
    // Crosses the end of the same season a second time. Ending it again would wipe the points and
    // the pass.
    setClock(-World::seasonDays);
    setClock(World::seasonDays);
    EXPECT_GE(world.account(ann).seasonXp, 500) << "the same season ends once";
}

TEST_F(WorldTest, ThePresentForNamingAReferrerComesOnce) {
    auto& ann = players[0];
    auto nameOne = [&](const std::string& device) {
        auto friendly = signIn(world, "device", {{"id", device}}, true, "").userId;
        auto before = world.account(ann).refPoints;
        data("SetReferrer", ann, toJson(wire::SetReferrerRequest{world.account(friendly).profile.username}));
        EXPECT_NE(world.account(ann).profile.referrer, "");
        // Deleting the friend also clears the referrer, so the next one can be named. What is
        // refused the second time is the present, not the name.
        data("DeleteAccount", friendly, "{}");
        return world.account(ann).refPoints > before;
    };
    EXPECT_TRUE(nameOne("device-of-a-friend"));
    EXPECT_FALSE(nameOne("device-of-another"));
}

// To reckon with a million digits stops the server for everybody, and who reads them his game.
TEST_F(WorldTest, AnAmountThatNoPurseHoldsIsRefused) {
    auto& ann = players[0];
    const std::string endless(900'000, '9');
    auto& chest = world.catalogue().chests.back();
    wire::BuyChestLockedRequest request;
    request.chest = chest.nftType, request.amount = 1;
    request.collection = chest.collection, request.nonce = chest.nonce;
    wire::Transfer transfer{"ZELT", 0};
    BigInteger::parse(endless, transfer.balance);
    request.transfers = {transfer};
    EXPECT_EQ(data("BuyChestLocked", ann, toJson(request)), "");
    // An item that isn't bound to the game, as the offer needs its collection and number; so the
    // price is what remains to refuse.
    auto item = *std::ranges::find(world.belongings.find(ann)->items, false, &wire::NakamaItem::nonNft);
    wire::CreateOfferUserRequest offer{item.collection, std::to_string(item.nonce), endless};
    EXPECT_EQ(data("CreateOfferUser", ann, toJson(offer)), "");
}

// They could send the same coins to and fro.
TEST_F(WorldTest, TradingWithEachOtherTwoPlayersEarnNoVipLevel) {
    // The buyer is the third player, one of the two who were equipped, so he can pay.
    auto &ann = players[0], &ben = players[2];
    auto pass = [&] {
        clock->advance(2);
        world.passTime();
    };
    pass();    // the market has opened
    auto item = *std::ranges::find(world.belongings.find(ann)->items, false, &wire::NakamaItem::nonNft);
    const auto price = (BigInteger(1000) * oneZelt(world)).text();
    data("CreateOfferUser", ann,
         toJson(wire::CreateOfferUserRequest{item.collection, std::to_string(item.nonce), price}));
    pass();
    const auto xp = world.account(ben).vipXp;
    world.offers.each([&](auto& id, auto& offer) {
        if (offer.sellerId == ann)
            data("UpdateOfferUser", ben,
                 toJson(wire::UpdateOfferUserRequest{id, wire::UpdateOfferUserAction::Buy, price}));
    });
    pass();
    // The trade must really have taken place, or the unchanged points after it would prove
    // nothing.
    EXPECT_TRUE(findItem(*world.belongings.find(ben), item.nft));
    EXPECT_EQ(world.account(ben).vipXp, xp);
}

TEST_F(WorldTest, ADeletedAccountLeavesNothingBehind) {
    auto &ann = players[0], &ben = players[1];
    data("RegisterBattleTower", ann);
    data("RegisterBattleTower", ben);
    auto place = world.account(ben).tower.position;
    data("SetReferrer", ben, toJson(wire::SetReferrerRequest{world.account(ann).profile.username}));
    functions.call(world, "DeleteAccount", ann, "{}");
    EXPECT_FALSE(world.accounts.find(ann));
    EXPECT_FALSE(world.belongings.find(ann));
    // Ann registered first, so ben moves up by one when her place is closed. Her name also
    // disappears as his referrer.
    EXPECT_EQ(world.account(ben).tower.position, place - 1);
    EXPECT_EQ(world.account(ben).profile.referrer, "");
    EXPECT_EQ(data("GetProfile", ann), "");
    world.passTime();
    // The same device gets a new account: the old sign-in must not lead to a player who is gone.
    EXPECT_TRUE(signIn(world, "device", {{"id", "device-of-ann"}}, true, "").created);
}

TEST_F(WorldTest, APromotionCodeSaysWhyItIsRefused) {
    auto enter = [&](const char* code) {
        auto payload = toJson(wire::CodeRequest{code});
        return int(fromJson<wire::RpcResponse>(functions.call(world, "EnterPromoCode", players[0], payload)).errorCode);
    };
    // An unknown code, a good one and the same one again each get their own answer, so the game
    // can say what is wrong. Fifteen days later another code is refused with yet another number.
    EXPECT_EQ(enter("NOSUCH"), -23);
    EXPECT_EQ(enter("TALLOW"), 0);
    EXPECT_EQ(enter("TALLOW"), -24);
    EXPECT_EQ(enter("MIDSUMMER26"), -25);
    clock->advance(15 * 86400);
    EXPECT_EQ(enter("FIRSTLIGHT"), -27);
}

TEST_F(WorldTest, ATransactionIsToldStepByStep) {
    auto& ann = players[0];
    auto call = [&](const char* name, const std::string& payload) {
        return fromJson<wire::RpcResponse>(functions.call(world, name, ann, payload));
    };
    auto chest = read<wire::GetChestsResponse>("GetChests", ann).chests.at(0);
    auto opened = call("OpenChest", toJson(wire::OpenChestRequest{chest.collection, chest.nonce, 1}));
    auto id = fromJson<wire::PendingTransactionsResponse>(opened.data).transactionIds.at(0);
    // Asks for the state of the transaction as the game does while it waits.
    auto poll = [&] { return call("ProcessTransaction", toJson(wire::TransactionRequest{id})).dataType; };
    auto owned = world.belongings.find(ann)->items.size();
    // A call only puts its news aside; tellNews sends it. So the game knows the transaction's id
    // before it hears of it.
    EXPECT_EQ(codes.size(), 0u) << "the answer goes first";

    using Code = wire::NotificationCode;
    world.tellNews();
    EXPECT_EQ(codes, (std::vector{Code::Notification, Code::TransactionUpdate}));
    EXPECT_EQ(poll(), wire::RpcResponseCode::Ok);
    clock->advance(2);
    codes.clear();
    world.passTime();
    // The items come before the word that the transaction is finished, so a game that reacts to
    // the latter already has them.
    EXPECT_EQ(codes, (std::vector{Code::ItemUpdates, Code::TransactionUpdate}));
    EXPECT_EQ(poll(), wire::RpcResponseCode::TransactionFinished);
    EXPECT_GT(world.belongings.find(ann)->items.size(), owned);
}

// A function that isn't served and a call without a user are answered with an error in the
// response and not with an exception.
TEST_F(WorldTest, WhatIsNotServedYetIsNotAllowed) {
    auto answer = fromJson<wire::RpcResponse>(functions.call(world, "SendMessage", players[0], "{}"));
    EXPECT_TRUE(answer.isError());
    EXPECT_EQ(answer.statusText, "Not allowed");
    EXPECT_EQ(fromJson<wire::RpcResponse>(functions.call(world, "GetDust", "", "{}")).errorCode,
              wire::ErrorCode::NoUser);
}

}
}
