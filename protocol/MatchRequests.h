#pragma once

#include "protocol/BoardRecords.h"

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

/// What comes with a request; nothing for those that need no more than their code.
using MatchRequest =
    std::variant<std::monostate, PickingRequest, MultiPickingRequest, PlaceGhostRequest, MultiPlaceGhostRequest,
                 RemoveGhostRequest, MovePawnRequest, AttackRequest, ExecSkillRequest>;

std::string toText(const MatchRequest& request);                           ///< as it travels: "{}" for nothing
MatchRequest readMatchRequest(RequestCode code, std::string_view text);    ///< throws for a text that isn't the code's
struct SummonPawnRequest {
    Map<Guid, board::BoardCoordinates> pawns;
    FIELDS(pawns)
};

}
