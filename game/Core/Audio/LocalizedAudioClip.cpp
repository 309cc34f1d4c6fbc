/*
 * Registers the audio table and its two localization events, base before derived.
 */
#include "game/Core/Audio/LocalizedAudioClip.h"

namespace tindlewick::localization {

LOCALIZATION_TABLE(LocalizationAudioTable)
COMPONENT(AudioClipLocalizationEvent::Base, BaseLocalizationEvent)
COMPONENT(AudioClipLocalizationEvent, AudioClipLocalizationEvent::Base)

}
