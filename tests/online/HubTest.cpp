/*
 * Checks what the hub shows a player and what happens when he takes it: coins, chests, gifts,
 * energy, greetings and the screens that open over the menu. Many tests change something on the
 * server through control messages, let the client learn of it by waiting or reloading, then press
 * buttons and compare badges, texts and balances with the stores. takeAllSteps works off what the
 * hub suggests, so that a test can go on from a hub with nothing left to take. Waits and advances
 * of the clock are part of the play, since energy, daily rewards and the clipboard depend on them.
 */
#include "game/UI/MainMenu/Hub.h"
#include "game/UI/Greetings/Referees.h"
#include "game/UI/Greetings/Tomorrow.h"
#include "game/UI/Greetings/Wallet.h"
#include "game/UI/MainMenu/ClaimCoins.h"
#include "game/UI/MainMenu/GameModes.h"
#include "game/UI/MainMenu/Goals.h"
#include "game/UI/MainMenu/PlayButton.h"
#include "game/UI/Roster/HeroDetailController.h"
#include "tests/online/Table.h"
#include "tests/online/Visitor.h"

#include <gmock/gmock.h>

// What waits for a player in the hub, and how he gets it.
namespace tindlewick::online {
namespace {

struct HubTest : testing::Test {
    server::RunningServer server{Table::settings(1)};
    Visitor ann{server};

    profile::ProfileSubsystem& profiles() { return ann.game.single<profile::ProfileSubsystem>(); }
    // Returns only when the client's own profile shows the coins, so a caller can read
    // claimableTokens right after it.
    void owe() {
        ann.game.control("owe", fmt::format(R"({{"user":"{}"}})", profiles().profile().userId));
        ann.game.await([&] { return profiles().profile().claimableTokens > BigInteger(); });
        ann.wait(1);
    }
    bool hasBadge(std::string_view name) {
        return std::ranges::any_of(ann.all<mainmenu::UnclaimedReward>(),
                                   [&](auto* it) { return it->object().name() == name; });
    }
};

TEST_F(HubTest, CoinsFlyToTheBalanceAndItEndsWhereTheServerIs) {
    // The balance is read before the coins are owed and the claim before they are taken, so before
    // + won is the exact sum to arrive at. The flight on the screen and the balance in the profile
    // are waited for separately.
    const auto before = profiles().profile().tokenBalance;
    owe();
    const auto won = profiles().profile().claimableTokens;
    ann.press("Coins");
    ann.game.await([&] { return ann.all<mainmenu::ClaimCoinRewardsController>().empty(); });
    ann.game.await([&] { return profiles().profile().tokenBalance == before + won; });
    EXPECT_EQ(profiles().profile().claimableTokens, BigInteger());
    Entered here(&ann.game.application);
    auto* shown = ann.find<mainmenu::ClaimRewardReceiver>();
    EXPECT_FALSE(shown->isExpecting());
}

TEST_F(HubTest, WhatWaitsKeepsItsBadgeUntilItIsTaken) {
    owe();
    for (std::string_view badge : {"Items", "SeasonRewards"}) {
        ann.press(badge);
        ann.press("Later");
        ann.wait(1);
        EXPECT_TRUE(hasBadge(badge));
        ann.press(badge);
        ann.press("Claim");
        ann.game.await([&] { return !hasBadge(badge); });
        ann.wait(4);    // the sparks
    }
    // What was claimed may still be under way or already done when the test looks, so either list
    // will do. Only both being empty means that no chest came.
    auto& [pending, finished] = ann.game.single<items::ItemSubsystem>().GetChestTransactions();
    EXPECT_FALSE(pending.empty() && finished.empty());
}

TEST_F(HubTest, APracticeThatIsCancelledDoesntBegin) {
    ann.game.isTimePassing = false;    // so the server pairs nobody
    {
        Entered here(&ann.game.application);
        ui::UIInstancer::Instance()->ShowPopup(player::PopupType::StartTraining).forget();
    }
    ann.game.await([&] { return ann.openPopup(); });
    ann.wait(1);
    ann.press("Practice");
    ann.wait(11);
    ann.press("Cancel");
    ann.wait(1);
    // Gives the server two seconds after the cancel. A request that was still standing could now
    // become a match, and the empty match id shows that none did.
    ann.game.control("advance", R"({"seconds":2})");
    EXPECT_EQ(ann.game.run([&] { return ann.game.matches->GetRunningMatch(); }), "");
}

TEST_F(HubTest, WhoeverIsTooTiredSeesWhenHeCanFightAgain) {
    Entered here(&ann.game.application);
    auto& assets = ann.game.single<assets::AssetsSubsystem>();
    auto* button = ann.find<mainmenu::PlayButton>();
    auto isTired = [&] { return button->object().findAllBelow<standing::Countdown>(false).size() == 1; };
    ann.wait(1);
    EXPECT_FALSE(isTired());
    ann.game.control("energy", fmt::format(R"({{"user":"{}","kind":"Stamina","amount":4}})",
                                           ann.game.single<profile::ProfileSubsystem>().profile().userId));
    ann.game.run([&] { return assets.LoadData(false); });
    ann.wait(1);
    EXPECT_TRUE(isTired());
    // Six points at six minutes each are 6 * 6 * 60 = 2160 seconds, and five more keep the check
    // clear of the last moment. The test loads nothing again here, so the countdown has to end
    // without its help.
    ann.wait(6 * 6 * 60 + 5);    // six points are missing
    EXPECT_FALSE(isTired());
}

/// Takes one next step after the other, until the next win is all there is left. Gives those that there were.
static std::vector<mainmenu::NextStep> takeAllSteps(Visitor& player) {
    Entered here(&player.game.application);
    auto* next = player.find<mainmenu::NextStarController>();
    auto& things = player.game.single<items::ItemSubsystem>();
    // Opens the chests of each type, waits until a finished one is there and then marks the
    // contents as read. Each chest is written back with itemsRead at its full count, because the
    // loop goes on until GetNextChest has none left to give.
    auto openChests = [&] {
        for (auto type : items::ItemSubsystem::ChestTypes())
            for (auto& chest : things.GetNFTItemsByIdentifier({type, items::Level::None}, false, true))
                player.game.run([&] { return things.OpenChests(chest, int(chest.amount)); });
        player.game.await([&] { return !things.GetChestTransactions().finishedChestTransactions.empty(); });
        while (auto opened = things.GetNextChest()) {
            opened->itemsRead = int(opened->items.size());
            player.game.run([&] { return things.UpdatePendingChest(*opened); });
        }
        player.wait(1);
    };
    using enum mainmenu::NextStep;
    std::vector<mainmenu::NextStep> steps;
    int taken = 0;
    // Asks anew after each step, since taking one can bring up another. Star and Power end the
    // loop, as they stand for the next win and not for something to take. The limit of 20 keeps a
    // step that won't go away from holding the test for ever.
    for (auto step = next->Step(); step != Star && step != Power && taken < 20; step = next->Step(), ++taken) {
        if (std::ranges::count(steps, step) == 0) steps.push_back(step);
        auto& heroes = player.game.single<heroes::HeroesSubsystem>();
        // Chests and runestones are dealt with in the stores directly, without their screens.
        // Other steps go the player's way, and Go isn't awaited, as it may open a popup that is
        // only closed further down.
        if (step == Chest) openChests();
        else if (step == Runestones)
            player.game.run([&] { return heroes.ApplyRunestones(heroes.GetHeroes().front()->id, 1); });
        else next->Go().forget();
        player.wait(3);
        if (auto* popup = player.openPopup()) popup->Cancel();    // it has told who is stronger
        player.wait(1);
    }
    return steps;
}

TEST_F(HubTest, AboveThePlayButtonStandsWhatToDoNextOrWhatTheNextWinBrings) {
    Entered here(&ann.game.application);
    auto* next = ann.find<mainmenu::NextStarController>();
    auto says = [&](std::string_view words) {
        return std::ranges::any_of(next->object().findAllBelow<Text>(),
                                   [&](auto* text) { return text->text().find(words) != std::string::npos; });
    };
    using enum mainmenu::NextStep;
    EXPECT_THAT(takeAllSteps(ann), testing::IsSupersetOf({Chest, Things, Gifts}));
    EXPECT_TRUE(says("A win brings a star"));
    EXPECT_TRUE(says("4 more to Peasant II"));
    EXPECT_FALSE(ann.find<greetings::TomorrowController>()) << "who has just begun has enough to see";
    auto& armies = ann.game.single<armory::ArmorySubsystem>();
    armies.SetMode(wire::ArmoryType::Ranked);
    armies.SetMessages({{.code = wire::ArmoryErrorCodes::NotEnoughAncientPowerForStar}});
    EXPECT_TRUE(says("Strengthen your army"));
    armies.SetMessages({});
    EXPECT_TRUE(says("A win brings a star"));
}

TEST_F(HubTest, OnePressTakesAllGiftsAlsoThoseThatFollowFromOthers) {
    Entered here(&ann.game.application);
    takeAllSteps(ann);
    auto& quests = ann.game.single<quests::QuestSubsystem>();
    for (auto& quest : quests.GetQuests(quests::QuestInterval::Daily)) {
        const std::string deed(nameOf(quest.group));
        // The top-level quest gets no deed of its own. It has to complete through the others, so
        // its gift can only be taken after theirs.
        if (quests.QuestIsTopLevel(quest.interval, quest)) continue;
        // The kind is the group's name without its last five letters: a group called WinsDaily
        // would send Wins. The cut doesn't look at what it removes, so the names of these groups
        // have to end in Daily.
        ann.game.control("deed", fmt::format(R"({{"user":"{}","kind":"{}","amount":3000}})",
                                             ann.game.single<profile::ProfileSubsystem>().profile().userId,
                                             deed.substr(0, deed.size() - std::string("Daily").size())));
    }
    ann.game.run([&] { return quests.LoadData(true); });
    auto* next = ann.find<mainmenu::NextStarController>();
    ASSERT_EQ(next->Step(), mainmenu::NextStep::Gifts);
    // Awaited here, unlike in takeAllSteps, so everything must be taken when this one Go ends. No
    // wait follows that could cover a late claim.
    ann.game.run([&] { return next->Go(); });
    EXPECT_FALSE(quests.HasClaimableQuests(quests::QuestInterval::Daily)) << "all of them together bring one more";
    EXPECT_FALSE(ann.game.single<seasons::SeasonSubsystem>().seasonPass().HasUnclaimedRewards());
}

TEST_F(HubTest, NoSideDoorLeadsWhereTheHubHasNoWayYet) {
    Entered here(&ann.game.application);
    auto isOpen = [](ui::MainMenuFunction function) { return ui::UIInstancer::HasMainMenuFunction(function); };
    using enum ui::MainMenuFunction;
    EXPECT_TRUE(isOpen(Shop) && isOpen(Inventory));
    for (auto later : {Forge, Marketplace, BattleTower}) EXPECT_FALSE(isOpen(later)) << nameOf(later);
    ann.game.control("outfit", fmt::format(R"({{"user":"{}","kind":"rich"}})", profiles().profile().userId));
    ann.game.run([&] { return profiles().RefreshProfile(); });
    for (auto now : {Forge, Marketplace, BattleTower}) EXPECT_TRUE(isOpen(now)) << nameOf(now);
}

TEST_F(HubTest, WhoeverIsToLearnFromRunestonesIsShownAtOnce) {
    Entered here(&ann.game.application);
    const auto hero = ann.game.single<heroes::HeroesSubsystem>().GetHeroes().back();
    ui::UIInstancer::Instance()->SpawnMainMenuFunction(ui::MainMenuFunction::Heroes, {{"hero", hero->id}}).forget();
    ann.wait(5);
    auto* page = ann.find<roster::HeroDetailController>();
    ASSERT_TRUE(page);
    EXPECT_EQ(page->GetHeroId(), hero->id);
}

TEST(Hub, TellsWhatIsNearAndWhatTomorrowBringsAndOnlyOneThingSpeaksUp) {
    server::RunningServer server{Table::settings(1)};
    Visitor ann{server, "week"};
    Entered here(&ann.game.application);
    std::vector<std::string> presents;
    for (auto* day : ann.all<greetings::TomorrowController>())
        presents.push_back(day->findBelow<items::RewardController>()->GetName());
    EXPECT_THAT(presents, testing::ElementsAre("Wooden chest"));

    auto& quests = ann.game.single<quests::QuestSubsystem>();
    const auto daily = quests.GetQuests(quests::QuestInterval::Daily);
    // Looks for a quest that can be left one short of its end with some progress made. A goal of 5
    // gets an amount of 4 and has to read 4/5 further down. wanted points into daily, so daily
    // must stay unchanged until then.
    const auto wanted = std::ranges::find_if(daily, [&](auto& it) {
        return it.maxCompletion > 2 && !quests.QuestIsTopLevel(quests::QuestInterval::Daily, it);
    });
    ASSERT_NE(wanted, daily.end());
    std::string deed(nameOf(wanted->group));
    ann.game.control("deed",
                     fmt::format(R"({{"user":"{}","kind":"{}","amount":{}}})",
                                 ann.game.single<profile::ProfileSubsystem>().profile().userId,
                                 deed.substr(0, deed.size() - std::string("Daily").size()), wanted->maxCompletion - 1));
    ann.game.run([&] { return quests.LoadData(true); });
    auto told = [&] {
        std::vector<std::string> texts;
        for (auto* text : ann.find<mainmenu::NearestController>()->object().findAllBelow<Text>())
            if (text->object().isActive()) texts.push_back(text->text());
        return texts;
    };
    EXPECT_THAT(told(), testing::Contains("Reward ready")) << "today's gift comes first";

    auto loud = [&] {
        ann.wait(0.1);
        return std::ranges::count_if(ann.all<mainmenu::HubMark>(), &mainmenu::HubMark::IsLoud);
    };
    ASSERT_GT(ann.all<mainmenu::HubMark>().size(), 1u);
    // While the next step leads, no mark may be loud. After the steps are taken and coins are
    // owed, exactly one mark is loud if the next step doesn't lead, and none if it does.
    EXPECT_TRUE(ann.find<mainmenu::NextStarController>()->Leads());
    EXPECT_EQ(loud(), 0);
    takeAllSteps(ann);
    EXPECT_FALSE(ann.game.single<trial::BeginnersTrialSubsystem>().HasClaimableRewards()) << "gifts, like all others";
    EXPECT_THAT(told(), testing::Contains(fmt::format("{}/{}", wanted->maxCompletion - 1, wanted->maxCompletion)));
    ann.game.control("owe",
                     fmt::format(R"({{"user":"{}"}})", ann.game.single<profile::ProfileSubsystem>().profile().userId));
    ann.wait(2);
    EXPECT_EQ(loud(), ann.find<mainmenu::NextStarController>()->Leads() ? 0 : 1);
}

TEST(Hub, ShowsItsRarerPlacesOnlyWhenTheyAreAskedForAndTellsWhenOneWaits) {
    server::RunningServer server{Table::settings(1)};
    Visitor ann{server, "rich"};
    Entered here(&ann.game.application);
    auto* menu = ann.find<mainmenu::HubMenu>();
    EXPECT_TRUE(menu->mark().isActive()) << "a level of VIP can be claimed";
    // Each way back gets a full turn. The fold is checked at the start of both, so the second turn
    // also shows that the first left the menu closed.
    for (std::string_view wayBack : {"Close", "Escape"}) {
        EXPECT_TRUE(ann.isFolded("VIP"));
        ann.press("MorePlaces");
        ASSERT_FALSE(ann.isFolded("VIP"));
        if (wayBack == "Escape")
            for (auto kind : {InputEvent::Kind::KeyDown, InputEvent::Kind::KeyUp}) {
                ann.game.application.get<InputEvents>().add({.kind = kind, .key = 41});
                ann.wait(0.1);
            }
        else ann.press(wayBack);
        EXPECT_FALSE(menu->isOpen()) << wayBack;
    }
    ann.press("Ranking");    // the hands find it
    EXPECT_FALSE(menu->isOpen());
}

TEST_F(HubTest, TodaysRewardGreetsOnceADayFromTheSecondOn) {
    // Tells whether a popup came of the call. If one did, it stays open, so the caller has to
    // close it before asking again.
    auto greets = [&] {
        Entered here(&ann.game.application);
        ann.find<mainmenu::MainMenuController>()->OpenDailyLoginReward().forget();
        ann.wait(1);
        return ann.openPopup() != nullptr;
    };
    EXPECT_FALSE(greets());
    const auto user = fmt::format(R"({{"user":"{}"}})", profiles().profile().userId);
    for (int day = 0; day < 2; ++day) {
        // 90000 seconds are 25 hours, one more than a day has, so the date has changed whatever
        // the hour was.
        ann.game.control("advance", R"({"seconds":90000})");
        ann.game.control("disconnect", user);    // the game looks at the server's clock again
        ann.wait(5);
        ASSERT_TRUE(greets()) << day;
        // The first reward is taken and the second put off. Neither may greet again on the same
        // day, so having been shown is enough, claimed or not.
        ann.press(day ? "Later" : "Claim");
        ann.wait(1);
        EXPECT_FALSE(greets()) << day;
    }
}

TEST(Greetings, AreTwoAtMostAndTheRestWaits) {
    server::RunningServer server{Table::settings(1)};
    for (int day = 0; day < 10; ++day) {
        // A new visitor for each day on the same server starts the game afresh while the server's
        // history goes on. The first day allows no greeting at all, the later ones up to two, and
        // the clock moves by 86400 seconds, exactly a day, only after they are counted.
        Visitor ann(server, day ? "" : "fresh");
        EXPECT_LE(ann.greetings.size(), day ? 2u : 0u) << day;
        if (std::getenv("DIARY")) fmt::print("day {}: {}\n", day, fmt::join(ann.greetings, ", "));
        Entered here(&ann.game.application);
        const auto user = ann.game.single<profile::ProfileSubsystem>().profile().userId;
        if (day == 4) ann.game.control("owe", fmt::format(R"({{"user":"{}"}})", user));
        ann.game.control("advance", R"({"seconds":86400})");
    }
}

TEST_F(HubTest, FriendsShowHowFarTheyHaveCome) {
    owe();
    ann.press("Referrals");
    ann.press("Friends");
    ann.wait(1);
    const auto& referees = profiles().profile().referees;
    auto rows = ann.all<greetings::RefWithRankController>();
    ASSERT_GE(rows.size(), 4u);
    for (auto* row : rows) {
        if (row->data().referee.empty()) continue;    // waits for the next friend who scrolls in
        EXPECT_TRUE(std::ranges::count(referees, row->data().referee, &wire::RefWithRank::referee));
        auto milestones = row->object().findAllBelow<greetings::RefRankMilestoneController>();
        EXPECT_EQ(milestones.size(), 16u);
        // Sixteen milestones have fifteen gaps between them, so the bar shows rank / 15: rank 0 is
        // empty, rank 6 gives 0.4 and rank 15 is full.
        EXPECT_FLOAT_EQ(row->findBelow<Bar>()->value(), float(row->data().rank) / 15);
    }
    ann.press("Close");
    ann.wait(1);
    ann.press("Close");
    ann.press("Settings");
}

TEST_F(HubTest, TheWordsOfAWalletAreForWhoTypesHisNameAndLeaveTheClipboard) {
    Entered here(&ann.game.application);
    ui::UIInstancer::Instance()->ShowPopup(player::PopupType::ExportWallet).forget();
    ann.wait(1);
    auto* popup = ann.find<greetings::WalletExportPopupController>();
    auto& name = *popup->findBelow<InputField>();
    auto& risk = *popup->findBelow<Toggle>();
    auto& reveal = *popup->findBelow<kit::ButtonController>();
    const auto own = profiles().profile().userName;
    // The first three cases each lack something: the tick, then the exact name because of one
    // space too many, then any name at all. Only the exact name together with the tick may enable
    // the button.
    const struct {
        std::string name;
        bool isSure, isOpen;
    } cases[] = {{own, false, false}, {own + " ", true, false}, {"", true, false}, {own, true, true}};
    for (auto& it : cases) {
        name.setText(it.name);
        risk.setIsOn(it.isSure);
        EXPECT_EQ(reveal.isEnabled(), it.isOpen) << it.name;
    }

    auto& device = ann.game.application.platform();
    // The words are still there after 50 seconds and gone after 50 + 12 = 62. The second round
    // also waits 62, so the wiping would be due, but by then the clipboard holds something else,
    // which has to stay.
    greetings::CopySecret("twelve words");
    ann.wait(50);
    EXPECT_EQ(device.clipboard(), "twelve words");
    ann.wait(12);
    EXPECT_EQ(device.clipboard(), "");
    greetings::CopySecret("twelve words");
    device.setClipboard("a recipe");
    ann.wait(62);
    EXPECT_EQ(device.clipboard(), "a recipe");
}

TEST_F(HubTest, TheWaysToPlayOpenOverTheHubAndGiveItBack) {
    // The second turn finds out whether the first left anything behind. Back has to close one
    // layer at a press, first the mode screen and then the selection.
    for (int i = 0; i < 2; ++i) {
        ann.press("Modes");
        ann.press("Choose");
        ann.game.await([&] { return ann.find<mainmenu::ModeScreen>(); });
        ann.wait(1);
        ann.press("Back");
        ann.game.await([&] { return !ann.find<mainmenu::ModeScreen>(); });
        ann.press("Back");
        ann.game.await([&] { return !ann.find<mainmenu::GameModeSelectionController>(); });
        ann.wait(1);
    }
    ann.press("Settings");    // the hub is back under the finger
}

}
}
