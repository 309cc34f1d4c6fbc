/*
 * Holds the look of attributes and gems as data, and declares the functions that make rich text of
 * it. Lookups that return a pointer give null for what isn't listed, so callers have to check;
 * colours and texts have a fallback instead.
 */
#pragma once

#include "engine/localization/LocalizedReference.h"
#include "engine/scene/Library.h"
#include "engine/widgets/Sprite.h"
#include "protocol/Attributes.h"

namespace tindlewick::appearances {

// Gem texts show the short name with the full one in brackets; for quality they use the full name
// alone.
struct AttributeAppearance {
    Sprite image;
    LocalizedString shortName, fullName, description;
    FIELDS(image, shortName, fullName, description)
};

/// What a gem adds to its item: a boost of 0.05 is five per cent.
struct GemBoost {
    items::GemAttribute attribute{};
    float boost = 0;
};

/// How attributes are shown, and the sentences that tell what a gem does, as rich text.
class AttributesConfig : public SingleAsset {
public:
    const AttributeAppearance* GetAppearance(items::Attribute attribute) const { return _appearances.find(attribute); }
    // Stands outside _appearances, whose key is an equipment attribute, and so is always there.
    const AttributeAppearance& qualityAppearance() const { return _qualityAppearance; }
    Color defaultColor() const { return _defaultColor; }
    Color increaseColor() const { return _increaseColor; }
    Color decreaseColor() const { return _decreaseColor; }
    Color unchangedColor() const { return _unchangedColor; }

    // White if the attribute has no colour listed.
    Color GetGemAttributeColor(items::GemAttribute attribute) const;
    const LocalizedString* GetGemAttributeGemName(items::GemAttribute attribute) const {
        return _gemAttributeGemNames.find(attribute);
    }
    // The override replaces the attribute's colour in icon and name; for quality only in the name,
    // as its icon is written without a colour.
    std::string BuildGemAttributeText(items::GemAttribute attribute, std::optional<Color> colorOverride = {}) const;
    std::string GetGemAttributeName(items::GemAttribute attribute) const;
    // Empty without a gem. For quality, the sentence is followed by a line for each attribute it
    // affects.
    std::string BuildGemAttributesText(const std::optional<GemBoost>& gem) const;

private:
    std::string fill(const LocalizedString& sentence, const GemBoost& gem) const;

    Map<items::Attribute, AttributeAppearance> _appearances;
    Map<items::GemAttribute, Color> _gemAttributeColors;
    Map<items::GemAttribute, LocalizedString> _gemAttributeGemNames;
    // Their order here is the order of the lines in the text of a quality gem.
    std::vector<items::GemAttribute> _gemAttributesEffectedByQuality;
    Color _defaultColor{1, 1, 1, 1}, _increaseColor{0, 1, 0, 1}, _decreaseColor{1, 0, 0, 1},
        _unchangedColor{1, 1, 1, 1};
    AttributeAppearance _qualityAppearance;
    // Either may use {attribute}, {boostValue} and {boostColor}, which fill replaces.
    LocalizedString _genericAttributesText, _qualityAttributesText;
    FIELDS(_appearances, _gemAttributeColors, _gemAttributeGemNames, _gemAttributesEffectedByQuality, _defaultColor,
           _increaseColor, _decreaseColor, _unchangedColor, _qualityAppearance, _genericAttributesText,
           _qualityAttributesText)
};

/// "#FFC65C", as rich text names a colour.
std::string markOf(Color color);

}
