/*
 * Describes the server's settings as plain records, whose FIELDS lists name the members that
 * travel. Three response structs stand at the top and hold the smaller records by value; tables
 * are maps keyed by rank, level, skill and the like. Numbers start at zero, so a record that was
 * never filled reads as zeros. The few methods only read: most look up a key in a map and answer a
 * neutral value when it is absent. A new member has to be added to its FIELDS list as well, since
 * that list is separate from the declaration.
 */
#pragma once

#include "protocol/BoardRecords.h"
#include "protocol/ItemRecords.h"

// The three configurations that the server gives: of the game, of its matches, of the battle tower.
namespace tindlewick::wire {

using board::BoardCoordinates;

struct Version {
    std::int32_t major = 0, minor = 0, patch = 0;
    Version() = default;
    // In the initializer list the name outside the parentheses is the member and the one inside is
    // the parameter.
    Version(int major, int minor, int patch) : major(major), minor(minor), patch(patch) {}
    explicit Version(const std::vector<int>& values);    ///< missing ones are 0
    std::string ToString() const;
    // Compares in the order of declaration, major first, so 1.10.0 is greater than 1.9.5.
    // Reordering the members would change which version counts as newer. The defaulted operator
    // also brings == with it.
    friend auto operator<=>(const Version&, const Version&) = default;
    // The names given with as() are capitalized, unlike the members, and have to stay as the
    // server spells them.
    FIELDS((major, as("Major")), (minor, as("Minor")), (patch, as("Patch")))
};

struct MinMax {
    // Nothing here enforces that min is at most max; whoever draws from the range relies on the
    // configuration for that.
    float min = 0, max = 0;
    FIELDS(min, max)
};

// ---- the server's configuration ----------------------------------------------------------------------------------
ENUM(ChestVersion, std::int32_t, SFT = 0, NFT)
ENUM(AdLocation, std::int32_t,
     ClaimZELT = 0, ClaimRefRewards, ClaimSeasonRewards, LoadingScreen, WalletExport, Surrender, AdEnergy, Lootdrop,
     DailyBooster, ShopFree)

struct ChestReward {
    // Both are text here, while NakamaItem holds its nonce as a number, so comparing the two needs
    // a conversion.
    std::string collection, nonce;
    items::NftType nftType{};
    std::int32_t amount = 0;
    FIELDS(collection, nonce, nftType, amount)
};
struct SeasonRewards {
    std::vector<ChestReward> chests;
    std::int32_t gems = 0;
    FIELDS(chests, gems)
};

/// What a rank allows, demands and earns.
struct RankingInformation {
    float tokenPercentage = 0;
    // A BigInteger, as other token amounts in these records are, so a large cap doesn't overflow.
    BigInteger tokenCap;
    std::int32_t maxAncientPower = 0, minStars = 0, maxItemLevel = 0;
    SeasonRewards seasonRewards;
    std::int32_t minAncientPower = 0;
    FIELDS(tokenPercentage, tokenCap, maxAncientPower, minStars, maxItemLevel, seasonRewards, minAncientPower)
};

struct DustSettings {
    Map<items::Level, std::int32_t> dustMultiplierPerLevel;
    // Dust amounts and costs are plain 32-bit integers, so a product with an amount or a
    // multiplier has to stay within that range.
    std::int32_t dustPerItem = 0, dustPerNonNftItem = 0, dustPerGem = 0, costPerGemMint = 0, costPerGemMintRandom = 0,
                 costPerGemMerge = 0, costPerSocket = 0, costPerSocketing = 0, costPerUnsocketing = 0;
    // Takes two lookups, first the rarity, then the socket; either can miss, so both results need
    // a check.
    Map<items::Rarity, Map<std::int32_t, BigInteger>> costPerSocketZELT;    ///< by the socket's number
    std::int32_t maxAmountOfGemsMint = 0, maxAmountOfGemsMerge = 0, maxAmountOfItemDust = 0;
    FIELDS(dustMultiplierPerLevel, dustPerItem, dustPerNonNftItem, dustPerGem, costPerGemMint, costPerGemMintRandom,
           costPerGemMerge, costPerSocket, costPerSocketing, costPerUnsocketing, costPerSocketZELT, maxAmountOfGemsMint,
           maxAmountOfGemsMerge, maxAmountOfItemDust)
};

/// How ancient power, attack, defense and hitpoints spread over the kinds of items.
struct ItemCalculationConstants {
    // The factors are split by what they depend on: rarity, category, gem attribute or level. A
    // value for one item therefore draws on several of these maps, each with its own key.
    Map<items::Rarity, float> rarityApDistribution;
    Map<items::Category, float> attackCategoryDistribution, defenseCategoryDistribution, hitpointsCategoryDistribution;
    Map<items::GemAttribute, float> attributeGemApDistribution;
    Map<items::Level, float> levelApDistribution, levelAttackDistribution, levelDefenseDistribution,
        levelHitpointDistribution;
    float nonNftBonusAp = 0, nftBonusAttributesAttack = 0, nftBonusAttributesDefense = 0, nftBonusAttributesHp = 0;
    FIELDS(rarityApDistribution, attackCategoryDistribution, defenseCategoryDistribution, hitpointsCategoryDistribution,
           attributeGemApDistribution, levelApDistribution, levelAttackDistribution, levelDefenseDistribution,
           levelHitpointDistribution, nonNftBonusAp, nftBonusAttributesAttack, nftBonusAttributesDefense,
           nftBonusAttributesHp)
};

struct GetServerConfigurationResponse {
    Version version;
    bool mockBrisgal = false;
    // The order of the entries carries meaning, so code that copies or rebuilds this map has to
    // keep it.
    Map<Rank, RankingInformation> rankInformation;    ///< highest rank first
    Map<Rank, std::vector<ChestReward>> rankRefRewards;
    BigInteger minOfferPrice;
    // The first two are separate settings: one for the decimal places of the token, one for how
    // many are displayed. Using one for the other would shift or cut an amount.
    std::int32_t tokenDecimalPlaces = 0, tokenDecimalPlacesDisplay = 0, currentPolicyVersion = 0;
    ChestVersion chestVersion{};
    bool devnetAlphaClosed = false;
    BigInteger refPointsPerChest;
    float refPointsPercentage = 0;
    std::int32_t refMaxChests = 0;
    BigInteger refPointsForSettingReferrer, minTokensToClaim;
    DustSettings dustSettings;
    std::int64_t seasonPassStartTime = 0;
    // IsDisabled turns its AdLocation into a name and searches this list, so renaming an
    // enumerator there would stop it from matching what the server sends. A name unknown to the
    // enum simply matches nothing.
    std::vector<std::string>
        disabledAdLocations;    ///< as names: one that we don't know must not cost the whole answer
    ItemCalculationConstants itemCalculationConstants;
    std::int32_t runestoneXpAmount = 0;
    float lateTokenShare = 0;    ///< of the tokens that weren't claimed right after their match
    // chestVersion travels by its enumerator's name, so SFT and NFT are part of the format and not
    // just labels in the code.
    FIELDS(version, mockBrisgal, rankInformation, rankRefRewards, minOfferPrice, tokenDecimalPlaces,
           tokenDecimalPlacesDisplay, currentPolicyVersion, (chestVersion, as("ChestVersion", byName)),
           devnetAlphaClosed, refPointsPerChest, refPointsPercentage, refMaxChests, refPointsForSettingReferrer,
           minTokensToClaim, dustSettings, seasonPassStartTime, disabledAdLocations, itemCalculationConstants,
           runestoneXpAmount, lateTokenShare)

    bool IsDisabled(AdLocation location) const;
};

// ---- the rules of a match ----------------------------------------------------------------------------------------
struct DamageConstants {
    std::int32_t base = 0;
    float multiplier = 0, crit = 0;
    // A range rather than a single value; HealConstants has one of its own, so damage and healing
    // can vary by different amounts.
    MinMax random;
    // Looked up by the exact distance, with nothing interpolated: if only 1 and 3 are listed,
    // distance 2 gives 0, not a value between them.
    Map<std::int32_t, float> mageDistanceModifier;
    FIELDS(base, multiplier, crit, random, mageDistanceModifier)

    /// 0 for a distance that the table lacks.
    float GetMageDistanceModifier(int distance) const;
};
struct HealConstants {
    std::int32_t base = 0;
    float multiplier = 0, crit = 0;
    MinMax random;
    FIELDS(base, multiplier, crit, random)
};
struct StaminaConstants {
    std::int32_t pointsPerTurn = 0, bonusPoints = 0, moveCost = 0, attackCost = 0, healCost = 0;
    FIELDS(pointsPerTurn, bonusPoints, moveCost, attackCost, healCost)
};
struct Explosions {
    float explosionDamagePercent = 0;
    FIELDS(explosionDamagePercent)
};

struct SkillDefinition {
    // Repeats the key under which SkillConstants stores the definition. Lookups go by that key,
    // not by this member, so the two have to agree.
    SkillType type{};
    bool friendlyFire = false;
    std::int32_t initialCooldown = 0, cooldown = 0, staminaCost = 0;
    bool hardAction = false;
    Map<StatusEffectType, std::int32_t> statusEffects;    ///< that it applies, for how many turns
    // Extra values are split over three maps by their kind. A key has to be sought in the map of
    // its own type; a number in intMetadata isn't found through floatMetadata.
    Map<std::string, std::string> stringMetadata;
    Map<std::string, std::int32_t> intMetadata;
    Map<std::string, float> floatMetadata;
    FIELDS(type, friendlyFire, initialCooldown, cooldown, staminaCost, hardAction, statusEffects, stringMetadata,
           intMetadata, floatMetadata)
};
struct SkillConstants {
    Map<SkillType, SkillDefinition> definitions;
    FIELDS(definitions)

    /// All zero and empty for a skill that the configuration lacks.
    SkillDefinition Get(SkillType type) const;
    // This getter and the next two go through find, which returns a reference, so reading one
    // number doesn't copy the definition with its maps. An unknown skill gives 0, which looks the
    // same as a real 0.
    int GetInitialCooldown(SkillType type) const { return find(type).initialCooldown; }
    int GetCooldown(SkillType type) const { return find(type).cooldown; }
    int GetSkillStaminaCost(SkillType type) const { return find(type).staminaCost; }
    // The initial cooldown comes first: a skill with an initial cooldown of 2 and a cooldown of 3
    // gives {2, 3}. Both are ints, so swapping them would compile unnoticed.
    std::pair<int, int> GetCooldowns(SkillType type) const { return {GetInitialCooldown(type), GetCooldown(type)}; }
    // The reference points into definitions, or to a shared empty definition for an unknown skill.
    // Don't keep it beyond the life of this object or past a change to the table.
    const Map<StatusEffectType, std::int32_t>& GetStatusEffects(SkillType type) const {
        return find(type).statusEffects;
    }

private:
    // Kept private because it hands out a reference into the table; the public Get returns a copy
    // that outlives it.
    const SkillDefinition& find(SkillType type) const;
};

struct StatusEffectDefinition {
    StatusEffectType type{};
    Map<std::string, std::string> stringMetadata;
    Map<std::string, std::int32_t> intMetadata;
    Map<std::string, float> floatMetadata;
    FIELDS(type, stringMetadata, intMetadata, floatMetadata)
};
struct StatusEffectConstants {
    // Unlike SkillConstants, Get here returns an empty optional for an unknown type, so a missing
    // effect can be told from one with empty metadata.
    Map<StatusEffectType, StatusEffectDefinition> definitions;
    FIELDS(definitions)
    std::optional<StatusEffectDefinition> Get(StatusEffectType type) const;
};

struct ScoringConstantsGameResult {
    // Surrender has two modifiers, one for the side that gives up and one for its opponent, apart
    // from the ordinary win and loss.
    float winModifier = 0, loseModifier = 0, drawModifier = 0, surrenderModifierSelf = 0, surrenderModifierOpponent = 0;
    FIELDS(winModifier, loseModifier, drawModifier, surrenderModifierSelf, surrenderModifierOpponent)
};
struct ScoringConstantsAncientPower {
    float ancientPowerModifierSelf = 0, ancientPowerModifierOpponent = 0;
    std::int32_t minAncientPowerSubtrahend = 0, maxAncientPowerSubtrahend = 0;
    FIELDS(ancientPowerModifierSelf, ancientPowerModifierOpponent, minAncientPowerSubtrahend, maxAncientPowerSubtrahend)
};
struct ScoringConstantsTime {
    // Whole numbers, like the scores elsewhere in this group, while the modifiers for result and
    // ancient power are fractions.
    std::int32_t minPlayTime = 0, maxPlayTime = 0, surrenderTimeBonus = 0;
    FIELDS(minPlayTime, maxPlayTime, surrenderTimeBonus)
};
struct ScoringConstantsAttacks {
    std::int32_t scorePerAction = 0, maxScoreForActions = 0, scorePerCommanderAttack = 0;
    // How many actions earn score before the cap. The division rounds down: a cap of 105 at 10 per
    // action gives 10. With a score of 0 per action it answers 0, which also avoids dividing by
    // zero.
    int maxActions() const { return scorePerAction ? maxScoreForActions / scorePerAction : 0; }
    FIELDS(scorePerAction, maxScoreForActions, scorePerCommanderAttack)
};
struct ScoringConstantsKills {
    std::int32_t scorePerApKill = 0;
    FIELDS(scorePerApKill)
};
struct ScoringConstantsOverall {
    std::int32_t minScore = 0, scoreForFullRewards = 0, surrenderMinScore = 0, surrenderScoreBonus = 0;
    FIELDS(minScore, scoreForFullRewards, surrenderMinScore, surrenderScoreBonus)
};
struct ScoringConstants {
    // The members group the scoring rules by subject, and each group is a nested record in the
    // data as well, so moving a value between groups changes the format.
    ScoringConstantsGameResult gameResult;
    ScoringConstantsAncientPower ancientPower;
    ScoringConstantsTime time;
    ScoringConstantsAttacks attacks;
    ScoringConstantsKills kills;
    ScoringConstantsOverall overall;
    FIELDS(gameResult, ancientPower, time, attacks, kills, overall)
};

struct GetGameplayConfigurationResponse {
    BoardCoordinates boardSize;
    std::int32_t commanderAppearsKills = 0, commanderAppearsTurns = 0, timePerTurn = 0;    ///< the last in seconds
    DamageConstants damageConstants;
    HealConstants healConstants;
    // One range per attribute; an attribute without an entry has to be handled by the reader, as
    // there is no lookup method here.
    Map<items::Attribute, MinMax> qualityRanges;
    std::int32_t minAncientPowerSubtrahend = 0, pawnsInFormationToIgnoreMinAp = 0, maxPawnsInFormation = 0,
                 maxRowsFormation = 0, maxColumnsFormation = 0, minPawnsInArmory = 0, maxPawnsInArmory = 0;
    ScoringConstants scoringConstants;
    StaminaConstants staminaConstants;
    StatusEffectConstants statusEffectConstants;
    SkillConstants skillConstants;
    Explosions explosions;
    // The key is the lead, not the number of points held: with 3 points against 1, the entry for 2
    // applies.
    Map<std::int32_t, std::int32_t> capturePointDamage;    ///< by how many points one side holds more
    float qualityQuestRequirement = 0;
    // What the code calls commander travels as king. Only the members may be renamed freely; the
    // quoted names have to match the data.
    FIELDS(boardSize, (commanderAppearsKills, as("kingAppearsKills")), (commanderAppearsTurns, as("kingAppearsTurns")),
           timePerTurn, damageConstants, healConstants, qualityRanges, minAncientPowerSubtrahend,
           pawnsInFormationToIgnoreMinAp, maxPawnsInFormation, maxRowsFormation, maxColumnsFormation, minPawnsInArmory,
           maxPawnsInArmory, scoringConstants, staminaConstants, statusEffectConstants, skillConstants, explosions,
           capturePointDamage, qualityQuestRequirement)
};

// ---- the battle tower --------------------------------------------------------------------------------------------
ENUM(BattleTowerRank, std::int32_t, None = 0, Unranked, Wood, Stone, Bronze, Silver, Gold, Platinum, Ranked)

struct BattleTowerBracket {
    // A rank can hold several of these brackets, told apart by subRank; the position in the vector
    // need not equal it.
    std::int32_t subRank = 0, earnRatePerDay = 0, earnLimit = 0;
    FIELDS(subRank, earnRatePerDay, earnLimit)
};
struct BattleTowerRankConfig {
    std::vector<BattleTowerBracket> brackets;
    FIELDS(brackets)
};
struct GetBattleTowerConfigResponse {
    std::int32_t rankedPositions = 0;
    // Only the hitpoint multiplier can hold a fraction; the ones for defense and attack are 64-bit
    // integers.
    float battleTowerBotHitpointMultiplier = 0;
    std::int64_t battleTowerBotDefenseMultiplier = 0, battleTowerBotAttackMultiplier = 0;
    // Leads from a rank to its list of brackets. A rank may be missing, or present with an empty
    // list, and both mean that there is no bracket to read.
    Map<BattleTowerRank, BattleTowerRankConfig> ranks;
    // Milliseconds need the 64 bits: a signed 32-bit count would overflow after less than 25 days.
    std::int64_t rewardStartDate = 0, softLaunchStartDate = 0, softLaunchEndDate = 0,
                 launchStartDate = 0;    ///< milliseconds since 1970
    std::int32_t maxRank = 0;
    FIELDS(rankedPositions, battleTowerBotHitpointMultiplier, battleTowerBotDefenseMultiplier,
           battleTowerBotAttackMultiplier, ranks, rewardStartDate, softLaunchStartDate, softLaunchEndDate,
           launchStartDate, maxRank)
};

}
