#pragma once

#include "engine/graphics/Renderer.h"
#include "game/Board/Board.h"
#include "game/Core/Match/Action.h"
#include "rules/Paths.h"

namespace tindlewick::board {

/// The way of a planned move: a ribbon over the squares, bent where the way turns, with a head on the last one. An aim
/// is an arc through the air, from whoever acts to whom it meets.
class PathRenderer : public Component {
public:
    void Draw(const Path& path);    ///< one without steps leaves the way that is shown
    void Aim(BoardCoordinates from, BoardCoordinates at, actions::ActionType with);    ///< beside the way
    /// A line round all of the squares together, without those that lie alone among them.
    void Outline(const std::vector<BoardCoordinates>& squares, Color color, float width);
    void Clear();

private:
    void show(Pin<Model> model, const Material* material = nullptr);
    Ref<SceneObject> _pathParent;
    float _spawnHeight = 0.03f, _width = 0.17f, _arrowLength = 0.34f, _arrowWidth = 0.46f;
    float _start = 0.42f, _bend = 0.36f;    // in squares: where it begins, and how early it turns
    Color _color, _edgeColor;
    float _aimWidth = 0.1f, _aimHead = 0.36f, _aimHeight = 0.9f,
          _aimRise = 0.2f;    // it rises by a share of its length
    float _aimEdge = 0.5f;    // it leaves the figure of whom it meets free
    Map<actions::ActionType, Color> _aimColors;
    Asset<Material> _aimMaterial;    // whoever stands before it doesn't hide it
    FIELDS(_pathParent, _spawnHeight, _width, _arrowLength, _arrowWidth, _start, _bend, _color, _edgeColor, _aimWidth,
           _aimHead, _aimHeight, _aimRise, _aimEdge, _aimColors, _aimMaterial)

    std::vector<Ref<SceneObject>> _shown;
};

}
