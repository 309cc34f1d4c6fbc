#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"

namespace tindlewick {

/// A point of a curve with its two handles: towards the point before and towards the next.
struct SplinePoint {
    vec3 position{0}, in{0}, out{0};
    FIELDS(position, in, out)
    SplinePoint movedBy(vec3 way) const { return {position + way, in + way, out + way}; }
};

/// A smooth line through its points, kept in the space of its object.
class Spline : public Component {
public:
    std::vector<SplinePoint> points() const;                ///< in the world
    void setPoints(std::span<const SplinePoint> points);    ///< in the world; the line follows at once
    vec3 at(float share) const;                             ///< 0 to 1 over its length, in the world
    float length() const;

private:
    FIELDS(_points)
    std::vector<SplinePoint> _points;
    mutable std::vector<std::pair<float, vec3>> _samples;    // by the length up to there
    const std::vector<std::pair<float, vec3>>& samples() const;
};

/// The way of a path in pieces, each with the two handles of the piece that ends there.
struct PathWaypoint {
    vec3 point{0}, in{0}, out{0};
    std::array<vec3, 3> Array() const { return {point, in, out}; }
};
struct Path {
    std::vector<vec3> controls;    ///< point, in, out of each waypoint
    int subdivisionsXSegment = 10;
};
/// Moves along the path from wherever it is.
Tween tweenPath(Transform& transform, Path path, float seconds);

/// Keeps the points of the spline beside it at a list of places, and offers the way there and back.
class AnimationPath : public Component {
public:
    enum class Direction { Forward = 0, Backward = 1 };
    Path GetPath(Direction direction, int subdivisionsXSegment = 10) const;
    void ApplyLocations();
    void OnLocationsChanged(const std::vector<Ref<SceneObject>>& locations);
    const std::vector<PathWaypoint>& waypoints(Direction direction) const {
        return direction == Direction::Forward ? _forward : _backward;
    }

private:
    void Created() override { _spline = find<Spline>(); }
    void Update() override;
    std::vector<Ref<SceneObject>> _locations;
    FIELDS(_locations)
    Ref<Spline> _spline;
    std::vector<PathWaypoint> _forward, _backward;
};

}
