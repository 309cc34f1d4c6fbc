/*
 * Turns the camera's angle and the neighbours behind a figure into a pose. Update eases two
 * shares, how far it has risen and how far it makes room, works out tilt, body and head from them,
 * and hands these to the animator. follow then moves the things floating over the figure and its
 * tap capsule to match. Nothing is recomputed while camera direction, shares and transform stay
 * the same.
 */
#include "game/Board/Entities/Lean.h"

#include "engine/graphics/Camera.h"
#include "engine/motion/Animator.h"
#include "game/Board/Entities/Pawn.h"

namespace tindlewick::entities {

COMPONENT(Lean, Component)

void Lean::Created() { _animator = find<Animator>(); }

void Lean::Rise() { _isRising = true; }

void Lean::Update() {
    constexpr float seconds = 0.4f;
    // Comes before the early return, so that rising goes on even without a camera. Nothing sets
    // the flag back.
    if (_isRising) _upright = std::min(1.f, _upright + Application::current().deltaTime() / seconds);
    auto* camera = Camera::main();
    if (!camera || !_animator) return;
    const float passed = Application::current().deltaTime();
    // The counter starts at 1, so the first look happens in the first full update.
    if ((_sinceLook += passed) > 0.2f) {    // neighbours come and go slowly
        _sinceLook = 0;
        auto* pawn = find<Pawn>();
        const bool stands = pawn && !pawn->isMoving();
        _room = !stands                                                   ? 0
                : pawn->hasSomebodyAt(0, 1)                               ? 1
                : pawn->hasSomebodyAt(-1, 1) || pawn->hasSomebodyAt(1, 1) ? _roomBeside
                                                                          : 0;
    }
    // Moves towards the wanted room by at most 1 per 0.4 s: a frame of 0.02 s changes it by up to
    // 0.05.
    _before += std::clamp(_room - _before, -passed / seconds, passed / seconds);
    transform().matrix();    // from here on a turn gives another version
    const std::tuple seen(vec3(camera->transform().matrix()[2]), _upright, _before, transform().version());
    if (std::exchange(_seen, seen) == seen) return;
    const auto sight = camera->transform().forward();
    // A camera looking down by 55 degrees is 20 above the threshold of 35.
    const float above = glm::degrees(std::asin(std::clamp(-sight.y, -1.f, 1.f))) - _from;
    const vec3 away(sight.x, 0, sight.z);
    // Looking straight down leaves no horizontal direction to normalize, so the figure doesn't
    // lean then.
    const bool leans = above > 0 && glm::length(away) > 0.01f;
    const auto aside = leans ? glm::cross(vec3(0, 1, 0), glm::normalize(away)) : vec3(1, 0, 0);
    constexpr float full = 15;    // degrees
    // Grows over the first 15 degrees: 5 above gives a third, 20 gives 1.
    const float much = leans ? std::min(1.f, above / full) * (1 - _upright) : 0;
    // At 20 above and a share of 0.5 it tilts by 10 degrees, but with somebody right behind only
    // by 1, as 0.9 of it is given up.
    _tilt = leans ? glm::angleAxis(glm::radians(above * _share * (1 - _upright) * (1 - _straighter * _before)), aside)
                  : quat(1, 0, 0, 0);
    const float less = 1 - _smaller * _before * much;
    const float body = std::lerp(1.f, std::lerp(_body, _crouch, _before), much) * less;
    _lower = (1 - body) * _neck;
    _animator->setStance(_tilt, body, std::lerp(1.f, _head, much) * less,
                         glm::angleAxis(glm::radians((_nod + _lookUp * _before) * much), aside));
    follow();
}

void Lean::follow() {
    // Remembered once, before the first move below, so that later offsets start from the upright
    // places and don't add up.
    if (_places.empty())
        for (auto& one : _with) _places.push_back(one ? one->transform().localPosition() : vec3(0));
    // The tilt is in world space; this gives the same turn in the figure's own space, where
    // children are placed.
    const auto own = glm::inverse(transform().rotation()) * _tilt * transform().rotation();
    for (std::size_t i = 0; i < _with.size(); ++i)
        if (_with[i]) _with[i]->transform().setLocalPosition(own * (_places[i] - vec3(0, _lower, 0)));
    _capsule->transform().setLocalRotation(own);
}

}
