/*
 * Shows an amount of dust in the look of its rarity: SetRarity takes pictures, colours and name
 * from the config, SetValue writes the number, and either can be called alone after Init.
 */
#include "game/Kit/Items/DustController.h"

#include "engine/base/Culture.h"

namespace tindlewick::items {

COMPONENT(DustController, Component)

Task<> DustController::Start() {
    if (auto* button = find<Button>()) button->onClick.add(this, [this] { OnClicked(this); });
    return {};
}

void DustController::Init(Rarity rarity, int value, std::optional<Color> color) {
    SetRarity(rarity);
    SetValue(value, color);
}

void DustController::SetRarity(Rarity rarity) {
    _rarity = rarity;
    auto& appearance = _itemsConfig->GetRarityAppearance(rarity);
    if (_rewardImage) _rewardImage->setSprite(appearance.rewardImage);
    if (_containerImage) _containerImage->setColor(appearance.color);
    if (!_nameText) return;
    _nameText->SetRef(appearance.singularName);
    if (_setFontColor) _nameText->setColor(appearance.fontColor);
}

void DustController::SetValue(int value, std::optional<Color> color) {
    // Kept as a number because the text is formatted for the culture, and value() returns this.
    _amount = value;
    _value->setText(culture().format(value, "N0"));
    _value->setColor(color);
}

}
