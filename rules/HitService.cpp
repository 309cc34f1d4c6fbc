/*
 * Deals hits to pawns and obstacles and records what came of them. A hit names the hitpoints it
 * leaves, take copies them to the pawn, and the status effects of both pawns may then change the
 * hit. An obstacle that breaks may blow up, which leads back into hitObstacle for its neighbours,
 * and the nested attacks record that chain. Fallen pawns and broken obstacles leave the state on
 * the way, so references into its lists must not be relied on across these calls.
 */
#include "rules/HitService.h"

#include "rules/HitBuilder.h"
#include "rules/StatusEffects.h"

namespace tindlewick::rules {
using gameplay::AttackBuilder, gameplay::HitBuilder;
using wire::HitEffectSourceType, wire::HitEffectType, wire::HitType;

namespace {
void take(const wire::Hit& hit, PawnState& pawn) {
    // A hit that says nothing of this pawn leaves its hitpoints alone.
    if (auto hitpoints = hit.Hitpoints(pawn.id)) pawn.setHitpoints(*hitpoints);
}
std::vector<StatusEffectType> typesOf(const PawnState& pawn) {
    // A copy of the types, because the loops over it call effects that can change the pawn's own
    // list.
    std::vector<StatusEffectType> types;
    for (auto& effect : pawn.statusEffects) types.push_back(effect.type);
    return types;
}
board::Adjacency reachOf(board::ObstacleExplosiveType type) {
    switch (type) {
    case board::ObstacleExplosiveType::X: return board::Adjacency::Diagonal;
    case board::ObstacleExplosiveType::Cross: return board::Adjacency::Orthogonal;
    default: return board::Adjacency::Surround;
    }
}
}

wire::Hit HitService::PawnHit(MatchState& state, PawnState& attacker, PawnState& target, wire::Hit hit) const {
    StatusEffectsService effects{rules};
    // Both pawns take the hit's numbers before the effects run, since killed() decides below which
    // effects still answer.
    take(hit, target);
    take(hit, attacker);

    // An effect may end here or replace another, and then has no say any more.
    if (!attacker.killed()) {
        for (auto type : typesOf(attacker))
            if (attacker.has(type)) effects.Attack(type, attacker, hit);
        take(hit, attacker);
    }
    // Of the fallen only the curse still answers: it goes over to who struck them down.
    for (auto type : typesOf(target))
        if (target.has(type) && (!target.killed() || type == StatusEffectType::Curse))
            effects.Defend(type, attacker, target, hit);
    take(hit, target);

    // Falling waits until the effects of both sides have run, so Defend still gets two pawns that
    // are on the board.
    if (target.killed()) Kill(state, target);
    if (attacker.killed()) Kill(state, attacker);
    return hit;
}

void HitService::Kill(MatchState& state, const PawnState& target) const {
    // A pawn that is already off the board is not counted a second time.
    if (state.pawn(target.id) != &target) return;
    // An attacker that falls on its own turn brings nobody a kill.
    if (target.player() != state.currentPlayer) ++state.player(state.currentPlayer).kills;
    state.remove(target);
}

std::optional<wire::Hit> HitService::ObstacleHit(MatchState& state, const PawnState& attacker,
                                                 const Guid& target) const {
    return hitObstacle(state, attacker.id, HitEffectSourceType::Pawn, target, {});
}

std::optional<wire::Hit> HitService::hitObstacle(MatchState& state, const Guid& source, HitEffectSourceType sourceType,
                                                 const Guid& target, std::optional<BoardCoordinates> spared) const {
    auto* obstacle = state.obstacle(target);
    if (!obstacle || !obstacle->behaviours.destructible) return {};
    auto& left = *obstacle->behaviours.destructible;
    left = left.Damage(1);

    auto hit = HitBuilder::Target(target, TargetType::Obstacle).Type(left.destroyed() ? HitType::Kill : HitType::Hit);
    auto damage = hit.WithEffect(HitEffectType::Damage)
                      .Source(source, sourceType)
                      .Target(target, TargetType::Obstacle)
                      .Value(1)
                      .Hitpoints(left.hitpoints);
    if (left.destroyed()) {
        // The blast gets a copy of the obstacle, because nested breaks erase from state.obstacles
        // and shift what a reference points to.
        auto& explosive = obstacle->behaviours.explosive;
        if (explosive && explosive->type != board::ObstacleExplosiveType::None)
            damage.SubAttack(explode(state, source, ObstacleState(*obstacle), spared));
        // Found by id again, as nested breaks may have moved the entries.
        std::erase_if(state.obstacles, [&](auto& other) { return other.id == target; });
    }
    return damage.Return().Build();
}

wire::Attack HitService::explode(MatchState& state, const Guid& source, const ObstacleState& obstacle,
                                 std::optional<BoardCoordinates> spared) const {
    // The spared square is that of the obstacle whose blast broke this one: when A sets off B, the
    // blast of B leaves out the square of A.
    std::vector<Target> targets;
    for (auto square : obstacle.coordinates.Adjacent(reachOf(obstacle.behaviours.explosive->type)))
        if (auto target = Target::From(square, state); target.isValid() && square != spared) targets.push_back(target);
    // Pawns go first because a target holds a pointer to its pawn. Blasts nested in the obstacles
    // can take pawns off the board, and by then these pointers have been used.
    std::ranges::stable_partition(targets, [](auto& target) { return target.pawn; });

    auto attack = AttackBuilder::From(source);
    for (auto& target : targets) {
        // Stays empty for a pawn that has fallen or an obstacle that is gone by now, and then the
        // attack tells nothing of it.
        std::optional<wire::Hit> hit;
        if (target.pawn) hit = hitByExplosion(state, obstacle.id, *target.pawn);
        // One that is blowing up itself stands until its blast is over: obstacles in a ring would never end.
        else if (auto* other = state.obstacle(target.id);
                 other && other->behaviours.destructible && !other->behaviours.destructible->destroyed())
            hit = hitObstacle(state, obstacle.id, HitEffectSourceType::Obstacle, target.id, obstacle.coordinates);
        if (hit) attack.Hit(std::move(*hit));
    }
    return attack.Build();
}

std::optional<wire::Hit> HitService::hitByExplosion(MatchState& state, const Guid& obstacle, PawnState& pawn) const {
    if (pawn.killed()) return {};
    // Goes by the maximum, not by what is left: a factor of 0.25 on a maximum of 40 takes 10, from
    // a pawn with 40 left as from one with 15.
    int damage = items::wholeDown(rules.gameplay.explosions.explosionDamagePercent * float(pawn.ref->maxHitpoints));
    pawn.setHitpoints(pawn.hitpointsAfter(-std::int64_t(damage)));
    if (pawn.killed()) state.remove(pawn);
    return HitBuilder::Target(pawn.id, TargetType::Pawn)
        .Type(pawn.killed() ? HitType::Kill : HitType::Hit)
        .WithEffect(HitEffectType::Damage)
        .Source(obstacle, HitEffectSourceType::Obstacle)
        .Target(pawn.id, TargetType::Pawn)
        .Value(damage)
        .Hitpoints(pawn.hitpoints)
        .Return()
        .Build();
}

wire::StatusEffects effectsOf(std::span<const PawnState* const> pawns) {
    wire::StatusEffects effects;
    for (auto* pawn : pawns) effects.set(pawn->id, pawn->statusEffects);
    return effects;
}

}
