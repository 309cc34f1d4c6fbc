#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"

namespace tindlewick::settings {

/// A flame that slides from out to lit. Only a press raises its event, never the code.
class Switch : public Selectable, public PointerClickHandler {
public:
    bool isOn() const { return _isOn; }
    void SetState(bool isOn);    ///< at once
    void Toggle();
    void SetOn(float duration) { show(true, duration); }
    void SetOff(float duration) { show(false, duration); }
    Event<bool> onValueChanged;

    void OnPointerClick(PointerEvent& event) override;

private:
    void Created() override;
    void show(bool on, float duration);

    Ref<Image> _backgroundOn, _backgroundOff;
    Maybe<Text> _textOn, _textOff;
    Ref<Rect> _handle;
    Ref<Image> _handleOn, _handleOff;
    float _animationDuration = 0.15f;
    bool _isOn = false;
    FIELDS(_backgroundOn, _backgroundOff, _textOn, _textOff, _handle, _handleOn, _handleOff, _animationDuration, _isOn,
           onValueChanged)

    Anchors _off;    // of the handle
};

}
