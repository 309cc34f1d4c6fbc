/*
 * Carries out what a player asks of a match. functionFor picks the function for a request code,
 * and as they share one signature the caller needs no switch of its own. Those that read a payload
 * take it out of the variant first, test it against the state and then make the change. The multi
 * versions repeat the single one and stop at the first failure with the earlier changes still in
 * the state, so a state that failed has to be thrown away. Phase and placing zone are not looked
 * at here; refusal in rules/LegalActions.cpp does that.
 */
#include "rules/Functions.h"

#include "rules/ChangeTurnService.h"
#include "rules/HitBuilder.h"
#include "rules/MatchEnd.h"
#include "rules/skills/Skill.h"

namespace tindlewick::rules {
using enum wire::ErrorCode;

// The default gives null for a code without a function, so the result has to be tested before it
// is called.
Function functionFor(wire::RequestCode code) {
    switch (code) {
    case wire::RequestCode::EndTurn: return EndTurn;
    case wire::RequestCode::MovePawn: return Move;
    case wire::RequestCode::AttackPawn: return Attack;
    case wire::RequestCode::Surrender: return Surrender;
    case wire::RequestCode::PlaceGhost: return PlaceGhost;
    case wire::RequestCode::RemoveGhost: return RemoveGhost;
    case wire::RequestCode::ExecSkill: return ExecSkill;
    case wire::RequestCode::PreviewAttack: return PreviewAttack;
    case wire::RequestCode::Pick: return Pick;
    case wire::RequestCode::Unpick: return Unpick;
    case wire::RequestCode::MultiPick: return MultiPick;
    case wire::RequestCode::MultiPlaceGhost: return MultiPlaceGhost;
    default: return nullptr;
    }
}

// ---- picking -----------------------------------------------------------------------------------------------------
namespace {
// Sends the slots of both sides, not just the one that changed. A side without a player is left
// out.
FuncResult pickingAnswer(const MatchState& state) {
    wire::PickingResponse response;
    for (auto side : {state.currentPlayer, wire::Opponent(state.currentPlayer)})
        if (auto* player = state.players.find(side)) response.slots.set(side, player->pickingSlots);
    return Ok(std::move(response));
}
FuncResult payloadError() { return Err(Generic, "Invalid payload"); }
}

FuncResult Pick(const Rules&, MatchState& state, const wire::MatchRequest& message) {
    auto* request = std::get_if<wire::PickingRequest>(&message);
    if (!request) return payloadError();
    auto* player = state.players.find(state.currentPlayer);
    if (!player) return Err(Generic, "Invalid player");
    // Asked before the open slot, so that a repeated pick is reported as such even when the slots
    // are full.
    if (player->picked(request->id)) return Err(Generic, "Already picked");
    auto* slot = player->openSlot();
    if (!player->armoryPawn(request->id) || !slot) return Err(Generic, "Invalid pick");
    *slot = wire::PickingSlot::AsPicked(request->id);
    return pickingAnswer(state);
}

FuncResult Unpick(const Rules&, MatchState& state, const wire::MatchRequest& message) {
    auto* request = std::get_if<wire::PickingRequest>(&message);
    if (!request) return payloadError();
    auto* player = state.players.find(state.currentPlayer);
    if (!player) return Err(Generic, "Invalid player");
    // The search below dereferences what it finds without a test, so an id that no slot holds has
    // to be turned away here.
    if (!player->picked(request->id)) return Err(Generic, "Not picked");
    *std::ranges::find(player->pickingSlots, request->id, &wire::PickingSlot::id) = wire::PickingSlot::AsEmpty();
    return pickingAnswer(state);
}

FuncResult MultiPick(const Rules& rules, MatchState& state, const wire::MatchRequest& message) {
    auto* request = std::get_if<wire::MultiPickingRequest>(&message);
    if (!request) return payloadError();
    // Pick sees the slots as the ids before it left them: the same id twice fails at the second
    // with "Already picked". An empty list succeeds and just answers with the slots.
    for (auto& id : request->ids)
        if (auto result = Pick(rules, state, wire::PickingRequest{id}); !result.isOk()) return result;
    return pickingAnswer(state);
}

// ---- placing -----------------------------------------------------------------------------------------------------
FuncResult PlaceGhost(const Rules& rules, MatchState& state, const wire::MatchRequest& message) {
    auto* request = std::get_if<wire::PlaceGhostRequest>(&message);
    if (!request) return payloadError();
    auto square = request->coordinates;
    if (state.obstacleAt(square)) return Err(InvalidFormation, "Placing onto a obstacle tile is not allowed");
    if (state.ghostAt(square) || state.pawnAt(square))
        return Err(InvalidFormation, "Placing onto a occupied tile is not allowed");
    // An armory pawn stands on the board once, as a ghost or as a pawn, so its id is looked for in
    // both lists.
    if (std::ranges::any_of(state.ghosts, [&](auto& ghost) { return ghost->id == request->id; }))
        return Err(InvalidFormation, "Placing a ghost that already exists");
    if (state.pawn(request->id)) return Err(InvalidFormation, "Placing a pawn that already exists");
    auto* player = state.players.find(state.currentPlayer);
    // A missing player and an id that is not in the armory end in the same refusal.
    auto* pawn = player ? player->armoryPawn(request->id) : nullptr;
    if (!pawn) return Err(InvalidFormation, "Placing a ghost that does not exist in the armory");

    auto ghost = PawnState::From(player->armory.part(*pawn));
    ghost.coordinates = square;
    ghost.skillStates = SkillsService{rules}.CreateInitialStates(pawn->skills);
    state.ghosts.emplace_back(std::move(ghost));
    return Ok(wire::GhostPlacedResponse{pawn->WithCoordinates(square)});
}

FuncResult MultiPlaceGhost(const Rules& rules, MatchState& state, const wire::MatchRequest& message) {
    auto* request = std::get_if<wire::MultiPlaceGhostRequest>(&message);
    if (!request) return payloadError();
    wire::MultiGhostPlacedResponse response;
    for (auto& placement : request->placements) {
        // Ghosts placed earlier in this loop already count as occupying their tile, so two
        // placements on one square fail at the second.
        auto result = PlaceGhost(rules, state, placement);
        if (!result.isOk()) return result;
        // Relies on PlaceGhost answering with a GhostPlacedResponse first; std::get would throw on
        // another type.
        response.ghosts.push_back(std::get<wire::GhostPlacedResponse>(result.responses[0].data).ghost);
    }
    return Ok(std::move(response));
}

FuncResult RemoveGhost(const Rules&, MatchState& state, const wire::MatchRequest& message) {
    auto* request = std::get_if<wire::RemoveGhostRequest>(&message);
    if (!request) return payloadError();
    auto ghost = std::ranges::find_if(state.ghosts, [&](auto& one) { return one->id == request->id; });
    if (ghost == state.ghosts.end()) return Err(InvalidFormation, "Ghost not found");
    // The answer is made before the erase, which invalidates the iterator it reads from.
    wire::GhostRemovedResponse response{(*ghost)->ToPawn()};
    state.ghosts.erase(ghost);
    return Ok(std::move(response));
}

// ---- playing -----------------------------------------------------------------------------------------------------
FuncResult Move(const Rules& rules, MatchState& state, const wire::MatchRequest& message) {
    auto* request = std::get_if<wire::MovePawnRequest>(&message);
    if (!request) return payloadError();
    auto* mover = state.pawn(request->mover);
    if (!mover) return Err(NoPawn, "Mover not found");
    if (mover->isCommander()) return Err(NoPawn, "Can't move with the king");
    if (mover->player() != state.currentPlayer) return Err(NotYourPawn, "Not your pawn");
    // The range is what earlier moves have left, as a move takes its steps off it: 4 with three
    // steps leaves 1, and then two steps are too many.
    if (request->steps.size() > std::size_t(mover->range)) return Err(InvalidMovement, "Not enough range");
    // With a moveCost of 2, three steps cost 6: 5 stamina is refused, 6 is enough and leaves 0.
    int steps = int(request->steps.size()), cost = rules.gameplay.staminaConstants.moveCost * steps;
    if (state.staminaPoints < cost) return Err(InvalidMovement, "Not enough stamina");
    if (!steps) return Err(InvalidMovement, "Not a valid move");
    auto from = mover->coordinates;
    // A step is measured from the one before it. The mover still stands on its first square during
    // the loop, so a path that comes back through it is refused as occupied.
    for (auto at = from; auto step : request->steps) {
        if (!at.IsAdjacent(step, false)) return Err(InvalidMovement, "Not a valid move");
        if (state.obstacleAt(step)) return Err(InvalidMovement, "Moving onto a obstacle tile is not allowed");
        if (state.pawnAt(step)) return Err(InvalidMovement, "Moving onto a occupied tile is not allowed");
        at = step;
    }

    // No refusal comes after this point, so a refused move leaves the state as it was.
    state.staminaPoints -= cost;
    mover->setRange(mover->range - steps);
    mover->coordinates = request->steps.back();
    const PawnState* moved[] = {mover};
    auto response = gameplay::MoveBuilder::From(mover->id)
                        .Path(request->steps)
                        .Response(state.staminaPoints, mover->range, effectsOf(moved));
    // The builder does not know the start. It was kept in from because the coordinates have been
    // overwritten by now.
    response.from = from;
    return Ok(std::move(response));
}

FuncResult ExecSkill(const Rules& rules, MatchState& state, const wire::MatchRequest& message) {
    auto* request = std::get_if<wire::ExecSkillRequest>(&message);
    if (!request) return payloadError();
    auto* skill = SkillsService::find(request->skill);
    if (!skill) return Err(Generic, "Invalid skill");
    // Validate has to come first, since whatever Exec gives back is wrapped as a success. A
    // refusal carries no responses.
    if (auto error = skill->Validate(rules, state, *request)) return {{}, std::move(error)};
    return Ok(skill->Exec(rules, state, *request));
}

FuncResult EndTurn(const Rules& rules, MatchState& state, const wire::MatchRequest&) {
    return ChangeTurnService{rules}.ChangeTurn(state);
}

FuncResult Surrender(const Rules&, MatchState& state, const wire::MatchRequest&) {
    // The side on turn gives up, so the result is made out to its opponent.
    return Ok(MatchResultService::Create(wire::Opponent(state.currentPlayer), wire::MatchResultReason::Surrender));
}

}
