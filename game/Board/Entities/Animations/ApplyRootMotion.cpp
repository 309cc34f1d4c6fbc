#include "game/Board/Entities/Animations/ApplyRootMotion.h"

namespace tindlewick::animations {

COMPONENT(ApplyRootMotion, Component)

void ApplyRootMotion::Created() {
    _animationController = find<AnimationController>();
    _agent = find<NavAgent>();
    _animator = find<Animator>();
}

Task<> ApplyRootMotion::Start() {
    _animator->applyRootMotion = true;
    _animator->OnRootMotion.add(this, &ApplyRootMotion::HandleRootMotion);
    _walks = _animator->walks();
    if (_agent) _agent->updatePosition = _agent->updateRotation = false;
    co_return;
}

void ApplyRootMotion::Update() {
    if (!_agent || !_agent->isActive()) {
        // Nothing would ever tell the controller that a pawn stands whose agent was switched off in mid-step.
        if (_animationController->IsMoving()) _animationController->SetVelocity(vec2(0), false);
        _smoothVelocity = vec2(0);
        return;
    }
    float seconds = Application::current().deltaTime();
    if (seconds <= 0) return;
    auto way = _agent->nextPosition() - transform().position();
    way.y = 0;
    if (way == vec3(0) && glm::length(_smoothVelocity) < 1e-3f && !_animationController->IsMoving()) {
        if (_smoothVelocity != vec2(0)) _animationController->SetVelocity(_smoothVelocity = vec2(0));
        return;    // most stand most of the time
    }
    vec2 step(glm::dot(transform().right(), way), glm::dot(transform().forward(), way));
    // Smoothed as a speed, not as a way: frames are not equally long.
    _smoothVelocity += (step / seconds - _smoothVelocity) * std::clamp(seconds / 0.1f, 0.f, 1.f);
    // It slows down by where it stands, not by where the agent would have it: the steps of a slow machine would become
    // too small to be taken, just before the goal.
    auto shown = _smoothVelocity;
    auto goal = _agent->destination() - transform().position();
    goal.y = 0;
    const float left = _agent->remainingDistance() > 0 ? glm::length(goal) : 0, near = _agent->stoppingDistance;
    if (left <= near && near > 0) shown *= left / near;
    _animationController->SetVelocity(shown / transform().scale().z);    // large figures take large steps

    auto velocity = _agent->velocity();
    if (glm::dot(velocity, velocity) < 0.1f) return;
    auto direction = _agent->destination() - transform().position();
    if (glm::length(direction) <= 0.00001f) return;
    auto target = lookRotation(glm::normalize(direction), transform().up());
    transform().setRotation(glm::slerp(transform().rotation(), target, std::min(1.f, seconds * _rotationSpeed)));
}

void ApplyRootMotion::HandleRootMotion() {
    if (!_agent || !_agent->isActive()) return;
    auto position = _walks ? _animator->rootPosition() : _agent->nextPosition();
    // In a long frame the clip strides past the goal.
    auto goal = _agent->destination(), left = goal - position, before = goal - transform().position();
    if (_agent->remainingDistance() > 0 && left.x * before.x + left.z * before.z < 0) position = goal;
    position.y = _agent->nextPosition().y;
    if (position != transform().position()) transform().setPosition(position);
    if (UpdateRotation) transform().setRotation(_animator->rootRotation());
    _agent->setNextPosition(position);
}

}
