/*
 * Keeps a state for each pointer and turns input events into calls on the components of widgets.
 * run() takes the events in order, updates the position and passes on to press(), move() or
 * release(), with hover() keeping track of what lies under the pointer. press() settles who gets
 * the later drag and click, move() decides when a drag begins, and release() ends both. Objects
 * are held as references that may become empty, because a handler can remove widgets at any step.
 */
#include "engine/widgets/Pointers.h"

#include "engine/widgets/InputField.h"
#include "engine/widgets/Interface.h"

namespace tindlewick {
namespace {

// Tells every component of an object that takes part in an event.
template <class Handler>
bool tell(const Ref<SceneObject>& object, void (Handler::*method)(PointerEvent&), PointerEvent& event) {
    // The components are copied first, as a handler may add or remove some. Enabled is asked right
    // before each call, so one that an earlier handler switched off is left out.
    if (!object) return false;
    std::vector<Ref<Component>> components;
    for (auto& component : object->components()) components.push_back(component.get());
    bool isTold = false;
    for (auto& component : components) {
        auto* handler = component ? dynamic_cast<Handler*>(component.get()) : nullptr;
        if (!handler || !component->isEnabled()) continue;
        isTold = true;
        guarded([&] { (handler->*method)(event); });
    }
    return isTold;
}

// The nearest object, from the given one upwards, with an enabled component of that kind; null if
// there is none.
template <class Handler> SceneObject* takerOf(SceneObject* object) {
    for (; object; object = object->parent())
        for (auto& component : object->components())
            if (component->isEnabled() && dynamic_cast<Handler*>(component.get())) return object;
    return nullptr;
}

}

// Makes the state at first use. Each lies in its own allocation, so references stay good when a
// handler brings in another id.
Pointers::Pointer& Pointers::pointer(int id) {
    for (auto& pointer : _pointers)
        if (pointer->id == id) return *pointer;
    _pointers.push_back(std::make_unique<Pointer>());
    _pointers.back()->id = id;
    return *_pointers.back();
}

PointerEvent Pointers::event(const Pointer& pointer, vec2 delta) const {
    return {pointer.id,    pointer.position, delta,           pointer.pressPosition,
            pointer.under, pointer.pressed,  pointer.dragged, 0};
}

SceneObject* Pointers::under(const Pointer& pointer) const {
    auto* rect = _interface.hit(pointer.position);
    return rect ? &rect->object() : nullptr;
}

// Looks at the input itself, so the answer is right even before run() has handled these events.
// The comparison of kinds relies on their order in InputEvent::Kind.
bool Pointers::isOverWidget(int id) {
    auto& pointer = this->pointer(id);
    if (isPressOnWidget(id)) return true;
    auto place = pointer.position;
    if (auto* input = _application.find<InputEvents>())
        for (auto& each : input->all())
            if (each.pointer == id && each.kind <= InputEvent::Kind::PointerUp) place = each.position;
    return _interface.hit(place);
}

// From the old widget up to what both have in common "exit", from the new one up "enter".
void Pointers::hover(Pointer& pointer, SceneObject* over) {
    // When the widget has gone, `under` is empty and equals a null `over`, but its parents may
    // still wait for their exit; hence the look at `hovered`.
    if (pointer.under == over && (over || pointer.hovered.empty())) return;
    pointer.under = over;
    std::vector<Ref<SceneObject>> now;
    for (auto* at = over; at; at = at->parent()) now.push_back(at);
    // The new state is stored before anyone is told. Exits therefore already carry the new widget
    // in `hovered`.
    auto before = std::exchange(pointer.hovered, now);
    auto told = event(pointer);
    for (auto& object : before)
        if (object && std::ranges::find(now, object) == now.end())
            tell(object, &PointerExitHandler::OnPointerExit, told);
    for (auto& object : now)
        if (std::ranges::find(before, object) == before.end()) tell(object, &PointerEnterHandler::OnPointerEnter, told);
}

void Pointers::press(Pointer& pointer) {
    auto* over = under(pointer);
    hover(pointer, over);
    pointer.isDown = true;
    // Remembered as a plain flag, so that the press still counts as the widget's after that widget
    // has gone.
    pointer.isPressTaken = over;
    pointer.isDragging = false;
    pointer.mayClick = true;
    pointer.pressPosition = pointer.position;
    // The three may be different objects: a label's button takes the click while the list around
    // it takes the drag.
    pointer.clicked = takerOf<PointerClickHandler>(over);
    pointer.dragged = takerOf<DragHandler>(over);
    pointer.pressed = takerOf<PointerDownHandler>(over);
    if (auto typing = _interface.focus(); typing && !(over && over->isBelow(typing->object())))
        _interface.setFocus(nullptr);    // a press elsewhere ends typing
    auto told = event(pointer);
    tell(pointer.pressed, &PointerDownHandler::OnPointerDown, told);
    // Without a taker for the press, the one for the click counts as pressed. It comes after the
    // call, so it gets no down, but may get an up.
    if (!pointer.pressed) pointer.pressed = pointer.clicked;
}

void Pointers::move(Pointer& pointer, vec2 delta) {
    auto told = event(pointer, delta);
    if (pointer.isDown && pointer.dragged && !pointer.isDragging) {
        constexpr float threshold = 12;    // units: a finger is never quite still
        // Measured from where the press began, not from the last event, so slow movement adds up
        // too. With 2 pixels to a unit it takes 24 pixels.
        if (glm::length(pointer.position - pointer.pressPosition) >= threshold * _interface.unit()) {
            pointer.isDragging = true;
            // The pressed widget gets its up but no click. `told` is made anew so that later
            // handlers see no pressed widget.
            auto takePressBack = [&] {
                tell(pointer.pressed, &PointerUpHandler::OnPointerUp, told);
                pointer.mayClick = false;
                pointer.pressed = nullptr;
                told = event(pointer, delta);
            };
            // Dragging something else than what was pressed takes the press back: a card in a list that scrolls.
            if (pointer.pressed != pointer.dragged) takePressBack();
            // The handler can write into `told`: another `dragged` hands the drag on, an empty
            // `pressed` gives the press up. If neither happens and the same object was pressed, a
            // click remains possible after the drag.
            tell(pointer.dragged, &BeginDragHandler::OnBeginDrag, told);
            if (told.dragged && told.dragged != pointer.dragged) {    // it was passed on
                // Has to come before takePressBack(), which fills `told` from the pointer again.
                pointer.dragged = told.dragged;
                takePressBack();
                tell(pointer.dragged, &BeginDragHandler::OnBeginDrag, told);
            } else if (!told.pressed) takePressBack();
        }
    }
    // The event that begins a drag also brings the first OnDrag. While dragging, nobody gets
    // OnPointerMove.
    if (pointer.isDragging) tell(pointer.dragged, &DragHandler::OnDrag, told);
    else
        tell(Ref<SceneObject>(takerOf<PointerMoveHandler>(pointer.under.get())), &PointerMoveHandler::OnPointerMove,
             told);
}

void Pointers::release(Pointer& pointer, bool isCancelled) {
    if (!pointer.isDown) return;
    // A cancelled press has nothing under it: up and end drag are still told, click and drop are
    // not.
    auto* over = isCancelled ? nullptr : under(pointer);
    auto told = event(pointer);
    told.hovered = over;
    tell(pointer.pressed, &PointerUpHandler::OnPointerUp, told);
    // It is the taker of the click that must be the same, not the topmost widget: pressing a
    // button's label and releasing on its picture still clicks.
    if (pointer.mayClick && pointer.clicked && over && takerOf<PointerClickHandler>(over) == pointer.clicked.get()) {
        _interface.OnClick(pointer.clicked);
        tell(pointer.clicked, &PointerClickHandler::OnPointerClick, told);
    }
    if (pointer.isDragging) {
        if (!isCancelled) tell(Ref<SceneObject>(takerOf<DropHandler>(told.hovered.get())), &DropHandler::OnDrop, told);
        tell(pointer.dragged, &EndDragHandler::OnEndDrag, told);
    }
    // Cleared after the handlers, so during them isPressOnWidget() still answers for this press.
    pointer.isDown = pointer.isDragging = false;
    pointer.pressed = pointer.clicked = pointer.dragged = nullptr;
    if (pointer.id >= 0) hover(pointer, nullptr);    // a finger that was lifted is nowhere
}

void Pointers::run() {
    auto* input = _application.find<InputEvents>();
    if (!input) return;
    using Kind = InputEvent::Kind;
    for (auto& each : input->all()) {
        auto& pointer = this->pointer(each.pointer);
        switch (each.kind) {
        case Kind::PointerDown:
            pointer.position = each.position;
            press(pointer);
            break;
        case Kind::PointerMove: {
            auto from = std::exchange(pointer.position, each.position);
            // Hover comes first, so that a widget gets its enter before its first move.
            hover(pointer, under(pointer));
            move(pointer, each.position - from);
            break;
        }
        case Kind::PointerUp:
        case Kind::PointerCancel:
            if (each.kind == Kind::PointerUp) pointer.position = each.position;
            release(pointer, each.kind == Kind::PointerCancel);
            break;
        case Kind::Wheel: {
            pointer.position = each.position;
            auto told = event(pointer, each.delta);
            told.wheel = each.delta.y;
            // Looks up what lies there now, since the wheel event doesn't update `under` itself.
            tell(Ref<SceneObject>(takerOf<ScrollHandler>(under(pointer))), &ScrollHandler::OnScroll, told);
            break;
        }
        default: break;
        }
    }
    // Widgets move under a pointer that rests, appear above it, or stop taking it.
    for (std::size_t i = 0; i < _pointers.size(); ++i) {
        auto& pointer = *_pointers[i];
        // A position below zero is the initial one, of a pointer that hasn't been anywhere yet.
        if (pointer.position.x >= 0 && (pointer.id == InputEvent::mouse || pointer.isDown))
            hover(pointer, under(pointer));
    }
}

}
