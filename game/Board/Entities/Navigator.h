#pragma once

#include "game/Board/Tile.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "rules/Paths.h"

namespace tindlewick::entities {

using actions::ActionType;
using board::BoardCoordinates;
class Pawn;
using Coordinates = std::vector<BoardCoordinates>;

/// Where a pawn stands and what it reaches from there. What it reaches is a preview: the match decides. So it goes by
/// the match's mirror, which knows the outcome of what the board still plays.
class Navigator : public Component {
public:
    board::Tile* tile() const { return _tile.get(); }
    void SetTile(board::Tile* tile);    ///< leaves the old one's occupants, joins the new one's
    void Place(board::Tile* tile) { SetTile(tile); }

    /// Before a pawn's reach is shown: where it can go from its square with so much stamina.
    Task<> PreComputeCoordinates(int stamina);
    const std::vector<board::Path>& movablePaths() const { return _movablePaths; }
    Coordinates GetPreComputedCoordinates(ActionType type) const;    ///< attack and heal are as of now

    Task<std::vector<board::Path>> ComputeMovablePaths(BoardCoordinates origin, int stamina);
    // Whoever can be struck or healed, from here or from another square.
    Coordinates GetAttackCoordinates(std::optional<BoardCoordinates> origin = {}) const;
    Coordinates GetHealCoordinates(std::optional<BoardCoordinates> origin = {}) const;
    /// The squares that an action touches when it is aimed at this one.
    Coordinates GetTargetCoordinates(ActionType type, BoardCoordinates target) const;

private:
    void Created() override;
    match::ServerState* state() const;
    std::vector<board::Path> pathsFrom(BoardCoordinates origin, int stamina) const;

    Asset<match::MatchSubsystem> _matchSubsystem;
    FIELDS(_matchSubsystem)

    Ref<Pawn> _pawn;
    Ref<board::Tile> _tile;
    std::vector<board::Path> _movablePaths;
};

}
