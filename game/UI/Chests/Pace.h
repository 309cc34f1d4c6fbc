#pragma once

#include "engine/motion/Ease.h"
#include "engine/scene/SceneObject.h"

namespace tindlewick::chests {

/// How fast things move on a stage. Whoever taps while something moves hurries it, until it has come to rest.
class Pace : public Component {
public:
    void Hurry() { _now = _hurried; }
    void Rest() { _now = 1; }
    float speed() const { return _now; }

    Task<> Wait(float seconds);
    /// Shows shares of a way, from 0 to 1. It ends early where what moves is gone.
    Task<> Move(Ref<SceneObject> moved, float seconds, Ease ease, std::function<void(float share)> show);

private:
    float _hurried = 3;
    FIELDS(_hurried)
    float _now = 1;
};

}
