/*
 * Fills in a text and grows a box with it beside the pointer or at an edge of the screen. Show
 * gets the text from Speech, sets the sizes and leaves the rest to place(), which runs put()
 * twice. With a button, Show ends only when its promise is resolved, by Click, Hide or a later
 * Show. Resolving may run the waiting code on the spot, so the order of steps around it matters.
 */
#include "game/Kit/Tutorial/TutorialPopover.h"

#include "engine/base/Replace.h"
#include "engine/base/Waits.h"
#include "engine/motion/TransformTweens.h"
#include "engine/widgets/Interface.h"

namespace tindlewick::tutorial {

COMPONENT(TutorialPopover, Component)

// ---- the text
std::string Substitution::Apply(std::string text) const {
    const auto filling = localized.IsEmpty() ? value : localized.GetValue();
    // A localized filling that turns out empty removes the key; an empty plain value leaves the
    // key standing in the text.
    if (!localized.IsEmpty() || !filling.empty()) replaceAll(text, key, filling);
    return text;
}

void Substitution::Apply(StringLocalizationEvent& label) const {
    if (!localized.IsEmpty()) label.SetSubstitution(key, localized);
    else if (!value.empty()) label.SetSubstitution(key, value);
}

std::string Speech::Content() const {
    auto text = localized.IsEmpty() ? std::string() : localized.GetValue();
    if (text.empty()) text = content;
    // Each one works on the result of the one before: {a} filled with "{b} gold", then {b} with
    // "5", gives "5 gold".
    for (auto& each : substitutions) text = each.Apply(std::move(text));
    return text;
}

// ---- coming and going
Tween TutorialPopover::scaleTo(float scale, bool instant) {
    return tweenLocalScale(transform(), vec3(scale), instant ? 0 : _fadeDuration).ease(_fadeEasing);
}

void TutorialPopover::takeTouch(bool takes) {
    _group->setInteractable(takes);
    _group->setTakesPointer(takes);
}

Task<> TutorialPopover::Show(Speech speech, bool instant) {
    _content->ClearSubstitutions();
    _content->setText(speech.Content());
    if (!speech.localized.IsEmpty()) {
        for (auto& each : speech.substitutions) each.Apply(*_content);
        _content->SetRef(speech.localized);
    }
    _isVisible = true;
    object().setActive(true);
    _buttonGroup->object().setActive(speech.showButton);
    _buttonGroup->setAlpha(0);
    // Set here already because isAtEdge() below depends on it, and place() may set it later.
    _position = speech.position;
    find<Rect>()->setWidth(isAtEdge() ? _edgeWidth : speech.showButton ? _width : _smallWidth);
    if (_teacher) _teacher->setSize(speech.showButton && !isAtEdge() ? _teacherSize : _smallTeacherSize);
    SetPosition(speech.position, speech.offset);
    killTweens(&object(), true);
    transform().setLocalScale(vec3(0));
    takeTouch(speech.showButton);
    const Promise<> clicked(scope);
    // The new promise is in place before the old one is resolved, so a Show or Hide that this sets
    // off finds the new one.
    auto earlier = std::exchange(_clickPromise, speech.showButton ? std::optional(clicked) : std::nullopt);
    auto growing = scaleTo(1, instant);
    if (earlier) earlier->Resolve();    // whoever waits for it may show the next text right here
    co_await growing;
    if (!speech.showButton) co_return;
    if (!clicked.IsFinished())
        co_await _buttonGroup->tweenAlpha(1, instant ? 0 : _buttonFadeDuration).ease(_buttonFadeEasing);
    co_await clicked;
}

void TutorialPopover::Click() {
    // Emptied first, so a second press finds nothing, and a Show called by the waiting code keeps
    // its own promise.
    if (auto clicked = std::exchange(_clickPromise, {})) clicked->Resolve();
}

Task<> TutorialPopover::Beckon() {
    auto& button = _buttonGroup->transform();
    co_await tweenLocalScale(button, vec3(1.12f), 0.12f).ease(Ease::OutQuad);
    co_await tweenLocalScale(button, vec3(1), 0.25f).ease(Ease::InOutSine);
}

Task<> TutorialPopover::Hide(bool instant) {
    _isVisible = false;
    Click();
    if (_isVisible) co_return;    // whoever waited for it shows the next text already
    killTweens(&object(), true);
    takeTouch(false);
    co_await scaleTo(0, instant);
    if (!_isVisible) object().setActive(false);
}

// ---- its place
Task<> TutorialPopover::place(Position position, vec2 offset) {
    co_await scope.join();
    co_await _placing.newest();
    _position = position, _offset = offset;
    put();
    co_await WaitFor::Frames(1);    // the text has its lines now
    put();
}

void TutorialPopover::putAtEdge() {
    auto& rect = *find<Rect>();
    const auto& interface = Interface::current();
    const bool isLeft = _position == Position::LeftEdge;
    const vec2 corner{isLeft ? _edge : interface.size().x - _edge, isLeft ? _belowLeft : _belowRight};
    rect.setAnchor({vec2(0.5f), vec2(0.5f)});
    rect.setPivot({isLeft ? 0 : 1, 1});
    // In a room 1920 wide with an edge of 40, the right side gives x = 1880 and a pivot of 1, so a
    // width of 560 spans 1320 to 1880.
    rect.setAt(rect.above()->fromScreen(corner * interface.unit()));
    if (_beak) _beak->object().setActive(false);
}

void TutorialPopover::put() {
    if (isAtEdge()) return putAtEdge();
    using enum Position;
    struct Place {
        vec2 anchor, push;    // in sizes of the zone that it keeps free
    };
    // The rows follow the order of Position up to BottomRight and have to change with it.
    static constexpr Place places[] = {{{1, 0}, {0, 0.5f}},      {{0.5f, 0}, {0, 0.5f}}, {{0, 0}, {0, 0.5f}},
                                       {{1, 0.5f}, {-0.5f, 0}},  {{0, 0.5f}, {0.5f, 0}}, {{1, 1}, {0, -0.75f}},
                                       {{0.5f, 1}, {0, -0.75f}}, {{0, 1}, {0, -0.75f}}};
    const auto index = std::size_t(_position);
    const auto place = places[index < std::size(places) ? index : std::size_t(TopCenter)];
    auto& rect = *find<Rect>();
    const auto zone = _saveZone ? _saveZone->size() : vec2(0);
    rect.setAnchor({place.anchor, place.anchor});
    rect.setPivot(place.anchor);
    // At TopCenter, a height of 240 with an offset of 0.25 gives 60, and a zone 160 high adds 80:
    // the box stands 140 up.
    rect.setAt(rect.size() * glm::clamp(_offset, vec2(-2), vec2(2)) + zone * place.push);
    if (_beak) {
        const bool isAbove = place.push.y > 0;
        const vec2 edge{0.5f, isAbove ? 0 : 1};
        _beak->object().setActive(place.push.y != 0);
        _beak->setAnchor({edge, edge});
        _beak->setAtY((_beak->height() / 2 - 2) * (isAbove ? -1.f : 1.f));
        _beak->transform().setLocalScale({1, isAbove ? 1 : -1, 1});
    }
    keepOnScreen();
}

// It may still be small: reckoned is with its full size.
void TutorialPopover::keepOnScreen() {
    auto& rect = *find<Rect>();
    const auto& interface = Interface::current();
    const auto size = rect.size(), pivot = rect.pivot();
    const float unit = interface.unit();
    const auto at = rect.toScreen() / unit;
    const vec2 corner{at.x - size.x * pivot.x, at.y - size.y * (1 - pivot.y)};
    auto inside = [&](float from, float length, float room) {
        // With an edge of 40 and a room of 1920, a box 1040 wide at 1000 may start at 840 at most,
        // so it moves by -160. If it is too large for the room, max lets the left or top margin
        // win.
        return std::max(_edge, std::min(from, room - _edge - length)) - from;
    };
    const vec2 moved{inside(corner.x, size.x, interface.size().x), inside(corner.y, size.y, interface.size().y)};
    rect.setAt(rect.at() + vec2(moved.x, -moved.y));
    if (_beak) {
        const float middle = corner.x + moved.x + size.x / 2, pointer = rect.above()->toScreen().x / unit;
        // The beak stays two edges away from the corners: at most 440 either way from the middle
        // at a width of 1040. The width must be at least four times _edge, or the bounds of
        // std::clamp cross.
        _beak->setAtX(std::clamp(pointer - middle, _edge * 2 - size.x / 2, size.x / 2 - _edge * 2));
    }
}

}
