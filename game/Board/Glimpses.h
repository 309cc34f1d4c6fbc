#pragma once

#include "engine/widgets/Image.h"
#include "game/Board/Board.h"
#include "game/Board/Entities/Overhead/Overhead.h"

namespace tindlewick::board {

/// The sign of a flame that somebody's hat hides.
class Glimpse : public entities::OverheadController {
public:
    void Show(const Tile& tile);
    const Tile* tile() const { return _tile.get(); }
    bool isAt(vec2 place) const;    ///< of the screen

private:
    Ref<Image> _plate;
    vec3 _place{0};         // from the middle of its square
    float _reach = 0.5f;    // of a press around its middle, in its own widths
    FIELDS(_plate, _place, _reach)

    Ref<const Tile> _tile;
};

/// Of a square to which the chosen hero could go, enough is seen behind whoever stands before it. But a flame there
/// would be overlooked, and the match may hang on it.
class Glimpses : public Component {
public:
    Tile* at(vec2 place) const;    ///< the square whose sign is there
    bool areThere() const { return !_hidden.empty(); }

private:
    void Update() override;
    void FindHidden();
    bool HasFlame(const Tile& tile) const;

    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<SceneObject> _template;
    Ref<SceneObject> _parent;
    float _interval = 0.05f;
    FIELDS(_matchSubsystem, _template, _parent, _interval)

    std::vector<Tile*> _hidden;          // found anew each time; kept for its memory
    std::vector<Ref<Glimpse>> _signs;    // those that nobody needs now are inactive
    double _lookedAt = -1;
};

}
