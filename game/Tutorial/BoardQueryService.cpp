/*
 * Answers a lesson's questions about the board of the running match and waits for clicks on it.
 * The questions reach the match and its board through match() and board(), which throw when there
 * is none. Nearness is counted in steps of a path, except for capture points, where rows and
 * columns are simply added up. Clicks go through tilesUnder, which turns a place on the screen
 * into squares, and the waits for them share waitForClick, which ties the listening to the lesson.
 */
#include "game/Tutorial/BoardQueryService.h"

#include "engine/base/Collections.h"
#include "engine/graphics/Camera.h"
#include "engine/widgets/Interface.h"
#include "game/Board/Entities/Ghost.h"
#include "game/Board/Entities/Lean.h"
#include "game/Board/Entities/Obstacle.h"
#include "game/Board/Pathfinding.h"
#include "game/Kit/Tutorial/TutorialClickBlocker.h"
#include "rules/Reach.h"

namespace tindlewick::tutorial {

DATA_ASSET(BoardQueryService, SingleAsset)

using board::Path, board::Pathfinding;

match::Match& BoardQueryService::match() const {
    auto* match = _matchSubsystem->match();
    if (!match) throw std::logic_error("a lesson asks about a board, but there is no match");
    return *match;
}

board::Board& BoardQueryService::board() const {
    Ref<board::Board> board = _matchSubsystem->gameplay().Board;
    if (!board) throw std::logic_error("a lesson asks about a board, but the match shows none");
    return *board;
}

// Stable, so that of equally long paths the one found first stays first. A path without steps has
// length 0 and comes to the front.
static void sortByLength(std::vector<Path>& paths) {
    stableSort(paths, [](auto& a, auto& b) { return a.steps.size() < b.steps.size(); });
}

// ---- squares -------------------------------------------------------------------------------------------------------
BoardQueryService::Coordinates BoardQueryService::Obstacles() const {
    Coordinates squares;
    for (auto* obstacle : board().views().Obstacles.All()) squares.push_back(obstacle->coordinates());
    return squares;
}

BoardCoordinates BoardQueryService::FindCapturePointCoordinates(CapturePointLocation location) const {
    const auto& layout = match().layout();
    const auto [rows, columns] = std::pair(layout.boardSize.row, layout.boardSize.column);
    using enum CapturePointLocation;
    // Rows count from 1 and columns from 0. On a board of 7 rows and 9 columns the middle row is
    // (7 + 1) / 2 = 4, and Top, Center and Bottom look from columns 0, 4 and 8.
    const BoardCoordinates reference{(rows + 1) / 2, location == Top      ? 0
                                                     : location == Center ? columns / 2
                                                                          : columns - 1};
    auto distance = [&](BoardCoordinates square) {
        return std::abs(square.row - reference.row) + std::abs(square.column - reference.column);
    };
    std::optional<BoardCoordinates> nearest;
    for (auto& point : layout.capturePoints) {
        const auto square = point.coordinates();
        if (!square) throw std::logic_error("a lesson needs capture points of one square each");
        // The strict comparison keeps the earlier of two points that are equally far away.
        if (!nearest || distance(*square) < distance(*nearest)) nearest = square;
    }
    // Reached without a nearest only if the layout has no capture points. Row 0 lies outside the
    // playable rows, which begin at 1.
    return nearest.value_or(BoardCoordinates{0, 0});
}

BoardCoordinates BoardQueryService::FindClosestUnoccupiedCoordinates(const Coordinates& coordinates,
                                                                     BoardCoordinates reference,
                                                                     const Coordinates& occupied) const {
    const auto views = board().views();
    const auto size = board().size();
    const Pathfinding pathfinding(match());
    std::vector<Path> paths;
    for (auto square : coordinates) {
        // The candidates may reach over the edge, since those outside are dropped here: rows run
        // from 1 to size.row, columns from 0 to size.column - 1.
        const bool isPlayable =
            square.row >= 1 && square.row <= size.row && square.column >= 0 && square.column < size.column;
        // Ghosts take a square just as pawns do.
        const bool isTaken =
            views.Pawns.At(square) || views.Ghosts.At(square) || std::ranges::find(occupied, square) != occupied.end();
        // The path runs from the candidate to the reference and not the other way round, so that
        // its origin tells below which square it belongs to.
        if (isPlayable && !isTaken) paths.push_back(pathfinding.Path(square, reference));
    }
    if (paths.empty()) throw std::logic_error("none of the squares of a lesson is free");
    sortByLength(paths);
    return paths[0].origin;
}

// ---- pawns ---------------------------------------------------------------------------------------------------------
std::vector<Ref<Pawn>> BoardQueryService::FindClosestPawnsTo(BoardCoordinates coordinates, Player player,
                                                             wire::PawnType type) const {
    const Pathfinding pathfinding(match());
    std::vector<std::pair<std::size_t, Ref<Pawn>>> found;
    // A pawn that can't get there has a path without a destination and is left out. The goal is
    // handed over once more as the third argument because somebody may stand on it.
    for (auto* pawn : board().views().Pawns.Where(player, type))
        if (auto path = pathfinding.Path(pawn->coordinates(), coordinates, {coordinates}); path.destination())
            found.push_back({path.steps.size(), pawn});
    // Only the lengths are compared; pawns equally far away keep the order in which the view lists
    // them.
    stableSort(found, [](auto& a, auto& b) { return a.first < b.first; });
    std::vector<Ref<Pawn>> pawns;
    for (auto& [length, pawn] : found) pawns.push_back(pawn);
    return pawns;
}

Path BoardQueryService::FindPathTo(ActionType action, const Pawn& pawn, BoardCoordinates target,
                                   const std::function<bool(const Path&)>& predicate) const {
    // What the caller gets for any other action, for a pawn that the board doesn't show and when
    // no path passes: the pawn's own square and no steps.
    const Path none{pawn.coordinates(), {}};
    if ((action != ActionType::Attack && action != ActionType::Heal) || !board().views().Pawns.Get(pawn.id()))
        return none;
    // The shape is laid around the target instead of the pawn, which gives at once all squares
    // from which the target can be reached.
    const auto& space = action == ActionType::Attack ? board::attackSpace(pawn.type()) : board::healSpace(pawn.type());
    // These shapes are the same seen from either end.
    auto paths = Pathfinding(match()).Paths(pawn.coordinates(), space.GetCoordinates(target, Obstacles()));
    // Sorted before the predicate is asked, so the first path it accepts is also the shortest of
    // those it would accept.
    sortByLength(paths);
    for (auto& path : paths)
        if (!predicate || predicate(path)) return path;
    return none;
}

// ---- clicks --------------------------------------------------------------------------------------------------------
vec3 BoardQueryService::FindPlaceToClick(BoardCoordinates coordinates) const {
    // The square must have a tile, since its position is needed in any case.
    auto* tile = board().GetTile(coordinates);
    const auto feet = tile->transform().position();
    auto* pawn = board().views().Pawns.At(coordinates);
    if (!pawn) return feet;
    auto& camera = *Camera::main();
    auto* lean = pawn->find<entities::Lean>();
    // A leaning figure is followed along its tilted axis; straight up from the feet would miss its
    // head.
    const auto up = lean ? lean->tilt() * vec3(0, 1, 0) : vec3(0, 1, 0);
    // Sends the point to the screen and casts back from there: it counts only if the cast ends at
    // this same tile.
    auto isSeen = [&](float height) {
        const auto place = vec2(camera.worldToScreen(feet + up * height));
        return _raycastService->CastOnBoard(input::ClickOrTouchContext::Click(place)).tile == tile;
    };
    // From the head downwards, the first height that is seen wins. If somebody covers 1.12 and 1
    // but not 0.88, the hand points at 0.88; if all five are covered, it points at 1.12 after all.
    for (float head : {1.12f, 1.f, 0.88f, 0.7f, 0.5f})    // whoever stands before him hides the rest
        if (isSeen(head)) return feet + up * head;
    return feet + up * 1.12f;
}

bool BoardQueryService::IsSeen(BoardCoordinates square) const {
    auto* tile = board().GetTile(square);
    const auto place = vec2(Camera::main()->worldToScreen(tile->transform().position()));
    return _raycastService->CastOnBoard(input::ClickOrTouchContext::Click(place)).tile == tile;
}

std::vector<board::Tile*> BoardQueryService::tilesUnder(input::ClickOrTouchContext click) const {
    auto* above = Interface::current().hit(click.Position);
    auto* blocker = above ? above->find<TutorialClickBlocker>() : nullptr;
    // Other interface above the board swallows the click. The lesson's blocker lets it through to
    // the board, except where it has something allowed at that point.
    if (above && (!blocker || blocker->HasAllowedAt(click.Position))) return {};
    std::vector<board::Tile*> tiles;
    // What the cast hits comes first in the list, and callers rely on that order. The same tile
    // may follow again from the loop below.
    if (auto hit = _raycastService->CastOnBoard(click).tile) tiles.push_back(hit.get());
    const auto ray = Camera::main()->screenToRay(click.Position);
    for (auto& tile : board().tiles()) {
        // A ray that doesn't point downwards never meets the ground ahead, and with a y of 0 the
        // division below would fail.
        if (!tile || ray.direction.y >= 0) continue;
        const auto middle = tile->transform().position();
        // Where the ray crosses the height of the tile, seen from its middle. From y 10 with a
        // direction of -0.5 down to 0 it takes (0 - 10) / -0.5 = 20 lengths. An offset of 0.3 and
        // 0.4 lies within the half square, one of 0.6 doesn't.
        const auto away = ray.origin + ray.direction * ((middle.y - ray.origin.y) / ray.direction.y) - middle;
        if (std::max(std::abs(away.x), std::abs(away.z)) < 0.5f) tiles.push_back(tile.get());
    }
    return tiles;
}

std::function<void()> BoardQueryService::OnSquareClicked(std::function<void(const board::Tile&)> tell) {
    return _inputSubsystem->Gameplay().OnClickOrTouch.add(this, [=, this](input::ClickOrTouchContext click) {
        // Only the foremost square is told of; a click that finds no square is passed over.
        if (const auto tiles = tilesUnder(click); !tiles.empty()) tell(*tiles[0]);
    });
}

std::function<void()> BoardQueryService::OnPawnClicked(std::function<void(const Pawn&)> tell) {
    return OnSquareClicked([=](const board::Tile& tile) {
        if (tile.pawn()) tell(*tile.pawn());
    });
}

Promise<> BoardQueryService::waitForClick(Scope& lesson,
                                          std::function<bool(const std::vector<board::Tile*>&)> isMeant) {
    const Promise<> clicked(lesson);
    // Shared, because stop has to exist before the subscription it is to end. Whoever calls stop
    // first takes the function out, so the second call, after the click or at the end of the
    // lesson, does nothing.
    auto listening = std::make_shared<std::function<void()>>();
    auto stop = [listening] {
        if (auto end = std::exchange(*listening, nullptr)) end();
    };
    *listening = _inputSubsystem->Gameplay().OnClickOrTouch.add(this, [=, this](input::ClickOrTouchContext click) {
        if (!isMeant(tilesUnder(click))) return;
        // Ends the listening before the promise resolves, so that whatever goes on from there
        // doesn't meet this listener again.
        stop();
        clicked.Resolve();
    });
    lesson.atEnd(stop);
    return clicked;
}

Promise<> BoardQueryService::WaitForCoordinateClick(BoardCoordinates coordinates, Scope& lesson) {
    return WaitForChoice({coordinates}, std::make_shared<std::optional<BoardCoordinates>>(), lesson);
}

// The squares mustn't be empty, and chosen must begin empty: if it held a square already, the next
// click anywhere would end the wait.
Promise<> BoardQueryService::WaitForChoice(Coordinates squares, std::shared_ptr<std::optional<BoardCoordinates>> chosen,
                                           Scope& lesson) {
    return waitForClick(lesson, [=](const std::vector<board::Tile*>& tiles) {
        for (auto* tile : tiles) {
            const auto square = tile->coordinates();
            // The first square replaces an earlier choice, the others only fill an empty one. With
            // squares A, B, C, a click over C and A gives A, and one over C and B gives C.
            if (square == squares[0] || (!*chosen && std::ranges::count(squares, square))) *chosen = square;
        }
        return chosen->has_value();
    });
}

Promise<> BoardQueryService::WaitForPawnClick(Ref<Pawn> pawn, Scope& lesson) {
    return waitForClick(lesson, [=](const std::vector<board::Tile*>& tiles) {
        // Asks who stands there at the moment of the click, so he may have moved since the wait
        // began. Without the check for null, a missing pawn would match any empty square.
        return pawn && std::ranges::count(tiles, pawn.get(), &board::Tile::pawn);
    });
}

}
