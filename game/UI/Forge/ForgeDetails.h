#pragma once

#include "game/Kit/Items/ItemSelectionController.h"
#include "game/UI/Inventory/KindHeader.h"

namespace tindlewick::forge {

/// What a gem does.
class ForgeGemDetailsController : public items::ItemDetailsController {
public:
    void Display(const items::Item& item) override;

private:
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<appearances::AttributesConfig> _attributesConfig;
    Ref<inventory::KindHeader> _header;
    Ref<Text> _attributes;
    FIELDS(_itemSubsystem, _attributesConfig, _header, _attributes)
};

/// What a piece of equipment is worth, and would be with other gems in it.
class ForgeSelectedEquipmentDetailsController : public items::ItemDetailsController {
public:
    void Display(const items::Item& item) override { Display(item, {}); }
    void Display(const items::Item& item, const std::vector<items::Item>& newGems);    ///< beside those it has

private:
    void Created() override;
    void CountUp(const items::AttributeNumbers& from, const items::AttributeNumbers& to);
    Task<> HandleAttributeClicked(Ref<items::AttributeController> row);

    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<inventory::KindHeader> _header;
    Ref<items::ItemAttributesController> _attributesController;
    Ref<items::QualityAttributeController> _qualityAttribute;
    FIELDS(_itemSubsystem, _header, _attributesController, _qualityAttribute)
    items::ItemTypeIdentifier _shown{};
    std::optional<items::AttributeStack> _stack;
    std::string _id;
    items::AttributeNumbers _worth;    // of that thing as it is
};

}
