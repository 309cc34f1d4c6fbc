#pragma once

#include "engine/scene/SceneObject.h"

namespace tindlewick {

/// Steers over a plane to a destination, and brakes before it. It moves its object, or, with both updates off, only
/// says where the object should be: whoever moves it then writes the place back.
class NavAgent : public Component {
public:
    void setDestination(vec3 destination);    ///< and goes on, if it was stopped
    vec3 destination() const { return _destination; }
    void Stop() { _isStopped = true; }
    void Resume() { _isStopped = false; }
    void ResetPath() { _hasPath = _pathPending = false; }

    bool pathPending() const { return _pathPending; }    ///< until the next frame's steering
    float remainingDistance() const;
    vec3 velocity() const { return _velocity; }
    vec3 nextPosition() const { return _nextPosition; }
    void setNextPosition(vec3 position) { _nextPosition = position; }

    float speed = 1.6f, acceleration = 8, angularSpeed = 360;    ///< squares and degrees a second
    float stoppingDistance = 0;
    bool autoBraking = true, updatePosition = true, updateRotation = true;

protected:
    void Enabled() override;

private:
    friend class NavAgents;
    void steer(float seconds);
    FIELDS(speed, acceleration, angularSpeed, stoppingDistance, autoBraking, updatePosition, updateRotation)

    vec3 _destination{0}, _nextPosition{0}, _velocity{0};
    bool _hasPath = false, _pathPending = false, _isStopped = false;
};

}
