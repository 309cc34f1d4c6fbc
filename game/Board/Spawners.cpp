/*
 * Makes what the board shows out of templates: tiles, ground, capture points, obstacles, pawns,
 * commanders and ghosts. Whatever lies on the grid is cleared before each new spawn. Pawns and
 * commanders stand on tiles looked up on the board, so the tiles must be there first, and spawning
 * more of them clears nothing. A ghost is made from a pawn that is spawned for the moment and
 * destroyed again. Ghosts are sought below the pawns' parent, so clearing goes by what a pawn is.
 */
#include "game/Board/Spawners.h"

#include "game/Board/Entities/Commander.h"

#include "engine/base/Enums.h"
#include "engine/graphics/Meshes.h"
#include "engine/physics/Collider.h"
#include "game/Board/Entities/CapturePoint.h"
#include "game/Board/Entities/Ghost.h"
#include "game/Board/Entities/Ground.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::board {

COMPONENT(GridSpawner, Component)
COMPONENT(TileSpawner, GridSpawner)
COMPONENT(BlockSpawner, GridSpawner)
COMPONENT(CapturePointSpawner, GridSpawner)
COMPONENT(ObstacleSpawner, GridSpawner)
COMPONENT(CommanderSpawner, Component)
COMPONENT(PawnSpawner, Component)
COMPONENT(GhostSpawner, Component)

namespace {

Board& boardBeside(const Component& spawner) { return *spawner.find<Board>(); }

void destroyChildren(const Ref<SceneObject>& parent) {
    for (auto& child : parent->children()) Destroy(child);
}

// Divides the parent's scale out again: a wanted 1 below a parent of 2 becomes a local 0.5. No
// component of the parent's scale may be zero.
void setWorldScale(Transform& transform, vec3 scale) {
    transform.setLocalScale(transform.parent() ? scale / transform.parent()->scale() : scale);
}

SceneObject* spawnOnGrid(const SceneObject& source, const Ref<SceneObject>& parent, const Grid& grid,
                         BoardCoordinates coordinates, std::string_view kind) {
    auto* made = Instantiate(source, parent.get());
    made->setName(fmt::format("{} - {}", kind, coordinates.ToString()));
    // The place is local and moves with the parent; the scale set next is the world's. With a
    // spacing of 2, row 1 and column 3 lie at x 6 and z 2.
    made->transform().setLocalPosition(grid.place(coordinates));
    setWorldScale(made->transform(), vec3(grid.scale));
    return made;
}

/// On its square, and facing the other side. Sides look at the board from opposite ends of its rows.
SceneObject* spawnOnTile(const SceneObject& source, const Ref<SceneObject>& parent, const Tile& tile, float scale,
                         Player player, float turn, const match::Match* match) {
    // Mirrored when B looks on; without a match it is as if A did. A turn of 30 gives A's pawns 30
    // degrees and B's 150 when A looks on, but -30 and 210 when B does.
    if (match && match->player() == Player::B) turn = -turn;
    const float yaw = player == Player::B ? 180 - turn : turn;
    auto* made = Instantiate(source, tile.transform().position(),
                             source.transform().localRotation() * fromEuler({0, yaw, 0}), parent.get());
    setWorldScale(made->transform(), source.transform().localScale() * scale);
    return made;
}

template <class F> void destroyPawns(const Ref<SceneObject>& parent, F those) {
    for (auto* pawn : parent->findAllBelow<Pawn>(false))
        if (those(*pawn)) Destroy(&pawn->object());
}

}

// ---- the floor ------------------------------------------------------------------------------------------------------
void GridSpawner::Clear() { destroyChildren(_instantiationParent); }

std::vector<Ref<Tile>> TileSpawner::Spawn(const Coordinates& coordinates) {
    Clear();
    std::vector<Ref<Tile>> tiles;
    for (auto& one : coordinates) {
        auto* tile = spawnOnGrid(*_template, _instantiationParent, _grid, one, "Tile")->find<Tile>();
        tile->Setup(one);
        tiles.push_back(tile);
    }
    return tiles;
}

Ground BlockSpawner::groundAt(BoardCoordinates c) const {
    // As an unsigned size a negative row or column becomes huge and fails the comparison too.
    // Squares beyond the text count as '.', which is chequered: row 2 and column 3 add up to 5,
    // which is odd and so dark.
    const char drawn = std::size_t(c.row) < _ways.size() && std::size_t(c.column) < _ways[std::size_t(c.row)].size()
                           ? _ways[std::size_t(c.row)][std::size_t(c.column)]
                           : '.';
    return drawn == '#'                  ? Ground::None
           : drawn == '='                ? Ground::Path
           : (c.row + c.column) % 2 == 0 ? Ground::Light
                                         : Ground::Dark;
}

const Model* BlockSpawner::PickRandom(Ground ground) const {
    auto* blocks = _blocks.find(ground);
    if (!blocks) return nullptr;
    float total = 0;
    for (auto& block : *blocks) total += block.frequency;
    // Draws by weight. With frequencies 1 and 3, a draw of 2.5 falls to 1.5 at the first block and
    // to -1.5 at the second, which is taken; so the second comes three times as often.
    float drawn = Application::current().random().range(0.f, total);
    for (auto& block : *blocks)
        if ((drawn -= block.frequency) <= 0) return block.model.get();
    // Reached with an empty list, or when rounding leaves a trace of the draw after the last
    // block. The square then gets no block.
    return nullptr;
}

void BlockSpawner::Spawn(const Coordinates& coordinates, const Coordinates& bare) {
    Clear();
    auto* ground = newObject("Ground", _instantiationParent.get());
    auto lay = [&](BoardCoordinates one, Ground kind) {
        if (auto* model = PickRandom(kind)) {
            auto* block = newObject("Block - " + one.ToString(), ground);
            block->transform().setLocalPosition(_grid.place(one));
            block->transform().setLocalScale(vec3(_grid.scale));
            block->transform().setLocalEuler({0, 90.f * float(Application::current().random().range(0, 4)), 0});
            block->add<MeshRenderer>().setModel(model);
        }
    };
    for (auto& one : coordinates) lay(one, groundAt(one));
    for (auto& one : bare) lay(one, Ground::Bare);
    // Merging reads the blocks, so it comes before they are destroyed. They are switched off as
    // well, so that they aren't drawn along with the merged mesh.
    auto merged = mergeMeshes(*ground);
    for (auto& block : ground->children()) Destroy(block), block->setActive(false);
    ground->add<MeshRenderer>().setModel(merged.get());
    layForSteps(coordinates);
}

// One meadow, and on it the paved squares: steps hear what lies uppermost. All a little deeper than the feet, from
// where they look.
void BlockSpawner::layForSteps(const Coordinates& coordinates) {
    // Two corners become a centre and a size: heights of -0.2 and -0.03 give a centre at -0.115
    // and a height of 0.17.
    auto lay = [&](entities::GroundType type, vec3 from, vec3 to) {
        auto* object = newObject("Surface", _instantiationParent.get());
        object->layer = entities::Ground::layer;
        object->add<Collider>().setBox((from + to) * 0.5f, to - from);
        object->add<entities::Ground>().setValue(type);
    };
    vec3 low(1e3f), high(-1e3f);
    for (auto& one : coordinates) {
        const auto place = _grid.place(one);
        low = glm::min(low, place), high = glm::max(high, place);
        // Paving ends 0.03 below the grid and the meadow 0.04 below it, so paving lies uppermost
        // by 0.01. The 0.5 is half a square at a spacing of 1.
        if (groundAt(one) == Ground::Path)
            lay(entities::GroundType::Concrete, place - vec3(0.5f, 0.2f, 0.5f), place + vec3(0.5f, -0.03f, 0.5f));
    }
    lay(entities::GroundType::Grass, low - vec3(0.5f, 0.2f, 0.5f), high + vec3(0.5f, -0.04f, 0.5f));
}

// ---- what stands on it ----------------------------------------------------------------------------------------------
std::vector<Ref<entities::CapturePoint>> CapturePointSpawner::Spawn(const std::vector<CapturePoint>& points) {
    Clear();
    std::vector<Ref<entities::CapturePoint>> spawned;
    for (auto& point : points) {
        auto coordinates = point.coordinates();
        if (!coordinates) {
            logWarning("the capture point {} has {} squares and can't be shown", point.id.text(), point.zone.size());
            // So the result can be shorter than the points, and its indices needn't match theirs.
            continue;
        }
        auto* made = spawnOnGrid(*_template, _instantiationParent, _grid, *coordinates, "Capture Point")
                         ->find<entities::CapturePoint>();
        made->Setup(*coordinates, point.capturedBy);
        spawned.push_back(made);
    }
    return spawned;
}

namespace {

using entities::ObstacleShape;

// The pointer leads into the given vector and holds only while that isn't changed.
const Obstacle* findAt(const std::vector<Obstacle>& obstacles, BoardCoordinates coordinates) {
    auto found = std::ranges::find(obstacles, coordinates, &Obstacle::coordinates);
    return found == obstacles.end() ? nullptr : &*found;
}

/// Those of one kind; the others never belong to their structure.
std::vector<std::vector<Obstacle>> byKind(const std::vector<Obstacle>& obstacles) {
    Map<int, std::vector<Obstacle>> kinds;
    for (auto& obstacle : obstacles) kinds.slot(ToMask(obstacle.behaviours)).push_back(obstacle);
    std::vector<std::vector<Obstacle>> all;
    for (auto& [mask, kind] : kinds) all.push_back(kind);
    return all;
}

/// Those that touch, beside or behind each other.
std::vector<std::vector<Obstacle>> FindGroups(const std::vector<Obstacle>& obstacles) {
    std::vector<std::vector<Obstacle>> groups;
    Coordinates visited;
    auto visit = [&](const Obstacle* obstacle) {
        // Null stands for a square without an obstacle. A second obstacle of the same kind on a
        // visited square is refused as well, so it joins no group and isn't spawned.
        if (!obstacle || std::ranges::find(visited, obstacle->coordinates) != visited.end()) return false;
        visited.push_back(obstacle->coordinates);
        return true;
    };
    for (auto& first : obstacles) {
        if (!visit(&first)) continue;
        auto& group = groups.emplace_back(std::vector{first});
        // The group grows while it is walked, hence the index: a push_back that reallocates would
        // leave an iterator dangling. Obstacles in columns 0, 1 and 2 of a row join one after the
        // other; one in column 4 begins a group of its own.
        for (std::size_t i = 0; i < group.size(); ++i)
            for (auto& beside : group[i].coordinates.Adjacent(Adjacency::Orthogonal))
                if (auto* neighbour = findAt(obstacles, beside); visit(neighbour)) group.push_back(*neighbour);
    }
    return groups;
}

struct Piece {
    ObstacleShape shape;
    vec3 forward;
};

/// Pieces lie as they are modelled: their joints behind them, those of a corner behind to the left and right.
Piece pieceFor(BoardCoordinates at, const Coordinates& neighbours) {
    auto awayFrom = [&](BoardCoordinates neighbour) { return at.DirectionVectorTo(neighbour); };
    // Mirrors the neighbour through the square: round (2, 2), the neighbour (2, 3) is opposed if
    // (2, 1) is there as well.
    auto isOpposed = [&](BoardCoordinates one) {
        return std::ranges::find(neighbours, at + at - one) != neighbours.end();
    };
    auto& random = Application::current().random();
    // Drawn whether or not the case below uses it, so each piece moves the random sequence on.
    const auto anyWay = fromEuler({0, 90.f * float(random.range(0, 4)), 0}) * vec3(0, 0, 1);
    switch (neighbours.size()) {
    case 0: return {ObstacleShape::Single, anyWay};
    case 1: return {ObstacleShape::End, awayFrom(neighbours[0])};
    case 2:
        // Two neighbours in line make a straight piece, which may lie either way round, so chance
        // decides. Otherwise they meet at a right angle, and the sum of their directions is the
        // diagonal between them.
        if (isOpposed(neighbours[0]))
            return {ObstacleShape::Middle, awayFrom(neighbours[std::size_t(random.range(0, 2))])};
        return {ObstacleShape::Corner, awayFrom(neighbours[0]) + awayFrom(neighbours[1])};
    // Two of the three oppose each other and the one left over is the stem: with (1, 2), (3, 2)
    // and (2, 3) round (2, 2) it is (2, 3), as (2, 1) is missing.
    case 3: return {ObstacleShape::T, awayFrom(*std::ranges::find_if_not(neighbours, isOpposed))};
    default: return {ObstacleShape::Cross, anyWay};
    }
}

}

std::vector<Ref<entities::Obstacle>> ObstacleSpawner::Spawn(const std::vector<Obstacle>& obstacles) {
    Clear();
    std::vector<Ref<entities::Obstacle>> spawned;
    for (auto& kind : byKind(obstacles))
        for (auto& group : FindGroups(kind))
            for (auto& obstacle : group)
                if (auto* made = InstantiateObstacle(obstacle, group)) spawned.push_back(made);
    return spawned;
}

entities::Obstacle* ObstacleSpawner::InstantiateObstacle(const Obstacle& obstacle, const std::vector<Obstacle>& group) {
    Coordinates neighbours;
    // Only the group is searched, so an obstacle of another kind next door makes no joint.
    for (auto& beside : obstacle.coordinates.Adjacent(Adjacency::Orthogonal))
        if (findAt(group, beside)) neighbours.push_back(beside);
    const auto piece = pieceFor(obstacle.coordinates, neighbours);
    // The first template that fits is taken, and a Single fits any shape, so one listed ahead of
    // the shaped pieces with the same behaviours is chosen instead of them.
    auto fits = [&](const Asset<SceneObject>& source) {
        auto& one = *source->find<entities::Obstacle>();
        return one.HasBehaviours(obstacle.behaviours)
               && (one.shape() == ObstacleShape::Single || one.shape() == piece.shape);
    };
    auto source = std::ranges::find_if(_templates, fits);
    if (source == _templates.end()) {
        logWarning("nothing shows the obstacle on {}", obstacle.coordinates.ToString());
        return nullptr;
    }
    auto* made = spawnOnGrid(**source, _instantiationParent, _grid, obstacle.coordinates, "Obstacle")
                     ->find<entities::Obstacle>();
    if (made->shape() != ObstacleShape::Single) made->transform().setRotation(lookRotation(piece.forward));
    // Only what can be destroyed is tied to its tile and moved onto it. The rest is set up with
    // null and stays at its place on the grid.
    auto* tile = obstacle.HasBehaviour(ObstacleBehaviourType::NonDestructible)
                     ? nullptr
                     : boardBeside(*this).GetTile(obstacle.coordinates);
    if (tile) made->transform().setPosition(tile->transform().position());
    made->Setup(obstacle, tile);
    return made;
}

// ---- who plays on it ------------------------------------------------------------------------------------------------
Pawn* CommanderSpawner::Spawn(const wire::GameplayPawn& pawn, wire::MatchCommander commander) {
    auto* chosen = _commanderTemplates.find(commander.type);
    auto* source = chosen ? chosen->get() : _defaultCommanderTemplate.get();
    auto& board = boardBeside(*this);
    // The square is the board's choice for this player; the coordinates in the pawn's data aren't
    // used.
    auto coordinates = board.GetCommanderCoordinates(pawn.player);
    auto* tile = coordinates ? board.GetTile(*coordinates) : nullptr;
    if (!source || !tile) return nullptr;
    auto* made = spawnOnTile(*source, _instantiationParent, *tile, _scale, pawn.player, _turn, _matchSubsystem->match())
                     ->find<Pawn>();
    made->object().setName(fmt::format("Commander for {} ({})", nameOf(pawn.player), coordinates->ToString()));
    made->Setup(tile, pawn, false);
    // Used without a check, so each commander template needs a commander part.
    made->commander()->Setup(commander.pet);
    return made;
}

void CommanderSpawner::Clear() {
    destroyPawns(_instantiationParent, [](Pawn& pawn) { return pawn.commander(); });
}

Pawn* PawnSpawner::Spawn(Player player, wire::PawnType type, BoardCoordinates coordinates) {
    auto* source = _pawnTemplates.find(type);
    auto* tile = boardBeside(*this).GetTile(coordinates);
    if (!source || !tile) return nullptr;
    auto* made = spawnOnTile(**source, _instantiationParent, *tile, _scale, player, _turn, _matchSubsystem->match());
    made->setName(fmt::format("{} for {} ({})", nameOf(type), nameOf(player), coordinates.ToString()));
    return made->find<Pawn>();
}

Pawn* PawnSpawner::Spawn(const wire::GameplayPawn& pawn) {
    auto* made = Spawn(pawn.player, pawn.type, pawn.coordinates);
    if (!made) return nullptr;
    // The tile can't be missing here, or the spawn above would have failed. Setup comes before the
    // event, so that listeners meet a finished pawn; without a match it is made but not announced.
    made->Setup(boardBeside(*this).GetTile(pawn.coordinates), pawn, false);
    if (auto* match = _matchSubsystem->match()) match->events().Pawns.OnSpawned(made);
    return made;
}

std::vector<Pawn*> PawnSpawner::Spawn(const std::vector<wire::GameplayPawn>& pawns) {
    std::vector<Pawn*> spawned;
    for (auto& pawn : pawns)
        if (auto* made = Spawn(pawn)) spawned.push_back(made);
    return spawned;
}

void PawnSpawner::Clear() {
    // Ghosts are spared because they are sought below this same parent and have a Clear of their
    // own.
    destroyPawns(_instantiationParent, [](Pawn& pawn) { return !pawn.isGhost() && !pawn.commander(); });
}

entities::Ghost* GhostSpawner::Spawn(const wire::GameplayPawn& pawn) {
    // This overload announces nothing, so nobody hears of the passing pawn, only of the ghost. The
    // pawn must last until the ghost has been made from it.
    auto* source = _pawnSpawner->Spawn(pawn.player, pawn.type, pawn.coordinates);
    if (!source) return nullptr;
    auto* ghost = source->CreateGhost(pawn, boardBeside(*this).GetTile(pawn.coordinates));
    Destroy(&source->object());
    if (auto* match = _matchSubsystem->match()) match->events().Ghosts.OnSpawned(ghost);
    return ghost;
}

entities::Ghost* GhostSpawner::Spawn(Player player, wire::PawnType type, BoardCoordinates coordinates) {
    auto* source = _pawnSpawner->Spawn(player, type, coordinates);
    if (!source) return nullptr;
    auto* ghost = source->CreateGhost();
    Destroy(&source->object());
    return ghost;
}

entities::Ghost* GhostSpawner::SpawnShadow(const wire::GameplayPawn& pawn) {
    auto* source = _pawnSpawner->Spawn(pawn.player, pawn.type, pawn.coordinates);
    if (!source) return nullptr;
    // The null takes the place of the tile. The pawn it is made from still needs one on its
    // square, or the spawn above fails.
    auto* ghost = source->CreateGhost(pawn, nullptr);
    Destroy(&source->object());
    ghost->find<entities::Ghostable>()->StandFirm(false);
    return ghost;
}

std::vector<entities::Ghost*> GhostSpawner::Spawn(const std::vector<wire::GameplayPawn>& ghosts) {
    std::vector<entities::Ghost*> spawned;
    for (auto& one : ghosts)
        if (auto* ghost = Spawn(one)) spawned.push_back(ghost);
    return spawned;
}

void GhostSpawner::Clear() {
    destroyPawns(Ref(_pawnSpawner->instantiationParent()),
                 [](Pawn& pawn) { return pawn.isGhost() && !pawn.commander(); });
}

}
