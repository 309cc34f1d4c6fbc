/*
 * Fills in what a side still owes when it picks or places, and hands it back as a request. The
 * match state is read and not changed, so pawns and squares already given away in the unfinished
 * request have to be checked beside those in the state. Choices are greedy, one pawn at a time,
 * and the squad's power is added up anew before each, so that the limits count all earlier ones.
 * Spread placing finds a square first and then a pawn for it; placing together goes the other way
 * round. When nothing fits any more, the request comes back short or empty.
 */
#include "rules/Choices.h"

#include "rules/Paths.h"

namespace tindlewick::rules {

namespace {
/// The pawns of a side, some of whom are in its squad.
template <class F> SquadPower squadOf(const PlayerState& player, PowerLimits limits, F isIn) {
    // The size counts all picking slots, locked and filled ones too. Every pawn of the armory goes
    // in one way or the other, so the squad also knows what is left to choose from.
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
    // The request isn't applied to the state, so a pawn chosen for an earlier slot is found in the
    // request alone. Without the second test the same pawn would fill every slot.
    auto picked = [&](const Guid& id) {
        return player.picked(id) || std::ranges::find(request.ids, id) != request.ids.end();
    };
    std::vector<const wire::GameplayPawn*> candidates;
    for (auto& pawn : *player.armory) candidates.push_back(&pawn);
    // Pairs compare core first and power second, so a weak core pawn comes before a strong other
    // one. The sort is stable: equals keep the order of the armory, and the result can be
    // repeated.
    std::ranges::stable_sort(candidates, std::greater{},
                             [](auto* pawn) { return std::pair(pawn->isCore, pawn->ancientPower); });

    for (auto& slot : player.pickingSlots) {
        if (slot.locked || slot.id) continue;
        auto squad = squadOf(player, limits, picked);
        // The first candidate that fits is the best one, thanks to the sort. One that is too
        // strong is passed over, not dropped: the search starts from the top again for the next
        // slot.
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
    // Pawns of both sides and obstacles block the way, but ghosts don't.
    std::vector<BoardCoordinates> blocked;
    for (auto& pawn : state.pawns) blocked.push_back(pawn->coordinates);
    for (auto& obstacle : state.obstacles) blocked.push_back(obstacle.coordinates);
    return {state.layout->boardSize.AddRows(2), blocked, point};
}
}

namespace {
bool isOn(const std::vector<wire::PlaceGhostRequest>& placements, BoardCoordinates square) {
    return std::ranges::find(placements, square, &wire::PlaceGhostRequest::coordinates) != placements.end();
}

/// Where a class is of use, in rows behind the front.
int rowOf(PawnType type) {
    switch (type) {
    case PawnType::Knight: return 0;
    case PawnType::Cleric: return 2;
    default: return 1;
    }
}

/// The steps that somebody with a whim takes a square for farther than it is.
int fancy(std::uint32_t whim, BoardCoordinates c) {
    constexpr std::uint32_t most = 3;
    // The same whim and square give the same number every time. The searches ask for a square's
    // price repeatedly while they compare, and would contradict themselves if it changed.
    std::uint32_t mixed = (whim ^ std::uint32_t(c.row * 64 + c.column)) * 0x9E3779B1u;
    mixed = (mixed ^ mixed >> 15) * 0x85EBCA77u;
    return whim ? int((mixed >> 16) % (most + 1)) : 0;
}

/// As a player would: every flame gets its group, if there are enough that nobody stands alone, with a knight opposite
/// it and the others behind him.
wire::MultiPlaceGhostRequest placeTogether(const MatchState& state, PowerLimits limits, std::uint32_t whim) {
    wire::MultiPlaceGhostRequest request;
    const auto side = state.currentPlayer;
    auto& player = state.player(side);
    const auto zone = state.layout->GetZone(side);
    struct Flame {
        BoardCoordinates square;
        board::DistanceField steps;
        int friends = 0;
        bool hasKnight = false;
    };
    std::vector<Flame> flames;
    for (auto& point : state.capturePoints)
        if (auto at = square(point)) flames.push_back({*at, distancesTo(state, *at)});
    // Without any capture point on a square, a fixed one stands in: the searches for the smallest
    // flame below read their result unchecked and need at least one.
    if (flames.empty()) flames.push_back({{7, 6}, distancesTo(state, {7, 6})});
    const int middle = state.layout->boardSize.column / 2;
    // The most central flame comes first. It is the one that survives every cut below, and it wins
    // ties where the first smallest is taken.
    std::ranges::stable_sort(flames, {}, [&](auto& flame) { return std::abs(flame.square.column - middle); });
    auto isOwn = [&](auto& pawn) { return pawn->player() == side; };
    // The placings include ghosts that already stand, so these come off what is missing. For the
    // same reason the total below adds pawns on the board, but no ghosts.
    const auto missing = state.placings - std::ranges::count_if(state.ghosts, isOwn);
    const auto all = state.placings + std::ranges::count_if(state.pawns, [&](auto& pawn) {
                         return isOwn(pawn) && !pawn->isCommander();
                     });
    // Two pawns for each flame, at least one flame and no more than there are: with 5 pawns and 3
    // flames, 5 / 2 = 2 stay, and the outermost goes.
    flames.erase(flames.begin() + std::clamp<std::ptrdiff_t>(all / 2, 1, std::ssize(flames)), flames.end());

    if (whim && flames.size() > 2) {    // one of the outer flames is left alone: where the fewest stand
        auto friendsAt = [&](auto& flame) {
            auto isNear = [&](auto& pawn) {
                return pawn->player() == side && !pawn->isCommander()
                       && std::abs(pawn->coordinates.column - flame.square.column) <= middle / 2;
            };
            return std::ranges::count_if(state.pawns, isNear) + std::ranges::count_if(state.ghosts, isNear);
        };
        // Below zero, the flame at index 1 has fewer friends and goes; above zero, the one at
        // index 2. A tie is left to the whim: 5 % 4 = 1 drops index 1, 6 % 4 = 2 drops index 2.
        const auto last = friendsAt(flames[1]) - friendsAt(flames[2]);
        flames.erase(flames.begin() + (last < 0 || (last == 0 && whim % 4 < 2) ? 1 : 2));
    }

    struct Friend {
        BoardCoordinates square;
        PawnType type;
    };
    std::vector<Friend> friends;
    // Counts a pawn to the flame nearest by column. This may be another than the one it was placed
    // for, so the counts follow where pawns stand and not what was intended.
    auto meet = [&](BoardCoordinates at, PawnType type) {
        friends.push_back({at, type});
        auto& flame =
            *std::ranges::min_element(flames, {}, [&](auto& one) { return std::abs(one.square.column - at.column); });
        ++flame.friends;
        flame.hasKnight |= type == PawnType::Knight;
    };
    for (auto& pawn : state.pawns)
        if (isOwn(pawn) && !pawn->isCommander()) meet(pawn->coordinates, pawn->type());
    for (auto& ghost : state.ghosts)
        if (isOwn(ghost)) meet(ghost->coordinates, ghost->type());

    // Grows from the front to the back for either side. For side A the highest row is the front:
    // with rows 0 to 3, row 3 has depth -3 and row 2 has -2, one behind it.
    auto depth = [&](BoardCoordinates at) { return side == Player::A ? -at.row : at.row; };
    int front = INT32_MAX;
    for (auto& at : zone) front = std::min(front, depth(at));
    auto placed = [&](const Guid& id) {
        return state.pawn(id) || std::ranges::any_of(state.ghosts, [&](auto& ghost) { return ghost->id == id; })
               || std::ranges::find(request.placements, id, &wire::PlaceGhostRequest::id) != request.placements.end();
    };
    while (std::ssize(request.placements) < missing) {
        // The flame with the fewest friends is next, so the groups grow evenly.
        auto& flame = *std::ranges::min_element(flames, {}, &Flame::friends);
        const PawnState* rival = nullptr;
        for (auto& pawn : state.pawns)
            if (!isOwn(pawn) && !pawn->isCommander()
                && (!rival || pawn->coordinates.Distance(flame.square) < rival->coordinates.Distance(flame.square)))
                rival = &*pawn;
        const auto counter = rival ? wire::WeakAgainst(rival->type()) : PawnType::None;
        auto squad = squadOf(player, limits, placed);
        const wire::GameplayPawn* chosen = nullptr;
        // Compared from left to right, so a later entry matters only if all earlier ones are
        // equal. A flame without a knight wants one, and one that has a knight wants somebody
        // else. A cleric is preferred once two friends are there, and avoided before. Then come
        // the counter to the nearest rival, the core and the power.
        auto worth = [&](auto& pawn) {
            const bool isKnight = pawn.type == PawnType::Knight;
            const bool isHealer = pawn.type == PawnType::Cleric;
            return std::tuple(isKnight != flame.hasKnight, isHealer == (flame.friends >= 2), pawn.type == counter,
                              pawn.isCore, pawn.ancientPower);
        };
        for (auto& pawn : *player.armory)
            if (player.picked(pawn.id) && !placed(pawn.id) && squad.HasPlaceFor(pawn)
                && (!chosen || worth(pawn) > worth(*chosen)))
                chosen = &pawn;
        if (!chosen) break;

        // Whoever stands right behind somebody is hidden by them, and the square too. Hats reach over two squares: a
        // player wants to see all of his own, and none of them in the way of another.
        auto price = [&](BoardCoordinates at) {
            const int steps = flame.steps.steps(at);    // around what blocks the way
            // A square with no way to the flame costs 100 but stays usable. Each row away from
            // where the class belongs costs 3. Without a whim, 4 steps, one row off and a friend
            // right beside make 4 + 3 + 12 = 19.
            int price =
                (steps < 0 ? 100 : steps) + fancy(whim, at) + 3 * std::abs(depth(at) - front - rowOf(chosen->type));
            for (auto& one : friends) {
                const int rows = std::abs(one.square.row - at.row), columns = std::abs(one.square.column - at.column);
                if (!rows && columns <= 2) price += columns == 1 ? 12 : 9;
                if (rows == 1 && !columns) price += 6;
            }
            return price;
        };
        std::optional<BoardCoordinates> best;
        for (auto at : zone)
            if (state.onBoard(at) && !state.pawnAt(at) && !state.ghostAt(at) && !state.obstacleAt(at)
                && !isOn(request.placements, at) && (!best || price(at) < price(*best)))
                best = at;
        if (!best) break;
        request.placements.push_back({chosen->id, *best});
        // Has to follow every placement: the next round chooses its flame, its class and its price
        // by these counts and squares.
        meet(*best, chosen->type);
    }
    return request;
}
}

wire::MultiPlaceGhostRequest autoPlace(const MatchState& state, PowerLimits limits, Formation formation,
                                       std::uint32_t whim) {
    if (formation == Formation::Together) return placeTogether(state, limits, whim);
    wire::MultiPlaceGhostRequest request;
    auto side = state.currentPlayer;
    auto& player = state.player(side);
    auto isOwn = [&](auto& pawn) { return pawn->player() == side; };
    auto missing = state.placings - std::ranges::count_if(state.ghosts, isOwn);

    auto size = state.layout->boardSize;
    // Falls back to the reference itself if there are no capture points, or if the one found has
    // no square.
    auto nearest =
        [&](BoardCoordinates reference) {    // the capture points lie near the top, the centre and the bottom
            auto distance = [&](auto& point) { return square(point).value_or(BoardCoordinates{}).Distance(reference); };
            auto found = std::ranges::min_element(state.capturePoints, {}, distance);
            return found == state.capturePoints.end() ? reference : square(*found).value_or(reference);
        };
    int middle = (size.row + 1) / 2;
    const BoardCoordinates points[] = {nearest({middle, size.column / 2}), nearest({middle, 0}),
                                       nearest({middle, size.column - 1})};
    // Follows the order of the points: centre, first column, last column. Own ghosts mark the
    // point nearest to them, so a side that placed some by hand gets the others covered first.
    bool served[3] = {};
    for (auto& ghost : state.ghosts) {
        auto distance = [&](auto point) { return point.Distance(ghost->coordinates); };
        if (isOwn(ghost)) served[std::ranges::min_element(points, {}, distance) - points] = true;
    }

    auto taken = [&](BoardCoordinates c) {
        return !state.onBoard(c) || state.pawnAt(c) || state.ghostAt(c) || state.obstacleAt(c)
               || isOn(request.placements, c);
    };
    auto placed = [&](const Guid& id) {
        return state.pawn(id) || std::ranges::any_of(state.ghosts, [&](auto& ghost) { return ghost->id == id; })
               || std::ranges::find(request.placements, id, &wire::PlaceGhostRequest::id) != request.placements.end();
    };
    while (std::ssize(request.placements) < missing) {
        auto next = std::ranges::find(served, false) - served;
        // All three are served, so they take turns by the number of placements. Without earlier
        // ghosts, the fourth pawn goes to 3 % 3 = 0, the centre, and the fifth to 1.
        if (next == 3) next = std::ssize(request.placements) % 3;
        served[next] = true;

        auto field = distancesTo(state, points[next]);
        std::optional<BoardCoordinates> best;
        // Whoever stands right behind somebody is hidden by them, and the square too.
        auto crowd = [&](BoardCoordinates c) {
            // Squares off the board count as taken, so they are left out here; otherwise the edge
            // would look like a neighbour.
            return std::ranges::count_if(std::array{-1, 1}, [&](int side) {
                const auto next = c + BoardCoordinates{0, side};
                return state.onBoard(next) && taken(next);
            });
        };
        constexpr int detour = 3;    // squares that a clear view is worth
        auto steps = [&](BoardCoordinates c) {
            // A square without a way is the last resort, and nothing may be added to its number,
            // which would overflow. Without a whim, 2 steps and one neighbour cost 2 + 3 = 5 and
            // lose to 4 steps with a clear view.
            return field.steps(c) < 0 ? INT32_MAX : field.steps(c) + detour * int(crowd(c)) + fancy(whim, c);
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
        // Power doesn't count here, unlike when placing together: among equals the first in the
        // armory stays.
        auto worth = [&](auto& pawn) { return std::pair(pawn.type == counter, pawn.isCore); };
        for (auto& pawn : *player.armory)
            if (player.picked(pawn.id) && !placed(pawn.id) && squad.HasPlaceFor(pawn)
                && (!chosen || worth(pawn) > worth(*chosen)))
                chosen = &pawn;
        if (!best || !chosen) break;
        request.placements.push_back({chosen->id, *best});
    }
    return request;
}

}
