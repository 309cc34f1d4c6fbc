/*
 * Declares a chest whose opening is split into operations, with the places, scales, durations and
 * easings they use open to tuning. The operations share the spawned effects, so their order
 * counts: OnOpen has a charge to shrink only if OnPreOpen made one before it.
 */
#pragma once

#include "game/Board/Effects/VisualEffect.h"
#include "game/Core/Audio/SoundEffect.h"

namespace tindlewick::chests {

// Charge is taken down by OnOpen, while Glow is left for the next reset.
ENUM(PreOpenPhase, std::int32_t, Charge = 0, Glow)

/// A chest that opens in another way: something gathers in it, swells, and goes off upwards. The events of its clips
/// are bound to its operations.
class ClaimableChest : public Component {
public:
    void ResetAnimation();
    void OnImpact();
    void OnPreOpen(PreOpenPhase phase);
    Task<> OnOpen();

private:
    using Effect = effects::VisualEffectDefinition;
    Task<> Start() override;
    // Takes the effect by value, so the placing is done on a copy. The result can be null, and
    // callers that use it must check.
    SceneObject* spawn(Effect effect, const Ref<SceneObject>& place, vec3 scale) const;

    Ref<SceneObject> _top;
    Asset<audio::SoundEffect> _impactSoundEffect, _chargeSoundEffect, _openSoundEffect;
    Effect _impactEffect, _chargeEffect, _buffEffect, _novaEffect, _glowParticleEffect;
    Ref<SceneObject> _impactEffectLocation, _chargeEffectLocation, _buffEffectLocation, _novaEffectLocation,
        _glowParticleEffectLocation;
    vec3 _impactEffectScale{1}, _buffEffectScale{1}, _novaEffectScale{1};
    // Each target is used for all three axes. With these defaults the charge grows from 0 to 1 and
    // shrinks back to 0.
    float _chargeScaleUpTarget = 1, _chargeScaleUpDuration = 0.25f, _chargeScaleDownTarget = 0,
          _chargeScaleDownDuration = 0.25f;
    Ease _chargeScaleUpEase = Ease::Linear, _chargeScaleDownEase = Ease::Linear;
    Ref<SceneObject> _glowCube;
    // Height only: by default from 0.45 to 1.
    float _glowCubeYScaleStart = 0.45f, _glowCubeYScaleTarget = 1, _glowCubeScaleDuration = 0.2f;
    Ease _glowCubeScaleEase = Ease::Linear;
    FIELDS(_top, _impactSoundEffect, _chargeSoundEffect, _openSoundEffect, _impactEffect, _chargeEffect, _buffEffect,
           _novaEffect, _glowParticleEffect, _impactEffectLocation, _chargeEffectLocation, _buffEffectLocation,
           _novaEffectLocation, _glowParticleEffectLocation, _impactEffectScale, _buffEffectScale, _novaEffectScale,
           _chargeScaleUpTarget, _chargeScaleUpDuration, _chargeScaleDownTarget, _chargeScaleDownDuration,
           _chargeScaleUpEase, _chargeScaleDownEase, _glowCube, _glowCubeYScaleStart, _glowCubeYScaleTarget,
           _glowCubeScaleDuration, _glowCubeScaleEase)
    OPERATIONS(ResetAnimation, OnImpact, OnPreOpen, OnOpen)

    std::vector<Ref<SceneObject>> _instances;
    // The same object also stands in _instances, so either holder may find it destroyed.
    Ref<SceneObject> _chargeEffectInstance;
};

}
