#pragma once

#include "engine/base/InputEvents.h"
#include "engine/widgets/Pointer.h"

namespace tindlewick {

class Interface;

/// Turns what the window tells into the events of widgets: enter and exit, down, begin drag, drag, then of one release
/// up, click, drop and end drag. What took the press keeps it, wherever it moves and even when it is hidden.
class Pointers {
public:
    Pointers(Application& application, Interface& interface) : _application(application), _interface(interface) {}
    void run();
    bool isOverWidget(int pointer);
    bool isPressOnWidget(int id) { return pointer(id).isDown && pointer(id).isPressTaken; }

private:
    struct Pointer {
        int id = 0;
        bool isDown = false, isPressTaken = false, isDragging = false, mayClick = false;
        vec2 position{-1}, pressPosition{0};
        std::vector<Ref<SceneObject>> hovered;    // the topmost first
        Ref<SceneObject> under, pressed, clicked, dragged;
    };
    Pointer& pointer(int id);
    PointerEvent event(const Pointer& pointer, vec2 delta = vec2(0)) const;
    void hover(Pointer& pointer, SceneObject* over);
    void press(Pointer& pointer);
    void move(Pointer& pointer, vec2 delta);
    void release(Pointer& pointer, bool isCancelled);
    SceneObject* under(const Pointer& pointer) const;

    Application& _application;
    Interface& _interface;
    std::vector<std::unique_ptr<Pointer>> _pointers;
};

}
