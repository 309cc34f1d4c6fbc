/*
 * Works out an item's attributes in layers: the base values from the catalogue or a match, then
 * quality, then gems. ApplyQuality scales the base, and ApplyGemBoost goes back to that base with
 * a raised quality before it adds the gems' shares, so no layer is counted twice. Each layer
 * yields a new object and leaves the earlier one as it was. For a match the items are already
 * given with their numbers, so they are only summed and get the blessed bonus at the end.
 */
#include "protocol/AttributeStack.h"

#include "engine/base/Culture.h"
#include "engine/base/Enums.h"
#include "protocol/PawnAttributes.h"

namespace tindlewick::items {
namespace {

// Points outside the range count as its nearest end, so the -1 for "no quality" would give 0 here.
// Callers that treat it differently must test for it first.
float shareOfPoints(int quality) { return std::clamp(float(quality) / QualityStatics::MAX_QUALITY_POINTS, 0.f, 1.f); }

// Gives 0 when no gem has the attribute, which leaves the value it is applied to unchanged.
float sumOf(const std::vector<GemAttributes>& gems, GemAttribute attribute) {
    float sum = 0;
    for (auto& gem : gems)
        if (gem.attribute == attribute) sum += gem.boost;
    return sum;
}

// A missing factor throws and names its key, where a silent 0 would wipe out the whole product.
template <class K> float entry(const Map<K, float>& table, K key) {
    if (auto* found = table.find(key)) return *found;
    throw std::out_of_range("the item constants lack an entry for " + std::string(nameOf(key)));
}

}

// ---- quality -----------------------------------------------------------------------------------------------------
float QualityStatics::PointsToNormalizedPercentage(int quality) { return 0.01f + 0.99f * shareOfPoints(quality); }
float QualityStatics::PointsToWholePercentage(int quality) { return 1 + 99 * shareOfPoints(quality); }
// Maps 0 to 1 straight onto the points and rounds down, without the offset of 1 percent that the
// two above add.
int QualityStatics::NormalizedPercentageToPoints(float percentage) {
    return int(std::floor(std::clamp(percentage, 0.f, 1.f) * MAX_QUALITY_POINTS));
}
std::string QualityStatics::FormatWholePercentage(float percentage) {
    return culture().format(percentage, "0.#") + "%";
}

// ---- what the catalogue says -------------------------------------------------------------------------------------
std::optional<GemAttributes> GemAttributes::From(const wire::NakamaItemType& type) {
    if (!type.gemData) return {};
    return GemAttributes{ItemTypeIdentifier::From(type), type.gemData->attribute, type.gemData->boost};
}

ChestAttributes::ChestAttributes(NftType type, const wire::ChestData& data)
    : collection(data.collection.value_or("")),
      nonce(data.nonce.value_or("")),
      price(data.price),
      type(type),
      itemAmount(data.itemAmount) {
    // The list starts at rarity 1, and its fractions become percent: 0.25 in first place is stored
    // as 25 for Rarity(1).
    for (std::size_t i = 0; i < data.rarities.size(); ++i) rarities.set(Rarity(i + 1), data.rarities[i] * 100);
}

ItemAttributes ItemAttributes::From(ItemTypeIdentifier identifier, const wire::EquipmentData& data) {
    ItemAttributes made;
    made.identifier = identifier;
    // Designated initialisers have to keep the order in which the fields are declared.
    made.values = {.ancientPower = data.ancientPower,
                   .attack = data.attack,
                   .defense = data.defense,
                   .hitpoints = data.hitpoints,
                   .selfHeal = data.selfHeal,
                   .evasion = data.evasion,
                   .accuracy = data.accuracy,
                   .critical = data.critical,
                   .lifeSteal = data.lifeSteal};
    return made;
}
ItemAttributes ItemAttributes::From(const wire::MatchItem& item) {
    ItemAttributes made;
    made.identifier = {item.type, item.effectiveLevel};
    made.values = item.numbers();
    made.values.nftCount = item.nonNft ? 0 : 1;    // an army counts its blessed items, and so does its match
    return made;
}

// ---- the layers --------------------------------------------------------------------------------------------------
ItemAttributesWithQuality ItemAttributes::ApplyQuality(int quality, bool nonNft, const QualityRanges& ranges) const {
    return {*this, quality, nonNft, ranges};
}

ItemAttributesWithQuality::ItemAttributesWithQuality(const ItemAttributes& base, int quality, bool nonNft,
                                                     const QualityRanges& ranges)
    : _base(base), _quality(quality), _nonNft(nonNft), _ranges(ranges), _values(base.values) {
    _values.ancientPower = scaled(base.values.ancientPower, Attribute::AncientPower);
    _values.hitpoints = scaled(base.values.hitpoints, Attribute::Hitpoints);
    _values.attack = scaled(base.values.attack, Attribute::Attack);
    _values.defense = scaled(base.values.defense, Attribute::Defense);
    _values.evasion = share(Attribute::Evasion) * base.values.evasion;
    _values.nftCount = nonNft ? 0 : 1;
}

float ItemAttributesWithQuality::share(Attribute attribute) const {
    auto* range = _ranges.find(attribute);
    // Quality -1 means that the item has none; then, or without a range, the factor is 1. A range
    // from 0.5 to 1 at half the points gives 0.75.
    return range && _quality != -1 ? range->min + (range->max - range->min) * shareOfPoints(_quality) : 1;
}
// The ends of the range are whole numbers too, so what a player sees at 1 and 100 percent is what there is.
int ItemAttributesWithQuality::scaled(int base, Attribute attribute) const {
    auto* range = _ranges.find(attribute);
    if (_quality == -1 || !range) return base;
    // Both ends are cut to whole numbers before the points are applied. A base of 15 with a range
    // from 0.5 to 1 runs from 7 to 15, and half the points give 7 + 8 * 0.5 = 11.
    int low = int(range->min * float(base)), high = int(range->max * float(base));
    return int(float(low) + float(high - low) * shareOfPoints(_quality));
}

ItemAttributesWithBoost
ItemAttributesWithQuality::ApplyGemBoost(std::vector<GemAttributes> gems, Rarity rarity, Category category, Level level,
                                         const wire::ItemCalculationConstants& constants) const {
    int quality = _quality;
    // Rounds up in the item's favour, then clamps: quality 100 with gems of 0.1 in all gains
    // ceil(25.5) = 26 and becomes 126. An item without quality stays at -1.
    if (quality != -1) quality = std::clamp(quality + int(std::ceil(sumOf(gems, GemAttribute::Quality) * 255)), 0, 255);
    auto raised = _base.ApplyQuality(quality, _nonNft, _ranges);
    auto& values = raised._values;

    // What an item doesn't have no gem gives it.
    auto raise = [&](int& value, GemAttribute attribute) {
        // Boosts are summed first and so don't compound: two gems of 0.1 turn 100 into 120, not
        // 121. The gain is rounded down.
        value += int(std::floor(sumOf(gems, attribute) * float(value)));
    };
    raise(values.hitpoints, GemAttribute::Hitpoints);
    raise(values.attack, GemAttribute::Attack);
    raise(values.defense, GemAttribute::Defense);
    raise(values.selfHeal, GemAttribute::Selfheal);
    values.critical += sumOf(gems, GemAttribute::Critical) * values.critical;
    values.lifeSteal += sumOf(gems, GemAttribute::Lifesteal) * values.lifeSteal;

    auto* ofRarity = constants.rarityApDistribution.find(rarity);
    auto addPower = [&](GemAttribute gem, Attribute attribute, auto& categories, auto& levels) {
        float sum = sumOf(gems, gem);
        // Leaves before the tables are read, so a missing entry throws only for an attribute that
        // a gem really boosts. A missing rarity doesn't throw but counts as 0.
        if (sum <= 0) return;
        float power = sum * ((ofRarity ? *ofRarity : 0) * entry(categories, category))
                      * entry(constants.attributeGemApDistribution, gem) * entry(levels, level);
        // Uses the share after the quality gems. A sum of 0.2 with factors 100 for rarity, 0.5 for
        // category, 1 for the gem and 2 for the level gives 20, and a share of 0.75 makes it 15.
        // Each attribute is cut to a whole number by itself.
        values.ancientPower += int(raised.share(attribute) * power);
    };
    addPower(GemAttribute::Attack, Attribute::Attack, constants.attackCategoryDistribution,
             constants.levelAttackDistribution);
    addPower(GemAttribute::Defense, Attribute::Defense, constants.defenseCategoryDistribution,
             constants.levelDefenseDistribution);
    addPower(GemAttribute::Hitpoints, Attribute::Hitpoints, constants.hitpointsCategoryDistribution,
             constants.levelHitpointDistribution);
    // The lambdas above read gems by reference, so it may be moved only after their last call.
    return {raised, std::move(gems)};
}

ItemAttributeAggregate AggregateAttributes(std::span<const wire::MatchItem> items,
                                           const wire::ItemCalculationConstants& constants) {
    ItemAttributeAggregate sum;
    for (auto& item : items) sum = AggregateAttributes(sum, ItemAttributes::From(item));
    // Applied once to the finished sum, not per item.
    return ApplyBlessedBonus(sum, constants);
}

}
