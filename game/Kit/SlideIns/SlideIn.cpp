/*
 * Slides a panel between its resting place and the place where it is seen. Show and Hide both go
 * through moveTo, which lets one movement run at a time and keeps the newest promise in _movement.
 * A Hide compares that with its own before it switches off the layer or destroys the object.
 */
#include "game/Kit/SlideIns/SlideIn.h"

#include "game/Kit/Moments.h"

namespace tindlewick::slideins {

COMPONENT(SlideIn, Component)

void SlideIn::Created() {
    _originPosition = find<Rect>()->at();
    showLayer(false);
}

void SlideIn::showLayer(bool visible) {
    if (_drawingLayer) _drawingLayer->setEnabled(visible);
}

// As an index into a vec2: true is 1, the y of the vertical directions; false is 0, the x.
int SlideIn::axis() const {
    return _slideInDirection == SlideInDirection::FromTop || _slideInDirection == SlideInDirection::FromBottom;
}

// Where it stands when open: its size less the offset, scaled, away from the resting place.
// FromRight with x 1000, width 400, offset 20 and scale 1 gives 1000 - 380 = 620.
float SlideIn::shown() const {
    auto way = (moved().size() - vec2(_slideOffset)) * vec2(transform().localScale());
    switch (_slideInDirection) {
    case SlideInDirection::FromTop: return _originPosition.y - way.y;
    case SlideInDirection::FromBottom: return _originPosition.y + way.y;
    case SlideInDirection::FromLeft: return _originPosition.x + way.x;
    case SlideInDirection::FromRight: return _originPosition.x - way.x;
    default: return 0;
    }
}

// Only the newest way is gone to its end. Whoever waits for an older one goes on now.
Promise<> SlideIn::moveTo(float to, float seconds) {
    Promise<> done;
    // Stored before the older promise resolves, so a Hide that waited for that one finds _movement
    // changed and leaves the layer on.
    auto overtaken = std::exchange(_movement, done);
    // Without a direction there is nothing to wait for, but somebody may wait.
    if (_slideInDirection == SlideInDirection::None) seconds = 0;
    Ref<Rect> rect = &moved();
    int axis = this->axis();
    bool moves = _slideInDirection != SlideInDirection::None;
    killTweens(rect.get());
    if (overtaken) overtaken->Resolve();
    tweenTo([rect, axis] { return rect ? rect->at()[axis] : 0; },
            [rect, axis, moves](float at) {
                if (!rect || !moves) return;
                auto place = rect->at();
                place[axis] = at;
                rect->setAt(place);
            },
            to, seconds)
        .target(rect.get())
        .ease(_animationEase)
        .onComplete([done] { done.Resolve(); });
    return done;
}

Promise<> SlideIn::Show() {
    // Called back in the midst of a Hide, it doesn't count as opened anew.
    if (!_closePromise || _closePromise->IsFinished()) onOpen();
    _isLeaving = false;
    kit::moments().OnPanelOpened();
    showLayer(true);
    if (_overlay) SetActiveSafe(_overlay, true);
    auto at = moved().at();
    at[axis()] = _originPosition[axis()];
    if (_slideInDirection != SlideInDirection::None) moved().setAt(at);
    return moveTo(shown(), _animationDuration);
}

Promise<> SlideIn::Hide(bool instant, bool destroy) {
    if (_overlay) SetActiveSafe(_overlay, false);
    // Stays set through later calls of Hide; Show takes it back.
    _isLeaving |= destroy;
    Promise<> done;
    auto way = moveTo(_originPosition[axis()], instant ? 0 : _animationDuration);
    way.OnResolve().add(this, [this, way, done] {
        if (_movement == way) {
            showLayer(false);
            if (_isLeaving) Destroy(&object());
        }
        done.Resolve();
    });
    _closePromise = done;
    return done;
}

void SlideIn::Close() {
    onClosed();
    Hide(false, true);
}

void SlideIn::Cancel() {
    onCanceled();
    Hide(false, true);
}

}
