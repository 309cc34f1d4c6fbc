/*
 * Drives a chest through its clips: the tasks trigger animations, and the events those clips raise
 * come back to the Handle methods, which play sounds, spawn effects and fade the light inside.
 * OpenWith stores the colours before it triggers the opening, because the start, impact and items
 * phases read them. HandleOpenItems then resolves the promise on which OpenWith waits. Effects
 * that a later moment has to remove are kept in members, and the light's strength is shared by the
 * handlers through shine.
 */
#include "game/UI/Chests/ClaimableChest.h"

#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Trail.h"
#include "engine/motion/TransformTweens.h"
#include "game/Kit/Stages/Turntable.h"

namespace tindlewick::chests {

COMPONENT(BasicClaimableChest, Component)

float ComputeOscillatingT(int index, int amount) {
    // Integer division pairs the indices, so 1 and 2 lie equally far from the middle. Of four the
    // results are 0.5, 0.25, 0.75 and 0: index 3 gives 0.5 - 2/4. The amount must not be zero.
    const float way = float((index + 1) / 2) / float(amount);
    return 0.5f + (index % 2 == 0 ? way : -way);
}

vec3 ViewportToWorld(const Camera& camera, vec2 place, float distance) {
    // Screen pixels count downwards, so y is turned over: a place at y 1.1 becomes -0.1 of the
    // height, just above the upper edge.
    return camera.screenToWorld(vec2(place.x, 1 - place.y) * vec2(camera.pixels()), distance);
}

void BasicClaimableChest::Created() {
    _animationController = find<ClaimableChestAnimationController>();
    _pace = findAbove<Pace>();
    _itemCamera = &findAbove<stages::Turntable>()->camera();
    auto& events = *find<Events>();
    events.OnImpact.add(this, &BasicClaimableChest::HandleImpact);
    events.OnRattle.add(this, &BasicClaimableChest::HandleRattle);
    events.OnOpen.add(this, &BasicClaimableChest::HandleOpen);
    events.OnClose.add(this, &BasicClaimableChest::HandleClose);
    events.OnHide.add(this, &BasicClaimableChest::HandleHide);
    _light->strength = 0;
}

// Clips take their speed from the same pace as the waits and moves below, so that orbs and
// animation stay in step when it changes.
void BasicClaimableChest::Update() { _animationController->setSpeed(_pace->speed()); }

// ---- what others ask of it ----------------------------------------------------------------------------------------
Task<> BasicClaimableChest::Fall() {
    co_await scope.join();
    co_await _animationController->TriggerFall();
}

Task<> BasicClaimableChest::OpenWith(std::vector<Color> lights, Color best) {
    co_await scope.join();
    // Replaced before the clip is triggered, since HandleOpenItems copies the promise it finds
    // here. A second opening must not end on the first one's result.
    _openPromise = {};
    _lights = std::move(lights);
    _best = best;
    // The chest may still be falling when it is asked to open.
    co_await Until([this] { return _animationController->IsActive(ClaimableChestAnimation::Idle); }, 0);
    co_await _animationController->TriggerOpen();
    // The trigger alone doesn't tell when the orbs have flown; this waits for them and for the
    // pause that follows.
    co_await _openPromise;
}

Task<> BasicClaimableChest::CloseAndDisappear() {
    co_await scope.join();
    co_await _animationController->TriggerClose();
    co_await _animationController->TriggerHide();
    Deactivate();
}

// Needs no clip to run: the light goes out in no time and the kept effects are destroyed.
// CloseAndDisappear ends here too, when some of them may be gone already, which both helpers allow
// for.
void BasicClaimableChest::Deactivate() {
    _animationController->TriggerCancel();
    shine(0, 0);
    dropAfterGlow();
    stopWaiting();
}

void BasicClaimableChest::stopWaiting() {
    // The member is emptied as it is read, so a repeated call finds nothing to destroy.
    if (_waiting) Destroy(std::exchange(_waiting, {}));
}

// ---- the moments of its clips -------------------------------------------------------------------------------------
void BasicClaimableChest::play(const Sound& sound) const {
    if (soundEnabled && sound) sound->Play();
}

// The effect becomes a sibling of the chest, not its child, so it doesn't follow the chest's own
// movement. It is taken by value because the setters are chained on it.
SceneObject* BasicClaimableChest::spawn(Effect effect, const SceneObject& place, vec3 forward) const {
    return effect.SetPosition(place.transform().position())
        .SetRotation(lookRotation(forward))
        .SetParent(object().parent())
        .Instantiate(Effect::Space::World);
}

// From nearly white, where it burns, to the colour itself.
static SceneObject* tint(SceneObject* effect, Color color) {
    const Color white{1, 1, 1, 1};
    // Without an effect the list is empty and null is returned, so callers can wrap spawn without
    // a check.
    for (auto* particles : effect ? effect->findAllBelow<ParticleSystem>() : std::vector<ParticleSystem*>()) {
        const bool isLight = particles->form == ParticleForm::Glow || particles->form == ParticleForm::Ray;
        // Pure red starts as (1, 0.2, 0.2) in glows and rays, and as the paler (1, 0.6, 0.6) in
        // other particles.
        particles->startColor = mix(color, white, isLight ? 0.2f : 0.6f);
        if (particles->startColorTo) particles->startColorTo = color;
    }
    for (auto* trail : effect ? effect->findAllBelow<Trail>() : std::vector<Trail*>())
        trail->colors.keys = {{0, mix(color, white, 0.7f)}, {0.3f, color}, {1, color.withAlpha(0)}};
    return effect;
}

void BasicClaimableChest::shine(float strength, float seconds) {
    // An older fade would go on writing the strength against the new one. The new fade starts from
    // whatever strength the light has now.
    killTweens(_light.get());
    tweenTo([this] { return _light->strength; }, [this](float now) { _light->strength = now; }, strength, seconds)
        .target(_light.get());
}

void BasicClaimableChest::HandleImpact() {
    play(_impactSoundEffectDefinition);
    spawn(_impactVisualEffectDefinition, *_impactLocation, _impactLocation->transform().forward());
    stopWaiting();
    // soundEnabled also decides whether the waiting effect appears, so a chest that is only looked
    // at stays without it.
    if (soundEnabled) _waiting = spawn(_waitEffect, *_glowLocation, vec3(0, 0, 1));    // this one will be opened
}

// It knocks from inside, and sparks fly where the lid has lifted.
void BasicClaimableChest::HandleRattle(Events::Side side) {
    const bool isLeft = side == Events::Side::Left;
    auto& box = isLeft ? _sparkLeftSpawnRect : _sparkRightSpawnRect;
    auto& random = Application::current().random();
    // The box is in the chest's own space: x is fixed to its high side, y and z are random within
    // it, and toWorld places the result on the stage.
    const vec3 at(box.high().x, random.range(box.low().y, box.high().y), random.range(box.low().z, box.high().z));
    play(_rattleSoundEffectDefinition);
    Effect(_sparkVisualEffectDefinition)
        .SetPosition(transform().toWorld(at))
        .SetRotation(lookRotation(_impactLocation->transform().right() * (isLeft ? -1.f : 1.f)))
        .SetParent(object().parent())
        .Instantiate(Effect::Space::World);
    shine(_glowStrength, 0.1f);
    PlanAction(
        this,
        [this] {
            // The burst may have come in the meantime. With the defaults a light driven above 0.35
            // towards 1.2 is left alone here.
            if (_light->strength <= _glowStrength) shine(0, 0.3f);
        },
        200);
}

// The items phase takes time, so its task is let go rather than awaited; OpenWith learns of its
// end through the promise.
void BasicClaimableChest::HandleOpen(Events::OpenPhase phase) {
    if (phase == Events::OpenPhase::Start) HandleOpenStart();
    else if (phase == Events::OpenPhase::Impact) HandleOpenImpact();
    else HandleOpenItems().forget();
}

void BasicClaimableChest::HandleOpenStart() {
    OnOpenStart();
    stopWaiting();
    play(_glowSoundEffectDefinition);
    // Kept because HandleOpenImpact has to shrink and destroy it.
    _glowEffectInstance =
        tint(spawn(_glowVisualEffectDefinition, *_glowLocation, _glowLocation->transform().forward()), _best);
    _light->color = _best;
    shine(_glowStrength, 0.5f);
}

void BasicClaimableChest::HandleOpenImpact() {
    OnOpenImpact();
    play(_openSoundEffectDefinition);
    play(_burstSoundEffectDefinition);
    tint(spawn(_burstVisualEffectDefinition, *_burstLocation, _burstLocation->transform().forward()), _best);
    shine(_burstStrength, 0.1f);
    if (!_glowEffectInstance) return;
    // The callbacks hold this very instance, whatever the member refers to by then, and remove it
    // whether the shrinking ends or is cut short.
    auto glow = _glowEffectInstance;
    tweenLocalScale(glow->transform(), vec3(0), _glowEffectScaleDownDuration)
        .ease(_glowEffectScaleDownEasing)
        .onKill([glow] { Destroy(glow); })
        .onComplete([glow] { Destroy(glow); });
}

Task<> BasicClaimableChest::HandleOpenItems() {
    co_await scope.join();
    OnOpenItems();
    // Copied at the start, so that this run resolves its own opening even if the member is
    // replaced while orbs fly.
    const auto opening = _openPromise;
    _afterGlowEffectInstance = tint(spawn(_afterGlowEffectDefinition, *_afterGlowEffectLocation, vec3(0, 0, 1)), _best);
    shine(_openStrength, 0.6f);
    std::vector<Task<>> orbs;
    for (int i = 0; i < int(_lights.size()); ++i) {
        orbs.push_back(ThrowOrb(i));
        co_await _pace->Wait(_itemOrbSpawnDelay);
    }
    // Orbs overlap in flight. With five lights and the default times the last leaves at 0.4 and
    // arrives at 0.6, so the promise resolves at about 2.6.
    for (auto& orb : orbs) co_await orb;
    co_await _pace->Wait(_itemOrbAfterDelay);
    opening.Resolve();
}

Task<> BasicClaimableChest::ThrowOrb(int index) {
    co_await scope.join();
    play(_itemOrbSoundEffectDefinition);
    Ref<SceneObject> orb =
        tint(spawn(_itemOrbEffectDefinition, *_itemOrbSpawnLocation, vec3(0, 0, 1)), _lights[std::size_t(index)]);
    if (!orb) co_return;
    auto& camera = _itemCamera->transform();
    const auto from = orb->transform().position();
    const float t = std::clamp(ComputeOscillatingT(index, int(_lights.size())), 0.f, 1.f);
    // With the default offset, t 0.1 and 0.9 give x 0.42 and 0.58: the orbs fan out slightly
    // around the middle and leave at y 1.1, above the picture.
    const vec2 place(0.5f + _itemOrbDestinationOffscreenOffset.x * (2 * t - 1),
                     1 + _itemOrbDestinationOffscreenOffset.y);
    // The depth is measured along the camera's forward axis, so the orb flies parallel to the
    // picture, neither nearing nor receding.
    const auto to = ViewportToWorld(*_itemCamera, place, glm::dot(from - camera.position(), camera.forward()));
    co_await _pace->Move(orb, _itemOrbMoveDuration, _itemOrbMoveEasing,
                         [=](float share) { orb->transform().setPosition(glm::mix(from, to, share)); });
    Destroy(orb, 0.5f);    // its trail still fades
}

void BasicClaimableChest::HandleClose() {
    play(_closeSoundEffectDefinition);
    shine(0, 0.2f);
    if (!_afterGlowEffectInstance) return;
    auto& glow = _afterGlowEffectInstance->transform();
    // The glow sinks before it is destroyed; dropAfterGlow checks again, since Deactivate may have
    // removed it first.
    tweenPosition(glow, glow.position() - vec3(0, _afterGlowCloseYOffset, 0), _afterGlowCloseDuration)
        .ease(_afterGlowCloseEasing)
        .onComplete([this] { dropAfterGlow(); });
}

void BasicClaimableChest::dropAfterGlow() {
    if (_afterGlowEffectInstance) Destroy(_afterGlowEffectInstance);
    _afterGlowEffectInstance = nullptr;
}

void BasicClaimableChest::HandleHide() {
    play(_hideSoundEffectDefinition);
    spawn(_hideVisualEffectDefinition, *_hideEffectLocation, vec3(0, 0, 1));
}

}
