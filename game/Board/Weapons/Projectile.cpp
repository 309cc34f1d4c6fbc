/*
 * Flies an object along a ballistic arc and then leaves it in its target or hides it. Launch
 * detaches it, works out the course once and lets a tween place it by elapsed time, so the end
 * point doesn't depend on the frame rate. Land is a separate call for the caller to make after the
 * flight.
 */
#include "game/Board/Weapons/Projectile.h"

#include "engine/graphics/ParticleSystem.h"
#include "engine/motion/Tween.h"
#include "game/Board/Entities/Locations.h"

namespace tindlewick::tools {

COMPONENT(Projectile, Component)

constexpr float gravity = 9.81f, lowestArc = 0.1f, heardFlight = 0.3f;

static void shine(const SceneObject& object, bool emitting) {
    for (auto* trail : object.findAllBelow<Trail>()) trail->setEmitting(emitting);
}

Task<> Projectile::Start() {
    // Trails rest until the launch; if the flight is already under way when Start runs, they stay
    // on.
    if (_progress == 0) shine(object(), false);
    return {};
}

// Its highest point lies a little above the target, and never below the start.
Projectile::Course Projectile::ComputeInitialPhysicsState(vec3 target, std::optional<float> heightModifier) const {
    const auto way = target - transform().position();
    const float reach = glm::length(vec2(way.x, way.z));
    // The arc grows with the distance twice: for a level target 5 away, 5 * 0.01 * 5 gives 0.25,
    // and the flight takes about 0.45 s.
    const float arc = heightModifier.value_or(glm::length(way) * _heightModifierDistanceFactor) * reach;
    const float height = std::max(way.y + std::max(arc, lowestArc), 0.f);
    // Time to rise plus time to fall. The height is at least lowestArc above the target, so the
    // sum is never zero and the divisions below hold. For a target 2 below, the height is 0 and it
    // starts out level.
    const float seconds = std::sqrt(2 * height / gravity) + std::sqrt(2 * (height - way.y) / gravity);
    return {vec3(way.x / seconds, std::sqrt(2 * gravity * height), way.z / seconds), seconds};
}

Task<> Projectile::Launch(vec3 target, std::optional<float> heightModifier) {
    co_await scope.join();
    object().setParent(nullptr, true);
    shine(object(), true);
    const auto from = transform().position();
    const auto whole = ComputeInitialPhysicsState(target, heightModifier);
    // A first course gives the direction at arrival; the second ends short of the target by the
    // scaled length, so that the tip and not the middle meets it.
    const auto ahead = glm::normalize(whole.velocity - vec3(0, gravity * whole.seconds, 0));
    const auto course = ComputeInitialPhysicsState(target - ahead * (_length * transform().scale().x), heightModifier);
    auto show = [this, from, course](float progress) {
        const float seconds = progress * course.seconds;
        const auto fallen = vec3(0, -gravity * seconds, 0);
        transform().setPosition(from + (course.velocity + fallen * 0.5f) * seconds);
        transform().setRotation(lookRotation(course.velocity + fallen) * fromEuler({360 * _spin * seconds, 0, 0}));
        _progress = progress;
    };
    if (_flightSound && course.seconds > heardFlight) _flightSound->Play(object());
    // Linear, because the course already contains the acceleration. The pace shortens the time but
    // not the arc, and is read once here, so Hurry has to come before.
    co_await tweenTo([] { return 0.f; }, show, 1, course.seconds / _pace).ease(Ease::Linear).target(this);
}

void Projectile::Land(Ref<SceneObject> target) {
    shine(object(), false);
    auto* locations = _sticks && target ? target->find<entities::Locations>() : nullptr;
    auto* chest = locations ? locations->Get(entities::RiggedLocation::Chest) : target.get();
    // Without a target, a sticking missile stays visible where it came down. One that should stick
    // but finds no chest location is hidden, like those that don't stick.
    if (_sticks && chest) object().setParent(chest, true);
    else if (!_sticks || target) SetActiveSafe(_model, false);
    if (!_sticks)
        for (auto* tail : object().findAllBelow<ParticleSystem>()) tail->Stop();
    Destroy(&object(), _destroyAfterImpact);
}

}
