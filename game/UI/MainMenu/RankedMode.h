#pragma once

#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/UI/Armory/ArmoryArmyController.h"
#include "game/UI/MainMenu/GameModes.h"

namespace tindlewick::mainmenu {

/// Ranked matches: the player's rank and what it earns, the army that would march, and the search. It fills itself
/// before it can be seen, and again when the player comes back from changing the army.
class RankedModeController : public ModeScreen {
public:
    Task<> Init();
    Task<> EditArmy();
    void OpenShop();
    void OpenSeasonRewards();
    void Close() { Leave().forget(); }

private:
    void Created() override;
    void Enabled() override;
    Task<> Start() override;
    Task<> Leave();

    Asset<standing::CommanderConfig> _commanderConfig;
    Asset<standing::RanksConfig> _ranksConfig;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Ref<kit::FadeTransition> _fadeInTransition, _fadeOutTransition;
    Maybe<loading::Loadable> _editArmyLoadable;
    Ref<Image> _commanderImage, _commanderBackgroundImage;
    Ref<Text> _rankText, _rankGoldMultiplier;
    Ref<standing::RankIcon> _rankIcon;
    Ref<standing::RankStarController> _rankStarController;
    Ref<armory::ArmoryArmyController> _armoryArmyController;
    Ref<SceneObject> _notificationBadge;    // something is wrong with the army
    FIELDS(_commanderConfig, _ranksConfig, _armorySubsystem, _profileSubsystem, _configSubsystem, _fadeInTransition,
           _fadeOutTransition, _editArmyLoadable, _commanderImage, _commanderBackgroundImage, _rankText,
           _rankGoldMultiplier, _rankIcon, _rankStarController, _armoryArmyController, _notificationBadge)
    OPERATIONS(EditArmy, OpenShop, OpenSeasonRewards, Close)

    bool _editingArmory = false;
    Busy _leaving;
};

}
