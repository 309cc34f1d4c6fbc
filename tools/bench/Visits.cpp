// Whether anything is left behind by the scenes that a player goes through, again and again.
#include "tools/bench/Bench.h"

#include "engine/graphics/Device.h"
#include "engine/graphics/Showing.h"
#include "engine/scene/SceneLoading.h"
#include "engine/widgets/Button.h"
#include "game/Core/Config/GameServerAddress.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/Kit/Popups/Popup.h"
#include "server/GameServer.h"
#include "server/rooms/Rooms.h"

#include <thread>

namespace tindlewick::bench {
namespace {

using scenes::Level, scenes::LevelController;

/// The whole game on a small screen, with a server of its own.
class Visitor {
public:
    // The members are made in the order of their declaration, not of this list: the server must
    // stand before the thread that runs it, and the game comes last.
    Visitor() : _server({.makeRoom = server::matchRooms("assets")}), _running([this] { _server.run(); }) {
        _game.log().setSink([](const LogLine&) {});
        Entered here(&_game);
        _game.set(std::make_shared<graphics::Device>(glm::ivec2(320, 180)));
        library().setSource(std::make_shared<FolderSource>("assets"));
        // The port is copied into the function, which answers at once with the server of this
        // process, so the game finds it without looking elsewhere.
        _game.get<config::GameServerFinder>().find = [port = _server.port()] {
            return Promise<config::GameServerAddress>::Resolved(config::GameServerAddress{
                fmt::format("http://127.0.0.1:{}", port), server::localServerKey, server::localHttpKey});
        };
        _game.get<Scenes>().create("Start");
        LoadScene("Boot").forget();
        // acceptsTerms is a test that acts: it returns false until a popup is open, then clicks
        // its button and ends the waiting.
        stepUntil("the terms", [this] { return acceptsTerms(); });
        stepUntil("a new player's first choices", [] { return isThere(Level::AfterSignup); });
    }
    // The game goes first, while its server still answers. Then the server is told to stop, and
    // only then is the thread joined; a thread still joinable at its destruction would end the
    // whole process.
    ~Visitor() {
        _game.shutDown();
        _server.stop();
        _running.join();
    }
    // Returns only once the level stands and one more picture has been drawn. The level's name
    // serves as the description of what is waited for.
    void goTo(Level level) {
        Entered here(&_game);
        LevelController::Instance()->Load(level, true);
        stepUntil(fmt::format("{}", enumeratorsOf<Level>().name(int(level))), [level] { return isThere(level); });
    }

    struct Left {
        double objects, flows, assets, memory;
    };
    // An asset counts when the library holds it at this moment, not merely because its path is
    // known. Memory is the device's buffers, textures and targets, without the heap.
    Left left() {
        Entered here(&_game);
        auto& library = tindlewick::library();
        const auto costs = _game.get<graphics::Showing>().costs();
        return {double(Object::count()), double(_game.waitingFlows().size()),
                double(std::ranges::count_if(library.paths(), [&](auto& path) { return library.has(path); })),
                double(costs.buffers + costs.textures + costs.targets)};
    }

private:
    // There may be no controller yet while the game boots, hence the test for null. The level must
    // be loaded, no other on its way, and the controller's own object inactive again.
    static bool isThere(Level level) {
        auto* levels = LevelController::Instance();
        return levels && levels->LoadedLevel() == level && !levels->IsLoading() && !levels->object().isActive();
    }
    bool acceptsTerms() {
        for (auto& scene : _game.get<Scenes>().loaded())
            for (auto& root : scene->roots())
                for (auto* popup : root->findAllBelow<popups::Popup>())
                    if (popup->isOpen()) {
                        // The path fits the popup with the terms; it is expected to be the first
                        // one open after the start.
                        popup->object().at("PopupContainer/Content/Buttons/Accept")->find<Button>()->Click();
                        // Leaves at once, since the click may change the very scenes and popups
                        // that these loops walk through.
                        return true;
                    }
        return false;
    }
    // Enters the game itself, so it can be called with or without an application entered. Between
    // two tests of `isDone` the game moves on by 0.05 seconds.
    template <class F> void stepUntil(std::string_view what, F isDone) {
        Entered here(&_game);
        auto step = [this](bool isWatched) {
            auto& device = _game.get<graphics::Device>();
            device.isWatched = isWatched;
            device.startFrame();
            _game.step(0.05);
        };
        waitFor(what, isDone, [&, count = 0]() mutable {
            // Steps 0, 16, 32 and so on are drawn, which is one picture for every 0.8 seconds of
            // the game's time.
            step(count++ % 16 == 0);    // without a graphics card each picture takes longer than all else
            std::this_thread::sleep_for(std::chrono::milliseconds(1));    // the server answers meanwhile
        });
        step(true);    // or what it needs for its pictures wouldn't count
    }

    // Keep this order of members: the thread uses the server and must be declared after it.
    server::GameServer _server;
    std::thread _running;
    Application _game;
};

}

BENCH("objects, flows, assets or memory after 100 visits of title and hub, by those after 10", 1) {
    Visitor visitor;
    Visitor::Left early{}, late{};
    for (int round = 1; round <= 100; ++round) {
        visitor.goTo(Level::Title);
        visitor.goTo(Level::MainMenu);
        // By the tenth round, what is made at a first visit should be there, so later growth is
        // something left behind.
        if (round == 10) early = visitor.left();
    }
    late = visitor.left();
    // The worst of the four counts, and the limit of 1 leaves no room: 1,000 objects early and
    // 1,001 late give 1.001, which is over.
    return std::max({late.objects / early.objects, late.flows / early.flows, late.assets / early.assets,
                     late.memory / early.memory});
}

}
