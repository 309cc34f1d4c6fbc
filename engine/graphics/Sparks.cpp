#include "engine/graphics/Sparks.h"

namespace tindlewick::graphics {

void Sparks::quad(const Spark& a, const Spark& b, const Spark& c, const Spark& d) {
    for (auto* corner : {&a, &b, &c, &a, &c, &d}) corners.push_back(*corner);
}

void Sparks::disc(vec3 at, vec3 right, vec3 up, vec4 light) {
    quad({at - right - up, light, {-1, -1}}, {at + right - up, light, {1, -1}}, {at + right + up, light, {1, 1}},
         {at - right + up, light, {-1, 1}});
}

void Sparks::pool(vec3 at, float radius, vec3 light) { disc(at, {radius, 0, 0}, {0, 0, radius}, {light, 0}); }

void Sparks::streak(const Sight& sight, vec3 at, vec3 along, float width, vec4 head, vec4 tail) {
    auto across = glm::cross(along, sight.eye - at);
    const float length = glm::length(across);
    if (length < 1e-6f) return;
    across *= width / length;
    quad({at - along, tail, {}}, {at - across, head, {}}, {at + along * 0.4f, head, {}}, {at + across, head, {}});
}

void Sparks::ribbon(const Sight& sight, std::span<const Knot> knots, bool soft) {
    Spark before[3];
    for (std::size_t i = 0; i < knots.size(); ++i) {
        auto& knot = knots[i];
        const auto way = knots[std::min(i + 1, knots.size() - 1)].at - knots[i ? i - 1 : 0].at;
        auto side = glm::cross(way, sight.eye - knot.at);
        const float length = glm::length(side);
        side = length < 1e-6f ? vec3(0) : side * (knot.width / length);
        const auto edge = soft ? vec4(0) : knot.light;
        const Spark now[3] = {{knot.at - side, edge, {}}, {knot.at, knot.light, {}}, {knot.at + side, edge, {}}};
        for (int k = 0; i && k < 2; ++k) quad(before[k], before[k + 1], now[k + 1], now[k]);
        std::ranges::copy(now, before);
    }
}

}
