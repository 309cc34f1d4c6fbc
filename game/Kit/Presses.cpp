/*
 * Tells taps from long holds, bumps an object's scale on request, and switches a button together
 * with its label colours. For a press, pointer down resets the state, LateUpdate carries it
 * through a delay into a tracked hold, and pointer up raises the tap unless the hold has already
 * fired.
 */
#include "game/Kit/Presses.h"

namespace tindlewick::kit {

COMPONENT(LongClickHandler, Widget)
COMPONENT(Clickable, Component)
COMPONENT(ButtonController, Component)
COMPONENT(TextColorOnHover, Widget)

void LongClickHandler::OnPointerDown(PointerEvent&) {
    _invokedLongClick = false;
    _pointerDownTimer = 0;
    _isPointerDown = true;
    _currentClickState = ClickState::DelayPeriod;
}

void LongClickHandler::OnPointerUp(PointerEvent&) {
    _isPointerDown = false;
    if (!_invokedLongClick) onClicked();
    _currentClickState = ClickState::None;
}

void LongClickHandler::LateUpdate() {
    if (!_isPointerDown) return;
    _pointerDownTimer += Application::current().deltaTime();
    if (_currentClickState == ClickState::LongClickTracking) {
        onLongClickUpdate(std::clamp(_pointerDownTimer / _longClickThreshold, 0.f, 1.f));
        if (_pointerDownTimer >= _longClickThreshold && !std::exchange(_invokedLongClick, true)) onLongClicked();
    } else if (_pointerDownTimer >= _longClickDelay) {
        // The timer starts again here, so the threshold counts from the end of the delay: with 0.2
        // and 0.5 the long click comes about 0.7 after the press, and a release before that is
        // still a tap.
        _currentClickState = ClickState::LongClickTracking;
        _pointerDownTimer = 0;
    }
}

void Clickable::Created() {
    _target = _objectToAnimate ? &_objectToAnimate->object() : &object();
    // Read once at creation, so that a click during a running bump does not make the object grow
    // further.
    _originScale = _target->transform().localScale().x;
}

void Clickable::AnimateClick() {
    if (!_target) return;
    _target->transform().setLocalScale(vec3(_originScale * (_inverted ? 0.9f : 1.1f)));
    PlanAction(
        this,
        [this] {
            if (_target) _target->transform().setLocalScale(vec3(_originScale));
        },
        50);
}

void ButtonController::SetEnabled(bool value) {
    _button->setInteractable(value);
    for (auto& text : _textComponents) text->setColor(value ? _enabledFontColor : _disabledFontColor);
}

}
