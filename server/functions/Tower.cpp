/*
 * Serves the battle tower: a player's standing, the leaderboard, the history, the challengers, and
 * the premium currency that a place earns. Order, brackets, energies and earnings come from the
 * tower and reward functions; the handlers here combine them, cut pages and keep the order of
 * paying and getting. Entering comes first: rerolling and buying an attempt are refused without
 * it, while the list of challengers is just empty.
 */
#include "server/Tower.h"
#include "protocol/BattleTower.h"
#include "server/Functions.h"

namespace tindlewick::server {
namespace {

using assets::EnergyType;

wire::GetBattleTowerProfileResponse GetBattleTowerProfile(Call& call,
                                                          const wire::GetBattleTowerProfileRequest& request) {
    // A missing id and an empty one both mean the caller's own profile.
    auto id = request.userId.value_or("");
    auto& account = call.world.account(id.empty() ? call.userId : id);
    // A copy: the values filled in below are worked out for this answer and don't change the
    // account.
    auto profile = account.tower;
    auto [rank, subRank] = towerRank(call.world, profile.position);
    profile.rank = rank;
    profile.subRank = subRank;
    // Writes one energy's state and limits into the profile fields it gets by reference. The
    // catalogue must define the energy, as the table is used without a check.
    auto fill = [&](EnergyType type, float& amount, std::int64_t& start, std::int64_t& rate, std::int32_t& most) {
        auto& table = *call.catalogue().rewards.energies.find(type);
        auto state = energyState(call.world, account, type);
        amount = state.amount;
        start = state.at;
        rate = table.refreshRate();
        most = table.max;
    };
    fill(EnergyType::BattleTowerReroll, profile.rerolls, profile.rerollStart, profile.rerollRefreshRate,
         profile.maxRerolls);
    fill(EnergyType::BattleTowerAttempt, profile.attempts, profile.attemptStart, profile.attemptRefreshRate,
         profile.maxAttempts);
    profile.buyAttemptPrice = call.catalogue().rewards.energies.find(EnergyType::BattleTowerAttempt)->price;
    auto bracket = towerBracket(call.world, profile.position);
    profile.earnRatePerDay = bracket.earnRatePerDay;
    profile.earnLimit = bracket.earnLimit;
    profile.claimable = towerEarnings(call.world, account);
    auto players = towerOrder(call.world).size();
    // The share of players below this one: place 1 of 4 gives 0.75, the last place 0. The check of
    // players keeps an empty tower from dividing by zero.
    if (profile.registered && players) profile.betterThanPercentage = 1 - float(profile.position) / float(players);
    return profile;
}

wire::BattleTowerLeaderboardResponse ReadBattleTowerLeaderboard(Call& call,
                                                                const wire::BattleTowerPageRequest& request) {
    wire::BattleTowerLeaderboardResponse answer;
    auto order = towerOrder(call.world);
    // Places count from 1, indexes from 0: from 11 with limit 5 reads indexes 10 to 14. Anything
    // below 1 starts at the top, and a start past the end gives an empty page.
    auto start = std::size_t(std::max<std::int64_t>(request.from, 1)) - 1;
    // A limit outside 1 to 100 is moved to the nearer bound, so 0 still yields one entry.
    for (auto i = start; i < order.size() && i < start + std::size_t(std::clamp(request.limit, 1, 100)); ++i)
        answer.entries.push_back(towerEntry(call.world, order[i]));
    return answer;
}

// The latest first, from the asked time back.
wire::BattleTowerHistoryResponse GetBattleTowerHistory(Call& call, const wire::BattleTowerPageRequest& request) {
    wire::BattleTowerHistoryResponse answer;
    auto& all = call.me().towerHistory;
    // Without a time every entry qualifies. A given time is included itself.
    auto from = request.from > 0 ? request.from : INT64_MAX;
    // Walks from the back of the list. Only entries that pass the time test count towards the
    // limit, and a limit of 0 or less gives none.
    for (auto entry = all.rbegin(); entry != all.rend() && int(answer.entries.size()) < request.limit; ++entry)
        if (entry->createTime.time.time_since_epoch().count() <= from) answer.entries.push_back(*entry);
    return answer;
}

void RegisterBattleTower(Call& call, const Nothing&) {
    // Registering again does nothing, so that a repeated request doesn't enter the player a second
    // time.
    if (call.me().tower.registered) return;
    enterTower(call.world, call.userId);
}
void checkRegistered(Call& call) {
    if (!call.me().tower.registered) throw Refusal(wire::ErrorCode::Generic, "You haven't entered the tower yet");
}

wire::BattleTowerChallengersResponse GetBattleTowerChallengableUsers(Call& call, const Nothing&) {
    wire::BattleTowerChallengersResponse answer;
    if (!call.me().tower.registered) return answer;
    for (auto& id : challengers(call.world, call.userId)) answer.enemies.push_back(towerEntry(call.world, id));
    return answer;
}
void RerollBattleTowerChallengers(Call& call, const Nothing&) {
    checkRegistered(call);
    // Spent before the draw: if this throws, the old challengers stay.
    changeEnergy(call.world, call.userId, EnergyType::BattleTowerReroll, -1);
    // The present challengers are handed to the draw, which is finished before the result replaces
    // them.
    call.changeMe().challengers = drawChallengers(call.world, call.userId, call.me().challengers);
}
void BuyBattleTowerAttempt(Call& call, const Nothing&) {
    checkRegistered(call);
    auto& table = *call.catalogue().rewards.energies.find(EnergyType::BattleTowerAttempt);
    // Paid first: if the payment throws, no attempt is given.
    payPremium(call.world, call.userId, table.price);
    changeEnergy(call.world, call.userId, EnergyType::BattleTowerAttempt, 1);
}

wire::ClaimResponse ClaimBattleTowerRewards(Call& call, const Nothing&) {
    // The cast drops the fraction, since only whole units are granted: 7.8 becomes 7, and 0.8 is
    // refused below.
    auto earned = std::int32_t(towerEarnings(call.world, call.me()));
    if (earned < 1) throw Refusal(wire::ErrorCode::Generic, "The tower has earned you nothing yet");
    // Has to precede the subtraction, which takes from savedEarnings what towerEarnings has
    // counted.
    settleEarnings(call.world, call.userId);
    // Takes off just the whole part that is granted, so the fraction stays for a later claim.
    call.changeMe().tower.savedEarnings -= float(earned);
    grant(call.world, call.userId, {{wire::RewardType::PremiumCurrency, earned, ""}},
          wire::RewardSourceType::BattleTower);
    return {BigInteger(earned), ""};
}

}

void Functions::addTower() {
    add(Code::GetBattleTowerProfile, GetBattleTowerProfile);
    add(Code::ReadBattleTowerLeaderboard, ReadBattleTowerLeaderboard);
    add(Code::GetBattleTowerHistory, GetBattleTowerHistory);
    add(Code::RegisterBattleTower, RegisterBattleTower);
    add(Code::GetBattleTowerChallengableUsers, GetBattleTowerChallengableUsers);
    add(Code::RerollBattleTowerChallengers, RerollBattleTowerChallengers);
    add(Code::BuyBattleTowerAttempt, BuyBattleTowerAttempt);
    add(Code::ClaimBattleTowerRewards, ClaimBattleTowerRewards);
}

}
