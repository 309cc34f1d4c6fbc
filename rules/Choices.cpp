#include "rules/Choices.h"

#include "rules/Paths.h"

namespace tindlewick::rules {

namespace {
/// The pawns of a side, some of whom are in its squad.
template <class F> SquadPower squadOf(const PlayerState& player, PowerLimits limits, F isIn) {
    SquadPower squad(limits, int(player.pickingSlots.size()));
    for (auto& pawn : *player.armory)
        if (isIn(pawn.id)) squad.Add(pawn.ancientPower);
        else squad.AddRest(pawn);
    return squad;
}
}

wire::MultiPickingRequest autoPick(const MatchState& state, Player side, PowerLimits limits) {
    auto& player = state.player(side);
    wire::MultiPickingRequest request;
    auto picked = [&](const Guid& id) {
        return player.picked(id) || std::ranges::find(request.ids, id) != request.ids.end();
    };
    std::vector<const wire::GameplayPawn*> candidates;
    for (auto& pawn : *player.armory) candidates.push_back(&pawn);
    std::ranges::stable_sort(candidates, std::greater{},
                             [](auto* pawn) { return std::pair(pawn->isCore, pawn->ancientPower); });

    for (auto& slot : player.pickingSlots) {
        if (slot.locked || slot.id) continue;
        auto squad = squadOf(player, limits, picked);
        auto best =
            std::ranges::find_if(candidates, [&](auto* pawn) { return !picked(pawn->id) && squad.HasPlaceFor(*pawn); });
        if (best == candidates.end()) break;
        request.ids.push_back((*best)->id);
    }
    return request;
}

namespace {
/// How far every square is from a capture point, with the way blocked as it is now.
board::DistanceField distancesTo(const MatchState& state, BoardCoordinates point) {
    std::vector<BoardCoordinates> blocked;
    for (auto& pawn : state.pawns) blocked.push_back(pawn->coordinates);
    for (auto& obstacle : state.obstacles) blocked.push_back(obstacle.coordinates);
    return {state.layout->boardSize.AddRows(2), blocked, point};
}
}

/// Who shoots changes places with a knight near by who stands farther back.
static void putKnightsBefore(wire::MultiPlaceGhostRequest& request, const PlayerState& player, Player side) {
    auto isKnight = [&](auto& placement) {
        return std::ranges::find(*player.armory, placement.id, &wire::GameplayPawn::id)->type == PawnType::Knight;
    };
    auto isBefore = [&](auto& one, auto& other) {
        const int rows = one.coordinates.row - other.coordinates.row;
        return side == Player::A ? rows > 0 : rows < 0;
    };
    constexpr int near = 4;
    for (auto& knight : request.placements)
        for (auto& other : request.placements)
            if (isKnight(knight) && !isKnight(other) && isBefore(other, knight)
                && knight.coordinates.Distance(other.coordinates) <= near)
                std::swap(knight.coordinates, other.coordinates);
}

wire::MultiPlaceGhostRequest autoPlace(const MatchState& state, PowerLimits limits, Formation formation,
                                       std::uint32_t whim) {
    wire::MultiPlaceGhostRequest request;
    auto side = state.currentPlayer;
    auto& player = state.player(side);
    auto isOwn = [&](auto& pawn) { return pawn->player() == side; };
    auto missing = state.placings - std::ranges::count_if(state.ghosts, isOwn);

    auto size = state.layout->boardSize;
    auto nearest =
        [&](BoardCoordinates reference) {    // the capture points lie near the top, the centre and the bottom
            auto distance = [&](auto& point) { return square(point).value_or(BoardCoordinates{}).Distance(reference); };
            auto found = std::ranges::min_element(state.capturePoints, {}, distance);
            return found == state.capturePoints.end() ? reference : square(*found).value_or(reference);
        };
    int middle = (size.row + 1) / 2;
    const BoardCoordinates points[] = {nearest({middle, size.column / 2}), nearest({middle, 0}),
                                       nearest({middle, size.column - 1})};
    bool served[3] = {};
    for (auto& ghost : state.ghosts) {
        auto distance = [&](auto point) { return point.Distance(ghost->coordinates); };
        if (isOwn(ghost)) served[std::ranges::min_element(points, {}, distance) - points] = true;
    }

    auto taken = [&](BoardCoordinates c) {
        return !state.onBoard(c) || state.pawnAt(c) || state.ghostAt(c) || state.obstacleAt(c)
               || std::ranges::find(request.placements, c, &wire::PlaceGhostRequest::coordinates)
                      != request.placements.end();
    };
    auto placed = [&](const Guid& id) {
        return state.pawn(id) || std::ranges::any_of(state.ghosts, [&](auto& ghost) { return ghost->id == id; })
               || std::ranges::find(request.placements, id, &wire::PlaceGhostRequest::id) != request.placements.end();
    };
    while (std::ssize(request.placements) < missing) {
        auto next = std::ranges::find(served, false) - served;
        if (next == 3) next = std::ssize(request.placements) % 3;
        served[next] = true;

        auto field = distancesTo(state, points[next]);
        std::optional<BoardCoordinates> best;
        // Whoever stands right behind somebody is hidden by them, and the square too. Hats reach over two squares: a
        // player wants to see all of his own, and none of them in the way of another.
        auto crowd = [&](BoardCoordinates c) {
            auto count = [&](int rows, int columns) {
                int beside = 0;
                for (int side : {-1, 1})
                    if (auto next = c + BoardCoordinates{side * rows, side * columns}; state.onBoard(next))
                        beside += taken(next);
                return beside;
            };
            return formation == Formation::Spread ? count(0, 1) : 3 * count(0, 1) + 2 * count(0, 2) + count(1, 0);
        };
        auto loneliness = [&](BoardCoordinates c) {    // more than this costs matches: flames lie apart
            if (formation == Formation::Spread) return 0;
            int nearest = INT32_MAX;
            auto meet = [&](BoardCoordinates friendly) { nearest = std::min(nearest, friendly.Distance(c)); };
            for (auto& pawn : state.pawns)
                if (isOwn(pawn)) meet(pawn->coordinates);
            for (auto& ghost : state.ghosts)
                if (isOwn(ghost)) meet(ghost->coordinates);
            for (auto& placement : request.placements) meet(placement.coordinates);
            return nearest == INT32_MAX ? 0 : std::max(0, nearest - 3);
        };
        constexpr int detour = 3;    // squares that a clear view is worth
        auto fancy = [&](BoardCoordinates c) {
            constexpr std::uint32_t most = 3;
            std::uint32_t mixed = (whim ^ std::uint32_t(c.row * 64 + c.column)) * 0x9E3779B1u;
            mixed = (mixed ^ mixed >> 15) * 0x85EBCA77u;
            return whim ? int((mixed >> 16) % (most + 1)) : 0;
        };
        auto steps = [&](BoardCoordinates c) {
            return field.steps(c) < 0 ? INT32_MAX : field.steps(c) + detour * crowd(c) + 2 * loneliness(c) + fancy(c);
        };
        for (auto c : state.layout->GetZone(side))
            if (!taken(c) && (!best || steps(c) < steps(*best))) best = c;

        const PawnState* rival = nullptr;
        for (auto& pawn : state.pawns)
            if (best && !isOwn(pawn) && !pawn->isCommander()
                && (!rival || pawn->coordinates.Distance(*best) < rival->coordinates.Distance(*best)))
                rival = &*pawn;
        auto counter = rival ? wire::WeakAgainst(rival->type()) : PawnType::None;

        auto squad = squadOf(player, limits, placed);
        const wire::GameplayPawn* chosen = nullptr;
        auto worth = [&](auto& pawn) { return std::pair(pawn.type == counter, pawn.isCore); };
        for (auto& pawn : *player.armory)
            if (player.picked(pawn.id) && !placed(pawn.id) && squad.HasPlaceFor(pawn)
                && (!chosen || worth(pawn) > worth(*chosen)))
                chosen = &pawn;
        if (!best || !chosen) break;
        request.placements.push_back({chosen->id, *best});
    }
    if (formation == Formation::Together) putKnightsBefore(request, player, side);
    return request;
}

}
