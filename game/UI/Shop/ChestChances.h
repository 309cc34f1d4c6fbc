#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Appearances/ItemsConfig.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/UI/Shop/Paying.h"

namespace tindlewick::shop {

/// The chance of one rarity, of the chest that is looked at.
class ShopChestRarityController : public Component {
public:
    void Init(const items::ChestAttributes& chest);

private:
    Asset<appearances::ItemsConfig> _itemsConfig;
    items::Rarity _rarity{};
    Ref<Text> _rarityName, _rarityPercentageText;
    Ref<Image> _share;
    FIELDS(_itemsConfig, _rarity, _rarityName, _rarityPercentageText, _share)
};

/// What to expect of a chest before one buys it. It isn't there for anything else.
class ChestChances : public Component {
public:
    const items::ChestAttributes* Show(const ShopVariant& shopVariant);

private:
    Asset<items::ItemSubsystem> _itemSubsystem;
    FIELDS(_itemSubsystem)
};

}
