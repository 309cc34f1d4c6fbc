#pragma once

#include "engine/base/Values.h"

namespace tindlewick {

/// An upright box; empty until something is put into it. In a template: the middle and the half size, as two rows.
struct Bounds {
    vec3 center{0}, extents{-1};
    FIELDS(center, extents)

    static Bounds of(vec3 low, vec3 high) {
        Bounds box;
        box.center = (low + high) * 0.5f, box.extents = (high - low) * 0.5f;
        return box;
    }
    bool isEmpty() const { return extents.x < 0; }
    vec3 low() const { return center - extents; }
    vec3 high() const { return center + extents; }
    vec3 size() const { return extents * 2.f; }
    vec3 clamp(vec3 point) const { return glm::clamp(point, low(), high()); }
    bool contains(vec3 point) const { return clamp(point) == point; }
    Bounds with(const Bounds& other) const {
        if (isEmpty() || other.isEmpty()) return isEmpty() ? other : *this;
        return of(glm::min(low(), other.low()), glm::max(high(), other.high()));
    }
    /// The upright box around this one once it is moved and turned.
    Bounds placed(const glm::mat4& place) const {
        if (isEmpty()) return *this;
        Bounds box;
        box.center = vec3(place * vec4(center, 1));
        box.extents = glm::abs(vec3(place[0])) * extents.x + glm::abs(vec3(place[1])) * extents.y
                      + glm::abs(vec3(place[2])) * extents.z;
        return box;
    }
};

struct Ray {
    vec3 origin{0}, direction{0, 0, 1};    ///< one unit long
    vec3 at(float distance) const { return origin + direction * distance; }
};

}
