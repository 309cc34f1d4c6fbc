/*
 * Answers three questions about a skill that is about to be used: where the pawn may aim it, which
 * squares it then touches, and which action stands for that choice. The allowed squares come from
 * the rules applied to the ruled state of the match, and planning refuses a target outside them.
 */
#include "game/Gameplay/Skills/Aiming.h"

#include "game/Core/Communication/Backend/Local/Match/LegalActions.h"
#include "game/Core/Match/LocalMatch.h"
#include "game/Gameplay/Board/Squares/CoordinateSpace.h"

namespace tindlewick::skills {

using wire::SkillType;

// The flags are joined as bits, so Charge carries both DirectMove and Attack. A skill without a
// case of its own gets None.
int EffectFlags(SkillType skill) {
    using enum actions::SkillEffectFlag;
    switch (skill) {
    case SkillType::Charge: return int(DirectMove) | int(Attack);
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

Coordinates GetTargetableCoordinates(match::Match& match, const Guid& pawn, SkillType skill) {
    auto state = match::ruledStateOf(match);
    auto* executor = state.pawn(pawn);
    return executor ? rules::skillTargets(state, *executor, skill) : Coordinates{};
}

Coordinates GetTargetCoordinates(match::Match& match, const Guid& pawn, SkillType skill, BoardCoordinates target) {
    auto executor = match.state().GetPawn(pawn);
    if (!executor) return {};
    if (skill == SkillType::Blink || skill == SkillType::Cleanse) return {target};
    auto touched = board::skillSpace(skill).GetTargetCoordinates(executor->coordinates, target);
    // Squares with neither pawn nor obstacle drop out, but the target is put back below. A shot at
    // an empty square therefore still returns that one square.
    std::erase_if(touched, [&](auto& square) {
        return !match.state().GetPawnAt(square) && !match.state().GetObstacleAt(square);
    });
    if (std::ranges::find(touched, target) == touched.end()) touched.push_back(target);
    return touched;
}

// Gives nullptr for a target that isn't allowed. A pawn unknown to the rules has no squares, so
// the function leaves before reading its coordinates.
actions::ActionPtr Plan(match::Match& match, const Guid& pawn, SkillType skill, BoardCoordinates target) {
    auto squares = GetTargetableCoordinates(match, pawn, skill);
    if (std::ranges::find(squares, target) == squares.end()) return nullptr;
    return std::make_shared<actions::SkillAction>(match.state().GetPawn(pawn)->coordinates, target, skill,
                                                  EffectFlags(skill));
}

}
