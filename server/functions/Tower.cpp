#include "server/Tower.h"
#include "server/Armies.h"
#include "server/Functions.h"

namespace tindlewick::server {

std::vector<std::string> towerOrder(const World& world) {
    std::vector<std::pair<int, std::string>> places;
    world.accounts.each([&](auto& id, auto& account) {
        if (account.tower.registered) places.emplace_back(account.tower.position, id);
    });
    std::ranges::sort(places);
    std::vector<std::string> order;
    for (auto& [position, id] : places) order.push_back(std::move(id));
    return order;
}

std::pair<wire::BattleTowerRank, std::int32_t> towerRank(int position) {
    using Rank = wire::BattleTowerRank;
    constexpr int placesOfAStep = 3, steps = 18;
    if (position <= 0) return {Rank::Unranked, 0};
    if (position <= placesOfAStep) return {Rank::Ranked, 0};
    int step = std::min(position / placesOfAStep - 1, steps - 1);
    return {Rank(int(Rank::Platinum) - step / 3), step % 3 + 1};
}

wire::BattleTowerLeaderboardEntry towerEntry(const World& world, const std::string& userId) {
    auto& account = world.account(userId);
    auto [rank, subRank] = towerRank(account.tower.position);
    std::int32_t power = 0;
    for (auto& pawn : armyOf(world, userId, wire::ArmoryType::BattleTowerDefense))
        if (pawn.isCore) power += pawn.ancientPower;
    return {.userId = userId,
            .position = account.tower.position,
            .username = account.profile.username,
            .ancientPower = power,
            .rankingStars = account.profile.rankingStars,
            .generated = account.isRival,
            .wins = account.towerWins,
            .defends = account.towerDefends,
            .createTime = {UtcTime{std::chrono::seconds(account.profile.created)}},
            .updateTime = {world.now()},
            .rank = rank,
            .subRank = subRank,
            .commanderType = account.profile.commanderType};
}

namespace {

wire::GetBattleTowerProfileResponse GetBattleTowerProfile(Call& call,
                                                          const wire::GetBattleTowerProfileRequest& request) {
    auto id = request.userId.value_or("");
    auto& account = call.world.account(id.empty() ? call.userId : id);
    auto profile = account.tower;
    auto [rank, subRank] = towerRank(profile.position);
    profile.rank = rank;
    profile.subRank = subRank;
    auto fill = [&](assets::EnergyType type, float& amount, std::int64_t& start, std::int64_t& rate,
                    std::int32_t& most) {
        auto& table = *call.catalogue().rewards.energies.find(type);
        auto state = energyState(call.world, account, type);
        amount = state.amount;
        start = state.at;
        rate = table.refreshRate();
        most = table.max;
    };
    fill(assets::EnergyType::BattleTowerReroll, profile.rerolls, profile.rerollStart, profile.rerollRefreshRate,
         profile.maxRerolls);
    fill(assets::EnergyType::BattleTowerAttempt, profile.attempts, profile.attemptStart, profile.attemptRefreshRate,
         profile.maxAttempts);
    profile.buyAttemptPrice = call.catalogue().rewards.energies.find(assets::EnergyType::BattleTowerAttempt)->price;
    if (auto* earnings = call.catalogue().battleTower.ranks.find(rank))
        for (auto& bracket : earnings->brackets)
            if (bracket.subRank == subRank) {
                profile.earnRatePerDay = bracket.earnRatePerDay;
                profile.earnLimit = bracket.earnLimit;
            }
    auto players = towerOrder(call.world).size();
    if (profile.registered && players) profile.betterThanPercentage = 1 - float(profile.position) / float(players);
    return profile;
}

wire::BattleTowerLeaderboardResponse ReadBattleTowerLeaderboard(Call& call,
                                                                const wire::BattleTowerPageRequest& request) {
    wire::BattleTowerLeaderboardResponse answer;
    auto order = towerOrder(call.world);
    auto start = std::size_t(std::max<std::int64_t>(request.from, 1)) - 1;
    for (auto i = start; i < order.size() && i < start + std::size_t(std::clamp(request.limit, 1, 100)); ++i)
        answer.entries.push_back(towerEntry(call.world, order[i]));
    return answer;
}

wire::BattleTowerHistoryResponse GetBattleTowerHistory(Call& call, const wire::BattleTowerPageRequest& request) {
    wire::BattleTowerHistoryResponse answer;
    auto& all = call.me().towerHistory;
    for (auto entry = all.rbegin(); entry != all.rend() && int(answer.entries.size()) < request.limit; ++entry)
        answer.entries.push_back(*entry);
    return answer;
}

void RegisterBattleTower(Call& call, const Nothing&) {
    if (call.me().tower.registered) return;
    auto last = std::int32_t(towerOrder(call.world).size());
    auto& tower = call.changeMe().tower;
    tower.registered = true;
    tower.position = last + 1;
    tower.earnStart = call.world.milliseconds();
}

}

void Functions::addTower() {
    add(Code::GetBattleTowerProfile, GetBattleTowerProfile);
    add(Code::ReadBattleTowerLeaderboard, ReadBattleTowerLeaderboard);
    add(Code::GetBattleTowerHistory, GetBattleTowerHistory);
    add(Code::RegisterBattleTower, RegisterBattleTower);
}

}
