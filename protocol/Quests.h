/*
 * Declares the messages that list, complete and reroll quests, and those that read and claim
 * achievements. The structs are plain data: FIELDS lists the members that travel, `as` gives a
 * member another key there, and `byName` sends an enum by its name. A quest is named by id and
 * type to complete it, but by interval and group to reroll it, and the reroll is answered with the
 * new quest whole.
 */
#pragma once

#include "engine/base/Clock.h"
#include "protocol/Achievements.h"
#include "protocol/Rewards.h"

// Quests, and what is claimed for achievements.
namespace tindlewick::wire {

// Only the first value is given, so the others follow from their place: Weekly is 1, Achievement
// 2. A value put between them would renumber all that come after.
ENUM(QuestInterval, std::int32_t, Daily = 0, Weekly, Achievement)
ENUM(QuestType, std::int32_t, DailyLogin = 0, Leaderboard, LeaderboardDaily, LeaderboardWeekly, Ref)
/// What a quest counts.
ENUM(QuestGroup, std::int32_t,
     None = 0, MaxRank, PawnsKnightKilled, PawnsKnightKilledDaily, PawnsKnightKilledWeekly, PawnsHunterKilled,
     PawnsHunterKilledDaily, PawnsHunterKilledWeekly, PawnsMageKilled, PawnsMageKilledDaily, PawnsMageKilledWeekly,
     PawnsPriestKilled, PawnsPriestKilledDaily, PawnsPriestKilledWeekly, Surrender, SurrenderDaily, SurrenderWeekly,
     SellItems, SellItemsDaily, SellItemsWeekly, BuyItems, BuyItemsDaily, BuyItemsWeekly, MergeItems, MergeItemsDaily,
     MergeItemsWeekly, DailyLogin, Ref, PawnsWin, PawnsWinDaily, PawnsWinWeekly, PawnsKnightWin, PawnsKnightWinDaily,
     PawnsKnightWinWeekly, PawnsHunterWin, PawnsHunterWinDaily, PawnsHunterWinWeekly, PawnsMageWin, PawnsMageWinDaily,
     PawnsMageWinWeekly, PawnsPriestWin, PawnsPriestWinDaily, PawnsPriestWinWeekly, OpenChest, OpenChestDaily,
     OpenChestWeekly, Quests, QuestsAchievements, QuestsDaily, QuestsWeekly, MatchesPlayed, MatchesPlayedDaily,
     MatchesPlayedWeekly, MatchesWon, MatchesWonDaily, MatchesWonWeekly, PawnsKilled, PawnsKilledDaily,
     PawnsKilledWeekly, BalancedFormationMatchesPlayed, BalancedFormationMatchesPlayedDaily,
     BalancedFormationMatchesPlayedWeekly, DominationPointDamage, DominationPointDamageDaily,
     DominationPointDamageWeekly, Attack, AttackDaily, AttackWeekly, KnightAttack, KnightAttackDaily,
     KnightAttackWeekly, MageAttack, MageAttackDaily, MageAttackWeekly, HunterAttack, HunterAttackDaily,
     HunterAttackWeekly, PriestHeal, PriestHealDaily, PriestHealWeekly, CommanderAttack, CommanderAttackDaily,
     CommanderAttackWeekly, KnightFocusMatches, KnightFocusMatchesDaily, KnightFocusMatchesWeekly, MageFocusMatches,
     MageFocusMatchesDaily, MageFocusMatchesWeekly, HunterFocusMatches, HunterFocusMatchesDaily,
     HunterFocusMatchesWeekly, PriestFocusMatches, PriestFocusMatchesDaily, PriestFocusMatchesWeekly)

struct NakamaQuest {
    QuestType type{};
    QuestInterval interval{};
    std::string id;
    std::int32_t completion = 0, maxCompletion = 0;
    std::int64_t timeLimit = 0;    ///< seconds since 1970
    std::int32_t points = 0;
    QuestGroup group{};
    // A flag of its own beside the two counts; nothing here derives it from them, so the sender
    // has to set it.
    bool completed = false;
    FIELDS(type, interval, id, completion, maxCompletion, timeLimit, points, group, completed)
};
struct ReadAllQuestsResponse {
    std::vector<NakamaQuest> quests;
    bool dailyRerolled = false, weeklyRerolled = false;
    FIELDS(quests, dailyRerolled, weeklyRerolled)
};
struct CompleteQuestRequest {
    std::string id;
    QuestType type{};
    FIELDS(id, type)
};
struct RerollQuestRequest {
    QuestInterval interval{};
    QuestGroup group{};
    // The group goes by name here but without byName in NakamaQuest, so the same QuestGroup has
    // two forms on the wire.
    FIELDS(interval, (group, byName))
};
struct RerollQuestResponse {
    NakamaQuest newQuest;
    FIELDS((newQuest, as("quest")))
};
struct ReadAchievementsResponse {
    std::vector<achievements::Achievement> achievements;
    // Without a value when no cursor was given, which is not the same as an empty one.
    std::optional<std::string> cursor;
    FIELDS(achievements, cursor)
};
struct ClaimAchievementRequest {
    achievements::AchievementGroup type{};
    std::string id;
    FIELDS((type, byName), id)
};

}
