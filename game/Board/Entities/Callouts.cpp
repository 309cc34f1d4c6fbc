/*
 * Makes a pawn heard: Callouts answers events of the components beside it with voices and effects,
 * and Footsteps answers the step events of its clips with a sound for the ground below. Both
 * subscribe in Start and do the rest from their listeners. A sound whose effect or body location
 * is missing is left out.
 */
#include "game/Board/Entities/Callouts.h"

#include "engine/physics/Collider.h"
#include "game/Board/Entities/Animations/AnimationEvents.h"
#include "game/Board/Entities/Animations/Movable.h"
#include "game/Board/Entities/Attributes.h"
#include "game/Board/Entities/Locations.h"
#include "game/Board/Entities/Parts.h"

namespace tindlewick::entities {

COMPONENT(Callouts, Component)
COMPONENT(Footsteps, Component)

Task<> Callouts::Start() {
    _locations = find<Locations>();
    // Selectable and the other components that Start subscribes to must be on the entity, as their
    // pointers are used straight away.
    auto& selectable = *find<Selectable>();
    selectable.OnSelected.add(this, [this] {
        auto* head = _locations->Get(StaticLocation::Head);
        if (!_selection || !head) return;
        // Kept so that deselecting can stop the greeting midway.
        _greeting = _selection->GetController(*head);
        if (_greeting) _greeting->Play().forget();
    });
    selectable.OnDeselected.add(this, [this] {
        if (_greeting) _greeting->Stop();
    });
    find<animations::Movable>()->OnStartedMoving.add(this, [this] {    // heard from where it sets out
        auto* head = _locations->Get(RiggedLocation::Head);
        if (_moving && head) _moving->Play(head->transform().position());
    });
    find<Attacker>()->OnAttack.add(this, [this](auto&) { Say(_attack); });
    // A blow that leaves no hitpoints gets the death sound instead of the hit sound, and so does
    // one to a pawn already killed.
    find<Damageable>()->OnDamage.add(
        this, [this](int, int hitpoints) { Say(hitpoints < 1 || find<Attributes>()->killed() ? _death : _hit); });
    find<Healable>()->OnHeal.add(this, &Callouts::HandleHeal);
    find<animations::PawnAnimationEventsHandler>()->OnPawnActionEnd.add(this, [this](auto& params) {
        // The fallen are gone before the sound is.
        if (_flameOut && params->For(animations::AnimationType::Death)) _flameOut->Play(transform().position());
    });
    co_return;
}

void Callouts::Say(const Asset<audio::SoundEffect>& effect) const {
    auto* head = _locations->Get(RiggedLocation::Head);
    if (effect && head) effect->Play(*head);
}

Task<> Callouts::HandleHeal(int amount, int /*hitpoints*/) {
    co_await scope.join();
    if (!amount) co_return;
    // The delay is set in seconds and waited in milliseconds: 0.5 becomes 500.
    co_await Delay(int(_healDelay * 1000));
    Say(_heal);
}

Task<> Footsteps::Start() {
    find<animations::MiscAnimationEventsHandler>()->OnFootstep.add(this, [this](auto&) { PlayFootstep(); });
    co_return;
}

void Footsteps::PlayFootstep() const {
    auto* feet = find<Locations>()->Get(StaticLocation::Feet);
    if (!feet) return;
    const auto at = feet->transform().position();
    // The table may lack this ground or hold an empty entry for it; either way the step is silent.
    if (auto* effect = _footstepEffects.find(GetGround(at)); effect && *effect) (*effect)->Play(at);
}

// Looks one unit straight down from the given point, on the ground layer only. Nothing there, or
// an object without Ground, gives None, which PlayFootstep looks up like any other ground.
GroundType Footsteps::GetGround(vec3 location) const {
    auto below = Raycast(location, {0, -1, 0}, 1, _groundLayer);
    auto* ground = below ? below->object()->find<Ground>() : nullptr;
    return ground ? ground->Value() : GroundType::None;
}

}
