/*
 * Gives client and server the message structs for what a player owns and earns, nearly all of it
 * data without behaviour. Each struct ends in a FIELDS list that names the members to be carried,
 * with as(...) where the name in the message differs from the member and byName where an enum is
 * marked to go by its name. A new member therefore has to be entered in that list as well as
 * declared. Small records such as ArmoryPawn, NakamaQuest or BattleTowerLeaderboardEntry are
 * reused inside several larger answers, so a change to one of them reaches every message that
 * holds it.
 */
#pragma once

#include "engine/base/Clock.h"
#include "protocol/Achievements.h"
#include "protocol/Configuration.h"
#include "protocol/Heroes.h"
#include "protocol/Products.h"

// A player's army and progress: armories, heroes, quests, seasons, streaks, VIP levels, the battle tower.
namespace tindlewick::wire {

// ---- armories ----------------------------------------------------------------------------------------------------
ENUM(ArmoryType, std::int32_t, Ranked = 0, BattleTowerDefense, BattleTowerDefenseDraft, BattleTowerAttack, None)
ENUM(ArmoryErrorCodes, std::int32_t,
     NotEnoughAncientPower = 0, TooManyPawns, InvalidItem, InvalidCoordinates, InvalidPawnType, NotEnoughPawns,
     PawnPositionDuplicated, MinLimitsNotReached, NotEnoughAncientPowerForStar, TooManySupportPawns)
ENUM(ArmoryMessageType, std::int32_t, Error = 0, Warning, Info)

struct ArmoryPawn {
    // Set this before the pawn joins a list. Without it the pawn counts as the empty place, even
    // if it has a type, a hero and equipment.
    Guid id;
    std::string heroId;    ///< who leads it, if anybody
    PawnType type{};
    Map<items::Category, std::string> equipment;    ///< item ids; none stands for a broken item, "+" for a better one
    bool isCore = false;
    FIELDS((id, as("guid")), heroId, (type, byName), equipment, isCore)
    friend bool operator==(const ArmoryPawn&, const ArmoryPawn&) = default;
};
/// Marks the place after the last pawn of an army, where another one may join.
inline ArmoryPawn EmptyArmoryPawn() { return {}; }
// The id alone decides. The type would be no help, because a default pawn has the type with number
// 0, which is Knight; PawnType::None is 5.
inline bool IsEmptyArmoryPawn(const ArmoryPawn& pawn) { return !pawn.id; }
/// What the server finds wrong with an army. It is no failure of the call.
struct ArmoryMessage {
    // Value 0 is a real complaint here: a message whose members were never set reads as an Error
    // about NotEnoughAncientPower. Whoever builds one by hand has to set both code and
    // messageType.
    ArmoryErrorCodes code{};
    std::string pawn;
    items::Category slot{};
    ArmoryMessageType messageType{};
    FIELDS(code, pawn, slot, messageType)
};

// The default is Ranked, number 0, and not None, so a request whose armoryType was forgotten looks
// just like one for the ranked army. The requests to save and delete pawns start out the same way.
struct ArmoryRequest {
    ArmoryType armoryType{};
    FIELDS((armoryType, byName))
};
// An army and the complaints about it arrive together, so filled pawns do not mean that errors is
// empty.
struct ReadAllPawnsResponse {
    std::vector<ArmoryPawn> pawns;
    std::vector<ArmoryMessage> errors;
    std::int32_t extraSupport = 0;    ///< support pawns that are allowed beyond the usual
    FIELDS(pawns, errors, extraSupport)
};
struct SaveArmoryPawnRequest {
    ArmoryPawn pawn;
    ArmoryType armoryType{};
    FIELDS(pawn, (armoryType, byName))
};
// One armoryType holds for the whole list; pawns for two armories need two requests.
struct SaveArmoryPawnsRequest {
    std::vector<ArmoryPawn> pawns;
    ArmoryType armoryType{};
    FIELDS(pawns, (armoryType, byName))
};
struct DeleteArmoryPawnRequest {
    Guid id;
    ArmoryType armoryType{};
    FIELDS(id, (armoryType, byName))
};
// Both types start as Ranked. Set the two of them, or a copy meant for another armory names the
// ranked one as its source or its target.
struct CopyArmoryRequest {
    ArmoryType fromType{}, toType{};
    bool checkErrors = false;
    FIELDS((fromType, byName), (toType, byName), checkErrors)
};
// The alias below makes this the answer to a deletion too. The two names are one type, so
// overloads cannot tell them apart, and a field added here appears in both answers.
struct SaveArmoryPawnResponse {
    std::vector<ArmoryMessage> errors;
    FIELDS(errors)
};
using DeleteArmoryPawnResponse = SaveArmoryPawnResponse;

// ---- heroes ------------------------------------------------------------------------------------------------------
struct ReadAllHeroResponse {
    std::vector<heroes::Hero> heroes;
    // An absent cursor is different from an empty one, so test the optional itself before its
    // text. The name in the message has a capital C here but a small one in
    // ReadAchievementsResponse.
    std::optional<std::string> cursor;
    FIELDS(heroes, (cursor, as("Cursor")))
};
struct ReadAllHeroDefinitionsResponse {
    std::vector<heroes::HeroDefinition> definitions;
    FIELDS(definitions)
};
struct HeroRequest {
    std::string heroId;
    FIELDS(heroId)
};
struct RenameHeroRequest {
    std::string heroId, newName;
    FIELDS(heroId, newName)
};
// dryRun is a text and not a bool, and it starts as "True", so a request with nothing but the
// heroId filled in already asks for the preview.
struct ResetHeroRequest {    ///< to see what it would bring; the reset itself is a HeroRequest
    std::string heroId, dryRun = "True";
    FIELDS(heroId, dryRun)
};
struct ApplyRunestonesRequest {
    std::string heroId;
    std::int32_t runestones = 0;
    FIELDS(heroId, runestones)
};
struct RecruitMercenaryRequest {
    heroes::HeroType heroType{};
    FIELDS(heroType)
};
struct ReadHeroResponse {
    heroes::Hero hero;
    FIELDS(hero)
};
struct LevelUpHeroResponse {
    heroes::Hero hero;
    std::string transactionId;
    FIELDS(hero, transactionId)
};
struct ResetHeroResponse {
    heroes::Hero hero;
    std::vector<RewardDefinition> rewards;
    FIELDS(hero, rewards)
};

// ---- quests and achievements -------------------------------------------------------------------------------------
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
    // The daily login's nextReset counts milliseconds instead. One day is 86400 here and 86400000
    // there, so the two cannot be compared before one is converted.
    std::int64_t timeLimit = 0;    ///< seconds since 1970
    std::int32_t points = 0;
    // Do not work out the interval from the number. Many counters come in threes, such as
    // PawnsKnightKilled 2, its Daily 3 and its Weekly 4, but MaxRank, DailyLogin and Ref stand
    // alone, and Quests has QuestsAchievements between itself and QuestsDaily. The interval member
    // says it directly.
    QuestGroup group{};
    // Travels as a value of its own; nothing here keeps it in step with completion and
    // maxCompletion, so code that changes the counts locally has to see to the flag too.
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
// group is marked byName here, while NakamaQuest lists the same enum without the mark. A group
// taken from a quest can be assigned as it is; the difference lies only in the FIELDS lists and
// has to stay there.
struct RerollQuestRequest {
    QuestInterval interval{};
    QuestGroup group{};
    FIELDS(interval, (group, byName))
};
struct RerollQuestResponse {
    NakamaQuest newQuest;
    FIELDS((newQuest, as("quest")))
};
struct ReadAchievementsResponse {
    std::vector<achievements::Achievement> achievements;
    std::optional<std::string> cursor;
    FIELDS(achievements, cursor)
};
struct ClaimAchievementRequest {
    achievements::AchievementGroup type{};
    std::string id;
    FIELDS((type, byName), id)
};

// ---- rewards that come round -------------------------------------------------------------------------------------
struct DailyLoginReward : RewardDefinition {
    RewardClaimState state{};
    std::int32_t day = 0;    ///< of the streak, from 1
    // FIELDS_OF names the base first, so that the fields of the reward travel beside state and
    // day. The 0 that day starts with is no day of the streak and shows that it was never set.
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

// The reward is a member here and not a base as in DailyLoginReward, so its fields sit one level
// deeper, under "reward".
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
// Builds on ClaimedReward, which itself builds on RewardDefinition, so one entry carries the
// fields of all three. Its index goes out as "rewardIndex", the same name that the claim request
// below uses.
struct ClaimedBeginnersTrialRewards : ClaimedReward {
    std::int32_t index = 0;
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

// The two members together name one slot: level 3 with premium set matches the premiumSlot of the
// SeasonPassLevel whose level is 3, and without it the freeSlot.
struct ClaimSeasonPassRewardsRequest {
    std::int32_t level = 0;
    bool premium = false;
    FIELDS(level, premium)
};

// ---- VIP ---------------------------------------------------------------------------------------------------------
ENUM(VipFeatureStatus, std::int32_t, None = 0, New, Up, Unchanged)
ENUM(VipFeatureType, std::int32_t,
     None = 0, ZELTRewardBonus, SeasonpassXPRewardBonus, WalletExport, Emojis, MultiMerge, RemoveAds,
     ReducedZELTClaimLimit, IncreasedArmorySlots, IncreasedLootChance)

/// Under which the profile lists the functions that a level unlocks; "" for a feature that is none.
std::string_view GetFeatureIdentifierFromVipFeatureType(VipFeatureType featureType);

struct VipLevelFeature {
    VipFeatureType type{};
    VipFeatureStatus status{};
    std::string id;    ///< of its text
    // Extra values are split by type into three maps, so a reader must know the type of a key to
    // look in the right one. The message spells all three names with a small d, which is why each
    // has its as(...).
    Map<std::string, std::string> stringMetaData;
    Map<std::string, std::int32_t> intMetaData;
    Map<std::string, float> floatMetaData;
    FIELDS(type, status, (id, as("localizationId")), (stringMetaData, as("stringMetadata")),
           (intMetaData, as("intMetadata")), (floatMetaData, as("floatMetadata")))
};
struct VipLevel {
    std::int32_t level = 0, xp = 0;
    std::vector<RewardDefinition> rewards;
    RewardClaimState state{};
    std::vector<VipLevelFeature> features;
    FIELDS(level, xp, rewards, state, features)
};
struct VipSystemConfig {
    Decimal purchaseXpModifier;
    // The spelling in the message differs from that of the member, so the as(...) below must stay
    // even if the two look alike.
    Map<ProviderType, Decimal> purchaseProviderXpModifer;
    std::vector<VipLevel> levels;
    std::int32_t dailyQuestCompleteXp = 0, weeklyQuestCompleteXp = 0;
    float marketplaceXpModifier = 0;
    std::int32_t vipXpPurchaseMultiple = 0;
    FIELDS(purchaseXpModifier, (purchaseProviderXpModifer, as("purchaseProviderXpModifier")), (levels, as("vipLevels")),
           dailyQuestCompleteXp, weeklyQuestCompleteXp, marketplaceXpModifier, vipXpPurchaseMultiple)
};
// The xp and level of the player stand beside the table they are measured against, so one answer
// is enough to show the progress.
struct GetVipSystemResponse {
    VipSystemConfig config;
    std::int32_t xp = 0, vipLevel = 0;
    FIELDS(config, xp, vipLevel)
};
struct ClaimVipLevelRewardsRequest {
    std::int32_t level = 0;
    FIELDS(level)
};

// ---- the battle tower --------------------------------------------------------------------------------------------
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
    // Rerolls, attempts and earnings each come as a group: an amount, the time it was valid, a
    // rate and a limit. The amount alone is out of date as soon as time has passed. It is a float,
    // so a part of a reroll can be told as well.
    float rerolls = 0;
    std::int64_t rerollStart = 0, rerollRefreshRate = 0;
    std::int32_t maxRerolls = 0;
    float attempts = 0;
    std::int64_t attemptStart = 0, attemptRefreshRate = 0;
    std::int32_t maxAttempts = 0, buyAttemptPrice = 0;
    float claimable = 0;
    // The rate is per day while earnStart is in milliseconds, so elapsed time has to be divided by
    // 86400000 before the two are multiplied.
    std::int32_t earnRatePerDay = 0, earnLimit = 0;
    std::int64_t earnStart = 0;
    float savedEarnings = 0;
    bool registered = false;
    // A value of 0.25 stands for 25 percent; multiply by 100 before showing it.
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
// The history needs the 64 bits of from: milliseconds since 1970 outgrow 32 bits within 25 days.
// Neither default is useful for a leaderboard, as positions start at 1 and a limit of 0 asks for
// no entries.
struct BattleTowerPageRequest {
    std::int64_t from = 0;    ///< a position from 1, or for the history a time
    std::int32_t limit = 0;
    FIELDS(from, limit)
};
struct BattleTowerLeaderboardResponse {
    std::vector<BattleTowerLeaderboardEntry> entries;
    FIELDS(entries)
};
struct BattleTowerChallengersResponse {
    std::vector<BattleTowerLeaderboardEntry> enemies;
    FIELDS(enemies)
};
// Zero means Attack for type and Win for result, so an entry in which neither was set reads as a
// won attack. The token rewards are text and must be parsed before they can be added up.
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

namespace tindlewick::seasons {

ENUM(SlotState, std::int32_t, Default = 0, Claimable, Claimed)

struct SeasonPassLevelSlot : wire::RewardDefinition {
    // Repeats the level of the SeasonPassLevel around it, so that a slot handed on by itself still
    // knows where it belongs.
    std::int32_t level = 0;
    SlotState state{};
    bool premium = false;
    FIELDS_OF(wire::RewardDefinition, level, state, premium)
};
struct SeasonPassLevel {
    SeasonPassLevelSlot freeSlot, premiumSlot;
    // The xp counts from the start of the season and not from the level before. With levels at 100
    // and 250, a player with 180 has reached the first and lacks 70 for the second.
    std::int32_t level = 0, xp = 0;    ///< reached with that much in all
    FIELDS(freeSlot, premiumSlot, level, xp)
};
struct BackendSeasonPass {
    // Thanks to the order, a search for the level reached can stop at the first entry whose xp is
    // above the player's.
    std::vector<SeasonPassLevel> levels;    ///< ascending
    std::int32_t xp = 0;
    // Tells whether the player has bought the premium track; the premium flag of a slot only tells
    // which track the slot is on.
    bool purchasedPremium = false;
    FIELDS(levels, xp, purchasedPremium)
};

}
