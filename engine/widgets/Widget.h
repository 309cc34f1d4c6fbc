#pragma once

#include "engine/motion/Tween.h"
#include "engine/widgets/Rect.h"

namespace tindlewick {

class Painter;

/// What a component needs to show something: it draws into its rectangle, and may say how much room it needs.
class Drawn {
public:
    virtual ~Drawn() = default;
    virtual void draw(Painter& /*painter*/, const Area& /*box*/) {}
    virtual void drawAbove(Painter& /*painter*/, const Area& /*box*/) {}    ///< when all that is in it is drawn
    virtual float neededWidth() { return 0; }
    virtual float neededHeight(float /*width*/) { return 0; }
    virtual bool takesPointer() const { return false; }    ///< or it lets it through to what lies below
    virtual float reach() const { return 0; }              ///< how far beside it a finger still meets it
    virtual bool hidesOutside() const { return false; }    ///< what is in it shows only within its rectangle
};

/// The base of most components of an interface. A Rect stands beside each.
class Widget : public Component, public Drawn {
public:
    static constexpr std::string_view companion = "Rect";
    Rect& rect() const { return *find<Rect>(); }
};

/// Opacity and touch of a whole branch. All three are inherited.
class OpacityGroup final : public Component {
public:
    static constexpr std::string_view companion = "Rect";
    float alpha() const { return _alpha; }
    void setAlpha(float alpha) { _alpha = alpha; }
    bool interactable() const { return _interactable; }
    void setInteractable(bool interactable) { _interactable = interactable; }
    bool takesPointer() const { return _takesPointer; }
    void setTakesPointer(bool takes) { _takesPointer = takes; }    ///< off: the pointer leaves whatever it was on
    bool ignoresParents() const { return _ignoresParents; }
    bool grey() const { return _grey; }
    void setGrey(bool grey) { _grey = grey; }
    Tween tweenAlpha(float to, float seconds);

private:
    float _alpha = 1;
    bool _interactable = true, _takesPointer = true, _ignoresParents = false, _grey = false;
    FIELDS(_alpha, _interactable, _takesPointer, _ignoresParents, _grey)
};

}
