/*
 * Turns what a player does into achievement counts and quest progress. count adds to a total and
 * reach raises a best value; both end in change, which stores the score, marks the steps reached
 * and notifies the player. renewQuests deals out quests once a day, and countForQuests calls it
 * first, so that deeds go to current quests. completeQuest claims a full one, moves the top-level
 * quest of its interval on by one and pays season and VIP points.
 */
#include "server/Counting.h"

#include "engine/base/Enums.h"
#include "engine/base/Guid.h"
#include "server/Catalogue.h"
#include "server/Rewards.h"
#include "server/Vip.h"

namespace tindlewick::server {
namespace {

using achievements::AchievementGroup, wire::QuestGroup, wire::QuestInterval;

// The value of before decides which steps are still open, so it must be the count from before this
// call. With steps at 10 and 50, going from 8 to 12 marks the first as reached and tells progress
// on both; the next call starts at 12 and leaves the first alone.
void change(World& world, const std::string& userId, AchievementGroup what, std::int32_t before, std::int32_t score) {
    auto& account = world.accounts.change(userId);
    account.counts.set(what, score);
    for (auto& achievement : world.catalogue().rewards.achievements) {
        if (achievement.type != what || before >= achievement.threshold) continue;
        bool isReached = score >= achievement.threshold;
        if (isReached) account.reached.set(achievement.id, world.milliseconds());
        world.notify(userId, wire::NotificationCode::AchievementProgress,
                     wire::AchievementProgressNotification{what, achievement.id, before, score, isReached});
    }
}

std::int32_t counted(const Account& account, AchievementGroup what) {
    auto* found = account.counts.find(what);
    return found ? *found : 0;
}

QuestGroup topLevelOf(QuestInterval interval) {
    return interval == QuestInterval::Daily ? QuestGroup::QuestsDaily : QuestGroup::QuestsWeekly;
}

// Marks that only name a day tell nothing once it is long gone.
void forgetOldDays(Account& account, std::int64_t now) {
    // In milliseconds, like the times in claimed: 60 days are 5,184,000,000, too many for 32 bits,
    // hence the ll.
    constexpr std::int64_t longGone = 60 * 86'400'000ll;
    std::vector<std::string> old;
    for (auto& [name, time] : account.claimed)
        for (auto* kind : {"login-", "ad-", "energy-", "reroll-", "played-"})
            if (name.starts_with(kind) && time < now - longGone) old.push_back(name);
    for (auto& name : old) account.claimed.erase(name);
}

}

void count(World& world, const std::string& userId, AchievementGroup what, std::int32_t amount) {
    if (amount <= 0) return;
    auto before = counted(world.account(userId), what);
    change(world, userId, what, before, before + std::min(amount, INT32_MAX - before));
}
// A score that is no better changes and tells nothing, so the count stays up when a player owns
// fewer things than before.
void reach(World& world, const std::string& userId, AchievementGroup what, std::int32_t score) {
    auto before = counted(world.account(userId), what);
    if (score > before) change(world, userId, what, before, score);
}
// The player's belongings must exist already. Both tests go by the order of NftType, so moving a
// value there changes what counts as equipment or as a gem.
void countThings(World& world, const std::string& userId) {
    auto& has = *world.belongings.find(userId);
    auto gems = std::int32_t(has.gems.size()), equipment = 0;
    for (auto& item : has.items) {
        equipment += item.type < items::NftType::MiscChestBroken;
        gems += item.type >= items::NftType::GemQualityUncommon;
    }
    reach(world, userId, AchievementGroup::ItemCollection, equipment);
    reach(world, userId, AchievementGroup::GemCollection, gems);
}
// Someone without a count has 0, so a threshold of 0 is reached by everybody. 3 of 12 players give
// 0.25; a world without players gives 0.
float shareWhoReached(const World& world, AchievementGroup what, std::int32_t threshold) {
    int players = 0, reached = 0;
    world.accounts.each([&](auto&, auto& account) {
        ++players;
        reached += counted(account, what) >= threshold;
    });
    return players ? float(reached) / float(players) : 0;
}

// ---- quests --------------------------------------------------------------------------------------------------------
bool isTopLevel(QuestGroup group) { return group == QuestGroup::QuestsDaily || group == QuestGroup::QuestsWeekly; }

void renewQuests(World& world, const std::string& userId) {
    auto today = world.day();
    if (world.account(userId).questDay == today) return;
    auto& account = world.accounts.change(userId);
    account.questDay = today;
    forgetOldDays(account, world.milliseconds());
    std::erase_if(account.quests, [&](auto& quest) { return quest.timeLimit <= world.seconds(); });

    auto& tables = world.catalogue().rewards;
    auto fill = [&](QuestInterval interval, int wanted, std::int64_t end) {
        // Counted before the loop below adds the top-level quest, which therefore comes on top of
        // the wanted number: with none held and 3 wanted, up to 4 are dealt out. Quests of a week
        // still running are held here, and their groups aren't dealt again.
        auto has = int(std::ranges::count(account.quests, interval, &wire::NakamaQuest::interval));
        std::vector<const AuthoredQuest*> open;
        for (auto& quest : tables.quests) {
            if (quest.interval != interval
                || std::ranges::find(account.quests, quest.group, &wire::NakamaQuest::group) != account.quests.end())
                continue;
            if (quest.group == topLevelOf(interval)) account.quests.push_back(newQuest(world, quest, end));
            else open.push_back(&quest);
        }
        for (; has < wanted && !open.empty(); ++has) {
            auto chosen = open.begin() + world.random.range(0, int(open.size()));
            account.quests.push_back(newQuest(world, **chosen, end));
            open.erase(chosen);
        }
    };
    // Limits are in seconds. On day 10 a daily quest ends at 11 * 86400 and a weekly one at 14 *
    // 86400, the same end as for all days from 7 to 13.
    fill(QuestInterval::Daily, tables.dailyQuests, (today + 1) * 86400);
    fill(QuestInterval::Weekly, tables.weeklyQuests, (today / 7 + 1) * 7 * 86400);
}

wire::NakamaQuest newQuest(World& world, const AuthoredQuest& quest, std::int64_t end) {
    return {.type = quest.interval == QuestInterval::Daily ? wire::QuestType::LeaderboardDaily
                                                           : wire::QuestType::LeaderboardWeekly,
            .interval = quest.interval,
            .id = Guid::random(world.random).text(),
            .maxCompletion = quest.maxCompletion,
            .timeLimit = end,
            .points = quest.points,
            .group = quest.group};
}

void countForQuests(World& world, const std::string& userId, const std::string& what, std::int32_t amount) {
    renewQuests(world, userId);
    for (auto& quest : world.accounts.change(userId).quests) {
        // One deed can move both a daily and a weekly quest, since either ending fits. Progress
        // stops at maxCompletion.
        auto name = nameOf(quest.group);
        if (name == what + "Daily" || name == what + "Weekly")
            quest.completion = std::min(quest.completion + amount, quest.maxCompletion);
    }
}

void completeQuest(World& world, const std::string& userId, const std::string& questId) {
    auto& quests = world.accounts.change(userId).quests;
    auto quest = std::ranges::find(quests, questId, &wire::NakamaQuest::id);
    // The time limit is tested here because this method doesn't renew the quests: one that has
    // ended may still be in the list.
    if (quest == quests.end() || quest->completed || quest->completion < quest->maxCompletion
        || quest->timeLimit <= world.seconds())
        throw Refusal(wire::ErrorCode::Generic, "This quest can't be claimed");
    quest->completed = true;
    if (!isTopLevel(quest->group))
        for (auto& other : quests)
            if (other.group == topLevelOf(quest->interval))
                other.completion = std::min(other.completion + 1, other.maxCompletion);

    // Here quest still points into the account's list, so addSeasonXp must not add or remove
    // quests.
    addSeasonXp(world, userId, quest->points);
    auto& vip = world.catalogue().rewards.vipConfig;
    addVipXp(world, userId,
             quest->interval == QuestInterval::Daily ? vip.dailyQuestCompleteXp : vip.weeklyQuestCompleteXp,
             wire::RewardSourceType::Quests, questId);
}

}
