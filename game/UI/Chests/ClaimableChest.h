#pragma once

#include "engine/graphics/Camera.h"
#include "game/Board/Effects/VisualEffect.h"
#include "game/Core/Audio/SoundEffect.h"
#include "game/UI/Chests/ChestAnimation.h"
#include "game/UI/Chests/Pace.h"

namespace tindlewick::chests {

/// From the middle outwards, now on one side, now on the other: 0.5, 0.3, 0.7, 0.1, 0.9 of five.
float ComputeOscillatingT(int index, int amount);
/// A point of the picture, 0 to 1 from the lower left corner and beyond, that far in front of the camera.
vec3 ViewportToWorld(const Camera& camera, vec2 place, float distance);

/// A chest on its stage: it falls, knocks, bursts open and throws its lights out of the picture.
class BasicClaimableChest : public Component {
public:
    bool soundEnabled = false;    ///< one to look at is silent

    Task<> Fall();
    /// As soon as it stands; ends when its lights are gone. The best thing in it colours what breaks out, and each
    /// light has the colour of what it carries.
    Task<> OpenWith(std::vector<Color> lights, Color best);
    Task<> CloseAndDisappear();
    void Deactivate();    ///< gone at once

    Event<> OnOpenStart, OnOpenImpact, OnOpenItems;

private:
    using Effect = effects::VisualEffectDefinition;
    using Sound = Asset<audio::SoundEffectDefinition>;
    using Events = ClaimableChestAnimationEvents;

    void Created() override;
    void Update() override;
    void HandleImpact();
    void HandleRattle(Events::Side side);
    void HandleOpen(Events::OpenPhase phase);
    void HandleOpenStart();
    void HandleOpenImpact();
    Task<> HandleOpenItems();
    Task<> ThrowOrb(int index);
    void HandleClose();
    void HandleHide();
    void play(const Sound& sound) const;
    SceneObject* spawn(Effect effect, const SceneObject& place, vec3 forward) const;
    void shine(float strength, float seconds);
    void dropAfterGlow();
    void stopWaiting();

    Ref<SceneObject> _impactLocation, _glowLocation, _burstLocation, _itemOrbSpawnLocation, _afterGlowEffectLocation,
        _hideEffectLocation;
    Effect _waitEffect, _impactVisualEffectDefinition, _sparkVisualEffectDefinition, _glowVisualEffectDefinition,
        _burstVisualEffectDefinition, _itemOrbEffectDefinition, _afterGlowEffectDefinition, _hideVisualEffectDefinition;
    Sound _impactSoundEffectDefinition, _rattleSoundEffectDefinition, _glowSoundEffectDefinition,
        _openSoundEffectDefinition, _burstSoundEffectDefinition, _itemOrbSoundEffectDefinition,
        _closeSoundEffectDefinition, _hideSoundEffectDefinition;
    Bounds _sparkRightSpawnRect, _sparkLeftSpawnRect;    // as the chest sees them
    Ref<Lamp> _light;                                    // from inside
    float _glowStrength = 0.35f, _burstStrength = 1.2f, _openStrength = 0.8f;
    float _glowEffectScaleDownDuration = 0.5f;
    Ease _glowEffectScaleDownEasing = Ease::Linear;
    vec2 _itemOrbDestinationOffscreenOffset{0.1f};
    float _itemOrbSpawnDelay = 0.1f, _itemOrbMoveDuration = 0.2f, _itemOrbAfterDelay = 2;
    Ease _itemOrbMoveEasing = Ease::Linear;
    float _afterGlowCloseYOffset = 0.25f, _afterGlowCloseDuration = 0.1f;
    Ease _afterGlowCloseEasing = Ease::Linear;
    FIELDS(_impactLocation, _glowLocation, _burstLocation, _itemOrbSpawnLocation, _afterGlowEffectLocation,
           _hideEffectLocation, _waitEffect, _impactVisualEffectDefinition, _sparkVisualEffectDefinition,
           _glowVisualEffectDefinition, _burstVisualEffectDefinition, _itemOrbEffectDefinition,
           _afterGlowEffectDefinition, _hideVisualEffectDefinition, _impactSoundEffectDefinition,
           _rattleSoundEffectDefinition, _glowSoundEffectDefinition, _openSoundEffectDefinition,
           _burstSoundEffectDefinition, _itemOrbSoundEffectDefinition, _closeSoundEffectDefinition,
           _hideSoundEffectDefinition, _sparkRightSpawnRect, _sparkLeftSpawnRect, _light, _glowStrength, _burstStrength,
           _openStrength, _glowEffectScaleDownDuration, _glowEffectScaleDownEasing, _itemOrbDestinationOffscreenOffset,
           _itemOrbSpawnDelay, _itemOrbMoveDuration, _itemOrbAfterDelay, _itemOrbMoveEasing, _afterGlowCloseYOffset,
           _afterGlowCloseDuration, _afterGlowCloseEasing)

    Ref<ClaimableChestAnimationController> _animationController;
    Ref<Pace> _pace;
    Ref<Camera> _itemCamera;
    Promise<> _openPromise;
    std::vector<Color> _lights{};
    Color _best;
    Ref<SceneObject> _waiting, _glowEffectInstance, _afterGlowEffectInstance;
};

}
