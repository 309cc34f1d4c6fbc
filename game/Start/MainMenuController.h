#pragma once

#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Core/Audio/AudioController.h"
#include "game/Core/Heroes/HeroesSubsystem.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Core/Scenes/SceneController.h"
#include "game/UI/Spawner/Notices.h"

namespace tindlewick::scenes {

/// Loads the hub behind the loading screen: every store's data, one after the other, each until it comes, then the
/// backdrop and the music of the player's hour. It also watches the connection while the hub is open.
class MainMenuController : public SceneController {
public:
    struct DaytimeConfig {
        int start = 0, end = 0;    // hours, both included
        scenes::Level level{};
        Asset<AudioClip> backgroundMusicClip;
        Asset<AudioMixerGroup> backgroundMusicMixerGroup;
        float backgroundMusicVolume = 1;
        FIELDS(start, end, level, backgroundMusicClip, backgroundMusicMixerGroup, backgroundMusicVolume)
    };

private:
    struct Step {
        const char* timer;
        Task<> (*load)(Ref<MainMenuController>);
    };
    static const Step steps[];

    void Enabled() override;
    void Disabled() override { _watching.end(); }
    Task<> Load() override;
    Task<> LoadUntilItComes(const Step* step);
    Task<> LoadDaytime();
    Task<> HandleOnReconnect();
    Task<> HandleOnFailedReconnect(int numberOfRetries, bool isReconnecting);
    void HandlePopupRestart();

    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<assets::AssetsSubsystem> _assetsSubsystem;
    std::vector<DaytimeConfig> _daytimeConfig;
    int _failedReconnectsBeforePopup = 3;
    int _patience = 10'000;    // milliseconds until the player may go back instead
    FIELDS(_communicationSubsystem, _profileSubsystem, _armorySubsystem, _heroesSubsystem, _assetsSubsystem,
           _daytimeConfig, _failedReconnectsBeforePopup, _patience)

    Scope _watching{scope};
    Busy _loading, _spawning;
    Ref<ui::DisconnectController> _disconnectPopup;
    bool _daytimeSceneLoaded = false;
};

}
