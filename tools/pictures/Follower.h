/*
 * Plays through a guided tour by looking at what the tutorial layer points to and sending pointer
 * events there. follow() goes on as long as layer() finds an active tutorial: wanted() picks the
 * target, isCovered() tells whether something else lies over it, wayOn() finds a button that leads
 * past a chest or a reward, and tap() presses. Time moves through the step function handed in, so
 * its owner decides how the game runs meanwhile.
 */
#pragma once

#include "engine/base/InputEvents.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Interface.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Tutorial/Tutorial.h"
#include "game/UI/MainMenu/PlayButton.h"

namespace tindlewick::pictures {

/// Has no will of his own: where a guide leads through the hub, he taps what the hand shows, and reads what the eye
/// shows.
struct Follower {
    Application& application;
    std::function<void(double)> step;

    template <class T> std::vector<T*> all() const {
        std::vector<T*> found;
        for (auto& scene : application.get<Scenes>().loaded())
            for (auto& root : scene->roots())
                std::ranges::copy(root->findAllBelow<T>(false), std::back_inserter(found));
        return found;
    }
    tutorial::Tutorial* layer() const {
        auto* instancer = ui::UIInstancer::Instance();
        const Ref<tutorial::Tutorial> layer = instancer ? instancer->Tutorial() : nullptr;
        return layer && layer->object().isActive() ? layer.get() : nullptr;
    }
    void tap(vec2 place) const {
        using enum InputEvent::Kind;
        // Each event gets a step of its own, so that press and release don't fall into one frame.
        for (auto kind : {PointerMove, PointerDown, PointerUp}) {
            application.get<InputEvents>().add({.kind = kind, .position = place});
            step(0.02);
        }
    }
    Rect* wanted() const {
        // A popover's button goes before anything the click blocker lets through. Below, the layer
        // is used unchecked, so this may be called just while there is one.
        for (auto* popover : all<tutorial::TutorialPopover>())
            if (auto* button = popover->findBelow<Button>(false);
                button && button->isInteractable() && button->object().isActive())
                return button->find<Rect>();
        Rect* play = nullptr;    // may be pressed instead of what is shown
        for (auto* rect : all<Rect>())
            if (layer()->ClickBlocker().IsValid(&rect->object())) {
                if (!rect->findAbove<mainmenu::PlayButton>()) return rect;
                play = rect;
            }
        return play;
    }
    static bool isCovered(const Rect& target) {
        auto* top = Interface::current().hit(target.onScreen().middle());
        return top && !top->find<tutorial::TutorialClickBlocker>() && !top->object().isBelow(target.object());
    }
    /// To another chest, or away from what was received.
    Rect* wayOn() const {
        for (auto* name : {"Continue", "Take", "OpenNext"})
            for (auto* button : all<Button>())
                if (button->object().name() == name && button->isInteractable()) return button->find<Rect>();
        return nullptr;
    }
    /// Until the layer is gone; between two steps he may do something else.
    void follow(std::function<void()> between = [] {}, std::function<void()> before = [] {}) const {
        Entered here(&application);
        const Rect* last = nullptr;
        int again = 0;
        // idle counts the seconds without a target and starts anew with each one; after 40 the
        // guide counts as stuck.
        for (double idle = 0; layer(); idle += 0.5) {
            if (idle > 40) throw std::runtime_error("the guide shows nothing, and doesn't end");
            auto* target = wanted();
            auto* received = target && isCovered(*target) ? wayOn() : nullptr;    // it came late
            if (received) {
                tap(received->onScreen().middle());
            } else if (target) {
                // The target of the last round is compared while the new one is stored. A change
                // resets the count, so the error means 40 vain taps on one target.
                if (target != std::exchange(last, target)) again = 0;
                if (++again > 40) throw std::runtime_error("nothing comes of a tap on " + target->object().name());
                before();
                // before() may let time pass, so the layer may be gone or may want something else
                // by now.
                if (layer() && target == wanted()) tap(target->onScreen().middle());
                idle = 0;
            } else if (!layer()->ClickBlocker().object().isActive()) {
                auto& guide = layer()->Guide();
                if (guide.IsVisible) before(), tap(guide.find<Rect>()->toScreen());
                else if (auto* next = wayOn()) tap(next->onScreen().middle());
                else tap({1200, 540}), tap({1200, 540});    // a chest opens
            } else if (auto* next = wayOn()) tap(next->onScreen().middle());
            step(0.5);
            between();
        }
    }
};

}
