/*
 * Paints a one-shot burst of sparks. Enabled rolls their directions, sizes and lives, LateUpdate
 * advances one common age, and draw works out each place afresh from that age, so no position is
 * stored between frames.
 */
#include "game/UI/Shared/SparkBurst.h"

#include "engine/widgets/Painter.h"

namespace tindlewick::shared {

COMPONENT(SparkBurst, Widget)

void SparkBurst::Enabled() {
    _age = 0;
    _sparks.clear();
    for (int i = 0; i < _count; ++i) {
        // All around, but more of them upwards.
        float angle = _random.range(0.f, 6.2831853f), strength = _random.range(0.35f, 1.f);
        // The shift favours upwards, since y grows downwards: straight up has length 1.35,
        // straight down 0.65.
        vec2 way{std::cos(angle), std::sin(angle) - 0.35f};
        _sparks.push_back({way * _speed * strength, _sparkSize * _random.range(0.4f, 1.f), _random.range(0.5f, 1.f)});
    }
}

void SparkBurst::LateUpdate() {
    if (isFlying()) _age += Application::current().deltaTime();
}

void SparkBurst::draw(Painter& painter, const Area& box) {
    if (!isFlying()) return;
    for (auto& spark : _sparks) {
        // Rolled lives are 0.5 to 1 of the lifetime, so with 0.9 seconds a spark goes out between
        // 0.45 and 0.9.
        float life = spark.life * _lifetime, share = _age / life;
        if (share >= 1) continue;
        // The air slows them, the ground draws them.
        vec2 at =
            box.middle() + spark.speed * (1 - std::exp(-2.5f * _age)) / 2.5f + vec2(0, _gravity * _age * _age / 2);
        auto color = mix(_color, _to, share);
        // Halfway through its life a spark still has 3/4 of its alpha and 3/4 of its size.
        float alpha = color.a * (1 - share * share), radius = spark.size * (1 - share / 2);
        Area glow{at.x - 2 * radius, at.y - 2 * radius, 4 * radius, 4 * radius};
        painter.shape(glow, 2 * radius,
                      {color.withAlpha(alpha * 0.35f), color.withAlpha(0), FillWay::Round, 0, 0.707f});
        Area core{at.x - radius / 2, at.y - radius / 2, radius, radius};
        painter.shape(core, radius / 2, color.withAlpha(alpha));
    }
}

}
