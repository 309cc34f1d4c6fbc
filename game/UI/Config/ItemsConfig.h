#pragma once

#include "engine/graphics/Material.h"
#include "engine/localization/LocalizedReference.h"
#include "engine/scene/Library.h"
#include "engine/widgets/Sprite.h"
#include "game/Core/Communication/Types/Attributes.h"
#include "game/Core/Communication/Types/Items.h"

namespace tindlewick::appearances {

struct ItemAppearance {
    Sprite image;
    LocalizedString name, description;
    FIELDS(image, name, description)
};

/// The background is the card's plate, the banner says it again by its shape, the indicator marks an item elsewhere.
struct RarityAppearance {
    LocalizedString singularName, pluralName;
    Sprite bannerImage, backgroundImage, indicatorImage;
    Color color{0, 0, 0, 0}, fontColor{0, 0, 0, 0};
    FIELDS(singularName, pluralName, bannerImage, backgroundImage, indicatorImage, color, fontColor)
};

/// Blessed: backed by a token. Soulbound: it stays with its player.
ENUM(BorderState, std::int32_t, None = 0, Blessed, Soulbound, Gold)

/// How items look, kind by kind.
class ItemsConfig : public SingleAsset {
public:
    /// Of that level, else of the kind, else what stands for all that has none.
    const ItemAppearance& GetAppearance(items::NftType type, items::Level level) const;
    const ItemAppearance& GetAppearance(const items::ItemType& type) const {
        return GetAppearance(type.identifier.type, type.identifier.level);
    }
    const RarityAppearance& GetRarityAppearance(items::Rarity rarity) const;    ///< an empty one where it has none
    Sprite GetBorderImage(BorderState state) const;                   ///< highlighted is the state of its plate
    Material* goldMaterial() const { return _goldMaterial.get(); }    ///< of the border of what is golden
    Sprite pawnIcon(items::PawnType type) const;
    Sprite gemSprite(items::GemAttribute attribute) const;

private:
    struct Kind : ItemAppearance {
        Map<items::Level, ItemAppearance> levels;    // those that look otherwise
        FIELDS_OF(ItemAppearance, levels)
    };
    ItemAppearance _fallbackAppearance;
    Map<items::NftType, Kind> _items;
    Map<items::Rarity, RarityAppearance> _rarities;
    Map<items::PawnType, Sprite> _pawnIcons;
    Map<BorderState, Sprite> _borderImageConfig;
    Map<items::GemAttribute, Sprite> _gemSprites;
    Asset<Material> _goldMaterial;
    FIELDS(_fallbackAppearance, _items, _rarities, _pawnIcons, _borderImageConfig, _gemSprites, _goldMaterial)
};

}
