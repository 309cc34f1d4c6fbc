#pragma once

#include "engine/graphics/Material.h"
#include "engine/localization/LocalizedReference.h"
#include "engine/scene/Library.h"
#include "engine/widgets/Image.h"
#include "protocol/Attributes.h"
#include "protocol/Items.h"

namespace tindlewick::appearances {

struct ItemAppearance {
    Sprite image;
    std::optional<Color> color;    ///< none: that of its plate
    LocalizedString name, description;
    FIELDS(image, color, name, description)
};

/// The background is the card's plate, the indicator marks an item elsewhere, and the reward's image is its dust. Those
/// of item and gem stand for one that chance chooses.
struct RarityAppearance {
    LocalizedString singularName, pluralName, dustName;
    Sprite backgroundImage, indicatorImage, rewardImage, itemImage, gemImage;
    Color color{0, 0, 0, 0}, fontColor{0, 0, 0, 0};
    FIELDS(singularName, pluralName, dustName, backgroundImage, indicatorImage, rewardImage, itemImage, gemImage, color,
           fontColor)
};

struct LevelAppearance {
    std::string sign;    ///< "III"
    FIELDS(sign)
};

/// On a card of 196: pictures fill more of it than icons do, `pictureSize` if nothing lies around them.
void showOnCard(Image& image, Sprite sprite, std::optional<Color> color = {}, float pictureSize = 168);

/// Blessed: backed by a token. Soulbound: it stays with its player.
ENUM(BorderState, std::int32_t, None = 0, Blessed, Soulbound, Gold)
/// What of a card turns golden with its item.
ENUM(GoldConfigElement, std::int32_t, CloseButton = 0, Lock, UnlockReady, LevelBanner, Socket)

/// How items look, kind by kind.
class ItemsConfig : public SingleAsset {
public:
    /// Of that level, else of the kind, else what stands for all that has none.
    const ItemAppearance& GetAppearance(items::NftType type, items::Level level) const;
    const ItemAppearance& GetAppearance(const items::ItemType& type) const {
        return GetAppearance(type.identifier.type, type.identifier.level);
    }
    const ItemAppearance& GetAppearance(const items::Item& item) const { return GetAppearance(item.itemType); }
    /// For where it stands alone: what is precious has a larger picture, with all of its light.
    Sprite grandImage(const items::ItemType& type) const;
    /// As it lies before whoever works on it; only for what is long.
    Sprite lyingImage(const items::ItemType& type) const;
    /// What is long can't stand: it lies aslant in its picture, with its head at the upper right.
    bool isLong(const items::ItemType& type) const {
        return type.category == items::Category::Weapon && !std::ranges::count(_books, type.identifier.type);
    }
    /// Legendary equipment is on fire, and lights the ground.
    static bool burns(const items::ItemType& type) {
        return type.rarity == items::Rarity::Legendary && type.category <= items::Category::Feet;
    }
    // An empty one where there is none:
    const RarityAppearance& GetRarityAppearance(items::Rarity rarity) const;
    const LevelAppearance& GetLevelAppearance(items::Level level) const;
    Sprite GetBorderImage(BorderState state) const;                   ///< highlighted is the state of its plate
    Material* goldMaterial() const { return _goldMaterial.get(); }    ///< of the border of what is golden
    Sprite pawnIcon(items::PawnType type) const;
    std::optional<Color> pawnColor(items::PawnType type) const;
    Sprite GetQualitySprite(GoldConfigElement element, bool isGolden) const;

private:
    struct ItemGoldConfig {
        Sprite defaultSprite, goldSprite;
        FIELDS(defaultSprite, goldSprite)
    };
    struct Kind : ItemAppearance {
        Map<items::Level, ItemAppearance> levels;    // those that look otherwise
        FIELDS_OF(ItemAppearance, levels)
    };
    ItemAppearance _fallbackAppearance;
    Map<items::NftType, Kind> _items;
    Map<items::Rarity, RarityAppearance> _rarities;
    Map<items::Level, LevelAppearance> _levels;
    Map<items::PawnType, Sprite> _pawnIcons;
    Map<items::PawnType, Color> _pawnColors;
    Map<GoldConfigElement, ItemGoldConfig> _itemGoldConfig;
    Map<BorderState, Sprite> _borderImageConfig;
    std::vector<items::NftType> _books;    // the weapons that aren't long
    Asset<Material> _goldMaterial;
    FIELDS(_fallbackAppearance, _items, _rarities, _levels, _pawnIcons, _pawnColors, _itemGoldConfig,
           _borderImageConfig, _books, _goldMaterial)
};

}
