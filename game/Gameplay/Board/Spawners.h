#pragma once

#include "game/Gameplay/Board/Board.h"

// What makes the objects of the board from their templates, puts them in their places and wires them. Each stands
// beside the board. Where a template or a tile is missing, nothing is spawned.
namespace tindlewick::board {

/// Squares and coordinates to places: column to x, row to z.
struct Grid {
    float spacing = 1, scale = 1, yPosition = 0;
    FIELDS(spacing, scale, yPosition)
    vec3 place(BoardCoordinates c) const { return {spacing * float(c.column), yPosition, spacing * float(c.row)}; }
};

class TileSpawner : public Component {
public:
    std::vector<Ref<Tile>> Spawn(const Coordinates& coordinates);
    void Clear();

private:
    Ref<SceneObject> _instantiationParent;
    Map<std::int32_t, Asset<SceneObject>> _templates;    // by the kind of square, see the source
    Grid _grid;
    FIELDS(_instantiationParent, _templates, _grid)
};

/// The ground below the tiles.
class BlockSpawner : public Component {
public:
    void Spawn(const Coordinates& coordinates);
    void Clear();

private:
    Ref<SceneObject> _instantiationParent;
    std::vector<Asset<SceneObject>> _templates;
    Grid _grid;
    FIELDS(_instantiationParent, _templates, _grid)
};

class CapturePointSpawner : public Component {
public:
    std::vector<Ref<entities::CapturePoint>> Spawn(const std::vector<CapturePoint>& points);
    void Clear();

private:
    Ref<SceneObject> _instantiationParent;
    Asset<SceneObject> _template;
    Grid _grid;
    FIELDS(_instantiationParent, _template, _grid)
};

/// Obstacles of one kind that touch become one structure: each piece takes the shape that its neighbours ask for.
class ObstacleSpawner : public Component {
public:
    std::vector<Ref<entities::Obstacle>> Spawn(const std::vector<Obstacle>& obstacles);
    void Clear();

private:
    Ref<SceneObject> _instantiationParent;
    std::vector<Asset<SceneObject>> _templates;
    Grid _grid;
    FIELDS(_instantiationParent, _templates, _grid)
};

class CommanderSpawner : public Component {
public:
    entities::Commander* Spawn(const wire::GameplayPawn& pawn, wire::MatchCommander commander);
    void Clear();

private:
    Ref<SceneObject> _instantiationParent;
    Map<wire::CommanderType, Asset<SceneObject>> _commanderTemplates;
    Asset<SceneObject> _defaultCommanderTemplate;
    float _scale = 1;
    FIELDS(_instantiationParent, _commanderTemplates, _defaultCommanderTemplate, _scale)
};

class PawnSpawner : public Component {
public:
    Pawn* Spawn(Player player, wire::PawnType type, BoardCoordinates coordinates);    ///< not set up, told to nobody
    Pawn* Spawn(const wire::GameplayPawn& pawn);
    std::vector<Pawn*> Spawn(const std::vector<wire::GameplayPawn>& pawns);
    void Clear();
    SceneObject* instantiationParent() const { return _instantiationParent.get(); }

private:
    Asset<match::MatchSubsystem> _matchSubsystem;
    Ref<SceneObject> _instantiationParent;
    Map<wire::PawnType, Asset<SceneObject>> _pawnTemplates;
    float _scale = 1;
    FIELDS(_matchSubsystem, _instantiationParent, _pawnTemplates, _scale)
};

class GhostSpawner : public Component {
public:
    entities::Ghost* Spawn(const wire::GameplayPawn& pawn);
    entities::Ghost* Spawn(Player player, wire::PawnType type, BoardCoordinates coordinates);
    std::vector<entities::Ghost*> Spawn(const std::vector<wire::GameplayPawn>& ghosts);
    void Clear();

private:
    Asset<match::MatchSubsystem> _matchSubsystem;
    Ref<PawnSpawner> _pawnSpawner;
    FIELDS(_matchSubsystem, _pawnSpawner)
};

}
