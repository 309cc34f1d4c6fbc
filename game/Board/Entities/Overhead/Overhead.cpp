/*
 * Keeps what floats over the board readable: it turns signs to the camera and sizes them by
 * distance, moves parts back onto the screen, and fades groups in and out. wayIntoSight works out
 * a shift in screen points, which placeInSight converts to the units of the parent.
 */
#include "game/Board/Entities/Overhead/Overhead.h"

#include "engine/base/Screen.h"
#include "engine/graphics/Camera.h"

namespace tindlewick::entities {

COMPONENT(OverheadController, Component)
COMPONENT(Fading, Component)

vec2 wayIntoSight(const Area& seen) {
    constexpr float margin = 0.02f, flames = 0.065f;    // of the screen's height
    const vec2 screen(Application::current().get<Screen>().size), first(margin * screen.y, flames * screen.y),
        end = screen - vec2(margin * screen.y);
    // On a screen 1000 high the left margin is 20, so an area starting at x 5 gets +15. The result
    // is zero when it already fits.
    return glm::max(first - vec2(seen.x, seen.y), vec2(0))
           + glm::min(end - vec2(seen.x + seen.width, seen.y + seen.height), vec2(0));
}

void placeInSight(Rect& part, vec2 place) {
    auto seen = part.onScreen();
    auto* around = part.above();
    const float unit = around && around->width() > 0 ? around->onScreen().width / around->width() : 0;
    // Without a parent of some width there is no scale to convert by, so the place is taken as it
    // is.
    if (unit <= 0) return part.setAt(place);
    const vec2 step = (place - part.at()) * unit;
    // Screen y runs against the rect's y: at 2 points per unit, 10 units up take 20 from seen.y.
    // The shift is flipped back below.
    seen.x += step.x, seen.y -= step.y;
    const vec2 way = wayIntoSight(seen);
    part.setAt(place + vec2(way.x, -way.y) / unit);
}

void OverheadController::LateUpdate() {
    auto* camera = Camera::main();
    if (!camera) return;
    auto& eye = camera->transform();
    auto* carrier = transform().parent();
    const std::tuple seen(eye.localPosition(), eye.localRotation(), carrier ? carrier->version() : 0,
                          transform().localPosition());
    // The rest is skipped while camera, parent and own position are unchanged.
    _hasMoved = std::exchange(_seen, seen) != seen;
    if (!_hasMoved) return;
    transform().setRotation(eye.rotation());
    const float near = glm::distance(eye.position(), transform().position()) / _usualDistance;
    const float below =
        transform().parent() ? transform().parent()->scale().y : 1;    // figures have sizes of their own
    // At the usual distance near is 1 and so is its power, leaving _unit / below. Under a parent
    // scaled to 2 this gives half, which cancels that scale.
    transform().setLocalScale(vec3(_unit * std::pow(near, _nearness) / below));
}

void Fading::Created() {
    find<OpacityGroup>()->setAlpha(0);
    find<OpacityGroup>()->setTakesPointer(false);    // who taps it means what stands below
    object().setActive(false);
}

void Fading::fade(bool shown, bool instant) {
    if (shown == _isShown) return;
    _isShown = shown;
    auto* group = find<OpacityGroup>();
    // An old fade-out would otherwise finish later and switch off a group that has just been shown
    // again.
    _fade.Kill();
    if (shown) object().setActive(true);
    if (instant) {
        group->setAlpha(shown ? 1 : 0);
        object().setActive(shown);
        return;
    }
    _fade = group->tweenAlpha(shown ? 1 : 0, _fadeDuration);
    // Stays active until the fade is over, or it would vanish at once.
    if (!shown) _fade.onComplete([object = Ref<SceneObject>(&object())] { SetActiveSafe(object, false); });
}

}
