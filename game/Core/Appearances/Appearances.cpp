/*
 * Declares three appearance configs as data assets based on SingleAsset.
 */
#include "game/Core/Appearances/Appearances.h"

namespace tindlewick::appearances {

DATA_ASSET(SkillsConfig, SingleAsset)
DATA_ASSET(StatusEffectsConfig, SingleAsset)
DATA_ASSET(EmoteConfig, SingleAsset)

}
