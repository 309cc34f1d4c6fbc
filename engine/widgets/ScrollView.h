#pragma once

#include "engine/widgets/Pointer.h"
#include "engine/widgets/Widget.h"

namespace tindlewick {

ENUM(ScrollDirection, std::int32_t, Vertical = 0, Horizontal, Both)
ENUM(MovementType, std::int32_t, Unrestricted = 0, Elastic, Clamped)    // what happens at the ends

/// How it feels under a finger or a wheel.
struct ScrollPhysics {
    MovementType movementType = MovementType::Elastic;
    float elasticity = 0.1f;            ///< seconds for the way back to an end
    bool inertia = true;                ///< runs on when let go
    float decelerationRate = 0.135f;    ///< what is left of its speed after a second
    float scrollSensitivity = 0.1f;     ///< of the wheel
    FIELDS(movementType, elasticity, inertia, decelerationRate, scrollSensitivity)
};

/// Shows a part of its Content, which is larger. Follows the finger, runs on when let go, springs back at the ends.
/// Whoever takes the drags of its cards can pass them on.
class ScrollView : public Widget,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler,
                   public PointerDownHandler {
public:
    /// How far it is scrolled: 0 to 1, from the left and from the bottom.
    vec2 normalizedPosition() const;
    void setNormalizedPosition(vec2 position);
    float verticalPosition() const { return normalizedPosition().y; }
    void setVerticalPosition(float position) { setNormalizedPosition({normalizedPosition().x, position}); }
    float horizontalPosition() const { return normalizedPosition().x; }
    void setHorizontalPosition(float position) { setNormalizedPosition({position, normalizedPosition().y}); }
    vec2 offset() const { return _offset; }    ///< what lies beyond the left and the upper edge, in units
    void setOffset(vec2 offset);
    void show(const Rect& entry);            ///< scrolls just as far as needed
    void showInMiddle(const Rect& entry);    ///< with what is around it
    void stop() { _speed = {0, 0}; }
    Rect& content() const { return *_content; }
    const ScrollPhysics& physics() const { return _physics; }
    void setPhysics(const ScrollPhysics& physics) { _physics = physics; }
    Event<vec2> onValueChanged;

    void OnPointerDown(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;
    bool takesPointer() const override { return true; }
    bool hidesOutside() const override { return true; }
    /// What of the screen its content may be seen on: where it doesn't scroll, glows and edges reach a little beyond.
    Area shownPart(const Area& box) const;

private:
    void LateUpdate() override;
    vec2 most() const;    // the greatest offset
    void apply(vec2 offset);

    Ref<Rect> _content;
    ScrollDirection _direction = ScrollDirection::Vertical;
    ScrollPhysics _physics;
    FIELDS(_content, _direction, _physics, onValueChanged)
    vec2 _offset{0}, _speed{0}, _moved{0};
    bool _isDragged = false;
};

}
