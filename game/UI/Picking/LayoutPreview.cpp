#include "game/UI/Picking/LayoutPreview.h"

#include "engine/base/Enums.h"
#include "engine/widgets/Painter.h"

namespace tindlewick::picking {

DATA_ASSET(LayoutPreviewPalette, DataAsset)
COMPONENT(LayoutPreview, Widget)

using board::BoardCoordinates, board::ObstacleBehaviourType;

LayoutEntity GetEntity(const board::Layout& layout, BoardCoordinates coordinates) {
    auto obstacle = std::ranges::find(layout.obstacles, coordinates, &board::Obstacle::coordinates);
    if (obstacle != layout.obstacles.end()) {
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
    auto size = layout.boardSize;
    auto level = fromName<scenes::Level>(layout.arena);
    auto* name = level ? _localizedNames.find(*level) : nullptr;
    if (name) _name->SetRef(*name);
    else _name->setText("");
    auto* palette = level ? _palette.find(*level) : nullptr;

    bool isFar = player == wire::Player::B;    // sees the board from its other side
    _cells.assign(std::size_t(size.column), std::vector<Color>(std::size_t(size.row), _gridColor));
    for (int row = 1; row <= size.row; ++row)
        for (int column = 0; column < size.column; ++column) {
            auto& cell = _cells[std::size_t(isFar ? size.column - 1 - column : column)]
                               [std::size_t(isFar ? size.row - row : row - 1)];
            if (palette) cell = (*palette)->GetColor(GetEntity(layout, {row, column}), _gridColor);
        }
}

void LayoutPreview::draw(Painter& painter, const Area& box) {
    painter.shape(box, 0, _gridColor);
    if (_cells.empty()) return;
    float line = float(_lineThickness), cell = float(_cellSize);
    float step = (box.width - line) / float(_cells[0].size()), size = step * cell / (cell + line);
    float gap = step - size;
    for (std::size_t y = 0; y < _cells.size(); ++y)
        for (std::size_t x = 0; x < _cells[y].size(); ++x)
            painter.shape({box.x + gap + float(x) * step, box.y + gap + float(y) * step, size, size}, 0, _cells[y][x]);
}

}
