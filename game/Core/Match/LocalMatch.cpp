#include "game/Core/Match/LocalMatch.h"

#include "game/Core/Match/MatchFactory.h"

namespace tindlewick::match {

void LocalMatch::Start() {
    tools().communication->local().StartMatch(this, tools().config->gameplay(), ruledStateOf(*this));
    Match::Start();
}

Task<> LocalMatch::End(wire::MatchResultResponse result, bool force) {
    co_await Match::End(std::move(result), force);
    tools().communication->local().EndMatch(this);
}

// One that is left without an end would go on without anybody.
void LocalMatch::Dispose() {
    Match::Dispose();
    tools().communication->local().EndMatch(this);
}

MatchContext contextOf(const rules::MatchState& state, int turnTime) {
    MatchContext context;
    context.phase = state.phase;
    context.layout = *state.layout;
    context.player = context.activePlayer = state.currentPlayer;
    context.turnTime = turnTime;
    context.stamina = state.staminaPoints;
    context.placements = state.placings;
    for (auto& [side, player] : state.players) {
        context.armories.set(side, *player.armory);
        context.pickingSlots.set(side, player.pickingSlots);
    }
    for (auto& pawn : state.pawns) context.pawns.push_back(pawn->ToPawn());
    for (auto& ghost : state.ghosts) context.ghosts.push_back(ghost->ToPawn());
    return context;
}

wire::GameplayPawn recordOf(const ServerPawn& pawn) {
    auto record = *pawn.ref;
    record.coordinates = pawn.coordinates;
    record.hitpoints = pawn.attributes.hitpoints();
    record.range = pawn.attributes.range();
    record.inactive = pawn.Inactive();
    record.statusEffects = pawn.statusEffects;
    record.skillStates = pawn.skillStates;
    return record;
}

rules::MatchState ruledStateOf(Match& match) {
    auto& mirror = match.state();
    rules::MatchState state{.layout = match.layout(),
                            .currentPlayer = match.activePlayer(),
                            .phase = match.phase(),
                            .staminaPoints = mirror.stamina,
                            .placings = match.placements(),
                            .turns = match.turns()};
    for (auto side : {Player::A, Player::B}) {
        rules::PlayerState player{.pickingSlots = mirror.GetPickingSlots(side)};
        if (auto* info = match.GetPlayerInfo(side)) {
            player.rank = info->profile.currentRank;
            player.armory = info->armory;
            player.turns = info->turns;
        }
        state.players.set(side, std::move(player));
    }
    for (auto& pawn : mirror.Pawns()) state.pawns.emplace_back(rules::PawnState::From(recordOf(*pawn)));
    for (auto& ghost : mirror.Ghosts()) state.ghosts.emplace_back(rules::PawnState::From(recordOf(*ghost)));
    for (auto& obstacle : mirror.Obstacles())
        state.obstacles.push_back({obstacle.id, obstacle.coordinates, obstacle.behaviours});
    for (auto& point : mirror.CapturePoints()) state.capturePoints.push_back({point.id, point.zone, point.capturedBy});
    return state;
}

}
