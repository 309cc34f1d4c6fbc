/*
 * Builds the game from the command line and runs it. The settings go into the application first,
 * then the window, assets, sound and content cache, then the hooks that find a server and start
 * the launcher. Only after that does the first scene get filled and the window's loop begin. What
 * is thrown on the way ends in main, which prints it and returns 1.
 */
#include "game/Main/Start.h"

#include "engine/audio/AudioSource.h"
#include "engine/scene/Scenes.h"
#include "engine/window/Window.h"
#include "game/Core/Config/GameServerAddress.h"
#include "game/Core/Config/Launcher.h"
#include "server/local/LocalServer.h"

#include "commit.h"    // from the build

#include <iostream>
#include <random>
#include <spawn.h>

using namespace tindlewick;

/// The server that all games on this machine share. It is started when none runs, also after a crash.
static std::function<Promise<config::GameServerAddress>()> localServer(const std::filesystem::path& folder) {
    // std::function needs a copyable callable and a unique_ptr can't be copied, so the shared
    // pointer holds it. Copies of the function thus look after one and the same server.
    auto running = std::make_shared<std::unique_ptr<server::LocalServer>>();
    return [folder, running] {
        return background([folder, running] {
            if (!*running || !(*running)->isRunning()) {
                // Destroys the stopped server before the next one is built; the assignment alone
                // would build the new one while the old still existed.
                running->reset();
                *running = std::make_unique<server::LocalServer>(folder);
            }
            auto address = (*running)->address();
            return config::GameServerAddress{address.url, address.serverKey, address.httpKey};
        });
    };
}

/// One that was named at the start. Without a file the authored keys hold.
static std::function<Promise<config::GameServerAddress>()> namedServer(const std::string& url,
                                                                       const std::filesystem::path& file) {
    auto named = server::ServerAddress::named(url, file);
    config::GameServerAddress address{named.url, named.serverKey, named.httpKey, named.contentUrl};
    return [address] { return Promise<config::GameServerAddress>::Resolved(address); };
}

/// It goes on when the game has ended.
static void startProgram(std::string path) {
    // posix_spawn wants a list of writable strings that ends with a null pointer. The path is
    // taken by value, so its own buffer can serve.
    char* arguments[] = {path.data(), nullptr};
    pid_t child;
    if (int error = ::posix_spawn(&child, path.c_str(), nullptr, nullptr, arguments, environ))
        logError("{} can't be started: {}", path, std::strerror(error));
}

static void play(const Start& start) {
    auto assets = std::make_shared<FolderSource>("assets");
    ApplicationSettings settings;
    const auto data = server::gamesFolder();
    // With the profile "anna" the data lies in profiles/anna below the games' folder. The server
    // folder and keys.json further down use the folder itself, so profiles share them.
    settings.dataFolder = start.profile.empty() ? data : data / "profiles" / start.profile;
    settings.clock = std::make_shared<SystemClock>();
    settings.seed = std::random_device()();
    settings.culture = Window::culture();
    auto window = std::make_shared<Window>("Tindlewick", graphics::readPicture(assets->read("Icon.png").value()),
                                           settings.dataFolder);
    settings.platform = window;
    if (*commit) settings.version += std::string(".") + commit;    // the title tells one build from another

    // The settings are moved away here; from now on they are read through the application.
    Application application(std::move(settings));
    application.set(window->device());
    library().setSource(assets);
    openSoundDevice();
    application.set(std::make_shared<ContentCache>(application.settings().dataFolder / "content",
                                                   std::make_shared<config::PublishedContent>(), assets));
    application.get<config::GameServerFinder>().find =
        start.server.empty() ? localServer(data / "server") : namedServer(start.server, data / "keys.json");
    if (!start.launcher.empty())
        application.get<config::Launcher>().start = [path = start.launcher] { startProgram(path); };
    application.get<Scenes>().create("Start");
    start.scene();
    if (start.showsFrameRate)
        for (auto* label : {"Kit/FrameRate", "HUD/ComputeTime"})
            application.get<Scenes>().keep(*Instantiate(library().get(label)));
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
