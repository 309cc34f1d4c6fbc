#pragma once

#include "engine/widgets/Text.h"
#include "protocol/Level.h"
#include "protocol/MatchRecords.h"

namespace tindlewick::picking {

ENUM(LayoutEntity, std::int32_t, Tile = 0, NonDestructibleObstacle, DestructibleObstacle, ExplosiveObstacle, CapturePoint)

/// What a square of the board holds, as far as the map tells.
LayoutEntity GetEntity(const board::Layout& layout, board::BoardCoordinates coordinates);

/// The colours of an arena's map.
class LayoutPreviewPalette : public DataAsset {
public:
    Color GetColor(LayoutEntity entity, Color fallback) const;

private:
    Map<LayoutEntity, Color> _colors;
    FIELDS(_colors)
};

/// A small map of the coming battle: the player's own side lies to the left, as on the board.
class LayoutPreview : public Widget {
public:
    void Init(wire::Player player, const board::Layout& layout);
    void draw(Painter& painter, const Area& box) override;

private:
    Ref<Text> _name;
    Map<scenes::Level, LocalizedString> _localizedNames;
    Map<scenes::Level, Asset<LayoutPreviewPalette>> _palette;
    int _cellSize = 10, _lineThickness = 1;
    Color _gridColor{0, 0, 0, 1};
    FIELDS(_name, _localizedNames, _palette, _cellSize, _lineThickness, _gridColor)

    std::vector<std::vector<Color>> _cells;    // upright, from the upper left
};

}
