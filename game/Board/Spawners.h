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

/// Of what stands on its squares from the beginning to the end.
class GridSpawner : public Component {
public:
    void Clear();

protected:
    Ref<SceneObject> _instantiationParent;
    Grid _grid;
    FIELDS(_instantiationParent, _grid)
};

class TileSpawner : public GridSpawner {
public:
    std::vector<Ref<Tile>> Spawn(const Coordinates& coordinates);

private:
    Asset<SceneObject> _template;
    FIELDS(_template)
};

ENUM(Ground, std::int32_t, None = 0, Light, Dark, Path, Bare)

struct Block {
    Asset<Model> model;
    float frequency = 1;    ///< beside the others of its ground
    FIELDS(model, frequency)
};

/// The ground below the tiles: a chequered meadow with paved ways. It is merged into one mesh, as nothing of it moves.
class BlockSpawner : public GridSpawner {
public:
    void Spawn(const Coordinates& coordinates, const Coordinates& bare);    ///< bare: below rocks and ruins

private:
    Ground groundAt(BoardCoordinates coordinates) const;
    const Model* PickRandom(Ground ground) const;
    void layForSteps(const Coordinates& coordinates);

    Map<Ground, std::vector<Block>> _blocks;
    std::vector<std::string> _ways;    // a line for each row, the commanders' included: "=" is paved, "#" bears nothing
    FIELDS(_blocks, _ways)
};

class CapturePointSpawner : public GridSpawner {
public:
    std::vector<Ref<entities::CapturePoint>> Spawn(const std::vector<CapturePoint>& points);

private:
    Asset<SceneObject> _template;
    FIELDS(_template)
};

/// Obstacles of one kind that touch become one structure: each piece takes the shape that its neighbours ask for.
class ObstacleSpawner : public GridSpawner {
public:
    std::vector<Ref<entities::Obstacle>> Spawn(const std::vector<Obstacle>& obstacles);

private:
    entities::Obstacle* InstantiateObstacle(const Obstacle& obstacle, const std::vector<Obstacle>& group);

    std::vector<Asset<SceneObject>> _templates;
    FIELDS(_templates)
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
    entities::Ghost* SpawnShadow(const wire::GameplayPawn& pawn);    ///< stands on no square, and nobody hears of it
    void Clear();

private:
    Asset<match::MatchSubsystem> _matchSubsystem;
    Ref<PawnSpawner> _pawnSpawner;
    FIELDS(_matchSubsystem, _pawnSpawner)
};

}
