/*
 * Two parallel sets of types for localized pictures, sprites and textures: a translation table, a
 * localization table over it, a reference and an event.
 */
#pragma once

#include "engine/localization/LocalizationEvent.h"
#include "engine/widgets/Sprite.h"

namespace tindlewick::localization {

class TranslationSpriteTable : public TranslationTableOf<Sprite> {};
class LocalizationSpriteTable : public LocalizationTableOf<TranslationSpriteTable, Sprite> {};
using LocalizedSprite = LocalizedReference<LocalizationSpriteTable, Sprite>;
class SpriteLocalizationEvent : public LocalizationEventOf<LocalizationSpriteTable> {};

/// Large pictures, each a texture of its own: named like sprites.
class TranslationTextureTable : public TranslationTableOf<Sprite> {};
// Holds Sprite as well; only the table's type keeps the two sets apart.
class LocalizationTextureTable : public LocalizationTableOf<TranslationTextureTable, Sprite> {};
using LocalizedTexture = LocalizedReference<LocalizationTextureTable, Sprite>;
class TextureLocalizationEvent : public LocalizationEventOf<LocalizationTextureTable> {};

}
