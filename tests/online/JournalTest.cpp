/*
 * Plays the screens that hand out rewards or sell things for crystals, and checks against the
 * server's own figures that each claim arrives once and each purchase is paid once. The fixture
 * starts a server and a visitor, brings the account into shape through control calls, and lets the
 * game's subsystems load the result before a screen is opened. Claims and Purchases cross a table
 * of cases with a list of faults and share one order of steps: prepare, open, measure, spoil the
 * server's function, press, wait, measure again. LastMinutes sets the clock just before a day ends
 * and watches open screens pass over into the next. The single tests follow one path each, such as
 * exchanging a quest or buying the pass.
 */
#include "engine/widgets/Toggle.h"
#include "game/Core/Achievements/AchievementsSubsystem.h"
#include "game/Core/BeginnersTrial/BeginnersTrialSubsystem.h"
#include "game/Core/Config/ProjectConfig.h"
#include "game/Core/Rewards/RewardsSubsystem.h"
#include "game/Core/Season/SeasonSubsystem.h"
#include "game/Core/VIP/VIPSubsystem.h"
#include "game/UI/Quests/QuestController.h"
#include "game/UI/Season/SeasonPassController.h"
#include "tests/online/Table.h"
#include "tests/online/Visitor.h"

namespace tindlewick::online {
namespace {

using ui::MainMenuFunction, quests::QuestInterval;

/// Somebody who has done a lot, and comes for what it brings.
struct Journal : testing::Test {
    // Without a time the clock of the table's settings stays in place.
    explicit Journal(std::optional<UtcTime> now = {}) : server(settings(now)) {}
    // Static, because it runs while the server is being initialised, before the other members
    // exist.
    static server::GameServerSettings settings(std::optional<UtcTime> now) {
        auto settings = Table::settings(1);
        if (now) settings.world.clock = std::make_shared<SteppedClock>(*now);
        return settings;
    }
    // The order of these four counts: each is initialised from one above it, and destruction runs
    // the other way, so the server outlives all who use it.
    server::RunningServer server;
    Visitor visitor{server};
    Game& game = visitor.game;
    quests::QuestSubsystem& quests = game.single<quests::QuestSubsystem>();

    // The default argument is evaluated where until is called, so a wait that fails can be traced
    // to the line of the test.
    template <class F> void until(F isDone, std::source_location at = std::source_location::current()) {
        game.await(isDone, at);
    }
    void fault(std::string_view function, std::string_view kind) { game.spoil(function, kind); }
    /// What stands beside the list of levels.
    std::string seasonLevel() {
        // The word "none" stands for a pass that isn't open, so a comparison with a level fails
        // instead of reading through a null pointer.
        auto* pass = visitor.find<seasons::SeasonPassController>();
        if (!pass) return "none";
        const std::string words = pass->object().at("Next/Way/Words/Level")->find<Text>()->text();    // To level 12
        // In "To level 12" the last space is at 8, so the text from 9 on is "12". Without a space,
        // npos + 1 wraps to 0 and the whole text is returned.
        return words.substr(words.rfind(' ') + 1);
    }
    /// All quests can be claimed, and the first achievements.
    void earn() {
        const auto user = game.single<profile::ProfileSubsystem>().profile().userId;
        for (auto* deed :
             {"MatchesPlayed", "MatchesWon", "PawnsKilled", "Attack", "KnightAttack", "HunterAttack", "MageAttack",
              "PriestHeal", "CommanderAttack", "DominationPointDamage", "BalancedFormationMatchesPlayed", "OpenChest",
              "KnightFocusMatches", "HunterFocusMatches", "MageFocusMatches", "PriestFocusMatches"})
            game.control("deed", fmt::format(R"({{"user":"{}","kind":"{}","amount":3000}})", user, deed));
        // The deeds were told to the server alone, so quests and achievements have to be loaded
        // again before a screen can offer them.
        game.run([&] { return quests.Refresh(); });
        game.run([] { return library().single<achievements::AchievementsSubsystem>().Refresh(); });
    }
    /// Crystals, and levels to claim the rewards of.
    void enrich() {
        const auto user = game.single<profile::ProfileSubsystem>().profile().userId;
        // The doubled braces are fmt's way of writing single ones; only the lone pair is replaced
        // by the user's id.
        game.control("outfit", fmt::format(R"({{"user":"{}","kind":"rich"}})", user));
        // The account was changed behind the game's back, and each of these four subsystems has to
        // load its own part of it.
        game.run([] { return library().single<seasons::SeasonSubsystem>().Refresh(); });
        game.run([] { return library().single<vip::VIPSubsystem>().Refresh(); });
        game.run([] { return library().single<trial::BeginnersTrialSubsystem>().Refresh(); });
        game.run([] { return library().single<profile::ProfileSubsystem>().RefreshProfile(); });
    }
    // Goes past the screen. Quests that aren't claimable are skipped, so without earn before it
    // this may do nothing at all.
    void complete(QuestInterval interval) {
        for (auto& quest : quests.GetQuests(interval))
            if (quest.IsClaimable()) game.run([&] { return quests.CompleteQuest(quest); });
    }
    /// What the server answers to this question.
    template <class F> auto ask(F question) {
        // The task that the question returns is run to its end, and its result is handed back.
        // This goes round what the subsystems remember.
        return game.run([&] { return question(game.communication->nakama().rpc()); });
    }
    // The server's figure, which may differ from the one in the game's profile; the purchases
    // compare both.
    int crystals() {
        return ask([](auto& rpc) { return rpc.GetProfile(); }).premiumBalance;
    }
    /// What the player has of all that can be claimed here, as the server counts it.
    int wealth() {
        return game.run([this] { return count(&game.communication->nakama().rpc()); });
    }
    // The connection comes as a parameter, which the coroutine keeps in its own frame. A coroutine
    // lambda would have its captures only for as long as the lambda itself lives.
    static Task<int> count(Ref<communication::RPC> rpc) {
        // Points, crystals, dust and pieces are added up although they are different things. The
        // sum means nothing by itself and serves only for comparing before and after.
        int sum = (co_await rpc->GetSeasonPass()).xp + (co_await rpc->GetProfile()).premiumBalance;
        for (auto& [rarity, amount] : (co_await rpc->GetDust()).available) sum += int(amount.clamped());
        // A claimed reward of the trial counts as one, so the claim shows whatever the reward
        // itself consists of.
        sum += int((co_await rpc->GetBeginnersTrialRewards()).claimed.size());
        sum += int((co_await rpc->ReadAllItem({}, 1000)).items.size());
        for (auto& chest : co_await rpc->GetChests()) sum += int(chest.balance.clamped());
        co_return sum;
    }
    /// The first of this path that a finger can press: "Free/Slot/Place/Card".
    Selectable* find(std::string path) {
        Entered here(&game.application);
        for (auto* one : visitor.all<Selectable>()) {
            // The full path is put together from the object upwards, one parent at a time, until
            // there is none above.
            std::string name = one->object().name();
            for (auto* above = one->object().parent(); above; above = above->parent())
                name = above->name() + "/" + name;
            // The slash before both sides makes whole names match: "Take" finds ".../Take" but not
            // ".../OverTake". One that matches but can't be pressed is passed over, and the search
            // goes on.
            if (("/" + name).ends_with("/" + path) && visitor.canPress(*one)) return one;
        }
        // Null means either that there is no such object or that none of them can be pressed;
        // callers can't tell which.
        return nullptr;
    }
    void press(const std::string& path, std::source_location at = std::source_location::current()) {
        // Waits until there is something to press, so callers need no pause of their own between a
        // step and what it opens.
        until([&] { return find(path); }, at);
        visitor.press(*find(path));
    }
    /// What was received lies above everything.
    void take() {
        // The pause comes after each press, before the next look, because one thing received may
        // lie under another. Where nothing was received, it does nothing.
        for (; find("Take"); visitor.wait(0.5)) press("Take");
    }
};

struct Claim {
    // The way is the path of a tab to press first, and is empty where the screen already opens at
    // the right place. The function is the one of the server's that is spoiled.
    const char *name, *way, *button, *function;
    MainMenuFunction screen = MainMenuFunction::Journal;
    // By default there is nothing to prepare. It runs after earn and before the screen opens.
    void (*prepare)(Journal&) = [](Journal&) {};
};
struct Claims : Journal, testing::WithParamInterface<std::tuple<Claim, const char*>> {};

TEST_P(Claims, ArriveOnceWhateverGoesWrong) {
    auto& [claim, mishap] = GetParam();
    game.isServerLate = true;
    // Has to come before prepare, which completes quests that only become claimable through it.
    earn();
    claim.prepare(*this);
    visitor.open(claim.screen);
    if (*claim.way) press(claim.way);

    const int before = wealth();
    // The first round is a plain refusal: it must give nothing and leave the button ready for
    // another press.
    fault(claim.function, "fail");
    press(claim.button);
    visitor.wait(5);
    EXPECT_EQ(wealth(), before);
    ASSERT_TRUE(find(claim.button)) << "whoever was refused can try again";

    // A Ref can be asked later whether its object is still there, since the claim may remove the
    // button altogether.
    Ref<Selectable> button = find(claim.button);
    fault(claim.function, mishap);    // it may be done, although the answer is lost
    press(claim.button);
    visitor.wait(8);
    // Where nothing has arrived, the player tries again, and this time it must succeed. Where it
    // has arrived, another press could claim something else and blur the count, so there is none.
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
    // Taking what was received only closes the display. If the sum still moved now, something
    // would have been granted a second time.
    EXPECT_EQ(wealth(), after);
}
// The reward for all quests of a day can be claimed only when the single ones are done.
constexpr auto allOfADay = [](Journal& it) { it.complete(QuestInterval::Daily); };
// Weekly quests bring points for the season, and with them levels whose rewards can be claimed.
constexpr auto someLevels = [](Journal& it) { it.complete(QuestInterval::Weekly); };
constexpr auto riches = [](Journal& it) { it.enrich(); };
// Names of test cases may hold only letters, digits and underscores, so the hyphen goes: Quest
// with "drop-after" becomes Quest_dropafter.
static std::string nameOfCase(auto& info) {
    std::string name = std::get<0>(info.param).name + std::string("_") + std::get<1>(info.param);
    std::erase(name, '-');
    return name;
}
// Nine claims with three faults each give 27 cases. A plain "fail" isn't in the list, because the
// test begins with one in every case.
INSTANTIATE_TEST_SUITE_P(
    All, Claims,
    testing::Combine(
        testing::Values(
            Claim{"Quest", "", "Cards/One/Open/Claim", "CompleteQuest"},
            Claim{"AllQuests", "", "All/Content/Words/Claim", "CompleteQuest", MainMenuFunction::Journal, allOfADay},
            Claim{"QuestOfAList", "", "Quests/QuestRow(Clone)/Content/End/Claim", "CompleteQuest",
                  MainMenuFunction::Quests},
            Claim{"AllQuestsOfAList", "", "Top/TopQuestRow(Clone)/Content/End/Claim", "CompleteQuest",
                  MainMenuFunction::Quests, allOfADay},
            Claim{"Achievement", "TabElements/Achievements", "Rows/AchievementRow(Clone)", "ClaimAchievementReward"},
            Claim{"Day", "TabElements/LoginStreaks", "Days/LoginWeek(Clone)/LoginDay(Clone)", "ClaimDailyLoginReward"},
            Claim{"Season", "", "Foot/Claim", "ClaimSeasonPassRewards", MainMenuFunction::SeasonPass,
                  someLevels},
            Claim{"Vip", "", "Place/Claim", "ClaimVipLevelRewards", MainMenuFunction::VIPSysten, riches},
            Claim{"Trial", "", "Claimable(Clone)/Content/End/Claim", "ClaimBeginnersTrialReward",
                  MainMenuFunction::BeginnersTrial, riches}),
        testing::Values("delay", "drop-after", "cut")),
    [](auto& info) { return nameOfCase(info); });

/// Something that costs crystals: the presses that buy it, and how much of it the server counts.
struct Purchase {
    const char* name;
    MainMenuFunction screen;
    // Paths that are pressed one after another, each as soon as it can be pressed.
    std::vector<const char*> way;
    const char* function;
    // It must grow by exactly one with a purchase, but may be negative: where five of an offer
    // remain it gives -5, and after one is sold -4.
    int (*owned)(Journal&);
    int (*price)(Journal&);
};
struct Purchases : Journal, testing::WithParamInterface<std::tuple<Purchase, const char*>> {};

TEST_P(Purchases, ArePaidOnceWhateverGoesWrong) {
    auto& [it, mishap] = GetParam();
    game.isServerLate = true;
    enrich();
    // Today's reward is claimed first, so that the streak begins. Three days of 86400 seconds
    // later it is day 4, with days 2 and 3 missed.
    game.run([] { return library().single<rewards::RewardsSubsystem>().ClaimReward(false); });
    game.control("advance", R"({"seconds":259200})");    // two days are missed: each could be paid
    until([&] { return game.single<rewards::RewardsSubsystem>().GetCurrentStreakDay() == 4; });
    visitor.open(it.screen);
    // Whatever was received so far lies over the screen and would block the first step.
    take();
    auto buy = [&] {
        for (auto* step : it.way) press(step);
        visitor.wait(8);
        take();
    };

    // The price is read before the purchase, as the offer or the costs may be different after it.
    const int owned = it.owned(*this), before = crystals(), price = it.price(*this);
    fault(it.function, mishap);
    buy();
    // If nothing was bought, nothing may have been paid either. Then a popup that is still open is
    // left by whichever of the two ways it offers, and the purchase is made once more. If it was
    // bought at the first attempt, there is no second one, and the same sums must hold.
    if (it.owned(*this) == owned) {
        EXPECT_EQ(crystals(), before);
        for (auto* way : {"Later", "Cancel"})
            if (find(way)) press(way);
        buy();
    }
    EXPECT_EQ(it.owned(*this), owned + 1);
    EXPECT_EQ(crystals(), before - price);
    EXPECT_EQ(game.single<profile::ProfileSubsystem>().profile().premiumBalance, before - price) << "as it is shown";
    EXPECT_FALSE(visitor.isBusy());
    EXPECT_FALSE(visitor.openPopup());
}

static int claimedDays(Journal& it) {
    auto days = it.ask([](auto& rpc) { return rpc.GetDailyLoginRewards(); }).dailyLoginRewards;
    return int(std::ranges::count(days, wire::RewardClaimState::Claimed, &wire::DailyLoginReward::state));
}
// Calculates the level from a fresh answer of the server with the game's own conversion, so it
// doesn't depend on when the season was last loaded.
static int levelOfPass(Journal& it) {
    return seasons::SeasonPass::From(it.ask([](auto& rpc) { return rpc.GetSeasonPass(); })).GetCurrentLevel()->level;
}
static std::vector<iap::ProductVariant> offersForVips(Journal& it) {
    auto& store = it.game.single<iap::PurchaseSubsystem>();
    auto level = it.game.single<vip::VIPSubsystem>().CurrentLevel();
    // The offers are tied to a level by name: at level 3 the identifier is "vip-3". The callers
    // take the first, so there has to be one.
    return store.GetProductVariantsByUnlockIdentifier(fmt::format("vip-{}", level->level));
}
// Three purchases with four faults each give twelve cases. Here "fail" is in the list, because the
// test spoils the function only once.
INSTANTIATE_TEST_SUITE_P(
    All, Purchases,
    testing::Combine(testing::Values(Purchase{"MissedDay",
                                              MainMenuFunction::Journal,
                                              {"TabElements/LoginStreaks", "Head/Late"},
                                              "ClaimDailyLoginReward",
                                              claimedDays,
                                              [](Journal& it) {
                                                  return it.game.single<rewards::RewardsSubsystem>().LateLoginCosts();
                                              }},
                                     Purchase{"LevelOfThePass",
                                              MainMenuFunction::SeasonPass,
                                              {"Next/Buy", "PremiumButton", "Buy"},
                                              "ConfirmPurchasePremiumCurrency",
                                              levelOfPass,
                                              [](Journal& it) {
                                                  return it.game.single<iap::PurchaseSubsystem>()
                                                      .GetProductVariantsByProductType(iap::ProductType::BattlePassXp)
                                                      .front()
                                                      .price.premiumAmount;
                                              }},
                                     Purchase{
                                         "OfferForVips",
                                         MainMenuFunction::VIPSysten,
                                         {"One/Content/Buttons/Fit/Buy", "PremiumButton", "Buy"},
                                         "ConfirmPurchasePremiumCurrency",
                                         [](Journal& it) { return -offersForVips(it).front().remaining; },
                                         [](Journal& it) { return offersForVips(it).front().price.premiumAmount; }}),
                     testing::Values("fail", "delay", "drop-after", "cut")),
    [](auto& info) { return nameOfCase(info); });

// One a day and one a week, also when nobody hears the answer.
TEST_F(Journal, AQuestIsExchangedOnceWhateverGoesWrong) {
    game.isServerLate = true;
    visitor.open(MainMenuFunction::Journal);
    // Reads the groups off the cards in the order in which they are found, so the comparison is
    // about what the player sees.
    auto groups = [&] {
        std::vector<wire::QuestGroup> groups;
        for (auto* card : visitor.all<quests::QuestController>()) groups.push_back(card->GetQuest()->group);
        return groups;
    };
    // The order matters: the first two rounds use up the exchange of the day and that of the week,
    // and the other two can only run because the clock is moved on between them.
    for (auto [mishap, interval] :
         {std::pair("fail", "Daily"), {"delay", "Weekly"}, {"drop-after", "Daily"}, {"cut", "Weekly"}}) {
        SCOPED_TRACE(mishap);
        press(fmt::format("TabElements/{}", interval));
        visitor.wait(1);
        const auto before = groups();
        fault("RerollQuest", mishap);
        press("One/Reroll");
        visitor.wait(8);
        // Pressed again only if the cards are unchanged. If the exchange was done and only its
        // answer lost, the new quest must have appeared by now without that.
        if (groups() == before) {
            press("One/Reroll");
            visitor.wait(3);
        }
        const auto after = groups();
        EXPECT_NE(after[0], before[0]);
        // Only the first card, the one that was pressed, may change; all others keep their quest
        // and their place.
        EXPECT_TRUE(std::equal(after.begin() + 1, after.end(), before.begin() + 1, before.end()));
        EXPECT_FALSE(find("Reroll"));
        // Compared as a string_view, since two char pointers would be compared by address.
        if (mishap != std::string_view("delay")) continue;
        game.control("advance", R"({"seconds":604800})");    // another week
        // Seven days of 86400 seconds make 604800. The next round may begin only when the game has
        // noticed the new week.
        until([&] { return find("One/Reroll"); });
    }
}

TEST_F(Journal, AllQuestsOfADayBringMore) {
    earn();
    visitor.open(MainMenuFunction::Journal);
    for (auto* card : {"One", "Two", "Three", "Four"}) press(fmt::format("{}/Open/Claim", card));
    until([&] { return find("All/Content/Words/Claim"); });
    // Measured after the four single rewards have been claimed, so that the 100 below are those of
    // the whole day alone.
    const int before = wealth();
    press("All/Content/Words/Claim");
    visitor.wait(5);
    EXPECT_EQ(wealth(), before + 100);
    EXPECT_FALSE(quests.HasClaimableQuests(QuestInterval::Daily));
}

TEST_F(Journal, APressCountsAlsoWhenTheScreenIsLeftAtOnce) {
    earn();
    visitor.open(MainMenuFunction::Journal);
    const int before = wealth();
    press("One/Open/Claim");
    // No pause between the two presses, so the screen is left while the claim may still be on its
    // way.
    press("Head/Back");
    visitor.wait(6);
    EXPECT_EQ(wealth(), before + 60);
    visitor.open(MainMenuFunction::Journal);
    EXPECT_FALSE(find("One/Open/Claim"));
    // The neighbour must still be there to claim: only the quest that was pressed has been
    // completed.
    EXPECT_TRUE(find("Two/Open/Claim"));
}

TEST_F(Journal, AMissedDayIsCaughtUpOnForCrystals) {
    enrich();
    // Hides the fixture's function of the same name and reads the game's own profile instead,
    // because this test is about what the player is shown.
    const auto crystals = [&] { return game.single<profile::ProfileSubsystem>().profile().premiumBalance; };
    auto& rewards = game.single<rewards::RewardsSubsystem>();
    game.run([&] { return rewards.ClaimReward(false); });    // the streak begins
    game.control("advance", R"({"seconds":172800})");
    // Two days after day 1 it is day 3, so day 2 is the only one missed.
    until([&] { return rewards.GetCurrentStreakDay() == 3; });
    visitor.open(MainMenuFunction::Journal);
    take();
    press("TabElements/LoginStreaks");
    const int before = crystals();
    press("Head/Late");
    until([&] { return crystals() == before - rewards.LateLoginCosts(); });
    visitor.wait(1);
    take();
    EXPECT_FALSE(find("Head/Late")) << "there was only one";
    EXPECT_TRUE(find("Days/LoginWeek(Clone)/LoginDay(Clone)")) << "today's is still there";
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
    // The game's data must change first; the words on the screen are compared after a further
    // pause.
    until([&] { return seasons.seasonPass().GetCurrentLevel()->level == before + 1; });
    visitor.wait(3);
    EXPECT_EQ(seasonLevel(), std::to_string(before + 1));
    EXPECT_FALSE(visitor.isBusy());
}

// The book's price leads to the shop, its page is paid outside, and the upper row opens where one came from.
TEST_F(Journal, ThePremiumPassIsBoughtAndOpensItsRow) {
    enrich();
    auto& seasons = game.single<seasons::SeasonSubsystem>();
    visitor.open(MainMenuFunction::SeasonPass);
    visitor.press("Unlock");
    visitor.press("Buy");
    until([&] { return ui::UIInstancer::Instance()->GetCurrentMainMenuFunction() == MainMenuFunction::Shop; });
    visitor.wait(1);
    visitor.press("ShopButton");
    // The first attempt is refused when the purchase is created, and then no page for payment may
    // open. The second press of the same card has to work without the shop being opened again.
    fault("CreatePurchase", "fail");
    visitor.press("Card");
    visitor.wait(3);
    EXPECT_TRUE(game.browser->pages.empty());
    visitor.press("Card");
    until([&] { return !game.browser->pages.empty(); });
    // Plays the part of the page outside the game, on the one that was opened last.
    answerPage(game.browser->pages.back(), "do=pay");
    until([&] { return seasons.seasonPass().premium; });
    visitor.wait(2);
    // Popups may follow each other, and not every one of them has to appear. Dismiss is tried
    // again at the end, for one that lay beneath what was taken.
    for (auto* way : {"Dismiss", "Take", "Dismiss"})
        if (find(way)) visitor.press(way);
    press("Head/Back");
    until([&] { return find("Premium/Place/Card"); });
    // The path fits the card of every level in the upper row. The first that can be pressed is
    // taken, which is why level 0 is checked below.
    press("Premium/Place/Card");
    until([&] { return seasons.seasonPass().levels[0].premiumSlot.state == seasons::SlotState::Claimed; });
}

TEST_F(Journal, TheLevelsOfTheSeasonComeToRestWhereWholeOnesAreSeen) {
    enrich();
    visitor.open(MainMenuFunction::SeasonPass);
    Entered here(&game.application);
    auto& list = *visitor.find<seasons::SeasonPassLevelList>();
    const auto levels = visitor.all<seasons::SeasonPassLevelController>();
    const float width = levels.at(0)->find<Rect>()->width();
    for (float levelsFurther : {0.4f, 3.7f, 1000.f}) {
        // Each push starts from where the list came to rest after the last one, not from the
        // beginning.
        list.setOffset(list.offset() + vec2(levelsFurther * width, 0));
        visitor.wait(1.5);
        // Measured in widths of a level: with a width of 200, an offset of 800 gives 4, which is
        // at rest, and 880 gives 4.4, which is not.
        const float at = list.offset().x / width;
        EXPECT_NEAR(at, std::round(at), 0.01f) << "after " << levelsFurther;
    }
}

/// What a screen shows in the last minutes of a day with which a week and a season end too, right after them, and when
/// the new season is counted.
struct Evening {
    const char* name;
    MainMenuFunction screen;
    // Beginnings of texts, looked for before the day ends, shortly after it, and some minutes
    // later.
    const char *before, *after, *later;
};
struct LastMinutes : Journal, testing::WithParamInterface<Evening> {
    // 210 is 7 times 30, so day 20580 lies a whole number of weeks (2940) and of thirty-day spans
    // (686) after the epoch. Two minutes earlier, all of them are about to end.
    LastMinutes() : Journal(UtcTime(std::chrono::days(210 * 98) - std::chrono::minutes(2))) {}
};

TEST_P(LastMinutes, LeadToANewDayOnAnOpenScreen) {
    auto& evening = GetParam();
    earn();
    complete(QuestInterval::Weekly);
    auto& seasons = game.single<seasons::SeasonSubsystem>();
    // There must be points first, otherwise their return to zero would prove nothing.
    until([&] { return seasons.seasonPass().currentXP > 0; });
    visitor.open(evening.screen);
    const bool isPreview = evening.name == std::string_view("Preview");
    if (isPreview) visitor.press("Unlock");

    auto shows = [&](std::string_view wanted) {
        return std::ranges::any_of(visitor.all<Text>(), [&](auto* text) { return text->text().starts_with(wanted); });
    };
    EXPECT_TRUE(shows(evening.before));
    // Three minutes from two before the end lead to about one minute into the new day.
    game.control("advance", R"({"seconds":180})");
    // Both must have turned: the points of the old season are gone, and so are the daily quests
    // that earn had left claimable.
    until([&] { return seasons.seasonPass().currentXP == 0 && !quests.HasClaimableQuests(); });
    visitor.wait(2);
    EXPECT_TRUE(shows(evening.after));
    EXPECT_EQ(bool(visitor.openPopup()), isPreview) << "what the rank has brought waits in the hub";
    take();    // what was left of the pass
    if (isPreview) press("Cross");
    // Asks for level 1 only where the season pass is open; for the other screens the first half is
    // already true.
    EXPECT_TRUE(evening.screen != MainMenuFunction::SeasonPass || seasonLevel() == "1");

    // The game is taken through this stretch in 310 single steps instead of one leap of the clock,
    // so the open screen has to keep itself up to date.
    for (int i = 0; i < 310; ++i) game.step(1);
    EXPECT_TRUE(shows(evening.later));
    EXPECT_FALSE(visitor.isBusy());
    press("Head/Back");
    until([] { return ui::UIInstancer::Instance()->GetCurrentMainMenuFunction() == MainMenuFunction::None; });
}
// "23h 5" fits everything from 23h 50m to 23h 59m, so the time that the test itself takes doesn't
// matter. Where all three texts are the same, the new day must leave the screen as it was.
INSTANTIATE_TEST_SUITE_P(
    All, LastMinutes,
    testing::Values(Evening{"Journal", MainMenuFunction::Journal, "1m", "23h 5", "23h 5"},
                    Evening{"Quests", MainMenuFunction::Quests, "0h 1m", "23h 5", "23h 5"},
                    Evening{"SeasonPass", MainMenuFunction::SeasonPass, "1m", "A new season begins", "29d 23h"},
                    Evening{"Preview", MainMenuFunction::SeasonPass, "Opens the upper row", "Opens the upper row",
                            "29d 23h"},
                    Evening{"Vip", MainMenuFunction::VIPSysten, "VIP 0", "VIP 0", "VIP 0"},
                    Evening{"Trial", MainMenuFunction::BeginnersTrial, "Weapons", "Weapons", "Weapons"}),
    [](auto& info) { return std::string(info.param.name); });

// ---- who sees what ------------------------------------------------------------------------------------------------
TEST_F(Journal, APlayerOfATestIsWelcomedOnceAndFindsAllQuests) {
    // Loads the main menu as in the testing environment and gives the name of the popup that
    // greets the player, or "none".
    auto greeting = [&]() -> std::string {
        {
            Entered here(&game.application);
            // Has to be set before the menu is loaded, since the greeting depends on it.
            library().single<config::ProjectConfig>().ChangeEnvironment(config::Environment::Testing);
            scenes::LevelController::Instance()->Load(scenes::Level::MainMenu, true);
        }
        visitor.wait(5);
        auto* popup = visitor.openPopup();
        return popup ? popup->object().name() : "none";
    };
    EXPECT_TRUE(greeting().starts_with("AlphaGuide"));
    press("NextButton");
    EXPECT_TRUE(find("TabElements/Step2")->find<Toggle>()->isOn()) << "the tabs follow the pages";
    press("Buttons/Quests");
    until([] { return ui::UIInstancer::Instance()->GetCurrentMainMenuFunction() == MainMenuFunction::Quests; });
    visitor.wait(1);
    EXPECT_FALSE(find("TabElements/Achievement")) << "there are no such quests";
    press("Back");
    // The menu is loaded a second time under the same conditions, so only the earlier visit can be
    // the reason that the guide stays away.
    EXPECT_FALSE(greeting().starts_with("AlphaGuide"));
}

TEST(JournalOfVip, WhatALevelOpensCannotBePressedBeforeAndNamesIt) {
    // Each round has a server and a visitor of its own, so nothing carries over from one to the
    // other.
    for (bool isOpen : {false, true}) {
        server::RunningServer server;
        Visitor ann(server, isOpen ? "rich" : "fresh");
        ann.open(MainMenuFunction::Profile);
        ann.press("Account");
        Entered here(&ann.game.application);
        auto buttons = ann.all<Button>();
        // Looked up by name among all buttons, because the fixture's search by path passes over
        // what can't be pressed, and that is the case of interest here.
        auto button = std::ranges::find(buttons, "Export", [](auto* one) { return one->object().name(); });
        ASSERT_NE(button, buttons.end());
        EXPECT_EQ((*button)->isInteractable(), isOpen);
        // The truth value is compared as a number: closed, exactly 1 text below the button must
        // name the level; open, it must be 0.
        EXPECT_EQ(std::ranges::count((*button)->object().findAllBelow<Text>(false), "VIP 3", &Text::text), !isOpen);
    }
}

}
}
