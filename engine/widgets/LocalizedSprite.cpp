/*
 * Hands the sprite and texture tables and their events to the engine's macros, each event along
 * with its base.
 */
#include "engine/widgets/LocalizedSprite.h"

namespace tindlewick::localization {

LOCALIZATION_TABLE(LocalizationSpriteTable)
LOCALIZATION_TABLE(LocalizationTextureTable)
COMPONENT(SpriteLocalizationEvent::Base, BaseLocalizationEvent)
COMPONENT(SpriteLocalizationEvent, SpriteLocalizationEvent::Base)
COMPONENT(TextureLocalizationEvent::Base, BaseLocalizationEvent)
COMPONENT(TextureLocalizationEvent, TextureLocalizationEvent::Base)

}
