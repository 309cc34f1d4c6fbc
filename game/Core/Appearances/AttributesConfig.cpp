/*
 * Writes gem attributes and their boosts as rich text. BuildGemAttributesText chooses the
 * sentence, fill replaces its placeholders, BuildGemAttributeText supplies icon, colour and name,
 * and markOf turns colours into hex. Quality is handled apart, with an appearance of its own
 * instead of an entry among the equipment attributes.
 */
#include "game/Core/Appearances/AttributesConfig.h"

#include "engine/base/Culture.h"
#include "engine/base/Enums.h"
#include "engine/base/Replace.h"

namespace tindlewick::appearances {

DATA_ASSET(AttributesConfig, SingleAsset)

using items::GemAttribute;

std::string markOf(Color color) {
    // Clamping keeps each channel at two digits: 0.5 becomes 127.5, rounded to 128, thus "80", and
    // 1.2 becomes "FF". Alpha is left out.
    auto byte = [](float share) { return int(std::lround(std::clamp(share, 0.f, 1.f) * 255)); };
    return fmt::format("#{:02X}{:02X}{:02X}", byte(color.r), byte(color.g), byte(color.b));
}

Color AttributesConfig::GetGemAttributeColor(GemAttribute attribute) const {
    auto* color = _gemAttributeColors.find(attribute);
    return color ? *color : Color{1, 1, 1, 1};
}

std::string AttributesConfig::GetGemAttributeName(GemAttribute attribute) const {
    const auto worn = items::ToEquipmentAttribute(attribute);
    // What has no equipment attribute takes the name of quality; what has one but isn't listed
    // gives an empty text.
    const auto* appearance = worn ? GetAppearance(*worn) : &_qualityAppearance;
    return appearance ? appearance->fullName.GetValue() : "";
}

std::string AttributesConfig::BuildGemAttributeText(GemAttribute attribute, std::optional<Color> colorOverride) const {
    auto color = markOf(colorOverride.value_or(GetGemAttributeColor(attribute)));
    auto name = std::string(nameOf(attribute));
    if (attribute == GemAttribute::Quality)
        return fmt::format("<sprite name=\"{}\"> <color={}>{}</color>", name, color,
                           _qualityAppearance.fullName.GetValue());
    auto equipment = items::ToEquipmentAttribute(attribute);
    auto* appearance = equipment ? GetAppearance(*equipment) : nullptr;
    if (!appearance) return "";
    return fmt::format("<sprite name=\"{0}\" color={1}> <color={1}>{2} ({3})</color>", name, color,
                       appearance->shortName.GetValue(), appearance->fullName.GetValue());
}

// A boost of 0.05 reads "+5", with at most five decimals in the form of the current culture. A
// percent sign has to come from the sentence.
std::string AttributesConfig::fill(const LocalizedString& sentence, const GemBoost& gem) const {
    // Seven digits: 0.15 as a single float is a little more than that.
    return filled(
        sentence.GetValue(),
        {{"{attribute}", BuildGemAttributeText(gem.attribute)},
         {"{boostValue}", "+" + culture().format(std::stod(fmt::format("{:.7g}", gem.boost * 100)), "0.#####")},
         {"{boostColor}", markOf(_increaseColor)}});
}

std::string AttributesConfig::BuildGemAttributesText(const std::optional<GemBoost>& gem) const {
    if (!gem) return "";
    if (gem->attribute != GemAttribute::Quality) return fill(_genericAttributesText, *gem);
    auto text = fill(_qualityAttributesText, *gem) + ":\n";
    // The default colour overrides each attribute's own, so the list under the sentence looks
    // uniform.
    for (auto attribute : _gemAttributesEffectedByQuality)
        text += "- " + BuildGemAttributeText(attribute, _defaultColor) + "\n";
    return text;
}

}
