#include "game/Board/Entities/Overhead/Overhead.h"

#include "engine/graphics/Camera.h"

namespace tindlewick::entities {

COMPONENT(OverheadController, Component)
COMPONENT(Fading, Component)

void OverheadController::LateUpdate() {
    auto* camera = Camera::main();
    if (!camera) return;
    auto& eye = camera->transform();
    auto* carrier = transform().parent();
    const std::tuple seen(eye.localPosition(), eye.localRotation(), carrier ? carrier->version() : 0);
    if (std::exchange(_seen, seen) == seen) return;    // nobody moved
    transform().setRotation(eye.rotation());
    const float near = glm::distance(eye.position(), transform().position()) / _usualDistance;
    const float below =
        transform().parent() ? transform().parent()->scale().y : 1;    // figures have sizes of their own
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
    _fade.Kill();
    if (shown) object().setActive(true);
    if (instant) {
        group->setAlpha(shown ? 1 : 0);
        object().setActive(shown);
        return;
    }
    _fade = group->tweenAlpha(shown ? 1 : 0, _fadeDuration);
    if (!shown) _fade.onComplete([object = Ref<SceneObject>(&object())] { SetActiveSafe(object, false); });
}

}
