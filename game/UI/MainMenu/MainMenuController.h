#pragma once

#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/Core/Services/StoresSubsystem.h"
#include "game/UI/Spawner/UIInstancer.h"
#include "game/UI/Standing/Countdown.h"
#include "game/UI/Standing/Ranks.h"

namespace tindlewick::mainmenu {

/// The player's name and rank, at the upper left of the hub.
class MainMenuProfilePlate : public Component {
public:
    void Init();

private:
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<standing::RanksConfig> _ranksConfig;
    Ref<standing::RankStarController> _starController;
    Maybe<Text> _userNameText, _rankText;
    Ref<standing::RankIcon> _rankIcon;
    FIELDS(_profileSubsystem, _ranksConfig, _starController, _userNameText, _rankText, _rankIcon)
};

/// The player's balances across the top, as the server last told them.
class StatusbarController : public Component {
public:
    void OpenSettings();

private:
    void Created() override;
    void Refresh();

    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Task<> HandleCountdownEnd();

    Asset<events::EventHub> _eventHub;
    Asset<assets::AssetsSubsystem> _assetsSubsystem;
    Ref<standing::TokenText> _tokenBalance, _premiumBalance, _runestoneBalance;
    Ref<Text> _energyBalance;
    Ref<standing::Countdown> _staminaCountdown;
    Asset<SceneObject> _settingsTemplate;
    FIELDS(_profileSubsystem, _eventHub, _assetsSubsystem, _tokenBalance, _premiumBalance, _runestoneBalance,
           _energyBalance, _staminaCountdown, _settingsTemplate)
    OPERATIONS(OpenSettings)
};

/// A commander on the round platform: the player's own, or the one that is looked at.
class CommanderPreview : public Component {
public:
    static CommanderPreview* Instance();    ///< the one of the newest scene
    void SetCommander(wire::CommanderType type);

private:
    void Created() override;
    void Refresh() { SetCommander(_profileSubsystem->profile().commanderType); }

    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<events::EventHub> _eventHub;
    Map<wire::CommanderType, Ref<SceneObject>> _commanders;
    wire::CommanderType _defaultCommanderType = wire::CommanderType::Rorevo;
    FIELDS(_profileSubsystem, _eventHub, _commanders, _defaultCommanderType)
};

/// The hub: where the player lands after signing in and after every match.
class MainMenuController : public Component {
public:
    void ChangeName() { ui::UIInstancer::Instance()->ShowPopup(player::PopupType::ChangeUsername).forget(); }
    void ChooseCommander() { scenes::LevelController::Instance()->Load(scenes::Level::AfterSignup, true); }
    void OpenTraining() { ui::UIInstancer::Instance()->ShowPopup(player::PopupType::StartTraining).forget(); }

private:
    void Created() override;
    void HandleProfileRefreshed();
    Task<> HandleHideLoadingScreen(std::optional<scenes::Level> level);
    Task<> RequestReviewAfterRankUp();

    Asset<events::EventHub> _eventHub;
    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<stores::StoresSubsystem> _storesSubsystem;
    Ref<MainMenuProfilePlate> _profilePlate;
    FIELDS(_eventHub, _matchSubsystem, _profileSubsystem, _storesSubsystem, _profilePlate)
    OPERATIONS(ChangeName, ChooseCommander, OpenTraining)
};

}
