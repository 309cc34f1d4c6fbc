/*
 * Starts a main scene: its additive levels and its own data load side by side, then OnDataLoaded
 * is raised, and last the loading screen is lifted, so listeners can prepare the scene while it is
 * covered.
 */
#include "game/Core/Scenes/SceneController.h"

#include "game/Core/Scenes/LevelController.h"

namespace tindlewick::scenes {

COMPONENT(SceneController, Component)
COMPONENT(TutorialController, SceneController)

Task<> SceneController::Start() {
    co_await scope.join();    // a scene that was left lifts nobody else's loading screen
    co_await All({LoadAdditiveLevels(), Load()});
    OnDataLoaded();
    co_await LevelController::Instance()->HideLoadingScreen();
}

Task<> SceneController::LoadAdditiveLevels() {
    std::vector<IPromise> loading;
    for (auto level : _additiveLevels) loading.push_back(LevelController::Instance()->LoadAdditive(level));
    co_await All(loading);
}

}
