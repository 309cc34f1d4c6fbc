/*
 * Puts a canvas written in the test's own text on the screen and drives it with input. show()
 * makes the tree, and later calls find widgets by their path below the root it made last. Input is
 * added to the application's events and followed by one step of 10 ms, so a test can look at the
 * effect as soon as the call returns.
 */
#pragma once

#include "engine/scene/Library.h"
#include "engine/widgets/Interface.h"

#include <gtest/gtest.h>

namespace tindlewick {

/// A screen of 2400 x 1350 units and pixels, with the theme and fonts of the game.
struct WidgetTest : testing::Test {
    using Kind = InputEvent::Kind;
    Application application;
    SceneObject* root = nullptr;
    int shown = 0;
    std::vector<std::pair<std::string, std::string>> files;

    WidgetTest() { application.get<Screen>().size = {2400, 1350}; }
    // Earlier texts stay in the source: the second call adds Test2.yaml beside Test1.yaml and
    // loads it as Test2.
    SceneObject& show(std::string text) {
        files.push_back({fmt::format("Test{}.yaml", ++shown), "!Canvas\n" + text});
        library().setSource(std::make_shared<TextSource>(files, std::make_shared<FolderSource>(ASSETS_FOLDER)));
        root = Instantiate(library().get(fmt::format("Test{}", shown)));
        application.step(0.01);
        return *root;
    }
    SceneObject& at(std::string_view path) { return *root->at(path); }
    template <class T> T& find(std::string_view path) { return *at(path).find<T>(); }

    void pointer(Kind kind, vec2 position, int id = InputEvent::mouse) {
        application.get<InputEvents>().add({.kind = kind, .pointer = id, .position = position});
        application.step(0.01);
    }
    void click(std::string_view path) {
        // Taken once, before the first step, so a widget that moves under the pointer is still
        // pressed at its old place.
        auto middle = find<Rect>(path).onScreen().middle();
        pointer(Kind::PointerMove, middle);
        pointer(Kind::PointerDown, middle);
        pointer(Kind::PointerUp, middle);
    }
    void key(int key, bool control = false, bool shift = false) {
        application.get<InputEvents>().add({.kind = Kind::KeyDown, .key = key, .shift = shift, .control = control});
        application.step(0.01);
    }
    void type(std::string text) {
        application.get<InputEvents>().add({.kind = Kind::Text, .text = std::move(text)});
        application.step(0.01);
    }
    void run(float seconds) {
        // Rounded, because a product just under a whole number would lose a step; 0.25 s makes 25.
        for (int i = 0; i < int(std::lround(seconds * 100)); ++i) application.step(0.01);
    }
};

}
