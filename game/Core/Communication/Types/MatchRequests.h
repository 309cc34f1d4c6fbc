#pragma once

#include "game/Core/Communication/Types/Board.h"

// What a client asks of a match, where the RequestCode alone doesn't say it.
namespace tindlewick::wire {

using board::BoardCoordinates;

struct PickingRequest {
    Guid id;
    FIELDS(id)
};
struct MultiPickingRequest {
    std::vector<Guid> ids;
    FIELDS(ids)
};
struct PlaceGhostRequest {
    Guid id;
    BoardCoordinates coordinates;
    FIELDS((id, as("pawn")), coordinates)
};
struct MultiPlaceGhostRequest {
    std::vector<PlaceGhostRequest> placements;
    FIELDS((placements, as("summonings")))
};
struct RemoveGhostRequest {
    Guid id;
    FIELDS((id, as("pawn")))
};
struct MovePawnRequest {
    Guid mover;
    std::vector<BoardCoordinates> steps;
    FIELDS(mover, steps)
};
struct AttackRequest {
    Guid attacker, target;
    TargetType type{};
    FIELDS(attacker, target, type)
};
/// For skills, and for previews of skills and plain attacks (no skill).
struct ExecSkillRequest {
    Guid executor;
    BoardCoordinates target;
    SkillType skill = SkillType::None;
    FIELDS(executor, target, skill)
};

}
