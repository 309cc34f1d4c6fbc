/*
 * Plays one short scene without end: the archer shoots, the arrow flies in an arc, the knight
 * guards and the crates burst. Start sets the crates whole again each round and awaits Fly. Fly
 * plans its side events first and then awaits the flight, so they run while the arrow is in the
 * air.
 */
#include "game/Board/Stage/Shot.h"

#include "engine/motion/Tween.h"

namespace tindlewick::stage {

COMPONENT(Shot, Component)

Task<> Shot::Start() {
    co_await scope.join();
    for (;;) {
        SetActiveSafe(_crates, true), SetActiveSafe(_brokenCrates, false);
        _archer->Play("Attack.Shot", 0.2f);
        co_await Delay(1000);    // the string is loosed
        co_await Fly();
        co_await Delay(2600);
    }
}

Task<> Shot::Fly() {
    co_await scope.join();
    const auto way = _to - _from;
    auto* arrow = Instantiate(library().get("Effects/ArrowFlight"), _from, lookRotation(way), &object());
    // Both plans count from the start of the flight. With _flight 0.36 the knight guards at 360 -
    // 270 = 90 ms, the crates break at 198 ms and the arrow lands at 360 ms.
    PlanAction(this, [this] { _knight->Play("Defend", 0.12f); }, int(_flight * 1000) - 270);
    PlanAction(
        this,
        [this] {
            SetActiveSafe(_crates, false), SetActiveSafe(_brokenCrates, true);
            auto* planks = Instantiate(library().get("Effects/CrateBreak"), &object());
            planks->transform().setPosition(_brokenCrates->transform().position() + vec3(0, 0.4f, 0));
            Destroy(planks, 2);
        },
        int(_flight * 550));
    auto share = [share = 0.f]() { return share; };
    co_await tweenTo(
        share,
        [this, arrow = Ref<SceneObject>(arrow), way](float share) {
            // The factor 4 makes _rise the height at mid-flight: 0.14 gives up = 0.56, and 0.56 *
            // 0.5 * 0.5 = 0.14.
            const float up = 4 * _rise;
            arrow->transform().setPosition(_from + way * share + vec3(0, up * share * (1 - share), 0));
            // Adds the slope of that arc to way, so the arrow points along its path: raised at
            // first, along way at half, lowered at the end.
            arrow->transform().setRotation(lookRotation(way + vec3(0, up * (1 - 2 * share), 0)));
        },
        1, _flight)
        .ease(Ease::Linear)
        .target(this);
    SetActiveSafe(arrow->child("Arrow"), false);
    Destroy(arrow, 0.5f);
    auto* hit = Instantiate(library().get("Effects/ArrowHit"), _to, lookRotation(vec3(0.2f, 0.5f, -0.8f)), &object());
    Destroy(hit, 1);
}

}
