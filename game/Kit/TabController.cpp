/*
 * Colours a tab's text and fades its glow as its toggle changes; a click only sets the toggle, and
 * the look follows from its event.
 */
#include "game/Kit/TabController.h"

namespace tindlewick::kit {

COMPONENT(TabButton, Component)

Task<> TabButton::Start() {
    // Set at once, so that a tab that starts off doesn't fade.
    if (_glow && !_toggle->isOn()) _glow->setAlpha(0);
    _text->setColor(_toggle->isDisabled() ? _disabledColor : _toggle->isOn() ? _focusTextColor : _defaultTextColor);
    _toggle->onValueChanged.add(this, &TabButton::HandleValueChanged);
    return {};
}

void TabButton::HandleValueChanged(bool on) {
    _text->setColor(on ? _focusTextColor : _defaultTextColor);
    if (!_glow) return;
    killTweens(_glow.get());
    _glow->tweenAlpha(on, _selectedAnimation.duration).ease(_selectedAnimation.easing);
}

void TabButton::OnClick() { _toggle->setIsOn(true); }

}
