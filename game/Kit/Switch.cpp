/*
 * Draws a two-state switch by cross-fading its on and off parts and sliding the handle between two
 * anchors. SetState and Toggle both end in show, which jumps when the duration is zero and
 * otherwise tweens.
 */
#include "game/Kit/Switch.h"

namespace tindlewick::settings {

COMPONENT(Switch, Selectable)

void Switch::Created() {
    // Taken before show first moves the handle, since the on position is worked out from it.
    _off = _handle->anchor();
    SetState(_isOn);
}

void Switch::SetState(bool isOn) {
    _isOn = isOn;
    show(isOn, 0);
}

void Switch::Toggle() {
    _isOn = !_isOn;
    show(_isOn, _animationDuration);
}

void Switch::OnPointerClick(PointerEvent&) {
    if (!isInteractable()) return;
    Toggle();
    onValueChanged(_isOn);
}

void Switch::show(bool on, float duration) {
    auto fade = [&](auto& part, bool visible) {
        if (!part) return;
        killTweens(part.get());
        if (duration > 0) part->tweenAlpha(visible, duration).ease(Ease::OutCubic);
        else part->setAlpha(visible);
    };
    fade(_backgroundOn, on), fade(_handleOn, on), fade(_textOn, on);
    fade(_backgroundOff, !on), fade(_handleOff, !on), fade(_textOff, !on);

    // An off handle from 0.1 to 0.5 across goes to 0.5 to 0.9; its height stays.
    auto to = on ? Anchors{{_off.most.x, _off.least.y}, {1 - _off.least.x, _off.most.y}} : _off;
    killTweens(_handle.get());
    if (duration <= 0) return _handle->setAnchor(to);
    auto corners = [](const Anchors& anchors) { return vec4(anchors.least, anchors.most); };
    tweenTo([this, corners] { return corners(_handle->anchor()); },
            [this](vec4 at) { _handle->setAnchor({{at.x, at.y}, {at.z, at.w}}); }, corners(to), duration)
        .target(_handle.get())
        .ease(Ease::InOutCubic);
}

}
