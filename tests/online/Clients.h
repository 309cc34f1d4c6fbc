#pragma once

#include "engine/net/Network.h"
#include "game/Core/Communication/DeviceIdUtil.h"
#include "game/Core/Player/PlayerMessages.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "tests/server/Players.h"

// Whole clients against the game's own server, over real sockets. Nothing waits for time: a client steps until what it
// waits for is there.
namespace tindlewick::online {

struct Messages : player::PlayerMessages {
    int disconnects = 0;
    std::vector<player::PopupType> popups;
    Promise<player::PopupResult> ShowPopup(player::PopupType type) override {
        popups.push_back(type);
        return Promise<player::PopupResult>::Resolved(player::PopupResult::Yes);
    }
    void SpawnDisconnect() override { ++disconnects; }
};

class Client {
public:
    template <class T> T& single() const { return library().single<T>(); }
    communication::CommunicationSubsystem& communication() { return single<communication::CommunicationSubsystem>(); }
    communication::NakamaCommunicator& nakama() { return communication().nakama(); }
    config::ConfigSubsystem& config() { return single<config::ConfigSubsystem>(); }
    profile::ProfileSubsystem& profile() { return single<profile::ProfileSubsystem>(); }

    template <class F> void stepUntil(F isDone, server::Place at = server::Place::current()) {
        using std::chrono::steady_clock;
        const auto limit = std::clock() + 60 * CLOCKS_PER_SEC;    // of work: the machine may stand still meanwhile
        for (auto last = steady_clock::now(); !isDone(); std::this_thread::yield()) {
            const auto now = steady_clock::now();
            const double passed = std::chrono::duration<double>(now - std::exchange(last, now)).count();
            // No more than really passed while an answer is awaited, or the game would lose its patience with a server
            // that only waits for a processor.
            const double least = application.get<net::Network>().isWaiting() ? 0 : 0.0002;
            application.step(std::clamp(passed, least, 0.1));
            if (std::clock() > limit) throw server::nothingCame(at);
        }
    }
    /// What the flow gives, or throws.
    template <class F> auto run(F&& begin, server::Place at = server::Place::current()) {
        Entered here(&application);
        auto task = begin();
        stepUntil([&] { return task.IsFinished(); }, at);
        return server::resultOf(task);
    }
    explicit Client(server::RunningServer& server, std::string device = "test-device-0001",
                    std::filesystem::path dataFolder = {})
        : application({.dataFolder = dataFolder}), controls(server, "control-device-1") {
        application.log().setSink([](const LogLine&) {});
        Entered here(&application);
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        messages = std::make_shared<Messages>();
        application.set<player::PlayerMessages>(messages);
        application.prefs().setText(communication::DEVICE_ID_OVERRIDE, device);
        library().single<config::ProjectConfig>().UseServer(fmt::format("http://127.0.0.1:{}", server->port()));
        communication().Setup();
        config().Setup();
        profile().Setup();
        run([&] { return communication().Initialize(); });
    }

    /// Until the server has begun the session.
    net::SessionRef signIn() {
        bool begun = false;
        Entered here(&application);
        auto listener = Create<Object>();
        nakama().OnConnect.add(listener.get(), [&] { begun = true; });
        auto session = run([&] {
            return nakama().account().LoginDevice(communication::GetUniqueDeviceId(), {}, {.createAccount = true});
        });
        stepUntil([&] { return begun; });
        return session;
    }

    Application application;
    std::shared_ptr<Messages> messages;
    server::Player controls;    // of the server
};

}
