#pragma once

#include "game/Kit/Items/Attributes.h"
#include "game/Kit/Items/ItemController.h"
#include "game/Kit/Stars.h"

// Numbers and marks of an item, on its card and beside it.
namespace tindlewick::items {

/// What the item of a view is worth, with the gems that its card shows; none for what has no numbers.
std::optional<AttributeStack> stackOf(const ItemView& view, const ItemSubsystem& itemSubsystem);

/// An item's card with one of its attributes and its quality.
class AttributeItemController : public Component {
public:
    void Init(Pin<ItemView> itemView);
    const Item* item() const { return _itemView ? &_itemView->item : nullptr; }

private:
    void Created() override;
    Asset<ItemSubsystem> _itemSubsystem;
    Ref<ItemController> _itemController;
    Ref<AttributeController> _attributeController;
    Ref<QualityAttributeController> _qualityAttributeController;
    FIELDS(_itemSubsystem, _itemController, _attributeController, _qualityAttributeController)
    Pin<ItemView> _itemView;
};

/// One attribute of an item, or its quality.
class AttributeContainer : public Component {
public:
    void Init(const ItemView& itemView, Attribute attribute);
    void Init(const ItemView& itemView);    ///< its quality

private:
    Asset<ItemSubsystem> _itemSubsystem;
    Asset<appearances::AttributesConfig> _attributesConfig;
    Ref<Image> _icon;
    Ref<Text> _valueText;
    FIELDS(_itemSubsystem, _attributesConfig, _icon, _valueText)
};

/// Quality in up to five stars and halves of them.
class QualityContainer : public Component {
public:
    void Init(float qualityValue);    ///< per cent

private:
    Ref<kit::Stars> _stars;
    FIELDS(_stars)
};

/// Quality as one picture: that of the last threshold which it reaches.
class QualityIcon : public Component {
public:
    void Init(float qualityValue);    ///< per cent

private:
    struct Step {
        float from = 0;
        Sprite sprite;
        FIELDS(from, sprite)
    };
    Ref<Image> _image;
    std::vector<Step> _qualityConfig;
    FIELDS(_image, _qualityConfig)
};

/// Marks on a pawn's card how rare the item in one of its slots is. The best ones glow.
class ItemIndicator : public Component {
public:
    void Init(Rarity rarity, bool glow);
    Category category() const { return _category; }

private:
    Asset<appearances::ItemsConfig> _itemsConfig;
    Ref<Image> _indicator, _glow;
    Category _category{};
    FIELDS(_itemsConfig, _indicator, _glow, _category)
};

}
