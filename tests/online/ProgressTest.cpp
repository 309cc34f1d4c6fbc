/*
 * Runs the stores of a player's progress against a live server and checks that what they hold ends
 * up as the server has it. The fixture sets the stores up, signs a player in and reads them once;
 * a test then lets things happen through the stores, through plain RPCs or through the server's
 * control commands. settle() waits until the news has been dealt with, all() writes the stores
 * down as lines, refresh() reads them from the server again, and difference() compares the two
 * lists. What is held has to be written down before refresh(), or nothing is proved.
 */
#include "game/Core/Achievements/AchievementsSubsystem.h"
#include "game/Core/BattleTower/BattleTowerSubsystem.h"
#include "game/Core/BeginnersTrial/BeginnersTrialSubsystem.h"
#include "game/Core/Rewards/RewardsSubsystem.h"
#include "game/Core/VIP/VIPSubsystem.h"
#include "tests/online/Clients.h"

namespace tindlewick::online {
namespace {

struct Heard : Messages {
    int errors = 0, vipXp = 0;
    std::vector<rewards::NotificationRewards> rewards;
    std::vector<wire::PendingPurchase> payments;
    void ShowErrorMessage(std::exception_ptr error) override { ++errors, last = describe(error); }
    // Resolved at once, as nobody is there to take the rewards; a flow that waits for them to be
    // seen goes straight on.
    Promise<> ShowRewards(const rewards::NotificationRewards& received) override {
        rewards.push_back(received);
        return Promise<>::Resolved();
    }
    void AddVipXP(int addedXp) override { vipXp += addedXp; }
    void ShowPendingPayment(const wire::PendingPurchase& purchase) override { payments.push_back(purchase); }
    std::string last;
};

// Buys one piece by two calls, the second of which confirms the purchase that the first has made.
// It goes past PurchaseSubsystem, so the stores learn of the purchase only from what the server
// tells. The goods are taken by value because they have to live in the coroutine: a caller may
// forget the task and let its own string go.
Task<> Buy(Ref<communication::RPC> rpc, iap::ProductType type, std::string goods) {
    auto made = co_await rpc->CreatePurchase("PremiumCurrency", type, goods, 1);
    co_await rpc->ConfirmPurchasePremiumCurrency(made.purchaseId);
}

/// A signed-in player with all stores of progress and no screen.
struct ProgressTest : testing::Test {
    std::vector<std::string> diary;    // outlives the client, which writes into it until its end
    server::RunningServer server;
    Client client{server};
    std::shared_ptr<Heard> heard = std::make_shared<Heard>();
    Entered here{&client.application};
    Pin<Object> listener = Create<Object>();
    std::string user;

    events::EventHub& hub = client.single<events::EventHub>();
    // The initialisers run in the order of declaration: Setup() has been called on all of these,
    // from the items down to the achievements, before the constructor's body signs the player in.
    items::ItemSubsystem& items = setUp<items::ItemSubsystem>();
    assets::AssetsSubsystem& assets = setUp<assets::AssetsSubsystem>();
    quests::QuestSubsystem& quests = setUp<quests::QuestSubsystem>();
    iap::PurchaseSubsystem& purchases = setUp<iap::PurchaseSubsystem>();
    seasons::SeasonSubsystem& seasons = setUp<seasons::SeasonSubsystem>();
    rewards::RewardsSubsystem& rewards = setUp<rewards::RewardsSubsystem>();
    vip::VIPSubsystem& vip = setUp<vip::VIPSubsystem>();
    trial::BeginnersTrialSubsystem& trial = setUp<trial::BeginnersTrialSubsystem>();
    battletower::BattleTowerSubsystem& tower = setUp<battletower::BattleTowerSubsystem>();
    achievements::AchievementsSubsystem& achievements = setUp<achievements::AchievementsSubsystem>();
    // What refresh() reads again. The items and the assets are set up but not in it, so refresh()
    // leaves them as they are.
    std::vector<communication::PlayerStore*> stores{&quests, &purchases, &seasons, &rewards,
                                                    &vip,    &trial,     &tower,   &achievements};

    template <class T> T& setUp() {
        auto& store = client.single<T>();
        store.Setup();
        return store;
    }
    ProgressTest() {
        client.application.set<player::PlayerMessages>(heard);
        user = client.signIn()->userId;
        client.run([&] { return client.profile().RefreshProfile(); });
        refresh();
    }
    void refresh() {
        for (auto* store : stores) client.run([&] { return store->Refresh(); });
    }
    /// Whatever the server has told by now has been dealt with.
    void settle() {
        auto isQuiet = [&] { return client.application.waitingFlows().empty(); };
        client.stepUntil(isQuiet);
        for (int i = 0; i < 3; ++i) {
            // What was told before it has come. A line that was cut, but not yet missed, carries nothing.
            bool isHeard = false, isNew = false;
            auto ear = Create<Object>();
            client.nakama().notifications().OnMessageSent.add(ear.get(), [&](auto&) { isHeard = true; });
            client.nakama().OnReconnect.add(ear.get(), [&] { isNew = true; });
            client.controls.control("notify", fmt::format(R"({{"user":"{}","code":{},"content":{{}}}})", user,
                                                          int(wire::NotificationCode::SentMessage)));
            // A reconnect ends the wait as well: the mark may have been lost with the old line,
            // and waiting for it alone might not end.
            client.stepUntil([&] { return isHeard || isNew; });
            // The counting starts again, as catching up on a new line may bring more to do. With i
            // set to 0 the present round is finished, then the loop goes on with 1 and 2: two full
            // rounds follow the last reconnect, even one that came in the last round.
            if (isNew) i = 0;
            client.stepUntil(isQuiet);
            // A store whose reading has failed looks quiet too, until it reads again.
            constexpr double longestPause = 8;
            client.application.step(longestPause);
            client.stepUntil(isQuiet);
        }
    }
    /// What the stores hold, a line for each thing.
    std::vector<std::string> all() {
        // One list in a fixed order, since difference() compares by position. This first line
        // gathers the single values; the lists follow, one line for each entry.
        std::vector<std::string> told{
            fmt::format("day {}, late {}, VIP {}, season {} {}, rerolled {} {}", rewards.GetCurrentStreakDay(),
                        rewards.LateLoginCosts(), vip.CurrentXP(), seasons.seasonPass().currentXP,
                        seasons.seasonPass().premium, quests.DailyRerolled(), quests.WeeklyRerolled())};
        auto add = [&](const auto& list) {
            for (auto& it : list) told.push_back(toJson(it));
        };
        add(rewards.GetDailyLoginRewards());
        for (auto type : {rewards::AdClaimRewardType::ShopSoulbound, rewards::AdClaimRewardType::DailyBooster})
            if (auto reward = rewards.GetAdRewardByType(type))
                told.push_back(fmt::format("{} until {}", int(reward->claimable), reward->nextReset));
        add(vip.Config().levels);
        add(trial.Rewards());
        add(trial.Claimed());
        add(seasons.seasonPass().levels);
        for (auto interval : {quests::QuestInterval::Daily, quests::QuestInterval::Weekly})
            for (auto& quest : quests.GetQuests(interval)) told.push_back(toJson<wire::NakamaQuest>(quest));
        for (auto& category : enumeratorsOf<achievements::AchievementCategory>().declared)
            for (auto it : achievements.GetAchievementsByCategory(achievements::AchievementCategory(category.value))) {
                // Changed in a copy, as the loop takes the entries by value; the store keeps its
                // number.
                it.completionPercentage = 0;    // others reach it too
                told.push_back(toJson(it));
            }
        for (auto& type : enumeratorsOf<iap::ProductType>().declared)
            for (auto& variant : purchases.GetProductVariantsByProductType(iap::ProductType(type.value)))
                told.push_back(fmt::format("{}: {} left", variant.identifier, variant.remaining));
        auto place = tower.Profile().value();
        place.claimable = 0;    // as of now
        told.push_back(toJson(place));
        return told;
    }
    /// Only what differs is worth reading.
    static std::string difference(const std::vector<std::string>& held, const std::vector<std::string>& server) {
        // Stays empty when the lists are equal, which is what the tests expect. The longer list
        // sets the number of turns: {a, b} against {a} gives one pair, with b as held and
        // "nothing" for the server.
        std::string lines;
        for (std::size_t i = 0; i < std::max(held.size(), server.size()); ++i) {
            auto at = [&](auto& list) { return i < list.size() ? list[i] : "nothing"; };
            if (at(held) != at(server)) lines += fmt::format("held:   {}\nserver: {}\n", at(held), at(server));
        }
        return lines;
    }
    template <class... A> void log(std::vector<std::string>& to, Event<A...>& event, std::string name) {
        event.add(listener.get(), [&to, name](const A&...) { to.push_back(name); });
    }
};

TEST_F(ProgressTest, ADayIsClaimedOnceAndTellsHowItWent) {
    std::vector<std::string> told;
    log(told, rewards.OnClaimStart, "start");
    log(told, rewards.OnLoaded, "loaded");
    log(told, rewards.OnDailyLoginRewardsClaimed, "claimed");
    log(told, rewards.OnClaimRewardsFailed, "failed");
    log(told, rewards.OnClaimCompleted, "end");
    EXPECT_TRUE(rewards.IsUnclaimed());
    client.run([&] { return rewards.ClaimReward(false); });
    EXPECT_EQ(told, (std::vector<std::string>{"start", "loaded", "claimed", "end"}));
    EXPECT_FALSE(rewards.IsUnclaimed());
    settle();
    EXPECT_EQ(heard->rewards.size(), 1u);

    told.clear();
    // The refusal is told by an event and by a message. "end" comes all the same, so whoever began
    // to wait at "start" is released in both cases; nothing is loaded this time.
    client.run([&] { return rewards.ClaimReward(false); });
    EXPECT_EQ(told, (std::vector<std::string>{"start", "failed", "end"}));
    EXPECT_EQ(heard->errors, 1);
}

TEST_F(ProgressTest, APaymentIsRememberedUntilThePlayerHasSeenItsEnd) {
    auto& rpc = client.nakama().rpc();
    auto begin = [&] {
        auto made = client.run(
            [&] { return rpc.CreatePurchase("Stripe", iap::ProductType::PremiumCurrency, "premium_small", 1); });
        return wire::PendingPurchase{made, {iap::ProductType::PremiumCurrency, "premium_small"}, 1};
    };
    auto first = begin(), second = begin();
    client.run([&] { return purchases.AddPendingPayment(first); });
    EXPECT_EQ(heard->payments.size(), 1u);
    client.run([&] { return purchases.AddPendingPayment(second); });
    EXPECT_EQ(heard->errors, 1) << "one at a time";
    EXPECT_EQ(heard->payments.size(), 1u);

    client.run([&] { return client.profile().RefreshProfile(); });    // as after a new start
    EXPECT_EQ(purchases.GetPendingPayment()->purchase.purchaseId, first.purchase.purchaseId);

    std::vector<std::string> told;
    log(told, purchases.OnPurchaseUpdated, "updated");
    log(told, purchases.OnPurchaseUpdate, "update");
    const auto before = client.profile().profile().premiumBalance;
    auto page = client.run([&] { return purchases.GetPaymentPage(first.purchase.purchaseId); });
    // Plays the customer: the form of the payment page is posted directly, so the client can learn
    // of the payment only from the server.
    client.run([&] { return net::sendHttp({.method = "POST", .url = page, .body = "do=pay"}); });
    settle();
    EXPECT_EQ(told, (std::vector<std::string>{"updated", "update"}));
    EXPECT_EQ(client.profile().profile().premiumBalance, before + 500);
    EXPECT_GT(heard->vipXp, 0);

    // The count goes from 1 to 2, and the purchase is shown with its new status: the held payment
    // was brought up to date and not just kept.
    client.run([&] { return purchases.ShowCurrentPendingPayment(); });
    ASSERT_EQ(heard->payments.size(), 2u);
    EXPECT_EQ(heard->payments.back().purchase.status, wire::PurchaseStatus::Finished);
    client.run([&] { return purchases.RemovePendingPayment(); });
    EXPECT_FALSE(purchases.CheckPending(true));
}

TEST_F(ProgressTest, EverythingThatTheServerSellsHasALookAndAWayToPay) {
    for (auto& type : enumeratorsOf<iap::ProductType>().declared)
        for (auto& product : purchases.GetProductsByType(iap::ProductType(type.value))) {
            EXPECT_NO_THROW(purchases.GetShopVariantsFromProduct(product)) << type.name;
            EXPECT_NO_THROW(purchases.GetProductCategory(product.type)) << type.name;
            EXPECT_TRUE(purchases.HasProvider(product.type)) << type.name;
        }
}

TEST_F(ProgressTest, TheNextPlayerFindsNothingOfTheOneBefore) {
    // Started and not awaited, so their answers can still be on the way when the player logs out.
    // A store that took in such a late answer would fill up again after it had been emptied.
    for (auto* store : stores) store->Refresh().forget();    // on their way
    client.profile().Logout();
    for (int i = 0; i < 100; ++i) client.application.step(0.01);
    EXPECT_TRUE(rewards.GetDailyLoginRewards().empty());
    EXPECT_TRUE(seasons.seasonPass().levels.empty());
    EXPECT_TRUE(quests.GetQuests(quests::QuestInterval::Daily).empty());
    EXPECT_TRUE(vip.Config().levels.empty());
    EXPECT_TRUE(trial.Rewards().empty());
    EXPECT_FALSE(tower.Profile());
    EXPECT_TRUE(purchases.GetProductsByType(iap::ProductType::Chests).empty());
    EXPECT_FALSE(achievements.HasClaimableAchievements());
}

TEST_F(ProgressTest, AchievementsAreToldOneAfterTheOther) {
    std::vector<std::string> told;
    achievements.OnAchievementsProgressed.add(
        listener.get(), [&](const achievements::Achievement& it, const wire::AchievementProgressNotification&) {
            told.push_back(it.id);
        });
    auto tell = [&](const char* id, bool unlocked) {
        client.nakama().notifications().OnAchievementProgress(
            {achievements::AchievementGroup::MatchesPlayed, id, 0, 1, unlocked});
    };
    tell("MatchesPlayed1", true);
    tell("MatchesPlayed2", false);
    tell("NoSuch", true);
    // The first is told at once and the next has to wait: not yet after 0.3, but by 0.6. Of the
    // three handed in, no more than two have come even after the longer step further down.
    EXPECT_EQ(told, std::vector<std::string>{"MatchesPlayed1"});
    client.application.step(0.3);
    EXPECT_EQ(told.size(), 1u);
    client.application.step(0.3);
    EXPECT_EQ(told.size(), 2u);

    // Closed with true, the queue still lets through what was reached, but not mere progress;
    // closed with false, further down, it holds back even what was reached.
    achievements.CloseNotificationQueue(true);
    // Lets the pause after the last one run out. Otherwise a missing entry could be due to the
    // pause and not to the closed queue.
    client.application.step(1);
    tell("MatchesPlayed1", false);
    EXPECT_EQ(told.size(), 2u) << "only what was reached";
    tell("MatchesPlayed1", true);
    EXPECT_EQ(told.size(), 3u);
    achievements.CloseNotificationQueue(false);
    client.application.step(1);
    tell("MatchesPlayed2", true);
    EXPECT_EQ(told.size(), 3u);
}

TEST_F(ProgressTest, WhatAPurchaseCountsIsFollowedAlsoWhenItCannotBeReadAtFirst) {
    client.controls.control("outfit", fmt::format(R"({{"user":"{}","kind":"rich"}})", user));
    settle();
    refresh();
    // Spoils one answer only: the next reading of the achievements goes wrong, a later one can
    // succeed. The stores have to make up for it by themselves, as held is taken before refresh().
    client.controls.control("fault", R"({"function":"ReadAchievements","kind":"nonsense","times":1})");
    client.run([&] { return Buy(&client.nakama().rpc(), iap::ProductType::Chests, "chest_basic"); });
    settle();
    auto held = all();
    refresh();
    EXPECT_EQ(difference(held, all()), "");
}

// Another seed: --gtest_filter=ProgressTest.* --gtest_random_seed=N.
TEST_F(ProgressTest, WhateverGoesWrongTheStoresEndWhereTheServerIs) {
    Random random(std::uint64_t(testing::UnitTest::GetInstance()->random_seed()) + 1);
    auto& rpc = client.nakama().rpc();
    client.nakama().OnReconnect.add(listener.get(), [&] {    // as the hub does
        for (auto* store : stores) store->KeepUp().forget();
    });
    client.controls.control("outfit", fmt::format(R"({{"user":"{}","kind":"rich"}})", user));
    settle();
    refresh();

    // range(0, n) gives 0 to n - 1, so the draw is a valid index. On an empty list at() throws,
    // which is why the deeds are begun inside guarded() further down.
    auto any = [&](auto list) { return list.at(std::size_t(random.range(0, int(list.size())))); };
    auto quest = [&] { return any(quests.GetQuests(quests::QuestInterval(random.range(0, 2)))); };
    auto slot = [&] {
        auto level = any(seasons.seasonPass().levels);
        return random.range(0, 2) ? level.freeSlot : level.premiumSlot;
    };
    auto buy = [&](iap::ProductType type) {
        Buy(&rpc, type, any(purchases.GetProductVariantsByProductType(type)).identifier).forget();
    };
    struct Deed {
        std::string function;    // of the server, which may fail
        std::function<void()> begin;
    };
    // None of these is awaited, so several can be under way at once. Some are bound to be refused,
    // a second claim of the same day for instance; that is part of the test, as a refusal must not
    // leave a store apart from the server either. Buying stands in the list twice because it takes
    // two calls, and each of them can be made to fail.
    const std::vector<Deed> deeds{
        {"ClaimDailyLoginReward", [&] { rewards.ClaimReward(random.range(0, 3) == 0).forget(); }},
        {"AdClaimReward", [&] { rewards.ClaimAdRewards(rewards::AdClaimRewardType(random.range(1, 3))).forget(); }},
        {"ClaimSeasonPassRewards", [&] { seasons.ClaimSlotReward(slot()).forget(); }},
        {"CompleteQuest", [&] { quests.CompleteQuest(quest()).forget(); }},
        {"RerollQuest", [&] { quests.RerollQuest(quests::QuestInterval(random.range(0, 2)), quest().group).forget(); }},
        {"ClaimVipLevelRewards", [&] { vip.ClaimLevelRewards(random.range(0, 4)).forget(); }},
        {"ClaimBeginnersTrialReward", [&] { trial.Claim(random.range(0, 4)).forget(); }},
        {"ClaimAchievementReward",
         [&] {
             auto category = any(achievements.GetClaimableCategories());
             achievements.ClaimAchievement(achievements.GetAchievementsByCategory(category).at(0)).forget();
         }},
        {"RegisterBattleTower", [&] { tower.RegisterBattleTower().forget(); }},
        {"RerollBattleTowerChallengers", [&] { tower.RerollChallenges().forget(); }},
        {"BuyBattleTowerAttempt", [&] { tower.AddBattleTowerTicket().forget(); }},
        {"ClaimBattleTowerRewards", [&] { tower.ClaimCrystalRewards().forget(); }},
        {"CreatePurchase", [&] { buy(iap::ProductType::BattlePassXp); }},
        {"ConfirmPurchasePremiumCurrency", [&] { buy(iap::ProductType::Vip); }}};
    const std::vector<std::string> kinds{"fail", "nonsense", "drop-before", "drop-after", "cut"};
    const std::vector<std::string> reads{"GetSeasonPass", "ReadAllQuests",        "GetVipSystem", "GetPurchase",
                                         "AdGetRewards",  "GetDailyLoginRewards", "GetProfile",   "ReadAchievements"};

    client.application.log().setSink([&](const LogLine& line) { diary.push_back("[" + line.text + "]"); });
    for (int i = 0; i < 2000 && !HasFailure(); ++i) try {
            auto& deed = deeds[std::size_t(random.range(0, int(deeds.size())))];
            diary.push_back(deed.function);
            // About one deed in six gets a fault, half of these on its own function and half on
            // one of the readings.
            if (random.range(0, 6) == 0) {
                auto function = random.range(0, 2) ? deed.function : any(reads);
                diary.push_back(fmt::format("({} of {})", any(kinds), function));
                // The kind is cut out of the diary line just written, since another draw could
                // give another kind: in "(cut of GetProfile)" the first space is at 4, so 3
                // letters from position 1 give "cut".
                client.controls.control("fault", fmt::format(R"({{"function":"{}","kind":"{}","times":1}})", function,
                                                             diary.back().substr(1, diary.back().find(' ') - 1)));
            }
            guarded(deed.begin);    // there may be nothing to choose from
            if (random.range(0, 2)) client.application.step(0.001);
            if (random.range(0, 16)) continue;

            // From here on the order counts: the faults are ended, settle() gives the stores time
            // to recover alone, held is written down, and only then are they read again for the
            // comparison.
            client.controls.control("mend");
            settle();
            auto held = all();
            refresh();
            settle();
            EXPECT_EQ(difference(held, all()), "") << fmt::format("{}", fmt::join(diary, ", "));
            // What was compared and found equal needs no telling; a later failure lists only the
            // deeds since this check.
            diary.clear();
        } catch (const std::exception& e) {
            ADD_FAILURE() << e.what() << ": " << fmt::format("{}", fmt::join(diary, ", "));
        }
}

}
}
