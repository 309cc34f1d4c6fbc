/*
 * Feeds made-up device events to the action sets in the asset folder and checks what their actions
 * report. A test makes an enabled set, queues events, then steps the application so that the
 * events are worked through. Listeners add a word to one shared string for each signal, so a
 * single comparison checks which signals came, how often and in what order. Other tests read an
 * action's value or touch straight after a step.
 */
#include "engine/input/InputActions.h"

#include <gtest/gtest.h>

namespace tindlewick {

struct InputActionsTest : testing::Test {
    using Kind = InputEvent::Kind;
    Application application;
    std::string told;

    // Installs the asset folder as the library's source, then builds a set over the named asset.
    // The set is handed back enabled, since a disabled one reports nothing.
    Pin<InputActionSet> set(const char* name) {
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        auto set = Create<InputActionSet>(library().asset<InputActionAsset>(std::string("Input/") + name));
        set->Enable();
        return set;
    }
    // Subscribes under the set's own address. The duration is printed with two decimals, so the
    // small error of many added steps does not show in the compared text.
    void hear(InputActionSet& set, const char* path) {
        auto& action = set.FindAction(path);
        action.started.add(&set, [this](InputContext) { told += "started "; });
        action.performed.add(&set,
                             [this](InputContext context) { told += fmt::format("done {:.2f} ", context.duration); });
        action.canceled.add(&set, [this](InputContext) { told += "over "; });
    }
    void give(Kind kind, int pointer = InputEvent::mouse, vec2 position = vec2(0), vec2 delta = vec2(0)) {
        application.get<InputEvents>().add({.kind = kind, .pointer = pointer, .position = position, .delta = delta});
    }
    void key(int key, bool down) {
        application.get<InputEvents>().add({.kind = down ? Kind::KeyDown : Kind::KeyUp, .key = key});
    }
    // Rounds to whole steps of 0.01 s, so 0.05f gives five; cutting off instead could lose a step
    // to float error.
    void run(float seconds) {
        for (int i = 0; i < int(std::lround(seconds * 100)); ++i) application.step(0.01);
    }
    // The extra step at the end lets the release be handled before the caller looks at the result.
    void press(float seconds, int pointer = InputEvent::mouse) {
        give(Kind::PointerDown, pointer);
        run(seconds);
        give(Kind::PointerUp, pointer);
        run(0.01f);
    }
};

// The expected text holds the timing rule of each action. Gameplay/Click counts on release, so its
// duration is the full 0.20 s. Camera/Mouse counts once it has been held for 0.10 s, so a press of
// 0.05 s just starts and ends. UI/Click counts twice, at the press and at the release.
TEST_F(InputActionsTest, InteractionsDecideWhenAPressCounts) {
    struct {
        const char *set, *action;
        float seconds;
        const char* told;
    } cases[] = {
        {"Desktop", "Gameplay/Click", 0.2f, "started done 0.20 over "},
        {"Desktop", "Camera/Mouse", 0.05f, "started over "},
        {"Desktop", "Camera/Mouse", 0.3f, "started done 0.10 over "},
        {"UI", "UI/Click", 0.1f, "started done 0.00 done 0.10 over "},
        {"UI", "UI/ContinuedClick", 0.5f, "started done 0.40 over "},
        {"UI", "UI/DoubleClick", 0.1f, "started over "},
    };
    for (auto& one : cases) {
        told.clear();
        auto actions = set(one.set);
        hear(*actions, one.action);
        press(one.seconds);
        EXPECT_EQ(told, one.told) << one.action;
    }
}

TEST_F(InputActionsTest, TwoQuickTapsAreADoubleClick) {
    auto ui = set("UI");
    hear(*ui, "UI/DoubleClick");
    press(0.05f);
    run(0.1f);
    press(0.05f);
    EXPECT_EQ(told, "started over started done 0.05 over ");
    told.clear();
    // This tap follows the finished double click at once and must not count with it, so a double
    // click uses up both its taps. The tap after it comes 0.6 s later, which is too late.
    press(0.05f);
    run(0.6f);
    press(0.05f);
    EXPECT_EQ(told.find("done"), told.npos);
}

TEST_F(InputActionsTest, ValuesComeFromTheDevicesAsTheyAre) {
    auto desktop = set("Desktop");
    auto& pan = desktop->FindAction("Camera/Pan");
    auto& zoom = desktop->FindAction("Camera/MouseZoom");
    key(26, true);
    key(7, true);
    give(Kind::Wheel, InputEvent::mouse, vec2(0), vec2(0, 5));
    run(0.01f);
    // Two keys on different axes still give a length of 1, where a full unit on each would give
    // about 1.41.
    EXPECT_NEAR(glm::length(pan.value2()), 1, 1e-6f);
    EXPECT_GT(pan.value2().x, 0);
    EXPECT_GT(pan.value2().y, 0);
    // A wheel delta of 5 reads as 1, and the next step, which has no wheel event, brings it back
    // to 0.
    EXPECT_EQ(zoom.value(), 1);
    run(0.01f);
    EXPECT_EQ(zoom.value(), 0);
    key(20, true);
    run(0.01f);
    EXPECT_EQ(desktop->FindAction("Camera/KeyboardZoom").value(), -1);
    pan.Disable();
    // Both keys are still down and no step has run, so the zero comes from switching the action
    // off.
    EXPECT_EQ(pan.value2(), vec2(0));
    EXPECT_THROW(desktop->FindAction("Camera/Jump"), std::out_of_range);
}

TEST_F(InputActionsTest, AnActionSwitchedOffEndsAndHearsNothing) {
    auto desktop = set("Desktop");
    hear(*desktop, "Gameplay/Click");
    give(Kind::PointerDown);
    run(0.1f);
    // Switched off in the middle of a press, the action ends as canceled. The release that follows
    // adds nothing, so the click never counts.
    desktop->Disable();
    give(Kind::PointerUp);
    run(0.1f);
    EXPECT_EQ(told, "started over ");
}

TEST_F(InputActionsTest, FingersKeepTheirPlacesUntilTheyLeave) {
    auto mobile = set("Mobile");
    auto& first = mobile->FindAction("Camera/FirstTouch");
    auto& second = mobile->FindAction("Camera/SecondTouch");
    give(Kind::PointerDown, 4, {10, 10});
    run(0.01f);
    EXPECT_EQ(first.touch().phase, Touch::Phase::Began);
    give(Kind::PointerDown, 7, {50, 10});
    give(Kind::PointerMove, 4, {13, 14});
    run(0.01f);
    EXPECT_EQ(first.touch().phase, Touch::Phase::Moved);
    // The move event carries a zero delta, so this one is worked out from the positions: (13, 14)
    // less (10, 10).
    EXPECT_EQ(first.touch().delta, vec2(3, 4));
    EXPECT_EQ(first.touch().startPosition, vec2(10, 10));
    EXPECT_EQ(second.touch().fingerId, 7);
    run(0.01f);
    EXPECT_EQ(first.touch().phase, Touch::Phase::Stationary);
    give(Kind::PointerUp, 4, {13, 14});
    run(0.01f);
    EXPECT_FALSE(first.touch().isInProgress());
    // A lifted finger keeps its place for the step in which it leaves. One step later it is
    // dropped and finger 7 moves up to be the first touch.
    EXPECT_EQ(inputDevices().touches().size(), 2u);
    run(0.01f);
    EXPECT_EQ(first.touch().fingerId, 7);
}

TEST_F(InputActionsTest, OfASchemeOnlyItsOwnBindingsCount) {
    auto ui = set("UI");
    EXPECT_EQ(ui->scheme("Keyboard&Mouse").devices.size(), 2u);
    EXPECT_THROW(ui->scheme("Piano"), std::out_of_range);
    hear(*ui, "UI/Click");
    ui->setBindingMask("Touch");
    // The mouse binding is outside the masked scheme, so this press leaves no word, while the same
    // press by finger 3 is heard in full.
    press(0.1f);
    EXPECT_EQ(told, "");
    press(0.1f, 3);
    EXPECT_EQ(std::exchange(told, ""), "started done 0.00 done 0.10 over ");
    ui->setBindingMask("");
    press(0.1f);
    EXPECT_NE(told, "");
}

TEST_F(InputActionsTest, AListenerHearsAWholeMap) {
    struct Listener : Object, InputListener {
        std::string told;
        void OnAction(const InputAction& action, Phase phase, InputContext) override {
            told += fmt::format("{} {}, ", action.name(), int(phase));
        }
    };
    auto desktop = set("Desktop");
    auto first = Create<Listener>(), second = Create<Listener>();
    desktop->AddCallbacks("Gameplay", first.get());
    // Adding a listener again must not make it hear twice, and a null is passed over. The text
    // below would otherwise hold each phase two times.
    desktop->AddCallbacks("Gameplay", first.get());
    desktop->AddCallbacks("Gameplay", nullptr);
    press(0.05f);
    EXPECT_EQ(std::exchange(first->told, ""), "Gameplay/Click 0, Gameplay/Click 1, Gameplay/Click 2, ");
    // Unlike adding, setting replaces: the first listener falls silent, and a null later leaves
    // the map without a listener.
    desktop->SetCallbacks("Gameplay", second.get());
    press(0.05f);
    EXPECT_EQ(first->told, "");
    EXPECT_NE(std::exchange(second->told, ""), "");
    desktop->SetCallbacks("Gameplay", nullptr);
    press(0.05f);
    EXPECT_EQ(second->told, "");
}

}
