#pragma once

#include "engine/widgets/Button.h"

namespace tindlewick {

/// A value between two others, set by dragging. Its event comes only when the value really changes, from code too.
class Slider : public Selectable, public DragHandler {
public:
    float value() const { return _value; }
    void setValue(float value);
    void setValueSilently(float value);
    float normalizedValue() const { return _most == _least ? 0 : (_value - _least) / (_most - _least); }
    void setRange(float least, float most);
    Event<float> onValueChanged;
    Tween tweenValue(float to, float seconds);

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

private:
    Ref<Rect> _filling, _knob;
    float _least = 0, _most = 1, _value = 0, _step = 0;
    FIELDS(_filling, _knob, _least, _most, _value, _step, onValueChanged)
};

/// Two knobs on one track: they may meet, never pass.
class RangeSlider : public Selectable, public DragHandler {
public:
    float low() const { return _low; }
    float high() const { return _high; }
    void setValues(float low, float high);
    void setRange(float least, float most);
    Event<float, float> onValueChanged;

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

private:
    Ref<Rect> _filling, _lowKnob, _highKnob;
    float _least = 0, _most = 1, _low = 0, _high = 1, _step = 0;
    FIELDS(_filling, _lowKnob, _highKnob, _least, _most, _low, _high, _step, onValueChanged)
    bool _dragsHigh = false;
};

}
