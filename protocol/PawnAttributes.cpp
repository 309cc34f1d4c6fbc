/*
 * Builds the attribute sets of pawns and computes damage, heals, stolen life and hit chances from
 * them. From with a holder makes a template that ignores the setters; Clone, With and Override
 * return working copies, and From with a GameplayPawn gives one directly. The formulas read their
 * holders through numbers() and GetTypeModifier() and return results without applying them, so the
 * caller has to pass those on to setHitpoints. Fractions are cut to whole points by wholeDown, at
 * the end of each formula.
 */
#include "protocol/PawnAttributes.h"
#include "engine/base/Random.h"

namespace tindlewick::items {

// Clamps in double because INT32_MAX has no exact float: it would round up to 2147483648, which an
// int cannot take. 52.9 gives 52, -0.5 gives -1. NaN, as from 0 attack over 0 defense, would pass
// through the clamp, so it is caught first.
int wholeDown(float value) {
    if (std::isnan(value)) return 0;
    return int(std::clamp(std::floor(double(value)), double(INT32_MIN), double(INT32_MAX)));
}

namespace {

// The classes for which type modifiers are merged or copied; Commander is not among them.
constexpr PawnType fighters[] = {PawnType::Mage, PawnType::Archer, PawnType::Knight, PawnType::Cleric};
constexpr int commanderDamage = 400;

// Rounds down, so 30 damage at 0.25 returns 7 life. The checks keep a negative life steal from
// costing the attacker life.
int stolenLife(const AttributeNumbers& attacker, int damage) {
    return damage >= 1 && attacker.lifeSteal > 0 ? wholeDown(attacker.lifeSteal * float(damage)) : 0;
}

template <class T> void replaceIfAbove0(T& ours, T other) {
    if (other > 0) ours = other;
}

}

AttributeNumbers PawnAttributes::numbers() const {
    return {_ancientPower, _attack,   _defense,  _hitpoints, _selfHeal,
            _evasion,      _accuracy, _critical, _lifeSteal, _nftCount};
}

float PawnAttributes::GetTypeModifier(PawnType type) const {
    auto* modifier = _typeModifiers.find(type);
    // No entry means a neutral factor, so callers can multiply without asking first.
    return modifier ? *modifier : 1;
}

void PawnAttributes::setHitpoints(int value) {
    if (!_isCopy) return;
    // The inner max keeps the upper bound from falling below 0, which std::clamp does not allow.
    // With a maximum of 100, 120 becomes 100 and -5 becomes 0. The event fires after the value is
    // stored, even when old and new are equal.
    int old = std::exchange(_hitpoints, std::clamp(value, 0, std::max(_maxHitpoints, 0)));
    OnHitpointsUpdated(old, _hitpoints);
}

void PawnAttributes::setRange(int value) {
    if (!_isCopy) return;
    int old = std::exchange(_range, std::clamp(value, 0, std::max(_maxRange, 0)));
    OnRangeUpdated(old, _range);
}

PawnAttributes PawnAttributes::Clone() const {
    // Listeners stay behind with the original, because OwnEvent does not copy them.
    auto copy = *this;
    copy._isCopy = true;
    copy._initiative = 0;
    copy._evasion = 0;
    copy._nftCount = 0;
    return copy;
}

void PawnAttributes::MergeTypeModifier(const IAttributeHolder& item, PawnType type) {
    float modifier = GetTypeModifier(type) * item.GetTypeModifier(type);
    // Factors multiply: 1.5 and 1.25 give 1.875. A product of 1 or less is not stored and leaves
    // the entry as it was.
    if (modifier > 1) _typeModifiers.set(type, modifier);
}

PawnAttributes PawnAttributes::With(const std::vector<const IAttributeHolder*>& items) const {
    auto result = Clone();
    for (auto* item : items) {
        auto added = item->numbers();
        result._ancientPower += added.ancientPower;
        result._hitpoints += added.hitpoints;
        // Grows together with the current value, so a pawn at 80 of 100 with an item of 30 stands
        // at 110 of 130.
        result._maxHitpoints += added.hitpoints;
        result._attack += added.attack;
        result._defense += added.defense;
        result._selfHeal += added.selfHeal;
        result._accuracy += added.accuracy;
        result._critical += added.critical;
        result._lifeSteal += added.lifeSteal;
        for (auto type : fighters) result.MergeTypeModifier(*item, type);
    }
    // Capped once after the sum, so 0.75 and 0.5 end at 1 and no hit returns more life than it
    // deals.
    result._lifeSteal = std::min(result._lifeSteal, 1.f);
    return result;
}

PawnAttributes PawnAttributes::Override(const IAttributeHolder& override) const {
    auto result = Clone();
    // Maxima and range are not part of AttributeNumbers, so only another PawnAttributes can supply
    // them; with other holders ours stay.
    if (auto* pawn = dynamic_cast<const PawnAttributes*>(&override)) {
        replaceIfAbove0(result._maxHitpoints, pawn->_maxHitpoints);
        replaceIfAbove0(result._range, pawn->_range);
        replaceIfAbove0(result._maxRange, pawn->_maxRange);
    }
    auto other = override.numbers();
    replaceIfAbove0(result._ancientPower, other.ancientPower);
    replaceIfAbove0(result._hitpoints, other.hitpoints);
    replaceIfAbove0(result._attack, other.attack);
    replaceIfAbove0(result._defense, other.defense);
    replaceIfAbove0(result._accuracy, other.accuracy);
    replaceIfAbove0(result._critical, other.critical);
    replaceIfAbove0(result._lifeSteal, other.lifeSteal);
    replaceIfAbove0(result._selfHeal, other.selfHeal);
    for (auto type : fighters)
        if (float modifier = override.GetTypeModifier(type); modifier > 0) result._typeModifiers.set(type, modifier);
    return result;
}

PawnAttributes PawnAttributes::From(const IAttributeHolder& holder, int maxHitpoints, int maxRange) {
    PawnAttributes result;
    auto values = holder.numbers();
    result._ancientPower = values.ancientPower;
    result._hitpoints = values.hitpoints;
    result._attack = values.attack;
    result._defense = values.defense;
    result._selfHeal = values.selfHeal;
    result._accuracy = values.accuracy;
    result._critical = values.critical;
    result._lifeSteal = values.lifeSteal;
    result._maxHitpoints = maxHitpoints;
    // The range starts full. The result is still a template, so Clone it before using the setters.
    result._maxRange = result._range = maxRange;
    for (auto type : fighters)
        if (float modifier = holder.GetTypeModifier(type); modifier > 0) result._typeModifiers.set(type, modifier);
    return result;
}

PawnAttributes PawnAttributes::From(const wire::GameplayPawn& pawn) {
    PawnAttributes result;
    // Comes from a running match, so the setters must work at once. The values are stored as
    // received, without clamping or events.
    result._isCopy = true;
    result._ancientPower = pawn.ancientPower;
    result._range = pawn.range;
    result._maxRange = pawn.maxRange;
    result._hitpoints = pawn.hitpoints;
    result._maxHitpoints = pawn.maxHitpoints;
    result._attack = pawn.attack;
    result._defense = pawn.defense;
    result._selfHeal = pawn.selfHeal;
    result._accuracy = pawn.accuracy;
    result._critical = pawn.critical;
    result._lifeSteal = pawn.lifesteal;
    result._typeModifiers = pawn.typeBonus;
    return result;
}

// Single precision in exactly this order: phones and desktops must agree to the point.
DamageResult ComputeDamage(const IAttributeHolder& attacker, const IAttributeHolder& target, PawnType targetType,
                           const wire::DamageConstants& constants, int distanceToTarget, Random& random) {
    if (targetType == PawnType::Commander) return {false, commanderDamage, 0};
    auto own = attacker.numbers();
    float rolled = random.range(constants.random.min, constants.random.max);
    // With multiplier 20, attack 30, defense 20 and base 5 this is 20 * 30 / 20 + 5 = 35.
    float value = constants.multiplier * float(own.attack) / float(target.numbers().defense) + float(constants.base);
    value = value * rolled * attacker.GetTypeModifier(targetType) * constants.GetMageDistanceModifier(distanceToTarget);
    bool critical = random.value() < own.critical;
    // Applied before rounding: 52.5 with a factor of 2 gives 105, where rounding first would give
    // 104.
    if (critical) value *= constants.crit;
    int damage = wholeDown(value);
    return {critical, damage, stolenLife(own, damage)};
}

DamageResult ComputeEstimatedDamage(const IAttributeHolder& attacker, const IAttributeHolder& target, PawnType type,
                                    const wire::DamageConstants& constants, int distanceToTarget) {
    if (type == PawnType::Commander) return {false, commanderDamage, 0};
    auto own = attacker.numbers();
    float value = constants.multiplier * float(own.attack) / float(target.numbers().defense) + float(constants.base);
    value = constants.GetMageDistanceModifier(distanceToTarget)
            * (attacker.GetTypeModifier(type) * (constants.random.min * value));
    int damage = wholeDown(value);
    return {false, damage, stolenLife(own, damage)};
}

HealResult ComputeHeal(const IAttributeHolder& healer, const wire::HealConstants& constants, Random& random) {
    auto own = healer.numbers();
    float rolled = random.range(constants.random.min, constants.random.max);
    // The logarithm flattens the gain from high attack; the + 1 makes an attack of 0 yield just
    // the base instead of minus infinity.
    float value = rolled * (constants.multiplier * std::log(float(own.attack + 1)) + float(constants.base));
    bool critical = random.value() < own.critical;
    if (critical) value *= constants.crit;
    return {critical, wholeDown(value)};
}

HealResult ComputeEstimatedHeal(const IAttributeHolder& healer, const PawnAttributes& target,
                                const wire::HealConstants& constants) {
    float value = constants.multiplier * std::log(float(healer.numbers().attack + 1)) + float(constants.base);
    int heal = wholeDown(constants.random.min * value);
    // Limited to what is missing: a heal of 35 on a pawn at 80 of 100 counts as 20. ComputeHeal
    // has no such limit.
    return {false, std::min(heal, target.maxHitpoints() - target.hitpoints())};
}

float ComputeHitChance(const IAttributeHolder& attacker) { return std::min(attacker.numbers().accuracy, 1.f); }

int NormalizeAttack(const IAttributeHolder& attributes) {
    auto own = attributes.numbers();
    // An average-like figure: critical 0.5, accuracy 1.2 capped to 1 and attack 31 give 15.
    return wholeDown(own.critical * ComputeHitChance(attributes) * float(own.attack));
}

ItemAttributeAggregate ApplyBlessedBonus(const ItemAttributeAggregate& sum,
                                         const wire::ItemCalculationConstants& constants) {
    ItemAttributeAggregate result;
    result.values = sum.values;
    float count = float(sum.values.nftCount);
    // The bonus grows with the number of tokens: 0.125 with 2 of them on 50 adds 12, the whole
    // part of 12.5.
    auto raise = [count](std::int32_t& value, float bonus) { value += wholeDown(bonus * count * float(value)); };
    raise(result.values.hitpoints, constants.nftBonusAttributesHp);
    raise(result.values.attack, constants.nftBonusAttributesAttack);
    raise(result.values.defense, constants.nftBonusAttributesDefense);
    return result;
}

}
