/*
 * Keeps pawns, ghosts, obstacles, capture points and picking slots, and finds entries by id or by
 * place. Pawns and ghosts are handed out as shared read-only snapshots, the rest as copies.
 * Changes to a pawn on the board go through pawn(), which first replaces an entry that somebody
 * else still holds, so a snapshot doesn't change under its reader. An attack runs through
 * ApplyHitpoints into SetHitpoints, which also takes out whoever is killed or destroyed.
 */
#include "game/Core/Match/ServerState.h"

namespace tindlewick::match {
namespace {

constexpr std::size_t slotCount = 8;

// Pawn lists hold shared pointers and obstacle lists hold plain objects; this hides the
// difference, so that the finders below work on both.
const auto& value(const auto& entry) {
    if constexpr (requires { entry->id; }) return *entry;
    else return entry;
}
template <class List> auto withId(List& list, const Guid& id) {
    return std::ranges::find_if(list, [&](auto& one) { return value(one).id == id; });
}
template <class List> auto at(List& list, BoardCoordinates coordinates) {
    return std::ranges::find_if(list, [&](auto& one) { return value(one).coordinates == coordinates; });
}
// For a pawn the result shares ownership with the list, for an obstacle or capture point it is a
// copy; without a match it is null or empty.
template <class Result, class List> Result foundIn(const List& list, auto found) {
    return found == list.end() ? Result{} : Result(*found);
}
template <class List> void removeFirst(List& list, const Guid& id) {
    if (auto found = withId(list, id); found != list.end()) list.erase(found);
}
// Expects ids that the list doesn't hold yet, because look-ups and removals by id stop at the
// first match.
void add(auto& list, const std::vector<wire::GameplayPawn>& pawns) {
    for (auto& pawn : pawns) list.push_back(std::make_shared<ServerPawn>(ServerPawn::From(pawn)));
}
void clear(auto& list, Player player) {
    std::erase_if(list, [&](auto& pawn) { return pawn->player == player; });
}

}

ServerPawn ServerPawn::From(const wire::GameplayPawn& pawn) {
    ServerPawn made;
    // Later changes go only to the pawn's own fields: after a move, ref->coordinates still names
    // the place from the record.
    made.ref = std::make_shared<const wire::GameplayPawn>(pawn);
    made.id = pawn.id;
    made.coordinates = pawn.coordinates;
    made.type = pawn.type;
    made.player = pawn.player;
    made.skills = pawn.skills;
    made.skillStates = pawn.skillStates;
    made.statusEffects = pawn.statusEffects;
    made.attributes = items::PawnAttributes::From(pawn);
    made._inactive = pawn.inactive;
    return made;
}

// The flag and the effects count separately: setInactive(false) doesn't free a pawn while an
// effect marked inactive is still on it.
bool ServerPawn::Inactive() const {
    return _inactive || std::ranges::any_of(statusEffects, &wire::StatusEffect::inactive);
}
const wire::SkillState* ServerPawn::skillState(wire::SkillType wanted) const {
    auto found = std::ranges::find(skillStates, wanted, &wire::SkillState::type);
    return found == skillStates.end() ? nullptr : &*found;
}
const wire::StatusEffect* ServerPawn::statusEffect(wire::StatusEffectType wanted) const {
    auto found = std::ranges::find(statusEffects, wanted, &wire::StatusEffect::type);
    return found == statusEffects.end() ? nullptr : &*found;
}

ServerState::ServerState() {
    // Nobody has set slots for Player::None at this point, so the call falls through to the
    // default of eight locked slots, with which both sides start.
    for (auto player : {Player::A, Player::B}) _pickingSlots.set(player, GetPickingSlots(Player::None));
}

// ---- reading -------------------------------------------------------------------------------------------------------
std::vector<wire::PickingSlot> ServerState::GetPickingSlots(Player player) const {
    if (auto* slots = _pickingSlots.find(player)) return *slots;
    return std::vector(slotCount, wire::PickingSlot::AsLocked());
}
ServerState::Snapshot<ServerPawn> ServerState::GetPawn(const Guid& id) const {
    return foundIn<Snapshot<ServerPawn>>(_pawns, withId(_pawns, id));
}
ServerState::Snapshot<ServerPawn> ServerState::GetPawnAt(BoardCoordinates coordinates) const {
    return foundIn<Snapshot<ServerPawn>>(_pawns, at(_pawns, coordinates));
}
ServerState::Snapshot<ServerPawn> ServerState::GetGhost(const Guid& id) const {
    return foundIn<Snapshot<ServerPawn>>(_ghosts, withId(_ghosts, id));
}
ServerState::Snapshot<ServerPawn> ServerState::GetGhostAt(BoardCoordinates coordinates) const {
    return foundIn<Snapshot<ServerPawn>>(_ghosts, at(_ghosts, coordinates));
}
std::optional<ServerObstacle> ServerState::GetObstacle(const Guid& id) const {
    return foundIn<std::optional<ServerObstacle>>(_obstacles, withId(_obstacles, id));
}
std::optional<ServerObstacle> ServerState::GetObstacleAt(BoardCoordinates coordinates) const {
    return foundIn<std::optional<ServerObstacle>>(_obstacles, at(_obstacles, coordinates));
}
std::optional<ServerCapturePoint> ServerState::GetCapturePoint(const Guid& id) const {
    return foundIn<std::optional<ServerCapturePoint>>(_capturePoints, withId(_capturePoints, id));
}
std::optional<ServerCapturePoint> ServerState::GetCapturePointAt(BoardCoordinates coordinates) const {
    // A point has coordinates only when its zone is a single place, so one with a zone of three
    // can be found by id but not here.
    for (auto& point : _capturePoints)
        if (point.coordinates() == coordinates) return point;
    return {};
}
ServerPawn* ServerState::pawn(const Guid& id) {
    auto found = withId(_pawns, id);
    if (found == _pawns.end()) return nullptr;
    // The list itself accounts for one owner, so a count above one means that a snapshot is out;
    // that one keeps the old pawn while the list gets a copy to write to.
    if (found->use_count() > 1) *found = std::make_shared<ServerPawn>(**found);
    return found->get();
}

// ---- filling -------------------------------------------------------------------------------------------------------
void ServerState::AddCapturePoints(const std::vector<board::CapturePoint>& points) {
    for (auto& point : points) _capturePoints.push_back(ServerCapturePoint::From(point));
}
void ServerState::CapturePoint(BoardCoordinates coordinates, Player player) {
    for (auto& point : _capturePoints)
        if (point.coordinates() == coordinates) {
            point.capturedBy = player;
            return;
        }
}
void ServerState::AddObstacles(const std::vector<board::Obstacle>& obstacles) {
    for (auto& obstacle : obstacles) _obstacles.push_back(ServerObstacle::From(obstacle));
}
void ServerState::ClearGhosts(Player player) { clear(_ghosts, player); }
void ServerState::AddGhosts(const std::vector<wire::GameplayPawn>& ghosts) { add(_ghosts, ghosts); }
void ServerState::RemoveGhosts(const std::vector<wire::GameplayPawn>& ghosts) {
    for (auto& ghost : ghosts) RemoveGhost(ghost.id);
}
void ServerState::RemoveGhost(const Guid& id) { removeFirst(_ghosts, id); }
void ServerState::ClearPawns(Player player) { clear(_pawns, player); }
void ServerState::AddPawns(const std::vector<wire::GameplayPawn>& pawns) { add(_pawns, pawns); }

// ---- answers -------------------------------------------------------------------------------------------------------
void ServerState::ChangeTurn(Player player, int newStamina) {
    stamina = newStamina;
    _activePlayer = player;
    for (std::size_t i = 0; i < _pawns.size(); ++i) {
        // Pawns of both sides are reset, not just those of the player on turn, and by way of
        // pawn(), so snapshots from the last turn keep their range.
        auto& ready = *pawn(_pawns[i]->id);
        ready.setInactive(false);
        ready.attributes.setRange(ready.attributes.maxRange());
    }
}
void ServerState::Reposition(const Guid& id, BoardCoordinates coordinates, int range) {
    auto* moved = pawn(id);
    if (!moved) return;
    moved->coordinates = coordinates;
    moved->attributes.setRange(range);
}
void ServerState::SetInactive(const Guid& id, bool inactive) {
    if (auto* found = pawn(id)) found->setInactive(inactive);
}
// Replaces the whole list, so an effect missing from the new one is gone, and with it its hold in
// Inactive().
void ServerState::SetStatusEffects(const Guid& id, std::vector<wire::StatusEffect> effects) {
    if (auto* found = pawn(id)) found->statusEffects = std::move(effects);
}
void ServerState::SetSkillStates(const Guid& id, std::vector<wire::SkillState> skills) {
    if (auto* found = pawn(id)) found->skillStates = std::move(skills);
}

void ServerState::SetHitpoints(const Guid& id, wire::TargetType type, std::optional<int> hitpoints) {
    if (!hitpoints) return;
    if (type == wire::TargetType::Obstacle) {
        auto obstacle = withId(_obstacles, id);
        if (obstacle == _obstacles.end() || !obstacle->behaviours.destructible) return;
        auto& destructible = *obstacle->behaviours.destructible;
        // With a maximum of 5, a value of 7 becomes 5 and -2 becomes 0. The inner max keeps the
        // upper bound from falling below 0, for which std::clamp is undefined.
        destructible.hitpoints = std::clamp(*hitpoints, 0, std::max(0, destructible.maxHitpoints));
        if (destructible.destroyed()) removeFirst(_obstacles, id);
    } else if (type == wire::TargetType::Pawn) {
        auto* hit = pawn(id);
        if (!hit) return;
        hit->attributes.setHitpoints(*hitpoints);
        // The list lets go of the pawn here; whoever took a snapshot earlier can still read it,
        // with the hitpoints it had then.
        if (hit->Killed()) removeFirst(_pawns, id);
    }
}

void ServerState::ApplyHitpoints(const wire::Attack& attack) {
    // Hitpoints are set as totals, not subtracted, so the last one written stands. If a hit leaves
    // a pawn at 40 and the attack it sets off leaves it at 15, the nested one has to come later,
    // or the pawn would end at 40.
    std::vector<const wire::Attack*> nested;
    for (auto& hit : attack.hits) {
        auto attacker = hit.Hitpoints(attack.attacker), target = hit.Hitpoints(hit.target);
        SetHitpoints(attack.attacker, hit.targetType, attacker);
        SetHitpoints(hit.target, hit.targetType, target);
        for (auto& effect : hit.effects)
            if (effect.attack) nested.push_back(&*effect.attack);
    }
    for (auto* next : nested) ApplyHitpoints(*next);
}

}
