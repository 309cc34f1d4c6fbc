#include "engine/graphics/Camera.h"

#include "engine/base/Screen.h"
#include "engine/graphics/Showing.h"
#include "engine/graphics/World.h"

#include <glm/gtc/matrix_transform.hpp>

namespace tindlewick {

COMPONENT(Camera, Component)

constexpr float nearest = 0.3f, farthest = 250;

void Camera::Enabled() {
    Application::current().get<graphics::Showing>();
    auto& cameras = Application::current().get<World>().cameras;
    cameras.insert(std::ranges::find_if(cameras, [&](auto& camera) { return camera && camera->depth > depth; }), this);
}
void Camera::Disabled() {
    std::erase_if(Application::current().get<World>().cameras, [&](auto& camera) { return !camera || camera == this; });
}

Camera* Camera::main() {
    for (auto& camera : Application::current().get<World>().cameras)
        if (camera && !camera->target()) return camera.get();
    return nullptr;
}

glm::ivec2 Camera::pixels() const {
    return glm::max(glm::ivec2(1), _target ? _target->size() : Application::current().get<Screen>().size);
}
float Camera::aspect() const { return float(pixels().x) / float(pixels().y); }
float Camera::fieldOfView() const {
    return glm::degrees(2 * std::atan(std::tan(glm::radians(_angle) / 2) * _widest / std::min(aspect(), _widest)));
}

glm::mat4 Camera::view() const {
    const auto eye = transform().position();
    return glm::perspectiveLH_NO(glm::radians(fieldOfView()), aspect(), nearest, farthest)
           * glm::lookAtLH(eye, eye + transform().forward(), transform().up());
}

vec3 Camera::worldToScreen(vec3 point) const {
    const auto clip = view() * vec4(point, 1);
    const auto size = vec2(pixels());
    const float by = std::abs(clip.w) < 1e-6f ? 1e-6f : clip.w;
    return {(clip.x / by * 0.5f + 0.5f) * size.x, (0.5f - clip.y / by * 0.5f) * size.y, clip.w};
}

Ray Camera::screenToRay(vec2 pixel) const {
    const auto off =
        (pixel / vec2(pixels()) * 2.f - 1.f) * vec2(aspect(), -1) * std::tan(glm::radians(fieldOfView()) / 2);
    return {transform().position(), glm::normalize(transform().rotation() * vec3(off, 1))};
}

vec3 Camera::screenToWorld(vec2 pixel, float distance) const {
    auto ray = screenToRay(pixel);
    return ray.at(distance / glm::dot(ray.direction, transform().forward()));
}

}
