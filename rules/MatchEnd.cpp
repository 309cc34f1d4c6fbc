/*
 * Keeps count of what happens in a running match and turns it into a verdict and a scored result.
 * `follow` reads the answers of the rules, credits scoring actions to the side that earned them
 * and updates the counters when a turn changes. `judge` changes nothing: it weighs those counters
 * and the board, so it sees a quiet or idle turn only after `follow` has taken in the turn change.
 * The second `Create` makes points and a reward multiplier from the recorded actions and the time.
 */
#include "rules/MatchEnd.h"

namespace tindlewick::rules {
namespace {
using wire::HitType, wire::MatchActionType, wire::MatchResultReason, wire::MatchScoreModifierType;

constexpr int turnsWithoutFight = 40, idleTurnsAllowed = 3;
constexpr float secondsAwayAllowed = 120, secondsToJoin = 60;

bool hurts(const wire::Hit& hit) {
    return std::ranges::any_of(hit.effects, [](auto& effect) {
        return effect.type == wire::HitEffectType::Damage && effect.targetType == TargetType::Pawn && effect.value > 0;
    });
}
bool hurts(const std::vector<wire::Hit>& hits) {
    return std::ranges::any_of(hits, [](auto& hit) { return hurts(hit); });
}

}

void MatchCourse::score(const wire::GetGameplayConfigurationResponse& gameplay, const wire::Attack& attack,
                        const WhoIs& whoIs) {
    auto* attacker = whoIs(attack.attacker);
    if (!attacker) return;
    auto& actions = of(attacker->player).actions;
    auto& scoring = gameplay.scoringConstants;
    for (auto& hit : attack.hits) {
        auto* target = whoIs(hit.target);
        // The lookup that `follow` passes in finds pawns only, so a hit on an obstacle earns
        // nothing.
        if (!target || hit.type == HitType::Miss) continue;
        if (target->player == attacker->player && hit.type != HitType::Heal) continue;    // who stood in the way
        bool isCommander = target->type == PawnType::Commander;
        // A killed pawn earns two entries, this one and the attack below: at 10 points per kill, a
        // power of 3 gives 30 plus `scorePerAction`.
        if (hit.type == HitType::Kill && !isCommander)
            actions.push_back({MatchActionType::Kills, scoring.kills.scorePerApKill * target->ancientPower});
        actions.push_back({hit.type == HitType::Heal ? MatchActionType::Heal : MatchActionType::Attack,
                           isCommander ? scoring.attacks.scorePerCommanderAttack : scoring.attacks.scorePerAction});
    }
}

// The damage tells by how many points the side was ahead.
void MatchCourse::score(const wire::GetGameplayConfigurationResponse& gameplay, const wire::CommanderHitPayload& hit,
                        const WhoIs& whoIs) {
    auto* commander = whoIs(hit.target);
    if (!commander) return;
    for (auto& [lead, damage] : gameplay.capturePointDamage)
        if (damage == hit.damage) {
            // With 30 for a commander attack, a lead of 2 earns 30 / 3 * 2 = 20, credited to the
            // commander's opponent. Damage that isn't in the table earns nothing.
            float score = float(gameplay.scoringConstants.attacks.scorePerCommanderAttack) / 3 * float(lead);
            of(wire::Opponent(commander->player))
                .actions.push_back({MatchActionType::CommanderAttack, items::wholeDown(score)});
            return;
        }
}

void MatchCourse::follow(const Rules& rules, const MatchState& state, Player player, const FuncResult& result,
                         bool byRequest) {
    auto& side = of(player);
    // Stays set across calls until the turn changes, so one request is enough to keep the turn
    // from being idle.
    side.acted |= byRequest;
    // `MatchState::pawn` searches the board only. Without the look among the fallen, a killing
    // blow would find no target and score nothing.
    auto whoIs = [&](const Guid& id) -> const wire::GameplayPawn* {
        if (auto* pawn = state.pawn(id)) return &*pawn->ref;
        auto fallen = std::ranges::find_if(state.fallen, [&](auto& pawn) { return pawn->id == id; });
        return fallen == state.fallen.end() ? nullptr : &*(*fallen)->ref;
    };
    for (auto& response : result.responses) {
        if (auto* attack = std::get_if<wire::AttackResponse>(&response.data)) {
            fought |= hurts(attack->attack.hits);
            score(rules.gameplay, attack->attack, whoIs);
        }
        if (auto* skill = std::get_if<wire::ExecSkillResponse>(&response.data); skill && skill->attack) {
            fought |= hurts(skill->attack->hits);
            score(rules.gameplay, *skill->attack, whoIs);
        }

        auto* turn = std::get_if<wire::TurnChangedResponse>(&response.data);
        if (!turn) continue;
        for (auto& action : turn->actions) {
            if (auto* hits = std::get_if<wire::PassiveHitPayload>(&action.data)) fought |= hurts(hits->hits);
            if (auto* hit = std::get_if<wire::CommanderHitPayload>(&action.data)) {
                fought = true;
                score(rules.gameplay, *hit, whoIs);
            }
        }
        bool plays = !turn->actions.empty();    // a turn of picks or placings has none
        // `fought` gathers hits from all calls since the last turn change. With 39 quiet turns
        // behind it, a played turn without damage makes 40, and `judge` ends the match; damage, or
        // a turn without actions, sets the count back to 0.
        quietTurns = plays && !fought ? quietTurns + 1 : 0;
        side.idleTurns = plays && !side.acted ? side.idleTurns + 1 : 0;
        side.acted = fought = false;
    }
}

std::optional<MatchEnd> judge(const MatchState& state, const MatchCourse& course) {
    // The order of the checks decides when several apply: surrender, then losses on the board,
    // then absence and idleness, and last the quiet turns.
    if (course.surrendered != Player::None)
        return MatchEnd{wire::Opponent(course.surrendered), MatchResultReason::Surrender};

    auto lost = [&](Player side) -> std::optional<MatchResultReason> {
        if (state.phase != MatchPhase::Playing) return {};
        auto isOf = [&](auto& pawn) { return pawn->player() == side; };
        auto isKnight = [&](auto& pawn) { return isOf(pawn) && !pawn->isCommander(); };
        if (std::ranges::any_of(state.fallen, [&](auto& pawn) { return isOf(pawn) && pawn->isCommander(); }))
            return MatchResultReason::KingSlayed;
        // Having no pawns left is a loss only if one has fallen, so a side that never had any
        // doesn't lose here. `isKnight` takes in every type but the commander.
        if (std::ranges::any_of(state.fallen, isKnight) && std::ranges::none_of(state.pawns, isKnight))
            return MatchResultReason::LastKnightKilled;
        return {};
    };
    auto a = lost(Player::A), b = lost(Player::B);
    // Both lost at once: a draw, with the reason that has the lower enum value.
    if (a && b) return MatchEnd{Player::None, std::min(*a, *b)};
    if (a) return MatchEnd{Player::B, *a};
    if (b) return MatchEnd{Player::A, *b};

    for (auto side : {Player::A, Player::B}) {
        bool hasJoined = course.of(side).hasJoined;
        // Reaching the limit is enough: 60 seconds for a side that never joined, 120 for one that
        // did.
        if (course.of(side).secondsAway >= (hasJoined ? secondsAwayAllowed : secondsToJoin))
            return MatchEnd{wire::Opponent(side),
                            hasJoined ? MatchResultReason::Disconnect : MatchResultReason::UserNotJoined};
        if (course.of(side).idleTurns >= idleTurnsAllowed)
            return MatchEnd{wire::Opponent(side), MatchResultReason::IdleTurns};
    }
    if (course.quietTurns >= turnsWithoutFight) return MatchEnd{Player::None, MatchResultReason::TurnsWithoutFight};
    return {};
}

wire::MatchResultResponse MatchResultService::Create(Player winner, MatchResultReason reason) {
    return {
        .playerResults = {{.tokenIncrease = "-1", .player = Player::A}, {.tokenIncrease = "-1", .player = Player::B}},
        .reason = reason,
        .winningPlayer = winner};
}

wire::MatchResultResponse MatchResultService::Create(const Rules& rules, const MatchCourse& course, MatchEnd end) {
    auto& scoring = rules.gameplay.scoringConstants;
    // Where `value` lies between the bounds, kept within 0 and 1: from 100 to 500, a value of 200
    // gives 0.25. Equal bounds give 0, which avoids dividing by zero.
    auto share = [](float from, float to, float value) {
        return from == to ? 0 : std::clamp((value - from) / (to - from), 0.f, 1.f);
    };
    // Who still stood there when the other left gets at least a part of what the match could have brought.
    using enum MatchResultReason;
    const bool wasLeft = end.reason == Surrender || end.reason == Disconnect || end.reason == UserNotJoined
                         || end.reason == IdleTurns || end.reason == NoFormationSelected;
    auto score = [&](Player side, wire::MatchScore& score, std::int32_t& points, float& multiplier) {
        score.actions = course.of(side).actions;
        for (auto& action : score.actions) {
            // The cap applies to each attack entry by itself. Kills and commander attacks count in
            // full; heals stay listed but add no points.
            if (action.type == MatchActionType::Attack)
                points += std::min(action.score, scoring.attacks.maxScoreForActions);
            else if (action.type != MatchActionType::Heal) points += action.score;
        }
        using enum wire::MatchScoreModifierRewardType;
        auto counted = float(points);
        auto seconds = course.seconds;
        if (wasLeft && end.winner == side) {
            // Raises only what the score modifier is worked out from: 10 points, a minimum of 50
            // and a bonus of 20 count as 70, while `points` stays 10.
            counted = float(std::max(points, scoring.overall.surrenderMinScore) + scoring.overall.surrenderScoreBonus);
            seconds += float(scoring.time.surrenderTimeBonus);
        }
        score.modifiers = {{share(float(scoring.overall.minScore), float(scoring.overall.scoreForFullRewards), counted),
                            MatchScoreModifierType::Score, Reward},
                           {share(float(scoring.time.minPlayTime), float(scoring.time.maxPlayTime), seconds),
                            MatchScoreModifierType::Time, Reward}};
        multiplier = 1;
        for (auto& modifier : score.modifiers) multiplier *= modifier.modifier;
        // Added after the product is taken, so it is listed without changing `multiplier`: shares
        // of 0.5 and 0.8 give 0.4, for the winner too.
        if (end.winner == side)
            score.modifiers.push_back({scoring.gameResult.winModifier, MatchScoreModifierType::Win, Score});
    };

    auto result = Create(end.winner, end.reason);
    score(Player::A, result.matchScorePlayerA, result.playerAScoreFinal, result.rewardMultiplierA);
    score(Player::B, result.matchScorePlayerB, result.playerBScoreFinal, result.rewardMultiplierB);
    return result;
}

}
