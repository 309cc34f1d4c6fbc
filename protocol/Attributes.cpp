/*
 * Reads single attributes out of whatever holds them, and adds, compares and blends holders. Each
 * holder hands over its figures as one AttributeNumbers, through numbers(), so adding, comparing
 * and reading one attribute work alike for items, heroes and earlier sums. Sums and differences
 * are holders again and can be fed back in. The functions change none of their arguments and share
 * nothing but a constant table.
 */
#include "protocol/Attributes.h"
#include "engine/base/Enums.h"
#include "engine/base/Log.h"

namespace tindlewick::items {
namespace {

// Both conversions search this one table, so they stay each other's inverse as long as no
// attribute stands in it twice.
constexpr std::pair<Attribute, GemAttribute> gems[] = {
    {Attribute::Hitpoints, GemAttribute::Hitpoints}, {Attribute::Attack, GemAttribute::Attack},
    {Attribute::Defense, GemAttribute::Defense},     {Attribute::Critical, GemAttribute::Critical},
    {Attribute::Lifesteal, GemAttribute::Lifesteal}, {Attribute::Selfheal, GemAttribute::Selfheal}};

// sign 1 adds, -1 takes away
AttributeNumbers combine(const AttributeNumbers& a, const AttributeNumbers& b, int sign) {
    // The values go in by position, so their order has to be that of the members of
    // AttributeNumbers. Two swapped whole numbers would still compile.
    return {a.ancientPower + sign * b.ancientPower, a.attack + sign * b.attack,     a.defense + sign * b.defense,
            a.hitpoints + sign * b.hitpoints,       a.selfHeal + sign * b.selfHeal, a.evasion + sign * b.evasion,
            a.accuracy + sign * b.accuracy,         a.critical + sign * b.critical, a.lifeSteal + sign * b.lifeSteal,
            a.nftCount + sign * b.nftCount};
}

}

GemAttribute ToGemAttribute(Attribute attribute) {
    for (auto& [equipment, gem] : gems)
        if (equipment == attribute) return gem;
    // Ancient power, initiative, accuracy and evasion end here, as no gem is paired with them.
    return GemAttribute::None;
}
std::optional<Attribute> ToEquipmentAttribute(GemAttribute attribute) {
    for (auto& [equipment, gem] : gems)
        if (gem == attribute) return equipment;
    // None and Quality have no partner in the table and give an empty result.
    return {};
}

// The four percentages are the same attributes that GetAttributeValue multiplies by 100; a new
// share has to be entered in both places.
AttributeType GetAttributeType(Attribute attribute) {
    switch (attribute) {
    case Attribute::Critical:
    case Attribute::Accuracy:
    case Attribute::Evasion:
    case Attribute::Lifesteal: return AttributeType::Percentage;
    default: return AttributeType::Absolute;
    }
}

// The shares 0.125 and 0.127 become (12, 12.5) and (12, 12.7): the whole parts are equal, so the
// two are unordered and <, >, <= and >= are all false. A caller must not take "not less" for
// "greater or equal".
std::partial_ordering operator<=>(AttributeValue a, AttributeValue b) {
    if (a == b) return std::partial_ordering::equivalent;
    if (a.whole > b.whole && a.fine > b.fine) return std::partial_ordering::greater;
    if (a.whole < b.whole && a.fine < b.fine) return std::partial_ordering::less;
    return std::partial_ordering::unordered;
}

AttributeValue IAttributeHolder::GetAttributeValue(Attribute attribute) const {
    auto whole = [](std::int32_t value) { return AttributeValue{value, float(value)}; };
    // The cast cuts towards zero, so a difference of -0.125 becomes (-12, -12.5).
    auto share = [](float value) { return AttributeValue{std::int32_t(value * 100), value * 100}; };
    auto values = numbers();
    switch (attribute) {
    case Attribute::AncientPower: return whole(values.ancientPower);
    case Attribute::Hitpoints: return whole(values.hitpoints);
    case Attribute::Attack: return whole(values.attack);
    case Attribute::Defense: return whole(values.defense);
    case Attribute::Selfheal: return whole(values.selfHeal);
    case Attribute::Critical: return share(values.critical);
    case Attribute::Accuracy: return share(values.accuracy);
    case Attribute::Evasion: return share(values.evasion);
    case Attribute::Lifesteal: return share(values.lifeSteal);
    default: break;
    }
    // Initiative ends here too, since AttributeNumbers has no figure for it. Without a name the
    // log shows the bare number.
    auto name = std::string(nameOf(attribute));
    logError("[AttributeUtil]: No attribute found for key {}.", name.empty() ? std::to_string(int(attribute)) : name);
    return {-1, -1};
}

// The check comes before the type serves as an index into the four modifiers. The -1 for a failure
// can also be a real result in a difference, so it does not prove an error there.
float AttributeSet::GetTypeModifier(PawnType type) const {
    if (type >= PawnType::Knight && type <= PawnType::Cleric) return modifiers[std::size_t(type)];
    logError("[ItemAttributeAggregate]: No modifier found for key {}.", nameOf(type));
    return -1;
}

AttributeNumbers HeroAttributes::numbers() const {
    // The order is that of AttributeNumbers, not that of this class's own members. The last 0 is
    // the token count, to which a hero adds nothing.
    return {_ancientPower, _attack, _defense, _hitpoints, _selfHeal, _evasion, _accuracy, _critical, _lifeSteal, 0};
}

HeroAttributes HeroAttributes::Lerp(const HeroAttributes& lower, const HeroAttributes& upper, float progress) {
    // Progress outside 0 to 1 gives one of the two bounds, never a value beyond them.
    float p = std::clamp(progress, 0.f, 1.f);
    // Rounds down: halfway from 10 to 15 is 12.5 and gives 12.
    auto whole = [p](int from, int to) { return int(std::floor(p * float(to - from) + float(from))); };
    auto fine = [p](float from, float to) { return from + p * (to - from); };
    HeroAttributes result;
    result._ancientPower = whole(lower._ancientPower, upper._ancientPower);
    result._hitpoints = whole(lower._hitpoints, upper._hitpoints);
    result._attack = whole(lower._attack, upper._attack);
    result._defense = whole(lower._defense, upper._defense);
    result._selfHeal = whole(lower._selfHeal, upper._selfHeal);
    result._lifeSteal = fine(lower._lifeSteal, upper._lifeSteal);
    result._accuracy = fine(lower._accuracy, upper._accuracy);
    result._critical = fine(lower._critical, upper._critical);
    result._evasion = fine(lower._evasion, upper._evasion);
    return result;
}

// Numbers add up but modifiers multiply, so a holder with a modifier of 1 leaves the other's as it
// is: 1.5 and 1 give 1.5.
ItemAttributeAggregate AggregateAttributes(const IAttributeHolder& a, const IAttributeHolder& b) {
    ItemAttributeAggregate sum;
    sum.values = combine(a.numbers(), b.numbers(), 1);
    for (int type = 0; type < 4; ++type)
        sum.modifiers[type] = a.GetTypeModifier(PawnType(type)) * b.GetTypeModifier(PawnType(type));
    return sum;
}

// The operands are swapped so that a gain is positive: attack 10 in from and 14 in with give 4.
// Modifiers are subtracted as well, so equal ones give 0, not 1.
ItemCompareResult CompareAttributes(const IAttributeHolder& from, const IAttributeHolder& with) {
    ItemCompareResult difference;
    difference.values = combine(with.numbers(), from.numbers(), -1);
    for (int type = 0; type < 4; ++type)
        difference.modifiers[type] = with.GetTypeModifier(PawnType(type)) - from.GetTypeModifier(PawnType(type));
    return difference;
}

}
