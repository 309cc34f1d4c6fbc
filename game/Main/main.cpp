#include "game/Main/Start.h"

#include "engine/scene/Library.h"
#include "engine/scene/Scenes.h"
#include "engine/window/Window.h"

#include <iostream>
#include <random>

using namespace tindlewick;

static std::filesystem::path dataFolder(const std::string& profile) {
    auto* data = std::getenv("XDG_DATA_HOME");
    auto* home = std::getenv("HOME");
    auto folder =
        data && *data ? std::filesystem::path(data) : std::filesystem::path(home ? home : ".") / ".local/share";
    folder /= "tindlewick";
    return profile.empty() ? folder : folder / "profiles" / profile;
}

static void play(const Start& start) {
    auto assets = std::make_shared<FolderSource>("assets");
    ApplicationSettings settings;
    settings.dataFolder = dataFolder(start.profile);
    settings.clock = std::make_shared<SystemClock>();
    settings.seed = std::random_device()();
    auto window = std::make_shared<Window>("Tindlewick", graphics::readPicture(assets->read("Icon.png").value()),
                                           settings.dataFolder);
    settings.platform = window;

    Application application(std::move(settings));
    application.set(window->device());
    library().setSource(assets);
    application.get<Scenes>().create("Title");
    start.scene();
    window->run(application);
}

int main(int count, char** arguments) {
    try {
        play(Start::read({arguments + 1, arguments + count}));
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
