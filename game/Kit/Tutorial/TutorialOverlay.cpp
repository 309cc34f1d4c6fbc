/*
 * Fades a dimming layer in and out and drives the one hole in it. A call that opens, moves or
 * closes the hole stops the running tween and starts a new one through change(), which also
 * remembers in _framed how to ask for the frame again. A running tween steers towards the newest
 * frame by itself; at rest, LateUpdate does so through Follow. _isCutoutVisible decides which of
 * the calls have an effect.
 */
#include "game/Kit/Tutorial/TutorialOverlay.h"

#include "engine/widgets/Interface.h"

namespace tindlewick::tutorial {

COMPONENT(TutorialOverlay, Component)

Frame::Frame(const Rect& element) {
    const auto shown = element.onScreen();
    middle = shown.middle();
    size = vec2(shown.width, shown.height) / Interface::current().unit();
    // Once the element is gone, this falls back on the frame from the moment of construction, a
    // copy that has no function of its own.
    again = [element = Ref<const Rect>(&element), last = Frame(middle, size)] {
        return element ? Frame(*element) : last;
    };
}

static Frame padded(Frame frame, Padding padding) {
    auto side = [](float share, float length) { return std::clamp(share, -1.f, 1.f) * length; };
    const float top = side(padding.top, frame.size.y), bottom = side(padding.bottom, frame.size.y);
    const float right = side(padding.right, frame.size.x), left = side(padding.left, frame.size.x);
    frame.size += vec2(left + right, top + bottom);
    // A size of 200 by 100 with right 0.5 and top 0.2 grows to 300 by 120. The middle moves 50
    // units right and 10 up, so the left and bottom edges stay where they were.
    frame.middle += vec2(right - left, bottom - top) * 0.5f * Interface::current().unit();    // pixels go down
    return frame;
}

vec2 TutorialOverlay::placeOf(const Frame& frame) const { return _cutout->rect().above()->fromScreen(frame.middle); }

// ---- the whole
Task<> TutorialOverlay::Show(bool instant) {
    _isVisible = true;
    object().setActive(true);
    killTweens(_group.get());
    co_await _group->tweenAlpha(1, instant ? 0 : _fadeDuration).ease(_fadeEasing);
}

Task<> TutorialOverlay::Hide(bool instant, bool resetCutout) {
    _isVisible = false;
    killTweens(_group.get());
    if (!co_await _group->tweenAlpha(0, instant ? 0 : _fadeDuration).ease(_fadeEasing)) co_return;
    // Comes after the fade, so that the hole closes unseen.
    if (resetCutout) co_await HideCutout(0.f);
    if (!_isVisible) object().setActive(false);
}

// ---- the hole
Tween TutorialOverlay::change(Frame frame, const CutoutStyle& style, bool slides) {
    auto* hole = _cutout.get();
    struct Look {
        vec2 at, size;
        float borderScale;
    };
    _framed = frame.again, _padding = style.padding;
    auto& rect = hole->rect();
    const Look end{slides ? placeOf(frame) : rect.at(), frame.size, style.pixelsPerUnit};
    // Shared, because one function fills it and the other reads it at each step.
    auto from = std::make_shared<Look>();
    return tweenShare([hole, from] { *from = {hole->rect().at(), hole->rect().size(), hole->borderScale()}; },
                      [this, hole, from, end](float share) {
                          auto to = end;
                          if (_framed) {    // it may still come in
                              const auto now = padded(_framed(), _padding);
                              to.at = placeOf(now), to.size = now.size;
                          }
                          // Padding of -1 on both left and right turns a width of 200 into -200;
                          // the hole stops at nothing instead.
                          const auto size = glm::max(between(from->size, to.size, share), vec2(0));
                          hole->rect().setSize({size.x, size.y});
                          hole->rect().setAt(between(from->at, to.at, share));
                          hole->setBorderScale(between(from->borderScale, to.borderScale, share));
                      },
                      style.duration.value_or(_defaultCutoutDuration))
        .ease(style.easing.value_or(_defaultCutoutEasing))
        .target(hole);
}

Task<> TutorialOverlay::ShowCutout(Frame frame, CutoutStyle style) {
    if (_isCutoutVisible) co_return;
    _isCutoutVisible = true;
    frame = padded(frame, style.padding);
    killTweens(_cutout.get());
    _cutout->rect().setAt(placeOf(frame));
    co_await change(frame, style, false);
}

Task<> TutorialOverlay::TeleportCutout(Frame frame, CutoutStyle style) {
    if (!_isCutoutVisible) co_return;
    frame = padded(frame, style.padding);
    killTweens(_cutout.get());
    auto closed = style;
    // The corners keep their look while the hole shrinks; the style's own scale comes with the
    // growing. Each half takes the full duration, so 0.5 s makes 1 s in all.
    closed.pixelsPerUnit = _cutout->borderScale();
    if (!co_await change({}, closed, false)) co_return;
    _cutout->rect().setAt(placeOf(frame));
    co_await change(frame, style, false);
}

Task<> TutorialOverlay::MoveCutout(Frame frame, CutoutStyle style) {
    if (!_isCutoutVisible) co_return;
    killTweens(_cutout.get());
    co_await change(padded(frame, style.padding), style, true);
}

void TutorialOverlay::LateUpdate() {
    if (_isVisible && !isTweening(_cutout.get())) Follow();
}

void TutorialOverlay::Follow() {
    if (!_isCutoutVisible || !_framed) return;
    killTweens(_cutout.get(), true);
    const auto frame = padded(_framed(), _padding);
    _cutout->rect().setSize({frame.size.x, frame.size.y});
    _cutout->rect().setAt(placeOf(frame));
}

Task<> TutorialOverlay::HideCutout(std::optional<float> duration, std::optional<Ease> easing) {
    if (!_isCutoutVisible) co_return;
    killTweens(_cutout.get());
    // An empty frame has no size and clears _framed, so the hole follows nothing while it closes.
    // If a newer tween takes over, the hole still counts as visible.
    if (!co_await change({}, {.duration = duration, .easing = easing}, false)) co_return;
    _cutout->rect().setAt({0, 0});
    _isCutoutVisible = false;
}

}
