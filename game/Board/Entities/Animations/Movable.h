#pragma once

#include "engine/motion/TransformTweens.h"
#include "engine/physics/NavAgent.h"

namespace tindlewick::animations {

/// Walks an entity over the squares of a path: from corner to corner, and exactly onto the last one.
class Movable : public Component {
public:
    /// Ends at arrival, after its time limit, or when another walk begins, and never fails.
    Task<> Move(std::vector<vec3> path);
    Task<> Move(vec3 position, float stoppingDistance, float speedPercentage);

    Event<> OnStartedMoving, OnStoppedMoving;
    bool IsMoving() const { return _isMoving; }
    quat InitialRotation{1, 0, 0, 0};    ///< how it stood when it came; abilities turn it back
    std::vector<vec3> PathToTargets(std::vector<vec3>& path) const;

protected:
    void Created() override { _navAgent = find<NavAgent>(); }
    Task<> Start() override;

private:
    Task<> MoveInternal(std::vector<vec3> targets);

    float _defaultStoppingDistance = 1.5f, _defaultSpeedPercentage = 0.75f;
    float _lastStoppingDistance = 0.25f, _lastSpeedPercentage = 0.01f;
    float _positionCorrectionDistance = 0.05f, _positionCorrectionDuration = 0.2f;
    Ease _positionCorrectionEasing = Ease::Linear;
    float _timeout = 20;
    FIELDS(OnStartedMoving, OnStoppedMoving, _defaultStoppingDistance, _defaultSpeedPercentage, _lastStoppingDistance,
           _lastSpeedPercentage, _positionCorrectionDistance, _positionCorrectionDuration, _positionCorrectionEasing,
           _timeout)

    Ref<NavAgent> _navAgent;
    bool _isMoving = false, _arrived = false;
    int _walks = 0;    // begun so far
};

}
