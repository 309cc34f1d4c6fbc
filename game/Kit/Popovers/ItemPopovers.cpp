/*
 * Fills two bubbles: one breaks an attribute's number down into its parts, the other names a gem
 * and what it adds. The longer Init of AttributePopover first runs the short one, which hides the
 * line template, sets the head and starts ShowAt, and then adds the lines. ShowAt waits a frame
 * before it measures and places the bubble, so lines added in the same call still count towards
 * its size.
 */
#include "game/Kit/Popovers/ItemPopovers.h"

#include "engine/base/Enums.h"

#include <map>

namespace tindlewick::popovers {

COMPONENT(AttributePopover, Bubble)
COMPONENT(GemPopover, Bubble)

using items::GemAttribute;

static constexpr AttributeValue nought;

void AttributePopover::Init(Attribute attribute, vec2 position) {
    SetActiveSafe(&_valueTemplate->object(), false);
    auto* appearance = _attributesConfig->GetAppearance(attribute);
    if (!appearance) return;    // stays unseen, and goes with the next click
    _attributeIcon->setSprite(appearance->image);
    _attributeTitle->setText(fmt::format("{} ({})", appearance->shortName.GetValue(), appearance->fullName.GetValue()));
    _attributeDescription->SetRef(appearance->description);
    ShowAt(position).forget();
}

void AttributePopover::Init(Attribute attribute, vec2 position, items::ItemTypeIdentifier itemTypeIdentifier,
                            const items::AttributeStack& attributes) {
    Init(attribute, position);
    SetupValues(attribute, itemTypeIdentifier, attributes);
}

// The copy comes from a hidden template, so it is switched on last, once its text is filled in.
// Without a gem the {gemName} mark is left alone; a gem whose name is missing or empty is called
// "Gem".
void AttributePopover::AddLine(const LocalizedString& line, std::string value, Color color, GemAttribute gem) {
    auto* text = Instantiate<Text>(_valueTemplate->object(), _valueTemplate->object().parent());
    text->SetSubstitution("{value}", std::move(value));
    text->SetSubstitution("{valueColor}", appearances::markOf(color));
    if (gem != GemAttribute::None) {
        auto* name = _attributesConfig->GetGemAttributeGemName(gem);
        text->SetSubstitution("{gemName}", name && !name->IsEmpty() ? name->GetValue() : "Gem");
    }
    text->SetRef(line);
    SetActiveSafe(&text->object(), true);
}

void AttributePopover::SetupValues(Attribute attribute, items::ItemTypeIdentifier identifier,
                                   const items::AttributeStack& stack) {
    auto format = [&](AttributeValue value) { return items::Format(attribute, value); };
    const auto base = stack.Base.GetAttributeValue(attribute), quality = stack.WithQuality.GetAttributeValue(attribute),
               final = stack.GetAttributeValue(attribute);
    // Nothing is broken down if the item lacks this attribute or nothing raised it. With base 100,
    // quality 110 and final 125 the lines begin with 100 and +10 and end with 125.
    if (base == nought || base == final) return;
    AddLine(_localizedBaseValue, format(base), _attributesConfig->unchangedColor());
    if (quality - base > nought)
        AddLine(_localizedQualityBoost, "+" + format(quality - base), _attributesConfig->increaseColor());

    std::map<GemAttribute, std::vector<items::GemAttributes>> gems;    // those of a kind count as one
    for (auto& gem : stack.Boosts()) gems[gem.attribute].push_back(gem);
    // A type that the subsystem doesn't know is replaced by one made from the identifier alone, so
    // the gems can still be reckoned.
    const auto type = _itemSubsystem->GetItemTypeByIdentifier(identifier).value_or(items::ItemType{identifier});
    for (auto& [kind, ofKind] : gems) {
        // Each kind is applied alone on top of quality, not on top of the other kinds. If quality
        // gives 110 and one kind alone raises that to 120, its line says +10, whatever else is set
        // in the item. A kind that doesn't raise this attribute gets no line.
        auto raised = stack.WithQuality.ApplyGemBoost(ofKind, type.rarity, type.category, identifier.level,
                                                      _configSubsystem->server().itemCalculationConstants);
        if (auto more = raised.GetAttributeValue(attribute) - quality; more != nought && !(more < nought))
            AddLine(_localizedGemBoost, "+" + format(more), _attributesConfig->increaseColor(), kind);
    }
    AddLine(_localizedFinalValue, format(final), _attributesConfig->GetGemAttributeColor(GemAttribute::Quality));
}

void GemPopover::Init(const items::Item& item, vec2 position) {
    _name->SetRef(_itemsConfig->GetAppearance(item.itemType).name);
    // An identifier without gem data passes an empty optional on, so the builder of the text
    // decides what is shown then.
    auto gem = _itemSubsystem->GetGemData(item.itemType.identifier);
    _attributes->setText(_attributesConfig->BuildGemAttributesText(
        gem ? std::optional(appearances::GemBoost{gem->attribute, gem->boost}) : std::nullopt));
    ShowAt(position).forget();
}

}
