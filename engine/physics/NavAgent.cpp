/*
 * Steers agents straight to their destinations over the ground plane, without a search for ways
 * round obstacles. Once a frame each active agent works out a wanted velocity, approaches it
 * within its acceleration, and advances _nextPosition, which reaches the object only if
 * updatePosition is set.
 */
#include "engine/physics/NavAgent.h"

namespace tindlewick {

COMPONENT(NavAgent, Component)

static vec3 flat(vec3 v) { return {v.x, 0, v.z}; }

/// Steers all agents before anybody's update asks where they are.
class NavAgents {
public:
    explicit NavAgents(Application& application) {
        application.addPass(Moment::Subsystems, [this, &application] {
            // Ended and inactive agents drop out here; Enabled() adds them again.
            std::erase_if(_all, [](auto& agent) { return !agent || !agent->isActive(); });
            for (auto& agent : _all) agent->steer(application.deltaTime());
        });
    }
    void add(NavAgent& agent) {
        if (std::ranges::find(_all, &agent) == _all.end()) _all.push_back(&agent);
    }

private:
    std::vector<Ref<NavAgent>> _all;
};

void NavAgent::Enabled() {
    _nextPosition = transform().position();
    _velocity = vec3(0);
    Application::current().get<NavAgents>().add(*this);
}

void NavAgent::setDestination(vec3 destination) {
    _destination = destination;
    _hasPath = _pathPending = true;
    _isStopped = false;
}

float NavAgent::remainingDistance() const { return _hasPath ? glm::length(flat(_destination - _nextPosition)) : 0; }

void NavAgent::steer(float seconds) {
    _pathPending = false;
    if (!_hasPath) _nextPosition = transform().position();    // who has nowhere to go can be put anywhere
    auto way = flat(_destination - _nextPosition);
    float left = remainingDistance();

    vec3 wanted(0);
    if (_hasPath && !_isStopped && left > stoppingDistance && left > 1e-5f) {
        // The highest speed that can still brake to zero in the distance left. With acceleration 8
        // and speed 1.6, braking starts at 0.16, as the root of 2 * 8 * 0.16 is 1.6.
        float most = autoBraking ? std::min(speed, std::sqrt(2 * acceleration * left)) : speed;
        wanted = way * (most / left);
    }
    auto change = wanted - _velocity;
    float size = glm::length(change), possible = acceleration * seconds;
    _velocity = size > possible ? _velocity + change * (possible / size) : wanted;

    auto step = _velocity * seconds;
    float length = glm::length(step);
    if (length == 0) return;
    // Height follows the share of the way covered: a quarter of what is left takes a quarter of
    // the climb.
    if (_hasPath && left > 1e-5f) step.y = (_destination.y - _nextPosition.y) * std::min(1.f, length / left);
    _nextPosition += step;
    if (updatePosition) transform().setPosition(_nextPosition);
    if (updateRotation) {
        auto goal = lookRotation(flat(_velocity));
        // A quaternion and its negative are the same turn, hence abs; min keeps rounding from
        // pushing acos out of its range.
        float angle = glm::degrees(2 * std::acos(std::min(1.f, std::abs(glm::dot(transform().rotation(), goal)))));
        if (angle > 0.01f)
            transform().setRotation(
                glm::slerp(transform().rotation(), goal, std::min(1.f, angularSpeed * seconds / angle)));
    }
}

}
