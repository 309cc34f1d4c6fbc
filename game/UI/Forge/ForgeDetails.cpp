/*
 * Fills the details of a gem and of a piece of equipment. For equipment, Display works out the
 * attributes with the gems in it and those in question, and compares them with what it showed
 * last. From that it chooses between both stacks side by side, a count from old numbers to new,
 * and the plain stack. _id and _worth carry the comparison from call to call, while _shown and
 * _stack serve later clicks on a row.
 */
#include "game/UI/Forge/ForgeDetails.h"

namespace tindlewick::forge {

COMPONENT(ForgeGemDetailsController, items::ItemDetailsController)
COMPONENT(ForgeSelectedEquipmentDetailsController, items::ItemDetailsController)

void ForgeGemDetailsController::Display(const items::Item& item) {
    // Stays empty where the item has no gem data, and the text is then built from that.
    std::optional<appearances::GemBoost> boost;
    if (auto gem = _itemSubsystem->GetGemData(item.itemType.identifier)) boost = {gem->attribute, gem->boost};
    _header->Init(item.itemType);
    _attributes->setText(_attributesConfig->BuildGemAttributesText(boost));
}

void ForgeSelectedEquipmentDetailsController::Created() {
    _attributesController->OnAttributeClicked.add(this,
                                                  &ForgeSelectedEquipmentDetailsController::HandleAttributeClicked);
    _qualityAttribute->onClick.add(this, [this] { inventory::Explain(*_qualityAttribute); });
}

void ForgeSelectedEquipmentDetailsController::Display(const items::Item& item,
                                                      const std::vector<items::Item>& newGems) {
    auto& thing = item.nftItem;
    const auto identifier = item.itemType.identifier;
    const auto old = _itemSubsystem->GetAttributeStack(item);
    std::vector<items::ItemTypeIdentifier> gems;
    for (auto& gem : _itemSubsystem->GetSocketedGems(item))
        if (gem) gems.push_back(gem->itemType.identifier);
    // New gems come on top and replace none: two in their sockets and one new make a stack of
    // three. Empty sockets were skipped above.
    for (auto& gem : newGems) gems.push_back(gem.itemType.identifier);
    _stack = _itemSubsystem->GetAttributeStack(identifier, thing.quality, thing.nonNft, gems, identifier.level);
    _shown = identifier;
    _header->Init(item.itemType);
    // By now the header and _stack belong to the new item, while the rows, _worth and _id are
    // still those of the last one that got further.
    if (!old || !_stack) return;
    _qualityAttribute->SetValue({_stack->Quality(), _stack->QualityPercent()});
    _qualityAttribute->SetBaseValue({old->Quality(), old->QualityPercent()});
    // The exchange stores the present numbers and hands back those of the last call. It runs with
    // new gems too, but takes the worth without them, so a preview is never mistaken for a gain.
    const auto before = std::exchange(_worth, old->numbers());
    const bool isSame = std::exchange(_id, thing.id) == thing.id;
    // New gems show both stacks. The same thing with other ancientPower, say 120 after 100, counts
    // from one to the other. Otherwise the rows are set at once, unless it is the same thing and a
    // count still runs, which may finish.
    if (!newGems.empty()) {
        killTweens(_attributesController.get());
        _attributesController->InitControls(*old, *_stack);
    } else if (isSame && before.ancientPower != _worth.ancientPower) CountUp(before, _worth);
    else if (!isSame || !isTweening(_attributesController.get())) _attributesController->InitControls(*_stack);
}

void ForgeSelectedEquipmentDetailsController::CountUp(const items::AttributeNumbers& from,
                                                      const items::AttributeNumbers& to) {
    killTweens(_attributesController.get());
    // The lambda holds copies of both, since from is a local of Display and gone before the count
    // ends.
    tweenTo([] { return 0.f; },
            [rows = _attributesController, from, to](float share) {
                // Cast back to the field's own type, so a whole number drops its fraction: half
                // way from 10 to 15 is 12.
                auto mixed = [share](auto a, auto b) { return decltype(a)(float(a) + float(b - a) * share); };
                items::AttributeSet now;
                auto& values = now.values;
                for (auto field : {&items::AttributeNumbers::ancientPower, &items::AttributeNumbers::attack,
                                   &items::AttributeNumbers::defense, &items::AttributeNumbers::hitpoints,
                                   &items::AttributeNumbers::selfHeal})
                    values.*field = mixed(from.*field, to.*field);
                for (auto field : {&items::AttributeNumbers::evasion, &items::AttributeNumbers::accuracy,
                                   &items::AttributeNumbers::critical, &items::AttributeNumbers::lifeSteal})
                    values.*field = mixed(from.*field, to.*field);
                rows->InitControls(now);
            },
            1, 0.4f)
        .target(_attributesController.get());
}

Task<> ForgeSelectedEquipmentDetailsController::HandleAttributeClicked(Ref<items::AttributeController> row) {
    // Both are from the latest Display, so while new gems are in question the row is explained
    // with them.
    return _stack ? inventory::Explain(row, _shown, *_stack) : inventory::Explain(row);
}

}
