#include "game/Core/Achievements/AchievementsSubsystem.h"
#include "game/Core/Rewards/RewardsSubsystem.h"
#include "game/Core/Season/SeasonSubsystem.h"
#include "game/Core/VIP/VIPSubsystem.h"
#include "game/UI/Quests/QuestController.h"
#include "tests/online/Table.h"
#include "tests/online/Visitor.h"

namespace tindlewick::online {
namespace {

using ui::MainMenuFunction, quests::QuestInterval;

/// Somebody who has done a lot, and comes for what it brings.
struct Journal : testing::Test {
    explicit Journal(std::optional<UtcTime> now = {}) : server(settings(now)) {}
    static server::GameServerSettings settings(std::optional<UtcTime> now) {
        auto settings = Table::settings(1);
        if (now) settings.world.clock = std::make_shared<SteppedClock>(*now);
        return settings;
    }
    server::RunningServer server;
    Visitor visitor{server};
    Game& game = visitor.game;
    quests::QuestSubsystem& quests = game.single<quests::QuestSubsystem>();

    template <class F> void until(F isDone) { game.await(isDone); }
    void fault(std::string_view function, std::string_view kind) { game.spoil(function, kind); }
    /// All quests can be claimed, and the first achievements.
    void earn() {
        const auto user = game.single<profile::ProfileSubsystem>().profile().userId;
        for (auto* deed :
             {"MatchesPlayed", "MatchesWon", "PawnsKilled", "Attack", "KnightAttack", "HunterAttack", "MageAttack",
              "PriestHeal", "CommanderAttack", "DominationPointDamage", "BalancedFormationMatchesPlayed", "OpenChest",
              "KnightFocusMatches", "HunterFocusMatches", "MageFocusMatches", "PriestFocusMatches"})
            game.control("deed", fmt::format(R"({{"user":"{}","kind":"{}","amount":3000}})", user, deed));
        game.run([&] { return quests.Refresh(); });
        game.run([] { return library().single<achievements::AchievementsSubsystem>().Refresh(); });
    }
    /// Crystals, and levels to claim the rewards of.
    void enrich() {
        const auto user = game.single<profile::ProfileSubsystem>().profile().userId;
        game.control("outfit", fmt::format(R"({{"user":"{}","kind":"rich"}})", user));
        game.run([] { return library().single<seasons::SeasonSubsystem>().Refresh(); });
        game.run([] { return library().single<vip::VIPSubsystem>().Refresh(); });
        game.run([] { return library().single<profile::ProfileSubsystem>().RefreshProfile(); });
    }
    /// What the player has of all that can be claimed here, as the server counts it.
    int wealth() {
        return game.run([this] { return count(&game.communication->nakama().rpc()); });
    }
    static Task<int> count(Ref<communication::RPC> rpc) {
        int sum = (co_await rpc->GetSeasonPass()).xp + (co_await rpc->GetProfile()).premiumBalance;
        for (auto& [rarity, amount] : (co_await rpc->GetDust()).available) sum += int(amount.clamped());
        co_return sum;
    }
    /// The first of this path that a finger can press: "Free/Slot/Place/Card".
    Selectable* find(std::string path) {
        Entered here(&game.application);
        for (auto* one : visitor.all<Selectable>()) {
            std::string name = one->object().name();
            for (auto* above = one->object().parent(); above; above = above->parent())
                name = above->name() + "/" + name;
            if (("/" + name).ends_with("/" + path) && visitor.canPress(*one)) return one;
        }
        return nullptr;
    }
    void press(const std::string& path) {
        until([&] { return find(path); });
        visitor.press(*find(path));
    }
};

struct Claim {
    const char *name, *way, *button, *function;
    MainMenuFunction screen = MainMenuFunction::Journal;
};
struct Claims : Journal, testing::WithParamInterface<std::tuple<Claim, const char*>> {};

TEST_P(Claims, ArriveOnceWhateverGoesWrong) {
    auto& [claim, mishap] = GetParam();
    game.isServerLate = true;
    earn();
    if (claim.screen == MainMenuFunction::SeasonPass)    // lives on what quests bring
        for (auto& quest : quests.GetQuests(QuestInterval::Weekly))
            if (quest.IsClaimable()) game.run([&] { return quests.CompleteQuest(quest); });
    if (claim.screen == MainMenuFunction::VIPSysten) enrich();
    visitor.open(claim.screen);
    if (*claim.way) press(claim.way);

    const int before = wealth();
    fault(claim.function, "fail");
    press(claim.button);
    visitor.wait(5);
    EXPECT_EQ(wealth(), before);
    ASSERT_TRUE(find(claim.button)) << "whoever was refused can try again";

    Ref<Selectable> button = find(claim.button);
    fault(claim.function, mishap);    // it may be done, although the answer is lost
    press(claim.button);
    visitor.wait(8);
    if (wealth() == before) {
        press(claim.button);
        visitor.wait(8);
    }
    const int after = wealth();
    EXPECT_GT(after, before);
    EXPECT_FALSE(visitor.isBusy());
    if (find("Take")) press("Take");
    visitor.wait(1);
    // The screen has heard that it is claimed. An achievement gives its place to the next step.
    EXPECT_TRUE(!button || !visitor.canPress(*button) || std::string_view(claim.name) == "Achievement");
    EXPECT_EQ(wealth(), after);
}
INSTANTIATE_TEST_SUITE_P(
    All, Claims,
    testing::Combine(
        testing::Values(
            Claim{"Quest", "", "Cards/One/Open/Claim", "CompleteQuest"},
            Claim{"Achievement", "TabElements/Achievements", "Rows/AchievementRow(Clone)", "ClaimAchievementReward"},
            Claim{"Day", "TabElements/LoginStreaks", "Days/LoginDay(Clone)", "ClaimDailyLoginReward"},
            Claim{"Season", "", "Free/Slot/Place/Card", "ClaimSeasonPassRewards", MainMenuFunction::SeasonPass},
            Claim{"Vip", "", "Place/Claim", "ClaimVipLevelRewards", MainMenuFunction::VIPSysten},
            Claim{"QuestOfAList", "", "Quests/QuestRow(Clone)/Content/End/Claim", "CompleteQuest",
                  MainMenuFunction::Quests}),
        testing::Values("delay", "drop-after", "cut")),
    [](auto& info) {
        std::string name = std::get<0>(info.param).name + std::string("_") + std::get<1>(info.param);
        std::erase(name, '-');
        return name;
    });

TEST_F(Journal, AQuestIsExchangedOnceADay) {
    visitor.open(MainMenuFunction::Journal);
    auto groups = [&] {
        std::vector<wire::QuestGroup> groups;
        for (auto* card : visitor.all<quests::QuestController>()) groups.push_back(card->GetQuest()->group);
        return groups;
    };
    const auto before = groups();
    fault("RerollQuest", "fail");
    press("One/Reroll");
    visitor.wait(3);
    EXPECT_EQ(groups(), before);
    press("One/Reroll");
    visitor.wait(3);
    const auto after = groups();
    EXPECT_NE(after[0], before[0]);
    EXPECT_TRUE(std::equal(after.begin() + 1, after.end(), before.begin() + 1, before.end()));
    EXPECT_FALSE(find("Reroll"));
}

TEST_F(Journal, AllQuestsOfADayBringMore) {
    earn();
    visitor.open(MainMenuFunction::Journal);
    for (auto* card : {"One", "Two", "Three", "Four"}) press(fmt::format("{}/Open/Claim", card));
    until([&] { return find("End/Claim"); });
    const int before = wealth();
    press("End/Claim");
    visitor.wait(5);
    EXPECT_EQ(wealth(), before + 100);
    EXPECT_FALSE(quests.HasClaimableQuests(QuestInterval::Daily));
}

TEST_F(Journal, APressCountsAlsoWhenTheScreenIsLeftAtOnce) {
    earn();
    visitor.open(MainMenuFunction::Journal);
    const int before = wealth();
    press("One/Open/Claim");
    press("Head/Back");
    visitor.wait(6);
    EXPECT_EQ(wealth(), before + 60);
    visitor.open(MainMenuFunction::Journal);
    EXPECT_FALSE(find("One/Open/Claim"));
    EXPECT_TRUE(find("Two/Open/Claim"));
}

TEST_F(Journal, AMissedDayIsCaughtUpOnForCrystals) {
    enrich();
    const auto crystals = [&] { return game.single<profile::ProfileSubsystem>().profile().premiumBalance; };
    auto& rewards = game.single<rewards::RewardsSubsystem>();
    game.run([&] { return rewards.ClaimReward(false); });    // the streak begins
    game.control("advance", R"({"seconds":172800})");
    until([&] { return rewards.GetCurrentStreakDay() == 3; });
    visitor.open(MainMenuFunction::Journal);
    for (; find("Take"); visitor.wait(0.5)) press("Take");
    press("TabElements/LoginStreaks");
    const int before = crystals();
    press("Head/Late");
    until([&] { return crystals() == before - rewards.LateLoginCosts(); });
    visitor.wait(1);
    visitor.press("Take");
    EXPECT_FALSE(find("Head/Late")) << "there was only one";
    EXPECT_TRUE(find("Days/LoginDay(Clone)")) << "today's is still there";
}

TEST_F(Journal, ALevelOfThePassIsBoughtWhereItIsSeen) {
    enrich();
    auto& seasons = game.single<seasons::SeasonSubsystem>();
    visitor.open(MainMenuFunction::SeasonPass);
    const int before = seasons.seasonPass().GetCurrentLevel()->level;
    press("Next/Buy");
    visitor.wait(1);
    visitor.press("PremiumButton");
    visitor.press("Buy");
    until([&] { return seasons.seasonPass().GetCurrentLevel()->level == before + 1; });
    visitor.wait(3);
    EXPECT_TRUE(std::ranges::any_of(visitor.all<Text>(),
                                    [&](auto* text) { return text->text() == fmt::format("Level {}", before + 1); }));
    EXPECT_FALSE(visitor.isBusy());
}

// The book's price leads to the shop, its page is paid outside, and the upper row opens where one came from.
TEST_F(Journal, ThePremiumPassIsBoughtAndOpensItsRow) {
    enrich();
    auto& seasons = game.single<seasons::SeasonSubsystem>();
    visitor.open(MainMenuFunction::SeasonPass);
    visitor.press("Unlock");
    visitor.press("$9.99");
    until([&] { return ui::UIInstancer::Instance()->GetCurrentMainMenuFunction() == MainMenuFunction::Shop; });
    visitor.wait(1);
    visitor.press("$9.99");
    fault("CreatePurchase", "fail");
    visitor.press("Card");
    visitor.wait(3);
    EXPECT_TRUE(game.browser->pages.empty());
    visitor.press("Card");
    until([&] { return !game.browser->pages.empty(); });
    answerPage(game.browser->pages.back(), "do=pay");
    until([&] { return seasons.seasonPass().premium; });
    visitor.wait(2);
    for (auto* way : {"Dismiss", "Take", "Dismiss"})
        if (find(way)) visitor.press(way);
    press("Head/Back");
    until([&] { return find("Premium/Slot/Place/Card"); });
    press("Premium/Slot/Place/Card");
    until([&] { return seasons.seasonPass().levels[0].premiumSlot.state == seasons::SlotState::Claimed; });
}

/// The last minutes of a day, with which a week and a season end too.
struct LastMinutes : Journal, testing::WithParamInterface<MainMenuFunction> {
    LastMinutes() : Journal(UtcTime(std::chrono::days(210 * 98) - std::chrono::minutes(2))) {}
};

TEST_P(LastMinutes, LeadToNewQuestsAndANewPassOnAnOpenScreen) {
    earn();
    for (auto& quest : quests.GetQuests(QuestInterval::Weekly))
        if (quest.IsClaimable()) game.run([&] { return quests.CompleteQuest(quest); });
    auto& seasons = game.single<seasons::SeasonSubsystem>();
    until([&] { return seasons.seasonPass().currentXP > 0; });
    visitor.open(GetParam());

    auto shows = [&](std::string_view wanted) {
        return std::ranges::any_of(visitor.all<Text>(), [&](auto* text) { return text->text().starts_with(wanted); });
    };
    EXPECT_TRUE(shows("1m"));
    game.control("advance", R"({"seconds":180})");
    until([&] { return seasons.seasonPass().currentXP == 0 && !quests.HasClaimableQuests(); });
    visitor.wait(2);
    const bool isPass = GetParam() == MainMenuFunction::SeasonPass;
    EXPECT_TRUE(shows(isPass ? "A new season begins" : "23h 5"));
    EXPECT_TRUE(!isPass || shows("Level 1"));

    for (int i = 0; i < 310; ++i) game.step(1);
    EXPECT_TRUE(shows(isPass ? "29d 23h" : "23h 5"));
}
INSTANTIATE_TEST_SUITE_P(All, LastMinutes,
                         testing::Values(MainMenuFunction::Journal, MainMenuFunction::Quests,
                                         MainMenuFunction::SeasonPass),
                         [](auto& info) { return std::string(nameOf(info.param)); });

}
}
