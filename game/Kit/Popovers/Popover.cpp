/*
 * Runs a bubble from its opening to its end. While enabled it listens for clicks and Escape and
 * stands in the application's list of overlays. ShowAt places it, pushes it back onto the screen
 * and fades it in; a click or Escape goes through Dismiss to Close, which fades it out and
 * destroys it.
 */
#include "game/Kit/Popovers/Popover.h"

#include "engine/base/Screen.h"
#include "game/Kit/BackButton.h"
#include "game/Kit/RectScaler.h"

namespace tindlewick::popovers {

COMPONENT(Bubble, Component)
COMPONENT(Popover, Bubble)

using enum PopoverPosition;

void Bubble::Enabled() {
    auto& input = _inputSubsystem->UI();
    _listening.on(input.OnClickOrTap, this, &Bubble::HandleClickOrTap);
    _listening.on(input.OnEscape, this, &Bubble::Dismiss);
    Application::current().get<Overlaid>().shown.push_back(this);
}
void Bubble::Disabled() {
    _listening.end();
    std::erase_if(Application::current().get<Overlaid>().shown,
                  [this](auto& one) { return !one || one.get() == this; });
}

void Bubble::HandleClickOrTap() {
    const auto place = _inputSubsystem->UI().GetTouchOrMousePosition();
    if (!_staysWhenTouched || !find<Rect>()->onScreen().contains(place)) Dismiss();
}

// An offset that isn't given keeps its present value, so a caller can change one axis alone.
void Bubble::OverridePopover(std::optional<float> offsetX, std::optional<float> offsetY) {
    _positionXOffset = offsetX.value_or(_positionXOffset);
    _positionYOffset = offsetY.value_or(_positionYOffset);
}

Task<> Bubble::ShowAt(vec2 position) {
    co_await scope.join();
    co_await WaitFor::Frames(1);    // the screen on which it was pressed may still move
    // Scaling comes first, as the steps below measure the bubble. Screen y grows downwards, so a
    // negative y means it sticks out above, and only then does Top turn into Bottom.
    if (auto* scaler = find<kit::RectScaler>()) scaler->Rescale();
    Place(position, _spawnPosition);
    if (_spawnPosition == Top && find<Rect>()->onScreen().y < 0) Place(position, Bottom);
    KeepOnScreen(position);
    co_await _opacityGroup->tweenAlpha(1, _fadeDuration);
}

void Bubble::Place(vec2 position, PopoverPosition side) {
    // In the order of PopoverPosition. The pivot is the point of the bubble that lies on the
    // place: for Top the middle of its lower edge, so it grows upwards.
    static constexpr vec2 pivots[] = {{0.5f, 0}, {1, 0.5f}, {0, 0.5f}, {0.5f, 1}};
    auto& rect = *find<Rect>();
    rect.setPivot(pivots[int(side)]);
    rect.setAt(rect.above()->fromScreen(position)
               + vec2(_positionXOffset, side == Bottom ? -_positionYOffset : _positionYOffset));
    if (_beak) SetActiveSafe(&_beak->object(), side == Top);
    if (_upperBeak) SetActiveSafe(&_upperBeak->object(), side == Bottom);
}

void Bubble::KeepOnScreen(vec2 position) {
    auto& rect = *find<Rect>();
    const auto shown = rect.onScreen();
    const auto screen = Application::current().get<Screen>().size;
    // Pixels for one layout unit, which makes the margin 12 units on a screen of any density.
    const float unit = shown.width / rect.width(), edge = 12 * unit;
    auto inside = [edge](float from, float length, float room) {
        // With room 1000, length 300 and edge 24, a start at 800 becomes 676. A bubble too long
        // for the screen keeps its near edge in sight, as the maximum is taken last.
        return std::max(edge, std::min(from, room - length - edge));
    };
    const vec2 moved{inside(shown.x, shown.width, float(screen.x)) - shown.x,
                     inside(shown.y, shown.height, float(screen.y)) - shown.y};
    // Layout y grows upwards, against that of the screen, hence the minus.
    rect.setAt(rect.at() + vec2(moved.x, -moved.y) / unit);
    const float reach = rect.width() / 2 - 40;    // clear of the round corners
    // The beak slides back towards the place after the bubble was moved. At a width of 300 it goes
    // at most 110 to either side; below 80 the bounds would cross, which clamp doesn't allow.
    const float aside = std::clamp((position.x - rect.onScreen().middle().x) / unit, -reach, reach);
    for (auto* beak : {&_beak, &_upperBeak})
        if (*beak) (*beak)->setAtX(aside);
}

Task<> Bubble::Close() {
    co_await scope.join();
    // A fade-in still under way would pull the opacity up against this fade.
    killTweens(_opacityGroup.get());
    co_await _opacityGroup->tweenAlpha(0, _fadeDuration);
    Destroy(&object());
}

void Popover::Init(const std::string& title, const std::string& text, vec2 position) {
    _title->setText(title);
    _text->setText(text);
    ShowAt(position).forget();
}

}
