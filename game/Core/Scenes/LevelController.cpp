/*
 * Replaces the main level, adds and removes levels beside it, and runs the loading screen. Load
 * puts each replacement in a queue, so one ends before the next begins; Replace covers the game,
 * passes through the empty scene, loads the new level and records it. It doesn't lift the cover
 * itself: that is left to whoever calls HideLoadingScreen, which does nothing while the old level
 * is still being left. Additive levels are tracked twice, as tasks while they arrive and as scenes
 * afterwards.
 */
#include "game/Core/Scenes/LevelController.h"

#include "engine/base/Enums.h"
#include "engine/scene/Catalog.h"
#include "engine/scene/SceneLoading.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "game/Core/Scenes/LoadingCover.h"

namespace tindlewick::scenes {

COMPONENT(LoadingCover, Component)
COMPONENT(LevelController, Component)

namespace {
struct TheLevelController {
    Ref<LevelController> instance;
};
std::string keyOf(Level level) { return std::string(nameOf(level)); }
}

LevelController* LevelController::Instance() { return Application::current().get<TheLevelController>().instance.get(); }

// Until this has run, Instance gives null.
void LevelController::Created() { Application::current().get<TheLevelController>().instance = this; }

Task<> LevelController::Start() {
    object().setActive(false);
    _loadingScreen->OnShowFadeStarted.add(this, [this] { OnLoadingScreenShowFadeStarted(); });
    _loadingScreen->OnShowFadeEnded.add(this, [this] { OnLoadingScreenShowFadeEnded(); });
    _loadingScreen->OnHideFadeStarted.add(this, [this] { OnLoadingScreenHideFadeStarted(); });
    _loadingScreen->OnHideFadeEnded.add(this, [this] { OnLoadingScreenHideFadeEnded(); });
    co_return;
}

bool LevelController::IsLoading() const { return _loadingScreen->IsLoading(); }
float LevelController::LoadingScreenTransitionDuration() const { return _loadingScreen->TransitionDuration(); }

// ---- the whole level -----------------------------------------------------------------------------------------------
void LevelController::Load(Level level, bool showLoadingScreen) {
    // The queued call holds a Ref to the controller, because it may run long after Load has
    // returned.
    _loads.Enqueue([self = Ref(this), level, showLoadingScreen] { return self->Replace(level, showLoadingScreen); })
        .forget();
}

Task<> LevelController::Replace(Level level, bool showLoadingScreen) {
    if (_loadedLevel) analytics::LogEvent(keyOf(*_loadedLevel) + "_level_end");
    else if (level == Level::Title) analytics::LogEvent(analytics::EventLoadInitialTitle);
    // An additive level may be the active one, so the main level is made active again before
    // listeners hear of the switch. At the first load there is none, and nothing happens.
    SetActive(_loadedLevel);
    OnSwitchLevel(_loadedLevel, level);

    if (showLoadingScreen) {
        // Held to the end of this block. A scene controller of the old level that finishes its
        // loading now would otherwise lift the cover in the middle of the switch.
        const auto leaving = _leaving.take();
        co_await ShowLoadingScreen();
        co_await WaitFor::Frames(1);
        co_await LoadScene(keyOf(Level::Empty));    // so that two levels are never in memory together
        co_await WaitFor::Frames(1);
        _loadedAdditives.clear();
        co_await UnloadUnusedAssets();
    }

    co_await WaitFor::Frames(1);
    try {
        co_await LoadScene(keyOf(level));
    } catch (const Cancelled&) { throw; } catch (const std::exception&) {
        // After a failure _loadedLevel still names the previous level, since it is set only
        // further down. A cancelled load passes through without the offer.
        OfferReturn();    // nobody else is there to lift the loading screen
        throw;
    }
    co_await WaitFor::Frames(1);
    _loadedLevel = level;
    analytics::LogEvent(keyOf(level) + "_level_start");
    co_await UnloadUnusedAssets();
}

// ---- levels beside it ----------------------------------------------------------------------------------------------
std::vector<Ref<Scene>> LevelController::LoadedAdditives(Level level) const {
    std::vector<Ref<Scene>> found;
    // A Ref is empty once its scene is gone. RemoveLevels leaves its entries in the list, so this
    // check is what keeps unloaded levels from being found.
    for (auto& scene : _loadedAdditives)
        if (scene && scene->name() == nameOf(level)) found.push_back(scene);
    return found;
}

Task<> LevelController::LoadAdditive(Level level, bool mergeWithCurrentLevel) {
    if (!LoadedAdditives(level).empty()) co_return;
    // A level enters _loadedAdditives only when its scene has arrived. Until then a second request
    // finds the unfinished task here and waits for it, instead of loading the level twice; its own
    // merge flag then has no effect. A finished task is not reused, so a level that was unloaded
    // can be loaded again.
    auto* asked = _arriving.find(level);
    auto arriving = asked && !asked->IsFinished() ? *asked : AddLevel(level, mergeWithCurrentLevel);
    _arriving.set(level, arriving);
    co_await arriving;
}

Task<> LevelController::AddLevel(Level level, bool mergeWithCurrentLevel) {
    auto scene = co_await LoadScene(keyOf(level), LoadSceneMode::Additive);
    _loadedAdditives.push_back(scene);
    auto& scenes = Application::current().get<Scenes>();
    if (mergeWithCurrentLevel) scenes.merge(*scene, scenes.active());
}

void LevelController::UnloadAdditive(Level level) {
    if (auto levels = LoadedAdditives(level); !levels.empty()) RemoveLevels(levels).forget();
}

Task<> LevelController::RemoveLevels(std::vector<Ref<Scene>> levels) {
    std::vector<IPromise> unloading;
    // All unloads are requested before the first wait, and unused assets are released once, after
    // the last scene is gone.
    for (auto& level : levels) unloading.push_back(UnloadScene(level));
    co_await All(unloading);
    co_await WaitFor::Frames(1);
    co_await UnloadUnusedAssets();
}

void LevelController::SetActive(std::optional<Level> level) {
    auto& scenes = Application::current().get<Scenes>();
    auto* scene = level ? scenes.find(nameOf(*level)) : nullptr;
    // _activeLevel keeps its value as well, so it doesn't name a level that wasn't found.
    if (!scene) return;
    scenes.setActive(*scene);
    _activeLevel = level;
}

// ---- the loading screen --------------------------------------------------------------------------------------------
Task<> LevelController::ShowLoadingScreen() {
    OnShowLoadingScreen(_loadedLevel);
    object().setActive(true);
    co_await _loadingScreen->Show();
}

void LevelController::OfferReturn() {
    if (IsLoading()) _loadingScreen->OfferReturn();
}

Task<> LevelController::HideLoadingScreen() {
    if (_leaving) co_return;    // the level that is left has come to its end meanwhile
    co_await _loadingScreen->Hide();
    // Switching the object off now would take away the cover that a newer load has put up.
    if (_loadingScreen->IsLoading()) co_return;    // shown again meanwhile
    object().setActive(false);
    OnHideLoadingScreen(_loadedLevel);
}

}
