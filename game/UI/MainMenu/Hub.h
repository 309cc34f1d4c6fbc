#pragma once

#include "game/Core/Achievements/AchievementsSubsystem.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Core/BeginnersTrial/BeginnersTrialSubsystem.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Core/Purchases/PurchaseSubsystem.h"
#include "game/Core/Rewards/RewardsSubsystem.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/Core/Services/StoresSubsystem.h"
#include "game/Kit/Assets/EnergyInfo.h"
#include "game/Kit/FadeTransition.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Standing/Countdown.h"
#include "game/Kit/Standing/Ranks.h"
#include "game/UI/MainMenu/HubStatus.h"

namespace tindlewick::mainmenu {

/// The player's name and rank, at the upper left of the hub.
class MainMenuProfilePlate : public Component {
public:
    void Init();

private:
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<standing::RanksConfig> _ranksConfig;
    Ref<standing::RankStarController> _starController;
    Maybe<Text> _userNameText, _rankText, _prestigeText;
    Ref<standing::RankIcon> _rankIcon;
    FIELDS(_profileSubsystem, _ranksConfig, _starController, _userNameText, _rankText, _prestigeText, _rankIcon)
};

/// Beside a button whose screen isn't open to everybody: until it is, it can't be pressed and says from when.
class Gate : public Component {
public:
    virtual bool IsOpen() const = 0;
    virtual std::string Reason() const = 0;    ///< "Squire III"

protected:
    void Created() override;
    Asset<events::EventHub> _eventHub;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<Image> _icon;
    Ref<Text> _label, _note;
    std::vector<Ref<SceneObject>> _open;    // only for whoever may enter
    Color _closedColor;

private:
    void Show();
};
class RankGate : public Gate {
public:
    bool IsOpen() const override { return _profileSubsystem->profile().maxRank >= _rank; }
    std::string Reason() const override;

private:
    Asset<standing::RanksConfig> _ranksConfig;
    wire::Rank _rank{};
    FIELDS(_eventHub, _profileSubsystem, _icon, _label, _note, _open, _closedColor, _ranksConfig, _rank)
};

/// Keeps a way into a screen quiet, or away, until so many matches have been fought: who begins has little to do there.
/// One with a gate stays away until that is open, too;
/// one behind which something waits is there.
class QuietStart : public Component {
public:
    bool IsAway() const;
    bool HasJustOpened() const;    ///< by the last match
    int matches() const { return _matches; }

private:
    void Created() override;
    void Show();
    void HandleHideLoadingScreen(std::optional<scenes::Level> level);
    Asset<events::EventHub> _eventHub;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<OpacityGroup> _face;
    std::int32_t _matches = 0;
    bool _isAway = false;
    float _quietAlpha = 0.5f;
    Maybe<SceneObject> _welcome;    // seen as soon as it has opened
    FIELDS(_eventHub, _profileSubsystem, _face, _matches, _isAway, _quietAlpha, _welcome)
};

/// Shows a newcomer one thing at a time. The hub runs them when nothing else greets the player any more; its template
/// is Tutorial/Guides.
class HubGuides : public Component {
public:
    virtual Task<> Run() = 0;
};

/// The hub: where the player lands after signing in and after every match. Its buttons lead to the full screens; one
/// whose screen has no template isn't there.
class MainMenuController : public Component {
public:
    void OpenProfile();
    void OpenInventory() { Open(MainMenuFunction::Inventory); }
    void OpenMarketplace() { Open(MainMenuFunction::Marketplace); }
    void OpenAmory();    ///< always that for ranked matches
    void OpenHeroes() { Open(MainMenuFunction::Heroes); }
    void OpenShop() { Open(MainMenuFunction::Shop); }
    void OpenBattleTower() { Open(MainMenuFunction::BattleTower); }
    void OpenForge() { Open(MainMenuFunction::Forge); }
    void OpenSeasonPass() { Open(MainMenuFunction::SeasonPass); }
    void OpenVIP() { Open(MainMenuFunction::VIPSysten); }
    void OpenJournal() { Open(MainMenuFunction::Journal); }
    Task<> OpenClaimChest();

    void OpenSeasonRewards() { Show(player::PopupType::SeasonRewards); }
    void OpenDozEvent() { Show(player::PopupType::DozEvent); }
    void OpenExchange() { Show(player::PopupType::ZeltExchange); }
    void OpenReferrals() { Show(player::PopupType::Referrals); }
    void OpenTraining();
    void OpenRanking();
    Task<> OpenTutorial();
    Task<> OpenRankedMode();               ///< all the ways to play
    Task<> OpenInitialTutorialPrompt();    ///< for who has just begun, or was interrupted in the lessons

    int claimableItems() const;
    bool hasSeasonRewards() const;
    Task<> OpenUnclaimedItems();
    Task<> OpenClaimSeasonRewards();
    Task<> OpenDailyLoginReward();
    Task<> OpenUnclaimedBeginnersTrialRewards();

private:
    void Created() override;
    Task<> Start() override;
    Task<> HandleProfileRefreshed();
    Task<> HandleHideLoadingScreen(std::optional<scenes::Level> level);
    Task<> ShowLootDrop();
    Task<> RequestReviewAfterRankUp();
    Task<> Offer(player::PopupType type);
    Task<bool> MayGreet(std::optional<player::PopupType> type = {});
    Task<bool> PointTo(player::PopupType type);
    bool isNew() const;        ///< to the game, since a few hours
    Task<> TellWhatWaits();    ///< tomorrow and next time: once, to who may soon have played enough
    void DisplayExchange();
    bool OpensLater(MainMenuFunction function) const;
    void ShowStanding();
    static void Open(MainMenuFunction function) {
        ui::UIInstancer::Instance()->SpawnMainMenuFunction(function).forget();
    }
    void Show(player::PopupType type);
    Task<bool> OfferTutorial(std::string prefix);
    Task<> TakeLostTutorialReward();
    void ShowSearch();

    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<config::ProjectConfig> _projectConfig;
    Asset<events::EventHub> _eventHub;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<iap::PurchaseSubsystem> _purchaseSubsystem;
    Asset<stores::StoresSubsystem> _storesSubsystem;
    Asset<achievements::AchievementsSubsystem> _achievementSubsystem;
    Asset<trial::BeginnersTrialSubsystem> _beginnersTrialSubsystem;
    Asset<rewards::RewardsSubsystem> _rewardsSubsystem;
    Ref<MainMenuProfilePlate> _profilePlate;
    Maybe<SceneObject> _openExchangeButton, _dozEvent, _armyBadge;
    Maybe<Text> _dozProgress;
    Maybe<SceneObject> _menu;    // the panel of screens, once there is one
    std::string _rankingPrefab = "Ranking/Ranking";
    Asset<SceneObject> _gameModeSelectionPrefab;
    Ref<kit::FadeTransition> _fadeOutTransition, _fadeInTransition;
    FIELDS(_armorySubsystem, _configSubsystem, _projectConfig, _eventHub, _itemSubsystem, _matchSubsystem,
           _profileSubsystem, _purchaseSubsystem, _storesSubsystem, _achievementSubsystem, _beginnersTrialSubsystem,
           _rewardsSubsystem, _profilePlate, _openExchangeButton, _dozEvent, _dozProgress, _armyBadge, _menu,
           _rankingPrefab, _gameModeSelectionPrefab, _fadeOutTransition, _fadeInTransition)
    OPERATIONS(OpenProfile, OpenInventory, OpenMarketplace, OpenAmory, OpenHeroes, OpenShop, OpenBattleTower, OpenForge,
               OpenSeasonPass, OpenVIP, OpenJournal, OpenClaimChest, OpenSeasonRewards, OpenDozEvent, OpenExchange,
               OpenReferrals, OpenTraining, OpenRanking, OpenTutorial, OpenRankedMode)
    wire::GetClaimableItemsResponse _claimableItems;    // as of the last refresh
    static constexpr int mostGreetings = 2;
    int _greetings = 0;              // at this entry
    bool _isChoosingMode = false;    // among the cards: no search can be seen there
    Busy _showing;
};

// What greets the player has a badge until he has taken it.
class UnclaimedItems : public UnclaimedReward {
    bool RewardAvailable() const override { return findAbove<MainMenuController>()->claimableItems() > 0; }
    Task<> HandleAction() override { return findAbove<MainMenuController>()->OpenUnclaimedItems(); }
};
class UnclaimedSeasonRewards : public UnclaimedReward {
    bool RewardAvailable() const override { return findAbove<MainMenuController>()->hasSeasonRewards(); }
    Task<> HandleAction() override { return findAbove<MainMenuController>()->OpenClaimSeasonRewards(); }
};

}
