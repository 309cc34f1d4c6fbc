#pragma once

#include "protocol/Configuration.h"
#include "protocol/MatchRecords.h"

// The live attributes of a pawn, and the formulas of a fight.
namespace tindlewick {
class Random;
}

namespace tindlewick::items {

/// An event that stays with its object when that is copied.
template <class... A> struct OwnEvent : Event<A...> {
    OwnEvent() = default;
    OwnEvent(const OwnEvent&) {}
    OwnEvent& operator=(const OwnEvent&) { return *this; }
};

/// Authored once for each class as a template that never changes; a match works on copies.
class PawnAttributes : public IAttributeHolder {
public:
    PawnAttributes Clone() const;
    PawnAttributes With(const std::vector<const IAttributeHolder*>& items) const;
    /// Every value of the other one that is above 0 takes the place of ours.
    PawnAttributes Override(const IAttributeHolder& override) const;
    static PawnAttributes From(const IAttributeHolder& holder, int maxHitpoints, int maxRange);
    static PawnAttributes From(const wire::GameplayPawn& pawn);

    AttributeNumbers numbers() const override;
    float GetTypeModifier(PawnType type) const override;
    int hitpoints() const { return _hitpoints; }
    int maxHitpoints() const { return _maxHitpoints; }
    int range() const { return _range; }
    int maxRange() const { return _maxRange; }
    bool fullHealth() const { return _hitpoints == _maxHitpoints; }
    bool killed() const { return _hitpoints < 1; }

    // Both clamp, tell old and new, and do nothing to a template.
    void setHitpoints(int value);
    void setRange(int value);
    OwnEvent<int, int> OnHitpointsUpdated, OnRangeUpdated;

private:
    void MergeTypeModifier(const IAttributeHolder& item, PawnType type);

    std::int32_t _ancientPower = 0, _initiative = 0, _maxRange = 0, _range = 0, _maxHitpoints = 0, _hitpoints = 0,
                 _attack = 0, _defense = 0, _selfHeal = 0;
    float _evasion = 0, _accuracy = 0, _critical = 0, _lifeSteal = 0;
    std::int32_t _nftCount = 0;
    Map<PawnType, float> _typeModifiers;
    FIELDS(_ancientPower, _initiative, _maxRange, _range, _maxHitpoints, _hitpoints, _attack, _defense, _selfHeal,
           _evasion, _accuracy, _critical, _lifeSteal, _nftCount, _typeModifiers)

    bool _isCopy = false;
};

/// What no whole number can hold becomes the nearest that can: a defense of 0 gives an infinite damage.
int wholeDown(float value);

struct DamageResult {
    bool critical = false;
    int damage = 0, lifeSteal = 0;
};
struct HealResult {
    bool critical = false;
    int heal = 0;
};

// Rolls draw the range first, then the critical chance; nothing for a commander, who always loses the same.
DamageResult ComputeDamage(const IAttributeHolder& attacker, const IAttributeHolder& target, PawnType targetType,
                           const wire::DamageConstants& constants, int distanceToTarget, Random& random);
HealResult ComputeHeal(const IAttributeHolder& healer, const wire::HealConstants& constants, Random& random);

// What can be relied on: the lower end of the range, never critical.
DamageResult ComputeEstimatedDamage(const IAttributeHolder& attacker, const IAttributeHolder& target, PawnType type,
                                    const wire::DamageConstants& constants, int distanceToTarget);
HealResult ComputeEstimatedHeal(const IAttributeHolder& healer, const PawnAttributes& target,
                                const wire::HealConstants& constants);

float ComputeHitChance(const IAttributeHolder& attacker);
int NormalizeAttack(const IAttributeHolder& attributes);

/// The sum of a pawn's items, raised by the share of them that is backed by tokens.
ItemAttributeAggregate ApplyBlessedBonus(const ItemAttributeAggregate& sum,
                                         const wire::ItemCalculationConstants& constants);

}
