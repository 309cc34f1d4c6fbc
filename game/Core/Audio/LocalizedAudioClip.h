/*
 * Fits audio clips into the localization templates: clips sit in one table type, a second table
 * type is built on it, and references and events use the second.
 */
#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/localization/LocalizationEvent.h"

namespace tindlewick::localization {

/// Spoken words, by language.
class TranslationAudioTable : public TranslationTableOf<Asset<AudioClip>> {};
class LocalizationAudioTable : public LocalizationTableOf<TranslationAudioTable, Asset<AudioClip>> {};
using LocalizedAudioClip = LocalizedReference<LocalizationAudioTable, Asset<AudioClip>>;
class AudioClipLocalizationEvent : public LocalizationEventOf<LocalizationAudioTable> {};

}
