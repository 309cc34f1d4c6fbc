/*
 * Ends the current side's turn and prepares the next. ChangeTurn counts the turn and runs the
 * change that belongs to the phase: picking fills and unlocks slots, placing turns ghosts into
 * pawns, playing settles points, damage, effects and healing. These also move the match from
 * Picking to Placing to Playing and decide who is next, so the answer is put together only after
 * them.
 */
#include "rules/ChangeTurnService.h"

#include "rules/Choices.h"
#include "rules/Functions.h"
#include "rules/StatusEffects.h"
#include "rules/skills/Skill.h"

namespace tindlewick::rules {
using wire::Opponent, wire::TurnChangeAction;

FuncResult ChangeTurnService::ChangeTurn(MatchState& state) const {
    // Counted before the phase's change, which may already hand currentPlayer to the other side.
    ++state.player(state.currentPlayer).turns;
    ++state.turns;

    std::vector<Response> more;
    Actions actions;
    switch (state.phase) {
    case MatchPhase::Picking: more.push_back({PickingTurnChange(state)}); break;
    case MatchPhase::Placing:
        if (auto summoned = PlacingTurnChange(state)) more.push_back({std::move(*summoned)});
        break;
    case MatchPhase::Playing: actions = PlayingTurnChange(state); break;
    case MatchPhase::Preparation: break;
    }

    wire::TurnChangedResponse changed{.player = state.currentPlayer,
                                      .phase = state.phase,
                                      .time = rules.gameplay.timePerTurn,
                                      .stamina = state.staminaPoints,
                                      .summonings = state.placings,
                                      .actions = std::move(actions)};
    // Read after the ticks, so pawns that died of their effects are no longer listed.
    for (auto& pawn : state.pawns) {
        changed.statusEffects.set(pawn->id, pawn->statusEffects);
        changed.skillStates.set(pawn->id, pawn->skillStates);
    }
    auto result = Ok(std::move(changed));    // the turn is told before what follows from it
    std::ranges::move(more, std::back_inserter(result.responses));
    return result;
}

// ---- picking -----------------------------------------------------------------------------------------------------
wire::PickingResponse ChangeTurnService::PickingTurnChange(MatchState& state) const {
    auto side = state.currentPlayer, other = Opponent(side);
    auto &player = state.player(side), &opponent = state.player(other);
    // Slots left open are filled from the armory in its order, passing over pawns already picked.
    for (auto& pawn : *player.armory) {
        auto* slot = player.openSlot();
        if (!slot) break;
        if (!player.picked(pawn.id)) *slot = wire::PickingSlot::AsPicked(pawn.id);
    }

    // X, Y, Y, X: who picks in the middle does so twice.
    bool again = player.pickedCount() + opponent.pickedCount() == rules.gameplay.maxPawnsInFormation;
    // Locking all of this side's slots first leaves open only up to four empty ones of whoever
    // picks next. With a formation of 8 and four picks a turn, the total runs 4, 8, 12, 16: at 8
    // the same side goes on, at 4 and 12 the other.
    for (auto& slot : player.pickingSlots) slot.locked = true;
    int unlocked = 0;
    for (auto& slot : (again ? player : opponent).pickingSlots)
        if (slot.locked && !slot.id && unlocked < 4) slot.locked = false, ++unlocked;

    // A small armory may be used up before the slots are.
    auto complete = [](auto& one) {
        return one.pickedCount() == int(std::min(one.pickingSlots.size(), one.armory->size()));
    };
    state.staminaPoints = state.placings = 0;
    // The turn stays where it is on completion, so the side that picked last places first.
    if (complete(player) && complete(opponent)) {
        state.phase = MatchPhase::Placing;
        state.placings = rules.gameplay.maxPawnsInFormation / 2;
    } else if (!again) state.currentPlayer = other;

    wire::PickingResponse response;
    response.slots.set(side, player.pickingSlots);
    response.slots.set(other, opponent.pickingSlots);
    return response;
}

// ---- placing -----------------------------------------------------------------------------------------------------
std::optional<wire::SummonResponse> ChangeTurnService::PlacingTurnChange(MatchState& state) const {
    // Who places too few would keep the match in this phase for ever.
    MultiPlaceGhost(rules, state, autoPlace(state));

    // Stays empty when there are no ghosts, and then no summon message is sent.
    std::optional<wire::SummonResponse> response;
    if (!state.ghosts.empty()) response.emplace();
    for (auto& ghost : state.ghosts) {
        response->pawns.push_back(ghost->ToPawn());
        state.pawns.push_back(std::move(ghost));
    }
    state.ghosts.clear();

    int placed = int(std::ranges::count_if(state.pawns, [](auto& pawn) { return !pawn->isCommander(); }));
    int formation = rules.gameplay.maxPawnsInFormation;
    // Compared with the pawns really picked, since a small armory yields fewer than the slots.
    // currentPlayer is not switched, so the side that placed last opens the playing phase.
    if (placed >= state.player(Player::A).pickedCount() + state.player(Player::B).pickedCount()) {
        state.phase = MatchPhase::Playing;
        state.staminaPoints = rules.gameplay.staminaConstants.pointsPerTurn;
        state.placings = 0;
        return response;
    }
    // The same X, Y, Y, X as in picking: at exactly one formation the side goes on.
    if (placed != formation) state.currentPlayer = Opponent(state.currentPlayer);
    state.staminaPoints = 0;
    state.placings = formation / 2;
    return response;
}

// ---- playing -----------------------------------------------------------------------------------------------------
ChangeTurnService::Actions ChangeTurnService::PlayingTurnChange(MatchState& state) const {
    // The order matters: the steps up to the switch close the old side's turn, those after it open
    // the new one's.
    Actions actions;
    ++state.player(state.currentPlayer).played;
    SkillState(state, false);
    // Before CommanderHits, so a point taken this turn already counts for the damage.
    actions.push_back(CapturePoints(state));
    if (auto hit = CommanderHits(state)) actions.push_back(std::move(*hit));
    actions.push_back(StatusEffects(state, false));

    state.currentPlayer = Opponent(state.currentPlayer);
    // The pawns of both sides are reset, and before the start ticks, so what these change is not
    // overwritten.
    for (auto& pawn : state.pawns) {
        (*pawn).acted = false;
        (*pawn).range = pawn->ref->maxRange;
    }
    auto& stamina = rules.gameplay.staminaConstants;
    // `played` is raised only when a turn ends, and the opening side got its stamina in
    // PlacingTurnChange, so the bonus goes once, to the second side.
    bool first = state.player(state.currentPlayer).played == 0;    // the other side was quicker at the flames
    state.staminaPoints = stamina.pointsPerTurn + (first ? stamina.bonusPoints : 0);
    state.placings = 0;

    actions.push_back(StatusEffects(state, true));
    // After the effects, so a pawn they killed is no longer there to heal.
    actions.push_back(Selfheal(state));
    SkillState(state, true);
    return actions;
}

void ChangeTurnService::SkillState(MatchState& state, bool start) const {
    for (auto& pawn : state.pawns)
        for (auto& skill : (*pawn).skillStates)
            if (auto* rule = SkillsService::find(skill.type)) rule->Tick(start, state, skill, *pawn);
}

TurnChangeAction ChangeTurnService::CapturePoints(MatchState& state) const {
    wire::PointCapturePayload payload;
    for (auto& point : state.capturePoints) {
        auto at = square(point);
        auto* pawn = at ? state.pawnAt(*at) : nullptr;
        // A point keeps its owner when the pawn steps off; only a pawn of the other side changes
        // it.
        if (!pawn || point.capturedBy == pawn->player()) continue;
        point.capturedBy = pawn->player();
        payload.captures.push_back({pawn->id, *at, point.capturedBy});
    }
    return TurnChangeAction::From(false, std::move(payload));
}

std::optional<TurnChangeAction> ChangeTurnService::CommanderHits(MatchState& state) const {
    auto held = [&](Player side) {
        return int(std::ranges::count(state.capturePoints, side, &CapturePointState::capturedBy));
    };
    // With 3 points for A and 1 for B the lead is 2: B's commander takes the damage listed for 2,
    // and up to two of A's points are named. A tie hits nobody, nor does a lead missing from the
    // table.
    int lead = held(Player::A) - held(Player::B);
    auto high = lead > 0 ? Player::A : Player::B;
    auto* damage = rules.gameplay.capturePointDamage.find(std::abs(lead));
    auto* commander = state.commander(Opponent(high));
    if (!lead || !damage || !commander) return {};

    commander->setHitpoints(commander->hitpointsAfter(-std::int64_t(*damage)));
    wire::CommanderHitPayload payload{commander->id, *damage, commander->hitpoints, {}};
    for (auto& point : state.capturePoints)
        if (point.capturedBy == high && int(payload.capturePoints.size()) < std::abs(lead))
            if (auto at = square(point)) payload.capturePoints.push_back(*at);
    return TurnChangeAction::From(false, std::move(payload));
}

TurnChangeAction ChangeTurnService::StatusEffects(MatchState& state, bool start) const {
    wire::PassiveHitPayload payload;
    std::vector<PawnState*> killed;
    for (auto& pawn : state.pawns) {
        auto& effects = (*pawn).statusEffects;
        for (auto& effect : effects)
            if (auto hit = StatusEffectsService{rules}.Tick(start, state, effect, *pawn))
                payload.hits.push_back(std::move(*hit));
        std::erase_if(effects, [](auto& effect) { return effect.duration <= 0; });
        if (pawn->killed()) killed.push_back(&*pawn);
    }
    // Removed after the loop, because taking pawns out would upset the walk over state.pawns.
    for (auto* pawn : killed) state.remove(*pawn);
    return TurnChangeAction::From(start, std::move(payload));
}

TurnChangeAction ChangeTurnService::Selfheal(MatchState& state) const {
    wire::SelfHealPayload payload;
    for (auto& pawn : state.pawns) {
        // currentPlayer is already the new side, so those healed belong to the side whose turn has
        // just ended.
        if (pawn->player() == state.currentPlayer || pawn->isCommander() || pawn->ref->selfHeal <= 0) continue;
        // Capped at what is missing: 28 of 30 hitpoints with a selfHeal of 5 gives 2. A pawn at
        // full health is still reported, with 0.
        int heal = std::min(pawn->ref->selfHeal, pawn->ref->maxHitpoints - pawn->hitpoints);
        (*pawn).setHitpoints(pawn->hitpoints + heal);
        payload.healings.push_back({pawn->id, pawn->hitpoints, heal, false});
    }
    return TurnChangeAction::From(true, std::move(payload));
}

}
