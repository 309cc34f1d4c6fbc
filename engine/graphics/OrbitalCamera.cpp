#include "engine/graphics/OrbitalCamera.h"

namespace tindlewick {

COMPONENT(OffCamera, Component)
COMPONENT(FreeLook, Component)
COMPONENT(OrbitalCamera, Component)

Task<> OffCamera::Start() {
    auto& camera = *find<Camera>();
    camera.clear = CameraClear::Nothing;
    camera.clearColor = {0, 0, 0, 0};
    co_return;
}

void FreeLook::LateUpdate() {
    if (!_target) return;
    _angle += std::exchange(horizontalAxis, 0.f) * _turn;
    auto center = _target->transform().position();
    vec3 way(std::sin(glm::radians(_angle)) * _radius, _height, -std::cos(glm::radians(_angle)) * _radius);
    transform().setPosition(center + way);
    transform().setRotation(lookRotation(-way));
}

Task<> OrbitalCamera::Start() {
    if (_orbitAtStart) Play();
    co_return;
}
void OrbitalCamera::Update() {
    if (_orbiting) _freeLook->horizontalAxis = _speed * Application::current().deltaTime();
}

}
