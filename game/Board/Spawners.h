#pragma once

#include "engine/motion/Model.h"
#include "game/Board/Board.h"
#include "game/Board/Entities/Obstacle.h"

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
    Asset<SceneObject> _template;
    Grid _grid;
    FIELDS(_instantiationParent, _template, _grid)
};

ENUM(Ground, std::int32_t, None = 0, Light, Dark, Path, Bare)

struct Block {
    Asset<Model> model;
    float frequency = 1;    ///< beside the others of its ground
    FIELDS(model, frequency)
};

/// The ground below the tiles: a chequered meadow with paved ways. It is merged into one mesh, as nothing of it moves.
class BlockSpawner : public Component {
public:
    void Spawn(const Coordinates& coordinates, const Coordinates& bare);    ///< bare: below rocks and ruins
    void Clear();

private:
    Ground groundAt(BoardCoordinates coordinates) const;
    const Model* PickRandom(Ground ground) const;
    void layForSteps(const Coordinates& coordinates);

    Ref<SceneObject> _instantiationParent;
    Map<Ground, std::vector<Block>> _blocks;
    std::vector<std::string> _ways;    // a line for each row, the commanders' included: "=" is paved, "#" bears nothing
    Grid _grid;
    FIELDS(_instantiationParent, _blocks, _ways, _grid)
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
    entities::Obstacle* InstantiateObstacle(const Obstacle& obstacle, const std::vector<Obstacle>& group);

    Ref<SceneObject> _instantiationParent;
    std::vector<Asset<SceneObject>> _templates;
    Grid _grid;
    FIELDS(_instantiationParent, _templates, _grid)
};

class CommanderSpawner : public Component {
public:
    Pawn* Spawn(const wire::GameplayPawn& pawn, wire::MatchCommander commander);
    void Clear();

private:
    Asset<match::MatchSubsystem> _matchSubsystem;
    Ref<SceneObject> _instantiationParent;
    Map<wire::CommanderType, Asset<SceneObject>> _commanderTemplates;
    Asset<SceneObject> _defaultCommanderTemplate;
    float _scale = 1, _turn = 0;
    FIELDS(_matchSubsystem, _instantiationParent, _commanderTemplates, _defaultCommanderTemplate, _scale, _turn)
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
    float _scale = 1, _turn = 0;    // degrees that it turns from its enemy towards who looks on
    FIELDS(_matchSubsystem, _instantiationParent, _pawnTemplates, _scale, _turn)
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
