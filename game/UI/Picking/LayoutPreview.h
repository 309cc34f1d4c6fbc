#pragma once

#include "engine/widgets/CameraView.h"
#include "engine/widgets/Text.h"
#include "protocol/Level.h"
#include "protocol/MatchRecords.h"

namespace tindlewick::picking {

ENUM(LayoutEntity, std::int32_t, Tile = 0, NonDestructibleObstacle, DestructibleObstacle, ExplosiveObstacle, CapturePoint)

/// What a square of the board holds, as far as the map tells.
LayoutEntity GetEntity(const board::Layout& layout, board::BoardCoordinates coordinates);

/// The lights on an arena's map: what has no colour is only seen in its picture.
class LayoutPreviewPalette : public DataAsset {
public:
    Color GetColor(LayoutEntity entity, Color fallback) const;

private:
    Map<LayoutEntity, Color> _colors;
    FIELDS(_colors)
};

/// Hides what of the map lies beyond its frame.
class MapWindow : public Widget {
public:
    bool hidesOutside() const override { return true; }
};

/// A small picture of the coming battle's board, taken from above: the player's own side lies to the left, as in the
/// battle itself. What decides it glows, and a line is around the ground on which each side places its heroes.
class LayoutPreview : public CameraView {
public:
    void Init(wire::Player player, const board::Layout& layout);
    void draw(Painter& painter, const Area& box) override;

private:
    void LateUpdate() override;
    void Destroyed() override;

    Ref<Text> _name;
    Map<scenes::Level, LocalizedString> _localizedNames;
    Map<std::string, LocalizedString> _fieldNames;    // of the layouts that have a name of their own
    Map<scenes::Level, Asset<LayoutPreviewPalette>> _palette;
    Asset<SceneObject> _eye;    // where its camera stands for the first player, seen from the middle of the board
    Color _own, _foe;           // of the squares where they begin
    float _tint = 0.1f;         // how much of what is inside they cover
    float _exposure = 1.5f;     // seconds: what falls into its place on the board needs them
    FIELDS(_name, _localizedNames, _fieldNames, _palette, _eye, _own, _foe, _tint, _exposure)

    struct Light {
        vec3 place;
        Color color;
    };
    struct Edge {    // of the ground of one side
        vec3 from, to;
        Color color;
    };
    std::vector<Light> _lights, _places;
    std::vector<Edge> _edges;
    float _exposed = 0;
};

}
