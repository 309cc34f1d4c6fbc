/*
 * Plays the blows on an obstacle and its end. Damage only changes the hitpoints and tells
 * listeners; Hit and Destroy are called separately and read them, so the damage has to come first
 * for the right model and debris. Setup must precede Destroy, which asks the obstacle whether it
 * explodes.
 */
#include "game/Board/Entities/Destructible.h"

#include "engine/motion/TransformTweens.h"
#include "game/Board/Entities/Explosive.h"
#include "game/Board/Entities/Overhead/ObstacleOverhead.h"

namespace tindlewick::entities {

COMPONENT(Destructible, Component)

void Destructible::Setup(Obstacle& obstacle, const board::DestructibleObstacleBehaviour& parameters) {
    _obstacle = &obstacle;
    _maxHitpoints = parameters.maxHitpoints, _hitpoints = parameters.hitpoints;
    if (_overhead) _overhead->Init(*this);
}

Task<> Destructible::Start() {
    if (auto* damageable = find<Damageable>()) damageable->OnDamage.add(this, &Destructible::HandleDamage);
    co_return;
}

ObstacleState Destructible::state() const {
    // Full comes first, so with 1 of 1 it is Intact. With a maximum of 3, it is Damaged at 2 and
    // Critical from 1 down.
    return _hitpoints == _maxHitpoints ? ObstacleState::Intact
           : _hitpoints < 2            ? ObstacleState::Critical
                                       : ObstacleState::Damaged;
}

void Destructible::HandleDamage(int /*amount*/, int hitpoints) {
    // The new value is stored before listeners run, so state() and destroyed() already fit it.
    OnHitpointsUpdated(std::exchange(_hitpoints, hitpoints), hitpoints);
}

Task<> Destructible::Hit() {
    co_await scope.join();
    auto& place = _model->transform();
    auto moved = shakePosition(place, _hitShakeDuration, {.strength = _hitShakePositionStrength});
    auto turned = shakeRotation(place, _hitShakeDuration, {.strength = _hitShakeRotationStrength});
    const auto where = _hitLocation->transform().position();
    auto splinters = _hitEffect;
    splinters.SetPosition(where).SetRotation(lookRotation(vec3(0, 1, 0))).Instantiate();
    if (_hitSoundEffect) _hitSoundEffect->Play(where);
    if (auto& debris = destroyed() ? _destroyDebrisSoundEffect : _hitDebrisSoundEffect) debris->Play(where);
    // A state without a model of its own keeps the one shown.
    if (auto* model = _states.find(state())) _model->setModel(model->get());
    co_await All({moved.ToPromise(), turned.ToPromise()});
}

Task<> Destructible::Destroy() {
    if (_overhead) _overhead->Hide();
    if (auto* explosive = _obstacle->explosive()) {
        // The explosion may outlast the blow, so it goes on detached and removes the object
        // itself. The lambda takes parameters, not captures: those live on in the coroutine, while
        // captures would go with the temporary lambda.
        [](Ref<SceneObject> object, Task<> explosion) -> Task<> {
            co_await explosion;
            tindlewick::Destroy(object);
        }(&object(), explosive->Explode())
                                                             .forget();
        co_return co_await Hit();
    }
    auto hit = Hit();
    auto& place = _model->transform();
    Sequence vanishing;
    // By default it swells to 1.1 times its size in 0.04 seconds, then shrinks to nothing in
    // another 0.04.
    vanishing.Append(
        tweenLocalScale(place, place.localScale() * 1.1f, _destroyScaleDuration * _destroyScalePulseDurationPercentage)
            .ease(Ease::OutQuad));
    vanishing.Append(tweenLocalScale(place, vec3(0), _destroyScaleDuration * _destroyScaleShrinkDurationPercentage)
                         .ease(Ease::InQuad));
    auto dust = _destroyEffect;
    dust.SetPosition(_hitLocation->transform().position()).SetRotation(lookRotation(vec3(0, 1, 0))).Instantiate();
    co_await All({hit, vanishing.ToPromise()});
    // Waits for shake and shrinking, as both still move the model. The member Destroy hides the
    // free function, hence the full name.
    tindlewick::Destroy(&object());
}

}
