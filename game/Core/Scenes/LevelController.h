#pragma once

#include "engine/scene/Component.h"
#include "game/Core/Scenes/Level.h"

namespace tindlewick::loading {
class LoadingScreen;
}

namespace tindlewick::scenes {

/// Switches the game between its scenes, behind the loading screen. It outlives every load, and its own object is
/// active only while the loading screen is up. The new scene's controller hides that screen.
class LevelController : public Component {
public:
    static LevelController* Instance();    ///< none before the first scene made it

    void Load(Level level, bool showLoadingScreen);    ///< replaces everything; a second one waits for the first
    Task<> LoadAdditive(Level level, bool mergeWithCurrentLevel = false);
    void UnloadAdditive(Level level);
    void SetActive(std::optional<Level> level);
    Task<> ShowLoadingScreen();
    Task<> HideLoadingScreen();

    std::optional<Level> LoadedLevel() const { return _loadedLevel; }
    std::optional<Level> ActiveLevel() const { return _activeLevel; }
    bool IsLoading() const;
    float LoadingScreenTransitionDuration() const;

    Event<std::optional<Level>, Level> OnSwitchLevel;    ///< when a load starts: from, to
    Event<> OnLoadingScreenShowFadeStarted, OnLoadingScreenShowFadeEnded;
    Event<> OnLoadingScreenHideFadeStarted, OnLoadingScreenHideFadeEnded;
    Event<std::optional<Level>> OnShowLoadingScreen, OnHideLoadingScreen;

private:
    Ref<loading::LoadingScreen> _loadingScreen;
    FIELDS(_loadingScreen)

    std::optional<Level> _loadedLevel, _activeLevel;
};

}
