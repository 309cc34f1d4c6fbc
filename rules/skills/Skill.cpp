/*
 * Runs a skill from request to answer, and holds what the class skills share. Validate makes the
 * checks common to all and then asks the skill's own refuse; Exec lets the skill's use change the
 * match and fill in a Use, then books cooldown and stamina and reads the answer from the changed
 * state. Exec relies on Validate having passed just before. AimedSkill and StrikeSkill supply
 * refuse and use for skills with a single target, and Preview is where such a strike is worked
 * out.
 */
#include "rules/skills/Skill.h"

#include "rules/Combat.h"
#include "rules/HitBuilder.h"
#include "rules/Reach.h"
#include "rules/StatusEffects.h"

namespace tindlewick::rules {
using enum wire::ErrorCode;
using gameplay::AttackBuilder;

namespace {
// The turn in which a skill was used ends too, so a cooldown is stored one higher than it is told.
constexpr TickOn cooldownTicksOn = TickOn::PlayerTurnEnd;
}

// Works on a copy, so what is stored stays as it is. A cooldown of 2 is stored by Exec as 3 of 3,
// and told as 2 of 2 while its owner is on turn. After the first Tick the two numbers differ, and
// nothing more is taken off.
std::vector<wire::SkillState> toldSkills(const PawnState& pawn, Player onTurn) {
    auto skills = pawn.skillStates;
    for (auto& skill : skills)
        if (pawn.player() == onTurn && skill.cooldown > 0 && skill.cooldown == skill.maxCooldown)
            --skill.cooldown, --skill.maxCooldown;
    return skills;
}

wire::SkillState ISkill::CreateInitialState(const Rules& rules) const {
    int cooldown = rules.gameplay.skillConstants.GetInitialCooldown(_type);
    return {_type, cooldown, cooldown};
}

void ISkill::Tick(bool start, const MatchState& state, wire::SkillState& skill, const PawnState& owner) const {
    if (skill.cooldown > 0 && ShouldTick(cooldownTicksOn, start, state, owner)) --skill.cooldown;
}

// The executor is looked up and checked first, so refuse can count on an active pawn of the
// current player that isn't the commander.
std::optional<Error> ISkill::Validate(const Rules& rules, MatchState& state,
                                      const wire::ExecSkillRequest& request) const {
    auto* executor = state.pawn(request.executor);
    if (!executor) return Error{NoPawn, "Executor not found"};
    if (executor->isCommander()) return Error{NoPawn, "Can't attack with the king"};
    if (executor->player() != state.currentPlayer) return Error{NotYourPawn, "Not your pawn"};
    if (executor->inactive()) return Error{Generic, "Inactive pawn"};
    if (state.staminaPoints < rules.gameplay.skillConstants.GetSkillStaminaCost(_type))
        return Error{Generic, "Not enough stamina"};
    return refuse(state, *executor, request.target);
}

// The executor is dereferenced without a check, and stamina is taken without asking whether there
// is enough: Validate has seen to both.
wire::ExecSkillResponse ISkill::Exec(const Rules& rules, MatchState& state,
                                     const wire::ExecSkillRequest& request) const {
    auto& executor = *state.pawn(request.executor);
    wire::ExecSkillResponse response{.executer = request.executor, .target = request.target, .skill = _type};
    Use one{rules, state, executor, request.target, response};
    use(one);

    executor.acted = one.spent;
    int cooldown = rules.gameplay.skillConstants.GetCooldown(_type);
    // A cooldown of 2 becomes 3, since the end of this very turn takes one off. A skill without
    // cooldown stays at 0 and is ready again at once.
    const int stored = cooldown >= 1 ? cooldown + 1 : 0;
    for (auto& skill : executor.skillStates)
        if (skill.type == _type) skill = {_type, stored, stored};
    state.staminaPoints -= rules.gameplay.skillConstants.GetSkillStaminaCost(_type);

    response.skillStates.set(executor.id, toldSkills(executor, state.currentPlayer));
    response.statusEffects = effectsOf(one.shown);
    response.range = executor.range;
    response.inactive = executor.inactive();
    response.stamina = state.staminaPoints;
    return response;
}

void ISkill::applyEffects(const Rules& rules, PawnState& pawn) const {
    for (auto& [type, duration] : rules.gameplay.skillConstants.GetStatusEffects(_type))
        StatusEffectsService{rules}.Apply(type, duration, pawn);
}

float ISkill::factor(const Rules& rules, const std::string& key) const {
    auto* definition = rules.gameplay.skillConstants.definitions.find(_type);
    return definition ? valueOf(definition->floatMetadata, key) : 1;
}

// What is stolen is reckoned from the damage already made whole, not from the raw product, and a
// hit that deals nothing steals nothing.
wire::Hit ISkill::damage(const Rules& rules, const PawnState& executor, const PawnState& target, float factor) const {
    int dealt = items::wholeDown(factor * float(estimatedDamage(rules, executor, target).amount));
    int stolen = dealt > 0 ? items::wholeDown(executor.ref->lifesteal * float(dealt)) : 0;
    return damageHit(executor, target, {.amount = dealt, .lifeSteal = stolen});
}

// Reach is checked before the target itself. An obstacle belongs to no player, so it gets past the
// last check.
std::optional<Error> AimedSkill::refuse(MatchState& state, const PawnState& executor, BoardCoordinates square) const {
    if (!board::skillSpace(type()).IsValid(executor.coordinates, square))
        return Error{Generic, "Invalid target coordinates"};
    auto target = Target::From(square, state);
    if (!target.isValid()) return Error{NoPawn, "Invalid target"};
    if (target.isPawnOf(state.currentPlayer)) return Error{Generic, fmt::format("Can't {} own pawn", _verb)};
    return {};
}

std::optional<wire::Attack> StrikeSkill::Preview(const Rules& rules, MatchState& state, PawnState& attacker,
                                                 const Target& target) const {
    auto hits = HitService{rules}.HitAll(state, attacker, {&target, 1}, [&](auto& pawn, std::size_t) {
        return damage(rules, attacker, pawn, factor(rules, "damageModifier"));
    });
    return AttackBuilder::From(attacker.id).Hits(std::move(hits)).Build();
}

void StrikeSkill::use(Use& use) const {
    auto target = Target::From(use.square, use.state);
    use.response.attack = Preview(use.rules, use.state, use.executor, target);
    if (target.pawn) {
        // The effects come after the hit has been worked out, so they don't change its damage. An
        // obstacle has no pawn to bear them, and a commander is spared.
        if (_hasEffects && !target.pawn->isCommander()) applyEffects(use.rules, *target.pawn);
        use.shown.push_back(target.pawn);
    }
    use.shown.push_back(&use.executor);
}

std::vector<wire::SkillState> SkillsService::CreateInitialStates(std::span<const SkillType> skills) const {
    std::vector<wire::SkillState> states;
    for (auto type : skills)
        if (auto* skill = find(type)) states.push_back(skill->CreateInitialState(rules));
    return states;
}

}
