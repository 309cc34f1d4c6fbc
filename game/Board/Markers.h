#pragma once

#include "engine/graphics/Renderer.h"
#include "game/Board/Board.h"
#include "game/Core/Input/InputSubsystem.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::board {

/// Two marks that follow the player's hand at once, whatever the board highlights: one lies under who is selected, the
/// other on the square that a press would mean.
class Markers : public Component {
public:
    Tile* pointed() const { return _pointed.get(); }

private:
    void Update() override;
    Tile* TileUnderPointer();
    Tile* ChosenTile() const;
    void Put(Ref<Renderer>& mark, Tile* tile);

    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<input::InputSubsystem> _input;
    Ref<Board> _board;
    Ref<Renderer> _hover, _chosen;
    float _growDuration = 0.14f;
    FIELDS(_matchSubsystem, _input, _board, _hover, _chosen, _growDuration)

    vec2 _asked{-1};    // where the pointer was when its square was looked for, and when
    double _askedAt = -1;
    Ref<Tile> _meant, _pointed;    // by where it was asked last, and where a hand really is now
};

}
