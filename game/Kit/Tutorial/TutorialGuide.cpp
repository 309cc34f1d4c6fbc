/*
 * Moves a hand or an eye to a place in the window and fades it in and out, with a popover beside
 * it for the text. A place is kept as a function, so LateUpdate can ask it again and let Follow
 * catch up when the target has drifted. PointAt and the element form of MoveTo build such a
 * function and end in the MoveTo that takes a Place, where _moving lets one move run at a time.
 */
#include "game/Kit/Tutorial/TutorialGuide.h"

#include "engine/base/Waits.h"
#include "engine/motion/TransformTweens.h"
#include "engine/widgets/Interface.h"
#include "engine/widgets/RectTweens.h"

namespace tindlewick::tutorial {

COMPONENT(TutorialGuide, Component)

void TutorialGuide::Created() { StartingPosition = rect().toScreen(); }

Task<> TutorialGuide::Start() {
    showType();
    IsVisible = !_hideOnStart;
    IsPulsing = _pulseOnStart;
    _popover->Hide(true).forget();
    if (_hideOnStart) Hide(true).forget();
    return {};
}

void TutorialGuide::showType() {
    _hand->object().setActive(_type == GuideType::Click);
    _eye->object().setActive(_type == GuideType::Show);
}

void TutorialGuide::turnHand() {
    const auto place = _place();    // it may say on which side there is room
    if (!_side) return;
    const auto& interface = Interface::current();
    // Reckoned in units: with a unit of 2 and a reach of 116, a place at pixel 1800 reaches 900 +
    // 116 = 1016, so in a room 1000 wide the hand is mirrored.
    const vec2 reached = place / interface.unit() + _handReach;
    const auto room = interface.size();
    _side->transform().setLocalScale(
        {_isHandLeft || reached.x > room.x ? -1 : 1, IsHandAbove || reached.y > room.y ? -1 : 1, 1});
}

// ---- coming and going
Task<> TutorialGuide::Show(bool instant) {
    IsVisible = true;
    object().setActive(true);
    killTweens(_group.get());
    // A fade cut short by Hide ends here, so the group takes presses only once it is fully shown.
    if (!co_await _group->tweenAlpha(1, instant ? 0 : _fadeDuration).ease(_fadeEasing)) co_return;
    _group->setInteractable(true);
    _group->setTakesPointer(true);
}

Task<> TutorialGuide::Hide(bool instant, bool resetPopover) {
    IsVisible = false;
    killTweens(_group.get());
    _group->setInteractable(false);
    _group->setTakesPointer(false);
    auto fading = _group->tweenAlpha(0, instant ? 0 : _fadeDuration).ease(_fadeEasing).ToPromise();
    if (resetPopover) co_await _popover->Hide(instant);
    co_await fading;
    // Show may have been called during the fade; then the object has to stay active.
    if (!IsVisible) object().setActive(false);
}

Task<> TutorialGuide::ChangeType(GuideType type, bool instant) {
    if (type == _type) co_return;
    const auto changing = _changing.take();
    _type = type;
    const bool wasVisible = IsVisible;
    if (wasVisible) co_await Hide(instant);
    showType();
    if (wasVisible) co_await Show(instant);
}

// ---- moving
Task<bool> TutorialGuide::MoveTo(Place place, std::optional<float> duration, std::optional<Ease> easing) {
    const auto moving = _moving.take();
    if (!moving) co_return false;
    co_await WaitFor::Frames(1);
    if (_popover->IsVisible()) co_await _popover->Hide();
    co_await WaitFor::Frames(1);
    killTweens(&rect(), true);
    _place = place;
    // Only the place from PointAt sets this again, from within turnHand(). Left over from an
    // earlier move, it would mirror the hand for a place that says nothing about sides.
    _isHandLeft = false;
    turnHand();
    co_await moveTo(rect(), rect().above()->fromScreen(place()), duration.value_or(_defaultMoveDuration) / 1.33f)
        .ease(easing.value_or(_defaultMoveEasing));
    co_return true;
}

Task<bool> TutorialGuide::MoveTo(Ref<Rect> element, vec2 offset, std::optional<float> duration,
                                 std::optional<Ease> easing) {
    if (!element) co_return false;
    auto place = [=, last = vec2(0)]() mutable {
        if (!element) return last;
        const auto area = element->onScreen();
        // Up is positive in the offset, but pixels go down: (0, 1) on an element 40 high lands 40
        // pixels above its middle.
        const auto away = glm::clamp(offset, vec2(-2), vec2(2)) * vec2(area.width, -area.height);
        return last = area.middle() + away;
    };
    co_return co_await MoveTo(Place(place), duration, easing);
}

Task<bool> TutorialGuide::PointAt(Ref<Rect> element, Position speech, std::optional<float> duration) {
    if (!element) co_return false;
    auto place = [=, this, last = vec2(0)]() mutable {
        if (!element) return last;
        const auto area = element->onScreen();
        const float unit = Interface::current().unit(), inside = _inside * unit;
        // With a unit of 1, a left edge at 200 gives 210 > 116, so the hand lies to the left and
        // points at 210. An edge at 50 gives only 60, and the right edge is taken instead.
        _isHandLeft = speech != Position::MiddleRight && area.x + inside > _handReach * unit;
        return last = {_isHandLeft ? area.x + inside : area.x + area.width - inside, area.middle().y};
    };
    co_return co_await MoveTo(Place(place), duration);
}

void TutorialGuide::Follow() {
    if (!IsVisible || !_place) return;
    killTweens(&rect(), true);
    turnHand();
    rect().setAt(rect().above()->fromScreen(_place()));
    _popover->Follow();
}

// ---- pulsing
void TutorialGuide::LateUpdate() {
    // Drift of up to 1 is left alone. A running move or tween has to end first, since Follow would
    // kill it.
    if (IsVisible && _place && !_moving && !isTweening(&rect())
        && glm::distance(rect().at(), rect().above()->fromScreen(_place())) > 1)
        Follow();
    // What moves asks for a press, so the eye stands still.
    if (!IsVisible || !IsPulsing || _type == GuideType::Show || _moving || _changing) return;
    _timer += Application::current().deltaTime();
    if (_timer < _pulseInterval) return;
    _timer = 0;
    Pulse().forget();
}

Task<> TutorialGuide::Pulse() {
    co_await scope.join();
    auto* ripple = Instantiate(_ripple->object(), _ripple->object().parent());
    ripple->setActive(true);
    fadeRipple(ripple).forget();
    // By default the press comes 0.3 s into the ripple and takes 0.25 s, so it is over before the
    // next pulse is due after 1 s.
    co_await WaitFor::Seconds(_rippleDuration / 2);
    auto& image = active().transform();
    co_await tweenLocalScale(image, vec3(_pulseScale), _pulseDuration / 2).ease(_pulseStartEasing);
    co_await tweenLocalScale(image, vec3(1), _pulseDuration / 2).ease(_pulseEndEasing);
}

Task<> TutorialGuide::Beckon() {
    co_await scope.join();
    const auto calling = _calling.take();
    co_await WaitFor::Frames(2);    // who was meant has heard of the press by then
    if (!calling || !IsVisible || _moving || (HasAnswer && HasAnswer())) co_return;
    if (_type == GuideType::Show) co_return co_await _popover->Beckon();
    Pulse().forget();
    if (!_call) co_return;
    // Read from the scale and not from _isHandLeft, because turnHand() also mirrors the hand when
    // room runs out. Beside a mirrored hand the label starts to the right of the spot and grows
    // rightwards from its pivot.
    const bool isHandLeft = _side && _side->transform().localScale().x < 0;
    auto& label = *_call->find<Rect>();
    label.setPivot({isHandLeft ? 0 : 1, 0.5f});
    label.setAt({isHandLeft ? _callDistance : -_callDistance, 0});
    _call->object().setActive(true);
    killTweens(_call.get());
    _call->setAlpha(1);
    co_await WaitFor::Seconds(_callDuration);
    co_await _call->tweenAlpha(0, _fadeDuration);
    _call->object().setActive(false);
}

Task<> TutorialGuide::fadeRipple(Ref<SceneObject> ripple) {
    tweenLocalScale(ripple->transform(), vec3(_rippleSize), _rippleDuration).ease(Ease::OutQuad);
    co_await ripple->find<OpacityGroup>()->tweenAlpha(0, _rippleDuration);
    Destroy(ripple);
}

// ---- what it says
Task<> TutorialGuide::ShowPopover(Speech speech) {
    if (!IsVisible || speech.Content().empty()) co_return;
    // Overwrites what the caller chose: the type alone decides whether this waits for a press.
    speech.showButton = _type == GuideType::Show;
    co_await _popover->Show(std::move(speech));
}

Task<> TutorialGuide::HidePopover() {
    if (_popover->IsVisible()) co_await _popover->Hide();
}

}
