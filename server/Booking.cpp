/*
 * Books a finished match once: stars and rank, rewards, hero experience, quest and achievement
 * counts, and places in the tower. bookMatch does all of it within one world.change. It makes a
 * Side for each player and passes it through the steps, which change the account and fill in that
 * player's part of the result; the tower follows when both are done. The order matters, since the
 * rewards read the rank that changeRank has just set. The result is stored with the match, and
 * that is how a second booking is recognised.
 */
#include "server/Booking.h"

#include "server/Catalogue.h"
#include "server/NewPlayers.h"
#include "server/Rewards.h"
#include "server/Tower.h"

namespace tindlewick::server {
namespace {

using achievements::AchievementGroup, wire::Player;

// Read from the same JSON as the match result: what each side did, by name, with how often.
struct Counts {
    Map<std::string, std::int32_t> countsA, countsB;
    FIELDS(countsA, countsB)
};

/// One side of the match that is being booked.
struct Side {
    World& world;
    const MatchRecord& match;
    Player player;
    wire::MatchResultType outcome;
    float multiplier;    ///< of the rewards, by how the side played

    const MatchSide& seat() const { return player == Player::A ? match.setup.a : match.setup.b; }
    const MatchSide& other() const { return player == Player::A ? match.setup.b : match.setup.a; }
    const std::string& id() const { return seat().userId; }
    bool hasWon() const { return outcome == wire::MatchResultType::Win; }
    bool isRanked() const { return match.setup.mode == "ranked"; }
};

void changeRank(const Side& side, wire::PlayerMatchResult& result) {
    auto& profile = side.world.accounts.change(side.id()).profile;
    // A draw leaves the change at 0.
    if (side.hasWon()) result.starChange = 1;
    else if (side.outcome == wire::MatchResultType::Lose && profile.currentRank > wire::Rank::PeasantIII
             && profile.rankingStars > 0)
        result.starChange = -1;    // beginners only rise
    // The position has to be taken before the stars change, as it is counted from them.
    int before = rankingPosition(side.world, side.id());
    profile.rankingStars += result.starChange;
    // The rank is found anew each time, from the lowest upwards: the highest one whose stars are
    // reached holds. So the order of the catalogue's entries doesn't matter, and a lost star can
    // lower the rank, while the two maxima below never fall.
    profile.currentRank = wire::Rank::PeasantI;
    for (auto& [rank, information] : side.world.catalogue().server.rankInformation)
        if (profile.rankingStars >= information.minStars) profile.currentRank = std::max(profile.currentRank, rank);
    profile.maxRank = std::max(profile.maxRank, profile.currentRank);
    profile.maxRankSeason = std::max(profile.maxRankSeason, profile.currentRank);
    result.currentRankPosition = rankingPosition(side.world, side.id());
    // A smaller position is a better one, so climbing from 12 to 10 tells a change of 2, and
    // falling back tells a negative one.
    result.rankingChange = before - result.currentRankPosition;
    profile.currentRankPosition = result.currentRankPosition;
    ++profile.rankedMatchesPlayed;
}

// Whoever walks out on somebody waits for the next ranked match.
void delayNextMatch(const Side& side, wire::MatchResultReason reason) {
    using enum wire::MatchResultReason;
    using wire::SurrenderCooldownType;
    if (!side.isRanked() || side.outcome != wire::MatchResultType::Lose) return;
    // Other reasons for a defeat give None, and such a loser can play on without a wait.
    auto type = reason == Surrender ? SurrenderCooldownType::Surrender
                : reason == Disconnect || reason == UserNotJoined || reason == IdleTurns ? SurrenderCooldownType::Afk
                                                                                         : SurrenderCooldownType::None;
    if (type == SurrenderCooldownType::None) return;
    constexpr std::int64_t minutes = 60'000;
    auto& profile = side.world.accounts.change(side.id()).profile;
    profile.surrenderCooldown = side.world.milliseconds() + 3 * minutes;
    profile.surrenderCooldownType = type;
}

void trainHeroes(const Side& side, wire::PlayerMatchResult& result) {
    auto& has = side.world.belongings.change(side.id());
    // It is the heroes of the ranked army who learn, whatever the mode of the match.
    auto* army = has.armories.find(wire::ArmoryType::Ranked);
    if (!army) return;
    for (auto& pawn : *army) {
        auto hero = std::ranges::find(has.heroes, pawn.heroId, &heroes::Hero::id);
        if (hero == has.heroes.end()) continue;
        // Fractions are dropped: a defeat with a multiplier of 1.5 earns 22, not 22.5.
        int earned = int((side.hasWon() ? 30.f : 15.f) * side.multiplier);
        result.heroXPChange.push_back({hero->id, earned, pawn.isCore});
        auto& definition = side.world.catalogue().hero(hero->heroType);
        // Reads the hero's level at each call, so the bound moves along as the loop raises it.
        // Experience is a running total and isn't reset: if this level needs 100 and the next 250,
        // a hero with 90 who earns 30 rises once and keeps 120.
        auto needed = [&] { return float(definition.levelExperienceSteps[std::size_t(hero->level)]); };
        hero->exp += float(earned);
        // Where a breakthrough is due, the experience waits for it.
        while (!hero->isMaxLevel() && hero->exp >= needed() && !definition.levelUpCost.contains(hero->level))
            ++hero->level;
        // This only cuts anything where the loop stopped at the highest level or at a
        // breakthrough. The table of steps therefore needs an entry for the highest level as well.
        hero->exp = std::min(hero->exp, needed());
    }
}

void addRewards(const Side& side, wire::PlayerMatchResult& result) {
    auto& world = side.world;
    // Takes one unit, or nothing if less than a whole one is there. The reward that hangs on it is
    // then left out.
    auto spend = [&](assets::EnergyType type) {
        if (energyNow(world, world.account(side.id()), type) < 1) return false;
        changeEnergy(world, side.id(), type, -1);
        return true;
    };
    if (spend(assets::EnergyType::XpGames)) {
        result.seasonPassXP = std::int32_t((side.hasWon() ? 60.f : 30.f) * side.multiplier);
        addSeasonXp(world, side.id(), result.seasonPassXP);
    }
    // The energy is asked for last, so that only a ranked victory uses it up.
    if (side.isRanked() && side.hasWon() && spend(assets::EnergyType::CashGames)) {
        auto* rank = world.catalogue().server.rankInformation.find(world.account(side.id()).profile.currentRank);
        // The sum is cut to whole cents while it is small, and only then scaled as a BigInteger,
        // so no rounding of floats gets into the long number. With a multiplier of 1.5 and a
        // percentage of 1, 200 become 300 cents, which is 3 followed by 18 zeros. Without a rank
        // there is no cap.
        auto cents = std::int64_t(200 * side.multiplier * (rank ? rank->tokenPercentage : 1));
        auto tokens = BigInteger(cents) * BigInteger(10'000'000'000'000'000);
        result.tokenIncrease = (rank && rank->tokenCap < tokens ? rank->tokenCap : tokens).text();
    }
    if (side.hasWon() && world.random.value() < 0.6f) {
        // Drawn anew: a fifth of the drops are rare, which is about 12 in 100 victories. The kind
        // of drop is a third draw.
        auto better = world.random.value() < 0.2f;
        auto rarity = better ? items::Rarity::Rare : items::Rarity::Uncommon;
        auto data = fmt::format(R"({{"rarity":{}}})", int(rarity));
        auto type = world.random.value() < 0.5f ? wire::RewardType::Virtual : wire::RewardType::Dust;
        wire::RewardDefinition loot{type, type == wire::RewardType::Dust ? 15 : 1, data};
        result.lootDrop = grant(world, side.id(), {loot}, wire::RewardSourceType::Lootdrop, side.match.setup.matchId);
        count(world, side.id(), AchievementGroup::ReceiveLootdrop);
    }
    for (auto& booster : world.account(side.id()).boosters)
        if (booster.end > world.milliseconds()) result.boosters.set(booster.type, booster);
}

void countMatch(const Side& side, const Map<std::string, std::int32_t>& deeds) {
    auto& world = side.world;
    ++world.accounts.change(side.id()).profile.matchesPlayed;
    count(world, side.id(), AchievementGroup::MatchesPlayed);
    countForQuests(world, side.id(), "MatchesPlayed");
    if (side.isRanked()) count(world, side.id(), AchievementGroup::RankedMatchesPlayed);
    if (side.hasWon()) {
        count(world, side.id(), AchievementGroup::MatchesWon);
        countForQuests(world, side.id(), "MatchesWon");
        if (side.isRanked()) count(world, side.id(), AchievementGroup::RankedMatchesWon);
    }
    for (auto& [name, amount] : deeds) {
        if (amount <= 0) continue;
        countForQuests(world, side.id(), name, amount);
        // A deed's name serves twice: quests get it as it is, achievements only if a group bears
        // the same name.
        if (auto* group = enumeratorsOf<AchievementGroup>().find(name))
            count(world, side.id(), AchievementGroup(group->value), amount);
    }
}

// A won attack takes the defender's place; all between move down by one.
void climbTower(World& world, const MatchRecord& match, Player winner) {
    auto& attacker = match.setup.a.userId;
    auto& defender = match.setup.b.userId;
    // Both places are copied before the loop, which overwrites them as it goes.
    auto from = world.account(attacker).tower.position, to = world.account(defender).tower.position;
    wire::BattleTowerPositionUpdateNotification moved;
    // Place 1 is the top. An attacker who already stands above the defender wins without anybody
    // moving, though the victory is still counted and remembered.
    if (winner == Player::A && to < from) {
        for (auto& id : towerOrder(world)) {
            auto position = world.account(id).tower.position;
            if (position < to || position > from) continue;
            auto& place = world.accounts.change(id).tower.position;
            // If the fifth beats the second, he takes place 2, and those on 2, 3 and 4 go to 3, 4
            // and 5. Places 1 and 6 stay.
            place = id == attacker ? to : position + 1;
            moved.entries.push_back({id, place});
        }
        world.tellAll(wire::StreamDataCode::BattleTowerPositionUpdate, toJson(moved));
    }
    ++(winner == Player::A ? world.accounts.change(attacker).towerWins : world.accounts.change(defender).towerDefends);
    auto remember = [&](const std::string& id, const std::string& other, wire::BattleTowerType type, bool hasWon) {
        auto& opponent = world.account(other);
        // The history is written after the moves, so it tells the rank that the opponent has now,
        // not the one he had when attacked.
        auto [rank, subRank] = towerRank(opponent.tower.position);
        world.accounts.change(id).towerHistory.push_back(
            {id, match.setup.matchId, other, opponent.profile.username, type,
             hasWon ? wire::MatchResultType::Win : wire::MatchResultType::Lose, "0", DateTime{world.now()}, rank,
             subRank, opponent.profile.commanderType});
    };
    remember(attacker, defender, wire::BattleTowerType::Attack, winner == Player::A);
    remember(defender, attacker, wire::BattleTowerType::Defense, winner != Player::A);
}

}

// One more than the number of accounts with more stars, so equals share a place: 10, 8, 8 and 5
// stars give 1, 2, 2 and 4. Each call goes through all accounts.
int rankingPosition(const World& world, const std::string& userId) {
    auto stars = world.account(userId).profile.rankingStars;
    int position = 1;
    world.accounts.each([&](auto&, auto& account) { position += account.profile.rankingStars > stars; });
    return position;
}

wire::MatchResultResponse bookMatch(World& world, const std::string& matchId, const std::string& outcome) {
    return world.change([&] {
        auto& match = world.matches.change(matchId);
        // A match already booked returns its stored result, and nothing is granted or counted
        // twice.
        if (!match.result.empty()) return fromJson<wire::MatchResultResponse>(match.result);

        auto result = fromJson<wire::MatchResultResponse>(outcome);
        auto deeds = fromJson<Counts>(outcome);
        result.matchId = matchId;
        result.playerResults.clear();
        for (auto player : {Player::A, Player::B}) {
            auto multiplier = player == Player::A ? result.rewardMultiplierA : result.rewardMultiplierB;
            Side side{world, match, player, result.GetMatchResultType(player, wire::Opponent(player)),
                      multiplier > 0 ? std::min(multiplier, 2.f) : 1};
            wire::PlayerMatchResult own{.tokenIncrease = "0", .player = player};
            if (side.isRanked()) changeRank(side, own);
            // A computer's seat gets a result, and stars in a ranked match, but nothing of what
            // follows. Training brings no rewards, though heroes still learn and the match still
            // counts.
            if (!side.seat().isComputer) {
                if (match.setup.mode != "training") addRewards(side, own);
                trainHeroes(side, own);
                countMatch(side, player == Player::A ? deeds.countsA : deeds.countsB);
                delayNextMatch(side, result.reason);
                world.accounts.change(side.id()).runningMatch.clear();
            }
            result.playerResults.push_back(std::move(own));
        }
        if (match.setup.mode == "battle-tower") climbTower(world, match, result.winningPlayer);
        // Written last, when the result holds both players' parts, since every later call returns
        // just this text.
        match.result = toJson(result);
        match.state.clear();
        match.ended = world.seconds();
        return result;
    });
}

}
