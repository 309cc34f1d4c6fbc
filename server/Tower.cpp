/*
 * Keeps a ladder of accounts in which place 1 is the top. The ladder itself isn't stored: the
 * accounts hold their positions, and towerOrder sorts them anew at each call. Entering, leaving
 * and a won attack shift the accounts in between through moveTo, which settles what the old place
 * earned before the new one counts. Earnings are worked out on demand from a saved sum and the
 * time since the last settling.
 */
#include "server/Tower.h"

#include "server/Armies.h"
#include "server/Catalogue.h"
#include "server/Counting.h"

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

std::pair<wire::BattleTowerRank, std::int32_t> towerRank(const World& world, int position) {
    using Rank = wire::BattleTowerRank;
    constexpr int placesOfAStep = 3, steps = 18;
    auto first = world.catalogue().battleTower.rankedPositions;
    if (position <= 0) return {Rank::Unranked, 0};
    if (position <= first) return {Rank::Ranked, position};
    // With 10 ranked positions, place 11 gives step 0, Platinum 1; place 14 gives step 1, Platinum
    // 2; place 20 gives step 3, the next rank down at 1. From the 52nd place after the ranked ones
    // on, the step stays at 17, so the lowest one has no end.
    int step = std::min((position - first - 1) / placesOfAStep, steps - 1);
    // Counts down from Platinum by up to five, so the enum's values have to follow one another in
    // that order.
    return {Rank(int(Rank::Platinum) - step / 3), step % 3 + 1};
}
wire::BattleTowerBracket towerBracket(const World& world, int position) {
    auto [rank, subRank] = towerRank(world, position);
    if (auto* known = world.catalogue().battleTower.ranks.find(rank))
        for (auto& bracket : known->brackets)
            if (bracket.subRank == subRank) return bracket;
    return {};
}

wire::BattleTowerLeaderboardEntry towerEntry(const World& world, const std::string& userId) {
    auto& account = world.account(userId);
    auto [rank, subRank] = towerRank(world, account.tower.position);
    return {.userId = userId,
            .position = account.tower.position,
            .username = account.profile.username,
            .ancientPower = powerOf(world, userId, wire::ArmoryType::BattleTowerAttack),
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

// ---- challengers ---------------------------------------------------------------------------------------------------
// One from each stretch of the way up, the last one far ahead. The first of all looks down.
std::vector<std::string> drawChallengers(World& world, const std::string& userId,
                                         const std::vector<std::string>& butNot) {
    constexpr int stretches[][2] = {{1, 3}, {4, 9}, {10, 18}, {19, 30}};
    auto order = towerOrder(world);
    // Somebody who isn't in the ladder gets own = order.size(), as if he stood just below the
    // last.
    auto own = int(std::ranges::find(order, userId) - order.begin());
    std::vector<std::string> drawn;
    auto isFree = [&](int place) {
        return place >= 0 && place < int(order.size()) && place != own
               && std::ranges::find(drawn, order[std::size_t(place)]) == drawn.end();
    };
    // Seen just now, or led by the same commander as another one.
    auto isFamiliar = [&](const std::string& id) {
        auto commander = [&](const std::string& each) { return world.account(each).profile.commanderType; };
        return std::ranges::find(butNot, id) != butNot.end()
               || std::ranges::find(drawn, commander(id), commander) != drawn.end();
    };
    auto isWeaker = [&](const std::string& id) {    // than who stands below him
        auto power = [&](const std::string& each) { return powerOf(world, each, wire::ArmoryType::BattleTowerAttack); };
        return !drawn.empty() && power(id) < power(drawn.back());
    };
    for (auto& [nearest, farthest] : stretches) {
        int place = own - world.random.range(nearest, farthest + 1), unfamiliar = -1;
        // Stops at the first place that is neither familiar nor weaker. Until then the latest
        // unfamiliar one is kept as second best, and a roll that isn't free ends the tries early.
        for (int tries = 0; tries < 16 && isFree(place); ++tries) {
            if (auto& id = order[std::size_t(place)]; !isFamiliar(id)) {
                unfamiliar = place;
                if (!isWeaker(id)) break;
            }
            place = own - world.random.range(nearest, farthest + 1);
        }
        if (unfamiliar >= 0) place = unfamiliar;
        // Walks down to the next free place if the choice is taken or lies above the top. For the
        // first of all, own is 0 and the rolls are negative, so the four stretches give the
        // indices 1, 2, 3 and 4 if the ladder is that long.
        for (place = std::max(place, 0); place < int(order.size()) && !isFree(place);) ++place;
        if (isFree(place)) drawn.push_back(order[std::size_t(place)]);
    }
    return drawn;
}

const std::vector<std::string>& challengers(World& world, const std::string& userId) {
    auto& account = world.account(userId);
    auto isInReach = [&](const std::string& id) {
        auto* other = world.accounts.find(id);
        // At place 4 only three stand above, so a list of four must include somebody below.
        // Without this exception such a list would be drawn anew at each call.
        return other && (other->tower.position < account.tower.position || account.tower.position <= 4);
    };
    if (account.challengers.empty() || !std::ranges::all_of(account.challengers, isInReach))
        world.accounts.change(userId).challengers = drawChallengers(world, userId);
    return account.challengers;
}

// ---- places and what they earn -------------------------------------------------------------------------------------
float towerEarnings(const World& world, const Account& account) {
    auto& tower = account.tower;
    if (!tower.registered) return 0;
    auto bracket = towerBracket(world, tower.position);
    // Time before the rewards begin doesn't count. A start still ahead gives negative days, which
    // the last line turns into 0.
    auto start = std::max(tower.earnStart, world.catalogue().battleTower.rewardStartDate);
    auto days = double(world.milliseconds() - start) / 86'400'000;
    // What is added stops at the limit: 45 saved, a rate of 10, a limit of 50 and 2 days give
    // min(20, 5) = 5. Savings already above the limit make this negative, and are left as they
    // are.
    auto produced = std::min(days * bracket.earnRatePerDay, double(float(bracket.earnLimit) - tower.savedEarnings));
    return tower.savedEarnings + float(std::max(produced, 0.));
}
void settleEarnings(World& world, const std::string& userId) {
    auto& account = world.accounts.change(userId);
    // Comes before the new start, which would otherwise wipe out the time not yet counted.
    account.tower.savedEarnings = towerEarnings(world, account);
    account.tower.earnStart = world.milliseconds();
}

namespace {

// The opponent's rank is read as it stands now, so this has to run before the places move.
void remember(World& world, const TowerFight& fight, bool isAttacker) {
    constexpr std::size_t most = 100;
    auto& id = isAttacker ? fight.attacker : fight.defender;
    auto& other = isAttacker ? fight.defender : fight.attacker;
    auto& opponent = world.account(other);
    auto [rank, subRank] = towerRank(world, opponent.tower.position);
    auto& history = world.accounts.change(id).towerHistory;
    history.push_back({id, fight.matchId, other, opponent.profile.username,
                       isAttacker ? wire::BattleTowerType::Attack : wire::BattleTowerType::Defense,
                       fight.isWon == isAttacker ? wire::MatchResultType::Win : wire::MatchResultType::Lose,
                       isAttacker ? fight.zelt : "0", DateTime{world.now()}, rank, subRank,
                       opponent.profile.commanderType});
    if (history.size() > most) history.erase(history.begin());
}

// Settles first, because the rate depends on the position. The change is only added to moved; the
// caller sends them all in one message.
void moveTo(World& world, const std::string& userId, int position, wire::BattleTowerPositionUpdateNotification& moved) {
    settleEarnings(world, userId);
    world.accounts.change(userId).tower.position = position;
    moved.entries.push_back({userId, position});
    auto& score = world.account(userId);
    if (!score.isRival)
        reach(world, userId, achievements::AchievementGroup::ReachBattleTowerRank,
              std::int32_t(towerRank(world, position).first));
}

}

// All between the two places move down by one.
void bookTowerFight(World& world, const TowerFight& fight) {
    remember(world, fight, true);
    remember(world, fight, false);
    ++(fight.isWon ? world.accounts.change(fight.attacker).towerWins
                   : world.accounts.change(fight.defender).towerDefends);
    // Cleared after a lost attack too, so challengers draws a new list next time.
    world.accounts.change(fight.attacker).challengers.clear();
    auto from = world.account(fight.attacker).tower.position, to = world.account(fight.defender).tower.position;
    if (!fight.isWon || to >= from) return;
    wire::BattleTowerPositionUpdateNotification moved;
    // From 5 to 2: the attacker gets 2, and 2, 3 and 4 become 3, 4 and 5. The order is a copy, so
    // moving accounts doesn't disturb the loop.
    for (auto& id : towerOrder(world)) {
        auto position = world.account(id).tower.position;
        if (position >= to && position <= from) moveTo(world, id, id == fight.attacker ? to : position + 1, moved);
    }
    world.tellAll(wire::StreamDataCode::BattleTowerPositionUpdate, toJson(moved));
}

void attackPlayers(World& world) {
    constexpr float chance = 0.6f;
    constexpr int reachDown = 6;
    // Taken once: the fights booked below change positions, but not whom the loop visits.
    auto order = towerOrder(world);
    for (std::size_t place = 0; place < order.size(); ++place) {
        auto& defender = order[place];
        if (world.account(defender).isRival || world.random.value() > chance) continue;
        auto below = place + std::size_t(world.random.range(1, reachDown + 1));
        if (below >= order.size() || !world.account(order[below]).isRival) continue;
        // Who defends has the stronger ground.
        auto power = [&](const std::string& id) {
            return float(std::max(powerOf(world, id, wire::ArmoryType::BattleTowerAttack), 1));
        };
        // Equal powers give 1 / (1 + 2), a third; an attacker twice as strong gets 2 / (2 + 2), a
        // half. The floor of 1 keeps the divisor above 0.
        auto odds = power(order[below]) / (power(order[below]) + 2 * power(defender));
        bookTowerFight(world, {"", order[below], defender, world.random.value() < odds});
    }
}

// Climbs from the end past weaker rivals and stops at a player, at a rival who is at least as
// strong, or below the 15th place. In a ladder of 15 or fewer he goes to the end.
void enterTower(World& world, const std::string& userId) {
    constexpr std::size_t toBeWon = 15;    // the places that nobody gets for his army alone
    const auto order = towerOrder(world);
    const auto power = powerOf(world, userId, wire::ArmoryType::BattleTowerAttack);
    auto place = order.size();
    auto isWeaker = [&](const std::string& id) {
        return world.account(id).isRival && powerOf(world, id, wire::ArmoryType::BattleTowerAttack) < power;
    };
    while (place > toBeWon && isWeaker(order[place - 1])) --place;
    wire::BattleTowerPositionUpdateNotification moved;
    // The index counts from 0, so order[below] stood at below + 1 and moves to below + 2. With 40
    // places and three weaker rivals at the end, place is 37: he gets 38, and they get 39 to 41.
    for (auto below = place; below < order.size(); ++below) moveTo(world, order[below], int(below) + 2, moved);
    auto& tower = world.accounts.change(userId).tower;
    tower.registered = true;
    tower.position = int(place) + 1;
    tower.earnStart = world.milliseconds();
    if (!moved.entries.empty()) world.tellAll(wire::StreamDataCode::BattleTowerPositionUpdate, toJson(moved));
}

void leaveTower(World& world, const std::string& userId) {
    auto& tower = world.accounts.change(userId).tower;
    // A second call does nothing. Clearing the flag first also leaves him out of towerOrder, while
    // his old position stays as the mark below which the others move up.
    if (!std::exchange(tower.registered, false)) return;
    wire::BattleTowerPositionUpdateNotification moved;
    for (auto& id : towerOrder(world))
        if (auto position = world.account(id).tower.position; position > tower.position)
            moveTo(world, id, position - 1, moved);
    if (!moved.entries.empty()) world.tellAll(wire::StreamDataCode::BattleTowerPositionUpdate, toJson(moved));
}

}
