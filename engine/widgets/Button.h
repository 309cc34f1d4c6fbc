#pragma once

#include "engine/widgets/Pointer.h"
#include "engine/widgets/Widget.h"

namespace tindlewick {

/// What can be pressed. Its image shows the state by itself: the theme's plates know how they look pressed, chosen
/// and disabled.
class Selectable : public Widget,
                   public PointerEnterHandler,
                   public PointerExitHandler,
                   public PointerDownHandler,
                   public PointerUpHandler {
public:
    bool interactable() const { return _interactable; }
    void setInteractable(bool interactable);
    bool isInteractable() const;    ///< and no group above forbids it
    bool isPressed() const { return _isPressed; }

    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

protected:
    bool _interactable = true;
    FIELDS(_interactable)
    bool _isPressed = false, _isHovered = false;
};

class Button : public Selectable, public PointerClickHandler {
public:
    Event<> onClick;
    void Click();    ///< as the pointer would: nothing when it isn't interactable
    void OnPointerClick(PointerEvent& event) override;

private:
    FIELDS(onClick)
};

class ToggleGroup;

/// On or off. Setting the value that it has does nothing. In a group "off" is told before "on".
class Toggle : public Selectable, public PointerClickHandler {
public:
    bool isOn() const { return _isOn; }
    void setOn(bool on);
    void setOnSilently(bool on);    ///< shows it and tells nobody
    Event<bool> onValueChanged;
    void OnPointerClick(PointerEvent& event) override;

private:
    friend class ToggleGroup;
    bool _isOn = false;
    Ref<ToggleGroup> _group;
    FIELDS(_isOn, onValueChanged, _group)
};

/// At most one toggle of a group is on; unless it may be empty, the last one can't be pressed off.
class ToggleGroup : public Component {
public:
    Toggle* chosen() const;

private:
    friend class Toggle;
    bool _mayBeEmpty = false;
    FIELDS(_mayBeEmpty)
    std::vector<Ref<Toggle>> _toggles;
};

}
