/*
 * Gives the rules tests a small match with round numbers. A test arranges `state`, and begin()
 * hands it to `match`; from then on requests go through ask or refused, and pawn, hitpoints and
 * effects read what the match holds. Later changes to `state` do not reach the match until begin()
 * is called again.
 */
#pragma once

#include "rules/RulesMatch.h"

#include <gmock/gmock.h>

// A board of 13 x 13 with two commanders, to which a test adds what it needs. Every blow of the classes does
// 10 * 50 / 25 + 5 = 25 to every other, and nothing is left to chance.
namespace tindlewick::rules {

struct MatchTest : testing::Test {
    // Tests change these values after `match` has been built and expect it to follow, so the match
    // has to read this object and not a copy.
    wire::GetGameplayConfigurationResponse gameplay{
        .timePerTurn = 60,
        .damageConstants = {.base = 5,
                            .multiplier = 10,
                            .crit = 2,
                            .random = {1, 1},
                            .mageDistanceModifier = {{0, 1.f}, {1, 0.6f}, {2, 0.2f}}},
        .healConstants = {.base = 12, .multiplier = 0, .crit = 2, .random = {1, 1}},
        .maxPawnsInFormation = 8,
        .scoringConstants = {.gameResult = {.winModifier = 1.5f},
                             .time = {.minPlayTime = 0, .maxPlayTime = 100},
                             .attacks = {.scorePerAction = 10, .maxScoreForActions = 30, .scorePerCommanderAttack = 20},
                             .kills = {.scorePerApKill = 2},
                             .overall = {.minScore = 10, .scoreForFullRewards = 110}},
        .staminaConstants = {.pointsPerTurn = 12, .bonusPoints = 3, .moveCost = 1, .attackCost = 3, .healCost = 2},
        .explosions = {.explosionDamagePercent = 0.3f},
        .capturePointDamage = {{1, 10}, {2, 25}, {3, 45}}};
    Random random;
    // Must stay below gameplay and random, because members are initialised in the order of their
    // declaration.
    Match match{gameplay, random};
    MatchState state{.layout = board::Layout::Empty(),
                     .currentPlayer = Player::A,
                     .phase = MatchPhase::Playing,
                     .staminaPoints = 12};
    // Counted up before use, so the first id is 1. As a single byte it lasts for 255 ids in one
    // test and then repeats.
    std::uint8_t ids = 0;

    MatchTest() {
        for (auto side : {Player::A, Player::B}) {
            // The armory is set to an empty list, which is not the same as leaving it unset.
            state.players.set(side, {.armory = std::vector<wire::GameplayPawn>{}, .turns = 1});
            commander(side);
        }
    }

    Guid id() { return Guid{{++ids}}; }
    Guid commander(Player side) {
        return add({.coordinates = {side == Player::A ? 0 : 14, 6}, .type = PawnType::Commander, .player = side});
    }
    // A zero counts as "not given" and is replaced, so a pawn cannot be added with 0 hitpoints or
    // 0 attack. The maximum is filled in before the current value that falls back on it: hitpoints
    // 20 stay 20, none become the full 100.
    Guid add(wire::GameplayPawn pawn) {
        pawn.id = id();
        if (!pawn.maxHitpoints) pawn.maxHitpoints = 100;
        if (!pawn.hitpoints) pawn.hitpoints = pawn.maxHitpoints;
        if (!pawn.attack) pawn.attack = 50;
        if (!pawn.defense) pawn.defense = 25;
        if (!pawn.maxRange) pawn.maxRange = 4;
        if (!pawn.range) pawn.range = pawn.maxRange;
        // Overrides whatever the caller gave, so every kill is worth the same.
        pawn.ancientPower = 7;
        state.pawns.emplace_back(PawnState::From(pawn));
        // One state for each skill in the same order, so that tests can find a skill's cooldown by
        // its index.
        for (auto skill : pawn.skills) (*state.pawns.back()).skillStates.push_back({skill});
        return pawn.id;
    }
    Guid add(PawnType type, Player player, BoardCoordinates square) {
        return add({.coordinates = square, .type = type, .player = player});
    }
    Guid obstacle(BoardCoordinates square, board::ObstacleBehaviours behaviours) {
        state.obstacles.push_back({id(), square, behaviours});
        return state.obstacles.back().id;
    }
    static board::ObstacleBehaviours crate(int hitpoints) { return {.destructible = {{hitpoints, hitpoints}}}; }
    static board::ObstacleBehaviours barrel(board::ObstacleExplosiveType type) {
        return {.destructible = {{1, 1}}, .explosive = {{type}}};
    }
    // Writes the effect straight into the pawn, past the rules on which effects exclude each
    // other, so a test can start from whatever mixture it needs. The pawn must already be in
    // `state`.
    void give(const Guid& pawn, StatusEffectType type, int duration = 2, bool canMove = true, bool canAct = true) {
        state.pawn(pawn)->statusEffects.push_back({id(), type, duration, duration, canMove, canAct});
    }
    wire::SkillDefinition& skill(SkillType type) { return gameplay.skillConstants.definitions.slot(type); }

    // A second call starts over from `state` and drops what was played since.
    void begin() { match.Init(state); }
    // Starts the match if need be and returns the first response, leaving out those after it. A
    // refusal or a response of another type throws, so a test may call this without checking
    // anything.
    template <class R> R ask(wire::RequestCode code, wire::MatchRequest message = {}) {
        if (!match.isRunning()) begin();
        auto result = match.Handle(code, message);
        if (!result.isOk()) throw std::runtime_error(result.error->message);
        return std::get<R>(result.responses.at(0).data);
    }
    /// The refusal, or "ok". It changes nothing.
    std::string refused(wire::RequestCode code, wire::MatchRequest message = {}) {
        if (!match.isRunning()) begin();
        // Taken after begin(), or the start itself would count as a change.
        auto before = match.save();
        auto result = match.Handle(code, message);
        if (result.isOk()) return "ok";
        EXPECT_EQ(match.save(), before) << result.error->message;
        return fmt::format("{} {}", int(result.error->code), result.error->message);
    }
    wire::AttackResponse attack(Guid attacker, Guid target, TargetType type = TargetType::Pawn) {
        return ask<wire::AttackResponse>(wire::RequestCode::AttackPawn, wire::AttackRequest{attacker, target, type});
    }
    wire::ExecSkillResponse use(Guid executor, SkillType skill, BoardCoordinates target) {
        // The request wants the target before the skill, the other way round from this helper.
        return ask<wire::ExecSkillResponse>(wire::RequestCode::ExecSkill,
                                            wire::ExecSkillRequest{executor, target, skill});
    }
    wire::TurnChangedResponse endTurn() { return ask<wire::TurnChangedResponse>(wire::RequestCode::EndTurn); }
    const PawnState* pawn(const Guid& id) { return match.state().pawn(id); }
    // A pawn that has fallen counts as 0, whereas effects() needs one that still stands.
    int hitpoints(const Guid& id) { return pawn(id) ? pawn(id)->hitpoints : 0; }
    std::vector<StatusEffectType> effects(const Guid& id) {
        std::vector<StatusEffectType> types;
        for (auto& effect : pawn(id)->statusEffects) types.push_back(effect.type);
        return types;
    }
};

}
