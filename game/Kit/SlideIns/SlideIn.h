#pragma once

#include "engine/motion/Tween.h"
#include "engine/widgets/Canvas.h"

namespace tindlewick::slideins {

ENUM(SlideInDirection, std::int32_t, None = 0, FromTop, FromLeft, FromBottom, FromRight)

/// A panel that comes in from an edge of the screen over a dimmed one, and goes back there. It rests where its template
/// puts it: just outside.
class SlideIn : public Component {
public:
    Promise<> Show();
    Promise<> Hide(bool instant, bool destroy);
    void Close();
    void Cancel();
    void ComeAtOnce() { _animationDuration = 0; }    ///< it takes another one's place
    float duration() const { return _animationDuration; }
    Ease easing() const { return _animationEase; }
    Event<> onOpen, onClosed, onCanceled;

private:
    void Created() override;
    Rect& moved() const { return _sliderContainer ? *_sliderContainer : *find<Rect>(); }
    Promise<> moveTo(float to, float seconds);
    void showLayer(bool visible);
    int axis() const;
    float shown() const;

    Maybe<Canvas> _drawingLayer;
    SlideInDirection _slideInDirection = SlideInDirection::FromRight;
    float _animationDuration = 0.5f, _slideOffset = 0;
    Ease _animationEase = Ease::OutQuint;
    Maybe<SceneObject> _overlay;
    Maybe<Rect> _sliderContainer;
    FIELDS(onOpen, onClosed, onCanceled, _drawingLayer, _slideInDirection, _animationDuration, _slideOffset,
           _animationEase, _overlay, _sliderContainer)
    OPERATIONS(Close, Cancel)

    vec2 _originPosition{0};
    std::optional<Promise<>> _movement, _closePromise;    // the newest ones
    bool _isLeaving = false;                              // for good
};

}
