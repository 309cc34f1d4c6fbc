/*
 * Carries the questions and answers about the battle tower as plain records without logic: a
 * player's profile, pages of the leaderboard, the challengers and past fights. Leaderboard and
 * challengers share one kind of entry, while the history has its own. FIELDS repeats the members
 * of each record, so the two lists have to be kept in step.
 */
#pragma once

#include "engine/base/Clock.h"
#include "protocol/Configuration.h"
#include "protocol/Heroes.h"
#include "protocol/Rewards.h"

// The battle tower: places, rivals, history.
namespace tindlewick::wire {

ENUM(BattleTowerType, std::int32_t, Attack = 0, Defense)

struct GetBattleTowerProfileRequest {
    std::optional<std::string> userId;    ///< none: one's own
    FIELDS(userId)
};
/// Times in milliseconds since 1970; what grows by itself is told as it was at its start.
struct GetBattleTowerProfileResponse {
    std::int32_t position = 0;
    BattleTowerRank rank{};
    std::int32_t subRank = 0;
    // A fraction, as part of a reroll can have grown back. The count belongs to the moment
    // rerollStart, so whoever shows it has to add what has grown since.
    float rerolls = 0;
    // Milliseconds since 1970 do not fit in 32 bits, which are full after less than 25 days.
    std::int64_t rerollStart = 0, rerollRefreshRate = 0;
    std::int32_t maxRerolls = 0;
    float attempts = 0;
    std::int64_t attemptStart = 0, attemptRefreshRate = 0;
    std::int32_t maxAttempts = 0, buyAttemptPrice = 0;
    float claimable = 0;
    // The rate is per day while earnStart is in milliseconds, and a day has 86,400,000 of them. At
    // 240 a day, six hours yield 60.
    std::int32_t earnRatePerDay = 0, earnLimit = 0;
    std::int64_t earnStart = 0;
    float savedEarnings = 0;
    bool registered = false;
    // A share in spite of its name: 0.75 means 75 percent.
    float betterThanPercentage = 0;    ///< 0 to 1
    FIELDS(position, rank, subRank, rerolls, rerollStart, rerollRefreshRate, maxRerolls, attempts, attemptStart,
           attemptRefreshRate, maxAttempts, buyAttemptPrice, claimable, earnRatePerDay, earnLimit, earnStart,
           savedEarnings, registered, betterThanPercentage)
};
struct BattleTowerLeaderboardEntry {
    std::string userId;
    std::int32_t position = 0;
    std::string username;
    std::int32_t ancientPower = 0, rankingStars = 0;
    bool generated = false;    ///< no player
    std::int32_t wins = 0, defends = 0;
    DateTime createTime, updateTime;
    BattleTowerRank rank{};
    std::int32_t subRank = 0;
    CommanderType commanderType{};
    FIELDS(userId, position, username, ancientPower, rankingStars, generated, wins, defends, createTime, updateTime,
           rank, subRank, commanderType)
};
struct BattleTowerPageRequest {
    std::int64_t from = 0;    ///< a position from 1, or for the history a time
    std::int32_t limit = 0;
    FIELDS(from, limit)
};
struct BattleTowerLeaderboardResponse {
    std::vector<BattleTowerLeaderboardEntry> entries;
    FIELDS(entries)
};
// The same entries as in the leaderboard, but under another member name, so neither answer can be
// read as the other.
struct BattleTowerChallengersResponse {
    std::vector<BattleTowerLeaderboardEntry> enemies;
    FIELDS(enemies)
};
struct BattleTowerHistoryEntry {
    std::string userId, matchId, opponent, opponentName;
    BattleTowerType type{};
    MatchResultType result{};
    std::string tokenRewards;
    DateTime createTime;
    BattleTowerRank opponentRank{};
    std::int32_t opponentSubRank = 0;
    CommanderType commanderType{};
    FIELDS(userId, matchId, opponent, opponentName, type, result, tokenRewards, createTime, opponentRank,
           opponentSubRank, commanderType)
};
struct BattleTowerHistoryResponse {
    std::vector<BattleTowerHistoryEntry> entries;
    FIELDS(entries)
};

}
