/*
 * Fills in the wire structures for attacks, hits and moves step by step. An effect's Return pushes
 * it into its hit, and a hit's Return pushes the hit into its attack, so a part that never gets
 * there is missing from the result. The setters hand back the builder itself, which keeps a chain
 * working on the same object.
 */
#include "rules/HitBuilder.h"

namespace tindlewick::gameplay {

HitEffectBuilder HitBuilder::WithEffect(HitEffectType type) { return {*this, type}; }
HitBuilder& HitBuilder::WithEffect(wire::Hit::Effect effect) {
    _hit.effects.push_back(std::move(effect));
    return *this;
}
HitBuilder& HitBuilder::Critical(bool value) {
    _hit.critical = value;
    return *this;
}
HitBuilder& HitBuilder::Type(HitType value) {
    _hit.type = value;
    return *this;
}
// The hit is moved out, so this is the last call on the builder.
AttackBuilder& HitBuilder::Return() { return _attack->Hit(std::move(_hit)); }

HitEffectBuilder& HitEffectBuilder::Source(Guid id, HitEffectSourceType type) {
    _effect.source = id, _effect.sourceType = type;
    return *this;
}
HitEffectBuilder& HitEffectBuilder::Target(Guid id, TargetType type) {
    _effect.target = id, _effect.targetType = type;
    return *this;
}
HitEffectBuilder& HitEffectBuilder::Value(int value) {
    _effect.value = value;
    return *this;
}
HitEffectBuilder& HitEffectBuilder::Hitpoints(int value) {
    _effect.hitpoints = value;
    return *this;
}
HitEffectBuilder& HitEffectBuilder::StatusEffect(wire::StatusEffectType type) {
    // Overwrites the source type but leaves the source id, so an earlier Source still says who it
    // was.
    _effect.statusEffect = type, _effect.sourceType = HitEffectSourceType::StatusEffect;
    return *this;
}
HitEffectBuilder& HitEffectBuilder::Attribute(items::Attribute attribute) {
    _effect.attribute = attribute, _effect.sourceType = HitEffectSourceType::Attribute;
    return *this;
}
HitEffectBuilder& HitEffectBuilder::SubAttack(wire::Attack attack) {
    _effect.attack = std::move(attack);
    return *this;
}

AttackBuilder& AttackBuilder::Hit(wire::Hit hit) {
    _attack.hits.push_back(std::move(hit));
    return *this;
}
AttackBuilder& AttackBuilder::Hits(std::vector<wire::Hit> hits) {
    // Picks the overload for a finished hit, which appends: hits already there stay in front.
    for (auto& hit : hits) Hit(std::move(hit));
    return *this;
}
wire::AttackResponse AttackBuilder::Build(int stamina, bool inactive, wire::StatusEffects statusEffects) const {
    return {_attack, std::move(statusEffects), inactive, stamina};
}

MoveBuilder& MoveBuilder::Path(std::vector<board::BoardCoordinates> steps) {
    // Replaces the path and does not add to it.
    _path = std::move(steps);
    return *this;
}
wire::MovePawnResponse MoveBuilder::Response(int stamina, int range, wire::StatusEffects statusEffects) const {
    return {
        .mover = _mover, .steps = _path, .statusEffects = std::move(statusEffects), .range = range, .stamina = stamina};
}

}
