#pragma once

#include "engine/graphics/Renderer.h"
#include "game/Board/Board.h"
#include "rules/Paths.h"

namespace tindlewick::board {

/// The way of a planned move: a ribbon over the squares, bent where the way turns, with a head on the last one.
class PathRenderer : public Component {
public:
    void Draw(const Path& path);    ///< one without steps leaves the way that is shown
    void Clear();

private:
    Ref<SceneObject> _pathParent;
    float _spawnHeight = 0.03f, _width = 0.17f, _arrowLength = 0.34f, _arrowWidth = 0.46f;
    float _start = 0.42f, _bend = 0.36f;    // in squares: where it begins, and how early it turns
    Color _color, _edgeColor;
    FIELDS(_pathParent, _spawnHeight, _width, _arrowLength, _arrowWidth, _start, _bend, _color, _edgeColor)

    Ref<SceneObject> _path;
};

}
