/*
 * Shows what a chest may hold, one row per rarity. Show finds the chest by the variant's nftType,
 * hides the whole block if there is none, and otherwise hands it to the rarity rows below.
 */
#include "game/UI/Shop/ChestChances.h"

#include "engine/base/Percent.h"

namespace tindlewick::shop {

COMPONENT(ShopChestRarityController, Component)
COMPONENT(ChestChances, Component)

void ShopChestRarityController::Init(const items::ChestAttributes& chest) {
    auto* chance = chest.rarities.find(_rarity);
    // A rarity that is missing or has a chance of 0 hides its row.
    SetActiveSafe(&object(), chance && *chance > 0);
    if (!chance) return;
    auto& appearance = _itemsConfig->GetRarityAppearance(_rarity);
    _rarityName->SetRef(appearance.pluralName);
    _rarityName->setColor(appearance.fontColor);
    // What is rarer than one in a hundred isn't "0%".
    _rarityPercentageText->setText(percent(culture().format(*chance, *chance < 1 ? "0.##" : "N0")));
    _share->setColor(appearance.color);
    // Chances are percentages, the fill a fraction: 25 fills 0.25.
    _share->setFillAmount(*chance / 100);
}

const items::ChestAttributes* ChestChances::Show(const ShopVariant& shopVariant) {
    auto* chest = _itemSubsystem->GetChestData(shopVariant.appearance.nftType);
    SetActiveSafe(&object(), chest);
    if (chest)
        for (auto* rarity : object().findAllBelow<ShopChestRarityController>()) rarity->Init(*chest);
    return chest;
}

}
