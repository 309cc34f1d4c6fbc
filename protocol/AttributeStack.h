#pragma once

#include "protocol/Configuration.h"
#include "protocol/Items.h"
#include "protocol/MatchRecords.h"

#include <span>

// What an item is worth, in layers: its kind gives the base, its quality moves that within a range, and the gems in its
// sockets add to both.
namespace tindlewick::items {

using QualityRanges = Map<Attribute, wire::MinMax>;

/// From 0 to 255 points. A player reads them as 1 to 100 percent.
struct QualityStatics {
    static constexpr int MIN_QUALITY_POINTS = 0, MAX_QUALITY_POINTS = 255;
    static float PointsToNormalizedPercentage(int quality);
    static float PointsToWholePercentage(int quality);
    static int NormalizedPercentageToPoints(float percentage);
    static int WholePercentageToPoints(float percentage) { return NormalizedPercentageToPoints(percentage / 100); }
    static std::string FormatWholePercentage(float percentage);    ///< "50.5%"
    static std::string FormatNormalizedPercentage(float percentage) { return FormatWholePercentage(percentage * 100); }
};

/// What a gem raises, and by which share.
struct GemAttributes {
    ItemTypeIdentifier identifier;
    GemAttribute attribute{};
    float boost = 0;
    static std::optional<GemAttributes> From(const wire::NakamaItemType& type);    ///< none for what is no gem
};

/// A kind of chest: what it costs and what to expect of it.
struct ChestAttributes {
    std::string collection, nonce, price;
    NftType type{};
    int itemAmount = 0;
    Map<Rarity, float> rarities;    ///< the chances, in percent
    ChestAttributes(NftType type, const wire::ChestData& data);
};

/// Of one kind of item at one level.
class ItemAttributes : public IAttributeHolder {
public:
    ItemTypeIdentifier identifier;
    AttributeNumbers values;

    static ItemAttributes From(ItemTypeIdentifier identifier, const wire::EquipmentData& data);
    static ItemAttributes From(const wire::MatchItem& item);
    /// A quality of -1 leaves the base as it is.
    class ItemAttributesWithQuality ApplyQuality(int quality, bool nonNft, const QualityRanges& ranges) const;

    AttributeNumbers numbers() const override { return values; }
    float GetTypeModifier(PawnType) const override { return 1; }
};

class ItemAttributesWithQuality : public IAttributeHolder {
public:
    int Quality() const { return _quality; }
    bool nonNft() const { return _nonNft; }
    float QualityPercent() const { return QualityStatics::PointsToWholePercentage(_quality); }
    std::string QualityFormatted() const { return QualityStatics::FormatWholePercentage(QualityPercent()); }
    /// With gems in its sockets. Their worth in ancient power hangs on the item that they sit in.
    class ItemAttributesWithBoost ApplyGemBoost(std::vector<GemAttributes> gems, Rarity rarity, Category category,
                                                Level level, const wire::ItemCalculationConstants& constants) const;

    AttributeNumbers numbers() const override { return _values; }
    float GetTypeModifier(PawnType) const override { return 1; }

protected:
    friend ItemAttributes;
    ItemAttributesWithQuality(const ItemAttributes& base, int quality, bool nonNft, const QualityRanges& ranges);
    float share(Attribute attribute) const;    ///< of the base, that this quality makes of it
    int scaled(int base, Attribute attribute) const;

    ItemAttributes _base;
    int _quality;
    bool _nonNft;
    QualityRanges _ranges;
    AttributeNumbers _values;
};

class ItemAttributesWithBoost : public ItemAttributesWithQuality {
public:
    const std::vector<GemAttributes>& Boosts() const { return _boosts; }

private:
    friend ItemAttributesWithQuality;
    ItemAttributesWithBoost(const ItemAttributesWithQuality& raised, std::vector<GemAttributes> boosts)
        : ItemAttributesWithQuality(raised), _boosts(std::move(boosts)) {}
    std::vector<GemAttributes> _boosts;
};

/// All layers of one item side by side. Whoever only asks for numbers gets those of the top one.
struct AttributeStack : IAttributeHolder {
    ItemAttributes Default;
    ItemAttributesWithQuality Base;    ///< at the lowest quality
    ItemAttributesWithQuality WithQuality;
    std::optional<ItemAttributesWithBoost> WithBoosts;

    AttributeStack(const ItemAttributes& base, int quality, bool nonNft, const QualityRanges& ranges)
        : Default(base),
          Base(base.ApplyQuality(0, nonNft, ranges)),
          WithQuality(base.ApplyQuality(quality, nonNft, ranges)) {}

    const ItemAttributesWithQuality& top() const { return WithBoosts ? *WithBoosts : WithQuality; }
    int Quality() const { return top().Quality(); }
    float QualityPercent() const { return top().QualityPercent(); }
    std::string QualityFormatted() const { return top().QualityFormatted(); }
    std::vector<GemAttributes> Boosts() const {
        return WithBoosts ? WithBoosts->Boosts() : std::vector<GemAttributes>{};
    }
    AttributeNumbers numbers() const override { return top().numbers(); }
    float GetTypeModifier(PawnType) const override { return 1; }
};

/// The sum of what a pawn carries into a match.
ItemAttributeAggregate AggregateAttributes(std::span<const wire::MatchItem> items,
                                           const wire::ItemCalculationConstants& constants);

}
