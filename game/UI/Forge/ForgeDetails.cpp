#include "game/UI/Forge/ForgeDetails.h"

namespace tindlewick::forge {

COMPONENT(ForgeGemDetailsController, items::ItemDetailsController)
COMPONENT(ForgeSelectedEquipmentDetailsController, items::ItemDetailsController)

void ForgeGemDetailsController::Display(const items::Item& item) {
    std::optional<appearances::GemBoost> boost;
    if (auto gem = _itemSubsystem->GetGemData(item.itemType.identifier)) boost = {gem->attribute, gem->boost};
    _header->Init(item.itemType);
    _attributes->setText(_attributesConfig->BuildGemAttributesText(boost));
}

void ForgeSelectedEquipmentDetailsController::Created() {
    _attributesController->OnAttributeClicked.add(this,
                                                  &ForgeSelectedEquipmentDetailsController::HandleAttributeClicked);
}

void ForgeSelectedEquipmentDetailsController::Display(const items::Item& item,
                                                      const std::vector<items::Item>& newGems) {
    auto& thing = item.nftItem;
    const auto identifier = item.itemType.identifier;
    const auto old = _itemSubsystem->GetAttributeStack(item);
    std::vector<items::ItemTypeIdentifier> gems;
    for (auto& gem : _itemSubsystem->GetSocketedGems(item))
        if (gem) gems.push_back(gem->itemType.identifier);
    for (auto& gem : newGems) gems.push_back(gem.itemType.identifier);
    _stack = _itemSubsystem->GetAttributeStack(identifier, thing.quality, thing.nonNft, gems, identifier.level);
    _shown = identifier;
    _header->Init(item.itemType);
    if (!old || !_stack) return;
    _qualityAttribute->SetValue({_stack->Quality(), _stack->QualityPercent()});
    _qualityAttribute->SetBaseValue({old->Quality(), old->QualityPercent()});
    if (newGems.empty()) _attributesController->InitControls(*_stack);
    else _attributesController->InitControls(*old, *_stack);
}

Task<> ForgeSelectedEquipmentDetailsController::HandleAttributeClicked(Ref<items::AttributeController> row) {
    return _stack ? inventory::Explain(row, _shown, *_stack) : inventory::Explain(row);
}

}
