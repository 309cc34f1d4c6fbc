/*
 * Checks whether a planned action fits a given match state, and names its parameters for
 * analytics. The checks look up the squares afresh in the state they are given and change nothing,
 * so an answer holds just for that state. Moves, attacks, heals and skills need an active pawn at
 * the origin, found through activePawn, while placing and removing deal with ghosts.
 */
#include "game/Core/Match/Action.h"

#include "engine/base/Enums.h"
#include "game/Core/Match/ServerState.h"

namespace tindlewick::actions {
namespace {

// An empty square and an inactive pawn both give null, so callers need a single test.
auto activePawn(const match::ServerState& state, BoardCoordinates origin) {
    auto pawn = state.GetPawnAt(origin);
    return pawn && !pawn->Inactive() ? pawn : nullptr;
}

std::vector<analytics::Param> placement(const char* action, const wire::GameplayPawn& pawn) {
    return {{"action", action}, {"type", nameOf(pawn.type)}, {"ap", pawn.ancientPower}};
}

}

bool SurrenderAction::IsValid(const match::ServerState& state) const {
    // activePawn is not used here, so an inactive commander can still surrender; likewise an
    // inactive pawn can wait.
    auto pawn = state.GetPawnAt(origin);
    return pawn && pawn->type == wire::PawnType::Commander;
}
bool WaitAction::IsValid(const match::ServerState& state) const { return state.GetPawnAt(origin) != nullptr; }
bool MoveAction::IsValid(const match::ServerState& state) const {
    // target can be changed after construction while path is const, so the two are compared again.
    return activePawn(state, origin) && !path.steps.empty() && path.destination() == target;
}

bool AttackAction::IsValid(const match::ServerState& state) const {
    auto attacker = activePawn(state, origin);
    // The target must be known before the lookups below dereference it.
    if (!attacker || !target) return false;
    if (targetType == wire::TargetType::Obstacle) return state.GetObstacleAt(*target).has_value();
    auto attacked = state.GetPawnAt(*target);
    // Target types other than obstacle and pawn are refused.
    return targetType == wire::TargetType::Pawn && attacked && attacked->player != attacker->player;
}
std::vector<analytics::Param> AttackAction::Params() const {
    return {{"action", "attack"}, {"target", nameOf(targetType)}};
}

bool HealAction::IsValid(const match::ServerState& state) const {
    auto healer = activePawn(state, origin);
    auto healed = target ? state.GetPawnAt(*target) : nullptr;
    // A pawn that targets its own square passes, as healer and healed are then the same.
    return healer && healed && healer->player == healed->player;
}

bool PlaceAction::IsValid(const match::ServerState& state) const {
    // Neither the pawn's id nor the square may be taken, whether by a ghost or by a pawn on the
    // board.
    return !state.GetGhost(pawn.id) && !state.GetPawn(pawn.id) && !state.GetGhostAt(origin) && !state.GetPawnAt(origin);
}
std::vector<analytics::Param> PlaceAction::Params() const { return placement("place_ghost", pawn); }

bool RemoveAction::IsValid(const match::ServerState& state) const {
    return state.GetGhostAt(origin) && state.GetGhost(pawn.id);
}
std::vector<analytics::Param> RemoveAction::Params() const { return placement("remove_ghost", pawn); }

bool SkillAction::IsValid(const match::ServerState& state) const { return activePawn(state, origin) != nullptr; }
std::vector<analytics::Param> SkillAction::Params() const { return {{"action", "skill"}, {"skill", nameOf(skill)}}; }

}
