#pragma once

#include "engine/scene/SceneLoading.h"
#include "game/Core/Communication/DeviceIdUtil.h"
#include "game/Core/Match/LocalMatch.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Gameplay/Board/Board.h"
#include "game/Gameplay/Flow/MatchStates.h"
#include "tests/server/Players.h"

#include <source_location>

namespace tindlewick::online {

/// The whole game without a window, signed in and in its hub. Its seconds pass only when it is told to step.
class Game {
public:
    /// The clock stands while an answer is on its way, or on a busy machine every line would seem broken.
    void step(double seconds = 0.02) {
        const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (application.get<net::Network>().isWaiting() && std::chrono::steady_clock::now() < limit) {
            application.step(0);
            std::this_thread::yield();
        }
        application.step(seconds);
    }
    template <class F>
    void stepUntil(F isDone, double seconds = 0.0005, std::source_location at = std::source_location::current()) {
        auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        for (Entered here(&application); !isDone();) {
            step(seconds);
            std::this_thread::yield();
            if (std::chrono::steady_clock::now() > limit)
                throw std::runtime_error(fmt::format("nothing came, line {}", at.line()));
        }
    }
    template <class F> auto run(F&& begin) {
        Entered here(&application);
        auto task = begin();
        stepUntil([&] { return task.IsFinished(); });
        return server::resultOf(task);
    }
    Game(server::RunningServer& server, std::string device) : _control(server, "control-device") {
        application.log().setSink([](const LogLine& line) {
            if (std::getenv("LOGS")) fmt::print(stderr, "{}\n", line.text);
        });
        Entered here(&application);
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        application.prefs().setText(communication::DEVICE_ID_OVERRIDE, std::move(device));
        library().single<config::ProjectConfig>().UseServer(fmt::format("http://127.0.0.1:{}", server->port()));
        application.get<Scenes>().create("Start");
        for (auto* service : {"Start/Levels", "Start/Project"})
            application.get<Scenes>().keep(*Instantiate(library().get(service)));
        matches = &library().single<match::MatchSubsystem>();
        flow = &library().single<flow::GameplayStateMachine>();
        actions = &library().single<flow::ActionService>();
        commands = &library().single<commands::CommandsSubsystem>();
        communication = &library().single<communication::CommunicationSubsystem>();
        run([&] { return communication->Initialize(); });
        bool begun = false;
        auto listener = Create<Object>();    // hears it only as long as the flag exists
        communication->nakama().OnConnect.add(listener.get(), [&begun](auto&&...) { begun = true; });
        run([&] {
            return communication->nakama().account().LoginDevice(communication::GetUniqueDeviceId(), {},
                                                                 {.createAccount = true});
        });
        stepUntil([&] { return begun; });
        run([&] { return library().single<profile::ProfileSubsystem>().RefreshProfile(); });
    }

    std::string control(const std::string& name, const std::string& body = "{}") {
        return _control.control(name, body);
    }

    /// The match as the server has it.
    wire::MatchResumeResponse ask() {
        std::optional<wire::MatchResumeResponse> answer;
        auto listener = Create<Object>();
        communication->nakama().gameplay().OnMatchResume.add(listener.get(), [&](const auto& all) { answer = all; });
        run([&] { return communication->nakama().gameplay().Resume(match().id()); });
        stepUntil([&] { return answer.has_value(); });
        return *answer;
    }

    template <class T> T& single() const {
        Entered here(const_cast<Application*>(&application));
        return library().single<T>();
    }
    match::Match& match() const { return *matches->match(); }
    board::Board* board() const { return matches->gameplay().Board.get(); }

    Application application;
    match::MatchSubsystem* matches;
    flow::GameplayStateMachine* flow;
    flow::ActionService* actions;
    commands::CommandsSubsystem* commands;
    communication::CommunicationSubsystem* communication;

private:
    server::Player _control;
};

}
