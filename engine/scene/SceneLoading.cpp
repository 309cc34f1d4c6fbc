#include "engine/scene/SceneLoading.h"

#include "engine/base/AsyncTaskQueue.h"
#include "engine/scene/Library.h"

namespace tindlewick {
namespace {

struct SceneQueue : AsyncTaskQueue {};
SceneQueue& queue() { return Application::current().get<SceneQueue>(); }

// Never inside the call: what asks for another scene usually stands in the one that has to go.
Task<> load(std::string key, LoadSceneMode mode, std::shared_ptr<Ref<Scene>> loaded) {
    co_await NextFrame();
    auto tree = library().take("Scenes/" + key);
    Application::current().prefs().save();    // nobody sees it take its time now, and a crash costs little
    if (!tree->components().empty())
        throw AuthoringError(fmt::format("Scenes/{}.yaml: a scene's root has no components: give them a node", key));
    auto& scenes = Application::current().get<Scenes>();
    if (mode == LoadSceneMode::Single)
        while (!scenes.loaded().empty()) scenes.remove(*scenes.loaded().back());
    auto& scene = scenes.create(key);
    if (mode == LoadSceneMode::Single) scenes.setActive(scene);
    *loaded = &scene;
    scenes.fill(scene, *tree);
}

Task<> unload(Ref<Scene> scene) {
    co_await NextFrame();
    if (scene) Application::current().get<Scenes>().remove(*scene);
}

}

Task<Ref<Scene>> LoadScene(std::string key, LoadSceneMode mode) {
    auto loaded = std::make_shared<Ref<Scene>>();
    co_await queue().Enqueue([=] { return load(key, mode, loaded); });
    co_return *loaded;
}

Task<> UnloadScene(Ref<Scene> scene) {
    return queue().Enqueue([scene] { return unload(scene); });
}

}
