#pragma once

#include "engine/base/Enums.h"
#include "engine/scene/SceneLoading.h"
#include "game/Board/Board.h"
#include "game/Core/Communication/DeviceIdUtil.h"
#include "game/Core/Match/LocalMatch.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Flow/MatchStates.h"
#include "tests/server/Players.h"

#include <ctime>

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
    /// The clock stands while an answer is on its way, or on a busy machine every line would seem broken. What the
    /// server tells by itself comes behind the answer, and is waited for as well: another answer brings it along.
    void step(double seconds = 0.02) {
        const auto limit = std::clock() + 30 * CLOCKS_PER_SEC;
        auto awaitAnswers = [&] {
            for (int i = 1; application.get<net::Network>().isWaiting() && std::clock() < limit; ++i) {
                application.step(0);
                std::this_thread::yield();
                if (isServerLate && i % 500 == 0) control("advance", R"({"seconds":0.5})");
            }
        };
        for (bool isNews = std::exchange(_isNews, false) || isAsking(); isNews && std::clock() < limit;) {
            awaitAnswers();
            Entered here(&application);
            auto hearing = hear(*communication);
            while (!hearing.IsFinished() && std::clock() < limit) application.step(0), std::this_thread::yield();
            isNews = isAsking();    // because of what it has heard
        }
        application.step(seconds);
        if (!isTimePassing || (_untold += seconds) < 0.25) return;
        control("advance", fmt::format(R"({{"seconds":{}}})", std::exchange(_untold, 0)));
    }
    template <class F> void stepUntil(F isDone, double seconds = 0.0005, server::Place at = server::Place::current()) {
        const auto limit = std::clock() + 60 * CLOCKS_PER_SEC;    // of work: on a busy machine it may take long
        for (Entered here(&application); !isDone();) {
            step(seconds);
            std::this_thread::yield();
            if (std::clock() > limit) throw std::runtime_error("nothing came: " + situation(at));
        }
    }
    /// No longer than a player would. On a busy machine the server may need its time too.
    template <class F> void await(F isDone, server::Place at = server::Place::current()) {
        Entered here(&application);
        for (double waited = 0; !isDone(); waited += 0.02) {
            if (waited > 20) throw std::runtime_error("waited for ever: " + situation(at));
            if (waited > 2) std::this_thread::sleep_for(std::chrono::milliseconds(10));
            step();
        }
    }
    template <class F> auto run(F&& begin, server::Place at = server::Place::current()) {
        Entered here(&application);
        auto task = begin();
        stepUntil([&] { return task.IsFinished(); }, 0.0005, at);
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

    /// What it makes the server tell is heard before the game goes on; but nobody notices at once that a line is lost.
    std::string control(const std::string& name, const std::string& body = "{}",
                        server::Place at = server::Place::current()) {
        _isNews |= name != "disconnect";
        return _control.control(name, body, at);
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
    match::MatchSubsystem* matches = nullptr;
    flow::GameplayStateMachine* flow = nullptr;
    flow::ActionService* actions;
    commands::CommandsSubsystem* commands;
    communication::CommunicationSubsystem* communication = nullptr;

private:
    bool isAsking() { return application.get<net::Network>().isWaiting(); }
    /// Any question that changes nothing. When the line is lost, there is nothing to hear.
    static Task<> hear(communication::CommunicationSubsystem& server) {
        try {
            co_await server.nakama().social().FollowUsers({});
        } catch (const Ended&) { throw; } catch (const std::exception&) {
        }
    }
    /// What a test waited for in vain stands at that line. This tells how things were.
    std::string situation(const server::Place& at) {
        auto* match = matches ? matches->match() : nullptr;
        const auto known = complaints.end() - std::min<std::ptrdiff_t>(std::ssize(complaints), 5);
        return fmt::format("{}:{}\n{}{}\nThe log's last complaints:\n{}\nWhat waits:\n{}", at.file_name(), at.line(),
                           isAsking() ? "The server owes an answer. " : "",
                           !match ? "There is no match."
                                  : fmt::format("The match is in phase {}, turn {}, state {}{}{}.",
                                                nameOf(match->phase()), match->turns(), nameOf(flow->ActiveStateId()),
                                                match->paused() ? ", paused" : "", match->ended() ? ", ended" : ""),
                           fmt::join(known, complaints.end(), "\n"), fmt::join(application.waitingFlows(), "\n"));
    }

    server::Player _control;
    double _untold = 0;    // seconds that the server has not heard of
    bool _isNews = false;
};

}
