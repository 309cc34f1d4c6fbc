/*
 * Opens and closes the hub's full screens. A main function goes through SpawnMainMenuFunction,
 * which shuts the doors, lets OpenFunction load levels and make the screen, and then tells the
 * screen that it is loaded; a sub-function takes the same path without doors. Close leads back
 * through LeaveFunction. _openFunctions is the stack of what is open and decides whether the
 * background may show, while _functionStarts remembers when each screen began, for its levels and
 * its duration.
 */
#include "engine/base/Enums.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/UI/Spawner/UIInstancer.h"

namespace tindlewick {

namespace mainmenu {

COMPONENT(MainMenuFunctionController, Component)
COMPONENT(BackgroundPreview, Component)

void MainMenuFunctionController::Created() { ui::UIInstancer::Instance()->RegisterView(&object()); }
void MainMenuFunctionController::Destroyed() { ui::UIInstancer::Instance()->UnregisterView(&object()); }

void MainMenuFunctionController::SetMetaData(MetaData metaData) {
    // Stored first, so that OnMetaDataSet already finds the new data in the member.
    _metaData = std::move(metaData);
    OnMetaDataSet();
}
void MainMenuFunctionController::Close() { ui::UIInstancer::Instance()->LeaveFunction(&object()); }

}

namespace ui {

using mainmenu::MainMenuFunctionController, scenes::LevelController;

static AssetReference<SceneObject> screenOf(MainMenuFunction function) {
    // The file is read just to see whether it exists. Shop, for example, becomes Functions/Shop if
    // there is a Functions/Shop.yaml, and otherwise an empty reference, which callers test.
    auto path = fmt::format("Functions/{}", nameOf(function));
    return {library().source()->read(path + ".yaml") ? path : ""};
}

Task<Ref<loading::FunctionTransitionController>> UIInstancer::SpawnFunctionTransition(Ref<SceneObject> parent) {
    auto doors = co_await Instantiate(_functionTransitionOverlayTemplate, parentOr(parent.get()));
    if (doors) doors->Reset();
    co_return doors;
}

// Whatever happens behind the doors, they open again and the next screen can be asked for.
Task<> UIInstancer::SpawnMainMenuFunction(MainMenuFunction function, MetaData metaData, Ref<SceneObject> parent) {
    // Held until the doors open again; a request that comes meanwhile gets no token and ends here.
    auto spawning = _spawningMainMenuFunction.take();
    if (!spawning || !screenOf(function)) co_return;
    auto doors = co_await SpawnFunctionTransition();
    co_await doors->Show();
    auto& clock = Application::current().clock();
    const double closed = clock.steadySeconds();
    Ref<SceneObject> screen;
    // The exception is kept for later because a catch block can't co_await, and the doors have to
    // open before it goes on to the caller.
    std::exception_ptr failure;
    try {
        screen = co_await OpenFunction(function, std::move(metaData), parent);
        analytics::LogEvent(analytics::EventOpenMainMenuFunction,
                            {{analytics::ParameterName, std::string(nameOf(function))}});
    } catch (const std::exception&) { failure = std::current_exception(); }
    // Doors that open too soon would only flicker: with a minimum of 800 ms and 300 ms spent on
    // loading, 500 are still waited.
    if (int left = doors->MinimumLoadingTime() - int((clock.steadySeconds() - closed) * 1000); left > 0)
        co_await Delay(left);
    doors->Hide(false, true).forget();
    // Given back before the rethrow and before TellLoaded, so that whoever hears of the new screen
    // can ask for the next one.
    spawning = {};
    if (failure) {
        ShowBackground();
        std::rethrow_exception(failure);
    }
    co_await WaitFor::Frames(1);
    TellLoaded(function, screen);
}

Task<> UIInstancer::SpawnMainMenuSubFunction(MainMenuFunction function, MetaData metaData, Ref<SceneObject> parent) {
    auto screen = co_await OpenFunction(function, std::move(metaData), parent);
    TellLoaded(function, screen);
}

Task<Ref<SceneObject>> UIInstancer::OpenFunction(MainMenuFunction function, MetaData metaData,
                                                 Ref<SceneObject> parent) {
    if (_background) _background->Deactivate();
    if (auto* needed = _mainMenuFunctionLevels.find(function)) {
        // A copy, so that the loop doesn't depend on the map's entry across its awaits.
        const auto levels = needed->levels;
        co_await WaitFor::Frames(1);
        for (auto level : levels) co_await LevelController::Instance()->LoadAdditive(level);
        co_await WaitFor::Frames(1);
    }
    // Only made once its levels are loaded, so it can rely on them from the start. The function
    // goes on the stack after that: a failure up to here leaves no entry behind.
    auto screen = co_await Instantiate(screenOf(function), parentOr(parent.get()));
    _openFunctions.push_back(function);
    if (auto* controller = screen->find<MainMenuFunctionController>()) controller->SetMetaData(std::move(metaData));
    _functionStarts.push_back({screen, function, Application::current().clock().steadySeconds()});
    co_return screen;
}

void UIInstancer::TellLoaded(MainMenuFunction function, Ref<SceneObject> screen) {
    if (!screen) return;    // closed again already
    if (auto* controller = screen->find<MainMenuFunctionController>()) controller->Loaded();
    OnMainMenuFunctionSpawned(function);
}

void UIInstancer::LeaveFunction(Ref<SceneObject> screen, const std::vector<scenes::Level>& keepAliveLevels) {
    // Takes the top entry without looking at the screen, so screens have to be left from the top,
    // each once. ShowBackground tests the same stack and has to come after the pop.
    if (!_openFunctions.empty()) _openFunctions.pop_back();
    ShowBackground();
    Destroy(screen.get());
    auto start = std::ranges::find(_functionStarts, screen, &FunctionStart::screen);
    if (start == _functionStarts.end()) return;
    // Copied out, as the erase below ends the entry's life.
    const auto [_, function, since] = *start;
    _functionStarts.erase(start);
    if (auto* needed = _mainMenuFunctionLevels.find(function))
        for (auto level : needed->levels)
            if (std::ranges::find(keepAliveLevels, level) == keepAliveLevels.end())
                LevelController::Instance()->UnloadAdditive(level);
    OnMainMenuFunctionLeft(function);
    analytics::LogEvent(analytics::EventCloseMainMenuFunction,
                        {{analytics::ParameterName, std::string(nameOf(function))},
                         {analytics::ParameterDuration, Application::current().clock().steadySeconds() - since}});
}

MainMenuFunction UIInstancer::GetCurrentMainMenuFunction() const {
    return _openFunctions.empty() ? MainMenuFunction::None : _openFunctions.back();
}

// ---- what stands behind the hub
void UIInstancer::RegisterBackground(mainmenu::BackgroundPreview* background) {
    _background = background;
    background->Activate();
}
void UIInstancer::ShowBackground() {
    if (_background && _openFunctions.empty()) _background->Activate();
}

}
}
