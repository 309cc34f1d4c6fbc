/*
 * Puts status effects on pawns, counts them down at changes of turn and lets them alter a hit. A
 * table gives each kind its moment of counting, what it forbids and which effects it ousts. Apply
 * and Tick change the pawn directly, while Attack and Defend mainly rewrite the hit they are
 * given. Numbers come from the configuration, with 1 for what is missing there.
 */
#include "rules/StatusEffects.h"

#include "rules/HitBuilder.h"

namespace tindlewick::rules {
namespace {
using enum StatusEffectType;
using gameplay::HitBuilder, gameplay::HitEffectBuilder;
using wire::HitEffectSourceType, wire::HitEffectType, wire::HitType;

// One row of the table. Applying the effect first removes those of the types in `replaces`, and
// `defied` means that a pawn with Defiance refuses it.
struct Kind {
    StatusEffectType type;
    TickOn tickOn;
    bool canMove, canAttack;
    std::vector<StatusEffectType> replaces;
    bool defied;
};

// What binds a pawn lasts until its own turn is over, and a defiance until the opponent's is. A fire burns when the
// turn begins: at its end the pawn may still heal itself, and the two would be told in the wrong order.
const Kind* kindOf(StatusEffectType type) {
    // Stun and Sleep oust each other and themselves, so a pawn carries one of the two at a time.
    // Burn replaces nothing, so several can burn side by side. Defiance is itself defied: a second
    // one is refused while the first lasts.
    static const Kind kinds[] = {
        {Stun, TickOn::PlayerTurnEnd, false, false, {Stun, Sleep}, true},
        {Defiance, TickOn::OpponentTurnEnd, true, true, {}, true},
        {Burn, TickOn::PlayerTurnStart, true, true, {}, false},
        {Freeze, TickOn::PlayerTurnEnd, false, true, {Freeze}, false},
        {Sleep, TickOn::PlayerTurnEnd, false, false, {Sleep, Stun}, true},
        {Curse, TickOn::PlayerTurnEnd, true, true, {Curse}, false},
    };
    auto* kind = std::ranges::find(kinds, type, &Kind::type);
    return kind == std::end(kinds) ? nullptr : kind;
}

bool isBlow(const wire::Hit::Effect& effect) {
    return effect.type == HitEffectType::Damage && effect.sourceType == HitEffectSourceType::Pawn;
}
}

// A missing definition and a missing key both give 1, which leaves a number multiplied by it as it
// is.
float StatusEffectsService::value(StatusEffectType type, const char* key) const {
    auto* definition = rules.gameplay.statusEffectConstants.definitions.find(type);
    return definition ? valueOf(definition->floatMetadata, key) : 1;
}

bool StatusEffectsService::Apply(StatusEffectType type, int duration, PawnState& pawn) const {
    auto* kind = kindOf(type);
    // The refusal comes before anything is erased, so a refused effect leaves the pawn untouched.
    if (!kind || (kind->defied && pawn.has(Defiance))) return false;
    std::erase_if(pawn.statusEffects,
                  [&](auto& other) { return std::ranges::find(kind->replaces, other.type) != kind->replaces.end(); });
    // The duration is stored twice: one counts down, the other keeps the full length, by which
    // Tick knows the first count.
    pawn.statusEffects.push_back(
        {Guid::random(rules.random), type, duration, duration, kind->canMove, kind->canAttack});
    return true;
}

std::optional<wire::Hit> StatusEffectsService::Tick(bool start, const MatchState& state, wire::StatusEffect& effect,
                                                    PawnState& owner) const {
    auto* kind = kindOf(effect.type);
    if (!kind || !ShouldTick(kind->tickOn, start, state, owner)) return {};

    // Must be read before the count goes down: 2 of 2 is the first time, 1 of 2 is not. The first
    // count of a sleep never ends it early.
    bool first = effect.duration == effect.maxDuration;
    --effect.duration;
    if (effect.type == Sleep && !first && rules.random.value() > value(Sleep, "wakeChanceOnTurnChange"))
        effect.duration = 0;
    if (effect.type != Burn) return {};

    // A share of the maximum, not of what is left, so a burn does not weaken along with its pawn.
    int damage = items::wholeDown(value(Burn, "damage") * float(owner.ref->maxHitpoints));
    // The hitpoints must be set before the hit is built, as it reads from the owner whether this
    // killed it and what remains.
    owner.setHitpoints(owner.hitpointsAfter(-std::int64_t(damage)));
    return HitBuilder::Target(owner.id, TargetType::Pawn)
        .Type(owner.killed() ? HitType::Kill : HitType::Hit)
        .WithEffect(HitEffectType::Damage)
        .Source(owner.id, HitEffectSourceType::StatusEffect)
        .StatusEffect(Burn)
        .Target(owner.id, TargetType::Pawn)
        .Value(damage)
        .Hitpoints(owner.hitpoints)
        .Return()
        .Build();
}

void StatusEffectsService::Attack(StatusEffectType type, PawnState& attacker, wire::Hit& hit) const {
    if (type != Curse) return;
    int dealt = 0;
    for (auto& effect : hit.effects)
        if (isBlow(effect)) dealt += effect.value;
    // Taken from the blows as they stand in the hit now, so when Defend runs afterwards, a
    // Defiance does not lessen the recoil.
    int recoil = items::wholeDown(value(Curse, "damageMultiplier") * float(dealt));
    // Appended after the loop, so the recoil does not count itself. Its source is a status effect,
    // so isBlow passes over it. The attacker's own hitpoints are not changed here, only foretold
    // in the hit.
    hit.effects.push_back({.type = HitEffectType::Damage,
                           .sourceType = HitEffectSourceType::StatusEffect,
                           .source = attacker.id,
                           .targetType = TargetType::Pawn,
                           .target = attacker.id,
                           .value = recoil,
                           .hitpoints = attacker.hitpointsAfter(-std::int64_t(recoil)),
                           .statusEffect = Curse});
}

void StatusEffectsService::Defend(StatusEffectType type, PawnState& attacker, PawnState& target, wire::Hit& hit) const {
    // Whoever kills a cursed pawn takes over the curse for the turns it had left, in place of a
    // curse of its own.
    if (type == Curse && hit.type == HitType::Kill) {
        auto curse = std::ranges::find(target.statusEffects, Curse, &wire::StatusEffect::type);
        if (curse != target.statusEffects.end()) Apply(Curse, curse->duration, attacker);
    }
    if (type == Defiance)
        for (auto& effect : hit.effects) {
            if (!isBlow(effect)) continue;
            // The sums are made in 64 bits and cut to the range of the pawn before they become int
            // again.
            auto within = [&](std::int64_t hitpoints) {
                return int(std::clamp<std::int64_t>(hitpoints, 0, target.ref->maxHitpoints));
            };
            // The hit holds what is left after the full blow, so that is undone first. With 12
            // left after a blow of 6 there were 18, and a blow lessened to 3 leaves 15.
            int before = within(std::int64_t(effect.hitpoints) + effect.value);
            effect.value = items::wholeDown(value(Defiance, "damageMultiplier") * float(effect.value));
            effect.hitpoints = within(std::int64_t(before) - effect.value);
        }
    if (type == Sleep && hit.type != HitType::Kill && rules.random.value() > value(Sleep, "wakeChanceOnAttack"))
        std::erase_if(target.statusEffects, [](auto& effect) { return effect.type == Sleep; });
}

}
