#pragma once

#include "engine/scene/SceneLoading.h"
#include "game/Board/Board.h"
#include "game/Core/Communication/DeviceIdUtil.h"
#include "game/Core/Match/LocalMatch.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Flow/MatchStates.h"
#include "tests/server/Players.h"

#include <ctime>
#include <source_location>

namespace tindlewick::online {

/// Opens no pages, but knows which ones it was asked for.
struct Browser : Platform {
    bool openPage(const std::string& address) override {
        pages.push_back(address);
        return true;
    }
    std::vector<std::string> pages;
};

/// What the buttons of a payment page send, from outside of the game.
inline void answerPage(const std::string& page, const std::string& answer) {
    Application browser;
    Entered here(&browser);
    auto reply = net::sendHttp({.method = "POST", .url = page, .body = answer});
    while (!reply.IsFinished()) {
        browser.step(0);
        std::this_thread::yield();
    }
    ASSERT_EQ(reply.outcome()->status, Outcome::Resolved);
}

/// The whole game without a window, signed in and in its hub. Its seconds pass only when it is told to step.
class Game {
public:
    /// The clock stands while an answer is on its way, or on a busy machine every line would seem broken.
    void step(double seconds = 0.02) {
        const auto limit = std::clock() + 30 * CLOCKS_PER_SEC;
        for (int i = 1; application.get<net::Network>().isWaiting() && std::clock() < limit; ++i) {
            application.step(0);
            std::this_thread::yield();
            if (isServerLate && i % 500 == 0) control("advance", R"({"seconds":0.5})");
        }
        application.step(seconds);
        if (!isTimePassing || (_untold += seconds) < 0.25) return;
        control("advance", fmt::format(R"({{"seconds":{}}})", std::exchange(_untold, 0)));
    }
    template <class F>
    void stepUntil(F isDone, double seconds = 0.0005, std::source_location at = std::source_location::current()) {
        const auto limit = std::clock() + 60 * CLOCKS_PER_SEC;    // of work: on a busy machine it may take long
        for (Entered here(&application); !isDone();) {
            step(seconds);
            std::this_thread::yield();
            if (std::clock() > limit) throw std::runtime_error(fmt::format("nothing came, line {}", at.line()));
        }
    }
    /// No longer than a player would. On a busy machine the server may need its time too.
    template <class F> void await(F isDone, std::source_location at = std::source_location::current()) {
        Entered here(&application);
        for (double waited = 0; !isDone(); waited += 0.02) {
            if (waited > 20) throw std::runtime_error(fmt::format("waited for ever, line {}", at.line()));
            if (waited > 2) std::this_thread::sleep_for(std::chrono::milliseconds(10));
            step();
        }
    }
    template <class F> auto run(F&& begin) {
        Entered here(&application);
        auto task = begin();
        stepUntil([&] { return task.IsFinished(); });
        return server::resultOf(task);
    }
    Game(server::RunningServer& server, std::string device) : _control(server, "control-device") {
        application.log().setSink([this](const LogLine& line) {
            if (std::getenv("LOGS")) fmt::print(stderr, "{}\n", line.text);
            if (line.level != LogLevel::Log) complaints.push_back(line.text);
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

    /// The next call of this function goes wrong: fail, delay, silence, drop-before, drop-after or cut. Or, "twice", it
    /// goes well, but from now on everybody hears twice of what happens.
    void spoil(std::string_view function, std::string_view kind) {
        if (kind == "twice") return void(control("echo", R"({"amount":1})"));
        control("fault", fmt::format(R"({{"function":"{}","kind":"{}","seconds":3}})", function, kind));
    }

    /// The match as the server has it; nothing once it has ended.
    wire::MatchResumeResponse ask() {
        std::optional<wire::MatchResumeResponse> answer;
        auto listener = Create<Object>();
        communication->nakama().gameplay().OnMatchResume.add(listener.get(), [&](const auto& all) { answer = all; });
        run([&] { return communication->nakama().gameplay().Resume(match().id()); });
        const auto limit = std::clock() + 5 * CLOCKS_PER_SEC;
        for (; !answer && !match().ended(); step(0.0005))
            if (std::clock() > limit) throw std::runtime_error("the server doesn't answer");
        return answer.value_or(wire::MatchResumeResponse());
    }

    template <class T> T& single() const {
        Entered here(const_cast<Application*>(&application));
        return library().single<T>();
    }
    match::Match& match() const {
        if (!matches->match()) throw std::runtime_error("there is no match");
        return *matches->match();
    }
    board::Board* board() const { return matches->gameplay().Board.as<board::Board>().get(); }

    std::vector<std::string> complaints;    ///< warnings and errors of its log
    bool isTimePassing = false;             ///< the server's clock goes with the game's
    bool isServerLate = false;              ///< and also while its answers are awaited: some wait for it
    std::shared_ptr<Browser> browser = std::make_shared<Browser>();
    Application application{{.platform = browser}};
    match::MatchSubsystem* matches;
    flow::GameplayStateMachine* flow;
    flow::ActionService* actions;
    commands::CommandsSubsystem* commands;
    communication::CommunicationSubsystem* communication;

private:
    server::Player _control;
    double _untold = 0;    // seconds that the server has not heard of
};

}
