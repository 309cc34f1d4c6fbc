/*
 * Carries out three skills of the knight: one that moves him and then strikes, one that hits
 * several squares at once, and one that he lays on himself. Each works on the Use that
 * ISkill::Exec hands over: it changes the executor and the match through it, and leaves there the
 * attack or the destination and the pawns whose effects are told. Exec then takes the stamina and
 * starts the cooldown.
 */
#include "rules/skills/ClassSkills.h"

#include "rules/HitBuilder.h"
#include "rules/Reach.h"

namespace tindlewick::rules {

void ChargeSkill::use(Use& use) const {
    auto target = Target::From(use.square, use.state);
    // The move comes before the strike: StrikeSkill::use reads the same executor and so finds him
    // on the square where he lands.
    use.executor.coordinates = board::chargeSpace.GetDestination(use.executor.coordinates, target.coordinates);
    use.response.destinations.set(use.executor.id, use.executor.coordinates);
    StrikeSkill::use(use);
}

namespace {
std::vector<Target> swept(MatchState& state, BoardCoordinates origin, BoardCoordinates square) {
    std::vector<Target> targets;
    for (auto c : board::skillSpace(SkillType::MightySlash).GetTargetCoordinates(origin, square))
        if (auto target = Target::From(c, state); target.isValid()) targets.push_back(target);
    return targets;
}
}

std::optional<wire::Attack> MightySlashSkill::Preview(const Rules& rules, MatchState& state, PawnState& attacker,
                                                      const Target& aimed) const {
    auto targets = swept(state, attacker.coordinates, aimed.coordinates);
    auto hits = HitService{rules}.HitAll(state, attacker, targets, [&](auto& pawn, std::size_t) {
        // Only the pawn on the square aimed at takes the primary factor; others that are swept
        // take the secondary one.
        bool main = pawn.coordinates == aimed.coordinates;
        return damage(rules, attacker, pawn, factor(rules, main ? "damageModifierPrimary" : "damageModifierSecondary"));
    });
    return gameplay::AttackBuilder::From(attacker.id).Hits(std::move(hits)).Build();
}

void MightySlashSkill::use(Use& use) const {
    for (auto& target : swept(use.state, use.executor.coordinates, use.square))
        if (target.pawn) use.shown.push_back(target.pawn);
    use.shown.push_back(&use.executor);
    use.response.attack = Preview(use.rules, use.state, use.executor, Target::From(use.square, use.state));
}

std::optional<Error> ProtectingShieldSkill::refuse(MatchState&, const PawnState& knight,
                                                   BoardCoordinates square) const {
    if (square != knight.coordinates) return Error{wire::ErrorCode::Generic, "Invalid target coordinates"};
    return {};
}

void ProtectingShieldSkill::use(Use& use) const {
    applyEffects(use.rules, use.executor);
    use.response.destinations.set(use.executor.id, use.executor.coordinates);
    use.shown = {&use.executor};
}

}
