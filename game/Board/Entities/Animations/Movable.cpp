/*
 * Turns a path of squares into its corners, sends the navigation agent to them one after another,
 * and settles the entity on the last point. Move supervises: it holds MoveInternal as a task and
 * ends when that is finished, time is up or a newer walk has begun. _walks tells the walks apart,
 * and _arrived tells whether the targets were reached or the entity still has to be placed.
 */
#include "game/Board/Entities/Animations/Movable.h"

namespace tindlewick::animations {

COMPONENT(Movable, Component)

Task<> Movable::Start() {
    InitialRotation = transform().rotation();
    if (_navAgent) _navAgent->autoBraking = true;
    co_return;
}

// Changes the caller's path too: the present position goes in front, so that the first leg has a
// direction. From (0,0,0), the path (1,0,0), (2,0,0), (2,0,1) gives the targets (2,0,0) and
// (2,0,1).
std::vector<vec3> Movable::PathToTargets(std::vector<vec3>& path) const {
    std::vector<vec3> targets;
    if (path.empty()) return targets;
    path.insert(path.begin(), object().transform().position());
    std::optional<vec3> before;
    for (std::size_t i = 0; i + 1 < path.size(); ++i) {
        auto way = path[i + 1] - path[i];
        float length = glm::length(way);
        vec3 direction = length > 1e-5f ? way / length : vec3(0);
        // Rounded so that a start slightly off centre makes no corner: (0.995, 0, 0.0995) becomes
        // (1, 0, 0).
        for (int k = 0; k < 3; ++k) direction[k] = std::nearbyint(direction[k]);
        if (before && glm::dot(direction - *before, direction - *before) >= 1e-10f) targets.push_back(path[i]);
        before = direction;
    }
    targets.push_back(path.back());
    return targets;
}

Task<> Movable::Move(std::vector<vec3> path) {
    if (path.empty()) co_return;
    auto end = path.back();
    auto targets = PathToTargets(path);
    guarded([&] { OnStartedMoving(); });    // whoever fails there stops nobody's walk
    _isMoving = true;

    const int number = ++_walks;
    _arrived = false;
    double latest = Application::current().time() + double(_timeout);
    Held walk(MoveInternal(std::move(targets)));    // a walk that takes too long ends here
    auto isSentElsewhere = [&] { return !alive() || _walks != number; };
    co_await Until([&] { return walk.IsFinished() || isSentElsewhere() || Application::current().time() >= latest; },
                   0);
    if (isSentElsewhere()) co_return;    // the newer walk ends it, at its own goal

    if (!_arrived) transform().setPosition(end);
    _isMoving = false;
    if (_navAgent) {
        _navAgent->Stop();
        _navAgent->ResetPath();
    }
    guarded([&] { OnStoppedMoving(); });
}

// By default a corner counts as passed within 1.5 and at 75% of full speed or less, the last
// target within 0.25 and at 1%. The targets must not be empty, as the last one is read at the end.
Task<> Movable::MoveInternal(std::vector<vec3> targets) {
    for (std::size_t i = 0; i < targets.size(); ++i) {
        bool last = i + 1 == targets.size();
        co_await Move(targets[i], last ? _lastStoppingDistance : _defaultStoppingDistance,
                      last ? _lastSpeedPercentage : _defaultSpeedPercentage);
    }
    // Set before the correction, which is not awaited: Move can end while the tween still runs.
    _arrived = true;
    if (alive() && glm::distance(transform().position(), targets.back()) >= _positionCorrectionDistance)
        tweenPosition(transform(), targets.back(), _positionCorrectionDuration).ease(_positionCorrectionEasing);
}

Task<> Movable::Move(vec3 position, float stoppingDistance, float speedPercentage) {
    if (_navAgent) {
        _navAgent->stoppingDistance = stoppingDistance;
        _navAgent->setDestination(position);
    }
    // The remaining distance is read only once the path is no longer pending. Without an agent
    // none of these waits holds, and the tween in MoveInternal does the moving.
    co_await While([&] { return _navAgent && _navAgent->pathPending(); }, 0);
    co_await Until([&] { return !_navAgent || _navAgent->remainingDistance() <= _navAgent->stoppingDistance; }, 0);
    co_await Until(
        [&] { return !_navAgent || glm::length(_navAgent->velocity()) <= speedPercentage * _navAgent->speed; }, 0);
}

}
