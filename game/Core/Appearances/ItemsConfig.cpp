#include "game/Core/Appearances/ItemsConfig.h"

#include "engine/base/Enums.h"
#include "engine/widgets/Theme.h"

namespace tindlewick::appearances {

DATA_ASSET(ItemsConfig, SingleAsset)

void showOnCard(Image& image, Sprite sprite, std::optional<Color> color, float pictureSize) {
    image.setSprite(sprite);
    image.setColor(color);
    // Only a sprite with a picture gets pictureSize; an icon, or no sprite at all, gets 122.
    image.rect().setSize(vec2(sprite && !sprite.data->picture.empty() ? pictureSize : 122));
}

template <class Key> static Sprite spriteOf(const Map<Key, Sprite>& sprites, Key key) {
    auto* sprite = sprites.find(key);
    return sprite ? *sprite : Sprite{};
}

const ItemAppearance& ItemsConfig::GetAppearance(items::NftType type, items::Level level) const {
    auto* kind = _items.find(type);
    if (!kind) return _fallbackAppearance;
    auto* own = kind->levels.find(level);
    // An entry for the level replaces the whole appearance, not single fields: a name left out
    // there isn't taken from the kind.
    return own ? *own : *kind;
}

static Sprite pictureIn(std::string_view folder, items::NftType type) {
    Sprite picture;
    // The result isn't checked here; callers test the picture and go on to their next choice.
    Sprite::parse(fmt::format("Equipment/{}/{}", folder, nameOf(type)), picture);
    return picture;
}
Sprite ItemsConfig::grandImage(const items::ItemType& type) const {
    const auto grand = pictureIn("Grand", type.identifier.type);
    return grand ? grand : GetAppearance(type).image;
}
Sprite ItemsConfig::lyingImage(const items::ItemType& type) const {
    const auto lying = pictureIn("Lying", type.identifier.type);
    return lying ? lying : grandImage(type);
}

template <class Key, class Appearance> static const Appearance& appearanceOf(const Map<Key, Appearance>& all, Key key) {
    // Static because it is returned by reference and has to outlive the call.
    static const Appearance none;
    auto* appearance = all.find(key);
    return appearance ? *appearance : none;
}
const RarityAppearance& ItemsConfig::GetRarityAppearance(items::Rarity rarity) const {
    return appearanceOf(_rarities, rarity);
}
const LevelAppearance& ItemsConfig::GetLevelAppearance(items::Level level) const {
    return appearanceOf(_levels, level);
}
Sprite ItemsConfig::GetQualitySprite(GoldConfigElement element, bool isGolden) const {
    auto& sprites = appearanceOf(_itemGoldConfig, element);
    return isGolden ? sprites.goldSprite : sprites.defaultSprite;
}

Sprite ItemsConfig::GetBorderImage(BorderState state) const { return spriteOf(_borderImageConfig, state); }
std::optional<Color> ItemsConfig::pawnColor(items::PawnType type) const {
    auto* color = _pawnColors.find(type);
    // None, unlike a default colour, lets the caller tell that nothing is listed.
    return color ? std::optional(*color) : std::nullopt;
}
Sprite ItemsConfig::pawnIcon(items::PawnType type) const { return spriteOf(_pawnIcons, type); }

}
