#pragma once

#include "engine/graphics/Renderer.h"
#include "game/Board/Effects/VisualEffect.h"
#include "game/Board/Entities/Obstacle.h"
#include "game/Core/Audio/SoundEffect.h"

namespace tindlewick::entities {

class ObstacleOverheadController;

ENUM(ObstacleState, std::int32_t, Intact = 0, Damaged, Critical)

/// An obstacle that can be struck, and breaks in the end. How many points it has left is told by who plays the blow.
class Destructible : public Component {
public:
    void Setup(Obstacle& obstacle, const board::DestructibleObstacleBehaviour& parameters);

    Task<> Hit();        ///< ends when the blow has been seen
    Task<> Destroy();    ///< goes on alone where it explodes

    int hitpoints() const { return _hitpoints; }
    int maxHitpoints() const { return _maxHitpoints; }
    bool destroyed() const { return _hitpoints < 1; }
    ObstacleState state() const;
    SceneObject* hitLocation() const { return _hitLocation.get(); }
    Event<int, int> OnHitpointsUpdated;    ///< before, now

private:
    Task<> Start() override;
    void HandleDamage(int amount, int hitpoints);

    Ref<MeshRenderer> _model;
    Ref<SceneObject> _hitLocation;
    Maybe<ObstacleOverheadController> _overhead;
    Map<ObstacleState, Asset<Model>> _states;
    float _hitShakeDuration = 0.2f;
    vec3 _hitShakePositionStrength{0.1f}, _hitShakeRotationStrength{0.1f};    // squares, degrees
    float _destroyScaleDuration = 0.2f, _destroyScalePulseDurationPercentage = 0.2f,
          _destroyScaleShrinkDurationPercentage = 0.2f;
    effects::VisualEffectDefinition _hitEffect, _destroyEffect;
    Asset<audio::SoundEffect> _hitSoundEffect, _hitDebrisSoundEffect, _destroyDebrisSoundEffect;
    FIELDS(_model, _hitLocation, _overhead, _states, _hitEffect, _destroyEffect, _hitSoundEffect, _hitDebrisSoundEffect,
           _destroyDebrisSoundEffect, _hitShakeDuration, _hitShakePositionStrength, _hitShakeRotationStrength,
           _destroyScaleDuration, _destroyScalePulseDurationPercentage, _destroyScaleShrinkDurationPercentage)

    Ref<Obstacle> _obstacle;
    int _maxHitpoints = 0, _hitpoints = 0;
};

}
