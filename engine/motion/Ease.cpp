/*
 * Bends a share of time into a share of the way along curves that start slowly, end slowly or do
 * both. Only the slow start of each shape is written out, in in(). eased() gets the other two by
 * running it backwards or by joining two halves, so a new shape needs one formula here and three
 * names in Ease.
 */
#include "engine/motion/Ease.h"

#include <numbers>

namespace tindlewick {
namespace {

// The order must be that of the triples in Ease, as eased() casts a number to it.
enum class Shape { Sine, Quad, Cubic, Quart, Quint, Expo, Circ, Back, Elastic, Bounce };

// How far it is after a share of the time, when it starts slowly.
float in(Shape shape, float t) {
    constexpr float pi = std::numbers::pi_v<float>, overshoot = 1.70158f;
    switch (shape) {
    case Shape::Sine: return 1 - std::cos(t * pi / 2);
    case Shape::Quad: return t * t;
    case Shape::Cubic: return t * t * t;
    case Shape::Quart: return t * t * t * t;
    case Shape::Quint: return t * t * t * t * t;
    // At 0 the power would still give 1/1024, so the start is set to exactly 0.
    case Shape::Expo: return t <= 0 ? 0 : std::exp2(10 * t - 10);
    case Shape::Circ: return 1 - std::sqrt(std::max(0.f, 1 - t * t));
    case Shape::Back: return t * t * ((overshoot + 1) * t - overshoot);
    case Shape::Elastic:
        return t <= 0 || t >= 1 ? t : -std::exp2(10 * t - 10) * std::sin((t * 10 - 10.75f) * 2 * pi / 3);
    case Shape::Bounce: {
        // The four arcs are written for a ball coming to rest, so time and result are both turned
        // round.
        t = 1 - t;
        constexpr float n = 7.5625f, d = 2.75f;
        float out = t < 1 / d      ? n * t * t
                    : t < 2 / d    ? n * (t - 1.5f / d) * (t - 1.5f / d) + 0.75f
                    : t < 2.5f / d ? n * (t - 2.25f / d) * (t - 2.25f / d) + 0.9375f
                                   : n * (t - 2.625f / d) * (t - 2.625f / d) + 0.984375f;
        return 1 - out;
    }
    }
    return t;
}

}

float eased(Ease ease, float share) {
    if (ease == Ease::Linear) return share;
    // InOutCubic is 9, so number is 8: 8 / 3 gives Cubic and 8 % 3 gives in-out. A share of 0.75
    // then becomes 1 - 0.5³ / 2 = 0.9375.
    int number = int(ease) - 1;    // each shape as in, out, in-out
    auto shape = Shape(number / 3);
    switch (number % 3) {
    case 0: return in(shape, share);
    case 1: return 1 - in(shape, 1 - share);
    default: return share < 0.5f ? in(shape, share * 2) / 2 : 1 - in(shape, 2 - share * 2) / 2;
    }
}

}
