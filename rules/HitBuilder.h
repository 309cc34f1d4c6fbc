/*
 * Builders that let an attack with its hits and their effects, or a move, be written as one nested
 * chain. An inner builder keeps a pointer or reference to the outer one and hands its result over
 * in Return, so the outer one has to stay alive and in place until then. Temporaries do so within
 * one expression; a chain cut into several statements needs the outer builder in a named variable.
 */
#pragma once

#include "protocol/MatchResponses.h"

// Attacks, hits and moves put together in one sentence:
//
//     AttackBuilder::From(knight).Hit(archer, Pawn).Type(HitType::Kill)
//         .WithEffect(HitEffectType::Damage).Source(knight, HitEffectSourceType::Pawn).Value(40).Return()
//         .Return().Build()
namespace tindlewick::gameplay {

using wire::HitEffectSourceType, wire::HitEffectType, wire::HitType, wire::TargetType;

class AttackBuilder;
class HitEffectBuilder;

class HitBuilder {
public:
    // No attack stands behind this hit, so it ends with Build; Return would follow a null pointer.
    static HitBuilder Target(Guid id, TargetType type) { return {nullptr, id, type}; }

    HitEffectBuilder WithEffect(HitEffectType type);    ///< ends with its Return
    HitBuilder& WithEffect(wire::Hit::Effect effect);
    HitBuilder& Critical(bool value);
    HitBuilder& Type(HitType value);

    wire::Hit Build() const { return _hit; }
    AttackBuilder& Return();    ///< adds the hit to the attack that began it

private:
    friend AttackBuilder;
    HitBuilder(AttackBuilder* attack, Guid id, TargetType type) : _attack(attack) {
        _hit.target = id, _hit.targetType = type;
    }
    // Not owned, and null for a hit begun with Target.
    AttackBuilder* _attack;
    wire::Hit _hit;
};

class HitEffectBuilder {
public:
    HitEffectBuilder(HitBuilder& hit, HitEffectType type) : _hit(hit) {
        // An effect aims at a pawn unless Target says otherwise. The target id has no such preset.
        _effect.type = type, _effect.targetType = TargetType::Pawn;
    }
    HitEffectBuilder& Source(Guid id, HitEffectSourceType type);
    HitEffectBuilder& Target(Guid id, TargetType type);
    HitEffectBuilder& Value(int value);
    HitEffectBuilder& Hitpoints(int value);
    // These two are a source of their own: name them after Source.
    HitEffectBuilder& StatusEffect(wire::StatusEffectType type);
    HitEffectBuilder& Attribute(items::Attribute attribute);
    HitEffectBuilder& SubAttack(wire::Attack attack);

    wire::Hit::Effect Build() const { return _effect; }
    // Moves the effect out, so it is called once and last.
    HitBuilder& Return() { return _hit.WithEffect(std::move(_effect)); }

private:
    HitBuilder& _hit;
    wire::Hit::Effect _effect;
};

class AttackBuilder {
public:
    static AttackBuilder From(Guid attacker) { return AttackBuilder(attacker); }

    HitBuilder Hit(Guid id, TargetType type) { return {this, id, type}; }    ///< ends with its Return
    AttackBuilder& Hit(wire::Hit hit);
    AttackBuilder& Hits(std::vector<wire::Hit> hits);

    // Gives a copy, which can also go into an effect through SubAttack.
    wire::Attack Build() const { return _attack; }
    wire::AttackResponse Build(int stamina, bool inactive, wire::StatusEffects statusEffects = {}) const;

private:
    explicit AttackBuilder(Guid attacker) { _attack.attacker = attacker; }
    wire::Attack _attack;
};

class MoveBuilder {
public:
    static MoveBuilder From(Guid mover) { return MoveBuilder(mover); }

    MoveBuilder& Path(std::vector<board::BoardCoordinates> steps);
    /// Where the way began is for the caller to add.
    wire::MovePawnResponse Response(int stamina, int range, wire::StatusEffects statusEffects = {}) const;

private:
    explicit MoveBuilder(Guid mover) : _mover(mover) {}
    Guid _mover;
    std::vector<board::BoardCoordinates> _path;
};

}
