/*
 * Plays the opening of a chest in steps that are called from outside. OnImpact and OnPreOpen spawn
 * effects, and OnOpen stretches the glow cube, sends two effects upwards and shrinks the charge
 * away. OnPreOpen leaves the charge for OnOpen in a member and keeps a list of what it spawned,
 * which ResetAnimation clears when it puts the chest back to its start.
 */
#include "game/UI/Chests/ChargingChest.h"

#include "engine/motion/TransformTweens.h"

namespace tindlewick::chests {

COMPONENT(ClaimableChest, Component)

Task<> ClaimableChest::Start() {
    ResetAnimation();
    return {};
}

void ClaimableChest::ResetAnimation() {
    // A charge that OnOpen has already destroyed still stands in this list, hence the check.
    for (auto& effect : std::exchange(_instances, {}))
        if (effect) Destroy(effect.get());
    transform().setLocalPosition(vec3(0));
    _top->transform().setLocalRotation(quat(1, 0, 0, 0));
    // Only the height is reset; x and z keep what the scene gave them.
    auto size = _glowCube->transform().localScale();
    size.y = _glowCubeYScaleStart;
    _glowCube->transform().setLocalScale(size);
}

SceneObject* ClaimableChest::spawn(Effect effect, const Ref<SceneObject>& place, vec3 scale) const {
    return effect.SetParent(place).SetPosition(vec3(0)).SetScale(scale).Instantiate();
}

void ClaimableChest::OnImpact() {
    spawn(_impactEffect, _impactEffectLocation, _impactEffectScale);
    if (_impactSoundEffect) _impactSoundEffect->Play(*_impactEffectLocation);
    if (_chargeSoundEffect) _chargeSoundEffect->Play(*_chargeEffectLocation);
}

void ClaimableChest::OnPreOpen(PreOpenPhase phase) {
    const bool isCharge = phase == PreOpenPhase::Charge;
    // The charge starts at nothing and is grown below, while the glow appears at full size.
    auto* effect = isCharge ? spawn(_chargeEffect, _chargeEffectLocation, vec3(0))
                            : spawn(_glowParticleEffect, _glowParticleEffectLocation, vec3(1));
    if (!effect) return;
    _instances.push_back(effect);
    if (!isCharge) return;
    _chargeEffectInstance = effect;
    tweenLocalScale(effect->transform(), vec3(_chargeScaleUpTarget), _chargeScaleUpDuration).ease(_chargeScaleUpEase);
}

Task<> ClaimableChest::OnOpen() {
    co_await scope.join();
    auto size = _glowCube->transform().localScale();
    size.y = _glowCubeYScaleTarget;
    tweenLocalScale(_glowCube->transform(), size, _glowCubeScaleDuration).ease(_glowCubeScaleEase);
    if (_openSoundEffect) _openSoundEffect->Play(*_novaEffectLocation);
    const auto upwards = lookRotation(vec3(0, 1, 0));
    for (auto* effect : {spawn(_novaEffect, _novaEffectLocation, _novaEffectScale),
                         spawn(_buffEffect, _buffEffectLocation, _buffEffectScale)})
        if (effect) effect->transform().setRotation(upwards);
    if (!_chargeEffectInstance) co_return;
    auto charge = _chargeEffectInstance;
    co_await tweenLocalScale(charge->transform(), vec3(_chargeScaleDownTarget), _chargeScaleDownDuration)
        .ease(_chargeScaleDownEase);
    // A reset during the shrinking destroys the charge too, so it is checked again after the wait.
    if (charge) Destroy(charge.get());
}

}
