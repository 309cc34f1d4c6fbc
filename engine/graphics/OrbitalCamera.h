#pragma once

#include "engine/graphics/Camera.h"

namespace tindlewick {

/// Draws over what is on the screen already.
class OffCamera : public Component {
protected:
    Task<> Start() override;
};

/// Keeps its object on a circle round a target, looking at it.
class FreeLook : public Component {
public:
    float horizontalAxis = 0;    ///< how far to turn in this frame, in units of `turn` degrees

private:
    void LateUpdate() override;
    Ref<SceneObject> _target;
    float _radius = 5, _height = 2, _turn = 1;
    FIELDS(_target, _radius, _height, _turn)
    float _angle = 0;
};

/// Turns the rig beside it at a constant speed.
class OrbitalCamera : public Component {
public:
    void Play() { _orbiting = true; }
    void Stop() { _orbiting = false; }

protected:
    void Created() override { _freeLook = find<FreeLook>(); }
    Task<> Start() override;
    void Update() override;

private:
    float _speed = 10;
    bool _orbitAtStart = false;
    FIELDS(_speed, _orbitAtStart)
    OPERATIONS(Play, Stop)
    Ref<FreeLook> _freeLook;
    bool _orbiting = false;
};

}
