#pragma once

#include "engine/widgets/Rect.h"

namespace tindlewick {

/// One pointer at one moment. The first component from the widget under it upwards that wants an event gets it.
struct PointerEvent {
    int pointer = 0;               ///< the mouse, a finger or a further button, as InputEvent numbers them
    vec2 position{0}, delta{0};    ///< in pixels of the window, y down
    vec2 pressPosition{0};
    Ref<SceneObject> hovered;    ///< the topmost widget under it
    Ref<SceneObject> pressed;    ///< what took the press, while it lasts
    Ref<SceneObject> dragged;    ///< what is being dragged; OnBeginDrag may pass it on, as a card does to its list
    float wheel = 0;
};

// A component takes part in an event by having its interface among its bases. Of one release: up, click, drop, end
// drag.
struct PointerEnterHandler {
    virtual void OnPointerEnter(PointerEvent& event) = 0;
};
struct PointerExitHandler {
    virtual void OnPointerExit(PointerEvent& event) = 0;
};
struct PointerDownHandler {
    virtual void OnPointerDown(PointerEvent& event) = 0;
};
struct PointerUpHandler {
    virtual void OnPointerUp(PointerEvent& event) = 0;
};
struct PointerMoveHandler {
    virtual void OnPointerMove(PointerEvent& event) = 0;
};
struct PointerClickHandler {
    virtual void OnPointerClick(PointerEvent& event) = 0;
};
struct BeginDragHandler {
    virtual void OnBeginDrag(PointerEvent& event) = 0;
};
struct DragHandler {
    virtual void OnDrag(PointerEvent& event) = 0;
};
struct EndDragHandler {
    virtual void OnEndDrag(PointerEvent& event) = 0;
};
struct DropHandler {
    virtual void OnDrop(PointerEvent& event) = 0;
};
struct ScrollHandler {
    virtual void OnScroll(PointerEvent& event) = 0;
};

}
