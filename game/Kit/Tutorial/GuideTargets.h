#pragma once

#include "engine/scene/Tags.h"
#include "engine/widgets/Rect.h"

// The elements of the menus that the guides point at. Screens mark them, and a guide looks each up by its value when it
// is its turn:
//     Heroes: !MainMenu/Entry+LevelUpHeroGuideTarget {LevelUpHeroGuideTarget.value: MainMenuHeroesFunction}
namespace tindlewick::tutorial {

template <class T, class Store> class GuideTarget : public TypedTag<T, Store> {
public:
    /// What is framed and has to be clicked: what the tag stands on, unless another element is named.
    Rect* Target() const { return _targetOverride ? _targetOverride.get() : this->template find<Rect>(); }
    Rect* GuideLocation() const { return _guideLocation ? _guideLocation.get() : Target(); }    ///< of the pointer

protected:
    Maybe<Rect> _targetOverride, _guideLocation;
};

ENUM(StartTutorialTarget, std::int32_t, MainMenuPlayButton = 0, TutorialPlayButton)
class StartTutorialTargetStore : public TypedTagStore<StartTutorialTarget, SingleAsset> {};
class StartTutorialGuideTarget : public GuideTarget<StartTutorialTarget, StartTutorialTargetStore> {
    FIELDS(_store, _value, _targetOverride, _guideLocation)
};

ENUM(ClaimGoldTarget, std::int32_t, MainMenuClaimGoldButton = 0)
class ClaimGoldGuideTargetStore : public TypedTagStore<ClaimGoldTarget, SingleAsset> {};
class ClaimGoldGuideTarget : public GuideTarget<ClaimGoldTarget, ClaimGoldGuideTargetStore> {
    FIELDS(_store, _value, _targetOverride, _guideLocation)
};

ENUM(EquipWeaponTarget, std::int32_t, None = 0, MainMenuPlayButton, RankedEditArmory, RankedArmory,
     RankedArmoryWeaponItem, RankedArmoryItemSelection, RankedArmoryEquipItem, RankedArmoryStats, RankedArmoryExit,
     RankedPlayButton, MainMenuChestButton, ClaimChestBackButton, RankedModeButton, ClaimChest, MainMenuRankedPlayButton)
class EquipWeaponGuideTargetStore : public TypedTagStore<EquipWeaponTarget, SingleAsset> {};
class EquipWeaponGuideTarget : public GuideTarget<EquipWeaponTarget, EquipWeaponGuideTargetStore> {
    FIELDS(_store, _value, _targetOverride, _guideLocation)
};

ENUM(LevelUpHeroTarget, std::int32_t, None = 0, MainMenuHeroesFunction, HeroesHeroSelection, HeroDetailLevelUpButton,
     HeroDetailSkillTab, HeroDetailSkills, HeroDetailExit, HeroesExit)
class LevelUpHeroGuideTargetStore : public TypedTagStore<LevelUpHeroTarget, SingleAsset> {};
class LevelUpHeroGuideTarget : public GuideTarget<LevelUpHeroTarget, LevelUpHeroGuideTargetStore> {
    FIELDS(_store, _value, _targetOverride, _guideLocation)
};

}
