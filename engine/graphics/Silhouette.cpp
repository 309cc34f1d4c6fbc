/*
 * Finds how near a place on the screen is to an object as a camera shows it, by testing the
 * triangles of its renderers in their present pose. sightingAt() first drops renderers whose
 * bounds are too far off, then brings each corner to the screen with the matrices of placesOf()
 * and lets sightingOf() measure the triangle. Places and sizes are in pixels, distances in units
 * before the camera.
 */
#include "engine/graphics/Silhouette.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "engine/motion/Animator.h"

namespace tindlewick {

namespace {

struct Corner {
    vec2 place;
    float distance;
};

// Clip space has y upwards, the screen downwards, hence the turned sign. On 800 by 600, clip (0.5,
// 0.5) with w = 1 lands at (600, 150). Under a perspective view w is the distance before the
// camera.
Corner cornerAt(vec4 clip, vec2 size) {
    return {{(clip.x / clip.w * 0.5f + 0.5f) * size.x, (0.5f - clip.y / clip.w * 0.5f) * size.y}, clip.w};
}

float cross(vec2 a, vec2 b) { return a.x * b.y - a.y * b.x; }

float asideOf(vec2 place, vec2 from, vec2 to) {
    const auto way = to - from;
    // Clamped to the ends, so that beyond them the distance to the end point counts. The lower
    // bound keeps an edge without length from dividing by zero.
    const float along = std::clamp(glm::dot(place - from, way) / std::max(1e-6f, glm::dot(way, way)), 0.f, 1.f);
    return glm::distance(place, from + way * along);
}

Sighting sightingOf(const Corner (&corners)[3], vec2 place) {
    auto& [a, b, c] = corners;
    const float whole = cross(b.place - a.place, c.place - a.place);
    // Shares of b and c by signed areas; dividing by the whole cancels the winding, so both faces
    // count. With corners (0, 0), (10, 0), (0, 10) and place (2, 3) they are 0.2 and 0.3: inside.
    // Distances 4, 5, 6 then give 4 + 0.2 + 0.6 = 4.8.
    const float toB = cross(place - a.place, c.place - a.place) / whole;
    const float toC = cross(b.place - a.place, place - a.place) / whole;
    if (std::abs(whole) > 1e-6f && toB >= 0 && toC >= 0 && toB + toC <= 1)
        return {0, a.distance + toB * (b.distance - a.distance) + toC * (c.distance - a.distance)};
    // Outside, or a triangle seen edge-on: the nearest edge counts, with the distance of the
    // nearest corner.
    return {std::min(
                {asideOf(place, a.place, b.place), asideOf(place, b.place, c.place), asideOf(place, c.place, a.place)}),
            std::min({a.distance, b.distance, c.distance})};
}

/// From the mesh of a renderer to the screen, for each of its joints.
std::vector<glm::mat4> placesOf(const Renderer& renderer, const glm::mat4& toScreen) {
    auto& bones = renderer.model()->skeleton->joints;
    // Only a skinned renderer with joints and an Animator gets a matrix for each joint; all others
    // get a single one for the whole mesh.
    auto* animator = dynamic_cast<const SkinnedRenderer*>(&renderer) && !bones.empty()
                         ? const_cast<Renderer&>(renderer).findAbove<Animator>()
                         : nullptr;
    if (!animator) return {toScreen * renderer.transform().matrix()};
    std::vector<glm::mat4> places;
    auto& joints = animator->joints();
    for (std::size_t i = 0; i < bones.size(); ++i)
        places.push_back(toScreen * (i < joints.size() ? joints[i] * bones[i].unbind : renderer.transform().matrix()));
    return places;
}

}

std::optional<Sighting> sightingAt(const SceneObject& object, const Camera& camera, vec2 place, float aside) {
    const vec2 size(camera.pixels());
    const auto toScreen = camera.view();
    // At 600 pixels high and 60 degrees: 300 / tan(30°), about 520.
    const float pixels = size.y / 2 / std::tan(glm::radians(camera.fieldOfView()) / 2);    // of a unit, one unit away
    std::optional<Sighting> found;
    for (auto* renderer : object.findAllBelow<Renderer>(false)) {
        auto* model = renderer->model();
        const auto bounds = renderer->bounds();
        // Measured on the model at rest, so tilting the object doesn't change the answer.
        const bool isFlat = renderer->localBounds().extents.y < 0.02f;
        if (!model || model->isMark || isFlat || !renderer->isEnabled()) continue;
        const auto middle = cornerAt(toScreen * vec4(bounds.center, 1), size);
        // With extents of length 1 at distance 10 that is 1.5 * 520 / 10 = 78 pixels. The lower
        // bound of 0.1 keeps the reach finite close to the camera.
        const float reach =
            1.5f * glm::length(bounds.extents) * pixels / std::max(0.1f, middle.distance);    // poses go far
        if (middle.distance < 0 || glm::distance(middle.place, place) > reach + aside) continue;

        const auto places = placesOf(*renderer, toScreen);
        auto* part = renderer->part().empty() ? nullptr : model->part(renderer->part());
        const auto first = std::size_t(part ? part->first : 0);
        const auto end = part ? first + std::size_t(part->count) : model->indices.size();
        for (auto at = first; at + 2 < end; at += 3) {
            Corner corners[3];
            for (std::size_t i = 0; i < 3; ++i) {
                auto& vertex = model->vertices[model->indices[at + i]];
                // The fourth number of the normal holds the vertex's joint. Negative ones count as
                // 0, and those past the end take the last matrix.
                const auto joint = places.size() > 1 ? std::size_t(std::max<int>(0, vertex.normal[3])) : 0;
                corners[i] = cornerAt(places[std::min(joint, places.size() - 1)] * vec4(vertex.position, 1), size);
            }
            // A cheap test on x alone spares most triangles the measuring of their edges.
            auto [low, high] = std::minmax({corners[0].place.x, corners[1].place.x, corners[2].place.x});
            if (place.x < low - aside || place.x > high + aside) continue;
            const auto seen = sightingOf(corners, place);
            if (seen.aside > aside) continue;
            // Nearness to the place goes first, distance second: a triangle that covers it 9 units
            // away beats one 2 pixels beside it at 3.
            if (!found || std::pair(seen.aside, seen.distance) < std::pair(found->aside, found->distance)) found = seen;
        }
    }
    return found;
}

}
