/*
 * Turns a place on the track into a value, and values back into places for knobs and filling. A
 * press or drag goes through shareAt to a share from 0 to 1, then through stepped to a value that
 * fits steps and range. Drawing goes the other way from the stored values, so both must reckon
 * with the same knob width, or the knob would not lie under the pointer.
 */
#include "engine/widgets/Slider.h"

namespace tindlewick {

COMPONENT(Slider, Selectable)
COMPONENT(RangeSlider, Selectable)

static float stepped(float value, float least, float most, float step) {
    // Steps count from the least value. The clamp comes last because rounding may pass the end:
    // from 0 to 8 by 3, 7 becomes 6, while 8 rounds to 9 and is held at 8.
    if (step > 0) value = least + std::round((value - least) / step) * step;
    return std::clamp(value, std::min(least, most), std::max(least, most));
}

// The middle of a knob goes from half its width to half its width before the end.
static float shareAt(const Rect& track, float knob, vec2 pixel) {
    auto box = track.box();
    // On a track of 200 with a knob of 20, 10 gives 0 and 100 gives 0.5.
    return std::clamp((track.fromScreen(pixel).x - box.x - knob / 2) / std::max(1.f, box.width - knob), 0.f, 1.f);
}

float Slider::nearest(float value) const { return stepped(value, _least, _most, _step); }

void Slider::setValue(float value) {
    value = nearest(value);
    if (std::exchange(_value, value) != value) onValueChanged(value);
}

void Slider::setRange(float least, float most) {
    _least = least, _most = most;
    setValue(_value);
}

void Slider::follow(const PointerEvent& event) {
    if (!isInteractable()) return;
    setNormalizedValue(shareAt(rect(), _knob ? _knob->width() : 0, event.position));
}

void Slider::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    follow(event);
}
void Slider::OnDrag(PointerEvent& event) { follow(event); }

void Slider::draw(Painter&, const Area& box) {
    float share = normalizedValue(), knob = _knob ? _knob->width() : 0;
    if (_knob) _knob->setAtX((box.width - knob) * share);
    if (_filling) _filling->setFillAmount(share);
}

void RangeSlider::setValues(float low, float high) {
    low = stepped(low, _least, _most, _step);
    high = std::max(low, stepped(high, _least, _most, _step));
    if (low == _low && high == _high) return;
    _low = low, _high = high;
    onValueChanged(low, high);
}

void RangeSlider::setRange(float least, float most) {
    _least = least, _most = most;
    setValues(_low, _high);
}

float RangeSlider::valueAt(const PointerEvent& event) const {
    return _least + shareAt(rect(), _lowKnob->width(), event.position) * (_most - _least);
}

void RangeSlider::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    float value = valueAt(event);
    // Where both knobs meet, the way of the pointer decides: it must be free to go.
    _dragsHigh = _low == _high ? value >= _high : std::abs(value - _high) < std::abs(value - _low);
    OnDrag(event);
}

void RangeSlider::OnDrag(PointerEvent& event) {
    if (!isInteractable()) return;
    float value = valueAt(event);
    // Without this limit setValues would push the high knob along.
    if (_dragsHigh) setValues(_low, std::max(value, _low));
    else setValues(std::min(value, _high), _high);
}

void RangeSlider::draw(Painter&, const Area& box) {
    float knob = _lowKnob->width(), way = box.width - knob, range = std::max(1e-9f, _most - _least);
    float low = (_low - _least) / range, high = (_high - _least) / range;
    _lowKnob->setAtX(way * low);
    _highKnob->setAtX(way * high);
    // With a width of 220, a knob of 20 and shares of 0.25 and 0.75, both side margins are 62: 2
    // units inside the middles of the knobs.
    _filling->setMargin({2 + way * low + knob / 2, 2, 2 + way * (1 - high) + knob / 2, 2});
}

}
