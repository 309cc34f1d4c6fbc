/*
 * Turns the item of a view into numbers and marks on its card or beside it. stackOf settles where
 * the numbers come from, and both the card with its rows and the single value read them through
 * it, so they agree for the same view. Where it yields nothing, they fall back to defaults, blank
 * text or the item's own quality. Stars, quality picture and rarity mark take plain values
 * instead; stars go in halves, 47 per cent giving floor(4.7) / 2 = 2.
 */
#include "game/Kit/Items/ItemAttributes.h"

#include "engine/base/Culture.h"

namespace tindlewick::items {

COMPONENT(AttributeItemController, Component)
COMPONENT(AttributeContainer, Component)
COMPONENT(QualityContainer, Component)
COMPONENT(QualityIcon, Component)
COMPONENT(ItemIndicator, Component)

std::optional<AttributeStack> stackOf(const ItemView& view, const ItemSubsystem& itemSubsystem) {
    // An offer wins over everything else. After it, a view without gems of its own is counted at
    // countedLevel, and one with gems at the item's own level with just those gems.
    if (view.offer) return itemSubsystem.GetAttributeStack(*view.offer);
    if (view.gems.empty()) return itemSubsystem.GetAttributeStack(view.item, view.countedLevel);
    std::vector<ItemTypeIdentifier> gems;
    // Empty sockets are left out: a gem, a gap and a gem give a list of two.
    for (auto& gem : view.gems)
        if (gem) gems.push_back(gem->itemType.identifier);
    auto& identifier = view.item.itemType.identifier;
    return itemSubsystem.GetAttributeStack(identifier, view.item.nftItem.quality, view.item.nftItem.nonNft, gems,
                                           identifier.level);
}

// ---- a card with its numbers -------------------------------------------------------------------------------------
void AttributeItemController::Created() {
    // A blank card stands here until the first Init with a view, which also brings the two rows
    // back.
    auto empty = Create<ItemView>();
    empty->showItemDetails = empty->showItemImage = false;
    empty->forceNftFrame = true;
    _itemController->Init(empty);
    for (ValueRow* row : {(ValueRow*)_attributeController.get(), (ValueRow*)_qualityAttributeController.get()})
        SetActiveSafe(&row->object(), false);
}

void AttributeItemController::Init(Pin<ItemView> itemView) {
    if (!itemView) return;
    _itemView = itemView;
    _itemController->Init(itemView);
    auto stack = stackOf(*itemView, *_itemSubsystem);
    _attributeController->SetValue(stack ? stack->GetAttributeValue(_attributeController->attribute())
                                         : AttributeValue());
    _qualityAttributeController->SetValue(stack ? AttributeValue{stack->Quality(), stack->QualityPercent()}
                                                : AttributeValue{0, 1});
    SetActiveSafe(&_attributeController->object(), true);
    SetActiveSafe(&_qualityAttributeController->object(), true);
}

// ---- one number --------------------------------------------------------------------------------------------------
void AttributeContainer::Init(const ItemView& itemView, Attribute attribute) {
    auto* appearance = _attributesConfig->GetAppearance(attribute);
    if (!appearance) return;
    _icon->setSprite(appearance->image);
    auto stack = stackOf(itemView, *_itemSubsystem);
    _valueText->setText(stack ? culture().format(stack->GetAttributeValue(attribute).whole, "0") : "");
}

void AttributeContainer::Init(const ItemView& itemView) {
    _icon->setSprite(_attributesConfig->qualityAppearance().image);
    auto own = QualityStatics::FormatWholePercentage(itemView.item.nftItem.qualityPercent());
    // Here the item's own quality is wanted even where the stack has another.
    if (itemView.showOriginalQuality) return _valueText->setText(own);
    auto stack = stackOf(itemView, *_itemSubsystem);
    _valueText->setText(stack ? stack->QualityFormatted() : own);
}

// ---- quality and rarity --------------------------------------------------------------------------------------------
void QualityContainer::Init(float qualityValue) {
    // Whoever has an item sees stars, if need be an empty one.
    _stars->setValue(std::floor(qualityValue / 10) / 2);
}

void QualityIcon::Init(float qualityValue) {
    Sprite sprite;
    // The last step that fits wins, so the steps have to rise. With 0, 50 and 80 a quality of 65
    // gets the picture of 50; below the first step there is no picture.
    for (auto& step : _qualityConfig)
        if (step.from <= qualityValue) sprite = step.sprite;
    _image->setSprite(sprite);
}

void ItemIndicator::Init(Rarity rarity, bool glow) {
    auto& appearance = _itemsConfig->GetRarityAppearance(rarity);
    _indicator->setSprite(appearance.indicatorImage);
    _indicator->setColor(appearance.color);
    SetActiveSafe(&_glow->object(), glow);
}

}
