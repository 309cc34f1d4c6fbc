#pragma once

#include "protocol/MatchRecords.h"

// What a match tells its clients, one record for each ResponseCode.
namespace tindlewick::wire {

using StatusEffects = Map<Guid, std::vector<StatusEffect>>;    ///< all that each pawn now has
using SkillStates = Map<Guid, std::vector<SkillState>>;
using PickingSlots = Map<Player, std::vector<PickingSlot>>;

// ---- answers to actions ------------------------------------------------------------------------------------------
struct AttackResponse {
    Attack attack;
    StatusEffects statusEffects;
    bool inactive = false;       ///< the attacker is done for this turn
    std::int32_t stamina = 0;    ///< left to the player
    FIELDS(attack, (statusEffects, as("effects")), inactive, stamina)
};
struct AttackPreviewResponse {
    Attack attack;    ///< estimated; nothing happened
    FIELDS(attack)
};
struct ExecSkillResponse {
    Guid executer;
    BoardCoordinates target;
    SkillType skill{};
    Map<Guid, BoardCoordinates> destinations;    ///< of the pawns that it moved
    std::optional<Attack> attack;                ///< none when it hit nothing
    StatusEffects statusEffects;
    SkillStates skillStates;
    bool inactive = false;
    std::int32_t range = 0, stamina = 0;
    FIELDS(executer, target, skill, destinations, attack, statusEffects, skillStates, inactive, range, stamina)
};
struct MovePawnResponse {
    Guid mover;
    BoardCoordinates from;
    std::vector<BoardCoordinates> steps;
    StatusEffects statusEffects;
    std::int32_t range = 0, stamina = 0;
    FIELDS((mover, as("pawn")), from, steps, (statusEffects, as("effects")), range, stamina)
};
struct GhostPlacedResponse {
    GameplayPawn ghost;
    FIELDS(ghost)
};
struct MultiGhostPlacedResponse {
    std::vector<GameplayPawn> ghosts;
    FIELDS(ghosts)
};
struct GhostRemovedResponse {
    GameplayPawn ghost;
    FIELDS(ghost)
};
struct SummonResponse {
    std::vector<GameplayPawn> pawns;
    FIELDS(pawns)
};
struct PickingResponse {
    PickingSlots slots;
    FIELDS(slots)
};
struct TimerUpdateResponse {
    std::int32_t tick = 0, timer = 0;    ///< seconds gone, seconds left
    Player player{};
    FIELDS(tick, timer, player)
};
struct MatchInfoResponse {
    bool surrenderResultsInPlayCooldown = false;
    FIELDS(surrenderResultsInPlayCooldown)
};

// ---- the turn change ---------------------------------------------------------------------------------------------
struct PointCapture {
    Guid pawn;
    BoardCoordinates coordinates;
    Player capturedBy{};
    FIELDS(pawn, coordinates, capturedBy)
};
struct Healing {
    Guid target;
    std::int32_t hitpoints = 0, heal = 0;
    bool critical = false;
    FIELDS((target, as("pawn")), hitpoints, heal, critical)

    /// What one hit healed through effects of one kind of source.
    static std::optional<Healing> From(const Hit& hit, HitEffectSourceType sourceType);
    /// What an attacker drew from its life steal.
    static std::optional<Healing> Lifesteal(const Hit& hit);
};

struct SelfHealPayload {
    std::vector<Healing> healings;
    FIELDS(healings)
};
struct PassiveHitPayload {
    std::vector<Hit> hits;
    FIELDS(hits)
};
struct PointCapturePayload {
    std::vector<PointCapture> captures;
    FIELDS(captures)
};
struct CommanderHitPayload {
    Guid target;
    std::int32_t damage = 0, hitpoints = 0;
    std::vector<BoardCoordinates> capturePoints;    ///< that caused it
    FIELDS(target, damage, hitpoints, capturePoints)
};

/// Travels with its payload as JSON text. Whoever receives one reads it once, into data.
struct TurnChangeAction {
    using Data =
        std::variant<std::monostate, SelfHealPayload, PointCapturePayload, PassiveHitPayload, CommanderHitPayload>;

    bool start = false;    ///< belongs to the new turn's start, else to the old one's end
    TurnChangeActionType type{};
    std::string payload;
    Data data;    ///< empty for a type without a payload, and before it was read
    FIELDS(start, type, payload)

    static TurnChangeAction From(bool start, Data data);
    void ReadPayload();    ///< throws when the text isn't what the type says
};

struct TurnChangedResponse {
    Player player{};    ///< whose turn begins
    MatchPhase phase{};
    std::int32_t time = 0, stamina = 0, summonings = 0;
    StatusEffects statusEffects;
    SkillStates skillStates;
    std::vector<TurnChangeAction> actions;
    FIELDS(player, (phase, as("mode")), time, stamina, summonings, (statusEffects, as("effects")),
           (skillStates, as("skills")), actions)
};

// ---- a whole match -----------------------------------------------------------------------------------------------
struct MatchStartResponse {
    board::Layout layout;
    Player player{}, activePlayer{};    ///< the side of this client, and whose turn it is
    std::optional<MatchCommander> commanderA, commanderB;
    std::vector<GameplayPawn> armoryA, armoryB;
    PickingSlots pickingSlots;
    std::vector<GameplayPawn> pawns;
    SkillStates skills;
    std::int32_t turnTime = 0, stamina = 0, summonings = 0;
    MatchPhase phase{};
    std::string playerAName, playerBName;
    GameMode mode{};
    FIELDS(layout, player, activePlayer, commanderA, commanderB, armoryA, armoryB, pickingSlots, pawns, skills,
           turnTime, stamina, summonings, phase, playerAName, playerBName, (mode, byName))
};
struct MatchResumeResponse {
    std::string matchId, opponentId;
    board::Layout layout;
    Player player{}, activePlayer{};
    std::optional<MatchCommander> commanderA, commanderB;
    PickingSlots pickingSlots;
    std::vector<GameplayPawn> armoryA, armoryB, ghostsA, ghostsB, pawns;
    StatusEffects statusEffects;
    SkillStates skillStates;
    MatchPhase phase{};
    std::int32_t timer = 0, tick = 0, turnTime = 0, stamina = 0, summonings = 0;
    std::string playerAName, playerBName;
    GameMode mode{};
    FIELDS(matchId, opponentId, layout, player, activePlayer, commanderA, commanderB, pickingSlots, armoryA, armoryB,
           ghostsA, ghostsB, pawns, statusEffects, skillStates, phase, timer, tick, turnTime, stamina, summonings,
           playerAName, playerBName, (mode, byName))
};

// ---- results -----------------------------------------------------------------------------------------------------
struct PlayerMatchResult {
    std::string tokenIncrease;    ///< a whole number; below 0 while it isn't known
    std::int32_t rankingChange = 0, currentRankPosition = 0, starChange = 0;
    Player player{};
    std::int32_t seasonPassXP = 0;
    std::optional<ReceivedReward> lootDrop;
    Map<BoosterType, Booster> boosters;
    std::vector<HeroXpChange> heroXPChange;
    FIELDS(tokenIncrease, rankingChange, currentRankPosition, starChange, player, (seasonPassXP, as("seasonPassXp")),
           lootDrop, boosters, (heroXPChange, as("heroXpChange")))
};

/// It may come twice: first with the outcome, later with the rewards.
struct MatchResultResponse {
    std::string matchId;
    std::vector<PlayerMatchResult> playerResults;
    MatchResultReason reason{};
    Player winningPlayer{};    ///< neither side on a draw
    std::int32_t playerAScoreFinal = 0;
    float rewardMultiplierA = 0;
    MatchScore matchScorePlayerA;
    std::int32_t playerBScoreFinal = 0;
    float rewardMultiplierB = 0;
    MatchScore matchScorePlayerB;
    FIELDS(matchId, playerResults, reason, winningPlayer, playerAScoreFinal, rewardMultiplierA,
           (matchScorePlayerA, as("scorePlayerA")), playerBScoreFinal, rewardMultiplierB,
           (matchScorePlayerB, as("scorePlayerB")))

    bool hasPlayerResults() const;
    MatchResultType GetMatchResultType(Player playingPlayer, Player opponent) const;
};

struct TutorialMatchResultResponse {
    std::optional<ReceivedReward> lootDrop;
    BigInteger tokenIncrease;
    std::int32_t starChange = 0, seasonPassXP = 0;
    FIELDS(lootDrop, (tokenIncrease, as("tokens")), (starChange, as("stars")), (seasonPassXP, as("seasonPassXp")))
};

}
