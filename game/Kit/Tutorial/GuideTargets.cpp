/*
 * Registers the tutorial target stores as data assets and their tags as components; their
 * behaviour comes from the GuideTarget and TypedTagStore templates.
 */
#include "game/Kit/Tutorial/GuideTargets.h"

namespace tindlewick::tutorial {

DATA_ASSET(StartTutorialTargetStore, SingleAsset)
DATA_ASSET(ClaimGoldGuideTargetStore, SingleAsset)
DATA_ASSET(EquipWeaponGuideTargetStore, SingleAsset)
DATA_ASSET(LevelUpHeroGuideTargetStore, SingleAsset)
COMPONENT(StartTutorialGuideTarget, Component)
COMPONENT(ClaimGoldGuideTarget, Component)
COMPONENT(EquipWeaponGuideTarget, Component)
COMPONENT(LevelUpHeroGuideTarget, Component)

}
