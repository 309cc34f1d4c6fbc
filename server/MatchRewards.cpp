/*
 * Books a finished match: turns the room's outcome into stars, rank, experience, zelt, loot and
 * counts for quests and achievements, and stores the result with the match. bookMatch() drives the
 * rest inside one World::change, side A first and then side B. changeRank() has to come before
 * addRewards(), which reads the new rank and the raised number of ranked matches. A side played by
 * the computer can change its rank but gets no match rewards or training. Booking the same match
 * again returns the stored result.
 */
#include "server/MatchRewards.h"

#include "protocol/RewardData.h"
#include "server/Armies.h"
#include "server/Catalogue.h"
#include "server/Items.h"
#include "server/NewPlayers.h"
#include "server/Rewards.h"
#include "server/Rivals.h"
#include "server/Seasons.h"
#include "server/Tower.h"
#include "server/Transactions.h"
#include "server/Vip.h"

namespace tindlewick::server {
namespace {

using achievements::AchievementGroup, wire::Player;

// Read from the same text as the result itself: what each side did, by name, such as "PawnsLost".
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
    // There are two tables: a draw is paid by the one for defeats.
    const AuthoredSpoils& spoils() const {
        auto& tables = world.catalogue().rewards.match;
        return hasWon() ? tables.won : tables.lost;
    }
};

// Who brought a player gets chests for the ranks that this one reaches.
void rewardReferrer(const Side& side, wire::Rank rank) {
    auto& world = side.world;
    auto referrer = world.findByName(world.account(side.id()).profile.referrer);
    auto* rewards = world.catalogue().server.rankRefRewards.find(rank);
    // Nothing happens for a player without a known referrer or for a rank without rewards.
    if (!referrer || !rewards) return;
    for (auto& chest : *rewards)
        world.accounts.change(*referrer).refPoints +=
            BigInteger(chest.amount) * world.catalogue().server.refPointsPerChest;
}

void changeRank(const Side& side, wire::PlayerMatchResult& result) {
    auto& profile = side.world.accounts.change(side.id()).profile;
    // The truth value becomes 1 or 0 stars: a win by the computer brings one in any case, that of
    // a player only if isWorthAStar() agrees. A draw matches neither branch and leaves 0.
    if (side.hasWon()) result.starChange = side.seat().isComputer || isWorthAStar(side.world, side.id());
    else if (side.outcome == wire::MatchResultType::Lose && profile.currentRank > wire::Rank::PeasantIII
             && profile.rankingStars > 0)
        result.starChange = -1;    // beginners only rise
    // Taken before the stars change, to have something to compare the new position with.
    int before = rankingPosition(side.world, side.id());
    profile.rankingStars += result.starChange;
    profile.currentRank = rankOf(side.world, profile.rankingStars);
    // Goes through the ranks above the highest one ever reached, which is raised after the loop.
    // So a rank pays once, even if it is lost and won back. From 5 to 7 it handles 6 and 7.
    for (auto rank = int(profile.maxRank) + 1; rank <= int(profile.currentRank); ++rank) {
        rewardReferrer(side, wire::Rank(rank));
        // The referrer is rewarded for every step, but the gift comes only on entering a new main
        // rank.
        if (wire::GetMainRank(wire::Rank(rank)) == wire::GetMainRank(wire::Rank(rank - 1))) continue;
        auto& gift = side.world.catalogue().promotion;    // waits in the hub
        changeBalance(side.world.accounts.change(side.id()).claimable, gift.collection, gift.nonce, gift.balance);
        if (side.seat().isComputer) continue;
        addLockedZelt(side.world, side.id(), side.world.catalogue().promotionZelt);
        tellDone(side.world, side.id(), wire::NakamaTransactionType::ClaimOneTimeZeltRewards,
                 wire::NotificationType::ClaimOneTimeZeltRewards);
    }
    profile.maxRank = std::max(profile.maxRank, profile.currentRank);
    profile.maxRankSeason = std::max(profile.maxRankSeason, profile.currentRank);
    result.currentRankPosition = rankingPosition(side.world, side.id());
    // Positive means a climb: from place 10 to place 7 is 3.
    result.rankingChange = before - result.currentRankPosition;
    profile.currentRankPosition = result.currentRankPosition;
    // addRewards() takes this match off again to learn how many came before it.
    ++profile.rankedMatchesPlayed;
    reach(side.world, side.id(), AchievementGroup::ReachRank, std::int32_t(profile.currentRank));
}

void changeChallenge(const Side& side, const Map<std::string, std::int32_t>& counts, wire::MatchResultReason reason) {
    using enum wire::MatchResultReason;
    auto& account = side.world.accounts.change(side.id());
    auto* lost = counts.find("PawnsLost");
    // Without a report of lost pawns the count is taken as 0.
    account.challenge = Challenge{account.challenge}.after(side.outcome, lost ? *lost : 0).level;
    // A draw changes neither the victor nor the free revenge.
    if (side.outcome == wire::MatchResultType::Lose) {
        // Once, and for who has fought it out.
        account.isRevengeFree =
            account.victor != side.other().userId && (reason == KingSlayed || reason == LastKnightKilled);
        account.victor = side.other().userId;
    } else if (side.outcome == wire::MatchResultType::Win) {
        account.isRevengeFree = false;
        account.victor.clear();
    }
}

// Whoever walks out on somebody waits for the next ranked match.
void delayNextMatch(const Side& side, wire::MatchResultReason reason) {
    using enum wire::MatchResultReason;
    using wire::SurrenderCooldownType;
    // Winners, draws and modes other than ranked bring no delay, nor does a defeat that was played
    // to its end.
    if (!side.isRanked() || side.outcome != wire::MatchResultType::Lose) return;
    auto type = reason == Surrender ? SurrenderCooldownType::Surrender
                : reason == Disconnect || reason == UserNotJoined || reason == IdleTurns ? SurrenderCooldownType::Afk
                                                                                         : SurrenderCooldownType::None;
    if (type == SurrenderCooldownType::None) return;
    constexpr std::int64_t minutes = 60'000;
    auto& profile = side.world.accounts.change(side.id()).profile;
    // Three minutes in milliseconds, 180000 from now.
    profile.surrenderCooldown = side.world.milliseconds() + 3 * minutes;
    profile.surrenderCooldownType = type;
}

const std::vector<wire::ArmoryPawn>& armyOf(const Side& side) {
    // Static, so that a reference to it can be returned when the player has no army for this mode.
    static const std::vector<wire::ArmoryPawn> none;
    auto* army = side.world.belongings.find(side.id())->armories.find(armyFor(side.match.setup.mode));
    return army ? *army : none;
}

// Experience fills the level; the player raises it. Who stayed at home learns nothing.
void trainHeroes(const Side& side, const std::vector<wire::HeroXpChange>& fielded, wire::PlayerMatchResult& result) {
    auto& heroes = side.world.belongings.change(side.id()).heroes;
    for (auto& pawn : armyOf(side)) {
        auto hero = std::ranges::find(heroes, pawn.heroId, &heroes::Hero::id);
        // The army may still name a hero that the player no longer has.
        if (hero == heroes.end()) continue;
        const bool fought = fielded.empty()
                                ? pawn.isCore
                                : std::ranges::find(fielded, hero->id, &wire::HeroXpChange::heroId) != fielded.end();
        // The fraction is cut off: 25 at a multiplier of 1.5 gives 37. Who didn't fight is still
        // listed in the result, with 0.
        const int earned = fought ? int(float(side.spoils().heroXp) * side.multiplier) : 0;
        result.heroXPChange.push_back({hero->id, earned, fought});
        auto& steps = side.world.catalogue().hero(hero->heroType).levelExperienceSteps;
        // Beyond the last authored step that step stays in force, so the list must have at least
        // one.
        auto full = float(steps[std::min(std::size_t(hero->level), steps.size() - 1)]);
        // Stops at the full level but takes nothing away: with a limit of 100, 90 plus 30 ends at
        // 100, while 120 stays 120.
        hero->exp = std::max(hero->exp, std::min(hero->exp + float(earned), full));
    }
}

// Dust and runes mean nothing yet to who has just begun: his first victories bring what his heroes can wear, and the
// very first one a chest of it. Nothing better than rare: with an epic sword a beginner fells whom he likes in one
// blow.
constexpr int firstVictories = 4;
wire::ReceivedReward welcome(const Side& side, int matchesBefore) {
    auto& world = side.world;
    // Picks evenly among the suitable drops; their weights play no part here, unlike in
    // giveLoot().
    std::vector<const AuthoredDrop*> drops;
    for (auto& drop : world.catalogue().rewards.match.loot)
        if (drop.reward.type == wire::RewardType::Virtual
            && fromJson<rewards::VirtualItemRewardData>(drop.reward.data.text).rarity <= items::Rarity::Rare)
            drops.push_back(&drop);
    std::vector<wire::RewardDefinition> gifts;
    if (!drops.empty())
        gifts.push_back(drops[std::size_t(world.random.range(0, int(drops.size())))]->reward.definition());
    // The nonce and type are fixed here and not taken from the loot table.
    if (matchesBefore == 0)
        gifts.push_back({wire::RewardType::Chest, 1, R"({"nonce": "1", "nftType": "MiscChestSftBasic"})"});
    count(world, side.id(), AchievementGroup::ReceiveLootdrop);
    return grant(world, side.id(), gifts, wire::RewardSourceType::Lootdrop, side.match.setup.matchId);
}

void addRewards(const Side& side, wire::PlayerMatchResult& result) {
    // A multiplier of 0 leaves the energy untouched as well.
    if (side.multiplier <= 0) return;
    auto& world = side.world;
    auto& tables = world.catalogue().rewards.match;
    auto& account = world.account(side.id());
    // One unit of energy buys the full season experience; without it restedShare applies. 100 at a
    // multiplier of 1.5 and a share of 0.5 gives 75.
    bool isRested = energyNow(world, account, assets::EnergyType::XpGames) >= 1;
    if (isRested) changeEnergy(world, side.id(), assets::EnergyType::XpGames, -1);
    auto xp = float(side.spoils().seasonXp) * side.multiplier * (isRested ? 1 : tables.restedShare);
    result.seasonPassXP = addSeasonXp(world, side.id(), std::int32_t(xp));

    // Points come for defeats too, by their own table.
    if (side.isRanked()) addPoints(world, side.id(), int(float(side.spoils().points) * side.multiplier));
    if (side.match.setup.mode != "training" && side.hasWon()) {
        constexpr float towerShare = 0.5f;
        // Every win outside ranked that gets here is paid half. The rank used is the one after
        // this match.
        auto tokens = zeltOfVictory(world, account, side.multiplier * (side.isRanked() ? 1 : towerShare));
        result.tokenIncrease = tokens.text();
        // Kept under the match's id as unclaimed; the purse isn't touched here.
        world.accounts.change(side.id()).unclaimedZelt.set(side.match.setup.matchId, tokens);
        if (auto referrer = world.findByName(account.profile.referrer)) {
            // The setting is used as a fraction, rounded to hundredths: 0.05 becomes 5, and 1000
            // tokens give the referrer 50.
            auto share = std::lround(world.catalogue().server.refPointsPercentage * 100);
            world.accounts.change(*referrer).refPoints += tokens * BigInteger(share) / BigInteger(100);
        }
    }
    auto chance = side.spoils().lootChance * side.multiplier
                  * withVipBonus(world, account, wire::VipFeatureType::IncreasedLootChance);
    // Counts ranked matches, won or lost. A ranked win after 0 to 3 of them goes to welcome() and
    // brings loot for sure; from 4 on chance decides, as it does for defeats and other modes.
    const int before = account.profile.rankedMatchesPlayed - side.isRanked();    // this one is counted already
    if (side.isRanked() && side.hasWon() && before < firstVictories) result.lootDrop = welcome(side, before);
    else if (world.random.value() < chance)
        result.lootDrop = giveLoot(world, side.id(), wire::RewardSourceType::Lootdrop, side.match.setup.matchId);
    for (auto& booster : account.boosters)
        if (booster.start <= world.milliseconds() && booster.end > world.milliseconds())
            result.boosters.set(booster.type, booster);
}

// As the result shows it: a match that was too short or too tame counts for no quest.
bool countsForQuests(const Side& side, const wire::MatchScore& score) {
    // Multiplies the modifiers of rewards and passes over other kinds: 0.5 and 0.8 give 0.4, which
    // fails a requirement of 0.5.
    float quality = 1;
    for (auto& modifier : score.modifiers)
        if (modifier.rewardType == wire::MatchScoreModifierRewardType::Reward) quality *= modifier.modifier;
    return quality >= side.world.catalogue().gameplay.qualityQuestRequirement;
}

void countArmyForQuests(const Side& side) {
    Map<wire::PawnType, int> classes;
    // Only the core of the army counts, whoever was actually fielded.
    for (auto& pawn : armyOf(side))
        if (pawn.isCore) ++classes.slot(pawn.type);
    constexpr std::pair<wire::PawnType, const char*> focuses[] = {{wire::PawnType::Knight, "KnightFocusMatches"},
                                                                  {wire::PawnType::Archer, "HunterFocusMatches"},
                                                                  {wire::PawnType::Mage, "MageFocusMatches"},
                                                                  {wire::PawnType::Cleric, "PriestFocusMatches"}};
    constexpr int focus = 4;    // of eight
    // One army can meet several: four knights, two archers, a mage and a cleric count as knight
    // focus and as balanced.
    for (auto& [type, name] : focuses)
        if (classes.slot(type) >= focus) countForQuests(side.world, side.id(), name);
    if (std::ranges::all_of(focuses, [&](auto& one) { return classes.slot(one.first) > 0; }))
        countForQuests(side.world, side.id(), "BalancedFormationMatchesPlayed");
}

void countMatch(const Side& side, const Map<std::string, std::int32_t>& deeds, const wire::MatchScore& score) {
    auto& world = side.world;
    auto& id = side.id();
    ++world.accounts.change(id).profile.matchesPlayed;
    count(world, id, AchievementGroup::MatchesPlayed);
    // The day's number is part of the claim's name, so PlayOnDays goes up once a day however many
    // matches follow.
    if (auto today = fmt::format("played-{}", world.day()); !isClaimed(world.account(id), today)) {
        claimOnce(world, id, today);
        count(world, id, AchievementGroup::PlayOnDays);
    }
    bool isTower = side.match.setup.mode == "battle-tower";
    if (side.isRanked()) count(world, id, AchievementGroup::RankedMatchesPlayed);
    if (isTower) count(world, id, AchievementGroup::BattleTowerMatchesPlayed);
    if (side.hasWon()) {
        count(world, id, AchievementGroup::MatchesWon);
        if (side.isRanked()) count(world, id, AchievementGroup::RankedMatchesWon);
        if (isTower) count(world, id, AchievementGroup::BattleTowerMatchesWon);
        // Needs some report of deeds: an empty one doesn't prove that no pawn was lost.
        if (!deeds.empty() && !deeds.contains("PawnsLost")) count(world, id, AchievementGroup::WinWithoutUnitLoss);
    }
    for (auto& [name, amount] : deeds)
        if (auto* group = enumeratorsOf<AchievementGroup>().find(name)) {
            auto what = AchievementGroup(group->value);
            // A streak is a best value and no sum, so it goes to reach(), like the rank in
            // changeRank().
            if (what == AchievementGroup::LandConsecutiveCrits) reach(world, id, what, amount);
            else count(world, id, what, amount);
        }

    // Achievements are counted by now; a match of too little quality misses only the quests.
    if (!countsForQuests(side, score)) return;
    countForQuests(world, id, "MatchesPlayed");
    if (side.hasWon()) countForQuests(world, id, "MatchesWon");
    countArmyForQuests(side);
    for (auto& [name, amount] : deeds)
        if (amount > 0) countForQuests(world, id, name, amount);
}

}

BigInteger zeltOfVictory(const World& world, const Account& account, float multiplier) {
    auto* rank = world.catalogue().server.rankInformation.find(account.profile.currentRank);
    // A rank without an entry gets the full share and has no cap.
    auto share = multiplier * (rank ? rank->tokenPercentage : 1)
                 * withVipBonus(world, account, wire::VipFeatureType::ZELTRewardBonus);
    auto times = [](const BigInteger& amount, float factor) {
        // Keeps four decimals of the factor and stays with integers: 1.25 becomes 12500 / 10000.
        return amount * BigInteger(std::int64_t(std::lround(factor * 10'000))) / BigInteger(10'000);
    };
    auto tokens = times(world.catalogue().rewards.match.zelt, share);
    // The cap comes before the booster, which may thus lift the amount above it: 1500 capped at
    // 1200 becomes 1500 again with a bonus of 0.25.
    if (rank && rank->tokenCap < tokens) tokens = rank->tokenCap;
    return asSeen(world, times(tokens, 1 + boosterBonus(world, account, wire::BoosterType::ZELT)));
}

wire::ReceivedReward giveLoot(World& world, const std::string& userId, wire::RewardSourceType source,
                              const std::string& matchId) {
    auto& loot = world.catalogue().rewards.match.loot;
    int total = 0;
    for (auto& drop : loot) total += drop.weight;
    // The weights are laid end to end. With 5, 3 and 2 a roll of 6 leaves 1 after the first and
    // takes the second. As the roll is below the total, the walk ends within the list; the total
    // must be above 0.
    int roll = world.random.range(0, total);
    auto drop = loot.begin();
    while (roll >= drop->weight) roll -= (drop++)->weight;
    count(world, userId, AchievementGroup::ReceiveLootdrop);
    if (drop->isLucky) count(world, userId, AchievementGroup::GetLucky);
    return grant(world, userId, {drop->reward.definition()}, source, matchId);
}

wire::ArmoryType armyFor(std::string_view mode) {
    // Every mode but the tower, training included, uses the ranked army.
    return mode == "battle-tower" ? wire::ArmoryType::BattleTowerAttack : wire::ArmoryType::Ranked;
}

int rankingPosition(const World& world, const std::string& userId) {
    // More stars come first, hence the minus; equal stars are ordered by name, so that no two
    // players share a place.
    auto order = [](const Account& account) {
        return std::pair(-account.profile.rankingStars, account.profile.username);
    };
    const auto own = order(world.account(userId));
    int position = 1;
    world.accounts.each(
        [&](auto&, auto& account) { position += account.profile.rankingStars >= -own.first && order(account) < own; });
    return position;
}

wire::MatchResultResponse bookMatch(World& world, const std::string& matchId, const std::string& outcome) {
    return world.change([&] {
        auto& match = world.matches.change(matchId);
        // A result that is already there is returned as it was, so that nothing is paid twice.
        if (!match.result.empty()) return fromJson<wire::MatchResultResponse>(match.result);

        auto result = fromJson<wire::MatchResultResponse>(outcome);
        auto deeds = fromJson<Counts>(outcome);
        result.matchId = matchId;
        // Takes the room's entries out, because the list is filled anew below with what was really
        // booked.
        const auto told = std::exchange(result.playerResults, {});    // by the room: who fought
        for (auto player : {Player::A, Player::B}) {
            auto multiplier = player == Player::A ? result.rewardMultiplierA : result.rewardMultiplierB;
            // Limits the multiplier to 0 to 2, whatever the room reported.
            Side side{world, match, player, result.GetMatchResultType(player, wire::Opponent(player)),
                      std::clamp(multiplier, 0.f, 2.f)};
            wire::PlayerMatchResult own{.tokenIncrease = "0", .player = player};
            if (!world.accounts.find(side.id())) {    // deleted while the computer defended it
                // Even a deleted player gets an entry, so that the first one stays that of side A,
                // as the tower needs it below.
                result.playerResults.push_back(std::move(own));
                continue;
            }
            if (side.isRanked()) changeRank(side, own);
            const auto& counts = player == Player::A ? deeds.countsA : deeds.countsB;
            // Only a ranked match against the computer tells how strong the next one should be.
            if (side.isRanked() && side.other().isComputer) changeChallenge(side, counts, result.reason);
            // What follows is for people; the computer's turn ends with its rank and challenge.
            if (!side.seat().isComputer) {
                if (match.setup.mode != "training") addRewards(side, own);
                auto fielded = std::ranges::find(told, player, &wire::PlayerMatchResult::player);
                trainHeroes(side, fielded == told.end() ? own.heroXPChange : fielded->heroXPChange, own);
                countMatch(side, counts, player == Player::A ? result.matchScorePlayerA : result.matchScorePlayerB);
                delayNextMatch(side, result.reason);
                world.accounts.change(side.id()).runningMatch.clear();
            }
            result.playerResults.push_back(std::move(own));
        }
        // Comes after the loop because it needs the tokens that side A was given; both accounts
        // must still exist.
        if (match.setup.mode == "battle-tower" && world.accounts.find(match.setup.a.userId)
            && world.accounts.find(match.setup.b.userId))
            bookTowerFight(world, {matchId, match.setup.a.userId, match.setup.b.userId,
                                   result.winningPlayer == Player::A, result.playerResults[0].tokenIncrease});
        // Stored as the last step with everything filled in, as this text is what a repeated call
        // gets.
        match.result = toJson(result);
        match.state.clear();
        match.ended = world.seconds();
        return result;
    });
}

}
