/*
 * Plays a staged match to its end and follows the summary through its pages: banner, gains, battle
 * loot and ranking. The end of the match raises OnEnded, whose handler creates the summary and
 * gives it the result; from then on a test only taps, presses or waits, and time moves by fixed
 * steps of the application. Pages are timed, so the waits between the taps belong to the path.
 * What the match meant for the player is also read from MatchSubsystem. The last two tests leave
 * the pages aside and check score details and token shares from results made by hand.
 */
#include "game/UI/MatchResult/MatchResultBattleLoot.h"
#include "game/UI/MatchResult/MatchResultExperience.h"
#include "game/UI/MatchResult/MatchResultRankedRankUp.h"
#include "game/UI/MatchResult/MatchSummaryController.h"
#include "game/UI/MatchResult/RewardDetails.h"

#include "game/Core/Communication/ConfigSubsystem.h"
#include "tools/pictures/StagedMatch.h"

#include <gmock/gmock.h>

namespace tindlewick::results {
namespace {

using pictures::StagedMatch;
using wire::MatchPhase, wire::Player;

struct MatchResultTest : testing::Test {
    Application application;
    Entered here{&application};
    MatchSummaryController* summary = nullptr;

    // Listens before it ends the match, since the summary exists only once OnEnded has been
    // raised. The helpers below go through that summary, so a test calls this first. What is
    // passed as before runs while the match is still being played.
    void end(Player winner, int stars, std::function<void(StagedMatch&)> before = [](auto&) {}) {
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        application.get<Scenes>().create("Match");
        auto& match = StagedMatch::Begin(MatchPhase::Playing);
        match.events().Gameplay.OnEnded.add(&match, [this](const wire::MatchResultResponse& result) {
            summary = Instantiate<MatchSummaryController>(library().get("MatchResult/MatchSummary"));
            summary->Init(result);
        });
        before(match);
        match.end(winner, stars);
        wait(2);
    }
    void wait(double seconds) {
        // Taking 0.05 away again and again leaves a tiny rest in floating point; the bound of 1e-6
        // keeps that rest from costing one more step. A wait of 0.1 makes two steps.
        for (; seconds > 1e-6; seconds -= 0.05) application.step(0.05);
    }
    /// Through the banner and the pages before the rank, by taps and buttons.
    void turnToRanking() {
        find<MatchResultStep1Controller>().Skip();
        auto& taps = find<MatchResultStep2Controller>();
        // The second page needs two taps, one to hurry it and one to leave it, with time in
        // between for the hurried content to finish.
        wait(0.1);
        taps.Skip();    // hurries
        wait(1);
        taps.Skip();
        wait(0.5);
        find<MatchResultBattleLoot>().EndContent();
        wait(0.3);
    }
    template <class T> T& find() { return *summary->object().findBelow<T>(); }
    // Takes the first text of that name below the summary. If there is none the answer is a word,
    // so an expectation fails readably.
    std::string textOf(std::string_view name) {
        for (auto* text : summary->object().findAllBelow<Text>())
            if (text->object().name() == name) return text->text();
        return "none";
    }
    std::size_t litStars() { return find<RankRibbonController>().GetStars(true).size(); }
};

TEST_F(MatchResultTest, AVictoryIsToldWithItsStarsAndNoPageRepeatsThem) {
    end(Player::A, 2);
    EXPECT_EQ(textOf("TitleText"), "Victory");
    EXPECT_EQ(textOf("TitleReasonText"), "Your flames burnt their commander. Yours had 1,000 hit points left.");
    wait(3);
    // Two stars won leave two to go, so four were missing before the match. The test with five
    // stars relies on the same start: four fill the ribbon and the fifth is lit on the next
    // rank's.
    EXPECT_EQ(textOf("Way"), "2 more stars to Knight III");
    turnToRanking();
    wait(1);
    EXPECT_FALSE(find<MatchResultRankedRanking>().object().isActive());
    auto& matches = library().single<match::MatchSubsystem>();
    EXPECT_TRUE(matches.matchWon);
    EXPECT_FALSE(matches.didRankUp);
}

TEST_F(MatchResultTest, TheHeroWhoDidMostIsNamedWhateverHeDidToFriends) {
    end(Player::A, 2, [](StagedMatch& match) {
        const auto &own = match.armory(Player::A), &foes = match.armory(Player::B);
        // Both sides are put on the field before hits are counted between their heroes.
        for (auto* side : {&own, &foes}) match.state().AddPawns(*side);
        // Counts one blow with a single effect as a turn of its own; left is what the target has
        // afterwards.
        auto does = [&](auto& who, auto& whom, wire::HitEffectType type, int value, int left) {
            wire::Hit hit{.type = wire::HitType::Hit, .target = whom.id, .targetType = wire::TargetType::Pawn};
            hit.effects = {{.type = type, .source = who.id, .target = whom.id, .value = value, .hitpoints = left}};
            Application::current().get<match::PawnDeeds>().Count(match, {who.id, {hit}});
        };
        // By amount alone this 900 would win. It hit a comrade, so the heal of 450 is set against
        // the 200 dealt to a foe, and the healer is named.
        does(own[3], own[0], wire::HitEffectType::Damage, 900, 0);    // a blow that met a friend
        does(own[1], own[0], wire::HitEffectType::Heal, 450, 500);
        does(own[2], foes[0], wire::HitEffectType::Damage, 200, 0);
    });
    wait(3);
    auto* hero = summary->object().findBelow<MatchGains>()->object().at("Best/Hero");
    EXPECT_TRUE(hero->isActive());
    EXPECT_EQ(hero->at("Texts/Value")->find<Text>()->text(), "Dawn");
    EXPECT_EQ(hero->at("Texts/Deed")->find<Text>()->text(), "Healed 450");
}

TEST_F(MatchResultTest, AFullRibbonLeadsToTheNextRankAndToWhatItBrings) {
    end(Player::A, 5);
    turnToRanking();
    wait(1);
    EXPECT_TRUE(find<MatchResultRankedRanking>().isActive());
    // Long enough for the ribbon to fill and for the page of the new rank to follow.
    wait(12);
    EXPECT_EQ(textOf("RankName"), "Knight III");
    EXPECT_EQ(litStars(), 1u);
    EXPECT_TRUE(library().single<match::MatchSubsystem>().didRankUp);
    EXPECT_TRUE(find<MatchResultRankedRankUp>().isActive());
}

TEST_F(MatchResultTest, ADefeatWithoutAStarCostsTheRank) {
    end(Player::B, 1);
    EXPECT_EQ(textOf("TitleText"), "Defeat");
    EXPECT_EQ(textOf("Lesson"), "They beat 5 heroes, you beat 3. Let several of yours strike the same one.");
    turnToRanking();
    wait(7);
    // The fall crosses a rank: the player lands on the rank below with three stars lit, not with
    // an empty ribbon.
    EXPECT_EQ(textOf("RankName"), "Knight I");
    EXPECT_EQ(litStars(), 3u);
}

TEST_F(MatchResultTest, NobodyFallsBelowTheLowestRank) {
    end(Player::B, 1);
    // Replaces the staged rank by the lowest one without a star. It has to happen before the pages
    // turn to the ranking, where the loss is played out.
    find<PlayerRankController>().Setup(wire::Rank::PeasantI, 0);
    turnToRanking();
    wait(5);
    EXPECT_EQ(textOf("RankName"), "Peasant I");
    EXPECT_FALSE(library().single<match::MatchSubsystem>().matchWon);
}

TEST_F(MatchResultTest, TheCommanderStandsBetweenHisOwnBanners) {
    end(Player::A, 1);
    auto look = library().single<standing::CommanderConfig>().GetAppearance(wire::CommanderType::Ruvor);
    std::size_t banners = 0;
    // Each comparison adds 0 or 1, so this counts the images that carry the commander's banner.
    for (auto* image : summary->object().findAllBelow<Image>()) banners += image->sprite() == look->bannerImage;
    EXPECT_EQ(banners, 2u);
}

TEST_F(MatchResultTest, ATapHurriesTheBannerAndTheNextOneLeadsOn) {
    end(Player::A, 1);
    auto& step = find<MatchResultStep1Controller>();
    step.Skip();
    EXPECT_FALSE(step.object().isActive());
    int ends = 0;
    auto& page = find<MatchResultRankedRanking>();
    page.onContentEnd.add(&page, [&] { ++ends; });
    // Ending a page twice must report its end once, or the summary would be told to move on twice.
    page.EndContent();
    page.EndContent();
    wait(1);
    EXPECT_EQ(ends, 1);
}

TEST_F(MatchResultTest, HeroesLearnAndTheLootIsShownBeforeTheHubComes) {
    end(Player::A, 1);
    find<MatchResultStep1Controller>().Skip();
    wait(5);
    EXPECT_EQ(summary->object().findAllBelow<cards::HeroDisplayController>().size(), 10u);
    EXPECT_EQ(textOf("AddedExpText"), "+30 EXP");
    find<MatchResultStep2Controller>().Skip();
    wait(2);
    auto& loot = find<MatchResultBattleLoot>();
    EXPECT_TRUE(loot.isActive());
    EXPECT_EQ(textOf("Amount"), "16") << "a booster's share is told beside it";
    EXPECT_FALSE(find<LootController>().isActive());
    // The chest of loot stays hidden while the gold is counted; skipping the count lets it appear.
    loot.SkipGoldRewards();
    wait(3);
    EXPECT_EQ(find<items::RewardBox>().Rewards().size(), 2u);
    EXPECT_TRUE(find<LootController>().isActive());
    loot.EndContent();
    wait(1);
    EXPECT_FALSE(loot.isActive());
}

TEST_F(MatchResultTest, TheDetailsTellWhatEachSideDidAndWhatItCounted) {
    end(Player::A, 1);
    find<MatchResultStep1Controller>().Skip();
    wire::MatchResultResponse result{.winningPlayer = Player::A};
    auto add = [](wire::MatchScore& score, wire::MatchActionType type, int amount, int points) {
        for (int i = 0; i < amount; ++i) score.actions.push_back({type, points});
    };
    using enum wire::MatchActionType;
    auto &own = result.matchScorePlayerA, &other = result.matchScorePlayerB;
    // Attacks and heals share one limit: 45 x 5 and 3 x 5 make 240, which is cut to 200. Two kills
    // add 800, so the sum is 1,000, and the win modifier of 1.2 adds a bonus of 200 to reach
    // 1,200. The other side has 2 x 5 = 10 and no kills.
    add(own, Attack, 45, 5), add(own, Heal, 3, 5), add(own, Kills, 2, 400), add(other, Heal, 2, 5);
    own.modifiers = {{1.2f, wire::MatchScoreModifierType::Win, wire::MatchScoreModifierRewardType::Score},
                     {0.6f, wire::MatchScoreModifierType::Time, wire::MatchScoreModifierRewardType::Reward}};
    auto* details = Instantiate<MatchRewardsDetailsController>(library().get("MatchResult/RewardDetails"));
    details->Init(result);
    auto texts = [&](std::string_view name) {
        // Joins all texts of one name in the order they are found, here the row of attacks and
        // heals before the row of kills.
        std::string all;
        for (auto* text : details->object().findAllBelow<Text>())
            if (text->object().name() == name) all += text->text() + " ";
        return all;
    };
    EXPECT_EQ(texts("PlayerActionCountText"), "MAX x2 ");
    EXPECT_EQ(texts("PlayerActionSumText"), "200 800 ") << "attacks and heals count 200 at the most";
    EXPECT_EQ(texts("OpponentActionSumText"), "10 0 ");
    EXPECT_EQ(texts("PlayerBonus"), "200 ");
    EXPECT_EQ(texts("PlayerCombatPoints"), "1,200 ");
    EXPECT_EQ(texts("OpponentCombatPoints"), "10 ");
    auto stars = details->findBelow<AddedValueRewardsController>()->object().findAllBelow<Toggle>();
    EXPECT_EQ(std::ranges::count_if(stars, [](auto* star) { return star->isOn(); }), 3);
}

TEST(BoostedTokens, AreSharedByWholePerCents) {
    struct Case {
        int all;
        float booster;
        int tokens, bonus;
    };
    // The total already contains the bonus. With 25 per cent, 125 parts share it: 999 / 125 is 7
    // whole parts, giving 700 and 175, and the rest of 124 is dropped. 0.29f is not exactly 0.29,
    // so the per cents must be rounded; cut down to 28 they would give a bonus of 280 instead of
    // 290. Without a booster nothing is divided, and all 7 remain.
    for (auto [all, booster, tokens, bonus] :
         {Case{1000, 0.25f, 800, 200}, Case{999, 0.25f, 700, 175}, Case{1290, 0.29f, 1000, 290}, Case{7, 0, 7, 0}}) {
        auto shares = BoostedTokens::From(all, {{wire::BoosterType::ZELT, {.value = booster}}});
        EXPECT_EQ(shares.tokens, BigInteger(tokens)) << all;
        EXPECT_EQ(shares.bonus, BigInteger(bonus)) << all;
    }
}

}
}
