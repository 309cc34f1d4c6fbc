/*
 * Sets shields in an even ring around its object when created, then turns the whole ring by a
 * fixed speed.
 */
#include "game/Board/Entities/DefianceVisualEffect.h"

#include "engine/scene/Library.h"

#include <glm/gtc/constants.hpp>

namespace tindlewick::entities {

COMPONENT(DefianceVisualEffect, Component)

void DefianceVisualEffect::Created() {
    for (int i = 0; i < _shieldCount; ++i) {
        // Three shields stand at 0, 120 and 240 degrees.
        const float angle = glm::two_pi<float>() * float(i) / float(_shieldCount);
        const vec3 out(std::cos(angle), 0, std::sin(angle));
        auto* shield = Instantiate(*_shieldTemplate, &object());
        shield->transform().setLocalPosition(out * _shieldRadius);
        shield->transform().setLocalRotation(lookRotation(out));
        // Multiplies the template's own scale instead of replacing it.
        shield->transform().setLocalScale(shield->transform().localScale() * _shieldSize);
    }
}

// They circle at their own pace, wherever the one whom they guard turns.
void DefianceVisualEffect::Update() {
    _turn += _rotationSpeed * Application::current().deltaTime();
    transform().setRotation(fromEuler({0, _turn, 0}));
}

}
