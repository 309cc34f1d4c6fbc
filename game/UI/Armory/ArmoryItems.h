#pragma once

#include "game/Core/Appearances/ItemsConfig.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Kit/Items/ItemAttributes.h"
#include "game/Kit/Items/ItemSelectionController.h"
#include "game/Kit/Items/ItemSocketController.h"

// What a pawn can wear in one slot, and what that is worth.
namespace tindlewick::armory {

/// All that the player has for a slot and nobody else wears, best first, and what everybody starts with.
class ArmoryViewBuilder : public items::ItemSelectionController::ViewBuilder {
public:
    ArmoryViewBuilder(items::Filter& filter, items::Item preSelectedItem);
    items::ItemViews Build(const items::ItemSubsystem& itemSubsystem, bool initial) override;

private:
    Pin<items::ItemView> ToView(const items::Item& item, bool initial) const;
    const items::Filter& _filter;    // its screen keeps it
    items::Item _preSelectedItem;
};

/// One item at length: name, level, its gems and its numbers, or what is told about it.
class ArmoryItemDetailsController : public items::ItemDetailsController {
public:
    void Display(const items::Item& item) override;

private:
    void Created() override;
    Task<> HandleAttributeClicked(Ref<items::AttributeController> row);
    Task<> HandleSocketClick(Ref<items::ItemSocketController> socket);

    Asset<appearances::ItemsConfig> _itemsConfig;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<items::ItemEquipmentController> _itemController;
    std::vector<Ref<items::ItemSocketController>> _socketControllers;
    Ref<items::ItemAttributesController> _attributesController;
    Ref<Text> _itemLevel, _itemName, _description;
    Ref<SceneObject> _underHat;    // a helmet isn't seen on whoever wears it
    FIELDS(_itemsConfig, _itemSubsystem, _itemController, _socketControllers, _attributesController, _itemLevel,
           _itemName, _description, _underHat)
    std::optional<items::Item> _item;
};

/// How many of a pawn's items are blessed, which strengthens it, and what that brings.
class ArmoryBlessingBonusController : public Component {
public:
    void Init(const items::IAttributeHolder& attributeHolder);
    void Preview(const items::IAttributeHolder& oldAttributes, const items::IAttributeHolder& newAttributes);
    Task<> OpenBlessingPopover();
    std::string BuildGenericAttributesText(items::Attribute attribute) const;
    std::string BuildAttributeText(items::Attribute attribute) const;

private:
    void Created() override { SetActiveSafe(&object(), false); }
    void Show(int count);

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<appearances::AttributesConfig> _attributesConfig;
    Ref<Image> _blessingImage;
    Ref<Text> _countText, _effect;                // effect: {bonus}
    LocalizedString _each, _all;                  // what one item would do, and what they do
    Map<std::int32_t, Sprite> _blessingImages;    // by the number of items
    LocalizedString _popoverTitle, _popoverBodyText, _blessingExplanationText;
    std::vector<items::Attribute> _affectedAttributes;
    FIELDS(_configSubsystem, _attributesConfig, _blessingImage, _countText, _effect, _each, _all, _blessingImages,
           _popoverTitle, _popoverBodyText, _blessingExplanationText, _affectedAttributes)
    OPERATIONS(OpenBlessingPopover)
    int _nftCount = 0;
};

}
