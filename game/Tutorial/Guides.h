#pragma once

#include "game/Core/VIP/VIPSubsystem.h"
#include "game/Kit/Heroes/AppearanceConfigs.h"
#include "game/Tutorial/Guide.h"
#include "game/UI/MainMenu/Hub.h"

namespace tindlewick::tutorial {

/// For who said no to the lessons: where they are found. It waits for a later visit.
class StartTutorialGuide : public GuideWith<StartTutorialGuideTarget, StartTutorialTargetStore> {
    Task<> Start() override;
    std::string name() const override { return "StartTutorialGuide"; }
    const char* completedKey() const override { return "START_TUTORIAL_GUIDE_COMPLETED"; }
    bool IsWanted() override;
    Task<> Steps() override;
    FIELDS(_profileSubsystem, _targetStore, _steps)
    bool _hasDeclined = false;    // before he came here
};

/// For who has won coins and not claimed them, once there are enough.
class ClaimGoldGuide : public GuideWith<ClaimGoldGuideTarget, ClaimGoldGuideTargetStore> {
    std::string name() const override { return "ClaimGoldGuide"; }
    const char* completedKey() const override { return "CLAIM_GOLD_GUIDE_COMPLETED"; }
    bool IsWanted() override;
    Task<> Steps() override { return ClickOn(ClaimGoldTarget::MainMenuClaimGoldButton, "Completed"); }

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<vip::VIPSubsystem> _vipSubsystem;
    FIELDS(_profileSubsystem, _targetStore, _steps, _configSubsystem, _vipSubsystem)
};

/// For who comes back from a match with a chest: it is opened, a knight gets a weapon, and the next match waits.
class EquipWeaponGuide : public GuideWith<EquipWeaponGuideTarget, EquipWeaponGuideTargetStore> {
    Task<> Start() override;
    std::string name() const override { return "EquipWeaponGuide"; }
    const char* completedKey() const override { return "EQUIP_WEAPON_GUIDE_COMPLETED"; }
    bool IsWanted() override { return _hasChestLootdrop; }
    Task<> Steps() override;
    Task<> OpenChests();
    Task<> TakeGift();    ///< of the day, if it waits: before he is sent into the next match
    Task<> ArmKnight(items::Item weapon);
    Task<> ClickOnHero(wire::PawnType type);
    Task<> ClickOnItem(items::Item item);
    items::Item BestWeapon() const;    ///< for a knight
    bool IsWorn(const items::Item& item) const;

    Asset<cards::DisplayPawnConfig> _pawnConfig;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<rewards::RewardsSubsystem> _rewardsSubsystem;
    LocalizedString _gift;
    FIELDS(_profileSubsystem, _targetStore, _steps, _pawnConfig, _itemSubsystem, _matchSubsystem, _armorySubsystem,
           _rewardsSubsystem, _gift)
    bool _hasChestLootdrop = false;    // the hub forgets the loot once it has shown it
};

/// For who has a hero that is ready for his next level.
class LevelUpHeroGuide : public GuideWith<LevelUpHeroGuideTarget, LevelUpHeroGuideTargetStore> {
    std::string name() const override { return "LevelUpHeroGuide"; }
    const char* completedKey() const override { return "LEVEL_UP_HERO_GUIDE_COMPLETED"; }
    bool IsWanted() override;
    Task<> Steps() override;
    Task<> ClickOnHero(heroes::Hero hero);

    Asset<cards::DisplayPawnConfig> _pawnConfig;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    LocalizedString _nobodyElse;    // is ready for a level: the last step says so
    FIELDS(_profileSubsystem, _targetStore, _steps, _pawnConfig, _heroesSubsystem, _nobodyElse)
    std::string _heroId;
};

/// Runs one of them at each visit of the hub, the most urgent first.
class MainMenuGuides : public mainmenu::HubGuides {
public:
    Task<> Run() override;

private:
    Ref<StartTutorialGuide> _startTutorialGuide;
    Ref<EquipWeaponGuide> _equipWeaponGuide;
    Ref<ClaimGoldGuide> _claimGoldGuide;
    Ref<LevelUpHeroGuide> _levelUpHeroGuide;
    FIELDS(_startTutorialGuide, _equipWeaponGuide, _claimGoldGuide, _levelUpHeroGuide)
};

}
