#pragma once

#include "engine/base/InputEvents.h"
#include "engine/widgets/Pointer.h"
#include "engine/widgets/Widget.h"

namespace tindlewick {

/// What can be pressed. The plates in it show its state by themselves: the theme knows how they look pressed, chosen
/// and disabled. Small ones are met by a finger that just misses them.
class Selectable : public Widget,
                   public PointerEnterHandler,
                   public PointerExitHandler,
                   public PointerDownHandler,
                   public PointerUpHandler {
public:
    bool interactable() const { return _interactable; }
    void setInteractable(bool interactable) { _interactable = interactable; }
    virtual bool isInteractable() const;    ///< and no opacity group above forbids it
    bool isBusy() const { return _isBusy; }
    void setBusy(bool busy) { _isBusy = busy; }    ///< what waits for an answer isn't shown as disabled
    bool isPressed() const { return _isPressed && isInteractable(); }
    bool isHovered() const { return _isHovered; }
    virtual bool isChosen() const { return false; }

    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    bool takesPointer() const override { return true; }
    float reach() const override;

protected:
    void Disabled() override;
    bool _interactable = true;
    FIELDS(_interactable)

private:
    bool _isBusy = false, _isHeld = false, _isPressed = false, _isHovered = false;
};

class Button : public Selectable, public PointerClickHandler {
public:
    Event<> onClick;
    void Click();    ///< as the pointer would: nothing when it isn't interactable
    void OnPointerClick(PointerEvent& event) override;

private:
    FIELDS(onClick)
    OPERATIONS(Click)
};

}
