/*
 * Looks up how items appear, and answers with a fallback or something empty where a map has no
 * entry, so callers get a value in either case.
 */
#include "game/UI/Config/ItemsConfig.h"

namespace tindlewick::appearances {

DATA_ASSET(ItemsConfig, SingleAsset)

template <class Key> static Sprite spriteOf(const Map<Key, Sprite>& sprites, Key key) {
    auto* sprite = sprites.find(key);
    return sprite ? *sprite : Sprite{};
}

const ItemAppearance& ItemsConfig::GetAppearance(items::NftType type, items::Level level) const {
    auto* kind = _items.find(type);
    if (!kind) return _fallbackAppearance;
    auto* own = kind->levels.find(level);
    // A kind is itself an appearance, so it stands in for levels without one of their own.
    return own ? *own : *kind;
}

const RarityAppearance& ItemsConfig::GetRarityAppearance(items::Rarity rarity) const {
    // Static, because a reference to it is returned and has to outlive the call.
    static const RarityAppearance none;
    auto* appearance = _rarities.find(rarity);
    return appearance ? *appearance : none;
}

Sprite ItemsConfig::GetBorderImage(BorderState state) const { return spriteOf(_borderImageConfig, state); }
Sprite ItemsConfig::pawnIcon(items::PawnType type) const { return spriteOf(_pawnIcons, type); }
Sprite ItemsConfig::gemSprite(items::GemAttribute attribute) const { return spriteOf(_gemSprites, attribute); }

}
