#pragma once

#include "engine/base/Event.h"
#include "protocol/NftType.h"

// Every number that an item, a hero or a pawn is rated by, and how they are added and compared.
namespace tindlewick::items {

ENUM(Attribute, std::int32_t,
     AncientPower = 0, Initiative, Hitpoints, Attack, Defense, Critical, Accuracy, Evasion, Lifesteal, Selfheal)
ENUM(AttributeType, std::int32_t, Absolute = 0, Percentage)
ENUM(GemAttribute, std::int32_t, None = 0, Quality, Hitpoints, Attack, Defense, Critical, Lifesteal, Selfheal)

GemAttribute ToGemAttribute(Attribute attribute);
std::optional<Attribute> ToEquipmentAttribute(GemAttribute attribute);
AttributeType GetAttributeType(Attribute attribute);

/// One attribute as a whole number and as a fine one; a share of 0.125 is (12, 12.5).
struct AttributeValue {
    std::int32_t whole = 0;
    float fine = 0;

    friend AttributeValue operator+(AttributeValue a, AttributeValue b) { return {a.whole + b.whole, a.fine + b.fine}; }
    friend AttributeValue operator-(AttributeValue a, AttributeValue b) { return {a.whole - b.whole, a.fine - b.fine}; }
    friend AttributeValue operator*(AttributeValue a, float factor) {
        return {std::int32_t(std::floor(float(a.whole) * factor)), a.fine * factor};
    }
    friend bool operator==(AttributeValue, AttributeValue) = default;
    /// Greater and smaller mean both parts; where they disagree it is neither.
    friend std::partial_ordering operator<=>(AttributeValue a, AttributeValue b);
};

struct AttributeNumbers {
    std::int32_t ancientPower = 0, attack = 0, defense = 0, hitpoints = 0, selfHeal = 0;
    float evasion = 0, accuracy = 0, critical = 0, lifeSteal = 0;    ///< shares of 1
    std::int32_t nftCount = 0;                                       ///< items that are backed by a token
};

/// Whatever has attributes: an item, the sum of several, a hero, a pawn.
class IAttributeHolder {
public:
    virtual ~IAttributeHolder() = default;
    virtual AttributeNumbers numbers() const = 0;
    /// What its damage is multiplied by against a class.
    virtual float GetTypeModifier(PawnType type) const = 0;
    AttributeValue GetAttributeValue(Attribute attribute) const;
};

/// A sum or a difference of holders. A new one has modifiers of 0, and so has every sum that begins with it.
class AttributeSet : public IAttributeHolder {
public:
    AttributeNumbers values;
    std::array<float, 4> modifiers{};    ///< Knight to Cleric

    AttributeNumbers numbers() const override { return values; }
    float GetTypeModifier(PawnType type) const override;
};
using ItemAttributeAggregate = AttributeSet;
using ItemCompareResult = AttributeSet;

/// A hero's at one level.
class HeroAttributes : public IAttributeHolder {
public:
    HeroAttributes() = default;
    static HeroAttributes Lerp(const HeroAttributes& lowerBound, const HeroAttributes& upperBound, float progress);
    AttributeNumbers numbers() const override;
    float GetTypeModifier(PawnType) const override { return 1; }

private:
    std::int32_t _ancientPower = 0, _attack = 0, _defense = 0, _hitpoints = 0, _selfHeal = 0;
    float _lifeSteal = 0, _evasion = 0, _accuracy = 0, _critical = 0;
    FIELDS(_ancientPower, _attack, _defense, _hitpoints, _selfHeal, (_lifeSteal, as("lifesteal")), _evasion, _accuracy,
           _critical)
};

ItemAttributeAggregate AggregateAttributes(const IAttributeHolder& a, const IAttributeHolder& b);
/// The second less the first.
ItemCompareResult CompareAttributes(const IAttributeHolder& from, const IAttributeHolder& with);

}
