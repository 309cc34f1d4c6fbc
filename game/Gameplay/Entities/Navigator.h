#pragma once

#include "game/Gameplay/Actions/Action.h"
#include "game/Gameplay/Board/Squares/CoordinateSpace.h"
#include "game/Gameplay/Board/Squares/Paths.h"
#include "game/Gameplay/Board/Tile.h"

namespace tindlewick::entities {

using actions::ActionType;
using board::BoardCoordinates;
using Coordinates = std::vector<BoardCoordinates>;

/// Where a pawn stands and what it reaches from there. What it reaches is a preview: the match decides.
class Navigator : public Component {
public:
    board::Tile* tile() const { return _tile.get(); }
    void SetTile(board::Tile* tile);    ///< leaves the old one's occupants, joins the new one's
    void Place(board::Tile* tile) { SetTile(tile); }

    /// Before a pawn's reach is shown: later questions about its own square are answered from here.
    Task<> PreComputeCoordinates(int stamina);
    const std::vector<board::Path>& movablePaths() const { return _movablePaths; }
    const Coordinates& GetPreComputedCoordinates(ActionType type) const;

    Task<std::vector<board::Path>> ComputeMovablePaths(BoardCoordinates origin, int stamina);
    Coordinates GetAttackCoordinates(std::optional<BoardCoordinates> origin = {}) const;
    Coordinates GetHealCoordinates(std::optional<BoardCoordinates> origin = {}) const;
    /// The squares that an action touches when it is aimed at this one.
    Coordinates GetTargetCoordinates(ActionType type, BoardCoordinates target) const;

private:
    Coordinates ComputeAttackableCoordinates(BoardCoordinates origin) const;
    Coordinates ComputeHealableCoordinates(BoardCoordinates origin) const;

    Asset<match::MatchSubsystem> _matchSubsystem;
    FIELDS(_matchSubsystem)

    Ref<board::Tile> _tile;
    Latest _precomputing;
    std::vector<board::Path> _movablePaths;
    Coordinates _movableCoordinates, _attackableCoordinates, _healableCoordinates;
    std::optional<BoardCoordinates> _preComputedOrigin;
};

}
