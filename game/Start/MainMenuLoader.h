/*
 * Sets out the loading of the hub as data and tasks. A static table of steps pairs a timer's name
 * with a function that loads one thing on the controller it is handed. The stores, the table of
 * hours and the patience are listed in FIELDS, while the busy mark, the scope and the note about
 * the backdrop are state of the running controller and stand outside that list.
 */
#pragma once

#include "game/Core/Achievements/AchievementsSubsystem.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Armory/HeroesSubsystem.h"
#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Core/Audio/AudioController.h"
#include "game/Core/BattleTower/BattleTowerSubsystem.h"
#include "game/Core/BeginnersTrial/BeginnersTrialSubsystem.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Core/Rewards/RewardsSubsystem.h"
#include "game/Core/Scenes/SceneController.h"
#include "game/Core/VIP/VIPSubsystem.h"

namespace tindlewick::scenes {

/// Loads the hub behind the loading screen: every store's data, one after the other, each until it comes, then the
/// backdrop and the music of the player's hour. After a lost connection it does so again.
class MainMenuController : public SceneController {
public:
    struct DaytimeConfig {
        // An entry can't run over midnight if it is looked up as in ofThisHour, which asks for
        // start <= hour <= end: a night from 22 to 5 takes two entries, 22 to 23 and 0 to 5.
        int start = 0, end = 0;    // hours, both included
        scenes::Level level{};
        Asset<AudioClip> backgroundMusicClip;
        Asset<AudioMixerGroup> backgroundMusicMixerGroup;
        float backgroundMusicVolume = 1;
        FIELDS(start, end, level, backgroundMusicClip, backgroundMusicMixerGroup, backgroundMusicVolume)
    };

private:
    // A plain function pointer takes a lambda only if it captures nothing, so whatever a step
    // needs must come through the Ref.
    struct Step {
        const char* timer;
        Task<> (*load)(Ref<MainMenuController>);
    };
    // The bound is left open here, so only code after the definition can loop over the table or
    // take its size.
    static const Step steps[];

    void Enabled() override;
    void Disabled() override { _watching.end(); }
    Task<> Load() override;
    Task<> LoadEverything();
    // A pointer into the static table stays valid however long the task is suspended.
    Task<> LoadUntilItComes(const Step* step);
    Task<> LoadDaytime();
    Task<> HandleOnReconnect();

    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<battletower::BattleTowerSubsystem> _battleTowerSubsystem;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<quests::QuestSubsystem> _questSubsystem;
    Asset<seasons::SeasonSubsystem> _seasonSubsystem;
    Asset<iap::PurchaseSubsystem> _purchaseSubsystem;
    Asset<rewards::RewardsSubsystem> _rewardsSubsystem;
    Asset<achievements::AchievementsSubsystem> _achievementsSubsystem;
    Asset<assets::AssetsSubsystem> _assetsSubsystem;
    Asset<vip::VIPSubsystem> _vipSubsystem;
    Asset<trial::BeginnersTrialSubsystem> _beginnersTrialSubsystem;
    std::vector<DaytimeConfig> _daytimeConfig;
    int _patience = 10'000;    // milliseconds until the player may go back instead
    FIELDS(_communicationSubsystem, _matchSubsystem, _profileSubsystem, _itemSubsystem, _armorySubsystem,
           _battleTowerSubsystem, _heroesSubsystem, _questSubsystem, _seasonSubsystem, _purchaseSubsystem,
           _rewardsSubsystem, _achievementsSubsystem, _assetsSubsystem, _vipSubsystem, _beginnersTrialSubsystem,
           _daytimeConfig, _patience)

    Scope _watching{scope};
    Busy _loading;
    bool _daytimeSceneLoaded = false;
};

}
