#pragma once

#include "protocol/Attack.h"
#include "protocol/BoardRecords.h"
#include "protocol/Heroes.h"
#include "protocol/Rewards.h"

// What a match is made of, as the server and the rules engine tell it.
namespace tindlewick::wire {

using board::BoardCoordinates;

/// An item as a pawn carries it into a match, its attributes resolved.
struct MatchItem {
    std::string nft, collection;
    std::int64_t nonce = 0;
    std::string owner;
    items::NftType type{};
    items::Level level{};
    std::int32_t quality = 0, ancientPower = 0, hitpoints = 0, attack = 0, defense = 0, selfHeal = 0;
    float lifesteal = 0, evasion = 0, accuracy = 0, crit = 0;
    items::Level effectiveLevel{};    ///< the level at which it counts here
    std::string matchItemId;
    bool nonNft = false;
    FIELDS(nft, (collection, as("token")), nonce, owner, type, level, quality, ancientPower, hitpoints, attack, defense,
           selfHeal, lifesteal, evasion, accuracy, (crit, as("critical")), effectiveLevel, matchItemId, nonNft)

    void set(const items::AttributeNumbers& numbers);    ///< evasion counts no more in a match
    items::AttributeNumbers numbers() const;
};

struct MatchCommander {
    CommanderType type{};
    items::NftType pet{};
    FIELDS(type, pet)
};

struct PickingSlot {
    bool locked = false;
    Guid id;    ///< the pawn picked into it, or none
    static PickingSlot AsEmpty() { return {}; }
    static PickingSlot AsPicked(Guid id) { return {false, id}; }
    static PickingSlot AsLocked() { return {true, {}}; }
    FIELDS(locked, id)
};

struct SkillState {
    SkillType type{};
    std::int32_t cooldown = 0, maxCooldown = 0;    ///< in turns
    bool canUse() const { return cooldown == 0; }
    FIELDS(type, cooldown, maxCooldown)
};

struct StatusEffect {
    Guid id;
    StatusEffectType type{};
    std::int32_t maxDuration = 0, duration = 0;
    bool canMove = false, canPerformAction = false;    ///< what it still allows its pawn
    bool inactive() const { return !canMove && !canPerformAction; }
    FIELDS(id, type, maxDuration, duration, canMove, canPerformAction)
};

/// A pawn on the board, its ghost before that, or an entry of a player's armory.
struct GameplayPawn {
    BoardCoordinates coordinates;
    Guid id;
    bool isCore = false;
    std::string name;
    PawnType type{};
    Player player{};
    bool inactive = false;
    std::int32_t ancientPower = 0, range = 0, maxRange = 0, hitpoints = 0, maxHitpoints = 0, attack = 0, defense = 0,
                 selfHeal = 0;
    float lifesteal = 0, evasion = 0, accuracy = 0, critical = 0;
    Map<PawnType, float> typeBonus;
    Map<items::Category, std::string> equipment;    ///< the match item in each slot
    std::vector<MatchItem> items;
    Map<std::string, std::vector<std::string>> sockets;    ///< of an item: the gems in it
    std::vector<NakamaItem> gems;
    std::vector<StatusEffect> statusEffects;
    std::vector<SkillType> skills;
    std::vector<SkillState> skillStates;
    std::string heroId, nftId;
    std::int32_t level = 0;
    float exp = 0;
    heroes::HeroType heroType{};
    FIELDS(coordinates, id, isCore, name, (type, byName), player, inactive, ancientPower, range, maxRange, hitpoints,
           maxHitpoints, attack, defense, selfHeal, lifesteal, evasion, accuracy, (critical, as("crit")), typeBonus,
           (equipment, as("matchItemEquipment")), items, sockets, (gems, as("socketedGems")), statusEffects, skills,
           skillStates, heroId, nftId, level, exp, heroType)

    GameplayPawn WithCoordinates(BoardCoordinates value) const;
    void set(const items::AttributeNumbers& numbers);    ///< unhurt
};

ENUM(MatchActionType, std::int32_t, Attack = 0, Heal, Kills, CommanderAttack)
ENUM(MatchScoreModifierType, std::int32_t,
     Time = 0, Win, Lose, Draw, Surrender, AncientPowerSelf, AncientPowerOpponent, SurrenderOpponent, SurrenderSelf, Afk,
     Score)
ENUM(MatchScoreModifierRewardType, std::int32_t, Reward = 0, Score)

struct MatchAction {
    MatchActionType type{};
    std::int32_t score = 0;
    FIELDS(type, score)
};
struct MatchScoreModifier {
    float modifier = 0;
    MatchScoreModifierType type{};
    MatchScoreModifierRewardType rewardType{};
    FIELDS(modifier, type, rewardType)
};
struct MatchScore {
    std::vector<MatchAction> actions;
    std::vector<MatchScoreModifier> modifiers;
    FIELDS(actions, modifiers)
};

struct HeroXpChange {
    std::string heroId;
    std::int32_t xp = 0;
    bool used = false;
    FIELDS(heroId, xp, used)
};

}
