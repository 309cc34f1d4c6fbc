#pragma once

#include "engine/base/Type.h"

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

// Small values that stand in a template as one text.
namespace tindlewick {

using glm::quat;
using glm::vec2;
using glm::vec3;
using glm::vec4;

bool parseNumbers(std::string_view text, float* out, int count);
void printNumbers(const float* values, int count, std::string& out);

/// Red, green, blue and opacity as they are written, 0 to 1. In a template: a name of the theme, ff8800 or ff880080.
struct Color {
    float r = 0, g = 0, b = 0, a = 1;
    static bool parse(std::string_view text, Color& color);
    void print(std::string& out) const;    ///< as eight digits
    Color withAlpha(float alpha) const { return {r, g, b, alpha}; }
    friend Color operator*(Color x, Color y) { return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a}; }
    friend bool operator==(const Color&, const Color&) = default;
};
Color mix(Color from, Color to, float share);

/// The colours that may be named in templates: the theme fills them in before the first template is read.
struct NamedColors {
    Map<std::string, Color> colors;
};

/// "0 0, 0.4 1.2, 1 1": values over time, smooth between the keys and constant outside them.
struct Curve {
    struct Key {
        float time = 0, value = 0;
    };
    std::vector<Key> keys;
    static bool parse(std::string_view text, Curve& curve);
    void print(std::string& out) const;
    float at(float time) const;
    float duration() const { return keys.empty() ? 0 : keys.back().time; }
};

/// "0 ffffff, 0.5 gold, 1 ffffff00": colours over 0 to 1.
struct Gradient {
    struct Key {
        float time = 0;
        Color color;
    };
    std::vector<Key> keys;
    static bool parse(std::string_view text, Gradient& gradient);
    void print(std::string& out) const;
    Color at(float time) const;
};

template <class T, int count> struct DescribeNumbers {
    static constexpr TextOps ops{
        [](void* value, std::string_view text) { return parseNumbers(text, static_cast<float*>(value), count); },
        [](const void* value, std::string& out) { printNumbers(static_cast<const float*>(value), count, out); },
        [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); }};
    static constexpr Type type() {
        auto t = plain<T>(Kind::Custom);
        t.ops = &ops;
        t.name = count == 2 ? "pair of numbers" : count == 3 ? "row of three numbers" : "row of four numbers";
        return t;
    }
};
template <> struct Describe<vec2> : DescribeNumbers<vec2, 2> {};
template <> struct Describe<vec3> : DescribeNumbers<vec3, 3> {};
template <> struct Describe<vec4> : DescribeNumbers<vec4, 4> {};

}
