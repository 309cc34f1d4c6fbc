/*
 * Declares the messages for the daily login, the beginners' trial, running boosters and season
 * pass claims. They are plain data without logic. The login and trial responses give the rewards
 * with their claim state, and a claim then names only an index, a level or a flag.
 */
#pragma once

#include "engine/base/Clock.h"
#include "protocol/Heroes.h"
#include "protocol/Rewards.h"

// What comes round: the login streak, the beginners' trial, boosters, the season's levels.
namespace tindlewick::wire {

// Inherits the reward, so FIELDS_OF adds state and Day to the type, amount and rewardData of the
// base.
struct DailyLoginReward : RewardDefinition {
    RewardClaimState state{};
    std::int32_t day = 0;    ///< of the streak, from 1
    FIELDS_OF(RewardDefinition, state, (day, as("Day")))
};
struct GetDailyLoginRewardsResponse {
    bool isClaimable = false;
    std::vector<DailyLoginReward> dailyLoginRewards;
    std::int64_t nextReset = 0;    ///< milliseconds since 1970
    std::int32_t currentDay = 0, dailyLoginPremiumClaimCost = 0;
    FIELDS(isClaimable, dailyLoginRewards, nextReset, currentDay, dailyLoginPremiumClaimCost)
};
struct ClaimDailyLoginRewardRequest {
    bool claimWithPremium = false;    ///< a day that was missed
    FIELDS(claimWithPremium)
};

// Holds its reward as a member, unlike DailyLoginReward, so on the wire it is nested under reward.
struct BeginnersTrialReward {
    RewardClaimState state{};
    RewardDefinition reward;
    std::int32_t requiredMatchesPlayed = 0;
    FIELDS(state, reward, requiredMatchesPlayed)
};
struct ClaimedReward : RewardDefinition {
    std::int64_t claimDate = 0;
    ReceivedReward claimedRewardData;
    FIELDS_OF(RewardDefinition, claimDate, claimedRewardData)
};
struct ClaimedBeginnersTrialRewards : ClaimedReward {
    std::int32_t index = 0;
    // Goes as rewardIndex, the same key as in the claim request.
    FIELDS_OF(ClaimedReward, (index, as("rewardIndex")))
};
struct GetBeginnersTrialRewardsResponse {
    std::vector<BeginnersTrialReward> rewards;
    std::vector<ClaimedBeginnersTrialRewards> claimed;
    FIELDS((rewards, as("beginnersTrial")), claimed)
};
struct ClaimBeginnersTrialRewardRequest {
    std::int32_t rewardIndex = 0;
    FIELDS(rewardIndex)
};

struct GetBoostersResponse {
    Map<BoosterType, Booster> boosters;
    FIELDS((boosters, as("Boosters")))
};

struct ClaimSeasonPassRewardsRequest {
    std::int32_t level = 0;
    bool premium = false;
    FIELDS(level, premium)
};

}
