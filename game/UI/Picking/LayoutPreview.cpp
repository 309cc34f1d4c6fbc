/*
 * Renders a board through a camera of its own and paints start zones, their outlines and glowing
 * spots over the picture. Init turns a layout into plain lists of squares, edges and lights in
 * board space, and places the camera for the given side. LateUpdate lets the camera run until one
 * picture is finished, then switches it off. draw projects the lists through the same camera in
 * each call, so the overlay fits whatever size the widget has.
 */
#include "game/UI/Picking/LayoutPreview.h"

#include "engine/base/Enums.h"
#include "engine/graphics/Showing.h"
#include "engine/widgets/Painter.h"
#include "rules/boards/EditorLayout.h"

namespace tindlewick::picking {

DATA_ASSET(LayoutPreviewPalette, DataAsset)
COMPONENT(MapWindow, Widget)
COMPONENT(LayoutPreview, CameraView)

using board::BoardCoordinates, board::ObstacleBehaviourType;

// An obstacle is looked up before the capture points, so it wins where both share a square. One
// with none of the three behaviours below falls through and counts as a capture point or a plain
// tile.
LayoutEntity GetEntity(const board::Layout& layout, BoardCoordinates coordinates) {
    auto obstacle = std::ranges::find(layout.obstacles, coordinates, &board::Obstacle::coordinates);
    if (obstacle != layout.obstacles.end()) {
        // The order decides for an obstacle with several behaviours: one that is both explosive
        // and destructible is reported as explosive.
        constexpr std::pair<ObstacleBehaviourType, LayoutEntity> kinds[] = {
            {ObstacleBehaviourType::Explosive, LayoutEntity::ExplosiveObstacle},
            {ObstacleBehaviourType::Destructible, LayoutEntity::DestructibleObstacle},
            {ObstacleBehaviourType::NonDestructible, LayoutEntity::NonDestructibleObstacle}};
        for (auto& [behaviour, entity] : kinds)
            if (obstacle->HasBehaviour(behaviour)) return entity;
    }
    bool isPoint =
        std::ranges::any_of(layout.capturePoints, [&](auto& point) { return point.coordinates() == coordinates; });
    return isPoint ? LayoutEntity::CapturePoint : LayoutEntity::Tile;
}

Color LayoutPreviewPalette::GetColor(LayoutEntity entity, Color fallback) const {
    auto* color = _colors.find(entity);
    return color ? *color : fallback;
}

void LayoutPreview::Init(wire::Player player, const board::Layout& layout) {
    const auto size = layout.boardSize;
    auto level = fromName<scenes::Level>(layout.arena);
    const LocalizedString* name = level ? _localizedNames.find(*level) : nullptr;
    // A layout that matches one of the named fields takes that name instead of its arena's; if
    // several match, the last one in the map wins.
    for (auto& [field, own] : _fieldNames)
        if (library().asset<board::EditorLayout>("Layouts/" + field).isThatOf(layout)) name = &own;
    if (name) _name->SetRef(*name);
    else _name->setText("");

    // Columns count from 0 and rows from 1, hence the different sums: 7 columns and 5 rows have
    // their middle at x = 6 / 2 = 3 and z = 6 / 2 = 3.
    const vec3 middle(float(size.column - 1) / 2, 0, float(size.row + 1) / 2);
    // The camera is made once and reused when Init runs again; Destroyed removes it.
    if (!camera()) setCamera(Instantiate<Camera>(*_eye));
    auto& eye = camera()->transform();
    const auto authored = _eye->transform().localPosition();
    const bool isFar = player == wire::Player::B;    // sees the board from its other side
    // Half a turn around the upright axis moves the authored offset to the opposite side of the
    // middle and keeps its height. The rotation gets the same turn, so the camera still looks at
    // the board.
    const auto turn = glm::angleAxis(glm::radians(isFar ? 180.f : 0.f), vec3(0, 1, 0));
    eye.setPosition(middle + turn * authored);
    eye.setRotation(turn * _eye->transform().localRotation());
    _exposed = 0;

    _places.clear();
    _edges.clear();
    for (auto& [zone, owner] : layout.zones) {
        const vec3 place(float(zone.column), 0, float(zone.row));
        const Color color = owner == player ? _own : _foe;
        _places.push_back({place, color});
        // A side of the square becomes an edge only if no zone of the same owner lies beyond it,
        // so lines run around the ground and not through it.
        for (auto [row, column] : {std::pair(0, 1), std::pair(0, -1), std::pair(1, 0), std::pair(-1, 0)}) {
            const BoardCoordinates beside{zone.row + row, zone.column + column};
            if (std::ranges::any_of(layout.zones,
                                    [&](auto& other) { return other.player == owner && other.coordinates == beside; }))
                continue;
            // For the square at column 3, row 2 and the neighbour in the next column, the middle
            // is (3.5, 0, 2) and the edge runs from z = 1.5 to z = 2.5.
            const vec3 middle = place + vec3(column, 0, row) * 0.5f, along = vec3(row, 0, column) * 0.5f;
            _edges.push_back({middle - along, middle + along, color});
        }
    }
    _lights.clear();
    auto* palette = level ? _palette.find(*level) : nullptr;
    if (!palette) return;
    for (int row = 1; row <= size.row; ++row)
        for (int column = 0; column < size.column; ++column) {
            // The fallback has no alpha, so an entity without a colour in the palette gets no
            // light.
            const auto color = (*palette)->GetColor(GetEntity(layout, {row, column}), {0, 0, 0, 0});
            if (color.a > 0) _lights.push_back({{float(column), 0.3f, float(row)}, color});
        }
}

// One picture is enough of a board on which nobody moves yet.
void LayoutPreview::LateUpdate() {
    if (!camera()) return;
    auto* picture = camera()->target();
    // The time must have passed, and the camera's target must exist and be known to Showing by
    // name. Until then the camera keeps running, since switching it off earlier could leave no
    // picture to show.
    const bool isTaken =
        _exposed > _exposure && picture && Application::current().get<graphics::Showing>().nameOf(*picture);
    _exposed += Application::current().deltaTime();
    if (isTaken) camera()->setEnabled(false);
    else CameraView::LateUpdate();
}

void LayoutPreview::Destroyed() {
    if (camera()) Destroy(&camera()->object());
}

void LayoutPreview::draw(Painter& painter, const Area& box) {
    CameraView::draw(painter, box);
    if (!camera()) return;
    const vec2 pixels(camera()->pixels());
    // worldToScreen answers in pixels of the camera's picture; dividing by its size and
    // multiplying by the box brings the point into the widget.
    auto shown = [&](vec3 place) {
        return vec2(box.x, box.y) + vec2(camera()->worldToScreen(place)) / pixels * vec2(box.width, box.height);
    };
    for (auto& square : _places) {
        // Seen from the other side the two corners change places, so the smaller coordinates and
        // the absolute size are taken.
        const vec2 a = shown(square.place - vec3(0.5f, 0, 0.5f)), b = shown(square.place + vec3(0.5f, 0, 0.5f)),
                   corner = glm::min(a, b), size = glm::abs(a - b);
        painter.shape({corner.x, corner.y, size.x, size.y}, 0, square.color.withAlpha(_tint));
    }
    const float width = glm::distance(shown({0, 0, 0}), shown({1, 0, 0})) * 0.07f;
    for (auto& edge : _edges) {
        const vec2 from = shown(edge.from), way = shown(edge.to) - from;
        // The shapes are upright rectangles, so a slanted edge is drawn as small stairs. A way of
        // (40, 2.5) gives 1 + 2 = 3 pieces, each rising by less than a pixel.
        const int steps = 1 + int(std::min(std::abs(way.x), std::abs(way.y)));    // it leans a little
        for (int i = 0; i < steps; ++i) {
            // Half the line width is added on each side, so pieces overlap and edges that meet
            // close their corner.
            const vec2 a = from + way * (float(i) / float(steps)), b = a + way / float(steps),
                       corner = glm::min(a, b) - width / 2, size = glm::abs(a - b) + width;
            painter.shape({corner.x, corner.y, size.x, size.y}, 0, edge.color);
        }
    }
    // Swings between 0.7 and 1, about once in two seconds, and scales the size of the lights
    // together.
    const float flicker = 0.85f + 0.15f * std::sin(float(Application::current().time()) * 3);
    for (auto& light : _lights) {
        const vec2 at = shown(light.place);
        const float size = glm::distance(at, shown(light.place + vec3(1, 0, 0))) * 2.3f * flicker;
        painter.shape({at.x - size / 2, at.y - size / 2, size, size}, size / 2,
                      {light.color, light.color.withAlpha(0), FillWay::Round, 0, 0.707f});
    }
}

}
