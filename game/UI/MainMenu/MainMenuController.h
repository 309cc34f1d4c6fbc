/*
 * Declares the hub's profile plate, its status bar of balances and the controller that ties the
 * hub together. The status bar subscribes to events and refreshes itself, while the plate is
 * redrawn by MainMenuController on each profile refresh. Apart from the reload guard and the
 * stored claimable items, the classes keep no state of their own: what they show is read from the
 * subsystems each time. Operations named in OPERATIONS are public, the event handlers private.
 */
#pragma once

#include "game/Core/Achievements/AchievementsSubsystem.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Core/Purchases/PurchaseSubsystem.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/Core/Services/StoresSubsystem.h"
#include "game/UI/Assets/EnergyInfo.h"
#include "game/UI/Spawner/UIInstancer.h"
#include "game/UI/Standing/Countdown.h"
#include "game/UI/Standing/Ranks.h"

namespace tindlewick::mainmenu {

/// The player's name and rank, at the upper left of the hub.
class MainMenuProfilePlate : public Component {
public:
    // Has to be called again after each profile change, since the plate listens to nothing itself.
    void Init();

private:
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<standing::RanksConfig> _ranksConfig;
    Ref<standing::RankStarController> _starController;
    // Each may be missing, and Init then leaves it out. The prestige is seen only at the highest
    // rank.
    Maybe<Text> _userNameText, _rankText, _prestigeText;
    Ref<standing::RankIcon> _rankIcon;
    FIELDS(_profileSubsystem, _ranksConfig, _starController, _userNameText, _rankText, _prestigeText, _rankIcon)
};

/// The player's balances across the top, as the server last told them. A balance without a label isn't shown.
class StatusbarController : public Component {
public:
    void OpenSettings();
    void OpenNotifications();
    // Like its neighbour, it differs only in the energy type passed on; the battle tower's tickets
    // have a balance below but no such popup here.
    Task<> OpenEnergyPopup() { return assets::EnergyInfoController::Open(assets::EnergyType::Stamina); }
    Task<> OpenCashgamePopup() { return assets::EnergyInfoController::Open(assets::EnergyType::CashGames); }
    // Each on the page that sells it.
    Task<> OpenShop() { return OpenShopAt("PremiumCurrency"); }
    // The string is passed to the shop as its "tab" argument, so it must match a name the shop
    // knows.
    Task<> OpenShopZELT() { return OpenShopAt("Gold"); }
    Task<> OpenShopRunestones() { return OpenShopAt("Runestones"); }

private:
    void Created() override;
    // Reads everything anew and can be called at any time after the references are set; it runs
    // for profile, asset and locale changes.
    void Refresh();
    Task<> OpenShopAt(std::string tab);
    // Either pointer may be null; that part is then skipped.
    void ShowEnergy(assets::EnergyType type, Text* balance, standing::Countdown* countdown);
    // Runs for the end of any of the three countdowns, guarded by _reloading.
    Task<> HandleCountdownEnd();

    Asset<config::ProjectConfig> _projectConfig;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<events::EventHub> _eventHub;
    Asset<assets::AssetsSubsystem> _assetsSubsystem;
    Ref<SceneObject> _pointsOrLockedTokenBalance;    // tokens that can't be spent yet; points in the test environments
    // _lockedTokenBalance must be written before the visibility of its place is decided, because
    // that check reads the finished text.
    Ref<standing::TokenText> _tokenBalance, _premiumBalance, _runestoneBalance, _lockedTokenBalance;
    Maybe<Text> _energyBalance, _cashGameBalance, _towerTicketBalance;
    // Each is restarted with the time of the next energy on every refresh, or hidden when there is
    // none.
    Maybe<standing::Countdown> _staminaCountdown, _cashGameCountdown, _towerTicketCountdown;
    Asset<SceneObject> _settingsTemplate, _notificationsTemplate;
    Maybe<SceneObject> _notifications;             // its button, once there is something to open
    // Shown or hidden once in Created, not on later refreshes.
    std::vector<Ref<SceneObject>> _shopButtons;    // the way to more; only where there is a shop
    FIELDS(_projectConfig, _profileSubsystem, _eventHub, _assetsSubsystem, _pointsOrLockedTokenBalance, _tokenBalance,
           _premiumBalance, _runestoneBalance, _lockedTokenBalance, _energyBalance, _cashGameBalance,
           _towerTicketBalance, _staminaCountdown, _cashGameCountdown, _towerTicketCountdown, _settingsTemplate,
           _notificationsTemplate, _notifications, _shopButtons)
    OPERATIONS(OpenSettings, OpenNotifications, OpenEnergyPopup, OpenCashgamePopup, OpenShop, OpenShopZELT,
               OpenShopRunestones)
    Busy _reloading;
};

/// The hub: where the player lands after signing in and after every match.
class MainMenuController : public Component {
public:
    // Returns at once: the popup's result is dropped, and a new name has to come in through a
    // profile refresh.
    void ChangeName() { ui::UIInstancer::Instance()->ShowPopup(player::PopupType::ChangeUsername).forget(); }
    void ChooseCommander() { scenes::LevelController::Instance()->Load(scenes::Level::AfterSignup, true); }
    void OpenTraining() { ui::UIInstancer::Instance()->ShowPopup(player::PopupType::StartTraining).forget(); }

private:
    void Created() override;
    Task<> HandleProfileRefreshed();
    // Goes on only for the main menu, and awaits the private steps below in a fixed order.
    Task<> HandleHideLoadingScreen(std::optional<scenes::Level> level);
    // This and the next three return without showing anything when their condition isn't met, so
    // they can be awaited without asking first.
    Task<> OpenUnclaimedItems();
    Task<> OpenClaimSeasonRewards();
    Task<> ShowLootDrop();
    Task<> RequestReviewAfterRankUp();
    Task<> Offer(player::PopupType type);

    Asset<achievements::AchievementsSubsystem> _achievementsSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<events::EventHub> _eventHub;
    Asset<items::ItemSubsystem> _itemSubsystem;
    // Holds two things that this controller uses up: the last loot drops and the matchWon flag.
    // Both are reset when read here, so another reader would find them gone.
    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<iap::PurchaseSubsystem> _purchaseSubsystem;
    Asset<stores::StoresSubsystem> _storesSubsystem;
    // Must be set, as each profile refresh calls it without asking.
    Ref<MainMenuProfilePlate> _profilePlate;
    FIELDS(_achievementsSubsystem, _armorySubsystem, _configSubsystem, _eventHub, _itemSubsystem, _matchSubsystem,
           _profileSubsystem, _purchaseSubsystem, _storesSubsystem, _profilePlate)
    OPERATIONS(ChangeName, ChooseCommander, OpenTraining)
    wire::GetClaimableItemsResponse _claimableItems;    // as of the last refresh
};

}
