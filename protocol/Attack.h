#pragma once

#include "engine/base/Guid.h"
#include "protocol/Attributes.h"

// The complete outcome of one action against the board. An effect can set off a further attack, so it is a tree.
namespace tindlewick::wire {

ENUM(HitEffectType, std::int32_t, Damage = 0, Heal)
ENUM(HitEffectSourceType, std::int32_t, Pawn = 0, StatusEffect, Attribute, Obstacle)

/// What one target gained or lost in all, and the hitpoints that it has then.
struct Change {
    std::optional<std::int32_t> amount, hitpoints;
    friend bool operator==(const Change&, const Change&) = default;
};

struct Attack;

struct Hit {
    struct Effect;

    HitType type{};
    Guid target;
    TargetType targetType{};
    std::vector<Effect> effects;
    bool critical = false;

    bool IsInvolved(const Guid& id) const;    ///< by its effects; the target alone doesn't count
    std::vector<Effect> EffectsForSource(const Guid& source) const;
    std::vector<Effect> EffectsForTarget(const Guid& target) const;
    std::vector<Effect> EffectsForStatusEffects(const std::vector<Guid>& statusEffects) const;
    Change Damage(const Guid& target) const;
    Change Heal(const Guid& target) const;
    std::optional<std::int32_t> Hitpoints(const Guid& target) const;
    FIELDS(type, target, targetType, effects, critical)
};

struct Attack {
    Guid attacker;
    std::vector<Hit> hits;

    bool IsInvolved(const Guid& id) const;
    Change Damage(const Guid& target) const;
    Change Heal(const Guid& target) const;
    /// As the last hit leaves them: absent when that one doesn't concern the target.
    std::optional<std::int32_t> Hitpoints(const Guid& target) const;
    FIELDS(attacker, hits)
};

struct Hit::Effect {
    HitEffectType type{};
    HitEffectSourceType sourceType{};
    Guid source;
    TargetType targetType{};
    Guid target;
    std::int32_t value = 0, hitpoints = 0;
    std::optional<StatusEffectType> statusEffect;
    std::optional<items::Attribute> attribute;
    Box<Attack> attack;    ///< that this effect set off

    bool IsKill() const { return hitpoints < 1; }
    bool IsInvolved(const Guid& id) const { return source == id || target == id; }
    FIELDS(type, sourceType, source, targetType, target, value, hitpoints, statusEffect, attribute, attack)
};

}
