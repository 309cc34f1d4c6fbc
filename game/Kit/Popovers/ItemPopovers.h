#pragma once

#include "engine/widgets/Image.h"
#include "game/Core/Appearances/ItemsConfig.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Kit/Items/Attributes.h"
#include "game/Kit/Popovers/Popover.h"

namespace tindlewick::popovers {

using items::Attribute, items::AttributeValue;

/// What an attribute means, and what an item's number is made of: its kind, its quality and its gems.
class AttributePopover : public Bubble {
public:
    void Init(Attribute attribute, vec2 position);    ///< without numbers
    void Init(Attribute attribute, vec2 position, items::ItemTypeIdentifier itemTypeIdentifier,
              const items::AttributeStack& attributes);

private:
    void SetupValues(Attribute attribute, items::ItemTypeIdentifier identifier, const items::AttributeStack& stack);
    void AddLine(const LocalizedString& line, std::string value, Color color, items::GemAttribute gem = {});

    Asset<appearances::AttributesConfig> _attributesConfig;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Ref<Image> _attributeIcon;
    Ref<Text> _attributeTitle, _attributeDescription;
    Ref<Text> _valueTemplate;    // hidden; each line is a copy of it
    LocalizedString _localizedBaseValue, _localizedGemBoost, _localizedQualityBoost, _localizedFinalValue;
    FIELDS(_attributesConfig, _itemSubsystem, _configSubsystem, _attributeIcon, _attributeTitle, _attributeDescription,
           _valueTemplate, _localizedBaseValue, _localizedGemBoost, _localizedQualityBoost, _localizedFinalValue)
};

/// A gem's name, and what it adds to the item that holds it.
class GemPopover : public Bubble {
public:
    void Init(const items::Item& item, vec2 position);

private:
    Asset<appearances::ItemsConfig> _itemsConfig;
    Asset<appearances::AttributesConfig> _attributesConfig;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<Text> _name, _attributes;
    FIELDS(_itemsConfig, _attributesConfig, _itemSubsystem, _name, _attributes)
};

}
