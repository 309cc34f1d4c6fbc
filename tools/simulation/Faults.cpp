/*
 * Checks the rules from outside, in two ways. faultOf() walks through a state and names the first
 * thing that breaks an invariant, and tryNonsense() sends a match one random request that it has
 * to refuse, comparing its saved form before and after. Both answer with an empty text when
 * nothing is wrong.
 */
#include "tools/simulation/Faults.h"

#include "engine/base/Json.h"

#include <set>

namespace tindlewick::simulation {
using board::BoardCoordinates;
using rules::MatchState, rules::PawnState;
using wire::RequestCode, wire::SkillType;

std::string faultOf(const MatchState& state) {
    auto fault = [](const PawnState& pawn, std::string what) { return fmt::format("{}: {}", pawn.ref->name, what); };
    // Shared by obstacles, pawns and ghosts, so a pawn or ghost is found out on a square that any
    // of them has taken before.
    std::set<std::pair<int, int>> taken;
    for (auto& obstacle : state.obstacles) {
        taken.insert({obstacle.coordinates.row, obstacle.coordinates.column});
        if (auto& left = obstacle.behaviours.destructible; left && left->destroyed()) return "a broken obstacle stands";
    }
    for (auto* pawns : {&state.pawns, &state.ghosts})
        for (auto& pawn : *pawns) {
            // Whoever has no hitpoints left must be gone from the state already.
            if (pawn->hitpoints < 1 || pawn->hitpoints > pawn->ref->maxHitpoints)
                return fault(*pawn, fmt::format("{} of {} hitpoints", pawn->hitpoints, pawn->ref->maxHitpoints));
            if (pawn->range < 0 || pawn->range > pawn->ref->maxRange) return fault(*pawn, "impossible range");
            // Commanders may stand outside the board, but they too need a square of their own.
            if (!pawn->isCommander() && !state.onBoard(pawn->coordinates)) return fault(*pawn, "off the board");
            if (!taken.insert({pawn->coordinates.row, pawn->coordinates.column}).second)
                return fault(*pawn, "shares its square " + pawn->coordinates.ToString());
            std::set<wire::StatusEffectType> types;
            for (auto& effect : pawn->statusEffects) {
                if (effect.duration < 1 || effect.duration > effect.maxDuration)
                    return fault(*pawn, "an effect past its end");
                // Burn alone may lie on a pawn several times.
                if (effect.type != wire::StatusEffectType::Burn && !types.insert(effect.type).second)
                    return fault(*pawn, "the same effect twice");
            }
            for (auto& skill : pawn->skillStates)
                if (skill.cooldown < 0 || skill.cooldown > skill.maxCooldown)
                    return fault(*pawn, "impossible cooldown");
        }
    for (auto& [side, player] : state.players) {
        std::set<Guid> ids;
        if (player.pickingSlots.size() != 8) return "a side has not eight slots";
        // An empty slot is fine; a filled one needs a pawn from this side's armoury, and no pawn
        // may fill two.
        for (auto& slot : player.pickingSlots)
            if (slot.id && (!player.armoryPawn(slot.id) || !ids.insert(slot.id).second))
                return "a slot holds a wrong pawn";
    }
    if (state.staminaPoints < 0) return "stamina below 0";
    return {};
}

std::string tryNonsense(rules::Match& match, Random& random) {
    auto& state = match.state();
    // Needs at least one pawn in the match.
    auto pawn = [&] { return state.pawns[std::size_t(random.range(0, int(state.pawns.size())))]->id; };
    // One coordinate lies within 20 of the smallest int, where careless distance arithmetic would
    // overflow.
    board::BoardCoordinates far{random.range(-3, 20), INT32_MIN + random.range(0, 20)};
    // Each entry is wrong in its own way: squares far off, no steps, an empty target, one pawn
    // picked twice, or a code whose message is of no matching kind.
    const std::pair<RequestCode, wire::MatchRequest> all[] = {
        {RequestCode::MovePawn, wire::MovePawnRequest{pawn(), {far}}},
        {RequestCode::MovePawn, wire::MovePawnRequest{pawn(), {}}},
        {RequestCode::AttackPawn, wire::AttackRequest{pawn(), Guid{}, wire::TargetType::Pawn}},
        {RequestCode::ExecSkill, wire::ExecSkillRequest{pawn(), far, SkillType(random.range(0, 400))}},
        {RequestCode::Pick, wire::PickingRequest{pawn()}},
        {RequestCode::MultiPick, wire::MultiPickingRequest{{pawn(), pawn()}}},
        {RequestCode::PlaceGhost, wire::PlaceGhostRequest{pawn(), far}},
        {RequestCode::AttackPawn, {}},
        {RequestCode::Debug, {}}};
    auto& [code, message] = all[random.range(0, int(std::size(all)))];
    // Taken before the request, so that even a refused one that altered something on its way
    // shows.
    auto before = match.save();
    if (match.Handle(code, message).isOk()) return fmt::format("accepted {} {}", int(code), toText(message));
    return match.save() == before ? "" : fmt::format("a refusal of {} changed the match", int(code));
}

}
