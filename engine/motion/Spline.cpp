/*
 * Draws smooth curves through points and moves things along them. A spline keeps its points in its
 * object's space and measures the curve only when asked for a length or a place. A path tween lays
 * out its own line of small steps when it begins. At each update the path component drags the
 * spline's points after its list of objects, then rebuilds the pieces for both directions.
 */
#include "engine/motion/Spline.h"

namespace tindlewick {

COMPONENT(Spline, Component)
COMPONENT(AnimationPath, Component)

static vec3 bezier(vec3 a, vec3 b, vec3 c, vec3 d, float t) {
    float s = 1 - t;
    return a * (s * s * s) + b * (3 * s * s * t) + c * (3 * s * t * t) + d * (t * t * t);
}

// ---- the line -------------------------------------------------------------------------------------------------------
std::vector<SplinePoint> Spline::points() const {
    auto& place = object().transform();
    std::vector<SplinePoint> world;
    for (auto& point : _points)
        world.push_back({place.toWorld(point.position), place.toWorld(point.in), place.toWorld(point.out)});
    return world;
}

void Spline::setPoints(std::span<const SplinePoint> points) {
    auto& place = object().transform();
    _points.clear();
    for (auto& point : points)
        _points.push_back({place.toLocal(point.position), place.toLocal(point.in), place.toLocal(point.out)});
    // The lengths belong to the old points; samples() measures anew when next asked.
    _samples.clear();
}

const std::vector<std::pair<float, vec3>>& Spline::samples() const {
    constexpr int pieces = 16;
    // Measured on demand in the object's own space, 16 pieces to each curve, so moving the object
    // leaves the lengths valid. Without points the list stays empty.
    if (_samples.empty() && !_points.empty()) {
        _samples.push_back({0, _points[0].position});
        for (std::size_t i = 1; i < _points.size(); ++i)
            for (int k = 1; k <= pieces; ++k) {
                auto& from = _points[i - 1];
                auto at = bezier(from.position, from.out, _points[i].in, _points[i].position, float(k) / pieces);
                _samples.push_back({_samples.back().first + glm::distance(at, _samples.back().second), at});
            }
    }
    return _samples;
}

float Spline::length() const { return samples().empty() ? 0 : samples().back().first; }

vec3 Spline::at(float share) const {
    auto& all = samples();
    if (all.empty()) return object().transform().position();
    float way = std::clamp(share, 0.f, 1.f) * all.back().first;
    // With samples at lengths 0, 2 and 6, a share of 0.5 is a way of 3: the first sample not
    // before it is the one at 6, and the place is a quarter of the way from 2 to 6.
    auto next = std::ranges::lower_bound(all, way, {}, &std::pair<float, vec3>::first);
    if (next == all.begin()) return object().transform().toWorld(next->second);
    auto& before = *(next - 1);
    float length = next->first - before.first;
    return object().transform().toWorld(
        glm::mix(before.second, next->second, length > 0 ? (way - before.first) / length : 1));
}

// ---- paths ----------------------------------------------------------------------------------------------------------
Tween tweenPath(Transform& transform, Path path, float seconds) {
    auto line = std::make_shared<std::vector<vec3>>();
    auto begin = [line, path, &transform] {
        // Read at the first step, after any delay, so the way starts where the transform is by
        // then.
        line->push_back(transform.position());
        for (std::size_t i = 0; i + 2 < path.controls.size(); i += 3)
            for (int k = 1, from = int(line->size()) - 1; k <= path.subdivisionsXSegment; ++k)
                line->push_back(bezier((*line)[std::size_t(from)], path.controls[i + 1], path.controls[i + 2],
                                       path.controls[i], float(k) / float(path.subdivisionsXSegment)));
    };
    auto show = [line, &transform](float share) {
        // Time is shared evenly among the steps, whatever their length: 21 points at a share of
        // 0.525 give 10.5, halfway between points 10 and 11.
        float at = std::clamp(share, 0.f, 1.f) * float(line->size() - 1);
        auto piece = std::min(std::size_t(at), line->size() - 1), next = std::min(piece + 1, line->size() - 1);
        transform.setPosition(glm::mix((*line)[piece], (*line)[next], at - float(piece)));
    };
    return tweenShare(begin, show, seconds).target(&transform.object());
}

Path AnimationPath::GetPath(Direction direction, int subdivisionsXSegment) const {
    Path path{{}, subdivisionsXSegment};
    for (auto& waypoint : waypoints(direction))
        for (auto control : waypoint.Array()) path.controls.push_back(control);
    return path;
}

void AnimationPath::ApplyLocations() { OnLocationsChanged(_locations); }
void AnimationPath::OnLocationsChanged(const std::vector<Ref<SceneObject>>& locations) {
    std::vector<SplinePoint> points;
    for (auto& location : locations) {
        // Both handles sit on the point itself, which makes the curve between two points a
        // straight line.
        auto at = location->transform().position();
        points.push_back({at, at, at});
    }
    _spline->setPoints(points);
}

void AnimationPath::Update() {
    auto points = _spline->points();
    points.resize(std::min(points.size(), _locations.size()));
    for (std::size_t i = 0; i < points.size(); ++i)
        points[i] = points[i].movedBy(_locations[i]->transform().position() - points[i].position);
    _spline->setPoints(points);

    _forward.clear(), _backward.clear();
    for (std::size_t i = 1; i < points.size(); ++i)
        _forward.push_back({points[i].position, points[i - 1].out, points[i].in});
    // Backwards the handles swap roles: the piece from point i to i - 1 leaves by the `in` of i
    // and arrives by the `out` of i - 1. Fewer than two points give no piece.
    for (std::size_t i = points.size(); i-- > 1;)
        _backward.push_back({points[i - 1].position, points[i].in, points[i - 1].out});
}

}
