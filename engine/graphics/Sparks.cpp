/*
 * Turns effects into triangles, appended to corners, and glows into discs. Flat bands, rings and
 * streaks all end in quad(). Ribbons and arcs walk along their length with a row of three corners
 * at each step, and join it to the row before by two quads. Nothing is removed until clear(), so a
 * caller clears before each new picture.
 */
#include "engine/graphics/Sparks.h"

namespace tindlewick::graphics {

// Two triangles, a b c and a c d: the corners must follow each other round the outline, or the
// quad folds over itself.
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
    // Seen exactly along its flight it has no side to widen to, and the division below would fail.
    if (length < 1e-6f) return;
    across *= width / length;
    quad({at - along, tail, {}}, {at - across, head, {}}, {at + along * 0.4f, head, {}}, {at + across, head, {}});
}

// What covers fades by its cover alone and keeps its colour; what adds light fades to nothing.
static vec4 faded(vec4 light, bool covers) { return covers ? vec4(vec3(light), 0) : vec4(0); }

void Sparks::ribbon(const Sight& sight, std::span<const Knot> knots, bool soft, bool covers) {
    Spark before[3];
    for (std::size_t i = 0; i < knots.size(); ++i) {
        auto& knot = knots[i];
        // From the knot before to the knot after, so that bends are shared evenly; at the ends the
        // knot itself stands in for the missing neighbour.
        const auto way = knots[std::min(i + 1, knots.size() - 1)].at - knots[i ? i - 1 : 0].at;
        auto side = glm::cross(way, sight.eye - knot.at);
        const float length = glm::length(side);
        side = length < 1e-6f ? vec3(0) : side * (knot.width / length);
        const auto edge = soft ? faded(knot.light, covers) : knot.light;
        const Spark now[3] = {{knot.at - side, edge, {}}, {knot.at, knot.light, {}}, {knot.at + side, edge, {}}};
        // The first knot only fills the row before, so a single knot draws nothing.
        for (int k = 0; i && k < 2; ++k) quad(before[k], before[k + 1], now[k + 1], now[k]);
        std::ranges::copy(now, before);
    }
}

void Sparks::arc(const Arc& arc, vec4 brightest) {
    constexpr float whole = 6.2831853f, edge = 0.14f;    // the share in which it ends outside
    const bool isWhole = arc.from == arc.to;
    const float from = isWhole ? 0 : arc.from, to = isWhole ? whole : arc.to;
    // Steps follow the angle, 48 for a whole ring: 1 radian gives int(7.6) = 7, half a radian the
    // least, 6.
    const int steps = arc.sides >= 3 ? arc.sides : std::max(6, int(48 * std::abs(to - from) / whole));
    const bool runs = isWhole && arc.sides < 3 && !arc.covers;
    Spark before[3];
    for (int i = 0; i <= steps; ++i) {
        const float share = float(i) / float(steps), angle = from + (to - from) * share;
        auto out = arc.right * std::sin(angle) + arc.up * std::cos(angle);
        // A part swells towards its far end and closes there. The small addend keeps the root's
        // argument above zero where the sine rounds to just below it.
        float thick = arc.thickness * (isWhole ? 1 : std::sqrt(std::sin(share * whole / 2) * share + 1e-4f));
        auto light = brightest;
        if (runs) {    // a front of light that tears while it runs, no hoop
            // Between 0 and 1. The angle is multiplied by whole numbers only, here and below, so
            // that the ring's end meets its start.
            const float dense = 0.5f + 0.3f * std::sin(3 * angle + 1) + 0.2f * std::sin(7 * angle);
            out *= 1 + 0.03f * std::sin(5 * angle + 2), thick *= 0.5f + dense;
            light *= 0.12f + 0.88f * dense * dense;
        }
        const auto none = faded(light, arc.covers);
        // With a thickness of 0.3 the rows lie at 0.7, 0.958 and 1 of the radius; only the middle
        // one is lit.
        const Spark now[3] = {{arc.at + out * (1 - thick), none, {}},
                              {arc.at + out * (1 - thick * edge), light, {}},
                              {arc.at + out, none, {}}};
        for (int k = 0; i && k < 2; ++k) quad(before[k], before[k + 1], now[k + 1], now[k]);
        std::ranges::copy(now, before);
    }
}

}
