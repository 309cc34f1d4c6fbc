#pragma once

#include "game/Core/Match/Action.h"

namespace tindlewick::match {
class Match;
}

// What a player can do with a skill. The rules themselves are asked, about the match as its mirror has it: every square
// that is offered is one that the match accepts.
namespace tindlewick::skills {

using board::BoardCoordinates;
using Coordinates = std::vector<BoardCoordinates>;

int EffectFlags(wire::SkillType skill);    ///< of actions::SkillEffectFlag
inline bool IsDirectMove(wire::SkillType skill) {
    return (EffectFlags(skill) & int(actions::SkillEffectFlag::DirectMove)) != 0;
}

bool IsSelfTargeting(wire::SkillType skill);    ///< meant for its own pawn, or for all around it

bool NeedsSight(wire::SkillType skill);    ///< an obstacle on the way keeps it from its target

/// Where it can be aimed now, or could be from another square. One that targets itself names that square alone.
Coordinates GetTargetableCoordinates(match::Match& match, const Guid& pawn, wire::SkillType skill,
                                     std::optional<BoardCoordinates> from = {});
/// Whom it would touch there.
Coordinates GetTargetCoordinates(match::Match& match, const Guid& pawn, wire::SkillType skill, BoardCoordinates target,
                                 std::optional<BoardCoordinates> from = {});
/// None when it can't be aimed there.
actions::ActionPtr Plan(match::Match& match, const Guid& pawn, wire::SkillType skill, BoardCoordinates target);

}
