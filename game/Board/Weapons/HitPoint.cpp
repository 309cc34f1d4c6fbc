/*
 * Finds the point of a target to strike at: its chest if the skeleton has that spot, otherwise a
 * fixed height above its position.
 */
#include "game/Board/Weapons/HitPoint.h"

#include "engine/motion/Animator.h"

namespace tindlewick::tools {

constexpr float girth = 0.22f, obstacleMiddle = 0.4f;

vec3 middleOf(SceneObject& target) {
    if (auto* animator = target.find<Animator>())
        if (auto* chest = animator->model().spot("rigged.Chest")) return vec3(animator->place(*chest)[3]);
    return target.transform().position() + vec3(0, obstacleMiddle, 0);
}

vec3 hitPoint(SceneObject& target, vec3 from) {
    auto middle = middleOf(target), way = from - middle;
    float distance = glm::length(way);
    // Moves from the middle towards the striker by girth: at a distance of 1.1 the factor is 0.2,
    // which gives 0.22. From nearer than that the middle itself is used, which also avoids
    // dividing by zero.
    return distance > girth ? middle + way * (girth / distance) : middle;
}

}
