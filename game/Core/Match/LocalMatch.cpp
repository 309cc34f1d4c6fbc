/*
 * Runs a match on the device itself, with the local communication answering in place of a server.
 * At the start the rules engine is given a state built from the mirror, and it is released when
 * the match ends or is disposed of. For the computer's side, ComputeNext builds such a state
 * afresh, lets the AI choose on it and returns requests, which Do sends the same local way. The
 * answers change the mirror, from which the next choice is then made.
 */
#include "game/Core/Match/LocalMatch.h"

#include "game/Core/Match/MatchFactory.h"

namespace tindlewick::match {

DATA_ASSET(ComputerTurns, SingleAsset)

void LocalMatch::Start() {
    // The local side has to know the match before Match::Start sets it going, as requests are
    // answered there.
    tools().communication->local().StartMatch(this, tools().config->gameplay(), ruledStateOf(*this));
    Match::Start();
}

Task<> LocalMatch::End(wire::MatchResultResponse result, bool force) {
    // The engine lets go of the match only after the ending has run through.
    co_await Match::End(std::move(result), force);
    tools().communication->local().EndMatch(this);
}

// One that is left without an end would go on without anybody.
void LocalMatch::Dispose() {
    Match::Dispose();
    tools().communication->local().EndMatch(this);
}

// ---- the computer's side ------------------------------------------------------------------------------------------
void AIMatch::ChangeTurn(MatchPhase phase, Player player, int turnTime, int stamina, int placements) {
    LocalMatch::ChangeTurn(phase, player, turnTime, stamina, placements);
    // Checked after the base call, so that it is the new turn that is judged. The picking runs on
    // by itself, and ChangeTurn doesn't wait for it.
    if (isOpen() && isInPickingPhase() && isOpponentTurn()) PickForComputer().forget();
}

Task<> AIMatch::PickForComputer() {
    constexpr int consideration = 1500;
    co_await course.join();
    // Remembered after the wait for the course; a different count later means that this picking is
    // out of date.
    int turn = turns();
    while (isInPickingPhase() && turns() == turn) {
        co_await Delay(consideration);
        // Asked again after the delay, since the turn may have changed or the match ended while it
        // ran.
        if (ended() || turns() != turn) co_return;    // the time was up
        // A pause costs nothing but another round of the delay; no choice is made until it is
        // over.
        if (paused()) continue;
        for (auto& choice : ComputeNext(*this)) co_await Do(*this, std::move(choice));
    }
}

std::vector<gameplay::ai::Choice> ComputeNext(Match& match) {
    // Serves a side that has no info or no parameters of its own.
    static const gameplay::ai::Parameters plain;
    auto& random = Application::current().random();
    auto* info = match.GetPlayerInfo(match.activePlayer());
    auto& watched = library().single<ComputerTurns>();
    const auto begun = std::chrono::steady_clock::now();
    // The AI works on a state built for this call, so its thinking leaves the mirror untouched.
    auto choices = chooseNext({library().single<config::ConfigSubsystem>().gameplay(), random}, ruledStateOf(match),
                              info && info->parameters ? *info->parameters : plain, random,
                              [&](auto& heatmap) { watched.OnHeatmapGenerated(heatmap); });
    watched.OnComputed(std::chrono::steady_clock::now() - begun);
    return choices;
}

Task<> Do(Match& match, gameplay::ai::Choice choice) {
    // A choice that meets a pause is dropped, not kept for later. PickForComputer works out new
    // ones from the mirror once the match goes on.
    if (match.paused() || match.ended()) co_return;
    co_await library().single<communication::CommunicationSubsystem>().local().Ask(choice.code,
                                                                                   std::move(choice.request));
}

// ---- the match as its mirror has it --------------------------------------------------------------------------------
wire::GameplayPawn recordOf(const ServerPawn& pawn) {
    // Starts from the record the pawn came with and overwrites what the mirror tracks itself; the
    // rest, such as items and skills, stays as it was sent.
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
            // Both sides get half of the common count, rounded down: after 7 turns each has 3. A
            // side without info keeps the defaults for rank, armory and turns.
            player.turns = match.turns() / 2;
        }
        state.players.set(side, std::move(player));
    }
    // Pawns and ghosts go the same way through recordOf, so the rules see their present values and
    // not those they were sent with.
    for (auto& pawn : mirror.Pawns()) state.pawns.emplace_back(rules::PawnState::From(recordOf(*pawn)));
    for (auto& ghost : mirror.Ghosts()) state.ghosts.emplace_back(rules::PawnState::From(recordOf(*ghost)));
    for (auto& obstacle : mirror.Obstacles())
        state.obstacles.push_back({obstacle.id, obstacle.coordinates, obstacle.behaviours});
    for (auto& point : mirror.CapturePoints()) state.capturePoints.push_back({point.id, point.zone, point.capturedBy});
    return state;
}

}
