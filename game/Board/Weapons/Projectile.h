#pragma once

#include "engine/graphics/Trail.h"
#include "game/Core/Audio/SoundEffect.h"

namespace tindlewick::tools {

/// Something on its way to a target: an arrow, a thrown mace, a bolt of light. It flies the arc that gravity would give
/// it, and always arrives.
class Projectile : public Component {
public:
    struct Course {
        vec3 velocity{0};    ///< at the start
        float seconds = 0;
    };
    Course ComputeInitialPhysicsState(vec3 target, std::optional<float> heightModifier = {}) const;

    Task<> Launch(vec3 target, std::optional<float> heightModifier = {});
    void Hurry(float factor) { _pace *= factor; }
    float progress() const { return _progress; }    ///< of the flight, 0 to 1
    void Land(Ref<SceneObject> target);             ///< sticks in it or, without one, in the ground

private:
    Task<> Start() override;

    float _heightModifierDistanceFactor = 0.01f;    // how much higher the arc is for each square of distance
    float _pace = 1;                                // how much faster it flies than it would fall
    float _length = 0;                              // from its middle to its tip
    float _spin = 0;                                // turns a second, head over heels
    bool _sticks = false;
    float _destroyAfterImpact = 2.5f;
    Maybe<SceneObject> _model;
    Asset<audio::SoundEffect> _flightSound;    // of a flight that lasts long enough to hear it
    FIELDS(_heightModifierDistanceFactor, _pace, _length, _spin, _sticks, _destroyAfterImpact, _model, _flightSound)

    float _progress = 0;
};

}
