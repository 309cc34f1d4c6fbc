/*
 * Keeps a pawn's tile and works out where it can move, strike and heal. Obstacles and other pawns
 * come from the match's state, while attack, heal and target squares start at the pawn's tile
 * unless another origin is given. Moves are computed ahead by PreComputeCoordinates and kept;
 * attacks and heals are worked out anew at each call. Without a match the queries give empty
 * lists.
 */
#include "game/Board/Entities/Navigator.h"

#include "game/Board/Entities/Pawn.h"
#include "rules/Reach.h"

namespace tindlewick::entities {
namespace {

using match::ServerObstacle, match::ServerPawn;

// Without a behaviour it takes the squares of all obstacles, otherwise only of those that have it.
Coordinates squaresOf(const std::vector<ServerObstacle>& obstacles,
                      std::optional<board::ObstacleBehaviourType> behaviour = {}) {
    Coordinates squares;
    for (auto& obstacle : obstacles)
        if (!behaviour || obstacle.behaviours.HasBehaviour(*behaviour)) squares.push_back(obstacle.coordinates);
    return squares;
}

// Any obstacle between the two squares blocks the view, whatever its behaviours.
bool inSight(const std::vector<ServerObstacle>& obstacles, BoardCoordinates from, BoardCoordinates to) {
    return std::ranges::none_of(
        obstacles, [&](auto& obstacle) { return obstacle.coordinates.IsBetween(from, to, board::Alignment::All); });
}

const board::CoordinateSpace& spaceFor(ActionType type, wire::PawnType pawn) {
    // Static because the function returns a reference: a local one would be gone by the time the
    // caller used it.
    static const board::CoordinateSpace nothing;
    return type == ActionType::Attack ? board::attackSpace(pawn)
           : type == ActionType::Heal ? board::healSpace(pawn)
                                      : nothing;
}

bool contains(const Coordinates& squares, BoardCoordinates c) { return std::ranges::find(squares, c) != squares.end(); }

}

COMPONENT(Navigator, Component)

void Navigator::Created() { _pawn = find<Pawn>(); }

match::ServerState* Navigator::state() const {
    auto* match = _matchSubsystem ? _matchSubsystem->match() : nullptr;
    return match ? &match->state() : nullptr;
}

// Leaves before it joins, so that setting the same tile again still ends with the object among its
// occupants. A null tile just takes it off the board.
void Navigator::SetTile(board::Tile* tile) {
    if (_tile) _tile->RemoveOccupant(&object());
    _tile = tile;
    if (tile) tile->AddOccupant(&object());
}

Task<> Navigator::PreComputeCoordinates(int stamina) {
    // The smaller limit counts: range 3 with stamina 2 gives paths for 2. The origin is the square
    // in the match's state, not the tile shown. If the match doesn't know the pawn, the earlier
    // paths stay.
    if (auto pawn = _pawn->server())
        _movablePaths = pathsFrom(pawn->coordinates, std::min(pawn->attributes.range(), stamina));
    co_return;
}

// Here the stamina counts as given, without the pawn's range as a limit, and the kept paths don't
// change.
Task<std::vector<board::Path>> Navigator::ComputeMovablePaths(BoardCoordinates origin, int stamina) {
    co_return pathsFrom(origin, stamina);
}

std::vector<board::Path> Navigator::pathsFrom(BoardCoordinates origin, int stamina) const {
    std::vector<board::Path> paths;
    auto* match = _matchSubsystem->match();
    if (!match || stamina < 1) return paths;

    // The playing rows lie between two rows for the commanders: 6 rows become 8, of which rows 0
    // and 7 are blocked below.
    const auto size = match->layout().boardSize.AddRows(2);
    auto blocked = squaresOf(match->state().Obstacles());
    for (auto& pawn : match->state().Pawns())
        if (pawn->id != _pawn->id()) blocked.push_back(pawn->coordinates);
    for (int column = 0; column < size.column; ++column)    // the commanders' rows
        blocked.insert(blocked.end(), {{0, column}, {size.row - 1, column}});

    auto reached = board::DistanceField(size, blocked, origin, stamina).reached();
    // Sorted by board index, so that the paths come in a fixed order, whatever order the search
    // reached them in.
    std::ranges::sort(reached, {}, [&](auto c) { return board::GetIndexFromCoordinates(c, size.column); });
    // Uses the same blocked squares as the search above, so each path keeps to squares that the
    // reach allowed.
    for (auto c : reached) paths.push_back(board::AStar::Find(size, blocked, origin, c));    // the way that is sent
    return paths;
}

Coordinates Navigator::GetAttackCoordinates(std::optional<BoardCoordinates> origin) const {
    Coordinates targets;
    auto* state = this->state();
    if (!state || !_tile) return targets;

    const auto from = origin.value_or(_tile->coordinates());
    const auto obstacles = state->Obstacles();
    // The attack space is given only the indestructible obstacles, but inSight counts all of them.
    // So a breakable one can be a target and still hide what stands behind it.
    const auto reach = board::attackSpace(_pawn->type())
                           .GetCoordinates(from, squaresOf(obstacles, board::ObstacleBehaviourType::NonDestructible));
    auto reaches = [&](BoardCoordinates c) { return contains(reach, c) && inSight(obstacles, from, c); };
    // Commanders are never offered as targets here, nor in GetHealCoordinates.
    for (auto& pawn : state->Pawns())
        if (pawn->player == wire::Opponent(_pawn->player()) && pawn->type != wire::PawnType::Commander
            && reaches(pawn->coordinates))
            targets.push_back(pawn->coordinates);
    // Intact breakable obstacles are targets too, whoever's side they stand on. They follow the
    // pawns in the list.
    for (auto& obstacle : obstacles)
        if (auto& breakable = obstacle.behaviours.destructible;
            breakable && !breakable->destroyed() && reaches(obstacle.coordinates))
            targets.push_back(obstacle.coordinates);
    return targets;
}

Coordinates Navigator::GetHealCoordinates(std::optional<BoardCoordinates> origin) const {
    Coordinates targets;
    auto* state = this->state();
    if (!state || !_tile) return targets;

    const auto from = origin.value_or(_tile->coordinates());
    // Unlike an attack, healing gives its space every obstacle and makes no separate check of
    // sight.
    const auto reach = board::healSpace(_pawn->type()).GetCoordinates(from, squaresOf(state->Obstacles()));
    // Only wounded pawns of the own side count, and never the healer itself.
    for (auto& pawn : state->Pawns())
        if (pawn->player == _pawn->player() && pawn->id != _pawn->id() && pawn->type != wire::PawnType::Commander
            && !pawn->attributes.fullHealth() && contains(reach, pawn->coordinates))
            targets.push_back(pawn->coordinates);
    return targets;
}

Coordinates Navigator::GetPreComputedCoordinates(ActionType type) const {
    if (type == ActionType::Attack) return GetAttackCoordinates();
    if (type == ActionType::Heal) return GetHealCoordinates();
    Coordinates squares;
    // Moves are as of the last PreComputeCoordinates, so that has to run again after the pawn or
    // the board changes. Other action types give an empty list.
    if (type == ActionType::Move)
        for (auto& path : _movablePaths) squares.push_back(*path.destination());
    return squares;
}

// Aims from the tile the pawn stands on; only indestructible obstacles are passed on.
Coordinates Navigator::GetTargetCoordinates(ActionType type, BoardCoordinates target) const {
    auto* state = this->state();
    if (!state || !_tile) return {};
    return spaceFor(type, _pawn->type())
        .GetTargetCoordinates(_tile->coordinates(), target,
                              squaresOf(state->Obstacles(), board::ObstacleBehaviourType::NonDestructible));
}

}
