/*
 * Draws a burst of sparks, or with _loops a lasting twinkle, and fits the box they start from to a
 * rect. Enabled fills the list, LateUpdate only adds to the ages, and draw works out place, colour
 * and size from the age, so no spark is moved step by step. A spark that has outlived its time is
 * drawn no more, or replaced when looping.
 */
#include "game/Kit/SparkBurst.h"

#include "engine/widgets/Painter.h"
#include "engine/widgets/Theme.h"

namespace tindlewick::kit {

COMPONENT(SparkBurst, Widget)
COMPONENT(UIParticleSystemSizer, Component)

SparkBurst::Spark SparkBurst::spark() {
    // All around, but more of them upwards.
    float angle = _random.range(0.f, 6.2831853f), strength = _random.range(0.35f, 1.f);
    // The shift makes the vector 1.35 long straight up and 0.65 straight down, so those going up
    // are faster too.
    vec2 way{std::cos(angle), std::sin(angle) - 0.35f};
    vec2 from = _box * vec2(_random.range(-0.5f, 0.5f), _random.range(-0.5f, 0.5f));
    return {from, way * _speed * strength, _sparkSize * _random.range(0.4f, 1.f), _lifetime * _random.range(0.5f, 1.f),
            0};
}

// Switching on an object that is on already wouldn't start a new burst, so then Enabled is called
// directly.
void SparkBurst::Play() { isActive() ? Enabled() : object().setActive(true); }

void SparkBurst::Enabled() {
    _age = 0;
    _sparks.clear();
    for (int i = 0; i < _count; ++i) {
        _sparks.push_back(spark());
        // Spreads the ages so that they don't twinkle in step: of four sparks, the last begins at
        // three quarters of its life.
        if (_loops) _sparks.back().age = _sparks.back().life * float(i) / float(_count);
    }
}

void SparkBurst::LateUpdate() {
    if (!isFlying()) return;
    float seconds = Application::current().deltaTime();
    _age += seconds;
    for (auto& spark : _sparks)
        if ((spark.age += seconds) > spark.life && _loops) spark = this->spark();
}

void SparkBurst::drawSpark(Painter& painter, vec2 at, const Spark& spark) const {
    float share = spark.age / spark.life;
    auto color = mix(_color, _to, share);
    if (_loops) {    // comes and goes as a star does; always the same picture, only scaled
        float bright = std::sin(share * 3.14159265f);
        // 0 at birth, 1 at half its life, 0 again at the end, so the change to a new spark isn't
        // seen.
        painter.enter(Painter::Group{.place = at, .scale = vec2(bright * spark.size / _sparkSize)});
        painter.icon(*Theme::current().icon("sparkle"), vec2(-_sparkSize), _sparkSize * 2,
                     color.withAlpha(color.a * bright));
        return painter.leave();
    }
    // At half its life a spark has 0.75 of its alpha and 0.75 of its radius.
    float alpha = color.a * (1 - share * share), radius = spark.size * (1 - share / 2);
    Area glow{at.x - 2 * radius, at.y - 2 * radius, 4 * radius, 4 * radius};
    painter.shape(glow, 2 * radius, {color.withAlpha(alpha * 0.35f), color.withAlpha(0), FillWay::Round, 0, 0.707f});
    // As long as it is fast: it burns along its way.
    const vec2 speed = spark.speed * std::exp(-2.5f * spark.age) + vec2(0, _gravity * spark.age);
    // The faster, the longer: with radius 4 and speed 300 the streak is 4 + 6 = 10 long. It lies
    // behind the spark once turned to its direction.
    const float length = radius + glm::length(speed) * 0.02f, width = radius * 0.42f;
    painter.enter(Painter::Group{.place = at, .degrees = glm::degrees(std::atan2(speed.y, speed.x))});
    painter.shape({-length, -width / 2, length + width / 2, width}, width / 2, color.withAlpha(alpha));
    painter.leave();
}

void SparkBurst::draw(Painter& painter, const Area& box) {
    if (!isFlying()) return;
    for (auto& spark : _sparks) {
        if (spark.age >= spark.life) continue;
        // The air slows them, the ground draws them.
        auto way = spark.speed * (1 - std::exp(-2.5f * spark.age)) / 2.5f;
        // The way is the sum of a speed that fades by exp(-2.5 * age), so it stays below speed /
        // 2.5: 100 carries a spark less than 40. The speed in drawSpark follows from this path;
        // change both together, or the streaks point off their way.
        drawSpark(painter, box.middle() + spark.from + way + vec2(0, _gravity * spark.age * spark.age / 2), spark);
    }
}

// ---- their size --------------------------------------------------------------------------------------------------
Task<> UIParticleSystemSizer::Start() {
    Resize();
    return {};
}

void UIParticleSystemSizer::LateUpdate() {
    if (_rect && _rect->size() != _size) Resize();
}

void UIParticleSystemSizer::Resize() {
    if (!_rect || !particleSystem()) return;
    // Noted only once there is a particle system to tell; until then LateUpdate still sees a
    // difference and tries again.
    _size = _rect->size();
    particleSystem()->setBox(_size + _padding);
}

}
