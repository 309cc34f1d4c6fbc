/*
 * Answers where a skill can be aimed and whom it would touch, and makes the action for it. Aiming
 * is left to the rules, asked on a state derived from the match; what is touched comes from the
 * skill's shape, filtered by what stands on the board. Plan builds on the first of these, so it
 * accepts just the squares that were offered.
 */
#include "game/Board/Aiming.h"

#include "game/Core/Match/LocalMatch.h"
#include "rules/LegalActions.h"
#include "rules/Reach.h"

namespace tindlewick::skills {

using wire::SkillType;

// Bits that can be combined: Charge moves, attacks and leaves a status. Only Blink carries
// DirectMove, which IsDirectMove tests.
int EffectFlags(SkillType skill) {
    using enum actions::SkillEffectFlag;
    switch (skill) {
    case SkillType::Charge: return int(IndirectMove) | int(Attack) | int(StatusEffect);
    case SkillType::Blink: return int(DirectMove);
    case SkillType::StunShot:
    case SkillType::Fireball: return int(Attack) | int(StatusEffect);
    case SkillType::MightySlash:
    case SkillType::ShootThrough:
    case SkillType::HighShot:
    case SkillType::HealingNova: return int(Attack);
    case SkillType::ProtectingShield:
    case SkillType::Frostnova:
    case SkillType::Cleanse:
    case SkillType::Curse: return int(StatusEffect);
    default: return int(None);
    }
}

// Those for one's own pawn can be used although they would touch nobody: the player may have a reason.
bool IsSelfTargeting(SkillType skill) {
    return skill == SkillType::ProtectingShield || skill == SkillType::Frostnova || skill == SkillType::HealingNova;
}

bool NeedsSight(SkillType skill) {
    const bool isAnywhere = skill == SkillType::Blink || skill == SkillType::Cleanse || skill == SkillType::Curse;
    return !isAnywhere && !IsSelfTargeting(skill) && rules::needsSight(skill);
}

Coordinates GetTargetableCoordinates(match::Match& match, const Guid& pawn, SkillType skill,
                                     std::optional<BoardCoordinates> from) {
    auto state = match::ruledStateOf(match);
    auto* executor = state.pawn(pawn);
    if (!executor) return {};
    // The pawn is moved in the local state before the rules are asked, so the answer holds for
    // that other square.
    if (from) executor->coordinates = *from;
    if (IsSelfTargeting(skill)) return {executor->coordinates};
    return rules::skillTargets(state, *executor, skill);
}

Coordinates GetTargetCoordinates(match::Match& match, const Guid& pawn, SkillType skill, BoardCoordinates target,
                                 std::optional<BoardCoordinates> from) {
    auto executor = match.state().GetPawn(pawn);
    if (!executor) return {};
    if (skill == SkillType::Blink || skill == SkillType::Cleanse) return {target};
    auto touched = board::skillSpace(skill).GetTargetCoordinates(from.value_or(executor->coordinates), target);
    const bool strikesObstacles = skill != SkillType::Frostnova && skill != SkillType::HealingNova;
    // Leaves out commanders and empty squares. Other pawns stay, whichever side they are on;
    // obstacles stay unless the skill is Frostnova or HealingNova.
    std::erase_if(touched, [&](auto& square) {
        if (auto pawn = match.state().GetPawnAt(square)) return pawn->type == wire::PawnType::Commander;
        return !strikesObstacles || !match.state().GetObstacleAt(square);
    });
    // The square aimed at is kept even if the filter dropped it, as when it is empty.
    if (std::ranges::find(touched, target) == touched.end()) touched.push_back(target);
    return touched;
}

actions::ActionPtr Plan(match::Match& match, const Guid& pawn, SkillType skill, BoardCoordinates target) {
    auto squares = GetTargetableCoordinates(match, pawn, skill);
    // An unknown pawn has no squares, so it ends here as well.
    if (std::ranges::find(squares, target) == squares.end()) return nullptr;
    return std::make_shared<actions::SkillAction>(match.state().GetPawn(pawn)->coordinates, target, skill,
                                                  EffectFlags(skill));
}

}
