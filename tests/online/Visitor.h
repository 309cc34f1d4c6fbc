/*
 * Drives a whole game client the way a finger would. The constructor dresses the account, enters
 * the game, waits for the hub and cancels the popups that greet him. After that a test names a
 * control; press() waits until it can be hit, sends pointer events to its middle and lets time
 * pass. Searches run over the loaded scenes each time and return plain pointers, which hold only
 * as long as the objects do.
 */
#pragma once

#include "engine/widgets/Interface.h"
#include "engine/widgets/Text.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Login/LoginPopups.h"
#include "game/UI/MainMenu/HubMenu.h"
#include "tests/online/Games.h"

namespace tindlewick::online {

/// A player in the hub, who presses what stands on its screens. The server's clock goes with the game's.
class Visitor {
public:
    /// fresh, week or rich; "": as he was
    explicit Visitor(server::RunningServer& server, const std::string& outfit = "fresh",
                     std::string device = "device-of-ann")
        : game(server, std::move(device)) {
        const auto user = game.single<profile::ProfileSubsystem>().profile().userId;
        // Comes before EnterGame, so that he enters with the outfit already in place.
        if (!outfit.empty()) game.control("outfit", fmt::format(R"({{"user":"{}","kind":"{}"}})", user, outfit));
        game.application.get<Screen>().size = {2400, 1080};
        game.run([] { return login::EnterGame(); });
        // The hub counts as reached only when it is loaded, nothing else is loading and the
        // loading screen is gone.
        game.stepUntil(
            [] {
                auto* levels = scenes::LevelController::Instance();
                return levels->LoadedLevel() == scenes::Level::MainMenu && !levels->IsLoading()
                       && !levels->object().isActive();
            },
            0.02);
        game.isTimePassing = true;
        wait(1);
        Entered here(&game.application);
        // Looks for the popup anew in each round, because cancelling one may bring up the next.
        for (; openPopup(); wait(1)) {
            greetings.push_back(openPopup()->object().name());
            openPopup()->Cancel();
        }
    }

    void open(ui::MainMenuFunction screen, ui::MetaData metaData = {}) {
        Entered here(&game.application);
        auto* spawner = ui::UIInstancer::Instance();
        spawner->SpawnMainMenuFunction(screen, std::move(metaData)).forget();
        game.await([&] { return spawner->GetCurrentMainMenuFunction() == screen; });
        wait(1.5);
    }
    // Goes in whole steps and so rounds up: 0.12 seconds take three steps, 0.15 in all.
    void wait(double seconds) {
        for (; seconds > 0; seconds -= 0.05) game.step(0.05);
    }

    template <class T> std::vector<T*> all() {
        std::vector<T*> found;
        for (auto& scene : game.application.get<Scenes>().loaded())
            for (auto& root : scene->roots())
                std::ranges::copy(root->template findAllBelow<T>(false), std::back_inserter(found));
        return found;
    }
    // Takes the last one found, which belongs to the scene and root that come last; null if there
    // is none.
    template <class T> T* find() {
        auto found = all<T>();
        return found.empty() ? nullptr : found.back();
    }

    // ---- with a finger: what is covered or switched off can't be pressed
    bool canPress(Selectable& control) {
        // Asks what a finger would really meet at the middle. The nearest Selectable above that
        // hit must be this control, so a button lying inside another one doesn't count as the
        // outer one.
        auto* top = Interface::current().hit(control.find<Rect>()->onScreen().middle());
        return control.isInteractable() && top && top->object().isBelow(control.object())
               && top->findAbove<Selectable>() == &control;
    }
    void press(Selectable& control) {
        // Kept for all three events, so that a control that moves when pressed still gets its
        // release at the same place.
        const auto place = control.find<Rect>()->onScreen().middle();
        using enum InputEvent::Kind;
        // Each event gets a step of its own, so that the interface sees them one after another and
        // not in a single frame.
        for (auto kind : {PointerMove, PointerDown, PointerUp}) {
            game.application.get<InputEvents>().add({.kind = kind, .position = place});
            game.step(0.02);
        }
        wait(0.4);
    }
    /// What bears this name or text, as soon as it can be pressed.
    void press(std::string_view name, std::source_location at = std::source_location::current()) {
        Entered here(&game.application);
        Selectable* wanted = nullptr;
        auto isThere = [&](std::string_view name) {
            for (auto* one : all<Selectable>()) {
                auto* label = one->object().template findBelow<Text>(false);
                // Matches the object's name or its first label. With several matches the last one
                // wins.
                if ((one->object().name() == name || (label && label->text() == name)) && canPress(*one)) wanted = one;
            }
            return bool(wanted);
        };
        // Opens the folded places first. The exchange empties wanted again; otherwise isThere
        // would go on answering true with the button for more places.
        if (!isThere(name) && isFolded(name) && isThere("MorePlaces")) press(*std::exchange(wanted, nullptr));
        // Passes on the caller's place in the source, so that a wait in vain is reported there.
        game.await([&] { return isThere(name); }, at);
        press(*wanted);
    }
    /// Among the places that the hub shows only when they are asked for.
    bool isFolded(std::string_view name) {
        auto* menu = find<mainmenu::HubMenu>();
        return menu && std::ranges::any_of(all<Selectable>(), [&](auto* one) {
                   return one->object().name() == name && menu->Hides(*one);
               });
    }

    bool isBusy() {
        return std::ranges::any_of(all<loading::Loadable>(), [](auto* button) { return button->isLoading(); });
    }
    // Returns the first open popup in the order of the scenes, or null.
    popups::Popup* openPopup() {
        for (auto* popup : all<popups::Popup>())
            if (popup->isOpen()) return popup;
        return nullptr;
    }

    Game game;
    std::vector<std::string> greetings;    ///< what he was shown before he could do anything
};

}
