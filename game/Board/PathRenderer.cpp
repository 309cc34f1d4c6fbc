/*
 * Builds ribbon models for three things: the way of a walk, an arched arrow for an action, and the
 * border round a set of squares. Draw, Aim and Outline work out the points, a Ribbon turns them
 * into coloured triangles, and show hangs the finished model on a new object under _pathParent.
 * Pieces gather in _shown until Clear; Draw clears by itself, while the other two add to what is
 * there.
 */
#include "game/Board/PathRenderer.h"

namespace tindlewick::board {

COMPONENT(PathRenderer, Component)

namespace {

/// Flat pieces of one colour with soft edges.
class Ribbon {
public:
    Ribbon(Color color, Color edge) : _color(color), _edge(edge) { _model->isMark = true; }

    /// Along the points, from rim to rim.
    void addStrip(std::span<const vec3> points, float width) {
        // For a width of 0.2 the rows lie 0.06, 0.1 and 0.135 to either side: full colour up to
        // the first, edge colour at the second, transparent at the third.
        const float half = width / 2, soft = half + 0.035f;
        const float rows[] = {-soft, -half, -half * 0.6f, half * 0.6f, half, soft};
        const Color colors[] = {_edge.withAlpha(0), _edge, _color, _color, _edge, _edge.withAlpha(0)};
        for (std::size_t i = 0; i < points.size(); ++i) {
            // An inner point takes its direction from the one before to the one after, an end from
            // its sole neighbour. These must not coincide, or there is nothing to normalize.
            const auto way = points[std::min(i + 1, points.size() - 1)] - points[i ? i - 1 : 0];
            const auto side = glm::normalize(vec3(way.z, 0, -way.x));
            for (int k = 0; k < 6; ++k) add(points[i] + side * rows[k], colors[k]);
            if (!i) continue;
            // Where the newest row starts: at the second point of a fresh model it is 6, and the
            // first square joins 0, 1, 7 and 6.
            const auto row = std::uint32_t(_model->vertices.size()) - 6;
            for (std::uint32_t k = 0; k < 5; ++k) square(row - 6 + k, row - 5 + k, row + 1 + k, row + k);
        }
    }

    /// A triangle from the middle of its back towards the tip.
    void addHead(vec3 back, vec3 tip, float width) {
        const auto along = tip - back, side = glm::normalize(vec3(along.z, 0, -along.x)) * (width / 2);
        const auto middle = back + along * 0.36f;
        const vec3 corners[] = {back + side, tip, back - side};
        const auto first = std::uint32_t(_model->vertices.size());
        // Three vertices a corner: 0.72 of the way out from the middle, on the rim, and 0.05
        // beyond it, transparent.
        for (auto& corner : corners) {
            const auto out = glm::normalize(corner - middle);
            add(middle + (corner - middle) * 0.72f, _color);
            add(corner, _edge);
            add(corner + out * 0.05f, _edge.withAlpha(0));
        }
        triangle(first, first + 3, first + 6);
        // Ring 0 fills from the inner triangle to the rim, ring 1 from there to the soft border;
        // the remainder by 3 joins the last corner to the first.
        for (std::uint32_t i = 0; i < 3; ++i)
            for (std::uint32_t ring = 0; ring < 2; ++ring) {
                const auto a = first + i * 3 + ring, b = first + (i + 1) % 3 * 3 + ring;
                square(a, b, b + 1, a + 1);
            }
    }

    Pin<Model> finish() {
        // The part takes the number of indices and the bounds as they are now, so strips and heads
        // have to be added before.
        _model->parts.push_back({"path", 0, int(_model->indices.size()), _model->low, _model->high});
        return _model;
    }

private:
    void add(vec3 at, Color color) {
        _model->low = glm::min(_model->low, at), _model->high = glm::max(_model->high, at);
        // Shares have to lie between 0 and 1: 0.5 becomes 128, but more than 1 would not fit into
        // the byte.
        auto byte = [](float share) { return std::uint8_t(std::lround(share * 255)); };
        _model->vertices.push_back({at, {0, 127, 0, 0}, {byte(color.r), byte(color.g), byte(color.b), byte(color.a)}});
    }
    void triangle(std::uint32_t a, std::uint32_t b, std::uint32_t c) {
        _model->indices.insert(_model->indices.end(), {a, b, c});
    }
    void square(std::uint32_t a, std::uint32_t b, std::uint32_t c, std::uint32_t d) {
        triangle(a, b, c), triangle(a, c, d);
    }
    Pin<Model> _model = Create<Model>();
    Color _color, _edge;
};

/// The corners of the way, cut by a curve.
std::vector<vec3> bent(const std::vector<vec3>& corners, float early) {
    std::vector<vec3> points{corners.front()};
    for (std::size_t i = 1; i + 1 < corners.size(); ++i) {
        // The distance cut off has to stay below half of that between two corners, or neighbouring
        // curves would overlap.
        const auto from = corners[i] - glm::normalize(corners[i] - corners[i - 1]) * early,
                   to = corners[i] + glm::normalize(corners[i + 1] - corners[i]) * early;
        constexpr int parts = 6;
        for (int k = 0; k <= parts; ++k) {
            const float share = float(k) / parts;
            // A quadratic Bézier curve with the corner as its control point: for a corner at (0,
            // 0) between (-0.2, 0) and (0, 0.2), its middle is (-0.05, 0.05).
            points.push_back(glm::mix(glm::mix(from, corners[i], share), glm::mix(corners[i], to, share), share));
        }
    }
    points.push_back(corners.back());
    return points;
}

}

void PathRenderer::Clear() {
    for (auto& one : std::exchange(_shown, {}))
        if (one) one->setActive(false), Destroy(one);
}

void PathRenderer::show(Pin<Model> model, const Material* material) {
    auto& piece = _shown.emplace_back(newObject("Path", _pathParent.get()));
    auto& renderer = piece->add<MeshRenderer>();
    renderer.setCastsShadow(false);
    renderer.setModel(model.get());
    if (material) renderer.setMaterial(material);
}

void PathRenderer::Aim(BoardCoordinates from, BoardCoordinates at, actions::ActionType with) {
    auto *start = find<Board>()->GetTile(from), *end = find<Board>()->GetTile(at);
    auto* color = _aimColors.find(with);
    if (!start || !end || start == end || !color) return;
    const auto foot = start->transform().position(), way = end->transform().position() - foot;
    const float length = glm::length(way), rise = _aimRise * length;
    if (length < 1.2f) return;    // it would lie over both faces, and who strikes whom is plain
    auto place = [&](float share) {
        // A parabola that adds nothing at both ends and just rise at its middle, where 4 * 0.5 *
        // 0.5 is 1.
        return foot + way * share + vec3(0, _aimHeight + 4 * rise * share * (1 - share), 0);
    };
    constexpr int parts = 20;
    // It leads from the edge of the one to that of the other. Across a corner there is room for its head alone.
    const float edge = std::clamp(length * 0.25f, 0.25f, _aimEdge);
    // With length 2, edge 0.5 and head 0.3, the strip runs from 0.325 to 0.6 and the head on to
    // 0.75. On a diagonal of 1.41 both shares are equal, and the strip is left out.
    const float last = 1 - (edge + _aimHead) / length, first = length < 1.5f ? last : 0.65f / length;
    std::vector<vec3> points;
    for (int i = 0; i <= parts; ++i) points.push_back(place(std::lerp(first, last, float(i) / parts)));
    Ribbon ribbon(*color, mix(*color, {1, 1, 1, 1}, 0.85f));
    if (first < last) ribbon.addStrip(points, _aimWidth);
    ribbon.addHead(points.back(), place(last + _aimHead / length), _aimHead);
    show(ribbon.finish(), _aimMaterial.get());
}

void PathRenderer::Outline(const std::vector<BoardCoordinates>& squares, Color color, float width) {
    auto isWithin = [&](int row, int column) {
        return std::ranges::find(squares, BoardCoordinates{row, column}) != squares.end();
    };
    // A square outside the list whose four neighbours are all in it gets no border, so single gaps
    // do not show.
    auto isHole = [&](int row, int column) {
        return isWithin(row - 1, column) && isWithin(row + 1, column) && isWithin(row, column - 1)
               && isWithin(row, column + 1);
    };
    Ribbon ribbon(color, color);
    bool isEmpty = true;
    for (auto& square : squares)
        for (auto [row, column] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
            const BoardCoordinates next{square.row + row, square.column + column};
            if (isWithin(next.row, next.column) || isHole(next.row, next.column)) continue;
            auto *tile = find<Board>()->GetTile(square), *beside = find<Board>()->GetTile(next);
            if (!tile && !beside) continue;    // below what never moves there is none
            const vec3 out(column, 0, row);
            // Where the square itself has no tile, the same rim is found from the neighbour's
            // side.
            auto middle =
                tile ? tile->transform().position() + out * 0.5f : beside->transform().position() - out * 0.5f;
            middle.y = transform().position().y + _spawnHeight;
            const auto along = vec3(row, 0, column) * (0.5f + width / 2);    // so that corners are whole
            ribbon.addStrip(std::array{middle - along, middle + along}, width);
            isEmpty = false;
        }
    if (!isEmpty) show(ribbon.finish());
}

void PathRenderer::Draw(const Path& path) {
    // An empty path leaves the former one standing; to take that away, call Clear.
    if (path.steps.empty()) return;
    Clear();
    auto place = [&](BoardCoordinates square) {
        auto* tile = find<Board>()->GetTile(square);
        auto at = tile->transform().position();
        return vec3(at.x, transform().position().y + _spawnHeight, at.z);
    };
    std::vector<vec3> corners{place(path.origin)};
    // Squares in a line merge: (0, 0), (0, 1), (0, 2), (1, 2) leave the corners (0, 0), (0, 2) and
    // (1, 2).
    for (auto& step : path.steps) {
        const auto next = place(step);
        const auto count = corners.size();
        // Straight on, the last corner was none.
        if (count > 1
            && glm::dot(glm::normalize(corners[count - 1] - corners[count - 2]), glm::normalize(next - corners.back()))
                   > 0.99f)
            corners.back() = next;
        else corners.push_back(next);
    }
    const auto end = glm::normalize(corners.back() - corners[corners.size() - 2]);
    corners.front() += glm::normalize(corners[1] - corners[0]) * _start;
    // The head is centred on the last square: with a length of 0.4 its tip lies 0.2 beyond the
    // middle and its back, where the strip ends, 0.2 before.
    const auto tip = corners.back() + end * (_arrowLength / 2);
    corners.back() = tip - end * _arrowLength;

    Ribbon ribbon(_color, _edgeColor);
    ribbon.addStrip(bent(corners, _bend), _width);
    ribbon.addHead(corners.back(), tip, _arrowWidth);
    show(ribbon.finish());
}

}
