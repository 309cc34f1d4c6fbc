/*
 * Shoves a figure aside and leans it over for a moment. A tween writes a shift and a turn, and
 * these are laid over the matrix handed in, so the figure's own transform isn't touched.
 */
#include "engine/motion/Sway.h"

#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"

namespace tindlewick {

COMPONENT(Sway, Component)

float Push::shareAt(float at) const {
    // With the defaults, 0.4 seconds give out = 5, held at 1, and home = 0.5, so half of the push
    // is left.
    const float out = (at - wait) / std::max(reach, 1e-3f), home = (at - wait - reach - hold) / std::max(back, 1e-3f);
    return eased(Ease::OutCubic, std::clamp(out, 0.f, 1.f)) * (1 - eased(Ease::InOutSine, std::clamp(home, 0.f, 1.f)));
}

void Sway::Created() {
    if (auto* animator = find<Animator>()) animator->setSway(*this);
}

void Sway::Give(SceneObject& figure, vec3 towards, const Push& push) {
    towards.y = 0;
    if (glm::length(towards) < 1e-3f) return;
    auto* found = figure.find<Sway>();
    auto& sway = found ? *found : figure.add<Sway>();
    const auto way = glm::normalize(towards), axis = glm::cross(vec3(0, 1, 0), way);
    // An earlier push would go on writing the same shift and turn.
    killTweens(&sway);
    tweenShare([] {},
               [&sway, way, axis, push](float share) {
                   const float now = share < 1 ? push.shareAt(share * push.seconds()) : 0;
                   sway._way = way * (push.way * now);
                   sway._turn = glm::angleAxis(glm::radians(push.lean * now), axis);
               },
               push.seconds())
        .ease(Ease::Linear)
        .target(&sway);
}

glm::mat4 Sway::applied(const glm::mat4& place) const {
    const vec3 feet(place[3]);
    // Turns about the feet: they go to the origin first and come back with the shift added.
    return glm::translate(glm::mat4(1), feet + _way) * glm::mat4_cast(_turn) * glm::translate(glm::mat4(1), -feet)
           * place;
}

}
