/*
 * Declares two controls that hold numbers within a range, one with a single value and one with a
 * pair. Pointer handlers and setRange end in the same setter as calls from code, which keeps to
 * steps and range and raises the event. Drawing then carries the stored values to the knobs and
 * the filling.
 */
#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Image.h"

namespace tindlewick {

/// A value between two others, set by dragging. Its event comes only when the value really changes, from code too.
class Slider : public Selectable, public DragHandler {
public:
    float value() const { return _value; }
    void setValue(float value);
    // Keeps to steps and range as setValue does; the knob follows at the next draw.
    void setValueSilently(float value) { _value = nearest(value); }
    // An empty range gives 0 instead of a division by zero.
    float normalizedValue() const { return _most == _least ? 0 : (_value - _least) / (_most - _least); }
    void setNormalizedValue(float share) { setValue(_least + share * (_most - _least)); }
    float least() const { return _least; }
    float most() const { return _most; }
    void setRange(float least, float most);
    bool isChosen() const override { return _value > _least; }
    Event<float> onValueChanged;

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void draw(Painter& painter, const Area& box) override;

private:
    float nearest(float value) const;
    void follow(const PointerEvent& event);

    // Either may be missing, so the code asks before it uses them.
    Maybe<Image> _filling;
    Maybe<Rect> _knob;
    float _least = 0, _most = 1, _value = 0, _step = 0;    // step 0: any value
    FIELDS(_filling, _knob, _least, _most, _value, _step, onValueChanged)
};

/// Two knobs on one track: they may meet, never pass.
class RangeSlider : public Selectable, public DragHandler {
public:
    float low() const { return _low; }
    float high() const { return _high; }
    void setValues(float low, float high);
    void setRange(float least, float most);
    bool isChosen() const override { return true; }
    Event<float, float> onValueChanged;

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void draw(Painter& painter, const Area& box) override;

private:
    float valueAt(const PointerEvent& event) const;

    // Used without asking: all three must be there before it is drawn.
    Ref<Rect> _filling, _lowKnob, _highKnob;
    float _least = 0, _most = 1, _low = 0, _high = 1, _step = 0;
    FIELDS(_filling, _lowKnob, _highKnob, _least, _most, _low, _high, _step, onValueChanged)
    bool _dragsHigh = false;
};

}
