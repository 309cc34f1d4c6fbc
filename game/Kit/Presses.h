#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Text.h"

namespace tindlewick::kit {

/// Tells a tap from a press that is held, and how far the holding has come.
class LongClickHandler : public Widget, public PointerDownHandler, public PointerUpHandler {
public:
    Event<> onClicked, onLongClicked;
    Event<float> onLongClickUpdate;    ///< 0 to 1
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    bool takesPointer() const override { return true; }

private:
    enum class ClickState { None, DelayPeriod, LongClickTracking };
    void LateUpdate() override;
    float _longClickDelay = 0.2f, _longClickThreshold = 0.5f;
    FIELDS(_longClickDelay, _longClickThreshold, onClicked, onLongClicked, onLongClickUpdate)
    ClickState _currentClickState = ClickState::None;
    float _pointerDownTimer = 0;
    bool _isPointerDown = false, _invokedLongClick = false;
};

/// The short bump of something that receives a thing: a coin that flew, a reward.
class Clickable : public Component {
public:
    void AnimateClick();

private:
    void Created() override;
    Maybe<Rect> _objectToAnimate;
    bool _inverted = false;
    FIELDS(_objectToAnimate, _inverted)
    Ref<SceneObject> _target;
    float _originScale = 1;
};

/// A button and its labels, switched together.
class ButtonController : public Component {
public:
    bool isEnabled() const { return _button->interactable(); }
    void SetEnabled(bool value);

private:
    Ref<Selectable> _button;
    std::vector<Ref<Text>> _textComponents;
    Color _disabledFontColor, _enabledFontColor;
    FIELDS(_button, _textComponents, _disabledFontColor, _enabledFontColor)
};

/// Tints a label while the pointer is over it.
class TextColorOnHover : public Widget, public PointerEnterHandler, public PointerExitHandler {
public:
    void OnPointerEnter(PointerEvent&) override { fadeTo(_hover); }
    void OnPointerExit(PointerEvent&) override { fadeTo(_default); }
    bool takesPointer() const override { return true; }

private:
    void Created() override { _default = find<Text>()->color(); }
    void fadeTo(Color color) { find<Text>()->tweenColor(color, _changeDuration).ease(_changeEase); }
    Color _hover;
    float _changeDuration = 0.2f;
    Ease _changeEase = Ease::Linear;
    FIELDS(_hover, _changeDuration, _changeEase)
    Color _default;
};

}
