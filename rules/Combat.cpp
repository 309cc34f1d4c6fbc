/*
 * Works out what a blow or a heal amounts to, and turns the amount into a hit that tells the
 * outcome. The two steps are apart, so the same hit can be built from a rolled or an estimated
 * blow. The pawns are read and not changed: the hitpoints in a hit are those that its target would
 * have afterwards. The numbers come from the pawn's record, the current hitpoints from its state.
 */
#include "rules/Combat.h"

#include "rules/HitBuilder.h"

namespace tindlewick::rules {
namespace {
using gameplay::HitBuilder;
using wire::HitEffectSourceType, wire::HitEffectType, wire::HitType;

/// A pawn's record read as attributes, without making any.
struct Attributes : items::IAttributeHolder {
    // A reference, so this must not outlive the pawn's record. Here it is made for a single call.
    const wire::GameplayPawn& pawn;
    explicit Attributes(const PawnState& state) : pawn(*state.ref) {}
    items::AttributeNumbers numbers() const override {
        return {.attack = pawn.attack,
                .defense = pawn.defense,
                .accuracy = pawn.accuracy,
                .critical = pawn.critical,
                .lifeSteal = pawn.lifesteal};
    }
    float GetTypeModifier(PawnType type) const override {
        auto* modifier = pawn.typeBonus.find(type);
        // A class without an entry gets the neutral factor 1.
        return modifier ? *modifier : 1;
    }
};

Blow blow(items::DamageResult result) { return {result.damage, result.lifeSteal, result.critical}; }
}

Blow rolledDamage(const Rules& rules, const PawnState& attacker, const PawnState& target, int distance) {
    // A match without chance takes the estimate, with the same distance, and draws nothing from
    // the random source.
    if (rules.isCertain) return estimatedDamage(rules, attacker, target, distance);
    return blow(items::ComputeDamage(Attributes(attacker), Attributes(target), target.type(),
                                     rules.gameplay.damageConstants, distance, rules.random));
}
Blow estimatedDamage(const Rules& rules, const PawnState& attacker, const PawnState& target, int distance) {
    return blow(items::ComputeEstimatedDamage(Attributes(attacker), Attributes(target), target.type(),
                                              rules.gameplay.damageConstants, distance));
}
Blow rolledHeal(const Rules& rules, const PawnState& healer) {
    auto heal = items::ComputeHeal(Attributes(healer), rules.gameplay.healConstants, rules.random);
    return {.amount = heal.heal, .critical = heal.critical};
}
int estimatedHeal(const Rules& rules, const PawnState& healer, const PawnState& target) {
    auto hurt = items::PawnAttributes::From(*target.ref);
    // The record doesn't follow the fight, so the present hitpoints are put in before the
    // estimate.
    hurt.setHitpoints(target.hitpoints);
    return items::ComputeEstimatedHeal(Attributes(healer), hurt, rules.gameplay.healConstants).heal;
}

wire::Hit damageHit(const PawnState& attacker, const PawnState& target, Blow blow) {
    // Widened before the sign is turned, because the smallest int has no positive counterpart. A
    // blow that leaves 0 is a kill, one that leaves 1 is a hit.
    int left = target.hitpointsAfter(-std::int64_t(blow.amount));
    auto hit = HitBuilder::Target(target.id, TargetType::Pawn)
                   .Critical(blow.critical)
                   .Type(left < 1 ? HitType::Kill : HitType::Hit)
                   .WithEffect(HitEffectType::Damage)
                   .Source(attacker.id, HitEffectSourceType::Pawn)
                   .Target(target.id, TargetType::Pawn)
                   .Value(blow.amount)
                   .Hitpoints(left)
                   .Return();
    // The stolen life is a second effect in the same hit, after the damage, with the attacker as
    // both source and target.
    if (blow.lifeSteal > 0 && !attacker.fullHealth())
        hit.WithEffect(HitEffectType::Heal)
            .Source(attacker.id, HitEffectSourceType::Pawn)
            .Target(attacker.id, TargetType::Pawn)
            .Value(blow.lifeSteal)
            .Hitpoints(attacker.hitpointsAfter(blow.lifeSteal))
            .Attribute(items::Attribute::Lifesteal)
            .Return();
    return hit.Build();
}

wire::Hit healHit(const PawnState& healer, const PawnState& target, Blow heal) {
    return HitBuilder::Target(target.id, TargetType::Pawn)
        .Critical(heal.critical)
        .Type(HitType::Heal)
        .WithEffect(HitEffectType::Heal)
        .Source(healer.id, HitEffectSourceType::Pawn)
        .Target(target.id, TargetType::Pawn)
        .Value(heal.amount)
        .Hitpoints(target.hitpointsAfter(heal.amount))
        .Return()
        .Build();
}

std::vector<Target> lineTo(MatchState& state, BoardCoordinates origin, BoardCoordinates target) {
    std::vector<Target> line;
    auto sign = [](int value) { return (value > 0) - (value < 0); };
    for (auto c = origin; c != target;) {
        // The direction is taken anew at every square, so the line runs diagonally until it shares
        // a row or column with the target, then straight. From (2, 2) to (5, 3) it visits (3, 3),
        // (4, 3) and (5, 3). Equal squares give an empty line.
        c = c + BoardCoordinates{sign(target.row - c.row), sign(target.column - c.column)};
        if (auto found = Target::From(c, state); found.isValid()) line.push_back(found);
    }
    return line;
}

}
