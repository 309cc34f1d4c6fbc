/*
 * Builds a match's squares, blocks, capture points and obstacles from a layout, finds tiles by
 * coordinates, and keeps the pawns in step with the match's state. Created hands the board to the
 * match subsystem; Start waits until there is a match and then subscribes to its events. Selecting
 * and targeting write the four public references, while an executed command starts a catch-up that
 * compares the pawns with the server's values once things are quiet. Generate fills the grid that
 * GetTile reads, so there are no tiles to find before it has run.
 */
#include "game/Board/Board.h"

#include "engine/graphics/Camera.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Board/Spawners.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::board {

COMPONENT(Board, Component)

void Board::Created() { _matchSubsystem->SetBoard(this); }

Task<> Board::Start() {
    co_await scope.join();
    co_await Until([this] { return _matchSubsystem->match(); });
    auto& events = _matchSubsystem->match()->events();
    // An ended event empties the reference whichever one it names. When the choice changes, the
    // old one's end therefore has to come before the new one's beginning, or the new one is lost.
    auto follow = [this](Event<AnyRef>& begun, Event<AnyRef>& ended, auto& kept) {
        begun.add(this, [&kept](const AnyRef& one) { kept = one; });
        ended.add(this, [&kept](const AnyRef&) { kept = {}; });
    };
    follow(events.Pawns.OnSelected, events.Pawns.OnDeselected, selectedPawn);
    follow(events.Pawns.OnTargeted, events.Pawns.OnUntargeted, targetedPawn);
    follow(events.Obstacles.OnSelected, events.Obstacles.OnDeselected, selectedObstacle);
    follow(events.Obstacles.OnTargeted, events.Obstacles.OnUntargeted, targetedObstacle);
    events.Commands.OnCommandExecuted.add(this, [this](auto&) { CatchUp().forget(); });
}

bool Board::isBehindTurn() const {
    auto* match = _matchSubsystem->match();
    // Without a match, or after its end, the answer is false, so that CatchUp does not wait for a
    // turn that never comes.
    return match && !match->ended() && match->state().ActivePlayer() != match->activePlayer();
}

// Who strikes and ends the turn at once is faster than a slow device on the other side: there the blow lands after the
// next turn has begun, and brings the effects and cooldowns of its own time. Once nothing is played any more, everybody
// has what the match says.
Task<> Board::CatchUp() {
    constexpr int flight = 600;    // milliseconds that something may still be in the air
    co_await scope.join();
    co_await _catchingUp.newest();
    co_await Delay(flight);
    // The mirror has a new turn a moment before the board does: what that brings is still to be shown.
    co_await Until([this] { return !isBehindTurn(); }, 0);
    // The match is asked for again after the waits, as it may have gone, paused or ended
    // meanwhile. While a command is executing, the pawns are left to it.
    auto* match = _matchSubsystem->match();
    if (!match || match->paused() || match->ended() || _commandsSubsystem->IsExecuting()) co_return;
    // Effects count as the same when id and duration agree, skills when type and cooldown do; a
    // difference in anything else brings no update. Order counts too, as the lists are compared
    // pair by pair.
    auto stateOf = [](auto& effect) { return std::pair(effect.id, effect.duration); };
    auto restOf = [](auto& skill) { return std::pair(skill.type, skill.cooldown); };
    for (auto* pawn : views().Pawns.All()) {
        auto server = pawn->server();
        // A pawn that is dead on either side keeps what it shows, so a death still to be played is
        // not forestalled by bare numbers.
        if (!server || server->Killed() || pawn->attributes().killed()) continue;
        if (const int hitpoints = server->attributes.hitpoints(); hitpoints != pawn->attributes().hitpoints())
            pawn->attributes().setHitpoints(hitpoints);
        if (!std::ranges::equal(server->statusEffects, pawn->statusEffects().effects(), {}, stateOf, stateOf))
            pawn->statusEffects().Set(server->statusEffects);
        if (!std::ranges::equal(server->skillStates, pawn->skills().states(), {}, restOf, restOf))
            pawn->skills().Set(server->skillStates);
    }
}

void Board::Generate(const Layout& layout) {
    _coordinates.clear();
    // Rows move up by one to leave row 0 to commander A. On a 13 by 13 area the squares take rows
    // 1 to 13 and the commanders stand at row 0 and row 14, which makes 169 + 2 = 171 coordinates.
    for (int i = 0; i < _size.row * _size.column; ++i)
        _coordinates.push_back(GetCoordinatesFromIndex(i, _size.column).AddRows(1));
    for (auto player : {Player::A, Player::B}) _coordinates.push_back(*GetCommanderCoordinates(player));

    // Only an indestructible obstacle takes the tile from its square. Under a destructible one the
    // tile is there from the start.
    auto isFree = [&](BoardCoordinates one) {
        return std::ranges::none_of(layout.obstacles, [&](auto& obstacle) {
            return obstacle.coordinates == one && obstacle.HasBehaviour(ObstacleBehaviourType::NonDestructible);
        });
    };
    Coordinates free, bare;
    for (auto& one : _coordinates) (isFree(one) ? free : bare).push_back(one);
    _tiles = _tileSpawner->Spawn(free);
    // The grid counts the commanders' rows in full: 15 * 13 = 195 places for at most 171 tiles.
    // The places beside the commanders and below rocks stay empty.
    _grid.assign(std::size_t(gridSize().row * gridSize().column), {});
    for (auto& tile : _tiles) _grid[std::size_t(GetIndexFromCoordinates(tile->coordinates(), _size.column))] = tile;
    _blockSpawner->Spawn(free, bare);
    _capturePoints = _capturePointSpawner->Spawn(layout.capturePoints);
    _obstacles = _obstacleSpawner->Spawn(layout.obstacles);
}

void Board::Clear() {
    _pawnSpawner->Clear();
    _obstacleSpawner->Clear();
    _blockSpawner->Clear();
    _tileSpawner->Clear();
}

Tile* Board::GetTile(BoardCoordinates c) const {
    const auto size = gridSize();
    // The column needs its own check, since an index alone would run on into the next row: row 2,
    // column 13 gives 2 * 13 + 13 = 39, which is row 3, column 0.
    if (c.row < 0 || c.row >= size.row || c.column < 0 || c.column >= size.column || _grid.empty()) return nullptr;
    return _grid[std::size_t(GetIndexFromCoordinates(c, size.column))].get();
}

Tile* Board::GetBefore(const Tile& tile) const {
    auto* camera = Camera::main();
    const auto away = camera ? camera->transform().forward() : vec3(0, 0, 1);
    // The camera's view is reduced to the board axis it follows most, and the step goes against
    // it. Looking along (0, -0.7, 0.7), z wins and is positive, so the row falls by one. At the
    // edge GetTile answers with none.
    const bool isAlongRow = std::abs(away.x) > std::abs(away.z);
    auto coordinates = tile.coordinates();
    (isAlongRow ? coordinates.column : coordinates.row) += (isAlongRow ? away.x : away.z) < 0 ? 1 : -1;
    return GetTile(coordinates);
}

std::optional<BoardCoordinates> Board::GetCommanderCoordinates(Player player) const {
    // Both stand in the middle column, 13 / 2 = 6. Generate takes the result unchecked because it
    // asks for A and B alone.
    if (player == Player::A) return BoardCoordinates{0, _size.column / 2};
    if (player == Player::B) return BoardCoordinates{_size.row + 1, _size.column / 2};
    return {};
}

Board::SpawnerBundle Board::spawners() const {
    // The bundle holds references, so these four spawners must be assigned before anybody asks for
    // it.
    return {*_tileSpawner, *_commanderSpawner, *_ghostSpawner, *_pawnSpawner};
}

void Board::ShowStatusEffects(const wire::StatusEffects& effects) {
    for (auto& [id, list] : effects)
        if (auto* pawn = views().Pawns.Get(id)) pawn->statusEffects().Set(list);
}
void Board::ShowSkillStates(const wire::SkillStates& skills) {
    for (auto& [id, list] : skills)
        if (auto* pawn = views().Pawns.Get(id)) pawn->skills().Set(list);
}

}
