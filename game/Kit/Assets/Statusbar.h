#pragma once

#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Core/Audio/AudioController.h"
#include "game/Core/Config/ProjectConfig.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Presses.h"
#include "game/Kit/Standing/Countdown.h"
#include "game/Kit/Standing/Ranks.h"

namespace tindlewick::mainmenu {

/// A coin on its way, and what it stands for.
struct ClaimReward {
    Ref<Rect> coin;
    BigInteger amount;
};

/// The balance to which the coins fly. It counts up as each lands; until the last one has, nobody else writes it.
class ClaimRewardReceiver : public Component {
public:
    void Expect();    ///< from now on the balance is only written here
    Task<> HandleRewardsSpawned(std::vector<ClaimReward> rewards);
    void Forget() { _isExpecting = false; }
    bool isExpecting() const { return _isExpecting; }

private:
    Task<> Land(ClaimReward reward);
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<standing::TokenText> _tokenText;
    Ref<Rect> _rewardTarget;
    Maybe<kit::Clickable> _rewardClickable;
    Maybe<audio::AudioPlayer> _rewardAudioPlayer;
    float _moveDuration = 1, _moveFadeDelay = 0.2f;
    Ease _moveEase = Ease::InBack;
    int _rewardMoveDelay = 25;    // milliseconds between two
    FIELDS(_profileSubsystem, _tokenText, _rewardTarget, _rewardClickable, _rewardAudioPlayer, _moveDuration,
           _moveFadeDelay, _moveEase, _rewardMoveDelay)
    BigInteger _tokenAmount;
    bool _isExpecting = false;
};

/// The player's balances across the top, as the server last told them. A balance without a label isn't shown.
class StatusbarController : public Component {
public:
    void OpenSettings();
    void OpenNotifications();
    Task<> OpenEnergyPopup() { return OpenEnergy(assets::EnergyType::Stamina); }
    Task<> OpenCashgamePopup() { return OpenEnergy(assets::EnergyType::CashGames); }
    // Each on the page that sells it.
    Task<> OpenShop() { return OpenShopAt("PremiumCurrency"); }
    Task<> OpenShopZELT() { return OpenShopAt("Gold"); }
    Task<> OpenShopRunestones() { return OpenShopAt("Runestones"); }
    void HideWayTo(std::string_view tab);    ///< the shop shows that page already

private:
    void Created() override;
    void Refresh();
    Task<> OpenShopAt(std::string tab);
    Task<> OpenEnergy(assets::EnergyType type);
    void ShowEnergy(assets::EnergyType type, Text* balance, standing::Countdown* countdown);
    Task<> HandleCountdownEnd();

    Asset<config::ProjectConfig> _projectConfig;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<events::EventHub> _eventHub;
    Asset<assets::AssetsSubsystem> _assetsSubsystem;
    Ref<SceneObject> _pointsOrLockedTokenBalance;    // tokens that can't be spent yet; points in the test environments
    Ref<standing::TokenText> _tokenBalance, _premiumBalance, _runestoneBalance, _lockedTokenBalance;
    Maybe<Text> _energyBalance, _cashGameBalance, _towerTicketBalance;
    Maybe<standing::Countdown> _staminaCountdown, _cashGameCountdown, _towerTicketCountdown;
    Asset<SceneObject> _settingsTemplate, _notificationsTemplate;
    Maybe<SceneObject> _notifications;          // its button, once there is something to open
    bool _waitsForCoins = false;                // shows their balance once the player has won
    Map<std::string, std::int32_t> _useFrom;    // before so many matches nobody has a use for the one of this name
    Map<std::string, Ref<SceneObject>> _shopButtons;    // the way to more, by the shop's page; only where there is one
    FIELDS(_projectConfig, _profileSubsystem, _eventHub, _assetsSubsystem, _pointsOrLockedTokenBalance, _tokenBalance,
           _premiumBalance, _runestoneBalance, _lockedTokenBalance, _energyBalance, _cashGameBalance,
           _towerTicketBalance, _staminaCountdown, _cashGameCountdown, _towerTicketCountdown, _settingsTemplate,
           _notificationsTemplate, _notifications, _waitsForCoins, _useFrom, _shopButtons)
    OPERATIONS(OpenSettings, OpenNotifications, OpenEnergyPopup, OpenCashgamePopup, OpenShop, OpenShopZELT,
               OpenShopRunestones)
    std::vector<std::pair<Ref<SceneObject>, int>> _early;    // of those that belong here
    Busy _reloading, _opening;
};

}
