/*
 * Keeps the effect objects at a pawn in step with its status effects. Changes of these and the
 * pawn's death lead to Refresh, which compares what holds with what _shown contains, starts or
 * ends the difference and picks the idle animation. Flare gives a single burst, and Defend sends
 * effects from the fallen to the killer.
 */
#include "game/Board/Entities/StatusVisuals.h"

#include "engine/motion/TransformTweens.h"
#include "game/Board/Entities/Animations/AnimationController.h"
#include "game/Board/Entities/Attributes.h"
#include "game/Board/Weapons/HitPoint.h"
#include "game/Board/Weapons/Projectile.h"

namespace tindlewick::entities {

DATA_ASSET(StatusEffectDatabase, SingleAsset)
COMPONENT(StatusVisuals, Component)

constexpr float change = 0.3f;

Task<> StatusVisuals::Start() {
    find<StatusEffects>()->OnChanged.add(this, [this](auto&...) { Refresh(); });
    find<Attributes>()->OnKilled.add(this, &StatusVisuals::Refresh);
    Refresh();
    co_return;
}

void StatusVisuals::Flare(wire::StatusEffectType type) {
    auto* visual = _database->Get(type);
    auto* place = visual ? find<Locations>()->Get(visual->location) : nullptr;
    if (!place) return;
    // A copy, because place and turn are set on it while the entry in the database is const.
    auto flare = visual->hit;
    flare.SetParent(place).SetRotation(lookRotation(vec3(0, 1, 0))).Instantiate();
    if (visual->hitSound) visual->hitSound->Play(transform().position());
}

// It goes by _shown, so it has to be called before Refresh has seen the death and emptied the
// slots.
void StatusVisuals::Defend(Component& attacker, const wire::Hit& hit) {
    if (hit.type != wire::HitType::Kill || &attacker.object() == &object()) return;
    for (auto& [type, shown] : _shown)
        if (auto* visual = shown ? _database->Get(type) : nullptr; visual && visual->passOn)
            PassOn(visual->passOn, &attacker.object()).forget();
}

// Both arguments come by value, since the coroutine outlasts the call. The missile may be gone
// when the flight ends, hence the Ref and the test after the wait.
Task<> StatusVisuals::PassOn(Asset<SceneObject> missile, Ref<SceneObject> to) {
    auto* flying = Instantiate(*missile, tools::middleOf(object()), quat(1, 0, 0, 0));
    Ref<tools::Projectile> curse = flying->find<tools::Projectile>();
    co_await curse->Launch(tools::hitPoint(*to, tools::middleOf(object())));
    if (curse) curse->Land(to);
}

void StatusVisuals::Refresh() {
    const bool lives = !find<Attributes>()->killed();
    auto idle = animations::Idle::Default;
    for (auto& one : enumeratorsOf<wire::StatusEffectType>().declared) {
        const auto type = wire::StatusEffectType(one.value);
        auto* visual = _database->Get(type);
        if (!visual) continue;
        const bool holds = lives && find<StatusEffects>()->Has(type);
        // The first status in the order of the enumeration whose idle is not Default wins; later
        // ones do not replace it.
        if (holds && idle == animations::Idle::Default) idle = visual->idle;
        auto& shown = _shown.slot(type);
        if (holds && !shown) {
            auto* place = find<Locations>()->Get(visual->location);
            shown = visual->effect && place ? Instantiate(*visual->effect, place) : nullptr;
            if (shown) {
                shown->transform().setLocalScale(vec3(0));
                tweenLocalScale(shown->transform(), vec3(1), change);
            }
            if (visual->sound) visual->sound->Play(transform().position());
        } else if (!holds && shown) {
            auto end = visual->end;
            end.SetPosition(shown->transform().position()).SetRotation(lookRotation(vec3(0, 1, 0))).Instantiate();
            if (visual->endSound) visual->endSound->Play(transform().position());
            tweenLocalScale(shown->transform(), vec3(0), change);
            // The slot is empty at once, so the same status can begin anew while the old object
            // still shrinks for 0.3 seconds.
            Destroy(std::exchange(shown, nullptr), change);
        }
    }
    if (auto* controller = find<animations::AnimationController>()) controller->SetIdle(idle);
}

}
