#pragma once

#include "engine/base/AsyncTaskQueue.h"
#include "engine/scene/Scenes.h"
#include "protocol/Level.h"

namespace tindlewick::scenes {

class LoadingCover;

/// Switches the game between its scenes, behind the loading screen. It outlives every load, and its own object is
/// active only while the loading screen is up. The new scene's controller hides that screen.
class LevelController : public Component {
public:
    static LevelController* Instance();    ///< none before start-up made it

    void Load(Level level, bool showLoadingScreen);    ///< replaces everything; a second one waits for the first
    Task<> LoadAdditive(Level level, bool mergeWithCurrentLevel = false);
    void UnloadAdditive(Level level);
    void SetActive(std::optional<Level> level);    ///< nothing happens when it isn't loaded
    Task<> ShowLoadingScreen();
    Task<> HideLoadingScreen();
    void OfferReturn();    ///< from a load that takes long

    std::optional<Level> LoadedLevel() const {
        return _loadedLevel;
    }    ///< from a frame after its objects were created
    std::optional<Level> ActiveLevel() const { return _activeLevel; }
    bool IsLoading() const;
    float LoadingScreenTransitionDuration() const;

    Event<std::optional<Level>, Level> OnSwitchLevel;    ///< when a load starts: from, to
    Event<> OnLoadingScreenShowFadeStarted, OnLoadingScreenShowFadeEnded;
    Event<> OnLoadingScreenHideFadeStarted, OnLoadingScreenHideFadeEnded;
    Event<std::optional<Level>> OnShowLoadingScreen, OnHideLoadingScreen;

private:
    void Created() override;
    Task<> Start() override;
    Task<> Replace(Level level, bool showLoadingScreen);
    Task<> AddLevel(Level level, bool mergeWithCurrentLevel);
    Task<> RemoveLevels(std::vector<Ref<Scene>> levels);
    std::vector<Ref<Scene>> LoadedAdditives(Level level) const;

    Ref<LoadingCover> _loadingScreen;
    FIELDS(_loadingScreen)

    std::optional<Level> _loadedLevel, _activeLevel;
    std::vector<Ref<Scene>> _loadedAdditives;
    Map<Level, Task<>> _arriving;    // additive levels that were asked for
    AsyncTaskQueue _loads;
    Busy _leaving;    // until nothing of the old level is left
};

}
