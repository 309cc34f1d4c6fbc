// Any scene or template, as its file has it: tools/shot Popups/Surrender out.png
#include "tools/pictures/Picture.h"

#include "engine/graphics/Camera.h"
#include "engine/scene/SceneLoading.h"
#include "engine/widgets/Canvas.h"
#include "game/Kit/Popups/Popup.h"

namespace tindlewick::pictures {

/// With the services that a scene finds in the game, but without a server.
static void showScene(const std::string& key) {
    // These two go in before the scene is loaded, so that its objects can find them from the
    // start.
    for (auto* path : {"Start/Project", "Start/Levels"})
        Application::current().get<Scenes>().keep(*Instantiate(library().get(path)));
    LoadScene(key).forget();
}

static void showWidget(const SceneObject& tree) {
    Instantiate(library().get("Kit/Backdrop"));
    auto* canvas = tree.find<Canvas>() ? nullptr : &newObject("Canvas")->add<Canvas>().object();
    // A tree without a Canvas of its own gets a new one as its parent. A popup must also be told
    // to show itself.
    if (auto* popup = Instantiate(tree, canvas)->find<popups::Popup>()) popup->Show();
}

static void showBody(const SceneObject& tree) {
    // A template with a camera is seen through that one. Otherwise a new one at (4, 2.4, -4) looks
    // along (-4, -1.8, 4), which leads to (0, 0.6, 0), just above the origin.
    if (Instantiate(tree)->findBelow<Camera>()) return;
    auto* eye = newObject("Camera");
    eye->transform().setPosition({4, 2.4f, -4});
    eye->transform().setRotation(lookRotation({-4, -1.8f, 4}));
    eye->add<Camera>().blended = library().asset<Mood>("Moods/Match").values;
}

static void show(const std::string& path) {
    if (!library().source()->read(path + ".yaml"))
        throw std::invalid_argument(fmt::format("there is no scene or template '{}'", path));
    // The prefix has seven characters: "Scenes/ClaimChest" loads the scene "ClaimChest".
    if (path.starts_with("Scenes/")) return showScene(path.substr(7));
    auto& tree = library().get(path);
    tree.find<Rect>() ? showWidget(tree) : showBody(tree);
}
static const Picture asset("asset", show, {1280, 720});

}
