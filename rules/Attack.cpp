/*
 * Carries out a pawn's ordinary attack or a Cleric's heal, and works out the same blow for a
 * preview. Attack checks the request, the attacker, the target, the range and the stamina before
 * anything is spent; then resolve turns the targets into hits, and the answer is built from the
 * state after them. PreviewAttack goes through the same targetsOf and resolve with estimated
 * damage, or hands over to a skill.
 */
#include "rules/Combat.h"
#include "rules/Functions.h"
#include "rules/HitBuilder.h"
#include "rules/Reach.h"
#include "rules/skills/Skill.h"

namespace tindlewick::rules {
using enum wire::ErrorCode;
using gameplay::AttackBuilder;

namespace {
// A mage's blow goes on through everything up to its target.
std::vector<Target> targetsOf(MatchState& state, const PawnState& attacker, const Target& main) {
    if (attacker.type() == PawnType::Mage) return lineTo(state, attacker.coordinates, main.coordinates);
    return {main};
}

bool isHeal(const PawnState& attacker, std::span<const Target> targets) {
    // The first target decides for all; a Cleric has only one. isPawnOf comes before the commander
    // test, so that there is a pawn to read.
    return attacker.type() == PawnType::Cleric && !targets.empty() && targets[0].isPawnOf(attacker.player())
           && !targets[0].pawn->isCommander();
}

wire::Hit overridden(const Rules::HitOverride& hit, const PawnState& attacker, const PawnState& target) {
    auto made = damageHit(attacker, target, {.amount = hit.damage, .critical = hit.critical});
    made.type = hit.type;
    // Plain subtraction: 30 hitpoints and 12 damage leave 18.
    made.effects[0].hitpoints = target.hitpoints - hit.damage;
    return made;
}

std::vector<wire::Hit> resolve(const Rules& rules, MatchState& state, PawnState& attacker, const Target& main,
                               std::span<const Target> targets, bool estimate) {
    bool heals = isHeal(attacker, targets);
    return HitService{rules}.HitAll(state, attacker, targets, [&](auto& pawn, std::size_t) {
        // A heal goes before the override, and the override before both rolled and estimated
        // damage, so a set hitOverride fixes every blow that is no heal.
        if (heals) return healHit(attacker, pawn, rolledHeal(rules, attacker));
        if (rules.hitOverride) return overridden(*rules.hitOverride, attacker, pawn);
        // Measured from the main target, not from the attacker: the target itself has 0, the pawns
        // before it on a Mage's line have more.
        int distance = pawn.coordinates.Distance(main.coordinates);
        return damageHit(attacker, pawn,
                         estimate ? estimatedDamage(rules, attacker, pawn, distance)
                                  : rolledDamage(rules, attacker, pawn, distance));
    });
}
}

FuncResult Attack(const Rules& rules, MatchState& state, const wire::MatchRequest& message) {
    auto* request = std::get_if<wire::AttackRequest>(&message);
    if (!request) return Err(Generic, "Invalid payload");
    auto* attacker = state.pawn(request->attacker);
    if (!attacker) return Err(NoPawn, "Attacker not found");
    if (attacker->isCommander()) return Err(NoPawn, "Commander can't attack");
    if (attacker->player() != state.currentPlayer) return Err(NotYourPawn, "Not your pawn");
    if (attacker->inactive()) return Err(Generic, "Inactive pawn");

    Target main;
    if (request->type == TargetType::Pawn)
        if (auto* pawn = state.pawn(request->target)) main = Target(*pawn);
    if (request->type == TargetType::Obstacle)
        if (auto* obstacle = state.obstacle(request->target)) main = Target(*obstacle);
    // Still invalid if the id is unknown or the type is neither of the two.
    if (!main.isValid()) return Err(NoPawn, "Target not found");
    if (!board::attackSpace(attacker->type()).IsValid(attacker->coordinates, main.coordinates))
        return Err(NotEnoughRange, "Opponent pawn not in attack range");

    auto targets = targetsOf(state, *attacker, main);
    if (targets.empty()) return Err(NoPawn, "No targets found");
    auto& costs = rules.gameplay.staminaConstants;
    // A Cleric aiming at a pawn of its own side pays healCost; aiming at an enemy or an obstacle
    // it pays attackCost.
    int cost = isHeal(*attacker, targets) ? costs.healCost : costs.attackCost;
    if (state.staminaPoints < cost) return Err(Generic, "Not enough stamina");
    // Past these two checks, a target on the attacker's own side can only be a heal, the same case
    // that isHeal finds.
    if (main.isPawnOf(attacker->player())) {
        if (attacker->type() != PawnType::Cleric) return Err(NotYourPawn, "Can't attack your own pawn");
        if (main.pawn->isCommander()) return Err(NotYourPawn, "Can't heal your king");
    }

    // The state changes from here on, so no refusal may follow. The attacker and the targets are
    // still read below and must outlive the hits.
    auto hits = resolve(rules, state, *attacker, main, targets, false);
    attacker->acted = true;
    state.staminaPoints -= cost;
    std::vector<const PawnState*> shown;
    for (auto& target : targets)
        if (target.pawn) shown.push_back(target.pawn);
    shown.push_back(attacker);
    return Ok(AttackBuilder::From(attacker->id)
                  .Hits(std::move(hits))
                  .Build(state.staminaPoints, attacker->inactive(), effectsOf(shown)));
}

// Takes an ExecSkillRequest, where SkillType::None stands for the ordinary attack. An invalid
// target or an unknown skill is no error: the answer then holds an attack with nothing set but the
// attacker's id.
FuncResult PreviewAttack(const Rules& rules, MatchState& state, const wire::MatchRequest& message) {
    auto* request = std::get_if<wire::ExecSkillRequest>(&message);
    if (!request) return Err(Generic, "Invalid payload");
    auto* attacker = state.pawn(request->executor);
    if (!attacker) return Err(Generic, "Invalid attacker");

    std::optional<wire::Attack> attack;
    if (auto target = Target::From(request->target, state); target.isValid()) {
        if (request->skill == SkillType::None) {
            auto hits = resolve(rules, state, *attacker, target, targetsOf(state, *attacker, target), true);
            attack = AttackBuilder::From(attacker->id).Hits(std::move(hits)).Build();
        } else if (auto* skill = SkillsService::find(request->skill))
            attack = skill->Preview(rules, state, *attacker, target);
    }
    return Ok(wire::AttackPreviewResponse{attack.value_or(wire::Attack{.attacker = attacker->id})});
}

}
