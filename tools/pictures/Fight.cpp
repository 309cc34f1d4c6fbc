#include "tools/pictures/Picture.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "engine/motion/Animator.h"
#include "game/Gameplay/Entities/Animations/AnimationController.h"
#include "game/Gameplay/Tools/Weapon.h"

namespace tindlewick::pictures {
namespace {

SceneObject* figure(const std::string& kind, vec3 at, vec3 looksAt, int side) {
    auto* made = Instantiate(library().get("Pawns/" + kind));
    made->transform().setPosition(at);
    made->transform().setRotation(lookRotation(looksAt - at));
    made->find<SkinnedRenderer>()->setSide(side);
    return made;
}

/// One attack from close by, beginning in the stance that it is made from.
Task<> attack(Ref<SceneObject> attacker, Ref<SceneObject> target) {
    auto* controller = attacker->find<animations::AnimationController>();
    controller->SetStance(animations::Stance::Action, true);
    target->find<animations::AnimationController>()->SetStance(animations::Stance::Action, true);
    co_await Delay(300);
    controller->TriggerAttack();
    auto* weapon = attacker->findBelow<tools::Weapon>();
    weapon->OnImpact.add(
        weapon, [](const tools::Blow& blow) { blow.target->find<animations::AnimationController>()->TriggerHit(); });
    wire::Hit hit;
    hit.type = wire::HitType::Hit;
    co_await weapon->Use({{target, hit}});
}

void fight(const std::string& kind, float distance) {
    Instantiate(library().get("Arenas/Meadow"));
    Instantiate(library().get("Arenas/Tiles"));
    const vec3 at{7, 0, 5}, other{7, 0, 5 + distance};
    attack(figure(kind, at, other, 0), figure("Knight", other, at, 1)).forget();
    auto* camera = newObject("Camera");
    const vec3 middle = (at + other) * 0.5f + vec3(0, 0.6f, 0), eye = middle + vec3(7, 3.4f, 0);
    camera->transform().setPosition(eye);
    camera->transform().setRotation(lookRotation(middle - eye));
    auto& view = camera->add<Camera>();
    view.setAngle(14 + 3 * (distance - 1));
    view.mood = &library().asset<Mood>("Moods/Match");
}

}

static const Picture knight("fight-knight", [] { fight("Knight", 1); });
static const Picture archer("fight-archer", [] { fight("Archer", 3); });
static const Picture mage("fight-mage", [] { fight("Mage", 3); });
static const Picture cleric("fight-cleric", [] { fight("Cleric", 2); });

}
