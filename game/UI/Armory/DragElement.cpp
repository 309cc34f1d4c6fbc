/*
 * Lets a card be held, lifted and carried to another place or another part of the army. A press
 * starts the hold, Update measures it and calls Lift, and from then on pointer moves and scrolling
 * both go through Carry. Carry moves the copy under the finger and at the same time reorders the
 * real card among its siblings, or gives it a new parent. When PutDown raises OnDrop, the card is
 * therefore already where it belongs.
 */
#include "game/UI/Armory/DragElement.h"

#include "engine/widgets/Interface.h"
#include "engine/widgets/Look.h"
#include "game/Core/Audio/AudioController.h"
#include "game/UI/Armory/ArmoryController.h"

namespace tindlewick::armory {

COMPONENT(ArmoryDragParentCore, kit::DragElementParentContainer)
COMPONENT(ArmoryDragParentSupport, kit::DragElementParentContainer)
COMPONENT(ArmoryGridContainer, Component)
COMPONENT(DropZone, Component)
COMPONENT(DragElement, Component)

static double now() { return Application::current().clock().steadySeconds(); }

void DragElement::Created() {
    _scrollRect = findAbove<ScrollView>();
    StopHolding();
    if (auto* card = find<cards::HeroDisplayController>()) {
        OnStartDrag.add(card, [card] { card->OnDragStart(card->heroDisplay()); });
        OnDrop.add(card, [card] { card->OnDragEnd(card->heroDisplay()); });
    }
}

void DragElement::Disabled() {
    StopHolding();
    // Switched off while carried, the card loses its copy and becomes opaque again, but OnDrop is
    // not raised.
    if (!std::exchange(_isDragging, false)) return;
    Destroy(_draggedCopy ? &_draggedCopy->object() : nullptr);
    _canvasGroup->setAlpha(1);
}

// ---- holding
void DragElement::OnPointerDown(PointerEvent& event) {
    _initialPointerPosition = _pointerPosition = event.position;
    _holdStartTime = now();
    _isHolding = true;
}

void DragElement::OnPointerMove(PointerEvent& event) {
    // A finger is never quite still, so small moves don't end the hold. The distance is scaled by
    // the interface's unit because pointer positions are on the screen.
    constexpr float still = 10;
    if (_isHolding && distance(event.position, _initialPointerPosition) > still * Interface::current().unit())
        StopHolding();
}

void DragElement::StopHolding() {
    _isHolding = false;
    if (_loadingCircle) SetActiveSafe(&_loadingCircle->object(), false);
}

void DragElement::Update() {
    if (_isDragging) return Scroll();
    if (!_isHolding) return;
    // Counted from the end of the delay and negative before it, so a short tap never shows the
    // circle. With 0.3 seconds for both, the circle is half full 0.45 seconds after the press, and
    // the card lifts at 0.6.
    const float held = float(now() - _holdStartTime) - _holdDelay;
    if (held < 0) return;
    if (_loadingCircle) {
        SetActiveSafe(&_loadingCircle->object(), true);
        _loadingCircle->setFillAmount(held / _holdDuration);
    }
    if (held >= _holdDuration) Lift();
}

// ---- carrying
void DragElement::Lift() {
    StopHolding();
    _isDragging = true;
    auto& canvas = find<Rect>()->canvas()->object();
    _draggedCopy = &CopyLook(*find<Rect>(), canvas);
    // A canvas of its own with a high order draws the copy above the lists it is carried over.
    _draggedCopy->object().add<Canvas>().setOrder(1000);
    _draggedCopy->find<OpacityGroup>()->setAlpha(0.9f);
    _draggedCopy->transform().setLocalScale(vec3(1.06f));
    _canvasGroup->setAlpha(0.35f);
    Carry(_initialPointerPosition);
    audio::AudioController::PlayEffect(_liftSound);
    OnStartDrag();
}

void DragElement::OnBeginDrag(PointerEvent& event) {
    StopHolding();
    if (_isDragging) Carry(event.position);
    else if (_scrollRect) event.dragged = &_scrollRect->object();
}

void DragElement::OnDrag(PointerEvent& event) {
    if (_isDragging) Carry(event.position);
}

void DragElement::Carry(vec2 position) {
    _pointerPosition = position;
    _draggedCopy->setAt(_draggedCopy->above()->fromScreen(position));
    auto* army = findAbove<ArmoryArmyController>();
    if (!army) return;
    // Comes first because it may give the card another parent, and the steps below work with the
    // parent it has then.
    if (auto* tabs = army->findBelow<ArmoryTabController>(false)) CarryTo(*army, *tabs, position);
    // Outside the list the copy still follows the finger, but the card keeps its last place.
    if (_scrollRect && !_scrollRect->rect().isUnder(position)) return;

    // Another part of the army takes it in, unless it is full.
    for (auto* zone : army->object().findAllBelow<DropZone>(false)) {
        if (!zone->find<Rect>()->isUnder(position)) continue;
        auto* container = zone->findBelow<kit::DragElementParentContainer>();
        // Already in this container: only the order among its siblings is left to settle.
        if (!container || object().parent() == &container->object()) break;
        if (!container->IsAvailable()) return;
        object().setParent(&container->object());
        object().setSiblingIndex(0);
        break;
    }
    // The last one is the free place, which stays there.
    auto siblings = object().parent()->children();
    for (std::size_t i = 0; i < siblings.size(); ++i) {
        auto* place = siblings[i]->find<Rect>();
        if (siblings[i].get() == &object() || !siblings[i]->isActive() || !place->isUnder(position)) continue;
        // With five children the free place has index 4, so a card carried over it gets index 3
        // and stays in front of it.
        return object().setSiblingIndex(std::min(int(i), int(siblings.size()) - 2));
    }
}

// Over a tab it goes to that part of the army, and the list with it.
void DragElement::CarryTo(ArmoryArmyController& army, ArmoryTabController& tabs, vec2 position) {
    const auto tab = tabs.TabAt(position);
    if (!tab || tab == tabs.GetCurrentKey()) return;
    for (auto* container : army.object().findAllBelow<ArmoryGridContainer>()) {
        // The main tab looks for the core container, any other tab for one that isn't core.
        if (container->IsCore() != (tab == ArmoryTab::Main)) continue;
        // A full container stops this before anything has changed, so the tab stays as well.
        if (!container->find<kit::DragElementParentContainer>()->IsAvailable()) return;
        container->findAbove<DropZone>()->object().setActive(true);    // what isn't seen can't be carried on
        object().setParent(&container->object());
        object().setSiblingIndex(0);
        return tabs.ChangeTo(*tab);
    }
}

// Near an edge of its list, or beyond it, the card draws the list along.
void DragElement::Scroll() {
    if (!_scrollRect) return;
    const auto list = _scrollRect->rect().onScreen();
    // Screen positions count downwards, up counts from the bottom. On a screen 1000 high, a finger
    // at 950 gives 0.05 and scrolls down, one at 100 gives 0.9 and scrolls up.
    const float height = float(Interface::current().screen().size.y), up = 1 - _pointerPosition.y / height;
    const float way = up < 0.1f || _pointerPosition.y > list.y + list.height ? -1
                      : up > 0.85f || _pointerPosition.y < list.y            ? 1
                                                                             : 0;
    if (way == 0) return;
    // Scaled by the frame's time, so the speed doesn't depend on the frame rate.
    const float step = way * Application::current().deltaTime() * _scrollSpeed;
    _scrollRect->setVerticalPosition(std::clamp(_scrollRect->verticalPosition() + step, 0.f, 1.f));
    // The list has moved under a resting finger, so another card may lie beneath it now.
    Carry(_pointerPosition);
}

// ---- putting down
void DragElement::OnPointerUp(PointerEvent&) {
    // Released before the lift, this ends the hold and nothing else, which leaves a plain tap.
    StopHolding();
    if (_isDragging) PutDown();
}

void DragElement::PutDown() {
    // Cleared before OnDrop, so its listeners find the drag over and the copy given up.
    _isDragging = false;
    Destroy(&_draggedCopy->object());
    _canvasGroup->setAlpha(1);
    audio::AudioController::PlayEffect(_dropSound);
    OnDrop();
}

}
