#pragma once

#include "engine/base/Values.h"

namespace tindlewick::graphics {

/// A colour as it is written, turned into light.
inline vec3 linear(Color color) {
    auto one = [](float c) { return c <= 0.04045f ? c / 12.92f : std::pow((c + 0.055f) / 1.055f, 2.4f); };
    return {one(color.r), one(color.g), one(color.b)};
}

/// From where effects are seen: they turn towards the eye.
struct Sight {
    vec3 eye{0}, right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1};
};

/// A corner of an effect.
struct Spark {
    vec3 position;
    vec4 light;    ///< the last: of what adds light, whether it stays sharp where the distance is blurred; else its
                   ///< cover
    vec2 round;    ///< from the middle of a soft disc, 1 at its edge
};

/// The triangles of all effects of a picture, made anew for each: no order, one call.
class Sparks {
public:
    void clear() { corners.clear(); }
    void quad(const Spark& a, const Spark& b, const Spark& c, const Spark& d);
    void disc(vec3 at, vec3 right, vec3 up, vec4 light);
    /// A soft light that faces the eye, a bit nearer than its place, or the ground would cut it.
    void glow(const Sight& sight, vec3 at, float radius, vec3 light, bool sharp = false);
    void pool(vec3 at, float radius, vec3 light);    ///< on the ground under a lamp
    /// A thin diamond along its flight.
    void streak(const Sight& sight, vec3 at, vec3 along, float width, vec4 head, vec4 tail);

    struct Knot {
        vec3 at;
        float width;    ///< half of it
        vec4 light;
    };
    /// A band through all knots that faces the eye; soft: it fades towards its edges.
    void ribbon(const Sight& sight, std::span<const Knot> knots, bool soft);

    std::vector<Spark> corners;
};

}
