/*
 * Builds an Application with a recording platform and event service and plays its frames by hand,
 * so that a test can act as the player. Waiting goes through stepUntil, which plays frames until a
 * condition holds or too much game time has passed. Buttons, fields and texts are looked up in the
 * live object tree again on each check, because a change of level may replace them. Code that
 * touches library() or LevelController::Instance() needs the application entered first; stepUntil
 * does that for its conditions.
 */
#pragma once

#include "engine/base/Enums.h"
#include "engine/net/Network.h"
#include "engine/scene/SceneLoading.h"
#include "engine/services/AnalyticsClient.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/Toggle.h"
#include "game/Core/Config/GameServerAddress.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/Kit/Popups/Popup.h"
#include "tests/server/Players.h"

// The whole game without a window, against a server of its own. A test presses buttons by what stands on them.
namespace tindlewick::start {

struct Device : Platform {
    std::string deviceId() const override { return id; }
    // The address is recorded even if hasBrowser is false, so a test can tell what the game tried
    // to open apart from whether that worked.
    bool openPage(const std::string& address) override {
        pages.push_back(address);
        return hasBrowser;
    }
    // Two Games with the same id are the same player to the server. A test that needs separate
    // players changes it before the first wait.
    std::string id = "test-device-0001";
    std::vector<std::string> pages;
    bool hasBrowser = true;
};

struct Events : services::Amplitude {
    explicit Events(std::vector<std::string>& log) : log(log) {}
    std::vector<std::string>& log;
    std::vector<std::string> names;
    bool isOffered() const override { return true; }
    // The name goes into both lists. In the shared log two leading spaces mark it as an event,
    // which RoadsTest relies on to tell it from a log line.
    void logEvent(const std::string& name, const services::EventParameters&) override {
        names.push_back(name);
        log.push_back("  " + name);
    }
};

class Game {
public:
    using Find = std::function<Promise<config::GameServerAddress>()>;
    // The texts in files are laid over the assets folder by path, so a test can replace a single
    // asset.
    explicit Game(Find find, std::filesystem::path dataFolder = {},
                  std::vector<std::pair<std::string, std::string>> files = {}, std::shared_ptr<Clock> clock = nullptr,
                  std::string version = "1.0.0")
        : device(std::make_shared<Device>()),
          events(std::make_shared<Events>(log)),
          application({.dataFolder = std::move(dataFolder),
                       .clock = std::move(clock),
                       .platform = device,
                       .version = std::move(version)}) {
        // The sink captures this, so a Game has to stay where it was built. It is set first so
        // that log lines of the setup below are kept too.
        application.log().setSink([this](const LogLine& line) { log.push_back(line.text); });
        application.set<services::Amplitude>(events);
        Entered here(&application);
        library().setSource(std::make_shared<TextSource>(files, std::make_shared<FolderSource>(ASSETS_FOLDER)));
        application.get<config::GameServerFinder>().find = std::move(find);
        application.get<Scenes>().create("Start");
        // Not waited for here: stepUntil plays the frames, so a test can still swap services or
        // change the device before the first one.
        LoadScene("Boot").forget();
    }
    // Only the port is copied into the function, which therefore still works after that server
    // object is gone and another one listens there.
    static Find at(server::RunningServer& server) {
        return [port = server->port()] {
            return Promise<config::GameServerAddress>::Resolved(config::GameServerAddress{
                fmt::format("http://127.0.0.1:{}", port), server::localServerKey, server::localHttpKey});
        };
    }

    // The condition is checked before each frame, so one that already holds costs no frame. It may
    // also act, as press does.
    template <class F> void stepUntil(F isDone) {
        using Seconds = std::chrono::duration<double>;
        Entered here(&application);
        const auto begin = std::chrono::steady_clock::now();
        // Both are seconds of game time: 900 of them pass in about 90 real seconds when idle.
        constexpr double frame = 0.002, patience = 900;
        // due is the real time that should have passed by now. A frame of 0.002 s adds 0.0002 s,
        // or about 0.00067 s while the network waits.
        double played = 0, due = 0;
        for (; !isDone(); played += frame) {
            application.step(frame);
            // The game must not give up before the server had time to answer, also on a busy machine.
            due += frame / (application.get<net::Network>().isWaiting() ? 3 : 10);
            while (std::chrono::steady_clock::now() - begin < Seconds(due))
                std::this_thread::sleep_for(std::chrono::microseconds(100));
            if (played > patience)
                throw std::runtime_error(
                    fmt::format("nothing came; the screen says: {}\nwaiting: {}\n{}", fmt::join(texts(), " | "),
                                fmt::join(application.waitingFlows(), "\n"), fmt::join(log, "\n")));
        }
    }
    // The loaded level alone is not enough: the loading screen, which is the controller's own
    // object, must be gone too.
    void waitFor(scenes::Level level) {
        stepUntil([&] {
            auto* levels = scenes::LevelController::Instance();
            return levels && levels->LoadedLevel() == level && !levels->IsLoading() && !levels->object().isActive();
        });
    }
    void waitFor(std::string_view text) {
        stepUntil([&] { return shows(text); });
    }
    /// Until nothing waits any more: so it is in the hub when nobody acts. A moment without a flow may lie between two
    /// of them, so there has to be none for a while.
    void waitForFlows() {
        // Counts quiet frames in a row; a single busy one sets it back to 0.
        int quiet = 0;
        stepUntil([&] {
            const bool isQuiet = application.waitingFlows().empty() && !application.get<net::Network>().isWaiting();
            return (quiet = isQuiet ? quiet + 1 : 0) > 750;    // one and a half seconds
        });
    }
    void press(std::string_view label) {
        stepUntil([&] { return pressIfThere(label); });
    }
    // The whole label must match, and of several matches the last one found wins. A button in a
    // popup that isn't open is refused.
    bool pressIfThere(std::string_view label) {
        Button* button = nullptr;
        for (auto* text : all<Text>())
            if (auto* found = text->text() == label ? text->findAbove<Button>() : nullptr;
                found && found->isInteractable())
                button = found;
        auto* popup = button ? button->findAbove<popups::Popup>() : nullptr;
        if (!button || (popup && !popup->isOpen())) return false;
        button->Click();
        return true;
    }
    void turnTo(std::string_view tab) {
        // widget throws if there is no such node, so the tab must already exist; only its becoming
        // interactable is waited for.
        stepUntil([&] { return widget<Toggle>(tab).isInteractable(); });
        Entered here(&application);
        widget<Toggle>(tab).setIsOn(true);
    }
    void pressNode(std::string_view name) {
        stepUntil([&] { return widget<Button>(name).isInteractable(); });
        Entered here(&application);
        widget<Button>(name).Click();
    }
    /// The first one that is the node of this name, or lies in it.
    template <class T> T& widget(std::string_view name) {
        for (auto* rect : all<Rect>())
            if (auto* found = rect->object().name() == name ? rect->object().findBelow<T>() : nullptr) return *found;
        throw std::runtime_error(fmt::format("there is no {} in '{}'", infoOf<T>().name, name));
    }
    void type(std::string_view field, std::string text) {
        auto isWanted = [&](auto* it) { return it->object().name() == field; };
        std::vector<InputField*> fields;
        // The list is refilled on each check, so the pointers used below come from the check that
        // succeeded, with no frame in between.
        stepUntil([&] { return std::ranges::any_of(fields = all<InputField>(), isWanted); });
        Entered here(&application);
        (*std::ranges::find_if(fields, isWanted))->setText(std::move(text));
    }
    bool shows(std::string_view text) {
        return std::ranges::any_of(texts(), [&](auto& it) { return it.find(text) != it.npos; });
    }
    std::vector<std::string> texts() {
        std::vector<std::string> texts;
        for (auto* text : all<Text>()) texts.push_back(text->text());
        return texts;
    }
    template <class T> std::vector<T*> all() {
        std::vector<T*> found;
        for (auto& scene : application.get<Scenes>().loaded())
            for (auto& root : scene->roots())
                for (auto* it : root->findAllBelow<T>(false)) found.push_back(it);
        Entered here(&application);
        // The controller is asked separately because the loops above reach only the roots of
        // loaded scenes.
        if (auto* levels = scenes::LevelController::Instance(); levels && levels->object().isActive())
            for (auto* it : levels->object().findAllBelow<T>(false)) found.push_back(it);    // the loading screen
        return found;
    }

    // Declared before events, which refers to it, and before application, whose sink writes to it:
    // members go in reverse order, so the log outlives both.
    std::vector<std::string> log;
    std::shared_ptr<Device> device;
    std::shared_ptr<Events> events;
    Application application;
};

}
