#pragma once

#include "game/Board/Views.h"
#include "game/Core/Match/CommandsSubsystem.h"
#include "game/Core/Match/SceneBoard.h"

namespace tindlewick::board {

class BlockSpawner;
class CapturePointSpawner;
class CommanderSpawner;
class GhostSpawner;
class ObstacleSpawner;
class PawnSpawner;
class TileSpawner;

/// The board of the match scene. It builds its squares and what stands on them from a layout; who plays on it is
/// spawned by the course of the match. Reach it by MatchSubsystem::gameplay().
class Board : public Component, public match::SceneBoard {
public:
    void Generate(const Layout& layout);
    void Clear();

    BoardCoordinates size() const { return _size; }    ///< of the playing area, without the commanders' rows
    BoardCoordinates gridSize() const { return _size.AddRows(2); }                       ///< as path searches count it
    const std::vector<BoardCoordinates>& coordinates() const { return _coordinates; }    ///< the commanders' come last
    const std::vector<Ref<Tile>>& tiles() const { return _tiles; }
    const std::vector<Ref<entities::Obstacle>>& obstacles() const { return _obstacles; }
    const std::vector<Ref<entities::CapturePoint>>& capturePoints() const { return _capturePoints; }
    Tile* GetTile(BoardCoordinates coordinates) const;    ///< none outside, and below a rock
    std::optional<BoardCoordinates> GetCommanderCoordinates(Player player) const;
    Tile* GetBefore(const Tile& tile) const;    ///< the next one towards the camera

    struct ViewBundle {
        const Board& board;
        ObstacleView Obstacles{board};
        CapturePointView CapturePoints{board};
        TileView Tiles{board};
        CommanderView Commanders{board};
        GhostView Ghosts{board};
        PawnView Pawns{board};
    };
    ViewBundle views() const { return {*this}; }

    struct SpawnerBundle {
        TileSpawner& Tiles;
        CommanderSpawner& Commanders;
        GhostSpawner& Ghosts;
        PawnSpawner& Pawns;
    };
    SpawnerBundle spawners() const;

    // Who is chosen and aimed at. The match's own events keep it.
    Ref<Pawn> selectedPawn, targetedPawn;
    Ref<entities::Obstacle> selectedObstacle, targetedObstacle;
    /// The square that a press on a point of the screen would mean now, as long as somebody answers presses.
    std::function<Tile*(vec2)> meantAt;

    void ShowStatusEffects(const wire::StatusEffects& effects) override;
    void ShowSkillStates(const wire::SkillStates& skills) override;

private:
    void Created() override;
    Task<> Start() override;
    Task<> CatchUp();
    bool isBehindTurn() const;

    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<commands::CommandsSubsystem> _commandsSubsystem;
    BoardCoordinates _size{13, 13};
    Ref<TileSpawner> _tileSpawner;
    Ref<BlockSpawner> _blockSpawner;
    Ref<CapturePointSpawner> _capturePointSpawner;
    Ref<ObstacleSpawner> _obstacleSpawner;
    Ref<CommanderSpawner> _commanderSpawner;
    Ref<GhostSpawner> _ghostSpawner;
    Ref<PawnSpawner> _pawnSpawner;
    FIELDS(_matchSubsystem, _commandsSubsystem, _size, _tileSpawner, _blockSpawner, _capturePointSpawner,
           _obstacleSpawner, _commanderSpawner, _ghostSpawner, _pawnSpawner)

    std::vector<BoardCoordinates> _coordinates;
    std::vector<Ref<Tile>> _tiles;
    std::vector<Ref<Tile>> _grid;    // row by row, the commanders' rows included; none where there is no tile
    std::vector<Ref<entities::Obstacle>> _obstacles;
    std::vector<Ref<entities::CapturePoint>> _capturePoints;
    Latest _catchingUp;
};

}
