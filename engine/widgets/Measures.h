#pragma once

#include "engine/base/Values.h"

#include <cmath>

namespace tindlewick {

/// A width and a height in units. What is not given is as large as what lies inside: "160 64", "auto 64", "160".
struct Size {
    static constexpr float automatic = -1;
    float width = automatic, height = automatic;
    Size() = default;
    constexpr Size(float width, float height) : width(width), height(height) {}
    constexpr Size(vec2 size) : width(size.x), height(size.y) {}
    static bool parse(std::string_view text, Size& size);
    void print(std::string& out) const;
    friend bool operator==(const Size&, const Size&) = default;
};

/// The space kept free at each side: "12" all around, "12 8" at the sides and above and below, or
/// "left top right bottom".
struct Edges {
    float left = 0, top = 0, right = 0, bottom = 0;
    static bool parse(std::string_view text, Edges& edges);
    void print(std::string& out) const;
    float across() const { return left + right; }
    float along() const { return top + bottom; }
    friend bool operator==(const Edges&, const Edges&) = default;
};

/// The part of the widget above on which a widget hangs: its least and greatest corner as shares, y up.
/// Names: center, left, right, top, bottom, topLeft, topRight, bottomLeft, bottomRight; fill, and strips that fill one
/// way: fillTop, fillBottom, fillAcross, fillLeft, fillRight, fillDown. Or four numbers.
struct Anchors {
    vec2 least{0.5f}, most{0.5f};
    static bool parse(std::string_view text, Anchors& anchors);
    void print(std::string& out) const;
    bool fillsAcross() const { return least.x != most.x; }
    bool fillsDown() const { return least.y != most.y; }
    friend bool operator==(const Anchors&, const Anchors&) = default;
};

/// Where something stands in a space that is larger.
ENUM(Align, std::int32_t, Center = 0, Left, Right, Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight)
vec2 shareOf(Align align);    ///< 0 to 1 across and up

/// An upright box, measured down from an upper left corner: how the painter speaks.
struct Area {
    float x = 0, y = 0, width = 0, height = 0;
    Area grown(float by) const { return {x - by, y - by, width + 2 * by, height + 2 * by}; }
    Area without(const Edges& edges) const {
        return {x + edges.left, y + edges.top, width - edges.across(), height - edges.along()};
    }
    bool contains(vec2 point) const {
        return point.x >= x && point.y >= y && point.x < x + width && point.y < y + height;
    }
    vec2 middle() const { return {x + width / 2, y + height / 2}; }
};

}
