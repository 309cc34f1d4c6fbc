#pragma once

#include "engine/base/Colors.h"

namespace tindlewick::graphics {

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

/// A soft round that faces the eye.
struct Disc {
    vec3 at;
    float radius;
    vec3 light;    ///< as of a corner …
    float last;    ///< … and its last

    Disc() {}    // thousands are made in a frame, and written at once
    Disc(vec3 at, float radius, vec3 light, float last) : at(at), radius(radius), light(light), last(last) {}
};

/// Tongues that burn as one fire, on a plane that faces the eye.
struct Blaze {
    vec3 middle;
    float first;    ///< of its tongues, in the numbers of the list; three rows each, as in Fire.glsl
    vec4 span;      ///< how far it reaches to the left, down, right and up
    vec4 count;     ///< of its tongues; how much nearer it is drawn; whether it stays apart
};

/// The shapes of all effects of a picture, made anew for each: no order, two calls.
class Sparks {
public:
    void clear() { corners.clear(), discs.clear(); }
    void quad(const Spark& a, const Spark& b, const Spark& c, const Spark& d);
    void disc(vec3 at, vec3 right, vec3 up, vec4 light);
    void glow(vec3 at, float radius, vec3 light) { discs.emplace_back(at, radius, light, 0); }
    void pool(vec3 at, float radius, vec3 light);    ///< on the ground under a lamp
    /// A thin diamond along its flight.
    void streak(const Sight& sight, vec3 at, vec3 along, float width, vec4 head, vec4 tail);

    struct Knot {
        vec3 at;
        float width;    ///< half of it
        vec4 light;
    };
    /// A band through all knots that faces the eye; soft: it fades towards its edges. What covers keeps its colour
    /// there.
    void ribbon(const Sight& sight, std::span<const Knot> knots, bool soft, bool covers = false);

    /// A ring or a part of one: bright at its outer edge, fading inwards. A part tapers towards its ends.
    struct Arc {
        vec3 at{0}, right{1, 0, 0}, up{0, 0, 1};    ///< as long as its radius; `up` is where its middle lies
        float from = 0, to = 0;                     ///< radians off the middle; both 0: a whole one
        float thickness = 0.3f;
        int sides = 0;
        bool covers = false;
    };
    void arc(const Arc& arc, vec4 light);

    std::vector<Spark> corners;
    std::vector<Disc> discs;
};

}
