/*
 * Shoots along a line and hits what stands on it, with a damage factor for each place. GetTargets
 * decides who is on the line, and refuse, Preview and use all ask it, so that what is allowed,
 * foretold and done agree. use stores what Preview returns as the attack of the response.
 */
#include "rules/skills/ClassSkills.h"

#include "rules/Combat.h"
#include "rules/HitBuilder.h"

namespace tindlewick::rules {

std::vector<Target> ShootThroughSkill::GetTargets(MatchState& state, const PawnState& executor, const Target& target) {
    auto way = executor.coordinates.DirectionTo(target.coordinates);
    if (way == board::Direction::None) return {};    // a preview may aim anywhere
    auto found = lineTo(state, executor.coordinates, target.coordinates);
    // Commanders are dropped before places are counted, so they use up no damage factor. Targets
    // without a pawn stay.
    std::erase_if(found, [](auto& one) { return one.pawn && one.pawn->isCommander(); });
    return found;
}

std::optional<Error> ShootThroughSkill::refuse(MatchState& state, const PawnState& archer,
                                               BoardCoordinates square) const {
    if (auto error = AimedSkill::refuse(state, archer, square)) return error;
    // A line that holds nobody but commanders ends up empty and is refused too.
    if (GetTargets(state, archer, Target::From(square, state)).empty())
        return Error{wire::ErrorCode::NoPawn, "No targets found"};
    return {};
}

std::optional<wire::Attack> ShootThroughSkill::Preview(const Rules& rules, MatchState& state, PawnState& attacker,
                                                       const Target& target) const {
    auto hits = HitService{rules}.HitAll(
        state, attacker, GetTargets(state, attacker, target), [&](auto& pawn, std::size_t place) {
            // Places count from 0 and the factors from 1: the first target reads damageModifier1.
            return damage(rules, attacker, pawn, factor(rules, fmt::format("damageModifier{}", place + 1)));
        });
    return gameplay::AttackBuilder::From(attacker.id).Hits(std::move(hits)).Build();
}

void ShootThroughSkill::use(Use& use) const {
    auto target = Target::From(use.square, use.state);
    for (auto& hit : GetTargets(use.state, use.executor, target))
        if (hit.pawn) use.shown.push_back(hit.pawn);
    use.shown.push_back(&use.executor);
    use.response.attack = Preview(use.rules, use.state, use.executor, target);
}

}
