/*
 * Holds the lookups and conversions on a running match's state. A pawn's fixed record is turned
 * into a changeable `PawnState` and back, and pawns, obstacles and slots are found by linear
 * search, with null for no match. For saving, `MatchRecords::From` collects what the state's JSON
 * leaves out; after loading, `giveTo` has to put it back before anything reads a pawn's type,
 * player or maximum, since these come from `ref`.
 */
#include "rules/MatchState.h"

namespace tindlewick::rules {
namespace {
template <class List, class F> auto* first(List& list, F condition) {
    auto found = std::ranges::find_if(list, condition);
    return found == list.end() ? nullptr : &*found;
}
// Returns the pawn inside the box, not the box: the boxes shift within the vector when another
// pawn is removed.
template <class F> PawnState* firstPawn(std::vector<Box<PawnState>>& pawns, F condition) {
    auto* found = first(pawns, [&](auto& pawn) { return condition(*pawn); });
    return found ? &**found : nullptr;
}
}

PawnState PawnState::From(Shared<wire::GameplayPawn> pawn) {
    return {.id = pawn->id,
            .ref = pawn,
            .coordinates = pawn->coordinates,
            .hitpoints = pawn->hitpoints,
            .range = pawn->range,
            .acted = pawn->inactive,
            .skillStates = pawn->skillStates,
            .statusEffects = pawn->statusEffects};
}

wire::GameplayPawn PawnState::ToPawn() const {
    auto pawn = *ref;
    pawn.coordinates = coordinates;
    // Merges `acted` with the effects that hold the pawn back. `From` reads this one flag into
    // `acted`, so a trip through the record doesn't keep the two apart.
    pawn.inactive = inactive();
    pawn.hitpoints = hitpoints;
    pawn.range = range;
    pawn.skillStates = skillStates;
    pawn.statusEffects = statusEffects;
    // Types without a bonus of their own get the neutral factor 1; existing entries stay.
    for (auto type : {PawnType::Knight, PawnType::Archer, PawnType::Mage, PawnType::Cleric})
        if (!pawn.typeBonus.contains(type)) pawn.typeBonus.set(type, 1);
    return pawn;
}

bool PawnState::inactive() const { return acted || std::ranges::any_of(statusEffects, &wire::StatusEffect::inactive); }
bool PawnState::has(StatusEffectType type) const {
    return std::ranges::find(statusEffects, type, &wire::StatusEffect::type) != statusEffects.end();
}
// Only computes, leaving the pawn as it is. With 3 of 10 hitpoints, a change of -5 gives 0 and one
// of 9 gives 10.
int PawnState::hitpointsAfter(std::int64_t change) const {
    return int(std::clamp<std::int64_t>(hitpoints + change, 0, ref->maxHitpoints));
}

const wire::GameplayPawn* PlayerState::armoryPawn(const Guid& id) const {
    return armory ? first(*armory, [&](auto& pawn) { return pawn.id == id; }) : nullptr;
}
bool PlayerState::picked(const Guid& id) const {
    // An open slot has an empty id, so without the first check an empty id would pass for picked.
    return id && std::ranges::find(pickingSlots, id, &wire::PickingSlot::id) != pickingSlots.end();
}
wire::PickingSlot* PlayerState::openSlot() {
    return first(pickingSlots, [](auto& slot) { return !slot.locked && !slot.id; });
}
int PlayerState::pickedCount() const {
    return int(std::ranges::count_if(pickingSlots, [](auto& slot) { return bool(slot.id); }));
}

PlayerState& MatchState::player(Player side) {
    if (auto* found = players.find(side)) return *found;
    throw std::logic_error("no such side plays in this match");
}
const PlayerState& MatchState::player(Player side) const { return const_cast<MatchState*>(this)->player(side); }

PawnState* MatchState::pawn(const Guid& id) {
    return firstPawn(pawns, [&](auto& pawn) { return pawn.id == id; });
}
PawnState* MatchState::pawnAt(BoardCoordinates square) {
    return firstPawn(pawns, [&](auto& pawn) { return pawn.coordinates == square; });
}
PawnState* MatchState::commander(Player side) {
    return firstPawn(pawns, [&](auto& pawn) { return pawn.isCommander() && pawn.player() == side; });
}
ObstacleState* MatchState::obstacle(const Guid& id) {
    return first(obstacles, [&](auto& obstacle) { return obstacle.id == id; });
}
ObstacleState* MatchState::obstacleAt(BoardCoordinates square) {
    return first(obstacles, [&](auto& obstacle) { return obstacle.coordinates == square; });
}
const PawnState* MatchState::ghostAt(BoardCoordinates square) const {
    return firstPawn(const_cast<MatchState*>(this)->ghosts, [&](auto& ghost) { return ghost.coordinates == square; });
}

void MatchState::remove(const PawnState& pawn) {
    // Compares addresses, not ids, so a copy of the pawn isn't found and nothing happens.
    auto found = std::ranges::find_if(pawns, [&](auto& other) { return &*other == &pawn; });
    if (found == pawns.end()) return;
    // The box moves over before the erase, which would invalidate `found`.
    fallen.push_back(std::move(*found));
    pawns.erase(found);
}

// Needs the layout and every player's armory to be set. The board and the fallen add only ids not
// yet there, such as the commanders. Ghosts aren't searched, so their records have to come in with
// the others, or `giveTo` will throw.
MatchRecords MatchRecords::From(const MatchState& state) {
    MatchRecords records{*state.layout, {}};
    for (auto& [side, player] : state.players)
        records.pawns.insert(records.pawns.end(), player.armory->begin(), player.armory->end());
    for (auto* pawns : {&state.pawns, &state.fallen})
        for (auto& pawn : *pawns)
            if (std::ranges::find(records.pawns, pawn->id, &wire::GameplayPawn::id) == records.pawns.end())
                records.pawns.push_back(*pawn->ref);
    return records;
}

void MatchRecords::giveTo(MatchState& state) const {
    state.layout = layout;
    // The armories have to be rebuilt first, because the loop over the pawns below looks into
    // them.
    for (auto& [side, player] : state.players) {
        std::vector<wire::GameplayPawn> armory;
        for (auto& pawn : pawns)
            if (pawn.player == side && pawn.type != PawnType::Commander) armory.push_back(pawn);
        player.armory = std::move(armory);
    }
    for (auto* all : {&state.pawns, &state.ghosts, &state.fallen})
        for (auto& pawn : *all) {
            auto record = std::ranges::find(pawns, pawn->id, &wire::GameplayPawn::id);
            if (record == pawns.end()) throw std::runtime_error("a saved match names a pawn that it has no record of");
            // A pawn from an armory refers to its record there; one that isn't in it, such as a
            // commander, gets a `Shared` of its own.
            auto* own = state.player(record->player).armoryPawn(pawn->id);
            (*pawn).ref = own ? state.player(record->player).armory.part(*own) : Shared(*record);
        }
}

Target::Target(PawnState& p) : type(TargetType::Pawn), id(p.id), coordinates(p.coordinates), pawn(&p) {}
Target::Target(const ObstacleState& o) : type(TargetType::Obstacle), id(o.id), coordinates(o.coordinates) {}

namespace {
Target onlyOne(PawnState* pawn, ObstacleState* obstacle) {
    if (pawn && !obstacle) return Target(*pawn);
    if (obstacle && !pawn) return Target(*obstacle);
    return {};
}
}
Target Target::From(BoardCoordinates square, MatchState& state) {
    return onlyOne(state.pawnAt(square), state.obstacleAt(square));
}
Target Target::From(const Guid& id, MatchState& state) { return onlyOne(state.pawn(id), state.obstacle(id)); }

std::optional<BoardCoordinates> square(const CapturePointState& point) {
    // A point without squares has no place; `front` on an empty zone would be undefined.
    return point.zone.empty() ? std::nullopt : std::optional(point.zone.front());
}

}
